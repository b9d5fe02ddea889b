// The role's own requests: records, life, modes, pools, name, attribute points, titles, fashions and divine weapons.
#include "core/config/GameConfig.h"
#include "core/config/GodWeaponConfig.h"
#include "core/config/HpMpConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/config/TitleConfig.h"
#include "core/system/GetConfig.h"
#include "fairy.pb.h"
#include "practice/RoleRecord.h"
#include "practice/role/Buffs.h"
#include "practice/social/Marriages.h"
#include "practice/world/Land.h"

namespace Look = GameConfig::Look;

namespace {

// Codes of the assets that pay() and addAsset() deal with.
constexpr int kGold = 2, kCoinBind = 5;
constexpr int64_t kFightSeconds = 7;
constexpr int kReliveCost = 10;
constexpr int64_t kProtects = 10;  // seconds after a revival

// The free points are worked out anew before each sending; `points` itself only has to be right
// about what was spent.
const msg::s10241& pointsOf(RoleRecord& role) {
    role.points.set_point(role.freePoints());
    return role.points;
}

// Weapon, cloth, off hand, bubble and frame are the types with a look; for any other the answer is
// 0.
int lookOfFashion(int type) {
    switch (type) {
        case 121: return Look::Weapon;
        case 132: return Look::Cloth;
        case 142: return Look::OffHand;
        case 151: return Look::ChatBubble;
        case 161: return Look::HeadFrame;
        default: return 0;
    }
}

// Works out the look from the worn list and the hide flag, so both must be changed before the
// call. A look of 0 takes the old one off. Worn ids must have a row, as it is read unchecked.
void showFashion(RoleRecord& role, int type) {
    const auto& worn = role.fashion.wear();
    const auto shown = std::ranges::find_if(worn, [type](int id) { return RoleFashionConfig::getFashion(id)->type == type; });
    role.show(lookOfFashion(type), shown != worn.end() && !role.fashion.is_hide() ? RoleFashionConfig::getFashion(*shown)->resId : 0);
}

// The ids of sysCompare are used directly as RoleRecord::Source, so the configuration and that
// enum have to agree.
void addPowerParts(RoleRecord& role, google::protobuf::RepeatedPtrField<msg::PowerPart>& parts) {
    for (const Value& system : GetConfig("sns")["sysCompare"].items()) {
        auto* part = parts.Add();
        part->set_id(system["id"].toInt());
        part->set_val(role.powerFrom(static_cast<RoleRecord::Source>(part->id())));
    }
}

}  // namespace

// Collects from spent points, divine weapons, titles and the rank title. Every owned title counts,
// so which one is shown makes no difference, and handlers that change one of these sources call
// update() afterwards.
GIVES_ATTRS(Other) {
    for (const msg::AttrVal& spent : role.points.lists()) attrs.add(spent.code(), static_cast<double>(spent.val()));
    // The level is the index into the weapon's list; c11355 raises it only while the current row
    // has a maxExp.
    for (const msg::GodWeapon& weapon : role.weapons.list())
        attrs.add(GodWeaponConfig::getWeapon(weapon.type())["list"].at(static_cast<size_t>(weapon.lev()))["attr"]);
    for (const msg::Title& title : role.titles.titles()) attrs.add(TitleConfig::getTitleInfoByBid(title.bid())["attr"]);
    // The rank title has no record of its own: the value of its look is the rank.
    for (const msg::Show& look : role.all.animate())
        if (look.key() == Look::RankTitle) attrs.add(TitleConfig::getTouxian(static_cast<int>(look.val()))["attr"]);
}

GIVES_ATTRS(Fashions) {
    // How many of each fashion are active decides the attributes, whether it is worn or not; the
    // level of the fashion bag adds power on top.
    std::map<int, int> active;
    for (const msg::FashionNum& fashion : role.fashion.list()) active[fashion.id()] = fashion.num();
    for (const auto& [code, value] : RoleFashionConfig::getFashionAttrByMap(active)) attrs.add(code, static_cast<double>(value));
    attrs.power += RoleFashionConfig::getFashionBag(role.fashion.lev())["power"].toInt64();
}

