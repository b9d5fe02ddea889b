// The treasure hunts. Those for equipment and the peak hunt are played alike: their windows are written once, for either of these.
// The one for runes has windows of its own (RuneHunt.cpp).
#pragma once

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/ItemController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"
#include "equip.pb.h"
#include "item.pb.h"

template <class Its> struct TreasureHunt {
    static int tokensFor(int type) { return Its::drawOf(type)["itemNum"].toInt(); }
    static int64_t goldFor(int64_t tokens) { return tokens * Its::tokenPrice(); }
    static int64_t held() { return RoleBagController::getInstance().getBagItemNumByBid(Its::token()); }
    static bool canDraw(int type) { return Its::drawOf(type) && held() >= tokensFor(type); }

    // Gold makes up for missing tokens, if the player agrees. `muted`: unless he unticks it, he is not asked again.
    static void draw(const AskOnce& ask, int type, bool muted = false) {
        if (ask.isWaiting()) return;
        const auto request = [ask, type](bool isFixGold) { ask([=] { Its::request(type, isFixGold); }); };
        const int64_t missing = tokensFor(type) - held(), price = goldFor(missing);
        if (missing <= 0) return request(false);
        const auto pay = [request, price] {
            if (Its::kMindsGold && price > Hooks::roleAsset(GameConfig::MoneyCodeMap("gold")))
                SetController::getInstance().createGoldNotEnoughTips();
            else request(true);
        };
        SysDialogNewBox::show({.msgId = Its::kAskGold,
            .params = {ItemConfig::infoOf(Its::token()).name, std::to_string(price), std::to_string(missing)},
            .callback = pay,
            .selected = muted});
    }
};

// Its prices stand in a table of its own.
template <class Its> struct TableHunt : TreasureHunt<Its> {
    // What a draw of that type costs; nothing for an unknown one.
    static const Value& drawOf(int type) { return Its::table()["drawType"].at(static_cast<size_t>(type) - 1); }
    static int64_t tokenPrice() { return Its::table()["confData"]["draw_one_gold"].toInt64(); }
};

struct EquipHunt : TableHunt<EquipHunt> {
    using Drawn = msg::s10542;
    using Records = msg::s10543;  // what everybody won
    using Own = msg::s10541;
    static constexpr int kWindow = 404, kResults = 405, kStorage = 406, kShop = 407;
    static constexpr int kLog = 1, kGoods = 202, kAskGold = 38101, kDailyRed = GameConfig::DailyRedIds::EquipDraw;
    static constexpr bool kMindsGold = true;  // before it asks the server
    static constexpr const char *kPoints = "eqm_draw_score", *kStore = "box", *kShopTitle = "积分商店";
    static const Value& table() { return GetConfig("eqmDraw"); }
    static int token() { return drawOf(1)["itemBid"].toInt(); }
    static void request(int type, bool isFixGold) { EquipController::getInstance().c10542(type, isFixGold); }
    static void askRecords() { EquipController::getInstance().c10543(); }
    static void askOwn() { EquipController::getInstance().c10541(); }
    static void checkRed() { EquipController::getInstance().checkEquipDrawFirst(); }
};

struct PeakHunt : TableHunt<PeakHunt> {
    using Drawn = msg::s10587;
    using Records = msg::s10588;
    using Own = msg::s10589;
    static constexpr int kWindow = 430, kResults = 437, kStorage = 436, kShop = 435;
    static constexpr int kLog = 2, kGoods = 201, kAskGold = 43301, kDailyRed = GameConfig::DailyRedIds::TopEquipDraw;
    static constexpr bool kMindsGold = false;
    static constexpr const char *kPoints = "peak_draw_score", *kStore = "peak_box", *kShopTitle = "巅峰商店";
    static const Value& table() { return GetConfig("peakDraw"); }
    static int token() { return table()["confData"]["consume_item_bid"].toInt(); }
    static void request(int type, bool isFixGold) { ItemController::getInstance().c10587(type, isFixGold); }
    static void askRecords() { ItemController::getInstance().c10588(); }
    static void askOwn() { ItemController::getInstance().c10589(); }
    static void checkRed() { ItemController::getInstance().checkRedTips(); }
};

// The text names an item in its colour, and before it whoever won it.
template <class... Winner> std::string wonText(const std::string& text, int bid, const Winner&... name) {
    const ItemInfoVo& item = ItemConfig::infoOf(bid);
    return ::fill(text, escapeMarkup(name)..., GameConfig::ColorMap::itemEx(item.quality), item.name);
}
template <class... Winner> std::string wonText(int text, int bid, const Winner&... name) {
    return wonText(Language::get("equip", text), bid, name...);
}
