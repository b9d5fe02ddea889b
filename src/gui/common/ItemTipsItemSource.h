// The ways to get an item, each a button that leads there. By itself it is window 492; tips put it beside themselves:
//
//     source_ = add(std::make_unique<ItemTipsItemSource>(Args(bid, std::function([this] { close(); }))));
//     source_->initPos(getControl("Image_Bg").size().height);
//     source_->playShowAction();
#pragma once

#include "core/pop/UIer.h"
#include "engine/base/Value.h"

class ItemTipsItemSource : public UIer {
public:
    // The item's id; what closes the tips that it belongs to.
    explicit ItemTipsItemSource(const Args& args);

    Node& basePanel() { return panel_; }  // what moves
    void initPos(float height);  // behind tips of that height, hidden
    void playShowAction() { slide(true); }  // out to their right, and back
    void playHideAction() { slide(false); }

private:
    void showWays(int bid);
    void follow(const Value& way, int bid);
    void closeAll();
    void slide(bool out);

    Node& panel_ = getControl("SourceTips");
    Vec2 home_;
    std::function<void()> closeFunc_;
};
