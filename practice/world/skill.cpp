// Casts of the role's skills and what they do to the beasts of the maps, and what the beasts do to the role.
#include <cmath>

#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/config/SkillConfig.h"
#include "core/skill/SkillHandler.h"
#include "practice/RoleRecord.h"
#include "practice/growth/Pets.h"
#include "practice/items/ItemUses.h"
#include "practice/role/Boons.h"
#include "practice/role/Chapters.h"
#include "practice/social/Friends.h"
#include "practice/world/Fields.h"
#include "practice/world/Fighter.h"
#include "practice/world/Skills.h"
#include "skill.pb.h"

using namespace GameConfig;

namespace {

constexpr double kTeaches = 2, kRecovers = 1;  // seconds
// kSlack widens the range of a skill in isFar, kSpread is how far around the aim a cast finds
// targets, and kSight is how far from the caster reach still finds a person.
constexpr float kSlack = 6, kSpread = 4, kSight = 30;  // cells: that the role may be nearer than it has told; around a blow
constexpr int kBite = 80001, kQuake = 80002, kRage = 80003;  // skills of beasts
constexpr int kFormLasts = 20;
constexpr int kTooFar = 1;
constexpr int kPetUser = 3;  // who casts: the pet of a role
constexpr double kPetRuns = 0.8;

// When each skill is ready again.
struct Cooling {
    // By skill, in the seconds of practice.now(). A skill without an entry gets 0 and so is ready.
    // The strokes of pets are kept here too.
    std::map<int, double> ready;
    // Set by stopCooling. Times are still noted after that, but allowed refuses nothing because of
    // them.
    bool isOver = false;
};
// The skills that its client knows, also while the connection is lost.
struct Told {
    // tellLearned announces what is missing here and then adds it, so each skill is announced
    // once.
    std::set<int> skills;
};

Land::Key keyOf(Practice::Player& player) { return {player.role().rid(), player.role().srv_id()}; }

void tell(Practice::Player& player, const google::protobuf::Message& message) {
    player.send(message);
    Land::of(player).tellOf(keyOf(player), message);
}

const CareerSkills& skillsOf(Practice::Player& player) {
    const msg::s10201& base = RoleRecord::of(player).base();
    // Career 2 with branch 1 gives row 21.
    return SkillConfig::getSkillExInfoByCareer(base.career() * 10 + base.career_sub());
}

// Without those that work by themselves.
std::set<int> learnedBy(Practice::Player& player) {
    // Three sources: chapters, skills taught one by one, and those of the shape, which differ by
    // career. As a set, a skill from two of them counts once. Casting and the slots ask this list,
    // so a passive skill can be neither cast nor placed, unless it is learned as well.
    const std::vector<int> fromChapters = skillsOfChapters(player);
    std::set<int> learned(fromChapters.begin(), fromChapters.end());
    const auto& taught = player.state<msg::KeptSkills>().taught();
    learned.insert(taught.begin(), taught.end());
    const auto& shape = SkillConfig::getSkillExInfoByCareer(RoleRecord::of(player).base().career() == 1 ? 99901 : 99902).skills;
    learned.insert(shape.begin(), shape.end());
    return learned;
}

// For telling the client, which shows the passive ones too.
std::set<int> allSkillsOf(Practice::Player& player) {
    std::set<int> all = learnedBy(player);
    const std::vector<int> passive = Boons::passiveSkills(player);
    all.insert(passive.begin(), passive.end());
    return all;
}

void addChange(google::protobuf::RepeatedPtrField<msg::SkillChange>* changes, int code, int64_t value) {
    auto* change = changes->Add();
    change->set_code(code);
    change->set_val(value);
}

msg::s10408 resultOf(Practice::Player& player, int bid) {
    // Life and mana as they are at this moment: cast pays the mana and heals first, so that the
    // message shows what is left.
    const msg::s10203& own = RoleRecord::of(player).all.info();
    msg::s10408 result;
    result.set_skill_bid(bid);
    result.set_user_type(ObjectType::PLAYER);
    result.set_user_id(player.role().rid());
    result.set_user_srv_id(player.role().srv_id());
    result.set_user_hp(own.hp());
    result.set_user_mp(own.mp());
    return result;
}

// --- Whom casts reach: beasts, on the battlefield people, and the role itself

// By its id; a person's is that of the role.
struct Aim {
    // Holds ids and no pointers, because burns use it seconds later, when the target may be gone.
    // With both ids 0 only the ground is aimed at.
    Cell cell;
    int64_t beast = 0, person = 0;
};

// These overloads, with those of buffsOf, hurt and throwBack below, let one template deal with
// beasts, foes and players. They fill in the life before the blow; add and buffSeen take the
// damage off.
void name(auto& target, const Land::Beast& beast) {
    target.set_target_type(ObjectType::MONSTER);
    target.set_target_id(beast.look.id());
    target.set_target_hp(beast.look.hp());
}
void name(auto& target, Practice::Player& player) {
    target.set_target_type(ObjectType::PLAYER);
    target.set_target_id(player.role().rid());
    target.set_target_srv_id(player.role().srv_id());
    target.set_target_hp(RoleRecord::of(player).hp());
    target.set_target_mp(RoleRecord::of(player).all.info().mp());
}
void name(auto& target, const Land::Foe& foe) {
    // A real player's life is read from the role itself, that of the server's people from their
    // look.
    if (foe.player) return name(target, *foe.player);
    target.set_target_type(ObjectType::PLAYER);
    target.set_target_id(foe.look.rid());
    target.set_target_srv_id(foe.look.srv_id());
    target.set_target_hp(foe.look.hp());
}

FightBuffs& buffsOf(Land::Beast& beast) { return beast.buffs; }
FightBuffs& buffsOf(Practice::Player& player) { return player.state<FightBuffs>(); }
FightBuffs& buffsOf(const Land::Foe& foe) { return *foe.buffs; }

void hurt(Practice::Player& by, Land::Beast& beast, int64_t damage) { Land::of(by).hurt(beast, damage, &by); }
void hurt(Practice::Player& by, const Land::Foe& foe, int64_t damage) { Land::of(by).hurt(foe, damage, by); }
// Does nothing, but has to be there: the lambda in cast is compiled for beasts as well.
void throwBack(Practice::Player&, const Land::Beast&, int64_t) {}
void throwBack(Practice::Player& by, const Land::Foe& foe, int64_t damage) {
    if (!foe.player || RoleRecord::of(*foe.player).isDead()) return;
    // Now the struck one is the striker and the caster the foe, so the caster has to be dressed up
    // as a Foe. The dead throw nothing back, which is why hurt comes first in cast.
    if (const int64_t back = Blows::thrownBack(RoleRecord::of(*foe.player), damage))
        Land::of(by).hurt({seenAs(by), &buffsOf(by), &by}, back, *foe.player);
}

// As long as it is there and alive.
void reach(Practice::Player& player, const Aim& aim, const auto& call) {
    // Looks the target up anew each time. It returns right after the call, since the call may
    // hurt, and the target may be gone after that. If nobody is found, the call is simply not
    // made.
    Land& land = Land::of(player);
    if (Land::Beast* beast = land.beast(aim.beast)) return call(*beast);
    if (!aim.person) return;
    for (const Land::Foe& foe : land.foesNear(player, placeOf(player).cell, kSight))
        if (foe.look.rid() == aim.person) return call(foe);
}

// Gives the damage.
int64_t add(msg::s10408& result, auto& whom, const Blows::Blow& blow) {
    // Only writes the message and has to run before hurt: 300 life and a blow of 450 are shown as
    // 0 life left and 450 lost. A mark is noted even if the blow takes nothing.
    msg::SkillTarget& target = *result.add_target_infos();
    name(target, whom);
    target.set_target_hp(std::max<int64_t>(target.target_hp() - blow.damage, 0));
    if (blow.mark) addChange(target.mutable_target_change(), blow.mark, 0);
    if (blow.damage) addChange(target.mutable_target_change(), SkillChange::LoseHp, blow.damage);
    return blow.damage;
}

// --- Buffs

// One comes, or takes some life.
msg::s10409 buffSeen(Practice::Player& by, auto& whom, int buff, int64_t damage = 0) {
    msg::s10409 seen;
    name(seen, whom);
    // As in add, the life is that before the damage, so tell first and hurt afterwards.
    seen.set_target_hp(std::max<int64_t>(seen.target_hp() - damage, 0));
    if (damage) addChange(seen.mutable_target_change(), SkillChange::LoseHp, damage);
    seen.set_user_id(by.role().rid());
    seen.set_user_srv_id(by.role().srv_id());
    seen.set_buff_bid(buff);
    return seen;
}

// Those who see who carries it; in a crowd that need not see who has cast it.
void tellOfBuff(Practice::Player& by, const Land::Beast&, const msg::s10409& seen) { tell(by, seen); }
void tellOfBuff(Practice::Player& by, const Land::Foe& foe, const msg::s10409& seen) { tell(foe.player ? *foe.player : by, seen); }

// Every second, while both are there.
void burn(Practice::Player& player, const Aim& aim, int buff, int64_t damage, int times) {
    // Each call plans one tick and the tick plans the next: 5 times means ticks after 1, 2, 3, 4
    // and 5 seconds.
    if (times <= 0) return;
    // Everything but the player is copied, since the call is long over when the tick comes. If the
    // caster has left the map or its copy by then, the burning ends for good. If only the target
    // is missing, that tick does nothing and the count goes on.
    player.after(1, [=, &player, map = placeOf(player).map, copy = placeOf(player).copy] {
        if (placeOf(player).map != map || placeOf(player).copy != copy) return;
        reach(player, aim, [&](auto& whom) {
            tellOfBuff(player, whom, buffSeen(player, whom, buff, damage));
            hurt(player, whom, damage);
        });
        burn(player, aim, buff, damage, times - 1);
    });
}

void carry(Practice::Player& player, int buff) {
    // A buff that is not accepted is not shown either.
    if (buffsOf(player).add(buff, player.practice().now())) tell(player, buffSeen(player, player, buff));
}

// chance: per cent. Who is steady withstands some of what would hold him.
bool isStruck(Practice& practice, const BuffRow& buff, double chance, const Fighter& at) {
    // Resistance counts in thousandths, and only against buffs with slaveStatus. With 300 of it
    // the share is 0.7, so a chance of 40 per cent becomes 10 * 40 * 0.7 = 280 of 1000, or 28 per
    // cent. At 1000 nothing of the kind gets through.
    const double share = buff.slaveStatus ? 1 - static_cast<double>(at.strength.stun_resist()) / 1000 : 1;
    return practice.random(1, 1000) <= 10 * chance * share;
}

// What a blow leaves behind: the skill's buff, and those of passive skills.
void leaveBuffs(Practice::Player& player, const SkillRow& skill, const Fighter& by, const Aim& aim) {
    const double now = player.practice().now();
    const auto leave = [&](const SkillRow& from, double chance) {
        const BuffRow* buff = BuffConfig::getBuffByBid(from.buff);
        if (!buff) return;
        // The blow may have slain the target already, and then nothing is left behind.
        reach(player, aim, [&](auto& whom) {
            if (!isStruck(player.practice(), *buff, chance, Fighter::of(whom, now)) || !buffsOf(whom).add(buff->bid, now)) return;
            tellOfBuff(player, whom, buffSeen(player, whom, buff->bid));
            // A share of the caster's highest attack, fixed when the buff lands: 2000 with a burn
            // of 15 gives 300 each second. The duration is in milliseconds, so 5000 makes five
            // ticks. Buffs without burn give 0 and start none.
            const auto damage = std::llround(static_cast<double>(by.strength.atk_max()) * buff->effects["burn"] / 100);
            if (damage) burn(player, aim, buff->bid, damage, static_cast<int>(buff->duration / 1000));
        });
    };
    // The caster's bonus raises the chance of the cast skill only; passive skills keep their own.
    leave(skill, skill.buffChance + by.effects["buffChance"]);
    for (const int bid : Boons::passiveSkills(player))
        if (const SkillRow* passive = SkillConfig::getSkillByBid(bid)) leave(*passive, passive->buffChance);
}

// The role's pet runs to its prey, strikes when it is there, and comes back.
void sendPet(Practice::Player& player, int64_t beastId) {
    const int bid = Pets::strokeOf(player);
    const SkillRow* skill = SkillConfig::getSkillByBid(bid);
    // A reference into the map: setting it below starts the pet's own cooldown.
    double& ready = player.state<Cooling>().ready[bid];
    if (!skill || player.practice().now() < ready) return;
    ready = player.practice().now() + skill->cd / 1000.0;
    msg::s10407 wish;
    wish.set_pet_skill_bid(bid);
    player.send(wish);
    // The beast is looked up by its id when the pet arrives. If it has died meanwhile there is no
    // blow, but the pet is still called back a second later.
    player.after(kPetRuns, [&player, beastId, skill] {
        if (Land::Beast* beast = Land::of(player).beast(beastId)) {
            msg::s10408 result = resultOf(player, skill->bid);
            result.set_user_type(kPetUser);
            // The pet fights with its own strength and none of the role's effects.
            const Fighter pet{.strength = Pets::strengthOf(player)};
            // add gives the damage and writes the message, which goes out before the beast is
            // hurt.
            const int64_t damage = add(result, *beast, strike(player.practice(), pet, Fighter::of(*beast, player.practice().now()), *skill));
            tell(player, result);
            hurt(player, *beast, damage);
        }
        player.after(1, [&player] { player.send(msg::s10406()); });
    });
}

// --- Shapes

// That of the last skill hides one that an item has given. Both may end while the role is away.
void showForm(Practice::Player& player) {
    // Can be called at any time: it clears what has run out, corrects the look if it differs and
    // plans its next call. Timers left over from earlier forms therefore do no harm, as they just
    // look again.
    auto& kept = player.state<msg::KeptSkills>();
    RoleRecord& role = RoleRecord::of(player);
    const int64_t now = player.practice().time();
    // A form that was never set ends at 0 and is cleared as well.
    for (msg::KeptForm* form : {kept.mutable_shape(), kept.mutable_bought()})
        if (form->end() <= now) form->Clear();
    // An item's form of 600 seconds runs on under a skill's of 20: when that ends, the item's is
    // shown for the 580 that are left.
    const msg::KeptForm& shown = kept.shape().end() ? kept.shape() : kept.bought();
    const auto worn = std::ranges::find(role.all.animate(), Look::Transform, &msg::Show::key);
    // Shown only when it changes, so that a repeated call tells nobody anything.
    if ((worn == role.all.animate().end() ? 0 : worn->val()) != shown.monster()) role.show(Look::Transform, shown.monster());
    if (shown.end()) player.after(static_cast<double>(shown.end() - now), [&player] { showForm(player); });
}

void transform(Practice::Player& player, msg::KeptForm& form, int monster, int64_t seconds) {
    // Replaces the form and its end: time left from an earlier one is not added.
    form.set_monster(monster);
    form.set_end(player.practice().time() + seconds);
    showForm(player);
}

// Items for the looks: another form for a time, and an effect for all around.
[[maybe_unused]] const bool changesForm = ItemUses::add([](const ItemInfoVo& info) { return static_cast<bool>(info.effect["form"]); },
    [](Practice::Player& player, const msg::BagItem& item, int64_t count) -> std::string {
        const Value& form = ItemConfig::infoOf(item.bid()).effect["form"];
        auto& kept = player.state<msg::KeptSkills>();
        // Without this the form of the last skill would go on hiding the new one.
        kept.clear_shape();
        // The item's seconds count for each piece used: three pieces of 60 give 180.
        transform(player, *kept.mutable_bought(), form.at(0).toInt(), form.at(1).toInt64() * count);
        return "";
    });
[[maybe_unused]] const bool playsEffect = ItemUses::add(
    [](const ItemInfoVo& info) { return static_cast<bool>(info.effect["scene_effect"]); },
    [](Practice::Player& player, const msg::BagItem& item, int64_t) -> std::string {
        constexpr int kOnMap = 2;
        msg::s10342 effect;
        effect.set_effect_id(ItemConfig::infoOf(item.bid()).effect["scene_effect"].toInt());
        effect.set_type(kOnMap);
        effect.set_pos_x(placeOf(player).cell.x);
        effect.set_pos_y(placeOf(player).cell.y);
        tell(player, effect);
        return "";
    });

// The skill that the role may cast now. Otherwise its client learns why.
const SkillRow* allowed(Practice::Player& player, int bid) {
    // Saying yes also starts the cooldown, so ask once for each cast, and ask nothing here just to
    // look.
    RoleRecord& role = RoleRecord::of(player);
    const SkillRow* skill = SkillConfig::getSkillByBid(bid);
    const bool isSprint = skill && skill->script == "SprintScript";
    // The plain attack and the sprint need not be learned.
    const bool isKnown = skill && (skill->defaultAttack || isSprint || learnedBy(player).contains(bid));
    // isKnown has to stay first: without it skill may be null, and the mana test reads it.
    if (!isKnown || role.isDead() || buffsOf(player).hold(player.practice().now()) || role.all.info().mp() < skill->costMp) {
        player.send(msg::s10405());
        return nullptr;
    }
    double& ready = player.state<Cooling>().ready[bid];
    const double now = player.practice().now();
    // Half a second is forgiven, because the client's clock may run ahead. With 3 seconds left, it
    // is told 3000 milliseconds and can set its own clock right.
    if (ready > now + 0.5 && !player.state<Cooling>().isOver) {  // its client thinks otherwise
        msg::s10462 left;
        left.set_type(1);
        auto* cd = left.add_skills();
        cd->set_skill_bid(bid);
        cd->set_cd_ms(static_cast<int>((ready - now) * 1000));
        player.send(left);
        return nullptr;
    }
    ready = now + Boons::coolDownOf(player, *skill) / 1000.0;
    return skill;
}

void cast(Practice::Player& player, const SkillRow& skill, const Aim& aim, std::optional<Cell> movedTo = {}) {
    Land& land = Land::of(player);
    RoleRecord& role = RoleRecord::of(player);
    Practice& practice = player.practice();
    const double now = practice.now();
    // Ends the rest: neither the healing of the maps nor manaAtRest sets in until some seconds
    // have passed.
    role.lastFight = practice.time();
    // Paid before resultOf reads the mana. allowed has made sure that there is enough.
    if (skill.costMp) role.all.mutable_info()->set_mp(role.all.info().mp() - skill.costMp);
    // own strikes people and hunter strikes beasts. They differ in strength only; the effects are
    // the same.
    const Fighter own = Fighter::of(player, Fighter::Person, skill.bid);
    Fighter hunter = own;
    hunter.strength = Blows::strengthOf(role, true);
    const auto recover = [&role, &own](const char* effect) {
        // Per cent of the full life: 3 with 10000 gives 300. An effect that the role does not have
        // gives 0.
        role.recover(std::llround(static_cast<double>(role.all.info().hp_max()) * own.effects[effect] / 100));
    };
    recover("lifeOnCast");
    msg::s10408 result = resultOf(player, skill.bid);
    // Both coordinates in one number: cell 123, 45 becomes 1230045.
    if (movedTo) addChange(result.mutable_user_change(), SkillChange::MoveTo, movedTo->x * 10000 + movedTo->y);
    else if (skill.costMp) addChange(result.mutable_user_change(), 0, 0);  // so that the client takes over what is left

    auto beasts = skill.effectTarget == SkillRow::NoEnemy ? std::vector<Land::Beast*>() : land.beastsNear(aim.cell, kSpread);
    // Moves the aimed beast to the front, so that it is not among those cut off below, and so that
    // the pet goes for it. The same is done for people.
    std::ranges::stable_partition(beasts, [&aim](const Land::Beast* beast) { return beast->look.id() == aim.beast; });
    // What is not aimed at a beast hits people first.
    auto foes = skill.effectTarget == SkillRow::NoEnemy || aim.beast ? std::vector<Land::Foe>() : land.foesNear(player, aim.cell, kSpread);
    std::ranges::stable_partition(foes, [&aim](const Land::Foe& foe) { return foe.look.rid() == aim.person; });
    // People and beasts share the number of targets, and people come first: with 3 targets, two
    // foes and five beasts, one beast is hit. The foes are cut before the subtraction, which
    // therefore cannot fall below zero.
    const auto most = static_cast<size_t>(std::max(skill.targets, 0));
    if (foes.size() > most) foes.resize(most);
    if (beasts.size() > most - foes.size()) beasts.resize(most - foes.size());
    // All blows are reckoned and told before the first one hurts, so the message shows everybody's
    // life as it was. Foes are entered before beasts, so wounds[foes.size()] is the first beast.
    std::vector<std::pair<Aim, int64_t>> wounds;
    for (const Land::Foe& foe : foes)
        wounds.push_back({{.person = foe.look.rid()}, add(result, foe, strike(practice, own, Fighter::of(foe, now), skill))});
    for (const Land::Beast* beast : beasts)
        wounds.push_back({{.beast = beast->look.id()}, add(result, *beast, strike(practice, hunter, Fighter::of(*beast, now), skill))});
    result.set_target_id(aim.beast);
    // With people among the targets, the first of them is named instead of the beast.
    if (!foes.empty()) result.set_target_id(foes[0].look.rid()), result.set_target_srv_id(foes[0].look.srv_id());
    tell(player, result);

    const auto isCritical = [](const msg::SkillTarget& target) {
        return std::ranges::count(target.target_change(), SkillChange::Critical, &msg::SkillChange::code) > 0;
    };
    // Once for each cast that reaches somebody, and not for each target. The same goes for
    // lifeOnCritical.
    if (!wounds.empty()) role.recover(role.all.info().atk_reg());
    if (std::ranges::any_of(result.target_infos(), isCritical)) recover("lifeOnCritical");
    bool slain = false;
    for (const auto& [whom, damage] : wounds) {
        if (!damage) continue;
        // By id once more: what happened to the targets before this one may have removed it.
        reach(player, whom, [&](auto& target) {
            hurt(player, target, damage);
            // Plain attacks are not thrown back.
            if (!skill.defaultAttack) throwBack(player, target, damage);
        });
        // A beast that can no longer be found after the blow has been slain. A blow without damage
        // does not come this far and leaves no buffs.
        slain |= whom.beast && !land.beast(whom.beast);
        leaveBuffs(player, skill, own, whom);
    }
    // Also if that beast has just died: sendPet looks for it again before it strikes.
    if (!beasts.empty()) sendPet(player, wounds[foes.size()].first.beast);
    // What a role casts on itself takes hold without a throw for its chance.
    if (skill.effectTarget == SkillRow::NoEnemy && skill.buff) carry(player, skill.buff);
    // The last skill in the career's list is the one that changes the shape.
    if (skill.bid == skillsOf(player).skills.back())
        transform(player, *player.state<msg::KeptSkills>().mutable_shape(), role.base().career() == 1 ? 99980 : 99982, kFormLasts);
    // Sometimes a victory refreshes.
    if (slain && !skill.defaultAttack && practice.random(1, 100) <= 15) {
        // In 15 of 100 cases. Clears everything, also the skill just cast and the pet's stroke,
        // and the empty message lets the client do the same.
        player.state<Cooling>().ready.clear();
        player.send(msg::s10462());
    }
}

bool isFar(Practice::Player& player, const SkillRow& skill, Cell cell) {
    // Distance 0 means no limit. A skill that reaches 8 cells is let through up to 14, since the
    // role may be nearer than its last message said.
    if (!skill.distance || MapPoint::getDistance(placeOf(player).cell, cell) <= static_cast<float>(skill.distance) + kSlack) return false;
    msg::s10404 refusal;
    refusal.set_skill_bid(skill.bid);
    refusal.set_fail_code(kTooFar);
    refusal.set_target_id(player.role().rid());
    refusal.set_target_srv_id(player.role().srv_id());
    player.send(refusal);
    return true;
}

Cell cellOf(const Land::Beast& beast) { return {beast.look.x(), beast.look.y()}; }

// The living target of a cast: a beast, or on the battlefield a person.
std::optional<Aim> aimOf(Practice::Player& player, const auto& request) {
    Land& land = Land::of(player);
    if (request.target_type() == ObjectType::MONSTER) {
        // The cell is that of the beast now, not one that the client names.
        const Land::Beast* beast = land.beast(request.target_id());
        return beast ? std::optional(Aim{cellOf(*beast), request.target_id()}) : std::nullopt;
    }
    const Cell* cell = land.cellOf({request.target_id(), request.target_srv_id()});
    // A person counts only where foesNear finds somebody to fight within a cell of him, so there
    // is no aim at people off the battlefield.
    return cell && !land.foesNear(player, *cell, 1).empty() ? std::optional(Aim{*cell, 0, request.target_id()}) : std::nullopt;
}

}  // namespace

