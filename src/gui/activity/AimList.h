// What earns points on days of joy, for the role's level, and what is left to do of it first. In the layout: the list
// "ListView_MuBiao", and an Include "Panel_MuBiao" of XianShiHuoDong.MuBiaoHang.
//
//     AimList aims_{*this};
//     aims_.show(state.dest_list());
#pragma once

#include "core/pop/UIer.h"
#include "rechargeact.pb.h"

class AimList {
public:
    explicit AimList(UIer& page, const char* points = "积分") : page_(page), points_(points), row_(page.takeRow("Panel_MuBiao")) {}
    void show(const google::protobuf::RepeatedPtrField<msg::GoalProgress>& goals);

private:
    UIer& page_;
    const char* const points_;  // what they are called
    const std::unique_ptr<Node> row_;
};
