// The scene in which the game is played: the map under its camera, the main screen above it.
#pragma once

#include "core/pop/MainUI.h"
#include "core/scene/map/GameMap.h"
#include "core/system/Listening.h"

class MainScene final : public Listening<Node> {
public:
    MainScene();
    ~MainScene() override;

    bool isInited() const { return isInited_; }              // the map of the current scene stands
    bool isLoadedMainUI() const { return isLoadedMainUI_; }
    bool isLoading() const;
    void initControllers();
    void requestServerData();
    void reconnectRequest();
    void replaceGameMap(int mapId);
    void showNpcView(int64_t id, int bid, SceneObject* npc);
    GameMap* getMap() const { return map_.get(); }
    int getMapID() const { return curMapId_; }
    int getMapType() const;
    bool isFuben() const;
    int getHangUp() const;

protected:
    void entered() override;
    void sizeChanged() override;

private:
    void init();
    void addRole(Cell born, int dir);
    void disposeMap(bool withNode);
    Weak<GameMap> map_;
    Weak<Node> loadingUI_;
    MainUI* uiLayer_ = nullptr;
    int curMapId_ = 0;
    bool isInited_ = false, isRequestServerData_ = false, isLoadedMainUI_ = false, isCreatedRole_ = false;
};

MainScene* GetMainScene();                                   // nothing outside the game
