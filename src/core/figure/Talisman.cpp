/*
 * Shows a treasure, animated or as a still picture, that sways around a fixed place without end.
 * The swaying moves the node itself, so updateAnim can exchange the children without disturbing
 * it.
 */
#include "core/figure/Talisman.h"

#include <numbers>

#include "core/config/FrameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/system/GetConfig.h"
#include "core/system/ResPathManager.h"
#include "engine/node/Action.h"
#include "engine/ui/Image.h"

namespace {
constexpr Vec2 kSway{12, 8};
constexpr double kRound = 5;  // seconds
constexpr float kPictureSize = 170;  // of a treasure without an animation
}  // namespace

Talisman::Talisman(int64_t talismanId, Vec2 originPos) {
    // The same place as at progress 0, so the first frame does not jump. The path is a lying
    // eight: an eighth of the round gives about (8.5, 8) from the middle, a quarter the middle
    // itself.
    setPosition(originPos + Vec2{kSway.x, 0});
    run(Act::forever(Act::custom(kRound, [originPos](Node& node, float progress) {
        const float angle = progress * 2 * std::numbers::pi_v<float>;
        node.setPosition(originPos + Vec2{kSway.x * std::cos(angle), kSway.y * std::sin(angle * 2)});
    })));
    updateAnim(talismanId);
}

void Talisman::updateAnim(int64_t talismanId) {
    if (talismanId == std::exchange(id_, talismanId)) return;
    removeChildren();
    const int bid = static_cast<int>(talismanId), model = GetConfig("fabao")["fabao"][bid]["model"].toInt(bid);
    if (FrameConfig::getWithID(model)) make<FrameAnimator>(model)->play({.loop = 1});
    else make<Image>(ResPathManager::getTalismanHead(bid), Size{kPictureSize, kPictureSize});
}
