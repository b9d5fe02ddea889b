// The rune tower: one floor after another, each stronger than the last. How a floor is fought, dungeon.cpp tells.
#include "core/config/GameConfig.h"
#include "core/config/RuneConfig.h"
#include "ctrl/world/DungController.h"
#include "practice/RoleRecord.h"
#include "practice/items/Runes.h"
#include "practice/world/Dungeons.h"
#include "rune.pb.h"

namespace {

constexpr int kPerPart = 8;
constexpr int kShownEssence = 23;  // as the clear screen knows it

}  // namespace

int floorAfter(int floors) { return floors > 0 ? ((floors - 1) / kPerPart + 1) * 10 + (floors - 1) % kPerPart + 1 : 0; }

int anyRune(Practice::Player& player) {
    constexpr int kUpTo[] = {50, 85, 97, 100};  // per cent, for the qualities from 1 on
    Practice& practice = player.practice();
    const auto& types = player.state<msg::s12300>().unlock();
    const int type = types.empty() ? 1 : types.at(practice.random(0, types.size() - 1)), luck = practice.random(1, 100);
    return RuneConfig::getRuneId(type, static_cast<int>(std::ranges::lower_bound(kUpTo, luck) - kUpTo) + 1);
}

void rewardRuneTower(Practice::Player& player, int floor, msg::s11103& result) {
    constexpr int kRunes = 2;
    result.set_tower_id(floor);
    for (int i = 0; i < std::min(kRunes, freeRunePlaces(player)); ++i) result.add_rune_id(anyRune(player));
    gainRunes(player, {result.rune_id().begin(), result.rune_id().end()});
    for (const Value& asset : RuneConfig::getTowerData(floor)["assets"].items()) {
        RoleRecord::of(player).addAsset(asset.at(0).toInt(), asset.at(1).toInt64());
        auto* shown = result.add_asset();
        shown->set_type(kShownEssence);
        shown->set_num(asset.at(1).toInt64());
    }
    passRuneTower(player, floor);
}

PRACTICE(c12324) { Dungeons::enter({&player}, {}, DungController::dungRuneTower); }
