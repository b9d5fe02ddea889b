/*
 * Edits one text, draws it with its caret and takes typing from SDL. handle() passes SDL's events
 * to the focused field, where type(), compose() and press() change characters_, caret_ and
 * composing_. lay() then derives what is shown from these: shown_, the lines, the scroll and the
 * caret's place, which build(), characterAt() and placeKeyboard() read. So whatever changes the
 * text, the caret, the style or the focus has to end in lay(). text_ is the UTF-8 twin of
 * characters_ and is renewed at each edit.
 */
#include "engine/ui/TextField.h"

#include <SDL.h>

#include "engine/base/Format.h"
#include "engine/host/Device.h"
#include "engine/node/Stage.h"
#include "engine/ui/LineBreak.h"

namespace {

constexpr float kCaret = 2;  // its width
constexpr double kBlink = 0.5;  // seconds
Weak<TextField> current;

bool hasKeyboard() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

}  // namespace

TextField::TextField(std::string_view placeholder, int fontSize) : placeholder_(toCharacters(placeholder)) {
    style_.size = fontSize;
    setTouchable(true);
    setAnchor(.5f, .5f);
    setCrisp(true);
    setSize(240, static_cast<float>(fontSize) * 1.6f);
    lay();
}

TextField::~TextField() = default;

// --- The text

bool TextField::insert(std::string_view text) {
    std::u32string added = toCharacters(text);
    // Control characters go first, so that they don't use up room under the greatest length. A
    // line break stays if the field has several lines. With a maximum of 10 and 8 characters
    // present, a paste of 5 is then cut to 2.
    std::erase_if(added, [&](char32_t c) { return (c < ' ' && !(c == '\n' && multiLine_)) || c == 0x7f; });
    if (maxLength_ > 0)
        added.resize(std::min(added.size(), static_cast<size_t>(maxLength_) - std::min<size_t>(characters_.size(), maxLength_)));
    characters_.insert(caret_, added);
    caret_ += added.size();
    text_ = toUtf8(characters_);
    return !added.empty();
}

void TextField::setText(std::string_view text) {
    if (text == text_ && composing_.empty()) return;
    characters_.clear();
    composing_.clear();
    caret_ = 0;
    insert(text);
    lay();
}

void TextField::setPlaceholder(std::string_view text) {
    placeholder_ = toCharacters(text);
    lay();
}

void TextField::setMaxLength(int characters) {
    maxLength_ = std::max(characters, 0);
    if (maxLength_ && characters_.size() > static_cast<size_t>(maxLength_)) setText(toUtf8(characters_.substr(0, maxLength_)));
}

void TextField::setPassword(bool password) {
    password_ = password;
    lay();
}

void TextField::setMultiLine(bool multiLine) {
    multiLine_ = multiLine;
    lay();
}

void TextField::setStyle(const TextStyle& style) {
    style_ = style;
    lay();
}

void TextField::onChange(std::function<void()> handler) { change_ = std::move(handler); }
void TextField::onReturn(std::function<void()> handler) { return_ = std::move(handler); }

std::unique_ptr<Node> TextField::cloneSelf() const {
    auto copy = std::make_unique<TextField>();
    copy->placeholder_ = placeholder_;
    copy->style_ = style_;
    copy->maxLength_ = maxLength_;
    copy->password_ = password_;
    copy->multiLine_ = multiLine_;
    // Comes after the limits, since insert() filters and cuts by them. The handlers stay with the
    // original.
    copy->setText(text_);
    return copy;
}

// --- Typing

TextField* TextField::focused() { return current.get(); }

