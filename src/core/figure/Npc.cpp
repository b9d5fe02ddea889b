/*
 * Builds an NPC from the server's record and its table row: figure, name, an optional title and
 * the mark of its quests. The quest service decides on the mark and on whether the NPC is seen at
 * first; without that service it is seen and has no mark. Later changes go through setVisibleEx
 * and setNpcEffect, which remember the last value and do nothing when it comes again.
 */
#include "core/figure/Npc.h"

#include "core/figure/FrameAnimator.h"
#include "core/scene/Services.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"
#include "engine/ui/Label.h"

using namespace GameConfig;

namespace {
constexpr int kUnknownLook = 10501;
constexpr double kFade = 0.2;
constexpr float kTitleHeight = 24, kMarkHeight = 70;
constexpr int kTitleSize = 18;
}  // namespace

Npc::Npc() : BaseObject(ObjectType::NPC) {}

// One that the table lacks shows as somebody with its id for a name.
const NpcRow& Npc::row() const {
    // One shared row for all unknown NPCs, so row() can be used without a check.
    static const NpcRow unknown = [] {
        NpcRow row;
        row.resId = kUnknownLook;
        return row;
    }();
    return config_ ? *config_ : unknown;
}

void Npc::init(std::shared_ptr<NpcVo> vo) {
    vo_ = std::move(vo);
    config_ = ObjectsConfig::getConfigByBid<NpcRow>(vo_->bid);
    if (!config_) Logger::warn("找不到NPC配置：", vo_->bid);
    setID(vo_->id, vo_->srv_id);
    setRealGridPos(vo_->cell());
    initSizeInfo();
    createShadow();
    createFigure(row().resId);
    setName(row().name.empty() ? std::to_string(vo_->bid) : row().name, &NAME_YEYYLOW);
    if (!row().title.empty()) {
        auto title = std::make_unique<Label>(row().title, kTitleSize, GREEN);
        title->setOutline(1);
        title->setAnchor(0.5f, 0);
        title->setPosition(centerX_, nameH_ + 15 + kTitleHeight);
        addToHeadLayer(std::move(title));
    }
    setNpcEffect();
    // A negative answer hides it. This first state is set at once, without a fade.
    vis_ = !QuestService::get() || QuestService::get()->displayOfNpc(vo_->bid) >= 0;
    setVisible(vis_);
}

BaseObject::SizeInfo Npc::getSizeInfo() const { return sizeOfSet(row().resId); }

Rect Npc::labelRect() const {
    // Needs the name's label, so init must have run. A title adds its height, but the width is the
    // name's alone.
    const float width = nameLable_->size().width, height = nameLable_->size().height + (row().title.empty() ? 0 : kTitleHeight);
    return {position().x - width / 2, position().y + nameLable_->position().y, width, height};
}

void Npc::setSpriteRotation(int direction) { setFigureState({ActionType::FStateStand, direction}); }

void Npc::setVisibleEx(bool visible) {
    if (visible == std::exchange(vis_, visible)) return;
    // A fade still running must end first: the hide at the end of a fade-out would otherwise make
    // an NPC vanish that has just been called back.
    stopActions();
    setOpacity(visible ? 0 : 255);
    // Shown in both cases, as a fade-out has to be seen too; it hides the node only when it is
    // through.
    setVisible(true);
    if (visible) run(Act::fadeIn(kFade));
    else run(Act::sequence(Act::fadeOut(kFade), Act::hide()));
}

void Npc::setNpcEffect() {
    const int mark = QuestService::get() ? QuestService::get()->markOfNpc(vo_->bid) : 0;
    if (mark == std::exchange(markId_, mark)) return;
    if (mark_) mark_->removeFromParent();
    if (!mark) return;
    auto effect = FrameAnimator::create(mark);
    effect->setPosition(centerX_, nameH_ + kMarkHeight);
    effect->play({.loop = 1});
    // The pointer is taken before the effect is moved away on the next line.
    mark_ = effect.get();
    addToHeadLayer(std::move(effect));
}
