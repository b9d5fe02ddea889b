// Small windows over the guild's page: its aim, its history, and its high positions.
#include <ranges>

#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"

class FactionAim final : public UIer {
public:
    FactionAim() : UIer("BangPaiXiTong.ZongZhi") {
        setDialog();
        auto& input = getControl<TextField>("Input_Aim");
        input.setText(FactionController::getInstance().factionInfo.aim());
        // The field belongs to the window, as the button does, so a reference to it can be kept.
        // Text with forbidden words is not sent, and stays in the field to be changed.
        setControlTouch("ButtonYes", [&input] {
            if (GM::filterSensitiveWords(input.text())) return Message::showMsg("宗旨中含有敏感词");
            FactionController::getInstance().c11415(input.text());
        });
        // Any code but 1 leaves the window open, so the text is not lost.
        on([this](const msg::s11415& d) {
            if (d.code() == 1) close();
        });
    }
};

class FactionHistory final : public UIer {
public:
    // The row is taken out of the layout once and serves as the pattern for each line. It is a
    // member because the list is filled later, when an answer arrives.
    FactionHistory() : UIer("BangPaiXiTong.LiShi"), row_(takeRow("Row_Hang")) {
        setDialog();
        on(EVENT_FACTION_HISTORYS, [this](const msg::s11416& d) {
            getControl("Text_Kong").setVisible(!d.historys_size());
            // Reversed, so the last entry of the message stands at the top.
            getControl<ListView>("ListView").fill(*row_, std::views::reverse(d.historys()), [this](Node& row, const msg::GuildHistory& one) {
                setText(row, "Text_ShiJian", TimeUtils::convertTimeStampToCNDateStr7(one.time()));
                setText(row, "Text_Shi", one.msg());
            });
        });
        FactionController::getInstance().c11416();
    }

private:
    std::unique_ptr<Node> row_;
};

// Who holds each, what it is allowed, and a way to ask for one.
class FactionPositions final : public UIer {
public:
    FactionPositions() : UIer("BangPaiXiTong.ZhiWei"), row_(takeRow("Panel_Hang")) {
        setDialog();
        on(EVENT_FACTION_ADMIN_LIST, &FactionPositions::show);
        // A change among the members may alter who holds a position, so the list of holders is
        // asked for again; its answer leads to show().
        on(EVENT_FACTION_MEMBERS, [] { FactionController::getInstance().c11422(); });
        FactionController::getInstance().c11422();
    }

private:
    // Lists the rights that belong to a position, whoever holds it, and not those of the role
    // itself.
    static std::string rightsOf(int position) {
        constexpr std::pair<const char*, const char*> kRights[] = {{"approve_member", "审批"}, {"kick_member", "逐出"},
            {"change_position", "任命"}, {"chat_ban", "禁言"}, {"guild_broadcast", "招募"}, {"change_aim", "宗旨"},
            {"look_history", "历史"}, {"upgrade_guild", "升级"}, {"manage_store", "仓库"}, {"invite", "邀请"}};
        std::string all = "权限：";
        for (const auto& [right, name] : kRights)
            if (hasGuildRight(position, right)) all += std::string(name) + " ";
        return all;
    }
    // Goes through the positions rather than the holders, so that one without a holder still has
    // its row.
    void show(const msg::s11422& d) {
        constexpr int kHigh = 5;
        const int own = RoleController::getInstance().roleBaseVo.guild_position;
        // The end of iota is exclusive, hence the + 1: the rows are for positions 1 to 5.
        getControl<ListView>("ListView").fill(*row_, std::views::iota(1, kHigh + 1), [&](Node& row, int position) {
            std::string names;
            // Several holders of a position are joined, as in "A、B". With none, a text from the
            // language table takes their place.
            for (const auto& admin : d.admins())
                if (admin.position() == position) names += (names.empty() ? "" : "、") + admin.name();
            setText(row, "Text_ZhiWei", GameConfig::FactionJobName(position));
            setText(row, "Text_Name", names.empty() ? Language::get("faction", 55) : names);
            setText(row, "Text_QuanXian", rightsOf(position));
            // A smaller number is a higher position. One can ask for those above one's own, except
            // the first: a role at 4 sees the button for 2 and 3, and a role at 2 or 1 sees none.
            getControl(row, "Button_ShenQing").setVisible(position > 1 && position < own);
            // The position is copied, because the handler is called long after this row has been
            // filled.
            setControlTouch(getControl(row, "Button_ShenQing"), [position] { FactionController::getInstance().c11423(position); });
        });
    }

    std::unique_ptr<Node> row_;
};

WINDOW("faction.FactionAim", FactionAim)
WINDOW("faction.FactionHistory", FactionHistory)
WINDOW("faction.FactionPositions", FactionPositions)
