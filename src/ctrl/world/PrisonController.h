// Until when the own role is in prison.
#pragma once

#include "core/system/Session.h"

namespace msg {
class s10247;
}

class PrisonController final : public Ctrl<PrisonController> {
public:
    PrisonController();
    bool isInPrison() const { return _endTime > 0; }
    void c10257();  // buys the role free of its crime
    int64_t _endTime = 0;  // server time in seconds; 0: not in prison

private:
    void s10247(const msg::s10247& d);
};
