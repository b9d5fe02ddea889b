// What a fight in the peak arena has brought: UI ids 535, lost, and 536, won; and over them a new dan.
#include "controls/Countdown.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/SoundController.h"
#include "ctrl/PeakednessController.h"
#include "engine/base/Format.h"
#include "gui/arena/ContestPages.h"

namespace {

constexpr int kLeaves = 10;                                  // seconds
constexpr double kShown = 3;

}  // namespace

class PeakResultWindow : public UIer {
protected:
    PeakResultWindow(const PeakResult& result, bool isWon) : UIer("DianFengJingJi.JieSuan") {
        const msg::s12285& fight = result.fight;
        if (isWon) {
            getControl<Image>("Image_qizi").setPicture("UIImages/jiesuan_qizhi_shengli.png");
            getControl<Image>("Image_jieguo").setPicture("UIImages/word_jiesuan_shengli.png");
        }
        isWon ? SoundController::getInstance().playSuccessSound() : SoundController::getInstance().playFailSound();
        const Value& dan = PeakednessController::kContest.danByScore(fight.new_scores());
        setText("Text_mingzi", dan["danName"].text());
        showDan(*this, PeakednessController::kContest, getControl<Image>("Image_duanwei"), dan["danId"].toInt(), fight.new_scores());
        setText("Text_fenshu", std::to_string(fight.new_scores()));
        setText("Text_bianhua", fmt::format("{:+}", result.change_scores));
        getControl<Label>("Text_bianhua").setTextColor(result.change_scores < 0 ? Color{255, 110, 85} : Color{124, 232, 180});
        setText("Text_gongxun", std::to_string(fight.exploit()));
        setText("Text_jingyan", getShortNum(fight.exp(), true));
        const auto leave = [this] {
            PeakednessController::getInstance().c12286();
            close();
        };
        setControlTouch("Button_tuichu", leave);
        countDown(*this, kLeaves, [this](int left) { getControl<Button>("Button_tuichu").setTitle(fmt::format("退  出（{}）", left)); }, leave);
    }
};

class ArenaPeakednessLose final : public PeakResultWindow {
public:
    explicit ArenaPeakednessLose(const Args& args) : PeakResultWindow(args.get<PeakResult>(), false) {}
};

class ArenaPeakednessWin final : public PeakResultWindow {
public:
    explicit ArenaPeakednessWin(const Args& args) : PeakResultWindow(args.get<PeakResult>(), true) {}
};

class ArenaPeakednessRankUp final : public UIer {
public:
    explicit ArenaPeakednessRankUp(const Args& args) : UIer("DianFengJingJi.ShengDuan") {
        setDialog();
        const Value& dan = PeakednessController::kContest.dan(args.get<int>());
        if (const std::string& icon = dan["icon"].text(); !icon.empty()) getControl<Image>("Image_duanwei").setPicture(fmt::format("UIImages/{}.png", icon));
        setText("Text_mingzi", dan["danName"].text());
        setControlTouch(*this, &ArenaPeakednessRankUp::close);
        after(kShown, [this] { close(); });
    }
};

WINDOW("arena.ArenaPeakednessLose", ArenaPeakednessLose)
WINDOW("arena.ArenaPeakednessWin", ArenaPeakednessWin)
WINDOW("arena.ArenaPeakednessRankUp", ArenaPeakednessRankUp)
