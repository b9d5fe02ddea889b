// The ice-fire battlefield: everybody against everybody, for score. Who comes early waits on a map of its own.
#pragma once

#include "core/system/Session.h"
#include "engine/base/Value.h"
#include "icefire.pb.h"

class IceFireController final : public Ctrl<IceFireController> {
public:
    IceFireController();

    msg::s12253 standing;  // of the own role, in this battle or the last one
    static const Value& nextReward(
        int64_t score);  // the row of the stage to come, for the role's floor of the rune tower; nothing after the last
    static bool isInFightScene();  // and not on the waiting map

    void c12250();  // enters
    void c12251();  // leaves
};
