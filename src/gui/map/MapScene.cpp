// One map: where the role is and goes, portals, people, bosses, and the points where beasts are worth a long fight.
#include <set>

#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/Role.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/scene/map/Maper.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/story/TaskLogic.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/MapController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

constexpr const char *kPortal = "UIImages/ditu_icon_chuansong.png", *kNpc = "UIImages/ditu_icon_lv.png",
                     *kTaskNpc = "UIImages/ditu_icon_lan.png", *kBoss = "UIImages/ditu_icon_lingxing.png",
                     *kMonster = "UIImages/ditu_icon_hong.png", *kSlain = "UIImages/ditu_tubiao_yijisha.png",
                     *kStep = "UIImages/ditu_icon_lv_xiao.png", *kTarget = "UIImages/ditu_icon_mudidi.png";
constexpr size_t kEveryStep = 5;  // of the way has a dot
constexpr double kFollow = 0.05;
constexpr float kLine = 28, kLowest = 20, kBeside = 15;  // of the card about a point
constexpr Color kOutline{12, 59, 71};

// Quests overrule the row: a positive count shows the object, a negative one hides it, and at 0
// the row decides.
bool showsOnMap(bool byRow, int byQuests) { return byQuests > 0 || (byQuests == 0 && byRow); }

// The map's picture covers the view: as high at least, or else as wide.
Size fitted(Size picture, Size view) {
    // Height is tested first, and width only if the height suffices. A picture of 800 by 200 in a
    // view of 600 by 400 grows twofold to 1600 by 400; one of 500 by 500 grows to 600 by 600. It
    // is never made smaller.
    const float scale = view.height > picture.height ? view.height / picture.height
        : view.width > picture.width                 ? view.width / picture.width
                                                     : 1;
    return {picture.width * scale, picture.height * scale};
}

void closeWindow() { UIManager::closeRunningUILayer("map.MapUI"); }
// Touches no window, because goAndFight hands it on as the callback for the arrival and closes the
// window long before that.
void fightHere() { HangUpController::getInstance().startHangUp(HangUpType::Attack); }

}  // namespace

// The window can show any map, but following the role, drawing its way and moving by touch need
// the map where the role is; isHere decides that. The list and the map meet in onPointClickUp,
// which places the card and the aim for a chosen row, and goAndFight reads the chosen row back
// from the tabber.
class MapScene final : public UIer {
public:
    explicit MapScene(const Args& args) : UIer("DiTuXiTong.XiaoDiTu"), layer_(layerOf(args)) {
        if (!conf_) Logger::error(fmt::format("没有{}的地图配置", mapBid_));
        // conf_ and data_ are set by their initializers before this body runs. Without either
        // there is nothing to draw, and nothing below may run.
        if (!conf_ || !data_) {
            close();
            return;
        }
        // The card was placed for the part of the map then in view, so scrolling away drops the
        // choice.
        scroll_.onScroll([this] {
            if (scroll_.isScrolling() && card_.isVisible()) unselect();
        });
        setControlTouch("ButtonQianWangGuaJi", &MapScene::goAndFight);
        setHangUpPoint();
        setMap();
        // Comes after the list is filled and the map set up, as the card needs the scale that
        // setMap works out. Points count from 1; for 0 the subtraction wraps round to the largest
        // index, which no row has.
        if (Node* cell = points_.item(static_cast<size_t>(layer_.hangupPoint) - 1)) {
            tabber_.focusOn(*cell);
            points_.showItem(static_cast<size_t>(layer_.hangupPoint) - 1);
        }
        // On a map where the role is not, the window stays a picture with its list: no way, no
        // following, no moving by touch.
        if (!isHere()) return;
        drawPath(MapController::getInstance().getFindPath());
        on(EVENT_ROLE_MOVE, [this] {
            // Move events come repeatedly, and the check keeps a second timer from being started
            // beside the first.
            if (!follows_) follows_ = every(kFollow, [this](double) { updateRolePos(); });
        });
        on(EVENT_ROLE_MOVE_END, [this] {
            TimerTool::remove(follows_);
            // One last update, since the role may have gone on after the timer's last tick; the
            // empty path then clears the dots.
            updateRolePos();
            drawPath({});
        });
        map_.onTouch([this](const Touch& touch) {
            if (touch.phase == Touch::End && touch.inside) moveTo(posToGrid(map_.fromScreen(touch.point)));
        });
    }

private:
    // Others may name a hang-up point alone.
    static MapLayer layerOf(const Args& args) {
        const auto* place = args.find<MapConfig::HangupPlace>(1);
        return place ? MapLayer{place->mapId, place->position} : args.get<MapLayer>(1);
    }

