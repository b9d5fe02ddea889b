/*
 * Matches game events against the conditions of the plot table and starts the first plot that fits
 * and is not in the seen list. Events go through checkStory, which stores them in delayList_ until
 * the server's list has come and the main UI is in front; s10908 and the end of loading replay
 * them through checkDelayed. A match is reported with c10909 and handed to GMTestStory, which
 * picks an introduction window, a chapter card or a StoryPlay held in play_.
 */
#include "ctrl/story/StoryController.h"

#include <cstdlib>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "ctrl/world/SceneController.h"
#include "story.pb.h"

using namespace GameConfig;

namespace {

constexpr int kMapIntroduces = 10500;  // plots from here on
constexpr int kMapIntroduce = 524, kChapterCard = 34;  // a window; an action

// The meaning of value and second depends on kind: for Task they are the quest and its status, for
// Area the two coordinates, and the other kinds use value alone.
bool fits(const Value& condition, int kind, int value, int second) {
    const auto names = [&](const char* field) { return value && condition[field].toInt() == value; };  // 0: no such condition
    switch (kind) {
        case StroyCheckType::EnterMap: return names("enter_map");
        case StroyCheckType::Lv: return names("lev");
        case StroyCheckType::Mon: return names("kill_mon");
        case StroyCheckType::Task: return names("task_bid") && condition["task_status"].toInt() == second;
        case StroyCheckType::Area: {  // the map, the middle of a square, and its side
            const Value& area = condition["enter_xy"];
            const int side = area.at(3).toInt();
            // Doubling the distance avoids halving an odd side: with middle 50 and side 5, 52 fits
            // as 4 <= 5, but 53 gives 6 and does not. The border itself counts as inside.
            return area.isList() && area.at(0).toInt() == SceneController::getInstance().sceneBid &&
                2 * std::abs(value - area.at(1).toInt()) <= side && 2 * std::abs(second - area.at(2).toInt()) <= side;
        }
        default: return false;
    }
}

}  // namespace

StoryController::StoryController() {
    provide();
    on(&StoryController::s10908);
    on(EVENT_SCENE_MODE_CHANGE, [this] {
        play_.reset();  // it belonged to the map before
        checkStory(StroyCheckType::EnterMap, SceneController::getInstance().sceneBid);
    });
    on(EVENT_LOADING_UI_END, &StoryController::checkDelayed);
}

void StoryController::c10908() { Neter::send<msg::c10908>(); }

void StoryController::c10909(int plotId) {
    if (!plotId) return;
    if (!GetConfig("plot")[plotId]["isOnce"].toInt()) palyedList_.insert(plotId);
    Neter::send<msg::c10909>([&](auto& r) { r.set_id(plotId); });
}

void StoryController::s10908(const msg::s10908& d) {
    // Merged into the set, so ids added by c10909 before the answer are kept.
    palyedList_.insert(d.plot_ids().begin(), d.plot_ids().end());
    init_ = true;
    checkDelayed();
}

void StoryController::checkDelayed() {
    // The list is emptied before the loop because checkStory may push the same checks back while
    // it runs.
    for (const Check& check : std::exchange(delayList_, {})) checkStory(check.kind, check.value, check.second);
}

void StoryController::checkStory(int kind, int value, int second) {
    if (!init_ || !GetMap() || !GetMainUI() || !GetMainUI()->isInFront()) return delayList_.push_back({kind, value, second});
    for (const auto& [key, row] : GetConfig("plot").entries()) {
        const int id = Value(key).toInt();
        if (palyedList_.contains(id) || !fits(row["condition"], kind, value, second)) continue;
        c10909(id);
        // One event starts at most one plot, the first in the order of the table's entries.
        return GMTestStory(id);
    }
}

// 10499 is still a plot of steps, 10500 already an introduction.
void StoryController::GMTestStory(int plotId) { plotId >= kMapIntroduces ? createMapIntroduce(plotId) : createStory(plotId); }

void StoryController::createMapIntroduce(int plotId) {
    if (UIer* window = UIManager::loadUILayer(kMapIntroduce, plotId)) window->setZ(UILevel::TIPS);
}

void StoryController::createStory(int plotId) {
    const Value& steps = GetConfig("plot")[plotId]["step"];
    if (steps.empty() || !GetMainUI()) return;
    // Only the first action of the first step is looked at; a chapter card there replaces the
    // whole plot on the map.
    if (steps.at(0)["action"].at(0)["action_id"].toInt() == kChapterCard) {
        if (auto card = UIer::create("story.StoryChapterLayer", Args(plotId))) GetMainUI()->addNode(std::move(card), UILevel::TIPS + 2);
        return;
    }
    play_.reset();  // with its figures, before the new ones come
    play_ = std::make_unique<StoryPlay>(steps, [this] { play_.reset(); });
}

CONTROLLER(StoryController)
OPENING(StoryController, c10908)
