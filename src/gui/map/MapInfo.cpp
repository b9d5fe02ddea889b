// What there is to know about the current map, in the panel on the left side of the main screen.
#include "core/config/MapConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/world/SceneController.h"

class MapInfo final : public UIer {
public:
    MapInfo() : UIer("DiTuXiTong.DiTuXinXi") { shownAgain(); }

    void shownAgain() override {  // perhaps on another map
        const Value& map = MapConfig::getMapById(SceneController::getInstance().sceneBid);
        setText("Text_MingZi", map["name"].text());
        getControl<RichText>("Text_ShuoMing").setText(map["desc"].text());
    }
};

WINDOW("map.mapInfo", MapInfo)
