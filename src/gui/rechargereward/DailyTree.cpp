// All players water one tree together. Whoever has done his share claims what it bears.
#include "controls/Goals.h"
#include "controls/ItemIcon.h"
#include "controls/Price.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/node/Action.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

class DailyTree final : public ActivityPage {
public:
    DailyTree() : ActivityPage("XianShiHuoDong.ShenShu", ActivityIconId::dailyTree, "word_xianshihuo_shenshu") {
        setControlTouch("Button_GanLu", [this] { water(RechargeActController::TreeByItem); });
        setControlTouch("Button_YuanBao", [this] { water(RechargeActController::TreeByGold); });
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {EVENT_DAILY_TREE, EVENT_ROLE_BAG_CHANGE_DELAY}) on(event, refresh);
        on([refresh](const msg::s13655&) { refresh(); });
        on([this](const msg::s13656&) { ask_.answered(); });
        show();
    }

private:
    void water(int how) {
        if (isOver()) return;
        const msg::ItemCost& item = acts_.dailyTreeUpItem;
        const bool isByItem = how == RechargeActController::TreeByItem;
        if (GM::showItemSourceTips({isByItem ? Price(Reward::of(item)) : Price("gold", acts_.dailyTreeUpGold)})) return;
        ask_([this, how] {
            acts_.c13656(how);
            getControl("Image_Shu").run(Act::sequence(Act::scaleTo(0.1, 1.05f), Act::scaleTo(0.15, 1)));
        });
    }

    void show() {
        const int all = acts_.dailyTreeTimes, own = acts_.dailyTreeTimesOwn, needed = acts_.dailyTreeMinTimes;
        int stage = 1;
        for (const msg::TreeStage& one : acts_.dailyTreeShow)
            if (one.times() <= all) stage = one.pic();
        getControl<Image>("Image_Shu").setPicture(fmt::format("UIImages/huodong_shenshu_{}.png", stage));
        setText("Text_QuanFu", std::to_string(all));
        setText("Text_GeRen", fmt::format("{}/{}", own, needed));
        getControl<Label>("Text_GeRen").setTextColor(Color::hex(own < needed ? "FF6E55" : "7CE8B4"));

        const msg::ItemCost& item = acts_.dailyTreeUpItem;
        ItemIcon::in(getControl("Slot_GanLu"), item.bid(),
            {.Limit = {{RoleBagController::getInstance().getBagItemNumByBid(item.bid()), item.num()}}})
            .setItemTipEx(kHub);
        showPrice(getControl("Price"), "gold", acts_.dailyTreeUpGold);

        std::vector<Goal> goals;
        for (const msg::TimesReward& row : acts_.dailyTreeList)
            goals.push_back({row.times(), goalState(own >= needed && all >= row.times(), acts_.dailyTreeGet.contains(row.times())),
                Reward::list(row.items())});
        boxes_.show(all, goals);
    }

    RechargeActController& acts_ = RechargeActController::getInstance();
    const AskOnce ask_{*this};  // to water the tree
    GoalBar boxes_{getControl("Bar_JiangLi"),
        {.uiId = kHub,
            .claim =
                [this](int times) {
                    if (!isOver()) acts_.c13656(RechargeActController::TreeClaim, times);
                }},
        GoalBar::BySteps};
};

WINDOW("rechargereward.DailyTree", DailyTree)
