/*
 * Builds a title from a picture, its lettering and an effect, laid over each other at the middle.
 * The ways to set a title end in the setTitle with five values, which clears the old children,
 * stores effect and speed, and lets replay create the effect.
 */
#include "core/figure/TitleItem.h"

#include "core/figure/FrameAnimator.h"
#include "core/system/GetConfig.h"
#include "core/system/ResPathManager.h"
#include "engine/host/Files.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace {
constexpr Size kSize{180, 46};
constexpr const char* kEffect = "effect";
}  // namespace

TitleItem::TitleItem() : Node(kSize) { setAnchor(0.5f, 0.5f); }

void TitleItem::in(Node& place, int bid) {
    // Cleared before the row is looked up, so an unknown bid leaves the place empty.
    place.removeChildren();
    const Value& row = GetConfig("title")["titleData"][bid];
    if (!row) return;
    auto* item = place.make<TitleItem>();
    item->setTitle(row);
    item->bind({});
}

void TitleItem::setTitle(const Value& row) {
    setTitle(row["resId"].toInt(), row["effectId"].toInt(), row["wordResId"].toInt(), row["speed"].toInt(), row["name"].text());
}

void TitleItem::setTitle(int resId, int effectId, int wordResId, int speed, std::string_view name) {
    // Takes the old effect away too; otherwise replay would find it by name and play it instead of
    // the new one.
    removeChildren();
    effectId_ = effectId;
    speed_ = static_cast<float>(speed) * 100;
    if (resId) make<Image>(ResPathManager::getTitleImage(resId))->center();
    const std::string word = wordResId ? ResPathManager::getTitleImage(wordResId) : "";
    if (!word.empty() && Files::exists(word)) make<Image>(word)->center();
    else if (!name.empty()) {
        auto* label = make<Label>(name, 20, Color{255, 232, 150});
        label->setOutline(2, {96, 32, 16});
        // Leaves 136 of the 180 pixels for the name, 22 free on either side.
        label->setBox({kSize.width - 44, 0});
        label->setWrap(false);
        label->setAlign(Align::Middle);
        label->center();
    }
    replay();
}

void TitleItem::setProtectTitle(int id) {
    const Value& row = GetConfig("title")["titleData"][id];
    // An id without a row is taken as the number of a picture, with no effect and no lettering.
    if (row) setTitle(row);
    else setTitle(id, 0, 0, 0);
}

void TitleItem::replay() {
    if (!effectId_) return;
    auto* effect = child<FrameAnimator>(kEffect);
    // Made on the first call and found by its name on later ones, which just start it again.
    if (!effect) {
        effect = make<FrameAnimator>(effectId_);
        effect->setName(kEffect);
        effect->center();
    }
    effect->play({.loop = 1, .speed = speed_, .setChange = true});
}
