// What can be done with a held item from its tips: use, sell, split, and move it between the stores.
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/social/MarryController.h"
#include "ctrl/world/SceneController.h"

namespace {

constexpr int kCountChoose = 377, kGoldCost = 474;  // windows
// Tell the count window which of the two it was opened for. The request itself is in the callback
// passed along with them.
constexpr int kUse = 1, kSplit = 2;
constexpr int kPrecious = 31109;
constexpr int kWeddingItem = 507;

RoleBagController& bag() { return RoleBagController::getInstance(); }

// Good or forged equipment, and what would serve better than the piece that is worn.
bool isPrecious(const BagItem& item) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid);
    // An item without a config row counts as precious, so in doubt the player is asked before it
    // is sold.
    if (!info || info->isRere) return true;
    if (!EquipController::isEquipmentItem(item.bid)) return false;
    const BagItem* worn = bag().getEquipDataByType(info->type);
    // Quality 3 or forging is enough by itself, so scores are worked out just for the rest. With
    // nothing worn, any score above 0 wins.
    return info->quality >= 3 || EquipController::isEquipForged(item) ||
        EquipController::getRealScore(item.bid, &item) > (worn ? EquipController::getRealScore(worn->bid, worn) : 0);
}

void sell(const BagItem& item) {
    // Captures the id and not the item, as the reference may no longer hold when the dialog is
    // answered.
    const auto sale = [id = item.id] { bag().c10538({{id, bag().getBagItemNumById(id)}}); };  // as many as there are by then
    if (isPrecious(item)) SysDialogNewBox::show({.msgId = kPrecious, .callback = sale});
    else sale();
}

// Tries the ways of using an item in turn, and the first that fits ends it: gold cost, link,
// wedding item, own window, and last a request to the server. All but the last need just the bid,
// so they also work from tips without a held item.
void use(const ItemTips& tips) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(tips.bid);
    if (!info) return;
    // Without a held item the window gets a bare record that carries the bid alone.
    if (info->effect["cost_gold"])
        return static_cast<void>(UIManager::loadUILayer(kGoldCost, Args(tips.item.value_or(BagItem{.bid = tips.bid}))));
    if (const Value& url = info->effect["openUrl"]) {
        const auto& way = url.items();
        // The first entry is the window and the rest are its tags: a list of 12, 3, 4 gives
        // layerId 12 and tag 3, 4. The begin moves on by one only if the list has entries, so it
        // cannot pass the end.
        return GameLinkUtil::link(Value::map({{"layerId", url.at(0)}, {"tag", Value::list({way.begin() + !way.empty(), way.end()})}}));
    }
    if (info->type == kWeddingItem)
        return SceneController::getInstance().sceneMode == GameConfig::SceneMode::marry ? MarryController::getInstance().c13023(tips.bid)
                                                                                        : Message::showMsg("只能在婚礼中使用");
    if (ItemConfig::getItemUseType(tips.bid) == ItemConfig::UseType::OpenUI) {
        if (!GameLinkUtil::isOpen(info->popDef)) return Message::showMsg(Language::get("common", 2));
        const Value& way = info->popDef.at(0);
        // A configured window is opened directly, with its tab and the item's bid. Without one the
        // whole popDef goes through link().
        if (const int window = way["layerId"].toInt()) return void(UIManager::loadUILayer(window, GameLinkUtil::tabOf(way), tips.bid));
        return GameLinkUtil::link(info->popDef);
    }
    // From here on the request names an item by its id, so a held one is needed.
    if (!tips.item) return;
    const std::function<void(int64_t)> send = [id = tips.item->id](int64_t count) { bag().c10510("bag", id, count); };
    // Several of an item that can be used in batches bring up the count window. In all other cases
    // one is used, even if more are held.
    if (tips.item->quantity > 1 && ItemConfig::hasUseType(tips.bid, ItemConfig::UseType::Batch))
        UIManager::loadUILayer(kCountChoose, Args(*tips.item, send, kUse));
    else send(1);
}

// The chosen count goes out as c10503. The store does not change here, and the answer s10503 shows
// a message just on refusal.
void split(const BagItem& item) {
    const std::function<void(int64_t)> send = [id = item.id](int64_t count) { bag().c10503("bag", id, count); };
    UIManager::loadUILayer(kCountChoose, Args(item, send, kSplit));
}

}  // namespace

// A value of 1 asks for the fact and 0 for its opposite, as the bool is compared with the number.
// NumLimit asks for at least two items with 1 and exactly one with 0. In Expired and FairyEquiped
// a value above 1 lets every item pass. The store buttons below merely ask the server, and the
// items move when s10514 answers.
TIPS_CONDITION(Bind, [](const BagItem& item, int value) { return item.bind == value; })
TIPS_CONDITION(NumLimit, [](const BagItem& item, int value) { return value ? item.quantity > 1 : item.quantity == 1; })
TIPS_CONDITION(OwnItem, [](const ItemTips& tips, int value) { return (bag().getBagItemNumByBid(tips.bid) > 0) == value; })
TIPS_CONDITION(Expired, [](const BagItem& item, int value) { return value > 1 || (item.expire_ts < GM::getCurServerTime()) == value; })
TIPS_CONDITION(canSell, [](const ItemTips& tips, int value) { return ItemConfig::isCanSell(tips.bid) == value; })
TIPS_CONDITION(FairyEquiped, [](const BagItem& item, int value) { return value > 1 || (item.id == 0) == value; })

TIPS_BUTTON(UseItem, use)
TIPS_BUTTON(Sale, sell)
TIPS_BUTTON(Split, split)
TIPS_BUTTON(Storage, [](const BagItem& item) { bag().c10514("bag", "store", {item.id}); })
TIPS_BUTTON(Bag, [](const BagItem& item) { bag().c10514("store", "bag", {item.id}); })
TIPS_BUTTON(equipDrawToBag, [](const BagItem& item) { bag().c10514("box", "bag", {item.id}); })
TIPS_BUTTON(itemDrawToBag, [](const BagItem& item) { bag().c10514("peak_box", "bag", {item.id}); })
