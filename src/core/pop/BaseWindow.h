// Base of the large windows with a title, a close button and tabs, each tab showing a page. Frame, title and tabs come
// from the window's row in the `popup` section of the table "ui"; the window names the pages:
//
//     class RoleWindow final : public BaseWindow {
//     public:
//         explicit RoleWindow(const Args& args) : BaseWindow(308, args) {
//             navList = {{1, "role.RoleInfo"}, {2, "role.Title"}};
//             on(EVENT_BAG_FASHION_UPDATE, [this] { setRedPointVisible(2, hasNewFashion()); });
//         }
//     };
//     WINDOW("role.RoleWindow", RoleWindow)
//
// It opens on the first tab of its Tag, unless its constructor calls focusOn for another one.
//
// A page is any window module, made when its tab is first selected and kept until the window closes. It stands in the
// frame's "PanelPage", or fills it where its layout says so. It gets the window's own arguments, the Tag without its
// first tab; it reaches the window with host<RoleWindow>(), and hears with shownAgain that its tab is selected again.
// A page may itself be a tabbed window, of layout kind 6, or 9 with its tabs on the left.
#pragma once

#include <map>
#include <memory>

#include "core/pop/UIer.h"
#include "engine/base/Value.h"

// A chat line that passes through the frame of an open window: the data of EVENT_CHAT_BASEWINDOW.
struct ChatLine {
    int channel = 0;
    std::string htmlStr;
    std::function<void(const std::string& href)> hrefFunc = {};
};

// Turns the open window of a UI id to one of its tabs: the data of EVENT_UI_CALLBACK.
struct TabWish {
    int index = 1, ui = 0;
};

class Tabber;

class BaseWindow : public UIer {
public:
    using Filter = std::function<bool(int tab)>;  // whether a tab has a button at all
    BaseWindow(int uiId, const Args& args, Filter filter = nullptr);
    ~BaseWindow() override;

    // Selects that tab, or the first one that is open when it is missing or locked.
    void focusOn(int tab);
    // Builds the tabs anew, and drops all pages. Selects the tab when it is given.
    void setFilterMap(Filter filter, int tab = 0);
    void setRedPointVisible(int tab, bool visible);
    void updateChatInfo(const ChatLine& line);
    void topBtnClose();  // the close button and the frame's borders in front of the pages
    void setBgHeight(float height = 620);
    void ready() override;
    void shownAgain() override;  // as a page: its own page is shown again, too

protected:
    // A tab was selected. This one shows the page of `navList`; an override may call it and do more.
    virtual void onTabChange(int tab);
    // What the page of a tab is made with.
    virtual Args pageArgs(int tab);
    // Whether the feature behind a button of this window or its pages is open.
    bool isOpen(std::string_view button) const;

    std::map<int, std::string> navList;  // module of each tab's page
    std::map<int, Weak<UIer>> layers;  // the pages made so far
    std::vector<Button*> tabBtns;  // in the order shown
    int curUIIndex = -1;  // position of the selected tab, from 1
    int curLogicIndex = -1;  // tab whose page is shown
    const int uiId;
    const Value& popupCnf;

private:
    struct Tab {
        int tab, position, helpKind, ruleId;
        std::string up, down;
    };
    static const Tab& tabOf(Node& button) { return *button.data<Tab>(); }
    void dress();
    void addTab(const Value& row);
    void tabSelected(Node& button);
    void selected(int tab, int helpKind, int ruleId);
    void step(int direction);  // to the next open tab on that side
    void showHelp(int kind, int ruleId);

    Args args_;
    std::unique_ptr<Tabber> tabber_;
    Weak<Node> former_;
    Timer chatTimer_;
    int chatSeconds_ = 0;
};
