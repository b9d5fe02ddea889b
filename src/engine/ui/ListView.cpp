/*
 * Stacks items in a column or row inside a content node, and scrolls by moving that node. Changes
 * only mark the places as stale through arrangeLater; arrange works them out before drawing, or
 * when a query needs them. The offset counts right and down from the start while nodes count y
 * upwards, so startOf and moveTo turn it round. takesOver and touched carry a drag, and step then
 * runs the flight, the spring or a glide until rest. PageView hooks into the end of a drag to
 * glide to a whole page.
 */
#include "engine/ui/ListView.h"

#include <algorithm>
#include <cmath>

#include "engine/node/Stage.h"

namespace {

constexpr float kDragStart = 10;  // a finger that moves less still taps
constexpr float kFriction = 3;  // a flying list loses all but a twentieth of its speed in a second
constexpr float kSpring = 14;  // pulls it back from beyond its ends
constexpr float kStill = 12;  // slower than this it stands
constexpr float kAtEnd = 0.5f;  // the spring alone never quite gets it there
constexpr float kOverhang = 8;  // of a red dot or the like, beyond its item
constexpr float kTurns = 0.2f;  // of a page: a longer drag turns it
constexpr double kStep = 1 / 60.0;

// std::clamp is undefined when its upper bound lies below its lower one; here `least` wins then.
float between(float value, float least, float most) { return std::clamp(value, least, std::max(least, most)); }

}  // namespace

// Tells the list of every change to its items, also of those that remove themselves.
struct ListView::Content : Node {
    void childChanged() override {
        if (auto* list = dynamic_cast<ListView*>(parent())) list->arrangeLater();
    }
    std::unique_ptr<Node> cloneSelf() const override { return std::make_unique<Content>(); }
};

// The state of a running fill. Its address also tells whether that fill is still the current one:
// a later fill puts another in filling_, and clear leaves none.
struct ListView::Filling {
    int count, next = 0, laterFrames;
    std::function<std::unique_ptr<Node>(int)> make;
    std::function<void()> done;
};

// The scroll bar: a thin line at the list's right or lower edge.
struct ListView::Bar : Node {
    Rect thumb;
    void build(Mesh& mesh) override {
        if (thumb.width > 0) mesh.area(thumb, {222, 190, 130, 150});
    }
    std::unique_ptr<Node> cloneSelf() const override { return std::make_unique<Bar>(); }
    // Runs at each prepare, so an unchanged thumb must not ask for a redraw.
    void set(Rect to) {
        if (to == thumb) return;
        thumb = to;
        redraw();
    }
};

ListView::ListView(Direction direction, Size size) : Node(size), direction_(direction) {
    setClipping(true);
    setTouchable(true);
    content();
}

Node& ListView::content() {
    if (!content_) content_ = make<Content>();
    return *content_;
}

void ListView::childChanged() {
    // The items lived in the content node, so the pointers to them go with it. content() makes a
    // new node when next asked.
    if (content_ && content_->parent() != this) content_ = nullptr, items_.clear(), kept_ = nullptr;
    if (bar_ && bar_->parent() != this) bar_ = nullptr;
}

void ListView::setDirection(Direction direction) {
    direction_ = direction;
    arrangeLater();
}

void ListView::setMargin(float between) {
    margin_ = between;
    arrangeLater();
}

void ListView::setPadding(float start, float end) {
    paddingStart_ = start;
    paddingEnd_ = end;
    arrangeLater();
}

void ListView::setScrollBar(bool shown) {
    if (shown && !bar_) bar_ = add(std::make_unique<Bar>(), 1000);
    else if (!shown && bar_) bar_->removeFromParent();
    arrangeLater();
}

// --- Items

