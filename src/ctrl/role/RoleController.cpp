/*
 * Keeps the own role's records in step with the server and passes changes on as events, effects
 * and red points. The constructor registers the handlers. s10208 brings all records at once, while
 * s10201 to s10204 renew them one by one; the figure in the scene is corrected too if there is
 * one. Where a change has to be measured, the old value is copied before the record is
 * overwritten, so the order of these steps matters. Asset changes are also gathered behind a timer
 * for listeners with costly work.
 */
#include "ctrl/role/RoleController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/Hooks.h"
#include "core/figure/Role.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/patch/Updator.h"
#include "core/pop/MainUI.h"
#include "core/role/Services.h"
#include "core/scene/Services.h"
#include "core/skill/BuffController.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SDKInterface.h"
#include "core/system/SoundController.h"
#include "core/system/SystemUtils.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Format.h"
#include "role.pb.h"

namespace {

constexpr int kExp = 1, kCoinBind = 5, kExperience = 12;  // currency codes
constexpr int kDead = 2;  // status
constexpr int kRoleWindow = 308, kRoleRedTip = 100;
constexpr int kLeastCoinGain = 10000;  // smaller ones are not worth an icon
constexpr int kSplitDownloadLevel = 5;
constexpr double kAssetsDelay = 5;

// A split build fetches the rest of the game by itself once the player has settled in, if only over the phone network:
// over Wi-Fi it is the player's choice.
void startSplitDownload(int lev) {
    // The level must match exactly, so a later level-up does not start it. It is asked both on
    // s10208 and on level-ups.
    const bool isDue = lev == kSplitDownloadLevel && SystemUtils::getRealNetStatus() == Device::Mobile;
    if (isDue && Updator::isSplitVersion() && !Updator::isDownloaded() && !Updator::isDownloading()) Updator::start();
}

// The level is passed in because s10201 reports it while roleBaseVo still holds the former one.
void reportLevel(const RoleController& role, int lev) {
    if (!SDKInterface::isOn()) return;
    const LoginController& login = LoginController::getInstance();
    SDKInterface::callSaveRoleInfo({.type = SDKInterface::RoleReport::Level,
        .rid = std::to_string(role.rid),
        .roleName = role.roleBaseVo.name,
        .serverId = login.getLoginServer().srv_id,
        .sex = std::to_string(role.roleBaseVo.sex),
        .level = std::to_string(lev),
        .regTime = std::to_string(login.getRegTime())});
}

void showInfo(Role& figure, const RoleInfoVo& info) {
    figure.maxHp = info.hp_max;
    // Marked as initial, since this sets the figure to a known state and is no hit or healing to
    // be shown.
    figure.updateHP({.value = info.hp, .isInit = true});
    figure.setMoveSpeed(static_cast<float>(info.mspd));
}

void showBase(Role& figure, const RoleBaseVo& base) {
    // Rebuilt only on a real change of career. The weapon body is set again after the reset, with
    // an id derived from the career: 2 gives 12.
    if (figure.vo()->career != base.career) {
        figure.resetFigure(base.career);
        figure.setBody(GameConfig::FigureType::FWEAPON, base.career + 10);
    }
    figure.setFactionName(base.guild_name);
    figure.setMarryName(base.obj_name);
}

// What has changed of them while nothing was told.
void showLooks(Role& figure, const RoleOtherVo& other) {
    Appearances looks = figure.vo()->animate, missed;
    // Zeroing first makes looks that have ended stand out. If the figure has look 1 at 5 and the
    // server no longer names it, it stays 0 here, differs from 5 and goes into the missed ones
    // with 0. Without this step it would remain on the figure.
    for (Appearance& look : looks) look.val = 0;
    mergeAppearances(looks, other.animate);
    for (const Appearance& look : looks)
        if (appearanceOf(figure.vo()->animate, look.key) != look.val) missed.push_back(look);
    // Must follow the comparison above, which still needs the figure's old looks.
    figure.vo()->animate = looks;
    if (!missed.empty()) figure.updateShow(missed);
    figure.vo()->pet_bid = other.pet_bid;
    if (figure.isDisappear() != (other.hidden == 1)) figure.setBuffStatus(GameConfig::BuffStatus::FBuffStatusDisappear, other.hidden == 1);
}

std::vector<RoleAttrRise> risesBetween(const RoleInfoVo& before, const RoleInfoVo& after) {
    std::vector<RoleAttrRise> rises;
// Expands once for each attribute in ROLE_ATTRS and uses its name both as field and as text.
// Attributes that fell or stayed equal give no entry.
#define COMPARE(atom) \
    if (after.atom > before.atom) rises.push_back({#atom, after.atom, before.atom});
    ROLE_ATTRS(COMPARE)
#undef COMPARE
    return rises;
}

}  // namespace

RoleController::RoleController() {
    followRecords();
    followChanges();
    followLife();
    followFashion();
    followWeapons();
    // One condition among those that updateRoleRedPoint asks. Whoever changes one of these three
    // flags must call that method afterwards, as nothing watches them.
    addRoleRedPoint(*this, [this] { return roleAddPointRed || fashionRedPoint || wadpondRedPoint; });
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) { curSceneMode = change.mode, lastSceneMode = change.lastMode; });
    Hooks::roleLevel.provide(*this, [this] { return roleBaseVo.lev; });
    // Answers by currency code, which is first turned into the name under which roleAssetsVo keeps
    // the amount.
    Hooks::roleAsset.provide(*this, [this](int code) { return roleAssetsVo[GameConfig::MoneyCodeMap(code).atom]; });
}

