// A payment has come: how much gold it brought.
#include "core/pop/UIer.h"
#include "recharge.pb.h"

class RechargeSuccess final : public UIer {
public:
    explicit RechargeSuccess(const Args& args) : UIer("ChongZhiXiTong.ChongZhiChengGong") {
        setLayerType(LT_DIALOG);
        setControlTouch("ButtonClose", &RechargeSuccess::close);
        setControlTouch("Button_QueDing", &RechargeSuccess::close);
        setText("Text_YuanBao", fmt::format("{}元宝", args.get<msg::s13684>().gold()));
    }
};

WINDOW("recharge.RechargeSuccess", RechargeSuccess)
