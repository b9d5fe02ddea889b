// The dungeons: the run that the role is in, and the runs of the day.
//
//     DungController::getInstance().c11100(20200);                      // enters; EVENT_DUNG_ENTER follows with the run
//     auto runs = dungeons.runsOf(DungeonRuns::OfType, DungeonType::pet);
//     if (runs && runs->left > 0) ...
#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "core/config/Hooks.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainEvents.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"
#include "ctrl/role/VipController.h"
#include "dungeon.pb.h"

namespace Hooks {
inline Hook<const std::vector<int>*()> openDoubleDungeons{
    nullptr};  // by OpenServerController; types that give twice as much after the server's opening
inline Hook<int()> freeSpiritCells{INT_MAX};  // by MentalController; of the bag for spirit stones
inline Hook<int()> marryRunsLeft{0};  // by MarryController; of the couple's dungeon
}

class UIer;

class DungController final : public Ctrl<DungController>, public DungeonService, public DungeonRuns {
public:
    DungController();

    static constexpr int dungExpBid = 20000, dungClassicsSoul = 20050, dungShrine = 20200, dungSixearMacaque = 21200, dungMarry = 23000,
                         dungRuneTower = 25000;

    // --- The run. EVENT_DUNG_ENTER brings it as a DungeonRun, EVENT_DUNG_CLEAR a DungeonClear when it has been fought,
    // EVENT_DUNG_QUIT comes when the role is out.
    DungeonRun curDungInfo;  // of bid 0 outside
    bool _isInDung = false;  // still being fought
    bool isPass = true;  // the last one that was fought
    int _dropNum = 0;
    std::vector<msg::DungeonItem> _dropItems;  // all that has dropped in it; EVENT_DUNG_DROP_REFRESH tells of more
    std::map<int, int> _buffBuyList;  // inspirations bought in it, by 0 copper and 1 gold: EVENT_DUNG_BUFF_BUY

    bool isInDungeon() const override { return curDungInfo.bid; }
    int getCurDungeonType() const override { return curDungInfo.type; }
    int getCurDungeonBid() const override { return curDungInfo.bid; }
    AutoRule autoRule() const override;
    bool autoCollect() const override;
    int reliveCd() const override;
    bool enterAuto() const override;

    // Enters, after the questions that come before: on the underworld's boss map, and where the role is too weak. `npcId` may
    // be the monster of a private boss.
    void c11100(int dungBid, int npcId = 0) override { c11100(dungBid, npcId, 1); }
    void c11100(int dungBid, int npcId, int floor, int type = 0);
    void setDungEnterCallBack(std::function<void()> entered) { enterCallBack_ = std::move(entered); }  // for every run, until replaced
    void c11101(bool isFromHall = false);  // leaves; the hall opens then, unless the player has just closed it
    enum ShrineAct { SummonBoss = 1, NextWave, PlaceTower };  // PlaceTower: of a monster id, on the element that was touched
    void c11165(ShrineAct act, int arg = 0, int element = 0);
    void c11166(int itemBid);  // chooses a reward
    static void closeWithRun(UIer* window);  // what is asked in it means nothing outside

    // --- The runs of the day, by DungeonRuns::Kind and dungeon type or id. Nothing until the server has told them, and
    // again with each EVENT_DUNG_COUNT (the type, an int) or EVENT_DUNG_TIMES (a std::set<int> of dungeon ids).
    // toBuy: how many more gold may buy today.
    struct Runs {
        int left = 0, most = 0, toBuy = 0;
    };
    std::optional<Runs> runsOf(int kind, int key) const;
    std::optional<int> bought(int kind, int key) const override;
    void buy(int kind, int key) override { c11151(kind == OfDungeon, key); }

    int starOf(int dungBid) const;  // its best grade, 1 to 5 for S to D; 0: not yet passed
    bool knowsStarOf(int dungBid) const { return stars_.contains(dungBid); }  // the server has told
    int mysteryFloor = 1;  // the highest that was passed
    int shrineSweepNum = 1;  // bosses of the last sweep
    std::map<int, int64_t> dungCDTbl;  // when a dungeon's cool-down ends: EVENT_DUNG_CD
    int getDungMerge(int dungType) const;  // further runs that one entry takes in: EVENT_DUNG_MERGE
    static bool checkIsDoubleDung(int dungType);  // it gives twice as much now

    void getDungTimes();  // asks for all
    void c11106(const std::vector<int>& dungBids);
    void c11130(int dungType);
    void c11151(bool isOfDungeon, int key);  // buys one; mostly through VipController::openVipTimesTips
    void c11152(int kind);  // an inspiration
    void c11138(int dungBid, int times = 1, int bossNum = 0);  // sweeps; each EVENT_DUNG_SWEEP_RESULT brings a msg::DungeonSweep
    void c11161(int dungBid, int type);  // type 1 pays for the end of its cool-down
    void c11163();
    void c11167(int dungType, int extra, int type);  // type 1 merges so many further runs, 0 for none
    void c11112(const std::vector<int>& list);
    void c11113(int64_t rid, const std::string& srvId);
    void c11137();
    void c11144(int dungBid, int floor);  // draws from the box: EVENT_DUNG_BOX_ID brings the drop id

    // --- Red dots of the hall's tabs, from 1. EVENT_MAINUI_RED_TIPS 168 tells of each change.
    std::map<int, bool> redListSingle, redListTeam;
    void setRedPointSingle(int tab, bool state) { setRedPoint(1, tab, state), tellRed(); }
    void setRedPointTeam(int tab, bool state) { setRedPoint(2, tab, state), tellRed(); }

private:
    // `times` of a type are used, those of a dungeon left.
    struct Count {
        int times = 0, buyTimes = 0;
    };
    std::map<std::pair<int, int>, Count> counts_;  // by kind and key

    void s11101(const msg::s11101& d);
    void s11102(const msg::s11102& d);
    void s11103(const msg::s11103& d);
    void s11107(const msg::s11107& d);
    void s11138(const msg::s11138& d);
    void s11151(const msg::s11151& d);
    void begin();
    void quit();
    void backToHall(int dungType);
    void offerFriends(int dungType);
    void tellSideLines();
    void tellSideRates();
    void countChanged(int kind, const std::set<int>& keys);
    void checkRed();
    void setRedPoint(int page, int tab, bool state);
    void tellRed();

    std::function<void()> enterCallBack_;
    int lastType_ = 0;  // of the run that was left
    bool isFromHall_ = false;
    std::vector<int> towers_;  // floors of the rune tower that were passed
    Timer beginning_, ending_;  // begins anew on a new map; opens the window at the end of a run
    Timer entering_;  // from the request until the role is in, and a moment more: a second tap does nothing
    const AskOnce sweeps_{*this};
    std::map<int, std::vector<int64_t>> sideLines_;  // what the side panel's lines have been told
    std::map<int, int> stars_, merges_;
};
