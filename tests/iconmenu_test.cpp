// The icon menu, the small notices and the special broadcasts of the main screen.
#include <set>

#include "core/config/GameConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/message/Message.h"
#include "core/pop/GuideManager.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainEvents.h"
#include "core/pop/MainUI.h"
#include "core/pop/SmallIcons.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/start/SpecialNoticeManager.h"
#include "openserver.pb.h"
#include "practice/events/OpenDays.h"
#include "tests/Tabs.h"

using namespace GameConfig;

namespace {

struct Icons : testing::Test, Game {
    Icons() {
        // These windows are replaced by bare ones that only note their number and the first value
        // of the tag, so a tap on an icon can be checked without building the real window. The
        // number is captured by copy, as the loop variable is gone when a window opens.
        for (int uiId : {25, 28, 58, 68, 70, 303, 346, 404, 424, 430, 490, 516, 520, 522})
            UIer::define(UIManager::moduleOf(uiId), [this, uiId](const Args& args) {
                opened.push_back({uiId, args.tag().first()});
                return std::make_unique<UIer>();
            });
    }
    IconMenu& menu() { return *IconMenu::get(); }
    // EXPECT_TRUE does not stop a test, so a missing icon is reported by its name and a shared
    // empty node is returned, which lets the rest of the test go on without a null pointer.
    Node& icon(const char* name) {
        Node* found = menu().getIconByName(name);
        EXPECT_TRUE(found) << name;
        static Node none;
        return found ? *found : none;
    }
    bool has(const char* name) { return menu().getIconByName(name); }
    bool isRed(const char* name) { return GM::hasRedPoint(menu().getIconByName(name)); }
    // The run after the dispatch gives the menu a turn to pass the dot on to its icons and arrows.
    void raise(int id, bool state) {
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, MainUIRedTips{id, state});
        run();
    }
    // In the node's own coordinates; they must go through toScreen before two nodes can be
    // compared.
    static Vec2 middleOf(const Node& node) { return {node.size().width / 2, node.size().height / 2}; }
    // Window and page in the order of opening, so back() is the latest.
    std::vector<std::pair<int, int>> opened;
    Owner others;  // features to come
};

}  // namespace

TEST_F(Icons, StandInTheirPlacesInBothModes) {
    enter(100);
    run(1);
    EXPECT_TRUE(icon("BtnShouChong").isShown() && icon("BtnFuBen").isShown());
    EXPECT_GT(icon("BtnShouChong").position().x, icon("BtnShangCheng").position().x);
    EXPECT_FALSE(icon("BtnJingJi").isShown() || icon("BtnBeiBao").isShown());
    // A folded icon waits hidden at the place of its neighbour and slides out from there.
    EXPECT_EQ(icon("BtnJingJi").position(), icon("BtnFuBen").position());
    // Asked while the icons are still folded: the places foretold now must be the ones reached
    // after the switch.
    const auto goal = menu().getNewIconWPosition("BtnShangCheng"), bag = menu().getNewIconWPosition("BtnBeiBao");

    tap("ButtonChangeDown");
    run(0.6);
    EXPECT_TRUE(icon("BtnJingJi").isShown() && icon("BtnBeiBao").isShown());
    EXPECT_LT(icon("BtnJingJi").position().x, icon("BtnFuBen").position().x);
    // position() is relative to the parent while the goal is a place on the screen, hence the
    // conversion.
    EXPECT_EQ(icon("BtnShangCheng").parent()->toScreen(icon("BtnShangCheng").position()), goal);
    EXPECT_EQ(icon("BtnBeiBao").parent()->toScreen(icon("BtnBeiBao").position()), bag);

    GuideManager::start(others, {});
    // Twelve seconds outlast the menu's own patience: once the guide has ended, two more are
    // enough for the lower icons to go.
    run(12);
    EXPECT_TRUE(icon("BtnBeiBao").isShown());  // a guide may want them
    GuideManager::end();
    run(2);
    EXPECT_FALSE(icon("BtnBeiBao").isShown());
}