// --- The four kinds of casts

PRACTICE(c10401) {
    const SkillRow* skill = allowed(player, request.skill_bid());
    if (!skill) return;
    // Needs no target, so this comes before aimOf, which would find none.
    if (skill->effectTarget == SkillRow::NoEnemy) return cast(player, *skill, {placeOf(player).cell});
    const std::optional<Aim> aim = aimOf(player, request);
    if (aim && !isFar(player, *skill, aim->cell)) cast(player, *skill, *aim);
}

PRACTICE(c10402) {
    const SkillRow* skill = allowed(player, request.skill_bid());
    // Aims at the ground: no ids, so whoever is near the cell may be hit, people first.
    if (skill && !isFar(player, *skill, {request.x(), request.y()})) cast(player, *skill, {{request.x(), request.y()}});
}

PRACTICE(c10403) {
    const SkillRow* skill = allowed(player, request.skill_bid());
    const Cell here = placeOf(player).cell, step = MapPoint::getDirPoint(request.dir());
    // Three steps ahead: from 10, 20 with a step of 1, 0 the aim is 13, 20. With kSpread around
    // it, those close to the role are reached too.
    if (skill) cast(player, *skill, {{here.x + 3 * step.x, here.y + 3 * step.y}});
}

PRACTICE(c10417) {
    const SkillRow* skill = allowed(player, request.skill_bid());
    const Cell cell{request.x(), request.y()};
    const std::optional<Aim> aim = aimOf(player, request);
    // The leap has to end on an open cell at most 25 cells away, reckoned from the place before
    // it.
    if (!skill || !aim || !Land::of(player).isOpen(cell) || MapPoint::getDistance(placeOf(player).cell, cell) > 25) return;
    // The role moves before the cast, because reach looks for people around its new place. The
    // time is set too, or the next step in c10306 would be measured from the old one.
    placeOf(player).cell = cell;
    placeOf(player).since = player.practice().now();
    cast(player, *skill, *aim, cell);
}

