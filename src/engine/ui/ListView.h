// Scrolling lists. The first item of a vertical list is on top, of a horizontal one on the left; items may
// differ in length, and margins may be negative.
#pragma once

#include <functional>

#include "engine/node/Node.h"

class ListView : public Node {
public:
    enum class Direction { Vertical, Horizontal, Both };      // Both: a free area, see content()
    explicit ListView(Direction direction = Direction::Vertical, Size size = {});

    void setDirection(Direction direction);
    Direction direction() const { return direction_; }
    void setMargin(float between);                            // between two items
    float margin() const { return margin_; }
    void setPadding(float start, float end);
    void setGravity(float across) { gravity_ = across, arrangeLater(); }   // 0 left/bottom, 0.5 middle, 1 right/top
    void setBounce(bool bounces) { bounces_ = bounces; }
    void setScrolls(bool scrolls) { scrolls_ = scrolls; }     // by touch; by code always
    void setScrollBar(bool shown);

    template <class T> T* push(std::unique_ptr<T> item) { return insert(items().size(), std::move(item)); }
    template <class T> T* insert(size_t at, std::unique_ptr<T> item) {
        T* raw = item.get();
        insertItem(at, std::move(item));
        return raw;
    }
    void removeItem(size_t at);
    void clear();                                             // also ends a running fill
    const std::vector<Node*>& items() const { return items_; }
    Node* item(size_t at) const { return at < items_.size() ? items_[at] : nullptr; }
    int indexOf(const Node& item) const;                      // -1: none
    void itemResized() { arrangeLater(); }

    // Fills the list a few rows a frame, so that long lists open at once; a later fill or clear ends it. `make`
    // gives the row for an index from 0 (or nothing: no row).
    void fill(int count, std::function<std::unique_ptr<Node>(int index)> make, std::function<void()> done = nullptr, int firstFrame = 12, int laterFrames = 4);

    // The area that holds the items. Its position is 0 when its bottom (left) edge lies on the list's own.
    Node& content();
    void setContentSize(Size size);                           // of a free area
    Vec2 innerPosition();
    Size innerSize();

    // 0 the start (top, left), 100 the end; 0 for what fits as a whole.
    float percent();
    void jumpToPercent(float percent);
    void scrollToPercent(float percent, double seconds = 0.5);
    void jumpToItem(size_t at);                               // brings its start to the start of the view
    void scrollToItem(size_t at, double seconds = 0.3);
    void showItem(size_t at);                                 // moves only as far as needed
    bool isAtStart();
    bool isAtEnd();
    bool isScrolling() const;
    void onScroll(std::function<void()> handler);
    void onScrollEnd(std::function<void()> handler);

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void prepare() override;
    void touched(const Touch& touch) override;
    bool takesOver(const Touch& touch) override;
    void step(double elapsed) override;
    void sizeChanged() override;
    virtual void settle();                                    // where a drag comes to rest

    void insertItem(size_t at, std::unique_ptr<Node> item);
    void arrangeLater();
    void arrange();                                           // at once, where something has changed
    Vec2 offset_;                                             // how far it is scrolled from the start
    void moveTo(Vec2 offset);

private:
    Direction direction_;
    std::vector<Node*> items_;
    Node* content_ = nullptr;
    float margin_ = 0, paddingStart_ = 0, paddingEnd_ = 0, gravity_ = 0.5f;
    bool bounces_ = true, scrolls_ = true, bar_ = false, arranged_ = false, dragging_ = false;
    Vec2 speed_;
    std::function<void()> scroll_, scrollEnd_;
    struct Filling;
    std::shared_ptr<Filling> filling_;
    struct Gliding;
    std::shared_ptr<Gliding> gliding_;
};

// Shows one item at a time, each as large as the view, and comes to rest on whole pages.
class PageView : public ListView {
public:
    explicit PageView(Size size = {});
    int page() const { return page_; }                        // from 0
    void showPage(int page, double seconds = 0.3);
    void onPage(std::function<void(int page)> handler);

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void settle() override;

private:
    int page_ = 0;
    std::function<void(int)> change_;
};
