/*
 * Runs the panel with the head of the own role and that of the selected target. Events lead to
 * refresh methods that read the role's data afresh from RoleController, so the panel holds no copy
 * that could grow old. The target takes another way: setSelectTarget remembers it and fills its
 * whole block, and refreshTarget later renews only its level or HP. A target or a boss bar also
 * hides the VIP trial text, so changes of either end in refreshVip.
 */
#include "gui/main/MainUIHead.h"

#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/Player.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/role/PayHooks.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/node/Action.h"
#include "gui/common/PlayerMenu.h"
#include "gui/main/MainUIBuffs.h"

using namespace GameConfig;

namespace {

constexpr int kRoleWindow = 308, kPowerWindow = 205, kPoolWindow = 362, kPkWindow = 323, kRechargeWindow = 303;
enum RechargeTab { Invest = 2, MonthCard = 3, Vip = 4 };
constexpr int kRoleRedTip = 100, kRechargeRedTip = 111;
constexpr float kOwnHead = 98, kTargetHead = 74;
constexpr int kPlayerLike = 8;  // a type of monster
constexpr int kShaking = 1;  // of actions

// Gives 0 to 100 for a bar: 30 of 120 is 25. A whole of 0 gives 0 instead of a division by zero,
// and a part above the whole is held at 100.
float percent(int64_t part, int64_t whole) {
    return whole > 0 ? std::clamp(static_cast<float>(part) / static_cast<float>(whole) * 100, 0.0f, 100.0f) : 0;
}

void shake(Node& block) {
    // One shake at a time: a hit during a running one is ignored, so the moves can't pile up and
    // carry the block away.
    if (!block.isVisible() || block.hasAction(kShaking)) return;
    const Binding place = block.binding() ? *block.binding() : Binding{};
    // The three moves add up to 0 (2 - 4 + 2), so the block ends where it began, and then its
    // binding is set again. The binding was copied, as this runs after the function has returned.
    block.run(Act::sequence(Act::moveBy(0.03, {0, 2}), Act::moveBy(0.03, {0, -4}), Act::moveBy(0.03, {0, 2}),
                  Act::call([&block, place] { block.bind(place); })),
        kShaking);
}

bool isMode(std::initializer_list<int> modes) { return std::ranges::find(modes, SceneController::getInstance().sceneMode) != modes.end(); }

}  // namespace

