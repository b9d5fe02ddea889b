// A button: an image for each of its states, and a caption. Touchable, bright and grey are three separate states.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

class Button : public Image {
public:
    explicit Button(std::string_view normal = "", std::string_view pressed = "", std::string_view disabled = "");

    void setPictures(std::string_view normal, std::string_view pressed = "", std::string_view disabled = "");
    void setNormalPicture(std::string_view path);
    void setPressedPicture(std::string_view path);
    void setDisabledPicture(std::string_view path);

    void setTitle(std::string_view text);  // makes the caption on first use
    std::string title() const;
    Label& caption();  // a child named "title", centred; made smaller where it would not fit

    void setBright(bool bright);  // false: shows the disabled picture, or none of its colours
    bool isBright() const { return bright_; }
    void setGrey(bool grey);  // without colours, caption too
    bool isGrey() const { return grey_; }
    void setEnabled(bool enabled) { setTouchable(enabled), setBright(enabled); }  // both at once
    void setSelected(bool selected);  // stays pressed: tabs
    bool isSelected() const { return selected_; }
    void setZoom(bool zooms) { zooms_ = zooms; }  // without a pressed picture it swells a little instead

    // Played by every tap; the game sets it once. A button can be told to stay silent.
    static void setClickSound(std::function<void()> sound);
    void setSilent(bool silent) { silent_ = silent; }

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void touched(const Touch& touch) override;
    void tapped() override;
    void sizeChanged() override;

private:
    void show();
    std::string normal_, pressed_, disabled_;
    TextStyle colourful_;  // the caption's own style while it is grey
    bool bright_ = true, grey_ = false, selected_ = false, down_ = false, zooms_ = true, silent_ = false, captionGrey_ = false;
};
