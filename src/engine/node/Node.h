// Everything on the screen: a tree of nodes, each with a place, a look and children. The parent keeps its
// children; everybody else keeps a Weak<Node>, or a plain pointer for the length of a call.
//
//     auto* icon = panel->make<Image>("icon/item/21001.png");
//     icon->setPosition(40, 40);
//     panel->find<Label>("Text_Name")->setText("悟空");
#pragma once

#include <any>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Owner.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Transform.h"

class Action;
class Canvas;
struct Tint;

// One finger, or the mouse.
struct Touch {
    enum Phase { Begin, Move, End, Cancel };
    Phase phase;
    Vec2 point;  // on the screen, in design pixels
    Vec2 start;  // where it began
    Vec2 last;  // where it was in the phase before
    int finger = 0;
    bool inside = true;  // over the node that it began on
};

// Where a node stands in its parent. A distance binds it to that edge; both of an axis stretch it; none: the middle.
struct Binding {
    std::optional<float> left, right, top, bottom;
    Vec2 shift;  // from the middle
    bool operator==(const Binding&) const = default;
};

class Node : public Owner {
public:
    Node();
    explicit Node(Size size);
    ~Node() override;

    // --- The tree. Of children with the same z the later one is in front; those below 0 are behind the node's own picture.
    template <class T, class... Args> T* make(Args&&... args) { return add(std::make_unique<T>(std::forward<Args>(args)...)); }
    template <class T> T* add(std::unique_ptr<T> child, int z = 0) {
        T* raw = child.get();
        insert(std::move(child), z);
        return raw;
    }
    // Ends the node with all below it: no handler, timer or action of it runs any more. The memory stays
    // until the end of the frame, so a handler may remove its own node.
    void removeFromParent();
    void removeChildren();
    // Takes the node out alive, to put it somewhere else.
    std::unique_ptr<Node> detach();
    void moveTo(Node& newParent, int z = 0);

    Node* parent() const { return parent_; }
    const std::vector<std::unique_ptr<Node>>& children() const { return children_; }
    bool isRunning() const { return running_; }  // on the stage
    bool isBelow(const Node& ancestor) const;

    // A direct child, or the first one anywhere below, nearest to this node first. Nothing when there is none
    // of that name and type.
    template <class T = Node> T* child(std::string_view name) const { return dynamic_cast<T*>(childNamed(name)); }
    template <class T = Node> T* find(std::string_view name) const { return dynamic_cast<T*>(findNamed(name)); }
    Node* childTagged(int tag) const;

