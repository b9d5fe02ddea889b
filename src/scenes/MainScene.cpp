/*
 * Builds and runs the scene of play. The constructor puts up a background, a camera node and the
 * loading window, and a short delay later init() adds the main screen and sends the opening
 * requests. From then on replaceGameMap() changes the place: it clears the figures, disposes of
 * the map or keeps it, and adds the role once its data has come. isInited_ is false during such a
 * change, so isReady() is false too. connectionLost() and reconnectRequest() share isUnanswered_,
 * which tells whether the opening requests must be sent again.
 */
#include "scenes/MainScene.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/figure/Npc.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/system/App.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResCacheManager.h"
#include "core/system/SoundController.h"
#include "core/system/SystemUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Widgets.h"

using namespace GameConfig;

namespace {

Weak<MainScene> running;

constexpr double kBuildDelay = 0.1;  // the loading window is drawn before the heavy work starts
constexpr double kMemoryPass = 600;
constexpr double kWeatherStep = 0.1;
constexpr Color kBackground{102, 156, 168, 255};
constexpr const char* kWeather = "weather";

}  // namespace

MainScene* GetMainScene() { return running.get(); }

MainScene::MainScene() : Listening<Node>(Stage::size()) {
    running = this;
    SceneReady::provide();
    auto* background = add(std::make_unique<Panel>(), BACKGROUND);
    background->setBackground(kBackground);
    background->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
    camera_ = add(std::make_unique<Node>(), MAP);
    camera_->setAnchor(0.5f, 0.5f);
    camera_->setScale(GameMap::cameraScale());
    // Called by hand to centre the camera; there is no map yet, so it stops after that.
    sizeChanged();

    auto loading = std::make_unique<LoadingUI>();
    loading->start();
    loadingUI_ = loading.get();
    add(std::move(loading), LOADING)->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});

    after(kBuildDelay, [this] { init(); });
    // The comma puts both removals under the one condition: on Android, and when getMemoryInfo()
    // returns true.
    every(kMemoryPass, [](double) {
        if (GM::isAndroid() && SystemUtils::getMemoryInfo()) ResCacheManager::removeAllUnused(), ResCacheManager::removeUnusedTextures();
    });
    GM::enableBackPress(*this);
}

void MainScene::sizeChanged() {
    if (!camera_) return;
    camera_->setSize(size());
    camera_->setPosition(size().width / 2, size().height / 2);
    if (!map_) return;
    map_->isResetToCenter = true;
    map_->updateMapPosition();
}

// --- The start

void MainScene::init() {
    Controller::delayLoadRequires();
    auto* main = add(std::make_unique<MainUI>(), MAINUI);
    main->initMainUI = true;
    main->cover = loadingUI_;
    if (auto screen = UIer::create("main.MainUI")) main->screen().add(std::move(screen));
    Message::dispose();
    Message::addToScene(*main, UILevel::MESSAGE);
    initControllers();
    requestServerData();
    // Requests sent without a connection count as unanswered, so the next reconnection repeats
    // them.
    isUnanswered_ = !Neter::isConnected();
    isLoadedMainUI_ = true;
    OnlineGame::provide();
}

void MainScene::initControllers() { Opening::initControllers(); }

void MainScene::requestServerData() {
    Opening::requestServerData();
    on(
        EVENT_ROLE_INIT, [] { Opening::requestForRole(); }, true);
}

// Both halves are needed: the map stands, and the scene's elements and NPCs have been requested.
bool MainScene::isReady() const { return isInited_ && SceneController::getInstance().isElemAndNpcRequest(); }

void MainScene::reconnectRequest() {
    // The flag is read and cleared in one step: the first reconnection after a broken opening
    // repeats the whole opening, a later one sends the shorter request. It calls Opening directly,
    // since this class's requestServerData() would also listen to EVENT_ROLE_INIT a second time.
    std::exchange(isUnanswered_, false) ? Opening::requestServerData() : Opening::reconnectRequest();
    Neter::askAgain();
}

void MainScene::connectionLost() {
    // With |= a loss after loading doesn't wipe out an earlier one that nobody has made good yet.
    isUnanswered_ |= isLoading();
    if (auto* battle = AutoBattle::get(); battle && battle->isHangUping()) {
        // Recorded before the stop, while the hang-up is still running.
        battle->recordHangupState();
        battle->stopHangUp("断线停止挂机");
    }
    Pathfinding::getInstance().stop();
    if (auto* team = TeamService::get()) team->leaveTeamLocally();
    Role* role = GetRole();
    // What stands above this has to happen without a role as well; the rest needs one.
    if (!role) return;
    role->stand();
    role->setFighting(false);
    if (auto* skills = SkillService::get()) skills->setSkillPanelState(role->isTransForm() ? 2 : 1);
}

// --- The map

int MainScene::getMapType() const { return map_ ? map_->getType() : 0; }
bool MainScene::isFuben() const { return getMapType() == SceneMode::dungeon; }
int MainScene::getHangUp() const { return map_ ? map_->getHangUp() : 0; }

