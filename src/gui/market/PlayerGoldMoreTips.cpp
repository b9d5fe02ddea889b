// Puts something on sale: how much of it, and for what. It tells what such items went for lately.
#include "controls/CountPicker.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "controls/NumberKeyboard.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/items/MarketController.h"
#include "engine/base/Format.h"
#include "market.pb.h"

namespace {

// Lets the player choose an amount and a price for one held item and puts it on sale. The item is
// copied when the window opens. Changes of amount or price come together in showPrice, which
// derives the price of one piece. Recent sales are asked for at the start and fill the list when
// they arrive. The offer itself is sent once a price has been named, and a successful answer
// closes the window.
constexpr int kGold = 6, kRules = 219, kTips = 18;  // kGold: the code of the price that an item's row suggests
constexpr int kLeast = 2, kMost = 99999;
// Sent in place of a last price when there is none; showSales must not print it as a price.
constexpr int64_t kNeverSold = 999999;

MarketController& market() { return MarketController::getInstance(); }

// Prices of one piece come from whole-number division: 5 for 10 pieces gives 0, which reads as "<
// 1".
std::string priceText(int64_t price) { return price < 1 ? "< 1" : std::to_string(price); }

}  // namespace

class PlayerGoldMoreTips final : public UIer {
public:
    // The item's own id, and whether it is among the ornaments.
    static std::unique_ptr<UIer> make(const Args& args) {
        // The item may have left the bag since the touch; then there is nothing to sell and no
        // window is made.
        const BagItem* held = MarketController::getHeld(args.get<int64_t>(), args.get<bool>(1));
        return held ? std::make_unique<PlayerGoldMoreTips>(*held, args.get<bool>(1)) : nullptr;
    }

    PlayerGoldMoreTips(const BagItem& item, bool isDecoration)
        : UIer("ShiChangXiTong.TradeNewShell"), item_(item), isDecoration_(isDecoration) {
        addAlertBackground();
        const ItemInfoVo& info = ItemConfig::infoOf(item_.bid);
        showItemName(getControl<Label>("ItemName"), item_.bid);
        setText("ItemRequire", fill(Language::get("market", 2), info.condition.lv));
        getControl("ItemRequire").setVisible(info.condition.lv > 0);
        ItemIcon::in(getControl("ImageFrame"), item_.bid, {.EquipStar = item_.chuanqi_star}).setItemTipEx(kTips, item_);
        setText("Panel_ShuiLv", MarketController::getTaxText());
        // A stack of 30 gives a range of 1 to 30. The comparison is done in 64 bits and capped at
        // kMost, so the conversion to int can't overflow. The range is set before the value, since
        // asking for kMost means the whole stack and counts on the picker to keep to its range.
        count_.setRange(1, static_cast<int>(std::min<int64_t>(item_.quantity, kMost)));
        count_.setValue(kMost);
        for (const char* button : {"Button_Jian", "Button_Jia"}) getControl(button).setVisible(item_.quantity > 1);
        getControl("Image_ShuLiang").setTouchable(item_.quantity > 1);

        setControlTouch("ButtonInfo", [this] { add(UIer::create("DungRuleTips", Args(kRules)), kFront)->bind({}); });
        setControlTouch("ImageAllPriceDi", [this] {
            NumberKeyboard::show(getControl("ImageAllPriceDi"), {.max = kMost, .changed = [self = Weak<PlayerGoldMoreTips>(this)](int price) {
                                                                     if (self) self->setPrice(price);
                                                                 }});
        });
        setControlTouch("ButtonYes", &PlayerGoldMoreTips::put);
        // Answers about other items can reach this window too, so the bid is compared first.
        on([this](const msg::s11532& d) {
            if (d.item_bid() == item_.bid) showSales(d);
        });
        // A code other than 0 is success here. On 0 the window stays open and only the wait ends,
        // so the amount or price can be changed and sent again.
        on([this](const msg::s11522& d) { d.code() ? close() : ask_.answered(); });
        on(EVENT_NETWORK_CLOSE, &PlayerGoldMoreTips::close);
        showPrice();
        market().c11532(item_.bid);
    }

private:
    static constexpr int kFront = 10;

    // Zero or less keeps the former price; otherwise 1 becomes 2 and anything above 99999 becomes
    // 99999.
    void setPrice(int price) {
        if (price <= 0) return;
        price_ = std::clamp(price, kLeast, kMost);
        showPrice();
    }
    // Until the player names one, it is what the item's row suggests.
    void showPrice() {
        // The named price is for the whole amount, the suggested one for a single piece. With a
        // suggestion of 3 and 10 pieces, all is 30 and the price of one is 3; with 25 named for
        // the same 10 it is 2, rounded down. The cast comes before the multiplication so that it
        // runs in 64 bits. The range starts at 1, so the division never meets 0.
        const int64_t all = price_ ? price_ : static_cast<int64_t>(ItemConfig::getItemPrice(item_.bid, kGold)) * count_.value();
        setText("TextlPrice", priceText(all / count_.value()));
        getControl("Row_DanJia").setVisible(price_ > 0);
        setText("TextAllPrice", price_ ? std::to_string(price_) : Language::get("market", 28));
    }

    void showSales(const msg::s11532& d) {
        const ItemInfoVo& info = ItemConfig::infoOf(item_.bid);
        // Three cases: a real last price is shown; kNeverSold leads to a reference price; a
        // missing field leaves both texts as the layout has them.
        const bool wasSold = d.has_last_sold_price() && d.last_sold_price() != kNeverSold;
        if (wasSold) setText("TextLatelyPrice", std::to_string(d.last_sold_price()));
        else if (d.has_last_sold_price()) {
            // The item's own market price goes first, and that of its kind stands in when it is 0.
            // Text_5 changes with the source.
            setText(
                "TextLatelyPrice", std::to_string(info.marketPrice ? info.marketPrice : MarketConfig::getReferencePrice(info.goodsType)));
            setText("Text_5", Language::get("market", info.marketPrice ? 10 : 11));
        }
        getControl("TextTipsNoOne").setVisible(d.lately_sell().empty());
        getControl<ListView>("ListView").fill(*row_, d.lately_sell(), [this](Node& row, const msg::MarketSale& sale) {
            ItemIcon::in(getControl(row, "Item1"), item_.bid, {.EquipStar = sale.chuanqi_star()}).setItemTipEx(0);
            showItemName(getControl<Label>(row, "ItemName1"), item_.bid);
            setText(row, "Score1", priceText(sale.price()));
        });
    }

    void put() {
        // Without a named price nothing is sent: the suggestion in the window is a guide and isn't
        // taken as the player's price.
        if (!price_) return Message::showMsg(Language::get("market", 12));
        ask_([this] { market().c11522(item_.id, count_.value(), price_, false, isDecoration_); });
    }

    const BagItem item_;
    const bool isDecoration_;
    int price_ = 0;  // of all together; 0: none named yet
    const AskOnce ask_{*this};
    const std::unique_ptr<Node> row_ = takeRow("ImageBlueFloor");
    // Declared last because its callback runs showPrice, which reads item_ and price_; members are
    // initialised in the order of their declaration.
    CountPicker count_{getControl("ShuLiang"), [this] { showPrice(); }};
};

WINDOW("market.PlayerGoldMoreTips", PlayerGoldMoreTips)
