// Counts the last seconds before a dungeon starts, large in the middle of the screen.
//
//     UIer::create("dungeon.DungeonBeginTimer", Args(seconds, std::function<void()>([this] { begin(); })));
//     UIer::create("dungeon.DungEnterTimer", Args(seconds, dungBid));           // the same before a team enters one
#include <functional>

#include "core/config/DungConfig.h"
#include "core/pop/UIer.h"
#include "engine/node/Action.h"

class DungeonBeginTimer : public UIer {
public:
    explicit DungeonBeginTimer(const Args& args) : UIer("FuBenXiTong.KaiShiDaoJiShi"), left_(args.get<int>()) {
        bind({.shift = {0, 90}});
        show();
        every(1, [this, begins = args.get<std::function<void()>>(1)](double) {
            if (--left_ > 0) return show();
            if (begins) begins();
            removeUI(false);
        });
    }

private:
    void show() {
        Node& number = getControl("Text_Miao");
        setText("Text_Miao", std::to_string(left_));
        number.stopActions();
        number.setScale(1.6f);
        number.run(Act::ease(Act::scaleTo(0.3, 1), Ease::Out));
    }
    int left_;
};

class DungEnterTimer final : public DungeonBeginTimer {
public:
    explicit DungEnterTimer(const Args& args) : DungeonBeginTimer(args) {
        setText("Text_KaiShi", "即将进入" + DungConfig::getDataByBid(args.get<int>(1))["name"].text("副本"));
    }
};

WINDOW("dungeon.DungeonBeginTimer", DungeonBeginTimer)
WINDOW("dungeon.DungEnterTimer", DungEnterTimer)
