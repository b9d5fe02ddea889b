// The furnace's page for equipment: kinds of it on the left, then what can be made, then the places for what it is made of.
#include <algorithm>

#include "compose.pb.h"
#include "controls/GroupList.h"
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/Refresh.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/items/ComposeController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/furnace/EquipComposePanel.h"

namespace {

// The quality of the product from which PieceCompose uses other texts and lists the materials
// among its tips.
constexpr int kPink = 5;

}  // namespace

// The places for all equipment but rings.
class PieceCompose final : public EquipComposePanel {
public:
    PieceCompose() : EquipComposePanel("LianLuXiTong.WuJianHeCheng") {
        // The answer goes to the base, which lets the next request through and, on codes 1 and 2,
        // empties the places.
        on([this](const msg::s11374& d) { answered(d.code()); });
    }

private:
    // Goes by what is made, not by the pieces put in, whose quality may differ.
    bool isPink() const { return ItemConfig::infoOf(curComposeData.returnBid).quality >= kPink; }
    void opened() override { setText("Text_tishi", Language::get("compose", isPink() ? 17 : 6)); }
    // Runs after a piece was put in or taken out by hand. The rate hangs on the number of pieces,
    // so it has to be written again each time.
    void selectionChanged() override {
        readBag();
        showRate();
    }
    int curRate() const override { return curComposeData.rateFor(static_cast<int>(selectEquips.size())); }

    // Career 0 takes a text of its own, number 50 of "itemtips"; the others follow from 8 on in
    // "compose", so career 2 reads 7 + 2 = 9.
    static std::string careerOf(const ItemInfoVo& info) {
        return Language::get(info.condition.career ? "compose" : "itemtips", info.condition.career ? 7 + info.condition.career : 50);
    }

    std::string noEquipText() const override {
        const ItemInfoVo& piece = sourceInfo();
        return fill(Language::get("compose", 10), careerOf(piece), piece.itemStage, GameConfig::ColorMap::name(piece.quality),
            curComposeData.sourceStar);
    }

    // The materials come first, and only from kPink on; addCostTips reads what showCosts has last
    // put into costs_.
    std::vector<std::string> tips() const override {
        const ItemInfoVo& piece = sourceInfo();
        std::vector<std::string> lines;
        if (isPink()) addCostTips(lines);
        lines.push_back(fill(Language::get("compose", isPink() ? 13 : 4), curComposeData.sourceNum, careerOf(piece), piece.itemStage,
            curComposeData.sourceStar, GameConfig::ColorMap::itemEx(piece.quality), GameConfig::ColorMap::name(piece.quality)));
        lines.push_back(Language::get("compose", 5));
        lines.push_back(Language::get("compose", isPink() ? 18 : 11));
        return lines;
    }

    // Id and pieces are captured by value and `this` is not, because the request may be sent from
    // a dialog after the panel has gone.
    std::function<void()> request(const std::vector<int64_t>& ids) const override {
        return [id = curComposeData.id, ids] { ComposeController::getInstance().c11374(id, ids); };
    }
};

// Leads from a kind on the left to its recipes and from a recipe to the panel that makes it.
// showRecipes fills the grid, open picks the panel for rings or for the rest, and show switches
// between the three views.
class EquipCompose final : public UIer {
public:
    explicit EquipCompose(const Args& args)
        : UIer("LianLuXiTong.ZuoCeLan"),
          types_(*add(std::make_unique<UIer>("LianLuXiTong.ZhuangBeiHeCheng"))),
          cell_(takeRow("Button_zhuangbei")),
          groups_(*getControl("PanelGroupList").make<GroupList<ComposeConfig::EquipGroup>>(getControl("PanelGroupList"))) {
        show(nullptr);
        // An open panel hides the recipes, and showRecipes brings them back; so a touch on the
        // kind already chosen has to count as well.
        groups_.childClickRepeat = true;
        // The callbacks are set before init, so that rows made or chosen from there on find them.
        groups_.fillGroup = [this](Node& row, const ComposeConfig::EquipGroup& group) { setText(row, "Text_dai", group.name); };
        groups_.fillChild = [this](Node& row, const ComposeConfig::SubType& type) { fillType(row, type); };
        groups_.groupSelected = [this](Node&, const ComposeConfig::EquipGroup&) { show(nullptr); };
        groups_.childSelected = [this](Node&, const ComposeConfig::SubType& type) { showRecipes(type); };
        groups_.init(ComposeConfig::getEquipComposeGroup(), true);
        // After init, since chooseFor walks the groups that the list holds.
        if (const int wanted = Furnace::wantedItem(args)) chooseFor(wanted);
        const Refresh dots(*this, [this] { showDots(); });
        dots();
        on(EVENT_ROLE_BAG_CHANGE, dots);
    }

private:
    // Fills the row of a kind and, while the role's level is too low for it, adds the lock and the
    // level needed.
    void fillType(Node& row, const ComposeConfig::SubType& type) {
        setText(row, "Text_erjicaidan", type.subTypeName);
        GM::updateRedPoint(&row, ComposeController::isAnyDue(type));
        // The first recipe speaks for the whole kind, so a kind needs at least one id. At exactly
        // showLevMin the row is already open.
        const int lev = ComposeConfig::getEquipComposeById(type.ids.front()).showLevMin;
        if (lev <= RoleController::getInstance().roleBaseVo.lev) return;
        const std::string text = fill(Language::get("compose", 16), RoleController::getTextLev(lev));
        getControl(row, "Image_Suo").setVisible(true);
        getControl(row, "Text_Suo").setVisible(true);
        setText(row, "Text_Suo", text);
        // A locked row answers a touch with the reason. The text is captured by value, as the
        // handler outlives this call.
        setControlTouch(row, [text] { Message::showMsg(text); });
    }

