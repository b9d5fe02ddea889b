// The players' market: goods that others offer, the own stall, and purchase requests. Prices are in gold.
//
// Windows hear from the answers themselves what happened; by then it is taken in here.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/config/MarketConfig.h"
#include "core/item/BagItem.h"
#include "core/system/Session.h"
#include "core/system/TimerTool.h"

namespace msg {
class MarketGoods;
}

// Goods on sale, or wanted. `price` is that of all `quantity` pieces; of other players' goods, of those that are left.
struct MarketGoods : BagItem {
    int64_t profit_num = 0;  // sold ones that are paid for
    bool is_sold = false;  // all of them
    int64_t end_ts = 0;
    std::string name, srv_id;  // who offers or wants them
    int64_t rid = 0;

    static MarketGoods of(const msg::MarketGoods& goods);
    int64_t left() const { return quantity - sold_num; }
    int64_t due() const { return sold_num - profit_num; }  // pieces whose proceeds can be collected
    bool isOver() const;  // its time has run out
};

struct MarketShop {  // of one seller, as his advert opens it
    std::string role_name;
    std::vector<MarketGoods> goods;
    int64_t goods_id = 0;  // the advertised ones
};

struct MarketQuery {  // a page of a list
    int group = 0, goodsType = MarketConfig::All;
    int index = 1;  // of its first goods, from 1
    int sort = 0;
    std::vector<int> itemBids = {};  // only these; empty: all
    int quality = MarketConfig::All, stage = MarketConfig::All, star = MarketConfig::All;
    static constexpr int kCount = 20;
};

class MarketController final : public Ctrl<MarketController> {
public:
    MarketController();

    // --- Goods of others: those of the last query, page after page
    std::vector<MarketGoods> goldList;
    struct {
        int groupId = 0, total_num = 0;
    } goldInfo;
    void c11520(const MarketQuery& query);
    void c11524(int64_t goodsId, int goodsType, int64_t num, int64_t priceSeen);  // buys
    void c11530(int64_t rid, const std::string& serverId, int64_t goodsId);  // that player's shop
    void c11533(int group);  // EVENT_MARKET_TYPE_NUM brings how many there are of each kind

    // --- The own stall
    std::map<int64_t, MarketGoods> myGoldList;
    int freeAdCount = 0;
    bool isOpenAdTips = true;  // adverts ask first
    int marketRedNum = 0;  // what is to be collected or taken back
    std::vector<MarketGoods> getMyGoldListBySort() const;
    void c11521();
    void c11522(int64_t itemId, int64_t num, int64_t price, bool isAdvert = false, bool isDecoration = false);
    void c11523(int64_t goodsId);  // takes them back
    void c11525(int64_t goodsId);  // collects the proceeds
    void c11526();  // what the stall brought today
    void c11527(int type, int bid);
    void c11529(int64_t goodsId);  // advertises them in the chat
    void c11531(int64_t goodsId, int64_t price);
    void c11532(int bid);  // what such items were sold for
    // What can be put on sale, and where an item of that id is held: with the ornaments or in the bag.
    std::vector<BagItem> getSellList() const;
    static const BagItem* getHeld(int64_t id, bool isDecoration);
    static std::string getTaxText();
    static void putOnSale(const BagItem& item);  // asks for how much, or says why it can't be

    // --- Purchase requests
    void c11534(const MarketQuery& query);
    void c11535(int group);  // EVENT_BUY_MARKET_TYPE_NUM
    void c11536();
    void c11537(int bid, int64_t num, int64_t price, int star);
    void c11538(int64_t goodsId);
    void c11539(int64_t goodsId, int64_t itemId);  // sells to one
    void c11540(int group);  // EVENT_PLAYER_BUY_MARKET_ITEM_IPDATE
    static std::vector<Value> getBuyItemList(int group, int goodsType);
    static std::vector<Value> screenBuyItemList(const std::vector<Value>& list, int stage, int quality);
    static std::string getItemStageOrLevel(bool isEquip, const Value& row);

private:
    void setMyGoldList(const auto& goods);
    void removeMyGoldList(int64_t goodsId);
    void checkRedData();
    Timer nextEnd_;
};
