/*
 * Carries out a tester's line on the client or passes it to the server. c11016 wraps the text in a
 * Line and tries the table kOwn, then a window number, then the table kTrials; whichever takes the
 * line ends its way there. Otherwise the commands of kShared that hold run in turn, and the line
 * goes on to the server, with "-kfbz" and a phase swapped for a longer command. Looks are
 * previewed by building server messages locally and handing them to EventManager.
 * exportUsedResInfo stands apart: it merges the paths gathered in TestAndroid into a Lua file that
 * is read back on the next run.
 */
#include "gui/gm/GmCommands.h"

#include <cstdlib>
#include <set>

#include "controls/ParticleNode.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/PetConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Monster.h"
#include "core/figure/Pet.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/patch/Updator.h"
#include "core/pop/MainUI.h"
#include "core/pop/SmallIcons.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/App.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResCacheManager.h"
#include "core/system/ResPathManager.h"
#include "core/system/SoundController.h"
#include "core/system/SystemUtils.h"
#include "core/system/autoconfig.h"
#include "ctrl/events/QuestionController.h"
#include "ctrl/guild/FactionBattleSrvController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/MarryController.h"
#include "ctrl/start/BotController.h"
#include "ctrl/start/SpecialNoticeManager.h"
#include "ctrl/story/StoryController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/TestAndroid.h"
#include "engine/host/UserDefault.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "gm.pb.h"
#include "role.pb.h"
#include "scene.pb.h"
#include "scenes/MainScene.h"

using namespace GameConfig;

