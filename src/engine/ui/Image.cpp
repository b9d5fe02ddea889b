/*
 * Shows one picture in a node: stretched, sliced by its borders, as a disc or in part, with words
 * written over a picture that brings some. A path goes through load and ends in show, at once or
 * later through a callback; a ready picture goes to show directly. show fits the size and asks for
 * a redraw, and build turns the fields into mesh parts. request_ numbers the loads, so that a late
 * answer to an older one is dropped.
 */
#include "engine/ui/Image.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "engine/ui/Font.h"

Image::Image(std::string_view path) {
    setAnchor(.5f, .5f);
    setPicture(path);
}

Image::Image(std::string_view path, Size size) {
    setAnchor(.5f, .5f);
    setSize(size);
    setPicture(path);
}

void Image::setPicture(std::string_view path, bool atOnce) {
    // The same path is loaded again in two cases: when the last load brought no picture, and when
    // one still runs in the background but the caller wants it at once.
    if (path == path_ && !(loading_ && atOnce) && (loading_ || picture_)) return;
    path_ = path;
    load(atOnce);
}

void Image::setPicture(PictureRef picture) {
    path_.clear();
    // Makes a load still under way outdated; its callback would otherwise put the old picture over
    // this one.
    ++request_;
    show(std::move(picture));
}

void Image::load(bool atOnce) {
    const int request = ++request_;
    if (path_.empty()) return show(nullptr);
    if (atOnce) return show(Pictures::get(path_, grey_));
    loading_ = true;  // until then the former picture stays
    Pictures::load(*this, path_, grey_, [this, request](PictureRef picture) {
        if (request == request_) show(std::move(picture));
    });
}

void Image::show(PictureRef picture) {
    loading_ = false;
    picture_ = std::move(picture);
    fitSize();
    redraw();
}

void Image::fitSize() {
    const Size own = picture_ ? picture_->size : Size{};
    // Node::setSize is named outright: the override here would store the result as a given size,
    // and the next picture could no longer change it. Without a picture, a side that was not given
    // is 0.
    Node::setSize({width_.value_or(own.width), height_.value_or(own.height)});
}

void Image::setSize(Size size) {
    width_ = size.width;
    height_ = size.height;
    fitSize();
}

void Image::setWidth(float width) {
    width_ = width;
    fitSize();
}

void Image::setHeight(float height) {
    height_ = height;
    fitSize();
}

void Image::setOwnSize() {
    width_.reset();
    height_.reset();
    fitSize();
}

void Image::setInsets(Insets insets) {
    insets_ = insets;
    hasInsets_ = true;
    redraw();
}

void Image::setGrey(bool grey) {
    if (grey == grey_) return;
    grey_ = grey;
    if (path_.empty()) redraw();
    else load(false);
}

void Image::setRound(bool round) {
    round_ = round;
    redraw();
}

void Image::setFill(Fill from, float fraction) {
    fraction = std::clamp(fraction, 0.0f, 1.0f);
    if (from == fill_ && fraction == fraction_) return;
    fill_ = from;
    fraction_ = fraction;
    redraw();
}

void Image::build(Mesh& mesh) {
    fontVersion_ = 0;
    if (!picture_ || !picture_->seen().texture) return;
    const Picture& picture = picture_->seen();
    // A picture that code made has no grey copy: it gets darker instead.
    const Color color = grey_ && path_.empty() ? Color{120, 120, 120, 255} : Color{};
    const float shown = fill_ == Fill::Whole ? 1 : fraction_;
    Rect to{0, 0, size().width, size().height};
    Rect part{0, 0, 1, 1};
    // Left at .25 in a node 200 wide: part.x is .75 and part.width .25, so the target runs from
    // 150 to 200 and shows the last quarter of the picture.
    if (fill_ == Fill::Right || fill_ == Fill::Left) part.width = shown;
    if (fill_ == Fill::Up || fill_ == Fill::Down) part.height = shown;
    if (fill_ == Fill::Left) part.x = 1 - shown;
    if (fill_ == Fill::Down) part.y = 1 - shown;
    to = {to.width * part.x, to.height * part.y, to.width * part.width, to.height * part.height};
    if (to.width <= 0 || to.height <= 0 || shown <= 0) return;

    // Insets are made for the real picture; a stand-in knows its own.
    const Insets borders = hasInsets_ && !(picture.standIn && !(picture.insets == Insets{})) ? insets_ : picture.insets;
    // With borders, a partial fill gives the slices a narrower target; the plain quad cuts the
    // picture itself. At the picture's own size nothing stretches, so the quad will do.
    if (round_ || fill_ == Fill::Clockwise) mesh.sector(picture, to, 0, 360 * (fill_ == Fill::Clockwise ? shown : 1), round_, color);
    else if (!(borders == Insets{}) && !(size() == picture.size)) mesh.nineSlice(picture, to, borders, color);
    else mesh.quad(picture, to, color, part);
    if (!picture.words.empty()) write(mesh, picture.words);
}

void Image::prepare() {
    if (fontVersion_ && fontVersion_ != Font::version()) redraw();
}

void Image::write(Mesh& mesh, std::string_view said) {
    const std::u32string words = toCharacters(said);
    const bool isTall = size().height > 2 * size().width;  // then one character stands below the other
    const float count = static_cast<float>(words.size());
    TextStyle style;
    // Four characters on 200 by 60: the smaller of 30 and 34, so 30. On 40 by 200 they stand in a
    // column: the smaller of 24 and 30, so 24.
    style.size = static_cast<int>(
        isTall ? std::min(size().width * .6f, size().height * .6f / count) : std::min(size().height * .5f, size().width * .68f / count));
    style.color = grey_ ? Color{215, 215, 215, 255} : Color{255, 236, 190, 255};
    style.outline = std::max(style.size / 12, 1);
    style.outlineColor = grey_ ? Color{50, 50, 50, 255} : Color{72, 24, 12, 255};
    style.bold = true;
    Font& font = Font::of(style);
    const auto line = [&](std::u32string_view part, float down) {
        float width = 0;
        for (char32_t c : part) width += font.advance(c);
        Font::draw(mesh, part, style, {(size().width - width) / 2, (size().height + font.lineHeight()) / 2 - font.ascent() - down});
    };
    // In a column of three the offsets are -1, 0 and 1 line heights, which keeps the middle
    // character in the centre.
    if (!isTall) line(words, 0);
    else
        for (size_t i = 0; i < words.size(); ++i)
            line(std::u32string_view(words).substr(i, 1), (static_cast<float>(i) - (count - 1) / 2) * font.lineHeight());
    fontVersion_ = Font::version();
}

void Image::copyLook(const Image& from) {
    path_ = from.path_;
    picture_ = from.picture_;
    insets_ = from.insets_;
    width_ = from.width_;
    height_ = from.height_;
    hasInsets_ = from.hasInsets_;
    grey_ = from.grey_;
    round_ = from.round_;
    loading_ = from.loading_;
    fill_ = from.fill_;
    fraction_ = from.fraction_;
}

std::unique_ptr<Node> Image::cloneSelf() const {
    auto copy = std::make_unique<Image>();
    copy->copyLook(*this);
    return copy;
}

void Image::cloned() {
    // loading_ was copied, but the callback under way belongs to the image copied from, so the
    // copy starts a load of its own.
    if (loading_) load(false);
}
