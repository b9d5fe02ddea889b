// What the role may need, what it is for, and where to get it.
#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/config/StrongConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/RoleController.h"

class PowerResource final : public UIer {
public:
    PowerResource() : UIer("ZhanLiXiTong.ZiYuan") {
        constexpr int kUi = 205;
        const auto row = takeRow("Panel_Hang");
        getControl<ListView>("ListView_ZiYuan").fill(*row, StrongConfig::getAssets(RoleController::getInstance().roleBaseVo.lev), [this](Node& entry, const Value& asset) {
            ItemIcon::in(getControl(entry, "Slot_Item"), asset["bid"].toInt()).setItemTipEx(kUi);
            setText(entry, "Text_Name", asset["name"].text());
            const ItemInfoVo* item = ItemConfig::getItemByBid(asset["bid"].toInt());
            setText(entry, "Text_Desc", asset["desc"].text().empty() && item ? item->descTop : asset["desc"].text());
            setText(entry, "Text_Desc2", "获取：" + asset["desc2"].text());
            getControl(entry, "Text_Desc2").setVisible(!asset["desc2"].text().empty());
        });
    }
};

WINDOW("power.PowerResource", PowerResource)
