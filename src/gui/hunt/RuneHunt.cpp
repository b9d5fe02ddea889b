// The hunt for runes: free once in a while, else for tokens. One screen shows what can be won and what others have won, the other
// what a hunt has brought. Both hunt on.
#include <algorithm>

#include "controls/OneByOne.h"
#include "controls/RuneIcon.h"
#include "core/config/OpenFeaturesConfig.h"
#include "core/config/RuneConfig.h"
#include "core/config/ShopConfig.h"
#include "core/message/Message.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/items/RuneController.h"
#include "gui/hunt/Hunt.h"
#include "rune.pb.h"

namespace {

// RuneHunt supplies the costs and the request to the common TreasureHunt, and RuneHunter adds the
// two buttons and the countdown that both screens share. A tap becomes a free request or a draw
// for tokens, depending on the time left. The answer frees ask_, and EVENT_RUNE_GET renews the
// countdown and, in RuneGetShow, the runes on view. RuneGetBaseUI is the frame that leads to the
// first screen, if the feature is open.
constexpr int kWindow = 413, kRedTip = 130, kFeature = 184;

RuneController& runes() { return RuneController::getInstance(); }

// With kMindsGold false, draw does not compare the price with the player's gold: once he agrees,
// the request goes out and the server decides.
struct RuneHunt : TreasureHunt<RuneHunt> {
    static constexpr int kAskGold = 38103;
    static constexpr bool kMindsGold = false;
    static const Value& drawOf(int kind) { return RuneConfig::getRuneGetCostByType(kind); }
    static int token() { return drawOf(RuneController::Once)["itemBid"].toInt(); }
    static int64_t tokenPrice() { return QuickBuyConfig::getIdByBidAndSource(token(), 1)["val"].toInt64(); }
    static void request(int kind, bool buysTokens) { runes().c12318(kind, buysTokens); }
};

}  // namespace

struct RuneGetBaseUI final : BaseWindow {
    // A token in the bag leads here, too, before the role has climbed high enough.
    static std::unique_ptr<UIer> make(const Args& args) {
        // While the feature is locked no window is made; the player gets its lock tip, if it has
        // one, and the caller a null pointer.
        if (Hooks::isFunctionOpenById(kFeature)) return std::make_unique<RuneGetBaseUI>(args);
        if (const Feature* feature = OpenFeaturesConfig::getFeaturesByOpenId(kFeature)) Message::showMsg(feature->lockTips);
        return nullptr;
    }
    explicit RuneGetBaseUI(const Args& args) : BaseWindow(kWindow, args) { navList = {{1, "rune.RuneGetUI"}}; }
};

// The two buttons, and when the next free hunt comes.
class RuneHunter : public UIer {
protected:
    // The label of the tokens on a button; of what stands out.
    struct Looks {
        const char *count, *color;
    };
    RuneHunter(std::string_view layout, const Looks& looks) : UIer(layout), looks_(looks) {
        for (const auto& [name, kind] : kButtons) {
            setText(getControl(name), looks_.count, std::to_string(RuneHunt::tokensFor(kind)));
            setControlTouch(name, [this, kind] { hunt(kind); });
        }
        on(EVENT_RUNE_GET, &RuneHunter::showTime);
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kRedTip) showRed(), showTime();  // after a lost connection, too
        });
        on([this](const msg::s12318&) { ask_.answered(); });
        showTime();
        showRed();
    }
    void rest() {  // no draw for a moment
        // An empty question, answered at once, sends nothing. It goes through the ask_ that the
        // buttons use, so the pause holds for them, too.
        ask_([] {});
        ask_.answered();
    }
    static constexpr std::pair<const char*, int> kButtons[] = {
        {"Button_YiCi", RuneController::Once}, {"Button_ShiCi", RuneController::TenTimes}};

private:
    // Seconds by the server's clock, above zero while the player must wait; zero or less means a
    // free hunt.
    static int64_t timeLeft() { return runes().runeGetTime - GM::getCurServerTime(); }

    void hunt(int kind) {
        // Only a single hunt can be free. If runeGetTime is 1000 and the server's time 1010, -10
        // are left: the request goes out as Free, with no look at tokens and no question about
        // gold. Ten hunts are paid for in any case.
        if (kind == RuneController::Once && timeLeft() <= 0) ask_([] { RuneHunt::request(RuneController::Free, false); });
        else RuneHunt::draw(ask_, kind, true);
    }

    // Its zero shows for a second, too.
    void showTime() {
        // Several events lead here, and without this each would leave one more timer running.
        TimerTool::remove(waiting_);
        showLeft(timeLeft() > 0);
        // Begins above zero but goes on at zero. With 2 seconds left it shows 2, 1 and 0; at -1
        // showLeft gets false, removes the timer and shows the text for a free hunt. A tap at 0 is
        // already free.
        if (timeLeft() > 0) waiting_ = every(1, [this](double) { showLeft(timeLeft() >= 0); });
    }
    void showLeft(bool waits) {
        if (!waits) TimerTool::remove(waiting_);
        getControl<RichText>("Text_DaoJiShi")
            .setText(
                waits ? fmt::format("<font color='{}'>{}</font>", looks_.color, TimeUtils::sec2HourMinSec(timeLeft())) + say(21) : say(20));
        Node& once = getControl("Button_YiCi");
        // A free hunt takes no tokens, so their row goes and the text of the button changes with
        // it.
        getControl(once, "Row_XiaoHao").setVisible(waits);
        setText(once, "Text_YiCi", Language::get("rune", waits ? 24 : 23));
    }
    std::string say(int text) const { return ::fill(Language::get("rune", text), looks_.color); }

    void showRed() {
        // The free hunt is taken from the controller's flag here, not from timeLeft, so the end of
        // the countdown alone does not light the point; the event for kRedTip does.
        GM::updateRedPoint(&getControl("Button_YiCi"), runes().isFreeGet || RuneHunt::canDraw(RuneController::Once));
        GM::updateRedPoint(&getControl("Button_ShiCi"), RuneHunt::canDraw(RuneController::TenTimes));
    }

    const Looks looks_;
    const AskOnce ask_{*this};
    Timer waiting_;
};

