// The bag's page of ornaments: the worn ones around the role, and the others, which can be filtered.
#include "controls/BagBox.h"
#include "controls/DropMenu.h"
#include "controls/ItemIcon.h"
#include "core/config/DecorationConfig.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/common/RoleFigure.h"

namespace {

constexpr int kTips = 2005, kResolve = 583, kStrengthen = 584, kDungeons = 516, kPalace = 7;

}  // namespace

class DecorationTab final : public UIer {
public:
    DecorationTab() : UIer("PeiShi.PeiShiJieMian") {
        showRoleFigure(getControl("Panel_RenWu"));
        const Value& filters = DecorationConfig::getBagConditions();
        // Runs before the grid is made, because the grid's data callback reads all three entries
        // of chosen_. What show returns becomes the starting choice, so menu and list begin in
        // agreement.
        for (size_t i = 0; i < std::size(kFilters); ++i) {
            menus_[i] = std::make_unique<DropMenu>(*this, layout(), kFilters[i], *choice_, [this, i](int value) { filter(i, value); });
            chosen_[i] = menus_[i]->show(filters.at(i), DropMenu::LastOf);
        }
        grid_ = getControl("FileNode_GeZi")
                    .make<BaseBagBox>(
                        BagBoxKind{.getAllBagData = [this] { return ornaments_.getBagList(chosen_[0], chosen_[1], chosen_[2]); },
                            .onSelectGrid =
                                [](const BagItem& item) {
                                    ItemTips{.bid = item.bid, .item = item, .uiId = kTips, .custom = {.compare = true}}.show();
                                },
                            .setCreatingItemIcon = [this](ItemIcon& icon,
                                                       const BagItem& item) { icon.setBadEquip(ornaments_.isHeightScore(item)); },
                            .isMarked = [this](const BagItem& item) { return ornaments_.fillsPlace(item); },
                            .cells = DecorationConfig::getOptsByKey("max_num").toInt()});
        setControlOpen("Button_YiJianFenJie", kResolve);
        setControlOpen("Button_PeiShiQiangHua", kStrengthen);
        setControlTouch("Button_HuoDePeiShi", [] { UIManager::loadUILayer(kDungeons, Tag{1, kPalace}); });
        // Events whose id is not kRed pass by without touching the page.
        const Refresh changed(*this, [this] { show(); });
        on(EVENT_MAINUI_RED_TIPS, [changed](const MainUIRedTips& tips) {
            if (tips.id == DecorationController::kRed) changed();
        });
        on(EVENT_ROLE_ASSETS_CHANGE, &DecorationTab::showOrigin);
        // The events report only later changes, so both parts are drawn once by hand here.
        showOrigin();
        show();
    }

private:
    // The new value must be stored before the refresh, because the grid reads chosen_ when it asks
    // for its items. The list goes back to its top so that a shorter result isn't entered halfway
    // down.
    void filter(size_t at, int value) {
        chosen_[at] = value;
        grid_->getControl<ListView>("ListView_YouBian").jumpToPercent(0);
        grid_->refresh();
    }

    void showOrigin() { setText("Text_ShuLiang", std::to_string(RoleController::getInstance().roleAssetsVo.void_origin)); }
    void show() {
        // Places count from 1 up to and including kPlaces, and the number is part of the control's
        // name: place 3 is Image_BuWei3.
        for (int pos = 1; pos <= DecorationController::kPlaces; ++pos) {
            Node& slot = getControl(fmt::format("Image_BuWei{}", pos));
            // A place without an ornament must lose its former icon, or one that was taken off
            // would still seem to be worn.
            if (const BagItem* worn = ornaments_.getWearDataByPos(pos)) ItemIcon::in(slot, *worn).setItemTipEx(kTips, *worn);
            else if (Node* icon = slot.child<ItemIcon>("ButtonFrame")) icon->removeFromParent();
        }
        grid_->refresh();
        setText("Text_KePeiJieShu", fill(Language::get("decoration", 1), numToChar(ornaments_.actStage)));
        const auto& due = ornaments_.redPointInfo;
        GM::updateRedPoint(&getControl("Button_YiJianFenJie"), due.resolve);
        // This button's dot has two causes, and either one lights it.
        GM::updateRedPoint(&getControl("Button_PeiShiQiangHua"), due.strengthen || due.stageUp);
    }

    // The order binds three things by index: the menu here, its entry in the configured filters
    // and its value in chosen_. Picking 3 in the second menu calls filter(1, 3), and the list
    // becomes getBagList(chosen_[0], 3, chosen_[2]). Moving a row would filter by the wrong
    // property.
    static constexpr DropMenu::Names kFilters[] = {{"Image_DiBan1", "Text_JieShu", "Button_JieShu", "Image_bg1", "ListView_JieShu", ""},
        {"Image_DiBan2", "Text_PinZhi", "Button_PinZhi", "Image_bg2", "ListView_PinZhi", ""},
        {"Image_DiBan3", "Text_BuWei", "Button_BuWei", "Image_bg3", "ListView_BuWei", ""}};
    DecorationController& ornaments_ = DecorationController::getInstance();
    // Declared before menus_, which are built with a reference to it, so that it is destroyed
    // after them.
    const std::unique_ptr<Node> choice_ = takeRow("ButtonCell");
    std::unique_ptr<DropMenu> menus_[std::size(kFilters)];
    int chosen_[std::size(kFilters)] = {};  // stage, quality, place; 0: all
    // Set only in the constructor's body, after the menus; filter and show need it.
    BaseBagBox* grid_;
};

WINDOW("bagnew.DecorationTab", DecorationTab)
