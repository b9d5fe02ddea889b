// Trains the mount: once, by itself, or with a blessing. The mounts of the stages can be looked at up to the next one.
#include "controls/AttrLines.h"
#include "controls/AutoRun.h"
#include "controls/ItemIcon.h"
#include "controls/LevelBar.h"
#include "core/config/Hooks.h"
#include "core/config/SkillConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/skill/SkillTip.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "core/system/SoundController.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/RideController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "gui/ride/RideModel.h"
#include "ride.pb.h"

namespace {

constexpr int kUi = 58, kWaysToGet = 492, kRedTip = 108, kRule = 5801;
constexpr int kFood = 21100, kBlessing = 21101, kFoodExp = 20, kBlessingExp = 300, kEffect = 9195;

}  // namespace

class RideBase final : public UIer {
public:
    RideBase() : UIer("ZuoQiXiTong.JiChu"), skill_(takeRow<Button>("Button_1")) {
        setControlTouch("Button_shiyong", &RideBase::train);
        setControlTouch("Button_zhufu", [this] { ride_.c12605(0, 1); });
        setControlTouch("Btn_ZuoQiXunYang", [this] {
            if (canTrain()) auto_.toggle();
        });
        setControlTouch("Button_goumai", &RideBase::showWays);
        setControlTouch("Button_qiehuan", [this] { ride_.c12604(MountConfig::getMountBidByStage(stage_)); });
        setControlTouch("Button_toleft", [this] {
            if (stage_ > 1) showStage(stage_ - 1);
        });
        // Looking ahead ends one stage after the reached one. With stage 3 reached, 3 leads to 4,
        // but from 4 the test 4 <= 3 fails. The last stage also stops here, as it has no next row.
        setControlTouch("Button_toright", [this] {
            if (stage_ <= info().stage && MountConfig::getMountBaseDataByStage(stage_ + 1)) showStage(stage_ + 1);
        });
        setControlTouch("Btn_TuBiao2", [] { AttrMediController::getInstance().c10580(AttrMediController::Mount); });
        setControlTouch("Button_wenhao", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRule))); });

        // Keeps the stage that the player looks at; only while stage_ is still 0 is the one from
        // RideInfo taken.
        on([this](const msg::s12601&) { showAll(stage_ ? stage_ : info().stage); });
        on([this](const msg::s12604& d) {
            if (d.code() == 1) showStage(stage_);
        });
        on([this](const msg::s12605& d) { trained(d); });
        on(EVENT_ROLE_BAG_CHANGE, [this] { showCost(); });
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& red) {
            if (red.id == kRedTip) showDots();
        });
        showAll(info().stage);
    }

