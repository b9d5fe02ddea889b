// An event that only one feature and its windows know. It stands in the header of the feature's controller, not in the list of
// core/EventName.h, and so costs no other file a build:
//
//     inline const Event<void> WORSHIP_ACT_ENDED = ownEvent("WORSHIP_ACT_ENDED");
#pragma once

#include "core/EventName.h"

Event<void> ownEvent(const char* name);
