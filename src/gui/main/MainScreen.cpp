// The main screen: what lies over the map while the player is in the game.
#include "core/config/GameConfig.h"
#include "core/config/RedTipsConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Role.h"
#include "core/patch/Backdoor.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainEvents.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResCacheManager.h"
#include "core/system/SystemUtils.h"
#include "core/system/autoconfig.h"
#include "ctrl/guild/KingWorshipController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/story/TaskController.h"
#include "engine/host/UserDefault.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "gui/main/CounterAtkHead.h"
#include "gui/main/MainRoleAttrVarTip.h"
#include "gui/main/MainSmallIcons.h"
#include "gui/main/MainUIHead.h"
#include "gui/main/Rocker.h"
#include "gui/main/RollingMsg.h"
#include "gui/main/SceneModes.h"
#include "gui/main/StatusStrip.h"
#include "scenes/MainScene.h"

using namespace GameConfig;

namespace {
constexpr int kFriendsWindow = 507, kChatWindow = 16, kConsole = 998;
constexpr int kGuildChannel = 3;
constexpr int kExpRise = 8610;  // an effect
constexpr int64_t kMuchExp = 1000;
constexpr float kNotch = 60;  // of a phone's screen
constexpr double kSlide = 0.5;
}  // namespace

// Builds its parts in the constructor and from then on mostly reacts to events. Parts that stay
// are held by plain pointers, parts that can go away earlier by Weak ones, which are tested before
// use and filled again when needed.
class MainScreen final : public UIer, public MainHud {
public:
    MainScreen() : UIer("BaseSystem.NewMainUI") {
        provide();
        // Moves the controls at the left edge clear of the notch. The top is read back from the
        // binding they have, so both need one from the layout.
        if (notch_)
            for (const char* atEdge : {"Panel_zuocelan", "Image_LeftTop"})
                getControl(atEdge).bind({.left = notch_, .top = getControl(atEdge).binding()->top});
        add(UIer::create("dungeon.DungeonBossHp"))->bind({.left = 356, .top = 0});
        head_ = add(std::make_unique<MainUIHead>(), 3);
        // The joystick reports here: a direction from 0 up steers, a negative one lets go.
        rocker_ = getControl("PanelWheel").add(std::make_unique<Rocker>([this](int direction) { steered(direction); }));
        rocker_->bind({});
        skills_ = add(UIer::create("main.SkillShortcut"));
        skills_->bind({.right = notch_, .bottom = 0});
        skills_->add(UIer::create("welfare.LevGiftButton"))->bind({.left = 152, .bottom = 296});
        add(UIer::create("main.MainIconMenu"), 2);
        // A holder of its own for the task panel, so that showControls can hide it together with
        // the skills.
        quests_ = make<Node>(size());
        quests_->bind({.left = notch_, .right = 0, .top = 0, .bottom = 0});
        quests_->add(UIer::create("task.MainTaskPanel"));
        getControl("Textmap").setVisible(GM::isTest());
        getControl("Image_LeftTop").setVisible(!GM::isCheckingVersion() || !Backdoor::getHideLeftTop());
        addNeighbours();
        on(EVENT_MAINUI_RED_TIPS, &MainScreen::showRedTips);
        on(EVENT_MAINUI_CHANGE_MODE, &MainScreen::changeMode);
        on(EVENT_MAINUI_EFFECT_MANAGE, &MainScreen::manageEffect);
        on(EVENT_ROLE_INFO_CHANGE_EFFECT, &MainScreen::showRises);
        // Drops what belongs to the old map: the steering, the selected target and the heads for
        // the counter-attack.
        on(EVENT_SCENE_MODE_CHANGE, [this] {
            letGo();  // the next move of the finger steers on the new map
            head_->setSelectTarget(nullptr);
            if (counterAtkHead_) counterAtkHead_->removeFromParent();
            CounterAtkHead::forgetAll();
        });

        on(EVENT_ROLE_INIT, &MainScreen::showRole);
        on(EVENT_ROLE_BASE_CHANGE, [this] { showRole(); });
        on(EVENT_ROLE_ASSETS_CHANGE, &MainScreen::updateExp);
        on([this](const msg::s14001&) { showControls(false); });  // visitors of the worship have buttons of their own there
        on(WORSHIP_ACT_ENDED, [this] { showControls(true); });
        setControlOpen("Button_HaoYou", kFriendsWindow);
        setControlOpen("ButtonFactionMsg", kChatWindow, Args(kGuildChannel));
        on(EVENT_ROLE_FACTION_CHANGE, [this] { checkFactionMsgBtn(); });
        on(EVENT_CHAT_MSG_COUNT_UPDATE, Refresh(*this, [this] {
            GM::updateRedPoint(find("ButtonFactionMsg"), ChatController::getInstance().msgTipsCount().at(kGuildChannel) > 0);
        }));
        // Without this, a screen built after the role's data came in would stay unfilled until the
        // next role event.
        if (RoleController::getInstance().roleInit) showRole();
    }

