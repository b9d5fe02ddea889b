// Lists of players with which a leader decides who is in the corps of the peak duel, and who leads it next.
#include "controls/Tabber.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/TopDuelController.h"
#include "engine/base/Format.h"
#include "gui/team/TeamParts.h"

namespace {

constexpr int kHandsOver = 45806, kKicks = 45807;  // notices
enum Words { KickTitle = 13, Kick = 14 };
constexpr int kPower = 33;  // a text

std::string powerOf(const auto& player) { return fill(Language::get("arena", kPower), player.power()); }

}  // namespace

// A tab asks the server for one kind of player, and the list is filled when the answer arrives as
// an event. Until then the former rows stay.
class TopDuelCorpsInvite final : public UIer {
public:
    TopDuelCorpsInvite() : UIer("DianFengDuiJue.ZhanDuiYaoQing"), row_(takeRow("Image_bar")) {
        setDialog();
        // Hidden on the pattern, so that the rows made from it come without this button.
        getControl(*row_, "Button_no").setVisible(false);
        getControl<ListView>("ListView").setScrollBar(false);
        on(EVENT_TOPDUEL_CORPS_INVITE, &TopDuelCorpsInvite::show);
        for (const char* kind : {"Button_friend", "Button_faction"}) kinds_.addBtn(getControl(kind));
        // Comes after the listener is registered, so that the answer to the first request finds
        // it.
        kinds_.focusOn(0);
    }

private:
    // The index follows the order in which the constructor adds the buttons: 0 is friends, 1 the
    // guild.
    void choose(int index) { duel_.c12234(index ? TopDuelController::OfGuild : TopDuelController::OfFriends); }
    void show(const msg::s12234& d) {
        getControl<ListView>("ListView").fill(*row_, d.mem(), [this](Node& row, const msg::CorpsPlayer& who) {
            showPlayer(*this, row, who);
            auto& button = getControl<Button>(row, "Button_yaoqing");
            // Enabled anew in case the row's button was disabled for the player it showed before.
            button.setEnabled(true);
            // The ids are copied, because the message they come from may be gone by the time of
            // the tap.
            setControlTouch(button, [this, &button, rid = who.rid(), srvId = who.srv_id()] {
                // Stops a second tap from sending the same invitation again.
                button.setEnabled(false);
                duel_.c12217(TopDuelController::Invitation, rid, srvId, 0);
            });
        });
    }

    TopDuelController& duel_ = TopDuelController::getInstance();
    const std::unique_ptr<Node> row_;
    Tabber kinds_{this, &TopDuelCorpsInvite::choose};
};

// Who has applied. Rows stay when they are answered, or when somebody else has settled it.
class TopDuelCorpsJoinApply final : public UIer {
public:
    TopDuelCorpsJoinApply() : UIer("DianFengDuiJue.RuDuiShenQing") {
        setDialog();
        getControl<ListView>("ListView").setScrollBar(false);
        setControlTouch("Button_qingkong", [this] {
            // Goes through a copy, as an answer may change the controller's list during the loop.
            // Only those who still wait there are refused, not every row on show.
            for (const msg::CorpsPlayer& one : std::vector(duel_.corpsApplicants)) answer(one, false);
            close();
        });
        on(EVENT_TOPDUEL_CORPS_APPLY, [this](const std::vector<msg::CorpsPlayer>& fresh) { add(fresh); });
        on(EVENT_TOPDUEL_INFO, &TopDuelCorpsJoinApply::show);
        add(duel_.corpsApplicants);
    }

private:
    // Both ids have to match: role 7 of one server is not role 7 of another. The result refers to
    // who and must not outlive it.
    static auto is(const msg::CorpsPlayer& who) {
        return [&who](const msg::CorpsPlayer& one) { return one.rid() == who.rid() && one.srv_id() == who.srv_id(); };
    }
    void add(const std::vector<msg::CorpsPlayer>& fresh) {
        // Adds only those not listed yet, at the end, so rows keep their places: A and B followed
        // by a fresh B and C give A, B, C.
        for (const msg::CorpsPlayer& one : fresh)
            if (std::ranges::none_of(shown_, is(one))) shown_.push_back(one);
        show();
    }
    void answer(const msg::CorpsPlayer& who, bool agrees) {
        duel_.c12218(TopDuelController::Application, who.rid(), who.srv_id(), agrees, 0);
    }

