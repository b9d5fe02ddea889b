// The tips of equipment on the market: also what it costs.
#include "core/system/Language.h"
#include "gui/common/ItemTipsEquip.h"

struct MarketEquipBuyTips final : ItemTipsEquip {
    explicit MarketEquipBuyTips(const Args& args) : ItemTipsEquip(args) {
        if (!item() || !item()->price) return;
        pushTitle("市场售价");
        pushText(fmt::format("{}元宝", item()->price), GameConfig::WHITE);
    }
};

WINDOW("market.MarketEquipBuyTips", MarketEquipBuyTips)
