/*
 * Holds what the server tells of the palace and turns it into two red dots and the mark on the
 * main icon. An s13805 brings the holder, the salary state and whether a reward is left, and then
 * the dots are worked out anew. Refused requests, a change of guild and the start or end of a war
 * ask for that state again, so no other handler here has to patch it. The palace record itself
 * goes to the windows with its event.
 */
#include "ctrl/guild/KingPalaceController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kIcon = 120, kLeader = 1;

const RoleBaseVo& own() { return RoleController::getInstance().roleBaseVo; }

}  // namespace

KingPalaceController::KingPalaceController() {
    on([this](const msg::s13805& d) {
        _kingGid = d.gid();
        _kingGsid = d.gsrv_id();
        _salaryState = d.salary_state();
        hasReward_ = d.has_reward();
        refreshDots();
    });
    on([this](const msg::s13801& d) {
        palace = d;
        EventManager::dispatch(EVENT_KING_PALACE_INFO, d);
    });
    // Who is refused may have got it already, when the connection was lost: what is shown is old.
    on([this](const msg::s13802& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1) c13805();
    });
    on([this](const msg::s13803& d) {
        Message::showMsg(d.msg());
        if (d.code() == 1) EventManager::dispatch(EVENT_KING_PALACE_REWARD);
        else c13805();
    });
    on([](const msg::s13807& d) { UIManager::addTipLayer(UIer::create("kingpalace.KingFactionNoticeTips", Args(d))); });
    on([this](const msg::s11750&) { c13805(); });  // a war between servers begins or ends
    on(EVENT_ROLE_FACTION_CHANGE, &KingPalaceController::c13805);
    on(EVENT_IN_THE_SMALL_HOURS_24, &KingPalaceController::c13805);
    // A new position needs no request: the server's values stay the same, and only canAllot() can
    // give another result.
    on(EVENT_ROLE_BASE_CHANGE, [this](const RoleBaseChange& change) {
        if (change.originData.guild_position != change.curData.guild_position) refreshDots();
    });
}

// Without the test for 0, a role whose gid is 0 could match a palace that nobody holds.
bool KingPalaceController::isOfKings() const { return _kingGid && own().gid == _kingGid && own().gsrv_id == _kingGsid; }
bool KingPalaceController::canAllot() const { return isOfKings() && hasReward_ && own().guild_position == kLeader; }

void KingPalaceController::refreshDots() {
    _redPoint[SalaryDue] = isOfKings() && _salaryState == Due;
    _redPoint[RewardDue] = canAllot();
    // During the war only the icon ignores the reward. A leader with nothing but a reward due
    // keeps _redPoint[RewardDue] true, while the icon gets false; a due salary still lights it. As
    // s11750 leads to c13805, its answer reads this hook anew.
    const bool isReachable = !Hooks::isBattleSrvOpen();  // the way to the reward
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kIcon, _redPoint[SalaryDue] || (_redPoint[RewardDue] && isReachable)});
}

void KingPalaceController::c13801() { Neter::send<msg::c13801>(); }
void KingPalaceController::c13802() { Neter::send<msg::c13802>(); }
void KingPalaceController::c13803(int64_t rid, const std::string& srvId) {
    Neter::send<msg::c13803>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}
void KingPalaceController::c13805() { Neter::send<msg::c13805>(); }
void KingPalaceController::c13807() { Neter::send<msg::c13807>(); }

CONTROLLER(KingPalaceController)
OPENING(KingPalaceController, c13805)
OPENING(KingPalaceController, c13807)
