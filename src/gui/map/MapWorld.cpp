// The world: the maps along the way to the west, what opens them, and a flight to those that are open.
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "core/system/ShaderManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/MapController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

// Compared with the codes in a map's MapType; a map can carry several of them at once.
constexpr int kUnsafe = 1, kFreePK = 2, kNeutral = 3;  // kinds of maps
constexpr float kScrollPace = 600;  // pixels a second
// The point after 60 keeps the division in floating point: a third of a second, where 20 / 60
// would be 0.
constexpr double kBeforeScroll = 0.5, kBrightening = 20 / 60.;
constexpr Color kDark{55, 55, 55};
constexpr float kHeadBeside = 90, kTipAbove = 55;  // of a map's badge

}  // namespace

// The constructor sets up the whole page: it dresses the map nodes, puts the role's head beside
// the current one and, if a map has newly opened, starts the animation that leads there. The
// references and the row at the end of the class have their values before the constructor's body
// runs, so it may use them.
class MapWorld final : public UIer {
public:
    MapWorld() : UIer("DiTuXiTong.DaDiTu") {
        const int career = RoleController::getInstance().roleBaseVo.career;
        ResPathManager::getRoleHead({.career = career, .isGarden = true, .imageHead = &getControl<Image>("Image_TouXiang")});
        // The tag of an Image directly under Panel_Map is the bid of its map. Other children are
        // decoration to this loop.
        for (const auto& node : map_.children())
            if (auto* map = dynamic_cast<Image*>(node.get())) setOneMapInfo(*map);
        // The current scene may have no node here. Then there is no head, no scrolling and no
        // animation, but the maps can still be touched.
        Node* here = map_.childTagged(SceneController::getInstance().sceneBid);
        if (!here) return;
        scroll_.centerOn(here->position());
        Node& head = getControl("Image_TouXiangDi");
        head.setPosition(badgeOf(*here) + Vec2{kHeadBeside, 0});
        head.setVisible(true);
        unlockAnim(*here);
    }

private:
    // The badge lies inside its map's node, so its origin is converted to the coordinates of map_,
    // in which the head and the tip are placed.
    Vec2 badgeOf(Node& node) { return getControl(node, "Biao").convert({}, map_); }

    void setOneMapInfo(Image& node) {
        const int mapBid = node.tag();
        const Value& map = MapConfig::getMapById(mapBid);
        // Read once, and copied into the touch handler below: a map that opens while this page is
        // up stays locked on it until the page is built anew.
        const bool isLock = MapController::isMapLock(mapBid);
        node.setGrey(isLock);
        getControl(node, "Image_Suo").setVisible(isLock);
        const Value& page = map["taskPageShow"];
        getControl(node, "Image_JingShuDi").setVisible(page.size() >= 2);
        const Value& chapter = ChapterConfig::getChapterInfoByIndex(page.at(0).toInt(), page.at(1).toInt());
        getControl<Image>(node, "Image_JingShu").setPicture(ResPathManager::getChapterIcon(chapter["icon"].text()));
        setText(
            node, "Text_MingZi", ::fill(Language::get("map", 5), map["name"].text(), RoleController::getTextLev(map["lev"].toInt(), true)));
        const auto& kinds = map["MapType"].items();
        for (const auto& [kind, mark] : {std::pair{kNeutral, "Image_ZhongLi"}, {kFreePK, "Image_ZiYouPK"}, {kUnsafe, "Text_FeiAnQuan"}})
            getControl(node, mark).setVisible(std::ranges::any_of(kinds, [kind](const Value& code) { return code.toInt() == kind; }));
        getControl(node, "Button_Click").onTouch([this, &node, isLock](const Touch& touch) { onMapCallBack(node, isLock, touch); });
    }

    // Begin enlarges the map, and whatever ends the touch brings it back to 1. A locked map shows
    // its conditions only while it is held; an open one glows meanwhile.
    void onMapCallBack(Image& node, bool isLock, const Touch& touch) {
        if (touch.phase == Touch::Move) return;
        const bool isPressed = touch.phase == Touch::Begin;
        node.setScale(isPressed ? 1.1f : 1);
        if (isLock) return setUnlockPanelInfo(isPressed ? &node : nullptr);
        if (isPressed) return ShaderManager::glowSprite(&node);
        ShaderManager::normalSprite(&node);
        // A finger that leaves the map before lifting, or a cancelled touch, only restores the
        // look. The map the role stands on is no destination either.
        if (touch.phase == Touch::End && touch.inside && node.tag() != SceneController::getInstance().sceneBid) travel(node.tag());
    }

