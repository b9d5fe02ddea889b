/*
 * Draws one animal and its parts into controls of a page that the caller owns. show() is the
 * entry: it stores the bid, fills each place, adds or removes that place's beam, and then brings
 * the picture and the glow of the plate up to date. Nodes that it adds are found again by name, so
 * repeated calls keep running animations instead of doubling them. With growing beams the picture
 * may wait: a finished beam calls awaken(), which shows the picture and plays the effect.
 */
#include "gui/godanimal/AnimalFigure.h"

#include "core/config/GodAnimalConfig.h"
#include "core/figure/FrameAnimator.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

namespace {

constexpr int kGlow = 9111, kBeam = 9112, kAwakening = 9113;
constexpr float kBeamTurns[] = {0, 288, 72, 221, 140};  // clockwise, from straight down
constexpr float kBeamLength = 180, kBeamStretch = 1.1f;
constexpr double kGrows = 0.3;

}  // namespace

Node& AnimalFigure::place(int part) { return page_.getControl(fmt::format("Image_ZhuangBei{}", part)); }

ItemIcon* AnimalFigure::showPiece(Node& place, const BagItem* piece) {
    // The old icon goes only if the place gets empty or the bid differs. With the same bid it
    // stays, and ItemIcon::in is still called with the present level and stars.
    if (auto* former = place.child<ItemIcon>("ButtonFrame"); former && (!piece || former->bid() != piece->bid)) former->removeFromParent();
    return piece ? &ItemIcon::in(place, piece->bid, {.EquipLev = piece->lev, .EquipStar = piece->star}) : nullptr;
}

void AnimalFigure::show(int bid) {
    // bid_ starts at 0, so the first call for a real animal counts as a change. Its beams then
    // stand at full length at once, and only pieces put on later make them grow.
    const bool isSame = std::exchange(bid_, bid) == bid;
    const auto& animals = GodAnimalController::getInstance();
    for (int part = 1; part <= GodAnimalController::kParts; ++part) {
        const BagItem* worn = animals.wornAt(bid, part);
        if (ItemIcon* icon = showPiece(place(part), worn)) icon->setItemTipEx(kUi, *worn, {}, {.animalBid = bid});
        page_.getControl(place(part), empty_).setVisible(!worn);
        showBeam(part, worn, isSame && awakens_);
    }
    // The picture is held back in one case only: the same animal is shown again, beams may grow,
    // and it is awake. It then stays as it was until awaken().
    if (!isSame || !awakens_ || !animals.isAwake(bid)) showPicture();  // else when the last beam has grown

    Node& plate = page_.getControl("Image_DiBan");
    Node* glow = plate.child("Glow");
    // A glow that is still due is left alone, so its loop doesn't start anew with each call.
    if (glow && !animals.isHelping(bid)) glow->removeFromParent();
    if (glow || !animals.isHelping(bid)) return;
    auto* shines = plate.add(FrameAnimator::create(kGlow), -1);
    shines->setName("Glow");
    shines->setScale(1.2f);
    shines->bind({.shift = {0, -2}});
    shines->play({.loop = 1});
}

void AnimalFigure::showBeam(int part, bool isWorn, bool grows) {
    Node* beam = place(part).child("Beam");
    if (beam && !isWorn) beam->removeFromParent();
    // A beam that exists is kept, also while it grows.
    if (beam || !isWorn) return;
    beam = place(part).add(std::make_unique<Node>(), -1);
    beam->setName("Beam");
    beam->setPosition(40, 45);
    beam->setRotation(kBeamTurns[part - 1]);
    auto* light = beam->make<FrameAnimator>(kBeam);
    // Shifted by half its length, the light has one end at the node's origin, so rotation and
    // stretching start from there.
    light->setPosition(0, -kBeamLength / 2);
    light->play({.loop = 1});
    beam->setScale({1, grows ? 0 : kBeamStretch});
    if (grows) beam->run(Act::sequence(Act::scaleTo(kGrows, Vec2{1, kBeamStretch}), Act::call([this] { awaken(); })));
}

void AnimalFigure::showPicture() {
    auto& picture = page_.getControl<Image>("Image_DaShouTou");
    picture.setPicture(fmt::format("icon/shenshou/{}.png", GodAnimalConfig::getAnimalData(bid_)["icon_res"].text()));
    picture.setGrey(!GodAnimalController::getInstance().isAwake(bid_));
}

void AnimalFigure::awaken() {
    // Each beam that has grown ends here, also those of an animal that still sleeps; this check
    // stops them.
    if (!GodAnimalController::getInstance().isAwake(bid_)) return;
    showPicture();
    Node& over = page_.getControl("Node_TeXiao");
    over.make<FrameAnimator>(kAwakening)->play({.removeSelf = true});
    auto* words = over.make<Image>("UIImages/word_shenshoujuexing.png");
    words->setPosition(0, 100);
    words->run(Act::sequence(Act::together(Act::moveBy(1, {0, 50}), Act::fadeOut(1)), Act::remove()));
}
