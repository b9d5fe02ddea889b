// The skill window: skills and the skill bar, potentials, VIP blessings and talents.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/TransferController.h"

namespace {

// Counts from 1: Potentials is 2, Vip 3 and Talents 4. The values are both the keys of kPages and
// the tabs named to setRedPointVisible().
enum Tab { Skills = 1, Potentials, Vip, Talents };
constexpr int kRedTips = 102;
const std::map<int, std::string> kPages{{Skills, "newSkill.NewSkillShow"}, {Potentials, "newSkill.NewSkillUpLevel"},
    {Vip, "newSkill.VipSkill"}, {Talents, "newSkill.RoleTalent"}};

}  // namespace

class NewSkillBaseUI final : public BaseWindow {
public:
    explicit NewSkillBaseUI(const Args& args) : BaseWindow(39, args) {
        navList = kPages;
        updateRed();
        // The event serves many tips, so others are passed over.
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kRedTips) updateRed();
        });
    }

private:
    // Sets two dots from the present state of the controllers. It also runs in the constructor, so
    // that they are right before any event comes.
    void updateRed() {
        setRedPointVisible(Potentials, ChapterController::getInstance().canUpgradeRed);
        setRedPointVisible(Talents, TransferController::getInstance().leftTalentPoint > 0);
    }
};

WINDOW("newSkill.NewSkillBaseUI", NewSkillBaseUI)
