// The carnival after the server's opening.
#include "ctrl/events/OpenServerController.h"
#include "gui/activity/ActivityHub.h"

// Opens the activity hub with the events whose getOpenActivityRankTime() is not negative, and
// takes the tabs' red points from the controller's redPointInfo.
class OpenCollectWordBaseUI final : public ActivityHub {
public:
    explicit OpenCollectWordBaseUI(const Args& args)
        : ActivityHub(
              416, args, [](int event) { return OpenServerController::getInstance().getOpenActivityRankTime(event) >= 0; },
              [](int tab) { return OpenServerController::getInstance().redPointInfo[tab]; }) {
        constexpr int kGuild = 2;
        // Applies only if the caller named no tab and the base constructor has left none selected.
        if (!args.find<Tag>() && curUIIndex < 0) focusOn(kGuild);  // no dot calls elsewhere
    }
};

WINDOW("openserver.OpenCollectWordBaseUI", OpenCollectWordBaseUI)
