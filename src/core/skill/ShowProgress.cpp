/*
 * Fills a bar over time_ seconds while an action sequence of the same length waits to clear isRun_
 * and call the callback.
 */
#include "core/skill/ShowProgress.h"

#include "engine/node/Action.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Widgets.h"

ShowProgress::ShowProgress() { add(Layout::build("BaseSystem.ShowProgress"))->bind({}); }

void ShowProgress::start(std::string_view text, std::function<void()> end) {
    if (auto* label = find<Label>("Text_Content")) label->setText(text);
    if (auto* bar = find<ProgressBar>("Bar_Time")) {
        bar->setPercent(0);
        bar->setPercent(100, time_);
    }
    isRun_ = true;
    // Drops the sequence of an earlier start, whose callback is then never called.
    stopActions();
    run(Act::sequence(Act::delay(time_), Act::call([this, end = std::move(end)] {
        isRun_ = false;
        if (end) end();
    })));
}