void TextField::focus() {
    if (isFocused() || !isAlive()) return;
    // The former field lets go first: its blur() sets current to null and stops SDL's text input,
    // which would undo this field's focus if it came later.
    if (TextField* former = focused()) former->blur();
    current = this;
    // One watcher serves the field from then on; watching_ keeps a later focus from adding
    // another. It does nothing while the field isn't focused.
    if (!watching_ && Stage::isOpen()) {
        watching_ = true;
        Stage::watchTouches(*this, [this](const Touch& touch) {
            if (touch.phase == Touch::Begin && isFocused() && !contains(touch.point)) blur();
        });
    }
    if (hasKeyboard()) {
        SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
        // With this hint SDL sends long unfinished input as SDL_TEXTEDITING_EXT, which isn't bound
        // to the fixed buffer of SDL_TEXTEDITING; handle() takes both.
        SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
        SDL_StartTextInput();
    }
    blink_ = 0;
    setStepping(true);
    lay();
}

void TextField::blur() {
    if (!isFocused()) return;
    // Has to come before lay(), which asks isFocused(): a single line without focus goes back to
    // the start of its text. What the input method hadn't finished is dropped.
    current = nullptr;
    composing_.clear();
    setStepping(false);
    if (hasKeyboard()) SDL_StopTextInput();
    lay();
}

void TextField::left() { blur(); }

void TextField::edited() {
    blink_ = 0;
    lay();
    if (const auto handler = change_) handler();  // a copy: it may set another one
}

void TextField::type(std::string_view text) {
    const bool composed = !composing_.empty();
    composing_.clear();
    // edited() lays the field out and tells the handler. If nothing got in, the handler isn't
    // called, but the unfinished text that was just cleared must still vanish from shown_.
    if (insert(text)) edited();
    else if (composed) lay();
}

void TextField::compose(std::string_view composing) {
    composing_ = toCharacters(composing);
    std::erase_if(composing_, [](char32_t c) { return c < ' '; });
    blink_ = 0;
    lay();
}

void TextField::moveCaret(size_t to) {
    caret_ = to;
    blink_ = 0;
    lay();
}

void TextField::press(Key key) {
    switch (key) {
        case Key::Left: return moveCaret(caret_ - (caret_ > 0));
        case Key::Right: return moveCaret(caret_ + (caret_ < characters_.size()));
        case Key::Home: return moveCaret(0);
        case Key::End: return moveCaret(characters_.size());
        case Key::Backspace:
        case Key::Delete: {
            if (key == Key::Backspace ? caret_ == 0 : caret_ == characters_.size()) return;
            // After this step both keys erase the character at caret_: in "abc" with the caret at
            // 2, Backspace takes b and Delete takes c.
            if (key == Key::Backspace) --caret_;
            characters_.erase(caret_, 1);
            text_ = toUtf8(characters_);
            return edited();
        }
        case Key::Return:
            if (multiLine_) return type("\n");
            if (const auto handler = return_) handler();
            else blur();
    }
}

bool TextField::handle(const SDL_Event& event) {
    TextField* field = focused();
    if (!field) return false;
    switch (event.type) {
        case SDL_TEXTINPUT: field->type(event.text.text); return true;
        case SDL_TEXTEDITING: field->compose(event.edit.text); return true;
        case SDL_TEXTEDITING_EXT:
            field->compose(event.editExt.text ? event.editExt.text : "");
            // An event of this type leaves its text to the receiver, who must free it; compose()
            // has made its own copy by then.
            SDL_free(event.editExt.text);
            return true;
        case SDL_KEYDOWN: break;
        default: return false;
    }
    if (!field->composing_.empty()) return true;  // the input method's own keys
    const SDL_Keysym& key = event.key.keysym;
    const bool command = (key.mod & (KMOD_CTRL | KMOD_GUI)) != 0;
    switch (key.sym) {
        case SDLK_LEFT: field->press(Key::Left); break;
        case SDLK_RIGHT: field->press(Key::Right); break;
        case SDLK_HOME: field->press(Key::Home); break;
        case SDLK_END: field->press(Key::End); break;
        case SDLK_BACKSPACE: field->press(Key::Backspace); break;
        case SDLK_DELETE: field->press(Key::Delete); break;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: field->press(Key::Return); break;
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: field->blur(); break;
        case SDLK_v:
            if (command) field->type(Device::current().clipboard());
            break;
        default: break;
    }
    return true;
}

