/*
 * Runs a list in which tapping a group's row opens a panel of child rows right after it and closes
 * the one open before. Rows are cloned from hidden templates, and the subclass supplies counts,
 * contents and reactions through virtual calls. These calls run foreign handlers that may close
 * the window or bring new data, so after them the code checks isAlive() and compares version_
 * before touching its rows again. A child can be chosen before its row exists: it waits in
 * awaitedChild_ until makeChild gets to it.
 */
#include "controls/GroupList.h"

#include <algorithm>

#include "core/pop/GuideManager.h"
#include "engine/base/Logger.h"
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"

namespace {

constexpr float kInterval = 3;  // before each child
constexpr float kEmptyPanel = 10;
constexpr int kPerFrame = 6;  // children made on each side of the first one, every frame

// Turns an index counted from 1 into a row. 0, an index past the end, and a row that is not there
// yet or no longer exists give null.
Node* at(const std::vector<Weak<Node>>& rows, int index) {
    return index >= 1 && index <= static_cast<int>(rows.size()) ? rows[static_cast<size_t>(index) - 1].get() : nullptr;
}

}  // namespace

GroupListBase::GroupListBase(Node& target)
    : groupTemplate_(target.find("btnGroup")),
      childTemplate_(target.find("btnGroupChild")),
      panelTemplate_(target.find("panelGroup")),
      list_(target.find<ListView>("listview")) {
    if (!groupTemplate_ || !childTemplate_ || !panelTemplate_ || !list_) {
        Logger::error("a group list needs listview, btnGroup, btnGroupChild and panelGroup in", target.name());
        // An empty list_ marks the whole object as unusable; addRows and refresh return at once on
        // it, so no group rows come to be.
        list_ = nullptr;
        return;
    }
    target.setClipping(true);
    list_->setScrollBar(false);
    list_->setClipping(false);
    list_->setGravity(.5f);
    for (Node* node : {groupTemplate_.get(), childTemplate_.get(), panelTemplate_.get()}) node->setVisible(false);
    childTemplate_->setOpacity(180);
    childTemplate_->setCascade(false, false);
}

bool GroupListBase::isVertical() const { return list_->direction() != ListView::Direction::Horizontal; }
Node* GroupListBase::groupRow(int group) const { return at(groups_, group); }
Node* GroupListBase::childRow(int child) const { return at(children_, child); }

// A row that is null or no Button is passed over, so callers need not check the former row.
void GroupListBase::setFocus(Node* row, bool focused) {
    if (auto* button = dynamic_cast<Button*>(row)) button->setSelected(focused);
}

// --- Rows

void GroupListBase::rebuild(bool chooseFirst) {
    chooseFirst_ = chooseFirst;
    curGroup_ = curChild_ = 0;
    addRows(true);
}

void GroupListBase::refresh(int formerCount) {
    if (!list_) return;
    // With another number of groups the old index may mean another group, so the selection is
    // dropped and the list comes back with all groups closed.
    if (formerCount != groupCount() || !chooseOriginal) curGroup_ = curChild_ = 0;
    // Read before addRows, which jumps the list back to its start.
    const Vec2 inner = list_->innerPosition();
    const int group = curGroup_, child = curChild_;
    addRows(false);
    const int version = version_;
    chooseGroupAndChild(group, child, true, true);
    if (!isAlive() || version != version_) return;
    const float beyond = along(list_->size()) - along(list_->innerSize());
    if (beyond >= 0) return jumpToPercent(0);
    // Both lengths are negative here. In a vertical list with a view of 300, contents of 800 and
    // inner.y at -400, beyond is -500 and part 80; as y counts from the bottom, the list jumps to
    // 20 percent.
    const float part = 100 * (isVertical() ? inner.y : inner.x) / beyond;
    jumpToPercent(isVertical() ? 100 - part : part);
}