MainUIHead::MainUIHead() : UIer("BaseSystem.NewMainUIHead") {
    RoleDisplay::provide();
    setControlTouch("RoleHead", [] { UIManager::loadUILayer(kRoleWindow); });
    setControlOpen("ButtonPower", kPowerWindow);
    setControlOpen("BloodButton", kPoolWindow);
    setControlOpen("Button_fanli", kRechargeWindow, Args(Tag{Invest}));
    setControlTouch("ButtonMainVip", &MainUIHead::openRecharge);
    setControlTouch("ButtonPK", &MainUIHead::openPkMode);
    setControlTouch("ButtonBuff", &MainUIHead::openBuffs);
    setControlTouch("TargetIcon", &MainUIHead::openTargetMenu);
    GM::setHeadCircle(&getControl<Image>("RoleHead"), kOwnHead);
    GM::setHeadCircle(&getControl<Image>("TargetHead"), kTargetHead);
    getControl("Target").setVisible(false);

    // One refresh for each group of data, shared by the events that touch the group.
    const Refresh base(*this, [this] { refreshRoleBaseInfo(); }), info(*this, [this] { refreshRoleInfo(); });
    const Refresh buffs(*this, [this] { setText("Num", std::to_string(shownBuffs().size())); });
    for (const auto& changed : {EVENT_ROLE_INIT, EVENT_ROLE_HEAD_CHANGE, EVENT_ROLE_CAREER_NAME_CHANGE}) on(changed, base);
    on(EVENT_ROLE_BASE_CHANGE, base);
    for (const auto& changed : {EVENT_ROLE_INIT, EVENT_ROLE_INFO_CHANGE, EVENT_ROLE_SCENE_CHANGE}) on(changed, info);
    for (const auto& changed : {EVENT_ROLE_INIT, EVENT_ROLE_BUFF_CHANGE}) on(changed, buffs);
    // Called once by hand, so the panel is filled even if the role was known before it opened.
    base(), info(), buffs();
    on(EVENT_ROLE_PK_STATE_CHANGE, &MainUIHead::updateRolePKState);
    on(EVENT_ROLE_HURT, [this] { shake(getControl("Role")); });
    on(EVENT_SELECT_TARGET_HURT, [this] { shake(getControl("Target")); });
    on(EVENT_ROLE_SELECT_TARGET, [] { RoleController::getInstance().selectTarget(); });
    on(EVENT_SCENE_MODE_CHANGE, [this] { getControl("ButtonPK").setVisible(!isMode({SceneMode::factionbattle, SceneMode::icefire})); });

    on(EVENT_VIP_INFO_UPDATE, &MainUIHead::refreshVip);
    on(EVENT_ROLE_VIP_CHANGE, [this] { refreshVip(); });
    // Remembered because refreshVip has no other way here to tell whether the boss bar is showing.
    on(EVENT_DUNG_BOSS_HP_UPDATE, [this](const BossHpBar& bar) { isBossShown_ = !bar.isHide, refreshVip(); });
    on(EVENT_MAINUI_TARHEAD_SHOW, [this] { refreshVip(); });
    on(EVENT_RECHARGE_INVEST_ICON, [this](const bool& isOffered) { getControl("Button_fanli").setVisible(isOffered); });
    on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
        if (tips.id == kRoleRedTip) GM::updateRedPoint(&getControl("RoleHeadUnder"), tips.state);
        // For recharging, only the id of the tip counts. Whether the point shows is worked out
        // from the hooks, and the state sent along is not used.
        if (tips.id == kRechargeRedTip)
            GM::updateRedPoint(&getControl("ButtonMainVip"),
                !Hooks::isFinishFirstRecharge() && (Hooks::isRechargeDue(Invest) || Hooks::isRechargeDue(MonthCard)));
    });
    on(EVENT_TARGET_INFO_CHANGE, [this](int what) { refreshTarget(what); });
}

// --- The own role

void MainUIHead::refreshRoleBaseInfo() {
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    GM::showRoleLevImg(role.lev, &getControl<Label>("TextRoleLv"), &getControl<Image>("Image_JueSeDengJi_bg"));
    ResPathManager::getRoleHead({.career = role.career,
        .isGarden = true,
        .face_id = role.face_id,
        .rid = role.rid,
        .srv_id = role.srv_id,
        .imageHead = &getControl<Image>("RoleHead")});
    getControl<Image>("Image_ZhiYeMing").setPicture("UIImages/" + CareerConfig::getCareerImg(role.career, role.career_sub) + ".png");
    // The PK mode and the VIP level lie in the same base data, so they are renewed with it.
    updateRolePKState();
    refreshVip();
}

void MainUIHead::refreshRoleInfo() {
    const RoleInfoVo& role = RoleController::getInstance().roleInfoVo;
    getControl<ProgressBar>("RloeBlood").setPercent(percent(role["hp"], role["hp_max"]));
    setText("BloodNum", getShortNum(role["hp"], true) + "/" + getShortNum(role["hp_max"], true));
    getControl<ProgressBar>("RloeMP").setPercent(percent(role["mp"], role["mp_max"]));
    setText("MPNum", fmt::format("{}/{}", role["mp"], role["mp_max"]));
    setPower(role["power"]);
}

void MainUIHead::updateRolePKState() {
    const int mode = RoleController::getInstance().roleBaseVo.mode;
    const Value& row = MainUIConfig::getPkModeById(mode);
    auto& name = getControl<Label>("Des");
    // A mode without a config row shows its bare number and keeps the colours and the icon of the
    // last known mode.
    name.setText(row ? row["name"].text() : std::to_string(mode));
    if (!row) return;
    const PKColor look = PKModeColor(mode);
    name.setTextColor(look.text);
    name.setOutline(look.outlineSize, look.outline);
    getControl<Button>("ButtonPK").setNormalPicture("UIImages/" + row["icon"].text() + ".png");
}

