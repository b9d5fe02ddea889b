// A figure in a window, composed of parts: a player's large model, a monster, a mount, an element.
//
//     auto* model = panel->add(DrawObject::create(GameConfig::ObjectType::MONSTER));
//     model->set(DrawObjectType::CLOTH, row.resId);
//     model->play(1, 1);
#pragma once

#include "engine/node/Node.h"

class Figure;

// TITLE takes a title's id and TALISMAN a talisman's, all others a frame set; of a wing both halves are shown.
enum class DrawObjectType { CLOTH, MAINHAND_WEAPON, OFFHAND_WEAPON, MOUNT, WING, TALISMAN, TITLE };

class DrawObject : public Node {
public:
    explicit DrawObject(int objectType);  // a GameConfig::ObjectType
    static std::unique_ptr<DrawObject> create(int objectType) { return std::make_unique<DrawObject>(objectType); }

    void set(DrawObjectType part, int id);  // in place of the part before; 0: none
    void play(int action, int actionDir);

private:
    Node* place(DrawObjectType part, std::unique_ptr<Node> node, Vec2 fromMiddle, int z);
    Figure* figure_;
};
