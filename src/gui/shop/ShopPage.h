// The goods of some classes, as far as the role can see them by now. The button asks how many.
//
//     struct ShopWeek final : ShopPage {
//         explicit ShopWeek(const Args& args) : ShopPage(args, {ShopConfig::Weekly}) {}
//     };
//
// With the id of goods as its argument, the page opens there.
#pragma once

#include "controls/CellList.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "ctrl/items/ShopController.h"

class ShopPage : public UIer {
public:
    ShopPage(const Args& args, std::vector<int> classes, std::string_view layout = "ShangChengXiTong.ShangPin");

private:
    void show();
    void showCell(Node& cell, const Value& goods);

    ShopController& shop_ = ShopController::getInstance();
    const std::vector<int> classes_;
    const int wanted_;
    std::vector<Value> shelf_;
    CellList cells_{getControl<ListView>("ListView_ShangPin"), takeRow("Panel_Hang")};
    const Refresh refresh_{*this, [this] { show(); }};
};
