// Celebrates a kill in the middle of the screen, for a moment.
#include "core/pop/UIer.h"
#include "engine/node/Action.h"

class DungeonKillAnim final : public UIer {
public:
    DungeonKillAnim() : UIer("FuBenXiTong.JiSha") {
        Node& all = layout();
        all.setAnchor(.5f, .5f);
        all.bind({.shift = {0, 130}});
        all.setScale(2);
        all.run(Act::sequence(
            Act::ease(Act::scaleTo(0.2, 1), Ease::Out), Act::delay(0.9), Act::fadeOut(0.3), Act::call([this] { removeUI(false); })));
    }
};

WINDOW("dungeon.DungeonKillAnim", DungeonKillAnim)
