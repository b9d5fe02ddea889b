// The banner of an announcement: it rises from below the screen, stays for a while, and goes by itself.
#include "core/pop/UIer.h"
#include "engine/node/Action.h"

class SpecialNoticeItem final : public UIer {
public:
    explicit SpecialNoticeItem(const Args& args) : UIer("BaseSystem.TeShuGongGao") {
        constexpr float kBelow = -100, kHeight = 480, kMargin = 110;
        constexpr double kRise = 0.6, kStay = 5.6, kFade = 0.6;
        auto& text = getControl<Label>("Text_NeiRong");
        text.setText(args.get<std::string>());
        // Measured after the text is set, so the background fits it: a text 300 wide gets 410, and
        // the horn is shifted by -180.
        getControl("Image_DiBan").setWidth(text.size().width + kMargin);
        getControl("Panel_LaBaTeXiao").bind({.shift = {-text.size().width / 2 - 30, 0}});
        getControl("Image_LaBa").run(Act::forever(Act::sequence(Act::rotateTo(0.2, -12), Act::rotateTo(0.2, 12))));
        bind({.bottom = kBelow});
        // Rises by 580, from 100 below the edge to 480. The steps last 6.8 seconds together, and
        // removal comes last, as it ends the banner.
        run(Act::sequence(
            Act::ease(Act::moveBy(kRise, {0, kHeight - kBelow}), Ease::Out), Act::delay(kStay), Act::fadeOut(kFade), Act::remove()));
    }
};

WINDOW("specialNotice.SpecialNoticeItem", SpecialNoticeItem)
