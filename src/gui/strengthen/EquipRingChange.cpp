// Which of the two worn rings makes room for a new one: it stands first, beside what each of them gives.
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "gui/common/EquipSections.h"

namespace {

constexpr int kUi = 504;

}  // namespace

// Puts the new ring beside the two worn ones, so that their scores and attributes can be compared.
// One show() fills all three panels. The button under a worn ring, or under an empty place, passes
// the new ring with that position to EquipController and closes the window.
class EquipRingChange final : public UIer {
public:
    explicit EquipRingChange(const Args& args)
        : UIer("QiangHuaXiTong.HuanJieZhi"), ring_(args.get<BagItem>()), line_(takeRow<Label>("Text_Line")) {
        setLayerType(LT_DIALOG);
        const auto& bag = RoleBagController::getInstance();
        Node& fresh = getControl("Panel_JieZhi1");
        // Fills the panel before the next line marks the icon, since show() is what puts the ring
        // into it.
        show(fresh, "新戒指", &ring_);
        getControl<ItemIcon>(fresh, "ButtonFrame").setBadEquip(bag.isBadEquip(ring_));
        getControl(fresh, "Button_TiHuan").setVisible(false);  // its attributes take that room
        getControl(fresh, "ListView_Attr").bind({.left = 14, .right = 10, .top = 184, .bottom = 14});
        for (int pos : {GameConfig::EquipPos::Ring1, GameConfig::EquipPos::Ring2}) {
            // Panel 1 belongs to the new ring, so the worn ones start at 2: Ring1 gives 2, and
            // Ring2 gives 3 as the position after it.
            Node& panel = getControl(fmt::format("Panel_JieZhi{}", pos - GameConfig::EquipPos::Ring1 + 2));
            const BagItem* worn = bag.getEquipByPos(pos);
            // An empty place gives a null ring, which show() accepts.
            show(panel, worn ? "已佩戴" : "空位", worn);
            auto& button = getControl<Button>(panel, "Button_TiHuan");
            // An empty place is filled rather than exchanged. With a worn ring the button keeps
            // the label of the layout.
            if (!worn) setText(button, "Text_TiHuan", "佩  戴");
            setControlTouch(button, [this, pos] {
                // Closes without waiting for an outcome: whatever else wearing the ring needs is
                // left to the controller.
                EquipController::getInstance().checkCanWear(ring_, pos);
                close();
            });
        }
    }

private:
    // Without a ring the panel gets its title, an empty name and no score. The name is cleared
    // before the early return, so the placeholder of the layout does not stay.
    void show(Node& panel, const char* title, const BagItem* ring) {
        setText(panel, "Text_Title", title);
        getControl(panel, "Row_PingFen").setVisible(ring);
        setText(panel, "Text_Name", "");
        if (!ring || !ItemConfig::getItemByBid(ring->bid)) return;
        // Made from the ring itself and not just its bid, because score and attributes are worked
        // out from this one ring.
        const ItemTips tips{.bid = ring->bid, .item = *ring, .uiId = kUi};
        ItemIcon::in(getControl(panel, "Slot"), *ring).setItemTipEx(kUi, *ring, {.showMode = true});
        showItemName(getControl<Label>(panel, "Text_Name"), ring->bid);
        setText(panel, "FNT_PingFen", std::to_string(EquipSections::scores(tips).total));
        // Base attributes stand first and the legendary ones follow in the same list, each with
        // the colour its section gave it.
        std::vector<TipsSection::Line> lines = EquipSections::baseAttr(tips).lines;
        for (auto& line : EquipSections::chuanqiAttr(tips).lines) lines.push_back(std::move(line));
        getControl<ListView>(panel, "ListView_Attr").fill(*line_, lines, [](Node& row, const TipsSection::Line& line) {
            // Holds because the row was taken as a Label in the constructor; with another kind of
            // control in the layout the cast would throw.
            auto& label = dynamic_cast<Label&>(row);
            label.setText(line.text);
            label.setTextColor(line.color);
        });
    }

    // A copy, because the buttons use it long after the arguments of the constructor are gone.
    BagItem ring_;
    std::unique_ptr<Node> line_;
};

WINDOW("strengthen.EquipRingChange", EquipRingChange)
