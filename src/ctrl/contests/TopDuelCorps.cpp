// The corps of the peak duel: three players who climb together.
#include <algorithm>

#include "core/network/Neter.h"
#include "core/pop/SmallIcons.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kApplicationsIcon = 9, kInvitationIcon = 10;
constexpr int kInvitesYou = 45805;  // a notice

// A role is known by its id together with its server, as both are compared. The predicate holds
// its own copy of srvId and fits any message with rid() and srv_id(), so members and applicants
// share it.
auto isPlayer(int64_t rid, const std::string& srvId) {
    return [rid, srvId](const auto& one) { return one.rid() == rid && one.srv_id() == srvId; };
}

}  // namespace

void TopDuelController::hearCorps() {
    // Code 1 means success. The change isn't worked out here: the whole record is asked for, and
    // s12220 then sorts the members, sorts out the applicants and announces it.
    const auto askAnew = [this](const auto& d) {
        if (d.code() == 1) c12220();
    };
    on([this](const msg::s12215& d) {
        if (d.code() != 1) return;
        c12220();
        EventManager::dispatch(EVENT_TOPDUEL_CREATE_CORPS);
    });
    on([this](const msg::s12216& d) {
        if (d.code() != 1) return;
        // The new name comes with the answer, so the record is patched in place and needn't be
        // asked for again.
        topDuelInfo.set_corps_name(d.name());
        EventManager::dispatch(EVENT_TOPDUEL_NAME_UPDATE);
    });
    // askAnew takes any message type, so each listener names its own for `on` to tell which
    // message it is for.
    on([askAnew](const msg::s12218& d) { askAnew(d); });
    on(&TopDuelController::s12219);
    on(&TopDuelController::s12226);
    on([](const msg::s12229& d) { EventManager::dispatch(EVENT_TOPDUEL_CORPS_LIST, d); });
    on([askAnew](const msg::s12230& d) { askAnew(d); });
    on([askAnew](const msg::s12231& d) { askAnew(d); });
    on([askAnew](const msg::s12232& d) { askAnew(d); });
    on([askAnew](const msg::s12233& d) { askAnew(d); });
    on([](const msg::s12234& d) { EventManager::dispatch(EVENT_TOPDUEL_CORPS_INVITE, d); });
}

// Without a record, or for somebody outside the corps, no member is found and the answer is false.
bool TopDuelController::isCorpsLeader(int64_t rid, const std::string& srvId) const {
    const auto member = std::ranges::find_if(topDuelInfo.members(), isPlayer(rid, srvId));
    return member != topDuelInfo.members().end() && member->is_leader() == 1;
}
bool TopDuelController::isCorpsLeader() const {
    const auto& own = RoleController::getInstance().roleBaseVo;
    return isCorpsLeader(own.rid, own.srv_id);
}

// Merges the list into those already waiting. Each one is added before the next is checked, so a
// repeat within the same message is dropped too: with A waiting, a list of A, B, B adds B once,
// and fresh holds B alone.
void TopDuelController::s12219(const msg::s12219& d) {
    if (!d.info_list_size()) return;
    std::vector<msg::CorpsPlayer> fresh;
    for (const msg::CorpsPlayer& one : d.info_list()) {
        if (std::ranges::any_of(corpsApplicants, isPlayer(one.rid(), one.srv_id()))) continue;
        corpsApplicants.push_back(one);
        fresh.push_back(one);
    }
    // While the applicants' window is open the icon isn't raised; the event below brings the new
    // ones. The window is held weakly, so the check turns true again once it is gone.
    if (!applicantsWindow_)
        EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE,
            SmallIcon{kApplicationsIcon, true,
                [this] { applicantsWindow_ = UIManager::addTipLayer(UIer::create("topduel.TopDuelCorpsJoinApply")); }});
    EventManager::dispatch(EVENT_TOPDUEL_CORPS_APPLY, fresh);
}

