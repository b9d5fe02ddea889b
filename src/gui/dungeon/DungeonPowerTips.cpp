// Warns a role that is too weak for a dungeon, and lets it go on all the same:
//
//     UIManager::loadUILayer(352, dungBid, floor, std::function<void()>(enter));
#include "core/config/DungConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"

class DungeonPowerTips final : public UIer {
public:
    explicit DungeonPowerTips(const Args& args) : UIer("FuBenXiTong.ZhanLiTiShi") {
        constexpr int kPower = 205;  // a window
        const Value& dungeon = DungConfig::getDataByBid(args.get<int>());
        const int floor = args.get<int>(1);
        setLayerType(LT_DIALOG);
        setText("Text_FuBen", DungConfig::getFloorName(dungeon, floor));
        setText("Text_TuiJian", DungConfig::getDungChallengeTipsConf(dungeon["dekaronId"].toInt(), floor)["power"].toText());
        setText("Text_ZhanLi", std::to_string(RoleController::getInstance().roleInfoVo.power));
        setControlOpen("Button_TiSheng", kPower);
        setControlTouch("Button_TiaoZhan", [this, enter = args.get<std::function<void()>>(2)] {
            close();
            if (enter) enter();
        });
    }
};

WINDOW("dungeon.DungeonPowerTips", DungeonPowerTips)
