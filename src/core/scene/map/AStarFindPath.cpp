#include "core/scene/map/AStarFindPath.h"

#include "core/config/GameConfig.h"

// The search is A* over jump points: of all shortest ways it follows only the one that runs diagonally as early as
// it can, so that a straight or diagonal run needs no look at the cells on it. How far each run goes from each cell
// is worked out once for the grid (the table `runs`), which takes a millisecond for the largest maps: when the first
// way is asked for, so that entering a map costs nothing.
//
// Directions are those of MapPoint; the even ones are straight, the odd ones diagonal. A diagonal step needs both
// cells beside it open.

namespace {

constexpr Cell kSteps[8] = {{1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}};
// Lengths in whole numbers whose ratio is the square root of 2 to seven digits: sums compare exactly.
constexpr uint32_t kStraight = 2378, kDiagonal = 3363;

constexpr int turned(int direction, int by) { return (direction + by) & 7; }
constexpr uint8_t bit(int direction) { return static_cast<uint8_t>(1 << (direction & 7)); }

// Where a run in a direction may turn, by which of the eight cells around are open. A straight run turns only
// around a blocked cell that it has just passed.
constexpr auto kTurns = [] {
    std::array<std::array<uint8_t, 256>, 8> turns{};
    for (int d = 0; d < 8; ++d)
        for (int open = 0; open < 256; ++open) {
            uint8_t ways = bit(d);
            if (d % 2) ways |= bit(d + 1) | bit(d + 7);
            else
                for (int side : {1, -1})
                    if ((open & bit(turned(d, 2 * side))) && !(open & bit(turned(d, 3 * side))))
                        ways |= bit(turned(d, 2 * side)) | bit(turned(d, side));
            turns[d][open] = ways;
        }
    return turns;
}();

uint32_t shortest(int dx, int dy) {
    uint32_t across = std::abs(dx), up = std::abs(dy), both = std::min(across, up);
    return both * kDiagonal + (across + up - 2 * both) * kStraight;
}

int towards(Cell way) {
    static constexpr int kDirections[3][3] = {{3, 2, 1}, {4, 0, 0}, {5, 6, 7}};
    return kDirections[(way.y > 0) - (way.y < 0) + 1][(way.x > 0) - (way.x < 0) + 1];
}

}  // namespace

struct AStarFindPath::Grid {
    int width = 0, height = 0;
    std::vector<uint8_t> zones;  // as given

    // With a border of blocked cells around the grid.
    int stride = 0;
    std::array<int, 8> offsets{};
    std::vector<uint8_t> around;  // bit by bit: the neighbour in that direction is open
    std::vector<std::array<int16_t, 8>> runs;  // cells to the next turning point, or minus the cells to the wall
    std::vector<int> region;  // -1: blocked

    struct Mark {
        uint32_t search = 0, length = 0;  // of the way here from the start
        int from = 0;
        uint8_t todo = 0, done = 0;  // directions in which to go on
    };
    struct Open {
        uint32_t estimate, length;
        int at;
        bool operator<(const Open& o) const { return estimate != o.estimate ? estimate > o.estimate : length < o.length; }
    };
    std::vector<Mark> marks;
    std::vector<Open> open;
    uint32_t search = 0;
    bool isMeasured = false;

    bool inside(Cell c) const { return c.x >= 0 && c.y >= 0 && c.x < width && c.y < height; }
    int at(Cell c) const { return (c.y + 1) * stride + c.x + 1; }
    Cell cell(int at) const { return {at % stride - 1, at / stride - 1}; }

    void measure();
    void joinRegions();
    std::vector<Cell> find(int start, int end);
    std::vector<Cell> wayTo(int end, int start) const;
};

AStarFindPath::AStarFindPath() : grid_(std::make_unique<Grid>()) {}
AStarFindPath::~AStarFindPath() = default;

int AStarFindPath::width() const { return grid_->width; }
int AStarFindPath::height() const { return grid_->height; }

void AStarFindPath::init(std::vector<uint8_t> zones, int width, int height) {
    Grid& grid = *grid_;
    grid.width = std::clamp(width, 0, 32000);
    grid.height = std::clamp(height, 0, 32000);
    grid.zones = std::move(zones);
    grid.zones.resize(static_cast<size_t>(grid.width) * grid.height, GameConfig::MapGridType::Collide);
    grid.stride = grid.width + 2;
    for (int d = 0; d < 8; ++d) grid.offsets[d] = kSteps[d].y * grid.stride + kSteps[d].x;
    changed();
}

