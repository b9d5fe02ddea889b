/*
 * Shows one warning at a time in front of a scene and reports its confirmation. show removes the
 * warning that is still up and hands the new one to the scene, while current merely watches it.
 */
#include "core/pop/WarningUI.h"

#include "engine/node/Stage.h"

namespace {

Weak<WarningUI> current;
constexpr int kFront = 1000;  // before dialogs

}  // namespace

WarningUI* WarningUI::show(std::string_view text, std::function<void()> confirmed, bool flag, Node* scene) {
    if (current) current->removeFromParent();
    if (!scene) scene = Stage::scene();
    if (!scene) return nullptr;
    std::unique_ptr<WarningUI> made(new WarningUI(text, flag, std::move(confirmed)));
    current = made.get();
    scene->add(std::move(made), kFront)->bind({});
    return current.get();
}

WarningUI::WarningUI(std::string_view text, bool flag, std::function<void()> confirmed) : UIer("CommonUI.TiShiKuang") {
    setTouchable(true);
    addAlertBackground();
    for (const char* name : {"ButtonYes", "ButtonNo", "ButtonClose"}) getControl(name).setVisible(false);
    Node& area = getControl("PanelRichText");
    auto* label = area.make<Label>(text);
    label->setBox(area.size());
    label->setAlign(Align::Middle);
    label->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
    getControl("ButtonOnlyYes").setVisible(flag);
    setControlTouch("ButtonOnlyYes", [this, confirmed = std::move(confirmed)] {
        // Copied first: removeUI may end the window and with it this handler and its captures. The
        // callback runs last, so it may show the next warning itself.
        const auto told = confirmed;
        removeUI(false);
        if (told) told();
    });
    startUIEffect(0);
}
