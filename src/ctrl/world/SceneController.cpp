/*
 * Brings the role into the scenes that the server names, and sends the requests made there. An
 * entry from s10300 waits in waiting_ until init has supplied the MainScene, and loadScene goes to
 * work once both are there. It sets sceneMode and sceneBid, by which several queries go, then
 * swaps the map and announces the mode. Using a thing takes c10320 and c10321, tied together by
 * waitingCollect_: while the timer started by the second runs, the first is refused.
 */
#include "ctrl/world/SceneController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/patch/Updator.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/pop/SceneExit.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResCacheManager.h"
#include "core/system/SoundController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/host/UserDefault.h"
#include "scene.pb.h"
#include "scenes/MainScene.h"

using namespace GameConfig;

namespace {

constexpr double kSearchPause = 1;
constexpr double kCollectAnswer = 10;  // without one, things and portals can be used again
constexpr int kSplitDownload = 469;  // the window's UI id

// What is stored as text; without a number the device's own limit.
int playerCount() {
    // The usual number is 30 on iOS and 15 elsewhere. A stored number is held within 0 and 30, so
    // 50 counts as 30.
    const int usual = GM::isIOS() ? SceneController::scenePlayerCountMax : SceneController::scenePlayerCountMax / 2;
    return static_cast<int>(
        std::clamp<int64_t>(parseWhole(UserDefault::get("PlayerCount"), usual), 0, SceneController::scenePlayerCountMax));
}

// On iOS 99903 already lies outside, so there the step from 99902 to 99903 has to pass the
// download check.
bool isNewPlayerScene(int mapId) { return mapId == 99901 || mapId == 99902 || (mapId == 99903 && !GM::isIOS()); }

// For a count of 100 the result lies within 0 and 99. The inner max keeps the upper bound at 0
// when the count is 0, since std::clamp must not get an upper bound below the lower one.
int clamped(int value, int count) { return std::clamp(value, 0, std::max(count - 1, 0)); }

template <class Request> Request elementRequest(int64_t id, int type) {
    Request request;
    request.set_id(id);
    request.set_type(type);
    return request;
}

}  // namespace

SceneController::SceneController() : scenePlayerCount(playerCount()) {
    // Calls on() once for each handler given, so a new handler needs its place in this list
    // besides its declaration.
    const auto listen = [this](auto... handlers) { (on(handlers), ...); };
    using Self = SceneController;
    listen(&Self::s10300, &Self::s10301, &Self::s10302, &Self::s10303, &Self::s10304, &Self::s10306, &Self::s10307, &Self::s10308,
        &Self::s10309, &Self::s10310, &Self::s10311, &Self::s10312, &Self::s10313, &Self::s10315, &Self::s10316, &Self::s10318,
        &Self::s10319, &Self::s10320, &Self::s10321, &Self::s10324, &Self::s10325, &Self::s10326, &Self::s10327, &Self::s10328,
        &Self::s10329, &Self::s10330, &Self::s10331, &Self::s10336, &Self::s10340, &Self::s10341, &Self::s10342, &Self::s10343,
        &Self::s10449, &Self::s10351, &Self::s10352, &Self::s10353, &Self::s10354, &Self::s11105);
    on(EVENT_DUNG_QUIT, [] { Pathfinding::getInstance().hideFindingEffect(); });
}

// --- Entering a scene

// A scene that was told before there was a place for it stands as soon as all controllers have started.
void SceneController::init(MainScene& scene) {
    scene_ = &scene;
    after(0, [this] { loadScene(); });
}

void SceneController::s10300(const msg::s10300& d) {
    LoginController::getInstance().isReceive10300Data = true;
    waiting_ = {d.bid(), {d.x(), d.y()}, d.dir()};
    loadScene();
}

