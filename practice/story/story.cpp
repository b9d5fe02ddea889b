// Keeps which plots and guides a role has seen. One that did not begin at the beginning has seen those that lie behind it, and one
// that no player has created knows the beginning, too.
#include "core/config/MapConfig.h"
#include "core/config/TaskConfig.h"
#include "core/system/GetConfig.h"
#include "guide.pb.h"
#include "practice/RoleRecord.h"
#include "story.pb.h"

namespace {

// The level at which a role usually comes to it.
int levelOf(const Value& condition) {
    const Value& area = condition["enter_xy"];
    const int map = area.isList() ? area.at(0).toInt() : condition["enter_map"].toInt();
    const TaskRow* task = TaskConfig::getTaskByBid(condition["task_bid"].toInt());
    return std::max({1, condition["lev"].toInt(), map ? MapConfig::getMapById(map)["lev"].toInt() : 0, task ? task->lev : 0});
}

}  // namespace

PRACTICE(c10908) {
    auto& seen = player.state<msg::s10908>();
    const int lev = RoleRecord::of(player).base().lev() + !player.role().reg_time();
    if (!seen.plot_ids_size())
        for (const auto& [id, row] : GetConfig("plot").entries())
            if (levelOf(row["condition"]) < lev) seen.add_plot_ids(Value(id).toInt());
    player.send(seen);
}

PRACTICE(c10909) {
    auto& seen = player.state<msg::s10908>();
    if (!std::ranges::count(seen.plot_ids(), request.id())) seen.add_plot_ids(request.id());
}

// --- Guides and presented features

PRACTICE(c10900) {
    auto& seen = player.state<msg::s10900>();
    if (!seen.reg_time()) {
        seen.set_reg_time(player.practice().time());
        if (RoleRecord::of(player).base().lev() > 1 || !player.role().reg_time())
            for (const auto& [id, row] : GetConfig("guideNew")["data"].entries()) seen.add_ids(Value(id).toInt());
    }
    player.send(seen);
}

PRACTICE(c10902) {
    auto& seen = player.state<msg::s10900>();
    request.type() ? seen.add_shows(request.id()) : seen.add_ids(request.id());
}
