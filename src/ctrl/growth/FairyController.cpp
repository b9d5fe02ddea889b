/*
 * Tracks which fairy accompanies the role and until when, and reacts to a change with an event, a
 * spoken line and a renewal tip. Only s10583 changes that state; the answers s10582 and s10584
 * merely show their message. The entries at the end let item tips test for an expired fairy, open
 * the renewal window and take the fairy off.
 */
#include "ctrl/growth/FairyController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/figure/Role.h"
#include "core/figure/Sprite.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/NewTipsManager.h"
#include "fairy.pb.h"

namespace {

constexpr int kRenewal = 355, kRenewalTip = 30;

// An expire_ts of 0 means no end. The comparison is strict: an item with 1000 is not over at 1000,
// but is at 1001.
bool isOver(const BagItem& item) { return item.expire_ts > 0 && item.expire_ts < GM::getCurServerTime(); }

}  // namespace

FairyController::FairyController() {
    on(&FairyController::s10583);
    const auto tell = [](const auto& d) {
        if (!d.msg().empty()) Message::showMsg(d.msg());
    };
    on([tell](const msg::s10582& d) { tell(d); });
    on([tell](const msg::s10584& d) { tell(d); });
    // The hook reads the fields when it is called, so it gives the current fairy without being
    // provided again.
    Hooks::wornFairy.provide(*this, [this] { return WornFairy{_curFairy, _curFairyTime}; });
}

const Value& FairyController::getFairy(int id) { return GetConfig("fairy")["data"][id]; }

void FairyController::s10583(const msg::s10583& d) {
    // Must be worked out before the fields below are overwritten. The first answer only tells what
    // was already worn, so it is not new: 3 as the first answer is silent, while 0 and then 3
    // makes the fairy speak.
    const bool isNew = isKnown_ && d.fairy() && d.fairy() != _curFairy;
    isKnown_ = true;
    _curFairy = d.fairy(), _curFairyTime = d.expire_ts();
    EventManager::dispatch(EVENT_FAIRY_UPDATE);
    // The role or its figure may not exist yet when the answer comes; the line is then skipped.
    Sprite* figure = GetRole() ? GetRole()->getSprite<Sprite>() : nullptr;
    if (isNew && figure && !getCurFairy()["talk"].text().empty()) figure->showDialogue();
    // The tip appears only if the due item is still in the bag. Otherwise it is removed, but only
    // once a fairy is worn; with neither, an existing tip stays.
    if (const BagItem* due = RoleBagController::getInstance().getDataById(d.due_item()))
        NewTipsManager::getInstance().addTips(kRenewalTip,
            {.uiId = kRenewal, .args = Args(due->id), .custom = {.icon = ResPathManager::getItemImageByBid(due->bid)}, .item = due->id});
    else if (_curFairy) NewTipsManager::getInstance().removeTips(kRenewalTip);
}

void FairyController::c10582(int64_t itemId) {
    Neter::send<msg::c10582>([&](auto& r) { r.set_item_id(itemId); });
}
void FairyController::c10583() { Neter::send<msg::c10583>(); }
void FairyController::c10584() { Neter::send<msg::c10584>(); }

CONTROLLER(FairyController)
OPENING(FairyController, c10583)

TIPS_CONDITION(fairyOver, [](const BagItem& item, int value) { return isOver(item) == value; })
TIPS_BUTTON(FairyRenewal, [](const BagItem& item) { UIManager::loadUILayer(kRenewal, item.id); })
TIPS_BUTTON(FairyTakeOff, [](const ItemTips&) { FairyController::getInstance().c10584(); })
