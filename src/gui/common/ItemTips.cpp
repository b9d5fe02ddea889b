// UI id 335: the tips of an item. The table `ui` tells for each item type and opener which kind they are of, and their buttons.
// To be compared, the piece that the role wears there stands to the left, without buttons.
#include <array>

#include "core/config/DecorationConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/growth/GodAnimalController.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Logger.h"
#include "gui/common/ItemTipsBase.h"

namespace {

using Type = MainUIConfig::ItemTipsType;
// For these two openers make() passes over the row's tipsType. A row must still be found, as it
// gives the buttons.
constexpr int kWingUi = 43401, kHeartLockUi = 24301;  // their openers, whatever the table says
constexpr int kMarketSell = 2003, kDecorationTab = 2005;  // where ornaments are compared
constexpr int kSources = 492;

// A type that has no entry here gets no window: build() logs it and returns null. The three Buy
// types share one window.
const std::map<int, std::string> tipsTypeMap{{Type::Normal, "common.ItemTipsNormal"}, {Type::Equip, "common.ItemTipsEquip"},
    {Type::Buy, "common.ItemTipsBuy"}, {Type::BuyWing, "common.ItemTipsBuy"}, {Type::BuySpec, "common.ItemTipsBuy"},
    {Type::EquipEx, "common.ItemTipsEquipEx"}, {Type::Fashion, "common.ItemTipsFashion"}, {Type::FactionBox, "faction.FactionBoxItemTips"},
    {Type::FactionBoxEx, "faction.FactionBoxItemTipsEx"}, {Type::Wing, "common.ItemTipsWing"}, {Type::ruenBox, "common.ItemTipsRuneBox"},
    {Type::MarketBuyEquip, "market.MarketEquipBuyTips"}, {Type::GodAnimalEquip, "common.ItemTipsGodAnimal"},
    {Type::HeartLock, "common.ItemTipsHeartLock"}, {Type::Decoration, "common.ItemTipsDecoration"}};

// Goes from the most exact row to the most general, with 0 for any: type 7 opened from 2003 tries
// (7, 2003), (7, 0), (0, 2003) and (0, 0). If none exists, the static empty Value keeps the
// returned reference valid.
const Value& rowFor(int itemType, int uiId) {
    for (const auto& [type, ui] : std::array<std::pair<int, int>, 4>{{{itemType, uiId}, {itemType, 0}, {0, uiId}, {0, 0}}}) {
        if (const Value& row = MainUIConfig::getItemTip(type, ui)) return row;
        Logger::debug("没有物品和UI的Tips弹窗", type, ui);
    }
    static const Value none;
    return none;
}

// The order of the Args is fixed: the constructor of ItemTipsBase reads the tips first and the
// buttons' id second. An id of 0 gives no buttons.
std::unique_ptr<UIer> build(int tipsType, const ItemTips& tips, int buttonsId = 0) {
    const auto known = tipsTypeMap.find(tipsType);
    if (known == tipsTypeMap.end()) return Logger::error("ItemTips:create-未支持的道具Tips模板:", tipsType), nullptr;
    return UIer::create(known->second, Args(tips, buttonsId));
}

struct Worn {
    const BagItem* item;
    int tipsType;
};

// Finds the worn piece to compare with, and the kind of tips that shows it. An empty result, or a
// null item where nothing is worn, means that nothing stands beside. Ornaments are compared for
// two openers only, and god animal pieces only from that animal's bag.
Worn wornFor(const ItemTips& tips, int itemType) {
    if (!tips.custom.compare) return {};
    if (ItemConfig::isEquipItem(tips.bid)) return {RoleBagController::getInstance().getEquipDataByType(itemType, true), Type::Equip};
    if (ItemConfig::isDecoration(tips.bid) && (tips.uiId == kMarketSell || tips.uiId == kDecorationTab))
        return {DecorationController::getInstance().getWearDataByPos(DecorationConfig::getDataByBid(tips.bid)["pos"].toInt()),
            Type::Decoration};
    if (ItemConfig::isGodAnimalEquip(tips.bid) && tips.exData.isGodAnimalBag)
        return {GodAnimalController::getInstance().getAnimalPartEquip(tips.exData.animalBid, {.bid = tips.bid}), Type::GodAnimalEquip};
    return {};
}

struct ItemTipsWindow {
    // Each step that fails logs its reason and returns null before anything is put on screen:
    // first the item's entry, then its row, then the window for its type.
    static std::unique_ptr<UIer> make(const Args& args) {
        const ItemTips tips = ItemTips::of(args);
        const ItemInfoVo* info = ItemConfig::getItemByBid(tips.bid);
        if (!info) return Logger::error("ItemTips:create-物品无配置, bid:", tips.bid), nullptr;
        const Value& row = rowFor(info->type, tips.uiId);
        if (!row) return Logger::error("ItemTips:create-物品无Tips配置", info->type, tips.uiId), nullptr;
        const int type = tips.uiId == kWingUi ? Type::Wing : tips.uiId == kHeartLockUi ? Type::HeartLock : row["tipsType"].toInt();
        auto window = build(type, tips, row["buttonsId"].toInt());
        if (!window) return nullptr;
        window->addAlertBackground(0);
        // A touch beside the window takes the same way as the close button, so the opener's
        // closeCallBack runs here too.
        window->setControlTouch("alertBackground", &ItemTipsBase::onTouchEnded);
        if (const Worn worn = wornFor(tips, info->type); worn.item) showBeside(*window, worn, tips);
        return window;
    }

