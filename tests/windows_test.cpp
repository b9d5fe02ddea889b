// The window manager, dialogs, tabbed windows, and the controls that windows share.
#include <gmock/gmock.h>

#include "controls/GroupList.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/pop/BarrageManager.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/WarningUI.h"
#include "core/pop/WindowServices.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/Session.h"
#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "engine/ui/Layout.h"
#include "gui/common/PlayerMenu.h"
#include "tests/Game.h"
#include "tools/LayoutCheck.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* kWindowMap =
    R"({"16": "test.Chat", "507": "test.Friends", "901": "test.A", "902": "test.B", "903": "test.Dialog", "904": "test.Parent",
    "905": "test.Declines", "906": "test.ClosesItself", "910": "test.Tabs", "911": "test.Inner", "912": "test.Hidden", "913": "test.NoTabs", "914": "test.Missing"})";
// The rows hold deliberate edge cases. Tab 4 of 910 stops after its name, 913 has no tabs, and 914
// is in the window map but has no row here. Notice 3 mixes pa1 with pa10, pa11, spa and a bare pa,
// so that replacing by mere prefix would show up.
constexpr const char* kTables = R"({
    "popup": {
        "910": {"uiType": 1, "title": "测试", "hideTab": 0, "tabs": [[1, "一", 1, 1, "", ""], [2, "二", 3, 0, "", ""], [3, "三", 3, 0, "", ""], [4, "坏"]]},
        "911": {"uiType": 6, "title": "", "hideTab": 0, "tabs": [[1, "甲", 3, 0, "", ""], [2, "乙", 3, 0, "", ""], [3, "丙", 3, 0, "", ""]]},
        "912": {"uiType": 1, "title": "测试", "hideTab": 1, "tabs": [[2, "二", 3, 0, "", ""]]},
        "913": {"uiType": 1, "title": "测试", "hideTab": 0, "tabs": []}
    },
    "notice": {
        "1": {"title": "倒计时", "msg": "", "type": 2, "yes": "前往", "no": "", "icon": "", "zoom": 0, "checkMsg": "", "yesTime": 5},
        "2": {"title": "", "msg": "花费pa1元宝？", "type": 2, "yes": "", "no": "", "icon": "", "zoom": 0, "checkMsg": "不再提示", "yesTime": 0},
        "3": {"title": "", "msg": "pa1 pa2 pa10 pa11 spa pa", "type": 1, "yes": "", "no": "", "icon": "", "zoom": 0, "checkMsg": "", "yesTime": 0}
    }})";

// Global, so it outlives a single test; the fixture constructor empties it. It tells a window that
// ran its own removeUI from one that was simply destroyed.
std::vector<std::string> removed;  // windows whose removeUI ran

struct Window : UIer {
    explicit Window(const Args& args = {}) : args(args) { setSize(400, 300); }
    void removeUI(bool sound = true) override {
        // The name is noted before the base class does its closing, so the entry does not depend
        // on what that leaves of the window.
        removed.push_back(layerName());
        UIer::removeUI(sound);
    }
    Args args;
};
// Sets the layer type in the constructor, so a window already has its kind when the manager
// receives it.
template <UIer::Kind kind> struct Kinded : Window {
    explicit Kinded(const Args& args) : Window(args) { setLayerType(kind); }
};
// Its make returns null, which stands for a window that refuses to open although its module is
// registered.
struct Declines : Window {
    static std::unique_ptr<UIer> make(const Args&) { return nullptr; }
};
// Asks to be removed while it is still being constructed, so loadUILayer has to cope with a window
// that is over before it was ever shown.
struct ClosesItself : Window {
    ClosesItself() { removeUI(); }
};

struct Windows : testing::Test, Game {
    // This initializer runs after the Game base is built and before the constructor body, so the
    // main screen exists before the tables are installed.
    MainUI* main = Stage::scene()->make<MainUI>();

    Windows() {
        table("uiMap", kWindowMap);
        table("ui", kTables);
        removed.clear();
        main->initMainUI = true;
        define<Window>("test.A");
        define<Window>("test.B");
        define<Window>("test.Friends");
        define<Kinded<UIer::LT_DIALOG>>("test.Dialog");
        define<Kinded<UIer::LT_NORMAL_WITH_CHILD>>("test.Parent");
        define<Declines>("test.Declines");
        define<ClosesItself>("test.ClosesItself");
    }
    // Ends a guide that a test left running. The body of the destructor runs before the Game base
    // is torn down, so the game is still there for it.
    ~Windows() override { GuideManager::end(); }

    // Hides the inherited-style name on purpose of brevity: tests give only a type and a module
    // name, and detail::makeWindow<T> becomes the factory.
    template <class T> static void define(const char* module) { UIer::define(module, detail::makeWindow<T>); }

    // A finger on the middle of a control: it reaches what the player would reach.
    static void tap(Node& node) {
        // Positions are only valid after a layout pass. Without it a control that was just created
        // would be tapped at a stale place.
        Stage::layOut();
        const Vec2 at = node.toScreen({node.size().width / 2, node.size().height / 2});
        Stage::touch(Touch::Begin, at);
        Stage::touch(Touch::End, at);
    }
    static std::string textOf(Node& node, const char* label) { return node.find<Label>(label)->text(); }
    static std::string messageOf(SysDialogNewBox& dialog) {
        // The message is the first RichText among the children of PanelRichText; with none there
        // the result is an empty text.
        for (const auto& part : dialog.find("PanelRichText")->children())
            if (auto* text = dynamic_cast<RichText*>(part.get())) return text->plainText();
        return "";
    }
    std::vector<std::string> open() const {
        std::vector<std::string> names;
        // Cuts the five characters of "test.", so "test.Friends" becomes "Friends". A running
        // window with a name shorter than five characters would make substr throw.
        for (const auto& [name, window] : UIManager::getAllRunningUILayer()) names.push_back(name.substr(5));
        return names;
    }
};

}  // namespace

// --- The window manager

