// Beside the map of another server's capital: what is left to be taken there, and how far the role has got.
#include "controls/Countdown.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/events/ActivityController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

// Keeps a small panel beside the map up to date with the plunders left, one goal, the present
// server's figures and the time left of the double activity. Texts and time are renewed apart:
// four events lead to show, the activity event to showTime, and shownAgain runs both. The buttons
// leave the server, or go on with the task that fits whether an elixir is held.
class WorldServerPlunderTips final : public UIer {
public:
    WorldServerPlunderTips() : UIer("ShiJieFu.XianDanCeBian") {
        setControlTouch("Button_9", [this] { world_.c12271(WorldServerController::Leave); });
        setControlTouch("Button_10", [this] {
            // With an elixir in hand the role leaves with handing it in as its task; otherwise it
            // looks for one here. The button's title follows the same test in show.
            if (WorldServerController::heldElixir()) world_.c12271(WorldServerController::Leave, "0", WorldServerController::commitMed);
            else WorldServerController::carryOut(WorldServerController::findMed);
        });
        // The bag is among these events because holding an elixir changes the title of Button_10.
        for (const auto event :
            {EVENT_WORLDSERVER_PLUNDER_SERVER, EVENT_WORLDSERVER_PLUNDER_GOAL, EVENT_WORLDSERVER_INFO, EVENT_ROLE_BAG_CHANGE})
            on(event, &WorldServerPlunderTips::show);
        on(EVNET_ACTIVITY_ICON, &WorldServerPlunderTips::showTime);
        shownAgain();
    }
    void shownAgain() override {  // it may be another server
        show();
        showTime();
    }

private:
    void show() {
        constexpr int kSpiritPower = 2;  // a goal
        const Value& table = GetConfig("kfWorld");
        // Null when the present server is not in the list; its two texts are then emptied.
        const msg::PlunderServer* server = world_.serverOf(world_._curSrvId);
        setText("Num", fmt::format("{}/{}", world_.plundersLeft(), table["misc"]["kf_attack_dan_limit_cnt"].toInt()));
        // Goals are numbered from 1 and rows from 0, so goal 2 is read at index 1. This needs the
        // table to stand in the order of its ids.
        setText("lingli", fmt::format("{}/{}", world_.goal(kSpiritPower), table["attackDest"].at(kSpiritPower - 1)["times"].toInt()));
        setText("shouyi", server ? fmt::format("{}%", server->plus()) : "");
        setText("Num2", server ? std::to_string(server->dan_num()) : "");
        getControl<Button>("Button_10").setTitle(Language::get("worldServer", WorldServerController::heldElixir() ? 7 : 5));
    }

    void showTime() {
        constexpr int kDouble = ActivityIconId::plunderDouble;
        const auto tell = [this](int left) { setText("Time", TimeUtils::sec2MinSec(left)); };
        // The running countdown is ended first, or two of them would write to the same text.
        TimerTool::remove(countdown_);
        // While the double time is off the countdown gets 0 seconds. Its end writes a zero time
        // through a copy of tell, which must outlast this method.
        countdown_ = countDown(*this,
            WorldServerController::isOn(kDouble) ? static_cast<int>(ActivityController::getInstance().getActivityTime(kDouble)) : 0, tell,
            [tell] { tell(0); });
    }

    WorldServerController& world_ = WorldServerController::getInstance();
    Timer countdown_;
};

WINDOW("worldserver.WorldServerPlunderTips", WorldServerPlunderTips)
