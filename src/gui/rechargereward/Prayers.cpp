// Prayers for gold: what they can bring, what they have brought, and what their points buy.
#include "chat.pb.h"
#include "controls/CellList.h"
#include "controls/Goods.h"
#include "controls/OneByOne.h"
#include "controls/RewardIcons.h"
#include "core/config/ExchangeConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIManager.h"
#include "ctrl/events/PrayerDraw.h"
#include "ctrl/role/RoleController.h"
#include "gui/activity/ActivityPage.h"
#include "gui/hunt/Hunt.h"

namespace {

constexpr int kWindow = 541, kResults = 542, kShop = 544, kRules = 54101;

PrayerDraw& prayers() { return PrayerDraw::getInstance(); }

// The two buttons of a window that draw, with their prices.
void offerDraws(Node& window, const AskOnce& ask) {
    // Type 1 is a single draw and type 2 a draw of ten; the number is both what the request
    // carries and what picks the price. The buttons work even before the state has come, but their
    // prices are filled in only once it is there.
    for (const auto& [name, type] : {std::pair("Button_BuyOne", 1), {"Button_BuyTen", 2}}) {
        Node& button = control(window, name);
        // The handler keeps a copy of ask, while the windows call answered() on their own ask_.
        // Copies therefore have to share one state, or the button would not learn that its draw
        // was answered.
        button.onTap([ask, type] { ask([type] { prayers().c14101(type); }); });
        if (prayers()._prayDrawInfo)
            control<Label>(button, "Num")
                .setText(std::to_string(type == 1 ? prayers()._prayDrawInfo->draw_one_gold() : prayers()._prayDrawInfo->draw_ten_gold()));
    }
}

}  // namespace

// Opening asks for the records with c14100 after the handlers are set. The state in PrayerDraw
// gives the prices, the prizes and the score: s14102 redraws all of it, while a draw or an
// exchange refreshes the score alone.
class ActPrayDraw final : public ActivityPage {
public:
    ActPrayDraw() : ActivityPage("XianShiHuoDong.QiYuanChouJiang", GameConfig::ActivityIconId::actPrayDraw) {
        setControlOpen("Button_DuiHuan", kShop);
        setControlTouch("Button_Tips", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRules))); });
        on(EVENT_ACT_PRAY_DRAW_RECORD, &ActPrayDraw::setRecords);
        // The result window is opened with the message if it isn't there. If it is, it hears this
        // event itself and shows the new items, so a second copy must not be loaded.
        on(EVENT_ACT_PRAY_DRAW_ITEMGET, [this](const msg::s14101& d) {
            showScore();
            if (!UIManager::getRunningUILayer(kResults)) UIManager::loadUILayer(kResults, d);
        });
        on(EVENT_ACT_PARY_DRAW_EXCHANGE, &ActPrayDraw::showScore);
        on([this](const msg::s14102&) { show(); });
        on([this](const msg::s14101&) { ask_.answered(); });
        show();
        prayers().c14100();
    }

private:
    void show() {
        constexpr int kBest = 9002;
        offerDraws(*this, ask_);
        // The draw buttons above are set up in any case; the rest needs the state, and s14102
        // calls show() again when it arrives.
        if (!prayers()._prayDrawInfo) return;
        showScore();
        const auto icons = RewardIcons::in(*this, "Award{}", Reward::list(prayers()._prayDrawInfo->roll()), kWindow);
        // The first prize gets the effect, so the order of the roll matters. An empty roll has no
        // icon to put it on.
        if (!icons.empty()) icons[0]->setQualityEffect(kBest);
    }
    void showScore() { setText("Text_JiFenNum", std::to_string(prayers()._prayDrawInfo->score_cnt())); }

    void setRecords(const msg::s14100& d) {
        auto& list = getControl<ListView>("ListView_Record");
        // The message replaces all the records, so the old lines go first and none appears twice.
        list.clear();
        for (const msg::ItemNews& won : d.pray_draw_msgs()) {
            auto* line = list.push(std::make_unique<RichText>("", 20, Color{240, 250, 255, 255}));
            line->setWidth(list.size().width - 20);
            line->setText(wonText(Language::get("rechargeAct", 43), won.item_bid(), won.name()));
        }
    }

    const AskOnce ask_{*this};
};