void GroupListBase::addRows(bool named) {
    if (!list_) return;
    // Outdates whatever still works on the former rows: it holds the old number and stops at its
    // next check.
    ++version_;
    const int version = version_;
    groups_.clear();
    children_.clear();
    panel_ = curChildRow_ = nullptr;
    // With openGroup_ at 0, the tap that follows in refresh opens the group; were the old number
    // left, tapGroup would take it for a second tap and close it.
    openGroup_ = awaitedChild_ = startIndex_ = 0;
    list_->clear();
    list_->jumpToPercent(0);
    for (int i = 1; i <= groupCount(); ++i) {
        Node* row = list_->push(groupTemplate_->clone());
        row->setVisible(true);
        row->setTag(i);
        if (named) row->setName("buttonCell" + std::to_string(i));
        row->onTap([this, i] { tapGroup(i, false); });
        groups_.push_back(row);
        fill(*row, i, 0);
        if (!isAlive() || version != version_) return;  // the handler has closed the window, or brought newer data
    }
}

void GroupListBase::tapGroup(int group, bool notRoll) {
    const Weak<Node> row = groupRow(group);
    if (!row) return;
    const int version = version_;
    const auto over = [&] { return !isAlive() || version != version_; };
    // Set before the handler runs, so that the handler already reads the new index. A tap on the
    // open group also reports its selection, then closes it and sets the index back to 0.
    curGroup_ = group;
    select(*row, group, 0);
    if (over()) return;
    if (openGroup_ == group) {
        curGroup_ = 0;
        closeGroup();
    } else {
        closeGroup();
        if (over()) return;
        turn(*row, group, true);
        if (over()) return;
        open(group);
        if (over()) return;
        setFocus(row.get(), true);
        if (!notRoll) list_->scrollToItem(static_cast<size_t>(group) - 1);
    }
    if (!over()) GuideManager::nextGuide(row->name());
}

void GroupListBase::open(int group) {
    openGroup_ = group;
    const int count = childCount(group);
    auto made = panelTemplate_->clone();
    made->setVisible(true);
    // The panel gets its full length at once, though its rows come later: 5 children of 60 need (3
    // + 60) * 5 = 315.
    const float length = count ? (kInterval + along(childTemplate_->size())) * static_cast<float>(count) : kEmptyPanel;
    isVertical() ? made->setHeight(length) : made->setWidth(length);
    // The row of group n is item n - 1, so the panel goes in at n. That holds only because
    // tapGroup has removed the former panel first.
    panel_ = list_->insert(static_cast<size_t>(group), std::move(made));
    children_.assign(static_cast<size_t>(count), nullptr);
    const int wanted = std::exchange(startIndex_, 0);
    if (!count) {
        awaitedChild_ = 0;
        return;
    }

    // The chosen child first, then its neighbours, a few a frame.
    const int first = std::clamp(wanted, 1, count);
    const int version = version_;
    // Works outwards from the first row. With 20 children and the 10th chosen, 10 is made alone,
    // then 4 to 9 and 11 to 16 in the same frame, and the rest in the next; makeChild skips
    // numbers outside the range. Once all are made, a child that is still awaited does not exist
    // and is forgotten.
    const auto more = [this, first, version, count, reach = 0]() mutable {
        for (int end = reach + kPerFrame; reach < end;) {
            ++reach;
            for (int child : {first - reach, first + reach}) {
                makeChild(child);
                if (!isAlive() || version != version_ || !panel_) return false;
            }
        }
        if (first - reach > 1 || first + reach < count) return true;
        awaitedChild_ = 0;
        return false;
    };
    makeChild(first);
    if (!isAlive() || version != version_ || !panel_) return;
    auto rest = more;
    if (!rest()) return;
    // Shared, because the callback has to remove a timer that is known only after add has
    // returned.
    auto timer = std::make_shared<Timer>();
    *timer = TimerTool::add(*panel_, 0, [rest, timer](double) mutable {
        if (!rest()) TimerTool::remove(*timer);
    });
}

void GroupListBase::makeChild(int child) {
    if (child < 1 || child > static_cast<int>(children_.size()) || childRow(child)) return;
    Node* row = panel_->add(childTemplate_->clone());
    // The space before the row: the third child of length 60 starts at 3 * 3 + 2 * 60 = 129. In a
    // vertical panel this is taken off the height, as y grows upwards.
    const float length = along(row->size()), before = static_cast<float>(child) * kInterval + static_cast<float>(child - 1) * length;
    row->setVisible(true);
    row->setTag(child);
    row->setAnchor(.5f, isVertical() ? 1.0f : .5f);
    if (isVertical()) row->setPosition(panel_->size().width / 2, panel_->size().height - before);
    else row->setPosition(length / 2 + before, panel_->size().height / 2);
    row->onTap([this, child] { tapChild(child); });
    // Entered before fill and tapChild, which look the row up or may lead to code that does.
    children_[static_cast<size_t>(child) - 1] = row;
    const int version = version_;
    fill(*row, openGroup_, child);
    if (!isAlive() || version != version_) return;
    // The first child is chosen by itself only if no other is awaited or already selected.
    if (awaitedChild_ == child || (child == 1 && chooseFirst_ && !awaitedChild_ && !curChild_)) tapChild(child);
}

