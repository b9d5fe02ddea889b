// The furnace: it makes new things of materials and of equipment. The server carries it out, and the changed items and
// currencies come before its answer. Every answer goes on with EVENT_NETWORK_COMPOSE as the message that it is.
#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "core/config/ComposeConfig.h"
#include "core/system/Session.h"

class ComposeController final : public Ctrl<ComposeController> {
public:
    ComposeController();

    void c11370(int id, bool isAuto = false);  // once, or as often as the materials allow
    void c11373(int id, const std::vector<int64_t>& eqmIds = {});
    void c11374(int id, const std::vector<int64_t>& eqmIds = {});
    void c11375(int id, int64_t wearEqmId, const std::vector<int64_t>& eqmIds = {});  // a worn ring, with others of the bag

    // Of one material.
    struct Cell {
        int64_t haveNum, needNum;
    };
    static std::vector<Cell> getCellData(size_t slots, const ItemRecipe& recipe);
    static int64_t getCanComposeNum(const std::vector<Cell>& cells);  // how often the materials are enough

    // --- Red dots: the role has all that it takes, and can use what comes of it.
    static bool isDue(const ItemRecipe& recipe);
    static bool isDue(const EquipRecipe& recipe);
    static bool isAnyDue(const ComposeConfig::SubType& type);
    bool isKindDue(int kind) const { return due_.contains(kind); }
    void checkRed();

private:
    std::set<int> due_;  // kinds of recipes that the furnace has a page for
};
