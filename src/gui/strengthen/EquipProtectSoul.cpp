// The protecting soul: one level of the role's own, for the currency of souls that no piece can take.
#include "core/config/EquipConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kFlame = 9178;

}  // namespace

// Shows the level of the soul, what it gives now and at the next level, and the cost of the step.
// The button just sends the request; the level is read from EquipController again when an event
// reports it, so the window never counts on its own.
class EquipProtectSoul final : public UIer {
public:
    EquipProtectSoul() : UIer("QiangHuaXiTong.HuLing"), row_(takeRow("Panel_ShuXing")) {
        setLayerType(LT_DIALOG);
        setControlTouch("Btn_ShiZhuangChuan", [] { EquipController::getInstance().c11382(); });
        on(EVENT_CASTSOUL_INFO, &EquipProtectSoul::show);  // opened before the level was known
        on(EVENT_CASTSOUL_PROTECT_UP, &EquipProtectSoul::show);
        auto* flame = getControl("Panel_Effect").make<FrameAnimator>(kFlame);
        flame->bind({});
        flame->setScale(0.8f);
        flame->play();
        // Draws what is known already; the two events above repeat it when something new arrives.
        show();
    }

private:
    void show() {
        const int lev = EquipController::getInstance()._soulLev;
        // The table tells where the levels end: without a row for lev + 1 the cost is hidden, the
        // button is dimmed and the second column shows a text instead of numbers.
        const Value &now = EquipConfig::getProtectSoulCnf(lev), &next = EquipConfig::getProtectSoulCnf(lev + 1);
        setText("Text_DengJi", fmt::format("Lv.{}", lev));
        setText("HuoNumNeed", std::to_string(now["consume"].toInt64()));
        setText("HuoNum1", std::to_string(RoleController::getInstance().roleAssetsVo.virtual_soul));
        getControl("Panel_XiaoHao").setVisible(static_cast<bool>(next));
        getControl<Button>("Btn_ShiZhuangChuan").setBright(static_cast<bool>(next));
        getControl<ListView>("ListView_9")
            .fill(*row_, now["attr"].items(), [this, &next, place = size_t{0}](Node& row, const Value& attr) mutable {
                const Value& info = GameDataConfig::getGameInfo("role_attr", attr["code"].toInt());
                // Fetched even at the last level to keep the count in step, but read only if there
                // is a next level.
                const Value& raised = next["attr"].at(place++);
                setText(row, "ShuXing1", info["elemDesc"].text() + "：");
                setText(row, "Num1", GameDataConfig::formatAttrNum(info, attr["value"].toDouble()));
                setText(row, "Num1_2", next ? GameDataConfig::formatAttrNum(info, raised["value"].toDouble()) : Language::get("equip", 33));
            });
    }

    // The row taken out of the layout, from which show() fills the list again and again.
    const std::unique_ptr<Node> row_;
};

WINDOW("strengthen.EquipProtectSoul", EquipProtectSoul)
