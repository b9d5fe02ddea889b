// The relic of the three realms: an element, monsters and bosses, behind a gate that takes tickets.
#include "controls/ItemIcon.h"
#include "core/message/Message.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Format.h"
#include "gui/boss/BossPage.h"

namespace {

// These helpers are shared by the page and its ticket dialog, so that both judge by the same map
// whether the role is inside.
BossController& relic() { return BossController::getInstance(); }
int mapOfRelic() { return BossConfig::getRelic()["mapBid"].toInt(); }
bool isThere() { return SceneController::getInstance().sceneBid == mapOfRelic(); }

}  // namespace

// Puts three fixed targets, the element, the monster and the guard, before the bosses of the
// relic. How many of the targets are left comes from the controller by kind, and each message from
// the server refreshes their rows and the counters. What the button does depends on where the role
// stands: inside, it walks to the chosen boss; outside, it opens the dialog with the cost of
// entry, provided that entries are left.
class BossThree final : public BossPage {
public:
    explicit BossThree(const Args& args) : BossPage("DaBaoXiTong.SanJieLingXu", args) {
        on(EVENT_BOSS_THREE_INFO, [this](const msg::s10922& d) {
            for (const msg::RelicCount& target : d.info_list()) refresh(target.type(), bidOf(target.type()));
            if (chosen()) showChosen(*chosen());
        });
        std::vector<Entry> entries;
        // The guard takes its looks from the boss table and shows drops like a boss, while the
        // other two use their rows of the relic's list.
        for (const int kind : {Element, Monster, Guard})
            entries.push_back({.bid = bidOf(kind),
                .conf = kind == Guard ? BossConfig::getBoss(bidOf(kind)) : target(kind),
                .kind = kind,
                .objectType = kind == Element ? GameConfig::ObjectType::ELEM : GameConfig::ObjectType::MONSTER,
                .drops = kind == Guard});
        std::ranges::copy(bosses(BossConfig::getRelic()["boss"]), std::back_inserter(entries));
        showEntries(std::move(entries));
    }

private:
    enum Kind { Boss, Element, Monster, Guard };  // the guard is fought like a boss
    // Kinds start at 1 and the list at 0, so Guard (3) reads row 2. Boss (0) has no row here and
    // must not be passed.
    static const Value& target(int kind) { return BossConfig::getRelic()["list"].at(static_cast<size_t>(kind) - 1); }
    static int bidOf(int kind) { return target(kind)["bid"].toInt(); }

    int leftOf(const Entry& entry) const override { return relic().elemList[entry.kind]; }
    void showState(Button& row, const Entry& entry) override {
        // A target with some left keeps its plain row; one with none is greyed and gets a text,
        // the guard a different one from the others.
        if (leftOf(entry) > 0) return;
        row.setGrey(true);
        setText(row, "Text_shuaxin", Language::get("boss", entry.kind == Guard ? 19 : 18));
    }
    void showChosen(const Entry& entry) override {
        const auto count = [](int left) { return fill("<font color='#7CE8B4'>%d</font>", left); };
        // Entries apply to all rows; the count of boss kills is added just for those with drops,
        // the bosses and the guard.
        setCounters("剩余挑战次数：" + count(relic().enterTimes) + "（提升VIP可增加次数）" +
            (entry.drops ? "<br/>BOSS可击杀次数：" + count(relic().bossTimes) : ""));
    }

    void go(const Entry& entry) override {
        // Anything but a boss becomes 0, which means entering without a destination. Inside the
        // relic, the button therefore does nothing for those rows.
        const int monBid = entry.kind == Boss ? entry.bid : 0;
        if (isThere()) {
            if (monBid) BossController::walkToBoss(monBid, true);
        } else if (relic().enterTimes <= 0) Message::showMsg(Language::get("boss", 5));
        else add(UIer::create("boss.BossThreeEnterCost", Args(monBid)), kDialogZ)->bind({});
    }
};

// What the next entry costs. Gold stands in for missing tickets.
class BossThreeEnterCost final : public UIer {
public:
    // The boss to go to; 0: none.
    explicit BossThreeEnterCost(const Args& args) : UIer("DaBaoXiTong.MenPiao") {
        addAlertBackground();
        setControlTouch("ButtonOnlyYes", [this, monBid = args.get<int>()] {
            // Whether the role is inside is asked again on the tap, since that may have changed
            // while the dialog stood open.
            if (monBid) relic().goToBoss(monBid);
            else if (!isThere()) relic().c10904(BossController::Enter, mapOfRelic());
            close();
        });
        const Value& misc = BossConfig::getMisc();
        const int entry = relic().getThreeTimes(), ticket = misc["relicItem"].toInt();
        // Bands hold first entry, last entry and tickets, both ends included: with {1, 2, 1} and
        // {3, 5, 2}, entry 3 needs 2 tickets. If no band fits, need stays 0 and the entry shows no
        // gold.
        int64_t need = 0;
        for (const Value& band : misc["relicItemNum"].items())
            if (band.at(0).toInt() <= entry && entry <= band.at(1).toInt()) need = band.at(2).toInt();
        const int64_t own = RoleBagController::getInstance().getBagItemNumByBid(ticket);
        ItemIcon::in(getControl("Image_wupin"), ticket, {.Limit = {{own, need}}}).setItemTipEx(58);
        setText("Text_1", Language::get("boss", 25));
        setText("Text_2", Language::get("boss", 26));
        setText("Text_num", std::to_string(need));
        // Gold is the price of one ticket times those missing: at 50 each, owning 1 of 3 gives
        // 100. With enough tickets the product would be zero or negative, so the line is hidden.
        setText("Text_2_0", fill(Language::get("boss", 6), misc["relicItemGold"].toInt() * (need - own)));
        getControl("Text_2_0").setVisible(own < need);
    }
};

WINDOW("boss.BossThree", BossThree)
WINDOW("boss.BossThreeEnterCost", BossThreeEnterCost)
