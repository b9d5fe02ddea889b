#include "core/config/FlowerConfig.h"

#include "core/system/GetConfig.h"

int FlowerConfig::getHeartByIntimacy(int intimacy) {
    int hearts = 0;
    for (const Value& step : GetConfig("sns")["snsHeartData"].items())
        if (intimacy >= step["intimacy"].toInt()) hearts = step["heart"].toInt();
    return hearts;
}