// --- Learned skills, and where they stand

void stopCooling(Practice::Player& player) { player.state<Cooling>().isOver = true; }

static void tellLearned(Practice::Player& player) {
    for (const int bid : allSkillsOf(player)) {
        // insert tells whether the skill was new; known ones are passed over in silence.
        if (!player.state<Told>().skills.insert(bid).second) continue;
        msg::s10431 learned;
        learned.set_code(1);
        learned.set_skill_bid(bid);
        player.send(learned);
    }
}

void teachSkill(Practice::Player& player, int bid) {
    // Kept only if no other source gives it, so teaching twice adds nothing.
    if (!learnedBy(player).contains(bid)) player.state<msg::KeptSkills>().add_taught(bid);
    tellLearned(player);
}

PRACTICE(c10430) {
    msg::s10430 answer;
    const double now = player.practice().now();
    for (const int bid : allSkillsOf(player)) {
        auto* skill = answer.add_skills();
        skill->set_bid(bid);
        skill->set_enabled(1);
        // A skill that was never cast gets a 0 here and counts as ready.
        const double left = player.state<Cooling>().ready[bid] - now;
        if (left <= 0) continue;
        auto* arg = skill->add_args();
        arg->set_type(1);
        // Rounded up, so that the client does not think it ready too early: 2.3 seconds are told
        // as 3.
        arg->set_val(static_cast<int64_t>(std::ceil(left)));
    }
    player.send(answer);
}

