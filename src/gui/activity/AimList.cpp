/*
 * Lists the aims that suit the role's level, each with its points, its progress and a way to it.
 * Every call to show rebuilds the list from the goals passed in; between calls only the row
 * template is kept.
 */
#include "gui/activity/AimList.h"

#include <algorithm>

#include "core/pop/GameLinkUtil.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/role/RoleController.h"

namespace {

// Quests and hunting grounds are found as in the daily window.
void follow(const Value& aim) {
    // Way is compared with the row's cliType, Daily is what go receives: a cliType of 4 leads to
    // 10.
    enum Way { Bounty = 1, HangUp = 4, Guild = 5 };
    enum Daily { Bounties = 2, GuildTasks = 3, Fields = 10 };
    switch (aim["cliType"].toInt()) {
        case Bounty: return DailyController::getInstance().go(Bounties);
        case Guild: return DailyController::getInstance().go(GuildTasks);
        case HangUp: return DailyController::getInstance().go(Fields);
        default: GameLinkUtil::link(aim["link"]);
    }
}

}  // namespace

void AimList::show(const google::protobuf::RepeatedPtrField<msg::GoalProgress>& goals) {
    // An aim's number is its place in the table.
    struct Aim {
        int id, done;
        Value row;
    };
    const int lev = RoleController::getInstance().roleBaseVo.lev;
    std::vector<Aim> aims;
    for (const msg::GoalProgress& goal : goals) {
        // Ids count from 1 and rows from 0, so id 3 reads index 2. The max keeps an id of 0 from
        // wrapping round to a huge index.
        const Value& row = GetConfig("daily")["scoreDest"].at(static_cast<size_t>(std::max(goal.id(), 1)) - 1);
        // Both level bounds are inclusive, and a goal without a row is dropped.
        if (row && row["levMin"].toInt() <= lev && lev <= row["levMax"].toInt()) aims.push_back({goal.id(), goal.proc(), row});
    }
    // False sorts before true, so finished aims go last, and stability keeps the given order
    // within each half: 3/5, 5/5, 0/2 becomes 3/5, 0/2, 5/5.
    std::ranges::stable_sort(aims, {}, [](const Aim& aim) { return aim.done >= aim.row["maxProc"].toInt(); });

    page_.getControl<ListView>("ListView_MuBiao")
        .fill(
            *row_, aims,
            [this](Node& row, const Aim& aim) {
                const int most = aim.row["maxProc"].toInt();
                page_.getControl<Image>(row, "Image_Icon").setPicture("UIImages/" + aim.row["icon"].text());
                page_.setText(row, "Text_MuBiao", aim.row["desc"].text());
                page_.setText(row, "Text_JiFen", fmt::format("+{}{}", aim.row["point"].toInt(), points_));
                // Progress beyond the aim is cut off: 7 of 5 reads 5/5.
                page_.setText(row, "Text_CiShu", fmt::format("{}/{}", std::min(aim.done, most), most));
                const bool isDone = aim.done >= most;
                page_.getControl(row, "Image_WanCheng").setVisible(isDone);
                auto& go = page_.getControl(row, "Button_QianWang");
                go.setVisible(!isDone && GameLinkUtil::leadsAnywhere(aim.row["link"]));
                // The handler holds its own Value, since aims is gone by the time of a tap.
                page_.setControlTouch(go, [aim = aim.row] { follow(aim); });
            },
            &Aim::id);
}