    // --- The joystick
    bool isRocketMove() const override { return direction_ >= 0; }
    int getRocketDir() const override { return direction_; }
    // Points into end_, so the result holds only until the next rocketMove or letGo changes it.
    const Cell* getRocketEndPos() const override { return end_ ? &*end_ : nullptr; }

    // Sends the role towards the end point that the map gives for this direction from its present
    // cell. A repeat of the current direction is ignored unless change is set: holding direction 3
    // does nothing more until a call with change works out the end point again from the cell
    // reached by then.
    void rocketMove(int direction, bool change) override {
        Role* role = GetRole();
        if (!role || !GetMap() || direction < 0 || (direction == direction_ && !change)) return;
        direction_ = direction;
        end_ = GetMap()->getEndPointByDir(role->getGridPos(), direction);
        role->rocketMove(&*end_);
        if (auto* battle = AutoBattle::get()) battle->updateHangUpStatus();
        // Calls turned away at the top don't get here, so they leave a running path alone.
        Pathfinding::getInstance().stop();
    }

    // --- The map
    void setMapName(std::string_view name) override { getControl<Label>("MapName").setText(name); }
    void setMapPos(std::string_view position) override { getControl<Label>("Textmap").setText(position); }

    // Shows the picture of the map's name on the node two levels above this window, and does
    // nothing if there is none. The title goes after 0.7 + 2.5 + 0.7 = 3.9 s; a call before that
    // reuses the same image and starts over.
    void showMapTitle(int mapId) override {
        Node* screen = parent() ? parent()->parent() : nullptr;
        if (!screen) return;
        // The pointer is weak, so it is empty again once the last title has removed itself.
        if (!title_) {
            auto title = std::make_unique<Image>();
            title_ = title.get();
            screen->add(std::move(title), UILevel::TIPS_EFFECT)->setPosition(Stage::size().width - 54, 350);
        }
        // Takes away a name that writeTitle may have put on the image for an earlier map.
        title_->removeChildren();
        title_->setPicture(fmt::format("map/mtext/{}.png", mapId), true);
        // A picture flagged like this gets the name of the map written on it as text.
        if (title_->picture()->standIn) writeTitle();
        title_->setOpacity(0);
        // The old sequence would otherwise run on and its final remove would take the new title
        // away too early.
        title_->stopActions();
        title_->run(Act::sequence(Act::fadeIn(0.7), Act::delay(2.5), Act::fadeOut(0.7), Act::remove()));
    }

