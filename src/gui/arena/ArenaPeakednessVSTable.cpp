// UI id 533: who has been found for a fight in the peak arena. Then the own role fights by itself.
#include "core/config/GameConfig.h"
#include "core/scene/Services.h"
#include "ctrl/contests/PeakednessController.h"
#include "ctrl/role/RoleController.h"
#include "gui/arena/VersusTable.h"

class ArenaPeakednessVSTable final : public VersusTable {
public:
    // The callback checks the pointer because get() may have no battle to give.
    explicit ArenaPeakednessVSTable(const Args& args)
        : VersusTable(fighters(args.get<msg::PeakRole>()), [] {
              if (auto* battle = AutoBattle::get()) battle->startHangUp(GameConfig::HangUpType::Attack);
          }) {}

private:
    // Static, because it runs before the base class is constructed and so must not touch the
    // window.
    static std::vector<Fighter> fighters(const msg::PeakRole& foe) {
        const auto dan = PeakednessController::getRankByScore;
        const auto& role = RoleController::getInstance();
        const auto& own = role.roleBaseVo;
        // A foe of faction 1 gets false and any other gets true. The own role gets the opposite,
        // so the two never share a side.
        const bool isRight = foe.faction() != 1;
        return {{isRight, foe.career(), foe.lev(), foe.name(), dan(foe.scores()), foe.power()},
            {!isRight, own.career, own.lev, own.name, dan(PeakednessController::getInstance().peakednessInfo.scores()),
                role.roleInfoVo.power}};
    }
};

WINDOW("arena.ArenaPeakednessVSTable", ArenaPeakednessVSTable)
