// A marquee: texts run through it from right to left, one after the other. It shows only while there are any.
#pragma once

#include <deque>

#include "core/system/Listening.h"
#include "engine/ui/Image.h"

class RollingMsg final : public Listening<Image> {
public:
    RollingMsg(Size size, Color color);
    void show(const std::string& markup);

private:
    void next();
    std::deque<std::string> waiting_;
    Color color_;
};
