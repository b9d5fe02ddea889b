/*
 * Checks the role's level, chapter and main quest against a map's config row to tell whether the
 * map is open, and opens the map window. A newly opened map passes through three methods:
 * checkCurNewMapUnlock finds it, showNewMap opens the window for it, and presented stores it in a
 * setting so that it is not found again. For some event scenes sceneMarks also gathers extra marks
 * from config tables, chosen by the scene's mode.
 */
#include "ctrl/world/MapController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/config/StarBossConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "ctrl/story/TaskLogic.h"
#include "ctrl/world/SceneController.h"

using namespace GameConfig;

namespace {

constexpr int kWindow = 317, kWorldTab = 2;
constexpr int kPresentedMap = 999;  // a setting
constexpr int kNobodys = 8511;

// The pictures stand in the order of the ids, so 8511 takes index 0 and 8513 index 2. Any other id
// gives an empty path instead of reading beyond the table.
const char* crystalIcon(int resId) {
    constexpr const char* kIcons[] = {
        "UIImages/common_icon_ziyuanbai.png", "UIImages/common_icon_ziyuanhong.png", "UIImages/common_icon_ziyuanlan.png"};
    return resId >= kNobodys && resId < kNobodys + 3 ? kIcons[resId - kNobodys] : "";
}

Cell cellOf(const Value& pair) { return {pair.at(0).toInt(), pair.at(1).toInt()}; }

// A row holds map, bid, x and y in this order; rows of other maps are passed over.
std::vector<MapMark> bossesOf(int mapBid) {
    std::vector<MapMark> marks;
    for (const Value& row : GetConfig("kfBattlefieldConst")["boss_pos"].items())
        if (row.at(0).toInt() == mapBid)
            marks.push_back({.type = MapShowType::mon, .bid = row.at(1).toInt(), .cell = {row.at(2).toInt(), row.at(3).toInt()}});
    return marks;
}

std::vector<MapMark> treasureMarks(int mapId) {
    std::vector<MapMark> marks;
    for (const Value& monster : StarBossConfig::getCSrvTrsMonsByMap(mapId).items())
        marks.push_back({.type = MapShowType::mon, .bid = monster["bid"].toInt(), .cell = {monster["x"].toInt(), monster["y"].toInt()}});
    return marks;
}

std::vector<MapMark> guildWarMarks() {
    const Value& war = GetConfig("KfGuildWar")["conf"];
    std::vector<MapMark> marks;
    for (const Value& row : war["crystal_location"].items()) {
        const int bid = row.at(0).toInt();
        marks.push_back({.type = MapShowType::elem,
            .bid = bid,
            .cell = {row.at(1).toInt(), row.at(2).toInt()},
            .res = crystalIcon(Hooks::crystalResId(bid)),
            .isShow = true});
    }
    // The camps are listed in the order of mode_ex_id: side becomes 1 for red and 2 for blue. A
    // role with mode_ex_id 2 therefore gets text 17 at red and text 18 at blue.
    int side = 0;
    for (const char* camp : {"faction_red_xy", "faction_blue_xy"}) {
        const bool isOwn = RoleController::getInstance().roleBaseVo.mode_ex_id == ++side;
        marks.push_back({.type = MapShowType::custom, .cell = cellOf(war[camp]), .text = Language::get("factionbattle", isOwn ? 18 : 17)});
    }
    return marks;
}

}  // namespace

MapController::MapController() {
    provide();
    Hooks::isMapLock.provide(*this, [](int mapBid) { return isMapLock(mapBid); });
    on(EVENT_ROLE_MOVE_END, [this] { setFindPath({}); });
}

// A condition is listed only if the map's row sets it, met or not. The number given to add is the
// fixed place of its words in "unlock": 0 level, 1 chapter, 2 quest. A map that asks for a quest
// alone still takes its words from place 2.
std::vector<MapController::Lock> MapController::getMapLockInfo(int mapBid) {
    const Value& map = MapConfig::getMapById(mapBid);
    std::vector<Lock> locks;
    const auto add = [&](int line, bool isMet) { locks.push_back({isMet, map["unlock"].at(line).text()}); };
    if (const int lev = map["lev"].toInt(); lev > 0) add(0, RoleController::getInstance().roleBaseVo.lev >= lev);
    if (const Value& page = map["taskPage"]; page.size() >= 2)
        add(1, ChapterController::getInstance().isObtainChapter(page.at(0).toInt(), page.at(1).toInt()));
    if (const int story = map["taskBianhao"].toInt(); story > 0) {
        const TaskRow* quest = TaskController::getInstance().getCurMainTaskConfig();
        // Without a current main quest the condition counts as not met.
        add(2, quest && story <= quest->taskBianhao);
    }
    return locks;
}

// A map without conditions has an empty list, for which all_of is true, so it is open.
bool MapController::isMapLock(int mapBid) { return !std::ranges::all_of(getMapLockInfo(mapBid), &Lock::isMet); }

// The list starts with the last map, so the first open one is the farthest. If it runs 30, 20, 10
// and 30 is locked, 20 is found; the result is 20 until the setting holds 20, and 0 from then on.
int MapController::checkCurNewMapUnlock() const {
    const auto farthest = std::ranges::find_if(unlockShowList_, [](const auto& map) { return !isMapLock(map.mapId); });
    return farthest == unlockShowList_.end() || SetController::getInstance().getSetValById(kPresentedMap) == farthest->mapId
        ? 0
        : farthest->mapId;
}

void MapController::presented(int mapBid) { SetController::getInstance().c10917({{kPresentedMap, mapBid}}, true); }

int MapController::unlockMapIndex(int mapBid) const {
    const auto found = std::ranges::find(unlockShowList_, mapBid, &MapConfig::Unlock::mapId);
    return found == unlockShowList_.end() ? 0 : found->index;
}

bool MapController::showNewMap(int mapId, std::function<void()> closed) {
    // Zero is refused first, because checkCurNewMapUnlock also returns 0 when there is nothing new
    // and the two would match.
    return mapId && mapId == checkCurNewMapUnlock() &&
        UIManager::loadUILayer(kWindow, Tag{kWorldTab}, MapLayer{.callback = std::move(closed)});
}

void MapController::openMap() {
    const auto* dungeon = DungeonService::get();
    if ((dungeon && dungeon->isInDungeon()) || MapConfig::getMapById(SceneController::getInstance().sceneBid)["isBanLittlemap"].toInt() == 1)
        return Message::showMsg(Language::get("map", 6));
    UIManager::loadUILayer(kWindow);
}

std::vector<MapMark> MapController::sceneMarks() {
    const auto& scene = SceneController::getInstance();
    switch (scene.sceneMode) {
        case SceneMode::serverwar: return bossesOf(scene.sceneBid);
        case SceneMode::crssSrvTreasure: return treasureMarks(scene.sceneBid);
        case SceneMode::factionbattlesrv: return guildWarMarks();
        default: return {};
    }
}

CONTROLLER(MapController)
