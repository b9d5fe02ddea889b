// What the server's messages make of the stores, and what the player is told of it.
#include "bag.pb.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemSourceConfig.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/role/Services.h"
#include "core/scene/Services.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Logger.h"

using GameConfig::BagCode::Bag, GameConfig::BagCode::Storage;
namespace Trigger = GameConfig::GuideTriggerType;

namespace {

constexpr double kDelay = 5;
constexpr int kSellAll = 351, kFreeCellsToSwallow = 10, kSwallowSetting = 21;

// The display may be absent, as may the other services fetched by these helpers. The notice is
// then dropped and the stores are handled as usual.
void fly(const std::vector<Gain>& gains) {
    if (auto* display = GainDisplay::get(); display && !gains.empty()) display->itemShow(gains, 1);
}
// The difference is signed, so a loss of 5 arrives as -5. A difference of 0 says nothing.
void tellLine(const BagItem& item, int64_t difference) {
    if (auto* display = GainDisplay::get(); display && difference) display->itemGetMsgShow({{.bid = item.bid, .quantity = difference}});
}
void offer(const BagItem& item) {
    if (auto* tips = ItemUseTips::get()) tips->checkItemUse(item);
}
void trigger(int kind, int value, int second = 0) {
    if (auto* guide = GuideService::get()) guide->checkGuideTrigger(kind, value, second);
}

}  // namespace

// A known id keeps its cell while the rest of its record is replaced. A new one gets the lowest
// free cell: with 0, 1 and 3 taken it goes to 2.
void RoleBagController::put(Items& items, BagItem item) {
    if (const auto known = items.find(item.id); known != items.end()) item.pos = known->second.pos;
    else {
        std::set<int> taken;
        for (const auto& [id, other] : items) taken.insert(other.pos);
        for (item.pos = 0; taken.contains(item.pos);) ++item.pos;
    }
    items[item.id] = std::move(item);
}

// Ids that the source does not hold are skipped, and so is a repeated one, since the first pass
// has already taken it out. The result names what really moved, so callers can look those ids up
// in the target with at().
std::vector<int64_t> RoleBagController::move(Items& from, Items& to, const auto& ids) {
    std::vector<int64_t> moved;
    for (int64_t id : ids)
        if (auto item = from.extract(id)) {
            put(to, std::move(item.mapped()));
            moved.push_back(id);
        }
    return moved;
}

void RoleBagController::tell(const google::protobuf::Message& message) { EventManager::dispatch(EVENT_BAG_NETWORK_UPDATE, message); }

// Gains come in bursts: what is costly to work out from them waits for the delayed event.
void RoleBagController::checkRedWithBag() {
    // While a delay is pending, further calls add nothing, so a burst of gains shares one delayed
    // event.
    if (!delay_) delay_ = after(kDelay, [this] { EventManager::dispatchInSteps(*this, EVENT_ROLE_BAG_CHANGE_DELAY); });
}
// Call this after the stores have been altered, because listeners to either event may read them at
// once.
void RoleBagController::changed(const google::protobuf::Message& message, const BagChange& change) {
    tell(message);
    EventManager::dispatch(EVENT_ROLE_BAG_CHANGE, change);
    checkRedWithBag();
}

// For items drawn from a box into the bag. Gains and offers cover just the ids that were really in
// the box.
void RoleBagController::takeOut(const google::protobuf::Message& message, Items& box, const auto& ids) {
    BagChange change{.updateType = 1};
    std::vector<Gain> gains;
    for (int64_t id : move(box, roleBagList, ids)) {
        // Read from the bag, as the entry has already left the box.
        const BagItem& item = roleBagList.at(id);
        change.items.push_back(item.bid);
        gains.push_back({.bid = item.bid, .quantity = item.quantity});
        offer(item);
    }
    fly(gains);
    changed(message, change);
}

