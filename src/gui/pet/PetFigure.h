// The large figure of a pet in the middle of a panel. That of the same pet goes on as it runs; no pet leaves the panel empty.
//
//     showPetFigure(getControl("Panel_ZhanShi"), PetConfig::getDataByBid(bid));
#pragma once

#include "core/figure/FrameAnimator.h"
#include "engine/base/Value.h"

inline void showPetFigure(Node& panel, const Value& pet) {
    constexpr int kLarge = 200;
    const int id = pet["resId"].toInt() + kLarge;
    auto* figure = panel.child<FrameAnimator>("Figure");
    if (figure && pet && figure->id() == id) return;
    panel.removeChildren();
    if (!pet) return;
    figure = panel.make<FrameAnimator>(id);
    figure->setName("Figure");
    figure->bind({});
    figure->play();
}
