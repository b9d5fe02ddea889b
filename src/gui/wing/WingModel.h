// Wings as windows show them.
#pragma once

#include "core/config/GameConfig.h"
#include "core/config/WingConfig.h"
#include "core/figure/DrawObject.h"

inline void showWingModel(Node& panel, int bid, float scale = 1) {
    constexpr const char* kName = "WingModel";
    constexpr int kLarge = 200;  // from a wing's set to its large model
    if (Node* former = panel.child(kName)) former->removeFromParent();
    const Value& row = WingConfig::getWingDataByBid(bid);
    if (!row) return;
    auto* model = panel.add(DrawObject::create(GameConfig::ObjectType::WING));
    model->setName(kName);
    model->set(DrawObjectType::WING, row["resId"].toInt() + kLarge);
    model->setScale(scale);
    model->bind({.shift = {0, -100 * scale}});  // they rise from where they are put
}
