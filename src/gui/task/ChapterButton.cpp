/*
 * Shows the main chapter's progress on a button and chooses what a tap opens. show reads the
 * chapter anew and sets picture, texts and bar; a higher percentage goes through showBar, where a
 * spark flies first and setBar then climbs in steps. Two timers hold the repeated circles and the
 * rise, and show stops both before it starts new ones, so it may be called again in the middle of
 * a rise.
 */
#include "gui/task/ChapterButton.h"

#include "controls/ParticleNode.h"
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/patch/Backdoor.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/ChapterController.h"
#include "engine/node/Action.h"
#include "engine/ui/Control.h"

using namespace GameConfig;

namespace {

constexpr int kChapters = 312, kStage = 313;  // windows
constexpr int kShine = 4104, kRider = 4105, kCircle = 4113, kSpark = 9904;  // effects
enum Text { kFight = 42, kDoing = 67 };  // of the section "taskchapter"
constexpr double kStep = 0.1, kFlight = 1, kAgain = 2;
constexpr int kSteps = 5;
constexpr float kShines = 90;  // per cent
constexpr Vec2 kSparkFrom{500, 130};

const ChapterController::Chapter* current() { return ChapterController::getInstance().getCurChapterByType(ChapterType::MainLine); }
const Value& rowOf(const ChapterController::Chapter& chapter) {
    return ChapterConfig::getChapterInfoByIndex(ChapterType::MainLine, chapter.index);
}

// Plays on the node under that name, or not any more.
FrameAnimator* showEffect(Node& on, const char* name, int id, bool shown) {
    // Found by name, so a repeated call keeps the effect that runs instead of laying a second over
    // it.
    auto* effect = on.child<FrameAnimator>(name);
    if (shown && !effect) {
        effect = on.make<FrameAnimator>(id);
        effect->setName(name);
        effect->bind({});
        effect->play({.loop = 1});
    } else if (!shown && effect) effect->removeFromParent();
    // Null once it is removed, so a caller can't move a node that is gone.
    return shown ? effect : nullptr;
}

}  // namespace

ChapterButton::ChapterButton(Node& button) : button_(button), bar_(control<ProgressBar>(button, "RloeBlood")) {
    button.onTap([this] { open(); });
    show();
}

void ChapterButton::show() {
    const auto* chapter = current();
    button_.setVisible(chapter && chapter->status != ChapterStatus::Done && !(GM::isCheckingVersion() && Backdoor::getHideChapter()));
    if (!chapter) return;
    const Value& row = rowOf(*chapter);
    const int map = row["mapBid"].toInt(), quests = static_cast<int>(row["task"].size());
    control<Image>(button_, "Icon").setPicture(ResPathManager::getChapterIcon(row["icon"].text()));
    control<Label>(button_, "Des").setText(row["titleTask"].text());
    control<Label>(button_, "Map").setText(fmt::format("({})", MapConfig::getMapById(map)["name"].text(std::to_string(map))));

    // A chapter without quests counts as ready, which also keeps the division below from a zero.
    const bool isReady = chapter->status == ChapterStatus::Boss || !quests;
    control(button_, "Image_wancheng").setVisible(isReady);
    // Rounded down: two of three quests give 66, and 100 appears when none is missing.
    const float percent = isReady ? 100 : std::min(100.0f, std::floor(static_cast<float>(chapter->proc) / static_cast<float>(quests) * 100));
    TimerTool::remove(circles_);
    TimerTool::remove(steps_);  // a rise that has not ended tells old news
    // The steps that would have taken the rider away at their end have just been stopped.
    showEffect(bar_, "tmpBarParticle", kRider, false);
    if (isReady)
        circles_ = every(kAgain, [this](double) {
            auto* circle = control(button_, "Icon").make<FrameAnimator>(kCircle);
            circle->bind({});
            circle->play({.removeSelf = true});
        });
    if (isReady || !ChapterEffectSwitch) setBar(percent);
    else showBar(percent);
    // Has to follow setBar, which writes "100%" into the same label.
    if (isReady)
        control<Label>(button_, "Num").setText(Language::get("taskchapter", chapter->status == ChapterStatus::Boss ? kFight : kDoing));
}

// A spark flies to the end of the bar, which then rises.
void ChapterButton::showBar(float percent) {
    // What the bar shows now, not the last goal: a rise that was cut short goes on from where it
    // stopped.
    const float from = bar_.percent();
    // A new chapter usually begins lower, and a fall is set without the spark.
    if (percent <= from) return setBar(percent);
    auto* spark = bar_.make<ParticleNode>();
    spark->setParticleFile(std::to_string(kSpark));
    spark->circlePlay();
    spark->setPosition(kSparkFrom);
    // barEnd still tells the old end here. The flight takes as long as the delay below, so the bar
    // starts to rise when the spark arrives.
    spark->run(Act::sequence(Act::moveTo(kFlight, barEnd()), Act::remove()));
    steps_ = after(kFlight, [this, from, percent] {
        // The same handle now holds the countdown, so show can stop the flight as well as the
        // rise. From 20 to 60 the step is 8: 28, 36, 44, 52, and the last sets 60 itself, free of
        // rounding errors.
        steps_ = TimerTool::addCountdown(*this, kStep, kSteps, [this, percent, step = (percent - from) / kSteps](double, bool isLast) {
            setBar(isLast ? percent : bar_.percent() + step);
            // After setBar, because barEnd reads the new percentage; the last step takes the rider
            // away.
            if (auto* rider = showEffect(bar_, "tmpBarParticle", kRider, !isLast)) rider->setPosition(barEnd());
        });
    });
}

void ChapterButton::setBar(float percent) {
    bar_.setPercent(percent);
    control<Label>(button_, "Num").setText(fmt::format("{}%", static_cast<int>(percent)));
    showEffect(bar_, "shineEffect", kShine, percent >= kShines);
}

Vec2 ChapterButton::barEnd() const { return {bar_.size().width * bar_.percent() / 100, bar_.size().height / 2}; }

void ChapterButton::open() const {
    // Read at the tap, as the chapter may have moved on since show. No chapter opens the list of
    // chapters, one at its boss asks for the dungeon, and others open their stage.
    const auto* chapter = current();
    if (!chapter) UIManager::loadUILayer(kChapters, ChapterType::MainLine);
    else if (chapter->status != ChapterStatus::Boss) UIManager::loadUILayer(kStage, ChapterType::MainLine, chapter->index);
    else if (auto* dungeons = DungeonService::get()) dungeons->c11100(rowOf(*chapter)["dungBid"].toInt(), 0);
}