// Each second.
static void recover(Practice::Player& player) {
    constexpr int64_t kFightLasts = 5;
    RoleRecord& role = RoleRecord::of(player);
    auto* own = role.all.mutable_info();
    const Effects boons = Boons::of(player);
    // Below a fifth of the full life: with 10000 at 1999, but no longer at 2000.
    if (5 * own->hp() < own->hp_max()) role.recover(std::llround(boons["lifeWhenWeak"]));
    // With full mana there is nothing to tell, so no message goes out each second.
    if (own->mp() >= own->mp_max()) return;
    const bool isResting = player.practice().time() - role.lastFight >= kFightLasts;
    // Per cent on top: mana 20 and manaAtRest 30 make 1.5. With 1000 mana at most, a resting role
    // gets (3 + 10) * 1.5 = 19.5, rounded to 20, but never more than fits.
    const double share = 1 + (boons["mana"] + (isResting ? boons["manaAtRest"] : 0)) / 100;
    own->set_mp(std::min<int64_t>(own->mp() + std::llround(static_cast<double>(3 + own->mp_max() / 100) * share), own->mp_max()));
    msg::s10213 change;
    change.set_rid(player.role().rid());
    change.set_srv_id(player.role().srv_id());
    auto* mp = change.add_change_list();
    mp->set_code(5);
    // The new amount, not what was added.
    mp->set_val(own->mp());
    player.send(change);
}

