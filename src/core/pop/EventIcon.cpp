/*
 * Shows or hides an icon of the main menu and hangs a sparkle and a line of time on it. What the
 * player has seen is kept on the icon's child nodes: calm hides a child and stamps it with the
 * day, and isCalm reads that stamp. So show can be repeated at will without waking a sparkle
 * calmed today, unless the row has isNews.
 */
#include "core/pop/EventIcon.h"

#include "core/figure/FrameAnimator.h"
#include "core/pop/IconMenu.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "core/system/TimerTool.h"
#include "engine/base/Clock.h"

// What was calmed stays there unseen, and its tag is the day of the year.
static int today() { return Clock::local(GM::getCurServerTime()).tm_yday + 1; }

void EventIcon::show() const {
    IconMenu::show(button, isShown);
    // Asked for after the menu was told to show it, as it may not exist before.
    Node* icon = isShown && IconMenu::get() ? IconMenu::get()->getIconByName(button) : nullptr;
    if (!icon) return;
    if (sparkles && (isNews || !isCalm(*icon))) sparkle(*icon);

    constexpr const char* kTime = "TimeText";
    // Removed before the early return below, so that a row which no longer has a time also loses
    // its old label.
    if (Node* former = icon->child(kTime)) former->removeFromParent();
    if (!end && over.empty()) return;
    auto* text = icon->make<Label>("", 16, color);
    text->setName(kTime);
    text->setOutline(2, {76, 48, 30, 255});
    text->setPosition(icon->size().width / 2, -13);  // below its caption
    text->setZ(kWords);
    // The timer calls this after show has returned, so it holds a copy of the row. With 60 seconds
    // left it shows the time; at 0 it changes to `over`, if there is one. Without an end, `left`
    // is negative and `over` shows at once.
    const auto tick = [text, icon = *this] {
        const int64_t left = icon.end - GM::getCurServerTime();
        const bool isOn = left > 0 || icon.over.empty();
        text->setText(!isOn ? icon.over : icon.inDays ? TimeUtils::sec2DayHourOrHourMinOrMinSec(left) : TimeUtils::sec2HourMinSec(left));
        text->setTextColor(isOn ? icon.color : icon.overColor);
    };
    tick();
    if (end) TimerTool::add(*text, 1, [tick](double) { tick(); });
}

void EventIcon::sparkle(Node& button, std::string_view name, float lift) {
    constexpr int kSparkle = 9170;
    if (Node* former = button.child(name)) {
        // A visible sparkle goes on undisturbed. A hidden one is replaced by a new node, which has
        // no day stamp.
        if (former->isVisible()) return;
        former->removeFromParent();
    }
    auto* effect = button.make<FrameAnimator>(kSparkle);
    effect->setName(std::string(name));
    effect->bind({.shift = {0, lift}});
    effect->play();
}

void EventIcon::calm(std::string_view name, std::initializer_list<std::string_view> children) {
    Node* icon = IconMenu::get() ? IconMenu::get()->getIconByName(name) : nullptr;
    for (const std::string_view child : children)
        if (icon) calm(*icon, child);
}

void EventIcon::calm(Node& button, std::string_view name) {
    Node* decoration = button.child(name);
    if (!decoration) return;
    decoration->setVisible(false);
    decoration->setTag(today());
}

bool EventIcon::isCalm(const Node& button, std::string_view name) {
    const Node* decoration = button.child(name);
    // Hidden with tag 120 is calm on day 120, but not on day 121.
    return decoration && !decoration->isVisible() && decoration->tag() == today();
}
