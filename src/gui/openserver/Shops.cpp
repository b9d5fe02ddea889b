// What is sold in the days after a server's opening: the cloud shop's shares, group buys, and value gifts.
#include "controls/RewardIcons.h"
#include "controls/Tabber.h"
#include "core/config/Hooks.h"
#include "core/pop/EventIcon.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/OpenServerController.h"
#include "engine/base/Format.h"
#include "gui/activity/CloudShopWindow.h"
#include "gui/activity/GroupBuyWindow.h"
#include "gui/common/PrizePreview.h"

using namespace GameConfig;

namespace {

// Sells things in three ways: a cloud shop with its list of winners, a window of group buys, and a
// page of value gifts on tabs. The cloud shop classes only pass ids and data to their bases. The
// group buy window joins config rows with the controller's state and builds all offers anew at
// each update. It works on the controller's _assistanceType, which has to be set before the window
// opens. On the gift page show() draws the chosen gift and ends in showSale(), which also runs
// alone when the day changes.
OpenServerController& opening() { return OpenServerController::getInstance(); }

}  // namespace

// The id passed as winners is the one that the result window below is built with, so the two must
// change together.
struct OpenServerCloudShop final : CloudShopWindow {
    OpenServerCloudShop()
        : CloudShopWindow("KaiFuKuangHuan.XianShiYunGou", opening().cloudShop, {.uiId = 572, .winners = 573, .rule = 57201, .dot = 188}) {}
};
struct OpenServerCloudShopResult final : CloudShopWinners {
    explicit OpenServerCloudShopResult(const Args& args) : CloudShopWinners(args, 573) {}
};

// --- One group buy after the other

class OpenServerAssistance final : public GroupBuyWindow {
public:
    // The claim callback reads _assistanceType when it runs, whereas the buy action made in show()
    // keeps the type for which its offer was drawn.
    OpenServerAssistance()
        : GroupBuyWindow(kWindow, "", [](int id, int count) { opening().c14122(opening()._assistanceType, id, count); }) {
        for (const char* icon : {"BtnZuoQiZhuLi", "BtnChongWuZhuLi", "BtnBaoShiTuanGou", "BtnTaoZhuangShiTuanGou"})
            EventIcon::calm(icon, {"Effect"});
        for (const auto event : {EVENT_OPEN_SERVER_ASSISTANCE_UPDATE, EVENT_OPEN_SERVER_REWARD_GET}) on(event, &OpenServerAssistance::show);
        on([this](const msg::s14123&) { answered(); });
        // Requested once the handlers are in place. show() then draws what the controller already
        // holds, and an update event draws it again.
        opening().c14121(opening()._assistanceType);
        show();
    }

private:
    // kUnlimited is a marker among the times left, not a real count: it is shown as a text and,
    // being above 0, never as sold out.
    static constexpr int kWindow = 563, kUnlimited = 9999;

    void show() {
        constexpr int kTitles = 29;  // before those of the four
        const int type = opening()._assistanceType;
        std::vector<GroupOffer> offers;
        for (const Value& row : GetConfig("open")["mountPetHelp"][type].items()) {
            const int id = row["id"].toInt();
            // A null state means nothing is known of this offer, so the full buy_times of the
            // config and a count of 0 are shown.
            const msg::GroupGoods* state = opening().getGroupBuyDataById(id);
            const int left = state ? state->rest_times() : row["buy_times"].toInt();
            GroupOffer offer{.id = id, .name = row["name"].text(), .count = state ? state->times() : 0};
            offer.goods = {.item = {.bid = row["item_bid"].toInt(), .bind = row["bind"].toInt()},
                .uiId = kWindow,
                .price = {row["gold_bind"].toInt() ? "gold_bind" : "gold", row["price"].toInt64()},
                .oldPrice = row["old_price"].toInt64(),
                .sign = row["on_sale"].text(),
                .left = "购买剩余次数：" + (left == kUnlimited ? Language::get("market", 1) : std::to_string(left)),
                .isSoldOut = left <= 0,
                .flashes = row["ani_id"].toInt() > 0,
                .buy = [type, id] { opening().c14123(type, id); }};
            // In an award entry, index 0 is the count to reach, 1 the item and 3 its amount. The
            // count also names the reward when its state is looked up.
            for (const Value& prize : row["award"].items()) {
                const int count = prize.at(0).toInt(), status = opening().getRewardState(id, count);
                offer.goals.push_back({count, goalState(status != OpenServerController::Early, status == OpenServerController::Claimed),
                    {{.bid = prize.at(1).toInt(), .num = prize.at(3).toInt64()}}});
            }
            offers.push_back(std::move(offer));
        }
        // Type 0 keeps the title of the layout; type 1 reads text 30, type 4 text 33.
        if (type) setText("Text_Title", Language::get("openServer", kTitles + type));
        showOffers(std::move(offers), opening()._assistanceData.gold(),
            GM::getCurServerTime() + opening().getOpenActivityTime(OpenServerController::assistanceId(type)));
    }
};

