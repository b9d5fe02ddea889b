// What the players pay with real money. Who rewards that hears of each payment:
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

// Orders by their numbers, until they have brought what they are for.
struct OpenOrder {
    int64_t rid = 0;
    std::string srvId;
    int rmb = 0;
    std::optional<int> paidFor = {};  // the type of the rebate; paid, while the role was away
};
struct OpenOrders : std::map<std::string, OpenOrder> {};
