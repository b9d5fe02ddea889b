// The own role's runes: those in the bag, those that it wears in its eight slots, and how far it has climbed in their tower.
// The server tells of each change; windows read these lists after its messages.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string_view>
#include <vector>

#include "core/config/RuneConfig.h"
#include "core/system/Session.h"

namespace msg {
class Rune;
class RuneSlot;
class s12318;
}

struct Rune {
    int64_t id = 0;  // 0: none
    int type = 0, qly = 0, lev = 0;
    int64_t exp = 0;  // beyond what its level stands for

    int runeId() const { return RuneConfig::getRuneId(type, qly, lev); }
    const Value& conf() const { return RuneConfig::getRuneInfoById(runeId()); }
    const Value& nextConf() const { return RuneConfig::getRuneById(type, qly, lev + 1); }  // nothing at the top
    explicit operator bool() const { return id > 0; }
};

class RuneController final : public Ctrl<RuneController> {
public:
    RuneController();

    static constexpr int runeBagLimit = 200;
    std::vector<Rune> runeBagList;
    std::map<int, Rune> runeList;  // by the number of the slot, from 1; a locked one is missing
    int curRuneTowerId = 0;  // the highest floor passed, 0: none
    int64_t runeGetTime = 0;  // when the next free hunt is allowed
    std::set<int> runeUnlocked;  // types that the hunt gives
    std::map<int, int> runeLimitList;  // bought in the exchange, by rune id
    int64_t fightNum = 0;  // the power that the worn ones give

    // --- Requests
    void c12300();  // bag and hunt
    void c12301();  // slots
    void c12303(int pos, int64_t id);  // wears one
    void c12316(const std::vector<int64_t>& ids, int type = 0);  // resolves them
    void c12317(int64_t id);  // raises a worn one
    enum HuntKind { Free, Once, TenTimes };
    void c12318(int kind, bool buysTokens);  // hunts
    void c12319();  // what others have won
    void c12321();  // what was bought in the exchange
    void c12322(int id, int num);  // buys there
    void c12324();  // enters the tower
    void c12325();  // how far it was climbed
    void c12327(int runeId, const std::vector<int64_t>& materials);  // composes

    // --- The bag
    const std::vector<Rune>& sortRuneBagList();  // runes to wear, crystals, essence; the best of each first
    bool isBagFull() const { return runeBagList.size() >= runeBagLimit; }
    int freePlaces() const { return runeBagLimit - static_cast<int>(runeBagList.size()); }
    Rune getHeightLevRune(int type, int quality) const;  // the highest of its kind, worn ones first

    // --- What could be better
    bool isHaveCanChangeRune(const Rune& worn) const;  // the bag has a better one of its type
    bool canRise(const Rune& worn) const;  // the essence for its next level is there
    struct Better {
        bool change = false, rise = false, isEmpty = false;
        explicit operator bool() const { return change || rise || isEmpty; }
    };
    Better redPointInfo;  // of any slot
    bool checkRuneTowerChallenge() const;  // strong enough for the next floor
    bool isFreeGet = false, hasToken = false;  // for the hunt

private:
    void add(const msg::Rune& rune);
    void wear(const msg::RuneSlot& slot);
    void gotRunes(const msg::s12318& d);
    void checkAll();
    void dispatchRedEvent();
    void checkRuneGetFree();
    void checkGetItemRed();
    void checkTower();
    Timer nextFree_;
};