namespace {

// A line, and its words between single blanks. The first one is the command.
struct Line {
    // text keeps the whole line, blanks included, because Command::holds searches that and not the
    // words.
    explicit Line(const std::string& line) : text(line), words(splitText(line, ' ')) {}
    // A word past the end reads as empty, so a command may ask for an argument that was not typed.
    // Commands that must not run without it look at words.size() first.
    std::string word(size_t at) const { return at < words.size() ? words[at] : ""; }
    // strtod gives 0 for a word that does not begin with a number and ignores what follows one:
    // "2.5x" reads as 2.5. The temporary string lives until the end of the whole expression, long
    // enough to be read.
    double real(size_t at) const { return std::strtod(word(at).c_str(), nullptr); }
    int number(size_t at) const { return static_cast<int>(parseWhole(word(at), 0)); }
    std::string text;
    std::vector<std::string> words;
};

// Contains finds the text anywhere in the line, also inside an argument. Is wants the entire line,
// so "-mem 1" is not taken by "-mem".
enum Test { Contains, Is };
struct Command {
    Test test;
    std::string_view text;
    // A plain function pointer keeps the tables constexpr. A lambda put here must not capture
    // anything; what it needs comes from the line or from global state.
    void (*run)(const Line& line);
    bool holds(const Line& line) const { return test == Is ? line.text == text : line.text.find(text) != std::string::npos; }
};

// msg::c11016 is the message type, not the function of the same name below.
void send(const std::string& line) {
    Neter::send<msg::c11016>([&](auto& r) { r.set_msg(line); });
}

// An entry with this still takes its line: the line ends there and does not reach the server.
void nothing(const Line&) {}
// The switch is a template argument, so each instance is an ordinary function without captures and
// fits Command::run. This works only for variables with static storage.
template <bool& Switch> void flip(const Line&) { Switch = !Switch; }

// The main interface has to exist before this is called, as the pointer is dereferenced at once.
Node& screen() { return GetMainUI()->screen(); }
void turn(Node* part) {  // hides it, or shows it again
    if (part) part->setVisible(!part->isVisible());
}
// turn accepts the null of a failed search, so a part that is not there changes nothing.
void turnPart(std::string_view name) { turn(screen().find(name)); }

// --- Items

void fillBag(const Line&) {
    // Limits the requests, not the items: a line sent uses up one, and a row without a picture
    // costs nothing. With a bag_volume of 50, the first 25 items that have a picture are ordered,
    // two stacks each.
    int room = RoleController::getInstance().roleBaseVo.bag_volume;
    for (const auto& [id, row] : ItemConfig::getCnfItem().entries())
        for (const char* stack : {" 3 1  ", " 4 0  "}) {
            // Tested in the inner loop because the room can run out between the two stacks of one
            // item; return leaves both loops.
            if (room <= 0) return;
            if (ResPathManager::getItemImageByBid(row["bid"].toInt()).empty()) continue;
            // The stack text brings its own leading blank. A bid of 1001 gives "-加道具 1001 3 1" and
            // "-加道具 1001 4 0", apart from blanks at the end; the numbers stand where the console
            // puts its fields Num1 and ItemLock.
            send(fmt::format("-加道具 {}{}", row["bid"].toInt(), stack));
            --room;
        }
}

void fillStorage(const Line&) {
    constexpr size_t kAtOnce = 5;
    auto& bag = RoleBagController::getInstance();
    // May come out as zero or less; the loop below then stops before its first item.
    int room = RoleController::getInstance().roleBaseVo.store_volume - static_cast<int>(bag.vipBoxList.size());
    std::vector<int64_t> items;
    const auto move = [&] {
        // exchange hands over the batch and leaves items empty for the next one in the same step.
        // The test keeps the last call from sending a request without ids.
        if (!items.empty()) bag.c10514("bag", "store", std::exchange(items, {}));
    };
    for (const auto& [id, item] : bag.roleBagList) {
        // Compares first and counts down afterwards, so a room of 8 lets exactly 8 items through.
        // From a bag of 12 they leave as one batch of 5 and, by the last move, one of 3.
        if (room-- <= 0) break;
        items.push_back(id);
        if (items.size() == kAtOnce) move();
    }
    // Without this call, up to four items that did not fill a batch would stay behind.
    move();
}

// --- Looks: as though the server had told them

void preview(int key, int64_t value) {
    // The message carries the player's own rid and srv_id, so it speaks of the own role, and it
    // names a single look by its key.
    const auto& own = RoleController::getInstance().roleBaseVo;
    msg::s10219 seen;
    seen.set_type(ObjectType::PLAYER);
    seen.set_rid(own.rid);
    seen.set_srv_id(own.srv_id);
    auto* look = seen.add_animate();
    look->set_key(key);
    look->set_val(value);
    EventManager::deliver(seen);
}

// Mounts and wings are typed by resId while preview is given the key of their row, hence this
// search. If several rows share a resId, the first in the order of entries wins.
int idOfLook(const Value& rows, int resId) {  // 0: nobody has it
    for (const auto& [id, row] : rows.entries())
        if (row["resId"].toInt() == resId) return static_cast<int>(parseWhole(id, 0));
    return 0;
}

// How the list of god animals looks without some of its parts.
void showAnimalCells(const Line& line) {
    enum { NoPicture = 1, NoButton, NoTexts, InColour };
    constexpr int kAnimals = 445;
    UIer* window = UIManager::getRunningUILayer(UIManager::moduleOf(kAnimals));
    auto* list = window ? window->find<ListView>("ListView_LieBiao") : nullptr;
    // Without the running window and its list there is nothing to change, and the command ends
    // quietly.
    if (!list) return;
    const int mode = line.number(1);
    for (Node* cell : list->items()) {
        // Pairs a part with the mode that hides it. The parts are set anew on each call, so modes
        // replace one another: after mode 1, mode 2 brings the pictures back and hides only
        // Button_cell. A number outside the modes hides nothing.
        for (const auto& [name, hidesIn] : {std::pair("Image_ShenShou", NoPicture), {"Image_TouXiang_bg", NoPicture},
                 {"Button_cell", NoButton}, {"Text_MingZi", NoTexts}, {"Text_PinFen", NoTexts}})
            if (Node* part = cell->find(name)) part->setVisible(mode != hidesIn);
        // Modes 1 to 3 also turn the picture grey; only mode 4 gives the colour back.
        if (auto* picture = cell->find<Image>("Image_ShenShou")) picture->setGrey(mode != InColour);
    }
}

void showPet(const Line& line) {
    const auto& own = RoleController::getInstance().roleBaseVo;
    msg::s10324 seen;
    seen.set_rid(own.rid);
    seen.set_srv_id(own.srv_id);
    // The tester types a resId, but the message wants a bid, so PetConfig translates it.
    seen.set_pet_bid(PetConfig::getPetBidByResId(line.number(1)));
    EventManager::deliver(seen);
}

void showAnimator(const Line& line) {
    constexpr double kLasts = 5;
    auto* animator = GetMainScene()->add(FrameAnimator::create(line.number(1)), 10000);
    animator->setPosition(Stage::center());
    animator->play();
    // The sequence removes the node after five seconds, so repeated commands do not pile up
    // animators in the scene.
    animator->run(Act::sequence(Act::delay(kLasts), Act::remove()));
}

void showParticles(const Line& line) {
    // Starts at 1 to skip the command itself. The further words name one file each: "-粒子特效 a b"
    // plays particles/a.json and particles/b.json at the same spot.
    for (size_t i = 1; i < line.words.size(); ++i) {
        auto* particles = GetMainUI()->add(std::make_unique<ParticleNode>(), UILevel::TIPS + 2);
        particles->setParticleFile(fmt::format("particles/{}.json", line.words[i]));
        particles->setPosition(Stage::center().x, Stage::size().height);
        particles->circlePlay();
        particles->run(Act::sequence(Act::delay(10), Act::fadeTo(0.5, 255), Act::remove()));
    }
}

// --- The interface

void setInterface(bool shown) {
    for (const char* name : {"ButtonGM", "ButtonRefresh", "textMemoryInfo"})
        if (Node* part = GetMainUI()->child(name)) part->setVisible(shown);
    UIManager::mainUiVisible(shown);
    autoconfig::SHOW_FPS = shown;
}

void hideInterface(const Line&) {
    setInterface(false);
    // The arrow stays after its first use and is found again by name, so hiding the interface a
    // second time makes no second button.
    auto* back = GetMainUI()->child<Button>("ButtonVisible");
    if (!back) {
        back = GetMainUI()->add(std::make_unique<Button>("UIImages/main_shensuolan_btn_biaoti_jiantou.png"), UILevel::TIPS);
        back->setName("ButtonVisible");
        back->setFlipped(true);
        back->setPosition(15, 176);
        // The handler belongs to the very button it captures, so the raw pointer does not outlive
        // its target.
        back->onTap([back] {
            back->setVisible(false);
            setInterface(true);
        });
    }
    back->setVisible(true);
}

void countForbiddenNames(const Line&) {
    // A running total: it is raised among the arguments of the log call, so only hits count. The
    // line number printed is the place within its own group, counted from 1, not within the whole
    // stock.
    int count = 0;
    for (const auto& [name, group] : GetConfig("nameStock").entries())
        for (size_t i = 0; i < group.size(); ++i)
            if (const std::string& text = group.at(i).text(); GM::filterSensitiveWords(text))
                Logger::info(fmt::format("敏感词的总数：{},敏感词位于第{}行,敏感词为：{}", ++count, i + 1, text));
}

void countScene(const Line&) {
    const auto& all = EntityManager::getInstance();
    // The fourth figure is a fixed 0; no collection is asked for it.
    Logger::info(
        fmt::format("玩家:{}，怪物:{}，宠物:{}，虚拟:{}", all.getPlayers().size(), all.getMonsters().size(), all.getPets().size(), 0));
}

// --- The commands. The first that holds takes the line; it stays here. What a feature that is still missing would do, does nothing.

constexpr Command kOwn[] = {
    {Contains, "-小图标",
        [](const Line& line) {
            // Both arguments are required, otherwise the line ends here without effect. Only the
            // exact word "1" passes true.
            if (line.words.size() >= 3)
                EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{line.number(1), line.word(2) == "1"});
        }},
    {Contains, "-一键背包", fillBag},
    {Contains, "-一键仓库", fillStorage},
    {Contains, "opc",
        [](const Line& line) {
            std::vector<std::string> params = line.words;
            // Drops the command and the message number. min covers a line of one word, where
            // erasing two would run past the end. "opc 12 a b" shows message 12 with the params a
            // and b.
            params.erase(params.begin(), params.begin() + std::min<std::ptrdiff_t>(2, std::ssize(params)));
            SysDialogNewBox::show({.msgId = line.number(1), .params = params});
        }},
    {Is, "-stop gj", [](const Line&) { USE_HANGUP = false; }},
    {Is, "-out", nothing},
    {Is, "-mem", [](const Line&) { Logger::info(fmt::format("memory used: {:.2f} KB", SystemUtils::getUsedMemory() * 1024)); }},
    {Is, "-cache", [](const Line&) { ResCacheManager::dumpTextureCached(); }},
    {Is, "-clear", [](const Line&) { ResCacheManager::removeAllUnused(); }},
    {Is, "-scene count", countScene},
    {Contains, "-d1", nothing},
    {Contains, "-设音量",
        [](const Line& line) {
            // Without a third word the old volume stays; otherwise the missing value would be read
            // as 0.
            if (line.words.size() >= 3) SoundController::getInstance().setSoundVolume(line.number(1), static_cast<float>(line.real(2)));
        }},
    {Contains, "-剧情",
        [](const Line& line) {
            if (line.number(1)) StoryController::getInstance().GMTestStory(line.number(1));
        }},
    {Contains, "小包i", [](const Line&) { exportUsedResInfo("ios"); }},
    {Contains, "小包a", [](const Line&) { exportUsedResInfo("android"); }},
    {Contains, "-下载测试",
        [](const Line&) {
            Logger::info("下载测试。。。。");
            Updator::start();
        }},
    {Contains, "-test", nothing},
    {Contains, "-wing",
        [](const Line& line) {
            // Sets the look on the role directly and uses the number as it stands, whereas
            // showWing finds a row by resId and goes through a message.
            if (GetRole()) GetRole()->updateShow({{Look::Wing, line.number(1)}});
        }},
    {Contains, "-collect",
        [](const Line& line) {
            COLLECT_TIME = line.number(1);
            Message::showMsg(fmt::format("垃圾回收时间:{}", COLLECT_TIME));
        }},
    {Contains, "-bot",
        [](const Line& line) {
            BotController::getInstance().setBotCount(line.number(1));
            BotController::getInstance().createPlaySkillTimer(line.real(2));
        }},
    {Contains, "-ts",
        [](const Line& line) {
            // Zero, a negative number or a word that is no number leaves the scale alone, so this
            // cannot stop time. "z6" can, and it comes back with 1: a scale of 2 becomes 0, then
            // 1.
            if (line.real(1) > 0) App::timeScale = line.real(1);
        }},
};

