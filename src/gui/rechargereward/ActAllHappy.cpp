// Points for what the player does in the game anyway, and rewards for points.
#include <algorithm>

#include "controls/Goals.h"
#include "core/config/GameConfig.h"
#include "core/pop/GameLinkUtil.h"
#include "core/system/GetConfig.h"
#include "ctrl/RechargeActController.h"
#include "ctrl/RoleController.h"
#include "gui/activity/ActivityPage.h"

class ActAllHappy final : public ActivityPage {
public:
    ActAllHappy() : ActivityPage("XianShiHuoDong.KuangHuan", GameConfig::ActivityIconId::allHappy, "word_xianshihuo_kuanghuan"), row_(takeRow("Panel_MuBiao")) {
        for (const auto event : {EVENT_ALL_HAPPY_UPDATE, EVENT_ALL_HAPPY_GET_REWARD}) on(event, &ActAllHappy::show);
        on([this](const msg::s13675&) { show(); });
        show();
    }

private:
    struct Aim { int id, done; Value row; };

    void show() {
        if (!acts_._allHappyInfo) return;
        const msg::s13675& state = *acts_._allHappyInfo;
        setText("Text_JiFen", fmt::format("当前积分：{}", state.point()));
        std::vector<Goal> goals;
        for (const msg::PointReward& row : state.reward()) {
            const bool isTaken = std::ranges::find(state.take_list(), row.point()) != state.take_list().end();
            goals.push_back({row.point(), goalState(state.point() >= row.point(), isTaken), Reward::list(row.items())});
        }
        boxes_.show(state.point(), goals);

        getControl<ListView>("ListView_MuBiao").fill(*row_, aims(), [this](Node& row, const Aim& aim) {
            const int most = aim.row["maxProc"].toInt();
            getControl<Image>(row, "Image_Icon").setPicture("UIImages/" + aim.row["icon"].text());
            setText(row, "Text_MuBiao", aim.row["desc"].text());
            setText(row, "Text_JiFen", fmt::format("+{}积分", aim.row["point"].toInt()));
            setText(row, "Text_CiShu", fmt::format("{}/{}", std::min(aim.done, most), most));
            const bool isDone = aim.done >= most;
            getControl(row, "Image_WanCheng").setVisible(isDone);
            auto& go = getControl(row, "Button_QianWang");
            go.setVisible(!isDone && GameLinkUtil::leadsAnywhere(aim.row["link"]));
            setControlTouch(go, [link = aim.row["link"]] { GameLinkUtil::link(link); });
        }, &Aim::id);
    }

    // Those for the role's level, what is left to do first. An aim's number is its place in the table.
    std::vector<Aim> aims() const {
        const int lev = RoleController::getInstance().roleBaseVo.lev;
        std::vector<Aim> all;
        for (const msg::GoalProgress& goal : acts_._allHappyInfo->dest_list()) {
            const Value& row = GetConfig("daily")["scoreDest"].at(static_cast<size_t>(std::max(goal.id(), 1)) - 1);
            if (row && row["levMin"].toInt() <= lev && lev <= row["levMax"].toInt()) all.push_back({goal.id(), goal.proc(), row});
        }
        std::ranges::stable_sort(all, {}, [](const Aim& aim) { return aim.done >= aim.row["maxProc"].toInt(); });
        return all;
    }

    RechargeActController& acts_ = RechargeActController::getInstance();
    const std::unique_ptr<Node> row_;
    GoalBar boxes_{getControl("Bar_JiangLi"), {.uiId = kHub, .claim = [this](int point) { if (!isOver()) acts_.c13677(GameConfig::ActivityIconId::allHappy, point); }}, GoalBar::ByValue};
};

WINDOW("rechargereward.ActAllHappy", ActAllHappy)
