// Raises the worn ring with others of the bag. It stands in the furnace's page for equipment.
#include "compose.pb.h"
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/ComposeController.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Format.h"
#include "gui/furnace/EquipComposePanel.h"

// Adds the worn ring to what the base asks for: it is no piece of the places, but has to be there
// and is sent apart from them.
class RingCompose final : public EquipComposePanel {
public:
    RingCompose() : EquipComposePanel("LianLuXiTong.JieZhiHeCheng") {
        on([this](const msg::s11375& d) { answered(d.code()); });
    }

private:
    // Runs again after an answer, so the ring is looked up anew each time and not kept from the
    // last attempt.
    void opened() override {
        const BagItem* worn = RoleBagController::getInstance().getEquipByBidAndStar(curComposeData.equippedBid, curComposeData.equippedStar);
        // A copy, which stays valid when the bag changes; empty when the ring isn't worn.
        wearRingData_ = worn ? std::optional(*worn) : std::nullopt;
        // The limit reads 1 of 1 with the ring and 0 of 1 without it.
        ItemIcon::in(Furnace::emptied(getControl("Image_zhuangbeiWear")), curComposeData.equippedBid,
            {.Limit = {{worn != nullptr, 1}}, .EquipStar = curComposeData.equippedStar, .Bind = worn ? worn->bind : 0})
            .setItemTipEx(Furnace::kForging, wearRingData_);
    }

    // At 100 the base's onCompose leaves out the question about the rate.
    int curRate() const override { return 100; }
    // haveBind and request dereference wearRingData_ unchecked. They may, because onCompose calls
    // them only once this has returned true.
    bool isReady() const override { return wearRingData_ && EquipComposePanel::isReady(); }
    bool haveBind() const override { return wearRingData_->bind == 1 || EquipComposePanel::haveBind(); }

    std::string noEquipText() const override {
        const ItemInfoVo& ring = sourceInfo();
        return fill(Language::get("compose", 14), ring.itemStage, GameConfig::ColorMap::name(ring.quality), curComposeData.sourceStar);
    }

    std::vector<std::string> tips() const override {
        namespace ColorMap = GameConfig::ColorMap;
        std::vector<std::string> lines;
        addCostTips(lines);
        const ItemInfoVo &worn = ItemConfig::infoOf(curComposeData.equippedBid), &ring = sourceInfo();
        lines.push_back(fill(Language::get("compose", 15), worn.itemStage, curComposeData.equippedStar, ColorMap::itemEx(worn.quality),
            ColorMap::name(worn.quality)));
        // A recipe may need no further rings; then the line is left out, and the worn one alone
        // meets isReady.
        if (const int num = curComposeData.sourceNum)
            lines.push_back(fill(Language::get("compose", 12), num, ring.itemStage, curComposeData.sourceStar,
                ColorMap::itemEx(ring.quality), ColorMap::name(ring.quality)));
        lines.push_back(Language::get("compose", 18));
        return lines;
    }

    std::function<void()> request(const std::vector<int64_t>& ids) const override {
        // The ids are captured by value, as a dialog may send this later.
        return [id = curComposeData.id, worn = wearRingData_->id, ids] { ComposeController::getInstance().c11375(id, worn, ids); };
    }

    std::optional<BagItem> wearRingData_;
};

WINDOW("furnace.RingCompose", RingCompose)
