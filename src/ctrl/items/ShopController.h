// Purchases in the shops, and what can still be had there. Goods are known by their ids in the table `shop`.
//
// A window that lacks something offers it at once, and tells about it when it isn't on sale:
//
//     if (!ShopController::getInstance().offerWeekItem(3004)) ItemTips{.bid = stone, .uiId = kUi}.show();
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "core/config/ShopConfig.h"
#include "core/item/ItemTips.h"
#include "core/system/Session.h"
#include "core/system/TimerTool.h"

class ShopController final : public Ctrl<ShopController> {
public:
    ShopController();

    // Openers of the item tips that sell: they say how many, and what that costs.
    enum Opener { WeekGoods = 337, GeneralGoods = 338, GrowthGoods = 339, BoundGoods = 340, Exchange = 341, TimeGoods = 470 };
    static Opener openerOf(const Value& goods);

    // --- What was bought. EVENT_NETWORK_SHOP comes after each change.
    std::map<int, int> limitList;  // this week, and today
    std::map<int, int> dailyList;  // today, of what is limited by the day
    std::map<int, int> openList;  // in the current sale
    bool isQuickBuy = false;  // such a purchase waits for its answer
    void c12540();
    void c12541(int id, int num);
    void buy(int id, int num, bool isQuick = false);

    // --- What can still be had
    struct Left {
        int num, of;
    };
    std::optional<Left> leftOf(const Value& goods) const;  // nothing: as much as the role likes
    bool isWeekItemCanBuy(int id) const;
    bool checkWeekLimit() const;  // any of these
    bool isTimeItemCanBuy(int id) const;
    bool checkTimeItems() const;
    int64_t timeOf(int id) const;  // until when it is on sale; 0: never was

    // --- On the spot
    struct Offer {
        int id;
        int uiId = WeekGoods;
        int initNum = 1;
    };
    static ItemTips tipsOf(const Offer& offer);  // that sell it
    void quickBuy(const std::vector<Offer>& offers);  // one, or two beside each other
    bool offerWeekItem(int id);  // false: nothing of it is left this week
    enum Sale { NotSold, SoldOut, Offered };  // SoldOut: for this week
    Sale offerMissing(int bid, int64_t count);  // so many of an item

    // --- Hints
    void checkWeekLimitRed();
    void setShopTimeRed(bool state);

private:
    bool isForRole(const Value& goods) const;
    int weekLeft(const Value& goods, int vipLev) const;
    void checkTimeIcon(bool isNews);

    std::map<int, int64_t> timeIDList_;  // ends of sales
    Timer firstEnd_;
};
