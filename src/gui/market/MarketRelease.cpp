// Posts a purchase request: an item of the catalogue, how many, and what the player pays for them, which is held back at once.
#include "controls/CellList.h"
#include "controls/CountPicker.h"
#include "controls/ItemIcon.h"
#include "controls/NumberKeyboard.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/system/Language.h"
#include "ctrl/items/MarketController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "gui/market/MarketFilters.h"

namespace {

// kLeast is the lowest price that the keyboard lets through.
constexpr int kTips = 416, kLeast = 2;

}  // namespace

// showList() puts up a set of rows and chooses the first, choose() adapts the count and the stars
// to it, and post() sends what is chosen at that moment. The search, the filters and the reset all
// go through showList().
class MarketRelease final : public UIer {
public:
    // Kind of goods, group, and where a search has found them: rows of the catalogue.
    explicit MarketRelease(const Args& args)
        : UIer("ShiChangQiuGou.QiuGouFaBu"),
          group_(args.get<int>(1)),
          catalogue_(MarketController::getBuyItemList(group_, args.get<int>())),
          filters_(*this, MarketConfig::getSmallType(group_, args.get<int>()), [this] { filter(); }) {
        setText("Text_Word_DengJi", group_ > 2 ? Language::get("rank", 11) : Language::get("market", 32));
        count_.setRange(1, 1);
        Node& price = getControl(getControl("Panel_Zhong"), "Image_DiBan2");
        setControlTouch(price, [this, &price] {
            // The keyboard may call after the window is gone, hence the weak reference. A typed 0
            // or 1 becomes 2.
            NumberKeyboard::show(price, {.changed = [self = Weak<MarketRelease>(this)](int price) {
                if (self) self->setPrice(std::max(price, kLeast));
            }});
        });
        setControlTouch("Button_ChongZhi", &MarketRelease::reset);
        setControlTouch("Button_FaBu", &MarketRelease::post);
        on(EVENT_MARKET_SEARCH_ITEM, [this](const std::vector<Value>& found) {
            if (isShown()) showList(found);
        });
        setPrice(0);
        const auto* found = args.find<std::vector<Value>>(2);
        showList(found ? *found : catalogue_);
    }

private:
    // Without rows an empty value is chosen, which leaves the count at 1 and makes post() stop
    // before sending.
    void showList(std::vector<Value> rows) {
        shown_ = std::move(rows);
        choose(shown_.empty() ? Value() : shown_.front());
        getControl<ListView>("ListView_Cell").jumpToPercent(0);
    }
    // Starts from the catalogue and not from the rows on show, so a wider filter brings rows back;
    // results of a search are replaced. Stars play no part here, since they belong to the request
    // itself.
    void filter() {
        const bool isAll = filters_.quality() == MarketConfig::All && filters_.stage() == MarketConfig::All;
        showList(isAll ? catalogue_ : MarketController::screenBuyItemList(catalogue_, filters_.stage(), filters_.quality()));
    }

    // Filling the cells comes last: it sets new touch handlers, and row may be the copy held by
    // one of the old ones. The cells are filled again at each choice to move the selection mark.
    void choose(const Value& row) {
        chosen_ = row;
        // A limit of 0 still gives the valid range 1 to 1; a limit of 99 gives 1 to 99.
        count_.setRange(1, std::max(1, row["limitNum"].toInt()));
        count_.setLimitTips(row["limitComment"].text());
        std::vector<DropMenu::Choice> stars;
        for (const Value& star : row["star"].items()) stars.push_back({star.toInt(), GameConfig::StarNum(star.toInt())});
        getControl("Panel_XingJi").setVisible(!stars.empty());
        // The first star is preset, and items without stars send All. The front is read here
        // because the list is moved away below.
        star_ = stars.empty() ? MarketConfig::All : stars.front().value;
        stars_.setText(stars.empty() ? "" : stars.front().text);
        stars_.open(false);
        stars_.show(std::move(stars));
        cells_.fill(shown_, [this](Node& cell, const Value& item) { showCell(cell, item); });
    }

    void showCell(Node& cell, const Value& item) {
        const int group = item["groupId"].toInt();
        ItemIcon::in(getControl(cell, "Item1"), item["itemBid"].toInt()).setItemTipEx(kTips);
        setText(cell, "Text_Name", item["itemName"].text());
        getControl<Label>(cell, "Text_Name").setTextColor(GameConfig::ColorMap::item(item["quality"].toInt()));
        setText(cell, "Text_DengJi", MarketController::getItemStageOrLevel(group == 1 || group == 2, item));
        if (auto* button = dynamic_cast<Button*>(&cell)) button->setSelected(item == chosen_);
        // Touching the chosen row again changes nothing, so a star picked for it is kept.
        setControlTouch(cell, [this, item] {
            if (!(item == chosen_)) choose(item);
        });
    }

    // At 0 the price field shows a text instead of a number, while Text_DiYa shows the 0.
    void setPrice(int price) {  // 0: none named yet
        price_ = price;
        setText("TextAllPrice", price ? std::to_string(price) : Language::get("market", 28));
        setText("Text_DiYa", std::to_string(price));
    }

    void reset() {
        setPrice(0);
        // Resetting the filters does not call filter(), so the catalogue has to be put up here.
        filters_.reset();
        showList(catalogue_);
        count_.setValue(1);
    }

    void post() {
        if (!price_) return Message::showMsg(Language::get("market", 21));
        // The price is for the whole request: it is compared with the gold as it is, not
        // multiplied by the count.
        if (RoleController::getInstance().roleAssetsVo.gold < price_) {
            Message::showMsg(Language::get("market", 31));
            return SetController::getInstance().createGoldNotEnoughTips();
        }
        if (!chosen_) return;
        MarketController::getInstance().c11537(chosen_["itemBid"].toInt(), count_.value(), price_, star_);
        // Clears the price without waiting for the answer, so a second touch asks for a price
        // instead of posting the same request again.
        setPrice(0);
    }

    // The order of the members matters: catalogue_ is built from group_, and stars_ further down
    // needs starCell_.
    const int group_;
    const std::vector<Value> catalogue_;
    std::vector<Value> shown_;
    Value chosen_;
    int price_ = 0, star_ = MarketConfig::All;
    MarketFilters filters_;
    CellList cells_{getControl<ListView>("ListView_Cell"), takeRow("Panel_Hang")};
    CountPicker count_{getControl("ShuLiang")};
    const std::unique_ptr<Node> starCell_ = takeRow("Button_XingJiCell");
    DropMenu stars_{*this, getControl("Panel_XingJi"),
        {"Image_DiBan4", "Text_XingJI", "Button_XingJiSaiXuan", "Image_bg3", "ListView_bg3", ""}, *starCell_,
        [this](int star) { star_ = star; }};
};

WINDOW("market.MarketRelease", MarketRelease)