// --- Touches

void TextField::touched(const Touch& touch) { touch_ = fromScreen(touch.point); }

void TextField::tapped() {
    // characterAt() counts in shown_, which matches characters_ only while no unfinished text is
    // inserted.
    if (touch_ && composing_.empty()) caret_ = characterAt(*touch_);
    touch_.reset();
    if (isFocused()) moveCaret(caret_);
    else focus();
}

size_t TextField::characterAt(Vec2 point) const {
    if (characters_.empty()) return 0;
    size_t row = 0;
    while (row + 1 < lines_.size() && point.y < lineTop(row + 1)) ++row;
    const Line& line = lines_[row];
    Font& font = Font::of(style_);
    float x = -scroll_.x;
    for (size_t i = line.from; i < line.from + line.count; ++i) {
        const float advance = font.advance(shown_[i]);
        // The middle of a character decides: with widths of 10 and no scroll, 14 is past 5 but
        // short of 15, which gives place 1.
        if (point.x < x + advance / 2) return i;
        x += advance;
    }
    return line.from + line.count;
}

// --- The look

void TextField::sizeChanged() { lay(); }

void TextField::step(double elapsed) {
    const bool shown = blink_ < kBlink;
    blink_ = std::fmod(blink_ + elapsed, 2 * kBlink);
    if (shown != (blink_ < kBlink)) redraw();
}

float TextField::lineTop(size_t line) const {
    const float height = Font::of(style_).lineHeight();
    const float first = multiLine_ ? size().height : Font::snap((size().height + height) / 2);
    return first + scroll_.y - static_cast<float>(line) * height;
}

void TextField::lay() {
    // prepare() compares this with Font::version() and lays the text out anew when it differs, as
    // the widths used here may then be out of date.
    version_ = Font::version();
    shown_ = characters_;
    shown_.insert(caret_, composing_);
    // One dot for each character, so that places in shown_ stay the same.
    if (password_) shown_.assign(shown_.size(), U'●');
    const size_t caret = caret_ + composing_.size();

    Font& font = Font::of(style_);
    static std::vector<float> widths;  // kept for its memory
    widths.clear();
    for (char32_t c : shown_) widths.push_back(font.advance(c));
    lines_.clear();
    for (size_t from = 0; from < shown_.size();) {
        const size_t end = multiLine_ ? LineBreak::end(shown_, widths, from, size().width - kCaret) : shown_.size();
        lines_.push_back({from, end - from - (shown_[end - 1] == '\n')});
        from = end;
    }
    // Gives the caret a row after a final line break and in an empty field: "ab\n" becomes {0, 2}
    // and {3, 0}, the break itself not being counted. It also keeps lines_ from being empty, which
    // size() - 1 below and characterAt() rely on.
    if (shown_.empty() || shown_.back() == '\n') lines_.push_back({shown_.size(), 0});

    size_t row = lines_.size() - 1;
    while (row > 0 && caret < lines_[row].from) --row;
    float x = 0;
    for (size_t i = lines_[row].from; i < caret; ++i) x += widths[i];

    // Only as far as the caret needs, and never past the end of the text; at rest it shows the start.
    const auto follow = [this](float scroll, float least, float most, float whole, float room) {
        if (!isFocused()) return 0.0f;
        // First the caret is brought into view, then the view is kept within the text: with width
        // 100, text 200 and the caret at 150, clamp(0, 52, 150) gives 52, which lies within 0 to
        // 102. std::clamp needs its lower bound not above the upper one, so the callers leave this
        // out when the room is smaller than the line or the caret.
        scroll = std::clamp(scroll, most - room, least);
        return Font::snap(std::clamp(scroll, 0.0f, std::max(0.0f, whole - room)));
    };
    const float width = size().width, height = font.lineHeight();
    if (multiLine_) {
        x = std::min(x, width - kCaret);
        const float top = static_cast<float>(row) * height;
        scroll_ = {0,
            size().height < height ? top : follow(scroll_.y, top, top + height, static_cast<float>(lines_.size()) * height, size().height)};
    } else {
        float whole = kCaret;
        for (float w : widths) whole += w;
        scroll_ = {width > kCaret ? follow(scroll_.x, x, x + kCaret, whole, width) : 0, 0};
        x -= scroll_.x;
    }
    caretPlace_ = {Font::snap(x), lineTop(row) - height};
    if (isFocused()) placeKeyboard();
    redraw();
}

