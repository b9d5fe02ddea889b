/*
 * Breaks a text into lines, finds the font size at which they fit a box, and draws them. Setters
 * that change widths or heights call lay, which measures the characters, lets arrange fill lines_
 * and textSize_, and sets the node's size; those that change colour, outline, shadow or alignment
 * ask for a redraw alone. build relies on what lay left in lines_, textSize_ and shownSize_, so
 * lay has to come first, and prepare repeats it when the fonts have a new version.
 */
#include "engine/ui/Label.h"

#include "engine/base/Format.h"
#include "engine/ui/LineBreak.h"

namespace {
constexpr float kMarkHeight = 1.2f;  // in font sizes
}

Label::Label(std::string_view text, int fontSize, Color color) : text_(text), characters_(toCharacters(text)) {
    style_.size = fontSize;
    style_.color = color;
    setAnchor(.5f, .5f);
    setCrisp(true);
    lay();
}

void Label::setText(std::string_view text) {
    if (text == text_) return;
    text_ = text;
    characters_ = toCharacters(text);
    lay();
}

void Label::setStyle(const TextStyle& style) {
    if (style == style_) return;
    style_ = style;
    lay();
}

void Label::setFontSize(int size) {
    if (size != style_.size) style_.size = size, lay();
}

void Label::setTextColor(Color color) {
    if (!(color == style_.color)) style_.color = color, redraw();
}

void Label::setOutline(int width, Color color) {
    if (width == style_.outline && color == style_.outlineColor) return;
    style_.outline = width;
    style_.outlineColor = color;
    redraw();
}

void Label::setShadow(bool shadow) {
    if (shadow != style_.shadow) style_.shadow = shadow, redraw();
}

void Label::setBold(bool bold) {
    if (bold != style_.bold) style_.bold = bold, lay();
}

void Label::setMark(std::string_view picture) {
    // Fetched at once, not in the background: the layout needs the mark's proportions now.
    PictureRef mark = picture.empty() ? nullptr : Pictures::get(picture);
    if (mark != mark_) mark_ = std::move(mark), lay();
}

void Label::setBox(Size box) {
    if (!(box == box_)) box_ = box, lay();
}

void Label::sizeChanged() {
    // A size from outside becomes the box. lay sets the size too, with sizing_ on; without that
    // guard the size of the text would turn into a box, and the label would stop growing with its
    // text.
    if (!sizing_) setBox(size());
}

void Label::setAlign(Align across, Align down) {
    if (across == across_ && down == down_) return;
    across_ = across;
    down_ = down;
    redraw();
}

void Label::setWrap(bool wraps) {
    if (wraps != wraps_) wraps_ = wraps, lay();
}

void Label::setLineSpace(float extra) {
    if (extra != lineSpace_) lineSpace_ = extra, lay();
}

void Label::setVertical(bool vertical) {
    if (vertical != vertical_) vertical_ = vertical, lay();
}

std::unique_ptr<Node> Label::cloneSelf() const {
    // The fields are set directly, since the setters would lay the text out again and again; one
    // lay at the end makes the lines, which are not copied.
    auto copy = std::make_unique<Label>();
    copy->text_ = text_;
    copy->characters_ = characters_;
    copy->style_ = style_;
    copy->mark_ = mark_;
    copy->box_ = box_;
    copy->across_ = across_;
    copy->down_ = down_;
    copy->wraps_ = wraps_;
    copy->vertical_ = vertical_;
    copy->lineSpace_ = lineSpace_;
    copy->lay();
    return copy;
}

// Characters above each other stand closer than lines do.
float Label::lineHeight(int size) const {
    if (vertical_) return Font::snap(static_cast<float>(size) * 1.1f);
    TextStyle style = style_;
    style.size = size;
    return Font::of(style).lineHeight();
}

// It is a little higher than the characters.
float Label::markWidth(int size) const {
    // A square mark at font size 20 takes 20 * (1.2 + .1) = 26: 24 for the picture and 2 for the
    // gap.
    return mark_ && mark_->size.height > 0
        ? Font::snap(static_cast<float>(size) * (kMarkHeight * mark_->size.width / mark_->size.height + .1f))
        : 0;
}

