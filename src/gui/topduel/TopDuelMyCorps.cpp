// UI id 577: the own corps and its members. Who leads it takes care of it here, the others can leave.
#include "core/config/CareerConfig.h"
#include "core/message/Message.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/topduel/CorpsParts.h"

namespace {

// Keeps a view of the controller's topDuelInfo, which the page reads afresh through info() instead
// of holding a copy. Events redraw it, and one that arrives with no corps id closes the whole
// window. Changes go out as requests or through panels added on top, and nothing is altered
// locally beforehand.
constexpr int kUi = 577;
constexpr int kDisbands = 45808, kLeaves = 45809;  // notices
constexpr int kNobodyElse = 12;  // a text

}  // namespace

class TopDuelMyCorps final : public BaseWindow {
public:
    explicit TopDuelMyCorps(const Args& args) : BaseWindow(kUi, args) { navList = {{1, "topduel.TopDuelCorpsPage"}}; }
};

class TopDuelCorpsPage final : public UIer {
public:
    TopDuelCorpsPage() : UIer("DianFengDuiJue.ZhanDuiJieMian") {
        setControlTouch("Button_3", [this] { add("topduel.TopDuelCorpsNameChange"); });
        setControlTouch("Button_yaoqing", [this] { add("topduel.TopDuelCorpsInvite"); });
        setControlTouch("Button_zhuanyi", [this] { choose("topduel.TopDuelCorpsLeaderChange"); });
        setControlTouch("Button_tichu", [this] { choose("topduel.TopDuelCorpsMemberKick"); });
        setControlTouch("Button_jiesan", [this] { end(kDisbands, &TopDuelController::c12233); });
        setControlTouch("Button_tuichu", [this] { end(kLeaves, &TopDuelController::c12232); });
        // A corps id of 0 means that the role belongs to no corps any more, so there is nothing
        // left to show.
        on(EVENT_TOPDUEL_INFO, [this] { info().corps_id() ? show() : window().close(); });
        on(EVENT_TOPDUEL_NAME_UPDATE, &TopDuelCorpsPage::showName);
        // Known data is drawn at once and then asked for again. A missing corps does not close the
        // window here, only a later EVENT_TOPDUEL_INFO does.
        if (info().corps_id()) show();
        duel_.c12220();
    }

private:
    const msg::s12220& info() const { return duel_.topDuelInfo; }
    // The page may sit in a window or stand alone; closing has to hit the outer one if there is
    // one.
    UIer& window() { return host() ? *host() : *this; }
    void add(std::string_view panel) { UIManager::addPanel(*this, create(panel)); }
    // The leader counts as a member, so a size of 1 leaves nobody to choose and only a message
    // appears.
    void choose(std::string_view panel) {
        info().members_size() > 1 ? add(panel) : Message::showMsg(Language::get("topduel", kNobodyElse));
    }
    void end(int notice, void (TopDuelController::*request)()) {
        // The callback runs after the player's answer, when this page may be gone. It therefore
        // captures the controller and a weak handle to the window, but not the page itself. The
        // window closes right after the request, without waiting for a reply.
        SysDialogNewBox::show({.msgId = notice, .callback = [&duel = duel_, request, window = Weak(&window())] {
                                   (duel.*request)();
                                   if (window) window->close();
                               }});
    }

    void showName() { setText("Text_zhanduiming", info().corps_name()); }
    void show() {
        // The five buttons of the leader and the one for leaving exclude each other, so a leader
        // can disband the corps but not leave it from here.
        const bool leads = duel_.isCorpsLeader();
        for (const char* button : {"Button_3", "Button_jiesan", "Button_tichu", "Button_zhuanyi", "Button_yaoqing"})
            getControl(button).setVisible(leads);
        getControl("Button_tuichu").setVisible(!leads);
        showName();
        showCorpsFlag(getControl<Image>("Image_ditu"), info().icon());
        setText("Text_jifen", std::to_string(info().scores()));
        setText("Text_duanwei", duel_.kContest.dan(info().dan_id())["danName"].text());
        // Panels count from 1 and members from 0. With two members, Panel_1 and Panel_2 take
        // members 0 and 1, and the panels after them show Image_kongque.
        for (int i = 0; i < TopDuelController::kCorpsFull; ++i) {
            Node& place = getControl(fmt::format("Panel_{}", i + 1));
            const bool isTaken = i < info().members_size();
            getControl(place, "Image_kongque").setVisible(!isTaken);
            getControl(place, "Panel_yijiaru").setVisible(isTaken);
            // The test also keeps members(i) from being read past the end of the list.
            if (isTaken) showMember(place, info().members(i));
        }
    }
    void showMember(Node& place, const msg::CorpsMember& member) {
        showCorpsMember(place, member);
        getControl(place, "Image_duizhang").setVisible(member.is_leader());
        RoleController::showRoleLev(&getControl<Label>(place, "Text_dengji"), member.lev(), true);
        setText(place, "Text_zhiye", CareerConfig::getCareerName(member.career(), member.career_sub()));
    }

    TopDuelController& duel_ = TopDuelController::getInstance();
};

WINDOW("topduel.TopDuelMyCorps", TopDuelMyCorps)
WINDOW("topduel.TopDuelCorpsPage", TopDuelCorpsPage)
