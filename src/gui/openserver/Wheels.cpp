// The wheels of fortune after a server's opening: a spin costs gold, and brings a multiple of it, as gold or as bound gold.
#include <cmath>

#include "controls/Price.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/EventIcon.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

// A spin is an exchange in two steps. The button checks limits and price and sends a Turn, the
// answer names the sector and swings the needle, and only when it stands does a Claim go out. The
// sectors shown are those of the next spin, so they must not be redrawn while the needle moves or
// rests on what was won; isTurning_ and won_ guard that. The two windows at the end differ only in
// their layout and their Wheel values.
class WheelWindow : public ActivityPage {
protected:
    struct Wheel {
        int id, mark, rule;  // its openServerID, that of the day's first opening, a row of the table `rule`
        const char* icon;
        // Both windows use the same message types, so each gets its own pair of events: one starts
        // the needle, the other feeds the list of wins.
        Event<void> turned, records;
    };
    WheelWindow(std::string_view layout, const Wheel& wheel)
        : ActivityPage(layout, 0), id_(wheel.id), record_(takeRow<RichText>("Text_JiLu")) {
        EventIcon::calm(wheel.icon, {"Effect"});
        SetController::getInstance().c10920(1, wheel.mark);
        setControlTouch("Button_Tips", [rule = wheel.rule] { UIManager::addTipLayer(create("DungRuleTips", Args(rule))); });
        setControlTouch("Button_Choujiang", &WheelWindow::spin);
        on(wheel.turned, [this](const msg::s13607& d) { turn(d.id()); });
        // The claim's answer arrives while won_ is set, so it leaves the sectors alone and the
        // timer shows the new ones later.
        on([this](const msg::s13607&) {  // claimed, or asked for after a lost connection
            if (!isTurning_ && !won_) showSectors();
        });
        on(wheel.records, [this](const msg::s13608& d) { showRecords(d); });
        on(EVENT_ROLE_ASSETS_CHANGE, &WheelWindow::showMoney);
        on(EVENT_OPEN_SERVER_DAY, &WheelWindow::showSectors);
        opening().c13608(id_);
        showDays([this] { return opening().daysLeft(id_); });
        showSectors();
        showMoney();
    }

private:
    static constexpr int kSectors = 8;
    static constexpr float kSector = 360.f / kSectors;

    static OpenServerController& opening() { return OpenServerController::getInstance(); }
    Price price() const { return {"gold", opening().nextSpin(id_).at(0)["costGold"].toInt64()}; }

    void spin() {
        constexpr int kMoreByVip = 51201, kRecharge = 303, kVipTab = 4;
        if (isTurning_ || ask_.isWaiting() || opening().nextSpin(id_).empty()) return;
        if (SetController::getInstance().createTooDearTips(price())) return;
        const int used = opening().spinsUsed(id_);
        // The final limit is tested before the present one. With 3 spins allowed and 8 at most,
        // the 4th try offers the way to more spins, while the 9th only gets a message.
        if (used >= opening().mostSpins(id_)) return Message::showMsg(Language::get("openServer", 17));
        if (used >= opening().spinsAllowed(id_)) {
            SysDialogNewBox::show({.msgId = kMoreByVip, .callback = [] { UIManager::loadUILayer(kRecharge, Tag{kVipTab}); }});
            return;
        }
        // A spin within the seconds of looking ends them early, so that the needle turns over the
        // sectors it is about to choose from.
        TimerTool::remove(won_);
        showSectors();
        ask_([this] { opening().c13607(OpenServerController::Turn, id_); });
    }

