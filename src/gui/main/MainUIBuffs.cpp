// The buffs that the own role carries, and how long they last. Opens under the head; a tap anywhere closes it.
#include "gui/main/MainUIBuffs.h"

#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"

std::vector<Buff> shownBuffs() {
    // A copy, so the filter leaves the role's own list as it is.
    std::vector<Buff> buffs = RoleController::getInstance().roleOtherVo.buffs;
    std::erase_if(buffs, [](const Buff& buff) {
        const BuffRow* row = BuffConfig::getBuffByBid(buff.bid);
        // Buffs without a config row go as well, and MainUIBuffs relies on that.
        return !row || row->isnotview || buff.bid == GameConfig::BuffBidConst::Hp || buff.bid == GameConfig::BuffBidConst::Mp;
    });
    return buffs;
}

// Fills its list anew from shownBuffs when it opens, whenever the buffs change, and once a second.
class MainUIBuffs final : public UIer {
public:
    MainUIBuffs() : UIer("BaseSystem.BuffLieBiao"), row_(takeRow("Panel_Buff")) {
        setDialog(0);
        show();
        on(EVENT_ROLE_BUFF_CHANGE, &MainUIBuffs::show);
        // The remaining time is worked out only while filling, so without this tick it would stand
        // still.
        every(1, [this](double) { show(); });
    }

private:
    void show() {
        getControl<ListView>("List_Buff")
            .fill(
                *row_, shownBuffs(),
                [this](Node& row, const Buff& buff) {
                    // No test for null is needed, as shownBuffs lets only buffs with a row
                    // through.
                    const BuffRow& kind = *BuffConfig::getBuffByBid(buff.bid);
                    getControl<Image>(row, "Image_Buff").setPicture(ResPathManager::getBuffIcon(kind.iconId));
                    setText(row, "Text_Buff", kind.name);
                    setText(row, "Text_ShuoMing", kind.desc);
                    // An end time of 0 means no limit and leaves the text empty. Otherwise the
                    // rest counts from the server's clock: an end at 1000 with the server at 940
                    // shows 60 seconds.
                    setText(
                        row, "Text_ShiJian", buff.end_time ? TimeUtils::sec2DayOrHourMinSec(buff.end_time - GM::getCurServerTime()) : "");
                },
                &Buff::bid);
    }

    std::unique_ptr<Node> row_;
};

WINDOW("main.MainUIBuffs", MainUIBuffs)