void SceneController::loadScene() {
    if (!scene_ || !waiting_) return;
    // The entry is taken out before it is used, so a later call does not load the same scene a
    // second time.
    const Entry entry = *std::exchange(waiting_, std::nullopt);
    auto& role = RoleController::getInstance();
    auto& login = LoginController::getInstance();
    // The first scene after a lost connection. The offline mark is taken back and the local state
    // reset even if the same map still stands; only for another map are the controllers started,
    // if the role is not set up yet, or the boss tips of a dungeon hidden.
    if (login.isOffline()) {
        login.setOffline(false);
        resetData();
        const bool stands = scene_->isInited() && scene_->getMapID() == entry.bid;
        if (!stands && !role.roleInit) scene_->initControllers();
        else if (!stands && scene_->isFuben())
            if (Node* tips = GetMainUI() ? GetMainUI()->screen().find("bossTips") : nullptr) tips->stopActions(), tips->setVisible(false);
    }

    // Looked up before the mode and map id change, so an unknown map leaves both as they were.
    // With a scene standing a message is enough; without one the player has nowhere to stay, and
    // the dialog leads back to the login.
    const MapData* map = MapConfig::getMapGridDataById(entry.bid);
    if (!map) {
        Logger::debug("服务端通知客户端 加载/切换 场景时,获取mapConfig错误", entry.bid);
        if (scene_->isInited()) Message::showMsg("前方云雾封路，暂时无法前往！");
        else
            SysDialogNewBox::show({.msg = "此处云雾封路，请返回后重新进入！",
                .callback = [] { LoginController::getInstance().backLogin(); },
                .hideClose = true,
                .ends = true});
        return;
    }
    // The server's cell is pulled into the map, so x 120 on a map 100 wide becomes 99, and a
    // direction outside 0 to 7 becomes FDirDown.
    role.setBornInfo({clamped(entry.cell.x, map->width), clamped(entry.cell.y, map->height),
        entry.dir >= 0 && entry.dir < 8 ? entry.dir : ActionDir::FDirDown});

    // The old values are kept for the steps below: the event reports the former mode, and the
    // sound plays only when the map really changes, not for the first scene, where lastBid is 0.
    const int lastMode = std::exchange(sceneMode, map->type), lastBid = std::exchange(sceneBid, entry.bid);
    // A use begun in the old scene must not hold up c10320 in the new one.
    TimerTool::remove(waitingCollect_);
    scene_->replaceGameMap(entry.bid);
    if (lastBid && lastBid != entry.bid) SoundController::getInstance().playEffect("ui_fly");
    Pathfinding::getInstance().flyEffect();
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = sceneMode, .lastMode = lastMode});
    enterMapHangUp();
    ResCacheManager::changeScene();
}

// What does not survive a lost connection.
void SceneController::resetData() {
    if (auto* quests = QuestService::get()) quests->reload();
    if (GuideManager::isGuideStart()) GuideManager::end();
    if (auto* team = TeamService::get()) team->leaveTeamLocally();
}

void SceneController::enterMapHangUp() {
    if (auto* battle = AutoBattle::get(); battle && MapConfig::getMapById(sceneBid)["enterHangup"].toInt() == 1)
        battle->startHangUp(HangUpType::Attack);
}

// --- Queries

int SceneController::getSceneObjMapId(int objectType, int bid) const {
    const char* table = objectType == ObjectType::MONSTER ? "monPos"
        : objectType == ObjectType::NPC                   ? "npcPos"
        : objectType == ObjectType::ELEM                  ? "elemPos"
                                                          : nullptr;
    if (!table) return 0;
    // An NPC that is present now counts as being on the current map, whatever its table row says.
    if (objectType == ObjectType::NPC && EntityManager::getInstance().getObjectByBid(objectType, bid))
        return scene_ ? scene_->getMapID() : sceneBid;
    return GetConfig(table)[bid]["pos"].at(0).toInt();
}

bool SceneController::isOverPlayerLimit() const { return EntityManager::getInstance().getPlayers().size() > scenePlayerCount; }

bool SceneController::isInNormalScene() const {
    constexpr int modes[] = {
        SceneMode::save, SceneMode::normal, SceneMode::normalboss, SceneMode::newplayer, SceneMode::worldboss, SceneMode::normalHangUp};
    return std::ranges::find(modes, sceneMode) != std::end(modes);
}

bool SceneController::isPkModeLock() const { return MapConfig::getMapById(sceneBid)["modeLock"].toInt() == 1; }

