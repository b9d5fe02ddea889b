// The bosses of the festival: where some are left, and on their maps who is there.
#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/FestivalBosses.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "gui/activity/ActivityPage.h"
#include "gui/boss/BossSideList.h"

using namespace GameConfig;

namespace {

FestivalBosses& festival() { return FestivalBosses::getInstance(); }

// AutoBattle::get() is looked up when the callback runs, not when the walk begins, so no pointer
// is kept along the way. If it gives null by then, no hang-up starts.
void walkTo(int map, int x, int y) {
    Pathfinding::getInstance().start({.mapId = map, .x = x, .y = y, .callBack = [] {
                                          if (auto* battle = AutoBattle::get()) battle->startHangUp(HangUpType::Attack);
                                      }});
}

}  // namespace

// An update event rebuilds the list from the boss data in FestivalBosses, while the one-second
// timer touches nothing but the clock text. Both handlers are set before the first show(), which
// simply returns when no data is there yet; the next event then fills the page.
class ActFestivalBoss final : public ActivityPage {
public:
    ActFestivalBoss() : ActivityPage("XianShiHuoDong.XianShiHuoDong6", ActivityIconId::festivalBoss), row_(takeRow("Image_1")) {
        on(EVENT_FESTIVAL_BOSS_UPDATE, &ActFestivalBoss::show);
        every(1, [this](double) { showTime(); });
        show();
    }

private:
    // One row of the page. Bosses that stand on the same map add up in one Ground, so alive and
    // all are sums over them.
    struct Ground {
        int map = 0, alive = 0, all = 0;
        msg::c13661 way = {};  // to the first that lives
    };

    void show() {
        if (!festival()._festivalBoss) return;
        std::map<int, Ground> grounds;
        for (const msg::FestivalBoss& boss : festival()._festivalBoss->list()) {
            // A map without a config row, or one above the role's level, gives no row at all. A
            // map of exactly the role's level stays in.
            const Value& map = MapConfig::getMapById(boss.map_bid());
            if (!map || map["lev"].toInt() > RoleController::getInstance().roleBaseVo.lev) continue;
            Ground& ground = grounds[boss.map_bid()];
            ground.map = boss.map_bid();
            ground.all += boss.xy_list_size();
            for (const msg::BossPoint& point : boss.xy_list()) {
                // The increment does two jobs: it counts every living point, and its old value
                // tells whether this one is the first. With points dead, alive, alive, the dead
                // one is skipped before counting, the second sees 0 and becomes the way, the third
                // sees 1 and is merely counted, so alive ends at 2.
                if (point.is_alive() != 1 || ground.alive++) continue;
                ground.way.set_type(1);
                ground.way.set_map_bid(boss.map_bid());
                ground.way.set_mon_bid(boss.mon_bid());
                ground.way.set_x(point.pos_x());
                ground.way.set_y(point.pos_y());
            }
        }
        // The std::map has sorted the grounds by map id, so the rows come in that order whatever
        // the order of the boss list.
        std::vector<Ground> rows;
        for (const auto& [map, ground] : grounds) rows.push_back(ground);
        getControl<ListView>("ListView_JiangLi")
            .fill(
                *row_, rows,
                [this](Node& row, const Ground& ground) {
                    const Value& map = MapConfig::getMapById(ground.map);
                    setText(row, "Text_MapName", map["name"].text());
                    setText(row, "Text_Lv", std::to_string(map["lev"].toInt()));
                    setText(row, "Text_BossNum", fmt::format("{}/{}", ground.alive, ground.all));
                    auto& button = getControl<Button>(row, "Button_LiJiQianWang_0");
                    button.setEnabled(ground.alive > 0);
                    // The way is copied into the handler, since rows is a local that is gone when
                    // the button is tapped. With nothing alive the way is still blank, which is
                    // why the button is disabled above.
                    setControlTouch(button, [way = ground.way] { go(way); });
                },
                &Ground::map);
        // This text stands in for an empty list: it shows when no boss map passes the level test.
        getControl("Text_DengJiTiShi").setVisible(rows.empty());
        showTime();
    }

    void showTime() {
        if (!festival()._festivalBoss) return;
        const int64_t left = festival()._festivalBoss->next_time() - GM::getCurServerTime();
        // Between the due time and the next update the difference is negative, for example -3, and
        // is shown as 0.
        setText("Text_ShuaXinShiJian", TimeUtils::sec2DayOrHourMinSec(std::max<int64_t>(left, 0)));
    }

    // A walk works within the current map alone, so from elsewhere the way is sent to the server
    // as a request instead. On the right map the open layers are closed first, then the role walks
    // to the point.
    static void go(const msg::c13661& way) {
        const bool isThere = SceneController::getInstance().sceneBid == way.map_bid();
        if (!isThere) return festival().c13661(way);
        UIManager::closeAllRunningUILayer();
        walkTo(way.map_bid(), way.x(), way.y());
    }

    // The template that fill() makes its rows from. It is taken in the initializer list, so it is
    // there when the constructor body calls show().
    const std::unique_ptr<Node> row_;
};

// The side list covers the map the role is on: a line for each boss point, dead or alive, and a
// tap on it walks there. It is rebuilt on the same update event as the page.
class ActBossTips final : public BossSideList {
public:
    ActBossTips() {
        on(EVENT_FESTIVAL_BOSS_UPDATE, &ActBossTips::show);
        show();
    }

private:
    void show() override {
        if (!festival()._festivalBoss) return;
        // Read anew at each rebuild and captured by the lines, so a tap walks on the map the list
        // was made for.
        const int here = SceneController::getInstance().sceneBid;
        std::vector<Line> lines;
        for (const msg::FestivalBoss& boss : festival()._festivalBoss->list()) {
            // A boss without a monster row keeps its line, with an empty name.
            const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(boss.mon_bid());
            // The second value of a line is a time: 0 for a living boss, otherwise the next
            // refresh. That refresh is common to the whole festival, so all dead points show the
            // same one.
            for (const msg::BossPoint& point : boss.xy_list())
                if (boss.map_bid() == here)
                    lines.push_back({row ? row->name : "", point.is_alive() == 1 ? 0 : festival()._festivalBoss->next_time(),
                        [here, x = point.pos_x(), y = point.pos_y()] { walkTo(here, x, y); }});
        }
        showLines(lines);
    }
};

WINDOW("rechargereward.ActFestivalBoss", ActFestivalBoss)
WINDOW("rechargereward.ActBossTips", ActBossTips)