    // --- Others
    void setSelectTarget(SceneObject* target) override { head_->setSelectTarget(target); }
    void updateCounterAtkHead() override {
        // Made on first need, and again after a change of scene mode has removed it.
        if (!counterAtkHead_) {
            auto head = std::make_unique<CounterAtkHead>();
            counterAtkHead_ = head.get();
            add(std::move(head), -1)->bind({.right = 30, .bottom = 400});
        }
        counterAtkHead_->showNext();
    }
    bool isEffectShown(int kind) const override {
        // A kind that was never reported counts as not shown.
        const auto effect = effects_.find(kind);
        return effect != effects_.end() && effect->second;
    }

private:
    // Beside the main screen, so that they show over windows, too.
    void addNeighbours() {
        MainUI* main = GetMainUI();
        // Without the main UI nothing below is set up, not even the chat panel and the horn, which
        // sit in this window.
        if (!main) return;
        main->addNode(UIer::create("main.QuickTips"), UILevel::MESSAGE);
        const auto marquee = [main](Size size, Color color, const Binding& place) {
            auto* all = main->add(std::make_unique<RollingMsg>(size, color), UILevel::TIPS);
            all->bind(place);
            return all;
        };
        const float beside = 372, height = main->size().height;  // of the quests
        // The upper marquee takes the width that the quests leave: 1280 - 372 = 908 on a screen
        // 1280 wide. Its shift grows with the height, so on 720 it is about 209.
        auto* upper = marquee({main->size().width - beside, 32}, WHITE, {.right = 0, .shift = {0, 0.29f * height}});
        auto* logistics = marquee({550, 32}, {224, 201, 76}, {.shift = {0, 0.35f * height}});
        // Each type of a line is handled by itself, so a line with two types can run in both
        // marquees. The two pointers belong to nodes under the main UI, which have to outlive this
        // listener.
        on(EVENT_CHAT_SYSTEM, [upper, logistics](const SystemLine& line) {
            for (int type : line.msgType) {
                if (type == SystemMsgType::logistics) logistics->show(line.msg);
                // The last branch is a bool turned into a number, so times is 3, 1 or 0, and other
                // types show nothing here.
                const int times = type == SystemMsgType::logisticsThree
                    ? 3
                    : type == SystemMsgType::topSystem || type == SystemMsgType::topHearsay;
                for (int i = 0; i < times; ++i) upper->show(line.msg);
            }
        });
        on(EVENT_CHAT_DROP_ITEM, [upper](const std::vector<std::string>& lines) {
            for (const std::string& line : lines) upper->show(line);
        });
        getControl("PanelTalk").add(UIer::create("chat.ChatMainMsg"));
        add(UIer::create("chat.ChatMainHorn"))->bind({.top = 76, .shift = {30, 0}});
        UIManager::showChatUI(false);
        main->add(UIer::create("main.EquipTipManager"), UILevel::TIPS)->bind({.shift = {-150, -70}});
        // The figure is renewed every 3 seconds on iOS only; elsewhere the label keeps its first
        // text.
        if (autoconfig::SHOW_FPS) {
            auto* memory = main->add(std::make_unique<Label>("UsedMemory: 0MB"), UILevel::TIPS);
            memory->setName("textMemoryInfo");
            memory->bind({.left = 0, .bottom = 69});
            if (GM::isIOS())
                every(3, [memory](double) { memory->setText(fmt::format("UsedMemory: {:.2f}MB", SystemUtils::getUsedMemory())); });
        }
        if (autoconfig::GMMODE) {
            auto* console = main->add(std::make_unique<Button>("UIImages/main_btn_yaoqing.png"), UILevel::TIPS);
            console->setName("ButtonGM");
            console->setTitle("GM");
            console->bind({.left = 0, .bottom = 140});
            console->onTap([] {
                UIManager::loadUILayer(kConsole);
                ResCacheManager::dumpResCached();
                ResCacheManager::dumpTextureCached();
            });
        }
    }

