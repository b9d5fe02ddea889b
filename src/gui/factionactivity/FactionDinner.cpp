// The guild's feast: its page in the guild's window, the panel beside the map with wine and questions, and the wait for the first one.
#include "controls/Countdown.h"
#include "core/figure/Elem.h"
#include "core/figure/Role.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/guild/FactionController.h"
#include "engine/base/Format.h"

using GameConfig::ActivityIconId::factionDinner;

namespace {

// Three windows show the dinner whose state FactionController keeps. The page lets the player in
// while the activity runs, the panel handles wine and questions, and the third counts down to
// _dinnerBeginTime. The panel keeps no counters of its own: the dinner's events and the end of a
// question's countdown lead through refresh_ to show(), which reads the controller anew. Taps go
// the other way, as a request through the controller or as a walk to the wine.
constexpr int kDaily = 1005, kWine = 20631;  // a row of the table activityHelp; a thing

FactionController& faction() { return FactionController::getInstance(); }
// The limits in the texts and the limit that disables the wine button both come from here, so they
// can't drift apart.
int most(const char* what) { return GetConfig("guildMap")["values"][what].toInt(); }

}  // namespace

class FactionDinnerUI final : public UIer {
public:
    // The texts come from configuration and are set once. Only the button depends on the activity,
    // so refresh() is tied to the event and also called by hand, to have the button right before
    // the first event comes.
    FactionDinnerUI() : UIer("BangPaiXiTong.YanHui") {
        const Value& row = GetConfig("activityHelp")["helper"][kDaily];
        setText("Text_ShiJian", row["time"].text());
        setText("Text_TiaoJian", row["textLimit"].text());
        setText("Text_MiaoShu", row["desc"].text());
        setText("Text_Jiu", fmt::format("每场宴会可饮酒{}杯，每杯都有经验", most("feast_drink_max")));
        setText("Text_Ti", fmt::format("前{}次答对可得帮贡与首领精魄", most("answer_award_max")));
        setControlTouch(
            "Button_GuiZe", [this] { UIManager::addPanel(*this, create("factionactivity.FactionRules", Args(std::string("dinner")))); });
        setControlTouch("Button_JinRu", [] { faction().c11460(); });
        on(EVNET_ACTIVITY_ICON, &FactionDinnerUI::refresh);
        refresh();
    }

private:
    // Only the state Running opens the way in. In each other state the button stays visible but
    // can't be pressed.
    void refresh() {
        getControl<Button>("Button_JinRu")
            .setEnabled(ActivityController::getInstance().getActivityState(factionDinner) == ActivityController::Running);
    }
};

class FactionDinnerTips final : public UIer {
public:
    FactionDinnerTips() : UIer("BangPaiXiTong.YanHui_XinXi") {
        // Buttons are numbered from 1 and options from 0, so a tap on Button_XuanXiang3 calls
        // answer(2). The number is captured by value, because the loop variable is gone when the
        // tap comes.
        for (int i = 1; i <= kOptions; ++i) setControlTouch(fmt::format("Button_XuanXiang{}", i), [this, i] { answer(i - 1); });
        setControlTouch("Button_YinJiu", &FactionDinnerTips::drink);
        // All four events lead to the same full redraw, so the panel doesn't depend on the order
        // in which they arrive.
        for (const auto event :
            {EVENT_FACTION_DINNER_BEGIN, EVENT_FACTION_DINNER_UPDATE, EVENT_FACTION_DINNER_DRINK, EVENT_FACTION_DINNER_QUESTION})
            on(event, refresh_);
        show();
    }

private:
    static constexpr int kOptions = 4;

    // The reference points into the controller's current question. Fetch it again for each use and
    // don't keep it, since the next question may replace what it points to.
    static const Value& options() { return faction()._dinnerQuestion.question["options"]; }

    void show() {
        const DinnerQuestion& asked = faction()._dinnerQuestion;
        // A question is live only during the dinner and strictly before its end: with endTime 1000
        // it shows at 999 and is hidden at 1000.
        const bool isAsked = faction().isOnDinner() && asked.question && asked.endTime > GM::getCurServerTime();
        setText("Text_DaDui", fmt::format("{}/{}", faction()._dinnerProc, most("answer_award_max")));
        setText("Text_Jiu", fmt::format("{}/{}", faction()._dinnerDrink, most("feast_drink_max")));
        getControl<Button>("Button_YinJiu").setEnabled(faction().isOnDinner() && faction()._dinnerDrink < most("feast_drink_max"));
        getControl("Panel_Ti").setVisible(isAsked);
        getControl("Text_ZhuangTai").setVisible(!isAsked);
        // The order of the tests matters: the end of the dinner outweighs the time, and the begin
        // time is looked at only while the dinner lasts. The text is set even when a question
        // hides it.
        setText("Text_ZhuangTai",
            !faction().isOnDinner()                                   ? "宴会已经结束，多谢赏光！"
                : GM::getCurServerTime() < faction()._dinnerBeginTime ? "答题即将开始，请先入席饮酒"
                                                                      : "答题已经结束，请尽情享用");
        // Without a live question there may be no options to index below, so the hidden panel
        // simply keeps its old content.
        if (!isAsked) return;
        setText("Text_TiMu", fmt::format("{}. {}", asked.index, asked.question["question"].text()));
        // When the time is up, refresh_ leads back to show(), where endTime is no longer ahead and
        // the question gives way to the status text.
        Countdown::show(getControl<Label>("Text_ShiJian"), asked.endTime, [this] { refresh_(); });
        for (int i = 1; i <= kOptions; ++i) {
            auto& button = getControl<Button>(fmt::format("Button_XuanXiang{}", i));
            button.setTitle(options().at(static_cast<size_t>(i - 1)).text());
            // The end time serves as the question's identity. After an answer to the question
            // ending at 500 the buttons stay disabled through every redraw, and a question ending
            // at 530 enables them again without any reset.
            button.setEnabled(answered_ != asked.endTime);
        }
    }

    // The question is marked as answered before the redraw, so show() disables all four buttons at
    // once and a second tap can't send another answer while the reply is on its way.
    void answer(int option) {
        answered_ = faction()._dinnerQuestion.endTime;
        // The request carries the text of the option and not its number, so the text must go out
        // exactly as the question gave it.
        faction().c11487(options().at(static_cast<size_t>(option)).text());
        show();
    }

    // From the nearest table.
    static void drink() {
        // With no role or no wine among the elements a tap does nothing. Otherwise the role only
        // walks there; _dinnerDrink isn't touched here, and the count on the panel changes when
        // the controller's does.
        Role* role = GetRole();
        Elem* wine = role ? nearest(EntityManager::getInstance().getElements(), role->position(), kAnywhere,
                                [](const Elem& one) { return one.getInfo()->bid == kWine; })
                          : nullptr;
        if (wine) role->moveToElement(wine);
    }

    int64_t answered_ = 0;  // the question that ends then
    const Refresh refresh_{*this, [this] { show(); }};
};

class FactionDinnerText final : public UIer {
public:
    FactionDinnerText() : UIer("BangPaiXiTong.YanHui_DengDai") {
        bind({.top = 150});
        // At the end the window hides itself but doesn't close, so it still exists until something
        // else removes it.
        Countdown::show(getControl<Label>("Text_ShiJian"), faction()._dinnerBeginTime, [this] { setVisible(false); });
    }
};

WINDOW("factionactivity.FactionDinnerUI", FactionDinnerUI)
WINDOW("factionactivity.FactionDinnerTips", FactionDinnerTips)
WINDOW("factionactivity.FactionDinnerText", FactionDinnerText)
