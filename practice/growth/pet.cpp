// The pets of a role: what they swallow, their stages and skills, and the one that walks beside it.
#include <set>

#include "core/config/PetConfig.h"
#include "core/item/BagItem.h"
#include "core/system/GetConfig.h"
#include "medicine.pb.h"
#include "pet.pb.h"
#include "practice/RoleRecord.h"
#include "practice/growth/Medicines.h"
#include "practice/growth/Pets.h"
#include "practice/social/Marriages.h"
#include "skill.pb.h"

namespace {

// Keeps a role's pets in s10701, where level, level experience and stage experience are shared by
// all pets while stage and skills belong to each one. Feeding goes through eat, which turns bag
// items into experience; c10706 spends it on levels at once, c10704 spends the stored stage
// experience on one pet. Whatever changes attributes ends in changed, which recalculates before it
// sends the power. In the world a timer lets the pet that walks beside the role heal it.
constexpr int kSoulStones = 3;  // among the attribute medicines

// A fresh state has level 0, which is lifted to 1 here so that the level table can be read without
// a special case.
msg::s10701& petsOf(Practice::Player& player) {
    auto& pets = player.state<msg::s10701>();
    pets.set_lev(std::max(pets.lev(), 1));
    return pets;
}

// Returns a pointer into the message it was given, or nullptr when the pet is not there. c10701
// uses it on a copy, the others on the kept state.
msg::PetImage* find(msg::s10701& pets, int bid) {
    const auto pet = std::ranges::find(*pets.mutable_pets(), bid, &msg::PetImage::bid);
    return pet == pets.mutable_pets()->end() ? nullptr : &*pet;
}

// Gives it the stage, and gives back the skills that come with it.
std::vector<int> raise(msg::PetImage& pet, int stage) {
    std::vector<int> skills;
    pet.set_stage(stage);
    // Every skill up to the stage is considered, so a pet that starts at stage 4 also gets those
    // of stages 1 to 3. Known skills are left out, so the result holds just the new ones.
    for (const Value& skill : PetConfig::getDataByBid(pet.bid())["allSkills"].items())
        if (const int bid = skill.at(0).toInt(); skill.at(1).toInt() <= stage && !std::ranges::count(pet.skill_bids(), bid)) {
            pet.add_skill_bids(bid);
            skills.push_back(bid);
        }
    return skills;
}

// Does not look for an existing pet, so the caller must make sure the bid is new. The bid is set
// before raise, which reads the skill table by it. The new skills are not announced from here.
msg::PetImage& add(msg::s10701& pets, int bid, int stage = 1) {
    msg::PetImage& pet = *pets.add_pets();
    pet.set_bid(bid);
    raise(pet, stage);
    return pet;
}

void tellPet(Practice::Player& player, const msg::PetImage& pet) {
    msg::s10702 changed;
    *changed.add_pets() = pet;
    player.send(changed);
}

void tellPower(Practice::Player& player) {
    msg::s10709 power;
    power.set_power(RoleRecord::of(player).powerFrom(RoleRecord::Pets));
    player.send(power);
}

void changed(Practice::Player& player) {
    RoleRecord::of(player).update();
    tellPower(player);
}

// Takes the items that are worth something, one by one until it is enough, and gives back what they are worth.
template <class Ids>
int64_t eat(RoleRecord& role, const Ids& ids, int64_t (*worth)(const BagItem&), int64_t enough, std::vector<int64_t>& eaten) {
    int64_t sum = 0;
    std::vector<msg::ItemSale> parts;
    // The set drops repeated ids, so a stack cannot be counted twice, and makes the order
    // ascending by id and not that of the request.
    for (const int64_t id : std::set<int64_t>(ids.begin(), ids.end())) {
        const msg::BagItem* item = role.item(GameConfig::BagCode::Bag, id);
        const int64_t exp = item ? worth(BagItem::of(*item)) : 0;
        if (exp <= 0 || sum >= enough) continue;
        // Rounds up, so the last stack may give slightly more than was missing, but by less than
        // one item. With 100 missing and items worth 30, (100 + 29) / 30 takes 4 and yields 120; a
        // stack of 2 gives only 60 and the next one goes on from there.
        const int64_t count = std::min(item->quantity(), (enough - sum + exp - 1) / exp);
        sum += exp * count;
        parts.emplace_back().set_id(id);
        parts.back().set_num(count);
        eaten.push_back(id);
    }
    // Everything is taken in one call after the counting. If nothing was worth anything, no call
    // is made and the sum is 0, which callers treat as a refusal.
    if (!parts.empty()) role.take(GameConfig::BagCode::Bag, parts);
    return sum;
}

// An empty string means the pet may be added. For the item condition the price has then already
// been taken, so the caller must add it without a further test that could fail; that is why this
// check comes after the others.
std::string unlock(RoleRecord& role, msg::s10701& pets, int bid) {
    const Value& row = PetConfig::getDataByBid(bid);
    const auto [kind, arg, count] = PetConfig::getUnlockCondition(row);
    if (!row) return "没有这样的宠物";
    if (find(pets, bid)) return "该宠物已解锁";
    if (kind == PetConfig::ByItem) return role.takeItem(arg, count) ? "" : "解锁所需道具不足";
    // The other condition names a second pet, which must be owned and have reached the stage given
    // by count. Nothing is taken for it.
    const msg::PetImage* other = find(pets, arg);
    return other && other->stage() >= count ? "" : "尚未达到解锁条件";
}

// Registers the soul stones at start. For this type a condition's value is the bid of a pet the
// role must own.
[[maybe_unused]] const bool soulStones = Medicines::define(kSoulStones,
    {RoleRecord::Pets, &PetConfig::getSoulList, [](Practice::Player& player, int bid) { return find(petsOf(player), bid) != nullptr; }});

}  // namespace

