// The window of the server's rankings.
#include "core/pop/BaseWindow.h"

class NorRankLayer final : public BaseWindow {
public:
    explicit NorRankLayer(const Args& args) : BaseWindow(373, args) { navList = {{1, "rank.NorRankTab"}}; }
};

WINDOW("rank.NorRankLayer", NorRankLayer)
