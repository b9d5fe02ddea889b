// The silk hole: a ladder of dungeons that take a token for each run.
#include "controls/ItemPrice.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/ShopController.h"
#include "gui/dungeon/DungeonTab.h"

// Shows the ladder of the silk hole and enters or sweeps the selected dungeon if runs and token
// suffice. The token is read from row at each touch, since it changes with the selection.
class DungeonSilkHole final : public DungeonTab {
public:
    DungeonSilkHole() : DungeonTab("FuBenXiTong.PanSiDong", GameConfig::DungeonType::silkhole) {
        setControlTouch("Btn_TiaoZhan", [this] {
            if (!runs.isLeft(24)) return;
            // Without the token the role is offered to buy it; the sweep below shows where to get
            // it instead.
            if (const Reward token = Reward::of(row["enterCost"]); Price(token).isHeld()) enter();
            else offer(token.bid);
        });
        setControlTouch("Btn_SaoDang", [this] {
            if (hasSweepLevel() && runs.isLeft(24) && !GM::showItemSourceTips({Reward::of(row["enterCost"])})) askSweep(dungeon, kToken);
        });
        askRuns();
        showLadder();
    }

private:
    static constexpr int kToken = 391;  // for the tips

    static void offer(int token) {
        // Two steps: the token and the shop as source give the id of a shop item, and that item
        // gives its opener.
        const int id = QuickBuyConfig::getIdByBidAndSource(token, GameConfig::GoodsSource::Shop)["id"].toInt();
        ShopController::getInstance().quickBuy({{id, ShopController::openerOf(ShopConfig::getShopItemInfoById(id))}});
    }

    void selected() override {
        showInfo();
        ItemPrice::in(getControl("Image_LingPai"), Reward::of(row["enterCost"]), kToken);
    }
};

WINDOW("dungeon.DungeonSilkHole", DungeonSilkHole)
