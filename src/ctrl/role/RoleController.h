// The own role: its records and currencies, and all that becomes of it. Whatever a feature wants to know of the role
// stands here. The server's answers change it, and an event tells of every change:
//
//     RoleController& role = RoleController::getInstance();
//     if (role.roleAssetsVo.gold < price) ...
//     on(EVENT_ROLE_ASSETS_CHANGE, &ShopWindow::showMoney);
//
// A window that shows much of it redraws once for many changes: see core/pop/Refresh.h.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/role/RoleVo.h"
#include "core/system/Session.h"

namespace msg {
class s10204;
class s10210;
class s10213;
class s10219;
class s11341;
}  // more in RoleVo.h
class Image;
class Label;
class Role;
class SceneObject;

// What comes with EVENT_ROLE_BASE_CHANGE; and with EVENT_ROLE_INFO_CHANGE_EFFECT, for each attribute that rose. Others
// bring a number: EVENT_ROLE_LEVEL_UP the former level, EVENT_ROLE_VIP_CHANGE, EVENT_ROLE_FACTION_CHANGE and
// EVENT_ROLE_TOUXIAN_CHANGE what is new, EVENT_ROLE_SELECT_TARGET_RETURN the GameConfig::ObjectType, 0 for none.
struct RoleBaseChange {
    const RoleBaseVo &originData, &curData;
};
struct RoleAttrRise {
    std::string_view atom;
    int64_t newValue, oldValue;
};

// Level 0: sealed.
struct GodWeaponVo {
    int type = 0, lev = 0;
    int64_t exp = 0;
};

class RoleController final : public Ctrl<RoleController> {
public:
    RoleController();
    void init();  // with each main scene; asks for the records the first time

    // --- Who it is. The records are refilled in place; EVENT_ROLE_INIT comes with each full record, so also after every
    // reconnection.
    RoleBaseVo roleBaseVo;
    RoleInfoVo roleInfoVo;
    RoleAssetsVo roleAssetsVo;
    RoleOtherVo roleOtherVo;
    bool roleInit = false;  // the records have arrived
    std::optional<RoleInfoVo> _roleAttr;  // its own attributes, by which equipment is scored

    int64_t rid = 0;  // as chosen at the login
    std::string srv_id;
    void setRoleInfo(int64_t id, const std::string& server) { rid = id, srv_id = server; }
    std::pair<int64_t, std::string> getRoleInfo() const { return {rid, srv_id}; }
    bool isRole(int64_t id, const std::string& server) const;
    bool isInFaction() const { return roleBaseVo.gid != 0; }
    int getCurCareer() const { return roleBaseVo.career * 10 + roleBaseVo.career_sub; }
    int getRoleTransformCareer() const;  // 0 for none
    int getWorldExpAdd() const;  // per cent of experience more, for who trails the world level
    int64_t getAnimateByKey(int key) const { return appearanceOf(roleOtherVo.animate, key); }

    void c10200();  // the full record
    void c10201();
    void c10202();
    void c10203();
    void c10256();

    // Levels above GameConfig::topLev show as peak levels, counted from 1 again.
    static void showRoleLev(Label* text, int lev, bool showLv = false);  // showLv: "Lv.12"
    static std::string getTextLev(int lev, bool showLv = false);

    // --- Its figure, and where it stands
    Weak<Role> role;  // nothing before the first scene
    void setRole(Role* figure);
    struct BornInfo {
        int bornX = 0, bornY = 0, bornDir = 2;
    };
    void setBornInfo(const BornInfo& born) { born_ = born; }
    const BornInfo& getBornInfo() const { return born_; }
    int curSceneMode = -1, lastSceneMode = -1;  // GameConfig::SceneMode; -1: none yet
    int mountBid = 0;  // the mount in use, 0 for none; kept by the mounts
    void checkRideMount(bool mounts);  // mounts after a fight, or dismounts, where the scene asks for it
    void roleSceneChange();  // its HP, MP or pools changed: EVENT_ROLE_SCENE_CHANGE
    void s10219(const msg::s10219& d);  // new looks of a figure; features may bring their own

    // --- Targets and fights
    bool canSelect(SceneObject* figure) const;
    SceneObject* selectTarget(bool isSkill = false);  // the nearest; without a skill also an NPC, and a toast for none
    SceneObject* selectEnemy();  // the nearest player whom it may fight, with a toast for none
    bool isFighting() const { return fighting_.value_or(false); }
    void showFightingText(bool fights);  // the figure reports it
    void showAttackWarning(bool repeatForever);  // little HP: the edges of the screen blink
    void stopAttackWarning();
    void c10214();  // does the fight go on?
    void c10216(int mode);  // GameConfig::RoleMode

    int reliveType = 0;  // of the last request
    void c10211(int method);  // to revive; the death's message names the methods

