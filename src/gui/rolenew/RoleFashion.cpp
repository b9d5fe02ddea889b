// The fashion page of the role window: the types, and below them the fashions of the chosen one.
#include "controls/Tabber.h"
#include "core/config/RoleFashionConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "gui/rolenew/RoleFashionTab.h"

class RoleFashion final : public UIer {
public:
    // The second argument may be a fashion item, which is shown first.
    explicit RoleFashion(const Args& args) : UIer("JueSeXiTong.ShiZhuangYe"), item_(args.get<int>(1)) {
        // Buttons are numbered from 1 and the tabs from 0, so Button_LeiXing1 is tab 0.
        for (int index = 1; index <= RoleFashionTab::FashionTypes; ++index) types_.addBtn(button(index));
        types_.focusOn(typeOfItem());
        showRedPoints();
        on(EVENT_BAG_FASHION_UPDATE, &RoleFashion::showRedPoints);
    }

private:
    Node& button(int index) { return getControl(fmt::format("Button_LeiXing{}", index)); }

    // The tab of the item's fashion, counted from 0: type 142 gives 2, which is Button_LeiXing3.
    // Without a fashion it looks for type 0, which isn't in the list, and so falls back to the
    // first tab.
    int typeOfItem() const {
        const FashionRow* fashion = RoleFashionConfig::getFashionByItem(item_);
        const auto type = std::ranges::find(RoleFashionTab::FashionType, fashion ? fashion->type : 0);
        return type == std::end(RoleFashionTab::FashionType) ? 0 : static_cast<int>(type - std::begin(RoleFashionTab::FashionType));
    }
    void showType(int type) {
        // The page is built once and then reused. It counts types from 1, hence the + 1. item_
        // goes to the constructor alone, so it has no say once another type is chosen.
        if (tab_) return tab_->resetFishionType(type + 1);
        tab_ = getControl("Panel_Ye").add(std::make_unique<RoleFashionTab>(type + 1, item_));
    }
    void showRedPoints() {
        for (int index = 1; index <= RoleFashionTab::FashionTypes; ++index)
            GM::updateRedPoint(&button(index), RoleController::getInstance().getFashionRedPoint(RoleFashionTab::FashionType[index - 1]));
    }

    const int item_;
    // Null until the first showType. Panel_Ye owns the page; this merely points to it.
    RoleFashionTab* tab_ = nullptr;
    Tabber types_{this, &RoleFashion::showType};
};

WINDOW("rolenew.RoleFashion", RoleFashion)
