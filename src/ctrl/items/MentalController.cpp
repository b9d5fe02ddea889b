/*
 * Keeps the worn spirit stones and their bag as the server last told them, and judges the bag's
 * stones against the worn ones. Requests change neither list; the message handlers set up in the
 * constructor do, and then sort the bag, dispatch the update events and renew the hints. Sorting,
 * hints and the lists for taking apart share the comparisons further down, which read only open
 * slots that hold a stone, or also the empty ones when a free place is sought. When the whole bag
 * arrives and is too full, the stones to take apart are picked here and sent off with c12335.
 */
#include "ctrl/items/MentalController.h"

#include <algorithm>
#include <tuple>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/item/BoxResults.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Logger.h"
#include "mental.pb.h"

namespace {

constexpr int kFeature = 501, kDecompose = 479, kGet = 494;
constexpr int kWayWear = 23, kWayRise = 24;  // of becoming stronger
constexpr size_t kFullBag = 450;  // is taken apart by itself
// kLastPlain is inclusive: type 53 still falls under the rules for kRed and for shared parts, type
// 54 no longer does.
constexpr int kHearts = 50, kLastPlain = 53, kRed = 4;  // types from there on are hearts or crystals

bool has(const Value& types, int type) {
    return std::ranges::any_of(types.items(), [type](const Value& one) { return one.toInt() == type; });
}

// Speaks only when the code isn't 1. Success stays silent here, as the changed slots or bag come
// with messages of their own.
template <class Answer> void tell(const Answer& d) {
    if (d.code() != 1) Message::showMsg(d.msg());
}

}  // namespace

MentalController::MentalController() {
    Hooks::freeSpiritCells.provide(*this, [this] { return getRestGridNum(); });
    RoleController::getInstance().addRoleRedPoint(*this, [this] { return checkRedPoint() || checkGrid(); });

    on([this](const msg::s12330& d) {
        equipSpiritList.clear();
        for (const msg::SpiritSlot& slot : d.spirit_pos_list())
            equipSpiritList.push_back({slot.index(), slot.is_open() == 1, received(slot.spirit())});
        EventManager::dispatch(EVENT_SPIRIT_EQUIPED_UPDATE);
        showRedPoint();
        // The bag itself hasn't changed, but its order has to be worked out anew, because the rank
        // of a stone depends on what is worn.
        sortList();
    });
    on([](const msg::s12331& d) { EventManager::dispatch(EVENT_SPIRIT_ATTR, d); });
    on([](const msg::s12332& d) { tell(d); });
    on([](const msg::s12333& d) {
        if (!d.code()) Message::showMsg(d.msg());
    });
    // Success only announces the event and a text. The stones leave spirit_list when s12338 names
    // them.
    on([](const msg::s12335& d) {
        if (d.code() != 1) return Message::showMsg(d.msg());
        EventManager::dispatch(EVENT_SPIRIT_DECOMPOSE);
        Message::showMsg(Language::get("spirit", 11));
    });
    on([](const msg::s12336& d) { tell(d); });
    on([this](const msg::s12337& d) {
        for (const msg::SpiritStone& stone : d.spirit_list()) spirit_list.push_back(received(stone));
        bagChanged();
    });
    // Ids that aren't in the bag are passed over. The set spares a walk through the whole message
    // for each stone.
    on([this](const msg::s12338& d) {
        const std::set<int64_t> gone(d.list().begin(), d.list().end());
        std::erase_if(spirit_list, [&](const Spirit& spirit) { return gone.contains(spirit.id); });
        bagChanged();
    });
    on([this](const msg::s12339& d) {
        spirit_list.clear();
        for (const msg::SpiritStone& stone : d.spirit_list()) spirit_list.push_back(received(stone));
        bagChanged();
        // 449 stones are left alone, 450 are enough. Nothing is erased here: the request goes out,
        // and the list shrinks with the server's next word.
        if (spirit_list.size() < kFullBag || !autoDecompose) return;
        std::vector<int64_t> ids;
        for (const Spirit& spirit : getDecomposeListByQly(autoDecomposeTy)) ids.push_back(spirit.id);
        c12335(ids);
    });
    // Both values are stored before the window loads, so that it can read them from here.
    on([this](const msg::s12341& d) {
        autoDecompose = d.is_auto_resolve() == 1;
        autoDecomposeTy = d.resolve_qlty();
        UIManager::loadUILayer(kDecompose);
    });
    // The cast makes both arms void, which the conditional needs when one of them is.
    on([](const msg::s12342& d) { d.code() == 1 ? void(UIManager::loadUILayer(kGet, d.spirit_id())) : Message::showMsg(d.msg()); });
    on([](const msg::s12343& d) {
        const BoxResults results{.boxBid = d.item_bid(), .spirits = {d.spirit_ids().begin(), d.spirit_ids().end()}};
        d.spirit_ids().empty() ? void(BoxResults::taken(results)) : results.show();
    });
    on([](const msg::s12344& d) { Message::showMsg(d.msg()); });

    const Refresh red(*this, [this] { showRedPoint(); });
    on(EVENT_ROLE_ASSETS_CHANGE, red);
    on(EVENT_FUNCTION_OPEN_INIT, red);
    // Other features unlock with the same event, so the id is compared before the hints are worked
    // out again.
    on(EVENT_NEWFUNCTION_UNLOCK, [red](const FeatureUnlock& unlock) {
        if (unlock.openId == kFeature) red();
    });
}

