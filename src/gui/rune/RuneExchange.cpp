// Runes and essence for the pieces that the hunt leaves. It is asked how many; a new rune is presented.
#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/CountPicker.h"
#include "controls/Price.h"
#include "controls/RuneIcon.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RuneController.h"
#include "ctrl/role/RoleController.h"
#include "rune.pb.h"

namespace {

constexpr const char* kPieces = "rune_pieces";

// What a rune gives, or what essence is worth.
void showWorth(Node& box, const Value& rune) {
    // What can't be worn shows its exp instead, as a single line in the form of an attribute, so
    // the same box holds both kinds.
    if (RuneConfig::isWearable(rune["type"].toInt())) AttrLines::show(box, rune["attr"]);
    else AttrLines::show(box, std::vector<AttrLines::Line>{{Language::get("rune", 28), rune["exp"].toText(), ""}});
}

}  // namespace

// The list of goods. It draws itself anew when the assets change and after s12322, since both the
// pieces held and the numbers already bought decide what a cell allows. It sends nothing itself: a
// cell's button hands its row to RuneExchangeCount, which asks for the number and sends c12322.
class RuneExchange final : public UIer {
public:
    RuneExchange() : UIer("FuWenXiTong.FuWenDuiHuan") {
        on(EVENT_ROLE_ASSETS_CHANGE, &RuneExchange::show);
        on([this](const msg::s12322&) { show(); });
        show();
    }

private:
    void show() {
        // The Price of 0 is there to read how many pieces are held; that amount is then shown as
        // if it were a price.
        showPrice(getControl("JiaGe_YongYou"), Price(kPieces, Price(kPieces, 0).held()));
        std::vector<Value> goods;
        // Rows whose id has no rune data are left out, as icon, name and worth are all drawn from
        // it.
        std::ranges::copy_if(RuneConfig::getExchangeList().items(), std::back_inserter(goods),
            [](const Value& row) { return static_cast<bool>(RuneConfig::getRuneInfoById(row["id"].toInt())); });
        cells_.fill(std::move(goods), [this](Node& cell, const Value& row) {
            const int id = row["id"].toInt(), limit = row["limitNum"].toInt();
            const Value& rune = RuneConfig::getRuneInfoById(id);
            RuneIcon::in(getControl(cell, "Image_Bg"), id, RuneIcon::Nameless);
            showRuneName(getControl<Label>(cell, "Text_Name"), rune);
            showWorth(getControl(cell, "Column_ShuXing"), rune);
            showPrice(getControl(cell, "JiaGe"), Price(kPieces, row["pieces"].toInt64()));
            auto& button = getControl<Button>(cell, "Button_DuiHuan");
            // A limitNum of 0 means no limit. With 5, the button works while 4 are bought and is
            // off at 5.
            button.setEnabled(!limit || runes_.runeLimitList[id] < limit);
            setControlTouch(button, [this, row] { UIManager::addPanel(*this, create("rune.RuneExchangeCount", Args(row))); });
        });
    }

    RuneController& runes_ = RuneController::getInstance();
    CellList cells_{getControl<ListView>("ListView"), takeRow("Panel_Position")};
};

// Asks how many of one row to buy, and closes on s12322 with code 1 or when the connection is
// lost. With another code it stays open, so the number can be changed.
class RuneExchangeCount final : public UIer {
public:
    explicit RuneExchangeCount(const Args& args) : UIer("FuWenXiTong.DuiHuanShuLiang"), goods_(args.get<Value>()) {
        setDialog();
        const int id = goods_["id"].toInt(), limit = goods_["limitNum"].toInt();
        const Value& rune = RuneConfig::getRuneInfoById(id);
        RuneIcon::in(getControl("Image_Bg"), id, RuneIcon::Nameless);
        showRuneName(getControl<Label>("Text_Name"), rune);
        showWorth(getControl("Column_ShuXing"), rune);
        // With 950 pieces at 100 each and 6 free places this is min(9, 6) = 6; a limit of 10 with
        // 7 bought then lowers it to 3. The divisor is at least 1, so a price of 0 does not divide
        // by zero.
        int64_t most = std::min<int64_t>(Price(kPieces, 0).held() / std::max<int64_t>(goods_["pieces"].toInt64(), 1), runes_.freePlaces());
        if (limit) most = std::min<int64_t>(most, limit - runes_.runeLimitList[id]);
        // Kept at 1 or more, so the picker has a valid range even when nothing can be paid for.
        count_.setRange(1, static_cast<int>(std::max<int64_t>(most, 1)));
        count_.setValue(1);
        setControlTouch("Button_DuiHuan", &RuneExchangeCount::exchange);
        on([this](const msg::s12322& d) {
            ask_.answered();
            if (d.code() == 1) close();
        });
        on(EVENT_NETWORK_CLOSE, &RuneExchangeCount::close);
        showCost();
    }

private:
    // Worked out anew from the picker, so the price on show and the one that exchange() checks use
    // the same number.
    Price price() const { return {kPieces, goods_["pieces"].toInt64() * count_.value()}; }
    void showCost() { showPrice(getControl("JiaGe"), price()); }
    void exchange() {
        // When showItemSourceTips() returns true, no request goes out.
        if (!GM::showItemSourceTips({price()})) ask_([this] { runes_.c12322(goods_["id"].toInt(), count_.value()); });
    }

    RuneController& runes_ = RuneController::getInstance();
    const Value goods_;
    // Its callback reads goods_ through price(), so goods_ is declared, and thus set, before it.
    CountPicker count_{getControl("ShuLiang"), [this] { showCost(); }};
    const AskOnce ask_{*this};
};

// Presents the rune whose id is the first argument. It sends nothing and waits for no message; the
// button just closes it.
class RuneNewGet final : public UIer {
public:
    explicit RuneNewGet(const Args& args) : UIer("FuWenXiTong.HuoDeXinFuWen") {
        setDialog();
        const int id = args.get<int>();
        RuneIcon& icon = RuneIcon::in(getControl("Panel_FuWen"), id, RuneIcon::Nameless);
        icon.setScale(1.3f);
        icon.playQlyEffect();
        showRuneName(getControl<Label>("Text_Name"), RuneConfig::getRuneInfoById(id));
        showWorth(getControl("Column_ShuXing"), RuneConfig::getRuneInfoById(id));
        setControlTouch("Button_QueDing", &RuneNewGet::close);
    }
};

WINDOW("rune.RuneExchange", RuneExchange)
WINDOW("rune.RuneExchangeCount", RuneExchangeCount)
WINDOW("rune.RuneNewGet", RuneNewGet)
