// What the own team is for, and whom it takes.
#include <algorithm>

#include "controls/CountPicker.h"
#include "controls/Tabber.h"
#include "ctrl/social/TeamController.h"
#include "gui/team/TeamParts.h"

// Picking a target's tab copies its row into target_ and presets both level pickers; nothing
// leaves the window until confirm() sends the lot.
class TeamSetUI final : public UIer {
public:
    TeamSetUI() : UIer("ZuDuiXiTong.ZuDuiSheZhi") {
        addAlertBackground();
        for (CountPicker* level : {&least_, &most_}) {
            level->setTextOf([](int lev) { return RoleController::getTextLev(lev); });
            level->setRange(1, 999);
        }
        const auto row = takeRow("Button_mubiao");
        // Buttons join the Tabber in the order of rows_, so the index that choose() gets is also
        // an index into rows_.
        getControl<ListView>("ListView").fill(*row, rows_, [this](Node& button, const Value& target) {
            setText(button, "Text_name", targetLines(target));
            targets_.addBtn(button);
        });
        setControlTouch("Button_queding", &TeamSetUI::confirm);
        // Without a row for the team's target, the first tab is taken.
        const auto present = std::ranges::find_if(rows_, [this](const Value& target) { return isPresent(target); });
        targets_.focusOn(present == rows_.end() ? 0 : static_cast<int>(present - rows_.begin()));
        getControl<ListView>("ListView").jumpToItem(static_cast<size_t>(targets_.curIndex()));
    }

private:
    bool isPresent(const Value& target) const {
        return target["typeId"].toInt() == team_.teamTarget.typeId && target["arg2"].toInt() == team_.teamTarget.arg2;
    }
    void choose(int index) {
        target_ = rows_[static_cast<size_t>(index)];
        const TeamLevels now{team_.teamTarget.lv, team_.teamTarget.maxLv};
        // The team's present target keeps the levels it has. For another one they are worked out
        // from its row, the role's own level and the present levels.
        const TeamLevels levels = isPresent(target_) ? now
                                                     : TeamTargetConfig::levels(target_, RoleController::getInstance().roleBaseVo.lev, now);
        least_.setValue(levels.lv);
        most_.setValue(levels.maxLv);
        setText("Text_time", target_["desc2"].text());
    }
    void confirm() {
        // The upper level is raised to the lower one if need be: pickers at 80 and 60 send 80 to
        // 80.
        team_.c11217({.lv = least_.value(),
            .maxLv = std::max(least_.value(), most_.value()),
            .typeId = target_["typeId"].toInt(),
            .arg = target_["arg"].toInt(),
            .arg2 = target_["arg2"].toInt()});
        close();
    }

    TeamController& team_ = TeamController::getInstance();
    const std::vector<Value>& rows_ = TeamTargetConfig::getTargets();
    Value target_;
    // Built after UIer has the layout that getControl() searches, and before the constructor's
    // body sets them up.
    CountPicker least_{getControl("Panel_min")}, most_{getControl("Panel_max")};
    Tabber targets_{this, &TeamSetUI::choose};
};

WINDOW("team.TeamSetUI", TeamSetUI)
