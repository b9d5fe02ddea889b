// What visitors of the worship do, in place of the skills: flowers, eggs and comments for the selected leader. And how the visit goes.
#include <cmath>

#include "controls/Countdown.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/TimeUtils.h"
#include "ctrl/guild/KingWorshipController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

namespace {

// The panel shows what the controller keeps: gifts and comments left, waiting times, experience
// and the time to the end. Touches become requests, and the events that follow bring the texts up
// to date. Between events two timers run, one for the waits on the buttons and a quicker one for
// the clock and the experience bar. A second, smaller window counts down to the exit.
constexpr int kComments = 529, kRules = 52901, kMostComments = 1;  // a window; a rule
constexpr double kCycle = 15, kStep = 0.1, kCool = 0.2, kFold = 0.3;  // seconds; kCycle: from one grant of experience to the next
using Worship = KingWorshipController;
// Ties a gift to its button and to its label in the side panel. The touch handlers, the counts and
// the waits all loop over this table, so a gift added here gets all three.
constexpr struct {
    Worship::Gift gift;
    const char *button, *left;
} kGifts[] = {{Worship::Flower, "Button_SongHua", "Text_MoBai"}, {Worship::Egg, "Button_RengJiDan", "Text_RengJiDan"}};

}  // namespace

class WorshipOperate final : public UIer {
public:
    WorshipOperate() : UIer("WangZheMoBai.WangZheMoBaiJieMian"), info_(getControl("Panel_Zuo")) {
        setName("worshipOperate");
        for (const auto& one : kGifts)
            setControlTouch(one.button, [this, gift = one.gift] {
                // isChosen has to come first: the selection is empty until a statue is touched,
                // and may not be dereferenced then.
                if (isChosen()) worship_.c14002(gift, worship_._currSelect->head_rid(), worship_._currSelect->head_srv_id());
            });
        setControlTouch("Button_PingLun", [this] {
            if (isChosen()) UIManager::loadUILayer(kComments);
        });
        setControlTouch("Button_WanFaShuoMing", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRules))); });
        setControlTouch("Button_DanMu", &WorshipOperate::switchBarrage);
        setControlTouch("Button_ShouQi", &WorshipOperate::fold);
        // The wording depends on whether the player is the selected leader, so it is renewed with
        // the selection.
        on(WORSHIP_HAVE_SELECTED, [this] { setText(getControl("Button_PingLun"), "Text_PingLun", comment()); });
        on(WORSHIP_TIMES_UPDATE, &WorshipOperate::showTimes);
        on(WORSHIP_COMMENT_SUCCESS, &WorshipOperate::showTimes);
        // A grant of experience starts the cycle of the bar anew, then brings the new values by
        // their codes.
        on(WORSHIP_EXP_UPDATE, [this](const msg::s14008& d) {
            next_ = kCycle;
            for (const msg::WorshipExp& one : d.infos()) showExp(one.code(), one.val());
        });
        on(WORSHIP_ACT_ENDED, [this] { removeFromParent(); });
        every(kCool, [this](double) { showCoolDowns(); });
        every(kStep, [this](double) { showTime(); });
        // Brings the shared state in line with isBarrage_, which starts as true.
        Worship::setBarrageState(true);
        showExp(Sum, worship_._worshipInfo.exp());
        showExp(Rate, worship_._worshipInfo.exp_radio());
        showTimes();
    }