    // Also vouches for GetRole() and GetMap(), so code behind this check uses them without testing
    // again.
    bool isHere() const { return mapBid_ == SceneController::getInstance().sceneBid && GetRole() && GetMap(); }

    Vec2 gridToPos(Cell cell) const {
        const Vec2 at = MapPoint::getPixelPoint(cell);
        // Scaled from the map's pixels to the picture's and cut down to whole units. It is right
        // only once setMap has filled scale_, and so is posToGrid, which divides by it.
        return {std::floor(at.x * scale_.x), std::floor(at.y * scale_.y)};
    }
    Cell posToGrid(Vec2 at) const { return MapPoint::getGridPoint({at.x / scale_.x, at.y / scale_.y}); }

    // --- The list of points
    void setHangUpPoint() {
        std::vector<Value> rows;
        // Keeps the order of the configuration, on which the index taken from layer_.hangupPoint
        // depends.
        for (const Value& id : conf_["hangupPoint"].items()) rows.push_back(MapConfig::getHangUpPointConf(id.toInt()));
        points_.fill(*row_, rows, [this](Node& row, const Value& point) {
            auto& name = getControl<Label>(row, "Text_MingZi");
            name.setText(point["name"].text());
            name.setTextColor(ColorMap::map(point["quality"].toInt()));
            const Value& lev = point["lev"];
            setText(row, "Text_DengJi",
                lev.size() > 1 ? fill("LV.%d-%d", lev.at(0).toInt(), lev.at(1).toInt()) : fill("LV.%d", lev.at(0).toInt()));
            Node& flies = getControl(row, "Button_FeiXie");
            // Up 3, down 3, and the same again after a pause of 2 seconds. The moves add up to
            // zero, so the button does not drift however long this repeats.
            const auto hop = [](float up) { return Act::ease(Act::moveBy(0.5, {0, up}), Ease::Out, 1); };
            flies.run(Act::forever(Act::sequence(Act::delay(2), hop(3), hop(-3), hop(3), hop(-3))));
            // The place is taken by value, since the tap comes long after this fill has ended. The
            // fight starts and the window closes only when the flight reports back.
            setControlTouch(flies, [this, at = placeOf(point)] {
                Pathfinding::getInstance().flyShoes(at.x, at.y, mapBid_, Pathfinding::Shoes, [] {
                    fightHere();
                    closeWindow();
                });
            });
            // onPointClickUp and goAndFight get their point from this data and not from the
            // position in the list.
            row.setData(point);
            tabber_.addBtn(row);
        });
    }
    static Cell placeOf(const Value& point) { return {point["position"].at(0).toInt(), point["position"].at(1).toInt()}; }

    void onPointClickUp(Node& row) {
        const Value& point = *row.data<Value>();
        // Filled first, because this also sets the size of the card, which the placing below
        // reckons with.
        showCard(point);
        const Vec2 at = gridToPos(placeOf(point));
        scroll_.centerOn(at);
        aim_.setPosition(at);
        // The card stands beside the point, and on what shows of the map.
        const auto beside = [](float at, float middle, float end) {
            // Gives the anchor and the gap for one axis. With a view of 400 on a map of 1000, a
            // point at 100 gets its card 15 beyond it, one at 900 gets it 15 before it, and one at
            // 500 has the card begin at the point itself.
            return at < middle ? std::pair{0.f, kBeside} : at > end - middle ? std::pair{1.f, -kBeside} : std::pair{0.f, 0.f};
        };
        const auto [anchorX, right] = beside(at.x, scroll_.size().width / 2, map_.size().width);
        const auto [anchorY, up] = beside(at.y, scroll_.size().height / 2, map_.size().height);
        card_.setAnchor(anchorX, anchorY);
        // The lower edge of what is seen once the map is centred on the point. With a view of 400
        // on a map of 1000 and the point at 900, bottom is 600 and not 700, as the map ends there.
        const float view = scroll_.size().height, bottom = std::clamp(at.y - view / 2, 0.f, std::max(map_.size().height - view, 0.f)),
                    lowest = bottom + card_.size().height * anchorY;
        // Keeps the whole card in view: 200 high with anchor 1 and bottom 600, its y may lie
        // between 800 and 1000. The inner maximum is needed because std::clamp demands an upper
        // bound not below the lower one, even for a card taller than the view.
        card_.setPosition(at.x + right, std::clamp(at.y + up, lowest, lowest + std::max(view - card_.size().height, 0.f)));
        card_.setVisible(true);
        aim_.setVisible(true);
    }

