// Texts on the screen: labels, rich texts, text fields and their fonts.
#include <unistd.h>

#include <filesystem>

#include <SDL.h>
#include <SDL_image.h>

#include "engine/base/Format.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/LineBreak.h"
#include "engine/ui/RichText.h"
#include "engine/ui/TextField.h"

namespace {

// Gives each test an open stage with an empty scene and closes it afterwards. Fonts, the focused
// field, the animation maker, the device and the search paths are reached through static calls, so
// a test that changes one of the latter three puts it back itself.
class Text : public testing::Test {
protected:
    Text() {
        Stage::open({});
        Stage::setScene(std::make_unique<Node>());
    }
    ~Text() override { Stage::close(); }

    // The point is in the node's own coordinates. Begin and End at the same place make it a tap
    // and not a drag.
    static void tapAt(const Node& node, Vec2 point) {
        Stage::touch(Touch::Begin, node.toScreen(point));
        Stage::touch(Touch::End, node.toScreen(point));
    }
    // How many points of the screen are not those of its ground.
    static int inked(Bitmap picture = Stage::snapshot()) {
        // The corner pixel stands for the ground, so a test must keep its nodes away from it.
        const Color ground = picture.at(0, 0);
        return static_cast<int>(std::count_if(picture.pixels.begin(), picture.pixels.end(), [&](Color c) { return !(c == ground); }));
    }
};

}  // namespace

TEST(LineBreak, FollowsTheRulesOfBothScripts) {
    const struct {
        std::string text;
        float width;
        // Decides whether a run of letters or digits stays whole. At width 60, 得 (20) and 12345
        // (50) need 70, so the number gets its own line; without the rule the line is filled up to
        // 得1234, which is exactly 60.
        bool words;
        std::vector<std::string> lines;
    } cases[] = {
        {"一二三四五", 40, true, {"一二", "三四", "五"}},
        {"一二，三", 40, true, {"一", "二，", "三"}},  // no closing sign starts a line
        {"一（二三）", 40, true, {"一", "（二", "三）"}},  // no opening sign ends one
        {"得12345元", 60, true, {"得", "12345", "元"}},  // numbers stay whole
        {"得12345元", 60, false, {"得1234", "5元"}},
        {"abcdefgh", 40, true, {"abcd", "efgh"}},  // unless they can't
        {"ab cd ef", 50, true, {"ab cd ", "ef"}},  // the blank that ends a line takes no room
        {"一\n\n二\n", 40, true, {"一\n", "\n", "二\n"}},
        {"，，，，", 40, true, {"，，", "，，"}},
        {"一二", 5, true, {"一", "二"}},
    };
    for (const auto& c : cases) {
        const std::u32string text = toCharacters(c.text);
        std::vector<float> widths;
        // Made-up widths keep the cases free of fonts: 10 for ASCII, 20 for the rest, none for a
        // line feed. So 40 holds two Chinese characters, and "ab cd " fits into 50 because its
        // last blank is not counted.
        for (char32_t character : text) widths.push_back(character == '\n' ? 0 : character < 128 ? 10 : 20);
        std::vector<std::string> lines;
        for (size_t from = 0; from < text.size();) {
            const size_t end = LineBreak::end(text, widths, from, c.width, c.words);
            // A line has to take at least one character, even where none fits, as with width 5.
            // Without progress this loop would not end.
            ASSERT_GT(end, from);
            lines.push_back(toUtf8(text.substr(from, end - from)));
            from = end;
        }
        EXPECT_EQ(lines, c.lines) << c.text;
    }
}

