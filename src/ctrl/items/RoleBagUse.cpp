// Using and wearing items, and what the bag does by itself.
#include "bag.pb.h"
#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"

namespace {

constexpr int kSaleSetting = 20;
constexpr int kWing = 130, kLevelGift = 617;
constexpr int kHighLevel = 250;  // from here on only better pieces are worth a word
constexpr int64_t kMostHangUp = 72'000;  // seconds that cards can add up to
constexpr int kAskGems = 31113, kAskExpBuff = 31115, kAskHangUp = 31116, kAskRunes = 38102;
// showBagRed sends kBagRed, while the handler for red tips answers to kDecorationRed alone. Were
// they the same, it would set itself off again.
constexpr int kBagRed = 101, kDecorationRed = 198, kBetterEquip = 6;
constexpr int kRuneWindow = 131, kResolveTab = 2, kQuickUse = 9;
constexpr double kAfterLevelUp = 2;

bool isExpBuff(int bid) { return bid >= 200301 && bid <= 200303; }
// An unknown buff has level 0, which askExpBuff takes as no buff running.
int levOfBuff(int bid) {
    const BuffRow* buff = BuffConfig::getBuffByBid(bid);
    return buff ? buff->lev : 0;
}

}  // namespace

// Registers the answers to use requests and the events that set off checks. Uses by hand come back
// as s10510 and automatic ones as s10560, and on success both end in used().
void RoleBagController::followUse() {
    on([this](const msg::s10510& d) {
        // The server's own words are all that tells of this one.
        if (d.msg() == "符文背包空间不足")
            SysDialogNewBox::show({.msgId = kAskRunes, .callback = [] { UIManager::loadUILayer(kRuneWindow, Tag{kResolveTab}); }});
        else Message::showMsg(d.msg());
        // A refusal ends here with its message shown. What follows is for a successful use.
        if (!d.code()) return;
        if (const std::string told = ItemConfig::getUseDesc(d.item_bid()); !told.empty()) Message::showMsg(told);
        used(d, d.item_bid());
        // Offers another go while the bag still counts some of this item, unless the quick-use
        // window is already open.
        if (ItemConfig::isEffectItem(d.item_bid()) && getBagItemNumByBid(d.item_bid()) && !UIManager::getRunningUILayer(kQuickUse))
            UIManager::loadUILayer(kQuickUse, d.item_bid(), 1, GameConfig::ItemUseType::OverlayOnce);  // the next is one tap away
    });
    on([this](const msg::s10560& d) {
        Message::showMsg(d.msg());
        if (d.code()) used(d, d.item_bid());
    });
    on([](const msg::s10570& d) { Message::showMsg(d.msg()); });
    on([](const msg::s10571& d) {
        if (!d.code()) Message::showMsg(d.msg());
        else EventManager::dispatch(EVENT_USED_MEDICINE, static_cast<int64_t>(d.cd_end()));
    });
    on([this](const msg::s10595& d) {
        // Overwrites the counts of the items named and leaves the others, which is why midnight
        // clears the map before asking for new ones.
        for (const msg::ItemUses& uses : d.item_used_list()) itemUseCounts[uses.item_bid()] = uses.used_num();
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        itemUseCounts.clear();
        c10595();
    });
    // The end of the chain that checkRedWithBag starts: many changes, one delayed event, one
    // check.
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &RoleBagController::checkBag);
    on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
        if (tips.id == kDecorationRed) showBagRed();
    });
    on(EVENT_ROLE_LEVEL_UP, [this] {
        // Several levels gained while the timer is pending lead to one check, which offers the
        // level gifts held by then.
        if (!levelUp_)
            levelUp_ = after(kAfterLevelUp, [this] {
                if (auto* tips = ItemUseTips::get())
                    for (const BagItem* item : getBagByType(kLevelGift)) tips->checkItemUse(*item);
            });
    });
}

// Common end of both kinds of use: first the event with the bid, then the message itself, then the
// guide if there is one.
void RoleBagController::used(const google::protobuf::Message& message, int bid) {
    EventManager::dispatch(EVENT_USED_ITEM, bid);
    tell(message);
    if (auto* guide = GuideService::get()) guide->checkGuideTrigger(GameConfig::GuideTriggerType::EquipItem, bid);
}

// --- By itself

void RoleBagController::gained(const BagItem& item, std::vector<Sale>& sales, std::vector<BagItem>& good, std::vector<Sale>& uses) const {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    // An item without a config row goes into none of the lists.
    if (!info.bid) return;
    const bool isEquip = ItemConfig::isEquipItem(item.bid);
    // The three lists are filled independently, so one item can be in more than one. Automatic use
    // takes the whole quantity.
    if (ItemConfig::isAutoUse(item.bid)) uses.push_back({item.id, item.quantity});
    // At level 249 quality 2 is enough, from 250 on it takes 3.
    if ((isEquip || info.type == kWing) && info.quality >= (RoleController::getInstance().roleBaseVo.lev < kHighLevel ? 2 : 3))
        good.push_back(item);
    // Needs the player's setting, and spares rings and necklaces. A piece whose conditions are not
    // met is sold without comparing it, so the result 2 of isBadEquip does not matter here.
    if (Hooks::isSetOn(kSaleSetting) && isEquip && ItemConfig::qualityIsBlue(item.bid) && !ItemConfig::isRingOrNecklace(item.bid) &&
        (!EquipController::equipCondtionMatch(&info) || isBadEquip(item) <= 0))
        sales.push_back({item.id, item.quantity});
}

