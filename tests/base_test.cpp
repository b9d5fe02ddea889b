// The floor that everything stands on: values, texts, the clock and chance.
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/base/Value.h"

TEST(Value, ReadsJsonAndAnswersNeutrallyForWhatIsMissing) {
    Value table = Value::parseJson(
        R"({"7000": {"text": "欢迎来到%s", "type": 4}, "list": [1, 2.5, "12", true, null], "big": 1e300, "u": 18446744073709551615})");
    ASSERT_TRUE(table.isMap());
    // A number as key finds the text key "7000".
    EXPECT_EQ(table[7000]["text"].text(), "欢迎来到%s");
    EXPECT_EQ(table["list"].at(2).toInt(), 12);
    EXPECT_EQ(table["list"].at(1).toText(), "2.5");
    EXPECT_TRUE(table["list"].at(3).toBool());
    // Numbers too large for the type asked for stop at its upper end and do not wrap around.
    EXPECT_EQ(table["big"].toInt(), 2147483647);
    EXPECT_EQ(table["u"].toInt64(), std::numeric_limits<int64_t>::max());

    // Each step into something missing gives an empty value again, so a whole chain can be read
    // without checks in between. The fallback is used at the end.
    const Value& nothing = table["no"][5]["such"].at(3);
    EXPECT_FALSE(nothing);
    EXPECT_EQ(nothing.toInt(7), 7);
    EXPECT_EQ(nothing.text("absent"), "absent");
    EXPECT_TRUE(table[7000]["text"]["deeper"].items().empty());
    // A text counts as a number only as a whole: neither its leading digits nor "nan" are
    // accepted.
    EXPECT_EQ(Value("12 pieces").toInt(-1), -1);
    EXPECT_EQ(Value("nan").toDouble(-1), -1);
}

TEST(Value, BrokenTextsGiveNothingAndSayWhy) {
    // Nesting this deep has to be refused before it exhausts the stack. The last text closes all
    // its brackets, so there the depth is the only thing wrong with it.
    std::string deep(100000, '[');
    for (const std::string& text : {std::string(), std::string("{\"a\":1"), std::string("[1,]"), std::string("{} x"),
             std::string("[\"\xff\"]"), deep, deep + std::string(deep.size(), ']')}) {
        std::string error;
        EXPECT_FALSE(Value::parseJson(text, &error)) << text.substr(0, 20);
        EXPECT_FALSE(error.empty()) << text.substr(0, 20);
    }
    // Among these are a call, which is refused and not carried out, and a table used as a key.
    for (const std::string& text : {std::string("{a=1"), std::string("a="), std::string("[1]"), std::string("{a=1}}"), std::string("'open"),
             std::string("a=os.exit()"), std::string("[{}]=1"), std::string(100000, '{')}) {
        std::string error;
        EXPECT_FALSE(Value::parseLiteral(text, &error)) << text.substr(0, 20);
        EXPECT_FALSE(error.empty()) << text.substr(0, 20);
    }
}

