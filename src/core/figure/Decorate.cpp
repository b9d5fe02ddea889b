/*
 * Shows a map ornament as a looping frame animation or a running particle system, as its record's
 * type and resource id decide. A record that fits neither is logged and init() returns false.
 */
#include "core/figure/Decorate.h"

#include "core/config/FrameConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "engine/base/Logger.h"
#include "engine/ui/Particles.h"

int Decorate::getType() const { return GameConfig::ObjectType::SCENE_DECORATED; }

// The record must not be null, as it is read at once.
bool Decorate::init(std::shared_ptr<DecorateVo> vo) {
    vo_ = std::move(vo);
    id = vo_->id;
    if (vo_->type == "Effect" && FrameConfig::getWithID(vo_->resId)) {
        make<FrameAnimator>(vo_->resId)->play({.loop = 1});
        return true;
    }
    if (vo_->type == "Particle" && vo_->resId > 0) {
        make<Particles>(std::to_string(vo_->resId))->play(true);
        return true;
    }
    Logger::debug(fmt::format("场景装饰资源不存在,type:{}, resId:{}", vo_->type, vo_->resId));
    return false;
}
