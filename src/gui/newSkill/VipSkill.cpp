// What each VIP level blesses the role with. The own level's blessing is in force.
#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/VipController.h"
#include "engine/base/Format.h"

// Lists the buff of each VIP level in a grid and marks the one of the role's own level. The grid
// is built from clones of sample_, which therefore has to be taken out of the layout before the
// first show(). Later updates of the VIP data run show() again.
class VipSkill final : public UIer {
public:
    VipSkill() : UIer("NewSkillSystem.VipSkill"), sample_(takeRow("Panel_JiNeng")) {
        show();
        on(EVENT_VIP_INFO_UPDATE, &VipSkill::show);
    }

private:
    void show() {
        const int own = VipController::getInstance().getRoleVipLev();
        // Updates that leave the level unchanged end here. As shown_ starts at -1, a role of level
        // 0 still gets its first drawing.
        if (own == shown_) return;
        shown_ = own;
        Node& grid = getControl("Grid_JiNeng");
        grid.removeChildren();
        for (const auto& [lev, row] : GetConfig("vip")["data"].entries()) {
            const BuffRow* buff = BuffConfig::getBuffByBid(row["buffId"].toInt());
            // Levels whose buff is not configured get no cell.
            if (!buff) continue;
            const int vip = static_cast<int>(parseWhole(lev, 0));
            Node& cell = *grid.add(sample_->clone());
            getControl<Image>(cell, "Icon").setPicture(ResPathManager::getBuffIcon(buff->iconId));
            // With an own level of 3, level 4 is grey, level 3 is marked as in force, and level 2
            // keeps its colours with an empty status.
            getControl<Image>(cell, "Icon").setGrey(vip > own);
            getControl(cell, "Image_ShengXiao").setVisible(vip == own);
            setText(cell, "Text_Ming", buff->name);
            setText(cell, "Text_MiaoShu", buff->desc);
            setText(cell, "Text_ZhuangTai", vip == own ? "生效中" : vip > own ? "未激活" : "");
            getControl<Label>(cell, "Text_ZhuangTai").setTextColor(vip == own ? GameConfig::GREEN : GameConfig::GREY);
        }
    }

    std::unique_ptr<Node> sample_;
    int shown_ = -1;
};

WINDOW("newSkill.VipSkill", VipSkill)