void RoleController::init() {
    stopAttackWarning();  // it was on the former main screen
    isShowWorldExp_ = true;
    // May run more than once, but the request goes out only the first time; the two lines above
    // apply on every run.
    if (!std::exchange(isInit_, true)) c10200();
}

bool RoleController::isRole(int64_t id, const std::string& server) const {
    // Until the base record has come, its rid is 0 and the role is known by rid and srv_id
    // instead. An id of 0 is then refused, or it would match a role that is not known yet.
    return roleBaseVo.rid ? id == roleBaseVo.rid && sameServer(server, roleBaseVo.srv_id) : id && id == rid && sameServer(server, srv_id);
}

int RoleController::getRoleTransformCareer() const { return roleBaseVo.career == 1 ? 99901 : roleBaseVo.career == 2 ? 99902 : 0; }

void RoleController::showRoleLev(Label* text, int lev, bool showLv) { GM::showRoleLevStr(lev, text, showLv); }

std::string RoleController::getTextLev(int lev, bool showLv) {
    // Above topLev the count starts anew: if topLev were 100, level 130 would be written with 30.
    // At topLev itself the plain number is still used, and showLv matters only there and below.
    if (lev > GameConfig::topLev) return fill(Language::get("taskchapter", 62), lev % GameConfig::topLev);
    return (showLv ? "Lv." : "") + std::to_string(lev);
}

// Percentage by which experience grows while the role is behind the world level. Once both
// minimums from the table are met, a lead of 20 gives 90 and a lead of 150 gives 200, the cap;
// otherwise it is 0.
int RoleController::getWorldExpAdd() const {
    const Value& misc = GetConfig("world")["misc"];
    const int lead = roleOtherVo.world_lev - roleBaseVo.lev;
    return roleBaseVo.lev >= misc["levMin"].toInt() && lead >= misc["levWorldLess"].toInt() ? std::min(70 + lead, 200) : 0;
}

void RoleController::roleSceneChange() { EventManager::dispatch(EVENT_ROLE_SCENE_CHANGE); }

void RoleController::c10200() { Neter::send<msg::c10200>(); }
void RoleController::c10201() { Neter::send<msg::c10201>(); }
void RoleController::c10202() { Neter::send<msg::c10202>(); }
void RoleController::c10203() { Neter::send<msg::c10203>(); }
void RoleController::c10214() { Neter::send<msg::c10214>(); }
void RoleController::c10250() { Neter::send<msg::c10250>(); }
void RoleController::c10251() { Neter::send<msg::c10251>(); }
void RoleController::c10256() { Neter::send<msg::c10256>(); }

void RoleController::followRecords() {
    on(&RoleController::s10201);
    on(&RoleController::s10203);
    on(&RoleController::s10204);
    on(&RoleController::s10208);
    on([this](const msg::s10202& d) {
        roleAssetsVo.readData(d);
        EventManager::dispatch(EVENT_ROLE_ASSETS_CHANGE);
    });
    on([this](const msg::s10243& d) {
        roleAssetsVo.exp = d.exp();
        Message::showExpMsg(d.exp_add(), d.exp_rate());
        EventManager::dispatch(EVENT_ROLE_ASSETS_CHANGE);
    });
    // Holds for the next asset change only: s10204 sets the flag back once it has handled a known
    // currency.
    on([this](const msg::s12559&) { isShowWorldExp_ = false; });
    on([this](const msg::s10214& d) {
        if (!role) return;
        // A code of 1 ends the fight whatever the status says. With another code, only status 1
        // starts one, and other values leave the figure as it is.
        if (d.code() == 1) role->setFighting(false);
        else if (d.status() == 1) role->setFighting(true);
    });
    on([this](const msg::s10250& d) {
        splitRewardStatus = d.awd_status();
        EventManager::dispatch(EVENT_UPDATOR_REWARD, splitRewardStatus);
    });
    // Begins with an empty record, so no value from an earlier answer survives.
    on([this](const msg::s10256& d) { _roleAttr.emplace().readData(d.attrs()); });
    on(EVENT_ROLE_VIP_TIME_ADD, &RoleController::vipTimeEffect);
}

