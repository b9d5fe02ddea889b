// Golden eggs, each with something inside. Who breaks many earns more, and what others find drifts over the window.
#include <algorithm>

#include "controls/Goals.h"
#include "controls/OneByOne.h"
#include "controls/RewardIcons.h"
#include "core/figure/FrameAnimator.h"
#include "core/item/Price.h"
#include "core/message/Message.h"
#include "core/pop/BarrageManager.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/GoldenEggs.h"
#include "engine/node/Action.h"
#include "gui/activity/ActivityPage.h"
#include "gui/hunt/Hunt.h"

namespace {

constexpr int kWindow = 565, kReveal = 571, kRules = 56501;

}  // namespace

// The eggs, prices and counts live in GoldenEggs, and this page draws them again on each event.
// Taps go out as requests through ask_, and the answers to them come back twice: as an event that
// redraws, and as a message that tells ask_ the request is done. A one-second timer watches for
// the next free refresh.
class ActSmashGoldenEggs final : public ActivityPage {
public:
    ActSmashGoldenEggs() : ActivityPage("XianShiHuoDong.ZaDanChouJiang", 0) {
        setControlTouch("Button_QuanKai", &ActSmashGoldenEggs::smashAll);
        setControlTouch("Button_ShuaXin", &ActSmashGoldenEggs::refresh);
        setControlTouch("Button_Tips", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRules))); });
        setControlTouch("Button_DanMu", [this] {
            eggs_._isBarrage = !eggs_._isBarrage;
            showBarrage();
        });
        on(EVENT_DAILY_REFRESH_EGGS, &ActSmashGoldenEggs::show);
        on(EVENT_DAILY_GET_REWARD_REFRESH, &ActSmashGoldenEggs::show);
        // The page is redrawn before the reveal covers it. The exchange() reads the flag and
        // resets it in one step, so smashing all opens one reveal and a later single egg opens
        // none.
        on(EVENT_DAILY_SMASH_EGGS_REFRESH, [this](const msg::s14141& d) {
            show();
            if (std::exchange(_isOpenAllEggs, false)) UIManager::loadUILayer(kReveal, d);
        });
        on([this](const msg::s14141&) { ask_.answered(); });
        on([this](const msg::s14142&) { ask_.answered(); });
        on([this](const msg::s14143& d) {
            std::vector<BarrageManager::Line> lines;
            for (const msg::ItemNews& won : d.msg_list())
                lines.push_back({.str = wonText(Language::get("rechargeAct", 47), won.item_bid(), won.name())});
            BarrageManager::setBarrageState(eggs_._isBarrage);
            BarrageManager::pushNewBarrage(std::move(lines));
        });
        every(1, [this](double) { waitForRefresh(); });
        show();
        showBarrage();
        // Asks for the news of what others won; the handler for s14143 is already set above.
        eggs_.c14143();
    }

protected:
    // A page that still has a parent keeps the barrage running; it is cleared once the page has
    // been taken out.
    void left() override {
        if (!parent()) BarrageManager::clearCurrBarrage();
    }

