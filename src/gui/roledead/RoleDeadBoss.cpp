// On the maps of the underworld and of the relics a dead role revives by the button, or by itself soon after. In the same way
// one leaves that has stayed too long.
#include "core/config/BossConfig.h"
#include "core/system/Language.h"
#include "ctrl/world/BossController.h"
#include "engine/base/Format.h"
#include "gui/roledead/DeathWindow.h"

class LeaveBossMap final : public UIer {
public:
    LeaveBossMap() : UIer("DaBaoXiTong.TuiChu") {
        setLayerType(LT_DIALOG);
        addAlertBackground();
        for (const auto& [label, text] : {std::pair("Text_2", 22), {"Text_3", 23}}) setText(label, Language::get("boss", text));
        const auto leave = [this] {
            BossController::getInstance().c10904(BossController::Leave);
            close();
        };
        setControlTouch("Button_Enter", leave);
        countDown(
            *this, BossConfig::getMisc()["hellQuitSec"].toInt(), [this](int left) { setText("Text_Time", fill("(%d)", left)); }, leave);
        on(EVENT_SCENE_MODE_CHANGE, &LeaveBossMap::close);  // it has left already
    }
};

class RoleDeadBossThree final : public DeathWindow {
public:
    // Without a kind, or of kind 1, for deaths; of kind 2 for leaving.
    static std::unique_ptr<UIer> make(const Args& args) {
        if (args.get<int>(0, 1) == 2) return std::make_unique<LeaveBossMap>();
        return std::make_unique<RoleDeadBossThree>();
    }

    RoleDeadBossThree() : DeathWindow("DaBaoXiTong.SiWangTiShi") {
        addAlertBackground();
        for (const auto& [label, text] : {std::pair("Text_1", 20), {"Text_3", 24}, {"Text_5", 21}})
            setText(label, Language::get("boss", text));
        setControlTouch("Button_Enter", [] { revive(FromRelic); });
        countDown(
            *this, BossConfig::getMisc()["hellQuitSec"].toInt(), [this](int left) { setText("Text_Time", fill("(%d)", left)); },
            [this] {
                revive(FromRelic);
                for (const char* text : {"Text_3", "Text_Time"}) setText(text, "");  // in case the server refuses
            });
    }
};
using RoleDeadBossHell = RoleDeadBossThree;

WINDOW("roledead.RoleDeadBossThree", RoleDeadBossThree)
WINDOW("roledead.RoleDeadBossHell", RoleDeadBossHell)
