// From the wish to cast a skill to the request: may the role do it now, on whom, and how does it get there.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/BuffController.h"
#include "core/skill/SkillHandler.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SoundController.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillBar.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "skill.pb.h"

using namespace GameConfig;

namespace {

// Along the way to the target, negative is before it and positive past it. kShortest ends the
// search for an open cell in getSprintGridPos.
constexpr float kDashBefore = -130, kDashPast = 130, kShortest = -200;  // pixels from the target
constexpr int kNoSprintDungeon = 10505;

// Texts of the section "roleskill".
enum Refusal { OnlyMonsters = 5, NoMp = 6, Helpless = 8, OnlyPlayers = 13 };

// Where the server has it, as far as it has told.
Cell serverCell(const SceneObject& target) {
    const auto* figure = dynamic_cast<const BaseObject*>(&target);
    const auto* monster = dynamic_cast<const Monster*>(&target);
    // An empty cell means that the server's cell was not set. Then, and for virtual monsters or
    // targets that are no BaseObject, the shown cell is used.
    const bool isKnown = figure && !(monster && monster->isVirtual) && !(figure->getRealGridPos() == Cell{});
    return isKnown ? figure->getRealGridPos() : target.getGridPos();
}

// An open cell that many pixels before the target, or past it, on the straight way there. Nothing: there is none.
std::optional<Cell> getSprintGridPos(Cell from, Cell to, float beyond) {
    // Needed before the division below: the way between equal cells has length 0 and gives no
    // direction.
    if (from == to) return from;
    const Vec2 start = MapPoint::getPixelPoint(from), end = MapPoint::getPixelPoint(to), way = end - start;
    const Vec2 unit = way * (1 / way.length());
    // Reads beyond by reference, so each call in the loop gives the cell for the current distance.
    const auto cellAt = [&] {
        const Cell cell = MapPoint::getGridPoint(end + unit * beyond);
        // Keeps the cell at 1 or more on both axes, also when the point falls off the edge.
        return Cell{std::max(cell.x, 1), std::max(cell.y, 1)};
    };
    const GameMap& map = *GetMap();
    // The steps grow by 10 each time. From -130 it tries -140, -160, -190 and -230, where the
    // bound ends it. From 130 it comes back through 120, 100, 70 and 30 and then goes on before
    // the target.
    for (int step = 1; !map.isCanMove(cellAt()) && beyond >= kShortest; ++step) beyond -= static_cast<float>(10 * step);
    // Asked once more, because the loop also ends when the bound is passed, with a cell that may
    // be closed.
    return map.isCanMove(cellAt()) ? std::optional(cellAt()) : std::nullopt;
}

// Works for each request type that has these four setters; c10401 and c10417 are made with it.
template <class Request> Request requestOn(int bid, const SceneObject& target) {
    Request request;
    request.set_skill_bid(bid);
    request.set_target_type(target.getType());
    request.set_target_id(target.id);
    request.set_target_srv_id(target.srv_id);
    return request;
}

msg::c10417 dashRequest(int bid, const SceneObject& target, Cell cell) {
    auto request = requestOn<msg::c10417>(bid, target);
    request.set_x(cell.x);
    request.set_y(cell.y);
    return request;
}

void stopAttack() {
    if (auto* battle = AutoBattle::get()) battle->stopAttack();
}

}  // namespace

int SkillController::cdOf(const SkillRow& skill) {
    // The chapter's value is added, so a cut has to be negative: 3000 and -500 give 2500. A cut
    // larger than the cool-down gives 0.
    return std::max(skill.cd + ChapterController::getInstance().getSkillCDCut(skill.bid), 0);
}

void SkillController::refuse(const std::string& text) {
    // The same text in a row is shown once, however often automatic battle or a held button asks.
    // played clears it, so after a successful cast it can appear again.
    if (std::exchange(refusal_, text) != text) Message::showMsg(text);
}

// --- May it

bool SkillController::roleUseSkill(int skillId, bool isNext) {
    Role* role = GetRole();
    if (!skillId || !role || role->isRiding()) return false;
    // During a running attack nothing is cast at once: the skill is queued, or with isNext set as
    // the one to follow. True then means accepted, not sent.
    if (!role->isDoingAttack()) return useSkill(skillId);
    if (!isNext) return role->pushSkillToQueue(skillId);
    role->setNextAttackSkill(skillId);
    return true;
}

