// The parts of a player that only its own files know.
#pragma once

#include "core/figure/FigureNameLable.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Models.h"
#include "core/figure/Player.h"
#include "core/figure/Talisman.h"
#include "core/figure/TitleItem.h"
#include "core/scene/map/GameMap.h"
#include "engine/ui/Label.h"

inline int sceneMode() { return GetMap() ? GetMap()->getType() : 0; }

template <class T> void removeNode(Weak<T>& node) {
    if (node) node->removeFromParent();
    node = nullptr;
}

struct Player::Parts {
    Vec2 bodyPos;  // where the body rests in the figure
    Timer hurtTimer;

    // --- Mount and wing
    int rideType = 0;  // 0 none, 1 on a pedestal, 2 on a mount
    bool isSplit = false;
    Weak<GameModel> mount;  // kept, hidden, while it is not ridden
    Weak<FrameAnimator> pedestal;
    Weak<WingModel> wing;
    bool wingShown = true;  // as fights and the server want it
    std::function<void()> rideEnd;

    // --- Jumps and transformation
    std::vector<JumpTo> chain;
    size_t jump = 0;  // the one that runs
    Vec2 landing, bodyLanding;  // where it ends, on the map and in the figure
    float jumpHeight = 0;
    std::function<void()> jumpEnd;
    Timer jumpTimer;
    Appearances waitingShow;  // what came during the jump
    std::optional<Cell> waitingMove;
    int shownForm = 0;  // the monster that the body shows
    SizeInfo formSize;

    // --- Labels
    FigureNameLable* plate = nullptr;
    Label *factionName = nullptr, *marryName = nullptr;
    TitleItem* title = nullptr;
    int64_t titleId = 0, protectTitle = 0;  // a protect title lies over the other one
    bool titleVisible = true;
    float labelsTop = 0;  // what stands above them begins here
    Weak<Node> titleImage, vipImage, teamIcon, territoryFlag, offLineText, dropBelong, factionClassics, battleMark;

    // --- Company
    Weak<Talisman> talisman;
    Weak<FrameAnimator> danSoul, suitEffect;
};
