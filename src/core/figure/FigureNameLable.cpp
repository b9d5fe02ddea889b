/*
 * Sets several pieces of text side by side and draws each in its colour. A changed text measures
 * the whole row anew through lay(), while a changed colour only redraws. prepare() measures again
 * once the font's version has moved on.
 */
#include "core/figure/FigureNameLable.h"

#include "engine/base/Format.h"

FigureNameLable::FigureNameLable(int segments, int fontSize, Color color) : segments_(static_cast<size_t>(segments)) {
    for (Segment& segment : segments_) segment.color = color;
    style_.size = fontSize;
    style_.outline = 2;
    setAnchor(0.5f, 0);
    setCrisp(true);
    lay();
}

void FigureNameLable::setNameText(int segment, std::string_view text) {
    // Segments count from 1 up to the number given to the constructor; nothing checks the range.
    Segment& changed = segments_[static_cast<size_t>(segment) - 1];
    if (text == changed.text) return;
    changed.text = text;
    changed.characters = toCharacters(text);
    lay();
}

void FigureNameLable::setNameColor(int segment, Color color) {
    Segment& changed = segments_[static_cast<size_t>(segment) - 1];
    if (!(color == changed.color)) changed.color = color, redraw();
}

void FigureNameLable::lay() {
    version_ = Font::version();
    Font& font = Font::of(style_);
    float width = 0;
    for (const Segment& segment : segments_)
        for (const char32_t character : segment.characters) width += font.advance(character);
    // Rounded up, so a row 41.3 wide gets 42.
    setSize(std::ceil(width), font.lineHeight());
    redraw();
}

void FigureNameLable::prepare() {
    if (version_ != Font::version()) lay();
}

void FigureNameLable::build(Mesh& mesh) {
    const Font& font = Font::of(style_);
    Vec2 pen{0, Font::snap(size().height - font.ascent())};
    for (const Segment& segment : segments_) {
        TextStyle style = style_;
        style.color = segment.color;
        // Each segment starts where the one before it ended.
        pen.x = Font::draw(mesh, segment.characters, style, pen);
    }
}
