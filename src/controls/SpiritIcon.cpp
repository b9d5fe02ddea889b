/*
 * Draws a spirit stone from its id, as a still picture or a looping animation, with a level label
 * and a selection frame above it. `in` finds the icon by its node name, so a place reuses the one
 * it has. `setData` renews the level each time, but the pictures only when the kind changes.
 */
#include "controls/SpiritIcon.h"

#include "core/config/GameConfig.h"
#include "core/config/SpiritConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIManager.h"
#include "engine/ui/Widgets.h"

SpiritIcon::SpiritIcon(int id)
    : StoneIcon(Size{GameConfig::ItemWidth, GameConfig::ItemHeight}), image_(make<Image>("", size())), level_(make<Label>("", 20)) {
    setName("spirit");
    setAnchor(.5f, .5f);
    image_->bind({});
    level_->setTextColor({255, 166, 80});
    level_->setOutline(2, {86, 52, 10});
    level_->setAnchor(1, 0);
    level_->setPosition(75, 2);
    level_->setZ(2);
    setData(id);
}

SpiritIcon* SpiritIcon::in(Node& place, int id) {
    auto* icon = place.child<SpiritIcon>("spirit");
    if (icon && id) icon->setData(id);
    else if (icon) icon->removeFromParent();
    else if (id) place.make<SpiritIcon>(id)->bind({});
    // Looked up again, so that an icon made just now is returned too.
    return id ? place.child<SpiritIcon>("spirit") : nullptr;
}

void SpiritIcon::setData(int id) {
    const Spirit spirit{.index = id};
    level_->setText(fmt::format("Lv.{}", spirit.lev()));
    // `id_` takes the new id even when this returns. Ids 30105 and 30112 both give 301: only the
    // level text changes.
    if (std::exchange(id_, id) / 100 == id / 100) return;  // it looks the same
    const Value& kind = spirit.kind();
    const int animation = kind["res_id"].toInt();
    image_->setPicture(kind ? fmt::format("icon/shenshi/{}.png", kind["png"].text()) : "UIImages/default_image.png");
    // An animated stone hides its still picture.
    image_->setVisible(!animation);
    loop("iconEff", animation, 0);
    loop("effect", kind["sao_guang"].toInt(), 1);
}

void SpiritIcon::loop(const char* name, int animation, int z) {
    auto* former = child<FrameAnimator>(name);
    // The same animation runs on instead of starting anew; 0 only takes the former one away.
    if (former && former->id() == animation) return;
    if (former) former->removeFromParent();
    if (!animation) return;
    auto* made = make<FrameAnimator>(animation);
    made->setName(name);
    made->setZ(z);
    made->bind({});
    made->play({.loop = 1});
}

void SpiritIcon::setLvVisible(bool shown) { level_->setVisible(shown); }

void SpiritIcon::setSelected(bool selected) {
    Node* frame = child("Selected");
    // Made at the first selection, afterwards just shown or hidden.
    if (!frame && selected) {
        frame = make<Image>("UIImages/common_box_xuanzhong.png", size());
        frame->setName("Selected");
        frame->setZ(1);
        frame->bind({});
    }
    if (frame) frame->setVisible(selected);
}

void SpiritIcon::setItemTips() {
    constexpr int kTips = 478;
    // `id_` is read at the tap, so a reused icon tells about its present stone.
    onTap([this] { UIManager::loadUILayer(kTips, Spirit{.index = id_}, 0, true); });
}

void showSpiritName(Label& label, const Value& spirit, bool hasLevel) {
    label.setText(spirit["name"].text() + (hasLevel ? fmt::format(" Lv.{}", spirit["lev"].toInt()) : ""));
    label.setTextColor(GameConfig::ColorMap::item(spirit["qlty"].toInt()));
}
