/*
 * Draws a rune from its config row: picture, optional name and a flash that repeats. The
 * constructor and in() both end in updateData(), which brings all of these in line with the new
 * id. The glow stands apart and comes only when playQlyEffect() is called.
 */
#include "controls/RuneIcon.h"

#include "core/config/GameConfig.h"
#include "core/config/RuneConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "core/system/TimerTool.h"
#include "engine/ui/Widgets.h"

namespace {

constexpr int kFlash = 9128, kGlow = 9119;  // the glow of quality 0; those from 2 on have one
constexpr double kFlashPause = 2;
constexpr Color kOutline{24, 46, 62};

}  // namespace

RuneIcon::RuneIcon(int id, Name name) : StoneIcon(GameConfig::RuneIconSize), image_(make<Image>("", GameConfig::RuneIconSize)) {
    setAnchor(.5f, .5f);
    image_->bind({});
    if (name == Named) {
        name_ = make<Label>("", 20);
        name_->setName("Name");
        name_->setOutline(2, kOutline);
        name_->setAnchor(.5f, .5f);
        name_->setPosition(40, 15);
    }
    // Comes last, because it writes to the image and, if there is one, the name.
    updateData(id);
}

RuneIcon& RuneIcon::in(Node& place, int id, Name name) {
    for (const auto& child : place.children())
        if (auto* icon = dynamic_cast<RuneIcon*>(child.get())) {
            // An icon that stands keeps the name label it was made with or without; `name` counts
            // only for a new one.
            icon->updateData(id);
            return *icon;
        }
    auto* icon = place.make<RuneIcon>(id, name);
    icon->bind({});
    return *icon;
}

void RuneIcon::updateData(int id) {
    id_ = id;
    const Value& row = RuneConfig::getRuneInfoById(id);
    image_->setPicture(ResPathManager::getRuneIcon(id));
    if (name_) showRuneName(*name_, row);
    // Found by its name, so a change between two runes with two attributes keeps the one flash and
    // its timer.
    Node* flash = child("Flash");
    if (row["attr"].size() != 2) {
        if (flash) flash->removeFromParent();
        return;
    }
    if (flash) return;
    auto* light = make<FrameAnimator>(kFlash);
    light->setName("Flash");
    light->bind({});
    const auto once = [light] { light->play({.loop = 0, .setChange = true}); };
    once();
    // Tied to the light rather than the icon: the callback holds a bare pointer to the light, and
    // the icon outlives it when the flash is removed.
    TimerTool::add(*light, kFlashPause, [once](double) { once(); });
}

void RuneIcon::setItemTips() {
    // Reads id_ at the touch, so it tells about the rune shown then, even after updateData().
    onTap([this] { UIManager::addTipLayer(UIer::create("common.RuneTipsGain", Args(id_))); });
}

void RuneIcon::playQlyEffect() {
    const Value& row = RuneConfig::getRuneInfoById(id_);
    const int quality = row["qly"].toInt();
    // Crystals never glow; qualities 2 to 4 play the effects 9121 to 9123.
    if (row["type"].toInt() == RuneConfig::Crystal || quality < 2 || quality > 4) return;
    auto* glow = make<FrameAnimator>(kGlow + quality);
    // Behind the picture.
    glow->setZ(-1);
    glow->bind({});
    glow->play();
}

void showRuneName(Label& label, const Value& rune) {
    // Only wearable types get the level after the name.
    label.setText(RuneConfig::isWearable(rune["type"].toInt()) ? fmt::format("{}Lv.{}", rune["name"].text(), rune["lev"].toInt())
                                                               : rune["name"].text());
    label.setTextColor(GameConfig::ColorMap::item(rune["qly"].toInt()));
}
