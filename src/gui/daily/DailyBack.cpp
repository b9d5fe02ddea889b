// What the role has missed the day before, to be retrieved for copper or, with more of it, for gold: one activity at a time or all.
#include "controls/CountPicker.h"
#include "controls/Price.h"
#include "controls/RewardIcons.h"
#include "core/config/DailyConfig.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kUi = 322;
using Mode = DailyController::BackMode;
// One row for each way to pay: the currency, the keys of its cost and gains in the price config,
// and the names of its controls. Page and dialog both work from these rows.
const struct Way {
    Mode mode;
    const char *currency, *cost, *assets, *button, *price;
} kWays[] = {
    {Mode::ForCoin, "coin_bind", "coin", "coinAssets", "Button_TongQian", "Price_TongQian"},
    {Mode::ForGold, "gold", "gold", "goldAssets", "Button_YuanBao", "Price_YuanBao"},
};
// The comparison is the index, 0 or 1, so copper must stay the first row and gold the second.
const Way& wayOf(int mode) { return kWays[mode == Mode::ForGold]; }

int countOf(int id, const Way& way) {
    const auto& all = DailyController::getInstance()._expBackList;
    const auto back = all.find(id);
    // With cnt 2 and vip_cnt 1, copper retrieves 2 times and gold 3. An activity that isn't in the
    // list counts 0.
    return back == all.end() ? 0 : back->second.cnt() + (way.mode == Mode::ForGold ? back->second.vip_cnt() : 0);
}

// Costs and gains both depend on the role's present level.
const Value& priceOf(int id) { return DailyConfig::getBackPrice(id, RoleController::getInstance().roleBaseVo.lev); }
int64_t costOf(int id, const Way& way, int count) { return priceOf(id)[way.cost].toInt64() * count; }

std::vector<Reward> gainOf(int id, const Way& way, int count) {
    std::vector<Reward> all;
    // Each asset is a pair of money code and amount for one time: an amount of 100 retrieved 3
    // times gives 300.
    for (const Value& asset : priceOf(id)[way.assets].items())
        all.push_back({.bid = GameConfig::MoneyCodeMap(asset.at(0).toInt()).itemBid, .num = asset.at(1).toInt64() * count});
    return all;
}

bool canPay(const Way& way, int64_t cost) {
    // The inner call turns the currency's name into its code, the outer one the code into its
    // record.
    const GameConfig::Money& money = GameConfig::MoneyCodeMap(GameConfig::MoneyCodeMap(way.currency));
    if (Hooks::roleAsset(money.code) >= cost) return true;
    return Message::showMsg(money.name + "不足"), false;
}

}  // namespace

// Lists the missed activities with both ways to pay, and below them a row that retrieves all at
// once. A row's buttons open the dialog for the count, while the row for all sends c12557
// directly.
class DailyBack final : public UIer {
public:
    DailyBack() : UIer("RiChangXiTong.ZhaoHui"), row_(takeRow("Panel_Hang")) {
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {EVENT_DAILY_EXP_BACK, EVENT_DAILY_EXP_BACK_ALL}) on(event, refresh);
        on(EVENT_ROLE_ASSETS_CHANGE, refresh);
        show();
    }