TEST_F(Text, LabelsFitTheirBoxes) {
    // clang-format off
    const struct { const char* text; Size box; bool wraps; int size, lines; } cases[] = {
        {"开始战斗", {}, true, 20, 1},
        {"开始战斗", {50, 0}, true, 20, 2},  // grows downwards
        {"开始战斗", {80, 22}, true, 20, 1},
        {"开始战斗", {70, 22}, true, 17, 1},  // shrinks rather than leave the box
        {"开始战斗", {70, 60}, true, 20, 2},
        {"开始战斗", {20, 22}, false, 12, 1},  // but stays legible
        {"Lv.100", {40, 60}, true, 14, 1},  // a word shrinks before it breaks
    };
    // clang-format on
    for (const auto& c : cases) {
        Label label(c.text, 20);
        label.setWrap(c.wraps);
        // A side of 0 is free and follows the text. At size 20 the four characters are 80 wide: a
        // box of 70 by 22 has no room for a second line, so they shrink to about 20 * 70 / 80 =
        // 17.5, while 70 by 60 lets them wrap at full size.
        label.setBox(c.box);
        EXPECT_NEAR(label.shownFontSize(), c.size, 1) << c.text << c.box.width;
        EXPECT_EQ(label.lineCount(), c.lines) << c.text << c.box.width;
        // size() is that of the box wherever one is set, even if the text at its smallest size
        // still reaches beyond it.
        EXPECT_FLOAT_EQ(label.size().width, c.box.width > 0 ? c.box.width : label.textSize().width);
        EXPECT_FLOAT_EQ(label.size().height, c.box.height > 0 ? c.box.height : label.textSize().height);
    }
    Label upright("花果山", 20);
    // Upright text puts every character on a line of its own, so three characters are as wide as
    // one.
    upright.setVertical(true);
    EXPECT_EQ(upright.lineCount(), 3);
    EXPECT_FLOAT_EQ(upright.size().width, 20);
}

TEST_F(Text, StillTextsCostNothingAndANewScaleDrawsThemAnew) {
    auto label = std::make_unique<Label>("悟空 \xff 😀 \U000F1234", 24);  // broken bytes and characters that no font has
    Label* shown = Stage::scene()->add(std::move(label));
    shown->setPosition(100, 100);
    const int ink = inked();
    EXPECT_GT(ink, 100);
    // Taken after the first snapshot, when the glyphs of this text are drawn already. Any rise
    // from here on means that a glyph was painted again.
    const int drawn = Font::renderedCount();
    // Setting what is there already must not mark the label as changed, so draw() finds nothing to
    // do.
    shown->setText(std::string(shown->text()));
    shown->setTextColor(shown->textColor());
    EXPECT_FALSE(Stage::draw());
    // A move needs a new picture of the screen, but neither new glyphs nor a new mesh.
    shown->setX(200);
    EXPECT_TRUE(Stage::draw());
    EXPECT_EQ(Font::renderedCount(), drawn);
    EXPECT_EQ(Stage::counts().builtMeshes, 0);

    // The same label on a screen of twice the density: twice as fine, not enlarged.
    auto kept = shown->detach();
    // The label was detached before, so it outlives the stage and its scene and has to find its
    // glyphs anew for the other scale.
    Stage::close();
    Stage::open({2560, 1440});
    Stage::setScene(std::make_unique<Node>());
    Stage::scene()->add(std::move(kept));
    // Twice the density in both directions gives four times the points. The wide tolerance allows
    // for soft edges, yet excludes an unchanged picture.
    EXPECT_NEAR(inked(), ink * 4, ink);
    EXPECT_GT(Font::renderedCount(), drawn);
    EXPECT_NEAR(Font::of({.size = 24}).glyph(U'悟').picture->size.width, 48, 6);
}