TEST_F(Windows, LinksOfTheTablesOpenWindowsOnTheirTabs) {
    // The target tab may stand under "tag" or "tab", and the link may be one object or an array.
    // For the array the check expects 901 with tab 3, its first entry. An id of 0 and an empty
    // array lead nowhere.
    struct {
        const char* link;
        bool leads;
        std::vector<int> tab;
    } cases[] = {
        {R"({"layerId": 901, "tag": [4, 2]})", true, {4, 2}},
        {R"([{"layerId": 901, "tab": [3], "dungBid": 0}, {"layerId": 902, "tab": []}])", true, {3}},
        {R"({"layerId": 901, "tag": []})", true, {}},
        {R"({"layerId": 0, "tag": []})", false, {}},
        {"[]", false, {}},
    };
    for (const auto& c : cases) {
        const Value link = Value::parseJson(c.link);
        EXPECT_EQ(GameLinkUtil::leadsAnywhere(link), c.leads) << c.link;
        GameLinkUtil::link(link);
        auto* window = static_cast<Window*>(UIManager::getRunningUILayer("test.A"));
        // The window must be there exactly when the link leads somewhere, so the check works in
        // both directions; the tab is compared only if there is a window.
        ASSERT_EQ(window != nullptr, c.leads) << c.link;
        if (window) { EXPECT_EQ(window->args.tag().tag, c.tab) << c.link; }
        UIManager::closeAllRunningUILayer();
    }
    // With every feature reported as closed, the first link, which opened a window above, must now
    // produce only a toast.
    Hooks::isFuncOpen.provide(*this, [](std::string_view, std::string_view) { return false; });
    GameLinkUtil::link(Value::parseJson(cases[0].link));
    EXPECT_FALSE(UIManager::getRunningUILayer("test.A")) << "it opens later";
    EXPECT_EQ(toast(), Language::get("common", 4));
}

TEST_F(Windows, TheMainScreenHidesBehindFullWindowsOnly) {
    // Each case is a script: "+901" opens a window and "-901" closes it. In "+904 +903 -904" the
    // full window goes and only the dialog is left, so the main screen shows again.
    struct {
        const char* steps;
        bool visible;
    } cases[] = {
        {"+901", false},
        {"+901 -901", true},
        {"+901 +902 -901", false},  // the other one still covers it
        {"+901 +902 -901 -902", true},
        {"+903", true},  // a dialog leaves it
        {"+901 +903 -903", false},
        {"+904 +903 -904", true},
        {"+901 +901", false},  // replaced by itself
        {"+905", true},  // declined to open
        {"+906", true},
        {"+901 +905", false},
    };
    for (const auto& [steps, visible] : cases) {
        for (const std::string& step : splitText(steps, ' ')) {
            // "+901" splits into the sign and the number 901. The same number serves for opening
            // and for looking up the running window.
            const int id = std::stoi(step.substr(1));
            if (step[0] == '+') UIManager::loadUILayer(id);
            else if (UIer* window = UIManager::getRunningUILayer(id)) window->close();
        }
        EXPECT_EQ(main->isScreenVisible(), visible) << steps;
        // Empties the stage so that no case inherits a cover from the one before, and checks that
        // the main screen returns from whatever state the script left.
        UIManager::closeAllRunningUILayer();
        EXPECT_TRUE(main->isScreenVisible()) << steps;
        // Go by the behaviour here and not by the name: isMainUI is false once no window is left.
        EXPECT_FALSE(UIManager::isMainUI()) << steps;
    }
    // The three are "+905", "+906" and the +905 in "+901 +905". A window that closes itself while
    // being built counts as not loaded, just like one that declines.
    EXPECT_EQ(logged("没有加载到"), 3) << "those that declined";

    UIManager::mainUiVisible(false);  // a story hides it
    UIManager::loadUILayer(903);
    EXPECT_FALSE(main->isScreenVisible()) << "a dialog does not bring it back";
}

TEST_F(Windows, OpensAWindowAnewWithItsArguments) {
    // Arguments are read by position: 7 is at index 0, the default of get, and the name is at
    // index 1.
    const Weak<UIer> first = UIManager::loadUILayer(901, 7, "悟空");
    ASSERT_TRUE(first);
    EXPECT_EQ(static_cast<Window*>(first.get())->args.get<int>(), 7);
    EXPECT_EQ(static_cast<Window*>(first.get())->args.get<std::string>(1), "悟空");
    EXPECT_EQ(first->layerName(), "test.A");
    // (200, 150) is the middle of a 400 by 300 window, so this checks that the manager centres it
    // on the stage.
    EXPECT_EQ(first->toScreen({200, 150}), Stage::center());

    // Opening the same id again replaces the running copy. The weak reference shows that the first
    // one is destroyed, and not merely hidden.
    UIer* second = UIManager::loadUILayer(901);
    EXPECT_FALSE(first);
    EXPECT_THAT(removed, IsEmpty());  // the old copy goes without its own closing
    EXPECT_EQ(UIManager::getRunningUILayer("test.A"), second);

    // Two ways to fail: 999 is not in the window map at all, while 914 is mapped to a module that
    // nobody registered. Both give null, and the window that was open stays open.
    EXPECT_EQ(UIManager::loadUILayer(999), nullptr);
    EXPECT_EQ(UIManager::loadUILayer(914), nullptr);
    EXPECT_EQ(logged("test.Missing"), 1);
    EXPECT_THAT(open(), ElementsAre("A"));
    EXPECT_FALSE(UIManager::closeRunningUILayer("test.B"));
}

TEST_F(Windows, NothingOfAClosedWindowRunsOn) {
    // The timer fires every 0.1 seconds, so a full second would allow about ten ticks. The count
    // must stay at 2, because the callback closes the window that owns the timer and later ticks
    // would use a dead pointer.
    int ticks = 0;
    UIer* window = UIManager::loadUILayer(901);
    TimerTool::add(*window, .1, [&](double) {
        if (++ticks == 2) window->close();  // in the middle of its own timer
    });
    run(1);
    EXPECT_EQ(ticks, 2);
    EXPECT_THAT(open(), IsEmpty());
}

