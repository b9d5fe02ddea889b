// The small routines that all windows call: red dots, levels, heads, words, times, and the loading screen.
#include <random>

#include <SDL_image.h>
#include <gmock/gmock.h>

#include "controls/CDButton.h"
#include "controls/CountPicker.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/item/Price.h"
#include "core/patch/ServerInfo.h"
#include "core/skill/ShowProgress.h"
#include "core/skill/SkillProgress.h"
#include "core/system/App.h"
#include "core/system/GlobalManager.h"
#include "core/system/PoolManager.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResCacheManager.h"
#include "core/system/ResPathManager.h"
#include "core/system/SystemUtils.h"
#include "core/system/TimeUtils.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"
#include "engine/node/Action.h"
#include "engine/ui/Layout.h"
#include "gui/login/LoadingUI.h"
#include "tests/Game.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The game is a base, so it is set up anew for each test, and the tests hang their nodes directly
// into its running scene.
struct Display : testing::Test, Game {
    static Node& scene() { return *Stage::scene(); }
};

// --- Red dots

TEST_F(Display, ADotStaysInItsCornerAndHasATextOnlyWhileOneIsGiven) {
    // The dot sits 10 in from both edges: 90, 40 on a button of 100 by 50. When the size changes
    // it has to follow, because a button may get its picture, and with it its size, after the dot.
    auto* button = scene().make<Node>(Size{100, 50});
    Image* dot = GM::updateRedPoint(button, true);
    ASSERT_TRUE(dot);
    EXPECT_EQ(dot->position(), (Vec2{90, 40}));
    button->setSize(200, 80);  // its picture has come
    EXPECT_EQ(dot->position(), (Vec2{190, 70}));

    const float round = dot->size().width;
    // A second call updates the same dot. The place given here is not taken over, since the dot
    // already has one; its outer edge stays at 70 plus half the round dot's height, and it grows
    // wide enough for the number.
    EXPECT_EQ(GM::updateRedPoint(button, true, {.pos = Vec2{5, 5}, .text = "99+"}), dot);
    EXPECT_EQ(dot->position().y + dot->size().height / 2, 70 + round / 2);
    EXPECT_EQ(dot->child<Label>("redNum")->text(), "99+");
    EXPECT_GT(dot->size().width, dot->child("redNum")->size().width);
    // A call without a text takes the number away and gives the dot its round width back.
    GM::updateRedPoint(button, true);
    EXPECT_FALSE(dot->child("redNum"));
    EXPECT_EQ(dot->size().width, round);

    EXPECT_TRUE(GM::hasRedPoint(button));
    // Turning the dot off removes it and returns null, so the next call makes a new one, and that
    // one does take the place it is given. A missing button is accepted and gets nothing.
    EXPECT_FALSE(GM::updateRedPoint(button, false));
    EXPECT_THAT(button->children(), IsEmpty());
    EXPECT_EQ(GM::updateRedPoint(button, true, {.pos = Vec2{5, 6}})->position(), (Vec2{5, 6}));
    EXPECT_FALSE(GM::updateRedPoint(nullptr, true));
}

TEST_F(Display, AHintBubbleShowsForItsLevelsAndStaysWithTheDot) {
    table("redTipsMain", R"({
        "1": {"buttonName": "Ride", "type": 2, "level": [15, 20], "content": "坐骑"},
        "2": {"buttonName": "Plain", "type": 0, "level": [1, 99], "content": "无"},
        "3": {"buttonName": "NoLevel", "type": 1, "level": [], "content": "无"}})");
    // The hook reads this variable by reference, so setting it changes the role's level for the
    // next call.
    int level = 0;
    Hooks::roleLevel.provide(*this, [&] { return level; });
    struct {
        const char* button;
        int level;
        bool bubble;
    } const cases[] = {
        {"Ride", 14, false},
        {"Ride", 15, true},
        {"Ride", 20, true},
        {"Ride", 21, false},
        {"Plain", 20, false},
        {"NoLevel", 20, false},
        {"Other", 20, false},
    };
    // Both ends of the range belong to it: 15 and 20 show the bubble, 14 and 21 do not. Type 0, an
    // empty range and a button without a row give none.
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.button) + " " + std::to_string(c.level));
        auto* button = scene().make<Node>(Size{80, 80});
        button->setName(c.button);
        level = c.level;
        GM::updateRedPoint(button, true);
        EXPECT_EQ(button->child("redBubble") != nullptr, c.bubble);
        // The bubble is decided when the dot appears. A level that leaves the range later neither
        // removes it nor adds one; it goes only together with the dot.
        level = 99;
        GM::updateRedPoint(button, true);
        EXPECT_EQ(button->child("redBubble") != nullptr, c.bubble);
        GM::updateRedPoint(button, false);
        EXPECT_FALSE(button->child("redBubble"));
    }
}

