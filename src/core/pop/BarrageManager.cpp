/*
 * Lets queued lines drift from right to left in up to five lanes, one new line at a time. The
 * static functions fill the queue of a single Barrage node, which is made on demand under the main
 * UI or else the scene; its step hands waiting lines to lanes that have room. Visibility is kept
 * outside the node, so that it also holds for the next one.
 */
#include "core/pop/BarrageManager.h"

#include <algorithm>
#include <deque>

#include "core/pop/MainUI.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "engine/ui/RichText.h"

namespace {

constexpr float kSpeed = 130, kGap = 70;  // pixels a second; between two lines
constexpr float kTop = 90, kLaneHeight = 44;
constexpr int kLanes = 3, kGroups = 5, kAny = -1;
constexpr double kApart = 1.6;  // seconds from one line to the next, so that what lies below can still be read

class Barrage final : public Node {
public:
    Barrage() : Node(Stage::size()) { setStepping(true); }
    void addLine(BarrageManager::Line line, int lane = kAny) { waiting_.push_back({std::move(line), lane}); }

protected:
    // Goes through the lanes from the top and gives each free one the oldest line that may run
    // there. start sets next_ above zero, which ends the loop, so one step starts one line at
    // most.
    void step(double elapsed) override {
        for (float& until : taken_) until -= static_cast<float>(elapsed);
        next_ -= elapsed;
        for (int lane = 0; lane < kGroups && next_ <= 0; ++lane) {
            if (taken_[lane] > 0) continue;
            // Lines without a lane use the first three only; the lower two are left to groups.
            const auto first = std::ranges::find_if(
                waiting_, [lane](const Waiting& one) { return one.lane == kAny ? lane < kLanes : one.lane == lane; });
            if (first == waiting_.end()) continue;
            const BarrageManager::Line line = std::move(first->line);
            waiting_.erase(first);
            start(line, lane);
        }
    }

private:
    struct Waiting {
        BarrageManager::Line line;
        int lane;
    };

    void start(const BarrageManager::Line& line, int lane) {
        auto* text = make<RichText>("", line.size, line.color);
        TextStyle style = text->defaults();
        style.outline = 1;
        text->setDefaults(style);
        text->setText(line.str);
        // The way covers the screen and the text itself, so the line is fully out of sight before
        // it is removed.
        const float width = text->size().width, way = size().width + width;
        text->setPosition(size().width, size().height - kTop - static_cast<float>(lane) * kLaneHeight);
        text->run(Act::sequence(Act::moveBy(way / kSpeed, {-way, 0}), Act::remove()));
        taken_[lane] = (width + kGap) / kSpeed;
        next_ = kApart;
    }

    std::deque<Waiting> waiting_;
    float taken_[kGroups] = {};  // seconds until a lane has room again
    double next_ = 0;
};

Weak<Barrage> running;
bool shown = true;

Barrage* runAt(int uiLevel) {
    Node* parent = GetMainUI() ? GetMainUI() : Stage::scene();
    if (!parent) return nullptr;
    // The reference is weak: once the node is gone, by clearing or with its parent, a new one is
    // made here.
    if (!running) running = parent->add(std::make_unique<Barrage>());
    running->setZ(uiLevel);
    running->setVisible(shown);
    return running.get();
}

}  // namespace

void BarrageManager::pushNewBarrage(std::vector<Line> lines, int uiLevel) {
    if (Barrage* barrage = runAt(uiLevel))
        for (Line& line : lines) barrage->addLine(std::move(line));
}

void BarrageManager::pushNewBarrage(std::map<int, std::vector<Line>> groups, int uiLevel) {
    // Groups count from 1 and lanes from 0. Group 1 takes lane 0, group 5 lane 4, and group 6
    // shares lane 0 again.
    if (Barrage* barrage = runAt(uiLevel))
        for (auto& [group, lines] : groups)
            for (Line& line : lines) barrage->addLine(std::move(line), std::abs(group - 1) % kGroups);
}

void BarrageManager::addBarrage(Line line) {
    if (running) running->addLine(std::move(line));
}

void BarrageManager::clearCurrBarrage() {
    if (running) running->removeFromParent();
}

void BarrageManager::clearAllBarrage() { clearCurrBarrage(); }

void BarrageManager::setBarrageState(bool visible) {
    shown = visible;
    if (running) running->setVisible(visible);
}

bool BarrageManager::isBarrageVisible() { return shown; }
