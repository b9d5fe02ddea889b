// The skills that a member learns for its contribution to the guild.
#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/Price.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"

// Lists the guild skills with their price and raises them. show writes the player's contribution
// and fills a cell for each id in the table; showSkill compares the row of the present level with
// the next one to choose what a cell offers. A raise goes through ask_, which s11427 releases, and
// the redraw comes from the events for skill, assets and level.
class FactionSkill final : public UIer {
public:
    FactionSkill() : UIer("BangPaiXiTong.JiNeng") {
        const Refresh skills(*this, [this] { show(); });
        on(EVENT_FACTION_SKILL_UP, skills);
        on(EVENT_ROLE_ASSETS_CHANGE, skills);
        on(EVENT_ROLE_LEVEL_UP, skills);
        on([this](const msg::s11427&) { ask_.answered(); });
        show();
    }

private:
    void show() {
        setText("Num_BangGong", std::to_string(RoleController::getInstance().roleAssetsVo.guild_contrib));
        cells_.fill(GetConfig("guildSkill")["allSkillBids"].items(), [this](Node& cell, const Value& bid) { showSkill(cell, bid.toInt()); });
    }

    void showSkill(Node& cell, int bid) {
        const int lev = faction_.skillLev(bid);
        // Level 0 needs a row too, since name and icon come from it. No row for the next level
        // means that the skill is at its highest.
        const Value &now = FactionController::skillRow(bid, lev), &next = FactionController::skillRow(bid, lev + 1);
        // The row of the present level holds what the step to the next one demands: the role's
        // level here, the contribution below.
        const int needs = now["roleLevMin"].toInt();
        const bool isOldEnough = RoleController::getInstance().roleBaseVo.lev >= needs;
        getControl<Image>(cell, "Image_JiNeng").setPicture(ResPathManager::getSkillIcon(now["icon"].toInt()));
        setText(cell, "Text_Name", now["name"].text());
        setText(cell, "Text_DengJi", fmt::format("Lv.{}", lev));
        // An unlearned skill shows what its first level will give, with nothing to compare; a
        // learned one shows its present and its next values.
        AttrLines::show(getControl(cell, "Column_ShuXing"), lev ? now["attr"] : next["attr"], lev ? next["attr"] : Value());
        // Price and demand exclude each other. At role level 30 with 35 needed, the price is
        // hidden and the text names level 35; at the highest level the text says so instead.
        getControl(cell, "Price").setVisible(next && isOldEnough);
        showPrice(getControl(cell, "Price"), "guild_contrib", now["contrib"].toInt64());
        getControl(cell, "Text_YaoQiu").setVisible(!next || !isOldEnough);
        setText(cell, "Text_YaoQiu", next ? fmt::format("需要{}级", needs) : "已达最高等级");
        auto& raise = getControl<Button>(cell, "Button_ShengJi");
        raise.setEnabled(next && isOldEnough);
        GM::updateRedPoint(&raise, faction_.canRaise(bid));
        setControlTouch(raise, [this, bid] { ask_([this, bid] { faction_.c11427(bid); }); });
    }

    FactionController& faction_ = FactionController::getInstance();
    CellList cells_{getControl<ListView>("ListView"), takeRow("Row_Hang")};
    AskOnce ask_{*this};
};

WINDOW("faction.FactionSkill", FactionSkill)
