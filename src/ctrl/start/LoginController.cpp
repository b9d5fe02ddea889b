#include "ctrl/start/LoginController.h"

#include "core/Controller.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/App.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SDKInterface.h"
#include "core/system/SystemUtils.h"
#include "core/system/autoconfig.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Clock.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"
#include "engine/node/Stage.h"
#include "login.pb.h"

namespace {

constexpr int kMostAttempts = 3;  // to bring the role back into the game
constexpr int kMostWaits = 5;  // seconds for the scene's data
constexpr double kRetryDelay = 3;  // from one attempt to the next, however soon the first fails
constexpr double kPatience = 25;  // for an answer; a connection takes up to 20, with a second address
constexpr int kAfterMidnight = 2;  // seconds: who asks too early is told of the old day once more
constexpr int kCorrection = 60;  // seconds that the server's time may be put right by
constexpr const char* kClientKind = "mobile_game_client-----";
constexpr int kAdult = 0;

bool isInGame() { return App::CURRENT_SCENE_NAME() == "MainScene"; }

// Counts the days of the local calendar.
int64_t dayOf(int64_t time) {
    std::tm local = Clock::local(time);
    return timegm(&local) / (24 * 3600);
}

msg::c10100 loginRequest(const std::string& account, const ServerInfo::Server& server, int64_t time) {
    const DeviceInfo info = SystemUtils::getDeviceInfo();
    const std::vector<std::string> addresses = SystemUtils::getLocalIP();
    const std::string build = GM::isIOS() ? SystemUtils::getBuildVersion() : "";
    const std::string ticket = md5Text(account + std::to_string(time) + std::to_string(kAdult) + server.server_key);
    const std::pair<int, std::string> args[] = {
        {1, account},
        {2, std::to_string(time)},
        {3, ticket},
        {4, std::to_string(kAdult)},
        {5, addresses.empty() ? "127.0.0.1" : addresses[0]},
        {6, server.srv_id},
        {7, std::to_string(autoconfig::RESVERSION)},
        {8, info.system},
        {9, SDKInterface::getDeviceCode()},
        {12, autoconfig::APPENVI.empty() ? "inner" : autoconfig::APPENVI},
        {13, info.model},
        {14, info.brand},
        {15, info.processor},
        {16, info.instructionSet},
        {17, info.memory},
        {18, info.graphics},
        {19, std::to_string(SystemUtils::getCurrentNetStatus())},
        {20,
            GM::isAndroid()   ? "1"
                : GM::isIOS() ? "2"
                              : "3"},
        {21, autoconfig::DIFF_DIR_NAME},
        {22, build.empty() ? "1.0000" : build},
        {23, autoconfig::PLATSDK ? SDKInterface::vertify_key : ""},
        {24, autoconfig::PLATSDK ? SDKInterface::getPushId() : ""},
    };
    msg::c10100 request;
    for (const auto& [key, val] : args) {
        auto* arg = request.add_login_args();
        arg->set_key(key);
        arg->set_val(val);
    }
    return request;
}

// In front also of the loading window: without a connection that never ends.
Weak<UIer> show(std::unique_ptr<UIer> window) {
    if (GetMainUI() && !GetMainUI()->isInFront()) {
        UIer* shown = Stage::scene()->add(std::move(window), 999);
        shown->bind({});
        return shown;
    }
    return static_cast<UIer*>(UIManager::addTipLayer(std::move(window)));
}

void hide(Weak<UIer>& window) {
    if (window) window->removeUI(false);
    window = nullptr;
}

}  // namespace

LoginController::LoginController() {
    on(&LoginController::s10100);
    on(&LoginController::s10101);
    on(&LoginController::s10102);
    on(&LoginController::s10206);
    on(&LoginController::s10215);
    on(EVENT_NETWORK_CLOSE, [this] { wentOffline(Lost, Language::get("network", 1)); });
    on(EVENT_CORE_FOREGROUND, &LoginController::c10215);  // the device's clock may have been set meanwhile
    every(1, [this](double) { watchDay(); });
}

// --- Logging in

void LoginController::login(const std::string& account, const ServerInfo::Server& server) {
    account_ = account;
    server_ = server;
    if (server_.port.size() > 1) {
        server_.port = {server_.port[Random::index(static_cast<int>(server_.port.size())) - 1]};
        for (ServerInfo::Server& known : ServerInfo::all_srvs)
            if (known.srv_id == server_.srv_id) known.port = server_.port;  // later logins take it too
    }
    RoleController::getInstance().setRoleInfo(0, "");  // nobody to go on with when the connection is lost
    chooseRoleData_.reset();
    createRoleData_.reset();
    isOffline_ = false;
    offlineCode_ = Lost;
    connect();
}

