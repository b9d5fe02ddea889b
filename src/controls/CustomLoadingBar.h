// A loading bar with a light at the end of its filling.
#pragma once

#include "engine/ui/Widgets.h"

class CustomLoadingBar : public ProgressBar {
public:
    explicit CustomLoadingBar(std::string_view fill = "UIImages/main_progress_blood.png",
        std::string_view light = "UIImages/main_progress_blood_light.png", std::string_view track = "");
    void setCustomPercent(float percent) { setPercent(percent); }  // 0 to 100

protected:
    void build(Mesh& mesh) override;

private:
    PictureRef light_;
};
