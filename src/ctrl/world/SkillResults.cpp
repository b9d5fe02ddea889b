// What the server tells of fights: the results of casts and buffs, warnings, who fights and who is dead.
#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Monster.h"
#include "core/figure/Pet.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/BuffController.h"
#include "core/skill/HurtTextManager.h"
#include "core/skill/SkillHandler.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Clock.h"
#include "engine/node/Action.h"
#include "skill.pb.h"

using namespace GameConfig;

namespace {

constexpr int kPetUser = 3;  // the server's number for the pet of a player
constexpr double kDeadMark = 10;  // seconds that a monster may take to appear after its death was told
constexpr int kFilling = 4002;  // frame set that fills the mark of a warning
// The fixed seconds serve only the faction protection scene; in the faction battle CampService
// gives the countdown.
constexpr int kDeathWindow = 497, kReliveSeconds = 8;
constexpr double kFlash = 0.4, kFlashes = 3, kFaster = 0.1, kFastest = 0.05;  // seconds
constexpr Color kRed{255, 0, 0}, kWhite{255, 255, 255};
// The values of the status in s10440. Any number besides Fighting and Dead is handled there like
// OutOfFight.
enum Fight { OutOfFight = 0, Fighting = 1, Dead = 2 };

// Null when the object found is no BaseObject, so callers have to check the result before use.
BaseObject* figureOf(int type, int64_t id, const std::string& srvId) {
    return dynamic_cast<BaseObject*>(EntityManager::getInstance().getObjectById(type, id, srvId));
}

// Monsters belong to no server.
int typeOf(const std::string& srvId) { return srvId.empty() ? ObjectType::MONSTER : ObjectType::PLAYER; }

std::vector<KeyVal> changesOf(const google::protobuf::RepeatedPtrField<msg::SkillChange>& changes) {
    std::vector<KeyVal> all;
    for (const msg::SkillChange& change : changes) all.push_back({change.code(), change.val()});
    return all;
}

// Writes the same mp that firstReady compares with the cost of a skill, so automatic battle
// chooses by the server's latest number.
void setOwnMp(int64_t mp) {
    RoleController::getInstance().roleInfoVo.mp = mp;
    RoleController::getInstance().roleSceneChange();
}

// Called for kills by the own role only. A monster without info has no bid to report and is passed
// over.
void tellKill(const Monster& monster) {
    if (!monster.getInfo()) return;
    const int bid = monster.getInfo()->bid;
    if (auto* guides = GuideService::get()) {
        guides->checkGuideTrigger(GuideTriggerType::Monster, bid);
        guides->checkGuideTrigger(GuideTriggerType::DungeonMonster, bid);
    }
    if (auto* stories = StoryService::get()) stories->checkStory(StroyCheckType::Mon, bid);
}

}  // namespace

void SkillController::followResults() {
    on([](const msg::s10404& d) {
        Role* role = GetRole();
        // The id counts only together with its server, and an empty server id, which monsters
        // have, never means the own role.
        const bool isOwn = role && !d.target_srv_id().empty() && role->is(d.target_id(), d.target_srv_id());
        if (isOwn && d.fail_code() == 1) SceneController::getInstance().c10306(role->getGridPos());
    });
    on([](const msg::s10406&) {
        if (GetRole() && GetRole()->getPet()) GetRole()->getPet()->stopFollow();
    });
    on(&SkillController::s10407);
    on(&SkillController::s10408);
    on(&SkillController::s10409);
    on(&SkillController::s10413);
    on(&SkillController::s10416);
    on(&SkillController::s10440);
    on([](const msg::s10448&) {
        if (GetMap()) GetMap()->showSelected(nullptr);
    });
}

// --- Casts