    // Opens the first kind with a recipe that takes the material as an extra cost; the pieces
    // themselves are not looked at. Without a match nothing is chosen.
    void chooseFor(int material) {
        for (int group = 1; const ComposeConfig::EquipGroup& one : groups_.data()) {
            for (int child = 1; const ComposeConfig::SubType& type : one.group) {
                // The list counts groups and children from 1: a match in the third kind of the
                // second group calls chooseGroupAndChild(2, 3, true).
                for (int id : type.ids)
                    if (std::ranges::count(ComposeConfig::getEquipComposeById(id).extraCost, material, &ItemCost::bid))
                        return groups_.chooseGroupAndChild(group, child, true);
                ++child;
            }
            ++group;
        }
    }

    // --- One of the panels, or the recipes with a hint before something is chosen
    void show(UIer* panel, bool hasRecipes = false) {
        // Either panel is null until open has made it. With nullptr as argument both are hidden.
        for (UIer* one : {pieces_.get(), rings_.get()})
            if (one) one->setVisible(one == panel);
        types_.setVisible(!panel);
        getControl("Image_tips").setVisible(!hasRecipes);
        getControl("Image_bg1").setVisible(hasRecipes);
        getControl("PanelEquip").setVisible(hasRecipes);
    }

    // Fills the grid anew for the kind, with a cell for each of its recipes.
    void showRecipes(const ComposeConfig::SubType& type) {
        Node& grid = getControl("PanelEquip");
        // Without this the cells of the kind shown before would stay beside the new ones.
        grid.removeChildren();
        for (int id : type.ids) {
            // A copy, which the touch handler below keeps, so that each cell opens its own recipe
            // after the loop is over.
            const EquipRecipe recipe = ComposeConfig::getEquipComposeById(id);
            Node& cell = *grid.add(cell_->clone());
            getControl<Image>(cell, "Image_WuPin").setPicture(ResPathManager::getItemImageByBid(recipe.returnBid));
            setText(cell, "Text", recipe.posName);
            GM::updateRedPoint(&cell, ComposeController::isDue(recipe));
            setControlTouch(cell, [this, recipe] { open(recipe); });
        }
        show(nullptr, true);
    }

    // A panel is made when first needed and used again for later recipes, with upateComposeData
    // emptying its places each time.
    void open(const EquipRecipe& recipe) {
        const bool isRing = ItemConfig::isRing(recipe.returnBid);
        Weak<EquipComposePanel>& panel = isRing ? rings_ : pieces_;
        // The cast holds only as long as both names are registered for classes derived from
        // EquipComposePanel.
        if (!panel) panel = static_cast<EquipComposePanel*>(add(create(isRing ? "furnace.RingCompose" : "furnace.PieceCompose", {}, this)));
        // Before show, so that the panel appears with the new recipe and not with the last one.
        panel->upateComposeData(recipe);
        show(panel.get());
    }

    // Marks the groups, and the kinds of the open group, in which something can be made; runs at
    // the start and after changes of the bag.
    void showDots() {
        for (int group = 1; const ComposeConfig::EquipGroup& one : groups_.data()) {
            GM::updateRedPoint(groups_.groupRow(group), std::ranges::any_of(one.group, ComposeController::isAnyDue));
            // For a group that isn't open the condition fails at once. Children count from 1 and
            // the vector from 0, so child 1 reads one.group[0]; a child without a row is passed
            // over.
            for (int child = 1; group == groups_.curGroupIndex() && child <= static_cast<int>(one.group.size()); ++child)
                if (Node* row = groups_.childRow(child))
                    GM::updateRedPoint(row, ComposeController::isAnyDue(one.group[static_cast<size_t>(child) - 1]));
            ++group;
        }
    }

    UIer& types_;
    // The pattern for the cells of the grid: showRecipes adds clones of it, never the node itself.
    const std::unique_ptr<Node> cell_;
    GroupList<ComposeConfig::EquipGroup>& groups_;
    // Weak, so they turn null when a panel goes, and open then makes a new one.
    Weak<EquipComposePanel> pieces_, rings_;
};

// open asks for this window by name, so the two strings have to agree.
WINDOW("furnace.PieceCompose", PieceCompose)
WINDOW("furnace.EquipCompose", EquipCompose)
