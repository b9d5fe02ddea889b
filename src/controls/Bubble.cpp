#include "controls/Bubble.h"

namespace {
constexpr float kCorner = 5, kTail = 11, kHalfTail = 10;  // in the pictures: its length, and half of its width
}

// The pictures have their tail at the left and above, in the middle of that side.
Bubble::Bubble(Tail tail) : tail_(tail) {
    const bool aside = tail == Tail::Left || tail == Tail::Right;
    picture_ = Pictures::get(aside ? "UIImages/yindao_wenzikuang_bg.png" : "UIImages/yindao_wenzikuang_bg3.png");
    setAnchor(aside ? Vec2{tail == Tail::Right ? 1.0f : 0.0f, .5f} : Vec2{.5f, tail == Tail::Up ? 1.0f : 0.0f});
}

// Two halves that meet at the tail: each stretches beside its half of it.
void Bubble::build(Mesh& mesh) {
    for (int half : {0, 1}) {
        Picture part = picture_->seen();
        Rect to{0, 0, size().width, size().height};
        Insets borders{kCorner, kCorner, kCorner, kCorner};
        if (tail_ == Tail::Up || tail_ == Tail::Down) {
            part.size.width /= 2, part.uv.width /= 2, to.width /= 2;
            if (half) part.uv.x += part.uv.width, to.x = to.width;
            (half ? borders.left : borders.right) = kHalfTail;
            (tail_ == Tail::Up ? borders.top : borders.bottom) = kTail;
            if (tail_ == Tail::Down) part.uv.y += part.uv.height, part.uv.height *= -1;
        } else {
            part.size.height /= 2, part.uv.height /= 2, to.height /= 2;
            if (half) to.y = to.height;
            else part.uv.y += part.uv.height;
            (half ? borders.bottom : borders.top) = kHalfTail;
            (tail_ == Tail::Left ? borders.left : borders.right) = kTail + kCorner;
            if (tail_ == Tail::Right) part.uv.x += part.uv.width, part.uv.width *= -1;
        }
        mesh.nineSlice(part, to, borders);
    }
}