void ListView::insertItem(size_t at, std::unique_ptr<Node> item) {
    if (!item) return;
    arrangeLater();  // keeps the place by the items that stand already
    // Rows that are stretched across take the list's measure at once.
    if (direction_ == Direction::Vertical) content().setWidth(size().width);
    if (direction_ == Direction::Horizontal) content().setHeight(size().height);
    Node* raw = item.get();
    // An index past the end appends. Nothing may call arrangeLater between this line and the add:
    // it would take the new item, not yet a child of content_, for a removed one and drop it from
    // items_.
    items_.insert(items_.begin() + static_cast<std::ptrdiff_t>(std::min(at, items_.size())), raw);
    content().add(std::move(item));
}

Node* ListView::placeRow(size_t at, Node* row, const Node& sample) {
    if (!row) return insert(at, sample.clone());
    // `row` must stand at `at` or later, which the keyed fill checks by indexOf. The rotation
    // brings it forward and moves those between back by one: with A B C D, placing D at 1 gives A
    // D B C.
    const auto from = std::ranges::find(items_, row), to = items_.begin() + static_cast<std::ptrdiff_t>(at);
    if (from == to) return row;
    arrangeLater();
    std::rotate(to, from, from + 1);
    return row;
}

void ListView::removeItem(size_t at) {
    // items_ isn't touched here. The content node reports the loss to arrangeLater, which erases
    // the pointer, and the keyed fill counts on that when it removes surplus rows in a loop.
    if (Node* found = item(at)) found->removeFromParent();
}

void ListView::clear() {
    filling_.reset();
    // The pointers in items_, known_ and kept_ are dropped before the nodes go, because their
    // removal calls back into arrangeLater. offset_ is left alone, so that a list filled again at
    // once opens at the same place.
    arrangeLater();
    items_.clear();
    known_.reset();
    kept_ = nullptr;
    content().removeChildren();
}

int ListView::indexOf(const Node& item) const {
    const auto at = std::find(items_.begin(), items_.end(), &item);
    return at == items_.end() ? -1 : static_cast<int>(at - items_.begin());
}

void ListView::fill(int count, std::function<std::unique_ptr<Node>(int)> make, std::function<void()> done, int firstFrame, int laterFrames) {
    clear();
    filling_ = std::make_shared<Filling>(Filling{count, 0, std::max(laterFrames, 1), std::move(make), std::move(done)});
    const auto mine = filling_;
    makeRows(std::max(firstFrame, 1));
    // A list that was scrolled keeps its place: up to there it must be filled at once.
    const float needed = direction_ == Direction::Horizontal ? offset_.x + size().width : offset_.y + size().height;
    // With offset 2000 and a height of 400, 2400 is needed. Rows of 100 without margin give 1200
    // after the first 12, and three more batches of 4 reach it. What then remains is left to step.
    while (filling_ == mine && isAlive() && (offset_.x > 0 || offset_.y > 0)) {
        float length = 0;
        for (const Node* item : items_) length += lengthOf(*item) + margin_;
        if (length >= needed) break;
        makeRows(mine->laterFrames);
    }
    if (filling_) setStepping(true);
}

void ListView::makeRows(int count) {
    const auto mine = filling_;  // `make` may fill the list anew, or end it
    for (; count > 0 && mine->next < mine->count; --count) {
        // The index moves on before `make` runs, and a row that is nothing still uses up its turn
        // in this batch.
        auto row = mine->make(mine->next++);
        if (filling_ != mine || !isAlive()) return;
        insertItem(items_.size(), std::move(row));
    }
    if (mine->next < mine->count) return;
    // Reset before `done` is called, so that `done` may start another fill without having it wiped
    // out here. `mine` keeps the function alive while it runs. A count of 0 comes here at once.
    filling_.reset();
    if (mine->done) mine->done();
}

// --- Places

float ListView::lengthOf(const Node& item) const {
    return direction_ == Direction::Horizontal ? item.size().width * item.scale().x : item.size().height * item.scale().y;
}

Vec2 ListView::startOf(const Node& item) const {
    const Size size{item.size().width * item.scale().x, item.size().height * item.scale().y};
    // The lower left corner, whatever the anchor. In a content 1000 high, an item 100 high with
    // its corner at y 850 starts 1000 - 850 - 100 = 50 below the top.
    const Vec2 corner = item.position() - Vec2{item.anchor().x * size.width, item.anchor().y * size.height};
    if (direction_ == Direction::Horizontal) return {corner.x, 0};
    return {direction_ == Direction::Both ? corner.x : 0, content_->size().height - corner.y - size.height};
}

