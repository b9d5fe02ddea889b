// A bargain of which everybody gets only so many.
#include "controls/Goods.h"
#include "controls/ItemIcon.h"
#include "core/pop/AskOnce.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/start/SetController.h"
#include "gui/activity/ActivityPage.h"
#include "shop.pb.h"

using namespace GameConfig;

// Sells a single shop item with a limit on how many can be bought. show() joins the item's config
// with the count left from ShopController, on opening and again at each EVENT_NETWORK_SHOP.
// Purchases go through ask_, which is told of the answer by s12541.
class OpenServerTimeGift final : public ActivityPage {
public:
    OpenServerTimeGift() : ActivityPage("KaiFuKuangHuan.XianGouTeHui", 0) {
        showDays([this] { return opening_.daysLeft(openServerID::timeGift); });
        SetController::getInstance().c10920(1, DailyRedIds::OpenServerTimeGift);
        opening_.checkTimeGiftRed();
        // show() returns the icon it has just drawn, so the flash has to be added again after each
        // redraw.
        on(EVENT_NETWORK_SHOP, [this] { show().addFlashEffect(); });
        on([this](const msg::s12541&) { ask_.answered(); });
        show().addFlashEffect();
    }

private:
    ItemIcon& show() {
        // The activity's config gives only the item's id, as the first entry of the list; price
        // and old price come from the shop's own table.
        const Value& goods = ShopConfig::getShopItemInfoById(GetConfig("open")["misc"]["openSuitStoneBuy"].at(0).toInt());
        // If no count is known, a default Left stands in, so that the text and isSoldOut have
        // something to read.
        const auto left = ShopController::getInstance().leftOf(goods).value_or(ShopController::Left{});
        const Price price("gold", goods["price"].toInt64());
        return showGoods(layout(),
            {.item = Reward::of(goods),
                .uiId = 416,
                .price = price,
                .oldPrice = goods["oldPrice"].toInt64(),
                .left = fmt::format("限购：{}/{}", left.num, left.of),
                .isSoldOut = !left.num,
                .buy = [this, price, id = goods["id"].toInt()] {
                    // Nothing is bought if showItemSourceTips() returns true for the price. price
                    // and id are captured by value, as the locals of show() are gone when the
                    // button is touched.
                    if (!GM::showItemSourceTips({price})) ask_([id] { ShopController::getInstance().buy(id, 1); });
                }});
    }

    OpenServerController& opening_ = OpenServerController::getInstance();
    const AskOnce ask_{*this};
};

WINDOW("openserver.OpenServerTimeGift", OpenServerTimeGift)
