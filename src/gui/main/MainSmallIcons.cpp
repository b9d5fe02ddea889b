/*
 * Keeps a row of small notice buttons that other code adds and removes through one event. Team
 * prompts are turned into that same event, so they take the same path. A tap runs the icon's
 * callback or, without one, a wedding question or the link from its config row, and then usually
 * removes the icon. The row is visible only while it holds icons.
 */
#include "gui/main/MainSmallIcons.h"

#include "core/config/MainUIConfig.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/IconMenu.h"
#include "core/pop/SysDialogNewBox.h"
#include "engine/base/Logger.h"
#include "engine/ui/Button.h"

namespace {

enum Id { Invitations = 1, Marry = 5, MarryAnswer = 6, Applications = 8 };
constexpr int kRedPackets = 473;

// The wedding service is looked up only when the dialog calls back, and if there is none by then,
// the answer is dropped.
void ask(int notice, void (WeddingService::*answer)()) {
    SysDialogNewBox::show({.msgId = notice, .callback = [answer] {
                               if (auto* wedding = WeddingService::get()) (wedding->*answer)();
                           }});
}

}  // namespace

MainSmallIcons::MainSmallIcons(ListView& row) : row_(row) {
    row_.setScrollBar(false);
    row_.setClipping(false);
    row_.setVisible(false);
    on(EVENT_MAINUI_SMALLICON_UPDATE,
        [this](const SmallIcon& icon) { icon.visible ? addSmallIcon(icon.id, icon.callback) : removeSmallIcon(icon.id); });
    on(EVENT_TEAM_IA_LIST_UPDATE, [](const TeamPrompts& team) {
        EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{Invitations, team.inviteNotic});
        // Applications show for the leader only; for others this removes the icon.
        EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{Applications, team.applyNotic && team.leader});
    });
}

void MainSmallIcons::addSmallIcon(int id, std::function<void()> callback) {
    const Value& row = MainUIConfig::getSmallIcon(id);
    if (!row) return Logger::debug("no small icon", id);
    // Only rows marked unique refuse a second icon; others can pile up under the same id.
    if (row["unique"].toInt() == 1 && getIconByTag(id)) return;
    auto icon = std::make_unique<Button>();
    icon->setNormalPicture(row["iconRes"].text());
    icon->setTag(id);
    auto* caption = icon->make<Label>(row["iconText"].text(), 29, Color{255, 255, 255, 255});
    caption->setOutline(2, {29, 87, 125, 255});
    caption->bind({});
    icon->onTap([this, id, callback = std::move(callback), own = icon.get()] {
        // What the tap starts may already take the icon away. The weak pointer is then empty and
        // the removal below is skipped.
        const Weak<Node> button = own;
        tapped(id, callback);
        // Only an icon without a callback whose link leads to the red packets stays after a tap.
        if (button && (callback || MainUIConfig::getSmallIcon(id)["link"]["layerId"].toInt() != kRedPackets)) remove(*button);
    });
    // At the front, so the newest comes first, and getIconByTag finds the newest of an id.
    row_.insert(0, std::move(icon));
    row_.setVisible(true);
}

void MainSmallIcons::tapped(int id, const std::function<void()>& callback) {
    // A callback goes before everything else, even for the two wedding ids.
    if (callback) return callback();
    if (id == Marry) return ask(46005, &WeddingService::c13058);
    if (id == MarryAnswer) return ask(46007, &WeddingService::c13062);
    GameLinkUtil::link(MainUIConfig::getSmallIcon(id)["link"]);
}

Button* MainSmallIcons::getIconByTag(int id) const {
    for (Node* icon : row_.items())
        if (icon->tag() == id) return static_cast<Button*>(icon);
    return nullptr;
}

void MainSmallIcons::removeSmallIcon(int id) {
    if (const Node* icon = getIconByTag(id)) remove(*icon);
}

void MainSmallIcons::remove(const Node& icon) {
    // An icon that is no longer in the row gives a negative index and is passed over.
    if (const int at = row_.indexOf(icon); at >= 0) row_.removeItem(static_cast<size_t>(at));
    row_.setVisible(!row_.items().empty());
}
