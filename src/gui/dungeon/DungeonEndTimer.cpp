// On the exit of a dungeon that was passed: the seconds until the role leaves by itself.
#include "controls/Countdown.h"
#include "core/pop/UIer.h"
#include "ctrl/DungController.h"

class DungeonEndTimer final : public UIer {
public:
    explicit DungeonEndTimer(const Args& args) : UIer("FuBenXiTong.TuiChuDaoJiShi") {
        bind({});
        countDown(*this, args.get<int>(), [this](int left) { setText("Text_Miao", std::to_string(left)); }, [] { DungController::getInstance().c11101(); });
    }
};

WINDOW("dungeon.DungeonEndTimer", DungeonEndTimer)