TEST_F(Windows, ClosingAllSparesTheLastingOnesAndTheException) {
    // One of each sort is opened: two full windows, a dialog and 507, which is expected to outlast
    // a general closing without being named as the exception.
    for (int id : {901, 902, 903, 507}) UIManager::loadUILayer(id);
    const Weak<SysDialogNewBox> dialog = SysDialogNewBox::show({.msg = "？"}), second = SysDialogNewBox::show({.msg = "？"});
    BarrageManager::pushNewBarrage({{.str = "恭喜"}});
    // Counted when everything is up, so the later difference of 4 measures only what the closing
    // takes away.
    const size_t nodes = main->children().size();
    UIManager::closeAllRunningUILayer("test.B");
    EXPECT_THAT(open(), ElementsAre("B", "Friends"));
    EXPECT_THAT(removed, ElementsAre("test.A", "test.Dialog"));
    EXPECT_FALSE(dialog);
    EXPECT_TRUE(second);  // one dialog a time
    EXPECT_EQ(main->children().size(), nodes - 4);
    // B was spared and is a full window, so it goes on covering the main screen.
    EXPECT_FALSE(main->isScreenVisible());
}

TEST_F(Windows, APanelLiesOverItsWindowAndEndsWithIt) {
    // Answers whether a touch on the middle of a node really reaches that node or is caught by
    // something lying above it.
    const auto isTouched = [this](Node& node) {
        bool touched = false;
        node.onTap([&] { touched = true; });
        tap(node);
        // The handler above refers to a local variable that ends with this call. An empty handler
        // takes its place so that later touches do not write to it.
        node.onTap([] {});
        run(0.3);  // no double tap
        return touched;
    };
    UIer* window = UIManager::loadUILayer(901);
    // A page inside the window stands for the content from which a panel is opened.
    UIer* page = window->make<Window>();
    page->bind({});
    const Weak<Node> panel = UIManager::addPanel(*page, std::make_unique<Window>());
    // The second panel is requested from the first one, yet it must hang on the window itself. As
    // a child of the first panel it would vanish when that one closes.
    const Weak<Node> further = UIManager::addPanel(static_cast<UIer&>(*panel), std::make_unique<Window>());
    EXPECT_EQ(further->parent(), window) << "the former panel may close";
    EXPECT_TRUE(isTouched(*further));
    // The page sits under both panels, so a touch on its middle must not get through to it.
    EXPECT_FALSE(isTouched(*page));
    EXPECT_TRUE(isTouched(*UIManager::loadUILayer(903))) << "what opens later lies over both";
    window->close();
    EXPECT_FALSE(panel || further);
}

TEST_F(Windows, NoLineOfABarrageOutlivesItsEnd) {
    // The count before the first line is the reference. The second text comes a second later,
    // while the barrage is already running, and clearing must still bring the count back to this
    // value.
    const size_t nodes = main->children().size();
    for (const char* text : {"恭喜", "再次恭喜"}) {
        BarrageManager::pushNewBarrage({{.str = text}});
        run(1);
    }
    BarrageManager::clearCurrBarrage();
    EXPECT_EQ(main->children().size(), nodes);
}

TEST_F(Windows, PlainLinesOfABarrageLeaveTheKeptLanesFree) {
    // Forty wide characters make a line so long that it still occupies its lane after seven
    // seconds. The loop is needed because each character takes several bytes.
    std::string words;
    for (int i = 0; i < 40; ++i) words += "喜";
    // Five lines are pushed but three are expected on screen, so plain lines do not take up every
    // lane.
    BarrageManager::pushNewBarrage(std::vector(5, BarrageManager::Line{.str = words}));
    const Node& barrage = *main->children().back();
    run(7);  // none has left its lane
    EXPECT_EQ(barrage.children().size(), 3u);
    // The entry keyed with 4 gets its place at once although the plain lines still fill theirs,
    // which raises the count from 3 to 4.
    BarrageManager::pushNewBarrage({{4, {{.str = words}}}}, 300);
    run();
    EXPECT_EQ(barrage.children().size(), 4u);
    BarrageManager::clearCurrBarrage();
}

TEST_F(Windows, AGuideDecidesWhatOpensAndHearsOfIt) {
    Owner guide;
    int ends = 0;
    EventManager::on(guide, EVENT_GUIDE_END, [&] { ++ends; });
    // The predicate is asked with the window's id: 901 is refused with null and 902 is let
    // through. Once the guide has ended, 901 opens again.
    GuideManager::start(guide, {.canShow = [](int uiId) { return uiId == 902; }});
    EXPECT_EQ(UIManager::loadUILayer(901), nullptr);
    EXPECT_NE(UIManager::loadUILayer(902), nullptr);
    GuideManager::end();
    EXPECT_EQ(ends, 1);
    EXPECT_NE(UIManager::loadUILayer(901), nullptr);
}

TEST_F(Windows, TellsFeaturesOfOpeningAndClosing) {
    // One object plays both services and registers itself in its constructor. Both write into the
    // same string, so the order between the two services can be checked as well.
    struct Features : UnlockService, QuickTipService {
        Features() { UnlockService::provide(), QuickTipService::provide(); }
        void checkNewFuncByName(std::string_view module) override { told += "lock " + std::string(module) + "; "; }
        // Looks at the manager during the call. The expected "closed; " proves that the window has
        // already left the running ones when the feature is told.
        void checkNewFunction() override { told += UIManager::isMainUI() ? "closed, more open; " : "closed; "; }
        void checkOpenUI(int uiId) override { told += "tips " + std::to_string(uiId) + "; "; }
        std::string told;
    } features;
    UIManager::loadUILayer(901)->close();
    EXPECT_EQ(features.told, "lock test.A; tips 901; closed; ");
}

// --- Dialogs

TEST_F(Windows, AnEventBringsToEachHandlerOnlyWhatItTakes) {
    // A payload type local to this test, so that one handler matches the event, one expects
    // another type and one takes nothing.
    struct Bought {
        int id;
    };
    Owner owner;
    std::string heard;
    EventManager::on(owner, EVENT_NETWORK_SHOP, [&](const Bought& d) { heard += std::to_string(d.id); });
    EventManager::on(owner, EVENT_NETWORK_SHOP, [&](int) { heard += "?"; });
    EventManager::on(owner, EVENT_NETWORK_SHOP, [&] { heard += "."; });
    // The matching handler adds "3" and the one without a parameter adds ".". The int handler is
    // skipped and leaves one log entry.
    EventManager::dispatch(EVENT_NETWORK_SHOP, Bought{3});
    EXPECT_EQ(heard, "3.");
    EXPECT_EQ(logged("EVENT_NETWORK_SHOP brings"), 1);
    // Without a payload both handlers that want one are skipped, which makes two entries; the bare
    // handler still runs, giving "3..".
    EventManager::dispatch(EVENT_NETWORK_SHOP);
    EXPECT_EQ(heard, "3..");
    EXPECT_EQ(logged("EVENT_NETWORK_SHOP brings nothing"), 2);
}

