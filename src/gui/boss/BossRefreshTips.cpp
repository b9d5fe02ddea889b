// Announces a boss that the player follows, until it is back, and leads there.
#include "controls/Countdown.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "ctrl/BossController.h"
#include "ctrl/SceneController.h"

class BossRefreshTips final : public UIer {
public:
    explicit BossRefreshTips(const Args& args) : UIer("DaBaoXiTong.ShuaXinTiXing"), monBid_(args.get<int>()) {
        setLayerType(LT_DIALOG);
        on(EVENT_SCENE_MODE_CHANGE, &BossRefreshTips::place);
        on(EVENT_WORLD_BOSS_UPDATE, [this](const int& monBid) { if (monBid == monBid_) close(); });          // a card has brought it back
        place();
        setControlTouch("Button_QianWang", &BossRefreshTips::go);
        getControl<Image>("Image_Guai").setPicture(ResPathManager::getMonIcon(monBid_));
        setText("Text_Ming", BossConfig::getName(monBid_));
        Countdown::show(getControl<Label>("Text_ShiJian"), BossController::getInstance()._bossList.get(monBid_).cd, [this] { close(); });
    }

private:
    // Between the icons and the skills; on boss maps the anger is there, and no icons.
    void place() {
        const bool isBossMap = SceneController::getInstance().sceneMode == GameConfig::SceneMode::worldboss;
        bind(isBossMap ? Binding{.right = 90, .top = 76} : Binding{.right = 20, .top = 226});
    }

    // To bosses of the world by itself; into the maps of the others one has to be let in.
    void go() {
        UIManager::closeAllRunningUILayer();
        if (BossConfig::getKind(monBid_) == BossConfig::World) BossController::walkToBoss(monBid_, true);
        else UIManager::loadUILayer(316, monBid_);
        close();
    }

    const int monBid_;
};

WINDOW("boss.BossRefreshTips", BossRefreshTips)
