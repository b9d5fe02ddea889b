// What is cheap for some minutes or days.
#include "gui/shop/ShopPage.h"

struct ShopTimeLimit final : ShopPage {
    explicit ShopTimeLimit(const Args& args) : ShopPage(args, {ShopConfig::Timed}, "ShangChengXiTong.XianGouTeHui") {
        ShopController::getInstance().setShopTimeRed(false);
    }
};

WINDOW("shop.ShopTimeLimit", ShopTimeLimit)
