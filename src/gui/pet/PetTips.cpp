// What the pets tell about: a new one, a higher level, and what they have swallowed by themselves.
#include "controls/AttrLines.h"
#include "core/config/PetConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/growth/PetController.h"
#include "engine/node/Action.h"
#include "gui/pet/PetFigure.h"

// Fills three pop-ups once, in their constructors, from the value in args and the pet tables; none
// of them listens to events. The level-up tip is given only the former level and reads the new one
// from PetController, so the controller must already hold it when the tip opens. That tip closes
// by timer, the swallowing report by its button.
class PetUnlocked final : public UIer {
public:
    explicit PetUnlocked(const Args& args) : UIer("ChongWuXiTong.ChongWuJieSuo") {
        const int bid = args.get<int>();
        setDialog(.85f);
        getControl("Image_Guang").run(Act::forever(Act::rotateBy(12, 360)));
        setText("Text_mingzi", PetConfig::getDataByBid(bid)["name"].text());
        showPetFigure(getControl("Panel_ZhanShi"), PetConfig::getDataByBid(bid));
        // Stage 1 is fixed here, so a new pet is shown with the attributes of its first stage.
        AttrLines::show(getControl("Column_Attr"), PetConfig::getStageDataByBidAndStage(bid, 1)["attr"]);
    }
};

class PetLevUpTips final : public UIer {
public:
    explicit PetLevUpTips(const Args& args) : UIer("ChongWuXiTong.ChongWuShengJi") {
        constexpr double kShown = 3;
        const int before = args.get<int>(), now = PetController::getInstance()._petLv;
        setText("Text_Lv", fmt::format("Lv.{}  →  Lv.{}", before, now));
        AttrLines::show(getControl("Column_Attr"), PetConfig::getLevDataByLev(before)["attr"], PetConfig::getLevDataByLev(now)["attr"]);
        after(kShown, [this] { close(); });
    }
};

class PetAutoSwallow final : public UIer {
public:
    explicit PetAutoSwallow(const Args& args) : UIer("ChongWuXiTong.ZiDongTunShi") {
        const auto eaten = args.get<PetSwallowed>();
        setDialog();
        setText("Text_ShuLiang", fmt::format("{}件", eaten.num));
        setText("Text_JingYan", fmt::format("+{}", eaten.addExp));
        // The arrow appears only if the level rose: 3 and 5 give "Lv.3  →  Lv.5", while 3 and 3
        // give just "Lv.3".
        setText("Text_DengJi",
            eaten.curLev > eaten.oldLev ? fmt::format("Lv.{}  →  Lv.{}", eaten.oldLev, eaten.curLev) : fmt::format("Lv.{}", eaten.curLev));
        setControlTouch("Button_QueDing", &PetAutoSwallow::close);
    }
};

WINDOW("pet.PetUnlocked", PetUnlocked)
WINDOW("pet.PetLevUpTips", PetLevUpTips)
WINDOW("pet.PetAutoSwallow", PetAutoSwallow)
