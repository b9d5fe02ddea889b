// Asks before gold is spent, where the player has set that up: with the setting, the amount and what either answer does.
#include "controls/Price.h"
#include "core/pop/UIer.h"

class SetGoldConsumeTips final : public UIer {
public:
    explicit SetGoldConsumeTips(const Args& args) : UIer("SheZhiXiTong.XiaoFeiQueRen") {
        addAlertBackground();
        using Call = std::function<void()>;
        showPrice(getControl("Price"), "gold", args.get<int64_t>(1));
        answer("ButtonYes", args.get<Call>(2));
        for (const char* no : {"ButtonNo", "ButtonClose"}) answer(no, args.get<Call>(3));
    }

private:
    void answer(const char* button, std::function<void()> call) {
        setControlTouch(button, [this, call = std::move(call)] {
            close();
            if (call) call();
        });
    }
};

WINDOW("set.SetGoldConsumeTips", SetGoldConsumeTips)
