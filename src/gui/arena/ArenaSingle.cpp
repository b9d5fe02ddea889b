// The single arena: the role's place on the ladder, and four opponents of whom it challenges one.
#include <algorithm>

#include "controls/Countdown.h"
#include "core/config/DuelConfig.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/TopDuelController.h"
#include "engine/base/Format.h"
#include "gui/common/RoleFigure.h"

namespace {

constexpr int kRedTip = 170, kSparkle = 9170, kChangeSeconds = 5;
constexpr int kShop = 70, kHonours = 5, kRewards = 523;  // windows
// Also stands for no choice, as the valid places are 0 to 3.
constexpr size_t kPlaces = 4;

std::string word(int number) { return Language::get("arena", number); }

}  // namespace

// Ranks, power and times are read from the controller, while the opponents come with the messages
// and are kept here. A tap only marks an opponent; the challenge button then sends the one marked.
class ArenaSingle final : public UIer {
public:
    ArenaSingle() : UIer("JingJiChang.JingJiChang") {
        // A second tap on the chosen place takes the choice back: tapping the second panel twice
        // calls choose(1) and then choose(4).
        for (size_t i = 0; i < kPlaces; ++i) setControlTouch(place(i), [this, i] { choose(chosen_ == i ? kPlaces : i); });
        setControlTouch("Button_tiaozhan", &ArenaSingle::challenge);
        setControlTouch(change_, &ArenaSingle::changeOpponents);
        setControlTouch("Button_jiacishu", [this] {
            // The purchase window lets the player pick from 1 up to what is left, so it is opened
            // only while at least one purchase remains.
            if (DuelConfig::getConst("extra_times").toInt() > arena_._arenaBuy) UIManager::addPanel(*this, create("arena.ArenaSingleBuy"));
            else Message::showMsg(word(29));
        });
        setControlTouch("Button_jili", [this] { UIManager::addPanel(*this, create("arena.ArenaSingleInspire")); });
        setControlTouch("Button_paihang", [this] {
            // The button has two uses. A reward that is due is claimed first; otherwise it opens
            // the rewards window, but not while a claim still waits for its answer.
            if (arena_._arenaReward == TopDuelController::Due) claim_([this] { arena_.c13132(); });
            else if (!claim_.isWaiting()) UIManager::loadUILayer(kRewards);
        });
        on([this](const msg::s13132&) { claim_.answered(); });
        setControlOpen("Button_shangcheng", kShop, Args(Tag{kHonours}));

        // Both messages bring a full set of opponents, so each replaces the panels and clears the
        // choice.
        on(EVENT_ARENA_SINGLE_INFO, [this](const msg::s13125& d) { showOwn(), showOpponents(d.duel_roles()); });
        on(EVENT_ARENA_SINGLE_PLAYER, [this](const msg::s13131& d) { showOwn(), showOpponents(d.duel_roles()); });
        // These change only the numbers of the own role. The opponents and the choice stay as they
        // are.
        for (const auto& changed : {EVENT_ARENA_SINGLE_INSPIRE, EVENT_ARENA_SINGLE_TIMES, EVENT_ARENA_SINGLE_END})
            on(changed, &ArenaSingle::showOwn);
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kRedTip) showReward();
        });
        // A result of 0 ends the wait here, so the player can try again. With any other result the
        // button keeps waiting until the fight begins.
        on([this](const msg::s13126& d) {
            if (!d.result()) ask_.answered();
        });
        on(EVENT_ARENA_SINGLE_BEGIN, [this] { ask_.answered(); });
        showOwn();
        showReward();
        // Asked last, when the handlers above are in place. Until the answer comes the window
        // shows what the controller remembers.
        arena_.c13125();
    }

