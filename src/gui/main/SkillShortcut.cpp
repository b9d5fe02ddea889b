// The skill bar of the main screen: the common attack, six places for skills, and the skills of the transformed role.
#include <array>
#include <cmath>
#include <map>

#include "controls/CDButton.h"
#include "core/config/GameConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SkillBar.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Clock.h"

using namespace GameConfig;

namespace {

// Button numbers count from 1, and button n is buttons_[n - 1]. The place for slot s is button s +
// 1, since the common attack has number 1.
constexpr int kButtons = 10, kSlots = 6;
constexpr int kAttack = 1, kShapeAttack = 10, kShapeSkills = 8;  // buttons; 2 to 7 are the places
constexpr int kNormal = 1, kTransformed = 2;
constexpr int kStrikesOnly = 21;  // a type of monster that only the common attack hits
constexpr double kPublicCd = 0.5, kComboTime = 1.5;  // seconds; kComboTime: for the next stroke
constexpr double kHold = 1;  // seconds until a lock leads to its chapter
constexpr int kChapterWindow = 313;
constexpr int kEnemyButton = 34;  // a setting
constexpr Color kEmpty{43, 43, 43}, kFull{255, 255, 255};

// What one button has begun: a skill of several strokes goes on with the next one, if that comes in time.
struct Combo {
    int next = 0;
    double until = 0;
    int group = 0;
    // A next of 0 means that no stroke is due, so a combo that was cleared, or whose last stroke
    // named no follower, reads as not waiting whatever its time says.
    bool isWaiting() const { return next && Clock::now() < until; }
};

}  // namespace

// A tap goes through playSkill, which chooses the skill, to useSkill, which checks place, target
// and transformation, and then to strike or straight to SkillController. The tag of a button is
// the one record of the skill it holds: holderOf, useSkill and the cool-downs find buttons by it,
// and fill writes it.
class SkillShortcut final : public UIer, public SkillBar {
public:
    SkillShortcut() : UIer("BaseSystem.JiNengLan") {
        provide();
        // Built in order of number, which the indexing by number - 1 in the rest of the class
        // relies on, as does combos_ with its equal length.
        for (int n = 1; n <= kButtons; ++n) {
            auto& button = buttons_.emplace_back(std::make_unique<CDButton>(getControl<Button>(fmt::format("ButtonSkill{}", n)), n));
            button->setCDButtonCallBack([this](CDButton& tapped) { playSkill(tapped); });
        }
        for (int slot = 1; slot <= kSlots; ++slot) {
            // The lock of slot 1 is SkillLock2, numbered like the button that it covers.
            Node& lock = getControl(fmt::format("SkillLock{}", slot + 1));
            lock.onTap([this] { Message::showMsg(Language::get("roleskill", SkillController::isInRuneTower() ? kBarred : kLocked)); });
            lock.onLongPress([slot] { openChapter(slot); }, kHold);
        }
        setControlTouch("Button_GuaJi", [] { HangUpController::getInstance().changeHangUp(); });
        setControlTouch("Button_DiRen", [] { RoleController::getInstance().selectEnemy(); });
        SetController::getInstance().onSetting(*this, kEnemyButton, [this](bool on, bool) { getControl("Button_DiRen").setVisible(on); });
        // Needs the buttons made above. The skills themselves come later, with the first
        // EVENT_SKILL_SLOT_UPDATE; until then isFilled_ keeps cool-downs from being shown or
        // recorded.
        setSkillPanelState(kNormal);
        showHangUp();
        on(EVENT_HANGUP_STATE_UPDATE, &SkillShortcut::showHangUp);
        on(EVENT_SKILL_SLOT_UPDATE, &SkillShortcut::showSlots);
        on(EVENT_ROLE_TRANSFORM, &SkillShortcut::transformed);
    }

    int commonAttackSkill() const override { return commonAttack_; }

    void setSkillPanelState(int state) override {
        const bool normal = state == kNormal;
        buttons_[kAttack - 1]->button().setVisible(normal);
        buttons_[kShapeAttack - 1]->button().setVisible(!normal);
        // Buttons 2 to 7 show when normal, 8 and 9 when transformed. For n = 8 the inner test is
        // false, so the panel is visible just when normal is false too.
        for (int n = 2; n < kShapeAttack; ++n) getControl(fmt::format("PanelSkill{}", n)).setVisible(normal == (n < kShapeSkills));
    }

