// The shown pet, the level that all pets share, and the ways to what makes them stronger: equipment and soul stones.
#include "controls/LevelBar.h"
#include "core/config/PetConfig.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/PetController.h"
#include "ctrl/role/RoleController.h"
#include "gui/pet/PetFigure.h"
#include "pet.pb.h"

// Everything on the page is drawn by show() from the current values in PetController, the pet
// tables and the role, so each event or message that can change one of them simply leads back
// there. The level bar is the exception: it gets level and experience and writes the level's label
// through its own callback. The two buttons only lead elsewhere, and their red dots come from the
// controller's flags.
class PetAttrUI final : public UIer {
public:
    PetAttrUI() : UIer("ChongWuXiTong.ChongWuShuXing") {
        setControlTouch("Button_hunshi", [] { AttrMediController::getInstance().c10580(AttrMediController::Pet); });
        setControlTouch("Button_tunshi", [this] { UIManager::addPanel(*this, create("pet.PetSwallow")); });
        const Refresh refresh(*this, [this] { show(); });
        for (const auto& event :
            {EVENT_PET_EXP_UPDATE, EVENT_PET_FIGHTNUM_UPDATE, EVENT_PET_SHOW_CHANGE, EVENT_PET_UNLOCKED_LIST, EVENT_ROLE_INFO_CHANGE})
            on(event, refresh);
        // The handler holds its own copy of refresh, since the local one ends with the
        // constructor.
        on([refresh](const msg::s10701&) { refresh(); });
        on(EVENT_MAINUI_RED_TIPS, [refresh](const MainUIRedTips& tips) {
            if (tips.id == PetController::kRed) refresh();
        });
        show();
    }

private:
    void show() {
        // With no pet shown this is an empty value: the name gives way to Text_wu and the figure's
        // panel is cleared.
        const Value& pet = PetConfig::getDataByBid(pets_._petShow);
        const auto* image = pets_.getPet(pets_._petShow);
        getControl("Text_mingzi").setVisible(static_cast<bool>(pet));
        setText("Text_mingzi", pet["name"].text());
        getControl("Text_wu").setVisible(!pet);
        showPetFigure(getControl("Panel_xingxiang"), pet);
        level_.show({.lev = pets_._petLv, .exp = pets_._levExp});

        const Value& attack = PetConfig::getLevDataByLev(pets_._petLv)["atk"];
        // The level's attack is a range shared by all pets, and the stage of the shown pet raises
        // both ends. A range of 100 to 120 with a stage value of 30 reads "130-150"; a pet not
        // owned adds 0.
        const int64_t more = image ? PetConfig::getStageDataByBidAndStage(pets_._petShow, image->stage)["attr"].at(0)["value"].toInt64() : 0;
        const RoleInfoVo& role = RoleController::getInstance().roleInfoVo;
        setText("Text_gongji", fmt::format("{}-{}", attack.at(0).toInt64() + more, attack.at(1).toInt64() + more));
        // Hit rate and attack speed are the role's own, which is why changes to the role redraw
        // this page.
        setText("Text_mingzhong", std::to_string(role.hitrate));
        setText("Text_gongsu", std::to_string(role.atk_speed));
        setText("BitmapFontLabel_1", std::to_string(pets_._fightNum));
        GM::updateRedPoint(&getControl("Button_tunshi"), pets_._redPoint[PetController::Swallow]);
        GM::updateRedPoint(&getControl("Button_hunshi"), pets_._redPoint[PetController::Soul]);
    }

    PetController& pets_ = PetController::getInstance();
    LevelBar level_{*this,
        {.need = [](int lev) { return PetConfig::getLevDataByLev(lev)["expMax"].toInt64(); },
            .text = "Text_jingyang",
            .pace = {.percent = 10},
            .level = [this](int lev) { setText("Text_lv", fmt::format("Lv.{}", lev)); }}};
};

WINDOW("pet.PetAttrUI", PetAttrUI)
