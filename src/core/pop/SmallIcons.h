// The small notices of the main screen: prompts that go when they are tapped. A feature raises and clears its own, by their
// ids in the table `ui`:
//
//     EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{7, hasApplications});
#pragma once

#include <functional>

// In place of what the table says for a tap.
struct SmallIcon {
    int id = 0;
    bool visible = false;
    std::function<void()> callback = {};
};

// EVENT_TEAM_IA_LIST_UPDATE: whether invitations to teams wait, and applications to the own one, and whether the role leads it.
struct TeamPrompts {
    bool inviteNotic = false, applyNotic = false, leader = false;
};
