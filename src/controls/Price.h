// What something costs, in the layout part CommonUI.JiaGe: the icon of the currency, and the amount. Of an item it shows how
// many the role has and how many it takes, "3/5". Both are red while the role has less.
//
//     showPrice(getControl("Price"), "gold", 500);
//     showPrice(getControl("Price"), Price::ofExchange(row));
#pragma once

#include "core/item/Price.h"

class Node;

void showPrice(Node& part, const Price& price);
inline void showPrice(Node& part, int currency, int64_t num) { showPrice(part, Price(currency, num)); }
inline void showPrice(Node& part, std::string_view currency, int64_t num) { showPrice(part, Price(currency, num)); }
