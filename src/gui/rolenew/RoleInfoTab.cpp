// The own role at a glance, and the ways to its titles, points and explanations.
#include "core/figure/TitleItem.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/TitleController.h"
#include "gui/common/RoleFigure.h"
#include "gui/rolenew/RoleAttr.h"

namespace {

// Numbers of the windows that the buttons open through setControlOpen. The smaller windows have
// names instead and go through openTip.
constexpr int kTitles = 78, kPowerGuide = 205, kRecharge = 303, kAddPoint = 310, kTouxian = 367;

// The label of each attribute, by its code.
constexpr std::pair<const char*, int> kAttributes[] = {
    {"WuligongjiNum", -1},
    {"FangYuNum", 6},
    {"ShengMingNum", 1},
    {"MoFaNum", 2},
    {"MingZhongNum", 7},
    {"ShanBiNum", 8},
    {"GongjisuduNum", 10},
    {"YidongsuduNum", 9},
    {"WuXingGongNum", 17},
    {"WuXingFangNum", 18},
    {"shanghaiNum", 32},
    {"JianshaoshangNum", 33},
    {"BaoJiLvNum", 11},
    {"BaoJiShangNum", 12},
    {"HuixinLvNum", 34},
    {"HuiXinShangNum", 35},
};

void openTip(const char* module, const Args& args = {}) { UIManager::addTipLayer(UIer::create(module, args)); }

}  // namespace

// Draws in two halves: showNumbers for texts, bars and red points, showLooks for the figure and
// the titles. Both read the present state from the controllers and keep none of it here, so either
// can run at any time and in any order. Events choose the half that is due.
class RoleInfoTab final : public UIer {
public:
    RoleInfoTab() : UIer("JueSeXiTong.JueSe") {
        setControlOpen("Btn_TuBiao1", kTitles);
        setControlOpen("Btn_TuBiao2", kTouxian);
        setControlOpen("Dian", kAddPoint);
        setControlOpen("Btn_BianQiang", kPowerGuide);
        setControlOpen("ButtonVip", kRecharge, Args(Tag{4}));
        setControlTouch("Button_XiuGai", [] { openTip("rolenew.RoleChangeName"); });
        setControlTouch("Button_ShiJie", [] { openTip("rolenew.WorldLevelAdd"); });
        setControlTouch("ShuXing", [] { openTip("rolenew.RoleAttrDesc"); });
        // The argument is the kind that RoleAttrDesc begins with: 0 for the base attributes here,
        // 1 for the special ones in the next line.
        setControlTouch("Panel_JiChu", [] { openTip("rolenew.RoleAttrDesc", Args(0)); });
        setControlTouch("Panel_TeShu", [] { openTip("rolenew.RoleAttrDesc", Args(1)); });

        // Many events lead to the same redraw, so they share one Refresh. A new event that changes
        // a text, a bar or a red point belongs in this list.
        const Refresh numbers(*this, [this] { showNumbers(); });
        on(EVENT_ROLE_INIT, numbers);
        on(EVENT_ROLE_BASE_CHANGE, numbers);
        on(EVENT_ROLE_INFO_CHANGE, numbers);
        on(EVENT_ROLE_ASSETS_CHANGE, numbers);
        on(EVENT_ROLE_NAME_CHANGE, numbers);
        on(EVENT_ROLE_ADDPOINT_INFO, numbers);
        on(EVENT_ROLE_MODEL_UPDATE, numbers);  // also tells the new rank title
        on(EVENT_ROLE_BAG_CHANGE, numbers);
        // Kept apart from the numbers, so that a change of experience or assets doesn't set up the
        // figure again. EVENT_ROLE_MODEL_UPDATE and EVENT_ROLE_INIT concern both halves and are in
        // both lists.
        const Refresh looks(*this, [this] { showLooks(); });
        on(EVENT_ROLE_MODEL_UPDATE, looks);
        on(EVENT_NETWORK_TITLE, looks);
        on(EVENT_ROLE_INIT, looks);
        showNumbers();
        showLooks();
    }

private:
    void showNumbers() {
        const RoleBaseVo& base = role_.roleBaseVo;
        setText("Name", base.name);
        setText("ZhanLi", std::to_string(role_.roleInfoVo.power));
        setText("FntVip", std::to_string(base.vip_lv));
        RoleController::showRoleLev(&getControl<Label>("DengJi"), base.lev);
        const int64_t exp = role_.roleAssetsVo.exp;
        // An exp_max of 0 gives an empty bar instead of a division by zero. Otherwise 50 of 200
        // gives 25.
        getControl<ProgressBar>("Bar_exp").setPercent(
            base.exp_max > 0 ? 100 * static_cast<float>(exp) / static_cast<float>(base.exp_max) : 0);
        setText("JinDuBi", fmt::format("{}/{}", exp, base.exp_max));
        // Labels without a code of their own in the table get the attack range: -1 with atk_min 10
        // and atk_max 20 writes "10-20". The names must match labels in the window.
        for (const auto& [label, code] : kAttributes) setText(label, RoleAttr::of(code).value);
        GM::updateRedPoint(&getControl("Dian"), role_.roleAddPointRed);
        GM::updateRedPoint(&getControl("Btn_TuBiao2"), TitleController::getInstance().getTouxianRedPoint());
    }

    void showLooks() {
        showRoleFigure(getControl("Panel_RenWu"));
        const int touxian = TitleController::getTouxian();
        // Without a rank the value isn't above 0 and the control is hidden. It is set each time,
        // so a rank gained while the window is open appears.
        getControl("TouXian").setVisible(touxian > 0);
        getControl<Image>("TouXian").setPicture(ResPathManager::getTouXianIcon(touxian));
        TitleItem::in(getControl("PanelChengHao"), TitleController::getInstance().chooseTitleBid);
    }

    RoleController& role_ = RoleController::getInstance();
};

WINDOW("rolenew.RoleInfoTab", RoleInfoTab)
