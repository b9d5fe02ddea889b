// A title as the others see it: a picture with its lettering, and an effect around them. Its middle stands at its position.
//
//     TitleItem::in(getControl("Panel_Title"), bid);
#pragma once

#include <string_view>

#include "engine/base/Value.h"
#include "engine/node/Node.h"

class TitleItem final : public Node {
public:
    TitleItem();
    static void in(Node& place, int bid);  // alone in a place of a layout; 0: none

    void setTitle(const Value& row);  // of the table of titles
    // Without a file of the lettering the name is written instead.
    void setTitle(int resId, int effectId, int wordResId, int speed, std::string_view name = "");
    void setProtectTitle(int id);
    void replay();  // from the beginning
    void dispose() { removeFromParent(); }

private:
    int effectId_ = 0;
    float speed_ = 0;
};
