/*
 * Changes how a node and all below it are drawn, by walking down the branch, and makes a blurred
 * picture of the screen. Glow is set on every node, grey only on the kinds tested for. The blur
 * averages a shrunken snapshot along rows and columns in turn, then stretches it over the stage.
 */
#include "core/system/ShaderManager.h"

#include "core/figure/Figure.h"
#include "core/figure/FrameAnimator.h"
#include "engine/node/Stage.h"
#include "engine/ui/Image.h"

namespace {

void setGrey(Node& node, bool grey) {
    if (auto* image = dynamic_cast<Image*>(&node)) image->setGrey(grey);
    else if (auto* figure = dynamic_cast<Figure*>(&node)) figure->setGrey(grey);
    else if (auto* effect = dynamic_cast<FrameAnimator*>(&node)) effect->setEffect(grey ? "grey" : "");
    for (const auto& child : node.children()) setGrey(*child, grey);
}

// The mean of the points around each one, along one direction.
void blur(const Bitmap& from, Bitmap& to, int radius, bool upright) {
    // `from` and `to` must be different bitmaps, as points are read again after their place in the
    // result is written.
    const int length = upright ? from.height : from.width, lines = upright ? from.width : from.height;
    const auto at = [&](int line, int i) {
        return upright ? from.at(line, std::clamp(i, 0, length - 1)) : from.at(std::clamp(i, 0, length - 1), line);
    };
    for (int line = 0; line < lines; ++line) {
        int r = 0, g = 0, b = 0;
        for (int i = -radius; i <= radius; ++i) r += at(line, i).r, g += at(line, i).g, b += at(line, i).b;
        for (int i = 0; i < length; ++i) {
            const int n = 2 * radius + 1;
            (upright ? to.at(line, i) : to.at(i, line)) = {
                static_cast<uint8_t>(r / n), static_cast<uint8_t>(g / n), static_cast<uint8_t>(b / n), 255};
            // Moves the window on by one instead of summing it anew: with radius 3, points -3 to 3
            // are followed by -2 to 4, so 4 comes in and -3 goes out.
            const Color in = at(line, i + radius + 1), out = at(line, i - radius);
            r += in.r - out.r, g += in.g - out.g, b += in.b - out.b;
        }
    }
}

}  // namespace

void ShaderManager::glowSprite(Node* node, float strength) {
    if (!node) return;
    node->setGlow(strength);
    for (const auto& child : node->children()) glowSprite(child.get(), strength);
}

void ShaderManager::greySprite(Node* node) {
    if (node) setGrey(*node, true);
}

void ShaderManager::normalSprite(Node* node) {
    if (!node) return;
    glowSprite(node, 0);
    setGrey(*node, false);
}

std::unique_ptr<Image> ShaderManager::blurSprite() {
    // A quarter of the size is enough for what is blurred anyway.
    const Bitmap screen = Stage::snapshot();
    Bitmap small(std::max(screen.width / 4, 1), std::max(screen.height / 4, 1)), other = small;
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x)
            small.at(x, y) = screen.at(std::min(x * 4 + 2, screen.width - 1), std::min(y * 4 + 2, screen.height - 1));
    // Each round goes through `other` and ends in `small`, which is the one shown.
    for (int round = 0; round < 2; ++round) {
        blur(small, other, 3, false);
        blur(other, small, 3, true);
    }
    auto image = std::make_unique<Image>();
    image->setPicture(Pictures::add(small));
    image->setSize(Stage::size());
    return image;
}
