// What glows on a page that forges: lines from the materials to the piece, along which light runs when the page shows, a glow behind
// the piece, and the flash of success. All of it plays in the page's "Panel_Effect", whatever the layout looks like.
//
//     ForgeLights lights_{*this, {"ImageXiaoHao1", "ImageXiaoHao2"}, "ImageXuanZhong"};
//     lights_.play();
#pragma once

#include <string>
#include <vector>

#include "core/pop/UIer.h"

class ForgeLights {
public:
    ForgeLights(UIer& page, std::vector<std::string> from, std::string to) : page_(page), from_(std::move(from)), to_(std::move(to)) {}
    void play();  // when the page shows, also again
    void succeed(int effect = 9165);  // over the piece

private:
    void start();
    Vec2 middleOf(const std::string& control) const;
    std::vector<Vec2> wayOf(const std::string& control) const;  // its corners
    UIer& page_;
    std::vector<std::string> from_;
    std::string to_;
};
