// The tips of most items: what they are for, what they hold, how long they last and how often a day they may be used.
#include "controls/ItemIcon.h"
#include "gui/common/ItemTipsBase.h"

class ItemTipsNormal final : public ItemTipsBase {
public:
    explicit ItemTipsNormal(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.DaoJuWenZi", args) {
        initTop().setEquipStar(item() ? item()->chuanqi_star : exData().equipStar);
        initItemType();
        initItemDesc();
    }
};

WINDOW("common.ItemTipsNormal", ItemTipsNormal)