    // Back to the top, some rounds, and on to what was won. Whoever closes the window meanwhile gets it, too.
    void turn(int won) {
        constexpr float kRounds = 5, kPerSector = 0.0375f, kLook = 3;  // seconds
        Node& pointer = getControl("Node_ZhiZhen");
        // Taking back the present angle costs less than one round, hence the extra round: at least
        // kRounds full ones remain. From 0 degrees, won = 13 gives sector 3, so 2160 + 135 = 2295
        // degrees in 0.0375 * 51, about 1.9 seconds. From 135 degrees the same sector takes 2160.
        // An id ending in 8 wraps round to sector 0.
        const float way = (kRounds + 1) * 360 - std::fmod(pointer.rotation(), 360.f) + kSector * static_cast<float>(won % 10 % kSectors);
        isTurning_ = true;
        pointer.run(Act::sequence(Act::ease(Act::rotateBy(kPerSector * way / kSector, way), Ease::SineInOut), Act::call([this] {
            isTurning_ = false;
            won_ = after(kLook, [this] { showSectors(); });
            // The request counts as open until the needle stands, not just until the server has
            // answered.
            ask_.answered();
            opening().c13607(OpenServerController::Claim, id_);
        })));
    }

    void showSectors() {
        const Value& sectors = opening().nextSpin(id_);
        getControl("JiaGe").setVisible(!sectors.empty());
        showPrice(getControl("JiaGe"), price());
        for (size_t i = 0; i < kSectors; ++i) {
            Node& panel = getControl(fmt::format("Panel{}", i + 1));
            panel.setVisible(i < sectors.size());
            // This runs for hidden panels too, so at(i) is also read past the end of the sectors.
            setText(panel, "Rate", fill(Language::get("openServer", 13), times(sectors.at(i)["rate"].toInt())));
        }
    }
    // Rates are kept in hundredths: 150 becomes "1.5".
    static std::string times(int rate) { return fmt::format("{}", rate / 100.0); }

    void showMoney() {
        const auto& purse = RoleController::getInstance().roleAssetsVo;
        setText("Text_yuanbaozhi", std::to_string(purse.gold));
        setText("Text_bangyuanzhi", std::to_string(purse.gold_bind));
        showPrice(getControl("JiaGe"), price());
    }

    // The server tells the newest one first; here it stands last.
    void showRecords(const msg::s13608& d) {
        const bool isNews = d.type() != 0;
        for (const msg::WheelRecord& win : d.list()) {
            // Multiplying first keeps the hundredths: 50 at a rate of 150 is 7500 / 100 = 75. A
            // remaining fraction is dropped.
            const int64_t won = win.val() * win.rate() / 100;
            // The line is shown as rich text, so the player's name is escaped lest it be read as
            // markup.
            const std::string line = fill(Language::get("openServer", 14), escapeMarkup(win.name()), win.val(), times(win.rate()), won,
                Language::get("openServer", win.type() == 1 ? 15 : 16));
            // Inserting each win of a full list at the front turns its order round: c, b, a ends
            // up as a, b, c. News goes to the end, where the list is then scrolled to.
            lines_.insert(isNews ? lines_.end() : lines_.begin(), line);
        }
        auto& list = getControl<ListView>("ListView_Show");
        list.fill(*record_, lines_, [](RichText& row, const std::string& line) { row.setText(line); });
        list.jumpToPercent(100);
    }

    const int id_;
    const std::unique_ptr<RichText> record_;
    std::vector<std::string> lines_;
    const AskOnce ask_{*this};
    bool isTurning_ = false;
    Timer won_;  // the needle stands on what was won: the next round's sectors come later
};

struct OpenGoldDail final : WheelWindow {
    OpenGoldDail()
        : WheelWindow("KaiFuKuangHuan.ZhaoCaiJinBao",
              {openServerID::goldDail, DailyRedIds::OpenServerGoldDail, 41001, "BtnZhaoCaiJinBao", EVENT_GOLD_DAIL_PRE,
                  EVENT_GOLD_DAIL_REWORD}) {}
};
struct OpenServerBindGoldDail final : WheelWindow {
    OpenServerBindGoldDail()
        : WheelWindow("KaiFuKuangHuan.CaiYuanGuangJin",
              {openServerID::bindGoldDail, DailyRedIds::OpenServerBindGoldDail, 57501, "BtnCaiYuanGuangJin", EVENT_BIND_GOLD_DAIL_PRE,
                  EVENT_BIND_GOLD_DAIL_REWORD}) {}
};

WINDOW("openserver.OpenGoldDail", OpenGoldDail)
WINDOW("openserver.OpenServerBindGoldDail", OpenServerBindGoldDail)
