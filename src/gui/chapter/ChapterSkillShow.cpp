// A new chapter shows its skill, which flies to its place on the main screen and unlocks it.
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/SkillConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "core/system/SoundController.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SkillBar.h"
#include "engine/node/Action.h"

namespace {

// Presents a chapter's skill, lets its icon fly to the place on the main screen and plays a shine
// there; a chapter with unlockType kShineOnly goes straight to the shine. The way runs from
// ready() over showSkill() and fly() to shine(), which removes the window when its animation is
// complete. left() does the closing work for every ending: it hides the lock if the flight had
// begun and reports to ChapterController. The place is looked up through target() at each step,
// since the main screen can change in between.
constexpr int kShineOnly = 2;  // unlockType
constexpr int kTalk = 315;
constexpr int kGlow = 4101, kShine = 4103, kButtonGlow = 4108;
constexpr double kStopsWalk = .5, kFliesBySelf = 5, kBeforeFlight = .2;

const SkillRow* skillOf(const Value& chapter) {
    return SkillConfig::getSkillByBid(ChapterConfig::getSkill(chapter, RoleController::getInstance().roleBaseVo.career));
}

}  // namespace

class ChapterSkillShow final : public UIer {
public:
    // Gives no window if there is no place to fly to, or if a chapter that is to show its skill
    // has none for the role's career. That is why ready() can use the skill without a check.
    static std::unique_ptr<UIer> make(const Args& args) {
        auto show = std::make_unique<ChapterSkillShow>(args.get<ChapterController::Show>());
        return show->target() && (show->isShort() || skillOf(show->row_)) ? std::move(show) : nullptr;
    }

    explicit ChapterSkillShow(const ChapterController::Show& show)
        : UIer("NewSkillSystem.XinJiNeng"),
          show_(show),
          row_(ChapterConfig::getChapterInfoByIndex(show.type, show.index)),
          button_(ChapterConfig::getSkillButton(row_)) {}

    void ready() override {
        if (!isShort()) return showSkill(*skillOf(row_));
        // The short form shows nothing of the window itself, only the shine that is added to the
        // emptied layout.
        layout().removeChildren();
        after(0, [this] { shine(); });
    }

private:
    bool isShort() const { return row_["unlockType"].toInt() == kShineOnly; }

    std::optional<Vec2> target() const {
        // A skill with a button belongs to the skill bar, and without the bar it has no place.
        // Otherwise an icon is sought, first in the icon menu, then by name on the main screen,
        // where its centre is taken.
        if (!button_.empty()) return SkillBar::get() ? SkillBar::get()->getSkillBtnWPosition(button_) : std::nullopt;
        const std::string icon = row_["flyAction"].at(1).text("BtnJiNeng");
        if (const auto* menu = IconMenu::get())
            if (const auto place = menu->getNewIconWPosition(icon)) return place;
        const Node* shown = GetMainUI() ? GetMainUI()->screen().find(icon) : nullptr;
        return shown ? std::optional(shown->toScreen({shown->size().width / 2, shown->size().height / 2})) : std::nullopt;
    }
    Node* lock() const {
        Node* panel = SkillBar::get() && !button_.empty() ? SkillBar::get()->getPanelBySkillBtn(button_) : nullptr;
        // The lock shares the button's ending: ButtonSkill3 leads to SkillLock3. The name must
        // begin with ButtonSkill, because substr throws on a shorter one.
        return panel ? panel->find("SkillLock" + button_.substr(std::string_view("ButtonSkill").size())) : nullptr;
    }