    // --- The gate

    void useSkill(int bid, bool nextSkill) override {
        Role* role = GetRole();
        GameMap* map = GetMap();
        // A bid of 0 is what an empty button carries, so a tap on one ends here.
        if (!bid || !role || !map || role->isDead() || role->isDeath()) return;
        auto& skills = SkillController::getInstance();
        auto& battle = HangUpController::getInstance();
        if (map->isSafeArea(role->getGridPos())) {
            skills.refuse(Language::get("cannotAttack", 3));
            if (battle.isHangUping()) battle.stopHangUp("安全区停止挂机");
            return;
        }
        // The gate goes by the selected object, whatever the skill itself would hit. With nothing
        // selected, or something that is no monster, these checks are passed over.
        if (const auto* monster = dynamic_cast<const Monster*>(map->getSelected()); monster && monster->getConfig()) {
            // Both hooks must agree; a no from either refuses the skill and also ends hang-up or
            // the running common attack, which would otherwise go on asking.
            if (const int boss = monster->getConfig()->bid; !Hooks::isCanAttackBoss(boss) || !Hooks::isCanAttackIslandBoss(boss)) {
                skills.refuse(Language::get("boss", 7));
                if (battle.isHangUping() || battle.isCommonAttacking()) battle.stopHangUp("疲劳不足停止挂机");
                return;
            }
            // Swapped before the row is looked up, so that the checks and the search for a button
            // below work on the common attack and no longer on the skill asked for.
            if (monster->getConfig()->type == kStrikesOnly) bid = commonAttack_;
        }
        const SkillRow* skill = SkillConfig::getSkillByBid(bid);
        if (!skill) return;
        if (GM::isTransformSkill(bid) && !SkillController::isCanUseTransformSkill())
            return skills.refuse(Language::get("roleskill", kBarred));

        // The position found here also picks the combo, as buttons_ and combos_ run in parallel. A
        // skill that no button holds has no combo and is cast plainly, and so is one that is no
        // default attack when nextSkill is false.
        const auto holder = std::ranges::find(buttons_, bid, [](const auto& button) { return button->button().tag(); });
        if ((nextSkill || skill->defaultAttack) && holder != buttons_.end())
            return strike(combos_[static_cast<size_t>(holder - buttons_.begin())], *skill);
        skills.roleUseSkill(bid, false);
    }

    // --- Cool-downs

    bool isCD(int bid, const SkillRow* skill) override {
        // Only the public cool-down hands the skill to the hang-up controller as the next one; a
        // skill still in its own cool-down is just reported as cooling. Without a row, or with
        // noGcd set, the public one is not looked at.
        if (skill && !skill->noGcd && Clock::now() < publicCd_) {
            HangUpController::getInstance().setNextSkill(bid);
            return true;
        }
        const auto cooling = cooling_.find(bid);
        return cooling != cooling_.end() && Clock::now() < cooling->second.since + cooling->second.seconds;
    }

    // Takes the time still left, not the full length. The cast row is given for a real cast and
    // null when fill merely restores a button, so that a restored one starts no public cool-down.
    void showCD(int bid, int milliseconds, const SkillRow* cast) override {
        if (!isFilled_ || SkillController::getInstance().noSkillCdMode) return;
        const SkillRow* skill = SkillConfig::getSkillByBid(bid);
        if (CDButton* button = holderOf(bid); button && skill && !skill->defaultAttack) {
            // The larger of the two, so that the part already gone is never negative. With a
            // cool-down of 8000 and 3000 left the button plays 8000 from 5000 on; with 9000 left
            // it plays 9000 from 0.
            const double whole = std::max(SkillController::cdOf(*skill), milliseconds);
            button->setVisiblePT(button->skillIndex != kAttack);
            button->setVisibleFnt(button->skillIndex != kAttack);
            button->playCD(whole, whole - milliseconds);
            if (milliseconds > 0) {
                button->button().setBright(false);
                button->setGrayVisible(true);
            }
        }
        // Recorded even if no button holds the skill, so that isCD still answers for it and fill
        // can pick up the rest when it is put on a button later.
        cooling_[bid] = {Clock::now(), milliseconds / 1000.0};
        if (cast && !cast->noGcd) startPublicCd(cast->comboGroup);
    }