// --- Levels

TEST_F(Display, APeakLevelIsMarkedAndTheMarkGoesWithIt) {
    auto* text = scene().make<Label>("", 20);
    auto* number = scene().make<Label>("", 20);
    auto* badge = scene().make<Image>("UIImages/some_dengji_bg1.png");
    // Remembered because the badge has to come back to its own picture after it has worn the one
    // for peak levels.
    const std::string own = badge->path(), peak = "UIImages/main_dengji_bg4.png";
    // Levels up to 370 are ordinary and those above count anew: 371 is peak 1, and 600 is 600 -
    // 370 = 230. The same three nodes go through all the steps, back and forth, so a mark that is
    // left over from the step before shows up.
    struct {
        int level;
        const char *text, *number;
        bool isPeak;
    } const steps[] = {
        {370, "Lv.370", "370", false},
        {371, "1", "1", true},
        {600, "230", "230", true},
        {37, "Lv.37", "37", false},
        {400, "30", "30", true},
        {30, "Lv.30", "30", false},
    };
    for (const auto& s : steps) {
        SCOPED_TRACE(s.level);
        GM::showRoleLevStr(s.level, text);
        GM::showRoleLevImg(s.level, number, badge);
        EXPECT_EQ(text->text(), s.text);
        EXPECT_EQ(number->text(), s.number);
        EXPECT_EQ(badge->path(), s.isPeak ? peak : own);
        // Compares the label with a bare one of the same text: it has to be more than 15 wider at
        // a peak level, and must not be at an ordinary one.
        EXPECT_EQ(text->size().width > Label(s.text, 20).size().width + 15, s.isPeak);  // room for the mark
    }
    // A picture that the caller names wins over the one that the badge had before its peak level.
    GM::showRoleLevImg(380, number, badge);
    GM::showRoleLevImg(38, number, badge, "UIImages/main_dengji_bg1.png");
    EXPECT_EQ(badge->path(), "UIImages/main_dengji_bg1.png");
}

// --- Items

struct Shown : UIer {
    // Draws nothing and keeps the arguments that it was opened with, so that a test can read what
    // a routine passed on.
    explicit Shown(const Args& args) : args(args) {}
    Args args;
};

TEST_F(Display, TheFirstShortageOpensTheTipsOfItsItem) {
    UIer::define("ItemSourceTips", [](const Args& args) { return std::make_unique<Shown>(args); });
    // The bag holds 10 of item 1 and 2 of any other, and there are 50 of each currency.
    Hooks::bagItemNum.provide(*this, [](int bid) { return bid == 1 ? 10 : 2; });
    Hooks::roleAsset.provide(*this, [](int) { return 50; });
    const int money = GameConfig::MoneyCodeMap("coin_bind");
    const auto items = [](int bid, int64_t num) { return Reward{.bid = bid, .num = num}; };
    // Having exactly as much as is asked is enough: 10 of 10 and 50 of 50 open nothing. In the
    // third list both 7 and 8 are short and the first is named. A currency that is short, 51 of
    // 50, is named by its item and not by its code.
    struct {
        std::vector<Price> list;
        int item;
    } const cases[] = {
        {{}, 0},
        {{items(1, 10), {money, 50}}, 0},
        {{items(1, 10), items(7, 3), items(8, 3)}, 7},
        {{{money, 51}, items(7, 3)}, GameConfig::MoneyCodeMap(money).itemBid},
    };
    for (const auto& c : cases) {
        scene().removeChildren();
        EXPECT_EQ(GM::showItemSourceTips(c.list), c.item != 0);
        ASSERT_EQ(scene().children().size(), c.item ? 1u : 0u);
        if (!c.item) continue;
        EXPECT_EQ(dynamic_cast<Shown&>(*scene().children()[0]).args.get<int>(0), c.item);
    }
}