void AStarFindPath::setZone(Cell cell, int value) {
    if (grid_->inside(cell)) grid_->zones[static_cast<size_t>(cell.y) * grid_->width + cell.x] = static_cast<uint8_t>(value);
}

void AStarFindPath::changed() { grid_->isMeasured = false; }

int AStarFindPath::getZoneInfo(Cell cell) const {
    return grid_->inside(cell) ? grid_->zones[static_cast<size_t>(cell.y) * grid_->width + cell.x] : GameConfig::MapGridType::Collide;
}

bool AStarFindPath::isReachable(Cell from, Cell to) const {
    if (!grid_->inside(from) || !grid_->inside(to)) return false;
    if (!std::exchange(grid_->isMeasured, true)) {
        grid_->measure();
        grid_->joinRegions();
    }
    int region = grid_->region[grid_->at(from)];
    return region >= 0 && region == grid_->region[grid_->at(to)];
}

std::vector<Cell> AStarFindPath::findWay(Cell start, Cell end) const {
    if (!isReachable(start, end)) return {};
    if (start == end) return {start};
    return grid_->find(grid_->at(start), grid_->at(end));
}

void AStarFindPath::Grid::measure() {
    size_t size = static_cast<size_t>(stride) * (height + 2);
    around.assign(size, 0);
    runs.assign(size, {});
    marks.resize(size);
    region.assign(size, -1);

    for (int y = 0; y < height; ++y)
        for (int x = 0, i = at({0, y}); x < width; ++x, ++i)
            if (zones[static_cast<size_t>(y) * width + x] != GameConfig::MapGridType::Collide) {
                region[i] = i;
                for (int d = 0; d < 8; ++d) around[i + offsets[d]] |= bit(d + 4);
            }

    auto straight = [this](int i, int d) {
        if (!(around[i] & bit(d))) return;
        int next = i + offsets[d];
        int16_t run = runs[next][d];
        runs[i][d] = kTurns[d][around[next]] != bit(d) ? 1 : run > 0 ? run + 1 : run - 1;
    };
    auto diagonal = [this](int i, int d) {
        uint8_t needed = bit(d) | bit(d + 1) | bit(d + 7);
        if ((around[i] & needed) != needed) return;
        const auto& next = runs[i + offsets[d]];
        runs[i][d] = next[turned(d, 1)] > 0 || next[turned(d, -1)] > 0 ? 1 : next[d] > 0 ? next[d] + 1 : next[d] - 1;
    };
    // Each run continues that of the next cell, which must have been measured before.
    int first = at({0, 0}), last = at({width - 1, height - 1});
    for (int i = first; i <= last; ++i)
        if (region[i] >= 0) straight(i, 2), straight(i, 4);
    for (int i = last; i >= first; --i)
        if (region[i] >= 0) straight(i, 0), straight(i, 6), diagonal(i, 5), diagonal(i, 7);
    for (int i = first; i <= last; ++i)
        if (region[i] >= 0) diagonal(i, 1), diagonal(i, 3);
}

// Cells are joined with the one to the left and the one below; each region is named by its first cell.
void AStarFindPath::Grid::joinRegions() {
    auto root = [this](int i) {
        while (region[i] != i) i = region[i] = region[region[i]];
        return i;
    };
    int first = at({0, 0}), last = at({width - 1, height - 1});
    for (int i = first; i <= last; ++i) {
        if (region[i] < 0) continue;
        if (region[i - 1] >= 0) region[i] = region[i - 1];
        if (region[i - stride] >= 0) {
            int a = root(i), b = root(i - stride);
            region[std::max(a, b)] = std::min(a, b);
        }
    }
    for (int i = first; i <= last; ++i)
        if (region[i] >= 0) region[i] = region[region[i]];
}