bool SkillController::useSkill(int bid) {
    // Weak, because the calls below can run foreign code that removes the role. It is therefore
    // asked again after them.
    const Weak<Role> role = GetRole();
    if (role->isMoving()) EventManager::dispatch(EVENT_ROLE_MOVE_END);
    if (!role || !GetMap()) return false;
    // A taunted role only strikes.
    if (role->isTaunt()) bid = SkillConfig::getSkillExInfoByCareer(RoleController::getInstance().getCurCareer()).common_attack_skill;
    // Looked up after the taunt has replaced the bid, so all checks below concern the skill that
    // is really cast.
    const SkillRow* skill = getSkillConfig(bid);
    if (!isCanUseSkill(*role, skill)) return false;
    // Such a skill needs nobody, so it must leave before chooseTarget could refuse it.
    if (skill->effectTarget == SkillRow::NoEnemy) return sendAttack(*role, *skill, nullptr);

    const Weak<SceneObject> target = chooseTarget(*skill);
    if (!target || !role) return false;
    if (Pathfinding::getInstance().isFinding()) {
        // The cast waits until the walk has stopped. This call returns false, and the stored one
        // checks role, target and map anew before it sends.
        role->stopFindWay([this, role, target, skill] {
            Pathfinding::getInstance().stop();
            if (role && target && GetMap()) sendAttack(*role, *skill, target.get());
        });
        return false;
    }
    if (role->isCollect()) role->stopCollect();
    return role && sendAttack(*role, *skill, target.get());
}

bool SkillController::isCanUseSkill(const Role& role, const SkillRow* skill) {
    if (!skill) return false;
    // Mana equal to the cost is enough. The comma shows the text and still returns false.
    if (RoleController::getInstance().roleInfoVo.mp < skill->costMp) return refuse(Language::get("roleskill", NoMp)), false;
    // After the mana check on purpose: with the row given, isCD also has automatic battle cast the
    // refused skill next, which should not happen for one the role cannot pay.
    if (SkillBar::get() && SkillBar::get()->isCD(skill->bid, skill)) return false;
    if (role.isDoingJump()) return false;
    int status = 0;
    // The call fills in the status that hinders the role; the text and the stop of automatic
    // battle below depend on it.
    if (role.isCanUseSkill(&status)) return true;
    refuse(fill(Language::get("roleskill", Helpless), GM::getBuffStatusTips(status)));
    if (auto* battle = AutoBattle::get(); battle && status == BuffStatus::FBuffStatusDisappear) battle->stopHangUp("幽灵状态停止挂机");
    return false;
}

SceneObject* SkillController::chooseTarget(const SkillRow& skill) {
    Weak<SceneObject> target = GetMap()->getSelected();
    if (target) {
        const int type = target->getType();
        // A selected thing of another kind ends the attempt; no other target is searched in its
        // place.
        if (type != ObjectType::PLAYER && type != ObjectType::MONSTER) return nullptr;
        const auto& figure = static_cast<const BaseObject&>(*target);
        // The dead are treated as no selection at all, so a new target is chosen below.
        if (figure.isDead() || figure.isDeath() || figure.isDisposed()) target = nullptr;
        else if (type == ObjectType::PLAYER) {
            const BuffEffect* buffs = BuffController::getInstance().getBuffEffect(target->id, target->srv_id);
            // A player without known buffs gives a null pointer, which counts as carrying none.
            const auto carries = [buffs](int bid) { return buffs && buffs->getBuffInfo(bid); };
            const bool isProtected = carries(BuffBidConst::Protect1) || carries(BuffBidConst::Protect2);
            if (isProtected || carries(BuffBidConst::HangUpProtect)) {
                refuse(isProtected ? Language::get("dead", 1) : Language::get("hangup", 18));
                stopAttack();
                return nullptr;
            }
        }
    }
    // Only a target chosen by the player is put to canPK here, with tips. One from selectTarget
    // goes straight on.
    if (!target) target = RoleController::getInstance().selectTarget(true);
    else if (!SceneController::getInstance().canPK(target.get(), true)) return nullptr;
    if (!target) return nullptr;

    const SkillTips* tips = SkillConfig::getSkillTipsByBid(skill.group);
    // No row, or a target type of 0, allows players and monsters alike.
    if (!tips || !tips->targetType || tips->targetType == target->getType()) return target.get();
    refuse(Language::get("roleskill", target->getType() == ObjectType::PLAYER ? OnlyMonsters : OnlyPlayers));
    return nullptr;
}

