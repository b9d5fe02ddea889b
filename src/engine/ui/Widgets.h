// The smaller widgets.
#pragma once

#include <functional>

#include "engine/ui/Button.h"

// A group of controls with a background: a picture, a colour, a gradient or nothing. It stands with its bottom left
// corner at its position.
class Panel : public Image {
public:
    explicit Panel(Size size = {});
    void setBackground(Color color) { setBackground(color, color); }
    void setBackground(Color bottom, Color top);
    void setBackground(std::nullptr_t) { setBackground({0, 0, 0, 0}); }

protected:
    void build(Mesh& mesh) override;
    std::unique_ptr<Node> cloneSelf() const override;
    void copyLook(const Panel& from);

private:
    Color bottom_{0, 0, 0, 0}, top_{0, 0, 0, 0};
};

class CheckBox : public Image {
public:
    explicit CheckBox(std::string_view box = "UIImages/common_cbox_lan_up.png", std::string_view tick = "UIImages/common_cbox_gou.png");
    void setTick(std::string_view path);
    void setChecked(bool checked);  // without a call
    bool isChecked() const { return checked_; }
    void onChange(std::function<void(bool checked)> handler) { change_ = std::move(handler); }
    bool contains(Vec2 screenPoint) const override;  // a little more than the box: fingers are thick

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void tapped() override;

private:
    Image* tick_ = nullptr;
    bool checked_ = false;
    std::function<void(bool)> change_;
};

class Slider : public Image {
public:
    explicit Slider(std::string_view track = "UIImages/common_slider_bg.png", std::string_view fill = "UIImages/common_slider_bar.png",
        std::string_view knob = "UIImages/common_slider_btn.png");
    void setFillPicture(std::string_view path) { fill_->setPicture(path); }
    void setKnobPicture(std::string_view path) { knob_->setPicture(path); }
    void setPercent(float percent);  // 0 to 100, without a call
    float percent() const { return percent_; }
    void onChange(std::function<void(float percent)> handler) { change_ = std::move(handler); }  // while it is dragged
    void onEnd(std::function<void(float percent)> handler) { end_ = std::move(handler); }  // when it is let go
    bool contains(Vec2 screenPoint) const override;  // the knob too

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void touched(const Touch& touch) override;
    bool takesOver(const Touch& touch) override;  // a drag along it, also within a horizontal list
    void sizeChanged() override;

private:
    Image *fill_ = nullptr, *knob_ = nullptr;
    float percent_ = 0;
    std::function<void(float)> change_, end_;
};

// The image is the filling, as large as a full bar.
class ProgressBar : public Image {
public:
    explicit ProgressBar(std::string_view fill = "UIImages/main_progress_blood.png", std::string_view track = "");
    void setTrack(std::string_view track);  // behind the filling
    void setPercent(float percent, double seconds = 0);  // 0 to 100; moves there within the time
    float percent() const { return percent_; }
    void setDirection(Image::Fill direction);  // Right is the usual one; Clockwise: radial
    void setText(std::string_view text);  // over the bar
    Label& caption();  // a child named "text"

protected:
    float shown() const { return shown_; }  // on its way to `percent`
    std::unique_ptr<Node> cloneSelf() const override;
    void step(double elapsed) override;

private:
    void show(float percent);
    Image::Fill direction_ = Image::Fill::Right;
    float percent_ = 0, shown_ = 0, speed_ = 0;
};
