// Chooses a piece of equipment for a place of the furnace.
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/pop/UIer.h"
#include "ctrl/items/EquipController.h"

// Its arguments: the pieces by their own ids, what is called with the chosen one's, and what to say when there are none.
class SelectEquip final : public UIer {
public:
    explicit SelectEquip(const Args& args) : UIer("LianLuXiTong.XuanZeZhuangBei") {
        setDialog();
        const auto pieces = args.get<std::map<int64_t, BagItem>>();
        getControl("Text_Wu").setVisible(pieces.empty());
        setText("Text_Wu", args.get<std::string>(2));
        const auto row = takeRow("Panel_Hang");
        getControl<ListView>("ListView_WuPin")
            .fill(*row, pieces, [this, choose = args.get<std::function<void(int64_t)>>(1)](Node& line, const auto& one) {
                const BagItem& piece = one.second;
                ItemIcon::in(getControl(line, "Slot_Item"), piece).setItemTipEx(305, piece, {.showMode = true});
                showItemName(getControl<Label>(line, "Text_Name"), piece.bid);
                setText(line, "Text_PingFen", fmt::format("评分：{:.0f}", EquipController::getEquipScore(piece.bid, &piece)));
                setControlTouch(line, [this, choose, id = piece.id] {
                    close();
                    choose(id);
                });
            });
    }
};

WINDOW("furnace.SelectEquip", SelectEquip)