void ListView::arrangeLater() {
    // Only the first change after an arrange picks the item to keep; later ones find the places
    // already stale.
    if (arranged_) {
        arranged_ = false;
        touch();
        // The first item in view stays where it is. At the very start nothing does: new first items show.
        kept_ = nullptr;
        const bool across = direction_ == Direction::Horizontal;
        const float at = across ? offset_.x : offset_.y;
        if (at > 0 && direction_ != Direction::Both)
            for (Node* item : items_) {
                // An item that has just left can still be in items_, which is pruned further down.
                if (item->parent() != content_) continue;
                const float start = across ? startOf(*item).x : startOf(*item).y;
                if (start + lengthOf(*item) <= at) continue;
                kept_ = item;
                // Zero or less for an item that is partly scrolled away. At offset 250 with items
                // of 100, the third starts at 200 and gives -50; if another 100 comes in above, it
                // starts at 300 and the offset becomes 350.
                keptAt_ = start - at;
                break;
            }
    }
    // Equal counts mean that nothing has left, which saves the search through the items.
    if (!content_ || items_.size() == content_->children().size()) return;
    std::erase_if(items_, [this](const Node* item) { return item->parent() != content_; });
    if (kept_ && std::find(items_.begin(), items_.end(), kept_) == items_.end()) kept_ = nullptr;
}

void ListView::arrange() {
    if (arranged_) return;
    content();
    if (direction_ != Direction::Both) {
        const bool across = direction_ == Direction::Horizontal;
        float length = paddingStart_;
        bool first = true;
        // Lengths come first and places second: y counts from the bottom, so a vertical list can't
        // place its first item before the whole height is known.
        for (Node* item : items_) {
            fitItem(*item);
            if (!item->isVisible()) continue;
            length += lengthOf(*item) + (first ? 0 : margin_);
            first = false;
        }
        length += paddingEnd_;
        // Paddings of 10 and 20 around three items of 100 with margin 5 make 340. In a list 400
        // high the content still gets 400, so that the items hang from the top instead of standing
        // at the bottom.
        content_->setSize(across ? std::max(length, size().width) : size().width, across ? size().height : std::max(length, size().height));

        float at = paddingStart_;
        for (Node* item : items_) {
            if (!item->isVisible()) continue;
            const Size itemSize{item->size().width * item->scale().x, item->size().height * item->scale().y};
            const Vec2 corner = across ? Vec2{at, (size().height - itemSize.height) * gravity_}
                                       : Vec2{(size().width - itemSize.width) * gravity_, content_->size().height - at - itemSize.height};
            item->setPosition(corner.x + item->anchor().x * itemSize.width, corner.y + item->anchor().y * itemSize.height);
            at += lengthOf(*item) + margin_;
        }
        if (kept_) (across ? offset_.x : offset_.y) = (across ? startOf(*kept_).x : startOf(*kept_).y) - keptAt_;
    }
    // Must come after the placing, so that changes reported meanwhile don't pick a new kept item,
    // and before farthest(), which calls arrange again and would otherwise never return.
    arranged_ = true;
    kept_ = nullptr;
    // During a drag or a flight the offset may lie beyond an end; the spring brings it back later.
    if (!isScrolling()) {
        const Vec2 end = farthest();
        offset_ = {between(offset_.x, 0, end.x), between(offset_.y, 0, end.y)};
    }
    // The offset is already stored, so this only puts the content in its place and calls no scroll
    // handler.
    moveTo(offset_);
}

void ListView::setContentSize(Size size) {
    // The size lasts only in a free area; in the other directions arrange sets it from the items.
    arrangeLater();
    content().setSize(size);
}

Vec2 ListView::innerPosition() {
    arrange();
    return content().position();
}