// --- The records

PRACTICE(c10200) {
    // Runs first, so that whatever it changes in the record is already in the answer.
    player.silently([&player] { followBuffs(player); });
    player.send(RoleRecord::of(player).all);
}
PRACTICE(c10201) { player.send(RoleRecord::of(player).all.base()); }
PRACTICE(c10202) { player.send(RoleRecord::of(player).all.assets()); }
PRACTICE(c10203) { player.send(RoleRecord::of(player).all.info()); }
PRACTICE(c10256) {
    msg::s10256 answer;
    *answer.mutable_attrs() = RoleRecord::of(player).all.info();
    player.send(answer);
}

PRACTICE(c10209) {
    const auto other = knownPerson(player.practice(), request.rid());
    // An unknown rid gets no answer at all.
    if (!other) return;
    msg::s10209 answer;
    msg::PlayerInfo& info = *answer.mutable_player_info();
    introduce(info, *other);
    info.set_vip_lv(other->vip_lv());
    info.set_guild_name(other->guild_name());
    info.set_marry_name(other->obj_name());
    *info.mutable_heart_locket() = Couples::lockOf(player, *other);
    *info.mutable_animates() = other->animate();
    *info.mutable_eqms() = wornBy(player.practice(), *other);
    if (const auto* fairy = player.practice().stateOf<msg::s10583>(other->rid())) info.set_fairy(fairy->fairy());
    // Only somebody for whom there is a player record gets this list filled; the asking player's
    // own list is filled in any case.
    if (Practice::Player* record = player.practice().player(other->rid()))
        addPowerParts(RoleRecord::of(*record), *info.mutable_helf_power_list());
    addPowerParts(RoleRecord::of(player), *info.mutable_self_power_list());
    player.send(answer);
}

// --- Life

PRACTICE(c10211) {
    enum Method { AtPoint = 1, OnTheSpot = 2 };  // 3 is AtPoint on some boss maps
    RoleRecord& role = RoleRecord::of(player);
    if (!role.isDead()) return player.refuse<msg::s10211>("仙友安然无恙，无需复活！");
    // The gold is taken within the check, and only for a revival on the spot. It comes after the
    // check for death, so that the living pay nothing, and no refusal follows it.
    if (request.method() == OnTheSpot && !role.payGold(kReliveCost)) return player.refuse<msg::s10211>("元宝不足，无法原地复活！");
    const int64_t most = role.all.info().hp_max();
    player.state<FightBuffs>() = {};  // what held it ended with its life
    // On the spot life is full, otherwise half of the maximum rounded down: 1001 gives 500.
    role.revive(request.method() == OnTheSpot ? most : most / 2);
    msg::s10211 answer;
    answer.set_hp(role.hp());
    if (request.method() != OnTheSpot) Land::toRelivePoint(player);
    player.grant("", answer);
    // Given last, because the reset of FightBuffs above would take the protection away again.
    giveBuff(player, GameConfig::BuffBidConst::Protect1, player.practice().time() + kProtects);
}

PRACTICE(c10214) {
    // A fight lasts until seven seconds after the last blow: with lastFight at 100, second 106
    // still counts and second 107 does not. `code` and `status` are opposites.
    const bool fights = player.practice().time() - RoleRecord::of(player).lastFight < kFightSeconds;
    msg::s10214 answer;
    answer.set_code(!fights);
    answer.set_status(fights);
    player.send(answer);
}

