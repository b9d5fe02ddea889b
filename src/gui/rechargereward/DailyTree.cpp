// All players water one tree together. Whoever has done his share claims what it bears.
#include "controls/Goals.h"
#include "controls/ItemIcon.h"
#include "controls/Price.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/WishingTree.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/node/Action.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

// Watering by item, watering by gold and claiming all go out as c13656 with a different kind. The
// tree, the bag and s13655 set off the same Refresh, which redraws the page from the controller's
// state. The picture of the tree goes by the waterings of all players, while a claim also needs
// the player's own minimum. Watering passes through ask_ and claims are sent directly, but both
// stop once isOver() holds.
class DailyTree final : public ActivityPage {
public:
    DailyTree() : ActivityPage("XianShiHuoDong.ShenShu", ActivityIconId::dailyTree, "word_xianshihuo_shenshu") {
        setControlTouch("Button_GanLu", [this] { water(WishingTree::TreeByItem); });
        setControlTouch("Button_YuanBao", [this] { water(WishingTree::TreeByGold); });
        // A local of the constructor, so the handler of s13655 below captures it by value; a
        // reference would dangle after the return.
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {EVENT_DAILY_TREE, EVENT_ROLE_BAG_CHANGE_DELAY}) on(event, refresh);
        on([refresh](const msg::s13655&) { refresh(); });
        on([this](const msg::s13656&) { ask_.answered(); });
        show();
    }

private:
    void water(int how) {
        if (isOver()) return;
        const msg::ItemCost& item = tree_.dailyTreeUpItem;
        const bool isByItem = how == WishingTree::TreeByItem;
        // The price checked depends on the way chosen: the item with its number or an amount of
        // gold. A true result ends the touch before anything is sent.
        if (GM::showItemSourceTips({isByItem ? Price(Reward::of(item)) : Price("gold", tree_.dailyTreeUpGold)})) return;
        ask_([this, how] {
            tree_.c13656(how);
            // The tree swells and settles within a quarter of a second as the request goes out,
            // without waiting for the answer.
            getControl("Image_Shu").run(Act::sequence(Act::scaleTo(0.1, 1.05f), Act::scaleTo(0.15, 1)));
        });
    }

    void show() {
        const int all = tree_.dailyTreeTimes, own = tree_.dailyTreeTimesOwn, needed = tree_.dailyTreeMinTimes;
        int stage = 1;
        // The last stage reached wins, so the rows must rise. With stages at 0, 100 and 500, a
        // count of 120 takes the picture of the second; if none is reached, picture 1 stays.
        for (const msg::TreeStage& one : tree_.dailyTreeShow)
            if (one.times() <= all) stage = one.pic();
        getControl<Image>("Image_Shu").setPicture(fmt::format("UIImages/huodong_shenshu_{}.png", stage));
        setText("Text_QuanFu", std::to_string(all));
        setText("Text_GeRen", fmt::format("{}/{}", own, needed));
        getControl<Label>("Text_GeRen").setTextColor(Color::hex(own < needed ? "FF6E55" : "7CE8B4"));

        const msg::ItemCost& item = tree_.dailyTreeUpItem;
        ItemIcon::in(getControl("Slot_GanLu"), item.bid(),
            {.Limit = {{RoleBagController::getInstance().getBagItemNumByBid(item.bid()), item.num()}}})
            .setItemTipEx(kHub);
        showPrice(getControl("Price"), "gold", tree_.dailyTreeUpGold);

        std::vector<Goal> goals;
        // Both conditions must hold. With 3 of 5 own waterings, a box at 500 stays closed even if
        // all players together have reached 1000; the fifth makes it due. The number of times is
        // also the key of the claim.
        for (const msg::TimesReward& row : tree_.dailyTreeList)
            goals.push_back({row.times(), goalState(own >= needed && all >= row.times(), tree_.dailyTreeGet.contains(row.times())),
                Reward::list(row.items())});
        boxes_.show(all, goals);
    }

    WishingTree& tree_ = WishingTree::getInstance();
    const AskOnce ask_{*this};  // to water the tree
    GoalBar boxes_{getControl("Bar_JiangLi"),
        {.uiId = kHub,
            .claim =
                [this](int times) {
                    // Tested at the touch itself, because the boxes can still be on screen when
                    // the activity ends.
                    if (!isOver()) tree_.c13656(WishingTree::TreeClaim, times);
                }},
        GoalBar::BySteps};
};

WINDOW("rechargereward.DailyTree", DailyTree)
