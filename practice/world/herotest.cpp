// The hero trial: whoever comes to its map, by the testers' console, stays there for some minutes.
#include "herotest.pb.h"
#include "practice/RoleRecord.h"
#include "practice/world/Land.h"

namespace {

constexpr int kMap = 41900, kLasts = 5 * 60;

struct Trial {
    int64_t end = 0;
};

void leave(Practice::Player& player) {
    player.state<Trial>() = {};
    RoleRecord::of(player).wake();
    Land::enter(player, 0);
}

}  // namespace

PRACTICE(c13103) {
    if (placeOf(player).map == kMap) leave(player);
}

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        auto& trial = player.state<Trial>();
        if (placeOf(player).map != kMap) trial = {};
        if (!trial.end || player.practice().time() < trial.end) return;
        player.send(msg::s13102());
        leave(player);
    });
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    if (placeOf(player).map != kMap) return;
    auto& trial = player.state<Trial>();
    if (!trial.end) trial.end = player.practice().time() + kLasts;
    msg::s13101 times;
    times.set_end_time(trial.end);
    player.send(times);
}
