// Career advancement: the turn that the role works on, its stages and meridians, and the talents.
#pragma once

#include <map>
#include <set>

#include "core/config/Hooks.h"
#include "core/system/Session.h"
#include "engine/base/Value.h"

namespace msg {
class s10659;
class s10660;
class s10663;
class s10665;
class s10666;
class s10667;
}
class Node;

// Follows a quest to where it is done. False: the role has no such quest.
namespace Hooks {
inline Hook<bool(int task)> followTask{false};  // by TaskController
}

class TransferController final : public Ctrl<TransferController> {
public:
    TransferController();

    // --- Turns and meridians. EVENT_NETWORK_CAREER brings the answers: msg::s10659, msg::s10660 or msg::s10663.
    enum Status { UnderWay, Done };  // of a stage; Done with a change of turn: the turn is completed
    enum Step { Begin = 1, Finish, FinishAll };  // a turn, its stage, all of its stages for gold
    enum MeridianStep { Activate = 1 };  // the next one; `arg`: the item that pays
    static constexpr int kMeridianTurn = 4;  // whose first stage is to activate them all

    bool transferInit = false;  // the server has told
    bool isTransfer = false;  // the role advances
    int grade = 1, status = 0;  // of the stage within the turn
    std::set<int> meridianIds;  // the active ones
    bool meridianRed = false;  // the next one can be activated
    int getCurActMeridianId() const { return meridianIds.empty() ? 1 : *meridianIds.rbegin() + 1; }  // the next one
    static const Value& getTransferDataBTurn(int turn);  // of the own career; nothing where there is none
    static int getOneCompletedGold();  // the price of FinishAll
    void c10659();
    void c10660(int type);
    void c10663(int type = 0, int arg = 0);

    // Stamps a seal: it comes down and shakes.
    static void playSealAction(Node& seal, float from = 1.2f, double seconds = 0.1);

    // --- Talents
    std::map<int, int> talentLevs;
    int leftTalentPoint = 0;
    int getTalentLev(int id) const;
    int getSetPointNumByType(int type) const;  // points spent on the talents of a type
    void c10665();
    void c10666(int id);  // raises it
    void c10667();  // takes all points back

private:
    void s10659(const msg::s10659& d);
    void s10660(const msg::s10660& d);
    void s10663(const msg::s10663& d);
    void s10665(const msg::s10665& d);
    void s10666(const msg::s10666& d);
    void s10667(const msg::s10667& d);
    void checkRed();
    void changeSkills();
    void checkTalentRed();
};
