/*
 * Turns a SkillPlay into cues on one clock: executeScript writes the HP, queues the hits, plays
 * the stroke or dash at once and queues the effects. Hits and effects go through later() into the
 * heap cues_, and one timer calls step(), which runs the due cues and moves the figures in
 * dashes_. Figures are held weakly across the wait and tested again when their turn comes.
 */
#include "core/skill/SkillHandler.h"

#include <algorithm>
#include <map>

#include "core/Controller.h"
#include "core/figure/BaseObject.h"
#include "core/figure/FrameAnimator.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/HurtTextManager.h"
#include "core/system/SoundController.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

constexpr double kDashPace = 1500;  // of the attack
constexpr double kLeast = 0.15, kAhead = 0.04;  // seconds; a dash arrives a little before the attack ends

// The map is built on first use, because SKILL_SCRIPT registers from static initialisers of other
// files, whose order is not fixed.
std::map<std::string, SkillHandler::Script, std::less<>>& scripts() {
    static std::map<std::string, SkillHandler::Script, std::less<>> all;
    return all;
}

void leaveShadow(const BaseObject& figure, const SkillHandler::Shadows& shadows) {
    const Figure* body = figure.getFigure();
    GameMap* map = GetMap();
    if (!body || !map || !body->isShown()) return;
    auto shadow = body->afterimage();
    shadow->setPosition(figure.position() + body->position() - Vec2{figure.size().width * figure.anchor().x, 0});
    shadow->setOpacity(shadows.originOpacity);
    shadow->run(Act::sequence(Act::fadeOut(shadows.fadeOutTime), Act::remove()));
    // The shadow belongs to the map and not to the figure, so it stays behind when the figure
    // moves on; one z lower keeps it beneath.
    map->addElement(std::move(shadow), figure.z() - 1);
}

void showOn(BaseObject& figure, int res, int location, float scale) {
    if (!res || !figure.isShown()) return;
    auto effect = FrameAnimator::create(res);
    effect->setPosition(figure.getHurtPointOffset(location));
    effect->setScale(scale);
    effect->play({.loop = 0, .removeSelf = true});
    figure.addEffect(std::move(effect));
}

}  // namespace

// Takes the first MoveTo whose cell lies on the map: 1200045 gives x 120 and y 45. Without a map
// there is no destination.
std::optional<Cell> SkillPlay::destination() const {
    for (const KeyVal& change : user_change) {
        const Cell cell{static_cast<int>(change.val / 10000), static_cast<int>(change.val % 10000)};
        if (change.key == SkillChange::MoveTo && GetMap() && GetMap()->isInside(cell)) return cell;
    }
    return {};
}

bool SkillHandler::define(std::string_view name, Script script) {
    scripts()[std::string(name)] = script;
    return true;
}

bool SkillHandler::getHpChangeType(const std::vector<KeyVal>& changes) {
    return std::ranges::any_of(changes, [](const KeyVal& change) { return change.key == SkillChange::GainHp; });
}

void SkillHandler::executeScript(SkillPlay given) {
    // Shared, since the effect cues still need the play after this call has returned.
    const Shared play = std::make_shared<SkillPlay>(std::move(given));
    // HP are always the newest that the server told, whatever there is to see of them.
    for (size_t i = 0; i < std::min(play->targets.size(), play->targetInfos.size()); ++i)
        if (play->targets[i]) play->targets[i]->updateHP({.value = play->targetInfos[i].hp});

    const SkillRow* skill = SkillConfig::getSkillByBid(play->skillBid);
    showHits(play, skill);
    // The AsSent play of this cast has already shown stroke and effects, so only HP and hits were
    // left to do.
    if (play->delayPlayType == SkillPlay::Answer) return;
    // Without a known skill a MoveTo still dashes the attacker, with the plain attack.
    if (skill) stroke(play, *skill);
    else if (const auto cell = play->destination(); cell && play->attacker) dash(*play->attacker, *cell, ActionType::FStateAttack1);
    if (!skill || skill->effects.empty() || hides_ || !play->showsEffects) return;
    const std::string& name = play->scriptName.empty() ? skill->script : play->scriptName;
    const auto script = scripts().find(name);
    if (script == scripts().end()) return Logger::error("找不到技能脚本:", name);
    showEffects(play, *skill, script->second);
}

void SkillHandler::stroke(const Shared& play, const SkillRow& skill) {
    if (!play->attacker || play->attacker->isDeath() || play->attacker->isDoingJump()) return;
    BaseObject& figure = *play->attacker;
    // Only the first stroke decides the action; the loop below shows the effects of them all.
    const int action = skill.attackEffects.empty() ? ActionType::FStateAttack1 : skill.attackEffects[0].attackType;
    if (const auto cell = play->destination()) dash(figure, *cell, action);
    else {
        BaseObject* target = play->targets.empty() ? nullptr : play->targets[0].get();
        if (target && target != &figure) figure.setAttackEnemy(target);
        figure.playAttack(action, figure.getAtkSpeed());
    }
    // Asked again through the weak pointer, because the reference would dangle if the calls above
    // had removed the attacker.
    if (!play->attacker || hides_) return;
    for (const SkillRow::Stroke& effect : skill.attackEffects) {
        showOn(figure, effect.res, effect.location, effect.scale);
        if (figure.isMy() && !effect.soundId.empty()) SoundController::getInstance().playEffect(effect.soundId);
    }
}

