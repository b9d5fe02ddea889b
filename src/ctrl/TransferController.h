// Career advancement: the stage that the role works on, its meridians and its talents.
#pragma once

#include <map>
#include <set>

#include "core/system/Session.h"

namespace msg { class s10659; class s10660; class s10663; class s10665; class s10666; class s10667; }

class TransferController final : public Ctrl<TransferController> {
public:
    TransferController();

    // --- Stages and meridians. EVENT_NETWORK_CAREER brings the answers: msg::s10659, msg::s10660 or msg::s10663.
    bool transferInit = false;                               // the server has told
    bool isTransfer = false;                                 // the role advances
    int grade = 1, status = 0;                               // of the stage within the turn
    std::set<int> meridianIds;                               // the active ones
    int getCurActMeridianId() const { return meridianIds.empty() ? 1 : *meridianIds.rbegin() + 1; }          // the next one
    void c10659();
    void c10660(int type);
    void c10663(int type = 0, int arg = 0);

    // --- Talents
    std::map<int, int> talentLevs;
    int leftTalentPoint = 0;
    bool meridianRed = false, talentRed = false;             // something can be activated; points are left
    int getSetPointNumByType(int type) const;                // points spent on the talents of a type
    void c10665();
    void c10666(int id);                                     // raises it
    void c10667();                                           // takes all points back

private:
    void s10659(const msg::s10659& d);
    void s10660(const msg::s10660& d);
    void s10663(const msg::s10663& d);
    void s10665(const msg::s10665& d);
    void s10666(const msg::s10666& d);
    void s10667(const msg::s10667& d);
};
