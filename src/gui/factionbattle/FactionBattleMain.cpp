// The guild league in the guild's window: whom the guild meets, the way in, and the titles for honour won there.
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/guild/FactionBattleController.h"
#include "ctrl/role/RoleController.h"
#include "engine/ui/Layout.h"

namespace {

// Shows the two rounds of the league from the data that FactionBattleController keeps. Opening
// draws what is known and asks for news with c11710; s11710 and s11718 then redraw the rounds, the
// honour and the red points through show(). Times and rules come from the table guildWar and are
// set only once.
constexpr int kPalace = 417;  // a window

}  // namespace

class FactionBattleMain final : public UIer {
public:
    FactionBattleMain() : UIer("BangPaiXiTong.LianSai_DiBan") {
        // Added before anything else, so that the controls sought below are found in whichever of
        // the two layouts holds them.
        getControl("Image_ZiGe_DiBan").add(Layout::build("BangPaiXiTong.LianSai_DuiZhen"));
        const Value& rules = GetConfig("guildWar")["conf"];
        setText("Text_ShiJian_1", "第一轮 " + rules["round_1_time"].text());
        setText("Text_ShiJian_2", "第二轮 " + rules["round_2_time"].text());
        getControl<RichText>("Text_GuiZe").setText(rules["describe"].text());
        setControlOpen("Button_WangZheShenDian", kPalace);
        setControlTouch(
            "Button_GuiZe", [this] { UIManager::addPanel(*this, create("factionactivity.FactionRules", Args(std::string("league")))); });
        setControlTouch("Button_JiaRuZhanChang", [this] { league_.c11703(); });
        // The request for the title runs through ask_, and the handler for s11711 reports the
        // reply back to it. The two belong together: without the report ask_ would never learn
        // that it was answered.
        setControlTouch("Button_ChengHao", [this] { ask_([this] { league_.c11711(); }); });
        on([this](const msg::s11711&) { ask_.answered(); });
        on([this](const msg::s11710&) { show(); });
        on([this](const msg::s11718&) { show(); });
        // Sent only after the handlers are in place, so the reply finds them. The show() that
        // follows doesn't wait for it and draws what the controller has now.
        league_.c11710();
        show();
    }

private:
    void show() {
        for (int round = 1; round <= 2; ++round) {
            Node& panel = getControl("Panel_Lun" + std::to_string(round));
            const bool isKnown = round <= league_.league.matches_size();
            // Rounds count from 1 and matches from 0. With one match known, round 2 gets an empty
            // match, whose zero times and result make stateOf() return an empty text, beside the
            // words for an open place.
            const msg::BattleMatch match = isKnown ? league_.league.matches(round - 1) : msg::BattleMatch();
            setText(panel, "Text_Lun", round == 1 ? "第一轮" : "第二轮");
            setText(panel, "Text_Wo", RoleController::getInstance().roleBaseVo.guild_name);
            setText(panel, "Text_Di", isKnown ? match.rival() : "虚位以待");
            setText(panel, "Text_JieGuo", stateOf(match));
        }
        setText("Num_RongYu", std::to_string(league_.league.honor()));
        getControl("Button_ChengHao").setVisible(league_.league.has_title());
        // One flag governs both the button and its red point, so the point never stays on a button
        // that is hidden.
        GM::updateRedPoint(&getControl("Button_ChengHao"), league_.league.has_title());
        GM::updateRedPoint(&getControl("Button_JiaRuZhanChang"), league_._isBattleIn);
    }

    // A result outweighs the clock: 1 is a victory and any other value but 0 a defeat. Without one
    // the time decides. For a match from 1000 to 1600, 900 is before it, 1200 within it, and 1700
    // means that the guild took no part. An end time of 0 gives no text.
    static const char* stateOf(const msg::BattleMatch& match) {
        const int64_t now = GM::getCurServerTime();
        if (match.result()) return match.result() == 1 ? "胜利" : "失败";
        return now < match.start_time() ? "未开始" : now < match.end_time() ? "进行中" : match.end_time() ? "未参战" : "";
    }

    FactionBattleController& league_ = FactionBattleController::getInstance();
    AskOnce ask_{*this};
};

WINDOW("factionbattle.FactionBattleMain", FactionBattleMain)
