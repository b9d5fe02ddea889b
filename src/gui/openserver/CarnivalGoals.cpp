// Pages of the carnival that reward what the player reaches: in the guild, with pets, by first kills and by hunts.
#include <algorithm>

#include "controls/Goals.h"
#include "core/config/ObjectsConfig.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/events/OpenServerController.h"
#include "engine/base/Format.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

namespace {

OpenServerController& opening() { return OpenServerController::getInstance(); }

}  // namespace

// Common base of the pages: a subclass turns its configuration and the current progress into a
// list of goals, and show() hands that list to goals_, with the due ones first. A subclass calls
// show() again whenever its data changes, and the whole list is then built anew. Claims go out
// through the function given to the constructor, with the goal's num as the id.
class CarnivalGoals : public ActivityPage {
protected:
    CarnivalGoals(std::string_view layout, const std::string& early, std::function<void(int num)> claim)
        : ActivityPage(layout, 0), goals_(*this, {.uiId = 416, .claim = std::move(claim), .early = early}) {}
    // The first drawing can't be in the constructor above: goals() is pure virtual there, and the
    // subclass does not exist yet.
    void ready() override { show(); }
    virtual std::vector<Goal> goals() const = 0;
    void show() { goals_.showDueFirst(goals()); }

    // The statuses are compared by their order, so a claimed goal also passes as reached. Claimed
    // must stay above Due.
    static GoalState stateOf(int status) { return goalState(status >= OpenServerController::Due, status >= OpenServerController::Claimed); }
    static std::vector<Value> rowsBy(const char* key, const char* list) {
        std::vector<Value> rows = GetConfig("open")[list].items();
        // Sorts a copy and leaves the configuration as it is. Rows with equal keys keep their
        // configured order.
        std::ranges::stable_sort(rows, {}, [key](const Value& row) { return row[key].toInt(); });
        return rows;
    }

private:
    GoalRows goals_;
};

// Guild goals with a limited number of places. Unlike the other pages, this one keeps the server's
// answers itself, in states_: s13685 fills it and s13686 changes single entries.
class OpenServerFaction final : public CarnivalGoals {
public:
    OpenServerFaction()
        : CarnivalGoals("KaiFuKuangHuan.KaiZongLiPai", Language::get("rechargeAct", 11), [](int id) { opening().c13686(id); }) {
        showDays([] { return opening().daysLeft(openServerID::faction); });
        on(EVENT_OPEN_SERVER_FACTION_LIST, [this](const msg::s13685& d) {
            // Entries are replaced by id; goals that the answer does not name keep what was known.
            for (const msg::GuildGoal& goal : d.list()) states_[goal.target_id()] = goal;
            show();
        });
        on(EVENT_OPEN_SERVER_FACTION_ITEM, [this](const msg::s13686& d) {
            states_[d.target_id()].set_status(OpenServerController::Claimed);
            states_[d.target_id()].set_rest_num(d.rest_num());
            show();
        });
        on([](const msg::s13686& d) {
            if (d.code() != 1) opening().c13685();  // others were faster, or an answer was lost
        });
        on(EVENT_ROLE_INIT, [] { opening().c13685(); });  // after a lost connection
        // Comes last, when the listeners for the answer are in place.
        opening().c13685();
    }

private:
    std::vector<Goal> goals() const override {
        std::vector<Goal> all;
        for (const Value& row : rowsBy("seq", "guildAchieve")) {
            const int id = row["targetId"].toInt();
            const auto goal = states_.find(id);
            // Goals that the server has not told about yet are skipped, so the page is empty until
            // the first list is there.
            if (goal == states_.end()) continue;
            const int places = goal->second.rest_num();
            const GoalState state = stateOf(goal->second.status());
            // Reached, but with 0 places left. The goal is shown as early, and its go function
            // still sends the claim, so the answer comes from the server and not from this page.
            const bool isTooLate = state == GoalState::Due && !places;  // the server says so
            all.push_back({.num = id,
                .state = isTooLate ? GoalState::Early : state,
                .rewards = Reward::list(row["awardItems"]),
                .text = fmt::format("{}<br/><font color='#7CE8B4'>剩余名额：{}</font>", row["describe"].text(), places),
                .go = isTooLate ? std::function<void()>([id] { opening().c13686(id); }) : nullptr});
        }
        return all;
    }
    std::map<int, msg::GuildGoal> states_;  // by their id
};

