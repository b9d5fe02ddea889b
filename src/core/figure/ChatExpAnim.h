// One of the chat's moving faces.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/Image.h"

class ChatExpAnim final : public Image {
public:
    explicit ChatExpAnim(int id);

protected:
    void step(double elapsed) override;

private:
    std::vector<std::string> frames_;
    double time_ = 0;
    // Index into frames_ from 0; the files count from 1, so 0 shows the file numbered 1.
    size_t shown_ = 0;
};
