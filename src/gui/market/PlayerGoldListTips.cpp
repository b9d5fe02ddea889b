// What can be done with own goods that are on sale: another price, a word in the chat, or back into the bag.
#include "controls/Countdown.h"
#include "controls/ItemIcon.h"
#include "controls/NumberKeyboard.h"
#include "controls/Price.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "gui/market/MarketList.h"
#include "market.pb.h"

namespace {

// Offers the actions for one lot on sale, and a confirmation dialog for adverts. A new price stays
// in the dialog until the button sends it. Price changes and withdrawals go through ask_ and wait
// for their answers, whereas an advert closes the dialog at once. Whether an advert needs the
// confirmation is a flag in the controller, which the second dialog can turn off for later adverts
// too.
constexpr int kLeast = 2, kMost = 99999;

MarketController& market() { return MarketController::getInstance(); }
int64_t rule(const char* key) { return MarketConfig::getMarketValueCnf()[key]["value"].toInt64(); }

}  // namespace

class PlayerGoldListTips final : public UIer {
public:
    explicit PlayerGoldListTips(const Args& args)
        : UIer("ShiChangXiTong.ShangPinCaoZuo"), id_(args.get<MarketGoods>().goods_id), price_(args.get<MarketGoods>().price) {
        setDialog();
        const MarketGoods goods = args.get<MarketGoods>();
        showMarketItem(*this, goods, goods.left()).setItemTipEx(0, goods);
        // Once end_ts is reached the actions no longer fit the lot, so the dialog closes by
        // itself.
        Countdown::show(getControl<Label>("Text_ShiJian"), goods.end_ts, [this] { close(); });
        ::showPrice(getControl("JiaGe_FeiYong"), "coin_bind", rule("change_price_coin"));
        showPrice();
        setControlTouch("Image_JiaGeDi", [this] {
            // The keyboard can still report after this dialog has gone, hence the weak reference,
            // which is tested before any use.
            NumberKeyboard::show(getControl("Image_JiaGeDi"), {.max = kMost, .changed = [self = Weak<PlayerGoldListTips>(this)](int price) {
                                                                   if (!self || price <= 0) return;
                                                                   // An input of 1 becomes 2, while 0 was already
                                                                   // ignored above. The upper limit is left to the
                                                                   // keyboard's max.
                                                                   self->price_ = std::max(price, kLeast);
                                                                   self->showPrice();
                                                               }});
        });
        setControlTouch("Button_GaiJia", [this] { ask_([this] { market().c11531(id_, price_); }); });
        setControlTouch("Button_XiaJia", [this] { ask_([this] { market().c11523(id_); }); });
        // The id goes along as an argument, so the confirmation can stand alone after this dialog
        // closes.
        setControlTouch("Button_XuanChuan", [this] {
            if (market().isOpenAdTips) UIManager::addPanel(*this, create("market.PlayerSellAdLayer", Args(id_)));
            else market().c11529(id_);
            close();
        });
        // Shared by both answers. The wait ends even on failure, so the player can try again, but
        // only a success for this very lot closes the dialog.
        const auto done = [this](const auto& d) {
            ask_.answered();
            if (d.code() && d.goods_id() == id_) close();
        };
        on([done](const msg::s11531& d) { done(d); });
        on([done](const msg::s11523& d) { done(d); });
        // The message lists several lots, so the dialog closes only if its own id is among them.
        on([this](const msg::s11528& d) {
            if (std::ranges::count(d.goods(), id_, &msg::MarketGoods::goods_id)) close();
        });  // somebody buys it
    }

private:
    void showPrice() { setText("Text_ZongJia", std::to_string(price_)); }

    const int64_t id_;
    int64_t price_;
    const AskOnce ask_{*this};
};

// Asks before an advert, as long as the player wants to be asked.
class PlayerSellAdLayer final : public UIer {
public:
    explicit PlayerSellAdLayer(const Args& args) : UIer("ShiChangXiTong.XuanChuan") {
        setDialog();
        // With 2 free adverts left the text gives that number; at 0 it gives the price from the
        // rules instead.
        const int free = market().freeAdCount;
        setText("Text_MianFei",
            free > 0 ? fmt::format("今日剩余免费宣传：{}次", free) : fmt::format("本次宣传需要消耗{}元宝", rule("ad_cost_gold")));
        setControlTouch("Button_QueDing", [this, id = args.get<int64_t>()] {
            // Read only on confirmation: closing the dialog in another way leaves the flag as it
            // was.
            if (getControl<CheckBox>("CheckBox_TiShi").isChecked()) market().isOpenAdTips = false;
            market().c11529(id);
            close();
        });
    }
};

WINDOW("market.PlayerGoldListTips", PlayerGoldListTips)
WINDOW("market.PlayerSellAdLayer", PlayerSellAdLayer)
