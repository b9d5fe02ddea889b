// The role's own requests: records, life, modes, pools, name, attribute points, titles, fashions and divine weapons.
#include "core/config/GameConfig.h"
#include "core/config/GodWeaponConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/config/TitleConfig.h"
#include "core/system/GetConfig.h"
#include "practice/Land.h"
#include "practice/RoleRecord.h"

namespace Look = GameConfig::Look;

namespace {

constexpr int kGold = 2, kGoldBind = 3, kCoinBind = 5;
// The role counts as fighting for this long after its last fight; c10214 reports it.
constexpr int64_t kFightSeconds = 7;
constexpr int kReliveCost = 10;

msg::s10241 pointsOf(const RoleRecord& role) {
    msg::s10241 answer;
    answer.set_point(role.freePoints());
    for (const auto& [code, spent] : role.points) {
        auto* entry = answer.add_lists();
        entry->set_code(code);
        entry->set_val(spent);
    }
    return answer;
}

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

void showFashion(RoleRecord& role, int type) {
    // c11343 lets in one fashion of a type at a time, and only ids that have a row, so the first
    // match is the one worn and the row can be used directly.
    const auto worn = std::ranges::find_if(role.worn, [type](int id) { return RoleFashionConfig::getFashion(id)->type == type; });
    const bool shows = worn != role.worn.end() && !role.fashionHide;
    // 0 clears the look, both when nothing of the type is worn and when fashions are hidden.
    role.show(lookOfFashion(type), shows ? RoleFashionConfig::getFashion(*worn)->resId : 0);
}

msg::s11354 weaponsOf(const RoleRecord& role, int only = 0) {
    msg::s11354 answer;
    for (const auto& [type, weapon] : role.weapons) {
        // With 0 for only, the list has all weapons; otherwise just the one that changed.
        if (only && type != only) continue;
        auto* entry = answer.add_list();
        entry->set_type(type);
        entry->set_lev(weapon.lev);
        entry->set_exp(weapon.exp);
    }
    return answer;
}

// What each of the compared systems adds to the role's power.
void addPowerParts(const RoleRecord& role, google::protobuf::RepeatedPtrField<msg::PowerPart>& parts) {
    constexpr int kFashions = 7;
    // The sum of the wardrobe level's power and, for each fashion, the power of the grade that its
    // count has reached.
    int64_t power = RoleFashionConfig::getFashionBag(role.fashionLev)["power"].toInt64();
    for (const auto& [id, count] : role.fashions) power += RoleFashionConfig::getFashion(id)->grade(count).power;
    auto* part = parts.Add();
    part->set_id(kFashions);
    part->set_val(power);
}

}  // namespace

// --- The records

PRACTICE(c10200) { player.send(RoleRecord::of(player).all); }
PRACTICE(c10201) { player.send(RoleRecord::of(player).all.base()); }
PRACTICE(c10202) { player.send(RoleRecord::of(player).all.assets()); }
PRACTICE(c10203) { player.send(RoleRecord::of(player).all.info()); }
PRACTICE(c10256) {
    msg::s10256 answer;
    *answer.mutable_attrs() = RoleRecord::of(player).all.info();
    player.send(answer);
}
PRACTICE(c10511) {
    msg::s10511 answer;
    // Each code asked for gets an entry, in the order of the request. For other bags than the main
    // one it holds the code alone.
    for (const std::string& code : request.bag_code())
        if (code == GameConfig::BagCode::Bag) *answer.add_bags() = RoleRecord::of(player).bag();
        else answer.add_bags()->set_bag_code(code);
    player.send(answer);
}

PRACTICE(c10209) {
    for (Practice::Player* other : player.practice().players()) {
        const msg::s10208& all = RoleRecord::of(*other).all;
        const msg::s10201& base = all.base();
        // Just the players present are searched; if the role isn't among them, the request stays
        // without an answer.
        if (base.rid() != request.rid()) continue;
        msg::s10209 answer;
        msg::PlayerInfo& info = *answer.mutable_player_info();
        info.set_rid(base.rid());
        info.set_srv_id(base.srv_id());
        info.set_name(base.name());
        info.set_lev(base.lev());
        info.set_career(base.career());
        info.set_career_sub(base.career_sub());
        info.set_face_id(base.face_id());
        info.set_power(all.info().power());
        info.set_vip_lv(base.vip_lv());
        info.set_guild_name(base.guild_name());
        info.set_marry_name(base.obj_name());
        *info.mutable_animates() = all.animate();
        // Both lists are built by the same function, so their parts match and the client can
        // compare them.
        addPowerParts(RoleRecord::of(*other), *info.mutable_helf_power_list());
        addPowerParts(RoleRecord::of(player), *info.mutable_self_power_list());
        return player.send(answer);
    }
}