private:
    void show() {
        std::vector<Value> rows = DailyConfig::getBackList();
        // The gold count includes the copper count, so an activity with none for gold has nothing
        // left either way and is dropped.
        std::erase_if(rows, [](const Value& row) { return !countOf(row["id"].toInt(), wayOf(Mode::ForGold)); });
        getControl("Text_Kong").setVisible(rows.empty());
        for (const char* name : {"Image_Tou", "Row_QuanBu"}) getControl(name).setVisible(!rows.empty());
        setText("Text_RiQi",
            TimeUtils::convertTimeStampToDateStr3(DailyController::getInstance().back_time) + "未完成的活动，今日内可以找回奖励");
        getControl<ListView>("ListView_LieBiao")
            .fill(
                *row_, rows, [this](Node& row, const Value& back) { showRow(row, back); },
                [](const Value& row) { return row["id"].toInt(); });

        for (const Way& way : kWays) {
            int64_t cost = 0;
            // Each activity counts with its own times for this way: 2 times at 100 and 1 time at
            // 50 make 250.
            for (const Value& row : rows) cost += costOf(row["id"].toInt(), way, countOf(row["id"].toInt(), way));
            Node& all = getControl("Row_QuanBu");
            showPrice(getControl(all, way.price), way.currency, cost);
            getControl<Button>(all, way.button).setEnabled(cost > 0);
            // The handler keeps the cost it was set with, so the sum checked is the sum shown.
            // Each redraw sets it anew.
            setControlTouch(getControl(all, way.button), [way, cost] {
                if (canPay(way, cost)) DailyController::getInstance().c12557(way.mode);
            });
        }
    }

    void showRow(Node& row, const Value& back) {
        // Counts of 2 for copper and 3 for gold give "2 times" with 1 more for VIP; the second
        // part is left out when it is 0.
        const int id = back["id"].toInt(), usual = countOf(id, wayOf(Mode::ForCoin)), more = countOf(id, wayOf(Mode::ForGold)) - usual;
        setText(row, "Text_Ming", back["name"].text());
        setText(row, "Text_CiShu", fmt::format("可找回{}次", usual) + (more ? fmt::format("（VIP额外{}次）", more) : ""));
        // The icons show the most that can be had: the gains for gold at the full count.
        RewardIcons::in(getControl(row, "List_JiangLi"), gainOf(id, wayOf(Mode::ForGold), usual + more), kUi);
        for (const Way& way : kWays) {
            const int count = countOf(id, way);
            showPrice(getControl(row, way.price), way.currency, costOf(id, way, count));
            getControl<Button>(row, way.button).setEnabled(count > 0);
            setControlTouch(getControl(row, way.button),
                [this, id, way] { UIManager::addPanel(*this, create("daily.DailyBackTips", Args(id, way.mode))); });
        }
    }

    const std::unique_ptr<Node> row_;
};

// How many times, and what they cost and give.
class DailyBackTips final : public UIer {
public:
    // The arguments are the activity's id and the mode, in the order in which the page passes
    // them.
    explicit DailyBackTips(const Args& args) : UIer("RiChangXiTong.ZhaoHuiCiShu"), id_(args.get<int>()), way_(wayOf(args.get<int>(1))) {
        addAlertBackground();
        for (const Value& row : DailyConfig::getBackList())
            if (row["id"].toInt() == id_) setText("Text_Ming", row["name"].text());
        setControlTouch("ButtonYes", [this] {
            // Checked at the tap with the count then chosen, as both the count and the role's
            // money may have changed since opening. If it fails, the dialog stays open for a
            // smaller count.
            if (!canPay(way_, costOf(id_, way_, count_.value()))) return;
            DailyController::getInstance().c12556(id_, way_.mode, count_.value());
            close();
        });
        on(EVENT_DAILY_EXP_BACK_ALL, &DailyBackTips::close);  // another day
        // The picker starts at the highest count, so a plain confirmation retrieves everything for
        // this activity.
        count_.setRange(1, countOf(id_, way_));
        count_.setValue(countOf(id_, way_));
        show();
    }

private:
    void show() {
        showPrice(getControl("Price"), way_.currency, costOf(id_, way_, count_.value()));
        RewardIcons::in(getControl("List_JiangLi"), gainOf(id_, way_, count_.value()), kUi);
    }

    const int id_;
    // A reference is enough, as it points into the constant table, which outlives the window.
    const Way& way_;
    // Its callback runs show(), which reads id_ and way_, so it stays declared after them.
    CountPicker count_{getControl("Picker"), [this] { show(); }};
};

WINDOW("daily.DailyBack", DailyBack)
WINDOW("daily.DailyBackTips", DailyBackTips)
