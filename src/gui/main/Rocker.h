// The joystick. Held away from its middle it reports the direction, one of MapPoint's; let go it reports -1.
#pragma once

#include <functional>

#include "engine/ui/Image.h"

class Rocker final : public Image {
public:
    explicit Rocker(std::function<void(int direction)> handler);

protected:
    void touched(const Touch& touch) override;
    bool takesOver(const Touch&) override { return true; }  // wherever the finger goes

private:
    Image* knob_;
    std::function<void(int)> handler_;
};
