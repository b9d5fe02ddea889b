// Words that drop in the wilds, exchanged for rewards: after the server's opening, and after a merge. Both events speak the same
// messages, told apart by the event's id; the controller of each keeps one:
//
//     CollectWords words{openServerID::openCollectWord, days, EVENT_COLLECT_WORD_INFO, [this](bool isDue) { setRedPoint(1, isDue); }};
#pragma once

#include <functional>

#include "core/system/Listening.h"
#include "ctrl/events/DayWindows.h"
#include "openserver.pb.h"

class CollectWords final : public Listening<Owner> {
public:
    CollectWords(int activity, const DayWindows& days, Event<void> changed, std::function<void(bool isDue)> showRed);

    const Event<void> changed;
    const Value& offers() const;  // rows of `exchange` for today; nothing while the event does not run
    int buyNum(int offer) const;  // how often it was exchanged
    static bool isHeld(const Value& offer);  // all that it needs is in the bag

    void c13650();
    void c13651(int offer);  // exchanges it once

private:
    void checkRed();  // outside the event the dot stays as it was
    const int activity_;
    const DayWindows& days_;
    const std::function<void(bool)> showRed_;
    msg::s13650 info_;
};
