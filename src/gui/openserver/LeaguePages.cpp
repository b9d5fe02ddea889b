// What the guild leagues after the server's opening and after a merge bring. It comes by mail.
#include "controls/Goals.h"
#include "ctrl/events/MergeServerController.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/start/SetController.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

namespace {

// Lists the prizes of guild leagues as rows of text and rewards, for one league after the server's
// opening and two after a merge. LeaguePage turns a config table into goals and shows them once,
// in its constructor. The subclasses choose the layout, the source of the days left and the table.
// The rows are given no claim action.
OpenServerController& opening() { return OpenServerController::getInstance(); }
MergeServerController& merge() { return MergeServerController::getInstance(); }

}  // namespace

class LeaguePage : public ActivityPage {
protected:
    // text and items are column names, not contents: the opening's table is read through "desc"
    // and "item", the merge's through "describe" and "items".
    LeaguePage(std::string_view layout, std::function<int()> daysLeft, const Value& tiers, const char* text, const char* items)
        : ActivityPage(layout, 0) {
        showDays(std::move(daysLeft));
        std::vector<Goal> goals;
        // num is the size of the list before the push, so three tiers get 0, 1 and 2 in the order
        // of the table.
        for (const Value& tier : tiers.items())
            goals.push_back({.num = static_cast<int>(goals.size()), .rewards = Reward::list(tier[items]), .text = tier[text].text()});
        tiers_.show(goals);
    }

private:
    GoalRows tiers_{*this, {.uiId = 416}};
};

struct OpenServerKing final : LeaguePage {
    OpenServerKing()
        : LeaguePage(
              "KaiFuKuangHuan.WangZheZhengBa", [] { return opening().daysLeft(openServerID::openFcation); },
              opening().days.table()["rank"][openServerID::openFcation][0], "desc", "item") {
        SetController::getInstance().c10920(1, DailyRedIds::OpenServerKing);
        opening().checkKingRed();
    }
};

struct MergeLeague : LeaguePage {
    // event is captured by value, since the callback can run after this constructor's parameters
    // are gone.
    MergeLeague(std::string_view layout, int event)
        : LeaguePage(
              layout, [event] { return merge().daysLeft(event); }, merge().rowsOf("guild_war", event), "describe", "items") {}
};
struct MergeServerKing final : MergeLeague {
    MergeServerKing() : MergeLeague("HeFuHuoDong.WangZheZhengBa1", MergeServerID::king) {}
};
struct MergeServerKingAgain final : MergeLeague {
    MergeServerKingAgain() : MergeLeague("HeFuHuoDong.WangZheZhengBa2", MergeServerID::againKing) {}
};

WINDOW("openserver.OpenServerKing", OpenServerKing)
WINDOW("mergeServer.MergeServerKing", MergeServerKing)
WINDOW("mergeServer.MergeServerKingAgain", MergeServerKingAgain)
