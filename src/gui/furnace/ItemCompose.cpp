// The pages on which counted materials become items: one for items and one for tickets in the furnace, one for gems in the
// forging window.
#include "controls/GroupList.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/system/Language.h"
#include "ctrl/items/ComposeController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/furnace/ComposeCosts.h"

namespace {

// The money code that leads to the item whose tips open when a ticket's coin is short.
constexpr int kCoinBind = 5;
// kEnough is for a recipe that can be made at least once, kMissing for a price beyond the role's
// coin; kNone serves both a count of zero and a price that is covered.
constexpr Color kEnough{124, 232, 180}, kNone{240, 250, 255}, kMissing{255, 110, 85};

}  // namespace

// Shows the recipe chosen in the list on the left and asks the server to make it. The list sets
// recipe_ through reset and choose; the show methods draw from it, and events of bag and assets
// call them again. The derived pages differ only in kind_.
class MaterialCompose : public UIer {
protected:
    MaterialCompose(const Args& args, int kind)
        : UIer("LianLuXiTong.DaoJuHeCheng"),
          kind_(kind),
          groups_(*getControl("PanelGroupList").make<GroupList<ComposeConfig::Group>>(getControl("PanelGroupList"))) {
        if (kind_ == ComposeConfig::Jewel) getControl("FileNode_1").bind({.left = 0, .right = 0, .bottom = -50});  // its page is lower
        setControlTouch("Button_hecheng", [this] { compose(false); });
        setControlTouch("Button_quanbu", [this] { compose(true); });
        // showCosts comes before showProduct, which reads haveBind from costs_. Only for gems does
        // the product's icon depend on the bag, so the other kinds leave it as it is.
        on(EVENT_ROLE_BAG_CHANGE, [this] {
            showCosts();
            if (kind_ == ComposeConfig::Jewel) showProduct();
            countAll();
        });
        on(EVENT_ROLE_ASSETS_CHANGE, &MaterialCompose::showCoin);
        reset();
        // A group of tickets can be a recipe itself, without children, and then carries the count
        // on its own row.
        groups_.fillGroup = [this](Node& row, const ComposeConfig::Group& group) {
            setText(row, "Text_dai", group.name);
            if (kind_ == ComposeConfig::Ticket && group.compseData) count(row, *group.compseData);
        };
        groups_.fillChild = [this](Node& row, const ItemRecipe& recipe) {
            setText(row, "Text_erjicaidan", ItemConfig::infoOf(recipe.returnBid).name);
            count(row, recipe);
        };
        // Choosing a group drops the recipe shown before, even if the group has none of its own to
        // put in its place.
        groups_.groupSelected = [this](Node&, const ComposeConfig::Group& group) {
            reset();
            if (group.compseData) choose(*group.compseData);
        };
        groups_.childSelected = [this](Node&, const ItemRecipe& recipe) {
            reset();
            choose(recipe);
        };
        groups_.init(ComposeConfig::getComposeGroup(kind_));
        // After init, as chooseFor searches the groups the list holds.
        if (const int wanted = Furnace::wantedItem(args)) chooseFor(wanted);
    }

private:
    // Chooses the first recipe that takes the material, be it a group's own or one of its
    // children.
    void chooseFor(int material) {
        const auto uses = [material](
                              const ItemRecipe& recipe) { return std::ranges::count(recipe.sourceItems, material, &ItemCost::bid) > 0; };
        const int career = RoleController::getInstance().roleBaseVo.career;
        for (int group = 1; const ComposeConfig::Group& one : groups_.data()) {
            if (one.compseData && uses(*one.compseData)) return groups_.chooseGroupAndChild(group);
            // Recipes for another career are passed over; career 0 suits everyone. The iterator's
            // offset starts at 0 and the list at 1, so a find at offset 2 in the second group
            // chooses (2, 3).
            const auto found = std::ranges::find_if(
                one.group, [&](const ItemRecipe& recipe) { return (!recipe.career || recipe.career == career) && uses(recipe); });
            if (found != one.group.end()) return groups_.chooseGroupAndChild(group, static_cast<int>(found - one.group.begin()) + 1);
            ++group;
        }
    }

