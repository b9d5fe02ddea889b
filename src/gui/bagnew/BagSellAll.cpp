// Sells poor equipment. The bag closes it when it is sold.
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/pop/SysDialogNewBox.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "gui/common/ItemChoice.h"

namespace {
constexpr int kPrice = 1, kBoundCopper = 5;  // which of an item's prices counts, and in what it is paid
}

class BagSellAll final : public ItemChoice {
public:
    explicit BagSellAll(const Args& args)
        : ItemChoice("BeiBaoXiTong.YiJianChuShou", 351, GameConfig::MoneyCodeMap(kBoundCopper).name, All),
          given_(args.get<std::vector<BagItem>>()) {}

private:
    // Those of the given ones that are still held, as they are now.
    std::vector<BagItem> offered() const override {
        std::vector<BagItem> items;
        const auto& bag = RoleBagController::getInstance().roleBagList;
        for (const BagItem& item : given_)
            if (const auto held = bag.find(item.id); held != bag.end()) items.push_back(held->second);
        return items;
    }

    int64_t worth(const BagItem& item) const override { return int64_t{ItemConfig::getItemPrice(item.bid, kPrice)} * item.quantity; }

    void confirm(const std::vector<BagItem>& chosen) override {
        constexpr int kPrecious = 31109;
        std::vector<RoleBagController::Sale> sales;
        for (const BagItem& item : chosen) sales.push_back({item.id, item.quantity});
        const auto sell = [sales] { RoleBagController::getInstance().c10538(sales); };
        if (std::ranges::any_of(chosen, &EquipController::isEquipForged)) SysDialogNewBox::show({.msgId = kPrecious, .callback = sell});
        else sell();
    }

    const std::vector<BagItem> given_;
};

WINDOW("bagnew.BagSellAll", BagSellAll)
