// A* as the textbooks have it, with a binary heap: what AStarFindPath is checked and measured against. It keeps its
// memory from one search to the next, so that short searches don't pay for the whole grid.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <queue>
#include <vector>

#include "core/scene/map/MapPoint.h"

// Finds a shortest way over straight and diagonal steps, and measures ways that came from
// elsewhere by the same rules. findWay spreads out from the start and notes in each node the cell
// it was entered from; wayTo follows these notes back from the end. Both findWay and lengthOf ask
// isOpen, so their lengths can be compared. search_ dates the nodes that all searches share, so
// one object can't run two searches at a time.
class TextbookSearch {
public:
    static constexpr int kStraight = 2378, kDiagonal = 3363;  // 1 and the square root of 2

    // grid_ is declared before nodes_, so nodes_ takes its size from the member; the parameter has
    // been moved from by then.
    TextbookSearch(std::vector<uint8_t> grid, int width, int height)
        : grid_(std::move(grid)), width_(width), height_(height), nodes_(grid_.size()) {}

    std::vector<Cell> findWay(Cell start, Cell end) {
        if (!isOpen(start) || !isOpen(end)) return {};
        ++search_;
        std::priority_queue<Open> open;
        node(start) = {search_, 0, start, false};
        open.push({estimate(start, end), 0, start});
        while (!open.empty()) {
            Cell here = open.top().cell;
            open.pop();
            if (here == end) return wayTo(end, start);
            // An entry in the heap can't be changed, so a shorter find is pushed again and the
            // older entry is dropped here.
            if (node(here).closed) continue;
            node(here).closed = true;
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx) {
                    Cell next{here.x + dx, here.y + dy};
                    if ((!dx && !dy) || !isOpen(next)) continue;
                    if (dx && dy && (!isOpen({next.x, here.y}) || !isOpen({here.x, next.y}))) continue;
                    int length = node(here).length + (dx && dy ? kDiagonal : kStraight);
                    Node& there = node(next);
                    if (there.search == search_ && there.length <= length) continue;
                    there = {search_, length, here, false};
                    open.push({length + estimate(next, end), length, next});
                }
        }
        return {};
    }

    // Of a way of single steps; -1 when one of them is not allowed.
    int lengthOf(const std::vector<Cell>& way) const {
        int length = 0;
        for (size_t i = 0; i < way.size(); ++i) {
            if (!isOpen(way[i])) return -1;
            if (i == 0) continue;
            Cell a = way[i - 1], b = way[i];
            int dx = std::abs(a.x - b.x), dy = std::abs(a.y - b.y);
            if (std::max(dx, dy) != 1 || !isOpen({a.x, b.y}) || !isOpen({b.x, a.y})) return -1;
            length += dx && dy ? kDiagonal : kStraight;
        }
        return length;
    }

    bool isOpen(Cell c) const {
        return c.x >= 0 && c.y >= 0 && c.x < width_ && c.y < height_ && grid_[static_cast<size_t>(c.y) * width_ + c.x] != 1;
    }

private:
    struct Node {
        uint32_t search = 0;
        int length = 0;
        Cell from;
        bool closed = false;
    };
    struct Open {
        int estimate, length;
        Cell cell;
        // The queue puts the greatest on top, so the comparison is turned round; among equal
        // estimates the longer way goes first.
        bool operator<(const Open& o) const { return estimate != o.estimate ? estimate > o.estimate : length < o.length; }
    };
    Node& node(Cell c) { return nodes_[static_cast<size_t>(c.y) * width_ + c.x]; }
    static int estimate(Cell a, Cell b) {
        int dx = std::abs(a.x - b.x), dy = std::abs(a.y - b.y), both = std::min(dx, dy);
        // For dx 5 and dy 2 that is 2 diagonal and 3 straight steps: 6726 + 7134 = 13860.
        return both * kDiagonal + (dx + dy - 2 * both) * kStraight;
    }
    std::vector<Cell> wayTo(Cell end, Cell start) {
        std::vector<Cell> way{end};
        while (!(way.back() == start)) way.push_back(node(way.back()).from);
        std::reverse(way.begin(), way.end());
        return way;
    }

    std::vector<uint8_t> grid_;
    int width_, height_;
    std::vector<Node> nodes_;
    uint32_t search_ = 0;
};