private:
    const RideController::RideInfo& info() const { return ride_.rideInfo; }

    void showAll(int stage) {
        show();
        showStage(stage);
        showSkills();
    }

    // --- The mounts of the stages

    void showStage(int stage) {
        stage_ = stage;
        const int bid = MountConfig::getMountBidByStage(stage);
        showRideModel(getControl("Panel_ZhanShi"), bid);
        // From stage 10 on the label gets 0, so 9 is written as 9 and 10 as 0.
        setText("FontStage", std::to_string(stage >= 10 ? 0 : stage));
        setText("Text_MingZi", MountConfig::getMountNameByStage(stage));
        // Without the test of bid, a stage that has no mount would count as worn whenever
        // info().bid is 0 as well.
        const bool isReached = stage > 0 && stage <= info().stage, isWorn = bid && bid == info().bid;
        getControl("Image_shiyongzhong").setVisible(isWorn);
        getControl("Button_qiehuan").setVisible(isReached && !isWorn);
        getControl("Button_toleft").setVisible(stage > 1);
        getControl("Button_toright").setVisible(isReached && MountConfig::getMountBaseDataByStage(stage + 1));
    }

    void showSkills() {
        getControl<ListView>("ListView_jineng").fill(*skill_, MountConfig::getShowMountSkill().items(), [this](Node& cell, const Value& skill) {
            const int bid = skill["skillBid"].toInt();
            setText(cell, "Text_JiHuo", fill(Language::get("ride", 15), numToChar(MountConfig::getSkillUnLockStage(bid))));
            const SkillRow* row = SkillConfig::getSkillByBid(bid);
            auto& icon = getControl<Image>(cell, "Image_jineng");
            // A skill without a row still gets its cell, with the icon asked for by id 0.
            icon.setPicture(ResPathManager::getSkillIcon(row ? row->resId : 0, true));
            icon.setGrey(!ride_.isHaveSKill(bid));
            setControlTouch(cell, [bid] { SkillTip{.skillBid = bid, .skillType = SkillTip::Mount}.show(); });
        });
    }

    // --- The level

    void show() {
        const int stage = info().stage, lev = info().lev, most = MountConfig::getStageMaxLev(stage);
        const bool isTop = ride_.isStageMax();
        setText("Text_level", std::to_string(lev));
        setText("Text_xiajie", std::to_string(most - lev));
        getControl("Row_XiaJie").setVisible(stage > 0 && !isTop);
        setText("BitmapFontLabel_2", std::to_string(info().power));
        // At stage 0 the bar is left as it is, since there is no level to show yet.
        if (stage) level_.show({.of = stage, .lev = lev, .exp = info().exp}, true);

        // The unlocked bids are taken for the stage that is asked about, so a preview of the next
        // stage counts what that stage unlocks.
        const auto total = [this](int ofStage, int ofLev) {
            return ride_.getRideTotalAddAttr(ofStage, ofLev, MountConfig::getUnlockBidsByStage(ofStage));
        };
        // The second list is the preview. If a stage has 10 levels, level 8 is compared with level
        // 9, but level 9 already with level 1 of the next stage, because the last level and the
        // rise fall together.
        AttrLines::show(getControl("ListView_ShuXing"), total(stage, lev), lev >= most - 1 ? total(stage + 1, 1) : total(stage, lev + 1));
        showCost();
        showDots();
    }

    void showCost() {
        const Value row = MountConfig::getMountStageLevData(info().stage, info().lev);
        const int food = row ? row["itemBid"].toInt() : kFood;
        // At least 1, so that an empty bag never counts as enough, even if the row is missing or
        // names no amount.
        needed_ = std::max<int64_t>(1, row["itemNum"].toInt64());
        held_ = Hooks::bagItemNum(food);
        ItemIcon::in(getControl("Image_item1"), food, {.Limit = {{held_, needed_}}}).setItemTipEx(kUi);
        ItemIcon::in(getControl("Image_item2"), kBlessing, {.Limit = {{Hooks::bagItemNum(kBlessing), 1}}}).setItemTipEx(kUi);
        // The two conditions are opposites, so exactly one of the buttons is seen.
        getControl("Button_goumai").setVisible(held_ < needed_);
        getControl("Button_shiyong").setVisible(held_ >= needed_);
    }

    void showDots() {
        GM::updateRedPoint(&getControl("Btn_ZuoQiXunYang"), ride_.checkTrainStatus());
        GM::updateRedPoint(&getControl("Btn_TuBiao2"), AttrMediController::getInstance().isRedByType(AttrMediController::Mount));
    }

    // --- Training

    void showWays() { UIManager::loadUILayer(kWaysToGet, kFood); }

    // Not a mere test: a refusal tells the player why, by a message at the top stage or by the
    // window with ways to get food. The top stage is asked first, since food is of no use there.
    bool canTrain() {
        if (ride_.isStageMax()) return Message::showMsg(Language::get("ride", 19)), false;
        if (held_ < needed_) return showWays(), false;
        return true;
    }

    void train() {
        // The auto-run is tested first, so a press during it neither sends a second request nor
        // opens anything through canTrain().
        if (auto_.isOn() || !canTrain()) return;
        if (stage_ != info().stage) showStage(info().stage);
        ride_.c12605(0, 0);
    }

    // Runs on both changes of the auto-run, whether the player or trained() caused it, so the text
    // and the state sent by c12609 stay in step with it.
    void autoChanged(bool isOn) {
        setText(getControl("Btn_ZuoQiXunYang"), "Text", Language::get("ride", isOn ? 9 : 10));
        ride_.c12609(isOn);
        if (isOn && stage_ != info().stage) showStage(info().stage);
    }

    void trained(const msg::s12605& d) {
        // Code 0 ends the auto-run and draws nothing. Code 3 ends it too, but goes on to redraw
        // the stage and the skills, which show() does not touch. Other codes refresh only the
        // level part and let the auto-run continue.
        if (d.code() == 0 || d.code() == 3) auto_.stop();
        if (!d.code()) return;
        playEffect();
        floatGain(d.type() ? kBlessingExp : kFoodExp);
        show();
        if (d.code() != 3) return;
        showStage(info().stage);
        showSkills();
        SoundController::getInstance().playEffect("jindu_2");
    }

    void playEffect() {
        Node& panel = getControl("Panel_ZhanShi");
        // Made at the first need and then kept as a child of the panel. showRideModel() removes
        // only its own named child, so the effect outlasts a change of the model, and 99 keeps it
        // above the model's 10.
        if (!effect_) {
            effect_ = panel.add(FrameAnimator::create(kEffect), 99);
            effect_->setScale(1.5f);
            effect_->setPosition(panel.size().width / 2, 80);
        }
        // An answer that comes during a run does not start the animation again; onComplete decides
        // whether another run follows.
        if (isPlaying_) return;
        isPlaying_ = true;
        effect_->setVisible(true);
        effect_->play({.loop = 0,
            .onComplete =
                [this] {
                    // Must be cleared before playEffect() is called again, which would otherwise
                    // return at its guard and end the repetition.
                    isPlaying_ = false;
                    auto_.isOn() ? playEffect() : effect_->setVisible(false);
                },
            .setChange = true});
    }

    // Each gain gets a label of its own that rises by 30 and removes itself after 0.6 seconds, so
    // quick answers can overlap without disturbing each other.
    void floatGain(int gain) {
        Node& bar = getControl("Bar_exp");
        auto* label = bar.make<Label>(fmt::format("+{}", gain));
        label->setStyle({.size = 22, .font = "font/fight_pet.fnt"});
        label->setAnchor(0.5f, 0.5f);
        label->setPosition(bar.size().width / 2 + 125, bar.size().height * 1.5f);
        label->run(Act::sequence(Act::moveBy(0.6, {0, 30}), Act::remove()));
    }

    RideController& ride_ = RideController::getInstance();
    int stage_ = 0;  // that is looked at
    // These starting values make canTrain() refuse until showCost() has counted.
    int64_t held_ = 0, needed_ = 1;
    // The row is taken out of the layout once and kept, because showSkills() fills the list from
    // it again and again.
    std::unique_ptr<Node> skill_;
    Weak<FrameAnimator> effect_;
    bool isPlaying_ = false;
    LevelBar level_{*this, {.need = [this](int lev) {
                        return ride_.isStageMax() ? 0 : MountConfig::getMountStageLevData(info().stage, lev)["expMax"].toInt64();
                    }}};
    // The step sends the request directly: train() would return at once, as auto_ is on. It does
    // not ask canTrain() either, so a lack of food during the run has to come back as an answer
    // that stops it.
    AutoRun auto_{*this, {.step = [this] { ride_.c12605(0, 0); }, .pause = .2, .changed = [this](bool isOn) { autoChanged(isOn); }}};
};

WINDOW("ride.RideBase", RideBase)
