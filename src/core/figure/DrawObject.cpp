/*
 * Builds a window model from one Figure and loose nodes around it. Body and weapons go to the
 * figure, while wings, talisman and title become tagged children that place() sets out from the
 * middle of the box. place() reads the size when called, so for anything but a player the body
 * should be set before those parts.
 */
#include "core/figure/DrawObject.h"

#include "core/figure/Figure.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Talisman.h"
#include "core/system/ResPathManager.h"
#include "engine/ui/Image.h"

using namespace GameConfig;

namespace {

constexpr float kMountLow = 110;  // how far mounts stand below the middle of their pictures

}  // namespace

DrawObject::DrawObject(int objectType) {
    setAnchor(0.5f, 0.5f);
    figure_ = make<Figure>();
    figure_->setFigureType(objectType);
    figure_->setFigureState({ActionType::FStateStand, ActionDir::FDirRightAndDown});
    const bool large = objectType == ObjectType::PLAYER;
    setSize(large ? Size{300, 420} : figure_->size());
    figure_->center();
}

void DrawObject::set(DrawObjectType part, int id) {
    switch (part) {
        case DrawObjectType::MAINHAND_WEAPON: figure_->setWeapon(id); return;
        case DrawObjectType::OFFHAND_WEAPON: figure_->setAuxiliary(id); return;
        case DrawObjectType::CLOTH:
        case DrawObjectType::MOUNT:
            // A player returns here and keeps the fixed 300 by 420 box, so parts already placed
            // still fit.
            if (figure_->figureType() == ObjectType::PLAYER) return figure_->setPlayerBody(id);
            figure_->setFigure(id);
            setSize(figure_->size());
            figure_->center();
            if (figure_->figureType() == ObjectType::MOUNT) figure_->setPosition(figure_->position() + Vec2{0, kMountLow});
            return;
        case DrawObjectType::WING:
            // Cleared first because place() only adds when given a node; the old wing would stay
            // otherwise.
            place(part, nullptr, {}, 0);
            if (!id) return;
            for (const bool mirrored : {true, false}) {
                auto half = FrameAnimator::create(id);
                half->setFlipped(mirrored);
                half->play();
                place(part, std::move(half), {0, 40}, -1);
            }
            return;
        case DrawObjectType::TALISMAN:
            place(part, nullptr, {}, 0);
            // The plain node carries tag and place, so the scale touches only the talisman inside
            // it.
            if (id) place(part, std::make_unique<Node>(), {140, 60}, 2)->make<Talisman>(id, Vec2{})->setScale(0.7f);
            return;
        case DrawObjectType::TITLE:
            place(part, nullptr, {}, 0);
            if (id) place(part, std::make_unique<Image>(ResPathManager::getTouXianIcon(id)), {0, size().height / 2 + 24}, 2);
    }
}

// Without a node: takes away what the part showed.
Node* DrawObject::place(DrawObjectType part, std::unique_ptr<Node> node, Vec2 fromMiddle, int z) {
    const int tag = static_cast<int>(part) + 1;
    // Loops because both wing halves share one tag.
    if (!node) {
        while (Node* former = childTagged(tag)) former->removeFromParent();
        return nullptr;
    }
    node->setTag(tag);
    node->setAnchor(0.5f, 0.5f);
    node->setPosition(size().width / 2 + fromMiddle.x, size().height / 2 + fromMiddle.y);
    return add(std::move(node), z);
}

void DrawObject::play(int action, int actionDir) { figure_->setFigureState({action, actionDir}); }
