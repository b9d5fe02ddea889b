// A god animal among its five parts: the layout part ShenShouXiTong.ShenShou. Beams run to it from the parts that it wears.
#pragma once

#include "controls/ItemIcon.h"
#include "core/pop/UIer.h"
#include "ctrl/growth/GodAnimalController.h"

class AnimalFigure final {
public:
    static constexpr int kUi = 445;  // of the window, for the tips of items

    // `empty`: the control that shows in a free place. `awakens`: new beams grow, and the fifth wakes the animal.
    AnimalFigure(UIer& page, const char* empty, bool awakens) : page_(page), empty_(empty), awakens_(awakens) {}
    Node& place(int part);
    void show(int bid);

    // A piece with its level and stars. Nothing: the place gets empty.
    static ItemIcon* showPiece(Node& place, const BagItem* piece);

private:
    void showBeam(int part, bool isWorn, bool grows);
    void showPicture();
    void awaken();

    UIer& page_;
    const char* const empty_;
    const bool awakens_;
    int bid_ = 0;
};
