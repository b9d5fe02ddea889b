/*
 * Holds the career stage, the meridians and the talents as the server tells them. The requests
 * change nothing here; the fields change only when an answer arrives. Answers on stages and
 * meridians are also passed on as EVENT_NETWORK_CAREER, after the fields are set, so listeners can
 * read either.
 */
#include "ctrl/TransferController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/CareerConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "transfer.pb.h"

TransferController::TransferController() {
    on(&TransferController::s10659);
    on(&TransferController::s10660);
    on(&TransferController::s10663);
    on(&TransferController::s10665);
    on(&TransferController::s10666);
    on(&TransferController::s10667);
}

void TransferController::c10659() { Neter::send<msg::c10659>(); }
void TransferController::c10660(int type) { Neter::send<msg::c10660>([&](auto& r) { r.set_type(type); }); }
void TransferController::c10663(int type, int arg) { Neter::send<msg::c10663>([&](auto& r) { r.set_type(type), r.set_arg(arg); }); }
void TransferController::c10665() { Neter::send<msg::c10665>(); }
void TransferController::c10666(int id) { Neter::send<msg::c10666>([&](auto& r) { r.set_id(id); }); }
void TransferController::c10667() { Neter::send<msg::c10667>(); }

void TransferController::s10659(const msg::s10659& d) {
    isTransfer = d.is_transfer() == 1;
    grade = d.grade();
    status = d.status();
    // The exchange returns the old flag, so EVENT_CAREER_INIT goes out with the first answer only.
    if (!std::exchange(transferInit, true)) EventManager::dispatch(EVENT_CAREER_INIT);
    EventManager::dispatch(EVENT_NETWORK_CAREER, d);
}

void TransferController::s10660(const msg::s10660& d) {
    // The text is shown whatever the code is, but listeners hear only of a code other than 0.
    if (!d.msg().empty()) Message::showMsg(d.msg());
    if (d.code()) EventManager::dispatch(EVENT_NETWORK_CAREER, d);
}

void TransferController::s10663(const msg::s10663& d) {
    // Ids are merged, so an answer may bring just the new ones. With 1 and 2 active, an answer of
    // 3 moves getCurActMeridianId from 3 to 4.
    meridianIds.insert(d.ids().begin(), d.ids().end());
    EventManager::dispatch(EVENT_NETWORK_CAREER, d);
}

void TransferController::s10665(const msg::s10665& d) {
    // Type 0 replaces the whole list and the points, type 1 sets the points alone, and other types
    // change nothing.
    if (d.type() == 0) {
        talentLevs.clear();
        for (const msg::TalentLev& talent : d.list()) talentLevs[talent.id()] = talent.lev();
    }
    if (d.type() == 0 || d.type() == 1) leftTalentPoint = d.point();
}

void TransferController::s10666(const msg::s10666& d) {
    talentLevs[d.id()] = d.lev();
    leftTalentPoint = d.point();
}

void TransferController::s10667(const msg::s10667& d) {
    talentLevs.clear();
    leftTalentPoint = d.point();
}

int TransferController::getSetPointNumByType(int type) const {
    int points = 0;
    // Each level counts as one point: two talents of the type at levels 3 and 4 give 7.
    for (const auto& [id, lev] : talentLevs)
        if (CareerConfig::getTalentDataById(id).row["type"].toInt() == type) points += lev;
    return points;
}

CONTROLLER(TransferController)
OPENING(TransferController, c10659)
OPENING(TransferController, c10663)
OPENING(TransferController, c10665)
