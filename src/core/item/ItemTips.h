// What is told about an item when it is touched, and what can be done with it there.
//
//     ItemTips{.bid = 23200, .uiId = kUi}.show();                                   // a kind of item
//     ItemTips{.bid = item.bid, .item = item, .uiId = 311}.show();                  // one that somebody holds
//
// An icon does that by itself: ItemIcon::setItemTipEx. Item type and opener decide which tips show, and with which buttons:
// the rows `item` and `itemExt` of the table `ui`. What a button does, and whether it shows, each feature tells itself, with a
// line each at the end of a .cpp file:
//
//     TIPS_CONDITION(Bind, [](const BagItem& item, int value) { return item.bind == value; })
//     TIPS_BUTTON(Storage, [](const BagItem& item) { RoleBagController::getInstance().c10514("bag", "store", {item.id}); })
//
// A button stays hidden while nobody has told what it does, or while one of its conditions is not known.
#pragma once

#include <any>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "core/config/MainUIConfig.h"
#include "core/item/BagItem.h"
#include "core/pop/Args.h"

class UIer;

// Whose item it is, where it is another player's: its equipment counts with its owner's level, VIP holes and suits.
struct ItemOwner {
    int64_t rid = 0;
    std::string srv_id = {};
    int roleLv = 0, vipLev = 0;
    std::vector<BagItem> equipList = {};  // what the owner wears; empty: not known
};

// What the opener knows besides.
struct ItemTipsEx {
    int64_t itemNum = 0;  // of an item without a record, as its icon shows it
    int equipStar = 0;
    std::optional<std::vector<int>> chuanQiIds = {};  // legendary attributes, which go before those of the record; nothing: not settled yet
    std::optional<int64_t> eqm_bscore = {}, total_score = {};  // nothing: the client works them out
    std::optional<ItemOwner> owner = {};  // nothing: the own role
    bool isWearEquip = false;  // it is worn: no marks of career and better equipment
    bool notShowScore = false;
    int animalBid = 0;  // the god animal that wears it
    bool isGodAnimalBag = false;
    int shopId = 0, initNum = 0;  // of tips that sell it
    bool isQuickBuy = false;
    std::function<void()> closeCallBack = {}, callFunc = {};  // closed by a touch; the button that puts it on the market
    std::any more = {};  // what tips of one kind alone read
};

struct ItemTipsCustom {
    bool compare = false;  // with what the role wears there
    bool showMode = false;  // without buttons
    int fashionId = 0;
};

// The window gets the five by position, too: loadUILayer(335, bid, item, uiId, exData, custom).
struct ItemTips {
    int bid = 0;
    std::optional<BagItem> item = {};
    int uiId = 0;  // of the window that opens them; 0: none
    ItemTipsEx exData = {};
    ItemTipsCustom custom = {};
    int64_t curNum = 0;  // how many the player wants, in tips that sell

    static ItemTips of(const Args& args);
    Args args() const { return Args(bid, item, uiId, exData, custom); }
    std::unique_ptr<UIer> create() const;  // to be put somewhere by the caller
    void show() const;  // while the game has no such window, in a toast
};

class ItemTipsButtons {
public:
    static bool isShown(const ItemTips& tips, const Value& button);
    static bool run(const ItemTips& tips, const Value& button);  // false: the tips stay open

    // Handlers take the held item, and then are not asked without one, or all of the tips. An action may take the button's row
    // as well, and gives false to keep the tips open.
    template <class Handler> static bool defineCondition(int code, Handler handler) {
        return addCondition(code, [handler](const ItemTips& tips, int value) -> bool {
            if constexpr (std::is_invocable_v<Handler, const ItemTips&, int>) return handler(tips, value);
            else return tips.item && handler(*tips.item, value);
        });
    }
    template <class Handler> static bool defineAction(int code, Handler handler) {
        return addAction(code, [handler](const ItemTips& tips, const Value& button) -> bool {
            if constexpr (std::is_invocable_v<Handler, const ItemTips&, const Value&>) return closes(handler, tips, button);
            else if constexpr (std::is_invocable_v<Handler, const ItemTips&>) return closes(handler, tips);
            else return !tips.item || closes(handler, *tips.item);
        });
    }

private:
    using Condition = std::function<bool(const ItemTips&, int value)>;
    using Action = std::function<bool(const ItemTips&, const Value& button)>;
    static bool addCondition(int code, Condition condition);
    static bool addAction(int code, Action action);
    template <class Handler, class... Given> static bool closes(const Handler& handler, const Given&... given) {
        if constexpr (std::is_void_v<std::invoke_result_t<Handler, const Given&...>>) return handler(given...), true;
        else return handler(given...);
    }
};

#define TIPS_CONDITION(Name, ...)                                                              \
    [[maybe_unused]] static const bool tipsCondition##Name = ItemTipsButtons::defineCondition( \
        MainUIConfig::ItemTipsBtnCond::Name, __VA_ARGS__);
#define TIPS_BUTTON(Name, ...) \
    [[maybe_unused]] static const bool tipsButton##Name = ItemTipsButtons::defineAction(MainUIConfig::ItemTipsBtnFunc::Name, __VA_ARGS__);
