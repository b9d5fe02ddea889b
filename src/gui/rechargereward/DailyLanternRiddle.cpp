// The riddles of the lantern feast: everybody guesses the same one for some time, and the quickest lead the ranking.
#include <algorithm>

#include "controls/RewardIcons.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/LanternRiddles.h"

// Handles one riddle at a time. A question event resets the form and asks for the player's own
// result; that result and the ranking arrive as events of their own. The form is open while a
// riddle is known, its time is running and the player has not yet guessed it. isOpen_ holds this,
// and the button, the Return key and the clock all go by it. The handlers are set before the
// constructor sends its first requests.
class DailyLanternRiddle final : public UIer {
public:
    DailyLanternRiddle() : UIer("XianShiHuoDong.CaiDengMi"), row_(takeRow("Panel_Hang")) {
        setControlTouch("Button_HuiDa", &DailyLanternRiddle::answer);
        input_.onReturn([this] { answer(); });
        on(EVENT_DAILY_LANTERN_RIDDLE_QUES, [this] {
            // The form is reset before the own result is requested, because that result may close
            // the form again for a riddle already guessed. In the other order the reset would
            // reopen it.
            showQuestion();
            riddles_.c13637();
        });
        on(EVENT_DAILY_LANTERN_RIDDLE_INFO, &DailyLanternRiddle::showOwn);
        on(EVENT_DAILY_LANTERN_RIDDLE_RANK, &DailyLanternRiddle::showRanks);
        every(1, [this](double) { showTime(); });
        showQuestion();
        riddles_.c13640();
        riddles_.c13636();
    }

private:
    void showQuestion() {
        const Value& riddle = GetConfig("riddle")[riddles_.dailyLanternQuesBid];
        setText("Text_XuHao", riddle ? fmt::format("第{}/{}题", riddles_.dailyLanternQuesSeq, riddles_.dailyLanternQuesNum) : "猜灯谜");
        setText("Text_MiMian", riddle ? riddle["text"].text() : "花灯尚未点亮，请稍候");
        setText("Text_TiShi", riddle["hint"].text());
        input_.setText("");
        // Forgets a guess still waiting for its result, so that a late one brings no message under
        // the new riddle.
        hasAnswered_ = false;
        setOpen(static_cast<bool>(riddle));
        // Comes after setOpen(), so that a riddle whose time is already over is closed at once and
        // not a second later.
        showTime();
    }
    void setOpen(bool isOpen) {
        isOpen_ = isOpen;
        getControl<Button>("Button_HuiDa").setEnabled(isOpen);
        input_.setTouchable(isOpen);
    }
    void showTime() {
        // Measured against the server's clock, not the device's. With an end at 1000, the time 940
        // leaves 60 seconds, and at 1000 the form closes.
        const int64_t left = riddles_.dailyLanternQuesTs - GM::getCurServerTime();
        setText("Text_ShiJian", TimeUtils::sec2MinSec(left));
        if (left <= 0 && isOpen_) setOpen(false);
    }

    void answer() {
        // The Return key leads here without passing the button, so disabling the button alone
        // would not stop a guess.
        if (!isOpen_) return;
        if (input_.text().empty()) return Message::showMsg("请输入谜底");
        // Marks the next result as the reply to a guess. showOwn() needs this, since results also
        // come when nobody has guessed, after each new question.
        hasAnswered_ = true;
        riddles_.c13639(input_.text());
    }

    void showOwn(const msg::s13637& d) {
        setText("Text_DaDui", fmt::format("答对：{}题", d.right_num()));
        setText("Text_DeFen", fmt::format("积分：{}", d.score()));
        getControl("Image_DaDui").setVisible(d.is_right() == 1);
        // Reads and clears the flag in one step, so each result is announced at most once per
        // guess.
        if (std::exchange(hasAnswered_, false)) Message::showMsg(d.is_right() ? "恭喜你，猜对了！" : "谜底不对，再想一想");
        // A right guess closes the form until the next question; a wrong one leaves it open for
        // another try.
        if (d.is_right()) setOpen(false);
    }

    void showRanks(const msg::s13638& d) {
        setText("Text_PaiMing", d.my_rank() ? fmt::format("我的排名：{}", d.my_rank()) : "我的排名：未上榜");
        getControl<ListView>("ListView_PaiMing").fill(*row_, d.rank_lists(), [this](Node& row, const msg::RiddleRank& one) {
            setText(row, "Text_MingCi", std::to_string(one.rank_num()));
            setText(row, "Text_Name", one.name());
            setText(row, "Text_Fen", std::to_string(one.score()));
            // Both ends of a bracket count: with brackets 1 to 1, 2 to 3 and 4 to 10, rank 3 falls
            // into the second. Brackets without items are passed over, because items(0) is read
            // below. A rank that matches none has its slot hidden.
            const auto prize = std::ranges::find_if(riddles_.dailyLanternRiddle, [&one](const msg::RankReward& reward) {
                return reward.rank_min() <= one.rank_num() && one.rank_num() <= reward.rank_max() && reward.items_size();
            });
            Node& slot = getControl(row, "Slot_JiangLi");
            slot.setVisible(prize != riddles_.dailyLanternRiddle.end());
            if (prize != riddles_.dailyLanternRiddle.end()) RewardIcons::in(slot, Reward::of(prize->items(0)), kWindow);
        });
    }

    static constexpr int kWindow = 513;
    LanternRiddles& riddles_ = LanternRiddles::getInstance();
    const std::unique_ptr<Node> row_;
    TextField& input_ = getControl<TextField>("Input_MiDi");
    bool isOpen_ = false, hasAnswered_ = false;
};

WINDOW("rechargereward.DailyLanternRiddle", DailyLanternRiddle)