// --- Life

PRACTICE(c10211) {
    enum Method { AtPoint = 1, OnTheSpot = 2 };
    RoleRecord& role = RoleRecord::of(player);
    msg::s10211 answer;
    // Being dead is checked before any payment, so the living aren't charged. On the spot, bound
    // gold is tried first and the other gold only when that fails.
    if (!role.isDead()) answer.set_msg("仙友安然无恙，无需复活！");
    else if (request.method() == OnTheSpot && !role.pay(kGoldBind, kReliveCost) && !role.pay(kGold, kReliveCost)) answer.set_msg("元宝不足，无法原地复活！");
    else {
        const int64_t most = role.all.info().hp_max();
        // On the spot the health is full, otherwise half of it, rounded down: 1001 gives 500.
        role.revive(request.method() == OnTheSpot ? most : most / 2);
        answer.set_code(1);
        answer.set_hp(role.hp());
        if (request.method() == AtPoint) Land::toRelivePoint(player);
    }
    player.send(answer);
}

PRACTICE(c10214) {
    // Strictly less, so exactly seven seconds after the last fight the role is free again. The
    // answer's code is the opposite of its status.
    const bool fights = player.practice().time() - RoleRecord::of(player).lastFight < kFightSeconds;
    msg::s10214 answer;
    answer.set_code(!fights);
    answer.set_status(fights);
    player.send(answer);
}

PRACTICE(c10216) {
    RoleRecord& role = RoleRecord::of(player);
    // A mode out of range is dropped without an answer, and the old one stays.
    if (request.mode() < 0 || request.mode() > GameConfig::RoleMode::Team) return;
    role.base().set_mode(request.mode());
    msg::s10216 answer;
    answer.set_mode(request.mode());
    player.send(answer);
    msg::s10217 seen;
    seen.set_rid(role.base().rid());
    seen.set_srv_id(role.base().srv_id());
    seen.set_mode(request.mode());
    // The player has its own answer in s10216; those who see the role get s10217.
    role.tellOthers(seen);
}

// --- HP and MP pools

PRACTICE(c10222) {
    RoleRecord& role = RoleRecord::of(player);
    // The answer is read back from the record, so the client sees the value in force: 150 comes
    // back as 100.
    role.all.set_hp_pool_rate(std::clamp(request.hp_pool_rate(), 0, 100));
    role.all.set_mp_pool_rate(std::clamp(request.mp_pool_rate(), 0, 100));
    msg::s10222 answer;
    answer.set_hp_pool_rate(role.all.hp_pool_rate());
    answer.set_mp_pool_rate(role.all.mp_pool_rate());
    player.send(answer);
}

PRACTICE(c10223) {
    msg::s10223 answer;
    answer.set_hp_pool_val(RoleRecord::of(player).hpPool);
    answer.set_mp_pool_val(RoleRecord::of(player).mpPool);
    player.send(answer);
}

