#include "controls/ButtonList.h"

ButtonList::ButtonList(float rows, std::vector<Entry> entries) : UIer("CommonUI.ButtonList") {
    setLayerType(LT_DIALOG);
    addAlertBackground(0);
    setControlTouch("alertBackground", &ButtonList::close);
    auto& list = getControl<ListView>("ListView_1");
    auto& sample = getControl<Button>("Button1");
    sample.setVisible(false);
    for (Entry& entry : entries) {
        auto button = sample.cloneAs<Button>();
        button->setVisible(true);
        button->setTitle(entry.text);
        setControlTouch(*button, [this, chosen = std::move(entry.chosen)] {
            if (chosen) chosen();
            if (isAlive()) removeUI(false);
        });
        list.push(std::move(button));
    }
    const float row = sample.size().height + list.margin();
    setHeight(size().height - list.size().height + std::min(rows, static_cast<float>(entries.size())) * row - list.margin());
}
