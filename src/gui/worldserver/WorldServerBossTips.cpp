// What lives on the island that the role is on.
#include "core/config/BossConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/message/Message.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Format.h"
#include "gui/boss/BossSideList.h"

// Lists what lives on the role's present map: the table says what belongs there, the controller
// how many are left and when they return. The same show runs on opening and after both boss
// events, and builds the lines anew each time. Touching a boss sets off towards it, while a
// crystal or monster only answers with a message.
class WorldServerBossTips final : public BossSideList {
public:
    WorldServerBossTips() {
        on(EVENT_WORLDSERVER_BOSS_INFO, &WorldServerBossTips::show);
        on(EVENT_WORLDSERVER_BOSS_UPDATE, &WorldServerBossTips::show);
        show();
    }

private:
    void show() override {
        enum { Crystal = 1, Monster, Boss };
        auto& world = WorldServerController::getInstance();
        const int mapBid = SceneController::getInstance().sceneBid;
        const auto known = world.bossMapInfo.find(mapBid);
        // Without a record for this map the method ends before showLines, so the list stays as it
        // was.
        if (known == world.bossMapInfo.end()) return;
        std::vector<Line> lines;
        const auto addCount = [&lines](const std::string& name, WorldServerController::Count count) {
            lines.push_back({fill("%s：%d", name, count.num), count.cd, [] { Message::showMsg(Language::get("boss", 15)); }, false});
        };
        // An island on another map hands the inner loop an empty list, so only rows of the present
        // map become lines.
        for (const Value& island : GetConfig("kfWorld")["island"].items())
            for (const Value& row : island["mapBid"].toInt() == mapBid ? island["list"].items() : std::vector<Value>()) {
                const int bid = row["bid"].toInt(), type = row["type"].toInt();
                const auto* elem = ObjectsConfig::getConfigByBid<ElemRow>(bid);
                const auto* mon = ObjectsConfig::getConfigByBid<MonsterRow>(bid);
                // The type decides which of the two lookups counts, and a row whose object is not
                // found there is left out. A bid without a count yet gets an empty one from the
                // brackets.
                if (type == Crystal && elem) addCount(elem->name, known->second.elem[bid]);
                else if (type == Monster && mon) addCount(mon->name, known->second.mon[bid]);
                else if (type == Boss && mon)
                    lines.push_back({BossConfig::getName(bid), world._bossList.get(bid).isAlive ? 0 : world._bossList.get(bid).cd,
                        [bid, &world] { world.goToBoss(bid); }});
            }
        showLines(lines);
    }
};

WINDOW("worldserver.WorldServerBossTips", WorldServerBossTips)
