#include "engine/node/Node.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/draw/Canvas.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"

struct Node::Motions {
    struct Entry {
        ActionRef action;
        int tag;
        bool started = false, stopped = false;
    };
    std::vector<Entry> list;
};

namespace {

// The upright rectangle around a rectangle that was moved.
Rect boxOf(const Transform& t, const Rect& r) {
    const Vec2 a = t({r.x, r.y});
    const Vec2 across{t.a * r.width, t.b * r.width}, up{t.c * r.height, t.d * r.height};
    const float x = a.x + std::min(across.x, 0.0f) + std::min(up.x, 0.0f), y = a.y + std::min(across.y, 0.0f) + std::min(up.y, 0.0f);
    return {x, y, std::abs(across.x) + std::abs(up.x), std::abs(across.y) + std::abs(up.y)};
}

}  // namespace

Node::Node() = default;
Node::Node(Size size) : size_(size) {}
Node::~Node() { endLife(); }

// --- The tree

void Node::insert(std::unique_ptr<Node> child, int z) {
    if (!child) return;
    Node& added = *child;
    added.parent_ = this;
    if (z) added.z_ = z;
    added.changed_ = added.drawn_ = true;
    if (!children_.empty() && children_.back()->z_ > added.z_) unsorted_ = true;
    children_.push_back(std::move(child));
    if (added.binding_) added.fit(true);
    if (running_) added.setRunning(true);
    touch();
    childChanged();
}

std::unique_ptr<Node> Node::detach() {
    if (!parent_) return nullptr;
    auto& siblings = parent_->children_;
    auto at = std::find_if(siblings.begin(), siblings.end(), [this](const auto& n) { return n.get() == this; });
    std::unique_ptr<Node> self = std::move(*at);
    siblings.erase(at);
    parent_->touch();
    std::exchange(parent_, nullptr)->childChanged();
    if (running_) setRunning(false);
    return self;
}

void Node::moveTo(Node& newParent, int z) {
    if (this == &newParent || newParent.isBelow(*this)) return;
    auto self = detach();
    z_ = z;
    newParent.insert(std::move(self), z);
}

void Node::endAll() {
    endLife();
    for (auto& child : children_) child->endAll();
}

void Node::removeFromParent() {
    auto self = detach();
    if (!self) return;
    endAll();
    Stage::bury(std::move(self));
}

void Node::removeChildren() {
    while (!children_.empty()) children_.back()->removeFromParent();
}

bool Node::isBelow(const Node& ancestor) const {
    for (const Node* node = parent_; node; node = node->parent_)
        if (node == &ancestor) return true;
    return false;
}

void Node::setRunning(bool running) {
    running_ = running;
    if (running) {
        if (motions_ || stepping_) activate();
        entered();
    } else {
        left();
    }
    for (size_t i = 0; i < children_.size(); ++i)
        if (children_[i]->running_ != running) children_[i]->setRunning(running);
}

Node* Node::childNamed(std::string_view name) const {
    for (const auto& child : children_)
        if (child->name_ == name) return child.get();
    return nullptr;
}

Node* Node::findNamed(std::string_view name) const {
    if (Node* direct = childNamed(name)) return direct;
    // Level by level, so that the one nearest to this node comes first.
    std::vector<const Node*> level{this}, next;
    while (!level.empty()) {
        next.clear();
        for (const Node* node : level)
            for (const auto& child : node->children_) next.push_back(child.get());
        for (const Node* node : next)
            if (Node* found = node->childNamed(name)) return found;
        level.swap(next);
    }
    return nullptr;
}

Node* Node::childTagged(int tag) const {
    for (const auto& child : children_)
        if (child->tag_ == tag) return child.get();
    return nullptr;
}

void Node::setZ(int z) {
    if (z == z_) return;
    z_ = z;
    if (parent_) parent_->unsorted_ = true;
    touch();
}