TEST_F(Icons, ShowOnlyWhatThereIs) {
    enter(179);
    const auto created = [](int64_t time) {
        msg::s12589 d;
        d.set_reg_day(time);
        EventManager::deliver(d);
    };
    created(1);  // the role is older than the event
    run(1);
    EXPECT_TRUE(has("BtnWangZhe"));
    EXPECT_FALSE(has("BtnShenShou"));  // not open yet
    EXPECT_FALSE(has("BtnBingHuo") || has("BtnLeiChongHaoLi"));
    EXPECT_TRUE(has("BtnYiJianFanKui"));

    // With 302 seconds left the five-minute mark is close: the first run leaves 301, the second
    // 298, so the notice for 300 falls due once between them.
    const auto schedule = [this](int state) {
        push(fmt::format("s10910 {{ type: 1 list {{ id: {} status: {} end_time: {} }} }}", ActivityIconId::icefire, state,
            GM::getCurServerTime() + 302));
    };
    // A role created just now is young enough for the event, and the icon is there as soon as the
    // message is delivered, with no run between.
    created(GM::getCurServerTime());
    EXPECT_TRUE(has("BtnLeiChongHaoLi"));
    std::vector<std::string> said;
    // System lines are gathered unfiltered, so a size of 1 also shows that the notice was not
    // repeated.
    EventManager::on(others, EVENT_CHAT_SYSTEM, [&](const SystemLine& line) { said.push_back(line.msg); });
    schedule(ActivityController::Announced);
    run(1);
    EXPECT_TRUE(icon("BtnBingHuo").isShown());
    EXPECT_EQ(icon("BtnBingHuo").find<Label>("textTime")->text(), "05:00");
    run(3);
    ASSERT_EQ(said.size(), 1u);
    EXPECT_NE(said[0].find("5分钟"), said[0].npos);
    // While the battle is merely announced the icon is there but a tap opens nothing. The same tap
    // works once the state is Running.
    icon("BtnBingHuo").tap();
    EXPECT_TRUE(opened.empty());
    schedule(ActivityController::Running);
    icon("BtnBingHuo").tap();
    EXPECT_EQ(opened.back(), std::pair(68, 1));

    // The event carries the level before the rise and the new one stands in roleBaseVo, so that
    // has to be written first. At 180 the icon goes, which was still there at 179.
    RoleController::getInstance().roleBaseVo.lev = 180;
    EventManager::dispatch(EVENT_ROLE_LEVEL_UP, 179);
    EXPECT_FALSE(has("BtnYiJianFanKui"));
}

TEST_F(Icons, OfTheRuneTowerWaitsForIt) {
    enter(60);
    run(1);
    EXPECT_FALSE(has("BtnFuWenTa"));
    EXPECT_TRUE(has("BtnDaBao"));
    // Dots 140 and 141 are lowered so that 130, the one for runes, is what could light the icon.
    for (const auto& [hunt, isDue] : {std::pair(140, false), {141, false}, {130, true}}) raise(hunt, isDue);
    EXPECT_FALSE(isRed("BtnXunBao")) << "the hunt for runes opens with it";
    // The hook must be in place before the unlock is announced. The dot is not raised again
    // afterwards: the menu remembered it and shows it now.
    Hooks::isFuncOpen.provide(others, [](std::string_view, std::string_view) { return true; });
    EventManager::dispatch(EVENT_NEWFUNCTION_UNLOCK, FeatureUnlock{184});
    EXPECT_TRUE(isRed("BtnXunBao"));
}

TEST_F(Icons, ComeAndGoWithTheirFeatures) {
    start();  // no menu, no harm
    IconMenu::show("BtnLeiChongHaoLi", true);
    // The icon depends on the time its event has left; 60 seconds let it appear.
    Hooks::roleActivityTimeLeft.provide(others, [](int) { return 60; });
    enter(100);
    run(1);
    const Feature locked{.id = 9999, .openId = 9901, .lockTips = "还不行", .showType = Feature::ShowLock};
    // The second argument says whether the feature is open: true takes the lock off, false puts it
    // on.
    menu().setIconMenuLock("BtnLeiChongHaoLi", true, locked);
    EXPECT_FALSE(NewFunctionManager::isLocked(icon("BtnLeiChongHaoLi")));
    menu().setRedTips("BtnLeiChongHaoLi", true);
    // The lock hides the dot without forgetting it: raised before, it is back after the unlocking
    // with no new setRedTips.
    menu().setIconMenuLock("BtnLeiChongHaoLi", false, locked);
    EXPECT_TRUE(NewFunctionManager::isLocked(icon("BtnLeiChongHaoLi")));
    EXPECT_FALSE(isRed("BtnLeiChongHaoLi"));
    menu().setIconMenuLock("BtnLeiChongHaoLi", true, locked);
    EXPECT_TRUE(isRed("BtnLeiChongHaoLi"));
    IconMenu::show("BtnLeiChongHaoLi", false);
    EXPECT_FALSE(has("BtnLeiChongHaoLi"));
    // A name without an icon must do no harm, whether it is shown or hidden.
    IconMenu::show("BtnNobody", true);
    IconMenu::show("BtnNobody", false);
}

