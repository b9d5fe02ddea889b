// The demon abyss: for one player or a team. Each run takes an item and is followed by a rest; several can be merged into one.
#include "controls/ItemIcon.h"
#include "controls/ItemPrice.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "gui/dungeon/DungeonTab.h"
#include "gui/dungeon/TeamEntry.h"

using namespace GameConfig;

// Lets the player enter the demon abyss alone, with a team or through matching, and all three ways
// pass mayEnter first. The rest is worked out from the end time that DungController holds and is
// redrawn each second as well as on its event. The number of merged runs sets the price shown and
// the price checked, so both come from price. Merging goes through a window of its own, and the
// box follows the state that comes back.
class DungeonExp final : public DungeonTab {
public:
    explicit DungeonExp(const Args& args)
        : DungeonTab("FuBenXiTong.EMoShenYuan", DungeonType::demon, {}, DungController::dungExpBid), buys_(args.get<bool>(1)) {
        setControlTouch("Btn_DanRen", [this] {
            if (mayEnter()) enter();
        });
        setControlTouch("Btn_DuiWu", [this] {
            if (mayEnter()) enterWithTeam(TeamType::demon, dungeon);
        });
        setControlTouch("Btn_ZiDong", [this] {
            if (mayEnter()) matchTeam(TeamType::demon, dungeon);
        });
        setControlTouch("Button_guan", &DungeonExp::endRest);
        // A tick has to pass the checks in merge; taking it away is sent at once.
        merges_.onChange([this](bool merges) { merges ? merge() : dungeons_.c11167(DungeonType::demon, 0, 1); });
        showNewTeam(*this);
        on(EVENT_DUNG_TIMES, [this] {
            // The order keeps the wish until the runs are known. The exchange then clears it, so
            // the offer is made once and not with each later update.
            if (runs.today() && std::exchange(buys_, false)) runs.isLeft();
        });
        on(EVENT_DUNG_CD, &DungeonExp::showRest);
        on(EVENT_DUNG_MERGE, &DungeonExp::showPrice);
        every(1, [this](double) { showRest(); });

        askRuns();
        showInfo();
        ItemIcon::in(getControl("Image_ItemReward"), row["showReward"].at(0).at(0).toInt()).setItemTipEx(kPrice);
        showRest();
        showPrice();
    }

private:
    static constexpr int kPrice = 344, kMerge = 582, kMergeRules = 34401, kAsksGold = 34404;

    int64_t rest() const {
        const auto end = dungeons_.dungCDTbl.find(dungeon);
        // No entry means no rest. The difference turns negative once the end has passed, so
        // callers test for more than 0.
        return end == dungeons_.dungCDTbl.end() ? 0 : end->second - GM::getCurServerTime();
    }
    void showRest() {
        getControl("Image_cd").setVisible(rest() > 0);
        setText("Text_timer", TimeUtils::sec2MinSec(rest()));
    }
    void endRest() {
        // The callback holds the dungeon's bid and not this tab, so it does not depend on the tab
        // still being open.
        SysDialogNewBox::show({.msgId = kAsksGold, .params = {misc_["enter_cd_gold"].toText()}, .callback = [bid = dungeon] {
                                   DungController::getInstance().c11161(bid, 1);
                               }});
    }

    Reward price() const {
        Reward price = Reward::of(row["enterCost"]);
        // The stored number counts the runs added to the first: 0 costs one entry, and 2 makes a
        // cost of 1 into 3.
        price.num *= dungeons_.getDungMerge(DungeonType::demon) + 1;
        return price;
    }
    void showPrice() {
        ItemPrice::in(getControl("Image_EnterNeed"), price(), kPrice);
        merges_.setChecked(dungeons_.getDungMerge(DungeonType::demon) > 0);
    }

    bool mayEnter() {
        // The rest is checked first, then the runs, then the items, so the player hears of one
        // obstacle at a time.
        if (rest() > 0) return Message::showMsg(Language::get("dungeontips", 26)), false;
        return runs.isLeft(16) && !GM::showItemSourceTips({price()});
    }

    // The box is ticked only once the server has merged them.
    void merge() {
        merges_.setChecked(false);
        const int lev = misc_["compose_lev"].toInt();
        // Stays empty until the runs are known, and then a tick opens nothing. The level is
        // checked before that, and fewer than two runs left cannot be merged.
        const auto today = runs.today();
        if (Hooks::roleLevel() < lev) Message::showMsg(fill(Language::get("dungeon", 29), RoleController::getTextLev(lev)));
        else if (today && today->left < 2) Message::showMsg(Language::get("dungeon", 30));
        else if (today) UIManager::loadUILayer(kMerge, DungeonType::demon, dungeon, misc_["compose_gold"].toInt(), kMergeRules);
    }

    DungController& dungeons_ = DungController::getInstance();
    const Value& misc_ = GetConfig("misc");
    CheckBox& merges_ = getControl<CheckBox>("CheckBox_HeBing");
    bool buys_;  // offers a run as soon as it is known that none is left
};

WINDOW("dungeon.DungeonExp", DungeonExp)
