// UI id 480: raises a worn spirit stone, level by level. Args: the stone, and its slot.
#include "controls/AttrLines.h"
#include "controls/SpiritIcon.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/items/MentalController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "mental.pb.h"

// Shows a worn stone with its next level's gains and cost, and sends c12336 to raise it. Only the
// stone's id is kept; each drawing and each touch looks up the slot again, so the level shown is
// the current one. Changes of worn stones or assets run show, and the window closes itself once
// the stone is no longer worn.
class MentalUpLevel final : public UIer {
public:
    explicit MentalUpLevel(const Args& args) : UIer("ShenShiXiTong.ShengJiShenShi"), id_(args.get<Spirit>().id) {
        setDialog();
        setControlTouch("Button_ShengJi", [this] {
            // The request names the slot, not the stone, so the position is looked up at the
            // touch. If the stone is not worn by then, nothing is sent.
            if (const auto* slot = spirits_.slotOf(id_)) ask_([this, pos = slot->index] { spirits_.c12336(pos); });
        });
        on([this](const msg::s12336&) { ask_.answered(); });
        const Refresh refresh(*this, [this] { show(); });
        on(EVENT_SPIRIT_EQUIPED_UPDATE, refresh);
        on(EVENT_ROLE_ASSETS_CHANGE, refresh);
        show();
    }

private:
    void show() {
        const auto* slot = spirits_.slotOf(id_);
        if (!slot || !slot->spirit) return close();  // it was taken off
        const Spirit& spirit = slot->spirit;
        const Value &row = spirit.conf(), &next = spirit.nextConf();
        const bool isHeart = SpiritConfig::checkSpiritHeart(spirit.type());
        SpiritIcon::in(getControl("Image_GongYong"), spirit.index)->setLvVisible(false);
        // A heart uses three background images of its own, all other types share one.
        getControl("Image_HuanShi_bg1").setVisible(!isHeart);
        for (int i = 1; i <= 3; ++i) getControl(fmt::format("Image_HunXin_bg{}", i)).setVisible(isHeart);
        getControl<RichText>("Text_Ming").setText(::fill(Language::get("spirit", 18), row["name"].text(), spirit.lev()));

        const int64_t held = RoleController::getInstance().roleAssetsVo.spirit_essence, needed = row["nextExp"].toInt64();
        auto& essence = getControl<Label>("Text_SuoXuJingHua");
        // At the last level next is empty: text 13 replaces the amounts, the icon goes and the
        // button is dimmed. Otherwise 500 held with 300 needed shows "500/300" in white with a
        // bright button, and 200 held shows red with a dimmed one.
        essence.setText(next ? fmt::format("{}/{}", held, needed) : Language::get("spirit", 13));
        essence.setTextColor(next && needed <= held ? GameConfig::WHITE : GameConfig::RED);
        getControl("Image_icon_JingHua").setVisible(static_cast<bool>(next));
        getControl<Button>("Button_ShengJi").setBright(next && needed <= held);
        AttrLines::show(getControl("ListView_shuxing"), AttrLines::gains(SpiritConfig::getAttrs(row), SpiritConfig::getAttrs(next)));
    }

    MentalController& spirits_ = MentalController::getInstance();
    const int64_t id_;
    const AskOnce ask_{*this};
};

WINDOW("rolenew.MentalUpLevel", MentalUpLevel)
