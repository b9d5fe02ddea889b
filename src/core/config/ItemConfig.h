// The items of the game, by item id (`bid`): what each is, what may be done with it, what gifts hold.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "engine/base/Value.h"

struct ItemInfoVo {
    ItemInfoVo() = default;
    explicit ItemInfoVo(const Value& row);
    int bid = 0, type = 0, quality = 0;  // quality: 0 white to 5 pink
    std::string name, itemRes;
    std::string descTop, descMid, descBottom, openDesc;  // openDesc: heads the contents of a gift; "": they are not told
    // What the role needs to use it. Career 0: any; `attr`: pairs of attribute code and least value.
    struct Condition {
        int career = 0, careerSub = 0, lv = 0;
        Value attr;
    } condition;
    int itemStage = 0;  // of equipment
    int showLev = 0;  // on the icons of gems
    int64_t equipScore = 0;
    Value attrClient;  // of equipment: `code` and `value`
    std::vector<int> useType;  // the first says how it is used, see ItemConfig::UseType; NoSale, too, where it has no price
    Value popDef;  // what opens when it is used: the first one's `layerId` and `tag`
    Value value;  // prices: `code` of the currency, `price`
    int goodsType = 0;  // on the market; 0: it can't be traded
    int marketPrice = 0;
    int nextBid = 0;  // what it can be made into
    int64_t beginDate = 0, endDate = 0;  // server time; twice 0: it always holds
    int dvTimeCtn = 0;  // uses a day, 0: any number
    bool isRere = false;  // asks before it is sold: from quality 3 on, where its row says nothing
    Value effect;  // what using it does, by name: `fashion`, `god_weapon`, ...
};

class ItemConfig {
public:
    static const ItemInfoVo* getItemByBid(int bid);  // nothing for an id without a row
    static const ItemInfoVo& infoOf(int bid);  // an empty one for such an id
    static const Value& getCnfItem();  // the whole table

    // --- Kinds. False for an id without a row.
    static bool isEquipItem(int bid);  // also writes a line to the log for such an id
    static bool isRingOrNecklace(int bid) { return isOfType(bid, {15, 16}); }
    static bool isRing(int bid) { return isOfType(bid, {16}); }
    static bool isMaterialItem(int bid);
    static bool isPetImage(int bid) { return isOfType(bid, {110}); }
    static bool isWingItem(int bid) { return isOfType(bid, {130}); }
    static bool isRideEquipItem(int bid) { return isOfType(bid, {132, 133}); }
    static bool isFashion(int bid) { return isOfType(bid, {450}); }
    static bool isGiftItem(int bid) { return isOfType(bid, {610, 611, 612, 613, 614, 615, 665}); }
    static bool isGetDataItem(int bid) { return isOfType(bid, {620}); }
    static bool isSpritGift(int bid) { return isOfType(bid, {625, 800, 802, 803}); }
    static bool isEffectItem(int bid) { return isOfType(bid, {650}); }
    static bool isTransFormItem(int bid) { return isOfType(bid, {651}); }
    static bool isTitleItem(int bid) { return isOfType(bid, {652}); }  // its id is also the title's
    static bool isGodAnimalEquip(int bid) { return isOfType(bid, {700, 703}); }
    static bool isDecoration(int bid) { return isOfType(bid, {900}); }

    // --- What may be done with it
    struct UseType {
        static constexpr int OpenUI = 0, NoSale = 4, Batch = 5;
    };
    static int getItemUseType(int bid);  // -1 for none
    static bool hasUseType(int bid, int useType);
    static int getItemPrice(int bid, int moneyCode);  // 1 where nothing is said
    static bool isCanSell(int bid) { return !hasUseType(bid, UseType::NoSale); }
    static bool isCanTrade(int bid);
    static bool qualityIsBlue(int bid);  // or white
    static bool matchCondition(int bid);  // the role's level and career; not its grade and attributes
    static int getItemNextDataLv(int bid);  // from which level what it can be made into is used
    static bool isOpenUseUi(int bid);  // a new one may be offered for use
    static bool isAutoUse(int bid);  // it uses itself when it comes
    static int getExpByLev(int lev, int bid);  // what an experience pill gives
    static std::string getUseDesc(int bid);  // told after its use

    // --- Gifts: what they hold, for Reward::list
    static const Value& getGiftByBid(int bid);

    // --- Smaller tables
    static std::string getEquipPosNameByType(int type);
    static bool isSpecialTips(int itemType);
    static const Value& getSpecialTipsConf();
    static const Value& getSpecialItemConf(int bid);
    static const Value& getItemButton();
    static const Value& getCnfTreasure();
    static const Value& getAppraisalCnf();
    static const Value& getAppraisalMaterial(int quality, int lev);
    struct Range {
        int min, max;
    };
    struct AppraisalRange {
        Range quality{10, 0}, lev{1000, 0};
    };
    static AppraisalRange getAppraisalRange();

private:
    static bool isOfType(int bid, std::initializer_list<int> types);
};
