/*
 * Offers the player small panels about items, equipment, a full bag, pools, activities and the
 * map, each with an action behind it. The checks run on events or when an item comes, and decide
 * whether there is something to offer; addTips then builds the panel and files it in tips_ by kind
 * and key. showNext lets one panel be seen and hides the rest, so it runs after a panel is added,
 * removed or answered. Actions about an item keep its id and look it up again, because the answer
 * may come long after the offer.
 */
#include "ctrl/start/NewTipsManager.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/EquipConfig.h"
#include "core/config/HpMpConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/config/ShopConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/GuideManager.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Logger.h"
#include "role.pb.h"

using GameConfig::BagCode::Bag, GameConfig::UILevel::UI_POP;

namespace {

// addTips looks up the row of getQuickTips by these numbers, and the row sets the levels for the
// tip, so they have to match that table.
enum Kind {
    BagFull = 1,
    OffLine = 3,
    Activity = 5,
    UseItem = 8,
    CompareEquip = 9,
    WearEquip = 10,
    Fashion = 11,
    HpPool = 12,
    MpPool = 13,
    BetterFairy = 18,
    MapFairy = 19,
    MapFairyShop = 20,
    PetImage = 21,
    CallBoss = 22
};
constexpr int kRide = 58, kShop = 70, kRune = 131, kRole = 308, kBag = 311, kSellAll = 351, kPools = 362, kPet = 366, kCountChoose = 377,
              kVipExperience = 422, kWing = 434, kGoldCost = 474,
              kGiftChoose = 538;  // windows
constexpr int kHangUpCard = 22690, kHangUpCardEx = 22694, kVipCard = 34130, kOpensItself = 35009, kSkillBook = 22618, kHeartLock = 23351,
              kRideItem = 21101;
constexpr int kMountType = 120, kChoiceGift = 665;  // item types
constexpr int kFewCells = 3, kOffLineLev = 70, kPoolLev = 60, kBuysPotions = 19, kNormalActivity = 2;
constexpr double kBagFullPause = 60, kPoolInterval = 10;
constexpr int64_t kHour = 3600;

RoleBagController& bag() { return RoleBagController::getInstance(); }
RoleController& role() { return RoleController::getInstance(); }
bool isEquipKind(int kind) { return kind == CompareEquip || kind == WearEquip; }

const BagItem* fresh(int bid) {  // one that has not run out
    // The result is nullptr both when none is held and when all of them have run out.
    const auto held = bag().getBagItemsByBid(bid);
    const auto found = std::ranges::find_if_not(held, [](const BagItem* item) { return RoleBagController::isItemDue(*item); });
    return found == held.end() ? nullptr : *found;
}
std::function<void()> useOne(int64_t id) {
    // The count is asked when the tip is answered, since the item may have been used up meanwhile.
    return [id] {
        if (bag().getBagItemNumById(id)) bag().c10510(Bag, id);
        else Logger::debug("an offered item is gone:", id);
    };
}

// False while the window in which such an item is used opens later.
bool isUseOpen(int bid) {
    if (bid == kRideItem) return GameLinkUtil::isOpen(kRide, 1);
    if (ItemConfig::infoOf(bid).type == kMountType) return GameLinkUtil::isOpen(kRide, 2);
    if (ItemConfig::isWingItem(bid)) return GameLinkUtil::isOpen(kWing, 1);
    // An item that is not used through a window is open at any time; for UseType::OpenUI the
    // window decides.
    return ItemConfig::getItemUseType(bid) != ItemConfig::UseType::OpenUI || GameLinkUtil::isOpen(ItemConfig::infoOf(bid).popDef);
}

// How an item is used; nothing where no way leads there.
std::function<void()> wayToUse(const BagItem& item) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    const std::function<void(int64_t)> use = [id = item.id](int64_t count) { bag().c10510(Bag, id, count); };
    const auto open = [](int uiId, const Args& args = {}) -> std::function<void()> { return [=] { UIManager::loadUILayer(uiId, args); }; };
    // The first rule that fits decides, so single items and types have to stand before the general
    // ways below.
    if (item.bid == kHangUpCard || item.bid == kHangUpCardEx) {
        // A stack goes to a window that receives `use` to call with a count; a single card needs
        // no choice.
        if (item.quantity > 1) return open(kCountChoose, Args(item, use, 1));
        // Capturing by value copies the item itself, although the parameter is a reference, so the
        // quantity is that of the moment the closure was made. useItemById makes it and calls it
        // at once.
        return [=] { use(item.quantity); };
    }
    if (item.bid == kRideItem) return open(kRide);
    if (info.type == kMountType) return open(kRide, Args(Tag{2}, info.effect["mount"].toInt()));
    if (ItemConfig::isWingItem(item.bid)) {
        // An empty function tells checkItemUse to offer nothing, instead of a tip that leads
        // nowhere.
        if (!WingStars::get()) return {};
        return [bid = item.bid] { WingStars::get()->useStarUpItem(bid); };
    }
    if (info.type == kChoiceGift) return open(kGiftChoose, Args(item));
    if (ItemConfig::isEffectItem(item.bid)) return [=] { use(1); };
    if (ItemConfig::getItemUseType(item.bid) == ItemConfig::UseType::OpenUI) {
        const Value way = info.popDef.at(0);
        if (!GameLinkUtil::leadsAnywhere(way)) return {};
        return [way, bid = item.bid] { UIManager::loadUILayer(way["layerId"].toInt(), GameLinkUtil::tabOf(way), bid); };
    }
    if (info.effect["cost_gold"]) return open(kGoldCost, Args(item));
    if (info.effect["cost_item"]) return [=] { use(1); };
    if (const Value& window = info.effect["open_ui"]) return open(window.toInt(), Args(item.id));
    // With Batch a stack of 5 is used up in one go, otherwise one piece of it.
    return [=, all = ItemConfig::hasUseType(item.bid, ItemConfig::UseType::Batch)] { use(all ? item.quantity : 1); };
}

