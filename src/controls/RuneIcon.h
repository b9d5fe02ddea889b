// Shows a kind of rune at a level, by its id. Two attributes make it flash.
//
//     RuneIcon::in(getControl("Image_FuWen"), 1401).setItemTips();
#pragma once

#include "controls/StoneIcon.h"

class RuneIcon final : public StoneIcon {
public:
    enum Name { Named, Nameless };
    explicit RuneIcon(int id, Name name = Named);
    static RuneIcon& in(Node& place, int id, Name name = Named);  // in its middle; again: the same icon shows the other rune

    void updateData(int id);
    void setItemTips();  // a touch tells where such runes come from
    void playQlyEffect();  // glows, if it is worth it: for what was just won

private:
    int id_ = 0;
    Image* image_;
    Label* name_ = nullptr;
};

// "破军Lv.5" in the colour of its quality, by its row. What has no levels has its name alone.
void showRuneName(Label& label, const Value& rune);
