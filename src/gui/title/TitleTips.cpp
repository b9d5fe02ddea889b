// One title, as others tell of it: in the tips of an item that grants it. A tap beside it closes it.
#include "gui/title/TitleInfo.h"

class TitleTips final : public UIer {
public:
    explicit TitleTips(const Args& args) : UIer("JueSeXiTong.ChengHaoTips") {
        setDialog(0);
        getControl("Panel_XiangQing").add(std::make_unique<TitleInfo>(args))->bind({});
    }
};

WINDOW("title.TitleTips", TitleTips)
