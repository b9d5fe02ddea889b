// What narrows the market's lists down: fields that open a menu of choices below them.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "controls/DropMenu.h"
#include "engine/base/Value.h"

// Quality, stage and stars, as far as the kind of goods has them: the layout part ShiChangXiTong.ShaiXuan.
class MarketFilters final {
public:
    MarketFilters(UIer& window, const Value& smallType, std::function<void()> changed);
    int quality() const { return values_[0]; }
    int stage() const { return values_[1]; }
    int star() const { return values_[2]; }
    void reset();  // to all; without a call

private:
    std::array<int, 3> values_;
    const std::unique_ptr<Node> cell_;
    std::vector<std::unique_ptr<DropMenu>> menus_;
};