    // --- The role
    void showRole() {
        const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
        // Stored as one line with commas between the fields, so whoever reads RoleInfo depends on
        // this order.
        UserDefault::set("RoleInfo", fmt::format("{},{},{},{},{}", role.career, role.lev, role.face_id, role.rid, role.srv_id));
        checkFactionMsgBtn();
        updateExp();
    }
    // Fills the bar and its text from the same share: 250 of 1000 gives 0.25, a quarter of the bar
    // and "25.00%". A maximum of 0 or less counts as an empty bar, which avoids the division, and
    // a surplus is held at 100%.
    void updateExp() {
        const auto& own = RoleController::getInstance();
        const int64_t exp = own.roleAssetsVo.exp, most = own.roleBaseVo.exp_max;
        const float share = most > 0 ? std::clamp(static_cast<float>(exp) / static_cast<float>(most), 0.0f, 1.0f) : 0;
        auto& bar = getControl<ProgressBar>("RoleExp");
        bar.setPercent(share * 100);
        setText("RatioExp", fmt::format("{:.2f}%", share * 100));
        // Only a rise of more than 1000 lights up: from 4000 to 5000 nothing happens, to 5001 it
        // does. A fall gives a negative difference and stays dark. As exp_ starts at 0, the first
        // update is measured from 0.
        if (exp - exp_ > kMuchExp && RoleExpEffectSwitch) {
            auto* light = bar.add(FrameAnimator::create(kExpRise));
            // At the end of the filled part, on the upper edge of the bar.
            light->setPosition(bar.size().width * share, bar.size().height);
            light->play({.loop = 0, .removeSelf = true});
        }
        // Stored on every update, lit or not, so several small gains don't add up to a big one.
        exp_ = exp;
    }
    void checkFactionMsgBtn() {
        if (Node* button = find("ButtonFactionMsg")) button->setVisible(RoleController::getInstance().isInFaction());
    }

