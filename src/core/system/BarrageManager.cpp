/*
 * Sends lines of text from right to left across five lanes. Each Barrage is a node with its own
 * queue, and its step() starts the next waiting line in a lane once taken_ has run down. The
 * manager keeps weak pointers to these nodes, of which the last receives new lines, and a new one
 * inherits the queue and lane times of the one before it.
 */
#include "core/system/BarrageManager.h"

#include <deque>

#include "core/pop/MainUI.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "engine/ui/RichText.h"

namespace {

constexpr float kSpeed = 130, kGap = 70;   // pixels a second; between two lines
constexpr float kTop = 90, kLaneHeight = 44;
constexpr int kLanes = 5;

class Barrage final : public Node {
public:
    explicit Barrage(std::vector<BarrageManager::Line> lines) : Node(Stage::size()), waiting_(lines.begin(), lines.end()) { setStepping(true); }
    // Takes over what another one has not shown yet, and its lanes, so that the lines of both don't meet.
    void follow(Barrage& former) {
        // The older lines go in front and so are shown first; those already flying stay with the
        // former node.
        waiting_.insert(waiting_.begin(), former.waiting_.begin(), former.waiting_.end());
        former.waiting_.clear();
        std::ranges::copy(former.taken_, taken_);
    }
    void addLine(BarrageManager::Line line) { waiting_.push_back(std::move(line)); }

protected:
    void step(double elapsed) override {
        for (float& until : taken_) until -= static_cast<float>(elapsed);
        for (int lane = 0; lane < kLanes && !waiting_.empty(); ++lane)
            if (taken_[lane] <= 0) start(lane);
    }

private:
    void start(int lane) {
        const BarrageManager::Line line = std::move(waiting_.front());
        waiting_.pop_front();
        auto* text = make<RichText>("", line.size, line.color);
        TextStyle style = text->defaults();
        style.outline = 1;
        text->setDefaults(style);
        text->setText(line.str);
        const float width = text->size().width, way = size().width + width;
        text->setPosition(size().width, size().height - kTop - static_cast<float>(lane) * kLaneHeight);
        text->run(Act::sequence(Act::moveBy(way / kSpeed, {-way, 0}), Act::remove()));
        // Neighbouring lanes start at different moments, so that the lines don't stand in a column.
        taken_[lane] = (width + kGap) / kSpeed;
        // The longer wait wins, so a lane still taken by a long line is not freed early.
        if (lane + 1 < kLanes) taken_[lane + 1] = std::max(taken_[lane + 1], .7f);
    }

    std::deque<BarrageManager::Line> waiting_;
    float taken_[kLanes] = {};             // seconds until a lane has room again
};

std::vector<Weak<Barrage>> barrages;       // the last one is the current one
bool shown = true;

Barrage* current() {
    std::erase_if(barrages, [](const Weak<Barrage>& b) { return !b; });
    return barrages.empty() ? nullptr : barrages.back().get();
}

}  // namespace

void BarrageManager::pushNewBarrage(std::vector<Line> lines, int uiLevel) {
    Node* parent = GetMainUI() ? GetMainUI() : Stage::scene();
    if (!parent) return;
    auto* barrage = parent->add(std::make_unique<Barrage>(std::move(lines)), uiLevel);
    // Must come before the push_back, or current() would find the new barrage itself.
    if (Barrage* former = current()) barrage->follow(*former);
    barrage->setVisible(shown);
    barrages.push_back(barrage);
}

void BarrageManager::addBarrage(Line line) {
    if (Barrage* barrage = current()) barrage->addLine(std::move(line));
}

// The barrage added before it, if it still exists, becomes the current one.
void BarrageManager::clearCurrBarrage() {
    if (Barrage* barrage = current()) barrage->removeFromParent();
}

void BarrageManager::clearAllBarrage() {
    while (Barrage* barrage = current()) barrage->removeFromParent();
}

void BarrageManager::setBarrageState(bool visible) {
    shown = visible;
    // Calling current() first sweeps out the pointers to nodes that are gone, so the loop meets
    // only live ones.
    if (current())
        for (const auto& barrage : barrages) barrage->setVisible(visible);
}

bool BarrageManager::isBarrageVisible() { return shown; }