PRACTICE(c10552) {
    constexpr int64_t kPortion = 50'000, kPrice = 2000;
    RoleRecord& role = RoleRecord::of(player);
    msg::s10552 answer;
    answer.set_buy_type(request.buy_type());
    // Type 1 is the HP pool, type 2 the MP pool. Type and number are tested before pay in the
    // condition below, so a bad request costs nothing.
    const bool isPool = request.buy_type() == 1 || request.buy_type() == 2;
    if (isPool && request.buy_num() > 0 && role.pay(kCoinBind, kPrice * request.buy_num())) {
        int64_t& pool = request.buy_type() == 1 ? role.hpPool : role.mpPool;
        // Three portions add 150,000 to the pool for 6,000 coins.
        pool += kPortion * request.buy_num();
        answer.set_ret_code(1);
        // The new content of the pool goes out ahead of the answer; a refused purchase sends just
        // the answer, without the code.
        msg::s10229 left;
        left.set_code(request.buy_type());
        left.set_val(pool);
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
    // The name is judged before the cost: 2 is a bad name, 3 an unpaid change. Once the free
    // changes are used up, the item is tried first, and gold only if the client agreed to buy.
    if (!accounts.refusal(player.server(), request.new_name()).empty()) answer.set_ret_code(2);
    else if (const Value& cost = GetConfig("misc")["change_name"]; role.renames >= cost["free"].toInt() && !role.takeItem(cost["item"].toInt(), 1) &&
                                                                     !(request.is_buy() && role.pay(kGold, cost["gold"].toInt64())))
        answer.set_ret_code(3);
    else {
        answer.set_ret_code(1);
        // Free changes count as well: with one free, the first finds 0 and costs nothing, the
        // second finds 1 and has to be paid.
        ++role.renames;
        // The name stands in two records, the one in the game and the one in the list of roles at
        // login. Both must change, and save() comes after that.
        role.base().set_name(request.new_name());
        player.role().set_name(request.new_name());
        accounts.save();
        msg::s10233 seen;
        seen.set_rid(role.base().rid());
        seen.set_srv_id(role.base().srv_id());
        seen.set_name(request.new_name());
        role.tellAll(seen);
        msg::s10240 times;
        times.set_used_times(role.renames);
        player.send(times);
    }
    player.send(answer);
}

PRACTICE(c10240) {
    msg::s10240 answer;
    answer.set_used_times(RoleRecord::of(player).renames);
    player.send(answer);
}

// Who was away for a while has gone on fighting, for ten hours at most.
PRACTICE(c10246) {
    constexpr int64_t kMost = 36'000, kLeast = 60, kExpEachMinute = 40;
    RoleRecord& role = RoleRecord::of(player);
    msg::s10246 left;
    left.set_time(kMost);
    left.set_type(1);
    player.send(left);
    // The time is set to 0 as it is read, so a second request brings nothing. Less than a minute
    // is given up too, not saved for later.
    const int64_t away = std::min(std::exchange(role.awayTime, 0), kMost);
    if (away < kLeast) return;
    const Value& material = GodWeaponConfig::getWeapon(1)["item"].at(0);
    msg::s10245 gain;
    gain.set_time(away);
    // The old level is noted before addExp and the new one after it, so that the client can show
    // the rise.
    gain.set_old_lev(role.base().lev());
    // Whole minutes count, at the level before the gain. For 7,290 seconds at level 50 that is 121
    // * 40 * 50 = 242,000 experience, 12,100 coins and 1 + 2 = 3 items.
    gain.set_exp(away / 60 * kExpEachMinute * role.base().lev());
    gain.set_coin(away / 60 * 100);
    auto* item = gain.add_items();
    item->set_bid(material.toInt());
    item->set_num(1 + away / 3600);
    role.addItem(item->bid(), item->num());
    role.addAsset(kCoinBind, gain.coin());
    role.addExp(gain.exp());
    gain.set_new_lev(role.base().lev());
    player.send(gain);
}

// --- Attribute points

PRACTICE(c10241) { player.send(pointsOf(RoleRecord::of(player))); }

PRACTICE(c10242) {
    // The codes of the attributes that points can go to, both ends included.
    constexpr int kFirst = 28, kLast = 31;
    RoleRecord& role = RoleRecord::of(player);
    int64_t sum = 0;
    bool isSound = request.lists_size() > 0;
    for (const msg::AttrVal& entry : request.lists()) {
        // One bad entry spoils the whole request, as isSound never turns true again.
        isSound = isSound && entry.code() >= kFirst && entry.code() <= kLast && entry.val() > 0 && entry.val() <= role.freePoints();
        sum += isSound ? entry.val() : 0;
    }
    msg::s10242 answer;
    // The sum is tested too, since entries can fit one by one but not together: with 10 free
    // points, 6 and 6 are refused. Nothing has been spent up to here.
    if (!isSound || sum > role.freePoints()) answer.set_msg("潜能点不足，无法加点！");
    else {
        // Added to what was spent before, so a code that comes twice in the list gets both values.
        for (const msg::AttrVal& entry : request.lists()) role.points[entry.code()] += entry.val();
        answer.set_code(1);
        player.send(pointsOf(role));
        // The attributes depend on the points, so they are worked out after the change.
        role.update();
    }
    player.send(answer);
}

// --- Titles

PRACTICE(c12801) {
    const RoleRecord& role = RoleRecord::of(player);
    msg::s12801 answer;
    answer.set_show_bid(role.shownTitle);
    for (const auto& [bid, end] : role.titles) {
        auto* title = answer.add_titles();
        title->set_bid(bid);
        title->set_end_time(end);
    }
    player.send(answer);
}

PRACTICE(c12802) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s12802 answer;
    answer.set_bid(request.bid());
    // Only a title that the role owns can be worn. It is noted in shownTitle for the list and
    // shown as a look for others.
    if (role.titles.contains(request.bid())) {
        role.shownTitle = request.bid();
        role.show(Look::Title, request.bid());
        answer.set_code(1);
        answer.set_msg("称号佩戴成功");
    } else
        answer.set_msg("尚未获得该称号");
    player.send(answer);
}

