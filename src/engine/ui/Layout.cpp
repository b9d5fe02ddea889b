/*
 * Turns descriptions of windows into trees of nodes. A Reader resolves includes, styles and
 * placeholders, checks the values and binds the good ones into setters; make then walks the result
 * and calls them. Tables list the kinds of controls and the keys they take, and reading, checking
 * and the guess at misspelt keys all draw on them. Parsed files, styles and finished Control trees
 * stay in maps until reload empties them. Bad input is logged and skipped, so a faulty description
 * still gives a node.
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>

#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/ListView.h"
#include "engine/ui/RichText.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Widgets.h"

// A file is read once, into a tree of Controls: which kind to make and what to call on it. All checks and log lines
// happen there, and building a window is only those calls.

namespace {

constexpr int kDeepest = 40;  // controls within controls, includes counted
constexpr int kMost = 5000;  // controls of one layout
constexpr int kFaults = 12;  // lines in the log for one layout

using Setter = std::function<void(Node&)>;

// --- The values, as they are written. A form reads a value, or gives nothing for one of another kind.

struct Styles {
    // std::less<> lets a lookup take a string_view without making a string first.
    std::map<std::string, Color, std::less<>> colors;
    std::map<std::string, Value, std::less<>> styles;
    bool loaded = false;
};
Styles styles;

// A type of its own, so that Form can tell a path, which gets completed, from a plain text.
struct PicturePath {
    std::string path;
};
// Such as "left top".
struct Sides {
    // 0 is left or bottom, 1 is right or top, .5 the middle.
    Vec2 at;
};

// To let a property take a new type, specialise this: `name` completes the log line "... wants
// ...", and `read` gives nothing when the value doesn't suit.
template <class T> struct Form;

template <> struct Form<bool> {
    static constexpr std::string_view name = "true or false";
    static std::optional<bool> read(const Value& v) { return v.kind() == Value::Kind::Flag ? std::optional(v.toBool()) : std::nullopt; }
};
template <> struct Form<float> {
    static constexpr std::string_view name = "a number";
    static std::optional<float> read(const Value& v) {
        // Held within 100000 either way: 2000000 becomes 100000.
        return v.isNumber() ? std::optional(static_cast<float>(std::clamp(v.toDouble(), -1e5, 1e5))) : std::nullopt;
    }
};
template <> struct Form<int> {
    static constexpr std::string_view name = "a whole number";
    static std::optional<int> read(const Value& v) { return v.kind() == Value::Kind::Whole ? std::optional(v.toInt()) : std::nullopt; }
};
template <> struct Form<std::string> {
    static constexpr std::string_view name = "a text";
    // Numbers pass as texts too, so a name or caption may be written without quotes.
    static std::optional<std::string> read(const Value& v) { return v.isText() || v.isNumber() ? std::optional(v.toText()) : std::nullopt; }
};
template <> struct Form<PicturePath> {
    static constexpr std::string_view name = "the path of a picture";
    static std::optional<PicturePath> read(const Value& v) {
        if (!v.isText()) return std::nullopt;
        std::string path = v.text();
        if (path.empty()) return PicturePath{};
        // "ok" becomes "UIImages/ok.png", while "font/a.jpg" stays as it is. The dot is looked for
        // after the last slash, so one in a folder's name doesn't count as an ending.
        if (path.find('/') == std::string::npos) path = "UIImages/" + path;
        if (path.find('.', path.rfind('/')) == std::string::npos) path += ".png";
        return PicturePath{path};
    }
};
template <> struct Form<Vec2> {
    static constexpr std::string_view name = "a number or two: [across, down]";
    static std::optional<Vec2> read(const Value& v) {
        // A single number serves both directions: 8 reads as [8, 8].
        if (auto both = Form<float>::read(v)) return Vec2{*both, *both};
        if (v.items().size() != 2) return std::nullopt;
        const auto x = Form<float>::read(v.at(0)), y = Form<float>::read(v.at(1));
        return x && y ? std::optional(Vec2{*x, *y}) : std::nullopt;
    }
};
template <> struct Form<Insets> {
    static constexpr std::string_view name = "a number, [across, down] or [left, right, top, bottom]";
    static std::optional<Insets> read(const Value& v) {
        // Written as left, right, top, bottom but stored as left, bottom, right, top. [1, 2, 3, 4]
        // therefore becomes Insets{1, 4, 2, 3}, and [10, 4] becomes Insets{10, 4, 10, 4}.
        if (auto two = Form<Vec2>::read(v)) return Insets{two->x, two->y, two->x, two->y};
        if (v.items().size() != 4) return std::nullopt;
        float side[4];
        for (size_t i = 0; i < 4; ++i) {
            const auto number = Form<float>::read(v.at(i));
            if (!number) return std::nullopt;
            side[i] = *number;
        }
        return Insets{side[0], side[3], side[1], side[2]};
    }
};
template <> struct Form<Color> {
    static constexpr std::string_view name = "a colour: \"#RRGGBB\", \"#RRGGBBAA\" or a name from styles.json";
    static std::optional<Color> read(const Value& v) {
        const std::string& text = v.text();
        // Names come first. While styles.json is being read the map is still growing, so a colour
        // there can refer to one that stands before it.
        if (auto named = styles.colors.find(text); named != styles.colors.end()) return named->second;
        if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
            text.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string::npos)
            return std::nullopt;
        Color color = Color::hex(text);
        // The last two digits are read as the blue of another colour: "80" makes an alpha of 128.
        if (text.size() == 9) color.a = Color::hex("0000" + text.substr(7)).b;
        return color;
    }
};
struct Ground {
    Color bottom, top;
};
template <> struct Form<Ground> {
    static constexpr std::string_view name = "a colour, or two: [top, bottom]";
    static std::optional<Ground> read(const Value& v) {
        // A single colour is read for both ends. A list names the top first, whereas Ground holds
        // the bottom first.
        const auto top = Form<Color>::read(v.isList() ? v.at(0) : v), bottom = Form<Color>::read(v.isList() ? v.at(1) : v);
        return top && bottom ? std::optional(Ground{*bottom, *top}) : std::nullopt;
    }
};
template <> struct Form<Sides> {
    static constexpr std::string_view name = "words of left, right, top, bottom, middle";
    static std::optional<Sides> read(const Value& v) {
        // Starts in the middle, and a word moves one direction only: "top" gives {.5, 1}, "left
        // top" gives {0, 1}. "middle" changes nothing.
        Sides sides{{.5f, .5f}};
        if (!v.isText()) return std::nullopt;
        for (const std::string& word : splitText(v.text(), ' ')) {
            if (word == "left") sides.at.x = 0;
            else if (word == "right") sides.at.x = 1;
            else if (word == "bottom") sides.at.y = 0;
            else if (word == "top") sides.at.y = 1;
            else if (word != "middle") return std::nullopt;
        }
        return sides;
    }
};
template <> struct Form<Image::Fill> {
    static constexpr std::string_view name = "right, left, up, down or clockwise";
    static std::optional<Image::Fill> read(const Value& v) {
        using Fill = Image::Fill;
        for (auto [word, fill] :
            {std::pair("right", Fill::Right), {"left", Fill::Left}, {"up", Fill::Up}, {"down", Fill::Down}, {"clockwise", Fill::Clockwise}})
            if (v.text() == word) return fill;
        return std::nullopt;
    }
};
template <> struct Form<ListView::Direction> {
    static constexpr std::string_view name = "vertical, horizontal or both";
    static std::optional<ListView::Direction> read(const Value& v) {
        using Direction = ListView::Direction;
        for (auto [word, direction] :
            {std::pair("vertical", Direction::Vertical), {"horizontal", Direction::Horizontal}, {"both", Direction::Both}})
            if (v.text() == word) return direction;
        return std::nullopt;
    }
};

// Comparing exactly is fine here: Form<Sides> yields 0, .5 and 1 and nothing between.
Align alignOf(float side) { return side == 0 ? Align::Start : side == 1 ? Align::End : Align::Middle; }

// --- The kinds of controls, and what each may be told.

struct Property {
    // What a key may be told. `read` checks the value while the layout is read and gives back the
    // call to make on a node later, or an empty Setter when the value has the wrong form.
    std::string_view key, form;
    std::function<Setter(const Value&)> read;
};

// Joins a key, the Form of its value and a call. The value is read once and kept in the setter, so
// building parses nothing. The cast to N is unchecked: a property may stand only with kinds whose
// `make` gives an N or something derived from it.
template <class N, class T> Property can(std::string_view key, void (*set)(N&, const T&)) {
    return {key, Form<T>::name, [set](const Value& v) -> Setter {
                const auto value = Form<T>::read(v);
                if (!value) return nullptr;
                return [set, value = *value](Node& node) { set(static_cast<N&>(node), value); };
            }};
}

using Properties = std::vector<Property>;

Properties operator+(Properties a, const Properties& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

// One row of the table in kinds(). The rows are filled by position, so a new field belongs at the
// end or has to be added to them.
struct Kind {
    std::string_view name;
    std::unique_ptr<Node> (*make)();
    Properties properties;
    bool called = false;  // of no use without a name
    // Free and Area children get a binding even without place keys, Flow children only when they
    // name an edge or shift themselves, and Items children none. make also goes by this when it
    // adds the children.
    enum class Inside { Free, Flow, Items, Area } inside = Inside::Free;  // who places the children
    // Null for a kind without text. Then "text" is an unknown key for it, and Control::text stays
    // empty.
    void (*setText)(Node&, const std::string&) = nullptr;
    // Null for a kind without a text style; it decides whether the keys of kTextKeys are known
    // there.
    void (*setStyle)(Node&, const TextStyle&) = nullptr;
};

const Properties& forAll() {
    // Made at the first call and kept. propertyOf hands out pointers into it, so it must stay
    // unchanged.
    static const Properties all{
        can<Node, bool>("hidden", [](Node& n, const bool& v) { n.setVisible(!v); }),
        can<Node, bool>("touch", [](Node& n, const bool& v) { n.setTouchable(v); }),
        can<Node, bool>("swallow", [](Node& n, const bool& v) { n.setSwallowTouches(v); }),
        can<Node, bool>("clip", [](Node& n, const bool& v) { n.setClipping(v); }),
        can<Node, int>("z", [](Node& n, const int& v) { n.setZ(v); }),
        can<Node, int>("tag", [](Node& n, const int& v) { n.setTag(v); }),
        can<Node, int>("opacity", [](Node& n, const int& v) { n.setOpacity(v); }),
        can<Node, Vec2>("scale", [](Node& n, const Vec2& v) { n.setScale(v); }),
        can<Node, float>("rotation", [](Node& n, const float& v) { n.setRotation(v); }),
        can<Node, std::string>("flip", [](Node& n, const std::string& v) { n.setFlipped(v.find('x') != v.npos, v.find('y') != v.npos); }),
    };
    return all;
}

// The table of controls; a new kind needs a row here and nothing in the Reader unless it places
// its children in a new way. Controls keep pointers to the rows for as long as the layouts are
// held, hence a constant that lives on.
const std::vector<Kind>& kinds() {
    using Inside = Kind::Inside;
    static const Properties image{
        can<Image, PicturePath>("picture", [](Image& n, const PicturePath& v) { n.setPicture(v.path); }),
        can<Image, Insets>("insets", [](Image& n, const Insets& v) { n.setInsets(v); }),
        can<Image, bool>("grey", [](Image& n, const bool& v) { n.setGrey(v); }),
        can<Image, bool>("round", [](Image& n, const bool& v) { n.setRound(v); }),
    };
    static const Properties tinted{can<Node, Color>("color", [](Node& n, const Color& v) { n.setColor(v); })};
    // Keys are inherited by adding lists: a Panel takes those of an image, the tint and its own,
    // and the boxes below add theirs to a Panel's. This mirrors the classes, since the setters
    // cast to Image and Panel.
    static const Properties panel = image + tinted +
        Properties{
            can<Panel, Ground>("background", [](Panel& n, const Ground& v) { n.setBackground(v.bottom, v.top); }),
        };
    static const Properties box = panel +
        Properties{
            can<Box, Vec2>("gap", [](Box& n, const Vec2& v) { n.setGap(v); }),
            can<Box, Insets>("padding", [](Box& n, const Insets& v) { n.setPadding(v); }),
            can<Box, Sides>("align", [](Box& n, const Sides& v) { n.setAlign(v.at); }),
        };
    static const Properties button{
        can<Button, PicturePath>("picture", [](Button& n, const PicturePath& v) { n.setNormalPicture(v.path); }),
        can<Button, PicturePath>("pressed", [](Button& n, const PicturePath& v) { n.setPressedPicture(v.path); }),
        can<Button, PicturePath>("disabled", [](Button& n, const PicturePath& v) { n.setDisabledPicture(v.path); }),
        can<Button, Insets>("insets", [](Button& n, const Insets& v) { n.setInsets(v); }),
        can<Button, bool>("grey", [](Button& n, const bool& v) { n.setGrey(v); }),
        can<Button, bool>("bright", [](Button& n, const bool& v) { n.setBright(v); }),
        can<Button, bool>("selected", [](Button& n, const bool& v) { n.setSelected(v); }),
        can<Button, bool>("zoom", [](Button& n, const bool& v) { n.setZoom(v); }),
        can<Button, bool>("silent", [](Button& n, const bool& v) { n.setSilent(v); }),
    };
    // Sides count upwards and Align downwards: "top" is 1, and 1 - 1 = 0 gives Align::Start.
    static const Properties label{
        can<Label, Sides>("align", [](Label& n, const Sides& v) { n.setAlign(alignOf(v.at.x), alignOf(1 - v.at.y)); }),
        can<Label, bool>("wrap", [](Label& n, const bool& v) { n.setWrap(v); }),
        can<Label, float>("lineSpace", [](Label& n, const float& v) { n.setLineSpace(v); }),
        can<Label, bool>("vertical", [](Label& n, const bool& v) { n.setVertical(v); }),
    };
    static const Properties richText{
        can<RichText, Sides>("align", [](RichText& n, const Sides& v) { n.setAlign(alignOf(v.at.x)); }),
        can<RichText, float>("lineSpace", [](RichText& n, const float& v) { n.setLineSpace(v); }),
    };
    static const Properties textField{
        can<TextField, std::string>("hint", [](TextField& n, const std::string& v) { n.setPlaceholder(v); }),
        can<TextField, int>("maxLength", [](TextField& n, const int& v) { n.setMaxLength(v); }),
        can<TextField, bool>("password", [](TextField& n, const bool& v) { n.setPassword(v); }),
        can<TextField, bool>("multiLine", [](TextField& n, const bool& v) { n.setMultiLine(v); }),
    };
    static const Properties checkBox = image +
        Properties{
            can<CheckBox, PicturePath>("tick", [](CheckBox& n, const PicturePath& v) { n.setTick(v.path); }),
            can<CheckBox, bool>("checked", [](CheckBox& n, const bool& v) { n.setChecked(v); }),
        };
    static const Properties slider = image +
        Properties{
            can<Slider, PicturePath>("fillPicture", [](Slider& n, const PicturePath& v) { n.setFillPicture(v.path); }),
            can<Slider, PicturePath>("knob", [](Slider& n, const PicturePath& v) { n.setKnobPicture(v.path); }),
            can<Slider, float>("percent", [](Slider& n, const float& v) { n.setPercent(v); }),
        };
    static const Properties progressBar = image +
        Properties{
            can<ProgressBar, PicturePath>("track", [](ProgressBar& n, const PicturePath& v) { n.setTrack(v.path); }),
            can<ProgressBar, Image::Fill>("direction", [](ProgressBar& n, const Image::Fill& v) { n.setDirection(v); }),
            can<ProgressBar, float>("percent", [](ProgressBar& n, const float& v) { n.setPercent(v); }),
        };
    // "align" asks the list for its direction when it is set, and setters run in the order of the
    // entries. A horizontal list therefore has to be given its "direction" before its "align".
    static const Properties list{
        can<ListView, ListView::Direction>("direction", [](ListView& n, const ListView::Direction& v) { n.setDirection(v); }),
        can<ListView, float>("gap", [](ListView& n, const float& v) { n.setMargin(v); }),
        can<ListView, Vec2>("padding", [](ListView& n, const Vec2& v) { n.setPadding(v.x, v.y); }),
        can<ListView, bool>("bounce", [](ListView& n, const bool& v) { n.setBounce(v); }),
        can<ListView, bool>("scrollBar", [](ListView& n, const bool& v) { n.setScrollBar(v); }),
        can<ListView, Sides>(
            "align", [](ListView& n, const Sides& v) { n.setGravity(n.direction() == ListView::Direction::Horizontal ? v.at.y : v.at.x); }),
    };

    // Node has to stay first: findKind takes the first row for a control whose kind is missing or
    // unknown. The columns are name, make, properties, called, inside, setText and setStyle.
    static const std::vector<Kind> all{
        {"Node", [] { return std::make_unique<Node>(); }, tinted},
        {"Panel", [] { return std::unique_ptr<Node>(new Panel); }, panel},
        {"Image", [] { return std::unique_ptr<Node>(new Image); }, image + tinted},
        {"Button", [] { return std::unique_ptr<Node>(new Button); }, button, true, Inside::Free,
            [](Node& n, const std::string& text) { static_cast<Button&>(n).setTitle(text); },
            [](Node& n, const TextStyle& style) { static_cast<Button&>(n).caption().setStyle(style); }},
        {"Label", [] { return std::unique_ptr<Node>(new Label); }, label, false, Inside::Free,
            [](Node& n, const std::string& text) { static_cast<Label&>(n).setText(text); },
            [](Node& n, const TextStyle& style) { static_cast<Label&>(n).setStyle(style); }},
        {"RichText", [] { return std::unique_ptr<Node>(new RichText); }, richText, false, Inside::Free,
            [](Node& n, const std::string& text) { static_cast<RichText&>(n).setText(text); },
            [](Node& n, const TextStyle& style) { static_cast<RichText&>(n).setDefaults(style); }},
        {"TextField", [] { return std::unique_ptr<Node>(new TextField); }, textField, true, Inside::Free,
            [](Node& n, const std::string& text) { static_cast<TextField&>(n).setText(text); },
            [](Node& n, const TextStyle& style) { static_cast<TextField&>(n).setStyle(style); }},
        {"CheckBox", [] { return std::unique_ptr<Node>(new CheckBox); }, checkBox, true},
        {"Slider", [] { return std::unique_ptr<Node>(new Slider); }, slider, true},
        {"ProgressBar", [] { return std::unique_ptr<Node>(new ProgressBar); }, progressBar, true, Inside::Free,
            [](Node& n, const std::string& text) { static_cast<ProgressBar&>(n).setText(text); },
            [](Node& n, const TextStyle& style) { static_cast<ProgressBar&>(n).caption().setStyle(style); }},
        {"List", [] { return std::unique_ptr<Node>(new ListView); }, list, true, Inside::Items},
        {"Pages", [] { return std::unique_ptr<Node>(new PageView); }, list, true, Inside::Items},
        {"Scroll", [] { return std::unique_ptr<Node>(new ListView(ListView::Direction::Both)); },
            Properties{can<ListView, Vec2>("area",
                           [](ListView& n, const Vec2& v) {
                               // Two numbers, across and down, become the size of the content that
                               // scrolls.
                               n.setContentSize({v.x, v.y});
                           }),
                can<ListView, bool>("bounce", [](ListView& n, const bool& v) { n.setBounce(v); })},
            true, Inside::Area},
        {"Row", [] { return std::unique_ptr<Node>(new Box(Box::Flow::Row)); }, box, false, Inside::Flow},
        {"Column", [] { return std::unique_ptr<Node>(new Box(Box::Flow::Column)); }, box, false, Inside::Flow},
        {"Grid", [] { return std::unique_ptr<Node>(new Box(Box::Flow::Grid)); },
            box + Properties{can<Box, int>("columns", [](Box& n, const int& v) { n.setColumns(v); })}, false, Inside::Flow},
    };
    return all;
}

// Like Property, but it writes into a TextStyle instead of calling a node. `set` says whether the
// value suited; if not, the style is left as it was.
struct TextKey {
    std::string_view key, form;
    bool (*set)(TextStyle& style, const Value& value);
};

// The member is a template argument, not a capture, so the lambda turns into a plain function
// pointer and the table can be constexpr. Its type picks the Form: `size` is an int and so wants a
// whole number.
template <auto member> constexpr TextKey textKey(std::string_view key) {
    using T = std::decay_t<decltype(TextStyle{}.*member)>;
    return {key, Form<T>::name, [](TextStyle& style, const Value& v) {
                const auto value = Form<T>::read(v);
                if (value) style.*member = *value;
                return value.has_value();
            }};
}

// A further field of TextStyle gets its key by one entry here, provided that there is a Form for
// its type.
constexpr TextKey kTextKeys[]{
    textKey<&TextStyle::size>("fontSize"),
    textKey<&TextStyle::color>("color"),
    textKey<&TextStyle::bold>("bold"),
    textKey<&TextStyle::outline>("outline"),
    textKey<&TextStyle::outlineColor>("outlineColor"),
    textKey<&TextStyle::shadow>("shadow"),
    textKey<&TextStyle::shadowColor>("shadowColor"),
    textKey<&TextStyle::underline>("underline"),
    textKey<&TextStyle::font>("font"),
};
// One of these in a control's own description is what counts as placing itself, see readPlace.
constexpr std::string_view kPlaceKeys[]{"left", "right", "top", "bottom", "x", "y", "fill"};
// These are handled one by one in the Reader. They are listed so that they count as known and can
// be suggested for a misspelt key.
constexpr std::string_view kOtherKeys[]{"size", "width", "height", "anchor", "style", "children", "text", "repeat", "with"};

template <class Range> bool has(const Range& keys, std::string_view key) {
    return std::find(std::begin(keys), std::end(keys), key) != std::end(keys);
}
const Property* propertyOf(const Kind& kind, std::string_view key) {
    // The general properties are searched first, so a kind can't give one of their keys another
    // meaning.
    for (const Properties* some : {&forAll(), &kind.properties})
        for (const Property& p : *some)
            if (p.key == key) return &p;
    return nullptr;
}
// Doesn't look at the kind: callers check setStyle before they use the answer.
const TextKey* textKeyOf(std::string_view key) {
    for (const TextKey& t : kTextKeys)
        if (t.key == key) return &t;
    return nullptr;
}
bool isKnown(const Kind& kind, std::string_view key) {
    // "text" and the text keys depend on the kind: "fontSize" is known for a Label but not for an
    // Image. Place keys are known everywhere, even in a list, where readPlace has its own
    // complaint.
    return propertyOf(kind, key) || (kind.setStyle && textKeyOf(key)) || has(kPlaceKeys, key) ||
        (has(kOtherKeys, key) && (key != "text" || kind.setText));
}

// The known key that a misspelt one was meant to be: two letters wrong, missing or too many at most.
std::string_view meantKey(const Kind& kind, std::string_view wrong) {
    std::vector<std::string_view> known(std::begin(kPlaceKeys), std::end(kPlaceKeys));
    known.insert(known.end(), std::begin(kOtherKeys), std::end(kOtherKeys));
    for (const Properties* some : {&forAll(), &kind.properties})
        for (const Property& p : *some) known.push_back(p.key);
    if (kind.setStyle)
        for (const TextKey& t : kTextKeys) known.push_back(t.key);
    std::string_view best;
    // One more than the distance allowed. Only a smaller distance replaces the best, so among
    // equals the first key stays.
    size_t least = 3;
    for (std::string_view key : known) {
        // The usual edit distance with one row in place of a table: row[j] is the cost of turning
        // the first j letters of `wrong` into the letters of `key` taken so far. "ancor" against
        // "anchor" ends at 1.
        std::vector<size_t> row(wrong.size() + 1);
        for (size_t j = 0; j <= wrong.size(); ++j) row[j] = j;
        for (size_t i = 1; i <= key.size(); ++i) {
            // `corner` is the cost up and to the left, saved before it is overwritten;
            // std::exchange puts in the new cost and hands over the old one for the next column.
            size_t corner = std::exchange(row[0], i);
            for (size_t j = 1; j <= wrong.size(); ++j)
                corner = std::exchange(row[j], std::min({row[j] + 1, row[j - 1] + 1, corner + (key[i - 1] != wrong[j - 1])}));
        }
        // The distance must also be less than the key's length. Otherwise "q" would suggest "x",
        // though no letter agrees.
        if (row.back() < least && row.back() < key.size()) least = row.back(), best = key;
    }
    // Empty when nothing is near enough; the caller then leaves the suggestion out.
    return best;
}

// --- Reading

struct Control {
    // Points into kinds(). findKind sets it before anything else uses it.
    const Kind* kind = nullptr;
    std::string name, text;
    // Run in this order by make, with the one for the text style last.
    std::vector<Setter> setters;
    // Unset sides are left to the node: a Label or Image then follows its text or picture.
    std::optional<float> width, height;
    // Unset when the surroundings place the control: a list, a box, or whoever asked for the
    // layout.
    std::optional<Binding> binding;
    std::optional<Vec2> anchor;
    std::vector<Control> children;
};

// Parsed files by path. References into it are held while further files are read, which a std::map
// allows, as adding an entry doesn't move the others. Clearing it ends them.
std::map<std::string, Value, std::less<>> files;
// Finished trees by key; a null pointer records a file that could not be used.
std::map<std::string, std::shared_ptr<const Control>, std::less<>> layouts;

std::string pathOf(std::string_view key) {
    // "shop.main" becomes "ui/shop/main.json". Includes name their files in the same way.
    std::string path = "ui/" + std::string(key);
    std::replace(path.begin(), path.end(), '.', '/');
    return path + ".json";
}

const Value& fileOf(const std::string& path) {
    if (auto found = files.find(path); found != files.end()) return found->second;
    // The entry is made before the file is read, so a missing or broken one is kept as an empty
    // value: it is logged once and not read again until reload.
    Value& value = files[path];
    std::string error;
    if (const auto text = Files::read(path)) value = Value::parseJson(*text, &error);
    else error = "there is no such file";
    if (!value.isMap()) {
        Logger::error(path + ":", error.empty() ? "is no layout" : error);
        value = {};
    }
    return value;
}

// Later entries win.
Value merged(const Value& base, const Value& over) {
    // Both sets of entries go in one after the other, those of `over` last: fontSize 20 in the
    // base and 24 in `over` gives 24, and what only the base has remains.
    std::vector<Value::Entry> entries = base.entries();
    entries.insert(entries.end(), over.entries().begin(), over.entries().end());
    return Value::map(std::move(entries));
}

void loadStyles() {
    if (styles.loaded) return;
    // Set before reading, so a file with faults isn't read and logged again for every layout.
    // reload clears it.
    styles.loaded = true;
    const std::string path = "ui/styles.json";
    const Value& file = fileOf(path);
    // Colours come before styles here, though the styles keep colour names as plain values; these
    // are looked up when a control uses them.
    for (const auto& [name, value] : file["colors"].entries()) {
        if (const auto color = Form<Color>::read(value)) styles.colors[name] = *color;
        else Logger::warn(path + ":", name, "wants", Form<Color>::name);
    }
    // A style may build on others that stand before it.
    for (const auto& [name, value] : file["styles"].entries()) {
        Value base;
        // Of several named styles the later wins over the earlier, and the style's own entries win
        // over both.
        for (const std::string& word : splitText(value["style"].text(), ' '))
            if (auto found = styles.styles.find(word); found != styles.styles.end()) base = merged(base, found->second);
            else if (!word.empty()) Logger::warn(path + ":", name, "builds on", word, "which does not stand before it");
        // A style can serve several kinds, so a key passes if at least one kind knows it.
        for (const auto& entry : value.entries())
            if (std::none_of(kinds().begin(), kinds().end(), [&](const Kind& kind) { return isKnown(kind, entry.first); }))
                Logger::warn(path + ":", name, "has an unknown key", entry.first);
        styles.styles[name] = merged(base, value);
    }
}

// Puts values in place of "{name}": as they are where nothing else stands in the text.
Value filled(const Value& in, const Value& values) {
    // Lists and maps are gone through to the bottom, but keys are left as they are: marks work in
    // values only.
    if (in.isList()) {
        std::vector<Value> items;
        for (const Value& item : in.items()) items.push_back(filled(item, values));
        return Value::list(std::move(items));
    }
    if (in.isMap()) {
        std::vector<Value::Entry> entries;
        for (const auto& [key, value] : in.entries()) entries.emplace_back(key, filled(value, values));
        return Value::map(std::move(entries));
    }
    if (!in.isText() || in.text().find('{') == std::string::npos) return in;
    std::string text = in.text();
    for (const auto& [key, value] : values.entries()) {
        const std::string mark = "{" + key + "}";
        // A text that is nothing but the mark takes on the value with its kind: "{w}" with w = 40
        // becomes the number 40, which a width accepts. "{w} gold" becomes the text "40 gold".
        if (text == mark) return value;
        for (size_t at = 0; (at = text.find(mark, at)) != std::string::npos;) {
            const std::string put = value.toText();
            text.replace(at, mark.size(), put);
            // Goes on behind what was put in, so a value that contains its own mark doesn't make
            // the loop endless.
            at += put.size();
        }
    }
    // Marks without a value stay in the text. That lets "{n}" get through the filling of the whole
    // file until readChildren replaces it.
    return text;
}

// Reads one layout. The counts of controls and faults run over the whole tree, includes too, so a
// Reader is for one top description. Its constructor loads the styles, since colours and styles
// are looked up throughout.
class Reader {
public:
    explicit Reader(const std::string& file) : top_(file), file_(file) { loadStyles(); }

    // Reads one control and, through readChildren, what is inside it. `parent` says who places it,
    // and `root` marks the top one, which may be left for the caller to place. The order matters:
    // includes first, as they may bring the kind, then the kind, as it decides which keys are
    // known.
    Control read(Value description, Kind::Inside parent, int depth, bool root = false) {
        Control control;
        // included changes file_ for the log. It is put back at the end, so that the faults of the
        // next sibling name the right file.
        const std::string file = file_;
        description = included(std::move(description), depth);
        findKind(description, control);
        // `all` has the styles underneath the control's own entries; `description` stays as
        // written, to tell what the control itself says.
        Value all = description;
        if (const Value& words = description["style"]) all = merged(styled(words, control), description);

        readPlace(all, description, control, parent, root);
        // Text keys are gathered into one style, because setStyle replaces the whole of it.
        // Setting them one at a time would reset the others to their defaults.
        TextStyle style;
        bool hasStyle = false;
        for (const auto& [key, value] : all.entries()) {
            if (isKindKey(key)) continue;
            // Properties go before text keys: "color" tints an Image, which has such a property,
            // but colours the letters of a Label, which has not.
            if (const Property* property = propertyOf(*control.kind, key)) {
                if (Setter setter = property->read(value)) control.setters.push_back(std::move(setter));
                else wants(control, key, property->form);
            } else if (const TextKey* text = control.kind->setStyle ? textKeyOf(key) : nullptr) {
                if (text->set(style, value)) hasStyle = true;
                else wants(control, key, text->form);
            } else if (description.has(key) && !isKnown(*control.kind, key)) {  // a style may know more than this kind does
                const std::string_view meant = meantKey(*control.kind, key);
                fault(control,
                    meant.empty() ? fmt::format("unknown key \"{}\"", key) : fmt::format("unknown key \"{}\", meant \"{}\"?", key, meant));
            }
        }
        // Added only if a text key was read; otherwise the control keeps the style that it was
        // made with.
        if (hasStyle) control.setters.push_back([set = control.kind->setStyle, style](Node& node) { set(node, style); });
        if (const Value& text = all["text"]; text && control.kind->setText) {
            if (const auto plain = Form<std::string>::read(text)) control.text = *plain;
            else wants(control, "text", Form<std::string>::name);
        }
        if (const Value& children = all["children"]) readChildren(children, control, depth);
        file_ = file;
        return control;
    }

private:
    // A kind is written as a key with a capital, its value being the control's name, as in
    // "Label": "title". Properties must therefore start with a small letter.
    static bool isKindKey(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

    void fault(const Control& control, std::string_view what) const {
        // After the twelfth fault the rest are counted but not logged. The count is mutable
        // because checking methods are const.
        if (++faults_ > kFaults) return;
        Logger::warn(fmt::format("{}: {} {}: {}", file_, control.kind ? control.kind->name : "control",
            control.name.empty() ? "without a name" : control.name, what));
    }
    void wants(const Control& control, std::string_view key, std::string_view form) const {
        fault(control, fmt::format("\"{}\" wants {}", key, form));
    }

    void findKind(const Value& description, Control& control) const {
        // Starts as a plain Node, so that kind is set even when the description names none and the
        // rest can still be read.
        control.kind = &kinds()[0];
        int found = 0;
        for (const auto& [key, value] : description.entries()) {
            if (!isKindKey(key)) continue;
            ++found;
            // With more than one kind the last name counts, and so does the last kind that is
            // known.
            control.name = value.toText();
            const auto kind = std::find_if(kinds().begin(), kinds().end(), [&](const Kind& k) { return k.name == key; });
            if (kind != kinds().end()) control.kind = &*kind;
            else fault(control, fmt::format("there is no kind \"{}\"", key));
            if (!value.isText() && !value.isNumber()) fault(control, fmt::format("\"{}\" wants the control's name", key));
        }
        if (!found) fault(control, "has no kind");
        if (found > 1) fault(control, "has more than one kind");
        if (control.kind->called && control.name.empty()) fault(control, "needs a name: code can't find it");
    }

    // The root of the included file, with what the include itself says put over it.
    Value included(Value description, int depth) {
        // A loop, since the root of an included file may itself be an include. `name` refers into
        // `description`, which is therefore replaced only as the last step of a round.
        while (const Value& name = description["Include"]) {
            Control control;
            control.name = name.text();
            // Files that include one another would go round for ever; here they end as an empty
            // Node with the name. Chained includes raise this copy of the depth, while the
            // children go on from the depth in read.
            if (++depth > kDeepest) return fault(control, "includes itself"), Value::map({{"Node", name}});
            const std::string path = pathOf(description["from"].text());
            const Value& root = fileOf(path);
            if (!root) return Value::map({{"Node", name}});
            // The log then shows both files, such as "ui/shop.json + ui/common/button.json".
            file_ = top_ + " + " + path;
            const bool goesOn = static_cast<bool>(root["Include"]);  // then its own `with` is for the next file
            // `with` at the root of a file lists what it takes, with the defaults. A file that
            // goes on to another include has no such list of its own.
            const Value takes = goesOn ? Value() : root["with"];
            for (const auto& [key, value] : description["with"].entries())
                if (!takes.has(key)) fault(control, fmt::format("{} does not take \"{}\"", path, key));
            // Defaults lie underneath and what the include gives lies on top; the result goes into
            // the marks of the whole file.
            const Value base = filled(root, merged(takes, description["with"]));

            std::vector<Value::Entry> entries;
            // Children are added together rather than replaced: those of the included file first,
            // then those written at the include.
            std::vector<Value> children = base["children"].items();
            for (const auto& [key, value] : base.entries())
                if ((key != "with" || goesOn) && key != "children")
                    entries.emplace_back(key, isKindKey(key) && !control.name.empty() ? name : value);
            // The include's own entries come later and so win. A file with "Button": "b" and
            // "size": [100, 40], included as "ok" with "width": 120, gives a Button named "ok",
            // 120 by 40.
            for (const auto& [key, value] : description.entries())
                if (key == "children") children.insert(children.end(), value.items().begin(), value.items().end());
                else if (key != "Include" && key != "from" && key != "with") entries.emplace_back(key, value);
            if (!children.empty()) entries.emplace_back("children", Value::list(std::move(children)));
            description = Value::map(std::move(entries));
        }
        return description;
    }

    Value styled(const Value& words, const Control& control) const {
        Value all;
        if (!words.isText()) wants(control, "style", "names from styles.json");
        // Words are taken in order, so in "title big" the entries of "big" win where both have a
        // key. An unknown word is logged and passed over.
        for (const std::string& word : splitText(words.text(), ' '))
            if (auto found = styles.styles.find(word); found != styles.styles.end()) all = merged(all, found->second);
            else if (!word.empty()) fault(control, fmt::format("there is no style \"{}\"", word));
        return all;
    }

    void readPlace(const Value& all, const Value& own, Control& control, Kind::Inside parent, bool root) const {
        // A key that is absent gives nothing without a word; one with a wrong value gives nothing
        // and a fault.
        const auto number = [&](std::string_view key, const Value& value) -> std::optional<float> {
            if (!value) return std::nullopt;
            const auto read = Form<float>::read(value);
            if (!read) wants(control, key, Form<float>::name);
            return read;
        };
        // "size" is read before "width" and "height", so these override a side: [100, 40] with
        // "width" 120 gives 120 by 40.
        if (const Value& size = all["size"]) {
            if (size.items().size() == 2) control.width = number("size", size.at(0)), control.height = number("size", size.at(1));
            else wants(control, "size", "[width, height]");
        }
        if (const auto width = number("width", all["width"])) control.width = width;
        if (const auto height = number("height", all["height"])) control.height = height;
        if (const Value& anchor = all["anchor"]) {
            control.anchor = Form<Vec2>::read(anchor);
            if (!control.anchor) wants(control, "anchor", Form<Vec2>::name);
        }

        Binding b;
        // "fill" sets four edges and the single ones are read after it: "fill" 10 with "left" 30
        // leaves 30 on the left and 10 on the others.
        if (const auto margin = number("fill", all["fill"])) b.left = b.right = b.top = b.bottom = margin;
        for (auto [key, side] : {std::pair("left", &b.left), {"right", &b.right}, {"top", &b.top}, {"bottom", &b.bottom}})
            if (const auto distance = number(key, all[key])) *side = distance;
        b.shift = {number("x", all["x"]).value_or(0), number("y", all["y"]).value_or(0)};
        // Checks what the control itself says: a shift that comes from a style raises no fault.
        if ((own.has("x") && (b.left || b.right)) || (own.has("y") && (b.top || b.bottom)))
            fault(control, "x and y count from the middle, not beside an edge");
        const auto placed = [](const Value& in) {
            return std::any_of(std::begin(kPlaceKeys), std::end(kPlaceKeys), [&](auto key) { return in.has(key); });
        };
        if (parent == Kind::Inside::Items && placed(own)) fault(control, "a list places its rows itself");
        // In a list a binding would work against the list's own placing, so none is kept, not even
        // one from a style.
        if (parent == Kind::Inside::Items) return;
        // Children of a box and the root are bound only when their own description has a place
        // key; one that comes from a style isn't enough. Elsewhere the binding is set even when no
        // key is given, with a shift of 0.
        if ((parent == Kind::Inside::Flow || root) && !placed(own)) return;
        control.binding = b;
    }

    void readChildren(const Value& children, Control& control, int depth) {
        if (!children.isList()) return wants(control, "children", "a list of controls");
        // Also ends a layout that includes itself through its children, where the loop in included
        // sees only one include at a time.
        if (depth > kDeepest) return fault(control, "is nested too deeply");
        // Names need to differ among the children of one control only; the same name may occur
        // elsewhere in the layout.
        std::set<std::string> names;
        const auto one = [&](const Value& child) {
            // Counts over the whole layout. Controls beyond the limit are dropped here without a
            // line in the log; the fault follows after the loop.
            if (++count_ > kMost) return;
            if (!child.isMap()) return fault(control, "a child is no control");
            control.children.push_back(read(child, control.kind->inside, depth + 1));
            const std::string& name = control.children.back().name;
            if (!name.empty() && !names.insert(name).second) fault(control, fmt::format("has two children named \"{}\"", name));
        };
        for (const Value& child : children.items()) {
            // Without "repeat" a child is made once; 0 or less makes none, and 1000 is the most.
            const int times = std::min(child["repeat"].toInt(1), 1000);
            // "{n}" counts from 1: "row{n}" repeated 3 times gives row1, row2 and row3. It is
            // filled before the child is read, so it can also be handed on in the `with` of an
            // include.
            for (int n = 1; n <= times; ++n) one(child.has("repeat") ? filled(child, Value::map({{"n", n}})) : child);
        }
        if (count_ > kMost) fault(control, "the layout has too many controls");
    }

    std::string top_, file_;  // what is read, and with the include that it stands in
    int count_ = 0;
    mutable int faults_ = 0;
};

// --- Building

std::unique_ptr<Node> make(const Control& control) {
    // The order counts: the setters run first, so that a size from the description is set after
    // the pictures and styles, and the children come when their parent has its size.
    std::unique_ptr<Node> node = control.kind->make();
    node->setName(control.name);
    for (const Setter& set : control.setters) set(*node);
    // With one side given only that one is set, so the other can go on following the picture or
    // the text.
    if (control.width && control.height) node->setSize(*control.width, *control.height);
    else if (control.width) node->setWidth(*control.width);
    else if (control.height) node->setHeight(*control.height);
    // setText can't be null here: read fills the text only for kinds that have it.
    if (!control.text.empty()) control.kind->setText(*node, control.text);
    if (control.binding) node->bind(*control.binding);
    if (control.anchor) node->setAnchor(*control.anchor);
    for (const Control& child : control.children) {
        // The casts rest on the table: kinds with Items or Area are made as a ListView or
        // something derived from it. Rows go in by push; in a scroll area the children belong to
        // the content that moves, not to the frame around it.
        if (control.kind->inside == Kind::Inside::Items) static_cast<ListView&>(*node).push(make(child));
        else if (control.kind->inside == Kind::Inside::Area) static_cast<ListView&>(*node).content().add(make(child));
        else node->add(make(child));
    }
    return node;
}

std::unique_ptr<Node> placed(const Control& control, Size parent) {
    if (!control.binding) return make(control);
    // A binding counts from a parent, which a root doesn't have yet. A passing node of the
    // parent's size takes that part, and the control is then detached from it and handed to the
    // caller.
    Node frame(parent);
    return frame.add(make(control))->detach();
}

}  // namespace

std::unique_ptr<Node> Layout::build(std::string_view key) {
    auto found = layouts.find(key);
    if (found == layouts.end()) {
        const std::string path = pathOf(key);
        // Stays null if the file can't be used.
        std::shared_ptr<const Control> control;
        // The file's own `with` supplies the values when it is opened directly and no include
        // gives any.
        if (const Value& file = fileOf(path))
            control = std::make_shared<Control>(Reader(path).read(filled(file, file["with"]), Kind::Inside::Free, 0, true));
        // A null result is stored as well, so a broken layout isn't tried again at the next call.
        found = layouts.emplace(key, std::move(control)).first;
    }
    // The tree is shared and only read, while the nodes are new at each call and belong to the
    // caller. A layout that failed gives an empty Node instead of null.
    return found->second ? placed(*found->second, Stage::size()) : std::make_unique<Node>();
}

std::unique_ptr<Node> Layout::build(const Value& description, Size parent) {
    // Nothing is kept for a description given as a value: it is read again at each call, and its
    // faults are logged under "layout".
    return placed(Reader("layout").read(description, Kind::Inside::Free, 0, true), parent);
}

void Layout::reload() {
    files.clear();
    layouts.clear();
    // Resets `loaded` too, so the next Reader reads the styles again. Nodes already built stay as
    // they are.
    styles = {};
}
