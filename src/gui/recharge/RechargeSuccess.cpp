// A payment has come: how much gold it brought.
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "recharge.pb.h"

class RechargeSuccess final : public UIer {
public:
    explicit RechargeSuccess(const Args& args) : UIer("ChongZhiXiTong.ChongZhiChengGong") {
        setLayerType(LT_DIALOG);
        bind({.shift = {-105, 0}});  // beside the quick tip that may come with it
        showLevelUp(false);
        setControlTouch("Button_QueDing", &RechargeSuccess::close);
        setText("Text_YuanBao", fmt::format("{}元宝", args.get<msg::s13684>().gold()));
    }

private:
    void removeUI(bool sound) override {
        showLevelUp(true);
        UIer::removeUI(sound);
    }

    // The VIP level that the same payment may have brought is celebrated afterwards.
    static void showLevelUp(bool visible) {
        if (UIer* window = UIManager::getRunningUILayer("vip.VipLevUp")) window->setVisible(visible);
    }
};

WINDOW("recharge.RechargeSuccess", RechargeSuccess)
