// The spirit weapons and the dan soul: they begin with their level, rise for what the role pays, and float beside it.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/SoulConfig.h"
#include "core/system/GetConfig.h"
#include "medicine.pb.h"
#include "practice/RoleRecord.h"
#include "practice/growth/Medicines.h"
#include "weaponsoul.pb.h"

namespace Look = GameConfig::Look;

namespace {

// Keeps a role's spirit weapons and its dan soul in two messages that serve both as the role's
// state and as what is sent to the client. Requests are checked, then paid for, then written into
// that state. The GIVES_ATTRS blocks turn the state into attributes, from which RoleRecord takes
// the power. So update() has to run between a change and the reading of powerFrom(): powerOf does
// both, while tellWeapons and tellDan just read.
constexpr int kWeaponLev = 180, kDanLev = 200, kDanPower = 31, kDanSpirits = 4;  // kDanPower: the currency

msg::s13940& weaponsOf(Practice::Player& player) { return player.state<msg::s13940>(); }
msg::s12611& danOf(Practice::Player& player) { return player.state<msg::s12611>(); }

msg::SpiritWeapon* find(msg::s13940& weapons, int bid) {
    const auto found = std::ranges::find(*weapons.mutable_eqm_list(), bid, &msg::SpiritWeapon::bid);
    return found == weapons.mutable_eqm_list()->end() ? nullptr : &*found;
}
// A weapon the role doesn't own counts as stage 0, which lets c13941 compare a missing forerunner
// with the stage it needs without a case of its own.
int stageOf(msg::s13940& weapons, int bid) {
    const msg::SpiritWeapon* weapon = find(weapons, bid);
    return weapon ? weapon->stage() : 0;
}

int64_t powerOf(Practice::Player& player, RoleRecord::Source source) {
    RoleRecord::of(player).update();
    return RoleRecord::of(player).powerFrom(source);
}

// Bid 0 puts the weapon away, and the answer then carries type 0. State, look and answer change
// together here, so callers have nothing more to send.
void showWeapon(Practice::Player& player, int bid) {
    weaponsOf(player).set_show_bid(bid);
    RoleRecord::of(player).show(Look::Talisman, SoulConfig::getSpiritDataByBid(bid)["resId"].toInt());
    msg::s13944 answer;
    answer.set_code(1);
    answer.set_type(bid > 0);
    answer.set_bid(bid);
    player.send(answer);
}

// Pairs compare by stage first and by level only within the same stage. A dan soul at stage 2,
// level 3 has the skills of 1/25 and 2/3, but not that of 2/4. tellDan and the attributes share
// this test, so the skills listed are the ones that count.
void addSkills(const msg::s12611& dan, auto add) {
    for (const Value& skill : GetConfig("dan")["danSkill"].items())
        if (std::pair(skill["stage"].toInt(), skill["lev"].toInt()) <= std::pair(dan.stage(), dan.lev())) add(skill["skillBid"].toInt());
}

// The bid worn at the start is that of the given stage. Rising to a later stage doesn't change it:
// c12612 leaves the bid alone, and c12613 picks another.
void beginDan(Practice::Player& player, int stage, int lev) {
    msg::s12611& dan = danOf(player);
    dan.set_stage(stage);
    dan.set_lev(lev);
    dan.set_bid(SoulConfig::getDanSoulBaseDataByStage(stage)["bid"].toInt());
    RoleRecord::of(player).show(Look::DanSoul, dan.bid());
}

// It comes with its level.
bool awaken(Practice::Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    // Stage 0 means that there is no dan soul yet, so a second call changes nothing and the 1000
    // are given once. True comes back only when it awakes in this very call.
    if (danOf(player).stage() || role.base().lev() < kDanLev) return false;
    beginDan(player, 1, 1);
    role.addAsset(kDanPower, 1000);
    // tellDan reads the power without an update of its own, so the new attributes must be counted
    // before the caller gets there.
    role.update();
    return true;
}

// The power is written into the state, not just sent: NEW_LEVEL takes a power other than 0 as the
// sign to send the weapons again.
void tellWeapons(Practice::Player& player) {
    weaponsOf(player).set_power(RoleRecord::of(player).powerFrom(RoleRecord::SpiritWeapons));
    player.send(weaponsOf(player));
}

void tellDan(Practice::Player& player) {
    msg::s12611& dan = danOf(player);
    dan.set_power(dan.stage() ? RoleRecord::of(player).powerFrom(RoleRecord::DanSoul) : 0);
    // The list stays in the state, so without clearing it the same skills would be added again at
    // each call.
    dan.clear_skill_bids();
    addSkills(dan, [&dan](int bid) { dan.add_skill_bids(bid); });
    player.send(dan);
}

// The constant exists for the call that initialises it. The lambda takes its number as a role
// level to be reached, where the one for the wings' feathers takes it as a bid to be owned.
[[maybe_unused]] const bool danSpirits = Medicines::define(kDanSpirits,
    {RoleRecord::DanSoul, &SoulConfig::getDanSpiritList,
        [](Practice::Player& player, int lev) { return RoleRecord::of(player).base().lev() >= lev; }});

}  // namespace