Size ListView::innerSize() {
    arrange();
    // Taking the list's own size as the least keeps farthest() from going below 0 when everything
    // fits.
    return {std::max(content().size().width, size().width), std::max(content().size().height, size().height)};
}

Vec2 ListView::farthest() {
    const Size inner = innerSize();
    return {direction_ == Direction::Vertical ? 0 : inner.width - size().width,
        direction_ == Direction::Horizontal ? 0 : inner.height - size().height};
}

void ListView::moveTo(Vec2 offset) {
    const bool moved = !(offset == offset_);
    offset_ = offset;
    const float grain = Stage::pixelScale();  // whole pixels: else what is drawn trembles
    // Only the drawn position is rounded; offset_ keeps its fractions, so slow movement adds up.
    // For a list 400 high with 1000 of content, y runs from -600 at the start to 0 at the end.
    content().setPosition(
        std::round(-offset.x * grain) / grain, std::round((size().height - content().size().height + offset.y) * grain) / grain);
    if (moved && scroll_) {
        // A copy, since the handler may replace itself through onScroll while it runs.
        const auto handler = scroll_;
        handler();
    }
}

void ListView::prepare() {
    arrange();
    showVisible();
}

// What stands out of the items at the list's edges shows, too, but nothing of those that are scrolled away.
Rect ListView::clip() const {
    if (direction_ == Direction::Both || !content_) return Node::clip();
    const bool across = direction_ == Direction::Horizontal;
    const Size inner = content_->size();
    const auto room = [](bool isFree) { return isFree ? kOverhang : 0.0f; };
    // The sides across the scrolling direction always get the room, those along it only when the
    // list stands at that end. A vertical list at its start with more below gets 8 at the left,
    // right and top, and none at the bottom.
    const float left = room(!across || offset_.x <= 0), right = room(!across || offset_.x >= inner.width - size().width);
    const float top = room(across || offset_.y <= 0), bottom = room(across || offset_.y >= inner.height - size().height);
    return {-left, -bottom, size().width + left + right, size().height + top + bottom};
}

// Only the items in view are drawn.
void ListView::showVisible() {
    if (direction_ != Direction::Both && !items_.empty()) {
        // What the nearest clipping node, or the screen, shows of the items; and a little more, for what sticks out of them.
        const Node* window = this;
        while (window->parent() && !window->isClipping()) window = window->parent();
        const Transform in = content_->toScreen().inverse() * window->toScreen();
        const auto [width, height] = window->size();
        const Vec2 middle = in({width / 2, height / 2});
        constexpr float more = 40;
        // The upright box around the window as seen from the content, even if it is turned or
        // scaled. Unturned and at scale 1, a window of 300 by 400 gives 380 by 480.
        const Size reach{
            std::abs(in.a) * width + std::abs(in.c) * height + 2 * more, std::abs(in.b) * width + std::abs(in.d) * height + 2 * more};
        const Rect view{middle.x - reach.width / 2, middle.y - reach.height / 2, reach.width, reach.height};
        for (Node* item : items_) item->setDrawn(item->box().meets(view));
    }
    if (!bar_) return;
    bar_->setSize(size());
    const Size inner = innerSize();
    const Vec2 end = farthest();
    if (direction_ == Direction::Horizontal) {
        const float length = size().width * size().width / std::max(inner.width, 1.0f);
        bar_->set(end.x <= 0 ? Rect{} : Rect{between(offset_.x / end.x, 0, 1) * (size().width - length), 0, length, 4});
    } else {
        // 400 in view out of 1000 give a thumb of 160. It travels the other 240, from y 240 at the
        // start down to 0 at the end. When everything fits, the empty Rect draws nothing and
        // avoids a division by zero.
        const float length = size().height * size().height / std::max(inner.height, 1.0f);
        bar_->set(
            end.y <= 0 ? Rect{} : Rect{size().width - 4, (1 - between(offset_.y / end.y, 0, 1)) * (size().height - length), 4, length});
    }
}

// --- Positions