void Label::lay() {
    static std::vector<float> widths;  // kept for its memory
    const auto measure = [&](int size) {
        TextStyle style = style_;
        style.size = size;
        Font& font = Font::of(style);
        widths.clear();
        for (char32_t c : characters_) widths.push_back(font.advance(c));
        // The mark counts as part of the first character, so that line breaks and alignment make
        // room for it. An empty text has no mark.
        if (!widths.empty()) widths[0] += markWidth(size);
    };
    version_ = Font::version();
    style_.size = std::clamp(style_.size, 1, 200);
    int size = style_.size;
    measure(size);
    if (!arrange(size, widths, box_.width, true)) {
        // The size that fits is guessed from the widths at the full one, then tried.
        const int least = (size * 6 + 9) / 10;
        // Instead of shrinking the widths it widens the limit: from size 20 to 16, a box of 100 is
        // tried as 125. Sizes go down to 60 %, rounded up (22 gives 14); 0 means that none fits.
        const auto guess = [&](bool wholeWords) {
            for (int s = size - 1; s >= least; --s)
                if (arrange(s, widths, box_.width * static_cast<float>(size) / static_cast<float>(s), wholeWords)) return s;
            return 0;
        };
        // A smaller size with whole words is preferred to a larger one that splits them. Where no
        // size keeps them whole, splitting is allowed, and at worst the least size is taken.
        int fitting = guess(true);
        const bool wholeWords = fitting > 0;
        if (!wholeWords) fitting = std::max(guess(false), least);
        // Widths need not shrink evenly with the size, so the guess is measured and lowered step
        // by step. The last arrange leaves the lines for the size that is shown.
        measure(size = fitting);
        while (!arrange(size, widths, box_.width, wholeWords) && size > least) measure(--size);
    }
    shownSize_ = size;
    sizing_ = true;
    setSize(box_.width > 0 ? box_.width : textSize_.width, box_.height > 0 ? box_.height : textSize_.height);
    sizing_ = false;
    redraw();
}

bool Label::arrange(int size, const std::vector<float>& widths, float limit, bool wholeWords) {
    lines_.clear();
    textSize_ = {};
    bool whole = true;
    const std::u32string_view text = characters_;
    for (size_t from = 0; from < text.size();) {
        // 1e9 stands for no limit: then a line ends only where the text itself ends it.
        size_t end = vertical_ ? from + 1 : LineBreak::end(text, widths, from, wraps_ && limit > 0 ? limit : 1e9f);
        const size_t next = end;
        if (text[end - 1] == '\n') --end;
        else if (end < text.size() && !vertical_) {
            // A break where none is allowed splits a word, which the caller may refuse. Spaces
            // before a break are dropped, so they don't count in the width.
            whole &= LineBreak::allowed(text[end - 1], text[end]);
            while (end > from + 1 && text[end - 1] == ' ') --end;
        }
        float width = 0;
        for (size_t i = from; i < end; ++i) width += widths[i];
        // Across, a bare line feed leaves an empty line; in a column it leaves nothing.
        if (!vertical_ || end > from) lines_.push_back({from, end - from, width});
        textSize_.width = std::max(textSize_.width, width);
        from = next;
    }
    const float height = lineHeight(size), count = static_cast<float>(std::max<size_t>(lines_.size(), 1));
    textSize_.height = count * height + (count - 1) * lineSpace_;
    if (box_.height <= 0 && wraps_ && !vertical_) return true;  // it grows
    const bool broad = limit > 0 && textSize_.width > limit + 0.01f;
    // The air of one line may stick out. Size 20, line height 26, two lines: 52 - 6 = 46, which
    // fits a box of 46.
    const bool high = box_.height > 0 && textSize_.height - (height - static_cast<float>(size)) > box_.height + 0.5f;
    return !broad && !high && (whole || !wholeWords);
}

Rect Label::textArea() const {
    // y runs upwards while Start means the top, hence 1 - part for the height.
    const auto part = [](Align align) { return align == Align::Start ? 0.0f : align == Align::Middle ? 0.5f : 1.0f; };
    return {(size().width - textSize_.width) * part(across_), (size().height - textSize_.height) * (1 - part(down_)), textSize_.width,
        textSize_.height};
}

void Label::prepare() {
    if (version_ != Font::version()) lay();
}

void Label::build(Mesh& mesh) {
    if (lines_.empty()) return;
    TextStyle style = style_;
    style.size = shownSize_;
    const Font& font = Font::of(style);
    const float height = lineHeight(shownSize_), room = size().height - textSize_.height;
    // A text higher than its box stands over it on both sides, but never by more than the air above its first line.
    float top = size().height;
    if (room < 0) top += std::min(-room / 2, (height - static_cast<float>(shownSize_)) / 2);
    else if (down_ != Align::Start) top -= down_ == Align::Middle ? room / 2 : room;
    float base = Font::snap(top - (height - font.lineHeight()) / 2 - font.ascent());
    for (const Line& line : lines_) {
        const float rest = size().width - line.width;
        const Align across = vertical_ && box_.width <= 0 ? Align::Middle : across_;
        float x = across == Align::Start ? 0 : across == Align::Middle ? Font::snap(rest / 2) : Font::snap(rest);
        // line.width holds the mark already, so x is right for both, and the characters start
        // after it.
        if (const float mark = line.from == 0 ? markWidth(shownSize_) : 0; mark > 0) {
            const float size = static_cast<float>(shownSize_), high = size * kMarkHeight;
            mesh.quad(*mark_, {x, base + size * .38f - high / 2, high * mark_->size.width / mark_->size.height, high});
            x += mark;
        }
        Font::draw(mesh, std::u32string_view(characters_).substr(line.from, line.count), style, {x, base});
        base -= Font::snap(height + lineSpace_);
    }
}
