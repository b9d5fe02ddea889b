// The main screen: what lies over the map while the player is in the game. Still a plain frame around its first parts.
#include "core/config/GameConfig.h"
#include "core/config/RedTipsConfig.h"
#include "core/figure/Role.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "core/system/Pathfinding.h"
#include "ctrl/LoginController.h"
#include "ctrl/NewFunctionManager.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "gui/main/CounterAtkHead.h"
#include "gui/main/MainRoleAttrVarTip.h"
#include "gui/main/MainSmallIcons.h"
#include "gui/main/MainUIHead.h"
#include "gui/main/Rocker.h"
#include "scenes/MainScene.h"

using namespace GameConfig;

class MainScreen final : public UIer, public MainHud {
public:
    MainScreen() : UIer("BaseSystem.NewMainUI") {
        provide();
        head_ = make<MainUIHead>();
        Node& wheel = getControl("PanelWheel");
        wheel.add(std::make_unique<Rocker>([this](int direction) { steered(direction); }))->bind({});
        add(UIer::create("main.SkillShortcut"))->bind({.right = 0, .bottom = 0});
        add(UIer::create("task.MainTaskPanel"));
        add(UIer::create("main.MainIconMenu"), 2);
        on(EVENT_MAINUI_RED_TIPS, &MainScreen::showRedTips);
        getControl("Textmap").setVisible(GM::isTest());
        setControlTouch("ButtonReturn", [] {
            SysDialogNewBox::show({.msg = "是否返回登录界面？", .type = SysDialogNewBox::YesNo, .callback = [] { LoginController::getInstance().backLogin(); }});
        });
        on(EVENT_MAINUI_EFFECT_MANAGE, [this](const MainUIEffect& effect) { effects_[effect.kind] = effect.shown; });
        on(EVENT_ROLE_INFO_CHANGE_EFFECT, &MainScreen::showRises);
        if (MainUI* main = GetMainUI()) main->addNode(UIer::create("main.QuickTips"), UILevel::MESSAGE);
        on(EVENT_SCENE_MODE_CHANGE, [this] {
            letGo();                                         // the next move of the finger steers on the new map
            head_->setSelectTarget(nullptr);
            if (counterAtkHead_) counterAtkHead_->removeFromParent();
            CounterAtkHead::forgetAll();
        });
    }

    // --- The joystick
    bool isRocketMove() const override { return direction_ >= 0; }
    int getRocketDir() const override { return direction_; }
    const Cell* getRocketEndPos() const override { return end_ ? &*end_ : nullptr; }

    void rocketMove(int direction, bool change) override {
        Role* role = GetRole();
        if (!role || !GetMap() || direction < 0 || (direction == direction_ && !change)) return;
        direction_ = direction;
        end_ = GetMap()->getEndPointByDir(role->getGridPos(), direction);
        role->rocketMove(&*end_);
        if (auto* battle = AutoBattle::get()) battle->updateHangUpStatus();
        Pathfinding::getInstance().stop();
    }

    // --- The map
    void setMapName(std::string_view name) override { getControl<Label>("MapName").setText(name); }
    void setMapPos(std::string_view position) override { getControl<Label>("Textmap").setText(position); }

    void showMapTitle(int mapId) override {
        Node* screen = parent() ? parent()->parent() : nullptr;
        if (!screen) return;
        if (!title_) {
            auto title = std::make_unique<Image>();
            title_ = title.get();
            screen->add(std::move(title), UILevel::TIPS_EFFECT)->bind({.right = 20});
        }
        title_->removeChildren();
        title_->setPicture(fmt::format("map/mtext/{}.png", mapId), true);
        if (title_->picture()->standIn) writeTitle();
        title_->setOpacity(0);
        title_->stopActions();
        title_->run(Act::sequence(Act::fadeIn(0.7), Act::delay(2.5), Act::fadeOut(0.7), Act::remove()));
    }

    // --- Others
    void setSelectTarget(SceneObject* target) override { head_->setSelectTarget(target); }
    void updateCounterAtkHead() override {
        if (!counterAtkHead_) {
            auto head = std::make_unique<CounterAtkHead>();
            counterAtkHead_ = head.get();
            add(std::move(head), -1)->bind({.right = 30, .bottom = 400});
        }
        counterAtkHead_->showNext();
    }
    bool isEffectShown(int kind) const override {
        const auto effect = effects_.find(kind);
        return effect != effects_.end() && effect->second;
    }

private:
    void showRedTips(const MainUIRedTips& tips) {
        const Value& row = RedTipsConfig::getMainUIInfoById(tips.id);
        const std::string& name = row["buttonName"].text();
        if (auto* icons = IconMenu::get(); icons && icons->isConfigIcon(name)) return icons->setRedTips(name, tips.state, tips.text);
        Node* button = name.empty() || !Hooks::isFuncOpen("", name) ? nullptr : find(name);
        if (!button || NewFunctionManager::isLocked(*button)) return;
        RedPoint place{.text = tips.text};
        if (row["redX"].toInt()) place.pos = Vec2{static_cast<float>(row["redX"].toDouble()), static_cast<float>(row["redY"].toDouble())};
        GM::updateRedPoint(button, tips.state, place);
    }
    void showRises(const std::vector<RoleAttrRise>& rises) {
        if (rises.empty()) return;
        if (!rises_) {
            auto tip = std::make_unique<MainRoleAttrVarTip>();
            rises_ = tip.get();
            tip->setName("RisenAttributes");
            tip->bind({.left = 330, .shift = {0, 50}});
            add(std::move(tip), UILevel::TIPS);
        }
        rises_->addAttrVarByMap(rises);
    }
    void writeTitle() {
        auto* text = title_->make<Label>(getControl<Label>("MapName").text(), 32, Color::hex("FFDC9A"));
        text->setVertical(true);
        text->setOutline(2);
        text->bind({});
    }
    void letGo() {
        direction_ = -1;
        end_.reset();
    }
    void steered(int direction) {
        if (direction >= 0) {
            if (!GetMainScene() || !GetMainScene()->isLoading()) rocketMove(direction, false);
            return;
        }
        letGo();
        if (Role* role = GetRole()) role->rocketMove(nullptr);
    }

    MainUIHead* head_;
    MainSmallIcons smallIcons_{getControl<ListView>("ListView_TuBiao")};
    Weak<CounterAtkHead> counterAtkHead_;
    Weak<Image> title_;
    Weak<MainRoleAttrVarTip> rises_;
    int direction_ = -1;
    std::optional<Cell> end_;
    std::map<int, bool> effects_;
};

WINDOW("main.MainUI", MainScreen)
