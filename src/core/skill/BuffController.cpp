/*
 * Keeps the buffs of each figure, with their effects, their ends and the states they set. addBuff
 * hangs a BuffEffect on the figure at its first buff and remembers both in carriers_ through weak
 * pointers, so the figure owns the effect and either may vanish at any time. While some buff has
 * an end, a timer runs endOldBuffs, which passes what is over to removeBuff. Changes to the own
 * role's buffs are also copied to its record and announced.
 */
#include "core/skill/BuffController.h"

#include "core/Controller.h"
#include "core/config/BuffConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Role.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "engine/base/Clock.h"

namespace {

constexpr double kLooks = 0.1;  // seconds

// One that the table lacks has no show and no end of its own.
const BuffRow& rowOf(int bid) {
    static const BuffRow unknown;
    const BuffRow* row = BuffConfig::getBuffByBid(bid);
    return row ? *row : unknown;
}

// An effect that plays once on the figure.
void playOnce(BaseObject& figure, int resId) {
    if (!resId) return;
    auto effect = FrameAnimator::create(resId);
    effect->setPosition(figure.getHurtPointOffset(2));
    effect->play({.loop = 0, .removeSelf = true});
    figure.addEffect(std::move(effect));
}

// The own role's record follows what its figure carries.
void tellOwn(const BuffEffect& effect) {
    auto& carried = RoleController::getInstance().roleOtherVo.buffs;
    carried = effect.buffs();
    EventManager::dispatch(EVENT_ROLE_BUFF_CHANGE, carried);
}

}  // namespace

const Buff* BuffEffect::getBuffInfo(int bid) const {
    for (const Buff& buff : buffs_)
        if (buff.bid == bid) return &buff;
    return nullptr;
}

bool BuffEffect::isOver(const Buff& buff, int64_t now) const {
    // An exact end on the local clock goes before the server's whole seconds. A buff with neither,
    // its end_time being 0, does not end by itself.
    const auto exact = ends_.find(buff.bid);
    return exact != ends_.end() ? Clock::now() >= exact->second : buff.end_time && buff.end_time <= now;
}

void BuffEffect::show(const Buff& buff, const BaseObject& figure) {
    for (const BuffRow::Effect& row : rowOf(buff.bid).casterbuff) {
        auto* effect = make<FrameAnimator>(row.res);
        // The tag is how removeBuff finds the effects again; one buff may have several.
        effect->setTag(buff.bid);
        // Inside the display, which itself follows the height of a mount.
        effect->setPosition(figure.size().width / 2,
            row.location == 1       ? figure.size().height
                : row.location == 2 ? figure.size().height / 2
                                    : 0);
        effect->setScale(row.scale);
        effect->play({.loop = 1, .speed = row.speed});
    }
}

const BuffController::Carrier* BuffController::find(int64_t id, const std::string& srvId) const {
    // Figures of different servers can share an id, so the entries under it are told apart by
    // is().
    for (auto [at, end] = carriers_.equal_range(id); at != end; ++at)
        if (at->second.figure && at->second.effect && at->second.figure->is(id, srvId)) return &at->second;
    return nullptr;
}

BuffEffect* BuffController::getBuffEffect(int64_t id, const std::string& srvId) const {
    const Carrier* carrier = find(id, srvId);
    return carrier ? carrier->effect.get() : nullptr;
}

void BuffController::addBuffList(const std::vector<int>& buffs, BaseObject& figure) {
    for (const int bid : buffs) addBuff({.bid = bid}, figure, false);
}

