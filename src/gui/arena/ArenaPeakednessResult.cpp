// What a fight in the peak arena has brought: UI ids 535, lost, and 536, won; and over them a new dan.
#include "core/system/PublicFunction.h"
#include "ctrl/contests/PeakednessController.h"
#include "engine/base/Format.h"
#include "gui/arena/ContestPages.h"
#include "gui/dungeon/FightEnd.h"

namespace {

// Seconds until the window of a new dan closes by itself.
constexpr double kShown = 3;

}  // namespace

// A lost and a won fight use the same layout and fields. The two subclasses differ only in the
// flag that they hand to FightEnd.
class PeakResultWindow : public FightEnd {
protected:
    PeakResultWindow(const PeakResult& result, bool isWon) : FightEnd(isWon, kSeconds, "DianFengJingJi.JieSuan") {
        const msg::s12285& fight = result.fight;
        // The dan is looked up by the score after the fight, so a fight that crosses a border
        // already shows the new one.
        const Value& dan = PeakednessController::kContest.danByScore(fight.new_scores());
        setText("Text_mingzi", dan["danName"].text());
        showDan(*this, PeakednessController::kContest, getControl<Image>("Image_duanwei"), dan["danId"].toInt(), fight.new_scores());
        setText("Text_fenshu", std::to_string(fight.new_scores()));
        // The sign is always written: 15 gives +15 and -8 gives -8. No change leaves the field
        // empty.
        setText("Text_bianhua", result.change_scores ? fmt::format("{:+}", result.change_scores) : "");
        // Reddish for a loss, greenish for the rest. Zero falls to the second colour too, but its
        // text is empty.
        getControl<Label>("Text_bianhua").setTextColor(result.change_scores < 0 ? Color{255, 110, 85} : Color{124, 232, 180});
        setText("Text_gongxun", std::to_string(fight.exploit()));
        setText("Text_jingyan", getShortNum(fight.exp(), true));
    }

private:
    // Leaving the result sends c12286 to the server, whichever way the fight ended.
    void leave() override { PeakednessController::getInstance().c12286(); }
};

class ArenaPeakednessLose final : public PeakResultWindow {
public:
    // The window must be opened with a PeakResult, which holds the fight's message and the change
    // of score.
    explicit ArenaPeakednessLose(const Args& args) : PeakResultWindow(args.get<PeakResult>(), false) {}
};

class ArenaPeakednessWin final : public PeakResultWindow {
public:
    explicit ArenaPeakednessWin(const Args& args) : PeakResultWindow(args.get<PeakResult>(), true) {}
};

class ArenaPeakednessRankUp final : public UIer {
public:
    // Opened with the id of the dan, not with a score as the lookup in PeakResultWindow needs.
    explicit ArenaPeakednessRankUp(const Args& args) : UIer("DianFengJingJi.ShengDuan") {
        setDialog();
        const Value& dan = PeakednessController::kContest.dan(args.get<int>());
        // A dan without an icon keeps the picture that the layout brings.
        if (const std::string& icon = dan["icon"].text(); !icon.empty())
            getControl<Image>("Image_duanwei").setPicture(fmt::format("UIImages/{}.png", icon));
        setText("Text_mingzi", dan["danName"].text());
        setControlTouch(*this, &ArenaPeakednessRankUp::close);
        // The window goes after three seconds, or sooner when it is touched.
        after(kShown, [this] { close(); });
    }
};

WINDOW("arena.ArenaPeakednessLose", ArenaPeakednessLose)
WINDOW("arena.ArenaPeakednessWin", ArenaPeakednessWin)
WINDOW("arena.ArenaPeakednessRankUp", ArenaPeakednessRankUp)