// --- Better equipment

// Against the worn piece: CompareEquip, WearEquip, or 0 when it is not better or would lose what forging has made of that one.
int compareNewEquip(const BagItem& item, const BagItem& worn, bool isWearable) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    // An equal score is not better, so a copy of the worn piece brings no tip.
    if (EquipController::getRealScore(item.bid, &item) <= EquipController::getRealScore(worn.bid, &worn) ||
        !EquipController::carriesOver(info, worn)) {
        Logger::debug("NewTipsManager:compareNewEquip获得装备评分低，不弹tips");
        return 0;
    }
    // WearEquip leads to checkCanWear straight from the tip, CompareEquip only opens the bag. Over
    // a worn piece of quality 2, a wearable one of quality 2 gives WearEquip at itemStage 3 and
    // CompareEquip at 4; over a worn quality of 3 it is CompareEquip in any case.
    if (!isWearable || ItemConfig::infoOf(worn.bid).quality >= 3) return CompareEquip;
    if (info.quality >= 2) return info.itemStage <= 3 ? WearEquip : CompareEquip;
    // A new piece below quality 2 is not offered for wearing when one of its type with quality 2
    // or more is found here.
    const BagItem* same = bag().getEquipDataByType(info.type, true);
    return same && ItemConfig::infoOf(same->bid).quality >= 2 ? CompareEquip : WearEquip;
}

int kindOfEquip(const BagItem& item) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    const bool isWearable = EquipController::equipCondtionMatch(&info), isRing = ItemConfig::isRing(item.bid);
    const BagItem* worn = bag().getEquipByPos(GameConfig::EquipTypePos(info.type));
    const BagItem* second = isRing ? bag().getEquipByPos(GameConfig::EquipPos::Ring2) : nullptr;
    // For anything but a ring second is null, so beyond this line worn is set and can be
    // dereferenced.
    if (!worn && !second) return isWearable ? WearEquip : 0;
    if (!isRing) return isWearable ? compareNewEquip(item, *worn, true) : 0;
    // One ring place is still free, so there is nothing to beat. A ring that cannot be worn yet is
    // still offered, as CompareEquip.
    if (!worn || !second) return isWearable ? WearEquip : CompareEquip;
    const auto score = [](const BagItem* ring) { return EquipController::getEquipScore(ring->bid, ring); };
    // The weaker ring is the one to beat: with 80 and 120 worn, the new one is measured against
    // the 80. getEquipScore picks that ring, and compareNewEquip then judges by getRealScore.
    return compareNewEquip(item, score(worn) < score(second) ? *worn : *second, isWearable);
}

}  // namespace