TEST_F(Text, MarkupIsReadWhateverItIs) {
    std::string deep, many, quotes;
    // 4000 tags of 15 bytes make 60000, which stays below the bound on length used further down,
    // so this text has to be read to its end and come out empty.
    for (int i = 0; i < 4000; ++i) deep += "<font size='9'>";
    // Both statements belong to the loop, joined by the comma. They give 300000 bytes of open tags
    // and 900000 of attributes whose quotes do not pair up into a finished tag.
    for (int i = 0; i < 100000; ++i) many += "<b>", quotes += "<a href='";
    // What is no known, complete tag stays as text, such as <cur> or a tag cut off at the end.
    // Entities are decoded once, so &amp;lt; gives &lt; and no bracket, and &nbsp; stays as
    // written. Each broken byte becomes one replacement character.
    const struct {
        std::string markup, plain;
    } cases[] = {
        {"击杀<font color = '#5AE2A6' >牛魔王</font><br/>完成", "击杀牛魔王\n完成"},
        {"<b>未闭合<font color=#ff0000>文字", "未闭合文字"},
        {"多余</font></b>的<a>结尾</b></a>", "多余的结尾"},
        {"1 < 2 && <cur>/<max> <font color='#fff", "1 < 2 && <cur>/<max> <font color='#fff"},
        {"&lt;b&gt; &amp;lt; &quot;&apos;&nbsp;", "<b> &lt; \"'&nbsp;"},
        {escapeMarkup("<a href='1'>&"), "<a href='1'>&"},
        {"<font size='99999999999999999999'>大</font><font size='-1'>小</font><font size='nan'>x</font>", "大小x"},
        {"\xff\xc0<b>\xe6</b>", "\uFFFD\uFFFD\uFFFD"},
        {deep, ""},
    };
    // One object takes the cases in turn, so tags left open by one of them must not reach into the
    // next.
    RichText text;
    for (const auto& c : cases) {
        text.setText(c.markup);
        EXPECT_EQ(text.plainText(), c.plain);
        EXPECT_LE(text.size().height, 110) << c.markup;  // sizes end at 80
    }
    for (const std::string& hostile : {many, quotes}) {  // texts have an end
        text.setText(hostile);
        EXPECT_LE(text.plainText().size(), 70000u);
        EXPECT_EQ(text.lineCount(), 1);
    }

    text.setText("一二三四五六七八九十<font size='40'>大</font>");
    // Measured before any width is set, while the whole text stands on one line.
    const Size flat = text.size();
    text.setWidth(100);
    EXPECT_FLOAT_EQ(text.size().width, 100);
    EXPECT_EQ(text.lineCount(), 3);
    EXPECT_GT(text.size().height, flat.height * 2);
}

TEST_F(Text, OnlyLinksOfARichTextTakeTaps) {
    auto* ground = Stage::scene()->make<Node>(Size{400, 400});
    int below = 0;
    ground->onTap([&] { ++below; });
    // The entity in the address is decoded as well: the handler gets a plain < in it.
    auto* text = ground->make<RichText>("一二<a href='5|孙&lt;悟空'>三四五六</a>七八", 20);
    text->setAnchor(0, 0);
    text->setWidth(80);  // 一二三四 / 五六七八
    std::vector<std::string> taps;
    text->onLink([&](const std::string& href) { taps.push_back(href); });
    // y grows upwards, so three quarters of the height lie in the first of the two lines.
    const float upper = text->size().height * 0.75f, lower = text->size().height * 0.25f;
    // At size 20 the link covers x 40 to 80 in the first line and 0 to 40 in the second. So 60
    // above and 20 below hit it, while 10 above and 70 below miss and fall through to the ground.
    tapAt(*text, {60, upper});
    tapAt(*text, {20, lower});  // the link goes on in the second line
    EXPECT_EQ(taps, (std::vector<std::string>{"5|孙<悟空", "5|孙<悟空"}));
    tapAt(*text, {10, upper});
    tapAt(*text, {70, lower});
    EXPECT_EQ(taps.size(), 2u);
    EXPECT_EQ(below, 2);

    // The handler removes the very text whose tap is being handled, and the stage has to come
    // through that. The pointer text must not be used after this tap.
    text->onLink([&](const std::string&) { text->removeFromParent(); });
    tapAt(*text, {60, upper});
    EXPECT_TRUE(ground->children().empty());
    Stage::endFrame();
}

