// The red dots of the hub's tabs, and the icons of activities on the main screen.
#include "core/config/MainUIConfig.h"
#include "core/config/RedTipsConfig.h"
#include "core/pop/EventIcon.h"
#include "core/pop/MainUI.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"

namespace {

// The entry that leads to the tab: a row of the table `ui`.
const Value& entryOf(int tab) {
    constexpr int kHub = 482;
    static const Value none;
    const auto& entries = MainUIConfig::getEntriesOf(kHub);
    const auto entry = std::ranges::find(entries, tab, [](const Value& row) { return row["page"].toInt(); });
    return entry == entries.end() ? none : *entry;
}

}  // namespace

void RechargeActController::followHub() {
    on(EVNET_ACTIVITY_ICON, [this] {
        for (const auto& [tab, isDue] : redPointInfo)
            if (isDue) setRed(tab, true);  // it may be over
        showIcons(true);
    });
    on(EVENT_FUNCTION_OPEN_INIT, [this] { showIcons(false); });  // those that were asked for before are there now
}

void RechargeActController::setRed(int tab, bool isDue) {
    const Value& entry = entryOf(tab);
    const bool state = isDue && Hooks::activityTimeLeft(entry["aId"].toInt()) > 0;
    redPointInfo[tab] = state;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {RedTipsConfig::getInfoByBtnName(entry["button"].text())["id"].toInt(), state});
}

void RechargeActController::tellOfNews(int tab) {
    const int64_t begin = ActivityController::getInstance().getActivityBeginTime(entryOf(tab)["aId"].toInt());
    if (std::exchange(told_[tab], begin) != begin) setRed(tab, true);
}

void RechargeActController::addIcon(std::string_view button, int activity, bool countsDown) {
    icons_.push_back({std::string(button), activity, countsDown});
}

void RechargeActController::showIcons(bool isNews) {
    for (const Icon& icon : icons_) {
        const auto left = static_cast<int64_t>(Hooks::activityTimeLeft(icon.activity));
        EventIcon{.button = icon.button,
            .isShown = left > 0,
            .sparkles = true,
            .isNews = isNews,
            .end = icon.countsDown ? GM::getCurServerTime() + left : 0,
            .over = icon.countsDown ? Language::get("rechargeAct", 6) : ""}
            .show();
    }
}