NewTipsManager::NewTipsManager() {
    ItemUseTips::provide(), QuickTipService::provide(), NewTips::provide();
    on(EVENT_ROLE_OFFLINE_LEFTTIME, [this](const msg::s10246& d) {
        // Only a message of type 0 counts. The flag is cleared with it, so later messages bring no
        // further check until init sets it again.
        if (!d.type() && std::exchange(awaitsOffLine_, false)) checkOffLine();
    });
    on(EVENT_ROLE_HP_MP_POOL, &NewTipsManager::checkHpMp);
    on(EVNET_ACTIVITY_ICON, &NewTipsManager::checkActivity);
    on(EVENT_ROLE_LEVEL_UP, &NewTipsManager::checkBetterEquip);
    on(EVENT_ROLE_CAREER_NAME_CHANGE, &NewTipsManager::checkBetterEquip);
    on(EVENT_ROLE_BAG_CHANGE, &NewTipsManager::checkEquipTips);
    on(EVENT_SCENE_MODE_CHANGE, &NewTipsManager::checkFairy);
    on(EVENT_GUIDE_END, &NewTipsManager::showNext);
}

void NewTipsManager::init() {
    // A pause left from before would hold back the tip about a full bag.
    TimerTool::remove(bagFullPause_);
    // checkBag needs both the role and the bag. It is tied to whatever is still missing and also
    // called directly below, in case both are there.
    if (!role().roleInit) on(EVENT_ROLE_INIT, &NewTipsManager::checkBag, true);
    if (!bag().roleBagInit) on(EVENT_ROLE_BAG_INIT, &NewTipsManager::checkBag, true);
    checkBag();
    // Below 0 the time is not known yet, and the check waits for EVENT_ROLE_OFFLINE_LEFTTIME.
    awaitsOffLine_ = role().offLineLeftTime < 0;
    if (!awaitsOffLine_) checkOffLine();
}

// --- The tips on the screen

void NewTipsManager::addTips(int kind, QuickTip tip) {
    const Value& row = MainUIConfig::getQuickTips(kind);
    const int lev = role().roleBaseVo.lev;
    // A tip that fails here is dropped, not kept for a later level.
    if (!GetMainUI() || !row || lev < row["levMin"].toInt() || lev > row["levMax"].toInt()) return;
    // An equipment tip that is still open stays as it is; for the other kinds the newer one takes
    // its place below.
    if (isEquipKind(kind) && isTipsOpen(kind, tip.key)) return;
    // Without a row isFunctionOpen tells whether the role's records are there. Before that
    // everything counts as closed, so the test of the window is left out rather than the tip lost.
    const bool isKnown = NewFunctionManager::getInstance().isFunctionOpen(nullptr);  // what is open; not yet while the game begins
    if (tip.uiId && isKnown && !GameLinkUtil::isOpen(tip.uiId, tip.args.tag().first())) return;
    // A uiId replaces any action given with it. This has to happen before `answer` copies the
    // action.
    if (tip.uiId) tip.action = [uiId = tip.uiId, args = tip.args] { UIManager::loadUILayer(uiId, args); };
    // Code 0 only dismisses the tip; any other code runs the action as well.
    const std::function<void(int)> answer = [this, action = tip.action](int code) {
        showNext();
        if (code && action) action();
    };
    auto panel = UIer::create("common.CommonQuickTips", Args(kind, answer, tip.custom));
    const Shown shown{kind, tip.key, tip.item, tip.custom.itemData.bid, Hooks::isQuickBuying() ? UI_POP + 1 : tip.z, panel.get()};
    const auto older = std::ranges::find_if(tips_, [&](const Shown& one) { return one.panel && one.kind == kind && one.key == tip.key; });
    // The newer tip takes over the entry of the older one and so keeps its turn. The entry is
    // exchanged before the old panel closes, so whatever the closing sets off already finds the
    // new panel.
    if (older == tips_.end()) tips_.push_back(shown);
    else std::exchange(*older, shown).panel->close();  // in its turn
    if (shown.z < UI_POP) GetMainUI()->screen().add(std::move(panel), shown.z);
    else GetMainUI()->addNode(std::move(panel), shown.z);
    showNext();
}

