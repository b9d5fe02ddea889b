// Scrolling lists. The first item of a vertical list is on top, of a horizontal one on the left; items may
// differ in length and change it, and margins may be negative. Hidden items take no room.
//
// What the player looks at stays in its place when items come, go or change their size above it. The list keeps
// its place also when it is cleared and filled again; for other data, follow with jumpToPercent(0).
#pragma once

#include <any>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/node/Node.h"

class ListView : public Node {
public:
    enum class Direction { Vertical, Horizontal, Both };  // Both: a free area, see content()
    explicit ListView(Direction direction = Direction::Vertical, Size size = {});

    void setDirection(Direction direction);
    Direction direction() const { return direction_; }
    void setMargin(float between);  // between two items
    float margin() const { return margin_; }
    void setPadding(float start, float end);
    void setGravity(float across) { gravity_ = across, arrangeLater(); }  // 0 left/bottom, 0.5 middle, 1 right/top
    void setBounce(bool bounces) { bounces_ = bounces; }
    void setScrolls(bool scrolls) { scrolls_ = scrolls; }  // by touch; by code always
    void setScrollBar(bool shown);

    template <class T> T* push(std::unique_ptr<T> item) { return insert(items().size(), std::move(item)); }
    template <class T> T* insert(size_t at, std::unique_ptr<T> item) {
        T* raw = item.get();
        insertItem(at, std::move(item));
        return raw;
    }
    void removeItem(size_t at);
    void clear();  // also ends a running fill
    const std::vector<Node*>& items() const { return items_; }
    Node* item(size_t at) const { return at < items_.size() ? items_[at] : nullptr; }
    int indexOf(const Node& item) const;  // -1: none

    // Shows one row for each item: a copy of `sample` that `fill(row, item)` has filled. Rows that stand are kept and only
    // filled anew, so a finger on one of them is not lost. `key` tells by what an item is known again (&BagItem::id); without
    // it, the rows keep their places.
    //
    //     list.fill(*row_, titles, [this](Node& row, const Title& title) { setText(row, "Text_Name", title.name); }, &Title::id);
    //
    // The rows are of the sample's type: of a Button, `fill` gets a Button.
    template <class Row, class Items, class Fill, class Key = std::nullptr_t>
    requires std::is_base_of_v<Node, Row>
    void fill(const Row& sample, const Items& items, Fill fill, Key key = {}) {
        const auto keyOf = [&key](const auto& item, [[maybe_unused]] int place) {
            if constexpr (std::is_null_pointer_v<Key>) return place;
            else return std::decay_t<decltype(std::invoke(key, item))>(std::invoke(key, item));
        };
        using Known = std::pair<decltype(keyOf(*std::begin(items), 0)), Row*>;
        const auto* known = std::any_cast<std::vector<Known>>(&known_);
        std::vector<Known> rows;
        for (const auto& item : items) {
            const auto id = keyOf(item, static_cast<int>(rows.size()));
            Row* row = nullptr;
            if (known)
                for (const auto& [old, its] : *known)
                    if (!row && old == id && indexOf(*its) >= static_cast<int>(rows.size())) row = its;
            rows.emplace_back(id, static_cast<Row*>(placeRow(rows.size(), row, sample)));
        }
        while (items_.size() > rows.size()) removeItem(items_.size() - 1);
        known_ = rows;
        size_t at = 0;
        for (const auto& item : items) fill(*rows[at++].second, item);
    }

    // Fills the list anew, a few rows a frame, so that long lists open at once; a later fill or clear ends it.
    // `make` gives the row for an index from 0 (or nothing: no row).
    void fill(int count, std::function<std::unique_ptr<Node>(int index)> make, std::function<void()> done = nullptr, int firstFrame = 12,
        int laterFrames = 4);

    // The area that holds the items. Its position is 0 when its bottom (left) edge lies on the list's own.
    Node& content();
    void setContentSize(Size size);  // of a free area
    Vec2 innerPosition();
    Size innerSize();  // at least as large as the list

    // 0 the start (top, left), 100 the end; 0 for what fits as a whole.
    float percent();
    void jumpToPercent(float percent);
    void scrollToPercent(float percent, double seconds = 0.5);
    void centerOn(Vec2 point, double seconds = 0);  // of a free area: as far as its edges let
    void jumpToItem(size_t at);  // brings its start to the start of the view
    void scrollToItem(size_t at, double seconds = 0.3);
    void showItem(size_t at);  // moves only as far as needed
    bool isAtStart();
    bool isAtEnd();
    bool isScrolling() const { return dragging_ || moving_; }
    void onScroll(std::function<void()> handler) { scroll_ = std::move(handler); }
    void onScrollEnd(std::function<void()> handler) { scrollEnd_ = std::move(handler); }  // after a touch or a glide

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void copyList(const ListView& from);
    void prepare() override;
    Rect clip() const override;
    void touched(const Touch& touch) override;
    bool takesOver(const Touch& touch) override;
    void step(double elapsed) override;
    void sizeChanged() override { arrangeLater(); }
    void childChanged() override;
    void left() override { dragging_ = moving_ = false; }
    virtual void fitItem(Node&) {}  // before the items are placed
    virtual void settle() {}  // a drag has ended: may glide somewhere

    void insertItem(size_t at, std::unique_ptr<Node> item);
    Node* placeRow(size_t at, Node* row, const Node& sample);  // that row, or a copy of the sample
    void arrangeLater();
    void arrange();  // at once, where something has changed
    // How far the list is scrolled from its start, to the right and downwards.
    Vec2 offset() const { return offset_; }
    Vec2 speed() const { return speed_; }
    Vec2 farthest();  // the offset of the end
    Vec2 startOf(const Node& item) const;  // the offset that brings it to the start of the view
    void jumpTo(Vec2 offset);
    void glideTo(Vec2 offset, double seconds);

private:
    struct Content;
    struct Filling;
    struct Bar;
    void moveTo(Vec2 offset);  // also beyond the ends
    void showVisible();
    void makeRows(int count);
    void rest();
    float lengthOf(const Node& item) const;

    Direction direction_;
    std::vector<Node*> items_;
    Content* content_ = nullptr;
    Bar* bar_ = nullptr;
    float margin_ = 0, paddingStart_ = 0, paddingEnd_ = 0, gravity_ = 0.5f;
    bool bounces_ = true, scrolls_ = true, arranged_ = false, dragging_ = false, moving_ = false;
    Vec2 offset_, speed_;
    Node* kept_ = nullptr;  // the item that stays in its place, and where that is
    float keptAt_ = 0;

    int finger_ = 0;
    Vec2 last_, dragged_;  // of the finger: its last point, its way since the last step
    Vec2 from_, to_;  // of a glide
    double glided_ = 0, glideTime_ = 0;
    std::function<void()> scroll_, scrollEnd_;
    std::shared_ptr<Filling> filling_;
    std::any known_;  // the rows of the last fill, by their items' keys
    std::vector<size_t> order_;  // of the items among the children, on the way into a copy
};

// Shows one item at a time, each as large as the view, and comes to rest on whole pages.
class PageView : public ListView {
public:
    explicit PageView(Size size = {});
    int page() const { return page_; }  // from 0
    void showPage(int page, double seconds = 0.3);
    void onPage(std::function<void(int page)> handler) { change_ = std::move(handler); }

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void fitItem(Node& item) override { item.setSize(size()); }
    void settle() override;

private:
    int page_ = 0;
    std::function<void(int)> change_;
};
