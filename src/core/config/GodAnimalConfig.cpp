/*
 * Looks up animals, their equipment and star attributes in sections of the "animal" table, going
 * through GetConfig on each call and keeping no copy.
 */
#include "core/config/GodAnimalConfig.h"

#include "core/system/GetConfig.h"

namespace {

const Value& table(std::string_view name) { return GetConfig("animal")[name]; }

}  // namespace

const Value& GodAnimalConfig::getAnimalList() { return table("animalData"); }
const Value& GodAnimalConfig::getAnimalData(int bid) { return getAnimalList()[bid]; }

const Value& GodAnimalConfig::getAnimalEquipData(int bid) { return table("equipData")[bid]; }
// Level rows have a joined key: bid 5 at level 3 is "5_3".
const Value& GodAnimalConfig::getAnimalEquipLevData(int bid, int lev) { return table("equipLev")[fmt::format("{}_{}", bid, lev)]; }
// Adds the equipment's own `prof` to the `base_prof` of its level row.
int64_t GodAnimalConfig::getAnimalEquipProf(int bid, int lev) {
    return getAnimalEquipData(bid)["prof"].toInt64() + getAnimalEquipLevData(bid, lev)["base_prof"].toInt64();
}
const Value& GodAnimalConfig::getStarAttrById(int id) { return table("starAttr")[id]; }

GodAnimalConfig::Cost GodAnimalConfig::getAddHelpNumCost() {
    return {table("addHelpNum")["item_id"].toInt(), table("addHelpNum")["item_num"].toInt()};
}