void NewTipsManager::removeTips(int kind, int64_t key, bool all) {
    const auto isMeant = [=](const Shown& tip) { return tip.panel && tip.kind == kind && (all || tip.key == key); };
    if (std::ranges::none_of(tips_, isMeant)) return;
    // A copy is walked, so that changes to tips_ while panels close do not disturb the loop.
    // isMeant tests the panel again for each one.
    for (const Shown& tip : std::vector(tips_))
        if (isMeant(tip)) tip.panel->close();
    showNext();
}

bool NewTipsManager::isTipsOpen(int kind, int64_t key) const {
    return std::ranges::any_of(tips_, [&](const Shown& tip) { return tip.panel && tip.kind == kind && tip.key == key; });
}

// Those over the windows go first.
void NewTipsManager::showNext() {
    // Has to come first, because the loop below uses each panel without a test.
    std::erase_if(tips_, [](const Shown& tip) { return !tip.panel; });
    // Of equal ones max_element gives the first: with z of 5, 9 and 9 the second tip is seen and
    // the third waits. For an empty list it gives the end, but then the loop that dereferences it
    // does not run.
    const auto next = std::ranges::max_element(tips_, {}, &Shown::z);
    // During a chapter's show or a guide all are hidden but none is lost; EVENT_GUIDE_END calls
    // this again.
    const bool isQuiet = ChapterController::getInstance().playChapterSkilling || GuideManager::isGuideStart();
    for (const Shown& tip : tips_) tip.panel->setVisible(&tip == &*next && !isQuiet);
}

void NewTipsManager::checkOpenUI(int uiId) {
    // Shown::z keeps its value, so the order in which showNext picks the tips does not change with
    // the move.
    for (const Shown& tip : tips_)
        if (tip.panel) tip.panel->moveTo(GetMainUI()->screen(), UI_POP - 1);  // what came before the window waits with the main screen
    // With the bag open its own tips are pointless; checkItemUse likewise offers nothing while
    // that window runs.
    if (uiId != kBag) return;
    removeTips(BagFull);
    for (int kind : {UseItem, CompareEquip, WearEquip}) removeTips(kind, 0, true);
}

// --- The bag, and the time away

void NewTipsManager::checkBag() {
    if (role().roleInit && bag().roleBagInit && bag().getBagLeftGridNum() <= kFewCells) addBagFullTips();
}

void NewTipsManager::addBagFullTips() {
    if (bagFullPause_ || isTipsOpen(BagFull)) return;
    // The timer does nothing at its end: while it runs, it marks that the tip came within the last
    // 60 seconds. It starts even if addTips drops the tip.
    bagFullPause_ = after(kBagFullPause, [] {});
    addTips(BagFull, {.action = [] {
        // The list is fetched at the tap, as the bag may have changed since the tip came.
        if (const auto poor = bag().getSellList(); !poor.empty()) UIManager::loadUILayer(kSellAll, poor);
        else UIManager::loadUILayer(kBag);
    }});
}

void NewTipsManager::checkOffLine() {
    // Both times are in seconds: with 3599 left the tip comes, with 3600 it does not.
    if (role().roleBaseVo.lev < kOffLineLev || role().offLineLeftTime >= kHour) return;
    addTips(OffLine, {.action = [] {
        if (const BagItem* card = bag().getBagItemByBid(kHangUpCard)) bag().c10510(Bag, card->id);
        else
            UIManager::loadUILayer(
                kShop, Tag{2}, QuickBuyConfig::getIdByBidAndSource(kHangUpCard, GameConfig::GoodsSource::Shop)["id"].toInt());
    }});
}