private:
    // The panels in the layout count from 1, so index 0 is Panel_1.
    Node& place(size_t i) { return getControl(fmt::format("Panel_{}", i + 1)); }

    void showOwn() {
        // Rank 0 means that the role has no place, and leaves the field empty.
        setText("Text_paiming", arena_.arenaRank ? std::to_string(arena_.arenaRank) : "");
        setText("BitmapFontLabel_zhanli", std::to_string(arena_._arenaPower));
        setText("Text_cishu", fill(word(4), arena_.arenaTimesLeft()));
    }
    void showReward() { GM::setbtnGetEffect(&getControl("Button_paihang"), arena_._arenaReward == TopDuelController::Due, kSparkle); }

    void showOpponents(const auto& opponents) {
        // The choice is an index into the old list and would point at somebody else in the new
        // one.
        choose(kPlaces);
        // Copied, because challenge() needs the whole opponent long after the message has been
        // handled.
        opponents_.assign(opponents.begin(), opponents.end());
        // Ranks 120, 95 and 110 are shown as 95, 110 and 120. Equal ranks keep the order in which
        // they came.
        std::ranges::stable_sort(opponents_, {}, &msg::DuelRole::rank);
        for (size_t i = 0; i < kPlaces; ++i) {
            // With fewer than four opponents the remaining panels are hidden.
            place(i).setVisible(i < opponents_.size());
            if (i < opponents_.size()) showOpponent(place(i), opponents_[i]);
        }
    }
    void showOpponent(Node& place, const msg::DuelRole& opponent) {
        setText(place, "Text_paiming", fill(word(34), opponent.rank()));
        setText(place, "Text_name", opponent.name());
        setText(place, "BitmapFontLabel_1", std::to_string(opponent.power()));
        Appearances looks;
        // An opponent without a server id brings only its wings, in a field of its own. The others
        // bring a list of looks.
        if (opponent.srvid().empty()) looks = {{GameConfig::Look::Wing, opponent.wing_bid()}};
        else
            for (const msg::Show& look : opponent.animates()) looks.push_back({look.key(), look.val()});
        showPlayerFigure(getControl(place, "Panel_xingxiang"), opponent.career(), looks).setName("Player");
    }

    // The place that stands out; kPlaces for none.
    void choose(size_t chosen) {
        chosen_ = chosen;
        for (size_t i = 0; i < kPlaces; ++i) {
            getControl(place(i), "ImageChoose").setVisible(i == chosen);
            for (const char* pedestal : {"Image_2", "Image_3"}) getControl(place(i), pedestal).setVisible(i != chosen);
        }
    }

    void challenge() {
        // Catches both a missing choice and an empty list: with nothing chosen the index is 4,
        // which is not below the size of a list of up to four.
        if (chosen_ >= opponents_.size()) return Message::showMsg(word(8));
        ask_([this] { arena_.c13126(opponents_[chosen_]); });
    }

    // The button is locked for the whole countdown, whether or not the new opponents arrive
    // sooner. This spaces out the requests.
    void changeOpponents() {
        arena_.c13131();
        const auto lock = [this](bool isLocked) { change_.setTouchable(!isLocked), change_.setGrey(isLocked); };
        lock(true);
        // While locked, the title carries the seconds left; the last callback unlocks the button
        // and restores the plain title.
        countDown(
            *this, kChangeSeconds, [this](int left) { change_.setTitle(word(9) + fill(word(10), left)); },
            [this, lock] {
                lock(false);
                change_.setTitle(word(9));
            });
    }

    TopDuelController& arena_ = TopDuelController::getInstance();
    // Can be looked up here because the UIer base, which gets the layout's name, is constructed
    // before the members.
    Button& change_ = getControl<Button>("Button_huanyipi");
    std::vector<msg::DuelRole> opponents_;  // by rank, as their places
    size_t chosen_ = kPlaces;
    // Two separate guards, so that a challenge that waits for its answer does not hold up a claim,
    // nor the other way round.
    const AskOnce ask_{*this}, claim_{*this};
};

WINDOW("arena.ArenaSingle", ArenaSingle)
