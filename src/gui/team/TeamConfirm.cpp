// The ready check before a team enters its dungeon, or looks for opponents in the peak duel. Who says nothing agrees.
#include <cmath>

#include "core/config/DungConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "gui/team/TeamParts.h"

namespace {
// Runs a timed ready check: the base class draws the members, counts down and turns a tap or the
// end of the time into answer, which each subclass sends with its own request. The subclasses also
// settle when a reply from the team closes the window. Who is ready is stored in TeamController,
// and the handlers redraw from there.
constexpr int kPlaces = 3, kSeconds = 30, kDuelSeconds = 15;
constexpr double kStep = 0.1;
constexpr float kHead = 72;
}

class ReadyCheck : public UIer {
protected:
    ReadyCheck(int seconds, std::string_view heading) : UIer("ZuDuiXiTong.ZuDuiQueRen"), seconds_(seconds), left_(seconds) {
        getControl("ButtonClose").setVisible(false);
        setText("Text_fubenming", heading);
        setControlTouch("Button_queding", [this] { answer(true); });
        setControlTouch("Button_jujue", [this] {
            answer(false);
            close();
        });
        for (const auto event : {EVENT_TEAM_CREATE, EVENT_TEAM_REMOVE_TEAMMATE}) on(event, &ReadyCheck::showMembers);
        on(EVENT_TEAM_QUIT, &ReadyCheck::close);
        every(kStep, [this](double elapsed) { countDown(elapsed); });
    }
    // The first drawing waits for this call, because showMembers and countDown use isReady, note
    // and answer, and virtual calls from the base constructor would not reach the subclass.
    void ready() override {
        showMembers();
        countDown(0);
    }
    virtual void answer(bool isReady) = 0;
    virtual bool isReady(const msg::TeamMember& member) const { return member.is_ready(); }
    bool leads(const msg::TeamMember& member) const { return team_.isTeamLeader(member.role_id(), member.srv_id()); }

    // Places beyond the size of the team get nullptr and are drawn as empty.
    void showMembers() {
        for (int i = 0; i < kPlaces; ++i)
            showMember(getControl(fmt::format("Panel_juese{}", i + 1)),
                i < team_.getTeammateCount() ? &team_.teammateInfo[static_cast<size_t>(i)] : nullptr);
        // Goes through the whole team, not just the places shown, so that the own button is also
        // right for a member without a place. It is disabled once the own role counts as ready.
        for (const msg::TeamMember& member : team_.teammateInfo)  // a fourth one has no place
            if (isOwn(member)) getControl<Button>("Button_queding").setEnabled(!isReady(member));
    }
    static bool isOwn(const msg::TeamMember& member) { return RoleController::getInstance().isRole(member.role_id(), member.srv_id()); }

    void showMember(Node& place, const msg::TeamMember* member) {
        // The pointer is tested before each use, so an empty place is never dereferenced. isThere
        // means ready: until then the name stays blank and a question mark replaces the portrait.
        const bool isLeader = member && leads(*member), isThere = member && isReady(*member);
        auto& head = getControl<Image>(place, "Image_touxiang");
        head.setVisible(member);
        getControl(place, "Image_duizhang").setVisible(isLeader && isThere);
        setText(place, "Text_renming", isThere ? member->name() : "");
        auto& level = getControl<Label>(place, "Text_dengji");
        // Blanked first, since only the branch for a ready member writes it again.
        level.setText("");
        if (isThere) {
            ResPathManager::getRoleHead({.career = member->career(),
                .face_id = member->face_id(),
                .rid = member->role_id(),
                .srv_id = member->srv_id(),
                .imageHead = &head});
            GM::showRoleLevImg(member->lev(), &level, &getControl<Image>(place, "Image_dengji_bg"));
        } else head.setPicture("UIImages/common_tubiao_wenhao_qianlan.png");
        head.setSize(kHead, kHead);
        const bool isMe = member && isOwn(*member);
        getControl(place, "Image_Wo").setVisible(isMe && !isLeader);
        setText(place, "Text_hebing", isMe ? note() : "");
    }

    void countDown(double elapsed) {
        // Clamped to 0, as the last tick may overshoot. With 7.4 of 30 seconds left the bar stands
        // at about 24.7 percent and the text says 8: ceil shows 1 until the time is really over.
        left_ = std::max(0.0, left_ - elapsed);
        getControl<ProgressBar>("LoadingBar").setPercent(static_cast<float>(left_ / seconds_ * 100));
        setText("Text_miao", fill(Language::get("team", 8), static_cast<int>(std::ceil(left_))));
        if (left_ > 0) return;
        answer(true);
        close();
    }
    virtual std::string note() const { return ""; }  // below the own role

    TeamController& team_ = TeamController::getInstance();
    const int seconds_;
    double left_;
};

class TeamConfirm final : public ReadyCheck {
public:
    explicit TeamConfirm(const Args& args)
        : ReadyCheck(args.get<int>(0, kSeconds), TeamController::getInstance().teamTarget.name + " " + teamLevels()) {
        // A single refusal closes the check, while a consent only redraws the places.
        on(EVENT_TEAM_READY, [this](const msg::s11221& d) { d.is_ready() ? showMembers() : close(); });
    }

private:
    void answer(bool isReady) override { team_.c11221(isReady); }
    // The leader counts as ready without answering, so their portrait shows from the start and
    // their own confirm button is disabled.
    bool isReady(const msg::TeamMember& member) const override { return leads(member) || member.is_ready(); }
    std::string note() const override {
        // A result of 2 puts 3 into the text; 0 leaves the note empty.
        const int merged = DungController::getInstance().getDungMerge(DungConfig::getDataByBid(team_.teamTarget.arg2)["type"].toInt());
        return merged ? fill(Language::get("dungeon", 34), merged + 1) : "";
    }
};

// UI id 459. Here the leader confirms, too.
class TopDuelTeamConfirm final : public ReadyCheck {
public:
    explicit TopDuelTeamConfirm(const Args& args) : ReadyCheck(args.get<int>(0, kDuelSeconds), Language::get("topduel", 6)) {
        setText("Text_shuoming", Language::get("topduel", 5));
        on(EVENT_TOPDUEL_TEAM_READY, [this](const msg::s12213& d) {
            showMembers();
            // Anything but 1 ends the check at once. After a consent the window stays until no
            // member in teammateInfo is unready.
            if (d.is_ready() != 1 || std::ranges::all_of(team_.teammateInfo, &msg::TeamMember::is_ready)) close();
        });
        on(EVENT_TOPDUEL_MATCHING, [this] {  // who hadn't answered has left the team
            // The event closes the window only if matching is on; otherwise the check goes on.
            if (TopDuelController::getInstance().isTopDuelMatching) close();
        });
    }

private:
    void answer(bool isReady) override { TopDuelController::getInstance().c12213(isReady); }
};

WINDOW("team.TeamConfirm", TeamConfirm)
WINDOW("topduel.TopDuelTeamConfirm", TopDuelTeamConfirm)