TEST_F(Windows, DialogsFillPlaceholdersOnceAndAsPlainText) {
    // Each case fills notice 3. With "pa2" and "pa1" as values the result is "pa2 pa1", so
    // inserted text is not searched again. With ten values pa10 becomes the tenth, while pa11
    // stays as it is and does not turn into the first value followed by 1. Tags in a value appear
    // literally.
    struct {
        std::vector<std::string> params;
        const char* text;
    } cases[] = {
        {{"<b>悟空</b>", "八戒"}, "<b>悟空</b> 八戒 pa10 pa11 spa pa"},
        {{"pa2", "pa1"}, "pa2 pa1 pa10 pa11 spa pa"},
        {{"1", "2", "3", "4", "5", "6", "7", "8", "9", "十"}, "1 2 十 pa11 spa pa"},
        {{}, "pa1 pa2 pa10 pa11 spa pa"},
    };
    for (const auto& [params, text] : cases) EXPECT_EQ(messageOf(*SysDialogNewBox::show({.msgId = 3, .params = params})), text);
}

TEST_F(Windows, ADialogConfirmsItselfAfterItsCountdown) {
    int confirmed = 0;
    const Weak<SysDialogNewBox> dialog = SysDialogNewBox::show({.msgId = 1, .callback = [&] { ++confirmed; }});
    // The label counts from 5 down to 1, one step per simulated second, and the callback must stay
    // silent until the last second has passed.
    for (int left = 5; left > 0; --left) {
        EXPECT_EQ(textOf(*dialog->find("ButtonYes"), "TextDesc"), "前往(" + std::to_string(left) + ")");
        EXPECT_EQ(confirmed, 0);
        run(1);
    }
    EXPECT_EQ(confirmed, 1);
    EXPECT_FALSE(dialog);
    // More time after the end shows that the countdown does not confirm a second time.
    run(2);
    EXPECT_EQ(confirmed, 1);
}

TEST_F(Windows, ANoticeIsMutedOnlyByATickThatWasConfirmed) {
    // Counted through the whole test. The button for no adds one refusal, the close button adds
    // none, and a muted notice still adds a confirmation.
    int confirmed = 0, refused = 0;
    // The parameter presets the tick. By default it is set, so the refusal and the closing below
    // happen with a ticked box and must not mute the notice.
    const auto ask = [&](bool selected = true) {
        return SysDialogNewBox::show(
            {.msgId = 2, .params = {"20"}, .callback = [&] { ++confirmed; }, .callbackCancel = [&] { ++refused; }, .selected = selected});
    };
    tap(*ask()->find("ButtonNo"));
    tap(*ask()->find("ButtonClose"));
    // Confirmed without a tick: the callback runs, but the next request must still bring a dialog.
    tap(*ask(false)->find("ButtonYes"));
    EXPECT_EQ(confirmed, 1);
    EXPECT_EQ(refused, 1);
    SysDialogNewBox* dialog = ask(false);
    ASSERT_NE(dialog, nullptr);
    tap(*dialog->find("CheckBoxTips"));
    run(0.2);
    tap(*dialog->find("ButtonYes"));
    // Two confirmations came from taps on yes. The third comes from this call, which shows nothing
    // because the tick was set when yes was tapped.
    EXPECT_EQ(ask(), nullptr);  // and confirms at once
    EXPECT_EQ(confirmed, 3);
    // The muting lasts for one session; after a restart the same notice is shown again.
    Session::restart();
    EXPECT_NE(ask(), nullptr);
}

TEST_F(Windows, ADialogMakesRoomForPicturesThatComeLate) {
    // Enlarging the box by hand imitates a picture that arrives after the dialog was laid out.
    Node* tick = SysDialogNewBox::show({.msgId = 2, .params = {"20"}})->find("CheckBoxTips");
    tick->setSize(70, 70);
    // The text is the last child beside the box. It must begin at or beyond the right edge of the
    // box, or the two would overlap.
    const Node& words = *tick->parent()->children().back();
    EXPECT_GE(words.box().x, tick->box().x + tick->box().width);
}

TEST_F(Windows, WhileAGuideRunsOnlyTheEndOfTheGameIsTold) {
    Owner guide;
    int ended = 0, confirmed = 0;
    GuideManager::start(guide, {.ended = [&] { ++ended; }});
    // An ordinary dialog is dropped while a guide runs: no window, no callback, and the guide goes
    // on.
    EXPECT_EQ(SysDialogNewBox::show({.msg = "？", .callback = [&] { ++confirmed; }}), nullptr);
    EXPECT_EQ(ended + confirmed, 0);
    // With ends set the dialog breaks through. The guide is ended first, its ended handler runs
    // once, and the dialog survives the general closing below.
    SysDialogNewBox* kicked = SysDialogNewBox::show({.msg = "您的账号在别处登录", .callback = [&] { ++confirmed; }, .ends = true});
    ASSERT_NE(kicked, nullptr);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(GuideManager::isGuideStart());
    UIManager::closeAllRunningUILayer();  // as at a change of scenes: the player must still read it
    tap(*kicked->find("ButtonOnlyYes"));
    EXPECT_EQ(confirmed, 1);
}

TEST_F(Windows, ACallbackMayCloseOrReplaceItsDialog) {
    // Both references are declared ahead of the dialogs, because the callback reaches them through
    // its captures when the button is tapped.
    Weak<SysDialogNewBox> first, second;
    // The callback closes the dialog that holds it and then goes on using its captures, so it has
    // to stay alive until it returns.
    first = SysDialogNewBox::show({.msg = "一", .type = 2, .callback = [&] {
                                       first->close();
                                       second = SysDialogNewBox::show({.msg = "二"});
                                   }});
    tap(*first->find("ButtonYes"));
    run(.1);
    EXPECT_FALSE(first);
    ASSERT_TRUE(second);

    run(0.2);
    // With notCloseSelf a tap on yes leaves the dialog open. Clearing that state later makes the
    // same button close it.
    const Weak<SysDialogNewBox> stays = SysDialogNewBox::show({.msg = "三", .type = 2, .notCloseSelf = true});
    tap(*stays->find("ButtonYes"));
    ASSERT_TRUE(stays);
    stays->setCloseState(false);
    tap(*stays->find("ButtonYes"));
    EXPECT_FALSE(stays);
}

