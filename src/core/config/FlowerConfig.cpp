/*
 * Looks up flowers and friendship hearts by walking lists.
 */
#include "core/config/FlowerConfig.h"

#include "core/system/GetConfig.h"

const Value& FlowerConfig::getFlowerList() { return GetConfig("flower"); }

const Value& FlowerConfig::getFlowerDataByBid(int bid) {
    for (const Value& flower : getFlowerList().items())
        if (flower["itemBid"].toInt() == bid) return flower;
    static const Value none;
    return none;
}

int FlowerConfig::getHeartByIntimacy(int intimacy) {
    int hearts = 0;
    // The last step reached wins, so steps must ascend: with 100 for 1 heart and 300 for 2, 250
    // gives 1.
    for (const Value& step : GetConfig("sns")["snsHeartData"].items())
        if (intimacy >= step["intimacy"].toInt()) hearts = step["heart"].toInt();
    return hearts;
}
