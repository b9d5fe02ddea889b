/*
 * Turns a marked-up string into plain characters, each tied to the look it is drawn in. A single
 * cursor walks the source: at a '<' it tries a tag, at a '&' an entity, and what is neither goes
 * in as text. Tags that style alter a current look and mark it as changed; the next character
 * added stores that look and points at it. Opened tags wait on a stack together with the look from
 * before them, which their closing brings back.
 */
#include "engine/ui/Markup.h"

#include <charconv>

#include "engine/base/Format.h"

namespace {

constexpr size_t kLongest = 64 << 10;  // bytes of markup; the rest is left out
// Bounds the search for the end of a tag, counted from its '<'. Without it, a text full of '<'
// that never close would be scanned to its end for each of them.
constexpr size_t kLongestTag = 1024;
constexpr size_t kDeepest = 24;  // tags within tags; deeper ones change nothing
constexpr size_t kMostPictures = 200;

enum class Tag { None, Font, Outline, Shadow, Link, Bold, Break, Image, Animation };

// Names must match exactly and in lower case: B or bold comes back as None, and the tag stays in
// the text.
Tag tagNamed(std::string_view name) {
    constexpr std::pair<std::string_view, Tag> names[] = {{"font", Tag::Font}, {"outline", Tag::Outline}, {"shadow", Tag::Shadow},
        {"a", Tag::Link}, {"b", Tag::Bold}, {"br", Tag::Break}, {"img", Tag::Image}, {"anim", Tag::Animation}};
    for (auto [known, tag] : names)
        if (known == name) return tag;
    return Tag::None;
}

bool isBlank(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// The character of an entity at the start of the text, and its length; 0 for none.
char entity(std::string_view text, size_t& length) {
    constexpr std::pair<std::string_view, char> entities[] = {
        {"&lt;", '<'}, {"&gt;", '>'}, {"&amp;", '&'}, {"&quot;", '"'}, {"&apos;", '\''}};
    for (auto [name, character] : entities)
        if (text.substr(0, name.size()) == name) return length = name.size(), character;
    return 0;
}

std::string plain(std::string_view text) {
    std::string out;
    // What has been replaced is not read again, so &amp;lt; becomes &lt; and not '<'.
    for (size_t i = 0, length = 0; i < text.size(); i += length) {
        length = 1;
        const char found = text[i] == '&' ? entity(text.substr(i), length) : '\0';
        out += found ? found : text[i];
    }
    return out;
}

class Reader {
public:
    Reader(Markup& out, std::string_view source, const TextStyle& defaults) : out_(out), source_(source) { look_.style = defaults; }

    void read() {
        while (at_ < source_.size()) {
            if (source_[at_] == '<' && tag()) continue;
            size_t length = 1;
            if (const char c = source_[at_] == '&' ? entity(source_.substr(at_), length) : '\0') {
                add(static_cast<char32_t>(c));
                at_ += length;
                continue;
            }
            // The search starts one past the cursor, so a '<' or '&' that opened nothing is taken
            // as text and the cursor always moves on. Starting at the cursor would find the same
            // character for ever.
            const size_t end = std::min(source_.find_first_of("<&", at_ + 1), source_.size());
            for (char32_t c : toCharacters(source_.substr(at_, end - at_))) add(c);
            at_ = end;
        }
    }

private:
    struct Open {
        Tag tag;
        Markup::Look outside;
    };

    void add(char32_t c) {
        if (c == '\r') return;
        // A look is stored only when a character needs it, so tags with nothing between them leave
        // none behind. changed_ starts as true: the first character thus has a look, and the index
        // below is never -1.
        if (changed_) out_.looks.push_back(look_), changed_ = false;
        out_.text += c;
        out_.lookOf.push_back(static_cast<int>(out_.looks.size()) - 1);
    }

    // False when what stands here is no tag of ours.
    bool tag() {
        // at_ stays put until the whole tag has been read. A return of false therefore leaves the
        // cursor on the '<', which read() then adds as text.
        size_t i = at_ + 1;
        const size_t limit = std::min(source_.size(), at_ + kLongestTag);
        const auto skipBlanks = [&] {
            while (i < limit && isBlank(source_[i])) ++i;
        };
        const auto word = [&] {
            const size_t from = i;
            while (i < limit && isLetter(source_[i])) ++i;
            return source_.substr(from, i - from);
        };
        const bool closing = i < limit && source_[i] == '/';
        if (closing) ++i;
        const Tag tag = tagNamed(word());
        if (tag == Tag::None) return false;

        values_.clear();
        bool empty = false;
        for (skipBlanks(); i < limit && source_[i] != '>'; skipBlanks()) {
            if (source_[i] == '/') {
                empty = true;
                ++i;
                continue;
            }
            const std::string_view key = word();
            skipBlanks();
            if (key.empty() || i >= limit || source_[i] != '=') return false;
            ++i;
            skipBlanks();
            if (i >= limit) return false;
            // An unquoted value ends at a blank, '>' or '<' but keeps a slash, so src=a/b.png is
            // read whole. One that stops at '<' fails on the next round, where no key is found.
            const char quote = source_[i] == '\'' || source_[i] == '"' ? source_[i++] : '\0';
            const size_t from = i;
            while (i < limit && (quote ? source_[i] != quote : !isBlank(source_[i]) && source_[i] != '>' && source_[i] != '<')) ++i;
            if (i >= limit) return false;
            values_.emplace_back(key, source_.substr(from, i - from));
            if (quote) ++i;
        }
        if (i >= limit) return false;
        at_ = i + 1;
        if (closing) close(tag);
        else open(tag, empty);
        return true;
    }

    std::string_view value(std::string_view key) const {
        // The first of two equal keys wins. A missing key gives the same empty text as an empty
        // value, so number() and color() take both as absent.
        for (const auto& [name, value] : values_)
            if (name == key) return value;
        return {};
    }
    float number(std::string_view key, float least, float most, float absent) const {
        const std::string_view text = value(key);
        float number = 0;
        // from_chars reads the number in front and leaves the rest, so 30px counts as 30. It also
        // accepts inf and nan; clamp would let nan through, hence the check for finite.
        if (text.empty() || std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc() || !std::isfinite(number))
            return absent;
        return std::clamp(number, least, most);
    }
    void color(Color& color) const {
        if (const std::string_view text = value("color"); !text.empty()) color = Color::hex(text);
    }

    void open(Tag tag, bool empty) {
        if (tag == Tag::Break) return add('\n');
        if (tag == Tag::Image || tag == Tag::Animation) return picture(tag == Tag::Animation);
        // No closing is to come for an empty tag; on the stack it would go on styling the text
        // behind it.
        if (empty) return;
        // Tags past the limit are only counted. close() lowers that count first, so the closings
        // of the deep ones don't undo the tags outside them.
        if (open_.size() >= kDeepest) {
            ++ignored_;
            return;
        }
        open_.push_back({tag, look_});
        changed_ = true;
        TextStyle& style = look_.style;
        switch (tag) {
            case Tag::Font:
                color(style.color);
                style.size = static_cast<int>(number("size", 8, 80, static_cast<float>(style.size)));
                if (const auto face = value("face"); !face.empty()) style.font = face;
                break;
            case Tag::Outline:
                color(style.outlineColor);
                style.outline = static_cast<int>(number("size", 0, 8, 1));
                break;
            case Tag::Shadow:
                style.shadow = true;
                color(style.shadowColor);
                style.shadowOffset = {number("offsetWidth", -8, 8, 1), number("offsetHeight", -8, 8, -2)};
                // Both offsets must be given as 0 to get here, as absent ones are 1 and -2. An
                // outline that is already set is kept, and the shadow with it.
                if (style.shadowOffset == Vec2{} && !style.outline) {  // a glow around the characters
                    style.shadow = false;
                    style.outline = static_cast<int>(number("blurRadius", 1, 3, 1));
                    style.outlineColor = {style.shadowColor.r, style.shadowColor.g, style.shadowColor.b, 50};
                }
                break;
            case Tag::Link:
                look_.link = static_cast<int>(out_.links.size());
                out_.links.push_back(plain(value("href")));
                break;
            case Tag::Bold: style.bold = true; break;
            default: break;
        }
    }

    void close(Tag tag) {
        if (ignored_) {
            --ignored_;
            return;
        }
        // Closes the innermost tag of this name and all that were opened inside it: with font
        // inside b, closing b ends both. With no match the look stays as it is.
        for (size_t i = open_.size(); i-- > 0;)
            if (open_[i].tag == tag) {
                look_ = open_[i].outside;
                open_.resize(i);
                changed_ = true;
                return;
            }
    }

    void picture(bool animation) {
        if (out_.pictures.size() >= kMostPictures) return;
        // The picture has a look of its own for one character. changed_ is set before add() so
        // that it doesn't share the look of the text ahead, and after it so that the text behind
        // doesn't count as the picture.
        const Markup::Look outside = look_;
        look_.picture = static_cast<int>(out_.pictures.size());
        out_.pictures.push_back(
            {plain(value(animation ? "name" : "src")), {number("width", 0, 1024, 0), number("height", 0, 1024, 0)}, animation});
        changed_ = true;
        add(Markup::kPicture);
        look_ = outside;
        changed_ = true;
    }

    Markup& out_;
    std::string_view source_;
    size_t at_ = 0, ignored_ = 0;
    Markup::Look look_;
    bool changed_ = true;
    std::vector<Open> open_;
    // Keys and values of the tag being read, as views into source_; the next known tag clears
    // them.
    std::vector<std::pair<std::string_view, std::string_view>> values_;
};

}  // namespace

Markup::Markup(std::string_view source, const TextStyle& defaults) { Reader(*this, source.substr(0, kLongest), defaults).read(); }