float ListView::percent() {
    const Vec2 end = farthest();
    // A free area is measured by its height alone, though jumpToPercent moves it along both axes.
    const float length = direction_ == Direction::Horizontal ? end.x : end.y,
                at = direction_ == Direction::Horizontal ? offset_.x : offset_.y;
    return length <= 0 ? 0 : between(at / length * 100, 0, 100);
}

void ListView::jumpTo(Vec2 offset) {
    // Arranges first, so that the limits fit the present items. Ending the drag here makes touched
    // ignore the finger until takesOver accepts it again. The scroll end handler isn't called.
    const Vec2 end = farthest();
    dragging_ = moving_ = false;
    speed_ = {};
    glideTime_ = 0;
    moveTo({between(offset.x, 0, end.x), between(offset.y, 0, end.y)});
}

void ListView::glideTo(Vec2 offset, double seconds) {
    if (seconds <= 0) return jumpTo(offset);
    const Vec2 end = farthest();
    from_ = offset_;
    to_ = {between(offset.x, 0, end.x), between(offset.y, 0, end.y)};
    glided_ = 0;
    glideTime_ = seconds;
    speed_ = {};
    moving_ = true;
    setStepping(true);
}

void ListView::jumpToPercent(float percent) {
    // NaN would pass through std::clamp unchanged and spoil the offset.
    const float part = std::isnan(percent) ? 0 : between(percent, 0, 100) / 100;
    jumpTo(farthest() * part);
}

void ListView::scrollToPercent(float percent, double seconds) {
    const float part = std::isnan(percent) ? 0 : between(percent, 0, 100) / 100;
    glideTo(farthest() * part, seconds);
}

void ListView::centerOn(Vec2 point, double seconds) {
    const Size inner = innerSize();
    // `point` is in the content's coordinates, with y upwards. In 1000 of content and a list 400
    // high, y 700 gives the offset 1000 - 700 - 200 = 100.
    glideTo({point.x - size().width / 2, inner.height - point.y - size().height / 2}, seconds);
}

void ListView::jumpToItem(size_t at) {
    arrange();
    if (const Node* found = item(at)) jumpTo(startOf(*found));
}

void ListView::scrollToItem(size_t at, double seconds) {
    arrange();
    if (const Node* found = item(at)) glideTo(startOf(*found), seconds);
}

void ListView::showItem(size_t at) {
    arrange();
    const Node* found = item(at);
    if (!found) return;
    const Vec2 start = startOf(*found);
    // The offset at which the item's far edge just comes into view. For an item of 100 that starts
    // at 900 in a list of 400, the range is 600 to 900: from 300 the list goes to 600, from 700 it
    // doesn't move. An item longer than the view is shown from its start.
    const Vec2 least{start.x + found->size().width - size().width, start.y + found->size().height - size().height};
    jumpTo({between(offset_.x, std::min(least.x, start.x), start.x), between(offset_.y, std::min(least.y, start.y), start.y)});
}

bool ListView::isAtStart() {
    arrange();
    // Leaves a tolerance of one unit, and holds beyond the start too. A list whose items all fit
    // is at both its start and its end.
    return offset_.x < 1 && offset_.y < 1;
}

bool ListView::isAtEnd() {
    const Vec2 end = farthest();
    return offset_.x > end.x - 1 && offset_.y > end.y - 1;
}

// --- Movement

bool ListView::takesOver(const Touch& touch) {
    if (!scrolls_ || dragging_) return false;
    bool takes = false;
    if (touch.phase == Touch::Begin) {
        takes = moving_;  // a finger stops a flying list, and presses nothing on it
    } else {
        const Vec2 way = fromScreen(touch.point) - fromScreen(touch.start), end = farthest();
        const float across = std::abs(way.x), down = std::abs(way.y);
        const bool isTurned = rotation() != 0;  // the finger needn't keep to its slant
        // An axis with nothing to scroll never takes the touch. A way of 12 across and 5 down
        // moves a horizontal list that overflows, but not a vertical one, whose end.x is 0.
        takes = (across > kDragStart && (across >= down || isTurned) && end.x > 0) ||
            (down > kDragStart && (down >= across || isTurned) && end.y > 0);
    }
    if (!takes) return false;
    dragging_ = true;
    finger_ = touch.finger;
    // Not the start of the touch, so that the way covered before the takeover doesn't make the
    // list jump.
    last_ = touch.last;
    dragged_ = speed_ = {};
    glideTime_ = 0;
    setStepping(true);
    return true;
}

