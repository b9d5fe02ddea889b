// What the own role keeps of its moves, of the things it deals with and of its fights. For its own files alone.
#pragma once

#include <deque>
#include <optional>

#include "core/config/MapConfig.h"
#include "core/figure/Role.h"
#include "core/skill/ShowProgress.h"

struct Role::State {
    // --- Moving
    Cell reported{-1, -1};  // the cell that the server knows
    bool reports = true;
    double sinceReport = 0;
    bool startJump = false;  // a chain of jumps is announced: the server knows where it ends
    std::function<void()> moveEnd;
    std::optional<Target> lastMove;  // waits for the end of an attack
    Cell shownCell;
    Timer follow, steps;
    int step = 0;

    // --- A way over the map's jump points: walks and jumps, the next one first.
    struct Leg {
        bool jumps;
        Cell cell;
        int elemBid = 0;  // of a jump: the jump point
        JumpLink link = {};  // how it gets there from the point before
    };
    std::deque<Leg> route;
    Target routeTarget;

    // --- Things around it
    int64_t collectId = 0;  // asked for, and neither finished nor stopped
    Timer collectGuard;
    Weak<ShowProgress> collectPro;
    bool isCollecting = false;  // a collection runs that the server confirms in the end
    int64_t pickUpDropId = 0, pickUpItemId = 0;
    int64_t portal = 0;  // the one that it stands on

    // --- Fight
    SkillService::Skill skill{};  // the one that the follow is for
    std::optional<Cell> enemyGridPos;  // where the enemy was when the way to it was planned
    bool arrivedAtOnce = false;
    Timer followAttack, hangUp;
    std::deque<int> skillQueue;  // pressed during an attack
    int nextSkill = 0;
};