// --- How it gets there, and which request it is

bool SkillController::sendAttack(Role& role, const SkillRow& skill, SceneObject* target) {
    if (skill.effectTarget == SkillRow::NoEnemy && skill.userAction == SkillRow::Stays) {
        // The role itself is named as the target, since the request has to carry one.
        send(role, skill.bid, requestOn<msg::c10401>(skill.bid, role));
        played(role, skill, target);
        return true;
    }
    // Only the direction is sent, so this works without a target. That is why the check for null
    // comes after it.
    if (skill.selectTarget == SkillRow::Direction) {
        msg::c10403 request;
        request.set_skill_bid(skill.bid);
        request.set_dir(role.getDirection());
        send(role, skill.bid, request, target);
        played(role, skill, target);
        return true;
    }
    if (!target) return false;

    const auto* monster = dynamic_cast<const Monster*>(target);
    const Cell from = role.getGridPos(), there = serverCell(*target);
    // Monsters are measured from the cell the server has, players from the one shown.
    const float distance = MapPoint::getDistance(from, monster ? there : target->getGridPos());
    const auto follow = [&](float range) { return role.followAttack(*target, {skill.bid, skill.distance}, range); };
    const auto* dungeon = DungeonService::get();
    const bool isFar = !skill.supportSprint.empty() && skill.supportSprintDis &&
        distance >= static_cast<float>(skill.supportSprintDis->least);
    // Sprints are for monsters that the server knows. Against a player or a virtual monster the
    // role walks into range instead.
    if (isFar && monster && !monster->isVirtual && !(dungeon && dungeon->getCurDungeonBid() == kNoSprintDungeon))
        return sprint(role, skill, *target, distance);
    // A distance of 0 means no limit, and the role then casts from where it stands.
    if (skill.distance && distance > static_cast<float>(skill.distance)) return follow(0);

    if (skill.selectTarget == SkillRow::Figure && skill.userAction != SkillRow::Stays) {
        const auto cell = getSprintGridPos(from, there, skill.userAction == SkillRow::DashesTo ? kDashBefore : kDashPast);
        // No open cell to dash to: the role goes one cell nearer, at distance 7 to a range of 6,
        // and the skill waits with it.
        if (!cell) return follow(distance - 1);
        send(role, skill.bid, dashRequest(skill.bid, *target, *cell), target, &*cell);
        played(role, skill, target, &*cell);
    } else if (skill.selectTarget == SkillRow::Figure) {
        send(role, skill.bid, requestOn<msg::c10401>(skill.bid, *target), target);
        played(role, skill, target);
    } else {
        msg::c10402 request;
        request.set_skill_bid(skill.bid);
        request.set_x(there.x);
        request.set_y(there.y);
        send(role, skill.bid, request, target);
        played(role, skill, target);
    }
    return true;
}

// Near the target first; the skill itself comes when the sprint has ended.
bool SkillController::sprint(Role& role, const SkillRow& skill, SceneObject& target, float distance) {
    const auto reach = static_cast<float>(skill.supportSprintDis->reach);
    // Too far even for the sprint: with a reach of 8 and a distance of 12 the role first walks up
    // to 7. False, as nothing has been cast.
    if (reach > 0 && distance > reach) return role.followAttack(target, {skill.bid, skill.distance}, reach - 1), false;
    const auto cell = getSprintGridPos(role.getGridPos(), target.getGridPos(), kDashBefore);
    if (!cell) return role.followAttack(target, {skill.bid, skill.distance}, distance - 1);
    // One of the sprint skills at random. The 1 is taken off because the index is used as counting
    // from 1.
    const int bid = skill.supportSprint[static_cast<size_t>(Random::index(static_cast<int>(skill.supportSprint.size()))) - 1];
    const Weak<Role> self = &role;
    send(role, bid, dashRequest(bid, target, *cell), &target, &*cell);
    if (!self) return false;
    // The cell travels as one number, x times 10000 plus y: 12, 34 becomes 120034. The target cast
    // relies on chooseTarget, which lets only players and monsters through.
    SkillHandler::getInstance().executeScript({.attacker = &role,
        .targets = {static_cast<BaseObject*>(&target)},
        .skillBid = bid,
        .user_change = {{SkillChange::MoveTo, cell->x * 10000 + cell->y}},
        .delayPlayType = SkillPlay::AsSent});
    // The wished skill is set as the next attack, so it follows the sprint.
    if (self) role.setNextAttackSkill(skill.bid);
    return true;
}

