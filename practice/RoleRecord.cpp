/*
 * Keeps a role's values in messages that live in its States, and tells the client and the other
 * players of changes. Features register functions that give attributes, equip a new role or follow
 * a new level. attrs gathers what they give, sum turns that into the numbers the client sees, and
 * update stores the result while holding life and mana within the new maximum. Experience runs
 * through addExp into tellLevel, which ends in update; life runs through setHp into tellDeath, and
 * revive clears the death. Enter through of, because the other methods send through the player_ it
 * sets.
 */
#include "practice/RoleRecord.h"

#include <cmath>
#include <map>

#include <google/protobuf/descriptor.h>

#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/GodWeaponConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/config/TitleConfig.h"
#include "core/system/GetConfig.h"
#include "practice/events/Points.h"
#include "practice/role/Ranks.h"
#include "skill.pb.h"

namespace {

constexpr int kExp = 1, kGold = 2, kGoldBind = 3;

struct Feature {
    RoleRecord::Source source;
    RoleRecord::GiveAttrs give;
};
std::vector<Feature>& features() {
    static std::vector<Feature> all;
    return all;
}
std::vector<RoleRecord::Begin>& beginnings() {
    static std::vector<RoleRecord::Begin> all;
    return all;
}

std::vector<RoleRecord::Begin>& levelSteps() {
    static std::vector<RoleRecord::Begin> all;
    return all;
}

// `change` gives the new value of an attribute by its name in the table; some are no field, as they only show in fights.
void change(msg::s10203& info, std::string_view atom, const auto& change) {
    // The total stands for both ends of the attack range. The :: is needed because the parameter
    // hides the function of the same name.
    if (atom == "atk_total") return ::change(info, "atk_min", change), ::change(info, "atk_max", change);
    if (const auto* field = msg::s10203::descriptor()->FindFieldByName(std::string(atom)))
        info.GetReflection()->SetInt64(&info, field, std::llround(change(static_cast<double>(info.GetReflection()->GetInt64(info, field)))));
}

// For natureOf(1), with life 583, attack 52 to 64, defence 15, hitrate 22 and evasion 17, this is
// 291 + 580 + 150 + 312 = 1333.
int64_t powerOf(const msg::s10203& i) {
    return i.hp_max() / 2 + 5 * (i.atk_min() + i.atk_max()) +
        10 * (i.def() + i.pet_dmg() + i.arcana_atk() + i.arcana_def() + i.penetrate()) + 8 * (i.hitrate() + i.evasion()) +
        2 * (i.cri_dmg() + i.mag_ap() + i.luck_dmg()) + 200 * (i.critrate() + i.luckrate() + i.hurt() + i.be_hurt());
}

}  // namespace

// Level 10 needs 80 + 4000 + 1000 = 5080. The 64-bit factors must come first: from level 74 on the
// fifth power no longer fits 32 bits.
int64_t expOfLevel(int lev) { return 80 + 40LL * lev * lev + int64_t{lev} * lev * lev * lev * lev / 100; }

msg::s10203 natureOf(int lev) {
    msg::s10203 info;
    info.set_hp_max(500 + 80 * lev + 3 * lev * lev);
    info.set_mp_max(200 + 10 * lev);
    info.set_atk_min(40 + 12 * lev + lev * lev / 10);
    info.set_atk_max(50 + 14 * lev + lev * lev / 10);
    info.set_def(10 + 5 * lev);
    info.set_hitrate(20 + 2 * lev);
    info.set_evasion(15 + 2 * lev);
    info.set_atk_speed(1000);
    info.set_mspd(280);
    info.set_base_hp_max(info.hp_max());
    info.set_base_atk_min(info.atk_min());
    info.set_base_atk_max(info.atk_max());
    info.set_power(powerOf(info));
    return info;
}

// Attack 100 against defence 100 gives 10000 / 150, rounded to 67; without defence the whole
// attack counts. Raising the attack to at least 1 avoids 0 / 0, and no hit does less than 1.
int64_t damageOf(int64_t attack, int64_t defence) {
    const auto strength = static_cast<double>(std::max<int64_t>(attack, 1));
    return std::max(std::llround(strength * strength / (strength + static_cast<double>(std::max<int64_t>(defence, 0)) / 2)), 1LL);
}

