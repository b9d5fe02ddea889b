// Base of the pages that list bosses, and other things to be had on their maps: with the figure of the chosen one, what it
// drops, its attributes, and the way there.
//
//     class WorldBoss final : public BossPage {
//     public:
//         explicit WorldBoss(const Args& args) : BossPage("DaBaoXiTong.ShiJieBoss", args) {
//             showEntries(bosses(BossConfig::getMisc()["bossList"]));
//         }
//     private:
//         void go(const Entry& boss) override { BossController::getInstance().goToBoss(boss.bid); }
//     };
//
// Its layout includes DaBaoXiTong.BossYe.
#pragma once

#include <string>
#include <vector>

#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/world/BossStates.h"
#include "engine/base/Value.h"

class BossPage : public UIer {
protected:
    struct Entry {
        int bid = 0;  // of the monster, or of the element
        Value conf = {};  // its looks and more: `block`, `resId`, `stage`, `desc`, `show` and `dropLev`; or `drop` and `musrDrop`
        int kind = 0;  // 0: a boss; other numbers are the page's own
        int objectType = GameConfig::ObjectType::MONSTER;  // or ELEM
        bool drops = true;  // has drops and attributes to show, instead of how many are left
        int lev() const;
        std::string name(bool withLev) const;
    };

    // `states`: nothing for bosses that are always there. The first argument of the page is a boss to begin with.
    BossPage(std::string_view layout, const Args& args, BossStates* states);
    BossPage(std::string_view layout, const Args& args);  // with those of the BossController

    static std::vector<Entry> bosses(const Value& monBids);  // of the table `boss`, the lowest level first
    static size_t highestReached(const std::vector<Entry>& entries);  // by the role's level
    // Chooses the boss that the page was opened for, or the first one if it is not here; without one, that at `first`.
    void showEntries(std::vector<Entry> entries, size_t first = 0);
    void showFloors(const std::vector<std::string>& names, int floor);  // from 1
    void refresh(int kind, int bid);  // the state of an entry has changed
    void setCounters(std::string_view markup) { getControl<RichText>("Text_cishu").setText(markup); }
    void showLeft(int text, int most, int used);  // of what a day allows; text: of the section "boss"
    void setVip(int lev);  // on the button that leads there
    const Entry* chosen() const;  // nothing for an empty list

    virtual void go(const Entry& entry) = 0;  // the button that leads there
    virtual void showFloor(int) {}  // one was chosen: shows its entries
    virtual void showChosen(const Entry&) {}  // an entry was chosen: counters
    virtual void showState(Button&, const Entry&) {}  // of a row that is no boss's; it stands there as if alive
    virtual int leftOf(const Entry&) const { return 0; }  // how many there are now

    static constexpr int kDialogZ = 500;  // of a dialog that stands on the page
    BossStates* states_;
    const int monBid_;  // to begin with; 0: none
    int killRecords_ = 326;  // a window

private:
    bool isBoss(const Entry& entry) const { return !entry.kind && states_; }
    void showRow(Button& row, const Entry& entry);
    void showRowState(Button& row, const Entry& entry);
    void choose(Node& row);
    void showDrops(const Entry& entry);
    void showFigure(const Entry& entry);
    void showFace(std::string_view face);
    void follow(bool isCare);

    ListView& list_;
    std::unique_ptr<Button> row_, floor_;
    std::vector<Entry> entries_;
    Tabber rows_{this, &BossPage::choose, true}, floors_{[this](Node&, int index) { showFloor(index + 1); }};
    int kind_ = -1;  // of the entry chosen before
};
