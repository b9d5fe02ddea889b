// What a sweep has brought, and the next one of that dungeon. Later results show in the open window.
#include "controls/ItemPrice.h"
#include "controls/OneByOne.h"
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "gui/dungeon/DungRuns.h"

namespace {

// Turns the message of a sweep into a row of icons and starts the next sweep of the same dungeon.
// itemsOf() gathers the items, and show() puts the currencies behind them and lets the icons land
// in turn. show() runs for the args and again on each EVENT_DUNG_SWEEP_RESULT; it also sets row_,
// from which sweepAgain() takes the dungeon and its costs.
constexpr int kUi = 392;
constexpr float kMostWidth = 820;  // of the row of rewards: a longer one scrolls
constexpr int kSpiritStone = 800, kStonesOfQuality = 50090;  // a type of items; and what stands for all of a quality from 1 to 4

// Items of quality 0 are left out. Spirit stones up to quality 4 are added up by quality and come
// last, lowest first: 2 and 3 stones of quality 3 become 5 of item 50093. Better stones stay
// single like other items.
std::vector<Reward> itemsOf(const msg::DungeonSweep& sweep) {
    std::vector<Reward> items;
    std::map<int, int64_t> stones;
    for (const msg::DungeonItem& gain : sweep.gain_list()) {
        const auto& item = ItemConfig::infoOf(gain.item_bid());
        if (!item.quality) continue;
        if (item.type == kSpiritStone && item.quality <= 4) stones[item.quality] += gain.num();
        else items.push_back({.bid = gain.item_bid(), .num = gain.num()});
    }
    for (const auto& [quality, num] : stones) items.push_back({.bid = kStonesOfQuality + quality, .num = num});
    return items;
}

}  // namespace

class DungeonSweepResult final : public UIer {
public:
    explicit DungeonSweepResult(const Args& args) : UIer("FuBenXiTong.WanShou_SaoDang") {
        setControlTouch("Button_JiXu", &DungeonSweepResult::sweepAgain);
        on(EVENT_DUNG_SWEEP_RESULT, &DungeonSweepResult::show);
        show(args.get<msg::DungeonSweep>());
    }

private:
    void show(const msg::DungeonSweep& sweep) {
        row_ = DungConfig::getDataByBid(sweep.dung_bid());
        ItemPrice::in(getControl("Image_XiaoHao"), Reward::of(row_["sweepCost"]), kUi);
        ItemPrice::in(getControl("Image_XiaoHao_0"), Reward::of(row_["enterCost"]), kUi);
        getControl("Image_XiaoHao_0").setVisible(!row_["enterCost"].empty());

        std::vector<Reward> gains = itemsOf(sweep);
        // Counted before the currencies are added: with 4 items and 2 currencies, icons 4 and 5
        // are currencies, and their tips are turned off below.
        const size_t items = gains.size();
        for (const msg::DungeonAsset& asset : sweep.assets())
            gains.push_back({.bid = GameConfig::MoneyCodeMap(asset.type()).itemBid, .num = asset.num()});
        auto& list = getControl<ListView>("Panel_ItemList");
        list.clear();  // they appear anew
        const auto icons = RewardIcons::in(list, gains, kUi);
        // If an icon and its margin took 100, 5 rewards would make it 500 wide and 9 would stop at
        // 820.
        list.setWidth(std::min(static_cast<float>(gains.size()) * (GameConfig::ItemWidth + list.margin()), kMostWidth));
        for (size_t i = 0; i < icons.size(); ++i) {
            if (i >= items) icons[i]->disableItemTips();
            // Each icon starts 0.1 after the one before it, so the fourth starts at 0.3.
            OneByOne::land(*icons[i], static_cast<double>(i) * 0.1, 1.8f, 0.1);
        }
    }

    void sweepAgain() {
        const int bid = row_["bid"].toInt();
        const DungRuns runs = DungRuns::of(bid);
        // Only a known count with none left stops here; while it is unknown the sweep goes on. If
        // the buyCnt config has vip entries for these runs, more are offered, otherwise a message
        // says no.
        if (const auto today = runs.today(); today && today->left <= 0) {
            const bool isSold = !DungConfig::getBox("buyCnt")[runs.kind][runs.key]["vip"].empty();
            return isSold ? runs.offer() : Message::showMsg(Language::get("dungeon", 17));
        }
        // The first cost that is lacking shows its tips and ends the attempt, so the tips of both
        // never come up together.
        for (const char* cost : {"enterCost", "sweepCost"})
            if (GM::showItemSourceTips({Reward::of(row_[cost])})) return;
        // The shrine asks for the number of bosses first, and its window sends c11138 itself.
        if (bid == DungController::dungShrine) UIManager::addTipLayer(UIer::create("dungeon.DungeonShrineSweep"));
        else DungController::getInstance().c11138(bid);
    }

    Value row_;
};

WINDOW("dungeon.DungeonSweepResult", DungeonSweepResult)
