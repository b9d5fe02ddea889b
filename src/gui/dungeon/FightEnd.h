// Base of the windows that tell how a fight ended: the banner, some words, and a button that leaves by itself after some seconds.
#pragma once

#include "controls/Countdown.h"
#include "core/pop/UIer.h"
#include "core/system/SoundController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

class FightEnd : public UIer {
protected:
    static constexpr int kSeconds = 10;

    // Another layout includes the usual one, and tells more.
    explicit FightEnd(bool isWon, int seconds = kSeconds, std::string_view layout = "FuBenXiTong.ShiBaiQingSuan") : UIer(layout) {
        auto& sounds = SoundController::getInstance();
        isWon ? sounds.playSuccessSound() : sounds.playFailSound();
        isWon ? dress() : drop();
        setControlTouch("Button_tuichu", &FightEnd::btnQuit);
        countDown(
            *this, seconds, [this](int left) { setText("Text_time", ::fill("（%d）", left)); }, [this] { btnQuit(); });
    }
    void tell(std::string_view words) {
        setText("Text_anwei", words);
        getControl("Text_anwei").setVisible(true);
    }
    virtual void leave() = 0;  // the window closes afterwards

private:
    void btnQuit() {
        leave();
        close();
    }
    void dress() {
        getControl<Image>("bg").setPicture("UIImages/jiesuan_qizhi_shengli.png");
        getControl<Image>("Image_8").setPicture("UIImages/word_jiesuan_shengli.png");
        getControl("Text_anwei").setVisible(false);
        getControl<Button>("Button_tuichu").setNormalPicture("UIImages/common_btn_huang.png");
        for (const char* label : {"Text_tuichu", "Text_time"}) getControl<Label>(label).setOutline(2, {86, 52, 10});
    }
    void drop() {
        Node& banner = getControl("bg");
        banner.setPosition(banner.position() + Vec2{0, 150});
        banner.run(Act::ease(Act::moveBy(0.25, {0, -150}), Ease::In, 3));
    }
};