PRACTICE(c10216) {
    RoleRecord& role = RoleRecord::of(player);
    // A mode outside 0 to Team is dropped without an answer.
    if (request.mode() < 0 || request.mode() > GameConfig::RoleMode::Team) return;
    role.base().set_mode(request.mode());
    msg::s10216 answer;
    answer.set_mode(request.mode());
    player.send(answer);
    // The player gets s10216 and the others s10217, which has to name whose mode it is.
    msg::s10217 seen;
    seen.set_rid(role.base().rid());
    seen.set_srv_id(role.base().srv_id());
    seen.set_mode(request.mode());
    role.tellOthers(seen);
}

// Some attributes bring life back, again and again.
PRACTICE_AFTER(c10200) {
    constexpr double kRecovers = 5;
    // The rate is read again at each turn, so changed attributes count from the next one.
    player.every(kRecovers, [&player] { RoleRecord::of(player).recover(RoleRecord::of(player).all.info().hp_reg()); });
}

// --- HP and MP pools

PRACTICE(c10222) {
    RoleRecord& role = RoleRecord::of(player);
    // Kept between 0 and 100, and the answer carries what was kept: a request for 150 comes back
    // as 100.
    role.all.set_hp_pool_rate(std::clamp(request.hp_pool_rate(), 0, 100));
    role.all.set_mp_pool_rate(std::clamp(request.mp_pool_rate(), 0, 100));
    msg::s10222 answer;
    answer.set_hp_pool_rate(role.all.hp_pool_rate());
    answer.set_mp_pool_rate(role.all.mp_pool_rate());
    player.send(answer);
}

PRACTICE(c10223) { player.send(RoleRecord::of(player).pools); }

PRACTICE(c10552) {
    RoleRecord& role = RoleRecord::of(player);
    const Value& filling = HpMpConfig::getConfigByLevType(role.base().lev(), request.buy_type());
    msg::s10552 answer;
    answer.set_buy_type(request.buy_type());
    // pay() stands last, so nothing is taken for an unknown filling or a number below 1. If any
    // part fails, ret_code stays unset and only the plain answer goes out.
    if (filling && request.buy_num() > 0 && role.pay(kCoinBind, filling["coin_bind"].toInt64() * request.buy_num())) {
        const int64_t more = filling["val"].toInt64() * request.buy_num();
        // Type 1 fills the HP pool; any other type that has a row fills the MP pool.
        if (request.buy_type() == 1) role.pools.set_hp_pool_val(role.pools.hp_pool_val() + more);
        else role.pools.set_mp_pool_val(role.pools.mp_pool_val() + more);
        answer.set_ret_code(1);
        msg::s10229 left;
        left.set_code(request.buy_type());
        left.set_val(request.buy_type() == 1 ? role.pools.hp_pool_val() : role.pools.mp_pool_val());
        player.send(left);
    }
    player.send(answer);
}

// --- Name, head and time away

PRACTICE(c10224) {
    RoleRecord::of(player).base().set_face_id(request.action());
    msg::s10224 answer;
    answer.set_code(1);
    answer.set_action(request.action());
    player.send(answer);
}

PRACTICE(c10232) {
    RoleRecord& role = RoleRecord::of(player);
    Accounts& accounts = player.practice().accounts();
    msg::s10232 answer;
    // The name is checked before anything is taken. Then the free renames are used up, after them
    // one item is taken, and gold is paid only if the item is lacking and the client agreed with
    // is_buy. With one free rename, the first costs nothing (0 >= 1 fails) and the second asks for
    // the item.
    if (!accounts.refusal(player.server(), request.new_name()).empty()) answer.set_ret_code(2);
    else if (const Value& cost = GetConfig("misc")["change_name"]; player.state<msg::s10240>().used_times() >= cost["free"].toInt() &&
             !role.takeItem(cost["item"].toInt(), 1) && !(request.is_buy() && role.pay(kGold, cost["gold"].toInt64())))
        answer.set_ret_code(3);
    else {
        answer.set_ret_code(1);
        auto& renames = player.state<msg::s10240>();
        renames.set_used_times(renames.used_times() + 1);
        // The name stands both in the record and in the account's role. Both have to change before
        // save(), or the two would differ.
        role.base().set_name(request.new_name());
        player.role().set_name(request.new_name());
        accounts.save();
        msg::s10233 seen;
        seen.set_rid(role.base().rid());
        seen.set_srv_id(role.base().srv_id());
        seen.set_name(request.new_name());
        role.tellAll(seen);
        player.send(renames);
    }
    player.send(answer);
}

