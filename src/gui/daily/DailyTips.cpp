// All about one activity: when, for whom, what it is and what it gives.
#include "controls/RewardIcons.h"
#include "core/config/DailyConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"

// Fills the window once from the row of the activity whose id it is given; nothing is sent or
// changed.
class DailyTips final : public UIer {
public:
    explicit DailyTips(const Args& args) : UIer("RiChangXiTong.XiangQing") {
        constexpr int kUi = 322;
        const Value& row = DailyConfig::getDataById(args.get<int>());
        const int lev = row["lev"].toInt(), maxLev = row["maxLev"].toInt();
        addAlertBackground(0.3f);
        setControlTouch("Button_GuanBi", &DailyTips::close);
        setText("Text_Mingzi", row["name"].text());
        setText("Text_WenBen1", row["time"].text());
        // Levels above topLev are counted anew and marked by the image. If topLev were 100, a
        // level of 120 would show as 20 with the image, and 100 itself as plain 100.
        getControl("Image_TopLev").setVisible(lev > GameConfig::topLev);
        // A maxLev of 0 means no upper limit, and the second half is left out.
        setText("Text_WenBen2",
            fmt::format("{}级{}", lev > GameConfig::topLev ? lev - GameConfig::topLev : lev,
                maxLev ? "至" + RoleController::getTextLev(maxLev) + "级" : ""));
        setText("Text_WenBen3", row["desc"].text());
        std::vector<Reward> rewards;
        for (const Value& bid : row["showReaward"].items()) rewards.push_back({.bid = bid.toInt(), .num = 1});
        // The window has places for four rewards; further ones are not shown.
        for (size_t i = 0; i < std::min<size_t>(rewards.size(), 4); ++i)
            RewardIcons::in(getControl(fmt::format("Image_JiangLi{}", i + 1)), rewards[i], kUi);
    }
};

WINDOW("daily.DailyTips", DailyTips)
