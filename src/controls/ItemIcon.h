// The cell that shows an item wherever one is shown: quality frame, picture, count and marks.
//
//     ItemIcon::in(getControl("Slot_Cost"), 23200, {.Limit = {{own, need}}}).setItemTipEx(367);
//
// `in` fills a place of a layout; when it is called again, the same icon shows the other item.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>

#include "core/pop/Args.h"
#include "engine/node/Node.h"

class Image;
class RichText;

struct ItemCounts { int64_t Own = 0, Need = 0; };

// What is left out stays as it is. Num, Limit and EquipLev share one place, the last of them counts.
struct ItemMarks {
    std::optional<int64_t> Num = {};
    std::optional<ItemCounts> Limit = {};
    std::optional<int> EquipLev = {}, EquipStar = {}, Bind = {};
};

class ItemIcon final : public Node {
public:
    explicit ItemIcon(int bid = 0, const ItemMarks& marks = {});
    static ItemIcon& in(Node& place, int bid, const ItemMarks& marks = {});

    void refresh(int bid, const ItemMarks& marks = {});
    int bid() const { return bid_; }
    void setNumStr(int64_t num, bool force = false);         // 1 and less show only when forced
    void setLimit(const ItemCounts& counts);                     // "3/5": red while it is not enough
    void setEquipLv(int level);                              // "+7"
    void setEquipStar(int count);
    void setIsBind(int bind);

    // Both may be set: the callback runs first.
    void setCallBack(std::function<void()> callback) { callback_ = std::move(callback), setTouchable(true); }
    // Tells about an item, with what its window wants to know besides. A game without that window says it in a toast.
    template <class... More> static void showTips(int bid, More&&... more) { openTips(bid, Args(bid, std::forward<More>(more)...)); }
    void setItemTipEx(int fromUI) { tipsFrom_ = fromUI, setTouchable(true); }            // tells about the item; `fromUI`: the window's UI id

protected:
    void tapped() override;

private:
    static void openTips(int bid, const Args& args);
    void showBelow(std::string_view markup);
    int bid_ = 0, stars_ = 0;
    Image *frame_, *item_, *lock_ = nullptr;
    RichText* below_ = nullptr;
    std::function<void()> callback_;
    std::optional<int> tipsFrom_;
};