PRACTICE(c10701) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s10701 answer = petsOf(player);
    // The shown pet must be one the role owns, so any other bid is cleared before it is sent.
    if (!find(answer, role.all.pet_bid())) role.all.clear_pet_bid();  // that every role once had
    answer.set_show_bid(role.all.pet_bid());
    answer.set_power(role.powerFrom(RoleRecord::Pets));
    player.send(answer);
}

PRACTICE(c10703) {
    msg::s10701& pets = petsOf(player);
    msg::s10703 answer;
    answer.set_bid(request.bid());
    if (const std::string why = unlock(RoleRecord::of(player), pets, request.bid()); !why.empty()) return player.refuse(why, answer);
    // The pet itself goes out before the answer, and the power last, after the recalculation.
    tellPet(player, add(pets, request.bid()));
    player.grant("", answer);
    changed(player);
}

PRACTICE(c10704) {
    msg::s10701& pets = petsOf(player);
    msg::PetImage* pet = find(pets, request.bid());
    msg::s10704 answer;
    answer.set_stage_exp(pets.stage_exp());
    if (!pet) return player.refuse("该宠物尚未解锁", answer);
    if (!PetConfig::getStageDataByBidAndStage(pet->bid(), pet->stage() + 1)) return player.refuse("该宠物已达到满阶", answer);
    // The price stands in the row of the current stage; the row of the next one only tells whether
    // there is one. Each request raises a single stage, so with 700 stored and a price of 500 the
    // pet rises once and 200 stay for any pet.
    const int64_t cost = PetConfig::getStageDataByBidAndStage(pet->bid(), pet->stage())["expMax"].toInt64();
    if (pets.stage_exp() < cost) return player.refuse("进阶经验不足", answer);
    pets.set_stage_exp(pets.stage_exp() - cost);
    answer.set_stage_exp(pets.stage_exp());
    const std::vector<int> skills = raise(*pet, pet->stage() + 1);
    tellPet(player, *pet);
    player.grant("", answer);
    // The news of skills follows the pet's new state and the answer, one message for each skill.
    for (const int skill : skills) {
        msg::s10708 news;
        news.set_bid(pet->bid());
        news.set_skill_bid(skill);
        player.grant("宠物领悟了新的技能", news);
    }
    changed(player);
}

PRACTICE(c10705) {
    msg::s10701& pets = petsOf(player);
    std::vector<int64_t> eaten;
    // The huge limit means whole stacks are eaten in practice, as stage experience is stored and
    // not tied to a top. No recalculation is needed, because attributes change only when a pet is
    // raised.
    const int64_t exp = eat(RoleRecord::of(player), request.item_ids(), &PetConfig::getStageExp, INT32_MAX, eaten);
    pets.set_stage_exp(pets.stage_exp() + exp);
    msg::s10705 answer;
    answer.set_stage_exp(pets.stage_exp());
    exp ? player.grant("", answer) : player.refuse("没有可以喂养的道具", answer);
}