TEST_F(Text, AnimationsOfARichTextComeOnceAndCopyWithIt) {
    // Turns the name into the tag, so that childTagged(12) proves the name was handed on.
    RichText::setAnimationMaker([](const std::string& name, Size size) {
        auto face = std::make_unique<Node>(size);
        face->setTag(static_cast<int>(parseWhole(name, 0)));
        return face;
    });
    auto* text = Stage::scene()->make<RichText>("哈<anim name='12' width='25' height='25' />哈");
    text->make<Node>()->setName("dot");  // somebody else's child stays
    // A new width lays the text out again. The animation must not be added a second time then, nor
    // the foreign child be swept away: two children in all.
    text->setWidth(200);
    auto copy = text->cloneAs<RichText>();
    // The maker is shared by all rich texts, so it is taken out again for the tests that follow.
    // The copy was made before and keeps its own children.
    RichText::setAnimationMaker(nullptr);
    for (const RichText* one : {text, copy.get()}) {
        EXPECT_EQ(one->children().size(), 2u);
        EXPECT_TRUE(one->childTagged(12));
        EXPECT_TRUE(one->child("dot"));
    }
}

TEST_F(Text, FieldsTakeChineseInputWithinTheirLimit) {
    auto* field = Stage::scene()->make<TextField>("请输入名字");
    field->setAnchor(0, 0);
    int changes = 0, returns = 0;
    field->setMaxLength(6);
    field->onChange([&] { ++changes; });
    field->onReturn([&] { ++returns; });
    const auto send = [](Uint32 type, const char* text) {
        SDL_Event event{};
        event.type = type;
        // SDL_Event is a union and its text buffer holds 32 bytes with the ending zero, so only
        // short strings get through whole.
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        if (type == SDL_TEXTEDITING) SDL_strlcpy(event.edit.text, text, sizeof event.edit.text);
        return TextField::handle(event);
    };
    const auto press = [](SDL_Keycode key, Uint16 with = 0) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = key;
        event.key.keysym.mod = with;
        return TextField::handle(event);
    };
    // handle() tells whether a field took the event; without focus none does.
    EXPECT_FALSE(send(SDL_TEXTINPUT, "无人"));  // nobody has the keyboard
    tapAt(*field, {5, 5});
    ASSERT_TRUE(field->isFocused());

    send(SDL_TEXTEDITING, "sun wu kong");  // not part of the text yet, whatever its length
    press(SDLK_BACKSPACE);  // goes to the input method
    EXPECT_EQ(field->text(), "");
    EXPECT_EQ(changes, 0);
    send(SDL_TEXTINPUT, "孙悟空");
    EXPECT_EQ(field->text(), "孙悟空");
    press(SDLK_LEFT);
    press(SDLK_BACKSPACE);
    // The caret stands before 空 after the step to the left, and 悟 has been deleted. The line feed
    // and the control character are dropped, so 行者 alone goes in.
    send(SDL_TEXTINPUT, "\n行者\x01");  // a line keeps to one line
    EXPECT_EQ(field->text(), "孙行者空");
    // One change each for 孙悟空, the deletion and 行者. The unfinished input and the moved caret do
    // not count.
    EXPECT_EQ(changes, 3);

    struct Clipboard : Device {
        std::string clipboard() override { return "一二三四五"; }
    };
    Device::use(std::make_unique<Clipboard>());
    // Four of six places are taken, so only the first two of the five pasted characters fit. They
    // go in at the caret, before 空.
    press(SDLK_v, KMOD_LCTRL);
    Device::use(nullptr);
    EXPECT_EQ(field->text(), "孙行者一二空");
    press(SDLK_HOME);
    press(SDLK_DELETE);
    EXPECT_EQ(field->text(), "行者一二空");
    press(SDLK_RETURN);
    EXPECT_EQ(returns, 1);

    tapAt(*Stage::scene(), {600, 600});
    EXPECT_FALSE(field->isFocused());
    field->setText("一二三四五六七八");  // code keeps to the limit too, and calls nobody
    EXPECT_EQ(field->text(), "一二三四五六");
    // Pasting and SDLK_DELETE were the fourth and fifth change. SDLK_HOME, SDLK_RETURN and
    // setText() added none.
    EXPECT_EQ(changes, 5);

    field->focus();
    // A focused field that leaves the scene has to give up the keyboard, or later input would go
    // to a field that may be gone.
    field->removeFromParent();
    EXPECT_EQ(TextField::focused(), nullptr);
}