void Node::sortChildren() {
    if (!unsorted_) return;
    unsorted_ = false;
    // Nearly sorted as a rule, and moving few: insertion keeps equal ones in their order and allocates nothing.
    for (size_t i = 1; i < children_.size(); ++i)
        for (size_t k = i; k > 0 && children_[k - 1]->z_ > children_[k]->z_; --k) std::swap(children_[k - 1], children_[k]);
}

// --- Copies

std::unique_ptr<Node> Node::cloneSelf() const { return std::make_unique<Node>(); }

void Node::copyBase(const Node& from) {
    name_ = from.name_;
    data_ = from.data_;
    tag_ = from.tag_;
    position_ = from.position_;
    anchor_ = from.anchor_;
    scale_ = from.scale_;
    size_ = from.size_;
    rotation_ = from.rotation_;
    glow_ = from.glow_;
    z_ = from.z_;
    color_ = from.color_;
    opacity_ = from.opacity_;
    visible_ = from.visible_;
    flippedX_ = from.flippedX_;
    flippedY_ = from.flippedY_;
    cascadeOpacity_ = from.cascadeOpacity_;
    cascadeColor_ = from.cascadeColor_;
    clips_ = from.clips_;
    clipInverted_ = from.clipInverted_;
    clipShape_ = from.clipShape_ ? std::make_unique<std::vector<Vec2>>(*from.clipShape_) : nullptr;
    touchable_ = from.touchable_;
    touchTold_ = from.touchTold_;
    swallows_ = from.swallows_;
    goesOn_ = from.goesOn_;
    binding_ = from.binding_ ? std::make_unique<Binding>(*from.binding_) : nullptr;
    redraw();
}

std::unique_ptr<Node> Node::clone() const {
    std::unique_ptr<Node> copy = cloneSelf();
    copy->removeChildren();  // parts that the constructor made: they come as copies
    copy->copyBase(*this);
    for (const auto& child : children_) copy->insert(child->clone(), 0);
    copy->cloned();
    return copy;
}

// --- The place

void Node::touch() {
    changed_ = true;
    if (running_) Stage::changed();
}

void Node::setSize(Size size) {
    if (size == size_) return;
    size_ = size;
    redraw();
    if (binding_) fit(false);
    for (size_t i = 0; i < children_.size(); ++i)
        if (children_[i]->binding_) children_[i]->fit(true);
    sizeChanged();
    if (parent_) parent_->childChanged();
}

void Node::bind(const Binding& b) {
    binding_ = std::make_unique<Binding>(b);
    const auto side = [](bool low, bool high) { return low == high ? .5f : high ? 1.0f : 0.0f; };
    setAnchor(side(b.left.has_value(), b.right.has_value()), side(b.bottom.has_value(), b.top.has_value()));
    fit(true);
}

void Node::fit(bool stretch) {
    if (!parent_) return;
    const Binding b = *binding_;
    const Size room = parent_->size_;
    if (stretch && b.left && b.right) setWidth(std::max(0.0f, room.width - *b.left - *b.right));
    if (stretch && b.bottom && b.top) setHeight(std::max(0.0f, room.height - *b.bottom - *b.top));
    const auto along = [](std::optional<float> low, std::optional<float> high, float shift, float room, float length, float anchor) {
        if (low && high) return *low + anchor * (room - *low - *high);  // whatever its scale: a window that swells open
        const float start = low ? *low : high ? room - *high - length : (room - length) / 2 + shift;
        return std::round(start) + anchor * length;
    };
    put({along(b.left, b.right, b.shift.x, room.width, size_.width * scale_.x, anchor_.x),
        along(b.bottom, b.top, b.shift.y, room.height, size_.height * scale_.y, anchor_.y)});
}

void Node::center() {
    if (!parent_) return;
    setPosition(parent_->size_.width / 2 + (anchor_.x - .5f) * size_.width * scale_.x,
        parent_->size_.height / 2 + (anchor_.y - .5f) * size_.height * scale_.y);
}

