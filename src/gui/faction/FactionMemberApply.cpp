// Who wants into the own guild, or a position in it; and whom it takes.
#include "controls/CountPicker.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/common/PlayerMenu.h"

// Lists the applications to the guild and grants them. The constructor attaches the handlers and
// then asks for the list with c11403; the answer fills applys_, and show draws the rows from it. A
// grant is noted in granted_ and drawn at once, without waiting for the server, and the note lasts
// until a new list arrives. FactionApplySet is a panel opened from here, which sets the power and
// level an applicant needs.
class FactionMemberApply final : public UIer {
public:
    FactionMemberApply() : UIer("BangPaiXiTong.BangPaiXinXi_GuanLi"), row_(takeRow<Button>("ButtonXinXi")) {
        const int position = RoleController::getInstance().roleBaseVo.guild_position;
        setDialog();
        getControl<ListView>("ListView_1").setScrollBar(false);
        setControlTouch("ButtonShuaXin", [this] { faction_.c11403(); });
        setControlTouch("ButtonQingKong", [this] { faction_.c11410(); });
        setControlTouch("ButtonTongGuoAll", [this] { faction_.c11419(); });
        setControlTouch("ButtonShenQing", [this] { UIManager::addPanel(*this, create("faction.FactionApplySet")); });
        // A lower number is a higher position. Position 2 sees the row with the automatic check
        // box but not the button for the limits; position 3 sees neither.
        getControl("ButtonShenQing").setVisible(position <= 1);
        getControl("Row_ZiDong").setVisible(position < 3);
        auto& automatic = getControl<CheckBox>("CheckBox_huang");
        // Ticked before the handler is attached, so that showing the present state does not send
        // c11431.
        automatic.setChecked(faction_.factionInfo.limit_select() == 1);
        automatic.onChange([this](bool on) { faction_.c11431(on); });
        on(EVENT_FACTION_APPLY_LIST, [this](const std::vector<msg::GuildApply>& applys) {
            // A fresh list is the server's word on what is still open, so the notes on granted
            // rows go with the old one.
            granted_.clear();
            applys_ = applys;
            show();
        });
        // Takes out the applications to join of those who passed. One for a position has a
        // position other than 0 and stays, even if it comes from the same player.
        on(EVENT_FACTION_ALL_PASS, [this](const std::vector<msg::GuildRole>& passed) {
            for (const auto& role : passed)
                std::erase_if(applys_, [&](const msg::GuildApply& one) {
                    return !one.position() && one.rid() == role.rid() && one.rsrv_id() == role.rsrv_id();
                });
            show();
        });
        // Opening the panel counts as having seen the applications, so the red point goes out
        // before the list is asked for.
        faction_.setRedPoint(FactionController::Applications, false);
        faction_.c11403();
    }

private:
    using Key = std::tuple<int64_t, std::string, int>;
    // The same rid on two servers is two players, and one player's wish to join differs from a
    // wish for a position. The key keeps them apart, both in granted_ and as rows of the list.
    static Key keyOf(const msg::GuildApply& one) { return {one.rid(), one.rsrv_id(), one.position()}; }

    void show() {
        getControl<ListView>("ListView_1")
            .fill(
                *row_, applys_,
                [this](Node& row, const msg::GuildApply& one) {
                    const bool isGranted = granted_.contains(keyOf(one));
                    setText(row, "TextName", one.name());
                    RoleController::showRoleLev(&getControl<Label>(row, "TextDengJi"), one.lev());
                    // Position 0 is an application to join and takes text 56; another value is the
                    // position wanted, whose name is filled into text 57.
                    setText(row, "TextZhiWu",
                        one.position() ? fill(Language::get("faction", 57), GameConfig::FactionJobName(one.position()))
                                       : Language::get("faction", 56));
                    setText(row, "TextCaoZuo", isGranted ? Language::get("faction", 6) : "同  意");
                    getControl<Button>(row, "ButtonCaoZuo").setEnabled(!isGranted);
                    // The application is captured by value, since the handlers above replace
                    // applys_ or erase from it while rows are on the screen.
                    setControlTouch(getControl(row, "ButtonCaoZuo"), [this, one] { grant(one); });
                    setControlTouch(row, [&row, one] {
                        using P = PlayerActions;
                        // The place is worked out at the tap and not when the row is filled, so it
                        // fits a row that has moved by scrolling.
                        PlayerMenu::show(
                            {.rid = one.rid(), .srv_id = one.rsrv_id(), .name = one.name(), .lev = one.lev(), .career = one.career()},
                            row.toScreen({row.size().width / 2, row.size().height}), 0,
                            {P::chat, P::check_info, P::add_friend, P::invite_team});
                    });
                },
                keyOf);
        getControl("TextKong").setVisible(applys_.empty());
    }
    void grant(const msg::GuildApply& one) {
        // Noted before show, which then draws this row with its button disabled.
        granted_.insert(keyOf(one));
        show();
        if (one.position()) faction_.c11412(one.rid(), one.rsrv_id(), one.position());
        else faction_.c11404(one);
    }

    FactionController& faction_ = FactionController::getInstance();
    std::unique_ptr<Node> row_;
    // Kept here so that rows can be taken out or redrawn without asking the server again.
    std::vector<msg::GuildApply> applys_;
    std::set<Key> granted_;  // until the list comes anew
};

// Whom the guild takes. The power goes in steps.
class FactionApplySet final : public UIer {
public:
    FactionApplySet() : UIer("BangPaiXiTong.ShenQingSheZhi") {
        setDialog();
        // The picker counts steps, not power. With a step of 500 the value 6 reads 3000 and is
        // sent as 3000. A missing entry makes the step 1.
        const int step = guildValue("power_limit_change").toInt(1);
        const auto [powerLimit, levLimit] = FactionController::getInstance().getPowerAndLevLimit();
        // Whole division drops what does not fill a step: with a step of 500, a maximum of 10300
        // ends at 20 steps, which is 10000. The present limit is rounded down in the same way.
        power_.setRange(guildValue("power_limit_min").toInt() / step, guildValue("power_limit_max").toInt() / step);
        power_.setTextOf([step](int steps) { return std::to_string(steps * step); });
        power_.setValue(static_cast<int>(powerLimit / step));
        lev_.setRange(1, GameConfig::RoleMaxLev);
        lev_.setValue(levLimit);
        setControlTouch(
            "ButtonYes", [this, step] { FactionController::getInstance().c11434(int64_t{power_.value()} * step, lev_.value()); });
        // Code 1 closes the panel; with another code it stays open with the values picked.
        on([this](const msg::s11434& d) {
            if (d.code() == 1) close();
        });
    }

private:
    CountPicker power_{getControl("Picker_ZhanLi")}, lev_{getControl("Picker_DengJi")};
};

WINDOW("faction.FactionMemberApply", FactionMemberApply)
WINDOW("faction.FactionApplySet", FactionApplySet)
