// The own role's marriage, from the proposal to what the couple shares, and the weddings of others. Windows hear of changes from the
// messages themselves, which reach this controller first; tabs with something to do, and with that the red dots, come with
// EVENT_MAINUI_RED_TIPS.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/pop/IconMenu.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"
#include "couple.pb.h"
#include "marry.pb.h"

class StoryPlay;

class MarryController final : public Ctrl<MarryController>, public MarryService, public WeddingService {
public:
    MarryController();
    ~MarryController() override;
    void sendMarryRequest();

    // --- The couple
    msg::s13000 marriage;
    std::vector<msg::s13002> proposals;  // that wait for an answer
    bool isMarry() const { return marriage.obj().rid() != 0; }
    bool isMarryObj(int64_t rid, const std::string& srvId) const override;
    void c13000();
    void c13001(int64_t rid, const std::string& srvId, int grade);  // proposes
    void c13003(const msg::MarryRole& suitor, bool agrees);  // answers a proposal

    // --- Its titles
    msg::s13080 titles;
    struct TitleState {
        int lock = 0, intimacy = 0;
        bool hasBaby = false, isTaken = false, isDue = false;
        int percent = 0;
    };
    TitleState titleState(const Value& row) const;  // a row of MarryConfig::getTitles
    void c13080();
    void c13081(int bid);  // claims one
    void checkMarryTitleRed();

    // --- Red dots, by the tabs of the window
    static constexpr int kRedTip = 151;
    enum Tab { Steps = 1, HeartLock = 2, Dungeon = 3, Babies = 4, Titles = 5, LoveBox = 6 };
    bool hasRed(Tab tab) const { return red_.contains(tab) && red_.at(tab); }
    void setRed(Tab tab, bool isDue) { red_[tab] = isDue; }  // told by the next one
    void dispatchRedEvent();
    void checkLifeRed();  // of what the couple shares, and tells it

    // --- Weddings (MarryWedding.cpp)
    msg::s13030 wedding;  // that can be visited
    msg::s13033 scene;  // the one that the role is at
    bool isOwnWedding() const;  // that one
    bool isCeremony() const;  // it is held there now
    bool isOpenMarryEnter() const override;
    double marryOpenTime() const override;
    bool isMarryCanMove() const override;
    bool isTheBrideing(int64_t rid, const std::string& srvId) const override;  // one of the couple, whose figure the ceremony has taken
    void c13020();  // the times for one
    void c13021(int64_t begin);  // books
    void c13022(int64_t rid, const std::string& srvId);  // invites
    void c13023(int itemBid);  // uses a wedding item
    void c13032() override;  // goes there
    void c13010();  // and away
    void c13034();  // begins the ceremony
    void c13036(int gold);  // gives a red packet
    void c13038(int64_t id);  // takes a share of one

    // --- What the couple shares (MarryLife.cpp)
    msg::HeartLock heartLockInfo;
    int objHeartLockLev = 0;
    bool isActHeartLock() const { return heartLockInfo.is_active(); }
    int heartLockLev() const;  // over all stages
    void c13051();  // activates it
    void c13052(int num);  // raises it with so many stones

    msg::s13055 loveBox;
    static bool hasLoveBox(int64_t end);  // one that ends then
    void c13055();
    void c13056(int type);  // claims; 1: what came with the box, 2: that of the day
    void c13057();  // asks the partner for a box
    void c13058() override;  // buys one for the partner

    int dungTimes = 0, dungBuyTimes = 0;  // runs left, and those that can still be bought
    void c13062() override;  // buys a run
    void c13063();  // asks the partner to buy one
    void c13065(int type);  // invites; 1: the partner, 2: friends of the other sex

    std::map<int, msg::Baby> marryBabys;
    int showBabyBid = 0;
    bool isActBaby(int bid) const { return marryBabys.contains(bid); }
    bool checkBabyRedByBid(int bid) const;
    void c13071(int bid);  // activates
    void c13072(int bid);  // raises by a stage
    void c13073(int bid, int type);  // 1: shows it, 2: hides it

private:
    void tellSteps();  // what waits on the way to the wedding
    void followWeddings();  // each registers what it hears
    void followLife();
    bool hasLifeRed(Tab tab) const;
    void heartLockChanged();
    void attend();
    void playCeremony();
    void endCeremony();
    void showCouple(bool isShown) const;

    std::map<Tab, bool> red_;
    std::unique_ptr<StoryPlay> ceremony_;
    Timer closing_;  // when the doors do
    int64_t attended_ = 0;  // the end of the wedding that the main screen knows of
};