// --- Activities

void NewTipsManager::checkActivity(const std::vector<ActivityIcon>& activities) {
    enum Status { Ended = 0, Running = 3 };
    for (const ActivityIcon& activity : activities) {
        if (activity.id == GameConfig::ActivityIconId::callBoss) checkCallBoss();
        // An activity that has ended takes its open tip along. A status other than Ended and
        // Running changes nothing, and repeated news of a running one replaces its tip, since the
        // id is the key.
        if (activity.status == Ended) removeTips(Activity, activity.id);
        if (activity.status != Running) continue;
        const Value& row = MainUIConfig::getQuickTipLink(Activity, kNormalActivity, activity.id);
        if (!row) Logger::debug("右下角活动提示没有配置", activity.id);
        else if (row["actLv"].toInt() > role().roleBaseVo.lev) Logger::debug("等级限制，不弹活动进行中右下角提示", activity.id);
        else if (GameLinkUtil::leadsAnywhere(row["link"]))
            addTips(Activity,
                {.action = [link = row["link"]] { GameLinkUtil::link(link); },
                    .custom = {.title = row["actName"].text(), .icon = row["actIcon"].text()},
                    .key = activity.id});
    }
}

// --- What has come into the bag

void NewTipsManager::checkItemUse(const BagItem& item) {
    // Stands above the test for the bag, so this card opens its window even while the bag is open.
    if (item.bid == kVipCard) UIManager::loadUILayer(kVipExperience, item);
    if (UIManager::getRunningUILayer(kBag)) return;
    const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid);
    if (!info) return Logger::debug("NewTipsManager-checkItemUse获得物品无配置", item.bid);
    const RoleBaseVo& own = role().roleBaseVo;
    // A career of 0 in the table suits everyone.
    if (info->condition.career && info->condition.career != own.career) return;
    // Asked before the test of level and career_sub, so an item is presented even if the role
    // cannot use it yet.
    if (NewFunctionManager::getInstance().isExitInShowList(NewFunctionManager::ItemCame, item.bid)) {  // it will be presented
        if (bag().isBadEquip(item) == 1) bag().c10527(item.id);
        return;
    }
    if (info->condition.careerSub > own.career_sub || info->condition.lv > own.lev) return;
    if (RoleBagController::isItemDue(item)) return Logger::debug("NewTipsManager:checkItemUse获得物品已过期，不弹tips", item.bid);

    // With the item's id as key, more news of the same item replaces its tip, while two different
    // items each keep their own.
    QuickTip tip{.custom = {.itemData = item}, .key = item.id, .item = item.id};
    if (EquipController::isEquipmentItem(item.bid)) return checkEquip(item);
    if (const Value& fairy = GetConfig("fairy")["data"][info->effect["fairy"].toInt()]) {
        // Only a higher score than that of the worn fairy is worth a tip; an equal one is not.
        if (GetConfig("fairy")["data"][Hooks::wornFairy().id]["score"].toInt() >= fairy["score"].toInt()) return;
        tip.action = useOne(item.id);
        addTips(BetterFairy, tip);
    } else if (info->effect["fashion"]) {
        tip.uiId = kRole, tip.args = Args(Tag{2}, item.bid);
        addTips(Fashion, tip);
    } else if (ItemConfig::isOpenUseUi(item.bid)) {
        if (item.bid == kOpensItself) return bag().c10510(Bag, item.id);
        // useItemById asks both again at the tap, because either may have changed by then.
        if (!wayToUse(item) || !isUseOpen(item.bid)) return;
        // These lie above open windows, and showNext therefore picks them before the ones on the
        // main screen.
        const bool isOnTop = item.bid == kHangUpCardEx || item.bid == kHeartLock ||
            (item.bid == kSkillBook && UIManager::getRunningUILayer(kRune));
        tip.action = [this, id = item.id] { useItemById(id); };
        tip.z = isOnTop ? UI_POP + 1 : UI_POP - 1;
        addTips(UseItem, tip);
    } else if (ItemConfig::isPetImage(item.bid)) {
        tip.uiId = kPet, tip.args = Args(Tag{2});
        addTips(PetImage, tip);
    }
}