private:
    using Ids = std::vector<int>;

    // An egg with status 0 is unbroken. The count in the question, the total price and the check
    // before sending all come from here, so they agree on what may still be broken.
    Ids whole() const {
        Ids ids;
        for (const msg::Egg& egg : eggs_.dailySmashEggsList)
            if (!egg.status()) ids.push_back(egg.id());
        return ids;
    }

    // --- Breaking them
    void smash(size_t count, std::function<Ids()> ids, bool isAll) {
        // The question names the count and price of the moment it is asked, while ids is called
        // again on confirmation. If 8 eggs at 10 gold are asked about and 2 are broken meanwhile,
        // the dialog has said 80, but 6 ids are sent and 60 gold is checked.
        constexpr int kAsk = 52203;
        SysDialogNewBox::show({.msgId = kAsk,
            .params = {std::to_string(eggs_.breakGold * static_cast<int>(count)), std::to_string(count)},
            .callback = [this, window = Weak<Node>(this), ids, isAll] {
                // The dialog can outlast the page. The weak reference is tested before anything is
                // used through this.
                if (!window) return;
                const Ids chosen = ids();  // some may be broken by now
                // An empty choice means that all the eggs asked about are already broken.
                // createTooDearTips() returns true when the gold falls short, so that also ends
                // here.
                if (chosen.empty() ||
                    SetController::getInstance().createTooDearTips({"gold", eggs_.breakGold * static_cast<int64_t>(chosen.size())}))
                    return;
                // The lambda holds chosen and isAll by reference, so it has to run before this
                // callback returns. The flag is set inside it so that a request which ask_ does
                // not let through leaves no reveal pending.
                ask_([&] {
                    // The flag is joined with its old value, so a single egg cannot cancel a
                    // reveal that is still awaited.
                    _isOpenAllEggs = _isOpenAllEggs || isAll;
                    eggs_.c14141(chosen);
                });
            }});
    }
    void smashAll() {
        // With no whole egg left there is nothing to ask about, so a message takes the place of a
        // question about 0 eggs for 0 gold.
        const size_t count = whole().size();
        if (!count) return Message::showMsg(Language::get("rechargeAct", 44));
        smash(
            count, [this] { return whole(); }, true);
    }

    void refresh() {
        constexpr int kAsk = 52204;
        enum { Free, ForGold };
        // Shared by both ways at the end of refresh(). Whether the refresh is free is read when it
        // runs, since the free count may change while the question is open.
        const auto request = [this, window = Weak<Node>(this)] {
            if (!window) return;
            const bool isFree = eggs_.dailySmashEggsRefreshNum > 0;
            // A free refresh skips the gold test, so a player without gold can still use it and
            // gets no tip.
            if (isFree || !SetController::getInstance().createTooDearTips({"gold", eggs_.refreshGold}))
                ask_([&] { eggs_.c14142(isFree ? Free : ForGold); });
        };
        // The question is put only when an unbroken egg of a type above 0 would be lost. With none
        // but type 0 left, the request goes out at once.
        const bool isPity = std::ranges::any_of(
            eggs_.dailySmashEggsList, [](const msg::Egg& egg) { return egg.type() > 0 && !egg.status(); });
        isPity ? (void)SysDialogNewBox::show({.msgId = kAsk, .callback = request}) : request();
    }

    // --- What is shown
    void show() {
        constexpr int kPlaces = 8;
        const auto& eggs = eggs_.dailySmashEggsList;
        // The window has eight places, named from 1. With fewer eggs the rest are hidden; eggs
        // after the eighth would not be drawn.
        for (int i = 0; i < kPlaces; ++i) {
            Node& place = getControl("Panel_Dan" + std::to_string(i + 1));
            place.setVisible(i < eggs.size());
            if (i < eggs.size()) showEgg(place, eggs[i]);
        }
        setText("Text_OneCost", std::to_string(eggs_.breakGold));
        // The price for all counts the whole eggs alone: 5 left at 10 gold each shows 50.
        setText("Text_AllCost", std::to_string(eggs_.breakGold * static_cast<int>(whole().size())));
        const int free = eggs_.dailySmashEggsRefreshNum;
        setText("Text_ShuaXinCost",
            free > 0 ? fill(Language::get("rechargeAct", 46), free) : fill(Language::get("rechargeAct", 45), eggs_.refreshGold));

        const auto icons = RewardIcons::in(getControl("ListView_Show"), Reward::list(eggs_.dailySmashShowItemList), kWindow);
        // The icons come in the order of the item list, so the same index finds the effect of
        // each.
        for (size_t i = 0; i < icons.size(); ++i)
            icons[i]->setQualityEffect(eggs_.dailySmashShowItemList.Get(static_cast<int>(i)).effect_id());
        showRewards();
        waitForRefresh();
        countDown(eggs_.dailySmashEggsEndTs, "Text_DaoJiShi");
    }

    void showEgg(Node& place, const msg::Egg& egg) {
        int type = 0;
        // The three images stand for types 0, 1 and 2 in this order, and type++ steps through
        // them: an egg of type 1 matches the second. A broken egg shows none of them; any other
        // type would show none either.
        for (const char* kind : {"Image_PuTong", "Image_ZhenXi", "Image_JiPin"}) {
            Node& image = getControl(place, kind);
            image.setVisible(!egg.status() && egg.type() == type++);
            // The handler keeps the id rather than the egg, because the list may be replaced
            // before the tap. On confirmation it looks whether that id is still whole; if not, the
            // empty result makes smash() stop.
            setControlTouch(image, [this, id = egg.id()] {
                smash(
                    1, [this, id] { return std::ranges::count(whole(), id) ? Ids{id} : Ids(); }, false);
            });
        }
        getControl(place, "Image_ZaKai").setVisible(egg.status());
        if (egg.status())
            RewardIcons::in(getControl(place, "Image_35"), Reward::of(egg.pool_item()), kWindow).setQualityEffect(egg.pool_item().effect_id());
    }

    // Those to be claimed first, then the next ones. They keep their places while the window is open.
    void showRewards() {
        constexpr size_t kMost = 3;
        const int total = eggs_.dailySmashEggsTotalAmashNum;
        std::vector<Goal> goals;
        for (const msg::EggReward& row : eggs_.dailySmashRewardList) {
            std::vector<Reward> rewards = Reward::list(row.reward_items());
            // At most three rewards are shown for a goal. The min() keeps resize() from adding
            // blank ones to a shorter list.
            rewards.resize(std::min(rewards.size(), kMost));
            goals.push_back({row.cnt(), goalState(total >= row.cnt(), eggs_.dailySmashGetList.contains(row.cnt())), std::move(rewards),
                fmt::format("累计砸蛋{}次，可领取", fill(Language::get("rechargeAct", 9), total, row.cnt()))});
        }
        // The order is worked out when the number of goals changes, first of all on opening, when
        // places_ is empty. Goals that are due get -1 and lead, the others follow by state, then
        // by count. With 5, 10 and 20 of which 10 is due, 10 comes first and remains there after
        // it is claimed, so rows don't jump under the finger.
        if (places_.size() != goals.size()) {
            std::ranges::sort(goals, {},
                [](const Goal& goal) { return std::pair(goal.state == GoalState::Due ? -1 : static_cast<int>(goal.state), goal.num); });
            places_.clear();
            for (const Goal& goal : goals) places_.push_back(goal.num);
        }
        // The goals are sorted by where their count stands in places_. A count that is not found
        // there gives the end iterator and goes last.
        std::ranges::sort(goals, {}, [this](const Goal& goal) { return std::ranges::find(places_, goal.num); });
        goals_.show(goals);
    }

    // When another free one is due, the server knows. It may have come while the window was closed.
    void waitForRefresh() {
        constexpr int kAgain = 30;  // seconds: the clocks differ a little
        // Both values are in seconds of server time; left is zero or negative once the refresh is
        // due.
        const int64_t now = GM::getCurServerTime(), left = eggs_.dailySmashEggsNextRefreshTs - now;
        const bool isOver = Hooks::activityTimeLeft(GameConfig::ActivityIconId::smashEgg) <= 0;
        setText("Text_ShuaXinDaoJiShi", left > 0 ? TimeUtils::sec2HourMinSec(left) : "片刻");
        getControl("Row_DaoJiShi").setVisible(!isOver);
        // Nothing is asked while the time still runs, within the pause after the last request, or
        // when the activity is over.
        if (left > 0 || now < asksAgain_ || isOver) return;
        // Set before the request goes out. The timer comes here every second and show() does too,
        // so without the pause a late answer would bring a request each time. Asked at 1000, the
        // next can go at 1030.
        asksAgain_ = now + kAgain;
        eggs_.c14140();
    }

    void showBarrage() {
        // The button counts as selected while the barrage is off, the reverse of the flag.
        getControl<Button>("Button_DanMu").setSelected(!eggs_._isBarrage);
        setText("Text_DanMuKaiGuan", Language::get("equip", eggs_._isBarrage ? 52 : 53));
        BarrageManager::setBarrageState(eggs_._isBarrage);
    }

    GoldenEggs& eggs_ = GoldenEggs::getInstance();
    const AskOnce ask_{*this};
    GoalRows goals_{
        *this, {.uiId = kWindow, .claim = [this](int count) { eggs_.c14145(count); }, .early = Language::get("rechargeAct", 11)}};
    std::vector<int> places_;  // of the rewards, by their counts
    // Set in smash() when all eggs are sent, and taken back by the handler of the smash event.
    bool _isOpenAllEggs = false;  // the next answer is that of all eggs
    int64_t asksAgain_ = 0;  // for a free refresh that is due: not before that time
};

