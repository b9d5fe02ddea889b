// Shows a spirit stone by the id of its row. Many of them are animated.
//
//     if (SpiritIcon* icon = SpiritIcon::in(getControl("Image_1"), spirit.index)) icon->setSelected(true);
#pragma once

#include "controls/StoneIcon.h"

class Value;

class SpiritIcon final : public StoneIcon {
public:
    explicit SpiritIcon(int id);
    // In its middle; again: the same icon shows the other stone. 0: none, and nothing is there any more.
    static SpiritIcon* in(Node& place, int id);

    void setData(int id);
    void setLvVisible(bool shown);
    void setSelected(bool selected);
    void setGoodSpirit(bool isBetter) { setArrowUp(isBetter); }  // than what is worn
    void setItemTips();  // a touch tells about it, without anything to do there

private:
    void loop(const char* name, int animation, int z);
    int id_ = 0;
    Image* image_;
    Label* level_;
};

// Its name in the colour of its quality, by its row; with the level, if it has several: "力量魂心 Lv.5".
void showSpiritName(Label& label, const Value& spirit, bool hasLevel = false);
