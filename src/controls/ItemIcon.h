// The cell that shows an item wherever one is shown: quality frame, picture, count and marks.
//
//     ItemIcon::in(getControl("Slot_Cost"), 23200, {.Limit = {{own, need}}}).setItemTipEx(367);
//     ItemIcon::in(getControl("Slot_Worn"), item).setItemTipEx(311, item, {.compare = true});
//
// `in` fills a place of a layout; when it is called again, the same icon shows the other item. What is won shows in
// RewardIcons.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>

#include "core/item/ItemTips.h"
#include "engine/node/Node.h"

class Image;
class Label;
class RichText;
struct ItemInfoVo;

struct ItemCounts {
    int64_t Own = 0, Need = 0;
};

// What is left out stays as it is. The first five share one place, the last of them counts.
struct ItemMarks {
    std::optional<int64_t> Num = {};
    std::optional<ItemCounts> Limit = {}, MaxLimit = {}, Cost = {};
    std::optional<int> EquipLev = {}, EquipStar = {}, stage = {}, Bind = {};
    std::optional<bool> Cond = {};
};

class ItemIcon final : public Node {
public:
    explicit ItemIcon(int bid = 0, const ItemMarks& marks = {});
    static ItemIcon& in(Node& place, int bid, const ItemMarks& marks = {});
    static ItemIcon& in(Node& place, const BagItem& item);  // with all that its record tells

    void refresh(int bid, const ItemMarks& marks = {});
    void refresh(const BagItem& item);
    int bid() const { return bid_; }

    // --- Below
    void setNumStr(int64_t num, bool force = false);  // 1 and less show only when forced
    void setString(std::string_view text);
    void setLimit(const ItemCounts& counts);  // "3/5": red while it is not enough
    void setMaxLimit(const ItemCounts& counts);  // the same for what is left of the most: red at none
    void setCost(const ItemCounts& counts, bool force = false);  // the price alone, in the middle
    void setEquipLv(int level);  // "+7"

    // --- Marks
    void setQuality(int quality);  // another frame than the item's own
    void setEquipStar(int count);
    void setEquipStage(int stage);  // "三阶"; 0: none
    void setIsBind(int bind);
    void setMatchCondition(bool matches);  // a veil over what the role can't use
    void setConditionEnabled(bool canUse);  // a small mark in the corner instead
    void setBadEquip(int code);  // RoleBagController::isBadEquip: an arrow for what is better
    void setTimeState(int64_t beginTime, int64_t endTime);  // server time: for a limited time, or over; twice 0: neither
    void setCanEquipState(bool isMissed);  // "未达成"
    void setHL(bool selected);
    void openSourceTag(bool shown);  // a plus: touch it to get one
    void setGray(bool grey);
    void showName(std::string_view text = "");  // below the icon; its own, when none is given
    void setQualityEffect(int effectId);  // a frame set that plays on it
    void addFlashEffect(double period = 2);  // 0: none any more

    // --- Touches. Both may be set: the callback runs first.
    void setCallBack(std::function<void()> callback) { callback_ = std::move(callback), setTouchable(true); }
    // Tells about the item, with the UI id of the window that shows it.
    void setItemTipEx(int fromUI, std::optional<BagItem> item = {}, const ItemTipsCustom& custom = {}, ItemTipsEx exData = {});
    void updateItemData(const BagItem& item) {
        if (tips_) tips_->item = item;
    }
    void disableItemTips() { tips_.reset(); }

protected:
    void tapped() override;

private:
    struct Mark;
    Image* showMark(const Mark& mark, bool shown);
    void showBadge(const Mark& mark, std::string_view text);
    Label& text(const char* name, int size, Color color, Color outline);
    void showBelow(std::string_view markup, bool inMiddle = false);

    int bid_ = 0, stars_ = 0;
    int64_t itemNum_ = 0;  // what the tips are told of the marks
    int equipStar_ = 0;
    Image *frame_, *item_;
    RichText* below_ = nullptr;
    std::function<void()> callback_;
    std::optional<ItemTips> tips_;
};