// --- Tabbed windows

namespace {

// Finds its window in the constructor, so a page must already be attached to its host while it is
// being built. The zero margins make it fill the panel it lies in.
struct Page : UIer {
    explicit Page(const Args& args) : args(args), host_(host<BaseWindow>()) { bind({.left = 0, .right = 0, .top = 0, .bottom = 0}); }
    void shownAgain() override { ++again; }
    Args args;
    BaseWindow* host_;  // reached from the constructor
    // Counts only returns to a page that was kept; the first showing does not add to it.
    int again = 0;
};

// A tabbed window whose table row and tab filter can be chosen by the test. It lifts members of
// BaseWindow into public view, so the checks can read the selection and the pages directly.
struct Tabs : BaseWindow {
    explicit Tabs(const Args& args, int id = 910, Filter filter = nullptr) : BaseWindow(id, args, std::move(filter)) {
        // Maps the tab number to the module of its page. Tab 2 is itself a tabbed window, which
        // gives the tests two levels.
        navList = {{1, "test.Page"}, {2, "test.Inner"}, {3, "test.Page"}};
    }
    // Null if that tab holds no page yet or one of another type, so a test can check the kind and
    // the presence in one go.
    template <class T = UIer> T* page(int tab) { return dynamic_cast<T*>(layers[tab].get()); }
    using BaseWindow::curLogicIndex, BaseWindow::curUIIndex, BaseWindow::layers, BaseWindow::tabBtns;
};
struct Inner : Tabs {
    // Replaces the nested entry by a plain page. Otherwise tab 2 of the inner window would build
    // another inner window.
    explicit Inner(const Args& args) : Tabs(args, 911) { navList[2] = "test.Page"; }
};

}  // namespace

TEST_F(Windows, SelectsTheWantedTabOrTheFirstOpenOne) {
    define<Page>("test.Page");
    define<Inner>("test.Inner");
    // clang-format off
    struct { int uiId, wanted; std::string shown, locked; int tab, position; } cases[] = {
        {910, 3, "123", "", 3, 3},
        {910, 3, "13", "", 3, 2},
        {910, 2, "13", "", 1, 1},  // has no button
        {910, 3, "123", "13", 2, 2},  // locked
        {910, 9, "123", "", 1, 1},
        {910, 1, "123", "123", -1, -1},  // nothing to select
        {912, 7, "", "2", 2, 1},  // without buttons: always the first
        {913, 1, "", "", -1, -1},
        {914, 1, "", "", -1, -1},  // has no row in the table
    };
    // clang-format on
    for (const auto& c : cases) {
        // Provided anew in each pass, because it refers to the case of that pass. The last
        // character of the button's name is taken as the tab number and looked up among the locked
        // ones.
        Hooks::isFuncOpen.provide(
            *this, [&](std::string_view, std::string_view button) { return c.locked.find(button.back()) == std::string::npos; });
        // The filter turns the tab number into a digit and shows the tab if the digit occurs in
        // the case's text. With "13" tab 2 gets no button, so wanting it falls back to tab 1, and
        // tab 3 is at position 2.
        UIer::define("test.Tabs", [&](const Args& args) {
            return std::make_unique<Tabs>(
                args, c.uiId, [&](int tab) { return c.shown.find(static_cast<char>('0' + tab)) != std::string::npos; });
        });
        // Created without the manager, so the window lives only as long as this variable and
        // nothing has to be closed between the cases.
        const auto made = UIer::create("test.Tabs", Args(Tag{c.wanted}));
        const auto* window = static_cast<Tabs*>(made.get());
        const std::string what = std::to_string(c.uiId) + " tab " + std::to_string(c.wanted) + " of " + c.shown;
        EXPECT_EQ(window->curLogicIndex, c.tab) << what;
        EXPECT_EQ(window->curUIIndex, c.position) << what;
        // The right arrow shows only while a tab remains beyond the selected one: at position 2 of
        // "123" it is visible, at 3 it is not, and with nothing selected it is hidden.
        EXPECT_EQ(window->find("btn_youjiantou")->isVisible(), c.position > 0 && c.position < static_cast<int>(c.shown.size())) << what;
    }
}

TEST_F(Windows, PagesAreKeptAndKnowTheirWindow) {
    define<Page>("test.Page");
    define<Inner>("test.Inner");
    define<Tabs>("test.Tabs");
    // The tag names one tab per level: 2 selects the inner window and 3 is handed on to it. The 42
    // travels along and is found at index 1, behind the tag.
    auto* window = static_cast<Tabs*>(UIManager::loadUILayer(910, Tag{2, 3}, 42));
    ASSERT_NE(window, nullptr);
    auto* inner = window->page<Inner>(2);
    ASSERT_NE(inner, nullptr);
    EXPECT_EQ(inner->curLogicIndex, 3);  // the tag goes on, level by level
    EXPECT_EQ(inner->page<Page>(3)->args.get<int>(1), 42);
    EXPECT_EQ(inner->page<Page>(3)->host_, inner);
    EXPECT_EQ(inner->size(), window->find("PanelPage")->size());

    tap(*window->tabBtns[0]);
    EXPECT_FALSE(inner->isVisible());
    // Kept as a plain pointer for comparison: going to tab 2 and back by the left arrow must yield
    // this very page, told once that it is shown again.
    Page* page = window->page<Page>(1);
    tap(*window->tabBtns[1]);
    tap(*window->find("btn_zuojiantou"));
    EXPECT_EQ(window->page<Page>(1), page);
    EXPECT_EQ(page->again, 1);
    EXPECT_EQ(window->curUIIndex, 1);

    // The event carries the id of the window it is meant for. With 303 the selection stays on tab
    // 1; with 910 it moves to tab 3.
    EventManager::dispatch(EVENT_UI_CALLBACK, {.index = 3, .ui = 303});
    EXPECT_EQ(window->curLogicIndex, 1);
    EventManager::dispatch(EVENT_UI_CALLBACK, {.index = 3, .ui = 910});
    EXPECT_EQ(window->curLogicIndex, 3);

    const Weak<Page> dropped = page;
    // A new filter throws the built pages away and selects tab 1 afresh, so page must not be used
    // from here on. The weak reference proves that the old one is gone.
    window->setFilterMap(nullptr, 1);
    EXPECT_FALSE(dropped);
    EXPECT_NE(window->page<Page>(1), nullptr);
    tap(*window->find("ButtonClose"));
    EXPECT_THAT(open(), IsEmpty());  // the inner window went with it
}

