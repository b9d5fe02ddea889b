/*
 * Stores achievements as the server reports them and lights a red dot while a reward can be
 * claimed. A claim changes nothing here by itself; a new s10995 brings the new status.
 */
#include "ctrl/role/AchieveController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/AchieveConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"

AchieveController::AchieveController() {
    on([this](const msg::s10995& d) {
        constexpr int kRedTip = 109;
        point = d.point();
        // Entries that the message doesn't name are kept.
        for (const msg::Achieve& one : d.list()) achieves[one.id()] = one;
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRedTip, hasReward(0)});
    });
    on([](const msg::s10997& d) { Message::showMsg(d.msg()); });
}

bool AchieveController::hasReward(int kind, int group) const {
    return std::ranges::any_of(achieves, [=](const auto& one) {
        // Achievements without a row in the config are skipped, so they can't light the dot. A
        // kind or group of 0 switches off its own test only.
        const Value& row = AchieveConfig::getAchieve(one.first);
        return row && one.second.status() == Reached && (!kind || row["class"].toInt() == kind) && (!group || row["group"].toInt() == group);
    });
}

void AchieveController::c10995() { Neter::send<msg::c10995>(); }
void AchieveController::c10997(int id) {
    Neter::send<msg::c10997>([&](auto& r) { r.set_id(id); });
}

CONTROLLER(AchieveController)
OPENING(AchieveController, c10995)
