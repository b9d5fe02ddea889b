#include "controls/CustomLoadingBar.h"

CustomLoadingBar::CustomLoadingBar(std::string_view fill, std::string_view light, std::string_view track) : ProgressBar(fill, track), light_(make<Image>(light)) {
    light_->setName("light");
    light_->setBlend(Blend::Add);
    setCustomPercent(0);
}

void CustomLoadingBar::setCustomPercent(float percent) {
    setPercent(percent);
    sizeChanged();
}

// The light stands where the filling ends; an empty or a full bar needs none.
void CustomLoadingBar::sizeChanged() {
    ProgressBar::sizeChanged();
    if (!light_) return;
    light_->setVisible(percent() > 0 && percent() < 100);
    light_->setPosition(size().width * percent() / 100, size().height / 2);
}