void SkillController::s10408(const msg::s10408& d) {
    // May be null for an unknown bid. The cast is still played and its results applied; only the
    // choice of the delay below needs the row.
    const SkillRow* skill = getSkillConfig(d.skill_bid());
    BaseObject* user = nullptr;
    // For a pet the message names its owner, so the player is looked up first and the pet taken
    // from it.
    if (d.user_type() == kPetUser) {
        const Player* player = EntityManager::getInstance().getPlayerById(d.user_id(), d.user_srv_id());
        user = player ? player->getPet() : nullptr;
    } else user = figureOf(d.user_type(), d.user_id(), d.user_srv_id());
    const bool isOwn = user && user->isRole();
    SkillPlay play{.attacker = user, .skillBid = d.skill_bid(), .user_change = changesOf(d.user_change()), .userType = d.user_type()};

    // `targets` and `targetInfos` grow together, so equal indexes belong to the same figure. A
    // target that is not here is left out of both.
    for (const msg::SkillTarget& info : d.target_infos()) {
        BaseObject* target = figureOf(info.target_type(), info.target_id(), info.target_srv_id());
        // Only monsters die by this message. For a player with no HP left, s10440 brings the
        // death.
        const bool dies = info.target_hp() <= 0 && info.target_type() == ObjectType::MONSTER;
        if (!target) {
            // The monster may be placed only after this message; the mark lets takeDeadTarget
            // recognise it then.
            if (dies) markDead(info.target_id(), info.target_srv_id());
            continue;
        }
        play.targets.push_back(target);
        play.targetInfos.push_back({info.target_hp(), changesOf(info.target_change())});
        if (const auto* monster = dynamic_cast<const Monster*>(target); monster && dies) {
            target->setIsDead(true);
            if (isOwn) tellKill(*monster);
        }
        if (!target->isRole()) continue;
        // Only the first loss in the list is added, under the bid of the skill: losses of 300 and
        // then 200 by two casts of one skill make 500. s10440 clears the sums when the role leaves
        // the fight.
        for (const msg::SkillChange& change : info.target_change())
            if (change.code() == SkillChange::LoseHp) {
                hurtStatistics[d.skill_bid()] += change.val();
                break;
            }
    }
    // Extracting also removes the cell, so a warning from s10413 serves one cast only.
    if (const auto announced = warningPos_.extract({{d.user_id(), d.user_srv_id()}, d.skill_bid()})) play.fixedPoint = announced.mapped();
    if (isOwn && skill && skill->delayPlay == 0) play.delayPlayType = SkillPlay::Answer;

    // Held weakly because the figure may go away while the steps below run, which is why it is
    // tested again before each later use.
    const Weak<BaseObject> caster = user;
    if (auto* player = dynamic_cast<Player*>(user)) player->setFighting(true);
    // Other figures stand still for the cast; the own role's movement is not touched here.
    if (caster && !isOwn) caster->stopMove();
    // `play` is moved away here, so what follows must read from the message and from `caster`.
    SkillHandler::getInstance().executeScript(std::move(play));

    // Without changes to the caster, its HP and mp in this message are not applied.
    if (!caster || d.user_change().empty()) return;
    if (isOwn) {
        HurtTextManager::getInstance().showHurtText(
            {.playChange = changesOf(d.user_change()), .target = caster, .isRole = true, .userType = d.user_type()});
        setOwnMp(d.user_mp());
    }
    if (caster) caster->updateHP({.value = d.user_hp(), .isNotDead = isOwn});
}

// --- Buffs

void SkillController::s10409(const msg::s10409& d) {
    const Weak<BaseObject> target = figureOf(d.target_type(), d.target_id(), d.target_srv_id());
    const bool isMonster = d.target_type() == ObjectType::MONSTER;
    // A buff on a figure that is not here is dropped; only the death of a monster is remembered,
    // as in s10408.
    if (!target) {
        if (isMonster && d.target_hp() <= 0) markDead(d.target_id(), d.target_srv_id());
        return;
    }
    // Death is set before the HP, so whatever reacts to the HP already finds the monster dead. The
    // target is tested again after each update, since it may vanish in between.
    if (isMonster && d.target_hp() <= 0) target->setIsDead(true);
    if (target->isRole()) setOwnMp(d.target_mp());
    if (target) target->updateHP({.value = d.target_hp(), .isNotDead = !isMonster});
    if (!target) return;
    // What a buff does again and again does not prolong it.
    const BuffEffect* carried = BuffController::getInstance().getBuffEffect(target->id, target->srv_id);
    // A message without changes adds the buff, even if it is already carried. One with changes
    // adds it only if the target does not carry it yet; otherwise it is a repeated effect of a
    // running buff and only shows its numbers.
    const bool isNew = d.target_change().empty() || !carried || !carried->getBuffInfo(d.buff_bid());
    if (isNew && BuffConfig::getBuffByBid(d.buff_bid()) && !target->isDeath())
        BuffController::getInstance().addBuff({.bid = d.buff_bid()}, *target);

    // Numbers appear only where the own role is the target or the source of the buff, so other
    // people's fights show none.
    if (d.target_change().empty() || !target || (!target->isRole() && !RoleController::getInstance().isRole(d.user_id(), d.user_srv_id())))
        return;
    HurtTextManager::getInstance().showHurtText({.playChange = changesOf(d.target_change()),
        .target = target,
        .attacker = figureOf(typeOf(d.user_srv_id()), d.user_id(), d.user_srv_id()),
        .isRole = target->isRole(),
        .fontType = HurtTextManager::Dot,
        .userType = target->getType()});
}

