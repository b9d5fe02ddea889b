// What the role holds: its bag, what it wears, its storage and the warehouses of the two treasure hunts. Whatever a feature
// wants to know of items in hand stands here. The server decides every move, and events tell of it:
//
//     EVENT_ROLE_BAG_INIT              the bag is known
//     EVENT_ROLE_BAG_CHANGE            with a BagChange
//     EVENT_ROLE_BAG_CHANGE_DELAY      5 seconds after the first of many changes, one handler a step: for what is costly to work out
//     EVENT_BAG_NETWORK_UPDATE         with the ServerMessage that changed something, after it was taken in
//     EVENT_ROLE_BAG_HIGH_QUALITY_GET  with the std::vector<BagItem> of good new pieces
//     EVENT_USED_ITEM, EVENT_USED_MEDICINE     with the int item id; with the int64_t time of the next
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/item/BagItem.h"
#include "core/system/Session.h"

namespace google::protobuf {
class Message;
}
struct ItemInfoVo;

struct BagChange {
    std::vector<int> items;  // item ids
    int updateType = 0;  // 1 came into the bag, 0 other quantities, -1 left it
};

class RoleBagController final : public Ctrl<RoleBagController> {
public:
    RoleBagController();

    // --- What it holds: records by their own ids, in no order that means anything. Codes are those of GameConfig::BagCode,
    // and "box" and "peak_box" for the warehouses.
    using Items = std::map<int64_t, BagItem>;
    Items roleBagList, roleEquipList, vipBoxList, boxList, peakBoxList;  // vipBoxList: the storage
    Items* listOf(std::string_view bagCode);  // nothing for an unknown code
    bool roleBagInit = false;  // the server has told
    std::map<int, int> itemUseCounts;  // today, by item id
    int getBagVolume(std::string_view bagCode) const;  // cells that may be used; 0: no limit is kept

    // --- Counting and finding, in the bag
    int64_t getBagItemNumByBid(int bid) const;
    int64_t getBagItemNumById(int64_t id) const;
    const BagItem* getBagItemByBid(int bid) const;
    std::vector<const BagItem*> getBagItemsByBid(int bid) const;
    std::vector<const BagItem*> getBagByType(int itemType) const;
    std::vector<const BagItem*> getRoleBagEquip() const;
    std::vector<const BagItem*> getRoleBagMaterial() const;
    bool isBagFull() const;
    int getBagLeftGridNum() const;  // free cells; never below 0 ...
    int getRestBagVolume() const;  // ... as the bag can hold more than it has cells

    // --- What is worn
    const BagItem* getDataById(int64_t id) const;  // worn, or in the bag
    bool getEquiped(int64_t id) const { return roleEquipList.contains(id); }
    const BagItem* getEquipByPos(int pos) const;  // GameConfig::EquipPos
    const BagItem* getEquipByBidAndStar(int bid, int star) const;
    const BagItem* getEquipDataByType(int itemType, bool byRealScore = false) const;  // of two rings the worse
    bool haveEquipByType(int itemType) const;
    std::vector<const BagItem*> getOrderEquipData() const;
    std::vector<const BagItem*> getEquipDataByLv(int lev = 0, int quality = 0) const;

    // --- Order and comparison (RoleBagOrder.cpp)
    bool sortBag(const BagItem& a, const BagItem& b) const;  // whether `a` goes first
    std::vector<const BagItem*> orderBag();  // gives the items their cells anew, in that order
    std::vector<const BagItem*> orderVipBag();
    std::vector<const BagItem*> getOrderBoxData() const;
    std::vector<const BagItem*> getOrderPeakBoxData() const;
    enum Class { Better = 1, Ordinary = 0, NotBetter = -1, OtherCareer = -2, Due = -3 };
    std::pair<Class, double> isHigherScore(const BagItem& item, const ItemInfoVo& info) const;  // and its score
    int isBadEquip(const BagItem& item) const;  // against what is worn: 1 better, 2 better but not to wear, 0 the same, -1 worse
    bool hasBetterEquip() const;  // the bag holds a piece that should be worn
    std::vector<BagItem> getSellList() const;  // poor equipment
    std::vector<BagItem> getMarketSellList() const;
    std::vector<const BagItem*> getFactionBoxList() const;  // what the guild's box takes
    std::vector<const BagItem*> getAppraisalByEquipBid(int bid) const;
    static std::map<int, BagItem> resetSameBidData(const std::vector<BagItem>& items);  // one record for each kind, with their sum

    // --- Using and wearing (RoleBagUse.cpp). They ask the player where something would be lost.
    bool canUseItem(const BagItem& item) const;  // career, level and time allow it
    static bool isItemDue(const BagItem& item);  // its time is over, or has not come
    void c10510(const std::string& bagCode, int64_t id, int64_t num = 1);
    void c10527(int64_t id, int toPos = -1);  // wears it, there or where it belongs

    // --- Requests
    void c10501(const std::string& bagCode, int64_t id);
    void c10503(const std::string& bagCode, int64_t id, int64_t num);  // splits a stack
    void c10505(const std::vector<std::string>& bagCodes);  // arranges
    void c10509(const std::string& bagCode, int pos);
    void c10511(const std::vector<std::string>& bagCodes);  // what they hold
    void c10514(const std::string& from, const std::string& to, const std::vector<int64_t>& ids);  // moves
    void c10517(const std::string& bagCode, int cells);  // unlocks cells
    void c10522();
    void c10528(int64_t id);  // takes off
    struct Sale {
        int64_t id, num;
    };
    void c10538(const std::vector<Sale>& items, bool isAuto = false);  // sells; without a word, when it does so by itself
    void c10544();  // empties the warehouses into the bag
    void c10590();
    void c10547(int type = 0);
    void c10560(const std::string& bagCode, int64_t id, int64_t num);  // as c10510, for what uses itself
    void c10570(int bid);
    void c10571(bool isAuto);
    void c10595();

private:
    void followStores();  // the messages, by the files that handle them: RoleBagStores.cpp
    void followUse();
    static void tell(const google::protobuf::Message& message);  // that it was taken in
    void changed(const google::protobuf::Message& message, const BagChange& change);  // also what of the bag it has changed
    void checkRedWithBag();  // soon
    void put(Items& items, BagItem item);  // in its cell, or in the first free one
    std::vector<int64_t> move(Items& from, Items& to, const auto& ids);  // those that it found
    void takeOut(const google::protobuf::Message& message, Items& box, const auto& ids);  // of a warehouse
    void gained(const BagItem& item, std::vector<Sale>& sales, std::vector<BagItem>& good, std::vector<Sale>& uses) const;  // a new record
    void showBagRed() const;
    void checkBag();  // what is costly, some seconds after changes
    void used(const google::protobuf::Message& message, int bid);
    void askExpBuff(int64_t id, std::function<void()> use);  // where it would end a running one
    bool is10500_ = false, is10508_ = false;  // the next message of that number brings gains to be shown
    bool isAutoSell_ = false;
    Timer delay_, levelUp_;
};
