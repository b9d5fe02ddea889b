// A page of the picture guides: four numbered pictures and a hint that explain how an activity is played. Opened with
// the number of the page.
#include <algorithm>

#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"

class GuidePicture final : public UIer {
public:
    explicit GuidePicture(const Args& args) : UIer("CommonUI.TuPianShuoMing") {
        setLayerType(LT_DIALOG);
        setTouchable(true);
        const Value& page = GetConfig("introduce").at(static_cast<size_t>(std::max(args.get<int>(0, 1), 1) - 1));
        getControl<RichText>("Text_Word").setText(page["word"].text());
        for (const Value& pic : page["pics"].items()) {
            Node* panel = find("Panel_" + pic["seq"].toText());
            if (!panel) continue;
            getControl<Image>(*panel, "Image").setPicture("UIImages/" + pic["pic"].text() + ".png");
            getControl<Label>(*panel, "Text").setText(pic["word"].text());
        }
        startUIEffect(0);
    }
};

WINDOW("guide.GuidePicture", GuidePicture)