TEST(Value, ReadsTheTableForm) {
    // The outer braces may be missing, and entries without a key are numbered from 1. A number and
    // the same number in quotes give the same key, and \65 is the character with the decimal code
    // 65, "A". An empty text is an empty table here, though it is an error in JSON.
    struct {
        const char* text;
        const char* json;
    } cases[] = {
        {"[0] = '武器',[1] = \"副手\",", R"({"0":"武器","1":"副手"})"},
        {" {files = {[1251] = {size = 2048, md5 = 'ab'}, ['1252'] = {size=1.5e3}}} ",
            R"({"files":{"1251":{"size":2048,"md5":"ab"},"1252":{"size":1500}}})"},
        {"{{S='a\\'\\n\\65'}},{-3}", R"({"1":{"1":{"S":"a'\nA"}},"2":{"1":-3}})"},
        {"{{{S='a'}}}", R"({"1":{"1":{"S":"a"}}})"},
        {"", "{}"},
    };
    for (auto& [text, json] : cases) {
        std::string error;
        EXPECT_EQ(Value::parseLiteral(text, &error).toJson(), json) << text << ": " << error;
    }
}

TEST(Value, LargeMapsKeepTheirOrderAndTheLastOfEqualKeys) {
    std::vector<Value::Entry> rows;
    for (int i = 0; i < 5000; ++i) rows.emplace_back(std::to_string(i * 7), i);
    // The key "14" exists already as the third row. The new value replaces the old one there, so
    // the size stays 5000 and the order does not change.
    rows.emplace_back("14", "again");
    Value table = Value::map(std::move(rows));
    EXPECT_EQ(table.size(), 5000u);
    EXPECT_EQ(table.entries()[2].first, "14");
    EXPECT_EQ(table[14].text(), "again");
    // Starts behind row 2, which holds a text by now.
    for (int i = 3; i < 5000; ++i) ASSERT_EQ(table[i * 7].toInt(), i);
    EXPECT_FALSE(table[15]);
    EXPECT_EQ(Value::parseJson(table.toJson()), table);
}

TEST(Format, FillsEveryPlaceholderAndSurvivesWrongOnes) {
    EXPECT_EQ(fill("%s获得%d个%s", "悟空", 3, std::string("蟠桃")), "悟空获得3个蟠桃");
    // The value for %c is a code point, and 0x609F is 悟.
    EXPECT_EQ(fill("%02d:%02d %0.1f%% %.2fMB %x %c", 7, 5, 33.333, 13.666, 255, 0x609F), "07:05 33.3% 13.67MB ff 悟");
    // The sign counts towards the width and stands before the zeros: -42 in five places is -0042.
    EXPECT_EQ(fill("%06d|%5d|%-5d|%+d|%05d", 1250, 42, 42, 7, -42), "001250|   42|42   |+7|-0042");
    // Width and precision count characters, not bytes. Two Chinese characters in a width of 4 get
    // two blanks.
    EXPECT_EQ(fill("%4s|%-4s|%.1s", "悟空", "悟空", "悟空"), "  悟空|悟空  |悟");
    EXPECT_EQ(fill("%s %s %d", 85.0, 0.5, 2.9), "85 0.5 2");

    EXPECT_EQ(fill("%d %s", 1), "1 %s");  // a value is missing
    EXPECT_EQ(fill("%d", 1, 2, 3), "1");  // too many
    // A text that holds a number is used as one: "2.25" lies exactly between two results and goes
    // to the even digit, 2.2. Other texts are put in as they are.
    EXPECT_EQ(fill("%d|%.1f|%d", "悟空", "2.25", "17"), "悟空|2.2|17");  // of another kind
    EXPECT_EQ(fill("攻击+50%的伤害 %q %", 1), "攻击+50%的伤害 %q %");  // no placeholders at all
    EXPECT_EQ(fill("%n%s", "%s%n"), "%n%s%n");  // a value is never read as a format
    // A huge width or precision must not make a huge text.
    EXPECT_LT(fill("%999999999d %.999999999f", 1, 1.0).size(), 1000u);
    EXPECT_EQ(fill("%d", 1e300), "9223372036854775807");
}

TEST(Format, TextsFromOutsideAreHarmless) {
    EXPECT_EQ(escapeMarkup("<a href='1|2'>\"&悟空"), "&lt;a href=&apos;1|2&apos;&gt;&quot;&amp;悟空");

    // Each broken byte becomes one replacement character: the two bytes of a cut-off character
    // give two. In the last case the literal is split, because the "a" would otherwise be read as
    // part of the hexadecimal number.
    struct {
        const char* text;
        std::u32string_view characters;
    } cases[] = {
        {"a悟🐒", U"a悟🐒"},
        {"\xe6\x82", U"\ufffd\ufffd"},  // cut off
        {"\xc0\xaf", U"\ufffd\ufffd"},  // a longer form than needed
        {"\xed\xa0\x80", U"\ufffd\ufffd\ufffd"},  // half of a pair
        {"\xff"
         "a",
            U"\ufffd"
            U"a"},
    };
    for (auto& [text, characters] : cases) {
        EXPECT_EQ(toCharacters(text), characters) << text;
        EXPECT_EQ(characterCount(text), characters.size()) << text;
    }
    EXPECT_EQ(toUtf8(U"a悟🐒\xd800"), "a悟🐒\uFFFD");

    EXPECT_EQ(parseWhole("-12", 0), -12);
    // Anything but a plain whole number in range gives the fallback, even a plus sign, a blank or
    // too many digits.
    for (const char* text : {"", " 1", "1 ", "1.0", "+1", "99999999999999999999", "1a"}) EXPECT_EQ(parseWhole(text, -7), -7) << text;
    // Empty parts are kept, also behind the last separator, so that positions in a record do not
    // shift.
    EXPECT_EQ(splitText("1||2|", '|'), (std::vector<std::string>{"1", "", "2", ""}));
    EXPECT_EQ(trimText(" \t悟 空\r\n"), "悟 空");
    EXPECT_EQ(trimText("　 四　圣 　"), "四　圣") << "the blanks of Chinese keyboards are as wide as a character";
    EXPECT_EQ(trimText(" 　 "), "");
}

TEST(Clock, StandsStillUntilItIsMovedAndKeepsItsOwnZone) {
    // The half second is cut off by time() but kept by now(), so another half makes it the next
    // full second.
    Clock::useManual(1'700'000'000.5);  // 2023-11-15 06:13:20 in China
    EXPECT_EQ(Clock::time(), 1'700'000'000);
    Clock::advance(0.5);
    EXPECT_EQ(Clock::now(), 1'700'000'001);
    std::tm day = Clock::local(Clock::time());
    // Months count from 0 in this structure, hence the + 1.
    EXPECT_EQ(fill("%d-%d %d:%d:%d", day.tm_mon + 1, day.tm_mday, day.tm_hour, day.tm_min, day.tm_sec), "11-15 6:13:21");
    EXPECT_EQ(Clock::fromLocal(day), Clock::time());
    // The clock is shared by the whole program, so a later test would otherwise find it standing
    // still.
    Clock::useDevice();
    EXPECT_GT(Clock::now(), 1'700'000'001);
}

TEST(Random, RepeatsItselfForASeedAndKeepsItsBounds) {
    auto draw = [](uint64_t seed) {
        Random::seed(seed);
        std::vector<int> drawn;
        for (int i = 0; i < 200; ++i) drawn.push_back(Random::between(-2, 3));
        return drawn;
    };
    std::vector<int> drawn = draw(5);
    EXPECT_EQ(drawn, draw(5));
    EXPECT_NE(drawn, draw(6));
    // Both bounds belong to the range. With six possible values in 200 draws from a fixed seed,
    // both ends turn up on each run.
    EXPECT_EQ(*std::min_element(drawn.begin(), drawn.end()), -2);
    EXPECT_EQ(*std::max_element(drawn.begin(), drawn.end()), 3);
    EXPECT_EQ(Random::index(0), 1);
    EXPECT_LT(Random::real(), 1);
}

TEST(Logger, WritesOneLineACallAndOnlyWhatTheLevelAllows) {
    std::vector<std::string> lines;
    Logger::listen([&](Logger::Level, const std::string& line) { lines.push_back(line); });
    Logger::info("充值：", 6, "{}", 0.5);
    // A line break in the text is written as a backslash and an n, which keeps the entry on one
    // line.
    Logger::warn("two\nlines");
    Logger::setLevel(Logger::Warn);
    Logger::info("not this");
    // Level and listener are shared, so both are put back before the comparison. The listener
    // refers to the local lines and must not outlive them.
    Logger::setLevel(Logger::Debug);
    Logger::listen({});
    EXPECT_EQ(lines, (std::vector<std::string>{"充值： 6 {} 0.5", "two\\nlines"}));
}
