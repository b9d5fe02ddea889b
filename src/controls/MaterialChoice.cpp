/*
 * Binds a list of item ids to numbered slots and keeps one of them chosen. show() sets the taps
 * and picks the first choice, choose() stores it and tells the page, and refresh() redraws icons,
 * counts and highlight. A bag change only runs refresh(), so the choice stays even when its count
 * falls to 0.
 */
#include "controls/MaterialChoice.h"

#include <algorithm>

#include "controls/ItemIcon.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "engine/base/Format.h"

MaterialChoice::MaterialChoice(UIer& page, std::string_view slots, int fromUI, std::function<void(const std::string& name)> chosen)
    : fromUI_(fromUI), told_(std::move(chosen)) {
    const auto nameOf = [slots](size_t place) { return fmt::format("{}{}", slots, place + 1); };
    // The first slot is fetched by getControl, the others are searched for until a number is
    // missing, so a gap in the numbering ends the row.
    slots_.push_back(&page.getControl(nameOf(0)));
    while (Node* next = page.find(nameOf(slots_.size()))) slots_.push_back(next);
    EventManager::on(page, EVENT_ROLE_BAG_CHANGE, [this] { refresh(); });
}

int64_t MaterialChoice::held() const { return Hooks::bagItemNum(chosen_); }

void MaterialChoice::show(const std::vector<int>& bids) {
    bids_ = bids;
    // Ids beyond the last slot are dropped and can't be chosen.
    bids_.resize(std::min(bids.size(), slots_.size()));
    for (size_t i = 0; i < slots_.size(); ++i) {
        const int bid = i < bids_.size() ? bids_[i] : 0;
        slots_[i]->setTouchable(bid);
        if (bid) slots_[i]->onTap([this, bid] { bid == chosen_ ? ItemTips{.bid = bid, .uiId = fromUI_}.show() : choose(bid); });
        else slots_[i]->removeChildren();
    }
    // Searches from the back: of three ids with the first two held, the second is chosen. With
    // none held it is the first, with no ids 0.
    const auto held = std::find_if(bids_.rbegin(), bids_.rend(), [](int bid) { return Hooks::bagItemNum(bid) > 0; });
    choose(held != bids_.rend() ? *held : bids_.empty() ? 0 : bids_.front());
}

void MaterialChoice::choose(int bid) {
    chosen_ = bid;
    refresh();
    if (!bid || !told_) return;
    const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
    told_(item ? item->name : std::to_string(bid));
}

void MaterialChoice::refresh() {
    for (size_t i = 0; i < bids_.size(); ++i) {
        ItemIcon& icon = ItemIcon::in(*slots_[i], bids_[i]);
        // Forced, so that counts of 0 and 1 show too.
        icon.setNumStr(Hooks::bagItemNum(bids_[i]), true);
        icon.setHL(bids_[i] == chosen_);
    }
}
