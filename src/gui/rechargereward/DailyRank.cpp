// What the first places of the day's rankings win, and who holds them now: one for spending, one for recharges.
#include "controls/RankList.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/RankController.h"
#include "ctrl/RoleController.h"
#include "rank.pb.h"

using namespace GameConfig;

class DailyRank : public UIer {
public:
    DailyRank(int board, int activityId, const char* banner) : UIer("XianShiHuoDong.XianShiHuoDong12"), board_(board), activityId_(activityId) {
        getControl<Image>("Image_XuanChuan").setPicture(banner);
        if (const std::string& rules = GetConfig("daily")["base"][activityId].text(); !rules.empty()) getControl<RichText>("Text_ShuoMingNeiRong").setText(rules);
        every(1, [this](double) { showTimeLeft(); });
        showTimeLeft();

        const auto row = takeRow("Image_Icon");
        int place = 0;
        for (const auto& [order, rewards] : placeRewards(activityId)) {
            auto& shown = *getControl<ListView>("ListView_LieBiao").push(row->clone());
            showRankPlace(shown, ++place);
            if (!rewards.empty()) RewardIcons::in(getControl(shown, "Image_14"), rewards.front(), kHub);
        }
        on(EVENT_RANK, &DailyRank::showNames);
        RankController::getInstance().c11800(board, 1);
    }

private:
    static constexpr int kHub = 482;

    void showTimeLeft() {
        const auto left = static_cast<int64_t>(Hooks::activityTimeLeft(activityId_));
        setText("Text_ShiJian", left > 0 ? TimeUtils::sec2DayHourMin(left) : Language::get("rechargeAct", 6));
    }

    // Who leads stays a secret, except to himself.
    void showNames(const msg::s11800& d) {
        if (d.type() != board_) return;
        const RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
        for (const msg::Ranked& ranked : d.rank_lists()) {
            const Node* row = getControl<ListView>("ListView_LieBiao").item(static_cast<size_t>(ranked.rank_num()) - 1);
            const bool isSecret = ranked.rank_num() == 1 && (ranked.rid() != own.rid || ranked.srv_id() != own.srv_id);
            if (row) setText(*row, "Text_JueSe", isSecret ? Language::get("rechargeAct", 30) : ranked.name());
        }
    }

    const int board_, activityId_;
};

struct DailyConsumeRank final : DailyRank {
    DailyConsumeRank() : DailyRank(RankType::dailyConsume, ActivityIconId::dailyConsumeRank, "UIImages/word_xianshihuo_xiaofei.png") {}
};
struct DailyRechargeRank final : DailyRank {
    DailyRechargeRank() : DailyRank(RankType::dailyRecharge, ActivityIconId::dailyTotalRank, "UIImages/word_xianshihuo_chongzhi.png") {}
};

WINDOW("rechargereward.DailyConsumeRank", DailyConsumeRank)
WINDOW("rechargereward.DailyRechargeRank", DailyRechargeRank)
