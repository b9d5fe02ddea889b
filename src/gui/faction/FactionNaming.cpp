// Founding a guild, and giving it another name.
#include "controls/ItemPrice.h"
#include "controls/Price.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/items/ShopController.h"
#include "engine/base/Format.h"

// Takes a name from the player, checks it and sends it if the price can be paid. FactionNaming
// does the checks and holds the request in ask_; the derived windows supply canPay and send, and
// release ask_ when their own answer arrives. Both are virtual calls made from the button's
// handler, so they run after the derived window is built. Closing is left to a separate event for
// the finished founding or renaming.
class FactionNaming : public UIer {
protected:
    explicit FactionNaming(std::string_view layout) : UIer(layout) {
        setDialog();
        setControlTouch("ButtonYes", [this] {
            // Spaces around the name do not count, so a name made of nothing else is refused as
            // empty.
            const std::string name = trimText(getControl<TextField>("Input_Name").text());
            if (name.empty()) return Message::showMsg("请输入帮派名称");
            if (GM::filterSensitiveWords(name)) return Message::showMsg("名称中含有敏感词，请另取一个");
            // Payment is checked last, because a failed check opens a hint or a purchase, which
            // would be of no use for a name that is refused. The name is captured by value, as the
            // local one ends with the handler.
            if (canPay()) ask_([this, name] { send(name); });
        });
        getControl<TextField>("Input_Name").onReturn([this] {
            if (const std::string name = trimText(getControl<TextField>("Input_Name").text()); !name.empty()) faction_.c11414(name);
        });
    }
    virtual bool canPay() = 0;  // else it tells how to
    virtual void send(const std::string& name) = 0;

    FactionController& faction_ = FactionController::getInstance();
    AskOnce ask_{*this};
};

// For coins, or with a token in their place.
class FactionCreate final : public FactionNaming {
public:
    FactionCreate() : FactionNaming("BangPaiXiTong.ChuangJian") {
        on(EVENT_FACTION_CREATE, &FactionCreate::close);
        on([this](const msg::s11400&) { ask_.answered(); });
        // Both events redraw the price, since gaining or losing the token switches it between
        // token and coins.
        const auto show = [this] { showPrice(getControl("Price"), price()); };
        on(EVENT_ROLE_ASSETS_CHANGE, show);
        on(EVENT_ROLE_BAG_CHANGE, show);
        show();
    }

private:
    // Worked out anew at each call, so the price shown and the one checked follow the same rule:
    // the token if it is held, else the coins.
    static Price price() {
        const Price token = Reward::of(guildValue("create_item"));
        return token.isHeld() ? token : Price("coin_bind", guildValue("create_coin").toInt64());
    }
    // showItemSourceTips returns true when something is lacking, hence the negation.
    bool canPay() override { return !GM::showItemSourceTips({price()}); }
    void send(const std::string& name) override { faction_.c11400(name); }
};

class FactionRename final : public FactionNaming {
public:
    FactionRename() : FactionNaming("BangPaiXiTong.GaiMing") {
        on(EVENT_FACTION_RENAME, &FactionRename::close);
        on([this](const msg::s11455&) { ask_.answered(); });
        ItemPrice::in(getControl("Slot_XiaoHao"), price(), 0);
    }

private:
    static Reward price() { return {.bid = guildValue("guild_name_item").toInt(), .num = 1}; }
    bool canPay() override {
        if (Price(price()).isHeld()) return true;
        // Opens the purchase and sends nothing. After buying the item the player has to confirm
        // the name again.
        ShopController::getInstance().quickBuy({{guildValue("guild_name_item_shop_id").toInt(), ShopController::GeneralGoods}});
        return false;
    }
    void send(const std::string& name) override { faction_.c11455(name); }
};

WINDOW("faction.FactionCreate", FactionCreate)
WINDOW("faction.FactionRename", FactionRename)
