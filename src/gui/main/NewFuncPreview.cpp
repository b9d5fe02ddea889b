// What the next feature will bring. Any tap closes it.
#include "core/config/OpenFeaturesConfig.h"
#include "core/pop/UIer.h"

class NewFuncPreview final : public UIer {
public:
    explicit NewFuncPreview(const Args& args) : UIer("BaseSystem.XinGongNengYuGao") {
        const auto feature = args.get<Feature>();
        setText("Text_Name", feature.name);
        getControl<Image>("Image_Icon").setPicture("UIImages/" + feature.icon);
        // Here the detail comes first and the short description fills in when it is empty, so the
        // text is blank only if both are.
        setText("Text_Detail", feature.funcDetail.empty() ? feature.funcDesc : feature.funcDetail);
        setText("Text_Cond", feature.condDesc);
        bind({.shift = {264, 40}});
        setDialog(0);
        // The touch is set on the root of the layout rather than on a button.
        setControlTouch(layout(), &NewFuncPreview::close);
    }
};

WINDOW("main.NewFuncPreview", NewFuncPreview)
