// Takes fashion items of the bag apart, for the fashion level.
#include "core/config/RoleFashionConfig.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "gui/common/ItemChoice.h"

// Offers copies of the bag's items of type 450 in a fixed order, values each by its config row,
// and sends the ids of those chosen in a single c11344.
class FashionDecompose final : public ItemChoice {
public:
    FashionDecompose() : ItemChoice("JueSeXiTong.ShiZhuangFenJie", 453, "时装经验") {}

private:
    std::vector<BagItem> offered() const override {
        constexpr int kFashionItem = 450;
        std::vector<BagItem> items;
        for (const BagItem* held : RoleBagController::getInstance().getBagByType(kFashionItem)) items.push_back(*held);
        // Items with the same bid stand together, and the id settles ties between them.
        std::ranges::sort(items, {}, [](const BagItem& held) { return std::pair(held.bid, held.id); });
        return items;
    }

    int64_t worth(const BagItem& held) const override {
        const FashionRow* fashion = RoleFashionConfig::getFashionByItem(held.bid);
        // An item without a config row is worth 0; exp 20 with quantity 3 gives 60.
        return fashion ? fashion->exp * held.quantity : 0;
    }

    void confirm(const std::vector<BagItem>& chosen) override {
        std::vector<int64_t> ids;
        for (const BagItem& item : chosen) ids.push_back(item.id);
        RoleController::getInstance().c11344(ids);
    }
};

WINDOW("rolenew.FashionDecompose", FashionDecompose)
