// The tips of equipment that is exchanged for warehouse points: also how many the role has, and until when the piece holds.
#include "core/config/Hooks.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "gui/common/ItemTipsEquip.h"

namespace {

constexpr int kWarehousePoints = 14;

}  // namespace

class ItemTipsEquipEx final : public ItemTipsEquip {
public:
    explicit ItemTipsEquipEx(const Args& args) : ItemTipsEquip(args, "DaoJuTiShiKuang.ZhuangBeiDuiHuan") {
        setText("Text_JiFen", std::to_string(Hooks::roleAsset(kWarehousePoints)));
        const int64_t until = item() && item()->expire_ts ? item()->expire_ts : info().endDate;
        if (!until) return;
        if (GM::getCurServerTime() > until) setText("Text_DaoJuGuoQi", Language::get("common", 7));
        else setText("Text_DaoQiShiJian", "到期时间：" + TimeUtils::convertTimeStampToDateStr2(until));
    }
};

WINDOW("common.ItemTipsEquipEx", ItemTipsEquipEx)