void LoginController::connect() {
    const int64_t time = Clock::time();
    const std::string& address = GM::isAndroid() || GM::isIOS() ? server_.host : server_.ip;
    GM::setAccount(account_);
    UserDefault::set("SrvIP", address);
    triedAt_ = Clock::now();
    waitForAnswer();
    Neter::connect(
        *this, address, server_.port.empty() ? 0 : server_.port[0], server_.ip, [this, time](bool ok) { ok ? connected(time) : failed(); },
        kClientKind);
}

void LoginController::connected(int64_t loginTime) {
    Neter::send(loginRequest(account_, server_, loginTime));
    takeAnswer();
    // The role goes on at once, and the heart beats when it is in the game again.
    if (const RoleController& role = RoleController::getInstance(); hasRole()) return c10102(role.rid, role.srv_id);
    waitForAnswer();
    Neter::startHeartBeat();
}

bool LoginController::hasRole() const { return !RoleController::getInstance().srv_id.empty(); }

void LoginController::s10100(const msg::s10100& answer) {
    if (answer.code() == 0 && isInGame()) return wentOffline(Ended, answer.msg());  // nobody else would say why
    if (answer.code() == 0) {
        hangUp();
        return EventManager::dispatch(EVENT_LOGIN_NETWORK, {.kind = LoginNetwork::ServerClose, .msg = answer.msg()});
    }
    if (!hasRole()) takeAnswer();
    if (!isInGame()) isOffline_ = false;
    LoginNetwork result{.kind = LoginNetwork::Roles};
    for (const msg::LoginRole& r : answer.roles())
        result.roles.push_back({r.rid(), r.srv_id(), r.name(), r.sex(), r.career(), r.lev(), r.realm(), r.reg_time()});
    EventManager::dispatch(EVENT_LOGIN_NETWORK, result);
}

// --- One request at a time

bool LoginController::mayAsk() const {
    if (!Neter::isConnected()) Message::showMsg(Language::get("network", 4));
    return Neter::isConnected() && !answerWait_;
}

void LoginController::waitForAnswer() {
    TimerTool::remove(answerWait_);
    answerWait_ = after(kPatience, Neter::reconnect);
}

bool LoginController::takeAnswer() {
    const bool waited = static_cast<bool>(answerWait_);
    TimerTool::remove(answerWait_);
    return waited;
}

// --- Entering the game

void LoginController::c10101(const std::string& name, int sex, int career, int realm) {
    if (!mayAsk()) return;
    createRoleData_ = {.name = name, .sex = sex, .career = career, .realm = realm};
    Neter::send<msg::c10101>([&](auto& r) {
        r.set_name(name);
        r.set_sex(sex);
        r.set_career(career);
        r.set_realm(realm);
    });
    waitForAnswer();
}

void LoginController::s10101(const msg::s10101& answer) {
    if (isInGame() || !takeAnswer()) return;
    if (answer.code() != 1) return EventManager::dispatch(EVENT_CREATE_ROLE_FAIL, answer.msg());
    chooseRoleData_.reset();
    regTime_ = answer.reg_time();
    c10102(answer.rid(), answer.srv_id());
}

void LoginController::c10102(int64_t rid, const std::string& srvId) {
    if (!mayAsk()) return;
    Neter::send<msg::c10102>([&](auto& r) {
        r.set_rid(rid);
        r.set_srv_id(srvId);
    });
    waitForAnswer();
    UserDefault::set("RoleID", std::to_string(rid));
    UserDefault::set("Srv_ID", srvId);
    RoleController::getInstance().setRoleInfo(rid, srvId);
}

void LoginController::s10102(const msg::s10102& answer) {
    if (!takeAnswer()) return;
    if (answer.code() != 1) return wentOffline(isInGame() ? Lost : Ended, answer.msg());
    Neter::startHeartBeat();
    isOffline_ = isInGame();  // until the scene is there: it asks
    if (!isInGame()) return enterGame(answer.timestamp());
    isReceive10300Data = false;
    RoleController::getInstance().c10200();
    waitForScene();
}

void LoginController::enterGame(int64_t serverTime) {
    reportRole();
    GM::TimeDifference = serverTime - Clock::time();
    day_ = dayOf(serverTime - kAfterMidnight);
    App::EnterScene("MainScene");
}

// The features ask the server for the new day's state: a midnight without a connection is told when there is one again.
void LoginController::watchDay() {
    if (!day_ || isOffline_ || !Neter::isConnected()) return;
    const int64_t now = GM::getCurServerTime() - kAfterMidnight, today = dayOf(now);
    if (dayOf(now + kCorrection) < day_) day_ = today;  // the device's clock was ahead by days, and no more
    if (today <= day_) return;
    day_ = today;
    Neter::untilAnswered([this] {  // what is asked for then is asked for again if the connection drops before the answers
        EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
        return this;
    });
}