void MainUIHead::openPkMode() {
    // While the map locks the mode, a tap gives only a message.
    if (SceneController::getInstance().isPkModeLock()) return Message::showMsg(Language::get("map", 8));
    UIManager::loadUILayer(kPkWindow);
}

void MainUIHead::openBuffs() {
    // Nothing opens without buffs to list, or while buffs_ still holds an open list.
    if (shownBuffs().empty() || buffs_) return;
    buffs_ = UIManager::addTipLayer(UIer::create("main.MainUIBuffs"));
    const Node& place = getControl("Panel_buff");
    // The anchor is the upper left corner, so the list hangs down from the upper left corner of
    // Panel_buff. The point goes through screen coordinates because the list has another parent.
    buffs_->setAnchor(0, 1);
    buffs_->setPosition(buffs_->parent()->fromScreen(place.toScreen({0, place.size().height})));
}

void MainUIHead::setPower(int64_t power) { setText("FntFightNum", std::to_string(power)); }

// Makes the number swell to 1.35 times its size and shrink back, half a second in all. While an
// earlier PowerChange is still there, the new rise is passed to it instead of starting a second
// one.
void MainUIHead::showPowerRise(int64_t rise, int64_t from) {
    if (!PowerChangeEff) return;
    Node& number = getControl("FntFightNum");
    // Stops a swelling that still runs, so that two don't pull at the scale at once.
    number.stopActions();
    number.run(Act::sequence(Act::scaleTo(0.15, 1.35f), Act::scaleTo(0.35, 1)));
    if (powerChange_) return powerChange_->sumNewPower(rise);
    auto change = std::make_unique<PowerChange>(rise, from);
    powerChange_ = change.get();
    if (MainUI* main = GetMainUI()) main->addNode(std::move(change), UILevel::MESSAGE);  // also over windows
}

// A drop from the pool runs along the bar.
void MainUIHead::playBloogBagEffect(int64_t) {
    Node& bar = getControl("RloeBlood");
    // Each call makes an image of its own that removes itself after 0.6 s, so several drops can
    // run at once.
    auto* drop = bar.make<Image>("UIImages/main_progress_blood_light.png");
    drop->setPosition(0, bar.size().height / 2);
    drop->run(Act::sequence(Act::moveBy(0.6, {bar.size().width, 0}), Act::remove()));
}

// --- VIP

void MainUIHead::refreshVip() {
    getControl("ButtonMainVip").setVisible(!Hooks::isPayHidden());
    setText("FntVip", std::to_string(RoleController::getInstance().roleBaseVo.vip_lv));
    getControl("TextGuoQi").setVisible(Hooks::isVipExpire());
    // The trial text shows only with neither a target nor a boss bar on the screen, so whatever
    // changes one of them has to call this method again.
    getControl("VipExperienceText").setVisible(Hooks::isVipExperience() && !getControl("Target").isVisible() && !isBossShown_);
}

void MainUIHead::openRecharge() {
    // The first tab with something due wins: Invest, then MonthCard, and Vip if neither is due.
    const int tab = Hooks::isRechargeDue(Invest) ? Invest : Hooks::isRechargeDue(MonthCard) ? MonthCard : Vip;
    UIManager::loadUILayer(kRechargeWindow, Tag{tab});
}

// --- The target