PRACTICE(c10240) { player.send(player.state<msg::s10240>()); }

// Who was away for a while has gone on fighting, as long as there was time for that. Cards bring more of it.
PRACTICE(c10246) {
    constexpr int64_t kFirst = 36'000, kLeast = 60, kBeastTakes = 120;  // seconds
    RoleRecord& role = RoleRecord::of(player);
    auto& left = player.state<msg::s10246>();
    // Type 0 marks somebody who never asked before: they start with ten hours, once.
    if (!left.type()) left.set_time(kFirst), left.set_type(1);
    // The time away is set to 0 as it is read, so that asking twice does not pay twice. What
    // counts is limited by the time left.
    const int64_t away = std::min(std::exchange(role.awayTime, 0), left.time());
    // Less than a minute costs no time and brings no gain.
    if (away >= kLeast) left.set_time(left.time() - away);
    msg::s10246 answer;
    answer.set_time(left.time());
    player.send(answer);
    if (away < kLeast) return;
    const Value& material = GodWeaponConfig::getWeapon(1)["item"].at(0);
    msg::s10245 gain;
    gain.set_time(away);
    gain.set_old_lev(role.base().lev());
    // Divisions round down, so only whole steps pay: 7200 seconds away make 60 beasts, 120 * 100 =
    // 12000 coins and 1 + 2 = 3 items.
    gain.set_exp(away / kBeastTakes * expOfBeast(role.base().lev()));
    gain.set_coin(away / 60 * 100);
    auto* item = gain.add_items();
    item->set_bid(material.toInt());
    item->set_num(1 + away / 3600);
    role.addItem(item->bid(), item->num());
    role.addAsset(kCoinBind, gain.coin());
    role.addExp(gain.exp());
    // Read after addExp(), which may have raised the level; old_lev and the experience go by the
    // level before it.
    gain.set_new_lev(role.base().lev());
    player.send(gain);
}

// --- Attribute points

PRACTICE(c10241) { player.send(pointsOf(RoleRecord::of(player))); }

PRACTICE(c10242) {
    constexpr int kFirst = 28, kLast = 31;
    RoleRecord& role = RoleRecord::of(player);
    int64_t sum = 0;
    bool isSound = request.lists_size() > 0;
    for (const msg::AttrVal& entry : request.lists()) {
        // One bad entry spoils the whole request. Holding each value to the free points also keeps
        // the sum from running away on huge numbers.
        isSound = isSound && entry.code() >= kFirst && entry.code() <= kLast && entry.val() > 0 && entry.val() <= role.freePoints();
        sum += isSound ? entry.val() : 0;
    }
    // The sum is needed as well: with 10 free points, two entries of 6 each pass alone but make
    // 12. Nothing is spent before this, so a request counts wholly or not at all.
    if (!isSound || sum > role.freePoints()) return player.refuse<msg::s10242>("潜能点不足，无法加点！");
    for (const msg::AttrVal& entry : request.lists()) {
        msg::AttrVal& spent = entryOf(*role.points.mutable_lists(), entry.code());
        // Points add to those the attribute already has.
        spent.set_val(spent.val() + entry.val());
    }
    player.send(pointsOf(role));
    role.update();
    player.grant<msg::s10242>();
}

// --- Titles

PRACTICE(c12801) { player.send(RoleRecord::of(player).titles); }

