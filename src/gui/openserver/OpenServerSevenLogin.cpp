// A gift for each of the first seven days on which the player logs in, one after the other.
#include "controls/Goals.h"
#include "controls/RewardIcons.h"
#include "core/pop/AskOnce.h"
#include "ctrl/events/OpenServerController.h"

// Lists the login gifts as one card per day and lets the player claim those that are due. The
// controller owns the data, and show() fills the list from it on opening and at each
// EVENT_SEVEN_LOGIN_INFO. Claims go through ask_, which is told of the answer by s12561.
class OpenServerSevenLogin final : public UIer {
public:
    OpenServerSevenLogin() : UIer("KaiFuKuangHuan.QiRiDengLu") {
        on(EVENT_SEVEN_LOGIN_INFO, &OpenServerSevenLogin::show);
        on([this](const msg::s12561&) { ask_.answered(); });
        show();
    }

private:
    void show() {
        constexpr int kUi = 410;
        const auto& info = opening_._sevenLoginInfo;
        // Without info the list stays unfilled until the event calls show() again.
        if (!info) return;
        getControl<ListView>("List_Tian")
            .fill(
                *card_, info->list(),
                [this, isNext = true](Node& card, const msg::LoginGift& gift) mutable {
                    const GoalState state = goalState(
                        gift.state() == OpenServerController::Due, gift.state() == OpenServerController::Claimed);
                    // The exchange runs only for an Early gift, so the first of them uses up
                    // isNext. With day 3 due and days 4 and 5 early, day 4 gets the text for
                    // tomorrow and day 5 the plain one. This needs the gifts in order of days.
                    const bool isTomorrow = state == GoalState::Early && std::exchange(isNext, false);
                    setText(card, "Text_Tian", fmt::format("第{}天", gift.day()));
                    RewardIcons::in(getControl(card, "Column_JiangLi"), Reward::list(gift.items()), kUi);
                    showClaimButton(getControl<Button>(card, "Button_LingQu"), {.num = gift.day(), .state = state},
                        {.claim = [this](int day) { ask_([this, day] { opening_.c12561(day); }); },
                            .early = isTomorrow ? "明日可领" : "未达成"});
                },
                &msg::LoginGift::day);
    }

    OpenServerController& opening_ = OpenServerController::getInstance();
    // Taken from the layout once and used as the pattern for the cards at each show().
    const std::unique_ptr<Node> card_ = takeRow("Panel_Tian");
    const AskOnce ask_{*this};
};

WINDOW("openserver.OpenServerSevenLogin", OpenServerSevenLogin)
