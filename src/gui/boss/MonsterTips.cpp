// Tells about a kind of monster, and leads to it. A touch beside it closes it.
#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/ResPathManager.h"

// Looks the monster up by its id and shows its picture, name, level and the map where it is found.
// An id without a configured monster yields no window. The button hands the monster to the general
// link handling, which finds the way.
class MonsterTips final : public UIer {
public:
    static std::unique_ptr<UIer> make(const Args& args) {
        const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(args.get<int>());
        return monster ? std::make_unique<MonsterTips>(*monster) : nullptr;
    }
    explicit MonsterTips(const MonsterRow& monster) : UIer("DaBaoXiTong.GuaiWuTiShi") {
        setDialog(0);
        getControl<Image>("Image_Guai").setPicture(ResPathManager::getMonIcon(monster.bid));
        setText("Text_Ming", monster.name);
        setText("Text_DengJi", fmt::format("等级：{}级", monster.lev));
        // The map is the first number of the monster's position. Without a valid map the text
        // stays empty and the button is hidden, as there is nowhere to lead.
        const Value& map = MapConfig::getMapById(GetConfig("monPos")[monster.bid]["pos"].at(0).toInt());
        setText("Text_DiTu", map ? fmt::format("出没：{}", map["name"].text()) : "");
        getControl("Button_QianWang").setVisible(static_cast<bool>(map));
        setControlTouch("Button_QianWang", [bid = monster.bid] {
            GameLinkUtil::link(Value::map({{"type", GameConfig::ObjectType::MONSTER}, {"bid", bid}}));
        });
    }
};

WINDOW("boss.MonsterTips", MonsterTips)
