/*
 * Draws a bar and adds a light, centred on the point where its filling ends.
 */
#include "controls/CustomLoadingBar.h"

CustomLoadingBar::CustomLoadingBar(std::string_view fill, std::string_view light, std::string_view track)
    : ProgressBar(fill, track), light_(Pictures::get(light)) {}

// An empty or a full bar needs no light.
void CustomLoadingBar::build(Mesh& mesh) {
    ProgressBar::build(mesh);
    if (shown() <= 0 || shown() >= 100) return;
    const Size own = light_->size;
    // Half as high again as the bar, in the picture's proportions. On a bar of 200 by 20 at 50
    // percent, a picture of 40 by 60 becomes 20 by 30 and stands at 90, -5.
    const float height = size().height * 1.5f, width = own.width * height / std::max(own.height, 1.0f);
    mesh.quad(
        *light_, {size().width * shown() / 100 - width / 2, (size().height - height) / 2, width, height}, {}, {0, 0, 1, 1}, Blend::Add);
}
