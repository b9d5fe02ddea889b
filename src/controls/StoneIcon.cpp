/*
 * Both marks are made when first needed and kept: the arrow is found by its node name and hidden,
 * the limit is held in `limit_` and rewritten.
 */
#include "controls/StoneIcon.h"

#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "engine/ui/Image.h"
#include "engine/ui/RichText.h"

void StoneIcon::setArrowUp(bool shown) {
    Node* arrow = child("Arrow");
    if (!arrow && shown) {
        arrow = make<Image>("UIImages/common_tubiao_jiantou_shenlv.png");
        arrow->setName("Arrow");
        arrow->setZ(3);
        arrow->setAnchor(1, 0);
        arrow->setPosition(size().width + 5, size().height - 34);
        // Up 5, then down 5: the moves cancel out, so the arrow doesn't drift.
        arrow->run(Act::forever(Act::sequence(Act::moveBy(.5, {0, 5}), Act::moveBy(.5, {0, -5}))));
    }
    if (arrow) arrow->setVisible(shown);
}

void StoneIcon::setLimit(const ItemCounts& counts) {
    if (!limit_) {
        limit_ = make<RichText>("", 22, Color{255, 255, 255});
        TextStyle style = limit_->defaults();
        style.outline = 2;
        style.outlineColor = {24, 46, 62};
        limit_->setDefaults(style);
        limit_->setZ(2);
        limit_->setAnchor(1, .5f);
        limit_->setPosition(80, 14);
    }
    // 3 of 5 shows a red 3; 5 of 5 stays white.
    limit_->setText(fill(counts.Own >= counts.Need ? "%d/%d" : "<font color='#d93232'>%d</font>/%d", counts.Own, counts.Need));
}
