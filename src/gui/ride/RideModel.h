// A mount as windows show it.
#pragma once

#include "core/config/GameConfig.h"
#include "core/config/MountConfig.h"
#include "core/figure/DrawObject.h"

// Replaces the mount model in a panel, finding the former one by its fixed name. The removal comes
// before the lookup, so a bid without a row leaves the panel empty.
inline void showRideModel(Node& panel, int bid) {
    constexpr const char* kName = "RideModel";
    if (Node* former = panel.child(kName)) former->removeFromParent();
    const Value& row = MountConfig::getMountBaseData(bid);
    if (!row) return;
    auto* model = panel.add(DrawObject::create(GameConfig::ObjectType::MOUNT), 10);
    model->setName(kName);
    // A showResId other than 0 goes before the common resId.
    const int shown = row["showResId"].toInt();
    model->set(DrawObjectType::MOUNT, shown ? shown : row["resId"].toInt());
    model->setScale(static_cast<float>(row["showZoom"].toDouble(1)));
    model->bind({.shift = {0, static_cast<float>(row["showHeight"].toInt())}});
    model->play(1, 1);
}