void NewTipsManager::cancelItemUse(const BagItem& item) {
    // Found by the item but removed by the tip's own key, for the two differ in some kinds: a tip
    // for the map's fairy has an item and no key.
    for (const Shown& tip : std::vector(tips_))
        if (tip.item == item.id) removeTips(tip.kind, tip.key);
}

void NewTipsManager::useItemById(int64_t id) {
    const BagItem* item = bag().getDataById(id);
    if (!item) return Logger::debug("NewTipsManager-useItemById使用时物品已经不存在", id);
    // The window may be closed at the tap even though it was open when the tip came, so the player
    // gets a message instead.
    if (!isUseOpen(item->bid)) return Message::showMsg(Language::get("common", 2));
    if (const auto use = wayToUse(*item)) use();
}

void NewTipsManager::checkEquip(const BagItem& item) {
    const int kind = kindOfEquip(item);
    // A new judgement ends the old one: the tip of the other kind goes, and with a kind of 0 both
    // go. One of the same kind stays, because addTips takes no second.
    for (int other : {CompareEquip, WearEquip})
        if (other != kind) removeTips(other, item.id);
    if (!kind) return;
    addTips(kind,
        {.action =
                [kind, id = item.id] {
                    const BagItem* held = bag().getDataById(id);
                    if (!held) return Logger::debug("an offered item is gone:", id);
                    // A copy, so that the steps below do not depend on the entry in the bag
                    // staying as it is.
                    const BagItem piece = *held;
                    if (kind == WearEquip) return EquipController::getInstance().checkCanWear(piece);
                    UIManager::loadUILayer(kBag);
                    if (EquipController::equipCondtionMatch(ItemConfig::getItemByBid(piece.bid)))
                        ItemTips{.bid = piece.bid, .item = piece, .uiId = kBag, .custom = {.compare = true}}.show();
                },
            .custom = {.itemData = item},
            .key = item.id,
            .item = item.id});
}

void NewTipsManager::checkBetterEquip() {
    // Runs again after a level or career change, when the verdict of kindOfEquip on a piece may
    // differ. Pieces already announced keep their tips.
    for (const BagItem* item : bag().getRoleBagEquip())
        if (bag().isBadEquip(*item) == 1) checkEquip(*item);
}

void NewTipsManager::checkEquipTips(const BagChange& change) {
    const auto placeOf = [](int bid) { return GameConfig::EquipTypePos(ItemConfig::infoOf(bid).type); };
    // Collects places and not items: putting on one piece can make the offer of another for the
    // same place pointless.
    std::set<int> changed;
    for (int bid : change.items) changed.insert(placeOf(bid));
    for (const Shown& tip : std::vector(tips_)) {
        if (!isEquipKind(tip.kind) || !changed.contains(placeOf(tip.bid))) continue;
        const auto held = bag().roleBagList.find(tip.key);
        // The key of an equipment tip is the item's id, so a piece that has left the bag takes its
        // tip along. One that is still there is judged again by checkEquip.
        if (held == bag().roleBagList.end()) removeTips(tip.kind, tip.key);
        else checkEquip(held->second);
    }
}

// --- HP and MP pools

void NewTipsManager::checkHpMp() {
    if (role().roleBaseVo.lev < kPoolLev) return;
    // Without the test for an open tip, the repeated check would build the same panel anew every
    // 10 seconds.
    if (role().leftHpPoolNum <= 0 && !isTipsOpen(HpPool)) checkPool(RoleController::HpPool);
    if (role().leftMpPoolNum <= 0 && !isTipsOpen(MpPool)) checkPool(RoleController::MpPool);
    // The first call at level 60 or above starts the repetition; later calls find pools_ set and
    // start no second one.
    if (!pools_) pools_ = every(kPoolInterval, [this](double) { checkHpMp(); });
}