TEST_F(Windows, ChatLinesPassThroughTheFrameForThreeSeconds) {
    define<Page>("test.Page");
    // Placed straight on the scene, as the chat line belongs to the window's frame and needs no
    // manager.
    auto* window = Stage::scene()->make<Tabs>(Args());
    Node* line = window->find("dixian");
    EventManager::dispatch(EVENT_CHAT_BASEWINDOW, ChatLine{99, "别的频道"});
    EXPECT_FALSE(line->isVisible());
    EventManager::dispatch(EVENT_CHAT_BASEWINDOW, ChatLine{1, "世界"});
    EXPECT_TRUE(line->isVisible());
    // The second line arrives while the first is still showing. It takes the place of the first,
    // hence the single child.
    run(2);
    EventManager::dispatch(EVENT_CHAT_BASEWINDOW, ChatLine{2, "号角"});
    EXPECT_EQ(line->children().size(), 1u);
    // The height with a short text. A long line makes the strip grow to hold its rows, and the
    // next short one must bring it back to this value.
    const float least = line->size().height;
    EventManager::dispatch(EVENT_CHAT_BASEWINDOW, ChatLine{1, std::string(100, 'M')});
    EXPECT_GE(line->size().height, line->children()[0]->size().height) << "all of its rows";
    EventManager::dispatch(EVENT_CHAT_BASEWINDOW, ChatLine{2, "号角"});
    EXPECT_EQ(line->size().height, least);
    // Time counts from the last line and not from the first: 3.5 seconds after it the strip is
    // still there, and at 4.1 it has gone.
    run(3.5);
    EXPECT_TRUE(line->isVisible());
    run(.6);
    EXPECT_FALSE(line->isVisible());
}

// --- The two-level list

namespace {

struct Kind {
    std::string name;
    std::vector<std::string> group;
};

// Builds a list in a panel of 300 by 400 and writes each callback into one string: a name for a
// selection, "( " for opening and ") " for closing. The callbacks hold a pointer to this object,
// so the list must not fire after it has ended.
struct Groups {
    Groups(Node& scene, const char* direction = "vertical") {
        const std::string text = fill(R"({"Panel": "Target", "size": [300, 400], "children": [
            {"List": "listview", "direction": "%s", "fill": 0}, {"Button": "btnGroup", "picture": "a", "size": [280, 50]},
            {"Button": "btnGroupChild", "picture": "b", "size": [260, 40]}, {"Panel": "panelGroup", "size": [280, 10]}]})",
            direction);
        target = scene.add(Layout::build(Value::parseJson(text), Stage::size()));
        list = target->make<GroupList<Kind>>(*target);
        list->groupSelected = [this](Node&, const Kind& kind) { told += kind.name + " "; };
        // A child row without a positive tag leaves a "?", so a missing row number shows up in the
        // compared text.
        list->childSelected = [this](Node& row, const std::string& name) { told += name + (row.tag() > 0 ? " " : "?"); };
        list->groupOpened = [this](Node&, const Kind&) { told += "( "; };
        list->groupClosed = [this](Node&, const Kind&) { told += ") "; };
    }
    // Hands over what was told and empties it, so each check sees only what happened since the
    // last one.
    std::string take() { return std::exchange(told, ""); }
    // kinds(3, 2) gives A with A1 and A2, then B and C likewise. Names are single letters, so up
    // to 26 groups stay readable.
    static std::vector<Kind> kinds(int groups, int children) {
        std::vector<Kind> all;
        for (int g = 1; g <= groups; ++g) {
            all.push_back({std::string(1, static_cast<char>('A' + g - 1)), {}});
            for (int c = 1; c <= children; ++c) all.back().group.push_back(all.back().name + std::to_string(c));
        }
        return all;
    }
    Node* target;
    GroupList<Kind>* list;
    std::string told;
};

}  // namespace

TEST_F(Windows, GroupListsOpenOneGroupAtATime) {
    Groups groups(*Stage::scene());
    // Three groups with two children each, and a fourth without any, which can still be opened.
    auto kinds = Groups::kinds(3, 2);
    kinds.push_back({"空", {}});
    groups.list->init(kinds);
    tap(*groups.list->groupRow(1));
    EXPECT_EQ(groups.take(), "A ( ");
    run(.5);
    tap(*groups.list->childRow(2));
    tap(*groups.list->childRow(2));  // the same again: told once
    EXPECT_EQ(groups.take(), "A2 ");
    groups.list->childClickRepeat = true;
    tap(*groups.list->childRow(2));
    EXPECT_EQ(groups.take(), "A2 ");
    // A is open, so the text shows the order: B is selected, A closes, B opens. A second tap on B
    // closes it, and the current index falls back to 0.
    tap(*groups.list->groupRow(2));
    EXPECT_EQ(groups.take(), "B ) ( ");
    run(.5);
    tap(*groups.list->groupRow(2));
    EXPECT_EQ(groups.take(), "B ) ");
    EXPECT_EQ(groups.list->curGroupIndex(), 0);
    groups.list->chooseGroupAndChild(4);
    EXPECT_EQ(groups.take(), "空 ( ");
    // There is no group 9, so nothing is told and nothing opens.
    groups.list->chooseGroupAndChild(9, 1);
    EXPECT_EQ(groups.take(), "");
    // With the second argument set, opening a group also selects its first child, hence the C1
    // without a further tap.
    groups.list->init(kinds, true);
    tap(*groups.list->groupRow(3));
    EXPECT_EQ(groups.take(), "C ( C1 ");
}

