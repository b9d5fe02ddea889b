// Marriages during an activity: a title for couples with weddings of all kinds, and gifts for each kind.
#include "controls/Goals.h"
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/FestivalWeddings.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"
#include "gui/activity/CouplesPage.h"

using namespace GameConfig;

namespace {

FestivalWeddings& weddings() { return FestivalWeddings::getInstance(); }

}  // namespace

// The title comes from the config and goes to CouplesPage, which is also given the couples
// whenever s13076 arrives. The handler is set before the list is requested.
struct DailyMarry final : CouplesPage {
    DailyMarry()
        : CouplesPage("XianShiHuoDong.JieHunChengHao", ActivityIconId::dailyMarry, GetConfig("daily")["misc"]["marryTitle"].toInt()) {
        on(EVENT_DAILY_MARRY_RANK, [this](const msg::s13076& d) { showCouples(d.list()); });
        weddings().c13076();
        SetController::getInstance().c10920(1, DailyRedIds::DailyMarry);
        weddings().checkDailyMarryRed();
    }
};

// The page is drawn at once from the tiers that FestivalWeddings already holds, and again when
// s13075 arrives. It sends no request for them itself.
class DailyOnlyYou final : public ActivityPage {
public:
    DailyOnlyYou() : ActivityPage("XianShiHuoDong.JieHunDangCi", ActivityIconId::onlyYou) {
        leadToMarriage(*this);
        on([this](const msg::s13075&) { show(); });
        SetController::getInstance().c10920(1, DailyRedIds::DailyOnlyYou);
        weddings().checkOnlyYouRed();
        show();
    }

private:
    void show() {
        std::vector<Goal> tiers;
        // The number is the size of the list before the push, so the tiers are numbered 0, 1, 2 in
        // the order they come. The name of the tier is escaped because it stands inside markup,
        // where a "<" in it would be read as the start of a tag.
        for (const msg::MarryTier& tier : weddings().dailyOnlyYouList)
            tiers.push_back({.num = static_cast<int>(tiers.size()),
                .rewards = Reward::list(tier.items()),
                .text = fmt::format("完成<font color='#7CE8B4'>{}</font>的档次", escapeMarkup(tier.type()))});
        tiers_.show(tiers);
    }
    GoalRows tiers_{*this, {.uiId = kHub}};  // the gifts come by mail
};

WINDOW("rechargereward.DailyMarry", DailyMarry)
WINDOW("rechargereward.DailyOnlyYou", DailyOnlyYou)
