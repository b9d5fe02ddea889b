// Sells to a purchase request: first the player chooses which piece, where they differ, and then sees what it brings.
#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/common/ItemChoice.h"
#include "gui/market/MarketList.h"

namespace {

// Sells to a purchase request in two dialogs. The first collects the held pieces that fit and
// passes the request with the chosen one to the second. The second shows what the sale brings and
// sends it after confirmation. It also works without a piece, for requests where the pieces don't
// differ, and then sends 0 as the piece's id. The request travels as a copy, so neither dialog
// depends on the list it came from.
constexpr int kChoiceTips = 365, kPieceTips = 18, kKindTips = 416;

}  // namespace

class SelectSellItem final : public ItemChoice {
public:
    explicit SelectSellItem(const Args& args)
        : ItemChoice("RenWuXiTong.ShangJiaoWuPin", kChoiceTips, "评分", One), request_(args.get<MarketGoods>()) {
        setDialog();
    }

private:
    // A piece fits if both bid and chuanqi_star equal those of the request and it isn't bound. The
    // bag and the ornaments are searched alike. Sorting by total_score upwards puts the weakest
    // first, so the piece that costs the player least is the nearest choice.
    std::vector<BagItem> offered() const override {
        std::vector<BagItem> fitting;
        const auto take = [&](const auto& items) {
            for (const auto& [id, item] : items)
                if (item.bid == request_.bid && item.chuanqi_star == request_.chuanqi_star && !item.bind) fitting.push_back(item);
        };
        take(RoleBagController::getInstance().roleBagList);
        take(DecorationController::getInstance().bagList);
        std::ranges::sort(fitting, {}, &BagItem::total_score);
        return fitting;
    }
    int64_t worth(const BagItem& item) const override { return item.total_score; }
    // front() needs at least one chosen piece. The next dialog is added before this one closes,
    // because this one serves as its parent in the call.
    void confirm(const std::vector<BagItem>& chosen) override {
        UIManager::addPanel(*this, create("market.PlayerSellLayer", Args(request_, chosen.front())));
        close();
    }

    const MarketGoods request_;
};

class PlayerSellLayer final : public UIer {
public:
    // The request, and the piece that was chosen for it.
    explicit PlayerSellLayer(const Args& args) : UIer("ShiChangQiuGou.ChuShouQueRen") {
        setDialog();
        const MarketGoods request = args.get<MarketGoods>();
        const BagItem* piece = args.find<BagItem>(1);
        ItemIcon& icon = showMarketItem(*this, request, request.quantity);
        // The mark for a worse piece is considered only where the equipment suits the role's
        // career.
        if (EquipController::isEquipCareerMatchEx(ItemConfig::getItemByBid(request.bid)))
            icon.setBadEquip(RoleBagController::getInstance().isBadEquip(request));
        if (piece) icon.setItemTipEx(kPieceTips, *piece);
        else icon.setItemTipEx(kKindTips);
        const int vip = RoleController::getInstance().roleBaseVo.vip_lv;
        setText("Text_YuanBao", std::to_string(request.price));
        setText("Text_ShuoMing1", fill(Language::get("market", 23), MarketConfig::getRequestProceeds(request.price, vip)));
        setText("Panel_ShuiLv", MarketController::getTaxText());
        // Captured by value: request is local to the constructor and piece points into the
        // arguments, and both may be gone when the button is touched.
        setControlTouch("Button_QueDing", [this, goods = request.goods_id, id = piece ? piece->id : 0] {
            MarketController::getInstance().c11539(goods, id);
            close();
        });
    }
};

WINDOW("market.SelectSellItem", SelectSellItem)
WINDOW("market.PlayerSellLayer", PlayerSellLayer)