// The members are bound to the messages inside `states`, so a change to them is a change to what
// is kept, with nothing to copy back.
RoleRecord::RoleRecord(States& states)
    : all(states.get<msg::s10208>()),
      fashion(states.get<msg::s11341>()),
      weapons(states.get<msg::s11354>()),
      titles(states.get<msg::s12801>()),
      points(states.get<msg::s10241>()),
      pools(states.get<msg::s10223>()),
      transfer(states.get<msg::KeptTransfer>()),
      souls(states.get<msg::s11383>()),
      bag_(states.get<msg::Bag>()),
      stores_(states.get<msg::KeptStores>()),
      kept_(states.get<msg::KeptRole>()) {}

// Call it anew for each request rather than keeping the record's player. `before` may point to a
// player who is gone, so it is compared but not dereferenced; null means that this record has just
// been made. The old last_seen must be read before it is overwritten, or awayTime would be 0.
RoleRecord& RoleRecord::of(Practice::Player& player) {
    RoleRecord& record = player.state<RoleRecord>();
    const int64_t now = player.practice().time(), lastSeen = record.kept_.last_seen();
    const Practice::Player* before = std::exchange(record.player_, &player);  // another one after each connection
    record.kept_.set_last_seen(now);
    if (!record.all.has_base()) record.create();
    else if (before != &player) record.awayTime = now - lastSeen;
    if (!before) record.update(false);  // the tables may have changed since it was stored
    return record;
}