TEST_F(Display, QuickPurchasesAskOnceAndFromTheRightPlace) {
    UIer::define("ItemSourceTips", [](const Args& args) { return std::make_unique<Shown>(args); });
    UIer::define("common.NewQuickBuy", [](const Args& args) { return std::make_unique<Shown>(args); });
    // Item 1 can be bought at either source, item 2 only by exchange and item 3 nowhere. As item 1
    // comes out with the shop, the shop has to be preferred where both would do.
    Hooks::isQuickBuy.provide(
        *this, [](int bid, int source) { return bid == 1 || (bid == 2 && source == GameConfig::GoodsSource::Exchange); });
    Hooks::isQuickBuyTips.provide(*this, [](std::string_view key) { return key == "silent"; });
    int bought = 0;
    // Empties the scene first, so that the window it finds comes from this call, and gives that
    // window's name, or an empty text if none opened.
    const auto check = [&](int bid, const char* key) {
        scene().removeChildren();
        GM::quickBuyCheck(key, bid, 5, [&] { ++bought; });
        return scene().children().empty() ? std::string() : dynamic_cast<UIer&>(*scene().children()[0]).layerName();
    };
    EXPECT_EQ(check(1, "loud"), "common.NewQuickBuy");
    auto* window = static_cast<Shown*>(UIManager::getRunningUILayer("common.NewQuickBuy"));
    ASSERT_TRUE(window);
    EXPECT_EQ(window->args.get<int>(1), GameConfig::GoodsSource::Shop);
    GM::quickBuyCheck("loud", 2, 5);  // it is open already
    EXPECT_EQ(scene().children().size(), 1u);
    EXPECT_EQ(check(2, ""), "common.NewQuickBuy");
    EXPECT_EQ(static_cast<Shown*>(UIManager::getRunningUILayer("common.NewQuickBuy"))->args.get<int>(1), GameConfig::GoodsSource::Exchange);
    EXPECT_EQ(check(3, "loud"), "ItemSourceTips");
    // The windows that opened so far only ask. The purchase itself runs at once, and without a
    // window, for the key that is set to be silent.
    EXPECT_EQ(bought, 0);
    EXPECT_EQ(check(1, "silent"), "");
    EXPECT_EQ(bought, 1);
}

// --- Words

// The rule as it is told: a window of characters that grows from each start.
bool holdsListedWord(const std::string& text, const std::set<std::string>& words) {
    std::vector<std::string> characters;
    for (char byte : text) {
        // In UTF-8 a byte of the form 10xxxxxx continues a character and any other begins one.
        // Stray continuing bytes at the start belong to no character and are dropped; behind a
        // character they become a part of it, so "毒\x80" is no longer "毒".
        if ((byte & 0xc0) != 0x80) characters.emplace_back();
        if (!characters.empty()) characters.back() += byte;
    }
    for (size_t i = 0; i < characters.size(); ++i) {
        std::string window;
        // The window ends at fifteen characters, so a longer word can stand in the list without
        // being found.
        for (size_t j = i; j < characters.size() && j - i < 15; ++j)
            if (words.contains(window += characters[j])) return true;
    }
    return false;
}

TEST_F(Display, SensitiveWordsAreFoundWhereverTheyStand) {
    // Fifteen characters is the longest word that can be found, and the one with "零" before it is
    // a character too long. Other words begin alike, such as "ab" and "abca", so the search may
    // not give up on the longer or miss the shorter.
    const std::string fifteen = "一二三四五六七八九十百千万亿兆";
    const std::set<std::string> words = {"毒", "ab", "abca", "外挂", "外挂大全", "c外c", fifteen, "零" + fifteen};
    std::string json;
    for (const std::string& word : words) json += (json.empty() ? "{" : ",") + fill("\"%s\": true", word);
    // A word that is listed with false does not count as sensitive.
    table("keyWords", json + ", \"好\": false}");

    // The cut of 42 bytes leaves 14 characters of three bytes, one short of the long word. A lone
    // lead byte behind "外挂" begins a new character and does not hide the word, whereas a "挂" that
    // lacks its last byte does not complete it.
    struct {
        std::string text;
        bool found;
    } const cases[] = {
        {"", false},
        {"毒", true},
        {"中毒了", true},
        {"外 挂", false},
        {"好外挂", true},
        {"好", false},
        {"零一二三", false},
        {"x" + fifteen + "y", true},
        {"零" + fifteen.substr(0, 42), false},
        {"\x80\x80毒", true},
        {"毒\x80", false},
        {"外挂\xe5", true},
        {"外\xe6\x8c", false},
    };
    for (const auto& c : cases) EXPECT_EQ(GM::filterSensitiveWords(c.text), c.found) << c.text;

    // The fixed seed gives the same texts in each run, so a failure can be repeated. The pieces
    // are parts of the listed words and a stray byte, which makes hits and near misses frequent.
    std::mt19937 random(7);
    const char* const pieces[] = {"a", "b", "c", "外", "挂", "大", "\x80"};
    int found = 0;
    for (int round = 0; round < 3000; ++round) {
        std::string text;
        for (int length = static_cast<int>(random() % 9); length > 0; --length) text += pieces[random() % std::size(pieces)];
        EXPECT_EQ(GM::filterSensitiveWords(text), holdsListedWord(text, words)) << text;
        found += holdsListedWord(text, words);
    }
    // Without this the comparison could pass on texts that hold no word at all.
    EXPECT_GT(found, 300);
}

