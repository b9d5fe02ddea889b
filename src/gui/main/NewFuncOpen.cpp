// Something new: a feature that opens, which flies to its button afterwards, and what is presented with its figure. Both close by
// themselves after a while.
#include "core/config/FrameConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/OpenFeaturesConfig.h"
#include "core/pop/UIer.h"
#include "core/system/SoundController.h"
#include "ctrl/start/GameGuideController.h"
#include "engine/node/Action.h"
#include "gui/common/RoleFigure.h"

namespace {

// The shared shell of both windows: the constructor looks up Image_Guang and Button_QueDing, so
// each layout passed in has to contain them. It runs ahead of the derived constructors, which then
// only fill in their own content.
class NewsWindow : public UIer {
protected:
    NewsWindow(std::string_view layout, int seconds) : UIer(layout) {
        setLayerType(LT_DIALOG);  // the main screen is where it leads to
        // One full turn takes twelve seconds and repeats for as long as the window stands.
        getControl("Image_Guang").run(Act::forever(Act::rotateBy(12, 360)));
        setControlTouch("Button_QueDing", &NewsWindow::close);
        // The time runs from construction; the button can end it sooner.
        after(seconds, [this] { close(); });
        startUIEffect(GameConfig::UIType::half);
    }
};

}  // namespace

class NewFuncOpen final : public NewsWindow {
public:
    explicit NewFuncOpen(const Args& args) : NewsWindow("BaseSystem.GongNengKaiQi", 6) {
        const Feature row = args.get<Feature>();
        getControl<Image>("Image_TuBiao").setPicture("UIImages/" + row.icon);
        // The description serves as the headline where there is one, the plain name otherwise.
        setText("Text_Ming", row.funcDesc.empty() ? row.name : row.funcDesc);
        setText("Text_MiaoShu", row.funcDetail);
    }
};

class FeatureShowWindow final : public NewsWindow {
public:
    // Positions count from 1 while the rows count from 0: position 3 reads row 2. No argument
    // means 1, and zero or less is raised to 1, so the index can't wrap around when cast to
    // size_t.
    explicit FeatureShowWindow(const Args& args)
        : FeatureShowWindow(
              args.get<int>(0, 1), OpenFeaturesConfig::getShow().at(static_cast<size_t>(std::max(args.get<int>(0, 1), 1) - 1))) {}

private:
    // The row comes in ready because the base class already needs its showTime, five seconds where
    // it gives none.
    FeatureShowWindow(int position, const Value& row) : NewsWindow("BaseSystem.GongNengZhanShi", row["showTime"].toInt(5)) {
        setText("Text_Ming", row["showName"].text());
        getControl<Button>("Button_QueDing").setTitle(row["btnDesc"].text("确 定"));
        if (!row["sound"].text().empty()) SoundController::getInstance().playOnceSound(row["sound"].text());
        DrawObject& model = figure(row["showSite"].text(), row["showAction"].toInt());
        // The closure keeps its own facing and raises it before playing: 1 at the first tick, on
        // to 7, then 0 again. The model is held by reference, so it must stay in the panel while
        // the timer runs.
        if (row["showTurn"].toInt())
            every(1, [&model, facing = 0](double) mutable { model.play(GameConfig::ActionType::FStateStand, facing = (facing + 1) % 8); });
        GameGuideController::getInstance().featureShown(position);
    }

    // Mounts and pets stand by themselves, with the id as their cloth. Any other site shows the
    // role wearing the id, and the returned object belongs to the panel.
    DrawObject& figure(std::string_view site, int id) {
        Node& panel = getControl("Panel_MoXing");
        if (site == "mount" || site == "pet") {
            auto* animal = panel.add(DrawObject::create(site == "pet" ? GameConfig::ObjectType::MONSTER : GameConfig::ObjectType::MOUNT));
            animal->set(DrawObjectType::CLOTH, id);
            animal->setScale(1.8f);
            animal->bind({});
            return *animal;
        }
        DrawObject& role = showRoleFigure(panel);
        // An id without a frame entry leaves the role as showRoleFigure made it; every site but
        // "wing" that gets here is put in the main hand.
        if (FrameConfig::getWithID(id)) role.set(site == "wing" ? DrawObjectType::WING : DrawObjectType::MAINHAND_WEAPON, id);
        return role;
    }
};

WINDOW("main.NewFuncOpen", NewFuncOpen)
WINDOW("main.FeatureShow", FeatureShowWindow)
