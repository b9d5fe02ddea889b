/*
 * Counts the uses of the medicines by type and entry, and works out which entries can be taken
 * now. The features put their rules in through define; the server's lists (s10580) and single uses
 * (s10581) fill uses_. checkRed joins the two with the bag into red_, which the isRed queries
 * read, and hands the count back to the feature through its hint. A feature whose own conditions
 * change must call checkRed itself, since only the bag and the answers trigger it here.
 */
#include "ctrl/growth/AttrMediController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "ctrl/items/RoleBagController.h"
#include "medicine.pb.h"

AttrMediController::AttrMediController() {
    on(&AttrMediController::s10580);
    on(&AttrMediController::s10581);
    on(EVENT_ROLE_BAG_CHANGE_DELAY, [this] {
        for (const auto& [type, kind] : kinds_) checkRed(type);
    });
}

void AttrMediController::define(int type, Kind kind) { kinds_[type] = std::move(kind); }

// The fallback is static because a reference to it is returned. Its functions do nothing but are
// set, as calling an empty std::function would throw; its entries give an empty Value, so checkRed
// finds no rows.
const AttrMediController::Kind& AttrMediController::kind(int type) const {
    static const Kind none{.entries = [] { return Value(); },
        .isMet = [](int) { return false; },
        .lockText = [](int) { return std::string(); },
        .hint = [](int) {}};
    const auto it = kinds_.find(type);
    return it == kinds_.end() ? none : it->second;
}

const AttrMediController::Uses* AttrMediController::getUseDataByType(int type) const {
    const auto it = uses_.find(type);
    return it == uses_.end() ? nullptr : &it->second;
}

bool AttrMediController::isUnLock(const Value& condition, int type) const {
    const int how = condition.at(0).toInt();
    return how == 1 || (how == 2 && kind(type).isMet(condition.at(1).toInt()));
}

// The last condition that holds wins, not the largest number, so the rows must be in rising order.
// With [[1,0,5],[2,3,10],[2,6,20]] and a kind that is met up to 4, the first gives 5, the second
// 10, the third fails: 10.
int AttrMediController::getMaxLev(const Value& conditions, int type) const {
    int most = 0;
    for (const Value& condition : conditions.items())
        if (isUnLock(condition, type)) most = condition.at(2).toInt();
    return most;
}

std::string AttrMediController::getLockText(const Value& condition, int type) const { return kind(type).lockText(condition.at(1).toInt()); }

bool AttrMediController::isRedByTypeAndId(int type, int id) const {
    const auto it = red_.find(type);
    return it != red_.end() && it->second.contains(id);
}

bool AttrMediController::isRedByType(int type) const {
    const auto it = red_.find(type);
    return it != red_.end() && !it->second.empty();
}

void AttrMediController::checkRed(int type) {
    const Kind& kind = this->kind(type);
    if (!Hooks::isFunctionOpenById(kind.feature)) return;
    const Uses* uses = getUseDataByType(type);
    std::set<int>& red = red_[type];
    red.clear();
    for (const Value& row : kind.entries().items()) {
        const int id = row["id"].toInt();
        // Before the first list of this type there is no map, and an entry the server has not
        // listed has no count; both mean 0 uses.
        const int used = uses && uses->contains(id) ? uses->at(id) : 0;
        const Value& cost = row["costItems"].at(0);
        if (isUnLock(row["unlockCond"], type) && used < getMaxLev(row["maxLev"], type) &&
            RoleBagController::getInstance().getBagItemNumByBid(cost.at(0).toInt()) >= cost.at(1).toInt())
            red.insert(id);
    }
    kind.hint(static_cast<int>(red.size()));
}

void AttrMediController::s10580(const msg::s10580& d) {
    Uses& uses = uses_[d.type()];
    // The list is complete for its type, so counts from before must not survive it.
    uses.clear();
    for (const auto& use : d.list()) uses[use.id()] = use.use_times();
    checkRed(d.type());
    if (const int uiId = kind(d.type()).uiId; uiId && d.is_open_ui()) UIManager::loadUILayer(uiId);
}

void AttrMediController::s10581(const msg::s10581& d) {
    if (d.code() != 1) return Message::showMsg(d.msg());
    // The answer carries no new count, so it is raised here; an entry without one starts at 0.
    // This must come before checkRed, or an entry at its limit would keep its dot.
    ++uses_[d.type()][d.id()];
    checkRed(d.type());
    EventManager::dispatch(EVENT_ATTR_MEDICINE_UPDATE, d);
}

void AttrMediController::sendRequest() {
    // Fetches the counts for the red dots only. The flag false asks that the answers open no
    // window, as s10580 opens one when is_open_ui is set.
    for (const int type : {Mount, Wing, Pet, DanSoul}) c10580(type, false);
}
void AttrMediController::c10580(int type, bool opensWindow) {
    Neter::send<msg::c10580>([&](auto& r) { r.set_type(type), r.set_is_open_ui(opensWindow); });
}
void AttrMediController::c10581(int type, int id) {
    Neter::send<msg::c10581>([&](auto& r) { r.set_type(type), r.set_id(id); });
}

CONTROLLER(AttrMediController)
OPENING(AttrMediController, sendRequest)