// A new role has a little of everything, so that every window has something to show.
void RoleRecord::create() {
    const msg::LoginRole& role = player_->role();
    const int career = role.career();
    base().set_rid(role.rid());
    base().set_srv_id(role.srv_id());
    base().set_name(role.name());
    base().set_sex(role.sex());
    base().set_career(career);
    base().set_realm(role.realm());
    base().set_lev(std::max(role.lev(), 1));
    base().set_bag_volume(60);
    base().set_store_volume(60);
    all.set_msrv_id(role.srv_id());
    all.set_world_lev(30);
    all.set_hp_pool_rate(60);
    all.set_mp_pool_rate(40);
    all.mutable_assets()->set_gold(2000);
    all.mutable_assets()->set_gold_bind(1000);
    all.mutable_assets()->set_coin_bind(500'000);
    all.mutable_assets()->set_skill_point(300);
    for (int type = 1; GodWeaponConfig::getWeapon(type); ++type) {
        weapons.add_list()->set_type(type);
        put(itemOf(GodWeaponConfig::getWeapon(type)["item"].at(0).toInt(), 30));
    }
    put(itemOf(TitleConfig::getTouxian(2)["costItem"].at(0).at(0).toInt(), 20));
    titles.add_titles()->set_bid(TitleConfig::getTypeInfoByType(3)["bids"].at(1).toInt());
    pools.set_hp_pool_val(100'000);
    pools.set_mp_pool_val(50'000);
    fillBags();
    fitLevel();
    player_->silently([this] {
        for (const Begin begin : beginnings()) begin(*player_, *this);
    });
    update(false);
    // Life and mana are filled last, because update only lowers them to the maximum and never
    // raises them.
    all.mutable_info()->set_hp(all.info().hp_max());
    all.mutable_info()->set_mp(all.info().mp_max());
}

// At level 2 exp_max is 240 and the total is 120 + 240 = 360. Needed after each change of the
// level, as addExp compares with exp_max.
void RoleRecord::fitLevel() {
    base().set_exp_max(expOfLevel(base().lev()));
    int64_t total = 0;
    for (int lev = 1; lev <= base().lev(); ++lev) total += expOfLevel(lev);
    base().set_exp_total_nextlev(total);
}

void Attrs::add(const Value& rows, double times) {
    for (const Value& row : rows.items())
        if (const Value& code = row["code"]) add(code.toInt(), row["value"].toDouble() * times);
        else add(row.at(0).toInt(), row.at(1).toDouble() * times);
}

bool RoleRecord::onAttrs(Source source, GiveAttrs give) {
    features().push_back({source, give});
    return true;
}

bool RoleRecord::onNewLevel(Begin step) {
    levelSteps().push_back(step);
    return true;
}

bool RoleRecord::onNewRole(Begin begin) {
    beginnings().push_back(begin);
    return true;
}

// Contributions registered under Other cannot be left out, so attrs(Other) is the sum of all.
Attrs RoleRecord::attrs(Source without) {
    Attrs attrs;
    for (const Feature& feature : features())
        if (feature.source == Other || feature.source != without) feature.give(*player_, *this, attrs);
    return attrs;
}

// The order decides the result: points become attributes, growth is multiplied by the level, plain
// amounts are added to the level's own values, and only then do percentages raise the sums. The
// argument is a copy, as the conversions add to it.
msg::s10203 RoleRecord::sum(Attrs attrs) {
    constexpr int kLife = 1, kMana = 2, kAttack = 3, kDefence = 6, kHits = 7, kEvasion = 8, kLifeGrowth = 48, kAttackGrowth = 49,
                  kAttackGrowsEvery = 3;  // levels
    // What a point of strength, agility, physique and intellect is worth.
    static constexpr struct {
        int point, attr;
        double worth;
    } kWorths[] = {{28, kAttack, 3}, {29, kHits, 2}, {29, kEvasion, 2}, {30, kLife, 25}, {31, kMana, 5}, {31, kDefence, 3}};
    // Ten points of code 29 give 20 hits and 20 evasion.
    for (const auto& [point, attr, worth] : kWorths) attrs.add(attr, attrs.all[point] * worth);
    attrs.add(kLife, attrs.all[kLifeGrowth] * base().lev());
    // The integer division makes growth count per full three levels: at level 10 a growth of 4
    // gives 12 attack.
    attrs.add(kAttack, attrs.all[kAttackGrowth] * (base().lev() / kAttackGrowsEvery));

    msg::s10203 info = natureOf(base().lev());
    for (const auto& [code, more] : attrs.all)
        change(info, GameDataConfig::getGameInfo("role_attr", code)["atom"].text(), [more](double value) { return value + more; });
    // Taken before the percentages, so the base values show the sums without these raises.
    info.set_base_hp_max(info.hp_max());
    info.set_base_atk_min(info.atk_min());
    info.set_base_atk_max(info.atk_max());
    // An attribute such as "hp_max_per" raises hp_max. With showType set the rate is per mille,
    // otherwise per cent: a rate of 50 turns 1000 into 1050 or into 1500.
    for (const auto& [code, rate] : attrs.all) {  // which raise all the others
        const Value& row = GameDataConfig::getGameInfo("role_attr", code);
        std::string_view atom = row["atom"].text();
        if (!atom.ends_with("_per")) continue;
        atom.remove_suffix(4);
        change(info, atom, [whole = row["showType"].toInt() ? 1000 : 100, rate](double value) { return value * (1 + rate / whole); });
    }
    info.set_power(powerOf(info) + attrs.power);
    return info;
}

// Taken as a difference of two full sums, since a source's percentages also raise what others
// give. The shares of the sources therefore need not add up to the whole power.
int64_t RoleRecord::powerFrom(Source source) { return sum(attrs()).power() - sum(attrs(source)).power(); }

int64_t RoleRecord::attr(int code) const {
    const auto found = attrs_.all.find(code);
    return found == attrs_.all.end() ? 0 : std::llround(found->second);
}

// sum leaves current life and mana unset, so they are carried over from the old info before it is
// replaced.
void RoleRecord::update(bool tells) {
    attrs_ = attrs();
    msg::s10203 info = sum(attrs_);
    info.set_hp(std::min(hp(), info.hp_max()));
    info.set_mp(std::min(all.info().mp(), info.mp_max()));
    *all.mutable_info() = info;
    if (tells) player_->send(info);
}

// --- Currencies and levels

int64_t RoleRecord::asset(int code) const {
    const auto* field = msg::s10202::descriptor()->FindFieldByName(GameConfig::MoneyCodeMap(code).atom);
    return field ? all.assets().GetReflection()->GetInt64(all.assets(), field) : 0;
}

// The amount stops at 0 instead of failing, so a purchase should go through pay, which checks the
// balance first. Codes without a field in s10202 do nothing.
void RoleRecord::addAsset(int code, int64_t difference) {
    const auto* field = msg::s10202::descriptor()->FindFieldByName(GameConfig::MoneyCodeMap(code).atom);
    if (!field) return;
    const int64_t amount = std::max<int64_t>(asset(code) + difference, 0);
    all.mutable_assets()->GetReflection()->SetInt64(all.mutable_assets(), field, amount);
    msg::s10204 change;
    auto* entry = change.add_asset_list();
    entry->set_key(code);
    entry->set_val(amount);
    entry->set_diff(difference);
    player_->send(change);
}

// A negative price is refused, as it would add money. Only gold counts for the daily ranking and
// the points.
bool RoleRecord::pay(int code, int64_t price) {
    if (price < 0 || asset(code) < price) return false;
    addAsset(code, -price);
    if (code == kGold && price) {
        countForRank(*player_, GameConfig::RankType::dailyConsume, price);
        earnPoints(*player_, Aim::Spend);
    }
    return true;
}

// Bound gold goes first: with 30 bound, a price of 50 takes these and 20 gold. Both balances are
// checked before anything is taken, so a refusal leaves them untouched.
bool RoleRecord::payGold(int64_t price) {
    const int64_t bound = std::min(asset(kGoldBind), price), rest = price - bound;
    if (price < 0 || asset(kGold) < rest) return false;
    if (bound) addAsset(kGoldBind, -bound);
    return !rest || pay(kGold, rest);
}

// One gain may pass several levels: 400 at level 1 with nothing saved pays 120 and 240 and leaves
// 40 at level 3. At the highest level it just piles up. `rate` is only reported, not applied.
void RoleRecord::addExp(int64_t exp, int rate) {
    int64_t left = asset(kExp) + exp;
    const int before = base().lev();
    while (left >= base().exp_max() && base().lev() < GameConfig::RoleMaxLev) {
        left -= base().exp_max();
        base().set_lev(base().lev() + 1);
        fitLevel();
    }
    all.mutable_assets()->set_exp(left);
    msg::s10243 gain;
    gain.set_exp(left);
    gain.set_exp_add(exp);
    gain.set_exp_rate(rate);
    player_->send(gain);
    if (base().lev() != before) tellLevel();
}

// The attribute is per mille and becomes whole per cent: 250 gives a rate of 25, so 100 turns into
// 125.
void RoleRecord::addHuntExp(int64_t exp) {
    constexpr int kExpAdd = 51;
    const auto rate = static_cast<int>(attr(kExpAdd) / 10);
    addExp(exp * (100 + rate) / 100, rate);
}

void RoleRecord::addHuntCopper(int64_t copper) {
    constexpr int kCopper = 5, kCopperAdd = 50;
    addAsset(kCopper, copper * (1000 + attr(kCopperAdd)) / 1000);
}

void RoleRecord::setLev(int lev) {
    base().set_lev(std::clamp(lev, 1, GameConfig::RoleMaxLev));
    all.mutable_assets()->set_exp(0);
    fitLevel();
    tellLevel();
}

void RoleRecord::tellLevel() {
    player_->role().set_lev(base().lev());
    player_->practice().accounts().save();
    player_->send(base());
    rateKings();
    // The steps run before update, so that attributes depending on what they change are counted.
    // update then cuts the huge life and mana below to the new maximum.
    for (const Begin step : levelSteps()) step(*player_, *this);
    all.mutable_info()->set_hp(INT64_MAX);  // a new level heals
    all.mutable_info()->set_mp(INT64_MAX);
    update();
    msg::s10241 free;
    free.set_point(freePoints());
    player_->send(free);
    msg::s10213 seen;
    seen.set_rid(base().rid());
    seen.set_srv_id(base().srv_id());
    auto* lev = seen.add_change_list();
    lev->set_code(1);
    lev->set_val(base().lev());
    tellOthers(seen);
}

// The table's column joins career and sub-career: career 3 with sub-career 1 reads 31.
int RoleRecord::freePoints() const {
    int64_t spent = 0;
    for (const msg::AttrVal& point : points.lists()) spent += point.val();
    const int career = all.base().career() * 10 + all.base().career_sub();
    return static_cast<int>(GetConfig("rolePoint")["point"][all.base().lev()][career]["point"].toInt64() - spent);
}

// --- Life and looks

namespace {

// In a guild's battles the status opens a short countdown, and there is no other way to revive.
bool revivesSoon(int sceneMode) {
    using namespace GameConfig;
    return sceneMode == SceneMode::factionbattle || sceneMode == SceneMode::factionprotect || sceneMode == SceneMode::factionbattlesrv;
}

msg::s10440 statusOf(const msg::s10201& base) {
    msg::s10440 status;
    status.set_target_id(base.rid());
    status.set_target_srv_id(base.srv_id());
    status.set_status(base.status());
    return status;
}

}  // namespace

// Death is told once, when life reaches 0 and the role is not dead yet. The status and killer are
// set first because tellDeath reads them. A positive value does not clear the status; that takes
// revive.
void RoleRecord::setHp(int64_t hp, std::string_view killer) {
    hp = std::clamp<int64_t>(hp, 0, all.info().hp_max());
    all.mutable_info()->set_hp(hp);
    msg::s10213 change;
    change.set_rid(base().rid());
    change.set_srv_id(base().srv_id());
    auto* value = change.add_change_list();
    value->set_code(3);
    value->set_val(hp);
    tellAll(change);
    if (hp || isDead()) return;
    base().set_status(2);
    kept_.set_killer(std::string(killer));
    tellDeath();
}

void RoleRecord::tellDeath() {
    msg::s10210 death;
    death.set_map_type(sceneMode);
    if (!revivesSoon(sceneMode) && sceneMode != GameConfig::SceneMode::peakedness)
        death.add_type_list(1), death.add_type_list(2);  // there the fight is over
    death.set_killer_name(kept_.killer());
    death.set_cost(10);
    death.set_cd(30);
    player_->send(death);
    if (revivesSoon(sceneMode)) player_->send(statusOf(base()));
}

void RoleRecord::heal(int share) {
    enum Pool { Hp = 1, Mp };
    constexpr int kHealed = 5;  // a change by a pool has its code and so much more
    const auto refill = [&](Pool pool, int64_t left, int64_t now, int64_t most, int rate) {
        // The rate is the threshold and the share the size of one helping, both in per cent of the
        // maximum. With a maximum of 1000, rate 60 and share 10, life 550 rises to 650, while 600
        // gets nothing. The pool's rest and the missing amount limit the helping.
        const int64_t more = 100 * now >= most * rate ? 0 : std::min({left, most - now, most * share / 100});
        if (more <= 0) return;
        pool == Hp ? pools.set_hp_pool_val(left - more) : pools.set_mp_pool_val(left - more);
        pool == Hp ? all.mutable_info()->set_hp(now + more) : all.mutable_info()->set_mp(now + more);
        msg::s10213 change;
        change.set_rid(base().rid());
        change.set_srv_id(base().srv_id());
        auto* value = change.add_change_list();
        value->set_code(pool + kHealed);
        value->set_val(now + more);
        pool == Hp ? tellAll(change) : player_->send(change);
        msg::s10229 rest;
        rest.set_code(pool);
        rest.set_val(left - more);
        player_->send(rest);
    };
    if (isDead()) return;
    refill(Hp, pools.hp_pool_val(), hp(), all.info().hp_max(), all.hp_pool_rate());
    refill(Mp, pools.mp_pool_val(), all.info().mp(), all.info().mp_max(), all.mp_pool_rate());
}

// The dead are left out, since setHp would give them life while their status stays dead.
void RoleRecord::recover(int64_t life) {
    if (life > 0 && !isDead() && hp() < all.info().hp_max()) setHp(hp() + life);
}

// Takes `hp` as it is, without a clamp, and tells its value only to the others. The caller must
// tell the player, as wake does with s10211.
void RoleRecord::revive(int64_t hp) {
    base().set_status(0);
    all.mutable_info()->set_hp(hp);
    msg::s10212 seen;
    seen.set_rid(base().rid());
    seen.set_srv_id(base().srv_id());
    seen.set_hp(hp);
    seen.set_hp_max(all.info().hp_max());
    tellOthers(seen);
    if (revivesSoon(sceneMode)) player_->send(statusOf(base()));
}

void RoleRecord::wake() {
    if (!isDead()) return;
    revive(all.info().hp_max());
    msg::s10211 back;
    back.set_code(1);
    back.set_hp(hp());
    player_->send(back);
}

void RoleRecord::show(int key, int64_t value) {
    msg::Show& look = entryOf(*all.mutable_animate(), key);
    look.set_val(value);
    msg::s10219 seen;
    seen.set_type(GameConfig::ObjectType::PLAYER);
    seen.set_rid(base().rid());
    seen.set_srv_id(base().srv_id());
    *seen.add_animate() = look;
    tellAll(seen);
}

// Reaches each player in the game, this one included, whatever scene they are in.
void RoleRecord::tellAll(const google::protobuf::Message& message) {
    for (Practice::Player* player : player_->practice().players()) player->send(message);
}

void RoleRecord::tellOthers(const google::protobuf::Message& message) {
    for (Practice::Player* player : player_->practice().players())
        if (player != player_) player->send(message);
}
