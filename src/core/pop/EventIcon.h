// The icon of an event on the main screen: there as long as the event, with a sparkle until it is tapped, and below it the time
// left. Each is a row, shown anew with all others whenever something of them may have changed:
//
//     for (const EventIcon& icon : {EventIcon{.button = "BtnZaJinDan", .isShown = timeLeft(smashEgg) > 0, .sparkles = true},
//                                   {.button = "BtnXingYunYunGou", .isShown = timeLeft(cloudShop) > 0, .end = shopEnd, .over = "已结束"}})
//         icon.show();
//
// Do so again on EVENT_FUNCTION_OPEN_INIT: before that, an icon may not be there yet to be decorated.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/base/Geometry.h"

class Node;

struct EventIcon {
    std::string_view button;
    bool isShown = false;
    bool sparkles = false;
    bool isNews = false;  // it sparkles again, even if the player has looked today
    int64_t end = 0;  // server time; counts down to it
    bool inDays = false;  // for an end that is days away
    std::string over = {};  // what stands there without an end, or after it
    Color color = {255, 250, 230, 255};
    Color overColor = {255, 250, 230, 255};

    static constexpr int kWords = 1;  // their z: a sparkle doesn't outshine them

    void show() const;

    // A node that has one of that name keeps it.
    static void sparkle(Node& button, std::string_view name = "openEffect", float lift = 0);
    // Its window has opened: sparkle and bubbles have done their work for today, also when all is told anew after a lost connection.
    static void calm(std::string_view icon, std::initializer_list<std::string_view> children);
    static void calm(Node& button, std::string_view name = "openEffect");
    static bool isCalm(const Node& button, std::string_view name = "openEffect");
};