    void showSkill(const SkillRow& skill) {
        getControl<Image>("Icon").setPicture(ResPathManager::getSkillIcon(skill.resId), true);
        getControl("ringEff1").run(Act::forever(Act::rotateBy(2, 360)));
        auto* glow = layout().add(std::make_unique<FrameAnimator>(kGlow), -1);
        glow->setName("showEff");
        glow->bind({.shift = {0, 30}});
        glow->play({.loop = 1});
        getControl("Panel_An").setZ(-2);
        getControl<RichText>("skillName").setText(skill.name);
        getControl<RichText>("skillDesc").setText(skill.descNormal);
        for (const char* text : {"skillName", "skillDesc"}) {
            // Starts invisible, so that the fade has something to bring in.
            getControl(text).setOpacity(0);
            getControl(text).run(Act::fadeIn(.5));
        }
        auto& unlock = getControl<Button>("BtnUnlockSkill");
        unlock.setTitle(Language::get("taskchapter", 46));
        auto* flash = unlock.make<FrameAnimator>(kButtonGlow);
        flash->bind({});
        flash->play({.loop = 0, .removeSelf = true});
        setControlTouch(unlock, &ChapterSkillShow::fly);

        if (auto* menu = IconMenu::get())
            menu->updateUIMode(button_.empty() ? GameConfig::MainUIMode::Skill : GameConfig::MainUIMode::Icon, true);
        after(kStopsWalk, [] {
            if (UIer* talk = UIManager::getRunningUILayer(kTalk)) talk->close();
            Pathfinding::getInstance().stop(true);
        });
        // The flight starts after five seconds even without a tap. If the player was faster,
        // flies_ makes this call do nothing.
        after(kFliesBySelf, [this] { fly(); });
    }

    void fly() {
        if (std::exchange(flies_, true)) return;
        // The lock is put back in view for the flight, so that left() can take it away as the icon
        // arrives.
        if (Node* locked = lock()) locked->setVisible(true);
        after(kBeforeFlight, [this] {
            // Looked up again after the short wait. If the place is gone the window closes, and as
            // flies_ is set by now, the lock is hidden all the same.
            const auto place = target();
            if (!place) return close();
            for (const char* name : {"BtnUnlockSkill", "showEff", "ringEff1", "skillBg"}) getControl(name).removeFromParent();
            for (const char* text : {"skillName", "skillDesc"}) getControl(text).run(Act::fadeOut(.5));
            getControl("Panel_An").run(Act::fadeOut(1.2));
            Node& icon = getControl("skillIcon");
            // target() answers in screen coordinates but the icon moves within the layout, hence
            // the conversion. The shine begins when the one second of flight is over.
            icon.run(Act::sequence(Act::ease(Act::moveTo(1, layout().fromScreen(*place)), Ease::In, 2.5f), Act::call([this] { shine(); })));
            SoundController::getInstance().playEffect("guide_unlock");
        });
    }

    void shine() {
        const auto place = target();
        if (!place) return close();
        auto* shine = layout().make<FrameAnimator>(kShine);
        shine->setName("shineEff");
        shine->setPosition(layout().fromScreen(*place));
        shine->play({.loop = 0, .onComplete = [this] {
                         // Needed for the short form, which does not pass through fly(); without
                         // it left() would leave the lock in view.
                         flies_ = true;
                         if (lock()) SoundController::getInstance().playEffect("ui_unlock");
                         removeUI(false);
                     }});
    }

    // However it ends, also together with the main screen.
    void left() override {
        // If the window closes before any flight or finished shine, the lock is left as it is. The
        // report is made in either case, unless the controller no longer exists.
        if (Node* locked = flies_ ? lock() : nullptr) locked->setVisible(false);
        if (auto* chapters = ChapterController::existing()) chapters->showEnded(show_);
    }

    // The order of these three members matters: the row is found with show_, and the button's name
    // with the row.
    const ChapterController::Show show_;
    const Value& row_;
    const std::string button_;  // of the skill bar; empty: it flies to an icon
    // Set when the flight starts or the short shine completes. It stops a second flight and tells
    // left() to hide the lock.
    bool flies_ = false;
};

WINDOW("chapter.ChapterSkillShow", ChapterSkillShow)
