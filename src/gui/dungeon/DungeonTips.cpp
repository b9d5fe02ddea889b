// Lines over a fight: what the dungeon demands, for a moment at its start, and what the server has to say about it.
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"

class DungeonTextTips : public UIer {
public:
    explicit DungeonTextTips(const Args& args) : DungeonTextTips(args.get<std::string>(), -205) {}

protected:
    DungeonTextTips(std::string_view markup, float height) : UIer("FuBenXiTong.TiShi") {
        getControl<RichText>("Text_TiShi").setText(markup);
        bind({.shift = {0, height}});
    }
};

class DungeonPassTips final : public DungeonTextTips {
public:
    explicit DungeonPassTips(const Args& args) : DungeonTextTips(GetConfig("msg")[args.get<int>()]["text"].text(), 60) {
        after(kSeconds, [this] { removeUI(false); });
    }

private:
    static constexpr double kSeconds = 6;
};

WINDOW("dungeon.DungeonTextTips", DungeonTextTips)
WINDOW("dungeon.DungeonPassTips", DungeonPassTips)
