// The red packets of the closed test: what each of the first days has brought, and the one time that all of it is cashed out.
#include "core/config/Hooks.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/events/DeleteTestController.h"

// Shows a packet for each of three days, the sum of all and the button that cashes it out. A touch
// only sends the request; the window changes when EVENT_DEL_TEST_RED_PACKET_REFRESH calls show
// again.
class DeleteTestRedPacketCash final : public UIer {
public:
    DeleteTestRedPacketCash() : UIer("ShanCe.HongBaoTiXian") {
        setControlTouch("Button_LingQu", [this] { test_.c14152(); });
        on(EVENT_DEL_TEST_RED_PACKET_REFRESH, &DeleteTestRedPacketCash::show);
        show();
    }

private:
    void show() {
        constexpr int kDays = 3;
        for (int day = 1; day <= kDays; ++day) {
            // Each day has two panels, of which exactly one is visible. On server day 2, days 1
            // and 2 show their gold and day 3 the empty panel.
            const bool hasCome = day <= Hooks::openServerDays();
            Node& packet = getControl(fmt::format("Panel_HaveMoney{}", day));
            packet.setVisible(hasCome);
            setText(packet, "Text_Num", std::to_string(test_.getSomeDayGoldNum(day)));
            getControl(fmt::format("Panel_NoMoney{}", day)).setVisible(!hasCome);
        }
        setText("Text_AllNum", std::to_string(test_.getTotalGoldNum()));
        auto& button = getControl<Button>("Button_LingQu");
        if (test_.isCashTime() && test_.getCashStatus) button.setTitle(Language::get("deleteTest", 4));
        // Can be pressed only during the time for cashing and while getCashStatus is unset. Once
        // that is set, the title changes too.
        button.setEnabled(test_.isCashTime() && !test_.getCashStatus);
    }

    DeleteTestController& test_ = DeleteTestController::getInstance();
};

WINDOW("deletetest.DeleteTestRedPacketCash", DeleteTestRedPacketCash)
