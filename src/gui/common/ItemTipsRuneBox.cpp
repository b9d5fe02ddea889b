// The tips of a box of runes: those that may be in it. Each tells about itself when it is touched.
#include "controls/RuneIcon.h"
#include "core/config/RuneConfig.h"
#include "core/system/Language.h"
#include "engine/ui/Box.h"
#include "gui/common/ItemTipsBase.h"

class ItemTipsRuneBox final : public ItemTipsBase {
public:
    explicit ItemTipsRuneBox(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.DaoJuWenZi", args) {
        constexpr int kColumns = 3;
        initTop();
        initItemType();
        setText("Text_GuoQi_ShiJian", "");
        initItemDesc();
        pushTitle(Language::get("rune", 38));
        auto runes = std::make_unique<Box>(Box::Flow::Grid);
        runes->setColumns(kColumns);
        runes->setGap({22, 8});
        for (const Value& id : RuneConfig::getRuneDrop(tips().bid).items()) runes->make<RuneIcon>(id.toInt())->setItemTips();
        pushNode(std::move(runes));
    }
};

WINDOW("common.ItemTipsRuneBox", ItemTipsRuneBox)
