// Casts of the role's skills and what they do to the beasts of the maps, and what the beasts do to the role.
#include <cmath>

#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/config/SkillConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/items/ItemUses.h"
#include "practice/role/Chapters.h"
#include "practice/growth/Pets.h"
#include "practice/social/Friends.h"
#include "practice/world/Blows.h"
#include "practice/world/Dungeons.h"
#include "practice/world/Fields.h"
#include "practice/world/Skills.h"
#include "skill.pb.h"

using namespace GameConfig;

namespace {

constexpr double kTeaches = 2, kMpComes = 1;  // seconds
constexpr float kSlack = 6, kSpread = 4;  // cells: that the role may be nearer than it has told; around a blow
constexpr int kSkillForce = 180;  // per cent of a stroke's
constexpr int kLoss = 1, kMovedTo = 11;
constexpr int kBite = 80001, kQuake = 80002, kRage = 80003;  // skills of beasts
constexpr int kFormLook = 1, kFormLasts = 20;
constexpr int kTooFar = 1;
constexpr int kPetUser = 3;  // who casts: the pet of a role
constexpr double kPetRuns = 0.8;

// When each skill is ready again.
struct Cooling {
    std::map<int, double> ready;
    bool isOver = false;
};
// The skills that its client knows, also while the connection is lost.
struct Told {
    std::set<int> skills;
};

Land::Key keyOf(Practice::Player& player) { return {player.role().rid(), player.role().srv_id()}; }

void tell(Practice::Player& player, const google::protobuf::Message& message) {
    player.send(message);
    Land::of(player).tellOf(keyOf(player), message);
}

const CareerSkills& skillsOf(Practice::Player& player) {
    const msg::s10201& base = RoleRecord::of(player).base();
    return SkillConfig::getSkillExInfoByCareer(base.career() * 10 + base.career_sub());
}

std::set<int> learnedBy(Practice::Player& player) {
    const std::vector<int> fromChapters = skillsOfChapters(player);
    std::set<int> learned(fromChapters.begin(), fromChapters.end());
    const auto& taught = player.state<msg::KeptSkills>().taught();
    learned.insert(taught.begin(), taught.end());
    const auto& shape = SkillConfig::getSkillExInfoByCareer(RoleRecord::of(player).base().career() == 1 ? 99901 : 99902).skills;
    learned.insert(shape.begin(), shape.end());
    return learned;
}

void addChange(google::protobuf::RepeatedPtrField<msg::SkillChange>* changes, int code, int64_t value) {
    auto* change = changes->Add();
    change->set_code(code);
    change->set_val(value);
}

msg::s10408 resultOf(Practice::Player& player, int bid) {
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

// Gives the damage.
int64_t hit(Practice::Player& player, const Blows::Blow& blow, int64_t hp, msg::SkillTarget* target) {
    const int64_t damage = blow.damage * (100 + Dungeons::inspired(player)) / 100;
    if (blow.mark) addChange(target->mutable_target_change(), blow.mark, 0);
    if (damage) addChange(target->mutable_target_change(), kLoss, damage);
    target->set_target_hp(std::max<int64_t>(hp - damage, 0));
    return damage;
}

Blows::Manner mannerOf(const RoleRecord& role, const SkillRow& skill) {
    return {skill.defaultAttack ? 100 + Blows::strokesOf(role) : kSkillForce, !skill.defaultAttack};
}

int64_t hit(
    Practice::Player& player, const msg::s10203& strength, const Blows::Manner& manner, const Land::Beast& beast, msg::s10408& result) {
    auto* target = result.add_target_infos();
    target->set_target_type(ObjectType::MONSTER);
    target->set_target_id(beast.look.id());
    return hit(player, Blows::strike(player.practice(), strength, Blows::strengthOf(beast), manner), beast.look.hp(), target);
}

int64_t hit(Practice::Player& player, const msg::s10203& strength, const Blows::Manner& manner, const Land::Foe& foe, msg::s10408& result) {
    auto* target = result.add_target_infos();
    target->set_target_type(ObjectType::PLAYER);
    target->set_target_id(foe.look.rid());
    target->set_target_srv_id(foe.look.srv_id());
    return hit(player, Blows::strike(player.practice(), strength, Blows::strengthOf(foe), manner), foe.look.hp(), target);
}

// A buff comes, and one that burns takes some life every second.
void burn(Practice::Player& player, int64_t beastId, int buff, int64_t damage, int times) {
    Land& land = Land::of(player);
    Land::Beast* beast = land.beast(beastId);
    if (!beast) return;
    msg::s10409 seen;
    seen.set_target_type(ObjectType::MONSTER);
    seen.set_target_id(beastId);
    seen.set_target_hp(std::max<int64_t>(beast->look.hp() - damage, 0));
    if (damage) addChange(seen.mutable_target_change(), kLoss, damage);
    seen.set_user_id(player.role().rid());
    seen.set_user_srv_id(player.role().srv_id());
    seen.set_buff_bid(buff);
    tell(player, seen);
    if (damage) land.hurt(*beast, damage, &player);
    if (times > 0)
        player.after(1, [=, &player] { burn(player, beastId, buff, damage ? damage : player.practice().random(20, 60), times - 1); });
}

void bless(Practice::Player& player, int buff) {
    const msg::s10203& own = RoleRecord::of(player).all.info();
    msg::s10409 seen;
    seen.set_target_type(ObjectType::PLAYER);
    seen.set_target_id(player.role().rid());
    seen.set_target_srv_id(player.role().srv_id());
    seen.set_target_hp(own.hp());
    seen.set_target_mp(own.mp());
    seen.set_buff_bid(buff);
    tell(player, seen);
}

// The role's pet runs to its prey, strikes when it is there, and comes back.
void sendPet(Practice::Player& player, int64_t beastId) {
    const int bid = Pets::strokeOf(player);
    const SkillRow* skill = SkillConfig::getSkillByBid(bid);
    double& ready = player.state<Cooling>().ready[bid];
    if (!skill || player.practice().now() < ready) return;
    ready = player.practice().now() + skill->cd / 1000.0;
    msg::s10407 wish;
    wish.set_pet_skill_bid(bid);
    player.send(wish);
    player.after(kPetRuns, [&player, beastId, skill] {
        Land::Beast* beast = Land::of(player).beast(beastId);
        if (beast) {
            msg::s10408 result = resultOf(player, skill->bid);
            result.set_user_type(kPetUser);
            const int64_t damage = hit(player, Pets::strengthOf(player), {Pets::forceOf(skill->bid), true}, *beast, result);
            tell(player, result);
            Land::of(player).hurt(*beast, damage, &player);
        }
        player.after(1, [&player] { player.send(msg::s10406()); });
    });
}

// It may end while the role is away.
void endForm(Practice::Player& player) {
    auto& kept = player.state<msg::KeptSkills>();
    const int64_t left = kept.form_end() - player.practice().time();
    if (!kept.form_end()) return;
    if (left > 0) return player.after(static_cast<double>(left), [&player] { endForm(player); });
    kept.clear_form_end();
    RoleRecord::of(player).show(kFormLook, 0);
}

void transform(Practice::Player& player, int monster, int64_t seconds) {
    RoleRecord::of(player).show(kFormLook, monster);
    player.state<msg::KeptSkills>().set_form_end(player.practice().time() + seconds);
    endForm(player);
}

// Items for the looks: another form for a time, and an effect for all around.
[[maybe_unused]] const bool changesForm = ItemUses::add([](const ItemInfoVo& info) { return static_cast<bool>(info.effect["form"]); },
    [](Practice::Player& player, const msg::BagItem& item, int64_t count) -> std::string {
        const Value& form = ItemConfig::infoOf(item.bid()).effect["form"];
        transform(player, form.at(0).toInt(), form.at(1).toInt64() * count);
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
    RoleRecord& role = RoleRecord::of(player);
    const SkillRow* skill = SkillConfig::getSkillByBid(bid);
    const bool isSprint = skill && skill->script == "SprintScript";
    if (!skill || role.isDead() || !(skill->defaultAttack || isSprint || learnedBy(player).contains(bid)) ||
        role.all.info().mp() < skill->costMp) {
        player.send(msg::s10405());
        return nullptr;
    }
    double& ready = player.state<Cooling>().ready[bid];
    const double now = player.practice().now();
    if (ready > now + 0.5 && !player.state<Cooling>().isOver) {  // its client thinks otherwise
        msg::s10462 left;
        left.set_type(1);
        auto* cd = left.add_skills();
        cd->set_skill_bid(bid);
        cd->set_cd_ms(static_cast<int>((ready - now) * 1000));
        player.send(left);
        return nullptr;
    }
    ready = now + skill->cd / 1000.0;
    return skill;
}

// A cell, and who stands there and is hit first.
struct Aim {
    Cell cell;
    int64_t beast = 0, person = 0;
};

void cast(Practice::Player& player, const SkillRow& skill, const Aim& aim, std::optional<Cell> movedTo = {}) {
    Land& land = Land::of(player);
    RoleRecord& role = RoleRecord::of(player);
    role.lastFight = player.practice().time();
    if (skill.costMp) role.all.mutable_info()->set_mp(role.all.info().mp() - skill.costMp);
    msg::s10408 result = resultOf(player, skill.bid);
    if (movedTo) addChange(result.mutable_user_change(), kMovedTo, movedTo->x * 10000 + movedTo->y);
    else if (skill.costMp) addChange(result.mutable_user_change(), 0, 0);  // so that the client takes over what is left

    auto beasts = skill.effectTarget == SkillRow::NoEnemy ? std::vector<Land::Beast*>() : land.beastsNear(aim.cell, kSpread);
    std::ranges::stable_partition(beasts, [&aim](const Land::Beast* beast) { return beast->look.id() == aim.beast; });
    // What is not aimed at a beast hits people first.
    auto foes = skill.effectTarget == SkillRow::NoEnemy || aim.beast ? std::vector<Land::Foe>() : land.foesNear(player, aim.cell, kSpread);
    std::ranges::stable_partition(foes, [&aim](const Land::Foe& foe) { return foe.look.rid() == aim.person; });
    const auto most = static_cast<size_t>(std::max(skill.targets, 0));
    if (foes.size() > most) foes.resize(most);
    if (beasts.size() > most - foes.size()) beasts.resize(most - foes.size());
    std::vector<int64_t> damages, wounds;
    for (const Land::Foe& foe : foes) wounds.push_back(hit(player, Blows::strengthOf(role, false), mannerOf(role, skill), foe, result));
    for (const Land::Beast* beast : beasts)
        damages.push_back(hit(player, Blows::strengthOf(role, true), mannerOf(role, skill), *beast, result));
    result.set_target_id(aim.beast);
    if (!foes.empty()) result.set_target_id(foes[0].look.rid()), result.set_target_srv_id(foes[0].look.srv_id());
    tell(player, result);

    for (size_t i = 0; i < foes.size(); ++i) land.hurt(foes[i], wounds[i], player);
    if (!foes.empty() || !beasts.empty()) role.recover(role.all.info().atk_reg());
    bool slain = false;
    for (size_t i = 0; i < beasts.size(); ++i) {
        if (damages[i]) land.hurt(*beasts[i], damages[i], &player);
        slain |= !beasts[i]->isAlive();
        const BuffRow* buff = BuffConfig::getBuffByBid(skill.buff);
        if (buff && beasts[i]->isAlive())
            burn(player, beasts[i]->look.id(), skill.buff, 0, buff->slaveStatus ? 0 : static_cast<int>(buff->duration / 1000));
    }
    if (!beasts.empty() && beasts[0]->isAlive()) sendPet(player, beasts[0]->look.id());
    if (skill.effectTarget == SkillRow::NoEnemy && skill.buff) bless(player, skill.buff);
    if (skill.bid == skillsOf(player).skills.back())
        transform(player, RoleRecord::of(player).base().career() == 1 ? 99980 : 99982, kFormLasts);
    // Sometimes a victory refreshes.
    if (slain && !skill.defaultAttack && player.practice().random(1, 100) <= 15) {
        player.state<Cooling>() = {};
        player.send(msg::s10462());
    }
}

bool isFar(Practice::Player& player, const SkillRow& skill, Cell cell) {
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
        const Land::Beast* beast = land.beast(request.target_id());
        return beast ? std::optional(Aim{cellOf(*beast), request.target_id()}) : std::nullopt;
    }
    const Cell* cell = land.cellOf({request.target_id(), request.target_srv_id()});
    return cell && !land.foesNear(player, *cell, 1).empty() ? std::optional(Aim{*cell, 0, request.target_id()}) : std::nullopt;
}

}  // namespace

// --- The four kinds of casts

PRACTICE(c10401) {
    const SkillRow* skill = allowed(player, request.skill_bid());
    if (!skill) return;
    if (skill->effectTarget == SkillRow::NoEnemy) return cast(player, *skill, {placeOf(player).cell});
    const std::optional<Aim> aim = aimOf(player, request);
    if (aim && !isFar(player, *skill, aim->cell)) cast(player, *skill, *aim);
}

PRACTICE(c10402) {
    const SkillRow* skill = allowed(player, request.skill_bid());
    if (skill && !isFar(player, *skill, {request.x(), request.y()})) cast(player, *skill, {{request.x(), request.y()}});
}

PRACTICE(c10403) {
    const SkillRow* skill = allowed(player, request.skill_bid());
    const Cell here = placeOf(player).cell, step = MapPoint::getDirPoint(request.dir());
    if (skill) cast(player, *skill, {{here.x + 3 * step.x, here.y + 3 * step.y}});
}

PRACTICE(c10417) {
    const SkillRow* skill = allowed(player, request.skill_bid());
    const Cell cell{request.x(), request.y()};
    const std::optional<Aim> aim = aimOf(player, request);
    if (!skill || !aim || !Land::of(player).isOpen(cell) || MapPoint::getDistance(placeOf(player).cell, cell) > 25) return;
    placeOf(player).cell = cell;
    placeOf(player).since = player.practice().now();
    cast(player, *skill, *aim, cell);
}

// --- Learned skills, and where they stand

void stopCooling(Practice::Player& player) { player.state<Cooling>().isOver = true; }

static void tellLearned(Practice::Player& player) {
    for (const int bid : learnedBy(player)) {
        if (!player.state<Told>().skills.insert(bid).second) continue;
        msg::s10431 learned;
        learned.set_code(1);
        learned.set_skill_bid(bid);
        player.send(learned);
    }
}

void teachSkill(Practice::Player& player, int bid) {
    if (!learnedBy(player).contains(bid)) player.state<msg::KeptSkills>().add_taught(bid);
    tellLearned(player);
}

PRACTICE(c10430) {
    msg::s10430 answer;
    const double now = player.practice().now();
    for (const int bid : learnedBy(player)) {
        auto* skill = answer.add_skills();
        skill->set_bid(bid);
        skill->set_enabled(1);
        const double left = player.state<Cooling>().ready[bid] - now;
        if (left <= 0) continue;
        auto* arg = skill->add_args();
        arg->set_type(1);
        arg->set_val(static_cast<int64_t>(std::ceil(left)));
    }
    player.send(answer);
}

// What a new level brings, and new strength.
PRACTICE_AFTER(c10200) {
    if (auto& told = player.state<Told>().skills; told.empty()) told = learnedBy(player);
    player.every(kTeaches, [&player] { tellLearned(player); });
    endForm(player);
    player.every(kMpComes, [&player] {
        auto* own = RoleRecord::of(player).all.mutable_info();
        if (own->mp() >= own->mp_max()) return;
        own->set_mp(std::min(own->mp() + 3 + own->mp_max() / 100, own->mp_max()));
        msg::s10213 change;
        change.set_rid(player.role().rid());
        change.set_srv_id(player.role().srv_id());
        auto* mp = change.add_change_list();
        mp->set_code(5);
        mp->set_val(own->mp());
        player.send(change);
    });
}

PRACTICE(c10431) { teachSkill(player, request.skill_bid()); }

PRACTICE(c10460) { player.send(player.state<msg::s10460>()); }

// A skill stands in one place only: what stood there before goes where it came from.
PRACTICE(c10461) {
    const auto& own = SkillConfig::getCareerSkillSlot(RoleRecord::of(player).base().career());
    auto& kept = player.state<msg::s10460>();
    for (int no = kept.slots_size() + 1; no <= static_cast<int>(own.size()); ++no) {
        auto* slot = kept.add_slots();
        slot->set_no(no);
        slot->set_skill_bid(own[static_cast<size_t>(no) - 1].skillBid);
    }
    msg::s10461 answer;
    for (const msg::SkillSlot& wish : request.slots()) {
        if (wish.no() < 1 || wish.no() > kept.slots_size() || (wish.skill_bid() && !learnedBy(player).contains(wish.skill_bid())))
            return player.send(answer);
        auto& slot = *kept.mutable_slots(wish.no() - 1);
        for (msg::SkillSlot& other : *kept.mutable_slots())
            if (wish.skill_bid() && other.skill_bid() == wish.skill_bid()) other.set_skill_bid(slot.skill_bid());
        slot.set_skill_bid(wish.skill_bid());
    }
    answer.set_ret_code(1);
    *answer.mutable_slots() = kept.slots();
    player.send(answer);
}

// --- Beasts

namespace {

void wound(Practice::Player& player, msg::s10408& result, const Blows::Blow& blow) {
    auto* target = result.add_target_infos();
    target->set_target_type(ObjectType::PLAYER);
    target->set_target_id(player.role().rid());
    target->set_target_srv_id(player.role().srv_id());
    target->set_target_hp(std::max<int64_t>(RoleRecord::of(player).hp() - blow.damage, 0));
    if (blow.mark) addChange(target->mutable_target_change(), blow.mark, 0);
    if (blow.damage) addChange(target->mutable_target_change(), kLoss, blow.damage);
}

void bite(Practice::Player& player, int64_t beastId, int bid, int force) {
    Land::Beast* beast = Land::of(player).beast(beastId);
    RoleRecord& role = RoleRecord::of(player);
    if (!beast || role.isDead()) return;
    const Blows::Blow blow = Blows::strike(
        player.practice(), Blows::strengthOf(*beast), Blows::strengthOf(role, true), {force, bid != kBite});
    msg::s10408 result;
    result.set_skill_bid(bid);
    result.set_user_type(ObjectType::MONSTER);
    result.set_user_id(beastId);
    result.set_user_hp(beast->look.hp());
    if (force) wound(player, result, blow);
    tell(player, result);
    const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(beast->look.bid());
    if (force) role.setHp(role.hp() - blow.damage, row ? row->name : "");
    if (const int64_t back = force && bid != kBite ? Blows::thrownBack(role, blow.damage) : 0) Land::of(player).hurt(*beast, back, &player);
    if (bid == kRage && !role.isDead()) bless(player, SkillConfig::getSkillByBid(kRage)->buff);
}

}  // namespace

void strikeBack(Practice::Player& player, const Land::Beast& beast) {
    if (Blows::isDazed(player, beast)) return;
    const int wish = player.practice().random(1, 100);
    const int64_t id = beast.look.id();
    if (wish > 25) return bite(player, id, kBite, 100);
    // Who has left the marked place in time is not hit.
    const Cell aim = placeOf(player).cell;
    const int bid = wish > 8 ? kQuake : kRage;
    const SkillRow* skill = SkillConfig::getSkillByBid(bid);
    if (!skill) return;
    msg::s10413 warning;
    warning.set_type(ObjectType::MONSTER);
    warning.set_id(id);
    warning.set_skill_bid(bid);
    warning.set_target_x(aim.x);
    warning.set_target_y(aim.y);
    tell(player, warning);
    player.after(bid == kQuake ? skill->warningEffect.time : 1.6,
        [&player, id, bid, aim] { bite(player, id, bid, MapPoint::getDistance(placeOf(player).cell, aim) < 3 ? 160 : 0); });
}

void strikeBack(Practice::Player& player, const msg::SceneRole& foe) {
    constexpr int kForce = 30;  // per cent: several of them strike
    RoleRecord& role = RoleRecord::of(player);
    Blows::Blow blow = Blows::strike(player.practice(), Blows::strengthOf(foe), Blows::strengthOf(role, false), {kForce});
    if (const auto cost = Fields::blow(player.practice(), placeOf(player).map, foe, seenAs(player), true)) blow = {*cost};
    Fields::struck(player.practice(), placeOf(player).copy, foe, blow.damage);
    msg::s10408 result;
    result.set_skill_bid(SkillConfig::getSkillExInfoByCareer(foe.career() * 10 + foe.career_sub()).common_attack_skill);
    result.set_user_type(ObjectType::PLAYER);
    result.set_user_id(foe.rid());
    result.set_user_srv_id(foe.srv_id());
    result.set_user_hp(foe.hp());
    wound(player, result, blow);
    tell(player, result);
    role.setHp(role.hp() - blow.damage, foe.name());
    if (!role.isDead()) return;
    Fields::slain(player.practice(), placeOf(player).copy, foe);
    Friends::killedBy(player, foe);
}