std::vector<Cell> AStarFindPath::Grid::find(int start, int end) {
    if (++search == 0) marks.assign(marks.size(), {}), search = 1;
    Cell goal = cell(end);
    open.clear();
    marks[start] = {search, 0, start, 0xFF, 0};
    const uint32_t direct = shortest(goal.x - cell(start).x, goal.y - cell(start).y);
    Open next{direct, 0, start};  // as good as any that waits
    bool found = false;
    // How many turning points of a diagonal run are looked at before it has to queue: a short search must not cross
    // the whole map, a long one should not queue for every tree.
    for (int patience = 0; !found; ++patience) {
        Open here = next;
        next.at = 0;
        if (!here.at) {
            std::pop_heap(open.begin(), open.end());
            here = open.back();
            open.pop_back();
        }
        if (here.at == end) break;
        Mark& mark = marks[here.at];
        if (mark.length != here.length || !mark.todo) continue;
        Cell place = cell(here.at), left = {goal.x - place.x, goal.y - place.y};
        int ahead = towards(left);
        uint8_t todo = mark.todo, forward = todo & (bit(ahead) | bit(ahead + 1) | bit(ahead + 7));
        if (here.estimate == direct && forward && forward != todo) {
            // As long as there may be a way without any detour, nothing else is looked at: all other directions
            // lengthen it by no less than this.
            open.push_back({direct + 2 * (kDiagonal - kStraight), here.length, here.at});
            std::push_heap(open.begin(), open.end());
            todo = forward;
        }
        mark.todo &= ~todo;
        mark.done |= todo;

        auto reached = [&](int at, Cell to, uint32_t length, uint8_t ways) {
            Mark& there = marks[at];
            if (there.search != search || length < there.length) there = {search, length, here.at, ways, 0};
            else if (length > there.length || !(ways & ~(there.todo | there.done))) return;
            else if (std::exchange(there.todo, there.todo | (ways & ~there.done))) return;  // it waits already
            if (at == end && length <= here.estimate) found = true;  // nothing that waits can be shorter
            if (found) return;
            Open step{length + shortest(to.x, to.y), length, at};
            if (step.estimate <= here.estimate) std::swap(step, next);
            if (!step.at) return;
            open.push_back(step);
            std::push_heap(open.begin(), open.end());
        };
        // `left` is the way that remains to the goal.
        auto runStraight = [&](int from, Cell left, uint32_t length, int d) {
            int run = runs[from][d], steps = std::max(run, 0), along = left.x * kSteps[d].x + left.y * kSteps[d].y;
            if ((kSteps[d].x ? left.y : left.x) == 0 && along > 0 && along <= std::abs(run)) steps = along;
            if (!steps) return;
            int next = from + steps * offsets[d];
            reached(next, {left.x - steps * kSteps[d].x, left.y - steps * kSteps[d].y}, length + steps * kStraight, kTurns[d][around[next]]);
        };
        // A diagonal run turns where a straight run leads on, and on the goal's row and column.
        auto runDiagonally = [&](int from, Cell left, uint32_t length, int d) {
            for (int turns = 0; int run = runs[from][d]; ++turns) {
                int across = left.x * kSteps[d].x, up = left.y * kSteps[d].y, steps = std::max(run, 0);
                if (across > 0 && up > 0 && std::min(across, up) <= std::abs(run)) steps = std::min(across, up);
                if (!steps) return;
                from += steps * offsets[d];
                left = {left.x - steps * kSteps[d].x, left.y - steps * kSteps[d].y};
                length += steps * kDiagonal;
                if (from == end || turns >= patience / 2) return reached(from, left, length, kTurns[d][around[from]]);
                runStraight(from, left, length, turned(d, 1));
                runStraight(from, left, length, turned(d, -1));
            }
        };
        for (int k = 0; k < 8 && !found; ++k)
            if (int d = turned(ahead, k); todo & bit(d))
                d % 2 ? runDiagonally(here.at, left, here.length, d) : runStraight(here.at, left, here.length, d);
    }
    return wayTo(end, start);
}

// Between two turning points the way first runs diagonally, then straight.
std::vector<Cell> AStarFindPath::Grid::wayTo(int end, int start) const {
    size_t count = 1;
    for (int i = end; i != start; i = marks[i].from) {
        Cell a = cell(i), b = cell(marks[i].from);
        count += std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
    }
    std::vector<Cell> way(count);
    for (int i = end; i != start; i = marks[i].from) {
        Cell at = cell(i), from = cell(marks[i].from);
        while (at != from) {
            way[--count] = at;
            int dx = from.x - at.x, dy = from.y - at.y, across = std::abs(dx), up = std::abs(dy);
            if (across >= up) at.x += dx > 0 ? 1 : -1;
            if (up >= across) at.y += dy > 0 ? 1 : -1;
        }
    }
    way[0] = cell(start);
    return way;
}