TEST_F(Text, ATapPutsTheCaretWhereItIsAndLongLinesFollowIt) {
    auto* field = Stage::scene()->make<TextField>("", 20);
    field->setAnchor(0, 0);
    field->setSize(100, 30);
    field->setText("一二三四五六七八九十");
    // At size 20 the gap between the second and third character is at x = 40, the nearest one to
    // 42.
    tapAt(*field, {42, 15});
    field->type("A");
    EXPECT_EQ(field->text(), "一二A三四五六七八九十");
    field->press(TextField::Key::End);
    // Ten characters and the A need far more than the 100 shown. Once the caret is at the end the
    // line has moved left, so a tap near the right edge has to count that shift and not land by
    // the fifth character.
    tapAt(*field, {98, 15});  // the end of the line is what shows now
    field->type("B");
    EXPECT_EQ(field->text(), "一二A三四五六七八九十B");

    field->setPassword(true);
    field->setMultiLine(true);
    // With several lines allowed, Return puts a line feed into the text. Drawing afterwards shows
    // that hidden text and line feeds get along.
    field->press(TextField::Key::Return);
    EXPECT_EQ(field->text(), "一二A三四五六七八九十B\n");
    Stage::draw();
}

TEST_F(Text, SuppliedDigitPicturesReplaceThePaintedOnes) {
    // The process id keeps test runs at the same time out of each other's folder.
    const auto folder = std::filesystem::temp_directory_path() / ("journey-digits-" + std::to_string(::getpid()));
    std::filesystem::create_directories(folder / "font");
    const auto former = Files::searchPaths();
    Files::setSearchPaths({folder.string() + "/"});

    SDL_Surface* page = SDL_CreateRGBSurfaceWithFormat(0, 64, 32, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_FillRect(page, nullptr, 0xffffffff);
    IMG_SavePNG(page, (folder / "font/own.png").c_str());
    SDL_FreeSurface(page);
    // Mixes both kinds of line ends, which the reader has to accept.
    const std::string head = "info face=\"a\" size=32\ncommon lineHeight=40 base=32\r\npage id=0 file=\"own.png\"\r\n";
    // 49 and 50 are the codes of 1 and 2. The page is 64 wide, and the second picture would reach
    // from 60 to 80, so it has to be left out rather than read beyond the page.
    Files::write((folder / "font/own.fnt").string(),
        head +
            "char id=49   x=2 y=0 width=20 height=32 xoffset=1 yoffset=4 xadvance=24 page=0\n"
            "char id=50   x=60 y=0 width=20 height=32 xoffset=0 yoffset=0 xadvance=24 page=0\n");
    Files::write((folder / "font/broken.fnt").string(), head + "char id=");

    TextStyle style{.size = 40, .font = "font/own.fnt"};
    // The file gives its measures for a line height of 40. The font's real line height over 40 is
    // thus the factor for widths and advances.
    const float scale = Font::of(style).lineHeight() / 40;
    const Glyph& one = Font::of(style).glyph('1');
    ASSERT_TRUE(one.picture);
    EXPECT_FLOAT_EQ(one.place.width, 20 * scale);
    EXPECT_FLOAT_EQ(Font::of(style).advance('1'), 24 * scale);
    EXPECT_FALSE(Font::of(style).glyph('2').picture);  // outside its page

    // A file that is absent and one that breaks off in the middle of a character both have to fall
    // back to painted digits.
    for (const char* painted : {"font/missing.fnt", "font/broken.fnt"}) {
        style.font = painted;
        EXPECT_TRUE(Font::of(style).glyph('1').picture) << painted;
    }
    // This file is not in the folder either. Its A is painted as a whole word, wider than two
    // characters of size 40.
    style.font = "font/fight_attack.fnt";
    EXPECT_GT(Font::of(style).advance('A'), 80);  // a word
    // The search paths are shared by the whole process, so the former ones are put back before the
    // folder goes.
    Files::setSearchPaths(former);
    std::filesystem::remove_all(folder);
}
