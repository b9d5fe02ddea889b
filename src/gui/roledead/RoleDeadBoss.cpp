// Deaths on the maps of the underworld and of the relics: the role revives by the button, or by itself soon after.
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"
#include "gui/roledead/DeathWindow.h"

class RoleDeadBossThree final : public DeathWindow {
public:
    // Without a kind, or of kind 1. Those of kind 2 tell who has stayed too long, and come with the bosses.
    static std::unique_ptr<UIer> make(const Args& args) { return args.get<int>(0, 1) == 1 ? std::make_unique<RoleDeadBossThree>() : nullptr; }

    RoleDeadBossThree() : DeathWindow("DaBaoXiTong.SiWangTiShi") {
        addAlertBackground();
        for (const auto& [label, text] : {std::pair("Text_1", 20), {"Text_3", 24}, {"Text_5", 21}}) setText(label, Language::get("boss", text));
        setControlTouch("Button_Enter", [] { revive(FromRelic); });
        countDown(GetConfig("boss")["misc"]["hellQuitSec"].toInt(), [this](int left) { setText("Text_Time", fill("(%d)", left)); }, [this] {
            revive(FromRelic);
            for (const char* text : {"Text_3", "Text_Time"}) setText(text, "");       // in case the server refuses
        });
    }
};
using RoleDeadBossHell = RoleDeadBossThree;

WINDOW("roledead.RoleDeadBossThree", RoleDeadBossThree)
WINDOW("roledead.RoleDeadBossHell", RoleDeadBossHell)
