// The smaller widgets.
#pragma once

#include <functional>

#include "engine/ui/Button.h"

// A group of controls with a background: a colour, a gradient or nothing.
class Panel : public Node {
public:
    explicit Panel(Size size = {});
    void setBackground(Color color);
    void setBackground(Color bottom, Color top);
    void setBackground(std::nullptr_t);

protected:
    void build(Mesh& mesh) override;
    std::unique_ptr<Node> cloneSelf() const override;

private:
    Color bottom_{0, 0, 0, 0}, top_{0, 0, 0, 0};
};

class CheckBox : public Node {
public:
    explicit CheckBox(std::string_view box = "UIImages/common_cbox_lan_up.png", std::string_view tick = "UIImages/common_cbox_gou.png");
    void setChecked(bool checked);                // without a call
    bool isChecked() const { return checked_; }
    void onChange(std::function<void(bool checked)> handler);

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void tapped() override;
    void sizeChanged() override;

private:
    void show();
    std::string boxPath_, tickPath_;
    bool checked_ = false;
    std::function<void(bool)> change_;
};

class Slider : public Node {
public:
    explicit Slider(std::string_view track = "UIImages/common_slider_bg.png", std::string_view fill = "UIImages/common_slider_bar.png",
                    std::string_view knob = "UIImages/common_slider_btn.png");
    void setPercent(float percent);               // 0 to 100, without a call
    float percent() const { return percent_; }
    void onChange(std::function<void(float percent)> handler);   // while it is dragged
    void onEnd(std::function<void(float percent)> handler);      // when it is let go

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void touched(const Touch& touch) override;
    void sizeChanged() override;

private:
    void show();
    std::string trackPath_, fillPath_, knobPath_;
    float percent_ = 0;
    std::function<void(float)> change_, end_;
};

class ProgressBar : public Node {
public:
    explicit ProgressBar(std::string_view fill = "UIImages/main_progress_blood.png", std::string_view track = "");
    void setPicture(std::string_view fill);
    void setTrack(std::string_view track);
    void setPercent(float percent, double seconds = 0);   // moves there within the time
    float percent() const { return percent_; }
    void setDirection(Image::Fill direction);     // Right is the usual one; Clockwise: radial
    void setText(std::string_view text);          // over the bar

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void sizeChanged() override;

private:
    void show();
    std::string fillPath_, trackPath_;
    Image::Fill direction_ = Image::Fill::Right;
    float percent_ = 0, shown_ = 0;
};