void ListView::touched(const Touch& touch) {
    if (!dragging_ || touch.finger != finger_) return;
    if (touch.phase == Touch::Move) {
        const Vec2 way = fromScreen(touch.point) - fromScreen(last_), end = farthest();
        last_ = touch.point;
        // Beyond an end the list follows the finger at half its pace, or not at all.
        const auto follow = [this](float at, float by, float end) {
            if (end <= 0) return 0.0f;
            const bool beyond = (at <= 0 && by < 0) || (at >= end && by > 0);
            return bounces_ ? at + (beyond ? by / 2 : by) : between(at + by, 0, end);
        };
        const Vec2 before = offset_;
        // The content goes with the finger. To the right that lowers the offset; upwards it raises
        // it, as the offset counts down and y counts up.
        moveTo({follow(offset_.x, -way.x, end.x), follow(offset_.y, way.y, end.y)});
        // Counts what the list really moved, so a drag held up at an end builds up less speed or
        // none.
        dragged_ += offset_ - before;
    } else if (touch.phase != Touch::Begin) {
        dragging_ = false;
        // Set even when the list stands still, so that step still runs the spring and calls the
        // scroll end handler. It comes before settle, which may start a glide or jump and then
        // decides for itself.
        moving_ = true;
        settle();
    }
}

void ListView::step(double elapsed) {
    if (filling_) makeRows(filling_->laterFrames);
    if (!isAlive()) return;
    if (dragging_) {
        const Vec2 now = dragged_ * static_cast<float>(1 / std::max(elapsed, 1e-3));
        // Blends the new pace with the old. A finger that rests before it lifts loses the speed
        // quickly: 1000 falls to 400, 160 and 64 in three steps.
        speed_ = speed_ * .4f + now * .6f;
        dragged_ = {};
        return;
    }
    if (moving_ && glideTime_ > 0) {
        glided_ += elapsed;
        // The cube slows the glide towards its end. From 0 to 800, half the time leaves an eighth
        // of the way, so the list is at 700.
        const auto left = static_cast<float>(std::max(0.0, 1 - glided_ / glideTime_));
        moveTo(to_ + (from_ - to_) * (left * left * left));
        if (left > 0) return;
        glideTime_ = 0;  // and on like a flying list: the end may have moved meanwhile
    }
    // Long frames are cut into pieces of at most a sixtieth of a second, which keeps the spring
    // steady: 0.04 seconds make two full pieces and a short one. A handler may stop the list or
    // change its items in between, so moving_ and the end are read again each time.
    for (; moving_ && elapsed > 0; elapsed -= kStep) {
        const Vec2 end = farthest();
        const auto dt = static_cast<float>(std::min(elapsed, kStep));
        const auto fly = [&](float& at, float& speed, float end) {
            const float beyond = at < 0 ? at : at > end ? at - end : 0;
            // A pull of kSpring squared with a damping of twice kSpring is critical damping: the
            // list comes back without swinging. The cap at 1 keeps the damping from reversing the
            // speed.
            speed -= speed * std::min(1.0f, (beyond != 0 ? 2 * kSpring : kFriction) * dt) + beyond * kSpring * kSpring * dt;
            const float next = at + speed * dt;
            // The step that crosses back over the end stops exactly there, instead of flying on
            // into the list.
            const bool back = (beyond < 0 && next >= 0) || (beyond > 0 && next <= end);
            at = back || !bounces_ ? between(next, 0, end) : next;
            if (back || (!bounces_ && at != next)) speed = 0;
        };
        Vec2 at = offset_;
        fly(at.x, speed_.x, end.x);
        fly(at.y, speed_.y, end.y);
        const Vec2 inside{between(at.x, 0, end.x), between(at.y, 0, end.y)};
        const bool stands = speed_.length() < kStill && (at - inside).length() < kAtEnd;
        moveTo(stands ? inside : at);
        if (stands) rest();
    }
    if (!moving_ && !filling_) setStepping(false);
}

