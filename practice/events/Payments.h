// What the players pay with real money. Who rewards recharges hears of each payment for gold; gifts that are bought are no recharge:
//
//     static const bool firstRecharge = onPayment([](Practice::Player& player, const Payment& payment) { ... });
#pragma once

#include "practice/Practice.h"

struct Payment {
    int rmb = 0;
    int rebateType = 0;  // 0: for gold; else the type of the gift that it buys
    int gold = 0;  // that it has brought
};

using PaymentHandler = std::function<void(Practice::Player&, const Payment&)>;
bool onPayment(PaymentHandler handler);
void receivePayment(Practice::Player& player, Payment payment);
void receivePaid(Practice::Player& player);  // all that has been paid for the role

// Orders by their numbers, until they are paid.
struct OpenOrder {
    int64_t rid = 0;
    int rmb = 0;
};
struct OpenOrders : std::map<std::string, OpenOrder> {};
