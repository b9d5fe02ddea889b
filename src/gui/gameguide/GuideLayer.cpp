// A running guide: a frame and a bubble lead from one control to the next, as its row of `guideNew` lists them. A guide of type 1
// darkens the rest and takes its touches; any other one ends with a touch elsewhere.
#include "core/config/GameConfig.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/GuideManager.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/SoundController.h"
#include "ctrl/start/GameGuideController.h"
#include "ctrl/start/NewTipsManager.h"
#include "engine/node/Stage.h"

// Looks for the current step's control at each step of the stage and moves frame and bubble to it.
// A tap seen by watch is reported to GuideManager; the pressed callback then leads to next when
// the name fits. Guides end after the last step, on running out of time or, unless strict, on a
// touch elsewhere.
class GuideLayer final : public UIer {
public:
    explicit GuideLayer(const Args& args) : UIer("XinShouYinDao.YinDao"), id_(args.get<int>()), row_(GetConfig("guideNew")["data"][id_]) {
        setName("GuideLayer");
        setTouchable(true);
        setStepping(true);
        getControl("Button_TiaoGuo").setVisible(false);
        setControlTouch("Button_TiaoGuo", [] { GuideManager::end(); });
        Stage::watchTouches(*this, [this](const Touch& touch) { watch(touch); });
        // A strict guide that has its frame up lets no other one show. A name other than the
        // current control's doesn't move it on.
        GuideManager::start(*this,
            {.canShow = [this](int) { return !isStrict() || !bound_; },
                .pressed =
                    [this](std::string_view pressed) {
                        if (pressed == control()) next();
                    },
                .ended = [this] { removeFromParent(); }});
        NewTipsManager::getInstance().showNext();  // they may lie over what it points at
        if (row_["isClose"].toBool()) UIManager::closeAllRunningUILayer();
        if (row_["action"]) GameLinkUtil::link(row_["action"]);
    }

private:
    static constexpr double kPatience = 2, kLongest = 30;  // without the control; with it
    static constexpr float kRoom = 6;

    bool isStrict() const { return row_["guideType"].toInt() == 1; }
    // A step holds the control's name at 0 and the bubble's text at 1.
    const std::string& control() const { return row_["steps"].at(step_).at(0).text(); }
    // The layer claims only touches outside the box of a strict guide, so those inside reach the
    // control beneath.
    bool contains(Vec2 point) const override { return isStrict() && bound_ && !box_.contains(point); }

    // The control in the foremost window that has it. Nothing while there is no sense in tapping it.
    Node* target() const {
        // Goes from the last child, the foremost, to the first and leaves itself out. The first
        // window showing the control decides: if it is a dimmed button there, or its middle lies
        // off the screen, no window behind is tried.
        const auto& windows = GetMainUI()->children();
        for (auto window = windows.rbegin(); window != windows.rend(); ++window) {
            Node* found = window->get() == this ? nullptr : (*window)->find(control());
            if (!found || !found->isShown()) continue;
            const auto* button = dynamic_cast<Button*>(found);
            const Vec2 middle = fromScreen(found->toScreen({found->size().width / 2, found->size().height / 2}));
            return (button && !button->isBright()) || !Rect{0, 0, size().width, size().height}.contains(middle) ? nullptr : found;
        }
        return nullptr;
    }

    void step(double elapsed) override {
        waited_ += elapsed;
        const Node* found = target();
        // The limit is 2 seconds without the control and 30 with it. waited_ runs on when the
        // control vanishes, so after 5 seconds of pointing its loss ends the guide at once.
        if (waited_ > (found ? kLongest : kPatience)) return GuideManager::end();
        if (!found) {
            // Only before the frame is up: the control may be an icon that the menu shows in its
            // other mode.
            if (auto* icons = IconMenu::get(); icons && !bound_ && icons->isConfigIcon(control()))
                icons->updateUIMode(GameConfig::MainUIMode::Skill, false);
            return clear();
        }
        // Smaller corner and absolute size keep the box upright even if the corners come swapped.
        // A control from (100, 50) to (180, 90) gives x 94, y 44, width 92 and height 52.
        const Vec2 from = fromScreen(found->toScreen({0, 0})), to = fromScreen(found->toScreen({found->size().width, found->size().height}));
        const Rect box{std::min(from.x, to.x) - kRoom, std::min(from.y, to.y) - kRoom, std::abs(to.x - from.x) + 2 * kRoom,
            std::abs(to.y - from.y) + 2 * kRoom};
        // Only a new or moved box is drawn again; otherwise frame and bubble would start their
        // motion afresh at each step.
        if (!bound_ || !(box == box_)) point(box);
    }

