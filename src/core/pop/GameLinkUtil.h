// Follows the links of the data tables. A link names a window and its tab, or what to walk to:
//
//     {"layerId": 346, "tag": [4, 2]}                 // the tab may also be called "tab"; "window": the module of its page, without which it leads nowhere
//     {"type": 3, "bid": 20011}                       // a GameConfig::ObjectType, where its table places it
//     {"mapId": 10001, "x": 40, "y": 62}
//
// Of a list of links the first one counts. Where a window opens later, the player is told so.
#pragma once

#include "core/pop/Args.h"
#include "engine/base/Value.h"

class GameLinkUtil {
public:
    static void link(const Value& link);
    static bool leadsAnywhere(const Value& link);
    // Its window is open for the role: its tab is, and an icon of the main screen that leads there, where one does.
    static bool isOpen(const Value& link);
    static bool isOpen(int uiId, int tab);
    static Tag tabOf(const Value& link);  // of its window
};
