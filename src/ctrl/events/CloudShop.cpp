/*
 * Keeps the state of one cloud shop and passes its news on through the events its owner chose.
 * s13695 replaces the state, s13694 and s13697 alter parts of it, and s13696 is only handed on.
 * Each handler first drops messages of another type, since several shops hear the same ones.
 */
#include "ctrl/events/CloudShop.h"

#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "ctrl/role/RoleController.h"

namespace {

template <class Request> void ask(int type) {
    Neter::send<Request>([type](auto& r) { r.set_type(type); });
}

}  // namespace

CloudShop::CloudShop(int type, const Events& events) : events(events), type_(type) {
    on([this](const msg::s13694& d) {
        if (d.type() != type_) return;
        info.set_status(d.status());
        info.set_end_ts(d.end_ts());
        // `this->` is needed: the constructor's parameter of the same name hides the member, and
        // the lambda does not capture it.
        EventManager::dispatch(this->events.status);
    });
    on([this](const msg::s13695& d) {
        if (d.type() != type_) return;
        info = d;
        EventManager::dispatch(this->events.info, d);
    });
    on([this](const msg::s13696& d) {
        if (d.type() == type_) EventManager::dispatch(this->events.result, d);
    });
    on([this](const msg::s13697& d) {
        if (d.type() != type_) return;
        if (!d.code()) return Message::showMsg(d.msg());
        info.set_world_rest_num(d.world_rest_num());
        info.set_buy_num(d.buy_num());
        constexpr int kBuyers = 30;
        auto& buyers = *info.mutable_buy_records();
        if (buyers.size() > kBuyers) buyers.RemoveLast();
        *buyers.Add() = RoleController::getInstance().roleBaseVo.name;
        // Brings the name just appended to the front: B, C, A becomes A, B, C.
        std::rotate(buyers.begin(), buyers.end() - 1, buyers.end());
        EventManager::dispatch(this->events.buy, d);
    });
}

void CloudShop::c13695() { ask<msg::c13695>(type_); }
void CloudShop::c13696() { ask<msg::c13696>(type_); }
void CloudShop::c13697() { ask<msg::c13697>(type_); }
