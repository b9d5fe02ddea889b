// Beside the map of the three realms' fight: how the realms and the own role stand, and what the next score will bring.
#include <algorithm>

#include "controls/Countdown.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/contests/ThreePKController.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "engine/base/Format.h"

namespace {

constexpr int kUi = 547, kRankRewards = 546, kRules = 54701;
constexpr float kIcons = 0.7F;

const std::string& word(int number) { return Language::get("threepk", number); }

// The first whose score is still to be reached, for the role's floor of the rune tower; else the last.
const Value& nextReward(int64_t score) {
    // The rows have to be in rising order of score. Each row that fits the floor replaces next,
    // until one lies above the score. With rows of 100, 200 and 300, a score of 150 gives 200, and
    // 200 gives 300; from 300 on the loop runs out and keeps the last.
    const Value* next = nullptr;
    for (const Value& row : GetConfig("kfWorld")["score"].items()) {
        if (Hooks::runeTowerFloor() < row["runeTowerMin"].toInt() || Hooks::runeTowerFloor() > row["runeTowerMax"].toInt()) continue;
        next = &row;
        if (row["score"].toInt64() > score) break;
    }
    // Static, so that the returned reference stays valid when no row fits the floor.
    static const Value none;
    return next ? *next : none;
}

}  // namespace

// The realms' standing and the role's own come in separate messages, and each updates only its own
// controls. The countdown depends on neither: it follows the activity's time.
class ThreePKInfo final : public UIer {
public:
    ThreePKInfo() : UIer("SanJieDouFa.SanJieDouFa") {
        getControl<RichText>("jifenbang").setText(Language::get("arena", 31));
        getControl<RichText>("jifenbang").onLink([](const std::string&) { ThreePKController::getInstance().c12274(); });
        getControl<RichText>("PaiHang").setText(Language::get("arena", 32));
        getControl<RichText>("PaiHang").onLink([](const std::string&) { UIManager::loadUILayer(kRankRewards); });
        setControlTouch("Button_ShuoMing", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRules))); });
        for (int realm = 1; realm <= 3; ++realm)
            getControl<Image>(fmt::format("Image_team{}", realm)).setPicture(ThreePKController::realmPicture(realm));
        on(EVENT_THREEPK_RELAM_INFO, [this](const msg::s12273& d) {
            for (const msg::Realm& one : d.list()) {
                Node* row = find(fmt::format("Image_team{}", one.realm()));
                if (!row) continue;
                setText(*row, "Num", fill(word(1), one.num()));
                setText(*row, "Point", fill(word(2), one.score()));
            }
        });
        on(EVENT_THREEPK_INFO, &ThreePKInfo::updateRole);
        on(EVENT_ROLE_INIT, &ThreePKInfo::shownAgain);
        // Restarts the countdown only while the activity runs and has time left; otherwise the one
        // under way is left alone.
        on(EVNET_ACTIVITY_ICON, [this] {
            if (timeLeft() > 0 &&
                ActivityController::getInstance().getActivityState(ThreePKController::kActivity) == ActivityController::Running)
                setTimer(timeLeft());
        });
        shownAgain();
        setTimer(timeLeft());
    }

    // Called once by the constructor and again at EVENT_ROLE_INIT, because the own realm is part
    // of the role's data.
    void shownAgain() override {
        getControl<Image>("Image_ZhenYing").setPicture(ThreePKController::realmPicture(RoleController::getInstance().roleBaseVo.mode_ex_id));
    }

private:
    // The limit of 0 is applied in 64 bits, before the cast, so that a negative time shows as 0.
    static int timeLeft() {
        return static_cast<int>(std::max<int64_t>(ActivityController::getInstance().getActivityTime(ThreePKController::kActivity), 0));
    }

    void setTimer(int seconds) {
        const auto show = [this](int left) { setText("Time", TimeUtils::sec2ChinaMinSec(left)); };
        // The old countdown has to go first, or two of them would write to the same label.
        TimerTool::remove(timer_);
        timer_ = countDown(*this, seconds, show, [show] { show(0); });
    }

    void updateRole(const msg::s12275& d) {
        setText("role_Point", std::to_string(d.self_score()));
        setText("role_Num", fill(word(3), d.self_index()));
        const auto& scores = GetConfig("kfWorld")["score"].items();
        // Compares with the table's last row, whatever floor that is for. The check for an empty
        // table must come first, as back() needs a row.
        getControl("Image_YiLingWan").setVisible(!scores.empty() && d.self_score() >= scores.back()["score"].toInt64());
        const Value& next = nextReward(d.self_score());
        // Stores the new target and compares the old one with it, so that the icons are rebuilt
        // only when the next reward changes. Going from 150 to 180 points below a row of 200 stops
        // here.
        if (std::exchange(shown_, next["score"].toInt64()) == next["score"].toInt64()) return;
        setText("Text1", fill(word(4), next["score"].toInt64()));
        for (ItemIcon* icon : RewardIcons::in(getControl("ListView_Reward"), ThreePKController::rewardsOf(next), kUi)) {
            icon->setScale(kIcons);
            // The parent gets the scaled size too, so a 100 by 100 icon takes up 70 by 70 in the
            // list.
            icon->parent()->setSize(icon->size().width * kIcons, icon->size().height * kIcons);
        }
    }

    Timer timer_;
    int64_t shown_ = 0;  // the score of the reward that is shown
};

WINDOW("threepk.ThreePKInfo", ThreePKInfo)
