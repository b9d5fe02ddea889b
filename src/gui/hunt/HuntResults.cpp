// What a draw of a treasure hunt has brought, and the same draw once more.
#include "controls/ItemIcon.h"
#include "controls/OneByOne.h"
#include "core/config/GameDataConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"
#include "core/system/SoundController.h"
#include "gui/hunt/Hunt.h"

namespace {

// Shows one draw and repeats it on request. The window is opened with the server's answer, keeps a
// copy of it, and takes the prizes, the costs and the red point from that copy. A further draw
// goes through Hunt::draw, and its answer reaches this same window, which fills itself anew. A
// refused one leaves the earlier prizes in place.
constexpr int kTips = 305;
constexpr int kPerRow = 5, kMostOneByOne = 10;

}  // namespace

template <class Hunt> class HuntResults : public UIer {
public:
    explicit HuntResults(const Args& args) : UIer("XunBaoXiTong.HuoDeZhuangBei"), row_(takeRow("Panel_YiHang")) {
        addAlertBackground(0.9f);
        setControlTouch("Button_YiCi", &HuntResults::close);
        setControlTouch("Button_ShiCi", [this] { Hunt::draw(ask_, drawn_.type()); });
        setText("Text_HuoDeJiFen", Language::get("equip", 3));
        getControl<Image>("Image_JiFen").setPicture(GameDataConfig::getAssetsIcon(GameConfig::MoneyCodeMap(Hunt::kPoints)));
        getControl<Image>("Image_Ling").setPicture(ResPathManager::getItemImageByBid(Hunt::token()));
        on([this](const typename Hunt::Drawn& d) {
            // Stands before the look at the code, so that a refused draw counts as answered, too.
            ask_.answered();
            if (d.code()) show(d);
        });
        on(EVENT_ROLE_BAG_CHANGE, &HuntResults::showRed);
        show(args.get<typename Hunt::Drawn>());
    }

private:
    void show(const typename Hunt::Drawn& drawn) {
        // Must come first: makeRow, showRed and the button for another draw all read drawn_.
        drawn_ = drawn;
        const auto& items = drawn_.items();
        if (std::ranges::any_of(items, [](const msg::BagItem& item) { return Hunt::table()["rareItems"].has(std::to_string(item.bid())); }))
            SoundController::getInstance().playSoundById("drop_zhenxi");

        constexpr float kGap = 30, kHighest = 330;
        // Rounded up: 11 items give (11 + 4) / 5 = 3 rows.
        const int rows = (items.size() + kPerRow - 1) / kPerRow;
        auto& list = getControl<ListView>("ListView_1");
        // An empty draw keeps the height of one row. Were a row 120 high, one row would give 130,
        // two 280, and three 430, which is cut to 330 and leaves the rest to scrolling.
        list.setHeight(std::min(kHighest, (row_->size().height + kGap) * static_cast<float>(std::max(rows, 1)) - kGap + 10));
        list.fill(
            rows, [this](int row) { return makeRow(row * kPerRow); }, nullptr, 1, 1);
        list.jumpToPercent(0);

        const int tokens = Hunt::tokensFor(drawn_.type());
        setText("Text_ShuLiang_JiFen", std::to_string(drawn_.add_score()));
        setText("Text_ShuLiang", std::to_string(tokens));
        setText("Text_1", std::to_string(Hunt::goldFor(tokens)));
        getControl("Button_ShiCi").setVisible(tokens && !items.empty());
        getControl("Row_XiaoHao").setVisible(tokens && !items.empty());
        // Read after the list has its height and the costs are shown or hidden, as both may change
        // the column.
        setHeight(getControl("Column_NeiRong").size().height + 50);  // the frame around it
        showRed();
    }

    std::unique_ptr<Node> makeRow(int first) {
        auto row = row_->clone();
        // The spacing goes by the fullest row, not by this one. Of 7 items, the last two stand
        // under the first two of the row above; 3 items spread over the whole width, and a single
        // one stands in the middle.
        const int all = drawn_.items_size(), most = std::min(all, kPerRow);
        constexpr float kSide = GameConfig::ItemWidth, kMiddle = 68;
        const float apart = most > 1 ? (row->size().width - kSide) / static_cast<float>(most - 1) : 0;
        for (int i = first; i < std::min(first + kPerRow, all); ++i) {
            auto* cell = row->add(std::make_unique<Image>("UIImages/common_box_huawen_bg.png"));
            cell->setSize({kSide, kSide});
            cell->setAnchor(.5f, .5f);
            cell->setPosition(most > 1 ? kSide / 2 + apart * static_cast<float>(i - first) : row->size().width / 2, kMiddle);
            showItem(*cell, BagItem::of(drawn_.items(i)));
            // Up to ten items land one after another, the tenth with 9 * 0.13 = 1.17. With more,
            // they are all there at once.
            if (all <= kMostOneByOne) OneByOne::land(*cell, i * 0.13, 1.8f, 0.13);
        }
        return row;
    }

    static void showItem(Node& place, const BagItem& item) {
        const auto& bag = RoleBagController::getInstance();
        ItemIcon& icon = ItemIcon::in(place, item);
        icon.setItemTipEx(kTips, item);
        icon.setQualityEffect(Hunt::table()["effectItems"][item.bid].toInt());
        if (bag.canUseItem(item) && bag.isBadEquip(item) == 1) icon.setBadEquip(1);
        icon.showName();
    }

    void showRed() { GM::updateRedPoint(&getControl("Button_ShiCi"), Hunt::canDraw(drawn_.type())); }

    const std::unique_ptr<Node> row_;
    typename Hunt::Drawn drawn_;
    const AskOnce ask_{*this};
};

struct EquipDrawShow final : HuntResults<EquipHunt> {
    using HuntResults::HuntResults;
};
struct ItemDrawShow final : HuntResults<PeakHunt> {
    using HuntResults::HuntResults;
};

WINDOW("equip.EquipDrawShow", EquipDrawShow)
WINDOW("item.ItemDrawShow", ItemDrawShow)
