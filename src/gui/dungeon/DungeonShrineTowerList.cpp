// The towers that the role may put up where it has touched a place for one in the shrine. Args: that element's id.
#include "core/config/ObjectsConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"

// Makes a button for each tower in the misc config; a touch sends the tower together with the
// place and closes the window.
class DungeonShrineTowerList final : public UIer {
public:
    explicit DungeonShrineTowerList(const Args& args) : UIer("FuBenXiTong.XianTa"), row_(takeRow("Button_Ta")) {
        setDialog(0);
        DungController::closeWithRun(this);
        // place is read from the args once and then copied into each button's handler, as the
        // handlers run after the constructor has ended.
        getControl<ListView>("List_Ta").fill(
            *row_, GetConfig("misc")["hall_tower"].items(), [this, place = args.get<int>()](Node& button, const Value& tower) {
                const int bid = tower.toInt();
                // Null if the config has no monster of that id: the name stays empty, but the
                // button still sends the id.
                const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(bid);
                getControl<Image>(button, "Image_Ta").setPicture(::fill("UIImages/fuben_tubiao_xianta%d.png", bid));
                setText(button, "Text_Ta", monster ? monster->name : "");
                setControlTouch(button, [this, bid, place] {
                    DungController::getInstance().c11165(DungController::PlaceTower, bid, place);
                    close();
                });
            });
    }

private:
    // Owns the row that takeRow() hands out, for as long as the window lives.
    std::unique_ptr<Node> row_;
};

WINDOW("dungeon.DungeonShrineTowerList", DungeonShrineTowerList)