// Registers the handlers that keep the stores in step with the server. A handler typically alters
// the store first, then shows gains or losses, and ends in changed() or tell(). The flags is10500_
// and is10508_ carry over from s10548 to the message they announce.
void RoleBagController::followStores() {
    const auto isPlaced = [this](const Items* list) { return list == &roleBagList || list == &vipBoxList; };  // the client gives the cells
    // Bags with a code that listOf does not know are skipped. In the placed stores put() keeps the
    // player's cells, while elsewhere the server's record simply overwrites the old one.
    const auto take = [this, isPlaced](const auto& bags) {
        for (const msg::Bag& bag : bags)
            if (Items* list = listOf(bag.bag_code()))
                for (const msg::BagItem& item : bag.items()) {
                    if (isPlaced(list)) put(*list, BagItem::of(item));
                    else (*list)[item.id()] = BagItem::of(item);
                }
    };

    // --- Contents, gains, losses
    on([this, take](const msg::s10511& d) {
        BagChange change;
        for (const msg::Bag& bag : d.bags())
            if (Items* list = listOf(bag.bag_code())) {
                // The message gives the whole contents of each bag it names, so held items whose
                // ids are missing from it are gone. Bags it does not name stay untouched.
                std::set<int64_t> held;
                for (const msg::BagItem& item : bag.items()) held.insert(item.id());
                std::erase_if(*list, [&](const auto& entry) {
                    if (held.contains(entry.first)) return false;
                    // The bid is noted here because the entry no longer exists once the predicate
                    // has returned true.
                    change.items.push_back(entry.second.bid);
                    if (auto* tips = ItemUseTips::get(); tips && list == &roleBagList) tips->cancelItemUse(entry.second);
                    return true;
                });
            }
        take(d.bags());
        // Numbers the cells of the bag afresh, since items may have gone and come in the same
        // message.
        orderBag();
        tell(d);
        // The exchange yields the old value, so the first contents raise the init event. Later
        // ones raise a change that lists the bids that vanished, not those that were added.
        if (std::exchange(roleBagInit, true)) EventManager::dispatch(EVENT_ROLE_BAG_CHANGE, change);  // while the connection was lost
        else EventManager::dispatch(EVENT_ROLE_BAG_INIT);
        checkRedWithBag();
    });
    on([this](const msg::s10548& d) {
        for (int number : d.list()) {
            // A flag already set stays set until the handler of that message uses it up.
            is10500_ = is10500_ || number == 10500;
            is10508_ = is10508_ || number == 10508;
        }
    });
    on([this, take](const msg::s10500& d) {
        BagChange change{.updateType = 1};
        std::vector<Gain> gains;
        std::vector<BagItem> good;
        std::vector<Sale> sales, uses;
        // Read and cleared together, so the announcement holds for this one message. Without it
        // the items are still stored and offered, but no gain is shown.
        const bool isShown = std::exchange(is10500_, false);
        for (const msg::Bag& bag : d.bags())
            for (const msg::BagItem& record : bag.items()) {
                // Records of other bags, and items the bag already holds, are no gain. They still
                // reach the stores through take() below.
                if (bag.bag_code() != Bag || roleBagList.contains(record.id())) continue;
                const BagItem item = BagItem::of(record);
                offer(item);
                change.items.push_back(item.bid);
                if (isShown) gains.push_back({.bid = item.bid, .quantity = item.quantity});
                // Sorts the item into what to sell, what to report as good and what to use at
                // once. The requests follow after the loop.
                gained(item, sales, good, uses);
            }
        if (!sales.empty()) c10538(sales, true);
        for (int bid : change.items) trigger(Trigger::GetCareerItem, bid, RoleController::getInstance().roleBaseVo.career);
        fly(gains);
        // Must come after the loop, which tells new items from held ones by looking into the bag.
        take(d.bags());
        changed(d, change);
        EventManager::dispatch(EVENT_ROLE_BAG_HIGH_QUALITY_GET, good);
        // Free cells are counted with the new items already in: 10 left sets off the swallowing,
        // 11 do not.
        if (Hooks::isSetOn(kSwallowSetting) && getBagLeftGridNum() <= kFreeCellsToSwallow) EventManager::dispatch(EVENT_PET_AUTO_SWALLOW);
        if (auto* shows = FeatureShow::get())
            for (const Gain& gain : gains) shows->showFeatureOfItem(gain.bid);
        RoleController::getInstance().updateRoleWeaponRedPoint();
        // Sent once the items are stored, because c10560 looks the item up by id to see whether it
        // gives an experience buff.
        for (const Sale& use : uses) c10560(Bag, use.id, use.num);
        trigger(Trigger::BagFull, 0);
    });
    on([this, isPlaced](const msg::s10506& d) {
        BagChange change{.updateType = -1};
        // An unknown code yields a null list, which isPlaced also turns down.
        if (Items* list = listOf(d.bag_code()); isPlaced(list))  // what leaves the others is told by the messages that move it
            for (int64_t id : d.item_id()) {
                const auto gone = list->extract(id);
                // Items leaving the VIP store are removed without a word. For those of the bag the
                // loss is shown and any offer to use them is withdrawn.
                if (!gone || list != &roleBagList) continue;
                change.items.push_back(gone.mapped().bid);
                tellLine(gone.mapped(), -gone.mapped().quantity);
                if (auto* tips = ItemUseTips::get()) tips->cancelItemUse(gone.mapped());
            }
        changed(d, change);
        if (auto* battle = AutoBattle::get()) battle->checkAutoPickDrop();  // there is room again
    });
    on([this](const msg::s10508& d) {
        BagChange change{.updateType = 0};
        std::vector<Gain> flying;
        Items* list = listOf(d.bag_code());
        for (const msg::QuantityChange& entry : d.num_up_arr()) {
            // Without a list there is nothing to search, and the empty iterator is not looked at,
            // as the next line tests the list first.
            const auto held = list ? list->find(entry.item_id()) : Items::iterator();
            if (!list || held == list->end()) continue;
            BagItem& item = held->second;
            // The exchange stores the new quantity and returns the old one: from 5 to 8 the rise
            // is 3, from 5 to 2 it is -3.
            const int64_t rise = entry.new_qty() - std::exchange(item.quantity, entry.new_qty());
            const bool isInBag = list == &roleBagList;
            if (isInBag) change.items.push_back(item.bid);
            if (isInBag && rise > 0) offer(item);
            // The quantity is already updated, so this skips just the notice. Changes in the VIP
            // store stay silent, and other stores besides the bag report increases alone.
            if (!is10508_ || list == &vipBoxList || (!isInBag && rise <= 0)) continue;
            // Increases in the bag fly when their cflag is configured so. Everything else that
            // gets this far is told as a line.
            const bool flies = isInBag && rise > 0 && ItemMakeFlagConfig::getItemMakeFlagById(entry.cflag())["isFly"].toInt() == 1;
            if (flies) flying.push_back({.bid = item.bid, .quantity = rise});
            else tellLine(item, rise);
            if (rise <= 0) is10508_ = false;  // a price was paid: what came with it is no gain
        }
        changed(d, change);
        // A loss within the message has cleared the flag, and then the collected gains do not fly:
        // after +3 and -1 the line for -1 is shown and the 3 are left out.
        if (std::exchange(is10508_, false)) fly(flying);
    });
    // Shows items by bid alone, with no quantity and no change to the stores.
    on([](const msg::s10512& d) {
        std::vector<Gain> gains;
        for (int bid : d.bid()) gains.push_back({.cflag = 1, .bid = bid});
        fly(gains);
    });

    // --- Arranging and moving
    on([](const msg::s10503& d) {
        // Success needs no words here, so just a refusal is shown.
        if (!d.code()) Message::showMsg(d.msg());
    });
    on([this](const msg::s10505& d) {
        Message::showMsg(d.msg());
        for (const std::string& code : d.bag_code()) {
            // The server's consent is followed by sorting on this side, which gives the items
            // their new cells.
            if (d.code() == 1 && code == Bag) orderBag();
            if (d.code() == 1 && code == Storage) orderVipBag();
        }
        tell(d);
    });
    on([this](const msg::s10514& d) {
        Message::showMsg(d.msg());
        Items* from = listOf(d.from_code());
        // Worn pieces are not moved here; s10528 takes them off.
        if (d.code() != 1 || !from || from == &roleEquipList) return;
        std::vector<int64_t> ids;
        for (const msg::ItemPlace& item : d.items()) ids.push_back(item.item_id());
        // Drawing from a box counts as a gain and is shown as one, unlike a move between the bag
        // and the VIP store.
        if (from == &boxList || from == &peakBoxList) return takeOut(d, *from, ids);
        // The target follows from the source: what leaves the bag goes to the VIP store, and
        // anything else goes to the bag.
        Items& to = from == &roleBagList ? vipBoxList : roleBagList;
        BagChange change{.updateType = from == &roleBagList ? -1 : 1};
        for (int64_t id : move(*from, to, ids)) change.items.push_back(to.at(id).bid);
        changed(d, change);
    });
    on([this](const msg::s10544& d) {
        Message::showMsg(d.msg());
        if (d.code()) takeOut(d, boxList, d.id_list());
    });
    on([this](const msg::s10590& d) {
        Message::showMsg(d.msg());
        if (d.code()) takeOut(d, peakBoxList, d.id_list());
    });
    on([this](const msg::s10517& d) {
        Message::showMsg(d.msg());
        RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
        if (d.code() == 1 && d.add_bag_code() == Bag) role.bag_volume = d.now_volume();
        if (d.code() == 1 && d.add_bag_code() == Storage) role.store_volume = d.now_volume();
        tell(d);
        // The volume has just been set, so the red tip is worked out at once instead of waiting
        // for the delayed event.
        showBagRed();
    });

    // --- Wearing
    on([this](const msg::s10527& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1) return;
        // Takes the piece out of the bag as a node, which is put among the worn ones further down.
        // In between it is in neither store.
        auto piece = roleBagList.extract(d.bag_item_id());
        if (!piece) return Logger::warn("worn, but not in the bag:", d.bag_item_id());
        // Gives the piece its place on the body and remembers the bag cell it leaves, which the
        // old piece may take over.
        const int cell = std::exchange(piece.mapped().pos, d.eqm_new_pos());
        // Looked up before the new piece goes in, or it could find that one instead.
        const BagItem* before = getEquipByPos(d.eqm_new_pos());
        for (int64_t id : {d.eqm_item_id(), before ? before->id : 0})  // the same, unless the message has forgotten it
            if (auto off = roleEquipList.extract(id)) {
                // Tested before put(), which may itself choose this cell. The old piece thus lands
                // where the new one lay: from cell 4 it goes to 4, even if 2 is free as well.
                const bool isFree = std::ranges::none_of(roleBagList, [cell](const auto& entry) { return entry.second.pos == cell; });
                put(roleBagList, std::move(off.mapped()));
                if (isFree) roleBagList.at(id).pos = cell;
            }
        const int bid = piece.mapped().bid;
        roleEquipList.insert(std::move(piece));
        changed(d, {{bid}, -1});
    });
    on([this](const msg::s10528& d) {
        Message::showMsg(d.msg());
        // Does nothing if the piece was not worn. Otherwise move() has given it the lowest free
        // cell of the bag, and it can be read there.
        if (d.code() != 1 || move(roleEquipList, roleBagList, std::vector{d.eqm_item_id()}).empty()) return;
        changed(d, {{roleBagList.at(d.eqm_item_id()).bid}, 1});
    });

    // --- Selling
    on([this](const msg::s10538& d) {
        // After an automatic sale the server's message is not shown, whether it succeeded or
        // failed. The flag is cleared, so the next sale by hand speaks again.
        if (!std::exchange(isAutoSell_, false)) Message::showMsg(d.msg());
        if (d.code() == 1) UIManager::closeRunningUILayer(kSellAll);
        tell(d);
    });
    on([](const msg::s10547& d) { tell(d); });
}
