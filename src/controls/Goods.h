// Something to be had for a price: an item with its name, how many are left, the price, and the button that gets it. It fills the
// layout part CommonUI.ShangPin, a row of a list or one of several cells in it (controls/CellList.h):
//
//     showGoods(cell, {.item = Reward::of(row), .uiId = kUi, .price = {"gold", 500}, .left = "限购：3/5", .buy = [id] { buy(id); }});
#pragma once

#include <functional>
#include <string>

#include "core/item/Price.h"

class ItemIcon;
class Node;

struct Goods {
    Reward item;
    int uiId = 0;  // of the window, for the item's tips
    Price price;
    int64_t oldPrice = 0;  // shown struck through; 0: none
    std::string sign = {};  // on the icon: "五折"
    std::string left = {};  // what can still be had: "限购：3/5"
    bool isSoldOut = false;  // the button is grey
    bool isDue = false;  // it has a red dot
    bool flashes = false;  // the icon, every now and then
    std::function<void()> buy = {};  // none: no button
};

ItemIcon& showGoods(Node& cell, const Goods& goods);  // gives its icon, for further marks
