// What something costs: the icon of the currency, and the amount, red while the role has less. It fills the layout part
// CommonUI.JiaGe:
//
//     showPrice(getControl("Price"), "gold", 500);
#pragma once

#include <cstdint>
#include <string_view>

class Node;

void showPrice(Node& part, int currency, int64_t price);                 // by its code, as tables and messages have it
void showPrice(Node& part, std::string_view currency, int64_t price);
