// What all players donate together: each gift brings its giver something, and the whole server reaches goals.
#include "controls/Goals.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/events/Donation.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

// Gifts of gold, gifts of items and claims of goals all go out as c14156 with a different kind.
// The constructor asks for the state with c14155, and show() leaves the page as it is until a
// donation item is known. After that, each of the listed events redraws everything from the
// donation controller. Gifts pass through ask_, while a claim from the goal bar is sent directly.
class DailyFullDonate final : public ActivityPage {
public:
    DailyFullDonate() : ActivityPage("XianShiHuoDong.QuanMinJuanXian", ActivityIconId::dailyDonate) {
        setControlTouch("Button_YuanBuy", &DailyFullDonate::giveGold);
        setControlTouch("Button_ItemCost", &DailyFullDonate::giveItems);
        setControlTouch("Button_Tips", [] { UIManager::addTipLayer(create("DungRuleTips", Args(48225))); });
        for (const auto event : {EVENT_DAILY_DONATE_REFRESH, EVENT_DAILY_DONATE_COMMIT_REFRESH, EVENT_DAILY_DONATE_GET_REWARD_REFRESH,
                 EVENT_DAILY_DONATE_WORLD_NUM_REFRESH, EVENT_ROLE_BAG_CHANGE})
            on(event, &DailyFullDonate::show);
        on([this](const msg::s14156&) { ask_.answered(); });
        donation_.c14155();
        SetController::getInstance().c10920(1, DailyRedIds::DailyDonate);
        donation_.checkDailyDonateRed();
        show();
    }

private:
    // Counted anew in the bag at each call, so the check before a gift does not depend on the
    // number last drawn.
    int64_t held() const { return RoleBagController::getInstance().getBagItemNumByBid(donation_.donateItem.bid()); }

    void giveGold() {
        constexpr int kAsk = 48203;
        // The question can stay open longer than the page. The weak pointer is therefore tested
        // before anything is reached through the captured this, which would dangle once the page
        // is gone.
        SysDialogNewBox::show({.msgId = kAsk, .params = {std::to_string(donation_.donateGold)}, .callback = [this, page = Weak<Node>(this)] {
                                   if (page) ask_([this] { donation_.c14156(Donation::DonateGold); });
                               }});
    }
    void giveItems() {
        // The comparison is with the cost of a single gift: if one takes 3 items, holding 2 brings
        // the message and no request.
        if (held() < donation_.donateItem.num()) return Message::showMsg(Language::get("common", 11));
        ask_([this] { donation_.c14156(Donation::DonateItem); });
    }

    void show() {
        const msg::ItemCost& item = donation_.donateItem;
        if (!item.bid()) return;  // the first answer is still to come
        setText("Text_YuanNum", std::to_string(donation_.donateGold));
        setText("Text_CostNum", std::to_string(item.num()));
        getControl<Image>("Image_CostItem").setPicture(ResPathManager::getItemImageByBid(item.bid()));
        for (const char* name : {"Text_1_0", "Text_1_0_0"}) setText(name, ItemConfig::infoOf(item.bid()).name);
        setText("Text_HaveNum", std::to_string(held()));
        setText("Text_Num", std::to_string(donation_.personalDonateTime));

        const auto icons = RewardIcons::in(getControl("ListView_ItemAward"), Reward::list(donation_.ownRewardList), kHub);
        // Icons are matched to the raw reward list by index, since the effect is read from there.
        // The two must keep the same order.
        for (size_t i = 0; i < icons.size(); ++i) icons[i]->setQualityEffect(donation_.ownRewardList.Get(static_cast<int>(i)).effect_id());

        std::vector<Goal> goals;
        for (const Value& row : GetConfig("daily")["worldDonate"][donation_.donateGroupId].items()) {
            const int num = row["num"].toInt();
            const bool isClaimable = row["type"].toInt() == 1;  // others hold for all by themselves
            goals.push_back({.num = num,
                .state = isClaimable ? goalState(num <= donation_.worldDonateTime, donation_.alreadyTakenLists.contains(num))
                                     : GoalState::Early,
                .text = row["desc"].text(),
                .picture = row["icon"].text()});
        }
        // The last row supplies the total to reach, which takes for granted that the rows rise.
        // Without rows the total is 0, as back() must not be called on an empty vector.
        setText("Text_AllNum", fill(Language::get("rechargeAct", 9), donation_.worldDonateTime, goals.empty() ? 0 : goals.back().num));
        goals_.show(donation_.worldDonateTime, goals);
    }

    Donation& donation_ = Donation::getInstance();
    const AskOnce ask_{*this};
    // The number of a goal is also its key: the claim sends the same num that show() looks up
    // among the claims already made.
    GoalBar goals_{getControl("Panel_AllAward"), {.uiId = kHub, .claim = [this](int num) { donation_.c14156(Donation::DonateClaim, num); }},
        GoalBar::BySteps};
};

WINDOW("rechargereward.DailyFullDonate", DailyFullDonate)
