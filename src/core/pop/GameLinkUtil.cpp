/*
 * Decides whether a link from the data tables can be followed, then opens its window or sends the
 * role walking. link reduces a list to its first entry and asks isOpen, which needs both an open
 * icon and an open tab for a window. Places pass that test without a check.
 */
#include "core/pop/GameLinkUtil.h"

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/MainUIConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/system/Language.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Logger.h"

namespace {

const Value& oneOf(const Value& link) { return link.isList() ? link.at(0) : link; }

bool isWindow(const Value& link) { return link["layerId"].toInt() > 0; }
bool isPlace(const Value& link) { return link["bid"].toInt() > 0 || (link.has("x") && link.has("y")); }

// An icon of the main screen leads there, or none ever does. Those of activities come and go with them, and tell nothing.
bool hasOpenIcon(int uiId) {
    constexpr int kGroups = 403;
    // Closed only if some icon leads there and none of them is open. One closed and one open icon
    // count as open, and so does a window without icons.
    bool isKnown = false, isOpen = false;
    for (const Value& area : MainUIConfig::getAllIcons().items())
        for (const Value& line : area.items())
            for (const Value& icon : line.items())
                if (icon["index"].toInt() == uiId && !icon["activityId"].toInt())
                    isKnown = true, isOpen |= Hooks::isFuncOpen("", icon["button"].text());
    for (const Value& entry : MainUIConfig::getEntriesOf(uiId))
        if (entry["aType"].toInt() == MainUIConfig::ActType::None)
            isKnown = true, isOpen |= Hooks::isFuncOpen(GameConfig::UiMap(kGroups), entry["button"].text());
    return isOpen || !isKnown;
}

void walk(const Value& link) {
    // A missing x or y becomes -1, since 0 could be a real coordinate.
    Pathfinding::Goal goal{.mapId = link["mapId"].toInt(),
        .type = link["type"].toInt(),
        .bid = link["bid"].toInt(),
        .x = link["x"].toInt(-1),
        .y = link["y"].toInt(-1)};
    // A link such as type 3 with bid 20011 names no map, so the map is looked up from the object.
    if (!goal.mapId && goal.bid) goal.mapId = SceneController::getInstance().getSceneObjMapId(goal.type, goal.bid);
    UIManager::closeAllRunningUILayer();
    Pathfinding::getInstance().start(std::move(goal));
}

}  // namespace

Tag GameLinkUtil::tabOf(const Value& link) {
    std::vector<int> tabs;
    // "tag" wins where a link has both names.
    for (const Value& tab : link[link.has("tag") ? "tag" : "tab"].items()) tabs.push_back(tab.toInt());
    return Tag(std::move(tabs));
}
bool GameLinkUtil::leadsAnywhere(const Value& link) { return isWindow(oneOf(link)) || isPlace(oneOf(link)); }

bool GameLinkUtil::isOpen(const Value& given) {
    const Value& link = oneOf(given);
    return !isWindow(link) || isOpen(link["layerId"].toInt(), tabOf(link).first());
}
bool GameLinkUtil::isOpen(int uiId, int tab) {
    // The icon alone is not enough: for tab 4 the feature behind "Button4" must be open, too.
    return hasOpenIcon(uiId) && Hooks::isFuncOpen(GameConfig::UiMap(uiId), "Button" + std::to_string(tab));
}

void GameLinkUtil::link(const Value& given) {
    const Value link = oneOf(given);  // a copy: its owner may close meanwhile
    // The order matters: a closed window gives only the message, and a link with both a window and
    // a place opens the window.
    if (!isOpen(link)) Message::showMsg(Language::get("common", 4));
    else if (isWindow(link)) UIManager::loadUILayer(link["layerId"].toInt(), tabOf(link));
    else if (isPlace(link)) walk(link);
    else Logger::debug("a link that leads nowhere:", link.toJson());
}
