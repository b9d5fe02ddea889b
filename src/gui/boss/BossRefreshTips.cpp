// Announces a boss that the player follows, until it is back, and leads there.
#include "controls/Countdown.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/world/BossController.h"

class BossRefreshTips final : public UIer {
public:
    explicit BossRefreshTips(const Args& args) : UIer("DaBaoXiTong.ShuaXinTiXing"), monBid_(args.get<int>()) {
        setLayerType(LT_DIALOG);
        setControlTouch("Button_QianWang", &BossRefreshTips::go);
        getControl<Image>("Image_Guai").setPicture(ResPathManager::getMonIcon(monBid_));
        setText("Text_Ming", BossConfig::getName(monBid_));
        Countdown::show(getControl<Label>("Text_ShiJian"), args.get<int64_t>(1), [this] { close(); });
    }

private:
    // To bosses of the world by itself; into the maps of the others one has to be let in.
    void go() {
        UIManager::closeAllRunningUILayer();
        if (BossConfig::getKind(monBid_) == BossConfig::World) BossController::walkToBoss(monBid_, true);
        else UIManager::loadUILayer(WorldServerController::islandBoss(monBid_) ? 543 : 316, monBid_);
        close();
    }

    const int monBid_;
};

WINDOW("boss.BossRefreshTips", BossRefreshTips)
