// Shows all lines of a rule: what a "?" button opens.
//
//     UIManager::addTipLayer(UIer::create("DungRuleTips", Args(56501)));
#include <algorithm>

#include "core/config/RuleConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/world/SceneController.h"

class DungRuleTips final : public UIer {
public:
    explicit DungRuleTips(const Args& args) : UIer("CommonUI.GuiZeShuoMing") {
        setTouchable(true);
        setDialog();
        auto& list = getControl<ListView>("ListView");
        float height = -list.margin();
        for (const Value& line : RuleConfig::getDescById(args.get<int>()).items()) {
            auto text = std::make_unique<RichText>();
            text->setWidth(list.size().width);
            text->setLineSpace(6);
            text->setText(line["desc"].text());
            height += text->size().height + list.margin();
            list.push(std::move(text));
        }
        // As high as its lines, within bounds.
        setHeight(size().height + std::clamp(height, 120.0f, 460.0f) - list.size().height);
        startUIEffect(0);
        const auto isOutside = [] { return SceneController::getInstance().isInNormalScene(); };
        on(EVENT_SCENE_MODE_CHANGE, [this, isOutside, wasOutside = isOutside()] {
            if (!wasOutside || !isOutside()) removeUI(false);  // they may be those of the scene that was left
        });
    }
};

WINDOW("DungRuleTips", DungRuleTips)
