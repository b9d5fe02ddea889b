// What the points of a treasure hunt buy.
#include "controls/CellList.h"
#include "controls/Goods.h"
#include "controls/ItemIcon.h"
#include "controls/Price.h"
#include "core/config/ExchangeConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/role/RoleController.h"
#include "exchange.pb.h"
#include "gui/hunt/Hunt.h"

// Lists the goods of one group for the points of a hunt. They are sorted once on opening; after
// that, each change of the role's assets fills the cells again, so that points and prices stay
// current. A purchase goes out through ask_, which the server's answer frees, while the new amount
// of points arrives as a change of assets.
template <class Hunt> class HuntShop : public UIer {
public:
    HuntShop() : UIer("XunBaoXiTong.JiFenShangDian"), goods_(ExchangeConfig::getDataByGroup(Hunt::kGoods)["items"].items()) {
        std::ranges::stable_sort(goods_, {}, [this](const Value& goods) {
            const int career = goods["careerLimit"].toInt();
            // Goods for every career come first, then those for the own one, then the others, each
            // group by number. For career 2, a limit of 0 with number 9 gives (0, 9), a limit of 2
            // with number 3 gives (1, 3), and a limit of 3 with number 1 gives (2, 1): they stand
            // in this order.
            return std::pair(!career ? 0 : career == career_ ? 1 : 2, goods["exchangeId"].toInt());
        });
        setText("Text_Title", Hunt::kShopTitle);
        on(EVENT_ROLE_ASSETS_CHANGE, &HuntShop::show);
        on([this](const msg::s10540&) { ask_.answered(); });
        show();
    }

private:
    void show() {
        showPrice(getControl("Text_JiFen_Wo"), Hunt::kPoints, Hooks::roleAsset(GameConfig::MoneyCodeMap(Hunt::kPoints)));
        cells_.fill(goods_, [this](Node& cell, const Value& goods) {
            const ItemInfoVo& item = ItemConfig::infoOf(goods["itemBid"].toInt());
            // Goes by the condition of the item, not by the limit of the goods that sorts them.
            const bool isForOthers = item.condition.career && item.condition.career != career_;
            const auto exchange = [ask = ask_, id = goods["exchangeId"].toInt()] {
                ask([id] { ExchangeController::getInstance().c10540(id); });
            };
            showGoods(cell,
                {.item = Reward::of(goods),
                    .uiId = Hunt::kShop,
                    .price = {Hunt::kPoints, goods["consumeNum"].toInt64()},
                    .buy =
                        [isForOthers, exchange] {
                            constexpr int kForOthers = 38104;
                            // An item for another career is bought only after the player agrees.
                            // The cast makes both branches void, as the conditional needs.
                            isForOthers ? (void)SysDialogNewBox::show({.msgId = kForOthers, .callback = exchange}) : exchange();
                        }})
                .setMatchCondition(EquipController::isEquipCareerMatchEx(&item));
        });
    }

    const int career_ = RoleController::getInstance().roleBaseVo.career;
    std::vector<Value> goods_;
    CellList cells_{getControl<ListView>("ListView_ZhuangBei"), takeRow("Panel_Position")};
    const AskOnce ask_{*this};
};

struct EquipDrawShop final : HuntShop<EquipHunt> {};
struct ItemDrawShop final : HuntShop<PeakHunt> {};

WINDOW("equip.EquipDrawShop", EquipDrawShop)
WINDOW("item.ItemDrawShop", ItemDrawShop)
