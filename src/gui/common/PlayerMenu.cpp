/*
 * Fills a list with the actions that fit another player and runs the one that is tapped. Which
 * actions appear depends on the relation, the given indexes and whether the friends window is
 * open. The list is built at once and built again when the team service answers, because the team
 * items need the player's team id. Each rebuild changes the height, so the menu is then placed
 * anew from the point asked for.
 */
#include "gui/common/PlayerMenu.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "engine/node/Stage.h"

namespace {

constexpr int kFriendsWindow = 507;
constexpr float kBorder = 14;  // of the background, above and below the items together

}  // namespace

PlayerMenu* PlayerMenu::show(const OtherPlayer& player, Vec2 at, int menuId, std::vector<int> list) {
    auto* menu = static_cast<PlayerMenu*>(UIManager::addTipLayer(std::make_unique<PlayerMenu>(player, menuId, std::move(list))));
    if (menu) menu->setListViewPos(at.x, at.y);
    return menu;
}

PlayerMenu::PlayerMenu(OtherPlayer player, int menuId, std::vector<int> list)
    : UIer("CommonUI.NodeMenu"), player_(std::move(player)), createList_(std::move(list)), row_(takeRow("Button1")) {
    setLayerType(LT_DIALOG);
    PlayerActions::menu = this;
    // A row found in the table replaces the list that was passed in, even if that was not empty.
    if (const Value& row = GetConfig("menu")[menuId]) {
        createList_.clear();
        for (const Value& index : row.items()) createList_.push_back(index.toInt());
    }
    getControl("Image_1").setTouchable(true);  // a tap between two items closes nothing
    onTap([this] {
        // A copy is called, so the handler may set another one through setCloseCallBack while it
        // runs.
        const auto told = closeCallBack_;
        if (told) told();
        removeUI(false);
    });
    refresh();
    if (auto* team = TeamService::get())
        team->askTeam(*this, player_.rid, player_.srv_id, [this](int64_t teamId) {
            // The id must be stored before the rebuild, which judges the player's actions by it.
            player_.team_id = teamId;
            teamKnown_ = true;
            refresh();
        });
}

void PlayerMenu::refresh() {
    const bool friendsOpen = UIManager::getRunningUILayer(GameConfig::UiMap(kFriendsWindow));
    auto shown = PlayerActions::listed(player_, PlayerActions::relationTo(player_), createList_, friendsOpen);
    // Team items wait for the team id, and indexes without a definition get no row.
    std::erase_if(shown, [this](int index) {
        const bool aboutTeam = index == PlayerActions::invite_team || index == PlayerActions::apply_team;
        return (aboutTeam && !teamKnown_) || !PlayerActions::isDefined(index);
    });
    auto& list = getControl<ListView>("ListView_1");
    list.fill(
        *row_, shown,
        [this](Node& row, int index) {
            row.setTag(index);
            setText(row, "Text1", PlayerActions::title(index));
            setControlTouch(row, [this, index] { choose(index); });
        },
        std::identity());
    // There is one margin fewer than rows: 3 rows of 40 with a margin of 5 take 3 * 45 - 5 = 130.
    // Without rows the sum would be negative, hence the floor of 0.
    const float height = std::max(0.0f, static_cast<float>(shown.size()) * (row_->size().height + list.margin()) - list.margin());
    list.setHeight(height);
    getControl("Image_1").setHeight(height + kBorder);
    getControl("Node_1").setHeight(height + kBorder);
    if (at_) setListViewPos(at_->x, at_->y);
}

void PlayerMenu::choose(int index) {
    PlayerActions::run(index, player_);
    // The action may have closed the menu itself, so it is asked whether it is still alive before
    // it is removed.
    if (isAlive() && !PlayerActions::staysOpen(index)) removeUI(false);
}

void PlayerMenu::setListViewPos(float x, float y) {
    Node& menu = getControl("Node_1");
    // The point is kept as asked for, not as clamped, so that a later change of height starts from
    // the true wish.
    at_ = Vec2{x, y};
    const Size room = Stage::size();
    menu.setAnchor(0, 1);
    // With the anchor at the top left, y is the upper edge and must be at least the menu's height:
    // at a height of 200, a y of 100 becomes 200. The inner max and min keep each lower bound from
    // exceeding its upper one, which std::clamp requires.
    menu.setPosition(std::clamp(x, 0.0f, std::max(0.0f, room.width - menu.size().width)),
        std::clamp(y, std::min(menu.size().height, room.height), room.height));
}