// After the numbers of windows.
constexpr Command kTrials[] = {
    {Contains, "z1", flip<TestAndroid::keepsPictures>},
    {Contains, "z2", flip<TestAndroid::stopsScene>},
    {Contains, "z3", [](const Line&) { Neter::close(); }},
    {Contains, "z4", [](const Line&) { turn(GetMainScene()); }},
    {Contains, "z5", [](const Line&) { turn(GetMap()); }},
    {Contains, "z6", [](const Line&) { App::timeScale = App::timeScale > 0 ? 0 : 1; }},
    {Contains, "z7", [](const Line&) { TestAndroid::dumpTimer(); }},
    {Contains, "z8", [](const Line&) { UIManager::mainUiVisible(!GetMainUI()->isScreenVisible()); }},
    {Contains, "x1", [](const Line&) { turnPart("Panel_zuocelan"); }},
    {Contains, "x2", [](const Line&) { turnPart("Image_LeftTop"); }},
    {Contains, "x3", [](const Line&) { turnPart("PanelWheel"); }},
    {Contains, "x4", [](const Line&) { turnPart("NodeMainExpand"); }},
    {Contains, "x5", [](const Line&) { turnPart("Panel_YouShang"); }},
    {Contains, "x6", [](const Line&) { turnPart("PanelTalk"); }},
    {Contains, "x7", flip<RedTipsAction>},
    {Contains, "x8", flip<GetItemAction>},
    {Contains, "x9", flip<PowerChangeEff>},
    {Contains, "c1", flip<TaskEffectSwitch>},
    {Contains, "c2", flip<RoleLvUpEffectSwitch>},
    {Contains, "c3", flip<ChapterEffectSwitch>},
    {Contains, "c4", flip<RoleExpEffectSwitch>},
    {Contains, "c5", flip<FindWayActionSwitch>},
    {Contains, "c6", flip<AllEffectSwitch>},
    {Contains, "参加婚礼", [](const Line&) { MarryController::getInstance().c13032(); }},
    {Contains, "地图",
        [](const Line& line) {
            Logger::info("地图：", line.number(1));
            GM::showMapDataObjects(line.number(1));
        }},
    {Contains, "H1", [](const Line&) { QuickFireEye = true; }},
    {Contains, "H2", [](const Line&) { QuestionController::getInstance().openGuessGm = true; }},
    {Contains, "神兽调试", showAnimalCells},
    {Contains, "屏蔽字", countForbiddenNames},
    {Contains, "test99",
        [](const Line&) {
            // Nothing here removes this animator again, unlike the one of showAnimator, which ends
            // by itself.
            auto* animator = GetMainUI()->add(FrameAnimator::create(99999), 100);
            animator->setPosition(300, 300);
            animator->play({.action = 1});
        }},
    {Contains, "showCloth", [](const Line& line) { preview(Look::Cloth, line.number(1)); }},
    {Contains, "showWeapon", [](const Line& line) { preview(Look::Weapon, line.number(1)); }},
    {Contains, "showOffWeapon", [](const Line& line) { preview(Look::OffHand, line.number(1)); }},
    {Contains, "showMount", [](const Line& line) { preview(Look::Mount, idOfLook(GetConfig("mount")["mountData"], line.number(1))); }},
    {Contains, "showPet", showPet},
    {Contains, "showWing", [](const Line& line) { preview(Look::Wing, idOfLook(GetConfig("wing")["wingData"], line.number(1))); }},
    {Contains, "showAnimator", showAnimator},
    {Contains, "-粒子特效", showParticles},
};