bool SceneController::checkNextSceneIsDownloaded(int mapBid) {
    // Holds back just one kind of step: from a new player map to one outside, while a split
    // version is not fully downloaded. From 99901 to 99902 the way is free.
    if (!Updator::isSplitVersion() || Updator::isDownloaded() || !isNewPlayerScene(sceneBid) || isNewPlayerScene(mapBid)) return true;
    const MainUI* main = GetMainUI();
    // The window is named after its module so that find recognises it, and a second refusal does
    // not put another on top.
    if (const std::string window = UIManager::moduleOf(kSplitDownload); main && !main->find(window))
        UIManager::addTipLayer(UIer::create(window))->setName(window);
    Message::showMsg(Language::get("splitdownload", 9));
    return false;
}

// --- Requests

void SceneController::c10302() {
    // Taken back before the request goes out, so that earlier data does not pass for the new
    // answer.
    elemAndNpcDataBack_ = false;
    Neter::send<msg::c10302>();
}

void SceneController::c10306(Cell cell) {
    // A negative coordinate is no cell of the map; nothing is sent.
    if (cell.x < 0 || cell.y < 0) return;
    Neter::send<msg::c10306>([&](auto& r) {
        r.set_x(cell.x);
        r.set_y(cell.y);
    });
}

bool SceneController::c10320(int64_t id, int type, const Role::Collect* collect) {
    if (waitingCollect_) return false;
    if (Role* role = GetRole()) {
        // Without a collect the role stands as well; only a given one with no time lets it walk
        // on.
        if (!collect || collect->time > 0) role->stand();
        else role->send306Pos();  // what takes no time holds nobody up, but the server has to know that it is in reach
    }
    // The caller's collect is copied, as its pointer need not outlive this call.
    collectParam_ = collect ? *collect : Role::Collect{.id = id};
    Neter::send(elementRequest<msg::c10320>(id, type));
    return true;
}

void SceneController::c10321(int64_t id, int type, std::function<void()> success) {
    // The timer does nothing when it ends; it counts only as long as it runs. Its end after ten
    // seconds opens the way for c10320 even if no answer came.
    waitingCollect_ = after(kCollectAnswer, [] {});
    collectSuccessCall_ = std::move(success);
    Neter::send(elementRequest<msg::c10321>(id, type));
}

void SceneController::c10326(int64_t id, int64_t itemId) {
    Neter::send<msg::c10326>([&](auto& r) {
        r.set_id(id);
        r.set_item_id(itemId);
    });
}

void SceneController::c10327(Cell cell, int moveMs) {
    Neter::send<msg::c10327>([&](auto& r) {
        r.set_x(cell.x);
        r.set_y(cell.y);
        r.set_move_ms(moveMs);
    });
}

void SceneController::c10329(Cell cell, int mapBid, bool isFree) {
    SceneExit::goElsewhere([cell, mapBid, isFree, ask = flights_] {
        // The inner lambda refers to values held by the outer one, so ask must not keep it beyond
        // that one's life. The role stops only when the request is really sent.
        ask([&] {
            if (Role* role = GetRole()) role->stand();
            Neter::send<msg::c10329>([&](auto& r) {
                r.set_x(cell.x);
                r.set_y(cell.y);
                r.set_map_bid(mapBid);
                r.set_is_free(isFree);
            });
        });
    });
}

void SceneController::c10345(int64_t id) {
    Neter::send<msg::c10345>([&](auto& r) { r.set_id(id); });
}

void SceneController::c10351(const std::vector<JumpPoint>& path) {
    Neter::send<msg::c10351>([&](auto& r) {
        for (const JumpPoint& point : path) {
            auto* to = r.add_jump_path();
            to->set_id(point.id);
            to->set_jump_x(point.cell.x);
            to->set_jump_y(point.cell.y);
        }
    });
}

void SceneController::c10353(int64_t rid, const std::string& srvId) {
    Neter::send<msg::c10353>([&](auto& r) {
        r.set_rid(rid);
        r.set_srv_id(srvId);
    });
}

void SceneController::c11105() {
    // A call during the pause is dropped, not sent later.
    if (searchPause_) return;
    Neter::send<msg::c11105>();
    searchPause_ = after(kSearchPause, [] {});
}

CONTROLLER(SceneController)
OPENING(SceneController, init, *GetMainScene())
