#include "gui/main/MainUIHead.h"

#include "core/config/GameConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/Player.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/system/FrameAnimator.h"
#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "core/system/UIManager.h"
#include "ctrl/RoleController.h"
#include "engine/node/Action.h"

namespace {

constexpr int kRoleWindow = 308, kRoleRedTip = 100;
constexpr int kHealed = 9135;                                // an effect
constexpr float kOwnHead = 98, kTargetHead = 74;
constexpr int kPlayerLike = 8;                               // a type of monster

float percent(int64_t part, int64_t whole) { return whole > 0 ? std::clamp(static_cast<float>(part) / static_cast<float>(whole) * 100, 0.0f, 100.0f) : 0; }

}  // namespace

MainUIHead::MainUIHead() : UIer("BaseSystem.NewMainUIHead") {
    RoleDisplay::provide();
    setControlTouch("RoleHead", [] { UIManager::loadUILayer(kRoleWindow); });
    GM::setHeadCircle(&getControl<Image>("RoleHead"), kOwnHead);
    GM::setHeadCircle(&getControl<Image>("TargetHead"), kTargetHead);
    getControl("Target").setVisible(false);
    refreshRoleBaseInfo();
    refreshRoleInfo();
    const Refresh base(*this, [this] { refreshRoleBaseInfo(); }), info(*this, [this] { refreshRoleInfo(); });
    on(EVENT_ROLE_INIT, base);
    on(EVENT_ROLE_BASE_CHANGE, base);
    on(EVENT_ROLE_NAME_CHANGE, base);
    on(EVENT_ROLE_HEAD_CHANGE, base);
    on(EVENT_ROLE_INIT, info);
    on(EVENT_ROLE_INFO_CHANGE, info);
    on(EVENT_ROLE_SCENE_CHANGE, info);
    on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
        if (tips.id == kRoleRedTip) GM::updateRedPoint(&getControl("RoleHeadUnder"), tips.state);
    });
    on(EVENT_TARGET_INFO_CHANGE, [this](int what) { refreshTarget(what); });
}

// --- The own role

void MainUIHead::refreshRoleBaseInfo() {
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    getControl<Label>("TextRoleName").setText(role.name);
    GM::showRoleLevImg(role.lev, &getControl<Label>("TextRoleLv"), &getControl<Image>("Image_JueSeDengJi_bg"));
    ResPathManager::getRoleHead({.career = role.career, .isGarden = true, .face_id = role.face_id, .rid = role.rid, .srv_id = role.srv_id, .imageHead = &getControl<Image>("RoleHead")});
}

void MainUIHead::refreshRoleInfo() {
    const RoleInfoVo& role = RoleController::getInstance().roleInfoVo;
    const auto show = [this](const char* bar, const char* text, int64_t value, int64_t most) {
        getControl<ProgressBar>(bar).setPercent(percent(value, most));
        getControl<Label>(text).setText(getShortNum(value, true) + "/" + getShortNum(most, true));
    };
    show("RloeBlood", "BloodNum", role["hp"], role["hp_max"]);
    show("RloeMP", "MPNum", role["mp"], role["mp_max"]);
    setPower(role["power"]);
}

void MainUIHead::setPower(int64_t power) { setText("FntFightNum", std::to_string(power)); }

void MainUIHead::showPowerRise(int64_t rise, int64_t from) {
    Node& number = getControl("FntFightNum");
    number.stopActions();
    number.run(Act::sequence(Act::scaleTo(0.15, 1.35f), Act::scaleTo(0.35, 1)));
    if (powerChange_) return powerChange_->sumNewPower(rise);
    auto change = std::make_unique<PowerChange>(rise, from);
    powerChange_ = change.get();
    if (MainUI* main = GetMainUI()) main->addNode(std::move(change), GameConfig::UILevel::MESSAGE);      // also over windows
}

void MainUIHead::playBloogBagEffect(int64_t) {
    auto effect = FrameAnimator::create(kHealed);
    effect->play({.loop = 0, .removeSelf = true});
    getControl("RoleHeadUnder").add(std::move(effect))->bind({});
}

// --- The target

void MainUIHead::setSelectTarget(SceneObject* target) {
    auto* player = dynamic_cast<Player*>(target);
    auto* monster = dynamic_cast<Monster*>(target);
    const bool shown = player || (monster && monster->getConfig() && monster->getConfig()->type == kPlayerLike);
    target_ = shown ? target : nullptr;
    getControl("Target").setVisible(shown);
    EventManager::dispatch(EVENT_MAINUI_TARHEAD_SHOW, shown);
    if (!shown) return;

    RoleHead head{.isGarden = true, .imageHead = &getControl<Image>("TargetHead")};
    std::string name;
    int lev = 0;
    if (player) {
        const PlayerVo& vo = *player->vo();
        name = vo.name;
        lev = vo.lev;
        head.career = vo.career;
        head.face_id = vo.face_id;
        head.rid = vo.id;
        head.srv_id = vo.srv_id;
        head.msrv_id = vo.msrv_id;
    } else {
        const MonsterVo& vo = *monster->vo();
        name = vo.name.empty() ? monster->getConfig()->name : vo.name;
        lev = vo.lev;
        head.career = appearanceOf(vo.animate, GameConfig::Look::Career) == 2 ? 2 : 1;
    }
    getControl<Label>("TargetName").setText(name);
    GM::showRoleLevImg(lev, &getControl<Label>("TextTargetLv"), &getControl<Image>("Image_DengJi"), "UIImages/main_dengji_bg1.png");
    ResPathManager::getRoleHead(head);
    showTargetHp();
}

// What a figure tells only while it is selected: 1 its level, 2 its HP.
void MainUIHead::refreshTarget(int what) {
    if (!target_) return;
    if (what == 2) showTargetHp();
    if (const auto* player = dynamic_cast<Player*>(target_.get()); what == 1 && player) getControl<Label>("TextTargetLv").setText(std::to_string(player->vo()->lev));
}

void MainUIHead::showTargetHp() {
    const auto& figure = static_cast<BaseObject&>(*target_);
    const float left = percent(figure.curHp, figure.maxHp);
    getControl<ProgressBar>("TargetBlood").setPercent(left);
    getControl<Label>("TargetBloodNum").setText(fmt::format("{}%", figure.curHp > 0 ? std::max(static_cast<int>(left), 1) : 0));
}

WINDOW("main.MainUIHead", MainUIHead)