// --- Warnings

void SkillController::s10413(const msg::s10413& d) {
    const Cell cell{d.target_x(), d.target_y()};
    if (!GetMap() || !GetMap()->isInside(cell)) return;
    // Stored before the caster is looked up, because s10408 finds the cell by ids and needs it
    // even if the caster was not here at the time of the warning.
    warningPos_[{{d.id(), d.srv_id()}, d.skill_bid()}] = cell;
    const Weak<BaseObject> caster = figureOf(d.type(), d.id(), d.srv_id());
    const SkillRow* skill = getSkillConfig(d.skill_bid());
    if (!caster || !skill) return;
    // A flashing caster gets no mark on the ground, since the check below ends the handling for
    // every kind but MarksGround.
    if (skill->isWarning == SkillRow::Flashes) flashRed(caster, kFlash, kFlashes);
    if (skill->isWarning != SkillRow::MarksGround) return;
    // The offset moves only the mark. With a target cell of (10, 20) and an offset of (1, -1) the
    // mark lies on (11, 19), while the cast keeps (10, 20) as its fixed point.
    const Cell shown{cell.x + skill->warningEffect.x, cell.y + skill->warningEffect.y};
    showWarning(*skill, shown);
    caster->saveUpPowerSkillProgress(skill->warningEffect.time);
    // A caster that stands on the target cell keeps its direction; otherwise it turns towards the
    // mark.
    if (!(caster->getGridPos() == cell))
        caster->setFigureState(
            {.actionDir = MapPoint::getDirType2(MapPoint::getDirAngle(caster->position(), MapPoint::getPixelPoint(shown)))});
}

// A mark on the ground that fills until the blow comes.
void SkillController::showWarning(const SkillRow& skill, Cell cell) {
    const SkillRow::Warning& warning = skill.warningEffect;
    // A resource of 0 means that the skill has no mark, and then the filling is left out too.
    if (!warning.res || !GetMap()) return;
    int order = 0;
    // Each mark scales from `from` to the warning's scale within its time and then removes itself,
    // so nobody has to clean up. On layer 1 it is added as an effect, otherwise as an element with
    // a rising order: 1 for the outline, 2 for the filling.
    const auto put = [&](int res, float from, const FramePlay& play) {
        auto mark = FrameAnimator::create(res);
        mark->setPosition(MapPoint::getPixelPoint(cell));
        mark->setScale(from);
        mark->play(play);
        mark->run(Act::sequence(Act::scaleTo(warning.time, warning.scale), Act::remove()));
        if (warning.layer == 1) GetMap()->addEffect(std::move(mark));
        else GetMap()->addElement(std::move(mark), ++order);
    };
    // The outline starts at its final scale and so keeps its size, while the filling grows from 0
    // and reaches the outline just when the time is over.
    put(warning.res, warning.scale, {.loop = 1});
    put(kFilling, 0, {.loop = 1});
}

// Faster and faster.
void SkillController::flashRed(Weak<BaseObject> figure, double seconds, double left) {
    // Every round starts with this check, so the chain ends by itself once the figure is gone or
    // dead.
    if (!figure || !figure->getFigure() || figure->isDeath()) return;
    // Each round ends in white, so the figure is not left red when the flashing stops.
    figure->getFigure()->run(Act::sequence(Act::tintTo(seconds, kRed), Act::tintTo(seconds, kWhite)));
    after(2 * seconds, [this, figure, seconds, left] {
        // One round takes twice `seconds`. Starting with 0.4 and 3 left, the rounds go on with 0.3
        // and 2.2, 0.2 and 1.6, 0.1 and 1.2, then 0.05 and 1.0. The lower limit matters: with
        // rounds of length 0 the time left would no longer shrink and the flashing would not end.
        if (left - 2 * seconds > 0) flashRed(figure, std::max(seconds - kFaster, kFastest), left - 2 * seconds);
    });
}

// --- Who fights, and who is dead