void ListView::rest() {
    // The state is cleared before the handler runs, so that a glide started in it isn't undone.
    speed_ = {};
    glideTime_ = 0;
    moving_ = false;
    if (!scrollEnd_) return;
    const auto handler = scrollEnd_;
    handler();
}

// --- Copies

void ListView::copyList(const ListView& from) {
    direction_ = from.direction_;
    margin_ = from.margin_;
    paddingStart_ = from.paddingStart_;
    paddingEnd_ = from.paddingEnd_;
    gravity_ = from.gravity_;
    bounces_ = from.bounces_;
    scrolls_ = from.scrolls_;
    offset_ = from.offset_;
    for (const Node* item : from.items_) {
        const auto& all = from.content_->children();
        // Pointers would lead into the original, so places among the children are noted. Items C A
        // B over children A B C become 2 0 1. The handlers for scrolling aren't copied.
        order_.push_back(
            static_cast<size_t>(std::find_if(all.begin(), all.end(), [&](const auto& n) { return n.get() == item; }) - all.begin()));
    }
}

std::unique_ptr<Node> ListView::cloneSelf() const {
    auto copy = std::make_unique<ListView>(direction_);
    copy->copyList(*this);
    return copy;
}

void ListView::cloned() {
    for (const auto& child : children()) {
        if (auto* content = dynamic_cast<Content*>(child.get())) content_ = content;
        if (auto* bar = dynamic_cast<Bar*>(child.get())) bar_ = bar;
    }
    // Needs the copied children in the original's order, and turns the noted places back into
    // pointers.
    for (size_t at : std::exchange(order_, {})) items_.push_back(content_->children()[at].get());
    arrangeLater();
}

// --- Pages

PageView::PageView(Size size) : ListView(Direction::Horizontal, size) {}

void PageView::showPage(int page, double seconds) {
    // An empty list gives page 0, and scrollToItem then finds nothing to move to.
    page = std::clamp(page, 0, std::max(0, static_cast<int>(items().size()) - 1));
    scrollToItem(static_cast<size_t>(page), seconds);
    // The page counts as changed when the glide begins, not when it arrives; showing the same page
    // again calls no handler.
    if (page == std::exchange(page_, page) || !change_) return;
    const auto handler = change_;
    handler(page);
}

void PageView::settle() {
    arrange();
    const bool across = direction() == Direction::Horizontal;
    const float length = (across ? size().width : size().height) + margin();
    // The position in pages, margin included: with pages of 700 and a margin of 20, offset 1080 is
    // 1.5. From page 1, a slow drag to 1.15 goes back to 1 and one to 1.3 goes on to 2, but a
    // flick backwards at 1.3 returns to 1.
    const float at = (across ? offset().x : offset().y) / std::max(length, 1.0f), pace = across ? speed().x : speed().y;
    const float way = at - static_cast<float>(page_);
    // A flick turns one page, and so does a drag over a fifth of it.
    const float target = pace > 200 ? std::ceil(at)
        : pace < -200               ? std::floor(at)
        : std::abs(way) <= kTurns   ? static_cast<float>(page_)
        : way > 0                   ? std::ceil(at)
                                    : std::floor(at);
    showPage(std::clamp(static_cast<int>(target), page_ - 1, page_ + 1), .25);
}

std::unique_ptr<Node> PageView::cloneSelf() const {
    auto copy = std::make_unique<PageView>();
    copy->copyList(*this);
    // Set directly rather than by showPage, as the offset came along with copyList. The page
    // handler isn't copied.
    copy->page_ = page_;
    return copy;
}
