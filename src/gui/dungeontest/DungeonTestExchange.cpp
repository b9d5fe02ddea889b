// What the medals of the trial bosses can be exchanged for.
#include "ctrl/items/ExchangeController.h"
#include "gui/common/ExchangeWindow.h"

struct DungeonTestExchange final : ExchangeWindow {
    DungeonTestExchange() : ExchangeWindow("FuBenXiTong.XunZhangDuiHuan", 369, ExchangeController::kMedals) {}
};

WINDOW("dungeontest.DungeonTestExchange", DungeonTestExchange)