// All weapons owned count, not just the one shown.
GIVES_ATTRS(SpiritWeapons) {
    for (const msg::SpiritWeapon& weapon : weaponsOf(player).eqm_list()) {
        attrs.add(SoulConfig::getAttrByBidAndLev(weapon.bid(), weapon.stage()));
        for (const Value& skill : SoulConfig::getSkillListByBid(weapon.bid()).items())
            if (SoulConfig::skillIsLock(weapon.bid(), weapon.stage(), skill.toInt())) attrs.add(GetConfig("skill")[skill.toInt()]["attr"]);
    }
}

GIVES_ATTRS(DanSoul) {
    const msg::s12611& dan = danOf(player);
    attrs.add(SoulConfig::getDanSoulStageLevData(dan.stage(), dan.lev())["attr"]);
    addSkills(dan, [&attrs](int bid) { attrs.add(GetConfig("skill")[bid]["attr"]); });
}

// A role of level 200 or more goes through both blocks. The weapons need more than 180 here, so a
// role that begins at exactly 180 has none, yet c13941 lets it activate them.
NEW_ROLE {
    const int lev = role.base().lev();
    if (lev > kWeaponLev) {
        msg::s13940& weapons = weaponsOf(player);
        for (const int bid : {1, 2}) {
            msg::SpiritWeapon& weapon = *weapons.add_eqm_list();
            weapon.set_bid(bid);
            weapon.set_stage(bid == 1 ? 12 : 10);
        }
        weapons.set_soul_stone(2000);
        showWeapon(player, 2);
        for (const auto& [bid, count] : {std::pair{23453, 2}, {23486, 10}}) role.addItem(bid, count);
    }
    if (lev >= kDanLev) {
        beginDan(player, 1, 25);
        role.addAsset(kDanPower, 20'000);
        for (const auto& [bid, count] : {std::pair{20552, 10}, {40034, 5}}) role.addItem(bid, count);
    }
}

NEW_LEVEL {
    if (awaken(player) || danOf(player).stage()) tellDan(player);
    if (weaponsOf(player).power()) tellWeapons(player);
}

// --- Spirit weapons

PRACTICE(c13940) { tellWeapons(player); }

PRACTICE(c13941) {
    msg::s13940& weapons = weaponsOf(player);
    RoleRecord& role = RoleRecord::of(player);
    const int bid = request.bid();
    const Value& row = SoulConfig::getSpiritDataByBid(bid);
    if (!row || find(weapons, bid)) return player.refuse<msg::s13941>("灵器状态已变化");
    if (role.base().lev() < kWeaponLev) return player.refuse<msg::s13941>("等级不足");
    if (stageOf(weapons, row["condition"].at(0).toInt()) < SoulConfig::getFrontLevel(bid))
        return player.refuse<msg::s13941>("前置灵器阶数不足");
    // takeItem pays as it checks, so it comes after all the other conditions; a refusal above
    // costs nothing. A need of 0 skips it.
    if (const int64_t need = row["cost"].at(1).toInt64(); need && !role.takeItem(SoulConfig::getItemId(bid), need))
        return player.refuse<msg::s13941>("材料不足");

    msg::SpiritWeapon& weapon = *weapons.add_eqm_list();
    weapon.set_bid(bid);
    weapon.set_stage(1);
    msg::s13941 answer;
    answer.set_code(1);
    *answer.mutable_eqm() = weapon;
    answer.set_power(powerOf(player, RoleRecord::SpiritWeapons));
    player.send(answer);
    if (weapons.eqm_list_size() == 1) showWeapon(player, bid);  // the first one shows at once
}

PRACTICE(c13942) {
    RoleRecord& role = RoleRecord::of(player);
    // Sums up the request by bid, since the same stone may be listed twice: 3 and 3 of a stone of
    // which the role holds 5 would pass one by one, but not as 6.
    std::map<int, int64_t> stones;
    bool isSound = request.list_size() > 0;
    for (const msg::SoulStones& stone : request.list()) {
        isSound &= stone.num() > 0 && SoulConfig::getItemBidByBid(stone.bid());
        stones[stone.bid()] += stone.num();
    }
    // All stones are checked before the first is taken, so a refused request leaves items and
    // points as they were. An empty list is refused as well.
    for (const auto& [bid, num] : stones) isSound &= role.itemNum(bid) >= num;
    if (!isSound) return player.refuse<msg::s13942>("灵石不足");
    msg::s13940& weapons = weaponsOf(player);
    for (const auto& [bid, num] : stones) {
        role.takeItem(bid, num);
        weapons.set_soul_stone(weapons.soul_stone() + SoulConfig::caluConsumeGetStoneNum(bid, num));
    }
    msg::s13942 answer;
    answer.set_code(1);
    answer.set_soul_stone(weapons.soul_stone());
    player.send(answer);
}

PRACTICE(c13943) {
    msg::s13940& weapons = weaponsOf(player);
    msg::SpiritWeapon* weapon = find(weapons, request.bid());
    if (!weapon) return player.refuse<msg::s13943>("尚未激活该灵器");
    if (weapon->stage() >= SoulConfig::getMaxLevelByBid(weapon->bid())) return player.refuse<msg::s13943>("该灵器已达到满阶");
    // The cost is that of the present stage, so it must be read before the stage is raised.
    const int64_t cost = SoulConfig::getCurrentLevConsumeStone(weapon->bid(), weapon->stage());
    if (weapons.soul_stone() < cost) return player.refuse<msg::s13943>("灵石点数不足");
    weapons.set_soul_stone(weapons.soul_stone() - cost);
    weapon->set_stage(weapon->stage() + 1);
    msg::s13943 answer;
    answer.set_code(1);
    answer.set_soul_stone(weapons.soul_stone());
    *answer.mutable_eqm() = *weapon;
    answer.set_power(powerOf(player, RoleRecord::SpiritWeapons));
    player.send(answer);
}

PRACTICE(c13944) {
    // Hiding needs an owned weapon in the request, too: type 0 becomes bid 0 only after this
    // check.
    if (!find(weaponsOf(player), request.bid())) return player.refuse<msg::s13944>("尚未激活该灵器");
    showWeapon(player, request.type() ? request.bid() : 0);
}

// --- The dan soul

PRACTICE(c12611) {
    // Covers a role that has the level but no dan soul yet. Below level 200 the state still goes
    // out, with power 0.
    awaken(player);
    tellDan(player);
}

PRACTICE(c12612) {
    msg::s12611& dan = danOf(player);
    RoleRecord& role = RoleRecord::of(player);
    const Value& row = SoulConfig::getDanSoulStageLevData(dan.stage(), dan.lev());
    if (!row) return player.refuse<msg::s12612>("丹魂尚未觉醒");
    if (!SoulConfig::getNextDanSoulData(dan.stage(), dan.lev())) return player.refuse<msg::s12612>("丹魂已升至最高阶");
    // pay charges as it checks, so the top level has to be ruled out first, or the role would pay
    // for nothing.
    if (!role.pay(kDanPower, row["consumeNum"].toInt64())) return player.refuse<msg::s12612>("丹灵力不足");
    // A stage ends where the table has no row for its next level. If stage 1 had rows up to level
    // 30, 1/29 would become 1/30 and 1/30 would become 2/1. It is settled before set_lev, which
    // changes the level it asks about.
    const bool isStageDone = !SoulConfig::getDanSoulStageLevData(dan.stage(), dan.lev() + 1);
    dan.set_lev(isStageDone ? 1 : dan.lev() + 1);
    dan.set_stage(dan.stage() + isStageDone);
    role.update();
    tellDan(player);
    msg::s12612 answer;
    answer.set_code(isStageDone ? 2 : 1);
    if (isStageDone) answer.set_msg("丹魂进阶为“" + SoulConfig::getDanSoulBaseDataByStage(dan.stage())["name"].text() + "”");
    player.send(answer);
}

PRACTICE(c12613) {
    msg::s12611& dan = danOf(player);
    const int stage = SoulConfig::getDanSoulBaseData(request.bid())["stage"].toInt();
    msg::s12613 answer;
    // Looks of earlier stages stay open: at stage 3, the bids of stages 1 to 3 can be worn. For
    // others nothing changes, and the answer goes out with its code unset.
    if (stage > 0 && stage <= dan.stage()) {
        dan.set_bid(request.bid());
        RoleRecord::of(player).show(Look::DanSoul, dan.bid());
        tellDan(player);
        answer.set_code(1);
    }
    player.send(answer);
}

// Dan spirits count into its power.
PRACTICE_AFTER(c10581) {
    if (request.type() == kDanSpirits) tellDan(player);
}
