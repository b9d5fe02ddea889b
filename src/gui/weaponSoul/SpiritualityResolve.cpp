// Resolves soul stones into the points that raise the spirit weapons. Those that also activate a weapon are left to the player.
#include "core/config/ItemConfig.h"
#include "core/config/SoulConfig.h"
#include "core/pop/AskOnce.h"
#include "ctrl/growth/SpiritController.h"
#include "ctrl/items/RoleBagController.h"
#include "gui/common/ItemChoice.h"
#include "weaponsoul.pb.h"

// Collects the bag items behind every soul stone that spirits_ lists, has the base dialog offer
// them, and sends the chosen ones off as pairs of bid and quantity. The overrides supply what is
// offered, what each item is worth and which ones count as "all". The request leaves through ask_,
// which learns from s13942 that it was answered.
class SpiritualityResolve final : public ItemChoice {
public:
    SpiritualityResolve() : ItemChoice("LingQiXiTong.FenJie", 539, "灵石点数", All) {
        setDialog();
        on([this](const msg::s13942&) { ask_.answered(); });
    }

private:
    std::vector<BagItem> offered() const override {
        std::vector<BagItem> items;
        // One bid can fill several bag slots, so a single stone may yield several items.
        for (const SpiritController::Stone& stone : spirits_.getSoulList())
            for (const BagItem* held : RoleBagController::getInstance().getBagItemsByBid(stone.bid)) items.push_back(*held);
        return items;
    }
    int64_t worth(const BagItem& held) const override { return SoulConfig::caluConsumeGetStoneNum(held.bid, held.quantity); }
    bool isOfAll(const BagItem& held) const override { return ItemConfig::infoOf(held.bid).type == SpiritController::kConsumed; }
    void confirm(const std::vector<BagItem>& chosen) override {
        std::vector<SpiritController::Stone> stones;
        for (const BagItem& item : chosen) stones.push_back({item.bid, item.quantity, 0});
        // stones is captured by reference, so this callable must not outlive confirm.
        ask_([&] { spirits_.c13942(stones); });
    }

    SpiritController& spirits_ = SpiritController::getInstance();
    const AskOnce ask_{*this};
};

WINDOW("weaponSoul.SpiritualityResolve", SpiritualityResolve)