void SkillController::send(Role& role, int bid, const google::protobuf::Message& request, SceneObject* target, const Cell* destination) {
    // The role's own position is settled before the request goes out: a moving role stands first,
    // a standing one sends where it is.
    if (role.isMoving()) role.stand();
    else role.send306Pos();
    const auto* monster = dynamic_cast<const Monster*>(target);
    if (monster && monster->isVirtual) playVirtual(role, bid, *monster, destination);
    else {
        Neter::send(request);
        if (destination) {
            // The role counts as being at the goal from now on, without waiting for the answer.
            // Later positions and distances start from there.
            role.set306Pos(*destination);
            role.setRealGridPos(*destination);
        }
    }
    if (auto* battle = AutoBattle::get()) battle->autoStarHangUp();
}

void SkillController::c10418(int64_t npcId, Cell cell) {
    Neter::send<msg::c10418>([&](auto& r) { r.set_npc_id(npcId), r.set_x(cell.x), r.set_y(cell.y); });
    // Like a dash in send, the new cell is taken over at once.
    if (Role* role = GetRole()) role->set306Pos(cell), role->setRealGridPos(cell);
}

// The server knows nothing of such a monster: the result is made here.
void SkillController::playVirtual(const Role& role, int bid, const Monster& target, const Cell* destination) {
    const auto& own = RoleController::getInstance().roleInfoVo;
    const int64_t loss = target.getInfo()->beAtkHp;
    msg::s10408 d;
    d.set_skill_bid(bid);
    d.set_user_type(ObjectType::PLAYER);
    d.set_user_id(role.id);
    d.set_user_srv_id(role.srv_id);
    d.set_user_hp(own.hp);
    d.set_user_mp(own.mp);
    d.set_target_id(target.id);
    // Fills an entry that the message has already added, so user and target changes share it.
    const auto add = [](msg::SkillChange* change, int code, int64_t value) { change->set_code(code), change->set_val(value); };
    if (destination) add(d.add_user_change(), SkillChange::MoveTo, destination->x * 10000 + destination->y);
    auto* hit = d.add_target_infos();
    hit->set_target_type(target.getType());
    hit->set_target_id(target.id);
    // The life left and the loss must fit together: 100 with a loss of 30 gives 70 here and 30 in
    // the change below.
    hit->set_target_hp(target.getCurHp() - loss);
    add(hit->add_target_change(), SkillChange::LoseHp, loss);
    // Goes into the same handler as an answer from the server, so the hit is shown in the same
    // way.
    s10408(d);
}

void SkillController::played(Role& role, const SkillRow& skill, SceneObject* target, const Cell* destination) {
    refusal_.clear();
    const Weak<Role> self = &role;
    if (!role.isFighting()) role.setFighting(true);
    // setFighting may have removed the role, and everything below uses it.
    if (!self) return;
    // A skill with delayPlay 1 is not played at this point; its cool-down and sound still start.
    if (skill.delayPlay != 1) {
        SkillPlay play{.attacker = &role, .skillBid = skill.bid, .delayPlayType = SkillPlay::AsSent};
        if (target) play.targets = {static_cast<BaseObject*>(target)};
        if (destination) play.user_change = {{SkillChange::MoveTo, destination->x * 10000 + destination->y}};
        SkillHandler::getInstance().executeScript(std::move(play));
    }
    if (SkillBar::get()) SkillBar::get()->showCD(skill.bid, cdOf(skill), &skill);
    auto& sound = SoundController::getInstance();
    const int career = RoleController::getInstance().roleBaseVo.career;
    // A skill always calls out. A common stroke does so only when no further stroke follows it, so
    // a chain is heard once at its end.
    if (!skill.defaultAttack) sound.playSkillHanSheng(career);
    else if (!skill.nextUseBid) sound.playHanSheng(career);
}