    void point(const Rect& box) {
        enum Side { Left = 3, Right = 4 };
        // Reported once for the layer, with the first frame it shows, however many steps follow.
        if (!std::exchange(isShown_, true)) GameGuideController::getInstance().c10902(id_);
        // Has to stand before clear, which takes bound_ away. A frame that merely follows its
        // control doesn't restart the time.
        if (!bound_) waited_ = 0;
        clear();
        box_ = box;
        bound_ = add(create("gameguide.GuideBound", Args(box.width, box.height)));
        bound_->setPosition(box.x + box.width / 2, box.y + box.height / 2);
        // The bubble goes to the side with more room: a control in the left half has it on the
        // right.
        const bool isRight = box.x + box.width / 2 < size().width / 2;
        bubble_ = add(create("gameguide.GuideText", Args(row_["steps"].at(step_).at(1).text(), isRight ? Right : Left)));
        bubble_->setPosition(isRight ? box.x + box.width + kRoom : box.x - kRoom, box.y + box.height / 2);
        getControl("Button_TiaoGuo").setVisible(row_["isSkip"].toBool());
        redraw();
    }

    void clear() {
        // Both are made and removed together, so asking for one is enough.
        if (bound_) bound_->removeFromParent(), bubble_->removeFromParent(), redraw();
    }

    // Four areas around the box, which don't overlap, as the half-transparent shade would be
    // darker there: below and above in full width, left and right only as high as the box.
    void build(Mesh& mesh) override {
        constexpr Color kShade{0, 0, 0, 130};
        if (!isStrict() || !bound_) return;
        const float right = box_.x + box_.width, top = box_.y + box_.height;
        mesh.area({0, 0, size().width, box_.y}, kShade);
        mesh.area({0, top, size().width, size().height - top}, kShade);
        mesh.area({0, box_.y, box_.x, box_.height}, kShade);
        mesh.area({right, box_.y, size().width - right, box_.height}, kShade);
    }

    void watch(const Touch& touch) {
        // The skip button has its own handler, and a touch on it must not count as one elsewhere.
        if (!bound_ || getControl("Button_TiaoGuo").contains(touch.point)) return;
        const bool isInside = box_.contains(fromScreen(touch.point));
        if (touch.phase == Touch::Begin && !isInside && !isStrict()) GuideManager::end();
        // A tap has to begin and end inside the box. The name is copied, as the call may move
        // step_ on or remove the layer that holds it.
        if (touch.phase == Touch::End && isInside && box_.contains(fromScreen(touch.start)))
            GuideManager::nextGuide(std::string(control()));
    }

    void next() {
        clear();
        waited_ = 0;
        // The next step finds its control by itself at the next call of step.
        if (++step_ < row_["steps"].size()) return;
        // Before end, which leads to the layer's removal.
        if (const std::string& sound = row_["endSound"].text(); !sound.empty()) SoundController::getInstance().playOnceSound(sound);
        GuideManager::end();
    }

    const int id_;
    // Stays below id_: members are initialised in this order, and row_ is read with it.
    const Value row_;
    size_t step_ = 0;
    double waited_ = 0;
    bool isShown_ = false;  // any of it: then the role is through with it
    Rect box_;
    Weak<UIer> bound_, bubble_;
};

WINDOW("gameguide.GuideLayer", GuideLayer)
