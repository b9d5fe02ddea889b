// The guild's defence: its page in the guild's window, and the panel beside the map while it is fought.
#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/guild/FactionBattleController.h"
#include "engine/base/Format.h"

using GameConfig::ActivityIconId::factionprotect;

namespace {

// The page takes its texts from activityHelp and its awards by wave from guildProtect, and its
// button follows the state of the activity. The panel draws the siege that FactionBattleController
// keeps, once at opening and again with each msg::s11723. Neither window stores anything of the
// fight itself.
constexpr int kDaily = 1006;  // a row of the table activityHelp

// Joins name and amount of each asset, with two spaces between assets. The separator depends on
// the text so far being empty, so the first asset gets none: A with 100 and B with 50 give "A100
// B50". An award without assets gives an empty text.
std::string awardText(const Value& award) {
    std::string text;
    for (const Value& asset : award["assets"].items())
        text += fmt::format(
            "{}{}{}", text.empty() ? "" : "  ", GameConfig::MoneyCodeMap(asset["code"].toInt()).name, asset["value"].toInt());
    return text;
}

}  // namespace

class FactionProtect final : public UIer {
public:
    FactionProtect() : UIer("BangPaiXiTong.ShouWei") {
        const Value &row = GetConfig("activityHelp")["helper"][kDaily], &rules = GetConfig("guildProtect");
        setText("Text_ShiJian", row["time"].text());
        setText("Text_TiaoJian", row["textLimit"].text());
        setText("Text_MiaoShu", row["desc"].text());
        // Award i goes to the panel numbered i + 1, so the layout needs one panel for each row of
        // the table. Add both together.
        for (size_t i = 0; i < rules["award"].size(); ++i) {
            const Value& award = rules["award"].at(i);
            // The upper wave is cut to the number of waves there are. With 20 waves a row from 16
            // to 999 reads 16-20, and a row from 20 to 999 shrinks to the single wave 20, which
            // gets the shorter text.
            const int least = award["waveMin"].toInt(), most = std::min(award["waveMax"].toInt(), rules["maxWaveNum"].toInt());
            Node& panel = getControl(fmt::format("Panel_JiangLi{}", i + 1));
            setText(panel, "Text_Bo", least == most ? fmt::format("坚守{}波", least) : fmt::format("坚守{}-{}波", least, most));
            setText(panel, "Text_JiangLi", awardText(award));
        }
        setControlTouch(
            "Button_GuiZe", [this] { UIManager::addPanel(*this, create("factionactivity.FactionRules", Args(std::string("protect")))); });
        setControlTouch("Button_JinRu", [] { FactionBattleController::getInstance().c11720(); });
        on(EVNET_ACTIVITY_ICON, &FactionProtect::refresh);
        refresh();
    }

private:
    // Called by the constructor for the first state and by the event for later ones, so it must
    // work without knowing what changed.
    void refresh() {
        const bool isRunning = ActivityController::getInstance().getActivityState(factionprotect) == ActivityController::Running;
        getControl<Button>("Button_JinRu").setEnabled(isRunning);
    }
};

class FactionProtectTips final : public UIer {
public:
    FactionProtectTips() : UIer("BangPaiXiTong.ShouWei_XinXi") {
        // The message itself isn't read: show() takes siege from the controller. The controller
        // must therefore have stored the message before this handler runs.
        on([this](const msg::s11723&) { show(); });
        show();
    }

private:
    void show() {
        const msg::s11723& siege = FactionBattleController::getInstance().siege;
        const Value& rules = GetConfig("guildProtect");
        // Seconds until the next wave at the moment of drawing. No countdown runs here, so the
        // number moves only when show() is called.
        const int64_t left = siege.next_time() - GM::getCurServerTime();
        const int waves = rules["maxWaveNum"].toInt();
        setText("Text_Bo", fmt::format("{}/{}", siege.wave(), waves));
        setText("Text_YaoGuai", fmt::format("{}/{}", siege.mon_num(), rules["value"]["fail_mon_num"].toInt()));
        // The time may already have passed when a message is drawn: next_time 1000 at 1003 gives
        // -3, shown as 0. The type is spelled out because int64_t and the int 0 wouldn't agree on
        // one for std::max.
        setText("Text_XiaYi", siege.wave() == waves ? "最后一波" : fmt::format("{}秒", std::max<int64_t>(left, 0)));
        // Towers count from 0 in the message and from 1 in the layout. hp() goes to the bar
        // unscaled, so it is taken as a percentage: 75 fills three quarters.
        for (int i = 0; i < siege.towers_size(); ++i)
            getControl<ProgressBar>(fmt::format("Bar_Ta{}", i + 1)).setPercent(static_cast<float>(siege.towers(i).hp()));
    }
};

WINDOW("factionactivity.FactionProtect", FactionProtect)
WINDOW("factionactivity.FactionProtectTips", FactionProtectTips)
