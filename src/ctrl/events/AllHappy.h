// Points for what the player does in the game anyway, and rewards for points. EVENT_ALL_HAPPY_UPDATE brings msg::s13676,
// EVENT_ALL_HAPPY_GET_REWARD msg::s13677.
#pragma once

#include <optional>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class AllHappy final : public Ctrl<AllHappy> {
public:
    AllHappy();

    std::optional<msg::s13675> _allHappyInfo;
    void c13675(int id);
    void c13677(int id, int point);  // claims

    static void update(msg::s13675& state, const msg::s13676& news);  // also for the days after a merge, which have such points, too

private:
    void checkAllHappyRed();
};
