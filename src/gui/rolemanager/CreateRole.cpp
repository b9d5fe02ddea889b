// A new role: career, sex, realm and a name.
#include "controls/Tabber.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "gui/login/StartScreen.h"
#include "gui/rolemanager/RolePicture.h"

// Collects career, sex, realm and name, and sends them with create(). Three Tabbers hold the
// choices; those of career and sex are tied by their index, so a change of one moves the other
// before showLooks() draws the figure. The constructor adds the buttons first and focuses
// afterwards, because focusing relies on them.
class CreateRole final : public UIer {
public:
    CreateRole() : UIer("DengLuXiTong.ChuangJue"), name_(getControl<TextField>("InputName")) {
        for (auto [group, button, count] :
            {std::tuple(&careers_, "ButtonCareer", 2), {&sexes_, "ButtonSex", 2}, {&realms_, "ButtonRealm", 3}})
            for (int i = 1; i <= count; ++i) group->addBtn(getControl(button + std::to_string(i)));
        setControlTouch("ButtonRandom", &CreateRole::randomName);
        setControlTouch("ButtonCreate", &CreateRole::create);
        setControlTouch("ButtonBack", [] {
            if (LoginController::getInstance().getRoleList().empty()) StartScreen::get()->showStart();
            else StartScreen::get()->showRoleUI();
        });
        on(EVENT_CREATE_ROLE_FAIL, [](const std::string& reason) { Message::showMsg(reason); });
        // Random::index() counts from 1, the Tabber from 0. The sex needs no line of its own, as
        // showCareer() brings it along.
        careers_.focusOn(Random::index(2) - 1);
        realms_.focusOn(Random::index(3) - 1);
    }

private:
    int career() const { return careers_.curIndex() + 1; }
    int sex() const { return sexes_.curIndex() == 0 ? 1 : 0; }  // the first button is the man's

    void showCareer(int index) {
        getControl<Label>("Text_Career").setText(GetConfig("createRole")["career"].at(index)["desc"].text());
        // From 0 and 0, a tap on career 1 finds sex 0 and focuses 1; showSex(1) then finds career
        // 1 and draws. The agreement ends the mutual calls, so curIndex() must already hold the
        // new index when a callback runs.
        if (sexes_.curIndex() == index) showLooks();
        else sexes_.focusOn(index);
    }
    // A career has one figure in the game, a man's or a woman's: each choice brings the other with it.
    void showSex(int index) {
        if (careers_.curIndex() == index) showLooks();
        else careers_.focusOn(index);
    }
    void showLooks() {
        getControl<Image>("Image_Role").setPicture(rolePicture(career(), sex()));
        // The texts are equal while the last offer stands unchanged, so a change of sex then draws
        // a name from the fitting list.
        if (name_.text() == offered_) randomName();  // never over the player's own
    }
    void showRealm(int index) { getControl<Label>("Text_Realm").setText(GetConfig("createRole")["realm"].at(index)["desc"].text()); }

    void randomName() {
        const Value& names = GetConfig("createRole")["names"];
        const auto one = [](const Value& list) {
            // An empty list adds nothing to the name, and no index is drawn for it.
            return list.size() ? list.at(Random::index(static_cast<int>(list.size())) - 1).text() : "";
        };
        offered_ = one(names["family"]) + one(names[sex() == 1 ? "male" : "female"]);
        name_.setText(offered_);
    }

    void create() {
        // Trimmed before the test, so a name of mere spaces is refused here and not sent.
        const std::string name = trimText(name_.text());
        if (name.empty()) return Message::showMsg("请输入角色名字");
        LoginController::getInstance().c10101(name, sex(), career(), realms_.curIndex() + 1);
    }

    TextField& name_;
    std::string offered_;
    Tabber careers_{this, &CreateRole::showCareer}, sexes_{this, &CreateRole::showSex}, realms_{this, &CreateRole::showRealm};
};

WINDOW("rolemanager.CreateRole", CreateRole)