// A stone with id 0 gets index 0 too, whatever the message says, so that an empty slot doesn't
// look like a stone. One without a row in the configuration is returned all the same; the set lets
// each such index into the log only once.
Spirit MentalController::received(const msg::SpiritStone& stone) {
    const Spirit spirit{.id = stone.id(), .index = stone.id() ? stone.spirit_index() : 0};
    if (spirit && !(spirit.conf() && spirit.kind()) && unknown_.insert(spirit.index).second)
        Logger::warn("找不到该神识魂心的配置", spirit.index);
    return spirit;
}

// --- Requests

void MentalController::c12330() { Neter::send<msg::c12330>(); }
void MentalController::c12331() { Neter::send<msg::c12331>(); }
void MentalController::c12332(int64_t id) {
    Neter::send<msg::c12332>([=](auto& r) { r.set_id(id); });
}
void MentalController::c12333(int pos) {
    Neter::send<msg::c12333>([=](auto& r) { r.set_pos(pos); });
}
void MentalController::c12335(const std::vector<int64_t>& ids, int quality) {
    Neter::send<msg::c12335>([&](auto& r) { r.set_quality(quality), r.mutable_list()->Assign(ids.begin(), ids.end()); });
}
void MentalController::c12336(int pos) {
    Neter::send<msg::c12336>([=](auto& r) { r.set_pos(pos); });
}
// Sends what the two fields hold at this moment, so they have to be set before the call.
void MentalController::c12340() {
    Neter::send<msg::c12340>([this](auto& r) { r.set_is_auto_resolve(autoDecompose), r.set_resolve_qlty(autoDecomposeTy); });
}
void MentalController::c12341() { Neter::send<msg::c12341>(); }
void MentalController::c12342(int spiritId) {
    Neter::send<msg::c12342>([=](auto& r) { r.set_spirit_id(spiritId); });
}
void MentalController::c12344(int spiritId, const std::vector<int64_t>& materials) {
    Neter::send<msg::c12344>(
        [&](auto& r) { r.set_spirit_id(spiritId), r.mutable_cost_spirit()->Assign(materials.begin(), materials.end()); });
}

// --- Slots and bag

const MentalController::Slot* MentalController::slotOf(int64_t id) const {
    const auto slot = std::ranges::find_if(equipSpiritList, [id](const Slot& one) { return id && one.spirit.id == id; });
    return slot == equipSpiritList.end() ? nullptr : &*slot;
}

std::vector<Spirit> MentalController::worn() const {
    std::vector<Spirit> all;
    for (const Slot& slot : equipSpiritList)
        if (slot.holdsStone()) all.push_back(slot.spirit);
    return all;
}