    // A copy of the node and all below it, with names, tags, data and hidden state, without handlers, timers and actions.
    std::unique_ptr<Node> clone() const;
    template <class T> std::unique_ptr<T> cloneAs() const {
        auto copy = clone();
        T* typed = dynamic_cast<T*>(copy.get());
        if (typed) copy.release();
        return std::unique_ptr<T>(typed);
    }

    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }
    int tag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }
    void setData(std::any data) { data_ = std::move(data); }
    template <class T> T* data() { return std::any_cast<T>(&data_); }  // nothing when there is no T

    // --- The place. The anchor is the point of the node that stands at its position, in fractions of its size: of pictures,
    // buttons and texts the middle, of groups (Node, Panel, Box, lists) the bottom left corner, until it is set.
    Vec2 position() const { return position_; }
    void setPosition(Vec2 p) { binding_.reset(), put(p); }
    void setPosition(float x, float y) { setPosition({x, y}); }
    void setX(float x) { setPosition({x, position_.y}); }
    void setY(float y) { setPosition({position_.x, y}); }
    Size size() const { return size_; }
    virtual void setSize(Size size);
    void setSize(float width, float height) { setSize(Size{width, height}); }
    // One side alone: the other stays as it is, or follows what the node shows.
    virtual void setWidth(float width) { setSize(width, size_.height); }
    virtual void setHeight(float height) { setSize(size_.width, height); }
    Vec2 anchor() const { return anchor_; }
    void setAnchor(Vec2 a) {
        if (!(a == anchor_)) anchor_ = a, touch();
    }
    void setAnchor(float x, float y) { setAnchor({x, y}); }
    Vec2 scale() const { return scale_; }
    void setScale(float scale) { setScale({scale, scale}); }
    void setScale(Vec2 s) {
        if (!(s == scale_)) scale_ = s, touch();
    }
    float rotation() const { return rotation_; }  // degrees, clockwise
    void setRotation(float degrees) {
        if (degrees != rotation_) rotation_ = degrees, touch();
    }
    bool flippedY() const { return flippedY_; }
    void setFlipped(bool x, bool y = false) {
        if (x != flippedX_ || y != flippedY_) flippedX_ = x, flippedY_ = y, touch();
    }
    int z() const { return z_; }
    void setZ(int z);
    // Puts the node's middle in the middle of its parent.
    void center();
    // Keeps the place that is bound, whatever size the parent and the node get, until the next setPosition. The anchor
    // goes to the bound edge or corner.
    void bind(const Binding& binding);
    const Binding* binding() const { return binding_.get(); }

    Transform toParent() const;
    Transform toScreen() const;
    Vec2 toScreen(Vec2 p) const { return toScreen()(p); }  // from the node's own coordinates
    Vec2 fromScreen(Vec2 p) const { return toScreen().inverse()(p); }
    Vec2 convert(Vec2 p, const Node& to) const { return to.fromScreen(toScreen(p)); }
    Rect box() const;  // in the parent's coordinates

    // --- The look. Opacity passes on to the children unless told otherwise, colour only when told.
    bool isVisible() const { return visible_; }
    void setVisible(bool visible);
    // Left out of the frame, though visible: lists do so with the rows out of their view.
    void setDrawn(bool drawn) { drawn_ = drawn; }
    bool isShown() const;  // with all its ancestors, on the stage
    int opacity() const { return opacity_; }  // 0 to 255
    void setOpacity(int opacity);
    Color color() const { return color_; }
    void setColor(Color color) {
        if (!(color == color_)) color_ = color, touch();
    }
    void setCascade(bool opacity, bool color) { cascadeOpacity_ = opacity, cascadeColor_ = color, touch(); }
    // Draws the node a second time, brighter by this much (0 to 1).
    void setGlow(float glow) {
        if (glow != glow_) glow_ = glow, touch();
    }

    // Shows of the children only what lies in the node's own rectangle.
    void setClipping(bool clips) {
        if (clips != clips_) clips_ = clips, touch();
    }
    bool isClipping() const { return clips_; }
    // Shows of the node and its children only what lies inside (or outside) a convex area, given by its corners
    // in the node's coordinates. No corners: all.
    void setClipShape(std::vector<Vec2> corners, bool inverted = false);

    // --- Movement. Actions run while the node is on the stage.
    void run(std::unique_ptr<Action> action, int tag = 0);
    void stopActions();
    void stopActions(int tag);
    bool hasAction(int tag) const;

    // --- Touches. A touchable node gets the touches on its rectangle; unless it swallows them, what lies below gets them too.
    bool isTouchable() const { return touchable_; }
    void setTouchable(bool touchable) { touchable_ = touchable, touchTold_ = true; }
    bool swallowsTouches() const { return swallows_; }
    void setSwallowTouches(bool swallows) { swallows_ = swallows; }
    // A button that only goes on, as to the next page of a talk: one after the other takes each of several quick taps at one
    // place. Of all else, the second tap doesn't reach what the first one has opened or uncovered.
    void setGoesOn(bool goesOn) { goesOn_ = goesOn; }
    // A touch that begins and ends on the node without a drag in between. Makes the node touchable, unless setTouchable has
    // decided otherwise.
    void onTap(std::function<void()> handler);
    void onTouch(std::function<void(const Touch&)> handler);
    void onLongPress(std::function<void()> handler, double seconds = 0.6);
    void tap();  // as if tapped, also by guides and tests
    bool hasTap() const { return handlers_ && handlers_->tap; }
    virtual bool contains(Vec2 screenPoint) const;