TEST_F(Icons, AreAskedForBeforeTheUnlockingIsReady) {
    bool isEarly = false;
    // Registered before enter, since the event comes while the role enters.
    EventManager::on(others, EVENT_ROLE_INIT, [&] {
        // Goes on only in the short span when the menu exists but the unlocking is not ready.
        // isFunctionOpen with a null feature serves as the probe: it answers true once things are
        // ready.
        if (!IconMenu::get() || NewFunctionManager::getInstance().isFunctionOpen(nullptr)) return;
        isEarly = true;
        Hooks::roleActivityTimeLeft.provide(others, [](int) { return 60; });
        IconMenu::show("BtnLeiChongHaoLi", true);
        // The request is put off, not refused: nothing shows at this moment, but the icon must be
        // there a second after the role has entered, without being asked for again.
        EXPECT_FALSE(has("BtnLeiChongHaoLi"));
    });
    enter(100);
    run(1);
    // Proves that the span did occur; otherwise the check inside the listener would have been
    // skipped unnoticed.
    EXPECT_TRUE(isEarly);
    EXPECT_TRUE(has("BtnLeiChongHaoLi"));
}

TEST_F(Icons, HaveTheRedDotsOfTheirEntriesAndPassThemToTheArrows) {
    enter(360);
    run(1);
    EXPECT_FALSE(has("BtnYiJianFanKui"));
    // Dispatched directly, as raise would run the game once per row; a single run afterwards does
    // for the whole table.
    for (const auto& [id, row] : GetConfig("redTipsMain").entries())
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, MainUIRedTips{row["id"].toInt(), false});
    run();
    EXPECT_FALSE(isRed("ButtonChangeUp") || isRed("ButtonChangeDown"));
    // Both dots belong to BtnXunBao, so lowering 140 must leave it red and only lowering 141 as
    // well clears it and the arrow.
    raise(140, true);
    raise(141, true);
    raise(140, false);
    EXPECT_TRUE(isRed("BtnXunBao") && isRed("ButtonChangeUp"));
    raise(141, false);
    EXPECT_FALSE(isRed("BtnXunBao") || isRed("ButtonChangeUp"));

    raise(170, true);  // an icon that goes with its dot
    EXPECT_TRUE(isRed("ButtonChangeUp"));
    // An icon that is removed no longer counts for the arrow, yet its dot is kept: shown again, it
    // is red without another raise.
    IconMenu::show("BtnJingJi", false);
    run();
    EXPECT_FALSE(isRed("ButtonChangeUp"));
    IconMenu::show("BtnJingJi", true);
    run();
    EXPECT_TRUE(isRed("BtnJingJi") && isRed("ButtonChangeUp"));

    raise(101, true);
    EXPECT_TRUE(isRed("ButtonChangeDown"));
    // An arrow is red on behalf of hidden icons. After this tap they are out and carry their dots
    // themselves, so neither arrow is red although 101 and 170 are still raised.
    tap("ButtonChangeDown");
    run(1);
    EXPECT_FALSE(isRed("ButtonChangeUp") || isRed("ButtonChangeDown"));

    tap("BtnXunBao");
    run();
    // An entry of the group that the tap on BtnXunBao has unfolded; only this second tap opens a
    // window.
    tap("BtnDianFengXunBao");
    EXPECT_EQ(opened.back(), std::pair(430, 1));
}

TEST_F(Icons, HintWithABubbleInALevelBand) {
    enter(18);
    run(1);
    raise(108, true);
    EXPECT_TRUE(icon("BtnZuoQi").child("redBubble"));
    // The level is written without an event, so the dot is lowered and raised to have it looked at
    // again. At 18 the raised dot comes with a bubble, at 21 without.
    RoleController::getInstance().roleBaseVo.lev = 21;
    raise(108, false);
    EXPECT_FALSE(icon("BtnZuoQi").child("redBubble"));
    raise(108, true);
    EXPECT_TRUE(isRed("BtnZuoQi"));
    EXPECT_FALSE(icon("BtnZuoQi").child("redBubble"));
}