// What was in all of them, one after another.
class EggsOpenShow final : public UIer {
public:
    explicit EggsOpenShow(const Args& args) : UIer("CommonUI.HuoDe") {
        constexpr double kEach = 0.2;
        setControlTouch("Button_QueDing", &EggsOpenShow::close);
        std::vector<Reward> items;
        // A copy, since the effects are read from it by index in the loop below, next to the icons
        // made from the same eggs.
        const auto eggs = args.get<msg::s14141>().eggs();
        for (const msg::Egg& egg : eggs) items.push_back(Reward::of(egg.pool_item()));
        const auto icons = RewardIcons::in(getControl("Panel_HuoDe"), items, kReveal);
        for (size_t i = 0; i < icons.size(); ++i) {
            // The icons follow each other in steps of 0.2 seconds, and the light of each waits one
            // step more. Icon 2 is given 0.4 for its landing and its light starts at 0.6.
            OneByOne::land(*icons[i], static_cast<double>(i) * kEach, 1.8f, kEach);
            const int effect = eggs.Get(static_cast<int>(i)).pool_item().effect_id();
            // An item with effect 0 gets no light and therefore no action.
            if (effect)
                icons[i]->run(Act::sequence(Act::delay(static_cast<double>(i + 1) * kEach), Act::call([icon = icons[i], effect] {
                    auto* light = icon->make<FrameAnimator>(effect);
                    light->bind({});
                    light->play({.loop = 0, .removeSelf = true});
                })));
        }
    }
};

WINDOW("rechargereward.ActSmashGoldenEggs", ActSmashGoldenEggs)
WINDOW("rechargereward.EggsOpenShow", EggsOpenShow)
