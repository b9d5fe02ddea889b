// The events after a merge of servers.
#include "ctrl/events/MergeServerController.h"
#include "gui/activity/ActivityHub.h"

// Supplies the hub with two answers from the controller: an event counts when its rank time is
// zero or more, and red points are looked up by tab.
class MergeServerActBaseUI final : public ActivityHub {
public:
    explicit MergeServerActBaseUI(const Args& args)
        : ActivityHub(
              578, args, [](int event) { return MergeServerController::getInstance().getMergeActivityRankTime(event) >= 0; },
              [](int tab) { return MergeServerController::getInstance().redPointInfo[tab]; }) {}
};

WINDOW("mergeServer.MergeServerActBaseUI", MergeServerActBaseUI)