// --- Value gifts, each on certain days

class OverFlowGift final : public UIer {
public:
    // The buttons must be added to gifts_ before focusOn() at the end can choose one. Gift types
    // count from 1 and tabs from 0, hence the - 1 there.
    OverFlowGift() : UIer("KaiFuKuangHuan.ChaoZhiLiBao") {
        for (int gift = 1; gift <= kGifts; ++gift) {
            auto& button = getControl<Button>(fmt::format("Button{}", gift));
            button.setTitle(opening().getGiftNameByType(gift));
            gifts_.addBtn(button);
        }
        setControlTouch("Button_Buy", [this] { ask_([this] { opening().c13606(1, shown()); }); });
        // The answer frees ask_ and draws the current gift again, so that the count left is up to
        // date.
        on([this](const msg::s13606&) {
            ask_.answered();
            show(gifts_.curIndex());
        });
        // A new day can start or end a sale but does not change the gift itself, so the icons and
        // the preview are left alone.
        on(EVENT_OPEN_SERVER_DAY, [this] { showSale(); });
        gifts_.focusOn(opening().getDefaultType() - 1);
    }

private:
    static constexpr int kGifts = 3, kItemSource = 449;
    int shown() const { return gifts_.curIndex() + 1; }

    void show(int index) {
        const Value& gift = opening().getGiftDataByType(index + 1);
        const char* banners[] = {"Image_ZhuangBeiXuanChuan", "Image_AiQingXuanChuan", "Image_ShiZhuangXuanChuan_1"};
        // Exactly one banner is visible. The array needs kGifts names, in the order of the gift
        // types.
        for (int i = 0; i < kGifts; ++i) getControl(banners[i]).setVisible(i == index);
        setText("BitmapFontLabel_1", std::to_string(gift["gold"].toInt()));
        const auto icons = RewardIcons::in(*this, "Item{}", Reward::list(gift["item"]), kItemSource);
        highlightPrizes(icons, gift["showItem"], gift["res"].toInt());
        const Value& rate = gift["resRate"];
        // The rates are percentages: 80 becomes a scale of 0.8, and 100 is the fallback. Icons
        // without an "Effect" child are skipped.
        for (ItemIcon* icon : icons)
            if (Node* light = icon->child("Effect"))
                light->setScale({static_cast<float>(rate.at(0).toDouble(100) / 100), static_cast<float>(rate.at(1).toDouble(100) / 100)});
        showPrizePreview(getControl("Panel_Show"), gift["careerRes"], gift["res2"].text());
        showSale();
    }

    void showSale() {
        const Value& gift = opening().getGiftDataByType(shown());
        const int today = Hooks::openServerDays(), first = gift["openDay"].toInt(), days = gift["days"].toInt();
        // Never below 0, even if more were bought than the config now allows.
        const int most = gift["num"].toInt(), left = std::max(most - opening().getFlowGiftBuyNum(shown()), 0);
        // A sale covers days days, counting the first: with first 3 and days 2 it runs on days 3
        // and 4, is early on day 2 and over on day 5.
        const bool isEarly = today < first, isOver = today >= first + days;
        setText("Text_Word_ShengYu", Language::get("openServer", isEarly ? 20 : 24));
        // Before the sale this shows the number of days until it starts, afterwards a fixed text,
        // and during it the time from getTime().
        setText("Text_ShiJian",
            isEarly      ? fill(Language::get("openServer", 21), first - today)
                : isOver ? Language::get("openServer", 11)
                         : TimeUtils::sec2DayHourMin(opening().days.getTime(first, days)));
        setText("Text_CiShu", fill(Language::get("openServer", 9), left, most));
        getControl<Label>("Text_CiShu").setTextColor(left ? GREEN : PURE_RED);
        // Buying needs both a running sale and a purchase left, so a gift that is bought out stays
        // disabled even while its time runs.
        getControl<Button>("Button_Buy").setEnabled(!isEarly && !isOver && left);
    }

    const AskOnce ask_{*this};
    Tabber gifts_{this, &OverFlowGift::show};
};

WINDOW("openserver.OpenServerCloudShop", OpenServerCloudShop)
WINDOW("openserver.OpenServerCloudShopResult", OpenServerCloudShopResult)
WINDOW("openserver.OpenServerAssistance", OpenServerAssistance)
WINDOW("openserver.OverFlowGift", OverFlowGift)
