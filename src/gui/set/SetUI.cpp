// The system's settings: sound, chat, and what of the others the scene shows. Also a window by itself.
#include <cmath>

#include "core/config/SetConfig.h"
#include "core/message/Message.h"
#include "core/patch/Updator.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "core/system/SoundController.h"
#include "core/system/SystemUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "ctrl/world/SceneController.h"
#include "engine/host/UserDefault.h"

namespace {

constexpr int kSystemPage = 1, kCheckBox = 3;  // a setting's type and btnType
constexpr int kNotice = 126;  // a window
constexpr float kUsualVolume = 60;  // per cent, of sound that is switched on
constexpr float kHead = 66;
constexpr int kTold[] = {1, 2, 3, 4, 5, 6, 7, 8, 32, 33, 34};  // the chat has its own words for its settings

bool isSound(int id) { return id == Sound::Music || id == Sound::Effect; }

}  // namespace

// For music and effects, three things have to agree: the slider, the volume and the on/off
// setting. setSliderPercent() keeps them together, and both the slider and the check box of a
// sound go through it. Other settings go straight to the controller.
class SetUI final : public UIer {
public:
    // The boxes are registered first, as showChecks() goes through boxes_, and setSliderPercent()
    // may call it while the sliders are being set up.
    SetUI() : UIer("SheZhiXiTong.XiTongSheZhi") {
        for (const Value& row : SetConfig::getAllSetInfo().items())
            if (row["type"].toInt() == kSystemPage && row["btnType"].toInt() == kCheckBox) addCheckBox(row["id"].toInt());
        showChecks();
        const auto& sound = SoundController::getInstance();
        for (const auto& [id, volume] : {std::pair(Sound::Music, sound.bgVolume()), {Sound::Effect, sound.effectVolume()}}) {
            // A sound that is off starts at 0, whatever its volume says. One that is on with a
            // volume of 0 is switched off by this call.
            setSliderPercent(id, set_.getSetInfoById(id) ? volume * 100 : 0);
            slider(id).onChange([this, id](float percent) { setSliderPercent(id, percent); });
        }
        showPlayerCount();
        showRole();
        setControlOpen("ButtonNotice", kNotice);
        setControlTouch("ButtonCopy", &SetUI::copy);
        setControlTouch("ButtonRole", [this] {
            Updator::stop();
            set_.c10207();
        });
        getControl("ButtonRole").setVisible(!GM::isCheckingVersion());
    }
    void removeUI(bool sound) override {  // by itself; as a page it goes with its window, which saves
        set_.save();
        UIer::removeUI(sound);
    }

private:
    Slider& slider(int id) { return getControl<Slider>(fmt::format("Slider{}", id)); }

    // The id is part of the control's name: setting 5 is looked up as CheckBox5, so the table and
    // the layout have to agree.
    void addCheckBox(int id) {
        auto& box = getControl<CheckBox>(fmt::format("CheckBox{}", id));
        boxes_[id] = &box;
        box.onChange([this, id, &box](bool on) {
            // A sound is switched by moving its slider to 60 or 0, and the setting follows from
            // that. The volume it had before isn't restored.
            if (isSound(id)) setSliderPercent(id, on ? kUsualVolume : 0);
            else set_.playerSets(id, on);
            // Reads the boxes back from the controller, so that they show what it holds and not
            // merely what was touched.
            showChecks();
            if (std::ranges::find(kTold, id) != std::end(kTold))
                Message::showMsg(Language::get("set", on ? 3 : 4) + getControl<Label>(*box.parent(), "Text_34").text());
        });
    }
    void showChecks() {
        for (const auto& [id, box] : boxes_) box->setChecked(set_.getSetInfoById(id));
    }

    // Silence and a sound that is switched off are the same.
    void setSliderPercent(int id, float percent) {
        slider(id).setPercent(percent);
        SoundController::getInstance().setSoundVolume(id, percent / 100);
        // The controller hears of a sound just when it goes on or off. From 60 to 40 per cent the
        // volume alone changes; from 40 to 0 the setting changes too, and the boxes are drawn
        // again.
        if (set_.getSetInfoById(id) == (percent > 0)) return;
        set_.playerSets(id, percent > 0);
        showChecks();
    }

    void showPlayerCount() {
        auto& scene = SceneController::getInstance();
        const int most = SceneController::scenePlayerCountMax;
        auto& slider = getControl<Slider>("SliderPlayerCount");
        // Rounded up because the way back cuts off the fraction. With a maximum of 30, a count of
        // 7 is 23.3 per cent and becomes 24, which gives 7.2 and so 7 again; 23 would give 6.9 and
        // so 6.
        slider.setPercent(std::ceil(static_cast<float>(scene.scenePlayerCount * 100) / static_cast<float>(most)));
        setText("TextCount", std::to_string(scene.scenePlayerCount));
        slider.onChange([this, &scene, most](float percent) {
            scene.scenePlayerCount = static_cast<int>(percent * static_cast<float>(most) / 100);
            const std::string count = std::to_string(scene.scenePlayerCount);
            setText("TextCount", count);
            // This count is stored under a key of its own, at each change, and doesn't pass
            // through set_ like the other settings.
            UserDefault::set("PlayerCount", count);
        });
    }

    void showRole() {
        const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
        setText("TextRoleName", role.name);
        setText("TextServer", UserDefault::get("ChooseServerName"));
        auto& head = getControl<Image>("RoleHead");
        GM::setHeadCircle(&head, kHead);
        ResPathManager::getRoleHead(
            {.career = role.career, .face_id = role.face_id, .rid = role.rid, .srv_id = role.srv_id, .imageHead = &head});
    }
    // Joins server id, role id, server name and role name with bars, as in 3|1001|server|role. The
    // names are read from the labels, so showRole() has to have filled them.
    void copy() {
        const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
        const auto shown = [this](const char* label) { return getControl<Label>(label).text(); };
        if (SystemUtils::copyContent(fmt::format("{}|{}|{}|{}", role.srv_id, role.rid, shown("TextServer"), shown("TextRoleName"))))
            Message::showMsg(Language::get("set", 1));
    }

    SetController& set_ = SetController::getInstance();
    // The controls belong to the layout; these pointers just refer to them.
    std::map<int, CheckBox*> boxes_;  // by setting
};

WINDOW("set.SetUI", SetUI)