void GroupListBase::tapChild(int child) {
    const Weak<Node> row = childRow(child);
    if (!row) return;
    const int version = version_;
    curChild_ = child;
    // Cleared before the handler is called, so that this choice is used up even if the handler
    // makes another one.
    if (awaitedChild_ == child) awaitedChild_ = 0;
    if (childClickRepeat || row.get() != curChildRow_.get()) {
        setFocus(curChildRow_.get(), false);
        curChildRow_ = row;
        setFocus(row.get(), true);
        select(*row, openGroup_, child);
    }
    if (isAlive() && version == version_ && row) GuideManager::nextGuide(row->name());
}

void GroupListBase::closeGroup() {
    curChild_ = 0;
    children_.clear();
    curChildRow_ = nullptr;
    if (!list_) return;
    if (panel_) list_->removeItem(static_cast<size_t>(list_->indexOf(*panel_)));
    for (const auto& row : groups_) setFocus(row.get(), false);
    // Set to 0 before turn, so the handler meets a list that is already closed. If no group was
    // open, groupRow(0) is null and nothing is reported.
    const int closed = std::exchange(openGroup_, 0);
    if (Node* row = groupRow(closed)) turn(*row, closed, false);
}

// --- Choosing and scrolling

void GroupListBase::chooseGroupAndChild(int group, int child, bool notRoll, bool refresh) {
    if (!groupRow(group)) return;
    const int version = version_;
    // `refresh` forces the tap for the current group too; it relies on addRows having just closed
    // everything.
    const bool opens = group != curGroup_ || refresh;
    if (opens) {
        startIndex_ = awaitedChild_ = child;
        tapGroup(group, notRoll);
        if (!isAlive() || version != version_) return;
    }
    // Opening has usually selected the child while making its row; only a child that is not
    // selected yet is chosen here.
    if (!opens || curChild_ != child) chooseChild(child);
    if (isAlive() && version == version_ && !notRoll) setGroupChildTop(child);
}

void GroupListBase::chooseChild(int child) {
    if (childRow(child)) tapChild(child);
    else if (!openGroup_ || child <= static_cast<int>(children_.size())) awaitedChild_ = child;  // until its row is made
}

float GroupListBase::percentAt(float distance) const {
    // The part that does not fit the view. Contents of 800 in a view of 300 leave 500, so a
    // distance of 250 gives 50 percent; contents that fit give 0.
    const float beyond = along(list_->innerSize()) - along(list_->size());
    return beyond <= 0 ? 0 : std::clamp(distance * 100 / beyond, 0.0f, 100.0f);
}

void GroupListBase::setTopIndex(int group) {
    // The position is asked for, not computed: an open panel moves the groups after it by one
    // item.
    if (groupRow(group)) list_->jumpToItem(static_cast<size_t>(list_->indexOf(*groupRow(group))));
}

void GroupListBase::setGroupChildTop(int child) {
    if (!childRow(child)) return;
    // Shared with scrollToPercent, so the latest request replaces one that is still waiting.
    TimerTool::remove(later_);
    later_ = TimerTool::addDelay(*this, 0, [this, child] {
        // Looked up again, since the rows may have changed by the time the timer fires.
        Node* row = childRow(child);
        if (!row) return;
        const Vec2 corner = row->convert({0, isVertical() ? row->size().height : 0}, list_->content());
        list_->jumpToPercent(percentAt(isVertical() ? list_->content().size().height - corner.y : corner.x));
    });
}

void GroupListBase::scrollToPercent(float percent) {
    TimerTool::remove(later_);
    later_ = TimerTool::addDelay(*this, 0, [this, percent] {
        if (list_) list_->scrollToPercent(std::clamp(percent, 0.0f, 100.0f));
    });
}

void GroupListBase::jumpToPercent(float percent) {
    if (list_) list_->jumpToPercent(std::clamp(percent, 0.0f, 100.0f));
}