// Tells the host where the text stands, so that the keyboard and the input method's list don't hide it.
void TextField::placeKeyboard() const {
    if (!hasKeyboard() || !isRunning()) return;
    SDL_Window* window = SDL_RenderGetWindow(Stage::renderer());
    if (!window) return;
    int windowWidth = 0, windowHeight = 0;
    SDL_GetWindowSize(window, &windowWidth, &windowHeight);
    const float scale = static_cast<float>(windowHeight) / Stage::size().height;
    const Vec2 from = toScreen({caretPlace_.x, 0}), to = toScreen({size().width, size().height});
    // SDL measures from the window's top, the stage from its bottom. With a window 1080 high and a
    // stage of 720, scale is 1.5, and a field whose top is at 200 starts at 1080 - 300 = 780.
    const SDL_Rect place{static_cast<int>(from.x * scale), windowHeight - static_cast<int>(to.y * scale),
        std::max(1, static_cast<int>((to.x - from.x) * scale)), std::max(1, static_cast<int>((to.y - from.y) * scale))};
    SDL_SetTextInputRect(&place);
}

void TextField::prepare() {
    if (version_ != Font::version()) lay();
}

void TextField::build(Mesh& mesh) {
    const Font& font = Font::of(style_);
    const float air = multiLine_ ? 0 : font.lineHeight() / 2;  // a flat field cuts its line at the sides only
    const Rect clip{0, -air, size().width, size().height + 2 * air};
    if (shown_.empty()) {
        TextStyle faint = style_;
        faint.color.a = static_cast<uint8_t>(faint.color.a * 2 / 5);
        Font::draw(mesh, placeholder_, faint, {0, lineTop(0) - font.ascent()}, &clip);
    }
    const size_t composingEnd = caret_ + composing_.size();
    for (size_t row = 0; row < lines_.size(); ++row) {
        const float top = lineTop(row);
        if (top < 0 || top - font.lineHeight() > size().height) continue;
        Vec2 pen{-scroll_.x, top - font.ascent()};
        // What the input method works on is underlined.
        size_t i = lines_[row].from;
        const size_t end = i + lines_[row].count;
        // Each row is split at the same two places, clamped to the row. With 2 unfinished
        // characters at caret 3, a row of 8 gives 0 to 3 plain, 3 to 5 underlined and 5 to 8
        // plain; in a row that starts at 10 the first two parts are empty.
        for (const auto& [until, underlined] : {std::pair{caret_, false}, {composingEnd, true}, {end, false}}) {
            const size_t to = std::clamp(until, i, end);
            if (to == i) continue;
            TextStyle style = style_;
            style.underline |= underlined;
            const std::u32string_view part = std::u32string_view(shown_).substr(i, to - i);
            pen.x = Font::draw(mesh, part, style, pen, &clip);
            i = to;
        }
    }
    if (isFocused() && blink_ < kBlink) {
        const float inset = Font::snap(font.lineHeight() * 0.1f);
        mesh.area({caretPlace_.x, caretPlace_.y + inset, kCaret, font.lineHeight() - 2 * inset}, style_.color);
    }
}
