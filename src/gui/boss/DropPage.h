// Base of the pages that list what was found last on the bosses of one server.
#pragma once

#include "chat.pb.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/world/DropRecords.h"
#include "engine/base/Format.h"

// Shows the records it is given, one row each, and builds every line as rich text with a link to
// the item's tips. The list is filled anew on opening, on being shown again and when the server
// reports another find. The records are held by reference, so they must outlive the page.
class DropPage : public UIer {
protected:
    explicit DropPage(const DropRecords& drops) : UIer("DaBaoXiTong.DiaoLuoJiLu"), drops_(drops), row_(takeRow<Image>("Image_diaoluo")) {
        on([this](const msg::s10344&) { show(); });  // more was found
        show();
    }
    void shownAgain() override { show(); }

private:
    void show() {
        getControl("Text_wu").setVisible(drops_.list().empty());
        // The counter lives in the callback and starts at 0 with each filling, so the two
        // backgrounds alternate from the top again.
        getControl<ListView>("ListView_diaoluo").fill(*row_, drops_.list(), [this, place = 0](Image& row, const DropRecord& drop) mutable {
            row.setPicture(place++ % 2 ? "UIImages/common_list_bar_an.png" : "UIImages/common_list_bar_liang.png");
            auto& line = getControl<RichText>(row, "Text_diaoluo");
            line.setText(lineOf(drop));
            // The link is tapped later, when the records may have moved on; it therefore keeps
            // copies of the item's id and data.
            line.onLink(
                [bid = drop.itemBid, item = drop.itemData](const std::string&) { ItemTips{.bid = bid, .item = item, .uiId = 336}.show(); });
            getControl(row, "Panel_zhiding").setVisible(GetConfig("misc")["rare_item"][drop.itemBid].toBool());
            setText(row, "Text_zhiding", Language::get("boss", 3));
        });
    }

    static std::string lineOf(const DropRecord& drop) {
        const ItemInfoVo& item = ItemConfig::infoOf(drop.itemBid);
        // Only equipment has a score, worked out from the data of this very piece; other items get
        // an empty text after their name.
        const std::string score = EquipController::isEquipmentItem(item.bid)
            ? fill(Language::get("equip", 37), static_cast<int64_t>(EquipController::getEquipScore(item.bid, &drop.itemData)))
            : "";
        return fill(Language::get("chat", 3), TimeUtils::convertTimeStampToDateStr2(drop.time),
            fill("  <font color='#5AE2A6'>S%s、%s</font>", splitText(drop.srvId, '_').back(), escapeMarkup(drop.roleName)), drop.mapName,
            fill("<font color='#FF5454'>%s</font>", drop.monName),
            fill("<a href='item'><font color='#%s'>%s</font></a>", GameConfig::ColorMap::itemEx(item.quality), item.name + score));
    }

    const DropRecords& drops_;
    // The template that the rows are made from, kept here because each filling needs it again.
    std::unique_ptr<Image> row_;
};
