// What was found last on the field bosses.
#include "ctrl/world/BossController.h"
#include "gui/boss/DropPage.h"

class BossDropLayer final : public DropPage {
public:
    BossDropLayer() : DropPage(BossController::getInstance()._dropBroadcastList) {}
};

WINDOW("boss.BossDropLayer", BossDropLayer)
