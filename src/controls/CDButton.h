// A skill's button with its cool-down: a shade that opens clockwise, and the seconds that are left. It works a button of
// the layout, and is a member of the window:
//
//     CDButton skill_{getControl<Button>("ButtonSkill1"), 1};
//     skill_.iconsp().setPicture(ResPathManager::getSkillIcon(skillId));
//     skill_.playCD(12000, 3000);                // milliseconds: of 12 seconds 9 are left
#pragma once

#include <functional>

#include "engine/ui/Button.h"

class CDButton final : public Owner {
public:
    explicit CDButton(Button& button, int skillIndex = 0);

    Button& button() { return button_; }  // its place, tag, brightness and visibility
    Image& iconsp() { return *icon_; }
    void setCDButtonCallBack(std::function<void(CDButton&)> tapped);

    void playCD(double total, double elapsed = 0);  // from anew; at its end the button is as after resetCD
    void resetCD();  // bright, and nothing over the icon
    bool isCoolingDown() const;

    void setVisiblePT(bool visible);  // the shade that opens
    void setVisibleFnt(bool visible);  // the seconds
    void setGrayVisible(bool visible);  // a shade over the whole icon

    const int skillIndex;  // from 1

private:
    void show(double left, double total);
    Button& button_;
    Image *icon_, *gray_, *sweep_;
    Label* seconds_;
    bool showsSweep_ = true, showsSeconds_ = true;
};