// These do something here, and go to the server as well.
constexpr Command kShared[] = {
    {Contains, "-lp",
        [](const Line&) {
            // "-lp2" contains "-lp", and this table does not stop at the first hit, so "-lp2"
            // clears these two entries as well as its own.
            UserDefault::set("DownloadedPatchs", "");
            UserDefault::set("IsDownloaded", "false");
        }},
    {Contains, "-lp2", [](const Line&) { UserDefault::set("IsUncompressPack", ""); }},
    {Contains, "-getmem", [](const Line&) { SystemUtils::getUsedMemory(); }},
    {Contains, "-dl",
        [](const Line& line) {
            // Any second word switches the drawing on, even "0"; the bare command switches it off.
            GM::IsDrawPathLine = line.words.size() > 1;
            Logger::info("IsDrawPathLine", line.word(1));
        }},
    {Contains, "隐藏界面", hideInterface},
    {Contains, "隐藏人物",
        [](const Line&) {
            if (GetRole()) GetRole()->setVisible(false);
        }},
    {Contains, "显示人物",
        [](const Line&) {
            if (GetRole()) GetRole()->setVisible(true);
        }},
    {Contains, "$c", [](const Line& line) { MAP_CAMERA_HEIGHT = line.number(1); }},
    {Contains, "$p", [](const Line& line) { MAP_OFFSET_WIN_HEIGHT = line.number(1); }},
    {Contains, "xxxxx",
        [](const Line&) { GetMainUI()->addNode(UIer::create("marry.MarryBanner", Args("测试一五个字", "测试一一四字")), UILevel::ALERT); }},
    {Contains, "特殊公告",
        [](const Line& line) {
            Logger::info(line.text);
            // 15 is used when the number is missing, zero or negative.
            SpecialNoticeManager::getInstance().GMTest(line.real(1) > 0 ? line.real(1) : 15);
        }},
};

