/*
 * Joins the handlers of one button: a long press starts a repeating timer, and the end or the
 * cancel of the touch stops it.
 */
#include "controls/ButtonLongPressTools.h"

#include "core/system/TimerTool.h"
#include "engine/ui/Button.h"

void ButtonLongPressTools::addLongPressEvent(
    Button& button, double interval, std::function<void()> held, double delay, std::function<void()> tapped) {
    // Shared, since both handlers outlive this call and must reach the same timer.
    const auto repeat = std::make_shared<Timer>();
    button.onTap(std::move(tapped));
    button.onLongPress(
        [&button, repeat, interval, held = std::move(held)] {
            // Ends a timer that may still run, or its handle would be lost below.
            TimerTool::remove(*repeat);
            *repeat = TimerTool::add(button, interval, [held](double) { held(); });
        },
        delay);
    button.onTouch([repeat](const Touch& touch) {
        if (touch.phase == Touch::End || touch.phase == Touch::Cancel) TimerTool::remove(*repeat);
    });
}
