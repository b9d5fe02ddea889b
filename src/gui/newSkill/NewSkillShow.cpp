// The skills of the role's career, and the places of the skill bar, which the player fills here.
#include "controls/Tabber.h"
#include "core/config/ChapterConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Format.h"
#include "gui/common/SkillInfo.h"

namespace {

// Entries of the language table taskchapter; those of SkillText belong to roleskill.
enum Text { kLearnedWith = 56, kChooseFirst = 63, kOpensWith = 64 };
enum SkillText { kActive = 14, kPassive = 15 };

// The text with the name of the chapter that teaches the skill.
std::string withChapter(Text text, int bid) {
    // Walks through the skills that chapters teach to this career and stops at the first match. A
    // skill that no chapter teaches gives an empty text.
    for (const auto& taught : ChapterConfig::getSkillsByCareer(RoleController::getInstance().roleBaseVo.career))
        if (taught.skillBid == bid)
            return fill(Language::get("taskchapter", text),
                ChapterConfig::getChapterInfoByIndex(taught.chapType, taught.sessionIndex)["titleTask"].text());
    return "";
}

}  // namespace

// Choosing a skill button sets chosen_ and fills the details; tapping a place of the bar then puts
// that skill there. Nothing is moved locally: fillSlot() sends the change, and the update events
// redraw the buttons from SkillController.
class NewSkillShow final : public UIer {
public:
    NewSkillShow() : UIer("NewSkillSystem.NewSkill"), sample_(takeRow("Btn_JiNeng")) {
        showSkills();
        showSlots();
        for (int no = 1; no <= kSlots; ++no) setControlTouch(slotButton(no), [this, no] { fillSlot(no); });
        // Has to follow showSkills(), which registers the buttons, for there must be a first one
        // to choose.
        skillTabs_.focusOn(0);
        on(EVENT_SKILL_UPDATE, &NewSkillShow::showSkills);
        // The skills are redrawn too, because their mark of being equipped depends on the bar.
        on(EVENT_SKILL_SLOT_UPDATE, [this] { showSkills(), showSlots(); });
    }

private:
    static constexpr int kSlots = 6;
    Node& slotButton(int no) { return getControl(fmt::format("Btn_Lan{}", no)); }

    void showSkills() {
        showRow(getControl("Row_ZhuDong"), skills_.activitySkills);
        showRow(getControl("Row_BeiDong"), skills_.passiveSkills);
    }

    // Uses the buttons already in the row and clones the sample only for those missing: with three
    // buttons and five skills, two are added.
    void showRow(Node& row, const std::vector<SkillController::Shown>& skills) {
        for (size_t i = 0; i < skills.size(); ++i) {
            Node& button = i < row.children().size() ? *row.children()[i] : *row.add(sample_->clone());
            const int bid = skills[i].bid;
            const SkillRow* skill = SkillConfig::getSkillByBid(bid);
            // skillChosen() reads this bid back, so it must be set before the button can be
            // chosen.
            button.setData(bid);
            auto& icon = getControl<Image>(button, "Image_7");
            icon.setPicture(ResPathManager::getSkillIcon(skill ? skill->resId : 0, true));
            icon.setGrey(!skills[i].enabled);
            getControl(button, "Image_Suo").setVisible(!skills[i].enabled);
            getControl(button, "Image_YiZhuangBei").setVisible(skills[i].enabled && skills_.isEquipSkill(bid));
            setText(button, "Text_JiNengMing", skill ? skill->name : "");
            skillTabs_.addBtn(button);
        }
    }

    void skillChosen(Node& button) {
        // The choice is noted even if the config has no such skill; the details then stay as they
        // were.
        chosen_ = *button.data<int>();
        const SkillRow* skill = SkillConfig::getSkillByBid(chosen_);
        if (!skill) return;
        SkillInfo::show(getControl("Panel_XiangQing"), *skill);
        setText("Text_LeiXing", Language::get("roleskill", isActive() ? kActive : kPassive));
        // For a skill already learned the text is cleared, otherwise that of the skill chosen
        // before would remain.
        setText("Text_HuoDe", skills_.isLearnedSkill(chosen_) ? "" : withChapter(kLearnedWith, chosen_));
    }
    bool isActive() const {
        return std::ranges::find(skills_.activitySkills, chosen_, &SkillController::Shown::bid) != skills_.activitySkills.end();
    }

    // --- The skill bar

    void showSlots() {
        // Buttons are found by slot.no, not by the position in the list, so the numbers must lie
        // within 1 to kSlots.
        for (const auto& slot : skills_.equipSkills) {
            const SkillRow* skill = SkillConfig::getSkillByBid(slot.skill_bid);
            auto& icon = getControl<Image>(slotButton(slot.no), "Image_7");
            icon.setVisible(skill != nullptr);
            icon.setGrey(!slot.is_open);
            // An empty place has its icon hidden above, so the old picture can stay.
            if (skill) icon.setPicture(ResPathManager::getSkillIcon(skill->resId, true));
            getControl(slotButton(slot.no), "Image_Suo").setVisible(!slot.is_open);
        }
    }

    // A skill stands in one place: what it drives away goes where it came from.
    void fillSlot(int no) {
        // Places count from 1 and the list from 0. The test below covers a list that has fewer
        // than six entries, as before any data has come.
        const auto place = static_cast<size_t>(no) - 1;
        if (place >= skills_.equipSkills.size()) return;
        const auto& slot = skills_.equipSkills[place];
        // A closed place answers with the chapter that teaches the career's skill of the same
        // position.
        if (!slot.is_open)
            return Message::showMsg(
                withChapter(kOpensWith, SkillConfig::getCareerSkillSlot(RoleController::getInstance().roleBaseVo.career)[place].skillBid));
        // Passive and unlearned skills are refused, and so is the state in which nothing was
        // chosen.
        if (!isActive() || !skills_.isLearnedSkill(chosen_)) return Message::showMsg(Language::get("taskchapter", kChooseFirst));
        const int from = skills_.getEquipSkillPos(chosen_);
        if (from == no) return;
        std::vector<SkillController::Slot> changes{{no, chosen_}};
        // A from of 0 means that the skill was not on the bar. Otherwise the two places swap: with
        // A in place 2 and B in place 5, choosing A and tapping 5 sends {5, A} and {2, B}.
        if (from) changes.push_back({from, slot.skill_bid});
        skills_.c10461(changes);
    }

    SkillController& skills_ = SkillController::getInstance();
    std::unique_ptr<Node> sample_;
    int chosen_ = 0;
    Tabber skillTabs_{this, &NewSkillShow::skillChosen};
};

WINDOW("newSkill.NewSkillShow", NewSkillShow)