// Picked by phase - 1, so the order is part of the command: 1 is the pairing, 2 to 4 are the first
// round and 5 to 7 the second.
constexpr const char* kGuildWar[] = {"-刷跨服帮战对阵", "-跨服帮战第一轮准备", "-跨服帮战第一轮开始", "-跨服帮战第一轮结束",
    "-跨服帮战第二轮准备", "-跨服帮战第二轮开始", "-跨服帮战第二轮结束"};

// Runs at most one command and tells whether there was one. Since the first hit wins, a text that
// is part of a later one hides it. This also holds between the tables: "-test99" ends at "-test"
// in kOwn, while "test99" reaches its entry in kTrials.
template <size_t Count> bool take(const Command (&commands)[Count], const Line& line) {
    const auto found = std::ranges::find_if(commands, [&](const Command& command) { return command.holds(line); });
    if (found != std::end(commands)) found->run(line);
    return found != std::end(commands);
}

}  // namespace

void c11016(const std::string& text) {
    const Line line(text);
    if (take(kOwn, line)) return;
    // 0 stands for no number. A number that belongs to no window falls through to the tables below
    // and, if none takes it, to the server.
    if (const auto window = static_cast<int>(parseWhole(text, 0)); window && UIManager::isNumberOfWindow(window)) {
        UIManager::loadUILayer(window);
        return;
    }
    if (take(kTrials, line)) return;
    // Goes through the whole table and does not return, because several entries may hold and the
    // server is to get the line too.
    for (const Command& command : kShared)
        if (command.holds(line)) command.run(line);
    // The blank before the phase matters: "-kfbz 3" gives phase 3, while "-kfbz3" contains "z3"
    // and has already ended in kTrials.
    const int phase = text.find("-kfbz") == std::string::npos ? 0 : line.number(1);
    // Phase 0 covers lines without "-kfbz". Those, and phases beyond the seven entries, go out as
    // they were typed.
    if (phase < 1 || phase > static_cast<int>(std::size(kGuildWar))) return send(text);
    constexpr double kTakes = 5;
    send(kGuildWar[phase - 1]);
    auto& war = FactionBattleSrvController::getInstance();
    // The follow-up comes five seconds after the command. The lambda holds a reference, which
    // relies on the controller being the one shared instance.
    TimerTool::addDelay(war, kTakes, [&war] { war.c11751(); });
}

