// Two names, joined by a heart, for all to see.
#include "core/pop/UIer.h"
#include "engine/node/Action.h"

// Shows arguments 0 and 1 as two names on a strip that fades in, stays eight seconds, fades out
// and then removes itself, 9.2 seconds in all.
class MarryBanner final : public UIer {
public:
    explicit MarryBanner(const Args& args) : UIer("JieHunXiTong.HengFu") {
        constexpr float kTop = 220;
        constexpr double kStays = 8;
        setText("Text_Ming1", args.get<std::string>(0));
        setText("Text_Ming2", args.get<std::string>(1));
        // Half the height is taken off so that the strip's middle, not its upper edge, lies at
        // 220.
        bind({.top = kTop - size().height / 2});
        setOpacity(0);
        run(Act::sequence(Act::fadeIn(0.4), Act::delay(kStays), Act::fadeOut(0.8), Act::remove()));
        getControl("Image_Xin").run(Act::forever(Act::sequence(Act::scaleTo(0.5, 1.15f), Act::scaleTo(0.5, 1))));
    }
};

WINDOW("marry.MarryBanner", MarryBanner)
