// Items of the festival, exchanged for better ones. EVENT_DAILY_EXCHANGE.
#pragma once

#include <map>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class FestivalExchange final : public Ctrl<FestivalExchange> {
public:
    FestivalExchange();

    google::protobuf::RepeatedPtrField<msg::ExchangeOffer> dailyExchangeList;
    std::map<int, int> dailyExchangeGet;  // how often, by offer
    void c10572(int id);
    void c10573(int offer, int id);  // exchanges

private:
    void checkTimeExchangeRed();
};
