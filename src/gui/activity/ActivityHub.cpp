/*
 * Turns the entries of an icon group into tabs, leaving out those without a page or whose activity
 * is off, and marks the tabs that are due. The tabs are chosen once, as the window is built; a
 * red-dot event afterwards redraws the dots alone.
 */
#include "gui/activity/ActivityHub.h"

#include <algorithm>

#include "core/config/MainUIConfig.h"
#include "core/pop/EventIcon.h"

namespace {

std::map<int, std::string> pagesOf(int uiId, const ActivityHub::Has& isOn) {
    std::map<int, std::string> pages;
    // If two entries carry the same page number, the later one's module stays.
    for (const Value& entry : MainUIConfig::getEntriesOf(uiId))
        if (const std::string& page = entry["window"].text(); !page.empty() && isOn(entry["aId"].toInt()))
            pages[entry["page"].toInt()] = page;
    return pages;
}

}  // namespace

ActivityHub::ActivityHub(int uiId, const Args& args, const Has& isOn, const Has& isDue)
    : ActivityHub(uiId, args, isDue, pagesOf(uiId, isOn)) {}

ActivityHub::ActivityHub(int uiId, const Args& args, const Has& isDue, std::map<int, std::string> pages)
    : BaseWindow(uiId, args, [&pages](int tab) { return pages.contains(tab); }), isDue_(isDue) {
    // Moved only here, because the filter given to the base reads pages by reference.
    navList = std::move(pages);
    EventIcon::calm("BtnRiChangHuoDong", {"Effect"});
    on(EVENT_MAINUI_RED_TIPS, &ActivityHub::showDots);
    showDots();
    const auto due = std::ranges::find_if(navList, [this](const auto& page) { return isDue_(page.first); });
    // A Tag in the arguments takes precedence over the first due tab.
    if (!args.find<Tag>() && due != navList.end()) focusOn(due->first);
}

void ActivityHub::showDots() {
    for (const auto& [tab, page] : navList) setRedPointVisible(tab, isDue_(tab));
}