TEST_F(Icons, MakeRoomForDungeonsAndBosses) {
    enter(100);
    run(1);
    // The new mode comes first in the event, the old one second.
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {SceneMode::dungeon, SceneMode::normal});
    run(1);
    EXPECT_FALSE(isShown("BtnShouChong"));
    // The arrow brings the icons back even inside the dungeon, and the return to the normal mode
    // must not take them away again.
    tap("ButtonChangeDown");
    run(1);
    EXPECT_TRUE(isShown("BtnShouChong"));
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {SceneMode::normal, SceneMode::dungeon});
    run(1);
    EXPECT_TRUE(isShown("BtnShouChong"));
    // The first value decides: false makes the icons give way, and true with the same second value
    // brings them back without a tap.
    EventManager::dispatch(EVENT_DUNG_BOSS_HP_UPDATE, {false, 7});
    run(1);
    EXPECT_FALSE(isShown("BtnShouChong"));
    EventManager::dispatch(EVENT_DUNG_BOSS_HP_UPDATE, {true, 7});
    run(1);
    EXPECT_TRUE(isShown("BtnShouChong"));
}

TEST_F(Icons, SmallOnesGoWhenTheyAreTapped) {
    enter(100);
    run(1);
    auto& row = *GetMainUI()->find<ListView>("ListView_TuBiao");
    // Hides the fixture's raise, which deals with red dots; this one puts up and takes down small
    // icons.
    const auto raise = [](int id, bool visible, std::function<void()> callback = {}) {
        EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{id, visible, std::move(callback)});
    };
    // Taking down what was not there and putting up an unknown 4711 both leave the row empty, and
    // an empty row is hidden.
    raise(7, false);
    raise(4711, true);
    EXPECT_FALSE(row.isVisible());
    int taps = 0;
    // Repeats of 10 stack while repeats of 7 do not, so three and one make four. The 7 stands
    // first although it came last.
    for (int i = 0; i < 3; ++i) raise(10, true, [&taps] { ++taps; });
    raise(7, true);
    raise(7, true);
    ASSERT_EQ(row.items().size(), 4u);
    EXPECT_EQ(row.item(0)->tag(), 7);
    raise(7, false);
    // With the 7 gone, item 0 is one of the three with number 10. The tap runs its callback once
    // and removes that one alone, which leaves two.
    row.item(0)->tap();
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(row.items().size(), 2u);
    raise(10, false);
    raise(10, false);
    EXPECT_FALSE(row.isVisible());

    // An invitation and an application, seen by a leader, make two icons; a tap on one of them
    // clears both.
    EventManager::dispatch(EVENT_TEAM_IA_LIST_UPDATE, TeamPrompts{.inviteNotic = true, .applyNotic = true, .leader = true});
    ASSERT_EQ(row.items().size(), 2u);
    row.item(0)->tap();
    EXPECT_TRUE(row.items().empty());
}