    // --- How often each recipe can be made now, below its name
    void count(Node& row, const ItemRecipe& recipe) {
        auto& label = getControl<Label>(row, "Text_KeHeCheng");
        label.setVisible(true);
        // Remembers the label with a copy of its recipe, so that countAll can write the number
        // again without filling the row anew.
        counts_.emplace_back(&label, recipe);
        showCount(label, recipe);
    }
    void showCount(Label& label, const ItemRecipe& recipe) const {
        // Gives the number of places along, so that the count rests on the same materials as the
        // costs shown.
        const int64_t num = ComposeController::getCanComposeNum(ComposeController::getCellData(costs_.slots(), recipe));
        label.setText(fill(Language::get("compose", 7), num));
        label.setTextColor(num ? kEnough : kNone);
    }
    void countAll() {
        // Has to run before the loop, which dereferences each label.
        std::erase_if(counts_, [](const auto& one) { return !one.first; });  // rows of groups that have closed
        for (const auto& [label, recipe] : counts_) showCount(*label, recipe);
    }

    // --- The chosen recipe
    void reset() {
        recipe_.reset();
        costs_.show({});
        Furnace::emptied(getControl("Panel_yulan"));
        setText("Text_MingCheng", "");
        setText("Text_chenggonglv", "0");
        setText("Text_tongbi", "0");
        getControl<Label>("Text_tongbi").setTextColor(kNone);
    }

    // The order matters: showProduct needs the bound mark that showCosts leaves in costs_.
    void choose(const ItemRecipe& recipe) {
        recipe_ = recipe;
        showCosts();
        showProduct();
        setText("Text_chenggonglv", fmt::format("{}%", recipe.rate));
        showCoin();
    }

    void showProduct() {
        // The bag can change while nothing is chosen; then there is nothing to draw.
        if (!recipe_) return;
        // A gem is shown as bound as soon as a material of it is.
        const bool isBound = kind_ == ComposeConfig::Jewel && costs_.haveBind();
        ItemIcon::in(getControl("Panel_yulan"), recipe_->returnBid, {.Num = recipe_->returnNum, .Bind = isBound}).setItemTipEx(Furnace::kUi);
        showItemName(getControl<Label>("Text_MingCheng"), recipe_->returnBid);
    }
    void showCosts() {
        if (recipe_) costs_.show(recipe_->sourceItems);
    }
    void showCoin() {
        if (!recipe_) return;
        setText("Text_tongbi", std::to_string(recipe_->coin));
        getControl<Label>("Text_tongbi").setTextColor(hasCoin() ? kNone : kMissing);
    }
    // Reads recipe_ unchecked, so callers first make sure that one is chosen. A price equal to the
    // coin at hand is enough.
    bool hasCoin() const { return recipe_->coin <= RoleController::getInstance().roleAssetsVo.coin_bind; }

    // Stops at the first material that is short and shows where to get it; otherwise sends the
    // recipe's id, with isAuto telling which button was touched.
    void compose(bool isAuto) {
        if (!recipe_) return Message::showMsg(Language::get("wing", 4));
        const bool isTicket = kind_ == ComposeConfig::Ticket;  // no shop sells what it takes
        // Compares the numbers of the last showCosts, which each change of the bag renews.
        for (const Furnace::Costs::Cost& cost : costs_.data())
            if (cost.haveNum < cost.needNum)
                return isTicket ? Furnace::showTips(cost.itemBid) : void(Furnace::Costs::leadToMissing(cost, true));
        // Only tickets look at the coin before sending; the other kinds leave it to the answer.
        if (isTicket && !hasCoin()) return Furnace::showTips(GameConfig::MoneyCodeMap(kCoinBind).itemBid);
        ComposeController::getInstance().c11370(recipe_->id, isAuto);
    }

    const int kind_;
    GroupList<ComposeConfig::Group>& groups_;
    Furnace::Costs costs_{*this};
    // Empty while nothing is chosen.
    std::optional<ItemRecipe> recipe_;
    // Weak labels, since rows may go while their entries are still here; countAll drops those.
    std::vector<std::pair<Weak<Label>, ItemRecipe>> counts_;
};

// The base's constructor is protected, so a page exists only through one of these, which fixes its
// kind.
struct ItemCompose final : MaterialCompose {
    explicit ItemCompose(const Args& args) : MaterialCompose(args, ComposeConfig::Item) {}
};
struct JewelCompose final : MaterialCompose {
    explicit JewelCompose(const Args& args) : MaterialCompose(args, ComposeConfig::Jewel) {}
};
struct TicketCompose final : MaterialCompose {
    explicit TicketCompose(const Args& args) : MaterialCompose(args, ComposeConfig::Ticket) {}
};

// FurnaceUI names this page and the one for tickets in its navList.
WINDOW("furnace.ItemCompose", ItemCompose)
WINDOW("furnace.JewelCompose", JewelCompose)
WINDOW("furnace.TicketCompose", TicketCompose)