protected:
    // What widgets override. `build` draws the node itself, in its own coordinates from (0, 0) to its size; it is
    // called again only after `redraw`.
    virtual void build(Mesh&) {}
    void redraw() { meshOld_ = true, touch(); }
    void setCrisp(bool crisp) { crisp_ = crisp; }  // its picture sits on whole pixels where it can: text
    virtual void sizeChanged() {}
    virtual void childChanged() {}  // a child came or went, hid, showed or changed its size
    virtual void prepare() {}  // before each frame that shows the node: late layouts
    virtual Rect clip() const { return {0, 0, size_.width, size_.height}; }  // what a clipping node shows of its children
    virtual void entered() {}  // on the stage
    virtual void left() {}  // off it
    virtual void tapped() {}  // before the tap handler
    virtual void touched(const Touch&) {}
    // Asked of a touched node and its ancestors, the inner ones first, when the touch begins and moves. Who takes it
    // over has it alone from there on (a list, a drag); the nodes below that had it get a Cancel.
    virtual bool takesOver(const Touch&) { return false; }
    // A new node of the same type, without children; and then, with the children copied, a chance to find them again.
    virtual std::unique_ptr<Node> cloneSelf() const;
    virtual void cloned() {}
    void copyBase(const Node& from);
    void touch();  // something about the place or look has changed
    // Drawn larger by this factor around its middle, whatever its anchor and scale: a pressed button.
    void setSwell(float swell) {
        if (swell != swell_) swell_ = swell, touch();
    }
    // Called every step with its length while the node is on the stage.
    void setStepping(bool stepping);
    virtual void step(double) {}

private:
    friend class Stage;
    struct Motions;  // its running actions
    struct Handlers {
        std::function<void()> tap, longPress;
        std::function<void(const Touch&)> touch;
        double longPressTime = 0.6;
    };
    Handlers& handlers();
    void insert(std::unique_ptr<Node> child, int z);
    Node* childNamed(std::string_view name) const;
    Node* findNamed(std::string_view name) const;
    void setRunning(bool running);
    void endAll();
    void sortChildren();
    void visit(Canvas& canvas, const Transform& parent, const Tint& tint, bool changed);
    void layOut();  // the late layouts alone
    void put(Vec2 p) {
        if (!(p == position_)) position_ = p, touch();
    }
    void fit(bool stretch);  // into its binding
    void draw(Canvas& canvas, const Tint& tint);
    void activate();
    bool advance(double elapsed);  // false when nothing is left to do

    Node* parent_ = nullptr;
    std::vector<std::unique_ptr<Node>> children_;
    std::string name_;
    std::any data_;
    std::unique_ptr<Handlers> handlers_;
    std::unique_ptr<std::vector<Vec2>> clipShape_;
    std::unique_ptr<Motions> motions_;
    std::unique_ptr<Binding> binding_;

    Vec2 position_, anchor_, scale_{1, 1};
    Size size_;
    float rotation_ = 0, glow_ = 0, swell_ = 1;
    int z_ = 0, tag_ = 0;
    Color color_;
    uint8_t opacity_ = 255;
    bool visible_ = true, drawn_ = true, flippedX_ = false, flippedY_ = false, cascadeOpacity_ = true, cascadeColor_ = false;
    bool clips_ = false, clipInverted_ = false, touchable_ = false, touchTold_ = false, swallows_ = true, goesOn_ = false;
    bool stepping_ = false, running_ = false, unsorted_ = false, crisp_ = false, active_ = false;

    // What the last frame drew.
    bool changed_ = true, meshOld_ = true;
    Transform world_;
    Mesh mesh_;
    Rect bounds_;  // of the mesh
};
