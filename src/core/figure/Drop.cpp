/*
 * Shows a dropped item as an icon with its name above, and moves it between monster, ground and
 * player. init() must come first, since fly() reads the record's start and end points. Landing
 * goes through setPos(), which ends the flying state and sets the depth from y.
 */
#include "core/figure/Drop.h"

#include "core/config/GameConfig.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "core/system/ResPathManager.h"
#include "engine/node/Action.h"
#include "engine/ui/Label.h"

namespace {
constexpr Size kIcon{44, 44};
constexpr float kNameHeight = 46, kRise = 300;
constexpr int kNameSize = 16;
constexpr double kFlight = 0.4, kPickUp = 0.3;
}  // namespace

Drop::Drop() { setAnchor(0.5f, 0); }

int Drop::getType() const { return GameConfig::ObjectType::DROP; }

void Drop::init(std::shared_ptr<DropVo> vo) {
    vo_ = std::move(vo);
    id = vo_->id;
    setSize(kIcon);
    auto* icon = make<Image>(ResPathManager::getItemImageByBid(vo_->bid), kIcon);
    icon->setPosition(kIcon.width / 2, kIcon.height / 2);
    // An item without a row in the table shows its number as its name.
    const Value& item = GetConfig("item")[vo_->bid];
    auto* name = make<Label>(
        item ? item["name"].text() : std::to_string(vo_->bid), kNameSize, GameConfig::ColorMap::item(item["quality"].toInt()));
    name->setOutline(1);
    name->setAnchor(0.5f, 0);
    name->setPosition(kIcon.width / 2, kNameHeight);
}

void Drop::fly() {
    flying_ = true;
    setPosition(vo_->startPos);
    run(Act::sequence(
        Act::bezierTo(kFlight, vo_->startPos, vo_->startPos + Vec2{0, kRise}, vo_->endPos), Act::call([this] { setPos(vo_->endPos); })));
}

void Drop::setPos(Vec2 position) {
    flying_ = false;
    setPosition(position);
    setZ(GameMap::getZOrder(position.y));
}

void Drop::playPickUpAction(Vec2 to) {
    flying_ = false;
    // Ends an unfinished flight, whose last step would otherwise call setPos() during the pick-up.
    stopActions();
    run(Act::scaleTo(kPickUp, 0.4f));
    run(Act::sequence(Act::moveTo(kPickUp, to), Act::remove()));
}

void Drop::playDungPickUpEffect(Node& button) {
    // The target is converted into the parent's space, so without a parent the drop just goes.
    if (!parent()) return removeFromParent();
    playPickUpAction(button.convert({button.size().width / 2, button.size().height / 2}, *parent()));
}
