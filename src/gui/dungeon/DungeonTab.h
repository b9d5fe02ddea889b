// Base of the tabs of the dungeon hall: what they show of a dungeon, the runs left and how more are bought, the list that the
// player chooses from, and the conditions that they share. Layouts include FuBenXiTong.XinXi, the information column.
//
//     class DungeonSilkHole final : public DungeonTab {
//     public:
//         DungeonSilkHole() : DungeonTab("FuBenXiTong.PanSiDong", DungeonType::silkhole) {
//             setControlTouch("Btn_TiaoZhan", [this] { if (isChosen() && runs.isLeft(24)) enter(); });
//             showLadder();                                 // and selects one: `dungeon` is its id, `row` that of the table
//         }
//     };
//
// Whichever of these controls the layout has, work by themselves: Text_Num, the runs left; Button_Jia or Button_goumaicishu, which
// buys one; Image_ShuangBei, twice the output.
#pragma once

#include <vector>

#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "engine/base/Value.h"
#include "gui/dungeon/DungRuns.h"

class DungeonTab : public UIer {
public:
    static constexpr int kHall = 516, kTips = 384;  // the windows that its items are shown from

protected:
    // For the dungeons of a type, whose runs count together, or with `own` for that one alone. The arguments are those of the tab
    // where it offers to buy a run at once if the hall was opened for that.
    DungeonTab(std::string_view layout, int type, const Args& args = {}, int own = 0);

    int dungeon = 0;  // the selected one; 0: none
    Value row;  // its row
    const DungRuns runs;

    void askRuns();  // of the server, anew
    void enter();

    // --- What it shows of the dungeon: times, form, level, description (with markup) and rewards
    void showInfo(std::string_view more = "");

    // --- The list. It selects the last one that the role has reached, else the first, or none.
    using Show = std::function<void(Node& cell, const Value& row, size_t at)>;
    enum Otherwise { First, None };
    void showDungeons(
        std::string_view list, std::string_view cell, const std::vector<int>& dungeons, Show show, Otherwise otherwise = First);
    // Those of a list of the table dungBox, by their `bid`.
    using ShowEntry = std::function<void(Node& cell, const Value& row, const Value& entry)>;
    void showDungeons(std::string_view list, std::string_view cell, const Value& entries, ShowEntry show, Otherwise otherwise = First);
    void showLadder();  // all of the type, in a list of FuBenXiTong.LieBiao
    virtual bool maySelect(const Value&) { return true; }  // else it tells why not
    virtual void mark(Node& cell, bool isSelected);  // a Button shows it by itself
    virtual void selected() { showInfo(); }

    static void showInMiddle(ListView& list, const Node& item, double seconds = 0);

    // --- Conditions. What is not fulfilled is told.
    bool isChosen() const;  // a dungeon; without one the role has reached none yet
    bool isUnlocked(const Value& row) const;  // nothing locks it
    bool hasSweepLevel() const;
    bool maySweep(
        int worstGrade, int refusal) const;  // by its level, and a grade there no worse than that: else it says that text of "dungeon"

    static std::string lockOf(const Value& row);  // what locks it: the role's level, or the dungeon before; "": nothing
    static bool isBarred(const Value& row);  // by the dungeon before, which the role has not passed with an S

private:
    void select(Node& cell, int bid);
    const int type_;
    int first_ = 0;  // of the list
    Weak<Node> cell_;
};