    // --- Combat power
    // Of a set of attributes, by their names in gameData ("hp_max"). Names without a weight count nothing.
    using Attributes = std::map<std::string, double, std::less<>>;
    int64_t getPowerByArgs(const Attributes& args) const;
    void powerChangeStart(int64_t oldPower, int64_t newPower);
    void setPowerChangeState(bool held) { power_.held = held; }  // rises wait, and show as one ...
    void freePower();  // ... from here on
    void setShowPowerState(bool shown) { isShowPowerUp = shown; }
    bool isShowPowerUp = true;

    // --- Attribute points
    bool rolePointInit = false;  // the server has told
    int leftRolePoint = 0;  // free ones
    std::map<int, int64_t> rolePointList;  // spent ones by attribute code
    void c10241();
    void c10242(const std::vector<KeyVal>& lists);  // spends them, by attribute code
    void c10242(const std::vector<KeyVal>& lists, const Owner& asker, std::function<void()> callback);  // calls on success

    // --- HP and MP pools, name, head, time away
    int64_t leftHpPoolNum = 0, leftMpPoolNum = 0;
    void c10222(int hpPercent, int mpPercent);  // below which the pools are used
    void c10223();
    enum Pool { HpPool = 1, MpPool = 2 };
    void c10552(int buyType, int buyNum);

    int changeNameFreeTime = 0;  // how often it was renamed
    void c10232(const std::string& newName, bool isAutoBuy);
    void c10240();
    void c10224(bool enableCustom);  // shows the uploaded head

    int64_t offLineLeftTime = -1;  // seconds of hang-up while offline; -1: not known yet
    void c10246();

    int splitRewardStatus = 0;  // for the download of a split build; 1: to be claimed
    bool isGetSplitReward() const { return splitRewardStatus == 1; }
    void c10250();
    void c10251();

    void c12571();  // buffs of NPCs: EVENT_NPC_BUFF
    void c12572();
    void c10209(int64_t id, const std::string& server);  // another player's record, which opens its window

    // --- Fashion. EVENT_ROLE_FASHION_UPDATE tells of changes.
    std::map<int, int> activeFashionLs;  // how often a fashion was activated, by its id
    int getFashionNum(int fashionId) const;  // the same for one, 0 for none
    std::set<int> wearFashionLs;
    int fashionLev = 0, fashionHide = 0;
    int64_t fashionExp = 0;
    bool getFashionRedPoint(int fashionType = 0) const;  // an item in the bag activates one: of that type, 0 for any
    void c11340(bool hides);
    void c11341();
    void c11342(int itemBid, int itemNum);  // activates with that many items
    enum FashionOper { PutOn = 0, TakeOff = 1 };
    void c11343(int fashionId, int operType);
    void c11344(const std::vector<int64_t>& idList);  // takes fashion items of the bag apart, for the fashion level

    // --- Divine weapons. EVENT_GODWEAPON_INFO tells of changes.
    std::optional<std::map<int, GodWeaponVo>> godWeaponMap;  // by type; nothing until the server has told
    GodWeaponVo getGodWeapon(int type) const;  // sealed and empty when it is not known
    bool isGodWeaponDue(int type) const;  // what the bag holds raises it by a level
    void updateRoleWeaponRedPoint();
    void c11354();
    void c11355(int itemBid, int itemNum);  // feeds; the material tells which weapon

    // --- The red dot of the main screen's role button. It is on while any of the role's features has something to do:
    // each adds its test once, and calls for an update whenever the answer may have changed.
    bool roleAddPointRed = false, fashionRedPoint = false, wadpondRedPoint = false;
    void addRoleRedPoint(const Owner& feature, std::function<bool()> isDue);
    void updateRoleRedPoint();

private:
    void followRecords();  // the messages, by the files that handle them
    void followChanges();
    void followLife();
    void followFashion();
    void followWeapons();
    void s10201(const msg::s10201& d);
    void s10203(const msg::s10203& d);
    void s10204(const msg::s10204& d);
    void s10208(const msg::s10208& d);
    void s10210(const msg::s10210& d);
    void s10213(const msg::s10213& d);
    void s11341(const msg::s11341& d);
    void roleLevelUp(int lev);
    void upLvEffect();
    void vipTimeEffect();
    void checkRedWithAssets();
    static bool isButtonOpen(std::string_view button);  // the feature behind a button of the role window
    void onRoleBagUpdate();
    void relive(int64_t hp);

    BornInfo born_;
    std::shared_ptr<const msg::s10210> deadData_;  // came before the figure
    std::optional<bool> fighting_;
    Weak<Image> attackWarning_;
    int roleLev_ = 0;  // of the last base message
    bool isInit_ = false, isShowWorldExp_ = true, isShowAttackWarning_ = false;
    Timer assetsDelay_, powerSound_;
    struct PowerChange {
        bool held = false;
        std::optional<int64_t> from;
        int64_t to = 0;
    } power_;
    struct {
        Life asker;
        std::function<void()> call;
    } addPoint_;
    struct RedPoint {
        Life feature;
        std::function<bool()> isDue;
    };
    std::vector<RedPoint> redPoints_;
};