    // --- What others tell
    void showControls(bool isShown) {
        // The list needs a single element type, hence the cast of the first pointer.
        for (Node* part : {static_cast<Node*>(skills_), quests_, &getControl("Panel_YouXia")}) part->setVisible(isShown);
    }
    // The controls for the fight make room for the icons, and come back.
    void changeMode(const int& mode) {
        // In icon mode the lower node goes down by its height and 84 more, the skills go right,
        // and the joystick goes left by its width and 44 more: a panel 200 wide moves by 244. Any
        // other mode brings all three back.
        const bool isIcons = mode == MainUIMode::Icon;
        slide(getControl("NodeMainExpand"), isIcons, {0, -84 - getControl("NodeMainExpand").size().height});
        slide(*skills_, isIcons, {500 + notch_, 0});
        slide(getControl("PanelWheel"), isIcons, {-getControl("PanelWheel").size().width - 44, 0});
        // Off while the joystick is away, so that it can't steer from there.
        rocker_->setTouchable(!isIcons);
    }
    void slide(Node& part, bool goes, Vec2 way) {
        // Place and binding are noted on the first call only. Later the part may be out or
        // halfway, and its position would no longer be its home.
        if (!homes_.contains(&part)) homes_[&part] = {part.position(), part.binding() ? *part.binding() : Binding{}};
        // The closure below keeps this reference. That works because a std::map leaves its
        // elements where they are when others are added.
        const Home& home = homes_[&part];
        part.stopActions();
        // The goal is reckoned from home and not from where the part is now, so calls that repeat
        // or cut each other short don't add up. On the way back the binding returns only after the
        // slide has ended.
        if (goes) part.run(Act::moveTo(kSlide, home.at + way));
        else part.run(Act::sequence(Act::moveTo(kSlide, home.at), Act::call([&part, &home] { part.bind(home.binding); })));
    }
    // Notes the last state of each kind and works out the tip for automatic fighting and path
    // finding from all of them. Level-up and collecting hide the tip. Otherwise path finding wins:
    // with HangUp and FindWay both on, the text speaks of path finding, and once FindWay ends it
    // goes back to fighting.
    void manageEffect(const MainUIEffect& effect) {
        effects_[effect.kind] = effect.shown;
        if (effect.kind == MainUiEffectOrder::TaskShow) TaskController::getInstance().setCurrEffectPlay(effect.shown);
        // The start of a level-up clears the mark of the task effect; its end leaves the mark as
        // it is.
        if (effect.kind == MainUiEffectOrder::RoleLevelUp && effect.shown) TaskController::getInstance().setCurrEffectPlay(false);
        const bool isBusy = isEffectShown(MainUiEffectOrder::RoleLevelUp) || isEffectShown(MainUiEffectOrder::Collect);
        const bool finds = FindWayActionSwitch && isEffectShown(MainUiEffectOrder::FindWay);
        getControl("MainHangUpAndFindWayTips").setVisible(!isBusy && (finds || isEffectShown(MainUiEffectOrder::HangUp)));
        setText("Text_GuaJiXunLu", finds ? "自动寻路中" : "自动战斗中");
    }
    // Finds the button for a tip id through the config row. A name that the icon menu knows is
    // handed over to it completely. Otherwise the tip is dropped if the name is empty, its
    // function is not open, the button can't be found or it is locked.
    void showRedTips(const MainUIRedTips& tips) {
        const Value& row = RedTipsConfig::getMainUIInfoById(tips.id);
        const std::string& name = row["buttonName"].text();
        if (auto* icons = IconMenu::get(); icons && icons->isConfigIcon(name)) return icons->setRedTips(name, tips.state, tips.text);
        Node* button = name.empty() || !Hooks::isFuncOpen("", name) ? nullptr : find(name);
        if (!button || NewFunctionManager::isLocked(*button)) return;
        RedPoint place{.text = tips.text};
        // redX decides for both numbers: at 0 the point keeps its default place, whatever redY
        // holds.
        if (row["redX"].toInt()) place.pos = Vec2{static_cast<float>(row["redX"].toDouble()), static_cast<float>(row["redY"].toDouble())};
        GM::updateRedPoint(button, tips.state, place);
    }
    void showRises(const std::vector<RoleAttrRise>& rises) {
        // An empty list must not go on, as addAttrVarByMap would clear the lines that are still
        // showing.
        if (rises.empty()) return;
        if (!rises_) {
            auto tip = std::make_unique<MainRoleAttrVarTip>();
            // The pointer is taken before add receives the ownership. The node then stays for
            // later rises, since only its lines remove themselves.
            rises_ = tip.get();
            tip->setName("RisenAttributes");
            tip->bind({.left = 385, .shift = {0, 50}});
            add(std::move(tip), UILevel::TIPS);
        }
        rises_->addAttrVarByMap(rises);
    }
    void writeTitle() {
        // The text comes from the MapName label, so setMapName has to be called for the new map
        // before showMapTitle.
        auto* text = title_->make<Label>(getControl<Label>("MapName").text(), 24, Color::hex("FFDC9A"));
        text->setOutline(2);
        text->setBox({96, 36});  // long names get smaller, and take two lines
        text->bind({});
    }
    // Back to "nobody steers". If the old direction stayed, rocketMove would take the next push
    // the same way for a repeat and ignore it.
    void letGo() {
        direction_ = -1;
        end_.reset();
    }
    void steered(int direction) {
        if (direction >= 0) {
            // While the scene loads, directions are ignored, but letting go below still gets
            // through. No scene at all counts as not loading.
            if (!GetMainScene() || !GetMainScene()->isLoading()) rocketMove(direction, false);
            return;
        }
        letGo();
        if (Role* role = GetRole()) role->rocketMove(nullptr);
    }

    const float notch_ = GM::isIPhoneX() ? kNotch : 0;
    // These four are set in the constructor's body; the nodes themselves belong to the node tree.
    MainUIHead* head_;
    UIer* skills_;
    Node* quests_;
    Rocker* rocker_;
    // This member and the next two are built after the UIer base, so controls can already be
    // looked up, but before the constructor's body. Their constructors must not use head_,
    // skills_, quests_ or rocker_, which have no value yet.
    MainSmallIcons smallIcons_{getControl<ListView>("ListView_TuBiao")};
    StatusStrip status_{*this};
    SceneModes scenes_{*this};
    int64_t exp_ = 0;  // as the bar shows it
    struct Home {
        Vec2 at;
        Binding binding;
    };
    std::map<Node*, Home> homes_;  // of what slides away
    Weak<CounterAtkHead> counterAtkHead_;
    Weak<Image> title_;
    Weak<MainRoleAttrVarTip> rises_;
    // -1 while nobody steers. It is set together with end_ in rocketMove, and letGo clears both.
    int direction_ = -1;
    std::optional<Cell> end_;
    // The last state reported for each kind of effect.
    std::map<int, bool> effects_;
};

WINDOW("main.MainUI", MainScreen)