class RuneGetUI final : public RuneHunter {
public:
    RuneGetUI() : RuneHunter("XunBaoXiTong.FuWenXunBao", {"Text_ShuLiang", "#7CE8B4"}) {
        std::vector<int> types;
        // One row for each type the role has unlocked, in the order of the table, with a rune of
        // each quality from 1 to 4.
        for (const Value& type : RuneConfig::getAllType().items())
            if (runes().runeUnlocked.contains(type.toInt())) types.push_back(type.toInt());
        getControl<ListView>("ListView_FuWen").fill(*takeRow("Panel_Position"), types, [this](Node& row, int type) {
            for (int quality = 1; quality <= 4; ++quality)
                RuneIcon::in(getControl(row, fmt::format("Panel_{}", quality)), RuneConfig::getRuneId(type, quality)).setItemTips();
        });
        on(EVENT_RUNE_GET_REWORD, &RuneGetUI::addRecords);
        runes().c12319();
    }

private:
    void addRecords(const msg::s12319& d) {
        auto& list = getControl<ListView>("ListView_MingDan");
        // Backwards, so that the first record of the message ends at the bottom, where the list
        // then jumps. Three records are added as 2, 1, 0, and those of a later message go below
        // them.
        for (int i = d.list_size() - 1; i >= 0; --i) {
            const Value& rune = RuneConfig::getRuneInfoById(d.list(i).rune_id());
            // A rune unknown to the table has neither name nor quality to show, so its record is
            // left out.
            if (!rune) continue;
            auto* line = list.push(std::make_unique<RichText>("", 20));
            line->setWidth(list.size().width);
            line->setText(::fill(Language::get("rune", 26), escapeMarkup(d.list(i).name()),
                GameConfig::ColorMap::itemEx(rune["qly"].toInt()), rune["name"].text()));
        }
        list.jumpToPercent(100);
    }
};

class RuneGetShow final : public RuneHunter {
public:
    explicit RuneGetShow(const Args& args) : RuneHunter("XunBaoXiTong.HuoDeFuWen", {"Text_1", "#5AE2A6"}) {
        addAlertBackground(0.9f);
        for (const auto& [name, kind] : kButtons)
            setText(getControl(name), "Text_YuanBao", std::to_string(RuneHunt::goldFor(RuneHunt::tokensFor(kind))));
        rest();  // a double tap in the window below ends on the buttons here
        // A further hunt from here does not open another window: its runes replace those on view.
        on(EVENT_RUNE_GET, &RuneGetShow::show);
        show(args.get<msg::s12318>());
    }

private:
    void show(const msg::s12318& won) {
        std::vector<int> ids(won.rune_id().begin(), won.rune_id().end());
        // Unknown runes go before the spacing is worked out, or they would leave gaps. A rune won
        // twice stays twice.
        std::erase_if(ids, [](int id) { return !RuneConfig::getRuneInfoById(id); });
        Node& panel = getControl("Panel_FuWen");
        // The runes of the hunt before would otherwise stay beneath the new ones.
        panel.removeChildren();
        // The first and the last icon touch the edges. In a panel 600 wide, five icons of 100
        // would be (600 - 100) / 4 = 125 apart, with their middles at 50, 175, 300, 425 and 550.
        const float half = GameConfig::RuneIconSize.width / 2,
                    apart = ids.size() > 1 ? (panel.size().width - 2 * half) / static_cast<float>(ids.size() - 1) : 0;
        for (size_t i = 0; i < ids.size(); ++i) {
            auto* icon = panel.make<RuneIcon>(ids[i]);
            // A single rune has no spacing and stands in the middle; so do all of them if the
            // panel is no wider than one icon.
            icon->setPosition(apart > 0 ? half + apart * static_cast<float>(i) : panel.size().width / 2, panel.size().height / 2);
            icon->playQlyEffect();
            OneByOne::land(*icon, static_cast<double>(i) * 0.13, 1.5f, 0.13);
        }
        setText("Text_SuiPianShuLiang", std::to_string(won.rune_pieces()));
        setText("Text_RongHeShiShuLiang", std::to_string(won.rune_compose_st()));
        // Not each hunt brings these, and a zero is hidden rather than shown.
        getControl("Panel_RongHeShi").setVisible(won.rune_compose_st() > 0);
    }
};

WINDOW("rune.RuneGetBaseUI", RuneGetBaseUI)
WINDOW("rune.RuneGetUI", RuneGetUI)
WINDOW("rune.RuneGetShow", RuneGetShow)
