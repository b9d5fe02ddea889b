// The storage beside the bag: a touch on an item offers to move it to the other side.
#include "controls/BagBox.h"
#include "core/config/GameConfig.h"
#include "ctrl/items/RoleBagController.h"

class StorageBaseTab final : public UIer {
public:
    StorageBaseTab() : UIer("BeiBaoXiTong.CangKu") {
        for (const Side& side : kSides) {
            getControl(getControl(side.panel), "FileNode_GeZi").make<RoleBagBox>(side.bagCode, side.fromUI, 6);
            setControlTouch(getControl(getControl(side.panel), "Button_ZhengLi"), [this, &side] { bag_.c10505({side.bagCode}); });
        }
        const Refresh counts(*this, [this] { showCounts(); });
        on(EVENT_BAG_NETWORK_UPDATE, counts);
        on(EVENT_ROLE_BASE_CHANGE, counts);
        showCounts();
    }

private:
    // The openers whose tips have that one button.
    struct Side {
        const char *panel, *bagCode;
        int fromUI;
    };
    static constexpr Side kSides[] = {
        {"Panel_CangKu", GameConfig::BagCode::Storage, 2001}, {"Panel_BeiBao", GameConfig::BagCode::Bag, 2000}};

    void showCounts() {
        for (const Side& side : kSides)
            setText(getControl(side.panel), "Text_RongLiang",
                fmt::format("{}/{}", bag_.listOf(side.bagCode)->size(), bag_.getBagVolume(side.bagCode)));
    }

    RoleBagController& bag_ = RoleBagController::getInstance();
};

WINDOW("bagnew.StorageBaseTab", StorageBaseTab)
