/*
 * Queues short texts and shows them one by one as bands that rise into place, stay a while and
 * fade out. A text enters through showMsg, which remembers it as the newest and makes the layer in
 * the current scene if there is none. The layer takes entries from its queue at intervals, turns
 * each into a Line and moves the older lines up. A Line removes itself when its last action ends.
 * The node tree owns the layer and the pointer here is weak.
 */
#include "core/message/Message.h"

#include <cmath>
#include <deque>

#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "engine/ui/Widgets.h"

namespace {

constexpr size_t kMostWaiting = 30;  // of a flood the newest count
// A line lives .12 + 1.5 + .35 = 1.97 seconds and a new one may come after .25, so without this
// bound about eight would stack up.
constexpr int kMostShown = 4;
constexpr float kRise = 20, kFoot = 14;  // of a new one to its place; below one at the lower edge
// kBetween must stay longer than the .18 seconds of the moves in showNext, so that one shift ends
// before the next begins.
constexpr double kBetween = .25, kStay = 1.5, kFade = .35;

struct Toast {
    std::string text;
    int type;
};

// The frame of a toast tells its kind before it is read.
struct Colors {
    Color text, trim;
};
Colors colors(int type) {
    switch (type) {
        case 1: return {{240, 250, 255, 255}, {201, 163, 90, 255}};
        case 2: return {{255, 196, 120, 255}, {214, 84, 52, 255}};  // a warning
        case 3: return {{140, 236, 186, 255}, {64, 168, 130, 255}};  // a gain
        default: return {{255, 222, 150, 255}, {201, 163, 90, 255}};
    }
}

// A dark band that fades out to both sides, with a thin line of colour above and below.
class Line final : public Node {
public:
    Line(const std::string& text, Colors colors) : colors_(colors) {
        auto* label = make<Label>(text, 24, colors.text);
        label->setOutline(1);
        const Size most{std::min(900.0f, Stage::size().width - 80), 0};
        if (label->size().width > most.width) label->setBox(most), label->setAlign(Align::Middle);
        // The size is read from the label after it was boxed, since the box can change both
        // measures. The least width of 420 leaves 420 - 2 * 110 = 200 of solid middle between the
        // fading sides.
        setSize(std::max(std::ceil(label->size().width) + 180, 420.0f), std::ceil(label->size().height) + 12);
        setAnchor(.5f, .5f);
        label->setAnchor(.5f, .5f);
        label->center();
    }

protected:
    void build(Mesh& mesh) override {
        const float w = size().width, h = size().height, side = 110;
        const Color ink{10, 14, 22, 215};
        band(mesh, {0, 0, w, h}, side, ink);
        band(mesh, {0, 0, w, 2}, side, colors_.trim);
        band(mesh, {0, h - 2, w, 2}, side, colors_.trim);
    }

private:
    static void band(Mesh& mesh, Rect r, float side, Color color) {
        const size_t first = mesh.vertices.size();
        // Three parts, because only corner colours can differ: in a single rectangle both edges
        // would be transparent, and so would everything between them.
        for (Rect part : {Rect{r.x, r.y, side, r.height}, Rect{r.x + side, r.y, r.width - 2 * side, r.height},
                 Rect{r.x + r.width - side, r.y, side, r.height}})
            mesh.area(part, color);
        for (size_t i = first; i < mesh.vertices.size(); ++i) {
            SDL_Vertex& corner = mesh.vertices[i];
            if (corner.position.x <= r.x || corner.position.x >= r.x + r.width) corner.color.a = 0;
        }
    }
    Colors colors_;
};

class ToastLayer final : public Node {
public:
    ToastLayer() : Node(Stage::size()) {}
    void push(Toast toast) {
        if (waiting_.size() == kMostWaiting) waiting_.pop_front();
        waiting_.push_back(std::move(toast));
        // The first toast shows at once, a later one waits for step. Stepping ends only when
        // pause_ has run out, so a push after a quiet time does not wait.
        if (pause_ <= 0) showNext();
        setStepping(true);
    }
    void clear() { waiting_.clear(); }

protected:
    void step(double elapsed) override {
        pause_ -= elapsed;
        if (pause_ > 0) return;
        if (waiting_.empty()) return setStepping(false);
        showNext();
    }

private:
    void showNext() {
        const Toast toast = std::move(waiting_.front());
        waiting_.pop_front();
        pause_ = kBetween;
        auto made = std::make_unique<Line>(toast.text, colors(toast.type));
        const float room = made->size().height + 6;
        const auto& shown = children();
        for (const auto& older : shown) older->run(Act::ease(Act::moveBy(.18, {0, room}), Ease::Out));
        if (shown.size() >= kMostShown) shown.front()->removeFromParent();
        auto* line = add(std::move(made));
        // On the map above the role, over windows at the lower edge: below their tabs, texts and buttons.
        const float place = UIManager::isMainUI() ? line->size().height / 2 + kFoot : std::round(size().height * .8f);
        line->setPosition(std::round(size().width / 2), place - kRise);
        line->setOpacity(0);
        line->run(Act::ease(Act::moveBy(.18, {0, kRise}), Ease::Out));
        line->run(Act::sequence(
            Act::fadeIn(.12), Act::delay(kStay), Act::together(Act::fadeOut(kFade), Act::moveBy(kFade, {0, 24})), Act::remove()));
    }

    std::deque<Toast> waiting_;
    double pause_ = 0;
};

Weak<ToastLayer> layer;
std::string newest;

std::string signedNumber(int64_t number) { return (number < 0 ? "" : "+") + std::to_string(number); }

}  // namespace

void Message::showMsg(std::string_view text, int type) {
    if (text.empty()) return;
    newest = text;
    if (!layer && Stage::scene()) addToScene(*Stage::scene(), 9999);
    if (layer) layer->push({std::string(text), type});
}

// A gain of 50 shows the name and +50 as type 3, a loss of 50 shows -50 as type 1; a difference of
// 0 shows nothing.
void Message::showMoneyMsg(int assetCode, int64_t, int64_t difference) {
    const GameConfig::Money& money = GameConfig::MoneyCodeMap(assetCode);
    if (money.code && difference) showMsg(money.name + " " + signedNumber(difference), difference > 0 ? 3 : 1);
}

void Message::showExpMsg(int64_t gained, int rate) {
    showMsg("经验 " + signedNumber(gained) + (rate > 0 ? "（加成" + std::to_string(rate) + "%）" : ""), 3);
}

// An earlier layer goes first, together with what waited in it, so that one at most takes toasts.
void Message::addToScene(Node& parent, int z) {
    dispose();
    layer = parent.add(std::make_unique<ToastLayer>(), z);
}

void Message::resetList() {
    newest.clear();
    if (layer) layer->clear();
}

void Message::dispose() {
    if (layer) layer->removeFromParent();
}

std::string Message::last() { return newest; }
