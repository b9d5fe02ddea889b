#include "core/skill/BuffController.h"

#include "core/Controller.h"
#include "core/figure/BaseObject.h"
#include "core/system/FrameAnimator.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"

namespace {

const Value& rowOf(int bid) { return GetConfig("buff")[bid]; }

// An effect that plays once on the figure.
void playOnce(BaseObject& figure, int resId) {
    if (!resId) return;
    auto effect = FrameAnimator::create(resId);
    effect->setPosition(figure.getHurtPointOffset(2));
    effect->play({.loop = 0, .removeSelf = true});
    figure.addEffect(std::move(effect));
}

}  // namespace

const Buff* BuffEffect::getBuffInfo(int bid) const {
    for (const Buff& buff : buffs_)
        if (buff.bid == bid) return &buff;
    return nullptr;
}

void BuffEffect::show(const Buff& buff, const BaseObject& figure) {
    for (const Value& row : rowOf(buff.bid)["casterbuff"].items()) {
        auto* effect = make<FrameAnimator>(row["res"].toInt());
        effect->setTag(buff.bid);
        // Inside the display, which itself follows the height of a mount.
        const int location = row["location"].toInt(2);
        effect->setPosition(figure.size().width / 2, location == 1 ? figure.size().height : location == 2 ? figure.size().height / 2 : 0);
        effect->setScale(static_cast<float>(row["sacle"].toDouble(100)) / 100);
        effect->play({.loop = 1, .speed = static_cast<float>(row["speed"].toDouble(100))});
    }
}

const BuffController::Carrier* BuffController::find(int64_t id, const std::string& srvId) const {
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
    for (auto [at, end] = carriers_.equal_range(figure.id); at != end; ++at)
        if (at->second.figure.get() == &figure) effect = at->second.effect.get();
    if (!effect) {
        auto made = std::make_unique<BuffEffect>();
        effect = made.get();
        effect->setY(static_cast<float>(figure.getMountHeight()));
        figure.addToFontLayer(std::move(made));
        std::erase_if(carriers_, [](const auto& entry) { return !entry.second.effect; });
        carriers_.emplace(figure.id, Carrier{&figure, effect});
    }
    Buff buff = added;
    const Value& row = rowOf(buff.bid);
    if (const int64_t lasts = row["duration"].toInt64(); !buff.end_time && lasts > 0) buff.end_time = GM::getCurServerTime() + (lasts + 999) / 1000;
    if (buff.end_time && !ending_) ending_ = every(1, [this](double) { endOldBuffs(); });

    const auto known = std::find_if(effect->buffs_.begin(), effect->buffs_.end(), [&](const Buff& b) { return b.bid == buff.bid; });
    if (known != effect->buffs_.end()) {
        *known = buff;
        return;
    }
    effect->buffs_.push_back(buff);
    effect->show(buff, figure);
    if (isNew) playOnce(figure, row["appearres"].toInt());
}

void BuffController::removeBuff(int bid, int64_t id, const std::string& srvId) {
    const Carrier* carrier = find(id, srvId);
    if (!carrier || !std::erase_if(carrier->effect->buffs_, [&](const Buff& buff) { return buff.bid == bid; })) return;
    while (Node* shown = carrier->effect->childTagged(bid)) shown->removeFromParent();
    playOnce(*carrier->figure, rowOf(bid)["disappearres"].toInt());
}

void BuffController::removeObjBuff(int64_t id, const std::string& srvId) {
    if (BuffEffect* effect = getBuffEffect(id, srvId)) effect->removeFromParent();
    std::erase_if(carriers_, [](const auto& entry) { return !entry.second.effect; });
}

void BuffController::initBuffStatus(const std::vector<KeyVal>& status, BaseObject& figure) {
    for (const KeyVal& state : status) figure.setBuffStatus(state.key, static_cast<int>(state.val));
}

void BuffController::updateBuffsEndDt(const std::vector<Buff>& buffs) {
    for (auto& [id, carrier] : carriers_) {
        if (!carrier.figure || !carrier.effect || !carrier.figure->isRole()) continue;
        for (Buff& carried : carrier.effect->buffs_)
            for (const Buff& buff : buffs)
                if (buff.bid == carried.bid) carried.multiple = buff.multiple, carried.end_time = buff.end_time;
    }
}

void BuffController::endOldBuffs() {
    const int64_t now = GM::getCurServerTime();
    struct Ended { int bid; Weak<BaseObject> figure; };
    std::vector<Ended> ended;
    bool waits = false;
    for (const auto& [id, carrier] : carriers_) {
        if (!carrier.figure || !carrier.effect) continue;
        for (const Buff& buff : carrier.effect->buffs_)
            if (buff.end_time && buff.end_time <= now) ended.push_back({buff.bid, carrier.figure});
            else waits |= buff.end_time != 0;
    }
    for (const Ended& over : ended)
        if (over.figure) removeBuff(over.bid, over.figure->id, over.figure->srv_id);
    if (!waits) TimerTool::remove(ending_);
}

CONTROLLER(BuffController)