// What a new level brings, and new strength.
PRACTICE_AFTER(c10200) {
    // At the first entry everything counts as known. On a return the old list stays, so that what
    // was learned in between is still announced.
    if (auto& told = player.state<Told>().skills; told.empty()) told = allSkillsOf(player);
    player.every(kTeaches, [&player] { tellLearned(player); });
    // Timers of an earlier stay cannot be counted on, so the forms are checked and their end is
    // planned anew.
    showForm(player);
    player.every(kRecovers, [&player] { recover(player); });
}

PRACTICE(c10431) { teachSkill(player, request.skill_bid()); }

PRACTICE(c10460) { player.send(player.state<msg::s10460>()); }

// A skill stands in one place only: what stood there before goes where it came from.
PRACTICE(c10461) {
    const auto& own = SkillConfig::getCareerSkillSlot(RoleRecord::of(player).base().career());
    auto& kept = player.state<msg::s10460>();
    // Slots not kept yet start with the career's own skills; those that are there keep what the
    // role has chosen.
    for (int no = kept.slots_size() + 1; no <= static_cast<int>(own.size()); ++no) {
        auto* slot = kept.add_slots();
        slot->set_no(no);
        slot->set_skill_bid(own[static_cast<size_t>(no) - 1].skillBid);
    }
    msg::s10461 answer;
    for (const msg::SkillSlot& wish : request.slots()) {
        // Skill 0 empties a slot and needs no learning. A slot that does not exist or a skill not
        // learned ends the request, with an answer that has no ret_code.
        if (wish.no() < 1 || wish.no() > kept.slots_size() || (wish.skill_bid() && !learnedBy(player).contains(wish.skill_bid())))
            return player.send(answer);
        auto& slot = *kept.mutable_slots(wish.no() - 1);
        // With A in slot 1 and B in slot 3, the wish for B in slot 1 first puts A into slot 3 and
        // then B into slot 1. This has to happen before the slot is overwritten, or A would be
        // lost.
        for (msg::SkillSlot& other : *kept.mutable_slots())
            if (wish.skill_bid() && other.skill_bid() == wish.skill_bid()) other.set_skill_bid(slot.skill_bid());
        slot.set_skill_bid(wish.skill_bid());
    }
    answer.set_ret_code(1);
    *answer.mutable_slots() = kept.slots();
    player.send(answer);
}