// Whatever can be there at once, with the lower icons or beside the fight controls.
TEST_F(Icons, NeverLieOverEachOther) {
    enter(360);
    // These hooks decide whether an icon may appear at all. With an hour left, activities running
    // and the rest open, show can bring out as many icons as possible, which is the hardest case
    // for the layout.
    for (auto* timeLeft : {&Hooks::openActivityTimeLeft, &Hooks::roleActivityTimeLeft, &Hooks::activityTimeLeft})
        timeLeft->provide(others, [](int) { return 3600; });
    Hooks::activityState.provide(others, [](int) { return int{ActivityController::Running}; });
    Hooks::isActOpen.provide(others, [](int) { return true; });
    std::vector<std::string> names{"Button_GuaJi"};
    for (int skill = 1; skill <= 9; ++skill) names.push_back(fmt::format("ButtonSkill{}", skill));
    for (const Value& area : MainUIConfig::getAllIcons().items())
        for (const Value& line : area.items())
            for (const Value& row : line.items()) {
                names.push_back(row["button"].text());
                IconMenu::show(names.back(), true);
            }
    // The least number guards against an empty success: if icons failed to appear, there would be
    // few pairs to compare and the test would pass for nothing.
    const auto check = [&](size_t least) {
        std::vector<Node*> there;
        for (const std::string& name : names)
            if (Node* one = Stage::scene()->find(name); one && one->isShown()) there.push_back(one);
        EXPECT_GE(there.size(), least);
        for (const Node* one : there)
            for (const Node* other : there) {
                // Measured between the middles on the screen, as the nodes may have different
                // parents. Two icons 80 wide must be more than 72 apart, so a tenth of overlap is
                // let pass.
                const Vec2 apart = one->toScreen(middleOf(*one)) - other->toScreen(middleOf(*other));
                const float reach = 0.45f * (one->size().width + other->size().width);
                EXPECT_TRUE(one == other || apart.length() > reach) << one->name() << " " << other->name();
            }
    };
    tap("ButtonChangeDown");
    run(1);
    check(60);
    EXPECT_FALSE(isShown("BtnKFTuanGou"));
    tap("BtnKFHuoDong");  // they share one
    run();
    EXPECT_EQ(rows("List_Entries", {"Text_Name"}), (std::vector<std::string>{"鲜花榜", "跨服团购", "跨服抢购", "跨服云购"}));
    // Time for the lower icons to fold away again, so that the second check meets the other
    // arrangement.
    run(12);
    tap("ButtonChangeUp");
    run(1);
    check(50);
}

// What can be tapped is in front at its middle, where no icon of an item lies over it.
void expectInReach(const Node& node, const std::string& where) {
    if (!node.isVisible()) return;
    for (const auto& child : node.children()) expectInReach(*child, where);
    if (!node.hasTap() || !node.isTouchable() || node.name() == "alertBackground") return;
    const Vec2 middle = node.toScreen({node.size().width / 2, node.size().height / 2});
    // Climbs to the root and gives up on the node if its middle lies outside an ancestor that
    // clips, since a player could not see or tap it there.
    for (const Node* at = &node; at; at = at->parent())
        if ((at == &node || at->isClipping()) && !at->contains(middle)) return;  // scrolled away
    const Node* hit = Stage::hit(middle);
    // Accepted are the node itself, the ButtonFrame of an item, or another node with a tap that is
    // below it. Hitting nothing at all is a failure too.
    EXPECT_TRUE(hit == &node || (hit && (hit->name() == "ButtonFrame" || (hit->hasTap() && hit->isBelow(node)))))
        << where << ": " << (hit ? hit->name() : "nothing") << " lies over " << node.name();
}

// Whatever the menu can show, at once: every icon and every entry of a group leads to a window, and each tab there to its page.
TEST(AllIcons, LeadToWindowsWithAPageOnEachTab) {
    // The Icons fixture is not used, because it replaces windows by bare ones and the real ones
    // are needed here. The test goes twice through the material: icons and group entries gather
    // the window numbers, then the tabs of those windows are visited.
    Game game;
    Owner always;
    game.enter(360);
    OpenDays::merge(game.player(), 1);
    game.run(2);
    for (auto* timeLeft : {&Hooks::openActivityTimeLeft, &Hooks::roleActivityTimeLeft, &Hooks::activityTimeLeft})
        timeLeft->provide(always, [](int) { return 3600; });
    Hooks::activityState.provide(always, [](int) { return int{ActivityController::Running}; });
    Hooks::isActOpen.provide(always, [](int) { return true; });
    constexpr int kDaily = 48, kProposal = 244;
    // Two windows are put in by hand. The set keeps a number once, however many icons lead to it,
    // so its tabs are gone through once.
    std::set windows = {kDaily, kProposal};
    // Closes whatever is open after the check, so that the next icon cannot pass thanks to a
    // window left from the one before.
    const auto opens = [&](const Value& icon) {
        const auto& open = UIManager::getAllRunningUILayer();
        EXPECT_FALSE(open.empty()) << icon["name"].text();
        UIManager::closeAllRunningUILayer();
        windows.insert(icon["index"].toInt());
    };
    for (const Value& area : MainUIConfig::getAllIcons().items())
        for (const Value& line : area.items())
            for (const Value& icon : line.items()) {
                const std::string& name = icon["button"].text();
                IconMenu::show(name, true);
                Node* button = IconMenu::get()->getIconByName(name);
                // If the icon did not appear, its window is loaded directly with the page as tag.
                // With neither a button nor a window number the row is skipped, along with its
                // group.
                if (button) button->tap();
                else if (const int window = icon["index"].toInt())
                    UIManager::loadUILayer(window, Tag{icon["page"].toInt()});  // of lower levels, or of the closed test
                else continue;  // the wedding's comes with one
                game.run(0.1);
                opens(icon);
                for (const Value& entry : MainUIConfig::getGroupById(icon["list"].toInt()).items()) {
                    game.open(entry["index"].toInt(), Tag{entry["page"].toInt()});
                    opens(entry);
                }
            }
    for (const int uiId : windows)
        openTabs(game, uiId, [&game, uiId](int tab) {
            const UIer* window = UIManager::getRunningUILayer(UIManager::moduleOf(uiId));
            const Node* page = window ? window->find("PanelPage") : nullptr;
            // A window without a PanelPage passes. Where there is one, at least one of its
            // children must be visible, or the tab would lead to an empty page.
            EXPECT_TRUE(!page || std::ranges::any_of(page->children(), [](const auto& one) { return one->isVisible(); }))
                << uiId << "/" << tab;
            if (!window) return;
            // The hit test goes by where nodes lie, so the layout is brought up to date before the
            // run and again after it, as the run may have changed something.
            Stage::layOut();
            game.run();
            Stage::layOut();
            expectInReach(*window, fmt::format("{}/{}", uiId, tab));
        });
    // Looks back over the whole test, so a number without a module is caught even if another
    // window happened to be open at the time.
    EXPECT_EQ(game.logged("there is no window module"), 0);
}

