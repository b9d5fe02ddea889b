// The titles by their kinds, and the role as it looks with the chosen one.
#include "controls/GroupList.h"
#include "core/config/TitleConfig.h"
#include "core/figure/TitleItem.h"
#include "ctrl/role/TitleController.h"
#include "gui/common/RoleFigure.h"
#include "gui/title/TitleInfo.h"

// The list of kinds drives the window: a selected child goes to choose(), which shows the title
// over the figure and in the details. What is owned or worn is read from the controller whenever a
// row is filled.
class Title final : public UIer {
public:
    Title()
        : UIer("JueSeXiTong.ChengHao"),
          groups_(*getControl("Panel_Groups").make<GroupList<TitleGroup>>(getControl("Panel_Groups"))),
          info_(*getControl("Panel_XiangQing").add(std::make_unique<TitleInfo>())) {
        info_.bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
        showRoleFigure(getControl("Panel_RenWu"));

        // The callbacks are set before init() hands the list its data.
        groups_.fillGroup = [this](Node& row, const TitleGroup& group) {
            setText(row, "Text_Name", group.name);
            // Owned titles against all of the kind, such as "3/12".
            setText(row, "Text_Num", fmt::format("{}/{}", titles_.typeOwnNum[group.type], group.group.size()));
        };
        groups_.fillChild = [this](Node& row, int bid) {
            setText(row, "Text_Name", TitleConfig::getTitleInfoByBid(bid)["name"].text());
            const bool owned = titles_.titleTagTable.contains(bid);
            getControl<Label>(row, "Text_Name").setTextColor(owned ? Color{240, 250, 255} : Color{130, 142, 152});
            getControl(row, "Image_Worn").setVisible(bid == titles_.chooseTitleBid);
        };
        groups_.childSelected = [this](Node&, int bid) { choose(bid); };
        groups_.init(kinds(), true);
        chooseWorn();
        // The kinds are built anew, since a title gained or lost also changes their order.
        on(EVENT_NETWORK_TITLE, [this] { groups_.refreshData(kinds()); });
    }

private:
    std::vector<TitleGroup> kinds() const {  // with what is owned in front
        std::vector<TitleGroup> all = titles_.getTitleGoupList();
        // Works on the copy, so the controller's order is untouched. If 2 and 4 of the titles 1,
        // 2, 3, 4 are owned, the result is 2, 4, 1, 3.
        for (TitleGroup& kind : all)
            std::ranges::stable_partition(kind.group, [this](int bid) { return titles_.titleTagTable.contains(bid); });
        return all;
    }

    // The title that the role wears, or else one that it could.
    void chooseWorn() {
        // Selects the first title that fits and stops at its group. Children are counted from 1,
        // so a title at index 2 is chosen as child 3.
        const auto chooseFirst = [this](auto fits) {
            return std::ranges::any_of(groups_.data(), [&](const TitleGroup& group) {
                const auto found = std::ranges::find_if(group.group, fits);
                if (found != group.group.end())
                    groups_.chooseGroupAndChild(group.type, static_cast<int>(found - group.group.begin()) + 1, true);
                return found != group.group.end();
            });
        };
        // The search for an owned title runs only if the worn one is not found.
        const bool isFound = chooseFirst([this](int bid) { return bid == titles_.chooseTitleBid; }) ||
            chooseFirst([this](int bid) { return titles_.titleTagTable.contains(bid); });
        if (!isFound) groups_.chooseGroupAndChild(1, 1, true);
    }

    void choose(int bid) {
        TitleItem::in(getControl("Panel_ChengHao"), bid);
        info_.show(bid);
    }

    TitleController& titles_ = TitleController::getInstance();
    GroupList<TitleGroup>& groups_;
    // Belongs to Panel_XiangQing, to which the constructor hands it.
    TitleInfo& info_;
};

WINDOW("title.Title", Title)
