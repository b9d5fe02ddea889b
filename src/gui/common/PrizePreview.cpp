/*
 * Shows a prize in a panel in one of four ways: a floating picture, a player's figure, a wing or
 * mount, or a looping effect. A picture ends the matter before the rows are read; otherwise the
 * number of the frame set decides. A second function marks those icons whose items are among the
 * listed ones.
 */
#include "gui/common/PrizePreview.h"

#include <algorithm>

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/role/RoleModelUtil.h"
#include "ctrl/role/RoleController.h"
#include "engine/node/Action.h"
#include "engine/ui/Image.h"

void showPrizePreview(Node& panel, const Value& rows, const std::string& picture) {
    constexpr int kWings = 20, kMounts = 21;  // thousands of their frame sets; players' looks are below 10
    panel.removeChildren();
    if (!picture.empty()) {
        auto* image = panel.make<Image>("UIImages/" + picture);
        image->center();
        return image->run(Act::forever(Act::sequence(Act::moveBy(1, {0, 8}), Act::moveBy(1, {0, -8}))));
    }
    const int career = RoleController::getInstance().roleBaseVo.career;
    int id = 0;
    Appearances parts;
    // The last row that fits the career decides the id, while the parts gather from all fitting
    // rows. Rows {0, 501, 1} and {0, 502, 2} give the id 502 and a figure with both parts.
    for (const Value& row : rows.items()) {
        if (const int only = row.at(0).toInt(); only && only != career) continue;
        id = row.at(1).toInt();
        if (const int part = row.at(2).toInt()) parts.push_back({part, id});
    }
    if (id <= 0) return;
    if (id < 10000) {
        auto* figure = panel.add(RoleModelUtil::getBigModelByAnimates(career, parts));
        // Only shrinks: a figure of 600 in a panel of 300 is halved, and a smaller one keeps its
        // size.
        figure->setScale(std::min(1.f, panel.size().height / figure->size().height));
        return figure->center();
    }
    // Integer division takes the thousands: 20345 gives 20, a wing, and 21007 gives 21, a mount.
    // Other ids from 10000 on are played as effects below.
    if (id / 1000 == kWings || id / 1000 == kMounts) {
        const bool isMount = id / 1000 == kMounts;  // as large as it is on the map; wings rise from where they are put
        auto* figure = panel.add(DrawObject::create(isMount ? GameConfig::ObjectType::MOUNT : GameConfig::ObjectType::WING));
        figure->set(isMount ? DrawObjectType::MOUNT : DrawObjectType::WING, id);
        figure->setScale(isMount ? 2 : 0.8f);
        figure->bind({.shift = {0, -panel.size().height / (isMount ? 8 : 4)}});
        return figure->play(1, 1);
    }
    auto* effect = panel.make<FrameAnimator>(id);
    effect->center();
    effect->play({.loop = 1});
}

// Icons that do not match are set to 0, so a call with other bids also takes back earlier marks.
void highlightPrizes(const std::vector<ItemIcon*>& icons, const Value& bids, int effect) {
    for (ItemIcon* icon : icons)
        icon->setQualityEffect(
            std::ranges::any_of(bids.items(), [icon](const Value& bid) { return bid.toInt() == icon->bid(); }) ? effect : 0);
}