Transform Node::toParent() const {
    Transform t{1, 0, 0, 1, -anchor_.x * size_.width, -anchor_.y * size_.height};
    if (flippedX_) t.a = -1, t.tx += size_.width;
    if (flippedY_) t.d = -1, t.ty += size_.height;
    if (swell_ != 1) {
        const float out = (1 - swell_) / 2;
        t = t * Transform{swell_, 0, 0, swell_, out * size_.width, out * size_.height};
    }
    constexpr float radians = std::numbers::pi_v<float> / 180;
    Transform turn{scale_.x, 0, 0, scale_.y, position_.x, position_.y};
    if (rotation_ != 0) {
        const float cos = std::cos(rotation_ * radians), sin = std::sin(rotation_ * radians);
        turn.tx = turn.ty = 0;
        turn = Transform{cos, -sin, sin, cos, position_.x, position_.y} * turn;
    }
    return turn * t;
}

Transform Node::toScreen() const {
    Transform t = toParent();
    for (const Node* node = parent_; node; node = node->parent_) t = node->toParent() * t;
    return t;
}

Rect Node::box() const { return boxOf(toParent(), {0, 0, size_.width, size_.height}); }

bool Node::contains(Vec2 screenPoint) const { return Rect{0, 0, size_.width, size_.height}.contains(fromScreen(screenPoint)); }

// --- The look

bool Node::isShown() const {
    if (!running_) return false;
    for (const Node* node = this; node; node = node->parent_)
        if (!node->visible_) return false;
    return true;
}

void Node::setVisible(bool visible) {
    if (visible == visible_) return;
    visible_ = visible;
    touch();
    if (parent_) parent_->childChanged();
}

void Node::setOpacity(int opacity) {
    const auto value = static_cast<uint8_t>(std::clamp(opacity, 0, 255));
    if (value != opacity_) opacity_ = value, touch();
}

void Node::setClipShape(std::vector<Vec2> corners, bool inverted) {
    clipShape_ = corners.size() < 3 ? nullptr : std::make_unique<std::vector<Vec2>>(std::move(corners));
    clipInverted_ = inverted;
    touch();
}

void Node::draw(Canvas& canvas, const Tint& tint) {
    if (meshOld_) {
        mesh_.clear();
        build(mesh_);
        bounds_ = mesh_.bounds();
        meshOld_ = false;
        Stage::countBuilt();
    }
    if (mesh_.empty() || !canvas.isVisible(boxOf(world_, bounds_))) return;
    Transform t = world_;
    const bool upright = t.b == 0 && t.c == 0;
    if (crisp_ && upright) t.tx = std::round(t.tx), t.ty = std::round(t.ty);
    // At its natural size all of it is meant for whole pixels: a hair less, and some renderers draw a point less.
    const auto natural = [](float k) { return std::abs(std::abs(k) - Stage::pixelScale()) < 1e-4f; };
    const bool whole = crisp_ && upright && natural(t.a) && natural(t.d);
    canvas.add(mesh_, t, tint, whole);
    if (glow_ > 0) canvas.add(mesh_, t, {tint.r, tint.g, tint.b, tint.a * std::min(glow_, 1.0f)}, whole, true);
}

void Node::layOut() {
    if (!visible_ || !drawn_) return;
    prepare();
    sortChildren();
    for (size_t i = 0; i < children_.size(); ++i) children_[i]->layOut();
}

