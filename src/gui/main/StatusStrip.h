// The strip in the upper left corner: battery, network, clock, frame rate and ping. It also has the rest of a split build
// fetched when the network allows.
#pragma once

#include "core/pop/UIer.h"

class StatusStrip final : public Listening<Owner> {
public:
    explicit StatusStrip(UIer& screen);

private:
    void showBattery(int level);
    void networkChanged(int code);
    void showPing(const int& delay);
    void showSplitUpdate(const UpdatorProgress& progress);
    UIer& screen_;
    Weak<Label> download_;
};
