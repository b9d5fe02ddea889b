// What the player gives the pets: equipment and spirit pills for their level, food for their stages.
#include "controls/ButtonList.h"
#include "core/config/ItemConfig.h"
#include "core/config/PetConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "ctrl/growth/PetController.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "gui/common/ItemChoice.h"
#include "pet.pb.h"

namespace {

// Two panels offer items from the bag to the pets and differ in what they plug into ItemChoice:
// offered() says what is listed, worth() what it yields, and confirm() sends the ids of the chosen
// items. The equipment panel also narrows the list by two filters and limits what "All" may take.
// Its filters and check box write straight into PetController, so they outlast the panel. In both,
// ask_ holds back a second request until the server's answer arrives.
std::vector<int64_t> idsOf(const std::vector<BagItem>& items) {
    std::vector<int64_t> ids;
    for (const BagItem& item : items) ids.push_back(item.id);
    return ids;
}

struct Limit {
    // The bound `most` is included: offered() drops only what lies above it. 99 serves as no
    // limit.
    const char* name;
    int most;
};
// The stored index is one less than the row here, so -1 means the first row and 1 means the third,
// with a bound of 3. Moving rows would change what a kept index selects.
constexpr Limit kQualities[] = {{"全部品质", 99}, {"紫色", 2}, {"橙色以下", 3}, {"红色以下", 4}};
constexpr Limit kStages[] = {{"全部阶数", 99}, {"3阶以下", 3}, {"6阶以下", 6}, {"9阶以下", 9}};

}  // namespace

// The filters are kept while the game runs. "All" spares what is better than the worn piece, and legendary pieces but for those of
// one star, if the player wants so.
class PetSwallow final : public ItemChoice {
public:
    PetSwallow() : ItemChoice("ChongWuXiTong.ZhuangBeiTunShi", 366, "宠物经验") {
        setDialog();
        addFilter("Button_PinZhi", kQualities, pets_._quaIndex);
        addFilter("Button_JieShu", kStages, pets_._stageIndex);
        auto& oneStar = getControl<CheckBox>("Check_YiXing");
        oneStar.setChecked(pets_._isOneStar);
        oneStar.onChange([this](bool isOn) { pets_._isOneStar = isOn; });
        on([this](const msg::s10706&) { ask_.answered(); });
    }

private:
    // An index of -1 is the first choice.
    template <size_t N> void addFilter(const char* name, const Limit (&limits)[N], int& index) {
        auto& button = getControl(name);
        setText(button, "Text", limits[index + 1].name);
        setControlTouch(button, [this, &button, &limits, &index] {
            std::vector<ButtonList::Entry> entries;
            for (int i = 0; i < static_cast<int>(N); ++i)
                entries.push_back({limits[i].name, [this, self = Weak(this), &button, &limits, &index, i] {
                                       if (!self) return;
                                       index = i - 1;
                                       setText(button, "Text", limits[i].name);
                                       show();
                                   }});
            UIManager::addPanel(*this, std::make_unique<ButtonList>(static_cast<float>(N), std::move(entries)));
        });
    }

    std::vector<BagItem> offered() const override {
        std::vector<BagItem> items = pets_.getSwallowItemList();
        std::erase_if(items, [this](const BagItem& item) {
            const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
            // The swallow material passes whatever the filters say. For the rest one breach is
            // enough: with bounds of 3 for quality and 99 for stage, a piece of quality 4 is
            // dropped at any stage.
            return info.type != PetConfig::kSwallowMaterial &&
                (info.quality > kQualities[pets_._quaIndex + 1].most || info.itemStage > kStages[pets_._stageIndex + 1].most);
        });
        return items;
    }
    bool isOfAll(const BagItem& item) const override {
        const bool isForeign = !EquipController::isEquipCareerMatchEx(ItemConfig::getItemByBid(item.bid));
        // The flag counts as a number: off, only pieces with 0 stars pass; on, those with 1 star
        // as well, never 2. Pieces for another career skip the comparison with what is worn.
        return item.chuanqi_star <= pets_._isOneStar && (isForeign || RoleBagController::getInstance().isBadEquip(item) < 1);
    }
    // A stack counts as a whole: 3 pieces of 50 are worth 150. confirm() sends ids without
    // quantities to match.
    int64_t worth(const BagItem& item) const override { return PetConfig::getSwallowExp(item) * item.quantity; }
    void confirm(const std::vector<BagItem>& chosen) override {
        ask_([&] { pets_.c10706(idsOf(chosen)); });
    }

    PetController& pets_ = PetController::getInstance();
    const AskOnce ask_{*this};
};

// Food has no filters, and what "All" takes is left to ItemChoice, since isOfAll is not overridden
// here.
class PetFeed final : public ItemChoice {
public:
    PetFeed() : ItemChoice("ChongWuXiTong.ChongWuWeiYang", 366, "进阶经验") {
        setDialog();
        on([this](const msg::s10705&) { ask_.answered(); });
    }

private:
    std::vector<BagItem> offered() const override {
        std::vector<BagItem> items;
        // The bag hands out pointers; the panel works on copies of the items.
        for (const BagItem* item : RoleBagController::getInstance().getBagByType(PetConfig::kFood)) items.push_back(*item);
        return items;
    }
    int64_t worth(const BagItem& item) const override { return PetConfig::getStageExp(item) * item.quantity; }
    void confirm(const std::vector<BagItem>& chosen) override {
        ask_([&] { PetController::getInstance().c10705(idsOf(chosen)); });
    }
    const AskOnce ask_{*this};
};

// PetAttrUI and PetGrow create the panels by these names, so a change here must be made there too.
WINDOW("pet.PetSwallow", PetSwallow)
WINDOW("pet.PetFeed", PetFeed)