PRACTICE(c10706) {
    msg::s10701& pets = petsOf(player);
    int64_t missing = -pets.lev_exp();  // to the top level
    // Sums what each level still costs, stopping at the last one that has a successor. At level 1
    // with 30 gained and costs of 100 and 200 up to level 3, 270 are missing. Passed to eat, this
    // keeps it from taking items beyond the top level.
    for (int lev = pets.lev(); PetConfig::getLevDataByLev(lev + 1); ++lev) missing += PetConfig::getLevDataByLev(lev)["expMax"].toInt64();
    msg::s10706 answer;
    answer.set_is_auto(request.is_auto());
    // An automatic request at the top level is refused with an empty text, so the player is not
    // told each time.
    if (missing <= 0) return player.refuse(request.is_auto() ? "" : "宠物已达到最高等级", answer);
    std::vector<int64_t> eaten;
    const int64_t exp = eat(RoleRecord::of(player), request.item_ids(), &PetConfig::getSwallowExp, missing, eaten);
    if (!exp) return player.refuse("没有可以吞噬的道具", answer);
    const int before = pets.lev();
    pets.set_lev_exp(pets.lev_exp() + exp);
    while (PetConfig::getLevDataByLev(pets.lev() + 1)) {
        const int64_t need = PetConfig::getLevDataByLev(pets.lev())["expMax"].toInt64();
        if (pets.lev_exp() < need) break;
        pets.set_lev_exp(pets.lev_exp() - need);
        pets.set_lev(pets.lev() + 1);
    }
    // At the top level nothing is left to pay for, so the part of the last item that was too much
    // is dropped.
    if (!PetConfig::getLevDataByLev(pets.lev() + 1)) pets.set_lev_exp(0);
    answer.set_lev(pets.lev());
    answer.set_lev_exp(pets.lev_exp());
    answer.set_add_exp(exp);
    answer.mutable_item_ids()->Assign(eaten.begin(), eaten.end());
    player.grant("", answer);
    // The pets' attributes depend on the level and not on the experience, so the recalculation is
    // left out when no level was gained.
    if (pets.lev() > before) changed(player);
}

PRACTICE(c10707) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s10707 answer;
    answer.set_bid(request.bid());
    if (!find(petsOf(player), request.bid())) return player.refuse("该宠物尚未解锁", answer);
    role.all.set_pet_bid(request.bid());
    Couples::hideBaby(player);
    player.grant(PetConfig::getDataByBid(request.bid())["name"].text() + "来到了你的身边", answer);
    // Sent through tellAll, with the role's rid and srv_id, so that others see the pet as well.
    msg::s10324 seen;
    seen.set_rid(role.base().rid());
    seen.set_srv_id(role.base().srv_id());
    seen.set_pet_bid(request.bid());
    role.tellAll(seen);
}

// Soul stones make them stronger, too.
PRACTICE_AFTER(c10581) {
    // The medicine handler updates the role but sends no pet power, so that is done here. Other
    // medicine types do not concern the pets.
    if (request.type() == kSoulStones) changed(player);
}

// Skills come with their stages.
PRACTICE(c10708) {
    msg::s10708 answer;
    answer.set_bid(request.bid());
    answer.set_skill_bid(request.skill_bid());
    player.refuse("宠物达到相应阶数后自动领悟", answer);
}

// All owned pets count with their stage and skills, not just the one shown. The level is shared,
// so its attributes are added once, and only if there is a pet at all.
GIVES_ATTRS(Pets) {
    const msg::s10701& pets = petsOf(player);
    if (pets.pets().empty()) return;
    attrs.add(PetConfig::getLevDataByLev(pets.lev())["attr"]);
    for (const msg::PetImage& pet : pets.pets()) {
        attrs.add(PetConfig::getStageDataByBidAndStage(pet.bid(), pet.stage())["attr"]);
        for (const int skill : pet.skill_bids()) attrs.add(GetConfig("skill")[skill]["attr"]);
    }
}

// --- In fights

