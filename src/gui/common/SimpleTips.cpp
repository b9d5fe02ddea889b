// A text that floats where its opener puts it, until it is touched:
//
//     button.add(UIer::create("common.SimpleTips", Args(std::string("累计捐献100次后可领取"))));
#include "core/pop/UIer.h"

class SimpleTips final : public UIer {
public:
    explicit SimpleTips(const Args& args) : UIer("CommonUI.SimpleTips") {
        getControl<RichText>("Text_Tips").setText(args.get<std::string>());
        setControlTouch(*this, &SimpleTips::close);
    }
};

WINDOW("common.SimpleTips", SimpleTips)
