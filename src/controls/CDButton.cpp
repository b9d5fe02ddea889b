/*
 * Shows a cool-down with one timed action that runs on the button itself, under a fixed tag.
 * playCD starts it, each step goes through show, which turns the shade and writes the seconds, and
 * its end leads to resetCD. The tagged action is the only record that a cool-down runs:
 * isCoolingDown looks for it, and the setters of visibility ask there.
 */
#include "controls/CDButton.h"

#include <cmath>

#include "engine/node/Action.h"

namespace {

constexpr int kCoolDown = 7001;  // tag of the running action
constexpr float kIcon = 0.82f;  // of the button's size

}  // namespace

CDButton::CDButton(Button& button, int index) : skillIndex(index), button_(button) {
    const auto part = [&button](const char* name, const char* picture, float size, int opacity) {
        // An image that the button already has by this name is taken over, and only its opacity is
        // set again.
        auto* image = button.child<Image>(name);
        if (!image) {
            image = button.make<Image>(picture, Size{button.size().width * size, button.size().height * size});
            image->setName(name);
            image->bind({});
        }
        image->setOpacity(opacity);
        return image;
    };
    icon_ = part("iconsp", "", kIcon, 255);
    icon_->setRound(true);
    gray_ = part("gray", "UIImages/main_skill_cd_cover.png", kIcon, 50);
    sweep_ = part("pt", "UIImages/main_skill_cd_cover.png", kIcon, 150);
    sweep_->setFlipped(true);  // what is left lies before the hand of the clock
    seconds_ = button.make<Label>("", 26);
    seconds_->setName("fnt");
    seconds_->setBold(true);
    seconds_->setOutline(2);
    seconds_->bind({});
    resetCD();
}

void CDButton::setCDButtonCallBack(std::function<void(CDButton&)> tapped) {
    // The button keeps this handler, so it holds the object weakly and does nothing once that is
    // gone.
    button_.onTap([self = Weak<CDButton>(this), tapped = std::move(tapped)] {
        if (self) tapped(*self);
    });
}

void CDButton::playCD(double total, double elapsed) {
    button_.stopActions(kCoolDown);
    const double left = total - elapsed;
    // Put this way, it also catches a NaN. With nothing elapsed, a total of 0 ends here, before
    // show would divide by it.
    if (!(left > 0)) return resetCD();
    show(left, total);
    const Weak<CDButton> self = this;
    // The action runs in seconds, the times are milliseconds. playCD(12000, 3000) runs for 9
    // seconds; halfway show gets 4500 of 12000, which is a shade of 0.375 and the text "5".
    button_.run(Act::sequence(Act::custom(left / 1000,
                                  [self, left, total](Node&, float progress) {
                                      if (self) self->show(left * (1 - progress), total);
                                  }),
                    Act::call([self] {
                        if (self) self->resetCD();
                    })),
        kCoolDown);
}

void CDButton::resetCD() {
    button_.stopActions(kCoolDown);
    // The total of 1 only keeps the division in show defined; with 0 left, shade and seconds are
    // both hidden.
    show(0, 1);
    gray_->setVisible(false);
    button_.setBright(true);
}

bool CDButton::isCoolingDown() const { return button_.hasAction(kCoolDown); }

void CDButton::show(double left, double total) {
    sweep_->setFill(Image::Fill::Clockwise, static_cast<float>(left / total));
    sweep_->setVisible(showsSweep_ && left > 0);
    // Rounded up, so that the last 300 milliseconds still read 1 and not 0.
    if (left > 0) seconds_->setText(std::to_string(std::lround(std::ceil(left / 1000))));
    seconds_->setVisible(showsSeconds_ && left > 0);
}

void CDButton::setVisiblePT(bool visible) {
    showsSweep_ = visible;
    // Outside a cool-down it stays hidden, and the flag counts from the next show on.
    sweep_->setVisible(visible && isCoolingDown());
}

void CDButton::setVisibleFnt(bool visible) {
    showsSeconds_ = visible;
    seconds_->setVisible(visible && isCoolingDown());
}

void CDButton::setGrayVisible(bool visible) { gray_->setVisible(visible); }
