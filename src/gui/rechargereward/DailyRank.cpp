// What the first places of the day's rankings win, and who holds them now: one for spending, one for recharges.
#include "controls/RankList.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RankController.h"
#include "ctrl/role/RoleController.h"
#include "gui/activity/ActivityPage.h"
#include "rank.pb.h"
#include "rechargeact.pb.h"

using namespace GameConfig;

// Draws one row for each rewarded place and later writes the names of the players into them.
// showPlaces() fills the rows first and then asks for the ranking, because showNames() can only
// write into rows that exist. New rewards start the same round again, so the names are asked for
// anew. The two structs below only choose the board, the activity and the banner.
class DailyRank : public ActivityPage {
public:
    DailyRank(int board, int activity, std::string_view banner)
        : ActivityPage("XianShiHuoDong.XianShiHuoDong12", activity, banner), board_(board), activity_(activity) {
        on(EVENT_RANK, &DailyRank::showNames);
        on([this](const msg::s13690&) { showPlaces(); });
        showPlaces();
    }

private:
    void showPlaces() {
        // The place is counted inside the lambda, so the rows must be filled from the top: the
        // first call shows 1, the next 2. Each refill makes a new lambda and starts again from 0.
        getControl<ListView>("ListView_LieBiao").fill(*row_, placeRewards(activity_), [this, place = 0](Node& row, const auto& rewards) mutable {
            showRankPlace(row, ++place);
            if (!rewards.second.empty()) RewardIcons::in(getControl(row, "Image_14"), rewards.second.front(), kHub);
        });
        RankController::getInstance().c11800(board_, 1);
    }

    // Who leads stays a secret, except to himself.
    void showNames(const msg::s11800& d) {
        // The event is shared by all boards, and the names of another ranking must not land in
        // these rows.
        if (d.type() != board_) return;
        const RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
        for (const msg::Ranked& ranked : d.rank_lists()) {
            // Rank 1 is item 0. The ranking may hold more places than there are rewards, so the
            // row is tested before use.
            Node* row = getControl<ListView>("ListView_LieBiao").item(static_cast<size_t>(ranked.rank_num()) - 1);
            // Role and server must both match: the same rid on another server is a different
            // player.
            const bool isSecret = ranked.rank_num() == 1 && (ranked.rid() != own.rid || ranked.srv_id() != own.srv_id);
            if (row) setText(*row, "Text_JueSe", isSecret ? Language::get("rechargeAct", 30) : ranked.name());
        }
    }

    const int board_, activity_;
    const std::unique_ptr<Node> row_ = takeRow("Image_Icon");
};

struct DailyConsumeRank final : DailyRank {
    DailyConsumeRank() : DailyRank(RankType::dailyConsume, ActivityIconId::dailyConsumeRank, "word_xianshihuo_xiaofei") {}
};
struct DailyRechargeRank final : DailyRank {
    DailyRechargeRank() : DailyRank(RankType::dailyRecharge, ActivityIconId::dailyTotalRank, "word_xianshihuo_chongzhipaihang") {}
};

WINDOW("rechargereward.DailyConsumeRank", DailyConsumeRank)
WINDOW("rechargereward.DailyRechargeRank", DailyRechargeRank)
