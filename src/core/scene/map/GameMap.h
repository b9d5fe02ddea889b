// One map of the running scene: its picture, layers, grids, camera and decorations, the touches on it, and the
// selection. The walk grid is the map's own copy: changes end with the visit.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/config/MapConfig.h"
#include "core/figure/SceneObject.h"
#include "core/scene/map/AStarFindPath.h"
#include "core/system/Listening.h"
#include "engine/node/Node.h"

class GameMap final : public Listening<Node> {
public:
    enum LayerLevel { EFFECT = 1, ELEMENT = 2, ELEMENT_FRONT = 3, HURT = 4, PARTICLE = 5 };

    // The map lies nearer to the eye than the main screen, and so looks larger, from the middle of the screen on.
    static float cameraScale();

    GameMap(int mapId, const MapData& data);
    void initMapData(int mapId, const MapData& data);  // another map with the same picture
    int mapId() const { return mapId_; }
    int getType() const { return type_; }
    int getHangUp() const { return hangUp_; }
    bool canHangUp() const;
    Size mapSize() const { return bgSize_; }  // pixels

    // --- Grids
    AStarFindPath& aStart() { return aStart_; }
    bool isCanMove(Cell cell) const { return aStart_.isCanMove(cell); }
    bool isInside(Cell cell) const { return cell.x >= 0 && cell.y >= 0 && cell.x < aStart_.width() && cell.y < aStart_.height(); }
    bool isSafeArea(Cell cell) const;
    Cell findCanMovePoint(Cell start, Cell end) const;
    Cell getEndPointByDir(Cell start, int direction) const;

    // --- Layers. Without an order a child lies by its height on the map.
    static int getZOrder(float y, bool isUnder = false) { return static_cast<int>(isUnder ? -y : -y / 10); }
    void addElement(std::unique_ptr<Node> node);
    void addElement(std::unique_ptr<Node> node, int z);
    void addEffect(std::unique_ptr<Node> node);
    void addEffect(std::unique_ptr<Node> node, int z);
    void addElementFront(std::unique_ptr<Node> node);
    void addHurtText(std::unique_ptr<Node> node);
    void addParticle(std::unique_ptr<Node> node);

    // --- Camera
    void updateBornPos(Cell cell);
    void addRole(std::unique_ptr<Node> role, Cell cell);
    void updateMapPosition(float deadZone = -1);  // below 0: snaps to the role
    void mapMoveTo(Vec2 point, int milliseconds);
    void stopMapMove();
    Vec2 getMapMovePos(Vec2 point) const;
    void mapQuake(float offset);
    void mapScale();
    void refresh();
    void refreshDecorate();
    bool startUpdateMap = false;
    bool isResetToCenter = false;

    // --- Touch and selection
    SceneObject* getSelected() const { return selectTarget_.get(); }
    void showSelected(SceneObject* figure);
    void hideSelected(const SceneObject& figure);
    void checkSelectIsNpc();
    void showTouchGroundEffect(Cell cell);
    static Vec2 cameraPoint(Vec2 screenPoint);  // where a screen point lies under the map's camera
    bool contains(Vec2) const override { return true; }  // takes every touch that no window has taken

    void dispose();

protected:
    void touched(const Touch& touch) override;
    void step(double elapsed) override;

private:
    struct State;  // MapState.h
    Node& layer(LayerLevel level);
    Vec2 inEdges(Vec2 position) const;
    void place(Vec2 position);
    void endZoom();
    void refreshGround();

    void tapped(Vec2 screenPoint);
    void walkTo(Cell cell);
    bool pickAt(Vec2 point);
    bool pick(SceneObject& figure);
    void showRing(int effectId, bool follows);
    void updateRing();
    void updateSelectObject();

    int mapId_ = 0, type_ = 0, hangUp_ = 0;
    Size bgSize_;
    AStarFindPath aStart_;
    std::vector<uint8_t> safe_;
    Weak<SceneObject> selectTarget_;
    std::shared_ptr<State> state_;
};

GameMap* GetMap();  // nothing while no map exists