private:
    // The codes by which s14008 marks its values. The constructor uses them too, to show the first
    // values through showExp.
    enum { Sum = 1, Rate };

    // More than a question: without a selection it also tells the player to choose someone, so it
    // belongs in touch handlers and not in code that runs by timer.
    bool isChosen() const {
        if (!worship_._currSelect) Message::showMsg(Language::get("kingWorship", 5));
        return worship_._currSelect.has_value();
    }
    std::string comment() const { return Language::get("kingWorship", worship_.isMe() ? 4 : 3); }

    // Writes what is left against the maximum, in red when used up: one comment made of one
    // allowed gives "0/1". A count below zero is shown as 0.
    void showTimes() {
        const auto show = [](Label& label, int left, int most) {
            label.setText(fmt::format("{}/{}", std::max(left, 0), most));
            if (left <= 0) label.setTextColor(GameConfig::RED);
        };
        for (const auto& [gift, button, label] : kGifts) {
            // The same number appears twice, on the button and in the side panel, under different
            // label names.
            show(getControl<Label>(getControl(button), "Text_CiShu"), worship_.left(gift), Worship::most(gift));
            show(getControl<Label>(info_, label), worship_.left(gift), Worship::most(gift));
        }
        show(getControl<Label>(info_, "Text_PingLun"), kMostComments - worship_._worshipInfo.comment_cnt(), kMostComments);
        setText("Text_Word_PingLun", comment() + "：");
        showCoolDowns();
    }

    // A wait is rounded up, so 0.4 seconds reads 1, and at zero the text is emptied. A gift that
    // is used up stays grey without a number, as waiting would not bring it back.
    void showCoolDowns() {
        const auto write = [this](const char* button, double seconds) {
            setText(getControl(button), "CDText", seconds > 0 ? fmt::format("{:.0f}", std::ceil(seconds)) : "");
        };
        for (const auto& one : kGifts) {
            const bool isLeft = worship_.left(one.gift) > 0;
            write(one.button, isLeft ? worship_.cd(one.gift) : 0);
            getControl<Button>(one.button).setGrey(!isLeft || worship_.cd(one.gift) > 0);
        }
        write("Button_PingLun", worship_._worshipInfo.comment_cd());
    }

    void showTime() {
        // Once the time is over the text is left as it was, so no negative time appears.
        if (const int64_t left = worship_._worshipInfo.timeout() - GM::getCurServerTime(); left > 0)
            setText("Text_DaoJiShi", TimeUtils::sec2MinSec(left));
        // The bar shows the time still to wait: 15 seconds fill it, 7.5 make 50 percent. If a
        // grant is late, next_ falls below zero and the bar stays empty.
        getControl<ProgressBar>("LoadingBar_JingYan").setPercent(static_cast<float>(std::max(next_, 0.0) / kCycle * 100));
        next_ -= kStep;
    }

    void showExp(int code, int64_t value) {
        if (code == Sum) setText("Text_JingYan_0", getShortNum(value, true));
        if (code == Rate) setText("Text_JingYan", fill(Language::get("kingWorship", 20), getShortNum(value, true)));
    }

    // Button and text are set from the state before the switch, which the last line then reverses.
    // The first touch finds true, selects the button, shows text 53 and turns the barrage off.
    void switchBarrage() {
        getControl<Button>("Button_DanMu").setSelected(isBarrage_);
        setText("Text_DanMuKaiGuan", Language::get("equip", isBarrage_ ? 53 : 52));
        Worship::setBarrageState(isBarrage_ = !isBarrage_);
    }

    void fold() {
        // Touches during the slide are dropped. Otherwise a second movement would start before the
        // first had ended.
        if (std::exchange(isRunning_, true)) return;
        isOpenInfo_ = !isOpenInfo_;
        // Folded, the panel lies to the left by its own width: one 300 wide moves from 0 to -300.
        // The button turns and the next touch counts only after the movement.
        info_.run(Act::sequence(Act::moveTo(kFold, {isOpenInfo_ ? 0 : -info_.size().width, info_.position().y}), Act::call([this] {
            getControl("Button_ShouQi").setFlipped(!isOpenInfo_);
            isRunning_ = false;
        })));
    }

    Worship& worship_ = Worship::getInstance();
    Node& info_;
    // The panel can open in the middle of a cycle, so the first wait is the rest reported by the
    // server and not the full 15 seconds.
    double next_ = worship_._worshipInfo.sur_sec();  // seconds until the next experience
    bool isBarrage_ = true, isOpenInfo_ = true, isRunning_ = false;
};

// On the exit, shortly before the worship ends.
class WorshipEndTimer final : public UIer {
public:
    // Takes the seconds to count as its argument. It goes away when they are over or when the
    // worship ends, whichever comes first.
    explicit WorshipEndTimer(const Args& args) : UIer("FuBenXiTong.TuiChuDaoJiShi") {
        bind({});
        countDown(
            *this, args.get<int>(), [this](int left) { setText("Text_Miao", std::to_string(left)); }, [this] { removeFromParent(); });
        on(WORSHIP_ACT_ENDED, [this] { removeFromParent(); });
    }
};

WINDOW("kingWorship.WorshipOperate", WorshipOperate)
WINDOW("kingWorship.WorshipEndTimer", WorshipEndTimer)
