// How many of a stack the player wants to use or to split off:
//
//     UIManager::loadUILayer(377, item, std::function([](int64_t count) { ... }), 1)          // 1: use, 2: split
#include "controls/CountPicker.h"
#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/pop/UIer.h"
#include "core/system/EventManager.h"
#include "ctrl/items/RoleBagController.h"

class ItemCountChoose final : public UIer {
public:
    explicit ItemCountChoose(const Args& args)
        : UIer("CommonUI.XuanZeShuLiang"),
          item_(args.get<BagItem>()),
          chosen_(args.get<std::function<void(int64_t)>>(1)),
          splits_(args.get<int>(2) == kSplit) {
        setLayerType(LT_DIALOG);
        const ItemInfoVo* info = ItemConfig::getItemByBid(item_.bid);
        ItemIcon::in(getControl("Slot_Item"), item_.bid, {.Bind = item_.bind});
        setText("Text_Title", splits_ ? "拆分物品" : "使用物品");
        setText("Text_Name", info ? info->name : "");
        setControlTouch("ButtonYes", &ItemCountChoose::confirm);
        // From 0 to 100 percent the slider covers 1 to most_: with most_ at 11, 50 percent gives 1
        // + 5 = 6.
        slider_.onChange(
            [this](float percent) { count_.setValue(1 + static_cast<int>(std::lround(percent / 100 * static_cast<float>(most_ - 1)))); });
        on(EVENT_ROLE_BAG_CHANGE, &ItemCountChoose::follow);
        show();
        // Splitting starts at one, using at the most allowed. It has to follow show(), which sets
        // the range.
        count_.setValue(splits_ ? 1 : most_);
        showSlider();
    }

private:
    static constexpr int kSplit = 2;

    void show() {
        // splits_ counts as 0 or 1 here: of a stack of 10, at most 9 can be split off.
        int64_t most = item_.quantity - splits_;  // a split leaves something
        // What was used today comes off the daily limit: with 5 a day and 3 used, 2 are left. A
        // limit of 0 means none, and a split doesn't count as use.
        if (const int daily = ItemConfig::infoOf(item_.bid).dvTimeCtn; daily && !splits_)
            most = std::min<int64_t>(most, daily - RoleBagController::getInstance().itemUseCounts[item_.bid]);
        // At least 1 keeps the picker's range valid, even with the daily limit used up.
        most_ = static_cast<int>(std::clamp<int64_t>(most, 1, INT_MAX));
        setText("Text_YongYou", fmt::format("拥有：{}", item_.quantity));
        count_.setRange(1, most_);
        showSlider();
    }
    void showSlider() {
        // The inverse of the slider's handler: 6 of 11 gives 50 percent. With a single choice the
        // slider stands full, which avoids a division by 0.
        slider_.setPercent(most_ > 1 ? 100 * static_cast<float>(count_.value() - 1) / static_cast<float>(most_ - 1) : 100);
    }

    // item_ is a copy, so it is renewed from the bag; a stack that is gone closes the window.
    void follow() {
        const BagItem* held = RoleBagController::getInstance().getDataById(item_.id);
        if (!held) return close();
        item_ = *held;
        show();
    }

    void confirm() {
        close();
        // The callback is moved out of chosen_ before it runs, so a second tap finds none and it
        // runs at most once.
        if (const auto chosen = std::exchange(chosen_, nullptr)) chosen(count_.value());
    }

    BagItem item_;
    std::function<void(int64_t)> chosen_;
    const bool splits_;
    int most_ = 1;
    Slider& slider_ = getControl<Slider>("Slider_ShuLiang");
    // Declared after most_ and slider_, which its callback uses, so both exist before it does.
    CountPicker count_{getControl("Picker"), [this] { showSlider(); }};
};

WINDOW("common.ItemCountChoose", ItemCountChoose)