void RoleBagController::showBagRed() const {
    // A full bag comes before the decoration and brings its own text. Otherwise the same tip is
    // sent with the state of the decoration, which also clears it when none is due.
    if (isBagFull()) EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = kBagRed, .state = true, .text = Language::get("rolebag", 15)});
    else EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = kBagRed, .state = Hooks::isDecorationDue()});
}

// Gathers the costly checks, among them a comparison of worn pieces with those in the bag, which
// is why it hangs on the delayed event and not on each change.
void RoleBagController::checkBag() {
    showBagRed();
    EquipController::getInstance().checkEquipDrawFirst();
    ForceUpController::getInstance().setIdList(kBetterEquip, hasBetterEquip());
}

// --- What may be used

bool RoleBagController::isItemDue(const BagItem& item) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    // An expiry time on the item itself replaces both configured dates, and its begin is then 0.
    const int64_t begin = item.expire_ts > 0 ? 0 : info.beginDate, end = item.expire_ts > 0 ? item.expire_ts : info.endDate,
                  now = GM::getCurServerTime();
    // With neither date set a known item does not fall due, while one without a config row always
    // is. The end still counts as valid: with expire_ts 1000 the item is good at 1000 and due at
    // 1001. Before its begin it is due as well.
    return !info.bid || ((begin || end) && (now < begin || now > end));
}

bool RoleBagController::canUseItem(const BagItem& item) const {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    // The required level itself is enough, so an item for level 50 can be used at 50.
    return EquipController::isEquipCareerMatchEx(&info) && info.condition.lv <= RoleController::getInstance().roleBaseVo.lev &&
        !isItemDue(item);
}

// --- Using and wearing

void RoleBagController::askExpBuff(int64_t id, std::function<void()> use) {
    const BagItem* item = getDataById(id);
    // An item that is not found gives 0, which is no experience buff, so the request goes out
    // without a question.
    const int gives = item ? ItemConfig::infoOf(item->bid).effect["exp_buff"].toInt() : 0;
    int running = 0;
    // Of several running experience buffs the highest level counts.
    for (const Buff& buff : RoleController::getInstance().roleOtherVo.buffs)
        if (isExpBuff(buff.bid)) running = std::max(running, levOfBuff(buff.bid));
    // With level 2 running, an item of level 2 is used at once, one of level 1 is turned down with
    // a message, and one of level 3 asks first.
    if (!isExpBuff(gives) || !running || levOfBuff(gives) == running) return use();
    if (levOfBuff(gives) < running) return Message::showMsg(Language::get("itemtips", 47));
    SysDialogNewBox::show({.msgId = kAskExpBuff, .callback = std::move(use)});
}

void RoleBagController::c10510(const std::string& bagCode, int64_t id, int64_t num) {
    // Captures by value, the bag code included, because a dialog may call it long after this
    // method has returned.
    const auto use = [=] { Neter::send<msg::c10510>([&](auto& r) { r.set_bag_code(bagCode), r.set_item_id(id), r.set_use_num(num); }); };
    const BagItem* item = getDataById(id);
    const int64_t more = item ? ItemConfig::infoOf(item->bid).effect["autobot"].toInt64() : 0;  // seconds of a hang-up card
    // Items that add no hang-up time go on to the question about experience buffs.
    if (!more) return askExpBuff(id, use);
    const int64_t now = std::max<int64_t>(RoleController::getInstance().offLineLeftTime, 0), then = now + more * num;
    // Asks when this use would cross the limit, counted in whole minutes. From 70000 seconds a
    // card of 3600 leads to 73600, cut to 73560, which is over 72000. A total of 72059 is cut to
    // 72000 and passes unasked, as does any use once the limit is reached.
    if (now < kMostHangUp && then - then % 60 > kMostHangUp) SysDialogNewBox::show({.msgId = kAskHangUp, .callback = use});
    else use();
}

// Asks about experience buffs as c10510 does, but not about the hang-up limit. The handler of
// s10500 sends the automatic uses through here.
void RoleBagController::c10560(const std::string& bagCode, int64_t id, int64_t num) {
    askExpBuff(id, [=] { Neter::send<msg::c10560>([&](auto& r) { r.set_bag_code(bagCode), r.set_item_id(id), r.set_use_num(num); }); });
}

void RoleBagController::c10527(int64_t id, int toPos) {
    // A negative position goes out as 0.
    const auto wear = [=] { Neter::send<msg::c10527>([&](auto& r) { r.set_bag_item_id(id), r.set_to_pos(std::max(0, toPos)); }); };
    const BagItem* item = getDataById(id);
    // The question about gems needs a definite position and a held item. Without either the
    // request is sent straight away.
    if (toPos >= 0 && item && EquipController::checkMoreGemHole(item->bid, toPos))
        SysDialogNewBox::show({.msgId = kAskGems, .callback = wear});
    else wear();
}
