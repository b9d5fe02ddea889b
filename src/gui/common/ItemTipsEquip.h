// The tips of equipment: its scores, who may wear it, its attributes and what forging has made of it. Tips that show more take
// their own layout, with DaoJuTiShiKuang.ZhuangBei in it.
#pragma once

#include "gui/common/EquipSections.h"
#include "gui/common/ItemTipsBase.h"

class ItemTipsEquip : public ItemTipsBase {
public:
    explicit ItemTipsEquip(const Args& args, std::string_view layout = "DaoJuTiShiKuang.ZhuangBeiWenZi");

private:
    void setConditions(ItemIcon& icon);
    void initAttrCondition();
    void initEquipAttr();
    void push(const TipsSection& section);
    void updateJewelAttr();
    void initBottom();

    std::unique_ptr<Node> hole_;
};
