// Raises the dan soul, and shows it in the look of a stage. The looks can be seen up to the next stage.
#include "controls/AttrLines.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/SkillConfig.h"
#include "core/config/SoulConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/skill/SkillTip.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/DanSoulController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "weaponsoul.pb.h"

namespace {

// Keeps the stage that is looked at apart from the stage reached, so browsing changes only the
// picture and sends nothing. Buttons send requests, and the answers redraw the page from the
// controller's danSoulInfo. A full answer refreshes everything, while changed assets touch only
// the cost and a red tip only the dots.
constexpr int kRedTip = 174, kRule = 55201, kGuard = 1, kAttack = 2;

// Any type other than kGuard gets the name of the attack type.
const std::string& nameOfType(int type) { return Language::get("danSoul", type == kGuard ? 2 : 3); }

}  // namespace

class DanSoul final : public UIer {
public:
    DanSoul() : UIer("DanHunXiTong.DanHunChuShi"), skill_(takeRow<Button>("Button_1")) {
        setControlTouch("Button_tisheng", [this] { dan_.c12612(); });
        // Sends the look on display, not the one worn; showStage() hides this button for stages
        // not yet reached.
        setControlTouch("Button_qiehuan", [this] { dan_.c12613(SoulConfig::getDanSoulBaseDataByStage(stage_)["bid"].toInt()); });
        // Neither arrow checks the range itself. showStage() keeps it by hiding an arrow that
        // would lead too far.
        setControlTouch("Button_toleft", [this] { showStage(stage_ - 1); });
        setControlTouch("Button_toright", [this] { showStage(stage_ + 1); });
        setControlTouch("Btn_TuBiao2", [] { AttrMediController::getInstance().c10580(AttrMediController::DanSoul); });
        setControlTouch("Button_tishi", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRule))); });
        // The two moves cancel out, so the panel floats up and down without drifting away.
        getControl("Panel_ZhanShi").run(Act::forever(Act::sequence(Act::moveBy(1, {0, 20}), Act::moveBy(1, {0, -20}))));
        for (const char* button : {"Button_shou", "Button_gong"}) types_.addBtn(getControl(button));
        types_.focusOn(0);
        showAll();

        on([this](const msg::s12611&) { showAll(); });
        // Code 2 brings the view to the stage now reached, even if the player was looking at
        // another one; other codes leave it where it is.
        on([this](const msg::s12612& d) {
            if (d.code() == 2) showStage(info().stage);
        });
        on(EVENT_ROLE_ASSETS_CHANGE, [this] { showCost(); });
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& red) {
            if (red.id == kRedTip) showDots();
        });
    }

