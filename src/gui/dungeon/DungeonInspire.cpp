// Inspirations that the role buys during a run: for copper or gold in the demon abyss, where it strikes harder, and for gold in
// the thunder temple, where more drops. The server sets the price and says when there are no more.
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "gui/dungeon/BuffRates.h"

namespace {

// Sells inspirations in two windows and shows in a third what the buffs add. A purchase only sends
// c11152 with the payment; the windows don't count it themselves but redraw when
// EVENT_DUNG_BUFF_BUY or EVENT_ROLE_BUFF_CHANGE arrives. The amounts are worked out anew each time
// from the role's buffs, the limits come from the misc config. The payment values go out as they
// are, and kCopper is also the key in _buffBuyList, so they can't be renumbered here alone.
enum Payment { kCopper = 0, kGold = 1 };

DungController& dungeons() { return DungController::getInstance(); }
int misc(const char* key) { return GetConfig("misc")[key].toInt(); }

}  // namespace

// What both buying windows share: they are dialogs that close on cancel and when the connection is
// lost, and they are handed to closeWithRun().
class Inspire : public UIer {
protected:
    explicit Inspire(std::string_view layout) : UIer(layout) {
        setLayerType(LT_DIALOG);
        setControlTouch("Button_QuXiao", &Inspire::close);
        DungController::closeWithRun(this);
        on(EVENT_NETWORK_CLOSE, &Inspire::close);
    }
};

class DungeonExpInspire final : public Inspire {
public:
    DungeonExpInspire() : Inspire("FuBenXiTong.GuWu") {
        addAlertBackground();
        // The price grows with the runs that were merged into this entry: at 100 in the config and
        // 3 runs the label shows 300. The count itself is shown only from 2 on.
        const int runs = dungeons().curDungInfo.cost_cnt;
        const auto showPrice = [&](const char* label, const char* price) {
            setText(label, ::fill(Language::get("dungeontips", 7), misc(price) * runs));
        };
        showPrice("Text_CiShu1", "buff_coin_cost");
        showPrice("Text_CiShu2", "buff_gold_cost");
        setText("Text_HeBingCiShu", std::to_string(runs));
        for (const char* merged : {"Text_Word_HeBingCiShu", "Text_HeBingCiShu"}) getControl(merged).setVisible(runs > 1);

        // The new state is ignored: touching the box that is already checked checks it again, so
        // one of the two stays chosen.
        copper_.onChange([this](bool) { choose(kCopper); });
        gold_.onChange([this](bool) { choose(kGold); });
        setControlTouch("Button_QueDing", [this] { dungeons().c11152(copper_.isChecked() ? kCopper : kGold); });
        // Copper is the first choice, and proposeGold() may then move it to gold. The other way
        // round, copper would win even when it is used up.
        choose(kCopper);
        proposeGold();
        showRate();
        on(EVENT_DUNG_BUFF_BUY, &DungeonExpInspire::proposeGold);
        on(EVENT_ROLE_BUFF_CHANGE, &DungeonExpInspire::showRate);
    }

private:
    void choose(Payment payment) {
        copper_.setChecked(payment == kCopper);
        gold_.setChecked(payment == kGold);
    }
    // Copper buys only so many.
    void proposeGold() {
        // No entry means that nothing was bought with copper yet, so the choice stays. With a
        // limit of 5, gold is proposed once 5 were bought.
        const auto bought = dungeons()._buffBuyList.find(kCopper);
        if (bought != dungeons()._buffBuyList.end() && bought->second >= misc("buff_coin_cnt")) choose(kGold);
    }
    void showRate() { setText("Text_fenzi", ::fill("%d%%", rateOfBuffs(BuffRow::Inspiration))); }

    CheckBox &copper_ = getControl<CheckBox>("CheckBox_JinBi"), &gold_ = getControl<CheckBox>("CheckBox_ZuanShi");
};

class DungenTempleInspire final : public Inspire {
public:
    DungenTempleInspire() : Inspire("FuBenXiTong.LeiYinSiTips") {
        // The limit is compared with the buffs held at the moment of the touch; once it is
        // reached, a message appears and nothing is sent.
        setControlTouch("Button_QueDing", [] {
            if (times() >= misc("temple_buff_cnt")) Message::showMsg(Language::get("dungeon", 19));
            else dungeons().c11152(kGold);
        });
        show();
        for (const auto& changed : {EVENT_DUNG_BUFF_BUY, EVENT_ROLE_BUFF_CHANGE}) on(changed, &DungenTempleInspire::show);
    }

private:
    static int64_t times() {
        // Counts only the buff whose id stands in misc under temple_buff; any other Inspiration
        // row adds 0.
        return sumOfBuffs(
            BuffRow::Inspiration, [buff = misc("temple_buff")](const BuffRow& row, int times) { return row.bid == buff ? times : 0; });
    }
    // Ten for each time: 3 times show 30.
    void show() { setText("Text_fenzi", std::to_string(times() * 10)); }
};

// Beside the exit of the demon abyss: what the role's buffs add, and the way to buy more.
class DungeonExpBuff final : public UIer {
public:
    DungeonExpBuff() : UIer("FuBenXiTong.JingYanJiaCheng") {
        bind({.right = 92, .top = 74});
        setControlTouch("Button_GuWu", [] { UIManager::addTipLayer(create("dungeon.DungeonExpInspire")); });
        show();
        on(EVENT_ROLE_BUFF_CHANGE, &DungeonExpBuff::show);
    }

private:
    void show() {
        setText("Text_JingYan", ::fill("+%d%%", rateOfBuffs(BuffRow::Experience)));
        setText("Text_ShangHai", ::fill("+%d%%", rateOfBuffs(BuffRow::Inspiration)));
    }
};

WINDOW("dungeon.DungeonExpInspire", DungeonExpInspire)
WINDOW("dungeon.DungenTempleInspire", DungenTempleInspire)
WINDOW("dungeon.DungeonExpBuff", DungeonExpBuff)