// Only a leader answers, and nobody who has joined meanwhile.
void TopDuelController::checkApplicants() {
    if (corpsApplicants.empty()) return;
    // Relies on topDuelInfo being the new record already, which is why s12220 calls this after
    // storing and sorting it. If the own role isn't the leader, the condition holds for every
    // applicant and the list empties; otherwise only those who are now members go.
    std::erase_if(corpsApplicants, [this](const msg::CorpsPlayer& one) {
        return !isCorpsLeader() || std::ranges::any_of(topDuelInfo.members(), isPlayer(one.rid(), one.srv_id()));
    });
    // Reached only if somebody was waiting before, so the icon is taken away when this very pass
    // has emptied the list.
    if (corpsApplicants.empty()) EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kApplicationsIcon, false});
}

// The icon stands for the first invitation of the list alone. Taking the old icon away first also
// covers an empty list, after which no invitation is left to show.
void TopDuelController::s12226(const msg::s12226& d) {
    EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kInvitationIcon, false});  // of the former list
    if (!d.info_list_size()) return;
    // The corps is copied into the callback, since the message belongs to the caller and the icon
    // may be pressed much later. Both buttons answer the server through c12218, with the own role
    // as the one invited.
    EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kInvitationIcon, true, [this, corps = d.info_list(0)] {
                                                                        const auto answer = [this, id = corps.corps_id()](bool joins) {
                                                                            const auto& own = RoleController::getInstance().roleBaseVo;
                                                                            c12218(Invitation, own.rid, own.srv_id, joins, id);
                                                                        };
                                                                        SysDialogNewBox::show({.msgId = kInvitesYou,
                                                                            .params = {corps.name(), corps.corps_name()},
                                                                            .callback = [answer] { answer(true); },
                                                                            .callbackCancel = [answer] { answer(false); }});
                                                                    }});
}

void TopDuelController::c12215(const std::string& name, int icon) {
    Neter::send<msg::c12215>([&](auto& r) { r.set_name(name), r.set_icon(icon); });
}
void TopDuelController::c12216(const std::string& name) {
    Neter::send<msg::c12216>([&](auto& r) { r.set_name(name); });
}
void TopDuelController::c12217(int type, int64_t rid, const std::string& srvId, int64_t corpsId) {
    Neter::send<msg::c12217>([&](auto& r) { r.set_type(type), r.set_rid(rid), r.set_srv_id(srvId), r.set_corps_id(corpsId); });
}
void TopDuelController::c12218(int type, int64_t rid, const std::string& srvId, bool answer, int64_t corpsId) {
    // The applicant goes from the list at once, whether accepted or refused, without waiting for
    // s12218. An invitation leaves the list alone, as there the role passed is the own one.
    if (type == Application) std::erase_if(corpsApplicants, isPlayer(rid, srvId));
    Neter::send<msg::c12218>(
        [&](auto& r) { r.set_type(type), r.set_rid(rid), r.set_srv_id(srvId), r.set_answer(answer), r.set_corps_id(corpsId); });
}
void TopDuelController::c12219() { Neter::send<msg::c12219>(); }
void TopDuelController::c12226() { Neter::send<msg::c12226>(); }
void TopDuelController::c12229(int startIndex, int num) {
    Neter::send<msg::c12229>([&](auto& r) { r.set_start_index(startIndex), r.set_num(num); });
}
void TopDuelController::c12230(int64_t rid, const std::string& srvId) {
    Neter::send<msg::c12230>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}
void TopDuelController::c12231(int64_t rid, const std::string& srvId) {
    Neter::send<msg::c12231>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}
void TopDuelController::c12232() { Neter::send<msg::c12232>(); }
void TopDuelController::c12233() { Neter::send<msg::c12233>(); }
void TopDuelController::c12234(int type) {
    Neter::send<msg::c12234>([&](auto& r) { r.set_type(type); });
}