// The list is a program of the tool that packs. It is read back as data, and grows with every run; what is gone drops out.
void exportUsedResInfo(std::string_view platform) {
    // Both marks must match what is written below. Inner tables close with an indented brace, so
    // the first kEnd is the outer one. If the layout changes without them, the former list is not
    // recognised and the paths of earlier runs are lost.
    constexpr std::string_view kBegin = "local list = ", kEnd = "\n}\n";
    constexpr const char* kDir[] = {"config", "Default", "font", "icon", "map/map", "map/smdata", "liveThing/shadow", "liveThing/skeleton",
        "particles", "proto", "ui", "UIImages"};
    const std::string file = fmt::format("{}exportList_{}.lua", Files::writablePath(), platform);
    const std::string former = Files::read(file).value_or("");
    const size_t end = former.find(kEnd);
    // Cuts out the table with its braces. kBegin has 13 characters and end + 2 lies just past the
    // closing brace, so an end of 200 gives 202 - 13 = 189 characters. A missing file, or one of
    // another shape, starts an empty list.
    const Value known = former.starts_with(kBegin) && end != std::string::npos
        ? Value::parseLiteral(former.substr(kBegin.size(), end + 2 - kBegin.size()))
        : Value();

    std::map<std::string, std::set<std::string>> used{
        {"map", TestAndroid::TEST_MAP_CACHE_PATH}, {"sound", TestAndroid::TEST_AUDIO_CACHE_PATH}};
    // A path goes to the first kind that fits and is dropped if none does. "skill/7.png" goes to
    // skill, but "effect/skill/7.png" contains "/skill/", is passed over there and lands in
    // effect.
    for (const std::string& path : TestAndroid::TEST_ANIMATION_CACHE_PATH)
        for (const char* kind : {"liveThing", "skill", "effect"})
            if (path.find(fmt::format("{}/", kind)) != std::string::npos &&
                (kind != std::string_view("skill") || path.find("/skill/") == std::string::npos)) {
                used[kind].insert(path);
                break;
            }

    std::string text = fmt::format("{}{{\n   dir = {{\n", kBegin);
    // Written from kDir on each run and not read back, so a change to the array shows in the next
    // export.
    for (const char* folder : kDir) text += fmt::format("       '{}',\n", folder);
    text += "   },\n";
    for (const char* section : {"map", "liveThing", "skill", "effect", "sound"}) {
        // Former paths keep their order at the front, and new ones follow in the sorted order of
        // the set.
        std::vector<std::string> paths;
        for (const auto& [place, path] : known[section].entries()) paths.push_back(path.text());
        for (const std::string& path : used[section])
            if (std::ranges::find(paths, path) == paths.end()) paths.push_back(path);
        text += fmt::format("   {} = {{\n", section);
        for (const std::string& path : paths)
            if (Files::exists(path)) text += fmt::format("       \"{}\",\n", path);
        text += "   },\n";
    }
    // Closes the list and appends the program. Called with "dir" it prints the folders, with "all"
    // the paths of the other sections, with "zip" just the names of those sections. The first
    // brace must stay alone on its line, since kEnd looks for it.
    text += R"(}
local what = ...
for name, paths in pairs(list) do
    if name == "dir" and what == "dir" or name ~= "dir" and what == "all" then
        for _, path in ipairs(paths) do print(path) end
    elseif name ~= "dir" and what == "zip" then
        print(name)
    end
end
return list)";
    if (!Files::write(file, text)) Logger::error("Can't write", file);
}
