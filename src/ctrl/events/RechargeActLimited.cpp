// The activities of limited time whose pages are in the hub.
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/role/RankController.h"
#include "shop.pb.h"

using namespace GameConfig;

namespace {

constexpr int kRedPack = 500;  // the window
// Keeps purchases of other shops out of the counts when s12541 reports one.
constexpr int kFavourableShop = 15;  // a type of the table `shop`

// A shop item without an entry was not bought, so it counts as 0.
int numOf(const auto& bought, int shopId) {
    const auto found = std::ranges::find(bought, shopId, &msg::ShopNum::shop_id);
    return found == bought.end() ? 0 : found->num();
}

// Writes the number as the new total and does not add to the old one. A caller that knows only an
// increase has to add it first.
void setNum(auto& bought, int shopId, int num) {
    auto found = std::ranges::find(bought, shopId, &msg::ShopNum::shop_id);
    if (found == bought.end()) {
        bought.Add()->set_shop_id(shopId);
        // Adding can move the list's storage, which makes the iterator from before invalid, so it
        // is taken anew. The added entry is the last one.
        found = std::prev(bought.end());
    }
    found->set_num(num);
}

}  // namespace

void RechargeActController::followLimited() {
    // --- Red packets
    on([](const msg::s13625& d) { EventManager::dispatch(EVENT_DAILY_REDPACK_LIST, d); });
    // The message is shown for success and failure alike; only a code other than 0 opens the
    // window and passes the packet on.
    on([](const msg::s13626& d) {
        Message::showMsg(d.msg());
        if (!d.code()) return;
        UIManager::loadUILayer(kRedPack, d);
        EventManager::dispatch(EVENT_DAILY_REDPACK_ITEM, d);
    });
    // Code 1 asks for the dot and any other code puts it out. setRed still keeps it out when the
    // activity is over.
    on([this](const msg::s13627& d) { setRed(17, d.code() == 1); });

    // --- The tree
    const auto treeChanged = [this] {
        // For the two small updates below, which change counts of a state that is already there.
        EventManager::dispatch(EVENT_DAILY_TREE);
        checkDailyTreeRed();
    };
    // Brings the whole state of the tree. The check comes last because it reads the list, the
    // counts, the minimum and the claims set just before.
    on([this](const msg::s13655& d) {
        dailyTreeUpItem = d.up_item();
        dailyTreeUpGold = d.up_gold();
        dailyTreeTimes = d.curr_times();
        dailyTreeTimesOwn = d.single_cnt();
        dailyTreeShow = d.tree_show();
        dailyTreeList = d.reward();
        dailyTreeMinTimes = d.private_cnt();
        // The set is replaced and not extended, so only claims that the server lists remain.
        dailyTreeGet = {d.take_list().begin(), d.take_list().end()};
        checkDailyTreeRed();
    });
    on([this, treeChanged](const msg::s13656& d) {
        // A claim carries the goal's count in arg, which closes that goal for the dot. Any other
        // type is one more use of the tree and raises both the role's own and the common count by
        // one.
        if (d.type() == TreeClaim) dailyTreeGet.insert(d.arg());
        else ++dailyTreeTimesOwn, ++dailyTreeTimes;
        treeChanged();
    });
    on([this, treeChanged](const msg::s13657& d) {
        // This is the full common count, not an increase, so it also corrects what s13656 counted
        // up locally.
        dailyTreeTimes = d.times();
        treeChanged();
    });

    // --- Festival bosses
    SceneExit::define(*this, SceneMode::festivalboss, [this] { c13661({}); });
    on([this](const msg::s13660& d) {
        // Must be stored before the check, which reads the list through _festivalBoss.
        _festivalBoss = d;
        checkFestivalBossRed();
        EventManager::dispatch(EVENT_FESTIVAL_BOSS_UPDATE);
    });
    on([](const msg::s13661& d) {
        if (auto* battle = AutoBattle::get(); battle && d.type() == 1) battle->startHangUp(HangUpType::Attack);
    });
    // Changes a single point. Without a list there is nothing to change, and the check below could
    // not run.
    on([this](const msg::s13662& d) {
        if (!_festivalBoss) return;
        // A point is known by the boss's id and both coordinates together, since one boss can have
        // several points. A message that fits none leaves the list as it was.
        for (msg::FestivalBoss& boss : *_festivalBoss->mutable_list())
            for (msg::BossPoint& point : *boss.mutable_xy_list())
                if (boss.mon_bid() == d.mon_bid() && point.pos_x() == d.pos_x() && point.pos_y() == d.pos_y())
                    point.set_is_alive(d.is_alive());
        checkFestivalBossRed();
        EventManager::dispatch(EVENT_FESTIVAL_BOSS_UPDATE);
    });

    // --- Lucky treasure, limited shop, rewards by rank
    on([this](const msg::s13671& d) { _luckyTreasure = d; });
    on([this](const msg::s13672& d) {
        // The later answers only adjust the data from s13671, so they are dropped until it has
        // come.
        if (!_luckyTreasure) return;
        if (!d.code()) return EventManager::dispatch(EVENT_LUCKY_TREASURE_FAIL);
        // Stored before the event goes out, so that listeners who read the stored data find the
        // new points.
        _luckyTreasure->set_point_curr(d.point_curr());
        EventManager::dispatch(EVENT_LUCKY_TREASURE_UPDATE, d);
    });
    on([this](const msg::s13682& d) {
        // The activity type in the packet decides whether it is meant for this shop; others are
        // ignored, as in s13683.
        if (d.activity_type() != ActivityIconId::shopLimit) return;
        dailyShopList = d.datas();
        for (const msg::GoodsBought& goods : d.list()) dailyShopGet[goods.gold()] = goods.buy_cnt();
        checkDailyShopLimitRed();
    });
    on([this](const msg::s13683& d) {
        if (d.activity_type() != ActivityIconId::shopLimit) return;
        // The server sends the total bought at this price, so it overwrites and does not add.
        dailyShopGet[d.gold()] = d.buy_cnt();
        EventManager::dispatch(EVENT_DAILY_SHOP_LIMIT);
    });
    on([this](const msg::s13690& d) { dailyRank[d.activity_id()] = d.confs(); });
    // Offers the rewards by place to whoever asks for an activity. If no s13690 came for it, the
    // answer is empty. A find is used so that asking does not create an entry.
    placeRewards.provide(*this, [this](int activity) {
        PlaceRewards rewards;
        if (const auto places = dailyRank.find(activity); places != dailyRank.end())
            for (const msg::PlaceReward& place : places->second) rewards[place.index()] = Reward::list(place.items());
        return rewards;
    });

    // --- Fireworks, recharge reward, double experience. The dots of the first and the last only say that there is something new.
    on([this](const msg::s12513& d) {
        _fireWorkInfo = d;
        // The dot depends on the begin time, not on the content, so another packet in the same run
        // does not light it again.
        tellOfNews(8);
    });
    on([this](const msg::s12512& d) {
        if (d.activity_type() != ActivityIconId::rechargeReward) return;
        _rechargeReward = d;
        // Status 2 is what s12514 writes below, so a reward that was already finished comes in
        // without a dot.
        setRed(9, d.status() != 2);
    });
    on([this](const msg::s12514& d) {
        if (d.activity_type() != ActivityIconId::rechargeReward || !_rechargeReward) return;
        // Changes the stored status as well as the dot. Otherwise actRechargeRedpoint could light
        // it again from the old status.
        _rechargeReward->set_status(2);
        setRed(9, false);
    });
    on([this](const msg::s12511& d) {
        _doubleExp = d;
        tellOfNews(10);
    });

    // --- Point goals
    on([this](const msg::s13675& d) {
        if (d.type() != ActivityIconId::allHappy) return;
        _allHappyInfo = d;
        checkAllHappyRed();
    });
    on([this](const msg::s13676& d) {
        if (d.type() != ActivityIconId::allHappy || !_allHappyInfo) return;
        _allHappyInfo->set_point(d.point());
        // The packet carries only goals that changed. Each one replaces the stored goal of the
        // same id; the others keep their progress, and an unknown id is not added.
        for (msg::GoalProgress& goal : *_allHappyInfo->mutable_dest_list())
            for (const msg::GoalProgress& changed : d.dest_list())
                if (changed.id() == goal.id()) goal = changed;
        EventManager::dispatch(EVENT_ALL_HAPPY_UPDATE, d);
        checkAllHappyRed();
    });
    on([this](const msg::s13677& d) {
        if (d.activity_type() != ActivityIconId::allHappy || !_allHappyInfo) return;
        // Recorded before the check, which would otherwise still find this goal unclaimed.
        _allHappyInfo->add_take_list(d.point());
        EventManager::dispatch(EVENT_ALL_HAPPY_GET_REWARD, d);
        checkAllHappyRed();
    });

    // --- Favourable purchases
    on([this](const msg::s13680& d) { _favourableList = d; });
    on([this](const msg::s13681& d) {
        if (!_favourableList) return;
        // For the whole server the packet gives the total, so it is written as it is, unlike the
        // role's own count in s12541.
        setNum(*_favourableList->mutable_world(), d.shop_id(), d.num());
        EventManager::dispatch(EVENT_ALL_FAVOURABLE_BUY_UPDATE);
    });
    on([this](const msg::s12541& d) {
        // The answer covers purchases in other shops too. Only a success with an item of the right
        // type in the table may change the count.
        if (!_favourableList || d.code() != 1 || GetConfig("shop")[d.id()]["type"].toInt() != kFavourableShop) return;
        // Here the packet tells only how many were bought now. With 2 stored and 3 bought, 5 is
        // written.
        setNum(*_favourableList->mutable_self(), d.id(), getSelfBuyNumById(d.id()) + d.num());
        EventManager::dispatch(EVENT_ALL_FAVOURABLE_BUY_UPDATE);
    });

    // --- Exchange
    on([this](const msg::s10572& d) {
        if (d.type() != ActivityIconId::dailyExchange) return;
        dailyExchangeList = d.data();
        // The counts are kept by offer id, and checkTimeExchangeRed compares them with each
        // offer's limit.
        for (const msg::ExchangeNum& offer : d.list()) dailyExchangeGet[offer.id()] = offer.num();
        checkTimeExchangeRed();
        EventManager::dispatch(EVENT_DAILY_EXCHANGE);
    });
    on([this](const msg::s10573& d) {
        if (d.type() != ActivityIconId::dailyExchange) return;
        // The packet names no number, so each one counts as one exchange. An offer without an
        // entry starts from 0 and becomes 1.
        ++dailyExchangeGet[d.id()];
        checkTimeExchangeRed();
        EventManager::dispatch(EVENT_DAILY_EXCHANGE);
    });

    // --- Double dungeons, marriage
    on([this](const msg::s13652& d) {
        dailyDungDouble = {d.list().begin(), d.list().end()};
        checkDungDoubleRed();
    });
    on([this](const msg::s13075& d) { dailyOnlyYouList = d.list(); });
    on([](const msg::s13076& d) { EventManager::dispatch(EVENT_DAILY_MARRY_RANK, d); });
}

// Until s13680 has brought the lists, both counts read as 0.
int RechargeActController::getWorldBuyNumById(int shopId) const { return _favourableList ? numOf(_favourableList->world(), shopId) : 0; }
int RechargeActController::getSelfBuyNumById(int shopId) const { return _favourableList ? numOf(_favourableList->self(), shopId) : 0; }