    void show() {
        getControl<ListView>("ListView").fill(*row_, shown_, [this](Node& row, const msg::CorpsPlayer& who) {
            showPlayer(*this, row, who);
            setText(row, "Text_zhanli", powerOf(who));
            for (const bool agrees : {true, false}) {
                auto& button = getControl<Button>(row, agrees ? "Button_yes" : "Button_no");
                // The controller's list decides whether an answer is still possible, while shown_
                // only decides which rows there are.
                button.setEnabled(std::ranges::any_of(duel_.corpsApplicants, is(who)));
                // Captures a copy of the player, since a reference into shown_ would dangle once
                // the vector grows.
                setControlTouch(button, [this, who, agrees] {
                    answer(who, agrees);
                    show();
                });
            }
        });
    }

    TopDuelController& duel_ = TopDuelController::getInstance();
    const std::unique_ptr<Node> row_ = takeRow("Image_bar");
    std::vector<msg::CorpsPlayer> shown_;
};

// The leader does something with one of the others.
class TopDuelCorpsMembers : public UIer {
protected:
    using Request = void (TopDuelController::*)(int64_t rid, const std::string& srvId);
    // Derived classes differ only in what they pass here. An empty title or caption leaves the
    // layout's own text, and request is the controller's method that is called after the player
    // confirms.
    TopDuelCorpsMembers(const std::string& title, const std::string& caption, int notice, Request request)
        : UIer("DianFengDuiJue.ZhuanYiDuiZhang"), caption_(caption), notice_(notice), request_(request) {
        setDialog();
        if (!title.empty()) setText("Text_Title", title);
        on(EVENT_TOPDUEL_INFO, &TopDuelCorpsMembers::show);
        show();
    }

private:
    void show() {
        const auto& members = duel_.topDuelInfo.members();
        // Runs over the places and not over the members, so that those left over are hidden: with
        // two members, Image_teammate3 is the first to go. Members beyond the last place are not
        // shown.
        for (int i = 0; i < TopDuelController::kCorpsFull; ++i) {
            Node& row = getControl(fmt::format("Image_teammate{}", i + 1));
            row.setVisible(i < members.size());
            if (i < members.size()) showMember(row, members[i]);
        }
    }
    void showMember(Node& row, const msg::CorpsMember& member) {
        showPlayer(*this, row, member);
        setText(row, "Text_zhanli", powerOf(member));
        getControl(row, "Image_duizhang").setVisible(member.is_leader());
        getControl(row, "Button_no").setVisible(false);
        // The leader's own row offers no action, as both requests are aimed at somebody else.
        getControl(row, "Button").setVisible(!member.is_leader());
        if (!caption_.empty()) setText(row, "Text_yes", caption_);
        setControlTouch(getControl(row, "Button"), [this, rid = member.rid(), srvId = member.srv_id()] {
            // The notice may outlast this window, so its callback holds copies of the ids and only
            // a weak link to the window. If the window is gone, the request is still sent and just
            // the closing is skipped.
            SysDialogNewBox::show({.msgId = notice_, .callback = [&duel = duel_, request = request_, rid, srvId, window = Weak(this)] {
                                       (duel.*request)(rid, srvId);
                                       if (window) window->close();
                                   }});
        });
    }

    TopDuelController& duel_ = TopDuelController::getInstance();
    const std::string caption_;
    const int notice_;
    const Request request_;
};

// Passes no texts, since the layout is already worded for handing over the lead.
class TopDuelCorpsLeaderChange final : public TopDuelCorpsMembers {
public:
    TopDuelCorpsLeaderChange() : TopDuelCorpsMembers("", "", kHandsOver, &TopDuelController::c12230) {}
};

// Borrows the layout for handing over the lead, and so has to replace both its title and the
// caption of its buttons.
class TopDuelCorpsMemberKick final : public TopDuelCorpsMembers {
public:
    TopDuelCorpsMemberKick()
        : TopDuelCorpsMembers(Language::get("topduel", KickTitle), Language::get("topduel", Kick), kKicks, &TopDuelController::c12231) {}
};

WINDOW("topduel.TopDuelCorpsInvite", TopDuelCorpsInvite)
WINDOW("topduel.TopDuelCorpsJoinApply", TopDuelCorpsJoinApply)
WINDOW("topduel.TopDuelCorpsLeaderChange", TopDuelCorpsLeaderChange)
WINDOW("topduel.TopDuelCorpsMemberKick", TopDuelCorpsMemberKick)