// --- Beasts, and the server's people

static void bite(Practice::Player& player, int64_t beastId, const SkillRow& skill, bool isNear) {
    // By id, since the heavier skills come here only after their warning, when the beast may be
    // dead or held.
    Land::Beast* beast = Land::of(player).beast(beastId);
    const double now = player.practice().now();
    if (!beast || RoleRecord::of(player).isDead() || beast->buffs.hold(now)) return;
    msg::s10408 result;
    result.set_skill_bid(skill.bid);
    result.set_user_type(ObjectType::MONSTER);
    result.set_user_id(beastId);
    result.set_user_hp(beast->look.hp());
    const Fighter own = Fighter::of(player, Fighter::Beast);
    // Who got away is not added as a target, but the result is still told, so that the skill is
    // seen to end.
    const int64_t damage = isNear ? add(result, player, strike(player.practice(), Fighter::of(*beast, now), own, skill)) : 0;
    tell(player, result);
    if (!damage) return;
    RoleRecord& role = RoleRecord::of(player);
    const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(beast->look.bid());
    // The name says who did it, should the role die of this.
    role.setHp(role.hp() - damage, row ? row->name : "");
    // Plain bites are not thrown back. The beast may die of this, so it is not used any more
    // afterwards.
    if (const int64_t back = skill.bid != kBite ? Blows::thrownBack(role, damage) : 0) hurt(player, *beast, back);
    const BuffRow* buff = BuffConfig::getBuffByBid(skill.buff);
    // The role may have died of the blow, and the dead get no buff.
    if (buff && !role.isDead() && isStruck(player.practice(), *buff, skill.buffChance, own)) carry(player, buff->bid);
}