    // Ends the cool-down on the button and in the record together; with the record left, isCD
    // would still hold the skill back.
    void resetCDButton(int bid) override {
        if (CDButton* button = holderOf(bid)) button->resetCD();
        cooling_.erase(bid);
    }

    void clear() override { combos_ = {}; }

    // --- Its places, for the show of new skills

    std::optional<Vec2> getSkillBtnWPosition(const std::string& name) const override {
        // The middle of the button, turned into screen coordinates; no value if the name is
        // unknown.
        const Node* button = find(name);
        return button ? std::optional(button->toScreen({button->size().width / 2, button->size().height / 2})) : std::nullopt;
    }
    Node* getPanelBySkillBtn(const std::string& name) const override {
        Node* button = find(name);
        return button ? button->parent() : nullptr;
    }

private:
    enum Text { kLocked = 4, kBarred = 11 };  // of the section "roleskill"

    CDButton* holderOf(int bid) const {
        // Empty buttons have the tag 0, so a bid of 0 must not match. If two buttons held the same
        // skill, the one with the lower number would be found.
        for (const auto& button : buttons_)
            if (bid && button->button().tag() == bid) return button.get();
        return nullptr;
    }

    void playSkill(CDButton& tapped) {
        const Role* role = GetRole();
        if (!role || !GetMap() || role->isDoingJump() || role->isRiding()) return;
        auto& skills = SkillController::getInstance();
        skills.playerAsks();
        const bool isAttack = tapped.skillIndex == kAttack || tapped.skillIndex == kShapeAttack;
        // Just the two attack buttons, and only with USE_HANGUP on, let the controller put another
        // skill in place of the common attack; 0 means that it has none to offer.
        const int better = isAttack && USE_HANGUP ? skills.getCommonUseSkill() : 0;
        if (better) {
            SceneObject* target = GetMap()->getSelected();
            // The player's own selection comes first, and a target is looked for only without one.
            // With no target the common attack is not begun, but the skill is still tried below.
            if (!target) target = RoleController::getInstance().selectTarget(true);
            if (target) HangUpController::getInstance().checkCommonAttackStart(*target);
        }
        // The second argument is false in one case: an attack button under USE_HANGUP with no
        // better skill. Strokes then follow one another only if the row is a default attack.
        useSkill(better ? better : tapped.button().tag(), better || !isAttack || !USE_HANGUP);
    }

    void strike(Combo& combo, const SkillRow& first) {
        // Say skill A names B as its nextUseBid and B names 0. The first tap casts A, a second
        // within 1.5 seconds casts B, and the third casts A again. A later second tap, or a
        // missing row for B, also leads back to A.
        const SkillRow* skill = combo.isWaiting() ? SkillConfig::getSkillByBid(combo.next) : nullptr;
        if (!skill) skill = &first;
        // A cast that is turned down leaves the combo as it was, so the same stroke stays due
        // until its time runs out.
        if (!SkillController::getInstance().roleUseSkill(skill->bid, false)) return;
        combo = {skill->nextUseBid, Clock::now() + kComboTime, skill->comboGroup};
    }

    void startPublicCd(int comboGroup) {
        if (!isFilled_) return;
        // A cast from another group breaks off the strokes that wait on other buttons, while those
        // of its own group may go on.
        for (Combo& combo : combos_)
            if (combo.isWaiting() && combo.group != comboGroup) combo = {};
        publicCd_ = Clock::now() + kPublicCd;
    }

    // --- What the buttons hold

    void showSlots() {
        const auto& own = RoleController::getInstance();
        const CareerSkills& career = SkillConfig::getSkillExInfoByCareer(own.getCurCareer());
        const CareerSkills& shape = SkillConfig::getSkillExInfoByCareer(own.getRoleTransformCareer());
        const auto& slots = SkillController::getInstance().equipSkills;
        // Must come before the calls of fill: they restore cool-downs through showCD, which does
        // nothing while this is false.
        isFilled_ = true;
        fill(kAttack, career.common_attack_skill);
        fill(kShapeAttack, shape.common_attack_skill);
        // A shape with fewer than two skills gets 0 for the rest, which empties those buttons.
        for (size_t i = 0; i < 2; ++i) fill(kShapeSkills + static_cast<int>(i), i < shape.skills.size() ? shape.skills[i] : 0);
        for (const SkillController::Slot& slot : slots) {
            if (slot.no > kSlots) continue;
            fill(slot.no + 1, slot.skill_bid);
            getControl(fmt::format("SkillLock{}", slot.no + 1)).setVisible(!slot.is_open);
            // Index slot.no is button slot.no + 1. The icon is hidden only for a place that is
            // open and still empty.
            buttons_[static_cast<size_t>(slot.no)]->iconsp().setVisible(!slot.is_open || slot.skill_bid);
        }
        commonAttack_ = career.common_attack_skill;
    }