bool MentalController::isHaveSpiritHeart() const {
    return std::ranges::any_of(spirit_list, [](const Spirit& spirit) { return SpiritConfig::checkSpiritHeart(spirit.type()); });
}

// The size is cast so that the subtraction stays signed: a bag with more stones than cells gives a
// negative number, not a huge one.
int MentalController::getRestGridNum() const { return SpiritConfig::getBagSize() - static_cast<int>(spirit_list.size()); }

// A worn stone gives way only to a higher level in the bag: with level 5 worn, another 5 changes
// nothing, a 6 wins. Without a match the result is an empty Spirit.
Spirit MentalController::getHeightLevSpirit(int type, int quality) const {
    const auto fits = [=](const Spirit& spirit) { return spirit.type() == type && spirit.qlty() == quality; };
    Spirit best;
    for (const Slot& slot : equipSpiritList)
        if (fits(slot.spirit)) best = slot.spirit;
    for (const Spirit& spirit : spirit_list)
        if (fits(spirit) && (!best || spirit.lev() > best.lev())) best = spirit;
    return best;
}

// The better stones first, as far as the worn ones don't speak against them.
void MentalController::sortList() {
    // Tuples compare field by field, the smaller first. As false comes before true, the negated
    // checks bring forward what beats the worn stones and then what finds a free slot; negated
    // numbers put the high ones first. The id at the end settles ties, so the order is the same
    // each time.
    const auto rank = [this](const Spirit& spirit) {
        const int type = spirit.type();
        return std::tuple(!checkSpiritList(type, spirit.qlty()), !isHaveOtherCanPut(type), -spirit.conf()["score"].toInt64(),
            type == SpiritConfig::Crystal, type < kHearts, -spirit.qlty(), type, -spirit.lev(), spirit.id);
    };
    // Each rank is worked out once, ahead of the sorting, since it walks through the worn stones
    // several times.
    std::vector<std::pair<decltype(rank({})), Spirit>> ranked;
    for (const Spirit& spirit : spirit_list) ranked.emplace_back(rank(spirit), spirit);
    std::ranges::sort(
        ranked, {}, [](const auto& one) -> const auto& { return one.first; });
    std::ranges::transform(ranked, spirit_list.begin(), [](const auto& one) { return one.second; });
    EventManager::dispatch(EVENT_SPIRIT_UPDATE);
}

void MentalController::bagChanged() {
    sortList();
    checkPutOn();
}

// --- Against what is worn. Of several worn ones that have a say, the last counts.

bool MentalController::checkSpiritList(int type, int quality) const {
    const Value& parts = SpiritConfig::getBaseCellByType(type, quality);
    bool isBetter = false;
    for (const Spirit& own : worn()) {
        if (own.type() == type && own.qlty() < quality) isBetter = true;
        if (has(parts, own.type()) && own.qlty() <= quality) isBetter = true;
        if (has(SpiritConfig::getBaseCellByType(own.type(), own.qlty()), type)) isBetter = false;
    }
    return isBetter;
}

// Starts from true, so with nothing of the kind worn any quality will do. With quality 3 worn,
// another 3 passes and a 2 doesn't; a worn stone that contains the type rules it out at any
// quality.
bool MentalController::isBatterByType(int type, int quality) const {
    bool isAsGood = true;
    for (const Spirit& own : worn()) {
        if (own.type() == type) isAsGood = own.qlty() <= quality;
        if (has(SpiritConfig::getBaseCellByType(own.type(), own.qlty()), type)) isAsGood = false;
    }
    return isAsGood;
}