void NewTipsManager::checkDeleteBuff(const std::vector<int>& buffs) {
    if (role().roleBaseVo.lev < kPoolLev) return;
    // The end of the buff is reason enough here, so neither the pool's remainder nor an open tip
    // is looked at; checkPool still compares the current HP or MP.
    for (int buff : buffs) {
        if (buff == GameConfig::BuffBidConst::Hp) checkPool(RoleController::HpPool);
        if (buff == GameConfig::BuffBidConst::Mp) checkPool(RoleController::MpPool);
    }
}

void NewTipsManager::checkPool(int pool) {
    const bool isHp = pool == RoleController::HpPool;
    const RoleInfoVo& info = role().roleInfoVo;
    const int64_t left = isHp ? info.hp : info.mp, most = isHp ? info.hp_max : info.mp_max;
    // Compares percentages without a division that would round: at a rate of 40, 399 of 1000 gives
    // 39900 against 40000 and goes on, while 400 stops here. As long as value and maximum are both
    // 0 the sides are equal, and nothing happens.
    if (left * 100 >= most * (isHp ? role().roleOtherVo.hp_pool_rate : role().roleOtherVo.mp_pool_rate)) return;
    const Value& price = HpMpConfig::getConfigByLevType(role().roleBaseVo.lev, pool)["coin_bind"];
    // Buys by itself only with the setting on and enough coin_bind. Without a price in the table
    // the tip comes instead.
    if (price && Hooks::isSetOn(kBuysPotions) && role().roleAssetsVo.coin_bind >= price.toInt64()) role().c10552(pool, 1);
    else addTips(isHp ? HpPool : MpPool, {.uiId = kPools});
}

// --- What serves on this map

void NewTipsManager::checkFairy(const SceneModeChange& change) {
    checkCallBoss();
    if (change.lastMode < 0) return;
    const auto& fairies = GetConfig("fairy")["mapFairy"][SceneController::getInstance().sceneBid].items();
    const int worn = Hooks::wornFairy().id;
    // One worn fairy out of the map's list is enough, whichever place it has there.
    if (fairies.empty() || std::ranges::any_of(fairies, [worn](const Value& fairy) { return fairy.toInt() == worn; })) return;
    const auto offer = [this](int kind, const Value& row, QuickTip tip) {
        tip.custom = {.desc = row["desc"].text(), .icon = ResPathManager::getItemImageByBid(row["itemBid"].toInt())};
        addTips(kind, std::move(tip));
    };
    for (const Value& fairy : fairies) {
        const Value& row = GetConfig("fairy")["data"][fairy.toInt()];
        // The order of the table decides: the first fairy whose item is held and has not run out
        // is offered, and the search ends.
        if (const BagItem* item = fresh(row["itemBid"].toInt()))
            return offer(MapFairy, row, {.action = useOne(item->id), .item = item->id});
    }
    const int first = fairies[0].toInt();
    const Value& row = GetConfig("fairy")["data"][first];
    // The shop is offered once for each fairy, as insert reports false the second time. The row is
    // tested first, so that a fairy without data is not marked as shown.
    if (row && shownFairies_.insert(first).second) offer(MapFairyShop, row, {.uiId = kShop, .args = Args(Tag{2}, row["shopId"].toInt())});
}

// Only while the activity runs, and on its maps.
void NewTipsManager::checkCallBoss() {
    // Removed first, so that a tip from another map or from an activity that is over does not stay
    // when nothing follows it.
    removeTips(CallBoss);
    if (Hooks::activityTimeLeft(GameConfig::ActivityIconId::callBoss) <= 0) return;
    const int map = SceneController::getInstance().sceneBid;
    for (const auto& [bid, maps] : GetConfig("daily")["callBoss"].entries()) {
        const BagItem* item = fresh(Value(bid).toInt());
        // The table lists maps by item, so each held item is tested against the current map, and
        // the first that serves here ends the search.
        if (!item || std::ranges::none_of(maps.items(), [map](const Value& one) { return one.toInt() == map; })) continue;
        return addTips(CallBoss, {.action = [this, id = item->id] { useItemById(id); }, .item = item->id});
    }
}

CONTROLLER(NewTipsManager)
OPENING(NewTipsManager, init)
