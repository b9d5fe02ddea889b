// On the exit of a dungeon that was passed, or where a guild's boss was slain: the seconds until the role leaves by itself.
#include "controls/Countdown.h"
#include "core/config/GameConfig.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIer.h"

class DungeonEndTimer final : public UIer {
public:
    explicit DungeonEndTimer(const Args& args) : UIer("FuBenXiTong.TuiChuDaoJiShi") {
        bind({});
        countDown(
            *this, args.get<int>(), [this](int left) { setText("Text_Miao", std::to_string(left)); },
            [mode = args.get<int>(1, GameConfig::SceneMode::dungeon)] { SceneExit::leave(mode); });
    }
};

WINDOW("dungeon.DungeonEndTimer", DungeonEndTimer)