void BuffController::addBuff(const Buff& added, BaseObject& figure, bool isNew) {
    BuffEffect* effect = nullptr;
    // Compares the object itself, not its id: an entry of another figure with the same id must not
    // get this buff.
    for (auto [at, end] = carriers_.equal_range(figure.id); at != end; ++at)
        if (at->second.figure.get() == &figure) effect = at->second.effect.get();
    if (!effect) {
        auto made = std::make_unique<BuffEffect>();
        effect = made.get();
        // The starting height only; later changes of the mount come through updateHeight.
        effect->setY(static_cast<float>(figure.getMountHeight()));
        figure.addToFontLayer(std::move(made));
        // Entries whose effect has vanished with its figure are swept out here, before the new one
        // goes in.
        std::erase_if(carriers_, [](const auto& entry) { return !entry.second.effect; });
        carriers_.emplace(figure.id, Carrier{&figure, effect});
    }
    Buff buff = added;
    const BuffRow& row = rowOf(buff.bid);
    // An exact end from an earlier time must not cut short a buff that now brings its own
    // end_time. removeBuff leaves such entries behind, so they are cleared here too.
    effect->ends_.erase(buff.bid);
    if (const int64_t lasts = row.duration; !buff.end_time && lasts > 0) {
        // The duration is in milliseconds. 2500 gives an end_time 3 seconds ahead, rounded up,
        // while ends_ holds the exact 2.5 seconds that isOver goes by.
        buff.end_time = GM::getCurServerTime() + (lasts + 999) / 1000;
        effect->ends_[buff.bid] = Clock::now() + static_cast<double>(lasts) / 1000;
    }
    // One timer serves all figures, and it starts with the first buff that has an end.
    if (buff.end_time && !ending_) ending_ = every(kLooks, [this](double) { endOldBuffs(); });

    const auto known = std::find_if(effect->buffs_.begin(), effect->buffs_.end(), [&](const Buff& b) { return b.bid == buff.bid; });
    // A buff already carried just gets its new data; its effects go on and the opening effect is
    // not played again.
    if (known != effect->buffs_.end()) *known = buff;
    else {
        effect->buffs_.push_back(buff);
        effect->show(buff, figure);
        if (isNew) playOnce(figure, row.appearres);
    }
    if (row.slaveStatus) figure.setBuffStatus(row.slaveStatus, 1);
    // Asked after the state is set, so that a role which may no longer move stops at once.
    if (Role* role = figure.isRole() ? GetRole() : nullptr; role && role->isMoving() && !role->isCanMove()) role->stand();
    if (isNew && figure.isRole()) tellOwn(*effect);
}

void BuffController::removeBuff(int bid, int64_t id, const std::string& srvId) {
    const Carrier* carrier = find(id, srvId);
    // Ends here if the figure did not carry the buff, so no closing effect plays and nothing is
    // announced.
    if (!carrier || !std::erase_if(carrier->effect->buffs_, [&](const Buff& buff) { return buff.bid == bid; })) return;
    while (Node* shown = carrier->effect->childTagged(bid)) shown->removeFromParent();
    BaseObject& figure = *carrier->figure;
    const BuffRow& row = rowOf(bid);
    playOnce(figure, row.disappearres);
    const auto& left = carrier->effect->buffs_;
    // Several buffs can set the same state. If two set state 3, taking away the first leaves it
    // on, and taking away the second clears it.
    const bool isHeld = std::ranges::any_of(left, [&](const Buff& buff) { return rowOf(buff.bid).slaveStatus == row.slaveStatus; });
    if (row.slaveStatus && !isHeld) figure.setBuffStatus(row.slaveStatus, 0);
    if (!figure.isRole()) return;
    tellOwn(*carrier->effect);
    NewTipsManager::getInstance().checkDeleteBuff({bid});
}

void BuffController::removeObjBuff(int64_t id, const std::string& srvId) {
    // With the effect gone its weak pointer is empty, and the sweep below drops the entry. The
    // states on the figure are left as they are.
    if (BuffEffect* effect = getBuffEffect(id, srvId)) effect->removeFromParent();
    std::erase_if(carriers_, [](const auto& entry) { return !entry.second.effect; });
}

void BuffController::initBuffStatus(const std::vector<KeyVal>& status, BaseObject& figure) {
    for (const KeyVal& state : status) figure.setBuffStatus(state.key, static_cast<int>(state.val));
}

void BuffController::updateBuffsEndDt(const std::vector<Buff>& buffs) {
    // Added as not new, so addBuff neither plays opening effects nor announces each one; the event
    // below does that once for all.
    if (Role* role = GetRole())
        for (const Buff& buff : buffs) addBuff(buff, *role, false);
    EventManager::dispatch(EVENT_ROLE_BUFF_CHANGE, buffs);
}

void BuffController::endOldBuffs() {
    const int64_t now = GM::getCurServerTime();
    struct Ended {
        int bid;
        Weak<BaseObject> figure;
    };
    // Collected first, because removeBuff changes the lists that the loop below walks through. The
    // figure is held weakly in case an earlier removal ends it.
    std::vector<Ended> ended;
    bool waits = false;
    for (const auto& [id, carrier] : carriers_) {
        if (!carrier.figure || !carrier.effect) continue;
        for (const Buff& buff : carrier.effect->buffs_)
            if (carrier.effect->isOver(buff, now)) ended.push_back({buff.bid, carrier.figure});
            else waits |= buff.end_time != 0;
    }
    for (const Ended& over : ended)
        if (over.figure) removeBuff(over.bid, over.figure->id, over.figure->srv_id);
    // Nothing left has an end, so the timer rests until addBuff starts it again.
    if (!waits) TimerTool::remove(ending_);
}

CONTROLLER(BuffController)