TEST_F(Windows, ADragOnAGroupListOpensNothing) {
    Groups groups(*Stage::scene());
    groups.list->init(Groups::kinds(20, 2));
    Stage::layOut();
    // (140, 25) is the middle of a row of 280 by 50. The finger then moves down 40 in steps of 5,
    // so lifting it must not count as a tap.
    const Vec2 at = groups.list->groupRow(3)->toScreen({140, 25});
    Stage::touch(Touch::Begin, at);
    for (float moved = 5; moved <= 40; moved += 5) Stage::touch(Touch::Move, at + Vec2{0, moved});
    Stage::touch(Touch::End, at + Vec2{0, 40});
    EXPECT_EQ(groups.take(), "");
}

TEST_F(Windows, LargeGroupsAreFilledAroundTheChosenChild) {
    for (const char* direction : {"vertical", "horizontal"}) {
        Groups groups(*Stage::scene(), direction);
        groups.list->init(Groups::kinds(3, 100), true);
        // The list selects first children by itself here, but an explicit child takes precedence:
        // B60 is told and B1 is not.
        groups.list->chooseGroupAndChild(2, 60);
        EXPECT_EQ(groups.take(), "B ( B60 ") << direction;
        // Rows are built around the chosen child first. In the vertical list ten rows of 40 fill
        // the height of 400, so at most 13 of the 100 may exist right away; the rest follow within
        // 0.3 seconds.
        int made = 0;
        for (int child = 1; child <= 100; ++child) made += groups.list->childRow(child) != nullptr;
        EXPECT_LE(made, 13);
        run(.3);
        for (int child = 1; child <= 100; ++child) ASSERT_NE(groups.list->childRow(child), nullptr) << child;
        EXPECT_EQ(groups.take(), "") << direction;  // the first child came later, and is not chosen
        const bool down = direction[0] == 'v';
        const Node& row = *groups.list->childRow(60);
        // The later rows must not shift the chosen one. In the vertical list its lower edge ends
        // at 400, the bottom of the list; in the horizontal one its left edge is at 0.
        const Vec2 corner = row.convert({0, down ? row.size().height : 0}, *groups.target);
        EXPECT_NEAR(down ? corner.y : corner.x, down ? 400 : 0, 1) << direction;
        // The scene owns the panel, while its callbacks point into groups, which ends with this
        // pass. The panel is therefore taken away first.
        groups.target->removeFromParent();
    }
}

TEST_F(Windows, ARefreshedGroupListStaysWhereItWas) {
    Groups groups(*Stage::scene());
    auto* view = groups.target->find<ListView>("listview");
    groups.list->init(Groups::kinds(12, 10));
    groups.list->chooseGroupAndChild(2, 3);
    run(1);
    // Moves away from the chosen child, so the check can tell a kept scroll position from a jump
    // back to the selection.
    groups.list->jumpToPercent(40);
    groups.take();
    // The same data again: group and child are selected anew and told again, yet the list stays at
    // 40 percent.
    groups.list->refreshData(Groups::kinds(12, 10));
    EXPECT_EQ(groups.take(), "B ( B3 ");
    EXPECT_NEAR(view->percent(), 40, .5);
    groups.list->refreshData(Groups::kinds(2, 0));  // fits as a whole, and has other groups
    EXPECT_EQ(groups.take(), "");
    EXPECT_EQ(view->percent(), 0);

    // A handler that brings new data while it is told of the old.
    groups.list->groupSelected = [&](Node&, const Kind& kind) {
        // The handler replaces the data in the middle of a selection. Only "E" is told, so the
        // opening and the child of the old data are dropped, and the new data has no second group.
        groups.list->init(Groups::kinds(1, 1));
        groups.told += kind.name;
    };
    groups.list->init(Groups::kinds(5, 5));
    groups.list->chooseGroupAndChild(5, 5);
    EXPECT_EQ(groups.take(), "E");
    EXPECT_EQ(groups.list->groupRow(2), nullptr);
}

// --- The player menu