PRACTICE(c12802) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s12802 answer;
    answer.set_bid(request.bid());
    if (!std::ranges::count(role.titles.titles(), request.bid(), &msg::Title::bid)) return player.refuse("尚未获得该称号", answer);
    role.titles.set_show_bid(request.bid());
    role.show(Look::Title, request.bid());
    player.grant("称号佩戴成功", answer);
}

PRACTICE(c12803) {
    RoleRecord& role = RoleRecord::of(player);
    // Bid 0 is refused by itself, because it would equal the show_bid of somebody who wears no
    // title.
    if (!request.bid() || role.titles.show_bid() != request.bid()) return player.refuse<msg::s12803>("尚未佩戴该称号");
    role.titles.set_show_bid(0);
    role.show(Look::Title, 0);
    player.grant<msg::s12803>("称号已取下");
}

PRACTICE(c12810) {
    RoleRecord& role = RoleRecord::of(player);
    const auto worn = std::ranges::find(role.all.animate(), Look::RankTitle, &msg::Show::key);
    // Without a rank title the look counts as 0, so the first promotion leads to rank 1.
    const int next = (worn == role.all.animate().end() ? 0 : static_cast<int>(worn->val())) + 1;
    const Value &row = TitleConfig::getTouxian(next), &cost = row["costItem"].at(0);
    if (!row) return player.refuse<msg::s12810>("头衔已至巅峰");
    if (role.all.info().power() < row["powerMin"].toInt64()) return player.refuse<msg::s12810>("战力不足，无法晋升");
    // Last of the checks, since the items are not given back. A rank without a cost skips it.
    if (cost && !role.takeItem(cost.at(0).toInt(), cost.at(1).toInt64())) return player.refuse<msg::s12810>("封神令不足，无法晋升");
    role.show(Look::RankTitle, next);
    // Comes after the look is changed, because the attributes of the rank title are read from that
    // look.
    role.update();
    msg::s12810 answer;
    answer.set_touxian(next);
    player.grant("头衔晋升成功", answer);
}

// --- Fashions

NEW_ROLE {
    constexpr int kFrom = 60;  // they make newcomers far too strong
    if (role.base().lev() < kFrom) return;
    for (const int type : {121, 132, 142, 151, 161})
        for (const int id : RoleFashionConfig::getFashionByType(type))
            if (const FashionRow* row = RoleFashionConfig::getFashion(id);
                row->index == 1 && (!row->career || row->career == role.base().career()))
                role.addItem(row->actItem, 2);
}

PRACTICE(c11340) {
    RoleRecord& role = RoleRecord::of(player);
    role.fashion.set_is_hide(request.is_hide() != 0);
    msg::s11340 answer;
    answer.set_is_hide(role.fashion.is_hide());
    player.send(answer);
    // The looks are worked out again only now, as showFashion() reads the flag set above.
    for (int id : role.fashion.wear()) showFashion(role, RoleFashionConfig::getFashion(id)->type);
}

PRACTICE(c11341) { player.send(RoleRecord::of(player).fashion); }

// Refusals have no answer.
PRACTICE(c11342) {
    RoleRecord& role = RoleRecord::of(player);
    const ItemInfoVo* item = ItemConfig::getItemByBid(request.item_bid());
    const FashionRow* row = item ? RoleFashionConfig::getFashion(item->effect["fashion"].toInt()) : nullptr;
    // A career of 0 in the row means that everybody may use it.
    if (!row || (row->career && row->career != role.base().career())) return;
    const auto known = std::ranges::find(role.fashion.list(), row->id, &msg::FashionNum::id);
    const int active = known == role.fashion.list().end() ? 0 : known->num();
    // With maxNum 5 and 3 active, at most 2 more are accepted. The items are taken only once the
    // number fits.
    if (request.item_num() > row->maxNum - active || !role.takeItem(item->bid, request.item_num())) return;
    msg::FashionNum& now = entryOf(*role.fashion.mutable_list(), row->id);
    now.set_num(active + request.item_num());
    msg::s11341 answer;
    // s11341 answers several requests, and its code tells which part is filled: 1 an activated
    // fashion, 2 the bag's level and experience, 3 what is worn.
    answer.set_code(1);
    *answer.add_list() = now;
    player.send(answer);
    role.update();
}