// Comes on entering the game, and again after every reconnection.
void RoleController::s10208(const msg::s10208& d) {
    // Copied before reading, for the comparisons of VIP and level at the end.
    const RoleBaseVo before = roleBaseVo;
    roleBaseVo.readData(d.base());
    roleBaseVo.msrv_id = d.msrv_id();
    roleAssetsVo.readData(d.assets());
    roleInfoVo.readData(d.info());
    roleOtherVo.readData(d);
    if (role) {  // what has changed since the connection was lost
        showBase(*role, roleBaseVo);
        showInfo(*role, roleInfoVo);
        showLooks(*role, roleOtherVo);
        role->setName(roleBaseVo.name);
        role->setCrime(static_cast<int>(roleAssetsVo.crime));
    }
    // The answer to a revival may have got lost with it.
    if ((role ? role->isDeath() : deadData_ != nullptr) && d.base().status() != kDead && roleInfoVo.hp > 0) relive(roleInfoVo.hp);
    BuffController::getInstance().updateBuffsEndDt(roleOtherVo.buffs);
    // False the first time and true after that. The follow-up events are thus sent only after a
    // reconnection; on first entry EVENT_ROLE_INIT has to be enough.
    const bool isBack = std::exchange(roleInit, true);
    EventManager::dispatch(EVENT_ROLE_INIT);
    if (isBack) {  // paid or won while the connection was lost
        EventManager::dispatch(EVENT_ROLE_ASSETS_CHANGE);
        EventManager::dispatch(EVENT_ROLE_INFO_CHANGE);
        if (roleBaseVo.vip_lv != before.vip_lv) EventManager::dispatch(EVENT_ROLE_VIP_CHANGE, roleBaseVo.vip_lv);
    }
    if (const int lev = roleBaseVo.lev; isBack && lev > before.lev) {  // and what that level opens
        // readData has already stored the new level, so the old one is put back for roleLevelUp to
        // replace. From 40 to 43, EVENT_ROLE_LEVEL_UP then carries 40; without this it would carry
        // 43.
        roleBaseVo.lev = before.lev;
        roleLevelUp(lev);
    }
    if (auto* battle = AutoBattle::get()) battle->recoveryHangupState();
    startSplitDownload(roleBaseVo.lev);
}

void RoleController::s10201(const msg::s10201& d) {
    const int lev = RoleBaseVo::levelOf(d);
    // roleLev_ remembers the last level reported, apart from roleBaseVo, so the first record is
    // reported too and a repeated one is not.
    if (std::exchange(roleLev_, lev) != lev) reportLevel(*this, lev);
    // A level of 0 means that no record has come yet, and the first one is no level-up.
    if (roleBaseVo.lev && roleBaseVo.lev != lev) {
        roleLevelUp(lev);
        SoundController::getInstance().playSoundById("ui_levelup");
    }
    // Taken after roleLevelUp, so before.lev is already the new level. Listeners who need the
    // former one get it from EVENT_ROLE_LEVEL_UP.
    const RoleBaseVo before = roleBaseVo;
    roleBaseVo.readData(d);
    if (roleBaseVo.gid != before.gid) EventManager::dispatch(EVENT_ROLE_FACTION_CHANGE, roleBaseVo.gid);
    if (roleBaseVo.vip_lv != before.vip_lv) EventManager::dispatch(EVENT_ROLE_VIP_CHANGE, roleBaseVo.vip_lv);
    EventManager::dispatch(EVENT_ROLE_BASE_CHANGE, {before, roleBaseVo});
    if (role) showBase(*role, roleBaseVo);
}

void RoleController::roleLevelUp(int lev) {
    // The new level is in place before guides, stories and listeners run, so that they read it
    // from roleBaseVo; the event hands them the old one. When called from s10201, the other base
    // fields are still the former ones at this point.
    const int before = std::exchange(roleBaseVo.lev, lev);
    upLvEffect();
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GameConfig::GuideTriggerType::Level, lev);
    if (auto* stories = StoryService::get()) stories->checkStory(GameConfig::StroyCheckType::Lv, lev);
    EventManager::dispatch(EVENT_ROLE_LEVEL_UP, before);
    startSplitDownload(lev);
}