PRACTICE(c12803) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s12803 answer;
    // The first test keeps a request for title 0 from matching a role that wears none.
    if (role.shownTitle && role.shownTitle == request.bid()) {
        role.shownTitle = 0;
        role.show(Look::Title, 0);
        answer.set_code(1);
        answer.set_msg("称号已取下");
    } else
        answer.set_msg("尚未佩戴该称号");
    player.send(answer);
}

PRACTICE(c12810) {
    RoleRecord& role = RoleRecord::of(player);
    // The rank is kept nowhere else than among the looks shown; without that look the role has
    // rank 0 and goes for 1.
    const auto worn = std::ranges::find(role.all.animate(), Look::RankTitle, &msg::Show::key);
    const int next = (worn == role.all.animate().end() ? 0 : static_cast<int>(worn->val())) + 1;
    const Value &row = TitleConfig::getTouxian(next), &cost = row["costItem"].at(0);
    msg::s12810 answer;
    // No row for the next rank means that the top is reached. The item is taken in the last
    // condition, when nothing else can refuse; a row without a cost asks for none.
    if (!row) answer.set_msg("头衔已至巅峰");
    else if (role.all.info().power() < row["powerMin"].toInt64()) answer.set_msg("战力不足，无法晋升");
    else if (cost && !role.takeItem(cost.at(0).toInt(), cost.at(1).toInt64())) answer.set_msg("封神令不足，无法晋升");
    else {
        answer.set_code(1);
        answer.set_msg("头衔晋升成功");
        answer.set_touxian(next);
        role.show(Look::RankTitle, next);
        role.update();
    }
    player.send(answer);
}

// --- Fashions

PRACTICE(c11340) {
    RoleRecord& role = RoleRecord::of(player);
    role.fashionHide = request.is_hide() != 0;
    msg::s11340 answer;
    answer.set_is_hide(role.fashionHide);
    player.send(answer);
    // showFashion reads fashionHide, which is why it is set above; each worn piece is then shown
    // or cleared.
    for (int id : role.worn) showFashion(role, RoleFashionConfig::getFashion(id)->type);
}

PRACTICE(c11341) {
    const RoleRecord& role = RoleRecord::of(player);
    msg::s11341 answer;
    for (const auto& [id, count] : role.fashions) {
        auto* fashion = answer.add_list();
        fashion->set_id(id);
        fashion->set_num(count);
    }
    answer.mutable_wear()->Add(role.worn.begin(), role.worn.end());
    answer.set_lev(role.fashionLev);
    answer.set_exp(role.fashionExp);
    answer.set_is_hide(role.fashionHide);
    player.send(answer);
}

