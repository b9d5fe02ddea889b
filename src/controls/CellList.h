// A list with some cells a line. Long ones grow while the player scrolls to their end.
//
//     CellList cells_{getControl<ListView>("ListView"), takeRow("Panel_Hang")};             // a line with its cells
//     ...
//     cells_.fill(goods, [this](Node& cell, const Value& row) { showGoods(cell, row); });
#pragma once

#include <functional>
#include <memory>

#include "engine/ui/ListView.h"

class CellList {
public:
    static constexpr size_t kLines = 6;  // at first
    CellList(ListView& list, std::unique_ptr<Node> line, size_t more = kLines);  // `more`: lines at the end of each scroll
    CellList(const CellList&) = delete;

    template <class Items, class Fill> void fill(Items items, Fill fill) {  // now, and again after each change
        const size_t count = items.size();
        fillCells(count, [items = std::move(items), fill = std::move(fill)](Node& cell, size_t at) { fill(cell, items[at]); });
    }
    void showCell(size_t at);  // scrolls there

private:
    void fillCells(size_t count, std::function<void(Node& cell, size_t at)> show);
    void showLines();

    ListView& list_;
    const std::unique_ptr<Node> line_;
    const size_t perLine_;
    size_t lines_;  // that are shown so far
    size_t count_ = 0;
    std::function<void(Node& cell, size_t at)> show_;
};
