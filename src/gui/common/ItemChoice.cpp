/*
 * Lists the items that a derived window offers and keeps which of them are chosen. show() asks
 * offered() anew, fills the rows and drops choices that are gone; taps and the button for all
 * change chosen_, and showChosen() then brings the sum and the check boxes in line. The first
 * show() waits for ready(), because the constructor can't reach the derived class's offered() and
 * worth().
 */
#include "gui/common/ItemChoice.h"

#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/system/EventManager.h"

ItemChoice::ItemChoice(std::string_view layoutKey, int uiId, std::string gain, Choice choice)
    : UIer(layoutKey), uiId_(uiId), gain_(std::move(gain)), choice_(choice), row_(takeRow("Panel_Hang")) {
    setControlTouch("Button_QuanXuan", &ItemChoice::chooseAll);
    for (const char* control : {"Button_QuanXuan", "Text_HeJi"}) getControl(control).setVisible(choice_ != One);
    setControlTouch("Button_QueDing", [this] {
        // The timer's action is empty: that it still runs tells a second tap from a first one
        // without a choice. It is set before confirm(), which may already change what is chosen.
        if (!chosen_.empty()) confirmed_ = after(AskOnce::kLook, [] {}), confirm(chosen());
        else if (!confirmed_) Message::showMsg("请先选择物品");  // after a double tap nothing is chosen any more
    });
    on(EVENT_ROLE_BAG_CHANGE, Refresh(*this, [this] { show(); }));
}

void ItemChoice::ready() {
    show();
    if (choice_ == All) chooseAll();
}

void ItemChoice::show() {
    items_ = offered();
    getControl<ListView>("ListView_WuPin")
        .fill(
            *row_, items_,
            [this](Node& row, const BagItem& item) {
                const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid);
                ItemIcon::in(getControl(row, "Slot_Item"), item).setItemTipEx(uiId_, item, {.showMode = true});
                setText(row, "Text_Name", info ? info->name : "");
                setText(row, "Text_DeDao", fmt::format("{}{}{}", gain_, choice_ == One ? "：" : " +", worth(item)));
                // The tap keeps the id, not the row's item, since items_ is replaced at each
                // show().
                setControlTouch(row, [this, id = item.id] {
                    if (choice_ == One) chosen_ = {id};
                    else if (!chosen_.erase(id)) chosen_.insert(id);
                    showChosen();
                });
            },
            &BagItem::id);
    // Ids that are no longer offered must go, or chosen_ could never again equal the full set in
    // chooseAll().
    std::erase_if(chosen_, [this](int64_t id) { return std::ranges::none_of(items_, [id](const BagItem& item) { return item.id == id; }); });
    if (choice_ == One && chosen_.empty() && !items_.empty()) chosen_ = {items_.front().id};
    getControl("Text_Wu").setVisible(items_.empty());
    getControl<Button>("Button_QueDing").setEnabled(!items_.empty());
    showChosen();
}

void ItemChoice::showChosen() {
    int64_t sum = 0;
    for (const BagItem& item : chosen()) sum += worth(item);
    setText("Text_HeJi", fmt::format("可获得{}：{}", gain_, sum));
    const auto& rows = getControl<ListView>("ListView_WuPin").items();
    // Row i belongs to items_[i]: both come from the same fill in show().
    for (size_t i = 0; i < rows.size(); ++i) getControl<CheckBox>(*rows[i], "Check_XuanZe").setChecked(chosen_.contains(items_[i].id));
}

void ItemChoice::chooseAll() {
    std::set<int64_t> all;
    for (const BagItem& item : items_)
        if (isOfAll(item)) all.insert(item.id);
    // A second press takes the choice back: with items 1, 2 and 3, a choice of {1} becomes all
    // three, and all three become none.
    if (chosen_ == all) all.clear();
    chosen_ = std::move(all);
    showChosen();
}

std::vector<BagItem> ItemChoice::chosen() const {
    std::vector<BagItem> all;
    std::ranges::copy_if(items_, std::back_inserter(all), [this](const BagItem& item) { return chosen_.contains(item.id); });
    return all;
}
