/*
 * Tracks how often each offer was exchanged and whether the bag holds enough for one of today's.
 * Both server answers update info_ and then tell the windows and the red dot; a change of the bag
 * only checks the dot again.
 */
#include "ctrl/events/CollectWords.h"

#include <algorithm>

#include "core/network/Neter.h"
#include "ctrl/items/RoleBagController.h"

// `days` is kept by reference, so the owner must keep it alive as long as this object.
CollectWords::CollectWords(int activity, const DayWindows& days, Event<void> changed, std::function<void(bool isDue)> showRed)
    : changed(changed), activity_(activity), days_(days), showRed_(std::move(showRed)) {
    const auto tell = [this] {
        EventManager::dispatch(this->changed);
        checkRed();
    };
    on([this, tell](const msg::s13650& d) {
        if (d.class_() != activity_) return;
        info_ = d;
        tell();
    });
    on([this, tell](const msg::s13651& d) {
        if (d.class_() != activity_) return;
        auto& list = *info_.mutable_list();
        auto exchange = std::ranges::find(list, d.id(), &msg::WordExchange::id);
        // An offer without an entry gets one here. Add() may move the list's storage, so the
        // iterator is fetched anew.
        if (exchange == list.end()) {
            list.Add()->set_id(d.id());
            exchange = std::prev(list.end());
        }
        exchange->set_buy_num(d.num());
        tell();
    });
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &CollectWords::checkRed);
}

const Value& CollectWords::offers() const {
    // Static because a reference is returned, which must outlive the call.
    static const Value none;
    const auto group = days_.getOpenActivityGroup(activity_);
    return group ? days_.table()["exchange"][*group] : none;
}

int CollectWords::buyNum(int offer) const {
    const auto exchange = std::ranges::find(info_.list(), offer, &msg::WordExchange::id);
    return exchange == info_.list().end() ? 0 : exchange->buy_num();
}

bool CollectWords::isHeld(const Value& offer) {
    // Each need is a pair of item and amount, and all must be met: for 2 of one item and 1 of
    // another, holding 2 and 0 is not enough.
    return std::ranges::all_of(offer["needItem"].items(),
        [](const Value& need) { return RoleBagController::getInstance().getBagItemNumByBid(need.at(0).toInt()) >= need.at(1).toInt(); });
}

void CollectWords::checkRed() {
    if (!offers().empty()) showRed_(std::ranges::any_of(offers().items(), isHeld));
}

void CollectWords::c13650() {
    Neter::send<msg::c13650>([this](auto& r) { r.set_class_(activity_); });
}
void CollectWords::c13651(int offer) {
    Neter::send<msg::c13651>([this, offer](auto& r) { r.set_class_(activity_), r.set_id(offer); });
}
