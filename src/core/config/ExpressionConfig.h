// The faces of the chat. A typed "#001" becomes the one with that id.
#pragma once

#include "core/system/GetConfig.h"

class ExpressionConfig {
public:
    static const Value& getList() { return GetConfig("expression"); }  // by id: `bid` as it is typed, `resId`; `isBig`: sent alone
    static const Value& getExpByBid(int bid) { return getList()[bid]; }
};
