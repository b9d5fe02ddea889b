// The tips of a worn heart lock, the own one or another player's: its level and what it gives; the own one also together
// with the partner's.
#include "core/config/MarryConfig.h"
#include "core/system/PublicFunction.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"
#include "gui/common/ItemTipsBase.h"
#include "role.pb.h"

class ItemTipsHeartLock final : public ItemTipsBase {
public:
    explicit ItemTipsHeartLock(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.DaoJuWenZi", args) {
        initTop();
        initItemType();
        const MarryController& own = MarryController::getInstance();
        const auto* others = std::any_cast<msg::HeartLocket>(&exData().more);
        const int lev = others ? others->lev() : own.heartLockLev();
        setText("Text_DengJi", fmt::format("{}阶 {}级", numToChar(MarryConfig::getHeartLockStage(lev)), lev));
        getControl("Text_DengJi").setVisible(true);
        getControl("Text_GuoQi_ShiJian").setVisible(false);
        pushAttrs("加成属性", MarryConfig::getHeartLockAttr(lev));
        if (const Value couple = MarryConfig::getCoupleAttr(lev, own.objHeartLockLev); !others && couple) pushAttrs("仙侣加成", couple);
    }

private:
    void pushAttrs(std::string_view title, const Value& attrs) {
        pushTitle(title);
        for (const Value& attr : attrs.items()) pushText(attrText(attr["code"].toInt(), attr["value"].toDouble()), GameConfig::GREEN);
    }
};

WINDOW("common.ItemTipsHeartLock", ItemTipsHeartLock)
