// One title by itself, for whoever tells of it: UIer::create("title.TitleTips", Args(33801)). A tap beside it closes it.
#include "gui/title/TitleInfo.h"

class TitleTips final : public UIer {
public:
    explicit TitleTips(const Args& args) : UIer("JueSeXiTong.ChengHaoTips") {
        setDialog(0);
        getControl("Panel_XiangQing").add(std::make_unique<TitleInfo>(args))->bind({});
    }
};

WINDOW("title.TitleTips", TitleTips)
