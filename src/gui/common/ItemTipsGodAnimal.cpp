// The tips of what god animals wear.
#include "core/config/GodAnimalConfig.h"
#include "core/system/Language.h"
#include "ctrl/growth/GodAnimalController.h"
#include "gui/common/ItemTipsWorn.h"

class ItemTipsGodAnimal final : public ItemTipsWorn {
public:
    explicit ItemTipsGodAnimal(const Args& args) : ItemTipsWorn("DaoJuTiShiKuang.ShenShouZhuangBei", args) {
        // For a mere kind, a blank piece with only the bid is used, so levels, scores and stars go
        // through the same calls.
        const BagItem held = item() ? *item() : BagItem{.bid = tips().bid};
        // The test of item() comes first, so the blank piece's id is never looked up among the
        // worn ones.
        initTop(held.lev, item() && GodAnimalController::getInstance().isEquiped(held.id));
        showScores(GodAnimalController::getEquipBaseScore(held), GodAnimalController::getEquipScore(held));
        pushBaseAttrs(
            GodAnimalConfig::getAnimalEquipData(held.bid)["attr"], GodAnimalConfig::getAnimalEquipLevData(held.bid, held.lev)["attr_imp"]);

        std::vector<Special> stars;
        for (int id : held.star_ids)
            stars.push_back({GodAnimalConfig::getStarAttrById(id)["type"].toInt(), GodAnimalConfig::getStarAttrById(id)["attr"]});
        // Best quality first; equal ones keep the order of star_ids. Qualities 2, 5, 2 become 5,
        // 2, 2.
        std::ranges::stable_sort(stars, std::greater(), &Special::quality);
        pushSpecialAttrs(Language::get("itemtips", 43), stars);
    }
};

WINDOW("common.ItemTipsGodAnimal", ItemTipsGodAnimal)
