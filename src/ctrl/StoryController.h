// Plays the short plots of the table `plot`, each once: figures that walk and speak on the map, chapter cards and map introductions.
//
//     if (auto* stories = StoryService::get()) stories->checkStory(StroyCheckType::Mon, bid);
#pragma once

#include <set>

#include "core/scene/Services.h"
#include "core/system/Session.h"

namespace msg { class s10908; }

class StoryController final : public Ctrl<StoryController>, public StoryService {
public:
    StoryController();
    void checkStory(int kind, int value, int second = 0) override;           // something has happened that a plot may wait for
    void createStory(int plotId);                            // whatever the role has seen
    void c10908();                                           // the plots that the role has seen
    void c10909(int plotId);                                 // one begins

private:
    void s10908(const msg::s10908& d);
    bool init_ = false;
    std::set<int> played_;
};
