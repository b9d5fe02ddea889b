/*
 * Fills a cell of the layout from one Goods record, part by part. Each part is looked up by name
 * and skipped where the layout lacks it, so simpler cells work with the same call. The icon goes
 * into the slot, or straight into the cell when there is no slot, and is handed back to the
 * caller.
 */
#include "controls/Goods.h"

#include "controls/ItemName.h"
#include "controls/Price.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/system/GlobalManager.h"

ItemIcon& showGoods(Node& cell, const Goods& goods) {
    Node* slot = cell.find("Slot_WuPin");
    if (auto* name = cell.find<Label>("Text_Name")) showItemName(*name, goods.item.bid);
    if (auto* left = cell.find<Label>("Text_ShengYu")) {
        left->setText(goods.left);
        left->setVisible(!goods.left.empty());
        left->setTextColor(goods.isSoldOut ? GameConfig::RED : GameConfig::GREEN);
    }
    if (Node* price = cell.find("JiaGe")) {
        showPrice(*price, goods.price);
        // With `currency` set the tap gets an empty handler; a price without it opens the tips of
        // its `bid`.
        price->onTap(goods.price.currency ? std::function<void()>()
                                          : [bid = goods.price.bid, ui = goods.uiId] { ItemTips{.bid = bid, .uiId = ui}.show(); });
    }
    if (auto* old = cell.find<Label>("Text_YuanJia")) old->setText(std::to_string(goods.oldPrice)), old->setVisible(goods.oldPrice);
    if (Node* sign = cell.find("Image_ZheKou")) sign->setVisible(!goods.sign.empty());
    if (auto* text = cell.find<Label>("Text_ZheKou")) text->setText(goods.sign);
    if (auto* button = cell.find<Button>("Button_GouMai")) {
        button->setVisible(static_cast<bool>(goods.buy));
        button->setEnabled(!goods.isSoldOut);
        button->onTap(goods.buy);
        GM::updateRedPoint(button, goods.isDue);
    }
    constexpr double kFlashesEvery = 2;
    ItemIcon& icon = RewardIcons::in(slot ? *slot : cell, goods.item, goods.uiId);
    // Called with 0 as well: that takes the flash off an icon that had one from an earlier
    // filling.
    icon.addFlashEffect(goods.flashes ? kFlashesEvery : 0);
    return icon;
}
