// Logs the account in, creates roles and enters the game with one, and keeps the connection: a lost one is made
// again by itself, and the role goes on where it was. The player makes one request at a time, and an answer that nobody
// waits for, a late or a double one, changes nothing.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/patch/ServerInfo.h"
#include "core/pop/UIer.h"
#include "core/system/Service.h"
#include "core/system/Session.h"

namespace msg {
class s10100;
class s10101;
class s10102;
class s10206;
class s10215;
}

struct LoginRoleVo {
    int64_t rid = 0;
    std::string srv_id, name;
    int sex = 0, career = 1, lev = 1, realm = 1;
    int64_t reg_time = 0;
};

// What comes with EVENT_LOGIN_NETWORK.
struct LoginNetwork {
    enum Kind { Roles, ConnectFalse, ServerClose } kind;
    std::vector<LoginRoleVo> roles = {};
    std::string msg = {};  // why the server refuses
};

// What the running game does about its connection. The main scene provides it once its main screen is loaded.
class OnlineGame : public Service<OnlineGame> {  // by MainScene
public:
    virtual void connectionLost() = 0;  // fights, ways and the team end; the role stands
    virtual void reconnectRequest() = 0;  // asks again for what the server tells only once
};

class LoginController final : public Ctrl<LoginController> {
public:
    LoginController();

    void login(const std::string& account, const ServerInfo::Server& server);
    void c10101(const std::string& name, int sex, int career, int realm);  // create a role, and enter with it
    void c10102(int64_t rid, const std::string& srvId);  // enter the game
    void c10215();  // what time the server has
    void reLogin();  // the offline window's button
    void backLogin();  // to the start screen
    void hangUp();  // and wait for nothing more

    void setRoleList(std::vector<LoginRoleVo> roles) { roleList_ = std::move(roles); }
    const std::vector<LoginRoleVo>& getRoleList() const { return roleList_; }
    void setChooseData(const LoginRoleVo& role) {
        if (!answerWait_) chooseRoleData_ = role, regTime_ = role.reg_time;  // else another one is entering
    }
    int64_t getRegTime() const { return regTime_; }
    const ServerInfo::Server& getLoginServer() const { return server_; }
    const std::string& account() const { return account_; }

    // The connection was lost, and what the scene holds is not yet there again.
    bool isOffline() const { return isOffline_; }
    void setOffline(bool offline);  // without a connection it stays so
    bool isReceive10300Data = false;  // set by whoever takes the scene's data

    void openRoleOffline(int state = 0);
    void closeRoleOffline();

private:
    enum OfflineCode { Lost = 0, Ended = 1 };  // others are states of the offline window
    void s10100(const msg::s10100& answer);
    void s10101(const msg::s10101& answer);
    void s10102(const msg::s10102& answer);
    void s10206(const msg::s10206& notice);
    void s10215(const msg::s10215& answer);

    void connect();
    void connected(int64_t loginTime);
    void failed();  // an attempt to connect, or to come back
    bool hasRole() const;  // one that has entered, or is about to
    bool mayAsk() const;
    void waitForAnswer();
    bool takeAnswer();  // whether it was waited for
    void enterGame(int64_t serverTime);
    void watchDay();
    void reportRole();
    void wentOffline(int code, const std::string& text);
    void waitForScene();
    void openReconnectWaitting();
    void closeReconnectWaitting();

    std::string account_;
    ServerInfo::Server server_;
    std::vector<LoginRoleVo> roleList_;
    std::optional<LoginRoleVo> chooseRoleData_, createRoleData_;
    int64_t regTime_ = 0, day_ = 0;

    bool isOffline_ = false, fromOffLineUI_ = false;
    int offlineCode_ = Lost, loginCount_ = 0, reconnectTimeCount_ = 0;
    double triedAt_ = 0;
    std::string loginMsg_;
    Timer sceneWait_, retry_, answerWait_;
    Weak<UIer> roleOfflineUI_, loginLoadingUI_;
};