bool MentalController::isHaveOtherCanPut(int type) const {
    if (type == SpiritConfig::Crystal) return false;
    bool isHeartFree = false, isPlainFree = false, isTaken = false;
    const Value& parts = SpiritConfig::getBaseCellByType(type, 1);
    // A type without parts stands for itself. Thus two stones get in each other's way when they
    // share a part: a worn one made of types 1 and 2 blocks a plain 2 as well as one made of 2 and
    // 3.
    const auto needs = [&](int other) { return parts.empty() ? other == type : has(parts, other); };
    for (const Slot& slot : equipSpiritList) {
        if (!slot.isOpen) continue;
        if (!slot.spirit) {
            (slot.index == SpiritConfig::HeartSlot ? isHeartFree : isPlainFree) = true;
            continue;
        }
        const Value& its = SpiritConfig::getBaseCellByType(slot.spirit.type(), slot.spirit.qlty());
        isTaken |= its.empty() ? needs(slot.spirit.type())
                               : std::ranges::any_of(its.items(), [&](const Value& part) { return needs(part.toInt()); });
    }
    // Hearts need only their own slot free. Other types need a plain slot, and up to kLastPlain
    // also that no worn stone shares a part with them.
    if (SpiritConfig::checkSpiritHeart(type)) return isHeartFree;
    return isPlainFree && (type > kLastPlain || !isTaken);
}

// --- Taking them apart

std::vector<Spirit> MentalController::getDecomposeList() const {
    std::vector<Spirit> all;
    for (const Spirit& spirit : spirit_list) {
        // Valuable are plain types from quality 4 on and hearts with two or more attributes. Even
        // these are listed once something better is worn: a 4 goes when a 5 of its type is worn,
        // but stays beside another 4.
        const bool isValuable = (spirit.type() <= kLastPlain && spirit.qlty() >= kRed) ||
            (SpiritConfig::checkSpiritHeart(spirit.type()) && spirit.conf()["attr"].size() >= 2);
        if (!isValuable || !isBatterByType(spirit.type(), spirit.qlty())) all.push_back(spirit);
    }
    return all;
}

std::vector<Spirit> MentalController::getDecomposeListByQly(int quality) const {
    std::vector<Spirit> all = getDecomposeList();
    // With a limit of 2, a stone of quality 3 is spared if nothing of its kind is worn, but stays
    // in the list if a 4 is. Crystals stay at any quality.
    std::erase_if(all, [&](const Spirit& spirit) {
        return spirit.type() != SpiritConfig::Crystal && spirit.qlty() > quality && isBatterByType(spirit.type(), spirit.qlty());
    });
    std::ranges::sort(all, {}, [](const Spirit& spirit) {
        return std::tuple(spirit.type() != SpiritConfig::Crystal, spirit.type() < kHearts, -spirit.qlty(), -spirit.lev(), spirit.id);
    });
    return all;
}

// --- Hints

bool MentalController::canRise(const Spirit& worn) {
    return worn && worn.nextConf() && RoleController::getInstance().roleAssetsVo.spirit_essence >= worn.conf()["nextExp"].toInt64();
}

bool MentalController::checkRedPoint() const {
    return std::ranges::any_of(equipSpiritList, [](const Slot& slot) { return slot.isOpen && canRise(slot.spirit); });
}

bool MentalController::checkGrid() const {
    return Hooks::isFunctionOpenById(kFeature) &&
        std::ranges::any_of(equipSpiritList, [](const Slot& slot) { return slot.isOpen && !slot.spirit; });
}

// The hint for raising follows checkRedPoint alone, whereas the role's red point, as registered in
// the constructor, counts empty slots too.
void MentalController::showRedPoint() {
    RoleController::getInstance().updateRoleRedPoint();
    ForceUpController::getInstance().setIdList(kWayRise, checkRedPoint());
    checkPutOn();
}

// Until the slots are known the hint is left as it was, since without them no stone could be
// judged. After that it is set either way, so it also goes out again.
void MentalController::checkPutOn() {
    if (!Hooks::isFunctionOpenById(kFeature) || equipSpiritList.empty()) return;
    const std::vector<Spirit> own = worn();
    const bool isDue = std::ranges::any_of(spirit_list, [&](const Spirit& spirit) {
        const auto beats = [&](const Spirit& one) { return one.type() == spirit.type() && one.qlty() < spirit.qlty(); };
        return isHaveOtherCanPut(spirit.type()) || std::ranges::any_of(own, beats);
    });
    ForceUpController::getInstance().setIdList(kWayWear, isDue);
}

CONTROLLER(MentalController)
OPENING(MentalController, c12330)
