// A list of groups of which one at a time is open and shows its children below it. The panel that it is given holds
// "listview" and the templates "btnGroup", "btnGroupChild" and "panelGroup". A group is any record with a list `group`
// of its children:
//
//     struct Kind { std::string name; std::vector<Recipe> group; };
//     auto* list = make<GroupList<Kind>>(getControl("PanelList"));
//     list->fillGroup = [](Node& row, const Kind& kind) { control<Label>(row, "Text").setText(kind.name); };
//     list->fillChild = [](Node& row, const Recipe& recipe) { ... };
//     list->childSelected = [this](Node&, const Recipe& recipe) { show(recipe); };
//     list->init(kinds);
//     list->chooseGroupAndChild(1, 2);
//
// Groups and children count from 1; 0 is none.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/system/TimerTool.h"
#include "engine/node/Node.h"

class ListView;

class GroupListBase : public Node {
public:
    explicit GroupListBase(Node& target);

    int curGroupIndex() const { return curGroup_; }
    int curGroupChildIndex() const { return curChild_; }
    Node* groupRow(int group) const;
    Node* childRow(int child) const;  // of the open group; nothing before it was made

    // As if tapped: opens the group and selects its child. `notRoll`: without scrolling to it.
    void chooseGroupAndChild(int group, int child = 0, bool notRoll = false, bool refresh = false);
    void chooseChild(int child);
    void closeGroup();
    void setTopIndex(int group);  // its row at the start of the view
    void setGroupChildTop(int child);
    void scrollToPercent(float percent);
    void jumpToPercent(float percent);

    bool childClickRepeat = false;  // a tap on the selected child reports it again
    bool chooseOriginal = true;  // a refresh keeps the selection
    static void setFocus(Node* row, bool focused);

protected:
    void moveSelection(int child) { curChild_ = child; }
    void rebuild(bool chooseFirst);
    void refresh(int formerCount);

private:
    virtual int groupCount() const = 0;
    virtual int childCount(int group) const = 0;
    virtual void fill(Node& row, int group, int child) = 0;  // child 0: the group's own row
    virtual void select(Node& row, int group, int child) = 0;
    virtual void turn(Node& row, int group, bool open) = 0;

    bool isVertical() const;
    float along(Size size) const { return isVertical() ? size.height : size.width; }
    float percentAt(float distance) const;  // that brings what lies there to the start
    void addRows(bool named);
    void tapGroup(int group, bool notRoll);
    void tapChild(int child);
    void open(int group);
    void makeChild(int child);

    Weak<Node> groupTemplate_, childTemplate_, panelTemplate_;
    Weak<ListView> list_;
    std::vector<Weak<Node>> groups_, children_;
    Weak<Node> panel_, curChildRow_;
    Timer later_;
    int curGroup_ = 0, curChild_ = 0, openGroup_ = 0, awaitedChild_ = 0, startIndex_ = 0, version_ = 0;
    bool chooseFirst_ = false;
};

template <class Group> class GroupList final : public GroupListBase {
public:
    using Child = typename decltype(Group::group)::value_type;
    using GroupListBase::GroupListBase;

    std::function<void(Node&row, const Group&group)> fillGroup, groupSelected, groupOpened, groupClosed;
    std::function<void(Node&row, const Child&child)> fillChild, childSelected;

    // `chooseFirst`: an opened group selects its first child.
    void init(std::vector<Group> data, bool chooseFirst = false) {
        data_ = std::make_shared<const std::vector<Group>>(std::move(data));
        rebuild(chooseFirst);
    }
    // New data in the same place: selection and scroll position stay where they can. Where the selected child has moved, the
    // caller tells its new place.
    void refreshData(std::vector<Group> data, int child = -1) {
        const int former = groupCount();
        if (child >= 0) moveSelection(child);
        data_ = std::make_shared<const std::vector<Group>>(std::move(data));
        refresh(former);
    }
    const std::vector<Group>& data() const { return *data_; }

private:
    // Handlers may bring new data: what they are given lives through the call.
    template <class Handler> void call(const Handler& handler, Node& row, int group) {
        const auto kept = data_;
        if (const Handler copy = handler) copy(row, (*kept)[static_cast<size_t>(group) - 1]);
    }
    template <class Handler> void call(const Handler& handler, Node& row, int group, int child) {
        const auto kept = data_;
        if (const Handler copy = handler) copy(row, (*kept)[static_cast<size_t>(group) - 1].group[static_cast<size_t>(child) - 1]);
    }
    int groupCount() const override { return static_cast<int>(data_->size()); }
    int childCount(int group) const override { return static_cast<int>((*data_)[static_cast<size_t>(group) - 1].group.size()); }
    void fill(Node& row, int group, int child) override { child ? call(fillChild, row, group, child) : call(fillGroup, row, group); }
    void select(Node& row, int group, int child) override {
        child ? call(childSelected, row, group, child) : call(groupSelected, row, group);
    }
    void turn(Node& row, int group, bool open) override { call(open ? groupOpened : groupClosed, row, group); }

    std::shared_ptr<const std::vector<Group>> data_ = std::make_shared<const std::vector<Group>>();
};