void strikeBack(Practice::Player& player, const Land::Beast& beast) {
    if (Blows::isDazed(player, beast)) return;
    const int wish = player.practice().random(1, 100);
    const int64_t id = beast.look.id();
    // Of 100 throws, 26 to 100 give the bite, 9 to 25 the quake and 1 to 8 the rage: 75, 17 and 8
    // per cent.
    const SkillRow* skill = SkillConfig::getSkillByBid(wish > 25 ? kBite : wish > 8 ? kQuake : kRage);
    if (!skill) return;
    // The plain bite lands at once and cannot be dodged.
    if (skill->bid == kBite) return bite(player, id, *skill, true);
    // Who has left the marked place in time is not hit.
    const Cell aim = placeOf(player).cell;
    msg::s10413 warning;
    warning.set_type(ObjectType::MONSTER);
    warning.set_id(id);
    warning.set_skill_bid(skill->bid);
    warning.set_target_x(aim.x);
    warning.set_target_y(aim.y);
    tell(player, warning);
    // Takes the id along and not the beast, which may be gone by then. The place is compared at
    // the moment of the blow: less than 3 cells from the marked one is a hit.
    player.after(skill->bid == kQuake ? skill->warningEffect.time : 1.6,
        [&player, id, skill, aim] { bite(player, id, *skill, MapPoint::getDistance(placeOf(player).cell, aim) < 3); });
}