// Further draws show here, too.
class ActPrayDrawShow final : public UIer {
public:
    explicit ActPrayDrawShow(const Args& args) : UIer("XianShiHuoDong.JianBaoDaJiang") {
        setControlTouch("Button_Ok", &ActPrayDrawShow::close);
        ask_([] {});  // a double tap that has opened it draws no more
        ask_.answered();
        on(EVENT_ACT_PRAY_DRAW_ITEMGET, &ActPrayDrawShow::show);
        on([this](const msg::s14101&) { ask_.answered(); });
        // The draw that opened the window comes in the arguments; later ones come through the
        // event above to the same show().
        show(args.get<msg::s14101>());
    }

private:
    void show(const msg::s14101& d) {
        // The window offers the kind of draw that it has just shown: one item leaves the single
        // button, more leave the one for ten.
        const bool isOne = d.item_list_size() == 1;
        offerDraws(*this, ask_);
        getControl("Button_BuyOne").setVisible(isOne);
        getControl("Button_BuyTen").setVisible(!isOne);
        setText("Text_3_0", std::to_string(prayers().prayScoreWon));
        // The items are captured by value because the places are filled one after another, when
        // the message d may be gone. The size given here is that of the same list, so i stays
        // within it.
        OneByOne::in(getControl<ListView>("ListView_1"), static_cast<size_t>(d.item_list_size()),
            [items = Reward::list(d.item_list())](
                Node& place, int i) { RewardIcons::in(place, items[static_cast<size_t>(i)], kResults).showName(); });
    }

    const AskOnce ask_{*this};
};

// The shop redraws all its goods after an exchange and whenever a new s14102 comes, so the amounts
// left and the colours of the prices follow the score.
class ActPrayScoreShop final : public UIer {
public:
    ActPrayScoreShop() : UIer("XianShiHuoDong.JiFenShangDian") {
        on(EVENT_ACT_PARY_DRAW_EXCHANGE, &ActPrayScoreShop::show);
        on([this](const msg::s14102&) { show(); });
        on([this](const msg::s14103&) { ask_.answered(); });
        show();
    }

private:
    void show() {
        if (!prayers()._prayDrawInfo) return;
        const msg::s14102& state = *prayers()._prayDrawInfo;
        setText("Text_24_0", std::to_string(state.score_cnt()));
        std::vector<Value> all;
        // A careerLimit of 0 is open to everyone. Otherwise the row is listed for that career
        // alone: a limit of 2 is hidden from a role of career 3.
        for (const Value& row : ExchangeConfig::getDataByGroup(state.exchange_group())["items"].items())
            if (const int career = row["careerLimit"].toInt(); !career || career == RoleController::getInstance().roleBaseVo.career)
                all.push_back(row);
        // The state is copied into the function, so a cell that is filled later still reads the
        // limits and the score this list was made from.
        cells_.fill(std::move(all), [this, state](Node& cell, const Value& row) {
            const int id = row["exchangeId"].toInt(), most = row["limitNum"].toInt(), price = row["consumeNum"].toInt();
            // The server's entry tells how many are left. With a limitNum of 5 and an entry of 2
            // the cell says 2/5; with no entry for this id it says 5/5.
            const auto limit = std::ranges::find(state.exchange_limits(), id, &msg::ExchangeLimit::exchange_id);
            const int left = limit == state.exchange_limits().end() ? most : limit->limit_num();
            // A limitNum of 0 means no limit: the text then gives no numbers, and the goods are
            // never sold out, though left is 0 as well when no entry exists.
            showGoods(cell,
                {.item = Reward::of(row),
                    .uiId = kShop,
                    .left = most ? fmt::format("可兑换：{}/{}", left, most) : "可兑换：" + Language::get("rechargeAct", 24),
                    .isSoldOut = most && left <= 0,
                    .buy = [this, id] { ask_([id] { prayers().c14103(id); }); }});
            control<Image>(cell, "Image_JiaGe").setPicture("UIImages/common_icon_xunbaojifen.png");  // these points are no currency
            control<Label>(cell, "Text_JiaGe").setText(std::to_string(price));
            // A score equal to the price is enough and stays white; one point less turns it red.
            control<Label>(cell, "Text_JiaGe").setTextColor(state.score_cnt() >= price ? GameConfig::WHITE : GameConfig::RED);
        });
    }

    CellList cells_{getControl<ListView>("ListView_JiangLi"), takeRow("Panel_pai")};
    const AskOnce ask_{*this};
};

WINDOW("rechargereward.ActPrayDraw", ActPrayDraw)
WINDOW("rechargereward.ActPrayDrawShow", ActPrayDrawShow)
WINDOW("rechargereward.ActPrayScoreShop", ActPrayScoreShop)
