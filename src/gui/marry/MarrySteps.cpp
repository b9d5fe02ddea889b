// The way to the wedding, step by step: the first page of the marriage window.
#include "core/config/MarryConfig.h"
#include "core/message/Message.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

namespace {

// Leads a role through six buttons from finding a partner to the titles. next() derives the
// current step from the marriage state, show() greys, ticks and pulses the buttons around it, and
// take() acts on a tap with its own checks, since a tap may fall on any step. Nothing about
// progress is stored here: the messages 13000 and 13002 and the icon event go to refresh_, whose
// callback is show().
enum Window { Propose = 244, Answer = 246, Book = 247, Invite = 248 };
// The values are the suffixes of the button names, and show() compares them by size, so both the
// numbers and the order matter.
enum Step { Seek = 1, Bond, Date, Guests, Feast, Titles };

MarryController& marriage() { return MarryController::getInstance(); }

}  // namespace

class MarrySteps final : public UIer {
public:
    MarrySteps() : UIer("JieHunXiTong.XiJieLiangYuan") {
        setControlTouch("ButtonClose", [this] { host<BaseWindow>()->close(); });
        for (int step = Seek; step <= Titles; ++step) setControlTouch(buttonOf(step), [this, step] { take(step); });
        setText("Text_7",
            fmt::format("双方亲密度满{}可结婚，找个喜欢的异性共度美好时光吧!", MarryConfig::getMiscCnfByKey("marry_intimacy").toInt()));
        on([refresh = refresh_](const msg::s13000&) { refresh(); });
        on([refresh = refresh_](const msg::s13002&) { refresh(); });
        on(EVENT_MARRY_ICON_UPDATE, refresh_);
        show();
    }

private:
    static std::string buttonOf(int step) { return fmt::format("Button_{}", step); }

    // The first that is still to be done; beyond it the way is closed.
    static int next() {
        const msg::s13000& state = marriage().marriage;
        if (!marriage().isMarry()) return marriage().proposals.empty() ? Seek : Bond;
        // A booked wedding comes first: if it begins at 1000, then 999 gives Guests and 1000 gives
        // Feast. Without a booking, a wedding still to be held gives Date, and none gives Titles.
        return state.wedding().begin() ? (GM::getCurServerTime() < state.wedding().begin() ? Guests : Feast)
            : state.weddings()         ? Date
                                       : Titles;
    }

    void show() {
        const int now = next();
        // Tells whether the grade includes a wedding at all. If not, next() jumps from Bond to
        // Titles, and the steps between must not be ticked as done.
        const bool hasWedding = MarryConfig::getBridePrice(marriage().marriage.grade())["times"].toInt();
        for (int step = Seek; step <= Titles; ++step) {
            auto& button = getControl<Button>(buttonOf(step));
            button.setGrey(step > now && step < Feast);  // somebody's feast and the titles are always worth a look
            // With Titles current and no wedding in the grade, Seek and Bond are ticked while
            // Date, Guests and Feast stay bare.
            getControl(button, "Image_Gou").setVisible(step < now && (step <= Bond || hasWedding));
            // show() runs many times on the same buttons. Without the stop, endless pulses would
            // pile up, and without the reset a button stopped halfway would stay enlarged.
            button.stopActions();
            button.setScale(1);
            if (step == now) button.run(Act::forever(Act::sequence(Act::scaleTo(0.6, 1.08f), Act::scaleTo(0.6, 1))));
        }
        const msg::s13000& state = marriage().marriage;
        const std::string when = state.wedding().begin() ? "婚礼：" + TimeUtils::convertTimeStampToCNDateStr7(state.wedding().begin()) : "";
        // A single role sees nothing, a couple with a booking sees its date, and any other couple
        // sees the partner's name.
        setText("Text_Obj", !marriage().isMarry() ? "" : when.empty() ? fmt::format("与{}喜结良缘", state.obj().name()) : when);
    }

    void take(int step) {
        const msg::s13000& state = marriage().marriage;
        switch (step) {
            case Seek: return open(Propose);
            case Bond:
                if (!marriage().proposals.empty()) return open(Answer);
                return Message::showMsg(
                    marriage().isMarry() ? fmt::format("您与{}已结为仙侣", state.obj().name()) : "暂无仙友向您提亲，不妨主动一些");
            // The order of the checks matters: a booking is reported before the weddings are
            // counted. A couple with neither is told to propose again and taken to that window.
            case Date:
                if (!marriage().isMarry()) return Message::showMsg("结为仙侣后方可预约婚礼");
                if (state.wedding().begin()) return Message::showMsg("婚礼已预约，快去宴请宾客吧");
                if (state.weddings()) return open(Book);
                Message::showMsg("请以可举办婚礼的聘礼再次提亲");
                return open(Propose);
            case Guests: return state.wedding().begin() ? open(Invite) : Message::showMsg("请先预约婚礼");
            // Depends on whether a feast is open now, not on the role's own progress, so single
            // roles can get in too.
            case Feast: return marriage().isOpenMarryEnter() ? marriage().c13032() : Message::showMsg("当前没有正在举办的婚礼");
            // Titles is the one step left here; it has no window of its own and switches the
            // surrounding window to that tab.
            default: return host<BaseWindow>()->focusOn(MarryController::Titles);
        }
    }
    static void open(Window window) { UIManager::loadUILayer(window); }

    const Refresh refresh_{*this, [this] { show(); }};
};

WINDOW("marry.MarrySteps", MarrySteps)