TEST(SpecialNotices, GreetWhoEntersAtTheirLevel) {
    Game game;
    Owner listener;
    int said = 0;
    // The bool counts as 1 for a line that begins with these words and as 0 for others.
    EventManager::on(listener, EVENT_CHAT_SYSTEM, [&](const SystemLine& line) { said += line.msg.starts_with("经验小青露"); });
    game.enter(35);
    game.run(20);
    EXPECT_EQ(said, 1);
    // A lost connection is not a new entry: 30 seconds are longer than the 20 that sufficed for
    // the first greeting, and the count must stay at 1.
    game.practice.cut();
    game.run(30);
    EXPECT_EQ(said, 1);
}

TEST(SpecialNotices, BeginAnewWhenOtherLinesFit) {
    Game game;
    // Texts of one letter make the length of the gathered string a count of lines. A and B have an
    // upLev of 48, which is exclusive: they fit at level 47 but not at 48, while C goes on up to
    // 99.
    game.table("specialBroadcast",
        R"({"levBroadcast": {"48": {"isSystemBroadcast": 1, "text": "L48"}}, "openServerBroadcast": [], "time": {"broadcastTime": 2, "timeInterval": 1},
        "intervalBroadcast": [{"id": 1, "lowLev": 0, "upLev": 48, "timeInterval": 10, "isSystemBroadcast": 1, "text": "A"}, {"id": 2, "lowLev": 0, "upLev": 48, "isSystemBroadcast": 1, "text": "B"},
                              {"id": 3, "lowLev": 0, "upLev": 99, "isSystemBroadcast": 1, "isSpecialBroadcast": 1, "text": "C"}]})");
    Owner listener;
    std::string said;
    EventManager::on(listener, EVENT_CHAT_SYSTEM, [&](const SystemLine& line) { said += line.msg; });
    game.enter(47);
    said.clear();  // the chat's welcome
    game.run(32);
    std::string first = said;
    // Sorted because the order within a round is left open; what matters is that each of the three
    // was said once.
    std::ranges::sort(first);
    EXPECT_EQ(first, "ABC");
    // Ten seconds for each of the three lines: a second round brings the count from 3 to 6.
    game.run(10 * 3);
    EXPECT_EQ(said.size(), 6u);

    said.clear();
    // Written before the event, which carries only the level that was left.
    RoleController::getInstance().roleBaseVo.lev = 48;
    EventManager::dispatch(EVENT_ROLE_LEVEL_UP, 47);
    game.run(35);
    // The line for the new level comes before the round begins anew. Its three characters and at
    // least three times C make up the 6 asked for next.
    EXPECT_EQ(said.substr(0, 3), "L48");
    EXPECT_GE(said.size(), 3u + 3);  // only C fits, again and again
    EXPECT_TRUE(said.ends_with("CCC"));
}