    // From the bottom: what the beasts give, and above that what they ask for.
    void showCard(const Value& point) {
        const auto& role = RoleController::getInstance();
        const auto asks = [this](const char* text, int64_t needed, int64_t own) {
            auto& label = getControl<Label>(text);
            label.setText(std::to_string(needed));
            // Having exactly what is needed counts as enough and shows green.
            label.setTextColor(own < needed ? RED : GREEN);
        };
        asks("Text_DengJiShu", point["lev"].at(0).toInt(), role.roleBaseVo.lev);
        asks("Text_FangYuShu", point["def"].toInt64(), role.roleInfoVo.def);

        float lines = 0;
        // Places a name and its value, the control with "Shu" added, on the next free line. A
        // hidden line does not raise the count, so the next one takes its place and no gap is
        // left.
        const auto line = [&](const std::string& name, bool shown, const std::string& value, const std::string& label = "") {
            for (const std::string& text : {name, name + "Shu"}) {
                getControl(text).setVisible(shown);
                getControl(text).setY(kLowest + kLine * lines);
            }
            setText(name + "Shu", value);
            if (!label.empty()) setText(name, label);
            lines += shown;
        };
        line("Text_JingYan", point["exp"].toInt64() != 0, fill(Language::get("map", 2), getShortNum(point["exp"].toInt64(), true)));
        line("Text_TaoZhuangShi", point["suitPieces"].toInt() != 0, fill(Language::get("map", 9), point["suitPieces"].toInt()));
        for (const auto& [name, key, label] :
            {std::tuple{"Text_ChengZhuang", "orange", 7}, {"Text_ZiZhuang", "purple", 4}, {"Text_LanZhuang", "blue", 3}}) {
            const Value& pair = point[key];
            line(name, !pair.empty(), fill(Language::get("map", 1), pair.at(1).toInt()),
                fill(Language::get("map", label), numToChar(pair.at(0).toInt64())));
        }
        // The upper part sits on top of the lines in use. With three of them top is 104, the
        // defence stands at 130, the level at 170, and the card is 200 high.
        const float top = kLowest + kLine * lines;
        getControl("DiWen").setY(top + 46);
        for (const char* text : {"Text_FangYu", "Text_FangYuShu"}) getControl(text).setY(top + 26);
        for (const char* text : {"Text_DengJi", "Text_DengJiShu"}) getControl(text).setY(top + 66);
        // Widens with the experience text, but is never under 225.
        card_.setSize(std::max(225.f, 148 + getControl("Text_JingYanShu").size().width), 116 + kLine * lines);
    }

    void unselect() {
        card_.setVisible(false);
        aim_.setVisible(false);
        // Clears the choice too, without which goAndFight would still set out for a point whose
        // card is gone.
        tabber_.clearFocus();
    }

    void goAndFight() {
        if (!tabber_.curBtn()) return;
        const Cell at = placeOf(*tabber_.curBtn()->data<Value>());
        // Hang-up is stopped before the walk begins and starts anew on arrival, through fightHere.
        HangUpController::getInstance().stopHangUp("地图点击寻路取消挂机");
        Pathfinding::getInstance().start({.mapId = mapBid_, .x = at.x, .y = at.y, .callBack = fightHere, .canFly = true});
        closeWindow();
    }