void MainScene::replaceGameMap(int mapId) {
    const MapData* data = MapConfig::getMapGridDataById(mapId);
    // An unknown id leaves before anything has changed, so the old map and curMapId_ stay as they
    // were.
    if (!data) return Logger::error("MainScene:replaceGameMap mapId is null.");
    curMapId_ = mapId;
    auto* battle = AutoBattle::get();
    if (battle && battle->isHangUping()) battle->stopHangUp("MainScene:replaceBgMap切换地图");
    auto* skills = SkillService::get();
    if (skills) skills->clearSkillTimer();

    // The figures go first, then the role is taken out of the old map's node, so that disposing of
    // the map can't take the role with it.
    EntityManager::getInstance().removeAll();
    // It waits in the scene, unseen, until the registry puts it on the next map.
    if (Role* role = GetRole(); role && role->parent()) add(role->removeFromScene())->setVisible(false);
    SceneController::getInstance().c10302();

    // Must be worked out before disposeMap() and addMap(), which change map_ and image_. If two
    // maps share one picture, the node is kept and only gets the new map's data; otherwise it is
    // disposed of and a new one is made.
    const bool samePicture = map_ && image_ == data->Image;
    disposeMap(!samePicture);
    if (samePicture) map_->initMapData(mapId, *data);
    else addMap(mapId, *data);
    const auto& born = RoleController::getInstance().getBornInfo();
    map_->updateBornPos({born.bornX, born.bornY});
    map_->refresh();

    // Each map change lets addRole() work once more.
    isCreatedRole_ = false;
    // Without role data the scene listens for it. waitsForRole_ keeps a second map change in the
    // meantime from adding a second listener; addRole() then uses whatever map is current.
    if (RoleController::getInstance().roleInit) addRole();
    else if (!std::exchange(waitsForRole_, true)) on(EVENT_ROLE_INIT, &MainScene::addRole, true);

    if (auto* hud = MainHud::get()) {
        hud->setMapName(data->name);
        hud->setMapPos(fmt::format("{},{}", born.bornX, born.bornY));
        hud->showMapTitle(mapId);
    }
    auto& sound = SoundController::getInstance();
    sound.setBackgroundSound(MapConfig::getMapById(mapId)["soundId"].text());
    sound.playBackgroundSound();
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GuideTriggerType::Scene, mapId);
    if (skills) skills->updateHangUpSkill();
    if (battle) battle->autoStarHangUp();
    // Set last: disposeMap() cleared it, and until here others see a scene that isn't ready.
    isInited_ = true;
}

// The camera owns the map, map_ only watches it. A sceneParticle of 0 means no weather; any other
// number, say 7, becomes the name of the effect, "7".
void MainScene::addMap(int mapId, const MapData& data) {
    map_ = camera_->make<GameMap>(mapId, data);
    image_ = data.Image;
    const int weather = MapConfig::getMapById(mapId)["sceneParticle"].toInt();
    if (!weather) return;
    auto particles = std::make_unique<Particles>(std::to_string(weather));
    particles->setName(kWeather);
    particles->fill();
    particles->play(true);
    map_->addParticle(std::move(particles));
}

// Where the newest scene wants it.
void MainScene::addRole() {
    waitsForRole_ = false;
    // Without a map isCreatedRole_ stays untouched, so a later call can still succeed; with one, a
    // repeated call for the same map does nothing.
    if (!map_ || std::exchange(isCreatedRole_, true)) return;
    const auto& born = RoleController::getInstance().getBornInfo();
    EntityManager::getInstance().addRole({born.bornX, born.bornY}, born.bornDir);

    auto* weather = map_->child<Particles>(kWeather);
    // The timer is kept as the node's data, which shows that this weather already follows the
    // role. That matters when a map with the same picture keeps its node.
    if (!weather || weather->data<Timer>()) return;
    weather->setData(TimerTool::add(*weather, kWeatherStep, [weather](double) {
        // On a stage 720 high the effect sits 360 above the role, and moves along with it ten
        // times a second.
        if (const Role* role = GetRole()) weather->setPosition(role->position() + Vec2{0, Stage::size().height / 2});
    }));
}

void MainScene::disposeMap(bool withNode) {
    isInited_ = false;
    if (Role* role = GetRole(); role && role->isCollect()) role->stopCollect();
    if (auto* battle = AutoBattle::get()) battle->setFubenFindPos(nullptr, 1, 0);
    SoundController::getInstance().stopAllSound();
    if (withNode && map_) map_->dispose();
}

void MainScene::showNpcView(int64_t id, int bid, SceneObject* object) {
    // Held weakly because opening the talk may remove the figure. A figure that is gone, or isn't
    // an Npc, gives a null cast and isn't turned.
    const Weak<SceneObject> npc = object;
    if (auto* talk = NpcTalk::get()) talk->showNpcLayer(id, bid);
    const Role* role = GetRole();
    if (auto* figure = dynamic_cast<Npc*>(npc.get()); figure && role)
        figure->setSpriteRotation(MapPoint::getDirType2(MapPoint::getDirAngle(figure->position(), role->position())));
}

SCENE(MainScene)