    // What the role is doing ends first: stop() has to come before flyShoes(), or it would hit the
    // new trip instead of the old path. Closing the window comes last, and nothing here uses the
    // page after it.
    static void travel(int mapBid) {
        if (GetMap()) GetMap()->updateMapPosition();
        if (GetRole()) GetRole()->jumpStop();
        Pathfinding::getInstance().stop(true);
        Pathfinding::getInstance().flyShoes(0, 0, mapBid, Pathfinding::Travel);
        UIManager::closeRunningUILayer("map.MapUI");
    }

    // What a map asks for, over it. Nothing: no longer.
    void setUnlockPanelInfo(const Node* node) {
        Node& panel = getControl("ImageJieSuoTiaoJian");
        panel.setVisible(node);
        if (!node) return;
        const auto locks = MapController::getMapLockInfo(node->tag());
        auto& list = getControl<ListView>("ListView_Tips");
        list.fill(*line_, locks, [this](Node& row, const MapController::Lock& lock) {
            getControl<Image>(row, "ImageYiWanCheng").setPicture(lock.isMet ? "UIImages/common_cbox_gou.png" : "UIImages/common_btn_guan.png");
            auto& text = getControl<Label>(row, "TextYiWanCheng");
            text.setText(lock.text);
            text.setTextColor(lock.isMet ? GREEN : RED);
        });
        // The panel follows the number of conditions: three rows of 30 make a list of 90 and a
        // panel of 160.
        list.setHeight(line_->size().height * static_cast<float>(locks.size()));
        panel.setHeight(list.size().height + 70);
        panel.setPosition(node->position());
    }

    // Leads from here to the map that has just opened, and lights it up.
    void unlockAnim(const Node& here) {
        auto& maps = MapController::getInstance();
        const int newMap = maps.checkCurNewMapUnlock();
        // Only a map further along than the current one is worth leading to. With the role at
        // index 4, a new map at 4 or 3 ends here and is not marked as presented.
        if (!newMap || maps.unlockMapIndex(here.tag()) >= maps.unlockMapIndex(newMap)) return;
        // Marked before the node is looked up, so a map that the layout lacks counts as presented
        // too.
        maps.presented(newMap);
        Node* node = map_.childTagged(newMap);
        if (!node) return Logger::error(fmt::format("地图解锁动画没有Bid:{}的地图UI", newMap));
        // The player must not drag the list while it moves by itself. showTip() allows it again at
        // the end of the sequence.
        scroll_.setScrolls(false);
        for (Node* part : {node, &getControl(*node, "Biao"), &getControl(*node, "Image_JingShuDi")}) part->setCascade(true, true);
        node->setColor(kDark);
        // The time serves both the scrolling and the delay after it, so the map brightens just as
        // it arrives: 900 pixels take 1.5 seconds.
        const double seconds = (node->position() - here.position()).length() / kScrollPace;
        node->run(Act::sequence(Act::delay(kBeforeScroll), Act::call([this, node, seconds] { scroll_.centerOn(node->position(), seconds); }),
            Act::delay(seconds), Act::tintTo(kBrightening, {255, 255, 255}), Act::call([this, node] {
                showTip(badgeOf(*node) + Vec2{0, kTipAbove});
            })));
    }

    void showTip(Vec2 at) {
        Node& tip = getControl("Image_JieSuo");
        tip.setAnchor(0.5f, -0.3f);
        tip.setPosition(at);
        tip.setVisible(true);
        // Up by 5 and down by 5 cancel out, so the endless loop does not drift from its place.
        const auto sway = [](float up) { return Act::ease(Act::moveBy(1, {0, up}), Ease::InOut); };
        tip.run(Act::forever(Act::sequence(sway(5), sway(-5))));
        scroll_.setScrolls(true);
    }

    ListView& scroll_ = getControl<ListView>("ScrollView_DaDiTu");
    Node& map_ = getControl("Panel_Map");
    const std::unique_ptr<Node> line_ = takeRow("Panel_Tips");
};

WINDOW("map.MapWorld", MapWorld)
