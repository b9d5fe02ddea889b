// The ready check before a team enters its dungeon. Who says nothing agrees.
#include <cmath>

#include "core/config/DungConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/DungController.h"
#include "ctrl/TeamController.h"
#include "engine/base/Format.h"
#include "gui/team/TeamParts.h"

namespace {
constexpr int kPlaces = 3, kSeconds = 30;
constexpr double kStep = 0.1;
constexpr float kHead = 72;
}

class TeamConfirm final : public UIer {
public:
    explicit TeamConfirm(const Args& args) : UIer("ZuDuiXiTong.ZuDuiQueRen"), seconds_(args.get<int>(0, kSeconds)), left_(seconds_) {
        getControl("ButtonClose").setVisible(false);
        setText("Text_fubenming", team_.teamTarget.name + " " + teamLevels());
        setControlTouch("Button_queding", [this] { team_.c11221(true); });
        setControlTouch("Button_jujue", [this] {
            team_.c11221(false);
            close();
        });
        on(EVENT_TEAM_READY, [this](const msg::s11221& d) { d.is_ready() ? showMembers() : close(); });
        on(EVENT_TEAM_CREATE, &TeamConfirm::showMembers);
        on(EVENT_TEAM_QUIT, &TeamConfirm::close);
        on(EVENT_SCENE_MODE_CHANGE, &TeamConfirm::close);
        every(kStep, [this](double elapsed) { countDown(elapsed); });
        showMembers();
        countDown(0);
    }

private:
    void showMembers() {
        for (int i = 0; i < kPlaces; ++i) showMember(getControl(fmt::format("Panel_juese{}", i + 1)), i < team_.getTeammateCount() ? &team_.teammateInfo[static_cast<size_t>(i)] : nullptr);
        for (const msg::TeamMember& member : team_.teammateInfo)         // a fourth one has no place
            if (isOwn(member)) getControl<Button>("Button_queding").setEnabled(!isReady(member));
    }
    static bool isOwn(const msg::TeamMember& member) { return RoleController::getInstance().isRole(member.role_id(), member.srv_id()); }
    bool leads(const msg::TeamMember& member) const { return team_.isTeamLeader(member.role_id(), member.srv_id()); }
    bool isReady(const msg::TeamMember& member) const { return leads(member) || member.is_ready(); }

    void showMember(Node& place, const msg::TeamMember* member) {
        const bool isLeader = member && leads(*member), isThere = member && isReady(*member);
        auto& head = getControl<Image>(place, "Image_touxiang");
        head.setVisible(member);
        getControl(place, "Image_duizhang").setVisible(isLeader);
        setText(place, "Text_renming", isThere ? member->name() : "");
        auto& level = getControl<Label>(place, "Text_dengji");
        level.setText("");
        if (isThere) {
            ResPathManager::getRoleHead({.career = member->career(), .face_id = member->face_id(), .rid = member->role_id(), .srv_id = member->srv_id(), .imageHead = &head});
            GM::showRoleLevImg(member->lev(), &level, &getControl<Image>(place, "Image_dengji_bg"));
        } else head.setPicture("UIImages/common_tubiao_wenhao_qianlan.png");
        head.setSize(kHead, kHead);
        if (!member || !isOwn(*member)) return;
        getControl(place, "Image_Wo").setVisible(!isLeader);
        const int merged = DungController::getInstance().getDungMerge(DungConfig::getDataByBid(team_.teamTarget.arg2)["type"].toInt());
        setText(place, "Text_hebing", merged ? fill(Language::get("dungeon", 34), merged + 1) : "");
    }

    void countDown(double elapsed) {
        left_ = std::max(0.0, left_ - elapsed);
        getControl<ProgressBar>("LoadingBar").setPercent(static_cast<float>(left_ / seconds_ * 100));
        setText("Text_miao", fill(Language::get("team", 8), static_cast<int>(std::ceil(left_))));
        if (left_ > 0) return;
        team_.c11221(true);
        close();
    }

    TeamController& team_ = TeamController::getInstance();
    const int seconds_;
    double left_;
};

WINDOW("team.TeamConfirm", TeamConfirm)
