// Between two floors that follow each other: what the last one brought, and when the next begins.
#include "controls/Countdown.h"
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "dungeon.pb.h"
#include "engine/ui/ListView.h"

// Shows the rewards of a cleared floor as icons and counts down to the next floor, closing by
// itself at zero. All that it shows comes from the one message in its args and from config.
class DungeonFloorClear final : public UIer {
public:
    explicit DungeonFloorClear(const Args& args) : UIer("FuBenXiTong.CengJieSuan") {
        const auto result = args.get<msg::s11104>();
        setLayerType(LT_DIALOG);
        setText("Text_Ceng", DungConfig::getFloorName(DungConfig::getDataByBid(result.dung_bid()), result.floor()));
        std::vector<Reward> rewards = Reward::list(result.drop());
        for (const msg::DungeonAsset& asset : result.asset())
            if (asset.num() > 0) rewards.push_back({.bid = GameConfig::MoneyCodeMap(asset.type()).itemBid, .num = asset.num()});
        auto& list = getControl<ListView>("List_JiangLi");
        RewardIcons::in(list, rewards, kUi);
        // As wide as its icons while they fit: three icons take three times the icon width plus
        // margin. When that is more than the list has, its present width stays.
        list.setWidth(
            std::min(static_cast<float>(rewards.size()) * (GameConfig::ItemWidth + list.margin()), list.size().width));  // in the middle
        // next_time is a server time, so the seconds left are counted from the server's clock and
        // not from the local one.
        countDown(
            *this, static_cast<int>(result.next_time() - GM::getCurServerTime()),
            [this](int left) { setText("Text_Miao", std::to_string(left)); }, [this] { close(); });
    }

private:
    static constexpr int kUi = 431;
};

WINDOW("dungeon.DungeonFloorClear", DungeonFloorClear)