// Pet goals. Nothing is stored here: each drawing asks the controller for the status of each goal,
// and the rebate event only triggers a new drawing.
class OpenServerPet final : public CarnivalGoals {
public:
    OpenServerPet()
        : CarnivalGoals("KaiFuKuangHuan.ChongWuShengJie", Language::get("rechargeAct", 11), [](int id) { opening().c13693(id); }) {
        showDays([] { return opening().daysLeft(openServerID::petRebate); },
            [] { return opening().getOpenActivityTime(openServerID::petRebate); });
        on(EVENT_OPEN_SERVER_PET_REBATE, [this] { show(); });
        opening().checkPetRed();
    }

private:
    std::vector<Goal> goals() const override {
        std::vector<Goal> all;
        for (const Value& row : rowsBy("targetId", "petAchieve")) {
            const int id = row["targetId"].toInt();
            all.push_back({.num = id,
                .state = stateOf(opening().checkPetCellStatus(id)),
                .rewards = Reward::list(row["awardItems"]),
                .text = row["describe"].text()});
        }
        return all;
    }
};

// First kills of world bosses. The boss's bid serves as the goal's number, for the status as well
// as for the claim.
class OpenServerBossFirstKill final : public CarnivalGoals {
public:
    OpenServerBossFirstKill()
        : CarnivalGoals("KaiFuKuangHuan.BossShouSha", Language::get("openServer", 23), [](int id) { opening().c14116(id); }) {
        showDays([] { return opening().daysLeft(openServerID::bossFirstKill); },
            [] { return opening().getOpenActivityTime(openServerID::bossFirstKill); });
        on(EVENT_OPEN_SERVER_BOSS_KILL, [this] { show(); });
    }

private:
    std::vector<Goal> goals() const override {
        std::vector<Goal> all;
        for (const Value& row : rowsBy("bid", "bossKill")) {
            const int bid = row["bid"].toInt();
            // Can be null for a bid without a monster row; the text then has an empty name and
            // level 0.
            const auto* boss = ObjectsConfig::getConfigByBid<MonsterRow>(bid);
            all.push_back({.num = bid,
                .state = stateOf(opening().checkBossKillCellStatus(bid)),
                .rewards = Reward::list(row["item"]),
                .text = fmt::format("击杀世界BOSS<br/><font color='#7CE8B4'>{} Lv.{}</font>", boss ? boss->name : "", boss ? boss->lev : 0),
                .go = [bid, link = row["link"].at(0)] { UIManager::loadUILayer(link["layerId"].toInt(), bid, GameLinkUtil::tabOf(link)); }});
        }
        return all;
    }
};

// Goals for numbers of hunts. They are identified by their place in the configuration, so the
// numbering has to be done before the sorting.
class OpenServerDraw final : public CarnivalGoals {
public:
    OpenServerDraw() : CarnivalGoals("KaiFuKuangHuan.XunBaoFanLi", Language::get("openServer", 26), [](int id) { opening().c14132(id); }) {
        showDays([] { return opening().daysLeft(openServerID::draw); });
        for (const auto event : {EVENT_OPEN_SERVER_DRAW_INFO, EVENT_OPEN_SERVER_DRAW_ITEM}) on(event, [this] { show(); });
    }

private:
    std::vector<Goal> goals() const override {
        constexpr int kNames[] = {28, 29, 27};  // of the kinds of hunts
        const Value& rows = GetConfig("open")["drawReward"];
        std::vector<Goal> all;
        for (const Value& row : rows.items()) {
            // As each row adds one goal, the size of the list plus one is the row's place counted
            // from 1. Leaving out a row would shift the ids of all that follow.
            const int id = static_cast<int>(all.size()) + 1, kind = row["drawType"].toInt(), needed = row["drawTimes"].toInt();
            const auto hunts = opening().drawTimes.find(kind);
            // A kind that is not in the map counts as 0 hunts.
            const int done = hunts == opening().drawTimes.end() ? 0 : hunts->second;
            // Kinds 1, 2 and 3 read texts 28, 29 and 27. The clamp keeps other kinds inside the
            // array.
            const std::string name = Language::get("openServer", kNames[std::clamp(kind, 1, 3) - 1]);
            all.push_back({.num = id,
                .state = goalState(done >= needed, opening().drawGet.contains(id)),
                .rewards = Reward::list(row["reward"]),
                .text = fill(Language::get("openServer", 25), name, std::min(done, needed), needed),
                .go = [link = row["link"]] { GameLinkUtil::link(link); }});
        }
        // Sorted by the hunts needed. A goal finds its row again through its number: num 4 reads
        // row 3. Goals that need the same number stay in configured order.
        std::ranges::stable_sort(
            all, {}, [&rows](const Goal& goal) { return rows.at(static_cast<size_t>(goal.num) - 1)["drawTimes"].toInt(); });
        return all;
    }
};

WINDOW("openserver.OpenServerFaction", OpenServerFaction)
WINDOW("openserver.OpenServerPet", OpenServerPet)
WINDOW("openserver.OpenServerBossFirstKill", OpenServerBossFirstKill)
WINDOW("openserver.OpenServerDrawUI", OpenServerDraw)