void SkillHandler::dash(BaseObject& figure, Cell cell, int action) {
    const Vec2 from = figure.position(), to = MapPoint::getPixelPoint(cell);
    const Weak<BaseObject> dashing = &figure;
    figure.stopMove();
    // Two equal points have no angle between them, hence the separate case without a direction.
    figure.setFigureState(
        {action, from == to ? ActionDir::FDirNone : MapPoint::getDirType2(MapPoint::getDirAngle(from, to)), true, kDashPace});
    if (!dashing) return;
    const FrameAction* attack = figure.getFigure() ? figure.getFigure()->getCurActionFrames() : nullptr;
    // A figure has one dash at a time; two would both set its position in each step.
    std::erase_if(dashes_, [&](const Dash& dash) { return dash.figure.get() == &figure; });
    // An attack of 0.6 s at this pace takes 0.4 s, so the dash gets 0.36 s; one of 0.15 s would
    // leave 0.06 s and gets kLeast instead.
    dashes_.push_back({&figure, from, to, std::max(kLeast, attack ? attack->seconds() * 1000 / kDashPace - kAhead : 0), 0});
    // An empty cue queues nothing and only makes sure that the timer runs.
    later(0, {});
}

// The cues keep the address of the row, so it must stay in place until they have run; the effect's
// index is checked anew at that time.
void SkillHandler::showEffects(const Shared& play, const SkillRow& skill, Script script) {
    for (size_t i = 0; i < skill.effects.size(); ++i)
        later(skill.effects[i].delay, [this, play, row = &skill, script, i] {
            if (!hides_ && GetMap() && i < row->effects.size()) script(*play, *row, i);
        });
}

// The numbers come with the hits, of which a skill has one at least. A replay has hits without results.
void SkillHandler::showHits(const Shared& play, const SkillRow* skill) {
    // There are no results yet; the Answer brings the hits.
    if (play->delayPlayType == SkillPlay::AsSent) return;
    // An own cast has played since it was sent: its first hit is due.
    const double gone = play->delayPlayType == SkillPlay::Answer && skill && !skill->hitEffects.empty() ? skill->hitEffects[0].delay : 0;
    // Hits at 0.3 and 0.5 s come after 0 and 0.2 s in an Answer, but keep their delays in a Whole
    // play. A hit earlier than the first in the list is due at once.
    std::vector<double> delays;
    if (skill)
        for (const SkillEffect& hit : skill->hitEffects) delays.push_back(std::max(hit.delay - gone, 0.0));
    if (delays.empty()) delays.push_back(0);

    for (size_t i = 0; i < play->targets.size(); ++i) {
        const Weak<BaseObject>& target = play->targets[i];
        if (!target) continue;
        const bool isTold = i < play->targetInfos.size();
        if (isTold)
            HurtTextManager::getInstance().showHurtText({.playChange = play->targetInfos[i].changes,
                .target = target,
                .attacker = play->attacker,
                .isRole = target->isRole(),
                .userType = play->userType,
                .delayList = delays});
        // A gain of HP keeps the target from flinching, even beside other changes. A target
        // without a result is taken as hurt.
        const bool isHurt = !isTold || !getHpChangeType(play->targetInfos[i].changes);
        for (size_t hit = 0; hit < delays.size(); ++hit)
            later(delays[hit], [this, target, isHurt, row = skill, hit] {
                if (!target || target->isDisposed()) return;
                if (row && hit < row->hitEffects.size() && !hides_)
                    showOn(*target, row->hitEffects[hit].res, 2, row->hitEffects[hit].scale);
                // Stands outside the test of hides_, so the target reacts even when effects are
                // hidden.
                if (isHurt && !target->isDeath()) target->hurt();
            });
    }
}

// --- Time

void SkillHandler::later(double delay, std::function<void()> cue) {
    if (cue) {
        cues_.push_back({now_ + delay, ++lastCue_, std::move(cue)});
        // The top of the heap is the earliest cue; of those due at the same moment the lower
        // number wins, so they run in the order they were queued.
        std::ranges::push_heap(cues_, isLater);
    }
    if (!steps_) steps_ = every(0, [this](double elapsed) { step(elapsed); });
}

void SkillHandler::step(double elapsed) {
    now_ += elapsed;
    // A cue that queues another without delay has it run in this same loop.
    while (!cues_.empty() && cues_.front().at <= now_) {
        std::ranges::pop_heap(cues_, isLater);
        // Taken out of the heap before it is called, because the call may add cues or clear them
        // all and so move or destroy the entry.
        const auto call = std::move(cues_.back().call);
        cues_.pop_back();
        call();
    }
    std::erase_if(dashes_, [elapsed](Dash& dash) {
        // Whoever walks, jumps or dies meanwhile has left the dash.
        if (!dash.figure || dash.figure->isMoving() || dash.figure->isDoingJump() || dash.figure->isDeath()) return true;
        dash.time += elapsed;
        // After 0.09 s of a dash of 0.36 s the figure stands at a quarter of the way. The cap at 1
        // makes the last step land on the cell, however long it was.
        const auto way = static_cast<float>(std::min(dash.time / dash.seconds, 1.0));
        dash.figure->setPosition(dash.from + (dash.to - dash.from) * way);
        return way >= 1;
    });
    // The timer rests while nothing is pending, and later() starts it again. now_ need not be
    // reset, as cues are set relative to it.
    if (cues_.empty() && dashes_.empty()) TimerTool::remove(steps_);
}

// A figure in a dash stays where it has got to. The timer is left to the next step, which finds
// both lists empty and removes it.
void SkillHandler::clearSkillTimer() {
    cues_.clear();
    dashes_.clear();
}

void SkillHandler::shadowEffect(BaseObject& followTarget, const Shadows& shadows) {
    TimerTool::addCountdown(followTarget, shadows.createDelay, shadows.count,
        [figure = &followTarget, shadows](double, bool) { leaveShadow(*figure, shadows); });
}

CONTROLLER(SkillHandler)
