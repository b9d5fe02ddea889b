// The islands of the world server: crystals to collect, monsters, and bosses that cost strength.
#include "controls/Countdown.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/SceneController.h"
#include "gui/boss/BossPage.h"

namespace {

// Shows each island of the table as a floor of the boss page, with its bosses, crystals and
// monsters as entries. The base page calls showFloor, which builds the entries, and then asks for
// what is left, the state of a row, the limits of the chosen entry and the way there. Counts and
// times come from the controller's record for the island's map, and two events renew the rows from
// it. Crystals and monsters are reached by going to their map, bosses by a call of their own.
constexpr int kSecondFloorFrom = 451;  // a level

WorldServerController& world() { return WorldServerController::getInstance(); }

}  // namespace

class WorldServerBoss final : public BossPage {
public:
    explicit WorldServerBoss(const Args& args) : BossPage("ShiJieFu.ShenShou", args, &world()._bossList) {
        killRecords_ = 551;
        setText("Time", WorldServerController::nextUpdate());
        on(EVENT_WORLDSERVER_BOSS_INFO, [this] {
            refreshAll();
            // This event also renews the limits of the chosen entry; the update event below renews
            // the rows alone.
            if (chosen()) showChosen(*chosen());
        });
        on(EVENT_WORLDSERVER_BOSS_UPDATE, &WorldServerBoss::refreshAll);
        std::vector<std::string> names;
        // Level 450 begins on floor 1, level 451 on floor 2, provided there are two islands.
        int first = Hooks::roleLevel() < kSecondFloorFrom || islands().size() < 2 ? 1 : 2;
        for (const Value& island : islands().items()) {
            names.push_back(island["name"].text());
            // A wanted monster outweighs the level. The name has just been added, so the size is
            // the number of this floor counted from 1; if several floors have the monster, the
            // last one wins.
            if (monBid_ && std::ranges::count(island["list"].items(), monBid_, [](const Value& one) { return one["bid"].toInt(); }))
                first = static_cast<int>(names.size());
        }
        showFloors(names, first);
    }

private:
    // The table writes 3 for a boss where the page uses 0; kindOf translates that one value, and 1
    // and 2 are the same in both.
    enum Kind { Boss, Crystal, Monster, BossInTable };
    static const Value& islands() { return GetConfig("kfWorld")["island"]; }
    static int kindOf(const Value& row) { return row["type"].toInt() == BossInTable ? Boss : row["type"].toInt(); }
    const Value& island() const { return islands().at(static_cast<size_t>(floor_ - 1)); }
    int mapBid() const { return island()["mapBid"].toInt(); }

    void showFloor(int floor) override {
        floor_ = floor;
        std::vector<Entry> entries;
        for (const Value& row : island()["list"].items())
            entries.push_back({.bid = row["bid"].toInt(),
                .conf = row,
                .kind = kindOf(row),
                .objectType = kindOf(row) == Crystal ? GameConfig::ObjectType::ELEM : GameConfig::ObjectType::MONSTER,
                .drops = kindOf(row) == Boss});
        showEntries(std::move(entries));
    }

    void refreshAll() {
        for (const Value& row : island()["list"].items()) refresh(kindOf(row), row["bid"].toInt());
    }

    WorldServerController::Count countOf(const Entry& entry) const {
        // A map without a record gets an empty one here, and a bid that is not found gives an
        // empty Count, so callers need no check of their own.
        const auto& island = world().bossMapInfo[mapBid()];
        const auto& counts = entry.kind == Crystal ? island.elem : island.mon;
        const auto found = counts.find(entry.bid);
        return found == counts.end() ? WorldServerController::Count() : found->second;
    }
    int leftOf(const Entry& entry) const override { return countOf(entry).num; }
    void showState(Button& row, const Entry& entry) override {
        // Only a time still ahead starts a countdown.
        if (const int64_t next = countOf(entry).cd; next > GM::getCurServerTime())
            Countdown::show(getControl<Label>(row, "TextBMF_daojishi"), next);
    }

    void showChosen(const Entry& entry) override {
        auto& used = BossController::getInstance();
        const int elemType = entry.conf["elemType"].toInt();
        // All bosses draw on one shared count of strength, crystals on one for each elemType, and
        // monsters have no limit, so their counters are emptied.
        if (entry.kind == Boss) showLeft(9, BossConfig::getMisc()["ancientMaxTired"].toInt(), used._ridgeTired);
        else if (entry.kind == Crystal)
            showLeft(14, GetConfig("kfWorld")["misc"]["kf_island_elem_tired_max"][elemType].toInt(), used.elemTired[elemType]);
        else setCounters("");
    }

    // The window stays until the role is there.
    void go(const Entry& entry) override {
        // The map compared is that of the floor shown. If the role is already on it, a crystal or
        // monster only brings a message and no request.
        if (entry.kind == Boss) world().goToBoss(entry.bid);
        else if (mapBid() == SceneController::getInstance().sceneBid) Message::showMsg(Language::get("boss", 15));
        else world().c12261(WorldServerController::Go, mapBid(), {0, 0}, entry.bid);
    }

    // Counted from 1, while the table counts from 0, hence the minus one in island(). It starts at
    // 1 so that a refresh before the first showFloor still finds an island.
    int floor_ = 1;
};

WINDOW("worldserver.WorldServerBoss", WorldServerBoss)
