// The bosses of the festival, on maps of their own. EVENT_FESTIVAL_BOSS_UPDATE.
#pragma once

#include <optional>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class FestivalBosses final : public Ctrl<FestivalBosses> {
public:
    FestivalBosses();

    std::optional<msg::s13660> _festivalBoss;
    void c13660(int id);
    void c13661(const msg::c13661& request);  // goes to a boss (type 1), or leaves the scene (all 0)

private:
    void checkFestivalBossRed();
};
