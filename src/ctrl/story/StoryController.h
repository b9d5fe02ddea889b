// Plays the short plots of the table `plot`, each once: figures that walk and speak on the map, chapter cards and map introductions.
//
//     if (auto* stories = StoryService::get()) stories->checkStory(StroyCheckType::Mon, bid);
#pragma once

#include <memory>
#include <set>
#include <vector>

#include "core/scene/Services.h"
#include "core/system/Session.h"
#include "ctrl/story/StoryPlay.h"

namespace msg {
class s10908;
}

class StoryController final : public Ctrl<StoryController>, public StoryService {
public:
    StoryController();
    void checkStory(int kind, int value, int second = 0) override;  // something has happened that a plot may wait for
    void GMTestStory(int plotId);  // plays it now, whatever the role has seen
    void c10908();  // the plots that the role has seen
    void c10909(int plotId);  // one begins

private:
    void s10908(const msg::s10908& d);
    void checkDelayed();
    void createStory(int plotId);
    void createMapIntroduce(int plotId);

    struct Check {
        int kind, value, second;
    };
    std::vector<Check> delayList_;  // until the seen plots are known and the map is in sight
    bool init_ = false;
    std::set<int> palyedList_;
    std::unique_ptr<StoryPlay> play_;  // one at a time
};
