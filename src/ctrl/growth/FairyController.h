// The guardian fairy that accompanies the own role for a time. An item of the bag brings it.
#pragma once

#include <cstdint>

#include "core/system/Session.h"
#include "engine/base/Value.h"

namespace msg {
class s10583;
}

class FairyController final : public Ctrl<FairyController> {
public:
    FairyController();

    int _curFairy = 0;  // its row in the table "fairy"; 0: none
    int64_t _curFairyTime = 0;  // when it leaves
    const Value& getCurFairy() const { return getFairy(_curFairy); }
    static const Value& getFairy(int id);

    void c10582(int64_t itemId);  // renews one: the worn one (0), or one of the bag whose time is over
    void c10583();
    void c10584();  // takes it off

private:
    void s10583(const msg::s10583& d);
    bool isKnown_ = false;
};
