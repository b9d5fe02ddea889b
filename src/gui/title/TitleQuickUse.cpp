// Offers to wear a new title at once.
#include "core/figure/TitleItem.h"
#include "core/pop/UIer.h"
#include "ctrl/role/TitleController.h"
#include "role.pb.h"

// The window closes as soon as the request is sent, without waiting for the reply. The tap's
// handler keeps its own copy of the id, independent of args.
class TitleQuickUse final : public UIer {
public:
    explicit TitleQuickUse(const Args& args) : UIer("JueSeXiTong.ChengHaoShiYong") {
        const int bid = args.get<msg::Title>().bid();
        TitleItem::in(getControl("Panel_Title"), bid);
        setControlTouch("Button_PeiDai", [this, bid] {
            TitleController::getInstance().c12802(bid);
            close();
        });
    }
};

WINDOW("title.TitleQuickUse", TitleQuickUse)
