// What the points of a treasure hunt buy.
#include "controls/ItemName.h"
#include "controls/Price.h"
#include "controls/RewardIcons.h"
#include "core/config/ExchangeConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/ExchangeController.h"
#include "ctrl/RoleController.h"
#include "exchange.pb.h"
#include "gui/hunt/Hunt.h"

template <class Hunt>
class HuntShop : public UIer {
public:
    HuntShop() : UIer("XunBaoXiTong.JiFenShangDian"), row_(takeRow("Panel_Position")), goods_(ExchangeConfig::getDataByGroup(Hunt::kGoods)["items"].items()) {
        std::ranges::stable_sort(goods_, {}, [this](const Value& goods) {
            const int career = goods["careerLimit"].toInt();
            return std::pair(!career ? 0 : career == career_ ? 1 : 2, goods["exchangeId"].toInt());
        });
        setText("Text_Title", Hunt::kShopTitle);
        on(EVENT_ROLE_ASSETS_CHANGE, &HuntShop::show);
        on([this](const msg::s10540&) { ask_.answered(); });
        auto& list = getControl<ListView>("ListView_ZhuangBei");
        list.onScroll([this, &list] {
            if (!list.isAtEnd() || shown_ >= goods_.size()) return;
            shown_ += kPage;
            show();
        });
        show();
    }

private:
    static constexpr size_t kPage = 8, kPerRow = 2;

    void show() {
        showPrice(getControl("Text_JiFen_Wo"), Hunt::kPoints, Hooks::roleAsset(GameConfig::MoneyCodeMap(Hunt::kPoints)));
        std::vector<size_t> rows;
        for (size_t first = 0; first < std::min(shown_, goods_.size()); first += kPerRow) rows.push_back(first);
        getControl<ListView>("ListView_ZhuangBei").fill(*row_, rows, [this](Node& row, size_t first) {
            for (size_t i = 0; i < kPerRow; ++i) {
                Node& cell = getControl(row, fmt::format("Panel_{}", i + 1));
                cell.setVisible(first + i < goods_.size());
                if (first + i < goods_.size()) showGoods(cell, goods_[first + i]);
            }
        });
    }

    void showGoods(Node& cell, const Value& goods) {
        const ItemInfoVo& item = ItemConfig::infoOf(goods["itemBid"].toInt());
        RewardIcons::in(getControl(cell, "Image_Bg_ZhuangBei"), Reward::of(goods), Hunt::kShop).setMatchCondition(EquipController::isEquipCareerMatchEx(&item));
        showItemName(getControl<Label>(cell, "Text_Name"), item.bid);
        showPrice(getControl(cell, "Text_JiFen"), Hunt::kPoints, goods["consumeNum"].toInt64());
        setControlTouch(getControl(cell, "Button_DuiHuan"), [ask = ask_, id = goods["exchangeId"].toInt(), isForOthers = item.condition.career && item.condition.career != career_] {
            constexpr int kForOthers = 38104;
            const auto exchange = [=] { ask([id] { ExchangeController::getInstance().c10540(id); }); };
            isForOthers ? (void)SysDialogNewBox::show({.msgId = kForOthers, .callback = exchange}) : exchange();
        });
    }

    const int career_ = RoleController::getInstance().roleBaseVo.career;
    const std::unique_ptr<Node> row_;
    std::vector<Value> goods_;
    size_t shown_ = kPage;
    const AskOnce ask_{*this};
};

struct EquipDrawShop final : HuntShop<EquipHunt> {};
struct ItemDrawShop final : HuntShop<PeakHunt> {};

WINDOW("equip.EquipDrawShop", EquipDrawShop)
WINDOW("item.ItemDrawShop", ItemDrawShop)
