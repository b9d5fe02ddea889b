// Goods at a reduced price: some for each player, and some for all together. EVENT_ALL_FAVOURABLE_BUY_UPDATE.
#pragma once

#include <optional>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class FavourableBuy final : public Ctrl<FavourableBuy> {
public:
    FavourableBuy();

    std::optional<msg::s13680> _favourableList;
    int getWorldBuyNumById(int shopId) const;
    int getSelfBuyNumById(int shopId) const;
    void c13680(int id);
};
