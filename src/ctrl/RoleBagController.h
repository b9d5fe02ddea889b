// What the role holds, as the server tells. Still the least that others need: the bag itself, counted and searched.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/system/Session.h"

namespace msg { class BagItem; }

struct BagItem {
    int64_t id = 0;                                          // of this stack
    int bid = 0;                                             // of its kind: ItemConfig
    int64_t quantity = 0;
    int bind = 0;                                            // 0: may be traded
    int64_t expire_ts = 0;                                   // server time in seconds; 0: never
};

class RoleBagController final : public Ctrl<RoleBagController> {
public:
    RoleBagController();

    bool roleBagInit = false;                                // the server has told
    std::map<int64_t, BagItem> roleBagList;                  // by their own ids
    int64_t getBagItemNumByBid(int bid) const;
    std::vector<const BagItem*> getBagByType(int itemType) const;

    void c10511(const std::vector<std::string>& bagCodes);   // GameConfig::BagCode: what they hold

private:
    void store(const msg::BagItem& item);
    void checkRedWithBag();
    Timer delay_;
};
