// The small windows of the single arena: more challenges, more power for today, what the ranks bring, and how a fight ended.
#include "controls/CountPicker.h"
#include "controls/Price.h"
#include "controls/RewardIcons.h"
#include "core/config/DuelConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "ctrl/contests/TopDuelController.h"
#include "engine/base/Format.h"
#include "gui/dungeon/FightEnd.h"

namespace {

constexpr int kRewards = 523;

TopDuelController& arena() { return TopDuelController::getInstance(); }
int rule(std::string_view key) { return DuelConfig::getConst(key).toInt(); }

}  // namespace

// Buys further challenges for today. The price follows the picker, and the window closes once the
// server has agreed.
class ArenaSingleBuy final : public UIer {
public:
    ArenaSingleBuy() : UIer("JingJiChang.GouMaiCiShu") {
        setDialog();
        // With a limit of 10 and 4 already bought, 6 remain. ArenaSingle opens this window only
        // when the difference is above 0, which keeps the range below valid.
        const int most = rule("extra_times") - arena()._arenaBuy;
        setText("Text_KeGouMai", ::fill("今日还可购买%d次挑战", most));
        // Must come before showCost(), which multiplies by the picked number.
        count_.setRange(1, most);
        showCost();
        setControlTouch("ButtonYes", [this] { ask_([this] { arena().c13130(count_.value()); }); });
        // Any code but 0 closes the window. With 0 it stays open and the button can be used again.
        on([this](const msg::s13130& d) { d.code() ? close() : ask_.answered(); });
        // After a lost connection no answer would come to end the wait.
        on(EVENT_NETWORK_CLOSE, &ArenaSingleBuy::close);
    }

private:
    // The price is linear: three challenges at 20 each cost 60.
    void showCost() { showPrice(getControl("Price"), "gold", rule("extra_cost") * count_.value()); }

    CountPicker count_{getControl("Picker"), [this] { showCost(); }};
    const AskOnce ask_{*this};
};

class ArenaSingleInspire final : public UIer {
public:
    ArenaSingleInspire() : UIer("JingJiChang.JiLi") {
        setDialog();
        setText("Text_1", ::fill("每次鼓舞增加%d%%战力：", share()));
        // The most that can be reached: a share of 10 with 5 times gives /50%.
        setText("Text_jindu", ::fill("/%d%%", share() * rule("inspire_times")));
        setText("Text_CiShu2", ::fill("%d/次", rule("inspire_cost")));
        setControlTouch("Button_QuXiao", &ArenaSingleInspire::close);
        setControlTouch("Button_QueDing", [this] { ask_([] { arena().c13128(); }); });
        // The message only says when to draw. The number itself is read from the controller by
        // show().
        on([this](const msg::s13128&) { show(), ask_.answered(); });
        on(EVENT_NETWORK_CLOSE, &ArenaSingleInspire::close);
        show();
    }

private:
    // The half rounds to the nearest whole number. 0.29 * 100 is slightly below 29 in floating
    // point, and a bare cast would cut it to 28.
    static int share() { return static_cast<int>(DuelConfig::getConst("inspire_percent").toDouble() * 100 + 0.5); }  // per cent of one
    // The sum so far: three times at 10 per cent show 30.
    void show() { setText("Text_fenzi", std::to_string(share() * arena()._arenaInspire)); }

    const AskOnce ask_{*this};
};

class ArenaSingleReward final : public UIer {
public:
    ArenaSingleReward() : UIer("JingJiChang.PaiMingJiangLi") {
        setDialog();
        // Without a band for the rank the value is empty. The title then says that the role is not
        // ranked, and no row is marked as its own.
        const Value& own = DuelConfig::getBand(arena().arenaRank);
        setText("Text_paiming", own ? std::to_string(arena().arenaRank) : "未上榜");
        const auto row = takeRow("Panel_Hang");
        for (const Value& band : DuelConfig::getRankBands().items()) {
            Node& shown = *getControl<ListView>("ListView_JiangLi").push(row->clone());
            getControl<Image>(shown, "Image_DuanWei").setPicture(::fill("UIImages/%s.png", band["Icon"].text()));
            // A band is named by its last rank: 1 reads as the first place alone, 10 as the top
            // ten.
            const int last = band["LowRank"].toInt();
            setText(shown, "Text_MingCi", ::fill(last == 1 ? "第%d名" : "前%d名", last));
            // Bands are told apart by their last rank, so no two may share one.
            getControl(shown, "Text_WoDe").setVisible(own && last == own["LowRank"].toInt());
            RewardIcons::in(getControl(shown, "Row_JiangLi"), DuelConfig::getRewards(band), kRewards);
        }
    }
};

// The fight that it ends lies below, and closes with it.
class ArenaSingleResult : public FightEnd {
protected:
    // Opened with the s13134 message. Only a win adds a line: a rank above 0 is the new place,
    // anything else means that the place has not changed.
    ArenaSingleResult(const Args& args, bool isWon) : FightEnd(isWon) {
        const int rank = args.get<msg::s13134>().rank();
        if (isWon) tell(rank > 0 ? ::fill("恭喜您升至第%d名！", rank) : "对手名次较低，您的名次不变");
    }

private:
    // Nothing is sent on leaving, as the fight was already reported before this window opened.
    void leave() override {}
    // The base removes this window first; then the event tells ArenaSingleFight below to close as
    // well.
    void removeUI(bool sound) override {
        FightEnd::removeUI(sound);
        EventManager::dispatch(EVENT_ARENA_SINGLE_RESULT);
    }
};

struct ArenaSingleWin final : ArenaSingleResult {
    explicit ArenaSingleWin(const Args& args) : ArenaSingleResult(args, true) {}
};

struct ArenaSingleLose final : ArenaSingleResult {
    explicit ArenaSingleLose(const Args& args) : ArenaSingleResult(args, false) {}
};

WINDOW("arena.ArenaSingleBuy", ArenaSingleBuy)
WINDOW("arena.ArenaSingleInspire", ArenaSingleInspire)
WINDOW("arena.ArenaSingleReward", ArenaSingleReward)
WINDOW("arena.ArenaSingleWin", ArenaSingleWin)
WINDOW("arena.ArenaSingleLose", ArenaSingleLose)
