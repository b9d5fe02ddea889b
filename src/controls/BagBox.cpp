/*
 * Shows items in a scrolling list of cells, whatever store the BagBoxKind draws them from. `show`
 * copies the records into `items_`, then either refills the list through `makeLine` or updates the
 * present cells; both ways end in `showCell`. A touch goes to `onBagGridClick`, which notes the
 * selection, refreshes, and calls the kind's handler or opens the unlock window. RoleBagBox is the
 * same board with a kind made for one of the role's stores.
 */
#include "controls/BagBox.h"

#include "controls/ItemIcon.h"
#include "core/config/BagConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIManager.h"
#include "ctrl/items/RoleBagController.h"

namespace {

constexpr int kUnlock = 464;  // a window
constexpr int kLinesAtOnce = 6;  // fill the view; the others follow, one a frame
constexpr int kBetter = 9002;  // an effect

// Bag and storage leave gaps until they are arranged; the warehouses have none.
std::vector<const BagItem*> itemsOf(const std::string& bagCode) {
    RoleBagController& bag = RoleBagController::getInstance();
    if (bagCode == "box") return bag.getOrderBoxData();
    if (bagCode == "peak_box") return bag.getOrderPeakBoxData();
    // Starts with null for each cell, which stays as the gap where no item has that position.
    std::vector<const BagItem*> cells(BagConfig::kCells);
    for (const auto& [id, item] : *bag.listOf(bagCode))
        if (item.pos >= 0 && item.pos < BagConfig::kCells) cells[item.pos] = &item;
    return cells;
}

// Equipment that the role can't use, and what is better than the worn piece.
void markEquipment(ItemIcon& icon, const BagItem& item) {
    const RoleBagController& bag = RoleBagController::getInstance();
    const bool isEquip = ItemConfig::isEquipItem(item.bid), canUse = !isEquip || bag.canUseItem(item);
    const int better = isEquip && canUse ? bag.isBadEquip(item) : 0;
    icon.setMatchCondition(ItemConfig::matchCondition(item.bid));
    icon.setConditionEnabled(canUse);
    icon.setBadEquip(better);
    // Icons are marked again on each refresh, so the effect is looked up by name to keep it from
    // piling up.
    Node* effect = icon.child("upEffect");
    if (effect && better != 1) effect->removeFromParent();
    // `effect` is still set after its removal above, so this also ends the case where the mark was
    // just taken off.
    if (effect || better != 1) return;
    auto* up = icon.make<FrameAnimator>(kBetter);
    up->setName("upEffect");
    up->bind({});
    up->play();
}

}  // namespace

BaseBagBox::BaseBagBox(BagBoxKind kind) : UIer("BeiBaoXiTong.GeZi"), kind_(std::move(kind)), line_(takeRow("Panel_BeiBaoYou")) {
    if (line_->children().empty()) line_->make<Node>();  // a damaged layout
    // The layout gives the first cell; its clones fill the line up to `perLine`.
    for (int i = 2; i <= kind_.perLine; ++i) line_->add(line_->children().front()->clone())->setName(fmt::format("WuPin{}", i));
    on(EVENT_BAG_NETWORK_UPDATE, refresh);
    on(EVENT_ROLE_BASE_CHANGE, refresh);  // volume, career and level decide on locks and marks
    on(EVENT_ROLE_LEVEL_UP, refresh);
    show();
}

void BaseBagBox::show() {
    items_.clear();
    for (const BagItem* item : kind_.getAllBagData()) items_.push_back(item ? std::optional(*item) : std::nullopt);
    // Rounds up: 32 cells at 5 a line make 7 lines, and the 3 cells left over show as empty.
    const int cells = std::max(kind_.cells, static_cast<int>(items_.size())), lines = (cells + kind_.perLine - 1) / kind_.perLine;
    auto& list = getControl<ListView>("ListView_YouBian");
    // Only another number of lines rebuilds the list. Otherwise the cells stay, with the touch
    // handlers that `makeLine` gave them.
    if (std::exchange(lines_, lines) != lines)
        return list.fill(
            lines, [this](int line) { return makeLine(line); }, {}, kLinesAtOnce, 1);
    int at = 0;
    for (const Node* line : list.items())
        for (const auto& cell : line->children()) showCell(*cell, at++);
}

std::unique_ptr<Node> BaseBagBox::makeLine(int line) {
    auto made = line_->clone();
    int at = line * kind_.perLine;
    for (const auto& cell : made->children()) {
        setControlTouch(*cell, [this, at] { onBagGridClick(at); });
        showCell(*cell, at++);
    }
    return made;
}

void BaseBagBox::showCell(Node& cell, int at) {
    const BagItem* item = itemAt(at);
    getControl(cell, "Suo").setVisible(isLocked(at));
    // Cell and id must both match, so the frame goes when another item takes the place, or when a
    // selected locked cell is unlocked.
    const bool isSelected = selected_ == Selected{at, item ? item->id : 0} && (item || isLocked(at));
    getControl(cell, "XuanZhong").setVisible(kind_.isMarked ? item && kind_.isMarked(*item) : isSelected);
    auto* former = cell.child<ItemIcon>("ButtonFrame");
    if (former && (!item || former->bid() != item->bid)) former->removeFromParent();
    if (!item) return;
    ItemIcon& icon = ItemIcon::in(cell, *item);
    markEquipment(icon, *item);
    // Comes after `markEquipment`, so the kind has the last word on the marks.
    if (kind_.setCreatingItemIcon) kind_.setCreatingItemIcon(icon, *item);
}

bool BaseBagBox::isLocked(int at) const {
    const int volume = RoleBagController::getInstance().getBagVolume(kind_.bagCode);
    // Volume 0 locks nothing. With volume 40, cell 39 is open and cell 40 is the first locked one,
    // unless it holds an item.
    return volume && at >= volume && !itemAt(at);  // a bag may hold more than its volume
}

void BaseBagBox::onBagGridClick(int at) {
    // A copy, because a refresh clears `items_` while the handler below still needs the item.
    const std::optional<BagItem> item = itemAt(at) ? items_[at] : std::nullopt;
    if (!item && !isLocked(at)) return;
    selected_ = {at, item ? item->id : 0};
    refresh();
    if (item) kind_.onSelectGrid(*item);
    else UIManager::loadUILayer(kUnlock, at + 1, kind_.bagCode);
}

RoleBagBox::RoleBagBox(const std::string& bagCode, int fromUI, int perLine)
    : BaseBagBox({.getAllBagData = [bagCode] { return itemsOf(bagCode); },
          .onSelectGrid =
              [fromUI](const BagItem& item) { ItemTips{.bid = item.bid, .item = item, .uiId = fromUI, .custom = {.compare = true}}.show(); },
          .perLine = perLine,
          .cells = kLinesAtOnce * perLine,
          .bagCode = bagCode}) {}