// --- Times and numbers

TEST_F(Display, TimesAndNumbersReadAsTheWindowsShowThem) {
    using T = TimeUtils;
    // The moment is 04:05 in UTC, so the dates below are those of UTC+8, eight hours later.
    const int64_t day = 86400, noon = 1'530'417'900;  // 2018-07-01 12:05 in the east
    // Durations below zero read as zero, and the largest unit does not wrap: five days are 120
    // hours. Forms that end in minutes round up, so 3601 seconds are 1 hour 1 minute and a day
    // less one second is already a day; tenths of a second are cut, 65 290 ms giving 01:05.2.
    // Short numbers are cut as well: 123 999 is 12.3万. getConstNum shortens only what divides
    // evenly, so 500 001 is written out. In words, 10 is 十 but 110 is 一百一十.
    struct {
        std::string text;
        const char* expected;
    } const cases[] = {
        {T::sec2HourMinSec(20700), "05:45:00"},
        {T::sec2HourMinSec(-3), "00:00:00"},
        {T::sec2HourMinSec(5 * day + 1), "120:00:01"},
        {T::sec2MinSec(330), "05:30"},
        {T::sec2MinSec(7200), "120:00"},
        {T::mSec2MinSecMSec(65'290), "01:05.2"},
        {T::sec2CHHourMinSec(0), "0时0分0秒"},
        {T::sec2CHHourMinSec(3725), "1时2分5秒"},
        {T::sec2ChinaMinSec(330), "5分30秒"},
        {T::sec2HourMin(3600), "1时0分"},
        {T::sec2HourMin(3601), "1时1分"},
        {T::sec2DayHourMin(3 * day + 5 * 3600 + 60), "3天5时1分"},
        {T::sec2DayHourMin(day), "1天0时0分"},
        {T::sec2DayHourMin(day - 1), "1天0时0分"},
        {T::sec2DayHourMin(1), "1分"},
        {T::sec2DayHourMin(0), "0分"},
        {T::sec2DayOrHourMinSec(day), "1天"},
        {T::sec2DayOrHourMinSec(day - 1), "23:59:59"},
        {T::sec2DayHourOrHourMinOrMinSec(day + 7200), "1天2时"},
        {T::sec2DayHourOrHourMinOrMinSec(7260), "2时1分"},
        {T::sec2DayHourOrHourMinOrMinSec(59), "0分59秒"},
        {T::convertTimeStampToDateStr2(noon), "2018-07-01 12:05"},
        {T::convertTimeStampToDateStr3(noon), "7月1日"},
        {T::convertTimeStampToDateStr4(noon), "12:05"},
        {T::convertTimeStampToDateStr6(noon), "2018年7月1日"},
        {T::convertTimeStampToCNDateStr7(noon), "7月1日12时5分"},

        {getShortNum(99'999), "99999"},
        {getShortNum(123'999), "12.3万"},
        {getShortNum(12'000, true), "1.2万"},
        {getShortNum(99'999'999), "9999万"},
        {getShortNum(100'000'000), "1亿"},
        {getShortNum(2'050'000'000'000), "2万亿"},
        {getShortNum(-123'000), "-12.3万"},
        {getShortNum(0), "0"},
        {getShortNum2(10'500), "1.05万"},
        {getShortNum2(12'345'678), "1234万"},
        {getEngNum(999), "999"},
        {getEngNum(1'250), "1.2K"},
        {getEngNum(3'000'000'000), "3B"},
        {getConstNum(500'000), "50万"},
        {getConstNum(500'001), "500001"},
        {getConstNum(0), "0"},
        {numToChar(0), "零"},
        {numToChar(10), "十"},
        {numToChar(12), "十二"},
        {numToChar(20), "二十"},
        {numToChar(105), "一百零五"},
        {numToChar(110), "一百一十"},
        {numToChar(1'005), "一千零五"},
        {numToChar(10'050), "一万零五十"},
        {numToChar(120'000), "十二万"},
        {numToChar(100'000'001), "一亿零一"},
        {strVertical("花果山"), "花\n果\n山"},
        {strVertical(""), ""},
        {colorToString({134, 218, 248}), "#86DAF8"},
    };
    for (const auto& c : cases) EXPECT_EQ(c.text, c.expected);
}

// --- Heads

// Holds the requests back until they are answered.
struct HeldWeb : WebCarrier {
    struct Held {
        WebRequest request;
        WebReply reply;
    };
    // Static because the carrier itself is handed over to Web; the tests reach the waiting
    // requests without it. The list therefore outlives a test and has to be cleared by the next.
    static inline std::vector<Held> held;
    void start(WebRequest request, Life, WebReply reply) override { held.push_back({std::move(request), std::move(reply)}); }
    void step() override {}
    static void answer(WebAnswer answer) {
        // Takes the list away before the first reply runs, so a request that is started from
        // within a reply waits in a new list and does not disturb the loop.
        for (Held& h : std::exchange(held, {})) h.reply(answer);
    }
};

std::string picture(int width, int height) {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    // Room for the raw pixels and 1000 bytes for what the format adds; the text is cut to the
    // written length afterwards.
    std::string bytes(static_cast<size_t>(width) * height * 4 + 1000, '\0');
    SDL_RWops* out = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
    // The last argument leaves the stream open, because its position, which is the length of the
    // picture, is read after the saving.
    EXPECT_EQ(IMG_SavePNG_RW(surface, out, 0), 0);
    bytes.resize(static_cast<size_t>(SDL_RWtell(out)));
    SDL_RWclose(out);
    SDL_FreeSurface(surface);
    return bytes;
}

// Puts the held web in place of the real one and names two hosts: the chosen server's, and one
// under the key m7. The hosts are global, so the destructor takes the second away again for the
// tests that follow.
struct Heads : Display {
    std::string cache = folder + "/client/headCache/";
    const std::string career = "icon/head/player/fhead2.jpg";
    Heads() {
        Web::use(std::make_unique<HeldWeb>());
        HeldWeb::held.clear();
        UserDefault::set("ChooseServerHost", "s1.example");
        SystemUtils::setMsrvHosts({{"m7", "m7.example"}});
    }
    ~Heads() override { SystemUtils::setMsrvHosts({}); }
    std::string show(Image* image, int64_t rid, const std::string& server = "zor_1") {
        return ResPathManager::getRoleHead({.career = 2, .face_id = 1, .rid = rid, .srv_id = server, .imageHead = image});
    }
};

TEST_F(Heads, OnlyPlainNamesAndKnownHostsAreFetched) {
    // An address needs a face, a role's number and a server's name. The name becomes a part of the
    // address and of a file's name, so slashes, dots, question marks and a zero byte are refused.
    // A msrv_id replaces the chosen host and must be known; m8 is not, and there is no falling
    // back to the chosen one.
    struct {
        RoleHead head;
        const char* url;
    } const cases[] = {
        {{.career = 2, .face_id = 1, .rid = 5, .srv_id = "zor_1"}, "http://s1.example/avatar/zor_1_5.png"},
        {{.career = 2, .face_id = 1, .rid = 6, .srv_id = "zor_1", .msrv_id = "m7"}, "http://m7.example/avatar/zor_1_6.png"},
        {{.career = 2, .face_id = 1, .rid = 7, .srv_id = "zor_1", .msrv_id = "m8"}, nullptr},
        {{.career = 2, .face_id = 0, .rid = 5, .srv_id = "zor_1"}, nullptr},
        {{.career = 2, .face_id = 1, .srv_id = "zor_1"}, nullptr},
        {{.career = 2, .face_id = 1, .rid = 5}, nullptr},
        {{.career = 2, .face_id = 1, .rid = 5, .srv_id = "../../x"}, nullptr},
        {{.career = 2, .face_id = 1, .rid = 5, .srv_id = "a?b"}, nullptr},
        {{.career = 2, .face_id = 1, .rid = 5, .srv_id = std::string("a\0b", 3)}, nullptr},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.head.srv_id + " " + c.head.msrv_id);
        auto* image = scene().make<Image>();
        RoleHead head = c.head;
        head.imageHead = image;
        const std::string path = ResPathManager::getRoleHead(head);
        // The picture of the career stands in the image from the start, whether or not something
        // is fetched.
        EXPECT_EQ(image->path(), career);
        ASSERT_EQ(HeldWeb::held.size(), c.url ? 1u : 0u);
        if (c.url) EXPECT_EQ(HeldWeb::held[0].request.url, c.url);
        else EXPECT_EQ(path, career);
        // Answers what this case has asked for, so that the next one begins with an empty list.
        HeldWeb::answer({.status = 404});
    }
}

TEST_F(Heads, ACallbackHearsOfThePictureAlsoWithoutAnImage) {
    std::vector<std::string> heard;
    const std::string file = ResPathManager::getRoleHead(
        {.career = 2, .face_id = 1, .rid = 90, .srv_id = "zor_1", .callback = [&](const std::string& path) { heard.push_back(path); }});
    HeldWeb::answer({200, picture(20, 20), ""});
    // The callback hears twice: of the career's picture at once, and of the file when it has come.
    // The path that the call returns is already the file's.
    EXPECT_EQ(heard, (std::vector{career, file}));
}

TEST_F(Heads, OnlyAWholePictureOfAReasonableSizeIsKept) {
    const std::string good = picture(200, 200);
    std::string lying = good;  // says that it is 65 536 pixels wide
    // A PNG has its width in bytes 16 to 19, behind the signature of 8 and the length and type of
    // the first chunk, highest byte first: 0, 1, 0, 0 is 65 536.
    lying.replace(16, 4, std::string("\0\1\0\0", 4));
    struct {
        const char* what;
        WebAnswer answer;
        bool kept;
    } const cases[] = {
        {"good", {200, good, ""}, true},
        {"missing", {404, good, ""}, false},
        {"no answer", {0, "", "timeout"}, false},
        {"empty", {200, "", ""}, false},
        {"a page", {200, "<html>404</html>", ""}, false},
        {"half", {200, good.substr(0, good.size() / 2), ""}, false},
        {"too large", {200, picture(1100, 10), ""}, false},
        {"lying", {200, lying, ""}, false},
    };
    int64_t rid = 100;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        auto* image = scene().make<Image>();
        // A new number for each case, since the outcome for a head is remembered.
        const std::string file = cache + "zor_1_" + std::to_string(++rid) + ".png";
        EXPECT_EQ(show(image, rid), file);
        // The picture that arrives is 200 by 200, but the image has to keep the size that it had
        // before.
        const Size size = image->size();
        HeldWeb::answer(c.answer);
        EXPECT_EQ(image->path(), c.kept ? file : career);
        EXPECT_EQ(image->size(), size);
        EXPECT_EQ(Files::exists(file), c.kept);

        // Neither a kept picture nor a failure is asked for a second time: the image gets the file
        // or the career's picture at once, and no request waits.
        auto* later = scene().make<Image>();  // asked again in the same run
        EXPECT_EQ(show(later, rid), c.kept ? file : career);
        EXPECT_EQ(later->path(), image->path());
        EXPECT_EQ(later->size(), size);
        EXPECT_THAT(HeldWeb::held, IsEmpty());
    }
}

TEST_F(Heads, RowsShareAFetchAndShowOnlyTheirOwnHead) {
    auto *first = scene().make<Image>(), *second = scene().make<Image>(), *reused = scene().make<Image>(), *gone = scene().make<Image>();
    for (Image* image : {first, second, reused, gone}) show(image, 200);
    EXPECT_EQ(HeldWeb::held.size(), 1u);
    // This row now shows another role, one without a face of its own. The answer for the old role
    // is still to come and may not replace the new head.
    ResPathManager::getRoleHead({.career = 1, .rid = 201, .srv_id = "zor_1", .imageHead = reused});
    // The image is gone by the time the answer comes, and the reply has to do without it.
    gone->removeFromParent();
    Stage::endFrame();
    HeldWeb::answer({.status = 200, .body = picture(64, 64)});
    EXPECT_EQ(first->path(), cache + "zor_1_200.png");
    EXPECT_EQ(second->path(), first->path());
    EXPECT_EQ(reused->path(), "icon/head/player/fhead1.jpg");
}

// --- The loading screen

struct Scene : SceneReady {
    // Registers itself as the one who is asked whether the scene is ready; the test turns the
    // flag.
    Scene() { provide(); }
    bool isReady() const override { return ready; }
    bool ready = false;
};

TEST_F(Display, TheLoadingScreenFillsAtItsPaceAndWaitsForTheScene) {
    struct {
        int ready, end;
    } const cases[] = {{0, 51}, {50, 51}, {80, 80}};  // steps
    // The bar gains 2 percent a step and is full at step 50; the screen closes a step later if the
    // scene is ready. With a scene that is ready at 80, it stands full from 50 to 79 and closes in
    // step 80.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.ready);
        Scene main;
        int ended = 0;
        EventManager::on(*this, EVENT_LOADING_UI_END, [&] { ++ended; });
        auto loading = std::make_unique<LoadingUI>();
        // The scene takes over the screen, so the test only watches it; the reference turns empty
        // when the screen closes itself.
        Weak<LoadingUI> screen = loading.get();
        scene().add(std::move(loading))->start();
        // A second start must change nothing; the percentages below would show a doubled pace.
        screen->start();  // runs already
        for (int step = 1; step < c.end; ++step) {
            main.ready = step >= c.ready;
            App::step();
            ASSERT_TRUE(screen) << step;
            EXPECT_EQ(screen->find<ProgressBar>("LoadingBar")->percent(), static_cast<float>(std::min(step * 2, 100)));
        }
        EXPECT_EQ(ended, 0);
        main.ready = true;
        App::step();
        EXPECT_FALSE(screen);
        EXPECT_EQ(ended, 1);
        // The listener writes to a counter that ends with this round, and left in place it would
        // also hear the next one.
        EventManager::remove(EVENT_LOADING_UI_END, *this);
    }
}

TEST_F(Display, TheLoadingPictureFollowsTheCalendar) {
    table("dailyOpen", R"({"misc": {"open_days": 7, "open_loading": "open.jpg"}})");
    const int64_t now = GM::getCurServerTime();
    const auto festival = [](int64_t from, int64_t to, const char* name) {
        return fill(R"({"startTime": %d, "endTime": %d, "pic": "%s.jpg"})", from, to, name);
    };
    // At this very moment the first festival is over, as its end does not belong to it, the second
    // has just begun, and the third is a second away.
    table("daily",
        "{\"date\": [[" + festival(now - 9, now, "early") + "," + festival(now, now + 9, "late") + "," +
            festival(now + 1, now + 9, "next") + "]]}");
    const auto shown = [] { return LoadingUI().find<Image>("ImageGround")->path(); };
    EXPECT_EQ(shown(), "late.jpg");  // the server's age is not known yet
    // The seventh day still counts as new and wins over a festival; on the eighth the calendar
    // decides again.
    ServerInfo::openDays = 7;
    EXPECT_EQ(shown(), "open.jpg");
    ServerInfo::openDays = 8;
    EXPECT_EQ(shown(), "late.jpg");
    table("daily", "{}");
    EXPECT_THAT(shown(), testing::AnyOf("UIImages/custom/loading1.jpg", "UIImages/custom/loading2.jpg"));
}

TEST_F(Display, ANewServerHasItsLoadingPictureFromTheSecondEntryOn) {
    createRole("悟空");
    run(3);
    // The first entry only leaves behind what the loading screen needs to know of the server; it
    // shows in the picture after the restart.
    GM::restartGame();
    run();
    start();
    EXPECT_EQ(LoadingUI().find<Image>("ImageGround")->path(), "UIImages/custom/kaifuloading.jpg");
}

// --- What shows for a while

TEST_F(Display, BarsAndBubblesEndInTime) {
    // All three last one second, given as 1000 milliseconds to the bubble and as 1 to the others.
    // They are looked at after 0.9 and after 1.4 seconds.
    Weak<Node> bubble = scene().add(UIer::create("SysBubble", Args("俺老孙来也", 1000, false)));
    Weak<Node> charge = scene().add(SkillProgress::create(1));
    auto* busy = scene().make<ShowProgress>();
    int done = 0;
    busy->setTime(1);
    // The bar is disposed of from within its own callback, which has to work while the bar is
    // still running its last step. The count shows that it is called once.
    busy->start("采集中...", [&] { ++done, busy->dispose(); });
    Weak<ShowProgress> bar = busy;
    run(.9);
    EXPECT_TRUE(bubble && charge && bar && bar->isRun());
    run(.5);
    EXPECT_TRUE(!bubble && !charge && !bar);
    EXPECT_EQ(done, 1);
}

TEST_F(Display, ACoolDownShowsWhatIsLeftAndFreesItsButton) {
    auto* button = scene().make<Button>();
    button->setSize(90, 90);
    button->setPosition(200, 200);
    CDButton skill(*button, 3);
    int used = 0;
    skill.setCDButtonCallBack([&](CDButton& tapped) { used += tapped.skillIndex; });
    const auto seconds = [&] { return isShown("fnt") ? text("fnt") : ""; };
    // Dims the button and shows its cover, as is done before a cool-down is played. Both times are
    // in milliseconds: the whole, and what has passed of it.
    const auto start = [&](double total, double elapsed) {
        button->setBright(false);
        skill.setGrayVisible(true);
        skill.playCD(total, elapsed);
    };
    // Leaves 2500 ms, shown rounded up as 3; a second later 1500 ms read as 2. After another 1.6
    // seconds the time is over, and number, sweep and cover are gone.
    start(12000, 9500);
    EXPECT_EQ(seconds(), "3");
    run(1);
    EXPECT_EQ(seconds(), "2");
    EXPECT_TRUE(isShown("pt") && isShown("gray"));
    run(1.6);
    EXPECT_EQ(seconds(), "");
    EXPECT_TRUE(button->isBright() && !isShown("pt") && !isShown("gray"));

    // Hides only the number; the sweep goes on.
    skill.setVisibleFnt(false);
    start(5000, 0);
    EXPECT_TRUE(seconds().empty() && isShown("pt"));
    start(1000, 4000);  // it was over before it came
    EXPECT_TRUE(!skill.isCoolingDown() && button->isBright());
    start(5000, 0);
    // Ends a running cool-down early and has to leave the button as usable as one that ran out.
    // The tap then reports the index 3 that was given above.
    skill.resetCD();
    run(0.1);
    EXPECT_TRUE(!isShown("pt") && button->isBright());
    button->tap();
    EXPECT_EQ(used, 3);
}

TEST_F(Display, ACountGoesOnWhileItsButtonIsHeld) {
    Node* part = scene().add(Layout::build("CommonUI.ShuLiang"));
    part->setPosition(300, 300);
    run();
    int changes = 0;
    CountPicker count(*part, [&] { ++changes; });
    count.setRange(1, 9);
    // Touches the middle of the button, holds it for the given time and lets go. The second that
    // runs afterwards would show a count that goes on without the finger.
    const auto press = [&](const char* name, double seconds) {
        Node& button = shown(name);
        const Vec2 at = button.toScreen({button.size().width / 2, button.size().height / 2});
        Stage::touch(Touch::Begin, at);
        run(seconds);
        Stage::touch(Touch::End, at);
        run(1);
    };
    press("Button_Jia", 0.1);
    EXPECT_EQ(count.value(), 2);
    press("Button_Jia", 0.6);
    EXPECT_GT(count.value(), 3);
    press("Button_Jia", 3);
    EXPECT_EQ(text("Text_ShuLiang"), "9");
    // From 1 to 9 there are eight steps, and each is reported once. Holding on at the upper end
    // reports nothing more, nor does setting the range.
    EXPECT_EQ(changes, 8);
}

TEST_F(Display, PicturesAreKeptAsLongAsTheirPolicySays) {
    using namespace GameConfig::ClearType;
    // Longer than any wait below, which is capped at 4000 seconds.
    enum { Never = 100'000 };
    struct {
        int policy, seconds;
        bool sceneChanges;
    } const cases[] = {
        {IMMEDIATELY, 1, false},
        {DELAY_HALF_M, 30, false},
        {DELAY_FIVE_M, 300, false},
        {CHNAGE_SCENE_AND_DELAY, 30, true},
        {CHNAGE_SCENE_AND_DELAY, Never, false},
        {LOW_MEMORY, Never, false},
        {NEVER, Never, false},
    };
    const auto sleep = [](int seconds) {
        for (int i = 0; i < seconds; ++i) TimerTool::step(1);
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.policy);
        // Watches the picture without keeping it, so that it expires when the cache lets go.
        std::weak_ptr<const Picture> picture;
        {
            // As long as this owner lives the picture is in use, and 400 seconds, more than the
            // longest delay of 300, do not remove it. The delay begins when the block ends.
            Owner owner;
            ResCacheManager::loadImage(
                owner, "UIImages/kept_" + std::to_string(c.policy) + ".png", c.policy, [&](const PictureRef& loaded) { picture = loaded; });
            sleep(400);
            EXPECT_FALSE(picture.expired());
        }
        if (c.sceneChanges) ResCacheManager::changeScene();
        // Looks a second before the time is up and a second after it. For the immediate policy
        // that means no wait at all at first, and the picture is still there.
        sleep(std::min(c.seconds, 4000) - 1);
        EXPECT_FALSE(picture.expired());
        sleep(2);
        EXPECT_EQ(picture.expired(), c.seconds != Never);
        // Clearing what is unused takes the pictures that still wait for a scene or for low
        // memory, but not those of the policy NEVER.
        ResCacheManager::removeAllUnused();
        EXPECT_EQ(picture.expired(), c.policy != NEVER);
    }
}

TEST_F(Display, PooledNodesAreUsedAgain) {
    auto* label = scene().add(PoolManager::take<Label>());
    bool ran = false;
    // The label gives itself back in the middle of its own sequence. The rest of that sequence
    // must not run, or it would act on a node that may already serve elsewhere.
    label->run(Act::sequence(Act::call([&] { PoolManager::giveBack(*label); }), Act::delay(.1), Act::call([&] { ran = true; })));
    run(.5);
    EXPECT_FALSE(ran);
    EXPECT_THAT(scene().children(), IsEmpty());
    // The pool goes by type: a request for an image may not get the label, which is still there
    // for the next one who asks for a label.
    EXPECT_NE(static_cast<Node*>(PoolManager::take<Image>().get()), label);
    EXPECT_EQ(PoolManager::take<Label>().get(), label);
    PoolManager::removeAll();
}

}  // namespace