void Node::visit(Canvas& canvas, const Transform& parent, const Tint& tint, bool changed) {
    changed |= changed_;
    if (!visible_ || !drawn_) {
        changed_ = changed;  // what it missed reaches it when it shows again
        return;
    }
    prepare();
    changed |= changed_;
    changed_ = false;
    if (changed) world_ = parent * toParent();
    Tint own = tint;
    if (opacity_ != 255) own.a *= opacity_ / 255.0f;
    if (!(color_ == Color{})) own.r *= color_.r / 255.0f, own.g *= color_.g / 255.0f, own.b *= color_.b / 255.0f;

    int clips = 0;
    if (clipShape_) {
        std::vector<Vec2> corners;
        for (Vec2 p : *clipShape_) corners.push_back(world_(p));
        canvas.pushClip(std::move(corners), clipInverted_);
        ++clips;
    }
    sortChildren();
    Tint passed;
    if (cascadeOpacity_) passed.a = own.a;
    if (cascadeColor_) passed.r = own.r, passed.g = own.g, passed.b = own.b;

    size_t i = 0;
    for (; i < children_.size() && children_[i]->z_ < 0; ++i) children_[i]->visit(canvas, world_, passed, changed);
    draw(canvas, own);
    if (i < children_.size()) {
        if (clips_) {
            const Rect shown = clip();
            const float right = shown.x + shown.width, top = shown.y + shown.height;
            const Vec2 a = world_({shown.x, shown.y}), b = world_({right, top});
            if (world_.b == 0 && world_.c == 0)
                canvas.pushClip(Rect{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)});
            else canvas.pushClip({a, world_({right, shown.y}), b, world_({shown.x, top})}, false);
            ++clips;
        }
        for (; i < children_.size(); ++i) {
            // Nodes lie all over the memory; the one after the next is fetched meanwhile. A tenth of the frame.
            if (i + 2 < children_.size()) {
                const char* ahead = reinterpret_cast<const char*>(children_[i + 2].get());
                for (size_t line = 0; line < sizeof(Node); line += 64) __builtin_prefetch(ahead + line);
            }
            children_[i]->visit(canvas, world_, passed, changed);
        }
    }
    while (clips--) canvas.popClip();
}

// --- Movement

void Node::activate() {
    if (active_ || !running_) return;
    active_ = true;
    Stage::activate(*this);
}

void Node::setStepping(bool stepping) {
    stepping_ = stepping;
    if (stepping) activate();
}

void Node::run(ActionRef action, int tag) {
    if (!action || !isAlive()) return;
    if (!motions_) motions_ = std::make_unique<Motions>();
    motions_->list.push_back({std::move(action), tag});
    activate();
}

void Node::stopActions() {
    if (motions_)
        for (auto& entry : motions_->list) entry.stopped = true;
}

void Node::stopActions(int tag) {
    if (motions_)
        for (auto& entry : motions_->list)
            if (entry.tag == tag) entry.stopped = true;
}

bool Node::hasAction(int tag) const {
    return motions_ && std::any_of(motions_->list.begin(), motions_->list.end(), [&](const auto& e) { return e.tag == tag && !e.stopped; });
}

bool Node::advance(double elapsed) {
    if (!isAlive() || !running_) return active_ = false;
    if (stepping_) step(elapsed);
    if (motions_) {
        auto& list = motions_->list;
        const size_t count = list.size();
        for (size_t i = 0; i < count && isAlive(); ++i) {
            if (list[i].stopped) continue;
            Action& action = *list[i].action;  // it may start others, and so move its entry
            if (!std::exchange(list[i].started, true)) action.start(*this);
            if (action.step(*this, elapsed) >= 0) list[i].stopped = true;
        }
        std::erase_if(list, [](const auto& e) { return e.stopped; });
    }
    return active_ = stepping_ || (motions_ && !motions_->list.empty());
}

// --- Touches

Node::Handlers& Node::handlers() {
    if (!handlers_) handlers_ = std::make_unique<Handlers>();
    if (!touchTold_) touchable_ = true;
    return *handlers_;
}

void Node::onTap(std::function<void()> handler) { handlers().tap = std::move(handler); }
void Node::onTouch(std::function<void(const Touch&)> handler) { handlers().touch = std::move(handler); }
void Node::onLongPress(std::function<void()> handler, double seconds) {
    handlers().longPress = std::move(handler);
    handlers().longPressTime = seconds;
}

void Node::tap() {
    tapped();
    if (!handlers_ || !handlers_->tap) return;
    const auto handler = handlers_->tap;  // a copy: the handler may set another one
    handler();
}
