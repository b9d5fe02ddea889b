// Between two floors that follow each other: what the last one brought, and when the next begins.
#include "controls/SecondsLeft.h"
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "dungeon.pb.h"

class DungeonFloorClear final : public UIer {
public:
    explicit DungeonFloorClear(const Args& args) : UIer("FuBenXiTong.CengJieSuan") {
        const auto result = args.get<msg::s11104>();
        setLayerType(LT_DIALOG);
        setText("Text_Ceng", DungConfig::getFloorName(DungConfig::getDataByBid(result.dung_bid()), result.floor()));
        std::vector<Reward> rewards = Reward::list(result.drop());
        for (const msg::DungeonAsset& asset : result.asset())
            if (asset.num() > 0) rewards.push_back({.bid = GameConfig::MoneyCodeMap(asset.type()).itemBid, .num = asset.num()});
        RewardIcons::in(getControl("List_JiangLi"), rewards, kUi);
        setControlTouch("ButtonClose", &DungeonFloorClear::close);
        showSecondsLeft(*this, static_cast<int>(result.next_time() - GM::getCurServerTime()), [this](int left) { setText("Text_Miao", std::to_string(left)); }, [this] { close(); });
    }

private:
    static constexpr int kUi = 431;
};

WINDOW("dungeon.DungeonFloorClear", DungeonFloorClear)
