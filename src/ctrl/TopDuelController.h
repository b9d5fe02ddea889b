// The single arena, and the red dots of the arena window.
#pragma once

#include <array>

#include "arena.pb.h"
#include "core/system/Session.h"

class TopDuelController final : public Ctrl<TopDuelController> {
public:
    TopDuelController();

    // The tabs of the arena window.
    enum Tab { Single = 1, Peakedness, ThreePK, TopDuel };
    std::array<bool, TopDuel + 1> _redPoint{};               // by tab
    void setRedPoint(int tab, bool isDue);

    // --- The single arena
    enum Reward { Due = 1, Taken };
    int _arenaReward = 0;                                    // for the rank
    int _arenaTimes = 0, _arenaBuy = 0, _arenaInspire = 0;   // challenges, bought ones and inspirations of today
    int64_t _arenaPower = 0;                                 // with the inspirations
    const int _arenaMaxTimes;                                // without the bought ones
    int arenaRank = 0;
    int arenaTimesLeft() const { return _arenaMaxTimes + _arenaBuy - _arenaTimes; }
    void checkArenaSingleRed();

    void c13125();
    void c13126(const msg::DuelRole& opponent);              // challenges him; the fight opens by itself
    void c13128();                                           // inspires
    void c13130(int times);                                  // buys challenges
    void c13131();                                           // other opponents
    void c13132();                                           // claims the reward
    void c13134(int rank, const msg::DuelRole& opponent);     // the fight has been shown

private:
    void s13134(const msg::s13134& d);
    msg::DuelRole challenged_;
};