// As its page tells.
msg::s10203 Pets::strengthOf(Practice::Player& player) {
    const msg::s10203& own = RoleRecord::of(player).all.info();
    msg::s10701& pets = petsOf(player);
    const msg::PetImage* pet = find(pets, RoleRecord::of(player).all.pet_bid());
    const Value& attack = PetConfig::getLevDataByLev(pets.lev())["atk"];
    // The first value in the shown pet's stage row raises both ends of the attack range; without a
    // shown pet the level alone decides.
    const int64_t more = pet ? PetConfig::getStageDataByBidAndStage(pet->bid(), pet->stage())["attr"].at(0)["value"].toInt64() : 0;
    msg::s10203 strength;
    strength.set_atk_min(attack.at(0).toInt64() + more);
    strength.set_atk_max(attack.at(1).toInt64() + more);
    strength.set_hitrate(own.hitrate());
    strength.set_hurt(own.pet_dmg());
    return strength;
}

// Takes the first skill in the pet's table row, without asking whether its stage has brought that
// skill yet.
int Pets::strokeOf(Practice::Player& player) {
    return PetConfig::getDataByBid(RoleRecord::of(player).all.pet_bid())["allSkills"].at(0).at(0).toInt();
}
int64_t Pets::forceOf(int skill) { return GetConfig("skill")[skill]["force"].toInt64(100); }

// Some skills heal the role, as often as they are ready.
PRACTICE_AFTER(c10200) {
    // The times at which skills are ready live in the closure, so they start empty with each new
    // timer, and a skill not cast yet counts as ready. The pet is looked up on every run, because
    // the player may choose another one meanwhile.
    player.every(1, [&player, ready = std::map<int, double>()]() mutable {
        constexpr int kPetUser = 3, kGain = 3;
        RoleRecord& role = RoleRecord::of(player);
        const msg::PetImage* pet = find(petsOf(player), role.all.pet_bid());
        const int64_t most = role.all.info().hp_max();
        const double now = player.practice().now();
        if (!pet || role.isDead()) return;
        for (const int bid : pet->skill_bids()) {
            const Value& skill = GetConfig("skill")[bid];
            const int64_t life = most * skill["heal"].toInt64() / 100;
            // Waits until at least the whole heal is missing, so nothing is wasted and the sum
            // sent below cannot exceed the maximum. With 5000 life and heal 4 a cast gives 200 and
            // waits for 4800 or less. Skills without heal give 0 and are passed over.
            if (!life || most - role.hp() < life || ready[bid] > now) continue;
            // The config holds milliseconds, the clock seconds: a cd of 15000 makes the skill
            // ready again 15 seconds from now.
            ready[bid] = now + skill["cd"].toDouble() / 1000;
            msg::s10408 cast;
            cast.set_skill_bid(bid);
            cast.set_user_type(kPetUser);
            cast.set_user_id(role.base().rid());
            cast.set_user_srv_id(role.base().srv_id());
            auto* target = cast.add_target_infos();
            target->set_target_type(GameConfig::ObjectType::PLAYER);
            target->set_target_id(role.base().rid());
            target->set_target_srv_id(role.base().srv_id());
            // The message is built before recover, so the healed amount is added by hand. Calling
            // recover earlier would count it twice.
            target->set_target_hp(role.hp() + life);
            auto* gain = target->add_target_change();
            gain->set_code(kGain);
            gain->set_val(life);
            role.tellAll(cast);
            role.recover(life);
        }
    });
}

NEW_LEVEL {
    if (petsOf(player).pets_size()) tellPower(player);  // which grows with the role
}

// Roles below level 70 start without pets. From there the pet level is a tenth of the role's, so
// 125 gives 12, and one pet walks along at stage 4. From 300 on there are two more pets, and items
// to feed them.
NEW_ROLE {
    constexpr int kWithPets = 70;
    if (role.base().lev() < kWithPets) return;
    msg::s10701& pets = petsOf(player);
    pets.set_lev(role.base().lev() / 10);
    pets.set_stage_exp(500);
    add(pets, 10000, 4);
    role.all.set_pet_bid(10000);
    if (role.base().lev() < 300) return;
    add(pets, 10006, 10);
    add(pets, 10001, 2);
    for (const auto& [bid, count] : {std::pair(20602, 1), {20640, 5}, {20641, 5}, {20650, 12}}) role.addItem(bid, count);
}
