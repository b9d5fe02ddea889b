// Renews a fairy: the worn one, or one of the bag whose time is over.
#include "controls/AttrLines.h"
#include "controls/Price.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/growth/FairyController.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Format.h"
#include "fairy.pb.h"

namespace {

constexpr float kScale = 1.8f;

}  // namespace

class FairyRenewal final : public UIer {
public:
    // The item; 0: the worn fairy.
    explicit FairyRenewal(const Args& args) : UIer("BeiBaoXiTong.JingLingXuFei"), item_(args.get<long long>()) {
        setDialog();
        setControlTouch("Button_XuFei", &FairyRenewal::renew);
        on(EVENT_FAIRY_UPDATE, &FairyRenewal::show);
        // Any reply frees ask_ for another request, but a code of 0 leaves the window open, so the
        // player can try again.
        on([this](const msg::s10582& d) {
            ask_.answered();
            if (d.code()) close();
        });
        on(EVENT_NETWORK_CLOSE, &FairyRenewal::close);
        show();
    }

private:
    void show() {
        // Three cases: an item still in the bag names its fairy in its effect; an item that has
        // left the bag gives an empty Value, which closes the window; an id of 0 takes the worn
        // fairy.
        const BagItem* item = item_ ? RoleBagController::getInstance().getDataById(item_) : nullptr;
        const Value& fairy = item ? FairyController::getFairy(ItemConfig::infoOf(item->bid).effect["fairy"].toInt())
            : item_               ? Value()
                                  : fairies_.getCurFairy();
        if (!fairy) return close();
        // Kept as a field because renew() checks the same price that is shown here.
        price_ = Price("gold", fairy["gold"].toInt64());
        showPrice(getControl("JiaGe"), price_);
        setText("Text_Name", fairy["name"].text());
        getControl<RichText>("Text_Hua").setText(fairy["addMsg"].text());
        AttrLines::show(getControl("Column_ShuXing"), fairy["attr"]);
        // The end belongs to the item, or for the worn fairy to the controller. An end equal to
        // now is already over: it gets the suffix and turns red.
        const int64_t now = GM::getCurServerTime(), end = item ? item->expire_ts : fairies_._curFairyTime;
        setText("Text_ShiJian", TimeUtils::convertTimeStampToDateStr2(end) + (end > now ? "" : "（已到期）"));
        getControl<Label>("Text_ShiJian").setTextColor(end > now ? GameConfig::GREEN : GameConfig::RED);
        Node& panel = getControl("Panel_JingLing");
        // show() runs again on each fairy update. The figure from the first run stays, or a second
        // one would be laid over it.
        if (panel.child("Figure")) return;
        auto* figure = panel.make<FrameAnimator>(fairy["resId"].toInt());
        figure->setName("Figure");
        figure->setScale(kScale);
        figure->bind({});
        figure->play({.loop = 1});
    }

    void renew() {
        // An item_ of 0 goes out as it is and stands for the worn fairy.
        if (!GM::showItemSourceTips({price_})) ask_([this] { fairies_.c10582(item_); });
    }

    FairyController& fairies_ = FairyController::getInstance();
    const int64_t item_;
    Price price_;
    const AskOnce ask_{*this};
};

WINDOW("common.FairyRenewal", FairyRenewal)