void LoginController::reportRole() {
    const auto& role = chooseRoleData_ ? chooseRoleData_ : createRoleData_;
    SDKInterface::RoleReport report;
    report.rid = std::to_string(RoleController::getInstance().rid);
    report.serverId = server_.srv_id;
    report.roleName = role ? role->name : "";
    report.sex = role ? std::to_string(role->sex) : "";
    report.level = std::to_string(role ? role->lev : 1);
    report.regTime = std::to_string(regTime_);
    if (createRoleData_ && !chooseRoleData_) {
        report.type = SDKInterface::RoleReport::Created;
        SDKInterface::callSaveRoleInfo(report);
    }
    if (!autoconfig::PLATSDK || std::exchange(GM::isSendedRoleInfo, true)) return;
    report.type = SDKInterface::RoleReport::Entered;
    SDKInterface::callSaveRoleInfo(report);
}

void LoginController::c10215() {
    if (Neter::isConnected()) Neter::send<msg::c10215>();
}

void LoginController::s10215(const msg::s10215& answer) { GM::TimeDifference = answer.unix_timestamp() - Clock::time(); }

// --- Losing the connection, and finding back

void LoginController::s10206(const msg::s10206& notice) { wentOffline(notice.offline_code(), notice.msg()); }

// Who is offline has no connection: nothing that would still come over it can bring the player back behind a dialog.
// From here the way leads into the game or, after some attempts, to the offline window.
void LoginController::wentOffline(int code, const std::string& text) {
    if (roleOfflineUI_ || offlineCode_ == Ended) return;
    hangUp();
    if (auto* game = OnlineGame::get()) game->connectionLost();
    const bool again = std::exchange(isOffline_, true);  // a connection that led nowhere is a failed one
    if (!again) loginCount_ = 0, fromOffLineUI_ = false;
    loginMsg_ = text;
    offlineCode_ = code;
    if (code == Lost) {
        openReconnectWaitting();
        again ? failed() : connect();
    } else if (code == Ended) {
        closeReconnectWaitting();
        SysDialogNewBox::show({.msg = text, .callback = GM::restartGame, .hideClose = true, .ends = true});
    } else openRoleOffline(code);
}

void LoginController::hangUp() {
    Neter::close();
    for (Timer* timer : {&sceneWait_, &retry_, &answerWait_}) TimerTool::remove(*timer);
}

void LoginController::failed() {
    hangUp();
    EventManager::dispatch(EVENT_LOGIN_NETWORK, {.kind = LoginNetwork::ConnectFalse});
    if (!isInGame()) return;  // the start window asks what to do
    if (++loginCount_ >= kMostAttempts) return openRoleOffline();
    retry_ = after(std::clamp(triedAt_ + kRetryDelay - Clock::now(), 0.0, kRetryDelay), [this] { connect(); });
}

void LoginController::waitForScene() {
    reconnectTimeCount_ = 0;
    sceneWait_ = every(1, [this](double) {
        ++reconnectTimeCount_;
        if (auto* game = OnlineGame::get(); game && reconnectTimeCount_ == 1) game->reconnectRequest();
        if (isReceive10300Data) {
            TimerTool::remove(sceneWait_);
            isOffline_ = false;
            closeRoleOffline();
            closeReconnectWaitting();
        } else if (reconnectTimeCount_ > kMostWaits) Neter::reconnect();
    });
}

void LoginController::setOffline(bool offline) { isOffline_ = offline || !Neter::isConnected(); }

void LoginController::reLogin() {
    closeRoleOffline();
    isOffline_ = true;  // also when a scene has come since the window opened
    loginCount_ = 0;
    fromOffLineUI_ = true;
    openReconnectWaitting();
    hangUp();
    connect();
}

void LoginController::backLogin() { GM::removeAllAndRestartGame(); }

void LoginController::openRoleOffline(int state) {
    closeReconnectWaitting();
    if (roleOfflineUI_) return;
    loginCount_ = 0;
    roleOfflineUI_ = show(UIer::create("login.RoleOffLine", Args(state, loginMsg_)));
    if (std::exchange(fromOffLineUI_, false)) Message::showMsg("一键重连失败，请检查网络状况");
}

void LoginController::closeRoleOffline() {
    hide(roleOfflineUI_);
    fromOffLineUI_ = false;
}

void LoginController::openReconnectWaitting() {
    if (isInGame() && !loginLoadingUI_) loginLoadingUI_ = show(UIer::create("login.LoginLoading", Args(Language::get("network", 4))));
}

void LoginController::closeReconnectWaitting() { hide(loginLoadingUI_); }

CONTROLLER(LoginController)
