// What the first places of the day's rankings win, and who holds them now: one for spending, one for recharges.
#include "controls/RankList.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/system/Language.h"
#include "ctrl/RankController.h"
#include "ctrl/RoleController.h"
#include "gui/activity/ActivityPage.h"
#include "rank.pb.h"

using namespace GameConfig;

class DailyRank : public ActivityPage {
public:
    DailyRank(int board, int activity, std::string_view banner) : ActivityPage("XianShiHuoDong.XianShiHuoDong12", activity, banner), board_(board) {
        const auto row = takeRow("Image_Icon");
        int place = 0;
        for (const auto& [order, rewards] : placeRewards(activity)) {
            auto& shown = *getControl<ListView>("ListView_LieBiao").push(row->clone());
            showRankPlace(shown, ++place);
            if (!rewards.empty()) RewardIcons::in(getControl(shown, "Image_14"), rewards.front(), kHub);
        }
        on(EVENT_RANK, &DailyRank::showNames);
        RankController::getInstance().c11800(board, 1);
    }

private:
    // Who leads stays a secret, except to himself.
    void showNames(const msg::s11800& d) {
        if (d.type() != board_) return;
        const RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
        for (const msg::Ranked& ranked : d.rank_lists()) {
            Node* row = getControl<ListView>("ListView_LieBiao").item(static_cast<size_t>(ranked.rank_num()) - 1);
            const bool isSecret = ranked.rank_num() == 1 && (ranked.rid() != own.rid || ranked.srv_id() != own.srv_id);
            if (row) setText(*row, "Text_JueSe", isSecret ? Language::get("rechargeAct", 30) : ranked.name());
        }
    }

    const int board_;
};

struct DailyConsumeRank final : DailyRank {
    DailyConsumeRank() : DailyRank(RankType::dailyConsume, ActivityIconId::dailyConsumeRank, "word_xianshihuo_xiaofei") {}
};
struct DailyRechargeRank final : DailyRank {
    DailyRechargeRank() : DailyRank(RankType::dailyRecharge, ActivityIconId::dailyTotalRank, "word_xianshihuo_chongzhipaihang") {}
};

WINDOW("rechargereward.DailyConsumeRank", DailyConsumeRank)
WINDOW("rechargereward.DailyRechargeRank", DailyRechargeRank)