    void fill(int number, int bid) {
        CDButton& button = *buttons_[static_cast<size_t>(number) - 1];
        const SkillRow* skill = SkillConfig::getSkillByBid(bid);
        // Compared before the tag is overwritten. Filling a button with the skill it already has
        // keeps its combo, so a refresh in the midst of a fight does not cost the next stroke.
        const bool isNew = button.button().tag() != bid;
        button.button().setTag(bid);
        if (isNew) combos_[static_cast<size_t>(number) - 1] = {};
        if (skill) button.iconsp().setPicture(ResPathManager::getSkillIcon(skill->resId));
        button.iconsp().setColor(skill ? kFull : kEmpty);
        if (const double left = secondsLeft(bid); left > 0) showCD(bid, static_cast<int>(left * 1000), nullptr);
        else resetCDButton(bid);
    }

    // Whole seconds of a cool-down that runs, else what is left of the one that came with the skill.
    double secondsLeft(int bid) const {
        const auto cooling = cooling_.find(bid);
        if (cooling == cooling_.end()) return SkillController::getInstance().getSkillCD(bid);
        const double gone = Clock::now() - cooling->second.since;
        // Rounding the length up and the time gone down never gives less than what is left: of 8
        // seconds with 2.3 gone it returns 6, where 5.7 remain.
        return gone < cooling->second.seconds ? std::ceil(cooling->second.seconds) - std::floor(gone) : 0;
    }

    void transformed(const int& monsterId) {
        const bool isShape = SkillBar::isShape(monsterId);  // other looks leave the role its own skills
        const auto& own = RoleController::getInstance();
        // Set before updateHangUpSkill, so that whoever asks commonAttackSkill() from there on
        // gets the attack of the new form.
        commonAttack_ = SkillConfig::getSkillExInfoByCareer(isShape ? own.getRoleTransformCareer() : own.getCurCareer()).common_attack_skill;
        SkillController::getInstance().updateHangUpSkill();
        setSkillPanelState(isShape ? kTransformed : kNormal);
    }

    static void openChapter(int slot) {
        const auto& rows = SkillConfig::getCareerSkillSlot(RoleController::getInstance().roleBaseVo.career);
        // Slots count from 1 and rows from 0; a slot without a row opens nothing.
        if (static_cast<size_t>(slot) > rows.size()) return;
        const SkillSlotRow& row = rows[static_cast<size_t>(slot) - 1];
        UIManager::loadUILayer(kChapterWindow, row.chapterType, row.chapterIndex);
    }

    void showHangUp() {
        struct Look {
            const char* text;
            Color color;
        };
        constexpr Look looks[] = {
            {"自动中", {120, 240, 90}}, {"自动", {255, 255, 255}}, {"暂停中", {255, 200, 80}}};  // by GameConfig::HangUpStatus
        const int status = HangUpController::getInstance().getHangUpStatus();
        // The table must keep the order of the statuses, starting from hangup: that one gives
        // index 0, and a status more than two above it would have no entry.
        const Look& look = looks[status - HangUpStatus::hangup];
        auto& text = getControl<Label>("Text_GuaJi");
        text.setText(look.text);
        text.setColor(look.color);
        getControl<Button>("Button_GuaJi").setSelected(status == HangUpStatus::hangup);
    }

    struct Cooling {
        double since, seconds;
    };
    std::vector<std::unique_ptr<CDButton>> buttons_;  // their tags are the skills
    std::array<Combo, kButtons> combos_;
    // Kept by skill and not by button, so a cool-down stays with a skill that moves to another
    // place.
    std::map<int, Cooling> cooling_;  // by skill
    double publicCd_ = 0;  // when it ends
    int commonAttack_ = 0;
    bool isFilled_ = false;
};

WINDOW("main.SkillShortcut", SkillShortcut)