    // --- The map and its marks
    void setMap() {
        setText(getControl("Image_MingZiDiWen"), "Text_MingZi", strVertical(conf_["name"].text()));
        showSmallMap(map_, *data_, static_cast<int>(scroll_.size().width));
        // The order matters from here on: the picture gets its size, the scroll area follows it,
        // and scale_ comes from the final size. A picture 1000 wide for a map of 4000 pixels gives
        // 0.25. Only then can marks be placed.
        map_.setSize(fitted(map_.size(), scroll_.size()));
        scroll_.setContentSize(map_.size());
        scale_ = {map_.size().width / static_cast<float>(data_->pixelW), map_.size().height / static_cast<float>(data_->pixelH)};
        setMapObj();
        updateRolePos();
        if (isHere()) scroll_.centerOn(gridToPos(GetRole()->getGridPos()));
    }

    void setMapObj() {
        std::vector<MapMark> marks;
        const auto add = [&marks](int type, const MapPlace& at) { marks.push_back({.type = type, .bid = at.bid, .cell = {at.x, at.y}}); };
        for (const Value& id : conf_["hangupPoint"].items()) marks.push_back({.type = MapShowType::hangUpPoint, .bid = id.toInt()});
        for (const MapPlace& at : data_->elems)
            if (const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(at.bid); row && row->type == ElemType::Passageway)
                add(MapShowType::elem, at);
        for (const MapPlace& at : data_->npcs) add(MapShowType::npc, at);
        // A boss that the data lists at several places is marked once, at the first of them;
        // ordinary monsters of the data get no mark.
        std::set<int> bosses;
        for (const MapPlace& at : data_->mons)
            if (const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(at.bid);
                row && GM::isBossMonster(row->type) && bosses.insert(at.bid).second)
                add(MapShowType::mon, at);
        addMapObj(marks);
        // These marks come from the scene the role is in, so they would be wrong on the picture of
        // another map.
        if (isHere()) addMapObj(MapController::sceneMarks());
    }

    void addMapObj(const std::vector<MapMark>& marks) {
        for (const MapMark& mark : marks) switch (mark.type) {
                // This kind of mark carries no cell; the place is read from the point's own
                // configuration.
                case MapShowType::hangUpPoint: showPoint(MapConfig::getHangUpPointConf(mark.bid)); break;
                case MapShowType::elem: showElem(mark); break;
                case MapShowType::npc: showNpc(mark); break;
                case MapShowType::mon: showMonster(mark); break;
                case MapShowType::custom: write(mark.text, 20, WHITE, gridToPos(mark.cell)); break;
                default: break;
            }
    }

    void showPoint(const Value& point) {
        const Cell at = placeOf(point);
        write(point["name"].text(), 18, ColorMap::map(point["quality"].toInt()), gridToPos({at.x, at.y + 3}));
    }
    void showElem(const MapMark& mark) {
        const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(mark.bid);
        // A mark that says isShow is drawn whatever row and quests say. Without a row nothing is
        // drawn.
        if (!row || !(mark.isShow || showsOnMap(row->isShow, elems_.of(mark.bid)))) return;
        const bool isPortal = row->type == ElemType::Passageway;
        put(!mark.res.empty() ? mark.res : isPortal ? kPortal : kNpc, mark.cell);
        if (isPortal) write(row->name, 16, YEYYLOW, gridToPos(mark.cell) - Vec2{0, 24});
    }
    void showNpc(const MapMark& mark) {
        const auto* row = ObjectsConfig::getConfigByBid<NpcRow>(mark.bid);
        if (row && showsOnMap(row->isShow, npcs_.of(mark.bid)))
            put(TaskLogic::getTasksByNpcBid(mark.bid).empty() ? kNpc : kTaskNpc, mark.cell);
    }
    void showMonster(const MapMark& mark) {
        const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(mark.bid);
        if (!row) return;
        const bool isBoss = GM::isBossMonster(row->type);
        put(isBoss ? kBoss : kMonster, mark.cell);
        // Put on top of the boss's own mark, two cells off, while the time of its return still
        // lies ahead of the server's clock.
        if (isBoss && Hooks::bossReviveTime(mark.bid) > GM::getCurServerTime()) put(kSlain, {mark.cell.x, mark.cell.y + 2});
    }

