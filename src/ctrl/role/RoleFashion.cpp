// Fashions: which are activated and worn, and whether the bag holds something for one.
#include "core/config/GameConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/item/ItemTips.h"
#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "role.pb.h"

namespace {

// Keeps the fashion records as the server tells them and works out from them and the bag whether
// the red dot is due. The requests only send: the records change when s11341 or s11340 arrives.
// Bag events and new activations both end in onRoleBagUpdate, which refreshes the role button too.
// The conditions and buttons for item tips at the end read the same records and send the same
// requests.
constexpr int kFashionItem = 450, kRoleWindow = 308, kFashionTab = 2;

}  // namespace

void RoleController::followFashion() {
    on(&RoleController::s11341);
    on([this](const msg::s11340& d) { fashionHide = d.is_hide(); });
    on(EVENT_ROLE_BAG_CHANGE, &RoleController::onRoleBagUpdate);
    on(EVENT_ROLE_BAG_INIT, &RoleController::onRoleBagUpdate);
}

void RoleController::s11341(const msg::s11341& d) {
    enum Code { All = 0, Activated = 1, Level = 2, Worn = 3 };
    // Only the full list replaces the counts. An activation message is merged, so fashions it does
    // not name keep theirs.
    if (d.code() == All) activeFashionLs.clear();
    if (d.code() == All || d.code() == Activated)
        for (const msg::FashionNum& fashion : d.list()) {
            activeFashionLs[fashion.id()] = fashion.num();
            // A count of 1 outside the full list means a first activation. A count of 2 is stored,
            // but the fashion is not put on again, and the full list puts nothing on.
            if (d.code() == All || fashion.num() != 1) continue;
            // This only asks. wearFashionLs follows with a later message that carries what is
            // worn.
            c11343(fashion.id(), PutOn);  // new clothes are worn at once
            EventManager::dispatch(EVENT_ROLE_FASHION_ACT);
        }
    if (d.code() == All || d.code() == Level) fashionLev = d.lev(), fashionExp = d.exp();
    // The whole set is replaced, so an empty list means that nothing is worn.
    if (d.code() == All || d.code() == Worn) wearFashionLs = {d.wear().begin(), d.wear().end()};
    if (d.code() == All) fashionHide = d.is_hide();
    // The counts decide whether an item in the bag is still of use, so the red dot is tested
    // again. Level and worn clothes have no part in that test.
    if (d.code() == All || d.code() == Activated) onRoleBagUpdate();
    // Sent last, so that listeners find the fields already updated.
    EventManager::dispatch(EVENT_ROLE_FASHION_UPDATE, d);
}

int RoleController::getFashionNum(int fashionId) const {
    // A lookup with find adds no entry for an unknown fashion, which operator[] would do.
    const auto found = activeFashionLs.find(fashionId);
    return found == activeFashionLs.end() ? 0 : found->second;
}

bool RoleController::getFashionRedPoint(int fashionType) const {
    return std::ranges::any_of(RoleBagController::getInstance().getBagByType(kFashionItem), [&](const BagItem* held) {
        const FashionRow* fashion = RoleFashionConfig::getFashionByItem(held->bid);
        if (!fashion || (fashionType && fashion->type != fashionType)) return false;
        // A row with career 0 fits every career. With a maxNum of 3, an item still counts after 2
        // activations and no longer after the third.
        return (!fashion->career || fashion->career == roleBaseVo.career) && getFashionNum(fashion->id) < fashion->maxNum;
    });
}

void RoleController::onRoleBagUpdate() {
    // The field is set before the update, so that a test reading it for the role button sees the
    // new answer.
    fashionRedPoint = getFashionRedPoint();
    updateRoleRedPoint();
    EventManager::dispatch(EVENT_BAG_FASHION_UPDATE, fashionRedPoint);
}

void RoleController::c11340(bool hides) {
    Neter::send<msg::c11340>([&](auto& r) { r.set_is_hide(hides); });
}

void RoleController::c11341() { Neter::send<msg::c11341>(); }

void RoleController::c11342(int itemBid, int itemNum) {
    Neter::send<msg::c11342>([&](auto& r) {
        r.set_item_bid(itemBid);
        r.set_item_num(itemNum);
    });
}

void RoleController::c11343(int fashionId, int operType) {
    Neter::send<msg::c11343>([&](auto& r) {
        r.set_id(fashionId);
        r.set_type(operType);
    });
}

void RoleController::c11344(const std::vector<int64_t>& idList) {
    Neter::send<msg::c11344>([&](auto& r) { r.mutable_id()->Add(idList.begin(), idList.end()); });
}

// --- In the tips of fashion items

namespace {

RoleController& role() { return RoleController::getInstance(); }
int fashionOf(const ItemTips& tips) {
    const FashionRow* fashion = RoleFashionConfig::getFashionByItem(tips.bid);
    return fashion ? fashion->id : 0;
}

}  // namespace

// 0: not activated yet; 1, 2: activated, but not to the full; 3: either; 4: to the full.
TIPS_CONDITION(ActivateFasion, [](const ItemTips& tips, int value) {
    const int fashion = fashionOf(tips), most = RoleFashionConfig::getMaxActivateNum(fashion), now = role().getFashionNum(fashion);
    // An item that belongs to no fashion meets none of the values.
    if (!fashion) return false;
    if (!now) return value == 0 || value == 3;
    // With a maximum of 3, a count of 2 meets the values 1, 2 and 3, and a count of 3 meets only
    // 4.
    return now < most ? value >= 1 && value <= 3 : now == most && value == 4;
})
TIPS_CONDITION(EquipedFashion, [](const ItemTips& tips, int value) { return role().wearFashionLs.contains(fashionOf(tips)) == value; })
TIPS_BUTTON(WearFashion, [](const ItemTips& tips) {
    if (const int fashion = fashionOf(tips)) role().c11343(fashion, RoleController::PutOn);
})
TIPS_BUTTON(TakeOffFashion, [](const ItemTips& tips) {
    if (const int fashion = fashionOf(tips)) role().c11343(fashion, RoleController::TakeOff);
})
TIPS_BUTTON(ActivateFashion, [](const ItemTips& tips) {
    // The role window is loaded first when it is not running; the activation layer is added in
    // either case.
    if (!UIManager::getRunningUILayer(kRoleWindow)) UIManager::loadUILayer(kRoleWindow, Tag{kFashionTab}, tips.bid);
    UIManager::addTipLayer(UIer::create("rolenew.RoleDressActivate", Args(tips.bid)), GameConfig::UILevel::UI_POP);
})