void RoleController::s10203(const msg::s10203& d) {
    const RoleInfoVo before = roleInfoVo;
    RoleInfoVo after;
    after.readData(d);
    // Power 0 means nothing was known before, so the first record plays no effect. Rises are
    // announced only along with a change of power.
    if (before.power && before.power != after.power) {
        powerChangeStart(before.power, after.power);
        EventManager::dispatch(EVENT_ROLE_INFO_CHANGE_EFFECT, risesBetween(before, after));
    }
    // Replaced after the effect event, whose listeners thus still find the old values in
    // roleInfoVo; those of EVENT_ROLE_INFO_CHANGE find the new ones.
    roleInfoVo = after;
    if (role) showInfo(*role, after);
    EventManager::dispatch(EVENT_ROLE_INFO_CHANGE);
}

void RoleController::s10204(const msg::s10204& d) {
    std::vector<Gain> items, lines;
    for (const msg::AssetChange& change : d.asset_list()) {
        // Sent before the currency lookup, so it does not depend on this code being a known
        // currency. Codes without one are skipped just below.
        if (change.key() == kExperience && change.diff() > 0) EventManager::dispatch(EVENT_ROLE_EXPERIENCE_UP);
        const GameConfig::Money& money = GameConfig::MoneyCodeMap(change.key());
        if (!money.code) continue;
        roleAssetsVo.set(money.atom, change.val());
        const int showGainType = GameDataConfig::getAssetsByCode(money.code)["showGainType"].toInt();
        // A change gets one kind of message: gained experience has its own, and the rest use the
        // money message. A gain of type 2 is left to its line in the display, unless there is no
        // GainDisplay to show it.
        if (money.code == kExp && change.diff() > 0) Message::showExpMsg(change.diff(), isShowWorldExp_ ? getWorldExpAdd() : 0);
        else if (change.diff() <= 0 || showGainType != 2 || !GainDisplay::get())
            Message::showMoneyMsg(money.code, change.val(), change.diff());  // else its line tells
        isShowWorldExp_ = true;
        if (change.diff() <= 0) continue;
        const Gain gain{.cflag = showGainType == 1, .bid = money.itemBid, .quantity = change.diff(), .key = money.code};
        // For bound coins, a gain of 9999 gets no icon and 10000 does; other currencies of this
        // type have no lower limit.
        if (showGainType == 1 && (money.code != kCoinBind || change.diff() >= kLeastCoinGain)) items.push_back(gain);
        if (showGainType == 2) lines.push_back(gain);
    }
    // Sent once after the loop, so listeners see all the amounts of the message renewed and not
    // half of them.
    EventManager::dispatch(EVENT_ROLE_ASSETS_CHANGE);
    if (auto* display = GainDisplay::get()) {
        if (!items.empty()) display->itemShow(items, 1);
        if (!lines.empty()) display->itemGetMsgShow(lines);
    }
    checkRedWithAssets();
}

// The condition is kept together with the life of its feature, and is no longer asked once that is
// over.
void RoleController::addRoleRedPoint(const Owner& feature, std::function<bool()> isDue) {
    redPoints_.push_back({feature.life(), std::move(isDue)});
}

void RoleController::updateRoleRedPoint() {
    // The life is checked first, because the condition may use members of a feature that is gone.
    // The search stops at the first one that is due.
    const bool isDue = std::ranges::any_of(redPoints_, [](const RedPoint& point) { return !point.feature.over() && point.isDue(); });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = kRoleRedTip, .state = isDue});
}

bool RoleController::isButtonOpen(std::string_view button) { return Hooks::isFuncOpen(GameConfig::UiMap(kRoleWindow), button); }

// Gains come in bursts: what is costly to work out from them waits for this.
void RoleController::checkRedWithAssets() {
    // A running timer is not restarted: gains at 0, 2 and 4 seconds lead to one event at 5
    // seconds, so a steady flow cannot put it off for good.
    if (!assetsDelay_) assetsDelay_ = after(kAssetsDelay, [this] { EventManager::dispatchInSteps(*this, EVENT_ROLE_ASSETS_CHANGE_DELAY); });
}

CONTROLLER(RoleController)
OPENING(RoleController, init)
OPENING(RoleController, c11341)
OPENING(RoleController, c10246)
OPENING(RoleController, c10241)
OPENING(RoleController, c10223)
OPENING(RoleController, c12571)
OPENING(RoleController, c11354)
OPENING(RoleController, c10250)
OPENING(RoleController, c10256)
TIPS_CONDITION(haveFaction, [](const ItemTips&, int) { return RoleController::getInstance().isInFaction(); })