PRACTICE(c11343) {
    RoleRecord& role = RoleRecord::of(player);
    const FashionRow* row = RoleFashionConfig::getFashion(request.id());
    if (!row || !std::ranges::count(role.fashion.list(), row->id, &msg::FashionNum::id)) return;
    auto& worn = *role.fashion.mutable_wear();
    // Everything of the same type goes first, so at most one fashion of a type is worn. For types
    // other than 0 this is all that happens, which takes the fashion off.
    worn.erase(std::remove_if(worn.begin(), worn.end(), [row](int id) { return RoleFashionConfig::getFashion(id)->type == row->type; }),
        worn.end());
    if (request.type() == 0) worn.Add(row->id);
    msg::s11341 answer;
    answer.set_code(3);
    *answer.mutable_wear() = worn;
    player.send(answer);
    showFashion(role, row->type);
}

PRACTICE(c11344) {
    RoleRecord& role = RoleRecord::of(player);
    // A copy, because takeItem() changes the bag while this loop goes through it.
    const msg::Bag bag = role.bag();
    int64_t exp = role.fashion.exp();
    int lev = role.fashion.lev();
    for (const msg::BagItem& item : bag.items())
        if (std::ranges::count(request.id(), item.id()) && ItemConfig::isFashion(item.bid()) && role.takeItem(item.bid(), item.quantity()))
            if (const FashionRow* fashion = RoleFashionConfig::getFashion(ItemConfig::getItemByBid(item.bid())->effect["fashion"].toInt()))
                exp += fashion->exp * item.quantity();
    // One request may bring several levels. If level 0 needs 100 and level 1 needs 120, 250
    // experience ends at level 2 with 30 left.
    for (;;) {
        const int64_t most = RoleFashionConfig::getFashionBag(lev)["expMax"].toInt64();
        // No expMax means there is no further level; experience then just gathers.
        if (!most || exp < most) break;
        exp -= most;
        ++lev;
    }
    role.fashion.set_lev(lev);
    role.fashion.set_exp(exp);
    msg::s11341 answer;
    answer.set_code(2);
    answer.set_lev(lev);
    answer.set_exp(exp);
    player.send(answer);
    role.update();
}

// --- Divine weapons

PRACTICE(c11354) { player.send(RoleRecord::of(player).weapons); }

// A refusal has no answer either.
PRACTICE(c11355) {
    RoleRecord& role = RoleRecord::of(player);
    const ItemInfoVo* item = ItemConfig::getItemByBid(request.item_bid());
    const Value& gives = item ? item->effect["god_weapon"] : Value();
    // The item's effect holds the weapon's type first and the experience for one item second.
    const int type = gives.at(0).toInt();
    const Value& levels = GodWeaponConfig::getWeapon(type)["list"];
    if (!levels) return;
    msg::GodWeapon& weapon = entryOf(*role.weapons.mutable_list(), type);
    // A weapon without a next level is turned down before any item is taken.
    if (!levels.at(static_cast<size_t>(weapon.lev()) + 1) || !role.takeItem(request.item_bid(), request.item_num())) return;
    weapon.set_exp(weapon.exp() + gives.at(1).toInt64() * request.item_num());
    for (;;) {
        const int64_t most = levels.at(static_cast<size_t>(weapon.lev()))["maxExp"].toInt64();
        // What is left after a level carries over to the next; a row without maxExp ends the
        // climb.
        if (!most || weapon.exp() < most) break;
        weapon.set_exp(weapon.exp() - most);
        weapon.set_lev(weapon.lev() + 1);
    }
    msg::s11354 answer;
    *answer.add_list() = weapon;
    player.send(answer);
    role.update();
}