    // Their heads stand level, and both in the middle of the screen.
    static void showBeside(UIer& window, const Worn& worn, const ItemTips& tips) {
        // showMode takes the close button from the compared piece, and build() without an id
        // leaves it without buttons.
        auto other = build(worn.tipsType, {.bid = worn.item->bid, .item = *worn.item, .uiId = tips.uiId, .custom = {.showMode = true}});
        if (!other) return;
        // Read before the move below, after which `other` is null.
        const Size size = other->size();
        // As a child of the window it closes along with it, and onTouchEnded() finds the window
        // through parent().
        window.add(std::move(other), 1)->bind({.left = -size.width, .top = 0});
        // Half the added width brings the pair to the middle: a piece 300 wide shifts the window
        // by 150. In height it moves only if the worn piece is taller: 600 beside 400 gives 100.
        window.bind({.shift = {size.width / 2, std::max(0.0f, (size.height - window.size().height) / 2)}});
    }
};

// The window that a button names, alone or as [ui, tab, tab of its page]. It gets the item as its second argument; the ways to get
// one need no more than its kind.
void openUI(const ItemTips& tips, const Value& button) {
    // An id of 0 asks for no activity. If one is named and its time is over, the player gets a
    // message and no window opens.
    const int open = button["actOpenId"].toInt(), daily = button["actDailyId"].toInt();
    if ((open && Hooks::openActivityTimeLeft(open) <= 0) || (daily && Hooks::activityTimeLeft(daily) <= 0))
        return Message::showMsg(Language::get("itemtips", 46));
    const Value& target = button["funcArg"];
    if (target.toInt() == kSources) return void(UIManager::loadUILayer(kSources, tips.bid));
    std::vector<int> tabs;
    // The first entry is the window, so the tabs start at 1: [500, 2, 1] opens 500 with the tabs 2
    // and 1.
    for (size_t i = 1; i < target.items().size(); ++i) tabs.push_back(target.at(i).toInt());
    UIManager::loadUILayer(
        target.isList() ? target.at(0).toInt() : target.toInt(), tips.item ? Args(Tag(tabs), *tips.item) : Args(Tag(tabs)));
}

}  // namespace

WINDOW("common.ItemTips", ItemTipsWindow)
TIPS_BUTTON(OpenUI, openUI)
TIPS_BUTTON(MarketSell, [](const ItemTips& tips) {
    // What happens is up to the opener, who passes callFunc along; without it the button does
    // nothing here.
    if (tips.exData.callFunc) tips.exData.callFunc();
})