void SkillController::s10440(const msg::s10440& d) {
    const Weak<BaseObject> figure = figureOf(typeOf(d.target_srv_id()), d.target_id(), d.target_srv_id());
    if (!figure) return;
    const bool isOwn = figure->isRole();
    auto* player = dynamic_cast<Player*>(figure.get());
    RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
    // Read before the new status is written, because a revival shows only in the step from Dead to
    // another status. Monsters and players without data count as 0.
    const int before = isOwn ? own.status : player && player->vo() ? player->vo()->status : 0;
    if (isOwn) own.status = d.status();
    if (player && player->vo()) player->vo()->status = d.status();

    if (d.status() == Dead) {
        // Only the own role's death opens a window, so for other figures no scene mode is read.
        const int mode = isOwn ? SceneController::getInstance().sceneMode : -1;
        if (mode == SceneMode::factionprotect) UIManager::loadUILayer(kDeathWindow, kReliveSeconds);
        if (mode == SceneMode::factionbattle && CampService::get())
            UIManager::loadUILayer(kDeathWindow, CampService::get()->getReliveCountdown());
        // The figure is tested before each step, as it may be gone after the one before.
        if (figure) figure->updateHP({.value = 0});
        if (figure) figure->setIsDead(true);
    } else if (d.status() == Fighting) {
        // Players only change their state, while a monster with a configured sound calls out when
        // its fight begins.
        if (player) player->setFighting(true);
        else if (const auto* monster = dynamic_cast<Monster*>(figure.get());
                 monster && monster->getConfig() && !monster->getConfig()->fightSound.empty())
            static_cast<Monster*>(figure.get())->playVoice(monster->getConfig()->fightSound);
    } else {
        if (player) player->setFighting(false);
        // Leaving the fight ends the count, so the sums cover a single fight.
        if (isOwn) hurtStatistics.clear();
        // Going from 1 to 0 is just the end of a fight and stops here; going from 2 to 0 is a
        // revival and goes on.
        if (before != Dead || !figure) return;
        if (player) player->relive();
        if (isOwn) EventManager::dispatch(EVENT_ROLE_REVIVE);
    }
}

// A second report of the same death renews the time.
void SkillController::markDead(int64_t id, const std::string& srvId) { deadTargets_[{id, srvId}] = Clock::now(); }

bool SkillController::takeDeadTarget(int64_t id, const std::string& srvId) {
    // The mark is taken out whatever its age, so a second question about the same monster gives
    // false. Marked at clock 100, it still counts at 109 but no longer at 110. The limit keeps an
    // old death from striking a later monster with the same id.
    const auto mark = deadTargets_.extract({id, srvId});
    return mark && Clock::now() - mark.mapped() < kDeadMark;
}

void SkillController::showHpChange(SceneObject& figure, int code, int64_t value) {
    // Figures that are no BaseObject show no number.
    auto* target = dynamic_cast<BaseObject*>(&figure);
    if (target) HurtTextManager::getInstance().showHurtText({.playChange = {{code, value}}, .target = target, .isRole = target->isRole()});
}

// --- Wishes of the server, and the own pet

void SkillController::s10416(const msg::s10416& d) {
    // Every type other than a monster is looked up as a player.
    BaseObject* figure = figureOf(d.type() == ObjectType::MONSTER ? ObjectType::MONSTER : ObjectType::PLAYER, d.id(), d.srv_id());
    if (!figure || !GetMap()) return;
    // The selection comes first, since it is also what updateHangUpSkill reads to choose between
    // the lists against players and monsters.
    GetMap()->showSelected(figure);
    if (auto* battle = AutoBattle::get()) battle->startAttack();
}

void SkillController::s10407(const msg::s10407& d) {
    Role* role = GetRole();
    Pet* pet = role ? role->getPet() : nullptr;
    // The message names only the pet's skill; the target is what the player has selected at this
    // moment, and it must be one that may be attacked.
    SceneObject* target = GetMap() ? GetMap()->getSelected() : nullptr;
    if (!pet || !target || !SceneController::getInstance().canPK(target)) return;
    if (target->getType() != ObjectType::PLAYER && target->getType() != ObjectType::MONSTER) return;
    const SkillRow* skill = getSkillConfig(d.pet_skill_bid());
    // Without a row there is neither a distance nor a kind of target, so the pet stops instead of
    // running on with an old order.
    if (!skill) return pet->stopFollow();
    // A skill meant for the master sends the pet to its owner, even though an enemy has to be
    // selected for it to get this far.
    pet->setTargetToAttack(skill->effectTarget == SkillRow::Master ? *role : *target, static_cast<float>(skill->distance));
}

void SkillController::c10406(int type, int64_t id, const std::string& srvId) {
    // Other kinds of objects are dropped without a message. The server id may stay empty for
    // monsters, which belong to none.
    if (type != ObjectType::PLAYER && type != ObjectType::MONSTER) return;
    Neter::send<msg::c10406>([&](auto& r) { r.set_target_type(type), r.set_target_id(id), r.set_target_srv_id(srvId); });
}

void SkillController::c10412() { Neter::send<msg::c10412>(); }
