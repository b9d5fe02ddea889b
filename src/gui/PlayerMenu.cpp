/*
 * Shows a menu of things to do with another player at a point of the stage. The constructor picks
 * the item numbers and asks for the player's team; refresh() builds the rows from a hidden sample
 * button, once at the start and again when the answer arrives. choose() runs the tapped item, and
 * setListViewPos() keeps the menu on the stage.
 */
#include "gui/PlayerMenu.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/UIManager.h"
#include "engine/node/Stage.h"

namespace {

constexpr int kFriendsWindow = 507;
constexpr float kBorder = 14;              // of the background, above and below the items together

}  // namespace

PlayerMenu* PlayerMenu::show(const OtherPlayer& player, Vec2 at, int menuId, std::vector<int> list) {
    auto* menu = static_cast<PlayerMenu*>(UIManager::addTipLayer(std::make_unique<PlayerMenu>(player, menuId, std::move(list))));
    if (menu) menu->setListViewPos(at.x, at.y);
    return menu;
}

PlayerMenu::PlayerMenu(OtherPlayer player, int menuId, std::vector<int> list) : UIer("CommonUI.NodeMenu"), player_(std::move(player)), createList_(std::move(list)) {
    setLayerType(LT_DIALOG);
    PlayerActions::menu = this;
    // A row in the menu table replaces the list handed in.
    if (const Value& row = GetConfig("menu")[menuId]) {
        createList_.clear();
        for (const Value& index : row.items()) createList_.push_back(index.toInt());
    }
    getControl("Button1").setVisible(false);
    getControl("Image_1").setTouchable(true);              // a tap between two items closes nothing
    onTap([this] {
        const auto told = closeCallBack_;
        if (told) told();
        removeUI(false);
    });
    refresh();
    if (auto* relations = PlayerRelations::get()) relations->askTeam(*this, player_, [this](int64_t teamId) {
        player_.team_id = teamId;
        teamKnown_ = true;
        refresh();
    });
}

void PlayerMenu::refresh() {
    const auto* relations = PlayerRelations::get();
    const bool friendsOpen = UIManager::getRunningUILayer(GameConfig::UiMap(kFriendsWindow));
    auto& list = getControl<ListView>("ListView_1");
    auto& sample = getControl<Button>("Button1");
    list.clear();
    float height = 0;
    for (int index : PlayerActions::listed(player_, relations ? relations->relationTo(player_) : PlayerActions::Relation{}, createList_, friendsOpen)) {
        const bool aboutTeam = index == PlayerActions::invite_team || index == PlayerActions::apply_team;
        // Team items wait for the answer to askTeam(), which sets teamKnown_ and calls refresh()
        // again.
        if ((aboutTeam && !teamKnown_) || !PlayerActions::isDefined(index)) continue;
        auto row = sample.clone();
        row->setVisible(true);
        row->setTag(index);
        if (auto* text = row->find<Label>("Text1")) text->setText(PlayerActions::title(index));
        setControlTouch(*row, [this, index] { choose(index); });
        // The margin counts between rows only: three rows of 40 with a margin of 5 make 130.
        height += row->size().height + (height > 0 ? list.margin() : 0);
        list.push(std::move(row));
    }
    list.setHeight(height);
    getControl("Image_1").setHeight(height + kBorder);
    getControl("Node_1").setHeight(height + kBorder);
    // The height may have changed, and with it how low the menu may stand.
    if (at_) setListViewPos(at_->x, at_->y);
}

void PlayerMenu::choose(int index) {
    PlayerActions::run(index, player_);
    // The action may already have closed the menu.
    if (isAlive() && !PlayerActions::staysOpen(index)) removeUI(false);
}

void PlayerMenu::setListViewPos(float x, float y) {
    Node& menu = getControl("Node_1");
    at_ = Vec2{x, y};
    const Size room = Stage::size();
    menu.setAnchor(0, 1);
    // The anchor is the upper left corner, so y can't be lower than the menu's height: on a stage
    // 720 high, a menu of 300 asked to 100 goes to 300. The inner min and max keep the bounds in
    // order for std::clamp when the menu is larger than the stage.
    menu.setPosition(std::clamp(x, 0.0f, std::max(0.0f, room.width - menu.size().width)), std::clamp(y, std::min(menu.size().height, room.height), room.height));
}
