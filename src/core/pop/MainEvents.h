// What events bring to the main screen from the features above it: each sends these types. More in MainUI.h.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/config/GameConfig.h"
#include "core/scene/SceneVo.h"
#include "engine/base/Value.h"

// EVENT_CHAT_SYSTEM: a line of the system, and the GameConfig::SystemMsgTypes that say where it shows. In the chat it stands in
// its channel; `isFiled`: there it is already. Of EVENT_CHAT_DROP_ITEM it is a std::vector<std::string>, for the upper marquee.
struct SystemLine {
    std::vector<int> msgType;
    std::string msg;
    int channel = GameConfig::ChatChannel::system;
    bool isFiled = false;
};

// When a scene begins and ends, in seconds of the server's time. It comes with the event of entering an activity's scene, such
// as EVENT_HEROTEST_ENTER, and with EVENT_FACTION_DINNER_BEGIN. No begin: it has begun.
struct SceneTimes {
    int64_t end = 0, begin = 0;
};

// EVENT_FACTION_BATTLE_INFO: records of the guild war, of which 1 is its phase, and when that phase ends.
struct FactionBattleInfo {
    std::vector<KeyVal> infos;
    int64_t endTime = 0;
};

// EVENT_DUNG_ENTER: the run that begins, with its row of the table of dungeons; again when its map comes later. Merged runs cost
// several entries.
struct DungeonRun {
    int64_t start_time = 0, end_time = 0;
    int type = 0, floor = 0;
    Value config = {};
    int bid = 0, cost_cnt = 1;
};

// EVENT_FACTION_DINNER_QUESTION, with a row of the table guildQuestion. Until endTime it can be answered.
struct DinnerQuestion {
    int index = 0;
    int64_t endTime = 0;
    Value question = {};
};

// Others bring a bool: EVENT_MAINUI_DUNGTIMER_STATE whether the countdown shows, EVENT_RECHARGE_INVEST_ICON the investments'
// button. EVENT_MAINUI_CHANGE_MODE brings the GameConfig::MainUIMode that begins, an int.
