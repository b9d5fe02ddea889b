// The power guide: how to become stronger, and where to get what it takes.
#include "core/pop/BaseWindow.h"

class PowerLayer final : public BaseWindow {
public:
    explicit PowerLayer(const Args& args) : BaseWindow(205, args) { navList = {{1, "power.PowerRecommand"}, {2, "power.PowerResource"}}; }
};

WINDOW("power.PowerLayer", PowerLayer)