void MainUIHead::setSelectTarget(SceneObject* target) {
    // Null is a valid target and clears the block, since both casts then give null.
    auto* player = dynamic_cast<Player*>(target);
    auto* monster = dynamic_cast<Monster*>(target);
    // Besides players only monsters of the player-like type get a head. The test for the config
    // also covers its use further down.
    const bool shown = player || (monster && monster->getConfig() && monster->getConfig()->type == kPlayerLike);
    target_ = shown ? target : nullptr;
    // Comes before the two events, because their listeners call refreshVip, which looks at whether
    // this block is visible.
    getControl("Target").setVisible(shown);
    // A selected target takes over from the boss bar. This event also comes back to the listener
    // above and clears isBossShown_.
    if (shown) EventManager::dispatch(EVENT_DUNG_BOSS_HP_UPDATE, {.isHide = true, .id = 0});
    EventManager::dispatch(EVENT_MAINUI_TARHEAD_SHOW, shown);
    if (!shown) return;

    RoleHead head{.isGarden = true, .imageHead = &getControl<Image>("TargetHead")};
    std::string name;
    int lev = 0;
    if (player) {
        const PlayerVo& vo = *player->vo();
        // In this mode players stay unnamed: a fixed text replaces the name, and the picture gets
        // no face or ids, only the career. The level is still the real one.
        const bool isMasked = isMode({SceneMode::icefire});
        name = isMasked ? Language::get("icewar", 9) : vo.name;
        lev = vo.lev;
        head.career = vo.career;
        if (!isMasked) head.face_id = vo.face_id, head.rid = vo.id, head.srv_id = vo.srv_id, head.msrv_id = vo.msrv_id;
    } else {
        // Without a player, shown can only be true for a monster that has a config, so neither
        // pointer is null here.
        const MonsterVo& vo = *monster->vo();
        name = vo.name.empty() ? monster->getConfig()->name : vo.name;
        lev = vo.lev;
        // Only 2 is kept; any other value counts as career 1.
        head.career = appearanceOf(vo.animate, Look::Career) == 2 ? 2 : 1;
    }
    getControl<Label>("TargetName").setText(name);
    GM::showRoleLevImg(lev, &getControl<Label>("TextTargetLv"), &getControl<Image>("Image_DengJi"), "UIImages/main_dengji_bg1.png");
    ResPathManager::getRoleHead(head);
    // Needs target_, which was set near the top.
    showTargetHp();
}

// What a figure tells only while it is selected: 1 its level, 2 its HP.
void MainUIHead::refreshTarget(int what) {
    // The target may have gone since it was selected, and then there is nothing to renew.
    if (!target_) return;
    if (what == 2) showTargetHp();
    // A change of level is taken over for players only.
    if (const auto* player = dynamic_cast<Player*>(target_.get()); what == 1 && player)
        getControl<Label>("TextTargetLv").setText(std::to_string(player->vo()->lev));
}

void MainUIHead::showTargetHp() {
    // Callers make sure that target_ is set. The cast holds because setSelectTarget keeps only
    // players and monsters.
    const auto& figure = static_cast<BaseObject&>(*target_);
    const float left = percent(figure.curHp, figure.maxHp);
    getControl<ProgressBar>("TargetBlood").setPercent(left);
    // The share is cut to a whole number, but a target with HP left shows at least 1: 57.9 reads
    // 57% and 0.4 reads 1%, while 0% is kept for no HP.
    getControl<Label>("TargetBloodNum").setText(fmt::format("{}%", figure.curHp > 0 ? std::max(static_cast<int>(left), 1) : 0));
}

void MainUIHead::openTargetMenu() {
    const auto* player = dynamic_cast<Player*>(target_.get());
    // Monsters have no menu, and in these two modes players have none either.
    if (!player || isMode({SceneMode::factionbattle, SceneMode::icefire})) return;
    const PlayerVo& vo = *player->vo();
    // For a player of another server a message comes instead of the menu.
    if (!sameServer(RoleController::getInstance().roleBaseVo.msrv_id, vo.msrv_id))
        return Message::showMsg(Language::get("worldServer", 10));
    // Opens beside the target's icon, at a point given in screen coordinates.
    PlayerMenu::show(
        {.rid = vo.id, .srv_id = vo.srv_id, .name = vo.name, .lev = vo.lev, .career = vo.career, .face_id = vo.face_id, .team_id = vo.team_id},
        getControl("TargetIcon").toScreen({40, 0}));
}

WINDOW("main.MainUIHead", MainUIHead)