void strikeBack(Practice::Player& player, const Land::Foe& foe) {
    constexpr int kForce = 30;  // per cent: several of them strike
    const msg::SceneRole& who = foe.look;
    RoleRecord& role = RoleRecord::of(player);
    const SkillRow* skill = SkillConfig::getSkillByBid(
        SkillConfig::getSkillExInfoByCareer(who.career() * 10 + who.career_sub()).common_attack_skill);
    if (!skill) return;
    // A copy, so weakening it does not change the person: an attack of 1000 strikes here with 300.
    Fighter by = Fighter::of(foe, player.practice().now());
    by.strength.set_atk_min(by.strength.atk_min() * kForce / 100);
    by.strength.set_atk_max(by.strength.atk_max() * kForce / 100);
    Blows::Blow blow = strike(player.practice(), by, Fighter::of(player, Fighter::Person), *skill);
    // On some fields the blow has a price of its own, which replaces the reckoned one, weakened or
    // not.
    if (const auto cost = Fields::blow(player.practice(), placeOf(player).map, who, seenAs(player), true)) blow = {*cost};
    Fields::struck(player.practice(), placeOf(player).copy, who, blow.damage);
    msg::s10408 result;
    result.set_skill_bid(skill->bid);
    result.set_user_type(ObjectType::PLAYER);
    result.set_user_id(who.rid());
    result.set_user_srv_id(who.srv_id());
    result.set_user_hp(who.hp());
    // Before setHp, since add takes the damage off the life that it finds.
    add(result, player, blow);
    tell(player, result);
    // Only a blow that kills goes on from here, to the field and to the list of those who have
    // killed the role.
    role.setHp(role.hp() - blow.damage, who.name());
    if (!role.isDead()) return;
    Fields::slain(player.practice(), placeOf(player).copy, who);
    Friends::killedBy(player, who);
}
