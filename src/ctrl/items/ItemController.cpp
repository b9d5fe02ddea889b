/*
 * Passes the server's replies about boxes, gift choices and draws on to windows, events and the
 * chat, and sends the matching requests. Replies are handled as they come, and apart from
 * drawItem_, read once from the configuration, no state is kept here. Changes to the bag or to the
 * daily marks lead to checkRedTips, which works out the red tip of the draw afresh each time.
 */
#include "ctrl/items/ItemController.h"

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/BoxResults.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Format.h"
#include "item.pb.h"

namespace {

constexpr int kDrawBag = 436, kDrawResults = 437;
constexpr int kPeakDraw = 183, kPeakDrawRed = 141, kDailyLevel = 350, kChatKind = 12;

}  // namespace

ItemController::ItemController() : drawItem_(GetConfig("peakDraw")["confData"]["consume_item_bid"].toInt()) {
    on([](const msg::s10513& d) {
        BoxResults results{.boxBid = d.item_bid()};
        for (const msg::BagItem& item : d.items()) results.items.push_back(BagItem::of(item));
        results.show();
    });
    on([](const msg::s10585& d) { EventManager::dispatch(EVENT_EQUIP_RANK_ITEMS, d); });
    on([](const msg::s10586& d) {
        // Only a failure is told here; a success passes without a text.
        if (!d.code()) Message::showMsg(d.msg());
    });
    on([](const msg::s10587& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        // A results layer that is already running gets the new draw from this event alone. One
        // that has to be loaded below gets the message as its argument instead.
        EventManager::dispatch(EVNET_ITEM_DRAW_ITEMS, d);
        if (!UIManager::getRunningUILayer(kDrawBag)) UIManager::loadUILayer(kDrawBag);
        if (!UIManager::getRunningUILayer(kDrawResults)) UIManager::loadUILayer(kDrawResults, d);
    });
    on([](const msg::s10588& d) { EventManager::dispatch(EVENT_ITEM_DRAW_ALL_RECORD, d); });
    on([](const msg::s10589& d) { EventManager::dispatch(EVENT_ITEM_DRAW_OWN_RECORD, d); });
    on(&ItemController::s10591);
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &ItemController::checkRedTips);
    on(EVENT_DAILY_RED_UPDATE, &ItemController::checkRedTips);
}

void ItemController::checkRedTips() {
    if (!Hooks::isFunctionOpenById(kPeakDraw)) return;
    // Either reason lights the tip: the first opening of the day from level 350 on, or a draw item
    // in the bag at whatever level. At level 349 with no such item it is off, with one it is on.
    const bool isNewToday = Hooks::roleLevel() >= kDailyLevel && Hooks::isDailyFirstOpen(GameConfig::DailyRedIds::TopEquipDraw);
    EventManager::dispatch(
        EVENT_MAINUI_RED_TIPS, {kPeakDrawRed, isNewToday || RoleBagController::getInstance().getBagItemNumByBid(drawItem_) > 0});
}

// A line in the chat for each piece, with a link that shows it.
void ItemController::s10591(const msg::s10591& d) {
    auto* chat = SystemChat::get();
    if (!chat) return;
    // The name goes into markup, so it is escaped first; otherwise characters in it could be read
    // as tags.
    const std::string player = fill("<font color='#86DAF8'>%s</font>", escapeMarkup(d.name()));
    for (const msg::DrawnItem& item : d.list()) {
        const ItemInfoVo& info = ItemConfig::infoOf(item.item_bid());
        std::string legends, name = info.name;
        // Each id is followed by a comma, the last one too: 7 and 9 give "7,9,", and no ids leave
        // the brackets in the link empty.
        for (int id : item.chuanqi_ids()) legends += std::to_string(id) + ",";
        if (EquipController::isEquipmentItem(info.bid)) name += fill(Language::get("equip", 37), item.eqm_bscore());
        // The arguments must keep the order of the format, with the score filling two fields in a
        // row. For equipment the visible name already carries the score as well.
        const std::string link = fill("<a href='5|%d|%d|%d|[%s]|%s|%s'><font color='#%s'>%s</font></a>", item.item_bid(), item.bind(),
            item.chuanqi_star(), legends, item.eqm_bscore(), item.eqm_bscore(), GameConfig::ColorMap::itemEx(info.quality), name);
        // Type 1 takes text 3, every other type text 4.
        chat->s11011(kChatKind, fill(Language::get("itemdraw", 2), player, Language::get("itemdraw", d.type() == 1 ? 3 : 4), link));
    }
}

void ItemController::c10555(int giftBid, int seq) {
    Neter::send<msg::c10555>([&](auto& r) { r.set_num(1), r.set_gift_bid(giftBid), r.set_seq(seq); });
}
void ItemController::c10585(int64_t itemId) {
    Neter::send<msg::c10585>([&](auto& r) { r.set_item_id(itemId); });
}
void ItemController::c10586(int64_t itemId, int choiceBid) {
    Neter::send<msg::c10586>([&](auto& r) { r.set_item_id(itemId), r.set_choice_item_bid(choiceBid); });
}
void ItemController::c10587(int type, bool isFixGold) {
    Neter::send<msg::c10587>([&](auto& r) { r.set_type(type), r.set_is_fix_gold(isFixGold); });
}
void ItemController::c10588() { Neter::send<msg::c10588>(); }
void ItemController::c10589() { Neter::send<msg::c10589>(); }

CONTROLLER(ItemController)
