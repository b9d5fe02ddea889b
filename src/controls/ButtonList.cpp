/*
 * Makes one button per entry from a sample row taken out of the layout, then fits the window's
 * height to the rows that are to be seen. A tap runs the entry's callback and closes the window.
 */
#include "controls/ButtonList.h"

#include "core/config/GameConfig.h"

ButtonList::ButtonList(float rows, std::vector<Entry> entries) : UIer("CommonUI.ButtonList") {
    setDialog(0);
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        if (change.lastMode == GameConfig::SceneMode::marry) removeUI(false);  // a choice for a wedding ends with it
    });
    auto& list = getControl<ListView>("ListView_1");
    const auto sample = takeRow<Button>("Button1");
    list.fill(*sample, entries, [this](Button& button, const Entry& entry) {
        button.setTitle(entry.text);
        setControlTouch(button, [this, chosen = entry.chosen] {
            if (chosen) chosen();
            // `chosen` may already have ended this window, so that is asked before it is closed.
            if (isAlive()) removeUI(false);
        });
    });
    const float row = sample->size().height + list.margin();
    // All but the list keeps its height. One margin comes off, since n rows have n - 1 gaps. With
    // `rows` 4.5 and 3 entries, 3 rows count; with 9 entries, 4.5.
    setHeight(size().height - list.size().height + std::min(rows, static_cast<float>(entries.size())) * row - list.margin());
}
