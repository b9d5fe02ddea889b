// Takes fashion items of the bag apart, for the fashion level.
#include <set>

#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/message/Message.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "ctrl/RoleBagController.h"
#include "ctrl/RoleController.h"

namespace {

constexpr int kUi = 453, kFashionItem = 450;

int64_t expOf(const BagItem& held) {
    const FashionRow* fashion = RoleFashionConfig::getFashionByItem(held.bid);
    return fashion ? fashion->exp * held.quantity : 0;
}

}  // namespace

class FashionDecompose final : public UIer {
public:
    FashionDecompose() : UIer("JueSeXiTong.ShiZhuangFenJie"), row_(takeRow("Panel_Hang")) {
        setControlTouch("ButtonClose", &FashionDecompose::close);
        setControlTouch("Button_QuanXuan", &FashionDecompose::chooseAll);
        setControlTouch("Button_FenJie", &FashionDecompose::decompose);
        on(EVENT_ROLE_BAG_CHANGE, Refresh(*this, [this] { show(); }));
        show();
    }

private:
    void show() {
        auto items = RoleBagController::getInstance().getBagByType(kFashionItem);
        std::ranges::sort(items, {}, [](const BagItem* held) { return std::pair(held->bid, held->id); });
        rows_.clear();
        const auto show = [this](Node& row, const BagItem* held) {
            rows_.emplace_back(*held, &row);
            ItemIcon::in(getControl(row, "Slot_Item"), *held).setItemTipEx(kUi, *held);
            setText(row, "Text_Name", ItemConfig::getItemByBid(held->bid)->name);
            setText(row, "Text_JingYan", fmt::format("时装经验 +{}", expOf(*held)));
            setControlTouch(row, [this, id = held->id] {
                if (!chosen_.erase(id)) chosen_.insert(id);
                showChosen();
            });
        };
        getControl<ListView>("ListView_ShiZhuang").fill(*row_, items, show, &BagItem::id);
        std::erase_if(chosen_, [this](int64_t id) { return std::ranges::none_of(rows_, [id](const auto& row) { return row.first.id == id; }); });
        getControl("Text_Wu").setVisible(rows_.empty());
        showChosen();
    }

    void showChosen() {
        int64_t exp = 0;
        for (const auto& [held, row] : rows_) {
            const bool isChosen = chosen_.contains(held.id);
            getControl<CheckBox>(*row, "Check_XuanZe").setChecked(isChosen);
            if (isChosen) exp += expOf(held);
        }
        setText("Text_HeJi", fmt::format("可获得时装经验：{}", exp));
    }

    void chooseAll() {
        const bool all = chosen_.size() == rows_.size();
        chosen_.clear();
        if (!all)
            for (const auto& [held, row] : rows_) chosen_.insert(held.id);
        showChosen();
    }

    void decompose() {
        if (chosen_.empty()) return Message::showMsg("请先选择要分解的时装");
        RoleController::getInstance().c11344({chosen_.begin(), chosen_.end()});
    }

    std::unique_ptr<Node> row_;
    std::vector<std::pair<BagItem, Node*>> rows_;
    std::set<int64_t> chosen_;                               // by the items' own ids
};

WINDOW("rolenew.FashionDecompose", FashionDecompose)