private:
    const DanSoulController::DanSoulInfo& info() const { return dan_.danSoulInfo; }

    void showAll() {
        // Keeps the player's place on later refreshes. While stage_ is still 0, it follows the
        // stage from the server.
        showStage(stage_ ? stage_ : info().stage);
        showLevel();
        showSkills();
        showDots();
    }

    void showStage(int stage) {
        stage_ = stage;
        const Value& look = SoulConfig::getDanSoulBaseDataByStage(stage);
        // Stage 0 never counts as reached, which hides the switch button and the right arrow
        // before any data has come.
        const bool isReached = stage > 0 && stage <= info().stage, isWorn = look && look["bid"].toInt() == info().bid;
        setText("Text_67", look ? ::fill(Language::get("danSoul", 1), numToChar(stage), look["name"].text()) : "");
        getControl("Image_shiyongzhong").setVisible(isWorn);
        getControl("Button_qiehuan").setVisible(isReached);
        getControl("Button_toleft").setVisible(stage > 1);
        // Allows one step past the reached stage: at stage 3 the arrow leads on to 4, but on 4
        // isReached is false and it disappears.
        getControl("Button_toright").setVisible(isReached && stage < SoulConfig::getDanSoulMaxStage());
        // The texts and buttons are settled before this point, so a stage without data still shows
        // a consistent state.
        if (!look) return;
        // One animator is made for the first look and then reused. Its picture is exchanged only
        // if the resource differs, as showAll() often comes back with the same stage.
        if (!model_) {
            Node& place = getControl("Panel_ZhanShi");
            model_ = place.add(FrameAnimator::create(look["resId"].toInt()));
            model_->setPosition(place.size().width / 2, place.size().height / 2 - 10);
        } else if (model_->id() != look["resId"].toInt()) {
            model_->updateShow(look["resId"].toInt());
        }
        model_->play({.loop = 1});
    }

    void showLevel() {
        const Value& now = SoulConfig::getDanSoulStageLevData(info().stage, info().lev);
        setText("Text_dengji", fmt::format("Lv.{}", info().lev));
        setText("FntNum", std::to_string(info().power));
        // Puts the attributes of the present level beside those of the next one.
        AttrLines::show(getControl("ListView_ShuXing"), now["attr"], SoulConfig::getNextDanSoulData(info().stage, info().lev)["attr"]);
        showCost();

        const Value next = SoulConfig::getNextActSkill();
        // An empty value means that there is no further skill to announce, and the line is hidden.
        getControl("Text_79").setVisible(static_cast<bool>(next));
        const SkillRow* skill = SkillConfig::getSkillByBid(next["skillBid"].toInt());
        setText("Text_79",
            ::fill(Language::get("danSoul", 4), next["stage"].toInt(), next["lev"].toInt(), nameOfType(next["skillType"].toInt()),
                skill ? skill->name : ""));
    }

    // Apart from showLevel() so that a change of assets can refresh it alone. Having exactly the
    // cost is enough for white.
    void showCost() {
        const int64_t cost = SoulConfig::getDanSoulStageLevData(info().stage, info().lev)["consumeNum"].toInt64(),
                      held = RoleController::getInstance().roleAssetsVo.dan_lingli;
        setText("Text_xiaohao", std::to_string(cost));
        setText("Text_yongyou", std::to_string(held));
        getControl<Label>("Text_yongyou").setTextColor(cost <= held ? GameConfig::WHITE : GameConfig::RED);
    }

    void showSkills() {
        // The tabs follow the order in which the constructor added the buttons: index 0 is guard
        // and index 1 attack.
        const int type = types_.curIndex() == 1 ? kAttack : kGuard;
        setText("Text_2", nameOfType(type));
        getControl<ListView>("ListView_jineng").fill(*skill_, SoulConfig::getDanSoulSkillsByType(type), [this](Node& cell, const Value& row) {
            const int bid = row["skillBid"].toInt();
            const SkillRow* skill = SkillConfig::getSkillByBid(bid);
            auto& icon = getControl<Image>(cell, "Image_jineng");
            icon.setPicture(ResPathManager::getSkillIcon(skill ? skill->resId : 0, true));
            // Skills not yet active stay in the list, greyed, and can still be tapped for their
            // tip.
            icon.setGrey(!dan_.isActSKill(bid));
            setControlTouch(cell, [bid] { SkillTip{.skillBid = bid, .skillType = SkillTip::DanSoul}.show(); });
        });
    }

    void showDots() {
        GM::updateRedPoint(&getControl("Button_tisheng"), dan_.redPointInfo[DanSoulController::LevUp] > 0);
        GM::updateRedPoint(&getControl("Btn_TuBiao2"), AttrMediController::getInstance().isRedByType(AttrMediController::DanSoul));
    }

    DanSoulController& dan_ = DanSoulController::getInstance();
    int stage_ = 0;  // that is looked at; 0: the server has told nothing yet
    std::unique_ptr<Node> skill_;
    Weak<FrameAnimator> model_;
    Tabber types_{[this](Node&, int) { showSkills(); }};
};

WINDOW("weaponSoul.DanSoul", DanSoul)