    Image* put(std::string_view picture, Cell at) {
        auto* image = map_.make<Image>(picture);
        image->setPosition(gridToPos(at));
        return image;
    }
    void write(std::string_view text, int size, Color color, Vec2 at) {
        map_.add(GM::createLabel(text, size, color, true, kOutline))->setPosition(at);
    }

    // --- The role and its way
    void updateRolePos() {
        Node& role = getControl("Image_Role");
        role.setVisible(isHere());  // it may leave while the window is open
        if (!isHere()) return;
        role.setPosition(gridToPos(GetRole()->getGridPos()));
        // One direction is an eighth of a turn, and the 90 fits the picture to it: direction 0 is
        // turned by 90 degrees, direction 2 by 180.
        role.setRotation(45.f * static_cast<float>(GetRole()->getDirection()) + 90);
    }

    void moveTo(Cell cell) {
        // Checked anew for each tap, since the role may have left the map while the window was
        // open.
        if (!isHere() || GetRole()->isTaunt()) return;
        Pathfinding::getInstance().stop();
        // The role is sent to the cell that was tapped. What follows only finds the way to be
        // drawn.
        GetRole()->targetMove({.pos = cell});
        const Cell from = GetRole()->getGridPos();
        if (!GetMap()->isCanMove(cell)) {
            // A blocked cell is replaced by one that can be reached, and the way leads there. If
            // the search gives back the same cell there is no way to show, and the old dots stay.
            const Cell nearest = GetMap()->findCanMovePoint(from, cell);
            if (nearest == cell) return;
            cell = nearest;
        }
        // Kept in the controller and not in the window, so that a window opened during the walk
        // can draw it in its constructor.
        MapController::getInstance().setFindPath(GetMap()->aStart().findWay(from, cell));
        drawPath(MapController::getInstance().getFindPath());
    }

    void drawPath(const std::vector<Cell>& path) {
        // The list is emptied before the dots are removed, and each is checked because it is held
        // only weakly. An empty path therefore just clears the map.
        for (const Weak<Image>& dot : std::exchange(pathPointList_, {}))
            if (dot) dot->removeFromParent();
        for (size_t i = 1; i <= path.size(); ++i) {
            const bool isEnd = i == path.size();
            // Counts from 1, so a way of 12 cells has dots at 1, 5 and 10 and the target at 12. A
            // way of one cell has the target alone.
            if (i != 1 && !isEnd && i % kEveryStep) continue;
            pathPointList_.push_back(put(isEnd ? kTarget : kStep, path[i - 1]));
            // The target stands on its cell with the middle of its lower edge; the dots keep their
            // usual anchor.
            if (isEnd) pathPointList_.back()->setAnchor(0.5, 0);
        }
    }

    const MapLayer layer_;
    // Members are initialized in the order of their declaration, and each of layer_, mapBid_,
    // conf_ and data_ is used by one after it, so they must not be reordered. A map id of 0 stands
    // for the current map.
    const int mapBid_ = layer_.mapid ? layer_.mapid : SceneController::getInstance().sceneBid;
    const Value& conf_ = MapConfig::getMapById(mapBid_);
    const MapData* const data_ = MapConfig::getMapGridDataById(mapBid_);
    const TaskLogic::Display elems_ = TaskLogic::getDisplayElem(), npcs_ = TaskLogic::getDisplayNpc();
    // The pattern that setHangUpPoint fills the list from, one copy for each point.
    const std::unique_ptr<Node> row_ = takeRow("Button_ShuaGuaiDian");
    ListView &scroll_ = getControl<ListView>("ScrollView_DiTu"), &points_ = getControl<ListView>("ListView_ShuaGuaiDian");
    Image& map_ = getControl<Image>("Image_Map");
    Node &card_ = getControl("ShuaGuaiDianXinXi"), &aim_ = getControl("Image_Mon");
    Tabber tabber_{this, &MapScene::onPointClickUp};
    Vec2 scale_;  // from the map's pixels to the picture's
    std::vector<Weak<Image>> pathPointList_;
    Timer follows_;
};

WINDOW("map.MapScene", MapScene)
