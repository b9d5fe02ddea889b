/*
 * Turns the state of a button into what is seen. Touches and the setters for pictures, brightness,
 * grey and selection change a field and then call show(), which works out picture, greyness,
 * swelling and caption style afresh from all of them. The caption is an ordinary child found by
 * its name, so it may be absent at any time. The click sound is shared by all buttons.
 */
#include "engine/ui/Button.h"

namespace {

std::function<void()> clickSound;

Color greyOf(Color c) {
    // The weights add up to 256, so the shift by 8 divides them out: white stays 255, and pure red
    // gives 255 * 77 >> 8 = 76.
    const auto light = static_cast<uint8_t>((c.r * 77 + c.g * 151 + c.b * 28) >> 8);
    return {light, light, light, c.a};
}

TextStyle greyOf(TextStyle style) {
    style.color = greyOf(style.color);
    style.outlineColor = greyOf(style.outlineColor);
    return style;
}

}  // namespace

Button::Button(std::string_view normal, std::string_view pressed, std::string_view disabled) {
    setTouchable(true);
    setPictures(normal, pressed, disabled);
}

void Button::setPictures(std::string_view normal, std::string_view pressed, std::string_view disabled) {
    normal_ = normal;
    disabled_ = disabled;
    setPressedPicture(pressed);
}

void Button::setNormalPicture(std::string_view path) {
    normal_ = path;
    show();
}

void Button::setPressedPicture(std::string_view path) {
    pressed_ = path;
    if (!pressed_.empty()) Pictures::load(*this, pressed_, false, [](const PictureRef&) {});  // there before the first tap
    show();
}

void Button::setDisabledPicture(std::string_view path) {
    disabled_ = path;
    show();
}

void Button::show() {
    const bool pressed = down_ || selected_;
    // A disabled picture is shown in its own colours unless grey_ is set; without one the usual
    // picture loses its colours. The caption turns grey in both cases.
    const bool own = !bright_ && !disabled_.empty();  // a picture for this very state
    setPicture(own ? disabled_ : pressed && !pressed_.empty() ? pressed_ : normal_);
    Image::setGrey(grey_ || (!bright_ && !own));
    setSwell(down_ && zooms_ && pressed_.empty() ? 1.06f : 1);

    auto* label = child<Label>("title");
    const bool dull = grey_ || !bright_;
    // Acts only when the greyness changes. A second pass while grey would save the grey style as
    // colourful_ and lose the real colours.
    if (!label || dull == captionGrey_) return;
    captionGrey_ = dull;
    if (dull) {
        colourful_ = label->style();
        label->setStyle(greyOf(colourful_));
    } else if (label->style() == greyOf(colourful_)) {  // else it was given another one meanwhile
        label->setStyle(colourful_);
    }
}

void Button::setTitle(std::string_view text) {
    if (text.empty() && !child<Label>("title")) return;
    caption().setText(text);
}

std::string Button::title() const {
    const auto* label = child<Label>("title");
    return label ? label->text() : "";
}

Label& Button::caption() {
    if (auto* label = child<Label>("title")) return *label;
    auto* label = make<Label>();
    label->setName("title");
    label->setAlign(Align::Middle);
    label->setWrap(false);
    // The new label has missed earlier changes of size and state, so both are applied to it now.
    sizeChanged();
    show();
    return *label;
}

void Button::sizeChanged() {
    auto* label = child<Label>("title");
    if (!label || size().width <= 0 || size().height <= 0) return;
    // Leaves 8 free on either side: a width of 100 gives 84, one of 20 gives the least, 8.
    label->setBox({std::max(size().width - 16, 8.0f), size().height});
    label->center();
}

void Button::setBright(bool bright) {
    bright_ = bright;
    show();
}

void Button::setGrey(bool grey) {
    grey_ = grey;
    show();
}

void Button::setSelected(bool selected) {
    selected_ = selected;
    show();
}

void Button::touched(const Touch& touch) {
    // A finger that has left the button does not press it again when it comes back.
    const bool down = touch.phase == Touch::Begin || (touch.phase == Touch::Move && down_ && touch.inside);
    if (down == down_) return;
    down_ = down;
    show();
}

void Button::setClickSound(std::function<void()> sound) { clickSound = std::move(sound); }

void Button::tapped() {
    // Calling an empty std::function throws, so a game without a sound needs this check.
    if (!silent_ && clickSound) clickSound();
}

std::unique_ptr<Node> Button::cloneSelf() const {
    auto copy = std::make_unique<Button>();
    copy->copyLook(*this);
    copy->normal_ = normal_;
    copy->pressed_ = pressed_;
    copy->disabled_ = disabled_;
    copy->colourful_ = colourful_;
    copy->bright_ = bright_;
    copy->grey_ = grey_;
    copy->selected_ = selected_;
    copy->zooms_ = zooms_;
    copy->silent_ = silent_;
    // Goes with colourful_, so that a grey caption can get its colours back in the copy. down_ is
    // left out: no finger holds the copy.
    copy->captionGrey_ = captionGrey_;
    return copy;
}
