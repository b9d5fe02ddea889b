// The bosses of the underworld, which lets a role in a few times a day.
#include "core/config/VipConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/role/VipController.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Format.h"
#include "gui/boss/BossPage.h"

class BossHell final : public BossPage {
public:
    explicit BossHell(const Args& args) : BossPage("DaBaoXiTong.YouMingDiFu", args) {
        showAll();
        setCounters(fill("剩余挑战次数：<font color='#%s'>%d</font>（提升VIP可增加次数）<br/>不减少Boss可击杀次数",
            left_ > 0 ? "5AE2A6" : "FF5454", left_));
    }

private:
    void showAll() {
        const auto all = bosses(BossConfig::getHell()["boss"]);
        showEntries(all, highestReached(all));
    }

    void go(const Entry& boss) override {
        if (SceneController::getInstance().sceneBid == mapBid_) BossController::walkToBoss(boss.bid, true);
        else if (left_ <= 0) Message::showMsg(Language::get("boss", 5));
        else add(UIer::create("boss.BossHellTips", Args(boss.bid)), kDialogZ)->bind({});
    }

    const int mapBid_ = BossConfig::getHell()["mapBid"].toInt();
    const int left_ = VipConfig::getVip(VipController::getInstance().getRoleVipLev())["bossHell"].toInt() -
        BossController::getInstance()._mapCountList[mapBid_];
};

// Asks before the role goes into the underworld: to a boss, or to a cell of one of its maps.
class BossHellTips final : public UIer {
public:
    // The boss; or 0, the map and the cell.
    explicit BossHellTips(const Args& args) : UIer("DaBaoXiTong.DiFuTiShi") {
        const int monBid = args.get<int>(), mapBid = args.get<int>(1, BossConfig::getHell()["mapBid"].toInt());
        setLayerType(LT_DIALOG);
        addAlertBackground();
        getControl("Text_MuBiao").setVisible(monBid);
        setText("Text_MuBiao", BossConfig::getName(monBid));
        setControlTouch("Button_QuXiao", &BossHellTips::close);
        setControlTouch("Button_JinRu", [this, monBid, mapBid, to = args.find<Cell>(2) ? std::optional(args.get<Cell>(2)) : std::nullopt] {
            BossController::getInstance().c10904(BossController::Enter, mapBid, monBid, to);
            close();
            UIManager::closeAllRunningUILayer();
        });
    }
};

WINDOW("boss.BossHell", BossHell)
WINDOW("boss.BossHellTips", BossHellTips)
