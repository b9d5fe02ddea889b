/*
 * Lists the ways to get an item and leads along the one that is touched. The constructor fills the
 * head and showWays() the rows; a touch goes to follow(), which checks the level, closes through
 * closeAll() and then opens a link, the quick buying layer or the tips of a shop's goods. Beside
 * other tips, initPos() has to run before slide(), which measures both directions from home_.
 */
#include "gui/common/ItemTipsItemSource.h"

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/config/ItemSourceConfig.h"
#include "core/message/Message.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/items/ShopController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

namespace {

constexpr int kQuickBuy = 145;

// Currencies are counted among the role's assets and other items in the bag; MoneyOfItem() gives 0
// for what is no currency.
int64_t heldOf(int bid) {
    const int currency = GameConfig::MoneyOfItem(bid);
    return currency ? Hooks::roleAsset(currency) : Hooks::bagItemNum(bid);
}

}  // namespace

ItemTipsItemSource::ItemTipsItemSource(const Args& args) : UIer("CommonUI.HuoQuTuJing"), closeFunc_(args.get<std::function<void()>>(1)) {
    const int bid = args.get<int>();
    const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
    ItemIcon& icon = ItemIcon::in(getControl("Slot_Item"), bid);
    if (args.get<bool>(1, true)) icon.setItemTipEx(492);
    setText("Text_Name", item ? item->name : "");
    setText("Text_YongYou", fmt::format("拥有：{}", heldOf(bid)));
    setControlTouch("ButtonClose", &ItemTipsItemSource::closeAll);
    showWays(bid);
}

void ItemTipsItemSource::showWays(int bid) {
    constexpr int kBuy = 50;  // what has goods of its own can be bought at once
    const Value& row = ItemSourceConfig::getItemGetways(bid);
    std::vector<Value> ways;
    if (row["linkId"].toInt()) ways.push_back(ItemSourceConfig::getWayById(kBuy));
    // Ways whose link leads nowhere are dropped here, so "Text_Wu" also appears when an item has
    // ways but none can be followed.
    for (const Value& id : row["wayIds"].items())
        if (const Value& way = ItemSourceConfig::getWayById(id.toInt()); GameLinkUtil::leadsAnywhere(way["link"])) ways.push_back(way);
    getControl("Text_Wu").setVisible(ways.empty());
    getControl<ListView>("ListView_TuJing").fill(*takeRow("Panel_Hang"), ways, [this, bid](Node& row, const Value& way) {
        const int level = way["openLev"].toInt();
        getControl<Image>(row, "Image_TuBiao").setPicture("UIImages/" + way["icon"].text() + ".png");
        setText(row, "Text_TuJing", way["name"].text());
        // A way above the role's level stays listed and names the level it needs; follow() is what
        // refuses it.
        if (Hooks::roleLevel() < level) setText(row, "Text_QianWang", fill(Language::get("common", 10), level));
        // The way is captured by value, because `ways` ends with this method while the touch comes
        // later.
        setControlTouch(row, [this, way, bid] { follow(way, bid); });
    });
}

void ItemTipsItemSource::follow(const Value& way, int bid) {
    // Checked before anything is closed, so a refused touch leaves the list open.
    if (Hooks::roleLevel() < way["openLev"].toInt()) return Message::showMsg(Language::get("common", 4));
    closeAll();
    if (way["link"]["layerId"].toInt() != kQuickBuy) return GameLinkUtil::link(way["link"]);
    // Quick buying is used when the item has an entry among its choices; otherwise the tips of the
    // goods in linkId are shown.
    if (QuickBuyConfig::getIdByBidAndSource(bid, QuickBuyConfig::Choices)) return void(UIManager::loadUILayer(kQuickBuy, bid));
    const int goods = ItemSourceConfig::getItemGetways(bid)["linkId"].toInt();  // one shop alone sells it
    ShopController::tipsOf({goods, ShopController::openerOf(ShopConfig::getShopItemInfoById(goods))}).show();
}

// Tips that own this panel hand in closeFunc_, so that they close as a whole; without it the panel
// closes itself.
void ItemTipsItemSource::closeAll() {
    if (closeFunc_) closeFunc_();
    else close();
}

void ItemTipsItemSource::initPos(float height) {
    // Half the difference in height: tips of 600 and a panel of 400 give a shift of 100.
    bind({.shift = {0, (height - size().height) / 2}});  // as high as they are
    home_ = panel_.position();
    panel_.setVisible(false);
}

// Targets are reckoned from home_, not from where the panel is, so a slide broken off halfway adds
// no drift. A panel 400 wide goes out by 200 - 10 = 190. It is made visible before it moves out
// and hidden only after it is back.
void ItemTipsItemSource::slide(bool out) {
    constexpr double kTime = .5;
    constexpr float kOverlap = 10;
    panel_.stopActions();
    if (out) panel_.setVisible(true);
    panel_.run(
        Act::sequence(Act::moveTo(kTime, home_ + Vec2{out ? panel_.size().width / 2 - kOverlap : 0, 0}), out ? Act::show() : Act::hide()));
}

// By itself, over a dimmed screen.
class ItemSourceTips final : public ItemTipsItemSource {
public:
    explicit ItemSourceTips(const Args& args) : ItemTipsItemSource(args) {
        addAlertBackground();
        setControlTouch("alertBackground", &ItemSourceTips::close);
    }
};

WINDOW("common.ItemTipsItemSource", ItemTipsItemSource)
WINDOW("ItemSourceTips", ItemSourceTips)
