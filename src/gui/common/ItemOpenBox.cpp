// What a box gave, one piece after another, and the next box of that kind. What came out of no box shows in the same way.
#include "controls/ItemIcon.h"
#include "controls/OneByOne.h"
#include "controls/RuneIcon.h"
#include "controls/SpiritIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/RuneConfig.h"
#include "core/config/SpiritConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/item/BoxResults.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "core/system/SoundController.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Logger.h"
#include "engine/ui/Button.h"

namespace {

constexpr int kUi = 349, kGoldCost = 474, kItemResult = 424, kAnimalResult = 454, kOrnamentResult = 0;
constexpr int kMaterial = 2;  // BagItem::is_part
// The quality is added to get the effect: quality 3 plays 9122.
constexpr int kGlow = 9119;  // of quality 0; 2 to 4 have one
constexpr size_t kMostLines = 2;

void showGlow(Node& place, int quality) {
    if (quality < 2 || quality > 4) return;
    auto* glow = place.make<FrameAnimator>(kGlow + quality);
    glow->bind({});
    glow->play();
}

// The order of the cases matters: ornaments are picked out first and take their star from
// chuanqi_star. Of the god animal pieces, materials show just a number, and their tips get no
// item; the others show their star as well, and their tips get the piece itself.
void showItem(Node& place, const BagItem& item) {
    // The table entry is used without a check for null, because show() has already removed items
    // that have none.
    showGlow(place, ItemConfig::getItemByBid(item.bid)->quality);
    if (ItemConfig::isDecoration(item.bid))
        ItemIcon::in(place, item.bid, {.EquipStar = item.chuanqi_star}).setItemTipEx(kOrnamentResult, item);
    else if (!ItemConfig::isGodAnimalEquip(item.bid)) ItemIcon::in(place, item).setItemTipEx(kItemResult, item);
    else if (item.is_part == kMaterial) ItemIcon::in(place, item.bid, {.Num = item.quantity}).setItemTipEx(kAnimalResult);
    else ItemIcon::in(place, item.bid, {.Num = item.quantity, .EquipStar = item.star}).setItemTipEx(kAnimalResult, item);
}

}  // namespace

// Shows one set of results at a time and asks for the next box. openNext() sends the request, and
// the results that come back are handed to show() in the same window, which replaces the old ones.
// The bag event only brings the number of boxes and the button's words up to date.
class ItemOpenBox : public UIer {
public:
    explicit ItemOpenBox(const Args& args) : UIer("CommonUI.FuWenJieJingBaoXiang"), boxBid_(args.get<BoxResults>().boxBid) {
        setControlTouch("Button_ShiYong", &ItemOpenBox::openNext);
        on(EVENT_ROLE_BAG_CHANGE, &ItemOpenBox::showBoxes);
        if (boxBid_) {
            // Only a window that belongs to a box takes later results; the handler returns true
            // once it has shown them.
            BoxResults::taken.provide(*this, [this](const BoxResults& results) { return show(results), true; });
            ItemIcon::in(getControl("Image_JiangLi"), boxBid_).setItemTipEx(kUi);
        }
        getControl("Image_JiangLi").setVisible(boxBid_);
        showBoxes();
        show(args.get<BoxResults>());
    }

private:
    void show(const BoxResults& results) {
        // A copy, since showResult() reads the pieces by index after this call may have ended.
        // Unknown ones are removed before the pieces are counted, so that no index leads to one.
        results_ = results;
        std::erase_if(results_.items, [](const BagItem& item) {
            if (ItemConfig::getItemByBid(item.bid)) return false;
            return Logger::debug("找不到道具配置 Id:", item.bid), true;
        });
        std::erase_if(results_.runes, [](int id) {
            if (RuneConfig::getRuneInfoById(id)) return false;
            return Logger::debug("找不到符文配置 Id:", id), true;
        });
        // A spirit needs both its configuration and its kind to be shown.
        std::erase_if(results_.spirits, [](int id) {
            const Spirit spirit{.index = id};
            if (spirit.conf() && spirit.kind()) return false;
            return Logger::debug("找不到神识配置 Id:", id), true;
        });
        auto& list = getControl<ListView>("Panel_FuWenJieJing");
        OneByOne::in(list, results_.items.size() + results_.runes.size() + results_.spirits.size(),
            [this](Node& place, int index) { showResult(place, static_cast<size_t>(index)); });
        // The height fits one or two lines: no results still get the room of one, and five lines
        // that of two.
        list.setHeight(static_cast<float>(OneByOne::kLineHeight * std::clamp<size_t>(list.items().size(), 1, kMostLines) + 20));
        getControl("Panel_RongHeShi").setVisible(results_.runeStone > 0);
        setText("Text_RongHeShiShuLiang", std::to_string(results_.runeStone));
        // Read last, when the list has its height and the panel for the rune stones is shown or
        // hidden.
        setHeight(getControl("Column_NeiRong").size().height + 88);  // the frame around it
    }

    void showResult(Node& place, size_t index) {
        // One index runs through items, runes and spirits in turn. With 2 items and 3 runes,
        // `runes` is 2 and `spirits` is 5: index 4 is the third rune, and index 5 the first
        // spirit.
        const size_t runes = results_.items.size(), spirits = runes + results_.runes.size();
        if (index < runes) showItem(place, results_.items[index]);
        else if (index < spirits) RuneIcon::in(place, results_.runes[index - runes]).playQlyEffect();
        else {
            showGlow(place, Spirit{.index = results_.spirits[index - spirits]}.qlty());
            place.make<Image>("UIImages/common_box_huawen_bg.png", Size{GameConfig::ItemWidth, GameConfig::ItemHeight})->bind({});
            SpiritIcon::in(place, results_.spirits[index - spirits])->setItemTips();
        }
        SoundController::getInstance().playEffect("ui_receive");
    }

    void showBoxes() {
        const int64_t boxes = bag_.getBagItemNumByBid(boxBid_);
        if (boxBid_) ItemIcon::in(getControl("Image_JiangLi"), boxBid_).setNumStr(boxes, true);
        // The words depend on whether a box is left, just as openNext() does: without one it
        // closes the window.
        getControl<Button>("Button_ShiYong").setTitle(Language::get("rolebag", boxes > 0 ? 9 : 8));
    }

    // The stack is looked up at each press, since the last one may be used up by now. Boxes that
    // cost gold go to their own window, which asks how many and sends the request; others are
    // opened at once.
    void openNext() {
        const BagItem* box = bag_.getBagItemByBid(boxBid_);
        if (!box) return close();
        const ItemInfoVo* info = ItemConfig::getItemByBid(boxBid_);
        if (info && info->effect["cost_gold"]) UIManager::loadUILayer(kGoldCost, *box);
        else bag_.c10510(GameConfig::BagCode::Bag, box->id);
    }

    RoleBagController& bag_ = RoleBagController::getInstance();
    // Fixed by the first results: later ones replace results_ but not the kind of box.
    const int boxBid_;
    BoxResults results_;
};

// Behaves just like its base; it gives the second window name a class of its own.
class ItemGetShow final : public ItemOpenBox {
    using ItemOpenBox::ItemOpenBox;
};

WINDOW("common.ItemOpenBox", ItemOpenBox)
WINDOW("common.ItemGetShow", ItemGetShow)
