// The mount: everybody has the first one of the table.
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "ride.pb.h"

namespace {

int firstMount() {
    int first = 0;
    // The lowest bid among the rows of stage 1, whatever their order: with 12 and 10 in stage 1
    // and 5 in stage 2 it is 10. A table without such a row gives 0.
    for (const auto& [id, row] : GetConfig("mount")["mountData"].entries())
        if (const int bid = row["bid"].toInt(); row["stage"].toInt() == 1 && (!first || bid < first)) first = bid;
    return first;
}

}  // namespace

PRACTICE(c12601) {
    msg::s12601 answer;
    answer.set_stage(1);
    answer.set_lev(1);
    answer.set_bid(firstMount());
    player.send(answer);
}

PRACTICE(c12602) { RoleRecord::of(player).show(GameConfig::Look::Mount, firstMount()); }
// A look of 0 takes the mount away again.
PRACTICE(c12603) { RoleRecord::of(player).show(GameConfig::Look::Mount, 0); }
