// The tips of ornaments. A kind that nobody holds tells which legendary attributes it may have.
#include "core/config/DecorationConfig.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/items/DecorationController.h"
#include "engine/base/Format.h"
#include "gui/common/ItemTipsWorn.h"

class ItemTipsDecoration final : public ItemTipsWorn {
public:
    // row_ is set after the base is built, because tips() reads a member of the base, and before
    // the body, which uses it throughout.
    explicit ItemTipsDecoration(const Args& args)
        : ItemTipsWorn("PeiShi.PeiShiWenZi", args), row_(DecorationConfig::getDataByBid(tips().bid)) {
        // When only a kind is shown, a blank piece with just its bid stands in, so the calls below
        // need no second path.
        const BagItem held = item() ? *item() : BagItem{.bid = tips().bid};
        initTop(held.strengthen_level, item() && DecorationController::getInstance().isEquiped(held.id));

        const int64_t base = DecorationController::getBaseScore(held);
        // A score stored with the piece wins; one that is zero falls back to the computed base.
        // With 0 and 500 stored and a base of 300, the tips show 300 and 500.
        showScores(held.eqm_bscore > 0 ? held.eqm_bscore : base, held.total_score > 0 ? held.total_score : base);
        pushBaseAttrs(row_["attr"], item() ? DecorationConfig::getLevData(row_["pos"].toInt(), held.strengthen_level)["attr"] : Value());
        showBest();

        const bool canStrength = DecorationController::isCanStrength(tips().bid);
        getControl("Text_KeShengJie").setVisible(canStrength);
        getControl("Text_PuTong").setVisible(!canStrength);
        setText("Text_BuWei", GameConfig::DecorationPosName(row_["pos"].toInt()));
        setText("Text_JieShu", fill(Language::get("itemtips", 1), numToChar(row_["stage"].toInt())));
    }

private:
    // Known attributes, from the piece or else from exData, are listed by falling quality. Without
    // either, the possible ones are listed in the order of the preview, under a title that adds
    // how many there may be.
    void showBest() {
        const std::string& title = Language::get("itemtips", 54);
        if (item() || exData().chuanQiIds) {
            auto best = rowsOf(item() ? item()->chuanqi_ids : *exData().chuanQiIds);
            std::ranges::stable_sort(best, std::greater(), &Special::quality);
            return pushSpecialAttrs(title, best);
        }
        std::vector<int> ids;
        for (const Value& id : DecorationConfig::getBestAttrPreview(row_).items()) ids.push_back(id.toInt());
        // The last argument depends on the star handed in: 40 for exactly three, 39 for any other
        // number.
        pushSpecialAttrs(
            fmt::format("{}（{}）", title, DecorationConfig::getBestAttrNumDesc(0)), rowsOf(ids), exData().equipStar == 3 ? 40 : 39);
    }
    // One row for each id, in the order given and with duplicates kept; sorting is left to the
    // caller.
    static std::vector<Special> rowsOf(const std::vector<int>& ids) {
        std::vector<Special> rows;
        for (int id : ids)
            rows.push_back({DecorationConfig::getBestDataById(id)["attr_type"].toInt(), DecorationConfig::getBestDataById(id)["attr"]});
        return rows;
    }

    const Value& row_;
};

WINDOW("common.ItemTipsDecoration", ItemTipsDecoration)
