// What the role wears, around its figure, and what it holds.
#include "controls/BagBox.h"
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "gui/common/RoleFigure.h"

namespace EquipPos = GameConfig::EquipPos;

namespace {

constexpr int kUi = 311, kRecharge = 303, kSellAll = 351, kEquipDraw = 404, kHeartLockTips = 24301;
constexpr int kHeartLock = 23351;  // an item
constexpr const char* kAdditionTips = "strengthen.EquipAdditionTips";

}  // namespace

class RoleBagTab final : public UIer {
public:
    // The slots are looked up in the layout, which the base class has to load first; the
    // constructor's body already needs them for the ring buttons.
    RoleBagTab() : UIer("BeiBaoXiTong.BeiBao"), slots_(equipSlots(*this)) {
        bag_.c10522();
        getControl("FileNode_GeZi").make<RoleBagBox>(GameConfig::BagCode::Bag, kUi);
        setControlTouch("Button_ZhengLi", [this] { bag_.c10505({GameConfig::BagCode::Bag}); });
        setControlTouch("Button_YiJian", &RoleBagTab::onSellAll);
        showAddition("Button_QiangHua", 1);
        showAddition("Button_XingJi", 2);
        setControlOpen("ButtonVip", kRecharge, Args(Tag{4}));
        // Both ring slots contain a button of the same name, so each is looked up inside its own
        // slot instead of on the whole page.
        for (int ring : {EquipPos::Ring1, EquipPos::Ring2}) opens(getControl(slotOf(ring), "Button_Zhuan"), kEquipDraw);
        opens(getControl(getControl("YuanBaoDi"), "Button_jia"), kRecharge);
        // These two currencies open the tips of their item instead of the recharge window. The
        // item's id is worked out once, when the page is built.
        for (const auto& [bar, code] : {std::pair("JinBiDi", 5), {"BangYuanBaoDi", 3}})
            setControlTouch(getControl(getControl(bar), "Button_jia"),
                [bid = GameConfig::MoneyCodeMap(code).itemBid] { ItemTips{.bid = bid, .uiId = kUi}.show(); });

        const Refresh numbers(*this, [this] { showNumbers(); });
        on(EVENT_ROLE_ASSETS_CHANGE, numbers);
        on(EVENT_ROLE_BASE_CHANGE, numbers);
        on(EVENT_ROLE_INFO_CHANGE, numbers);
        on(EVENT_ROLE_LEVEL_UP, numbers);
        on(EVENT_VIP_INFO_UPDATE, numbers);
        on(EVENT_BAG_NETWORK_UPDATE, numbers);
        // The bag's update is heard twice, by numbers and by worn, since it can change the count
        // of items as well as the equipment.
        const Refresh worn(*this, [this] { showWorn(); });
        on(EVENT_BAG_NETWORK_UPDATE, worn);
        on(EVENT_FAIRY_UPDATE, worn);
        on(EVENT_MARRY_HEARTLOCK_UPDATE, worn);
        on(EVENT_ROLE_MODEL_UPDATE, &RoleBagTab::showFigure);
        showNumbers();
        showWorn();
        showFigure();
    }

private:
    // Positions missing from slots_ fall back to the control with their number in its name, so 12
    // would give Image_DaoJu12. Callers therefore needn't know which positions the map covers.
    Node& slotOf(int pos) {
        const auto slot = slots_.find(pos);
        return slot == slots_.end() ? getControl(fmt::format("Image_DaoJu{}", pos)) : *slot->second;
    }
    void opens(Node& button, int uiId) {  // one of several buttons of that name
        setControlTouch(button, [uiId] { UIManager::loadUILayer(uiId); });
    }
    void showFigure() { showRoleFigure(getControl("Panel_RenWu")); }

    void showNumbers() {
        const RoleAssetsVo& assets = role_.roleAssetsVo;
        // Only the first entry spells out std::pair: it gives the list its type, and the braced
        // ones convert to it.
        for (const auto& [bar, amount] :
            {std::pair("JinBiDi", assets.coin_bind), {"BangYuanBaoDi", assets.gold_bind}, {"YuanBaoDi", assets.gold}})
            setText(getControl(bar), "Text", getShortNum(amount, true));
        setText("Text_name", role_.roleBaseVo.name);
        RoleController::showRoleLev(&getControl<Label>("Text_level"), role_.roleBaseVo.lev, true);
        setText("FntVip", std::to_string(role_.roleBaseVo.vip_lv));
        setText("FntFightNum", std::to_string(role_.roleInfoVo.power));
        // Items held against the room there is: 45 items in a bag of 120 read 45/120.
        setText("Text_RongLiang", fmt::format("{}/{}", bag_.roleBagList.size(), bag_.getBagVolume(GameConfig::BagCode::Bag)));
    }

    // Clears and fills the slots of slots_ first, then adds the fairy and the heart lock, which
    // come from Hooks and not from getEquipByPos. Were they drawn before the loop, it could remove
    // them again as icons of empty positions.
    void showWorn() {
        for (const auto& [pos, slot] : slots_) {
            const BagItem* item = bag_.getEquipByPos(pos);
            // An icon goes only when its position is now empty; otherwise the next line puts the
            // worn item into the slot.
            if (auto* former = slot->child<ItemIcon>("ButtonFrame"); former && !item) former->removeFromParent();
            if (item) ItemIcon::in(*slot, *item).setItemTipEx(kUi, *item, {}, {.isWearEquip = true});
        }
        // An id of 0 or less means that no fairy is worn. Otherwise the fairy's row names the item
        // that stands for it, and a BagItem with just that id and the expiry time is made up for
        // the tips.
        if (const WornFairy fairy = Hooks::wornFairy(); fairy.id > 0) {
            const int bid = GetConfig("fairy")["data"][fairy.id]["itemBid"].toInt();
            ItemIcon::in(slotOf(EquipPos::Fairy), bid).setItemTipEx(kUi, BagItem{.bid = bid, .expire_ts = fairy.expire_ts});
        }
        if (Hooks::isActHeartLock()) ItemIcon::in(slotOf(EquipPos::HeartLock), kHeartLock).setItemTipEx(kHeartLockTips);
    }

    // The panel is created anew at each touch, and kind tells it which of the two buttons was
    // used.
    void showAddition(const char* button, int kind) {
        setControlTouch(button, [this, kind] { UIManager::addPanel(*this, create(kAdditionTips, Args(kind))); });
    }

    // The list is fetched at the touch, so it reflects the bag at that moment. An empty one gives
    // a message instead of a window with nothing in it.
    void onSellAll() {
        const std::vector<BagItem> items = bag_.getSellList();
        if (items.empty()) Message::showMsg(Language::get("rolebag", 10));
        else UIManager::loadUILayer(kSellAll, items);
    }

    RoleController& role_ = RoleController::getInstance();
    RoleBagController& bag_ = RoleBagController::getInstance();
    // Points to nodes of the layout and doesn't own them.
    const std::map<int, Node*> slots_;
};

WINDOW("bagnew.RoleBagTab", RoleBagTab)
