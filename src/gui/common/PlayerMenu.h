// The small menu of what can be done with another player. See core/pop/PlayerActions.h for its items.
//
//     PlayerMenu::show({.rid = rid, .srv_id = srvId, .name = name}, head->toScreen({0, 0}));
#pragma once

#include <optional>

#include "core/pop/PlayerActions.h"
#include "core/pop/UIer.h"

class PlayerMenu final : public UIer {
public:
    // The items come from the row of the table "menu" with that id, else from `list`, else from the relation to the player.
    explicit PlayerMenu(OtherPlayer player, int menuId = 0, std::vector<int> list = {});
    // Above the windows, with its top left corner at a point of the screen, or as near as it fits.
    static PlayerMenu* show(const OtherPlayer& player, Vec2 at, int menuId = 0, std::vector<int> list = {});

    void setListViewPos(float x, float y);
    Size getBackgroundSize() { return getControl("Image_1").size(); }
    void setCloseCallBack(std::function<void()> handler) { closeCallBack_ = std::move(handler); }

private:
    void refresh();
    void choose(int index);

    OtherPlayer player_;
    std::vector<int> createList_;
    std::unique_ptr<Node> row_;
    std::function<void()> closeCallBack_;
    std::optional<Vec2> at_;
    bool teamKnown_ = false;
};
