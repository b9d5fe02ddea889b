// The scene in which the game is played: the map under its camera, the main screen above it.
#pragma once

#include "core/pop/MainUI.h"
#include "core/scene/map/GameMap.h"
#include "core/system/Listening.h"
#include "ctrl/start/LoginController.h"
#include "gui/login/LoadingUI.h"

class MainScene final : public Listening<Node>, public OnlineGame, public SceneReady {
public:
    enum SceneLevel { BACKGROUND = -100, MAP = 0, MAINUI = 2, LOADING = 3 };

    MainScene();

    bool isInited() const { return isInited_; }  // the map of the current scene stands
    bool isLoadedMainUI() const { return isLoadedMainUI_; }
    bool isLoading() const { return static_cast<bool>(loadingUI_); }
    void initControllers();
    void replaceGameMap(int mapId);  // with a map whose data is known
    void showNpcView(int64_t id, int bid, SceneObject* npc);
    GameMap* getMap() const { return map_.get(); }
    int getMapID() const { return curMapId_; }  // 0 before the first map
    int getMapType() const;  // a GameConfig::SceneMode
    bool isFuben() const;
    int getHangUp() const;

    bool isReady() const override;
    void connectionLost() override;
    void reconnectRequest() override;

protected:
    void sizeChanged() override;

private:
    void init();
    void requestServerData();
    void addMap(int mapId, const MapData& data);
    void addRole();
    void disposeMap(bool withNode);

    Node* camera_;  // holds the map, and enlarges it
    Weak<GameMap> map_;
    Weak<Node> loadingUI_;
    std::string image_;  // the map's picture
    int curMapId_ = 0;
    bool isInited_ = false, isLoadedMainUI_ = false, waitsForRole_ = false, isCreatedRole_ = false;
    bool isUnanswered_ = false;  // the opening requests: the connection was lost too early
};

MainScene* GetMainScene();  // nothing outside the game