// Refusals have no answer.
PRACTICE(c11342) {
    RoleRecord& role = RoleRecord::of(player);
    const ItemInfoVo* item = ItemConfig::getItemByBid(request.item_bid());
    // The item names its fashion in its effect; an unknown item or one without a fashion leads to
    // no row.
    const FashionRow* row = item ? RoleFashionConfig::getFashion(item->effect["fashion"].toInt()) : nullptr;
    // A career of 0 in the row fits everybody.
    if (!row || request.item_num() < 1 || (row->career && row->career != role.base().career())) return;
    // This creates an entry with 0 if there is none yet; the last line removes it again when
    // nothing was activated, or c11343 would take the fashion for owned.
    int& active = role.fashions[row->id];
    // The number must fit in what is left: of at most 5 with 3 active, 2 more can be used. The
    // items are taken only after that test.
    if (request.item_num() <= row->maxNum - active && role.takeItem(item->bid, request.item_num())) {
        active += request.item_num();
        msg::s11341 answer;
        answer.set_code(1);
        auto* fashion = answer.add_list();
        fashion->set_id(row->id);
        fashion->set_num(active);
        player.send(answer);
        role.update();
    }
    if (!active) role.fashions.erase(row->id);
}

PRACTICE(c11343) {
    RoleRecord& role = RoleRecord::of(player);
    const FashionRow* row = RoleFashionConfig::getFashion(request.id());
    if (!row || !role.fashions.contains(row->id)) return;
    // The type is emptied first, for putting on and for taking off alike, so that no two pieces of
    // a type are worn.
    std::erase_if(role.worn, [row](int id) { return RoleFashionConfig::getFashion(id)->type == row->type; });
    if (request.type() == 0) role.worn.insert(row->id);
    msg::s11341 answer;
    // s11341 answers several requests, told apart by the code: 1 for activating, 2 for breaking
    // up, 3 for wearing; the full list leaves it unset.
    answer.set_code(3);
    answer.mutable_wear()->Add(role.worn.begin(), role.worn.end());
    player.send(answer);
    // After the change to worn, because the look is derived from it.
    showFashion(role, row->type);
}

PRACTICE(c11344) {
    RoleRecord& role = RoleRecord::of(player);
    // A copy, since takeItem changes the bag while the loop goes through its items.
    const msg::Bag bag = role.bag();
    for (const msg::BagItem& item : bag.items())
        if (std::ranges::count(request.id(), item.id()) && ItemConfig::isFashion(item.bid()) && role.takeItem(item.bid(), item.quantity()))
            if (const FashionRow* fashion = RoleFashionConfig::getFashion(ItemConfig::getItemByBid(item.bid())->effect["fashion"].toInt()))
                role.fashionExp += fashion->exp * item.quantity();
    // One request can bring several levels: with 270 experience and steps of 100 and 150, two
    // levels are gained and 20 is left. A level without expMax is the last, where experience just
    // piles up.
    for (;;) {
        const int64_t most = RoleFashionConfig::getFashionBag(role.fashionLev)["expMax"].toInt64();
        if (!most || role.fashionExp < most) break;
        role.fashionExp -= most;
        ++role.fashionLev;
    }
    msg::s11341 answer;
    answer.set_code(2);
    answer.set_lev(role.fashionLev);
    answer.set_exp(role.fashionExp);
    player.send(answer);
}

// --- Divine weapons

PRACTICE(c11354) { player.send(weaponsOf(RoleRecord::of(player))); }

PRACTICE(c11355) {
    RoleRecord& role = RoleRecord::of(player);
    const ItemInfoVo* item = ItemConfig::getItemByBid(request.item_bid());
    // The effect holds the weapon's type and the experience that one item gives.
    const Value& gives = item ? item->effect["god_weapon"] : Value();
    const int type = gives.at(0).toInt();
    const Value& levels = GodWeaponConfig::getWeapon(type)["list"];
    if (!levels) return;
    RoleRecord::Weapon& weapon = role.weapons[type];
    // At the last level there is no next row, so the request ends before any item is taken.
    if (!levels.at(static_cast<size_t>(weapon.lev) + 1) || !role.takeItem(request.item_bid(), request.item_num())) return;
    weapon.exp += gives.at(1).toInt64() * request.item_num();
    for (;;) {
        // The level is the index into the list, and its row tells what it takes to leave it. What
        // is left over counts for the next one.
        const int64_t most = levels.at(static_cast<size_t>(weapon.lev))["maxExp"].toInt64();
        if (!most || weapon.exp < most) break;
        weapon.exp -= most;
        ++weapon.lev;
    }
    // Just the weapon that changed is sent; its level can raise the attributes, so they are worked
    // out anew.
    player.send(weaponsOf(role, type));
    role.update();
}
