// Rewards for the time online: after each step a light runs round eight prizes, and the role wins the one on which it stops.
#include <algorithm>

#include "controls/RewardIcons.h"
#include "controls/Tabber.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/OpenServerController.h"

// Lets the role draw a prize for each step of online time, in two requests. Draw asks the server
// for a prize, run moves the light round to it, and take sends Take when the light stops. choice_
// holds the step on view, light_ tells whether a run is going on and drawn_ for which step, so
// choosing another step or closing the window can finish a run early. A timer redraws the
// countdowns every second.
class OnlineWelfare final : public UIer {
public:
    OnlineWelfare() : UIer("FuLiXiTong.ZaiXianJiangLi") {
        setDialog();
        setControlTouch("Button_ChouJiang", [this] { ask_([this] { opening_.c12529(Draw, minutes()); }); });
        on(EVENT_ONLINE_INFO, &OnlineWelfare::restart);
        on(EVENT_ONLINE_ITEM_PRE, &OnlineWelfare::run);
        on(EVENT_ONLINE_ITEM_GET, &OnlineWelfare::show);
        every(1, [this](double) { show(); });
        restart();
    }
    void removeUI(bool sound) override {
        // Comes before the base call so that the running light is stopped and its prize requested
        // while the window still stands.
        if (light_) take();
        UIer::removeUI(sound);
    }

private:
    enum Type { Draw, Take };
    enum State { Early, Due, Taken };

    State stateOf(int step) const {
        const auto reward = opening_._onlineList.find(step);
        // Taken is tested first, because a step already taken has no time left either and would
        // otherwise count as Due.
        return reward != opening_._onlineList.end() && reward->second.is_take() ? Taken : leftOf(step) <= 0 ? Due : Early;
    }
    int64_t leftOf(int step) const {
        constexpr int kMinute = 60;
        // Step 10 after 540 seconds online leaves 600 - 540 = 60; from 600 seconds on the result
        // is zero or negative, which stateOf reads as Due.
        return step * kMinute - opening_.onlineSeconds();
    }
    // An index below 0 is read as the first step. There must be at least one, which is why restart
    // closes the window when the list is empty.
    int minutes() const { return steps_.at(static_cast<size_t>(std::max(choice_.curIndex(), 0))).toInt(); }

    // Each day has steps of its own, and after the first ones there are none. It begins with the first that is still to be taken.
    void restart() {
        steps_ = opening_.onlineSteps()["minues"];
        if (steps_.empty()) return close();
        TimerTool::remove(light_);
        // Registers the step buttons with choice_, so it has to run before focusOn picks one.
        show();
        const auto& all = steps_.items();
        const auto first = std::ranges::find_if(all, [this](const Value& step) { return stateOf(step.toInt()) != Taken; });
        choice_.focusOn(static_cast<int>(first == all.end() ? 0 : first - all.begin()));
        choose(choice_.curIndex());
    }

    void choose(int index) {
        if (light_) take();
        std::vector<Reward> prizes;  // all of them: the server names one by its place
        for (const Value& prize : opening_.onlineSteps()["items"].at(static_cast<size_t>(index)).items())
            prizes.push_back(Reward::of(prize));
        prizes_ = RewardIcons::in(*this, "Slot_JiangLi{}", prizes, 57);
        const auto won = opening_._onlineList.find(minutes());
        mark(won == opening_._onlineList.end() ? 0 : won->second.id());
        show();
    }

    void show() {
        getControl<ListView>("List_BuZhou").fill(*step_, steps_.items(), [this](Node& row, const Value& step) {
            const State state = stateOf(step.toInt());
            setText(row, "Text_ShiJian", fmt::format("在线{}分钟", step.toInt()));
            auto& text = getControl<Label>(row, "Text_ZhuangTai");
            text.setText(state == Taken ? Language::get("rechargeAct", 3)
                    : state == Due      ? "可抽奖"
                                        : TimeUtils::sec2MinSec(leftOf(step.toInt())));
            text.setTextColor(state == Due ? GameConfig::GREEN : GameConfig::DEFAULT);
            GM::updateRedPoint(&row, state == Due);
            choice_.addBtn(row);
        });
        const State state = stateOf(minutes());
        auto& draw = getControl<Button>("Button_ChouJiang");
        draw.setTitle(state == Taken ? Language::get("rechargeAct", 3) : "抽  奖");
        draw.setEnabled(state == Due && !light_);
    }

    // --- The light

    void mark(int place) {
        // Places count from 1, so 0 matches no icon and clears the light, as choose does for a
        // step without a prize yet.
        for (size_t i = 0; i < prizes_.size(); ++i) prizes_[i]->setHL(static_cast<int>(i) + 1 == place);
    }

    void run(const msg::s12529& drawn) {
        constexpr double kStep = .08;
        constexpr int kRounds = 2;
        ask_.answered();
        // Ignores a draw for a step no longer on view and one that arrives while the light runs.
        // ask_ has been told by then, so an ignored answer still counts as one.
        if (drawn.minue() != minutes() || prizes_.empty() || light_) return;
        drawn_ = drawn.minue();
        const int count = static_cast<int>(prizes_.size());
        // With 8 prizes and id 3, end is 2 * 8 + 3 = 19. The 19th tick marks 18 % 8 + 1 = 3 and
        // stops there, after about 1.5 seconds.
        light_ = every(kStep, [this, count, place = 0, end = kRounds * count + std::clamp(drawn.id(), 1, count)](double) mutable {
            mark(place++ % count + 1);
            if (place >= end) take();
        });
        show();
    }
    void take() {
        TimerTool::remove(light_);
        // Uses drawn_ rather than minutes(), since choice_ may already point to another step when
        // choose calls this.
        opening_.c12529(Take, drawn_);
    }

    OpenServerController& opening_ = OpenServerController::getInstance();
    Value steps_;  // minutes
    const std::unique_ptr<Node> step_ = takeRow<Button>("Button_BuZhou");
    std::vector<ItemIcon*> prizes_;
    Tabber choice_{this, &OnlineWelfare::choose};
    Timer light_;
    int drawn_ = 0;  // the step for which it runs
    const AskOnce ask_{*this};
};

WINDOW("WelfareSystem.OnlineWelfare", OnlineWelfare)