TEST_F(Windows, ThePlayerMenuListsWhatTheRelationAllows) {
    using R = PlayerActions::Relation;
    // The first two cases differ only in the team: without one the list has 7, with team 5 it has
    // 8 instead. A fixed list ignores the relation and keeps its own order; {7, 2, 99, 18} loses
    // only the unknown 99.
    struct {
        const char* who;
        R relation;
        int64_t team;
        std::vector<int> fixed;
        bool friendsOpen;
        std::vector<int> listed;
    } cases[] = {
        {"a stranger", {}, 0, {}, false, {2, 4, 5, 7, 12, 19}},
        {"a stranger in a team", {}, 5, {}, false, {2, 4, 5, 8, 12, 19}},
        {"the own role", {.isSelf = true, .isTeamCreated = true}, 5, {}, false, {14}},
        {"a friend", {.isFriend = true}, 0, {}, false, {1, 2, 5, 6, 7, 12, 19, 20}},
        {"a friend, from the friends window", {.isFriend = true}, 0, {}, true, {2, 5, 6, 7, 12, 19, 20}},
        {"a black-listed friend", {.isFriend = true, .isBlack = true}, 0, {}, false, {2, 5, 13, 19, 20}},
        {"a teammate", {.isTeamCreated = true, .isTeammate = true}, 5, {}, false, {2, 4, 5, 12, 19}},
        {"a teammate, to the leader", {.isTeamCreated = true, .isTeamLeader = true, .isTeammate = true}, 5, {}, false,
            {2, 4, 5, 9, 10, 12, 19}},
        {"a black-listed teammate, to the leader", {.isBlack = true, .isTeamCreated = true, .isTeamLeader = true, .isTeammate = true}, 5,
            {}, false, {2, 5, 13, 19}},
        {"a fixed list", {.isSelf = true}, 0, {7, 2, 99, 18}, true, {7, 2, 18}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(PlayerActions::listed({.rid = 1, .team_id = c.team}, c.relation, c.fixed, c.friendsOpen), c.listed) << c.who;
}

TEST_F(Windows, ThePlayerMenuWaitsForTheTeamAndClosesWithItsChoice) {
    // A fake service that keeps the continuation instead of calling it, so the test decides when
    // the answer about the team arrives.
    struct Team : TeamService {
        Team() { provide(); }
        bool isTeammate(int64_t, const std::string&) const override { return false; }
        void askTeam(const Owner&, int64_t, const std::string&, std::function<void(int64_t)> then) override { answer = std::move(then); }
        std::function<void(int64_t)> answer;
    } team;
    Owner feature;
    std::string told;
    // Gives four actions a handler and leaves the chat without one, so its row must be missing
    // although it is asked for below. Each handler records its index and the player's team.
    for (auto index : {PlayerActions::check_info, PlayerActions::invite_team, PlayerActions::apply_team, PlayerActions::appoint})
        PlayerActions::define(feature, index,
            [&told, index](const OtherPlayer& player) { told += std::to_string(index) + " " + std::to_string(player.team_id) + "; "; });
    const auto rows = [](PlayerMenu& menu) {
        std::vector<int> tags;
        for (Node* row : menu.find<ListView>("ListView_1")->items()) tags.push_back(row->tag());
        return tags;
    };
    // Opened near the upper right corner, where the menu has to shift to stay on the screen. Until
    // the team is known, the two team rows are held back.
    const Weak<PlayerMenu> menu = PlayerMenu::show(
        {.rid = 1}, {1270, 5}, 0, {PlayerActions::apply_team, PlayerActions::invite_team, PlayerActions::appoint, PlayerActions::chat});
    EXPECT_THAT(rows(*menu), ElementsAre(15));  // the chat has no feature yet
    // The answer adds the rows in the order in which they were requested, 8 before 7, and the team
    // number reaches the handlers, as "15 8" shows.
    team.answer(8);
    EXPECT_THAT(rows(*menu), ElementsAre(8, 7, 15));
    Stage::draw();
    EXPECT_THAT(checkLayout(*Stage::scene()), IsEmpty());  // and it stays on the screen
    // The third row is action 15, which leaves the menu open; action 8 in the first row closes it.
    tap(*menu->find<ListView>("ListView_1")->item(2));
    ASSERT_TRUE(menu);
    tap(*menu->find<ListView>("ListView_1")->item(0));
    EXPECT_FALSE(menu);
    EXPECT_EQ(told, "15 8; 8 8; ");

    bool closed = false;
    const Weak<PlayerMenu> second = PlayerMenu::show({.rid = 1}, {300, 300});
    second->setCloseCallBack([&] { closed = true; });
    // A touch far from the menu closes it and runs the close callback.
    Stage::touch(Touch::Begin, {1000, 600});
    Stage::touch(Touch::End, {1000, 600});
    EXPECT_TRUE(closed);
    EXPECT_FALSE(second);
}

// --- What shows over everything

TEST_F(Windows, ToastsQueueWhenManyCome) {
    // The test supplies its own layer and watches the node that addToScene puts into it.
    Node* layer = Stage::scene()->make<Node>(Stage::size());
    Message::addToScene(*layer, 1);
    Node* toasts = layer->children()[0].get();
    for (int i = 0; i < 10; ++i) Message::showMsg("第" + std::to_string(i));
    EXPECT_EQ(Message::last(), "第9");
    size_t most = 0;
    // A hundred steps of 0.05 make five seconds, with the highest number of toasts noted on the
    // way. Ten messages never show more than 4 at once, and all are gone at the end.
    for (int i = 0; i < 100; ++i) run(.05), most = std::max(most, toasts->children().size());
    EXPECT_EQ(most, 4u);
    EXPECT_EQ(toasts->children().size(), 0u);
    Message::showMsg("一");
    Message::showMsg("二");
    // Two messages were sent but only one toast may be found afterwards, so the reset discards
    // what is still waiting.
    Message::resetList();
    run(.6);
    EXPECT_EQ(toasts->children().size(), 1u);
}

// Where one taps next, nothing lies in the way.
TEST(Toasts, LeaveTheButtonsOfAWindowFree) {
    Game game;
    game.enter(360);
    UIManager::loadUILayer(305);
    Message::addToScene(*GetMainUI(), 350);
    const Node& layer = *GetMainUI()->children().back();
    Message::showMsg("元宝不足");
    game.run(.5);
    const Node& toast = *layer.children()[0];
    // Probes five points across the toast at half its height. What a touch would hit there must
    // not be a button, since the toast would be covering it.
    for (float part : {.05f, .25f, .5f, .75f, .95f})
        EXPECT_FALSE(dynamic_cast<Button*>(Stage::hit(toast.toScreen({toast.size().width * part, toast.size().height / 2})))) << part;
}

TEST_F(Windows, EverythingFitsIntoTheCommonPanels) {
    define<Page>("test.Page");
    // Read separately because the loops below need the ids of the shipped rows, not of the small
    // tables that the fixture installed.
    const Value shipped = Value::parseJson(*Files::read(SOURCE_DIR "/res/config/ui.json"));
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    reloadConfig();
    // Shows a panel for half a second, draws it, checks the layout and removes it, so each panel
    // is judged alone. The label tells which one failed.
    const auto check = [&](const std::string& what, std::unique_ptr<Node> panel) {
        Node* added = UIManager::addTipLayer(std::move(panel));
        run(.5);
        Stage::draw();
        EXPECT_THAT(checkLayout(*added), IsEmpty()) << what;
        added->removeFromParent();
    };
    // Rows of uiType 6 are skipped; in the small table that is the type of the window lying inside
    // another.
    for (const auto& [id, row] : shipped["popup"].entries())
        if (row["uiType"].toInt() != 6) {
            UIer::define("test.Tabs", [&](const Args& args) { return std::make_unique<Tabs>(args, std::stoi(id)); });
            check("window " + id, UIer::create("test.Tabs"));
        }
    for (const auto& [id, row] : shipped["notice"].entries()) {
        // Three parameters of realistic length stand in for the placeholders, since a long name
        // can break a layout that fits an empty text. The dialog is detached from where show put
        // it, so that check can own it.
        SysDialogNewBox* dialog = SysDialogNewBox::show({.msgId = std::stoi(id), .params = {"齐天大圣孙悟空", "100000", "100"}});
        check("notice " + id, dialog->detach());
    }
    check("rules", UIer::create("DungRuleTips", Args(31601)));
    for (int page : {1, 2, 3}) check("pictures", UIer::create("guide.GuidePicture", Args(page)));
    check("notices", UIer::create("notice.Notice", Args("第一行\n第二行")));
    check("warning", WarningUI::show("登录服务器失败,请确认后重连!")->detach());
    EXPECT_EQ(logged(""), 0);
}
