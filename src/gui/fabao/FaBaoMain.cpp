// The magic treasures by their kinds, what the chosen one gives, and the ways to its panels.
#include "controls/GroupList.h"
#include "core/pop/UIManager.h"
#include "engine/base/Format.h"
#include "gui/fabao/FaBao.h"

namespace {

struct FaBaoKind {
    std::string name;
    std::vector<FaBaoVo> group;
};

// The map keeps the kinds in ascending order of fabaoType, whatever the order of the treasures,
// while within a kind they keep the order given. A treasure whose bid has no row is left out, so
// the list can read the rows of the rest.
std::vector<FaBaoKind> kindsOf(const std::vector<FaBaoVo>& treasures) {
    std::map<int, FaBaoKind> kinds;
    for (const FaBaoVo& treasure : treasures)
        if (const Value& row = treasure.row()) {
            FaBaoKind& kind = kinds[row["fabaoType"].toInt()];
            kind.name = row["typeName"].text();
            kind.group.push_back(treasure);
        }
    std::vector<FaBaoKind> all;
    for (auto& [type, kind] : kinds) all.push_back(std::move(kind));
    return all;
}

}  // namespace

class FaBaoMain final : public UIer {
public:
    explicit FaBaoMain(const Args& args)
        : UIer("FaBaoXiTong.FaBaoMain"),
          state_(FaBaoState::of(args)),
          groups_(*getControl("PanelGroupList").make<GroupList<FaBaoKind>>(getControl("PanelGroupList"))) {
        setText("Text_Title", "法宝");
        state_.showMoney(*this);
        // The panel's name is copied into the handler, but state_ and chosen_ are read at the
        // touch, so the panel opens for the treasure chosen at that moment. FaBaoPanel relies on
        // this order of arguments: the state first, the bid at index 1.
        for (const auto& [button, panel] : {std::pair("Btn_TuBiao2", "fabao.FaBaoStarUp"), {"Btn_QiangHua", "fabao.FaBaoStrengthen"},
                 {"Btn_FuLing", "fabao.FaBaoAttach"}, {"Btn_FenJie", "fabao.FaBaoDecompose"}})
            setControlTouch(button, [this, panel] { UIManager::addPanel(*this, create(panel, Args(state_, chosen_))); });
        groups_.fillGroup = [this](Node& row, const FaBaoKind& kind) { setText(row, "Text", kind.name); };
        groups_.fillChild = [this](Node& row, const FaBaoVo& treasure) {
            setText(row, "Name", treasure.row()["name"].text());
            setText(row, "Num", std::to_string(treasure.score));
        };
        // Makes a handler for one arrow picture. It keeps the bare pointer, which is fine for
        // literals, as these live as long as the program.
        const auto turn = [this](const char* picture) {
            return [this, picture](Node& row, const FaBaoKind&) { getControl<Image>(row, "Image_jiantou").setPicture(picture); };
        };
        groups_.groupOpened = turn("UIImages/common_btn_shang.png");
        groups_.groupClosed = turn("UIImages/common_btn_xia.png");
        groups_.childSelected = [this](Node&, const FaBaoVo& treasure) { show(treasure); };
        // The handlers are set before the list is filled and its first entry chosen, so that
        // whatever these steps call is already there. With no kinds there is nothing to choose,
        // and the middle panel is hidden instead of standing there without a treasure.
        groups_.init(kindsOf(state_.treasures), true);
        groups_.data().empty() ? getControl("Panel_Zhong").setVisible(false) : groups_.chooseGroupAndChild(1, 1);
    }

private:
    // Remembers the bid for the buttons above, then redraws the details.
    void show(const FaBaoVo& treasure) {
        chosen_ = treasure.bid;
        setText("Text_Lv", fmt::format("{}级", treasure.lev));
        setText("Text_mingzi", treasure.row()["name"].text());
        treasure.show(getControl("Panel_FaBao"));
        // With 2 stars of 5, the images 1 and 2 are shown and 3 to 5 hidden.
        for (int star = 1; star <= treasure.row()["max_star"].toInt(); ++star)
            getControl(fmt::format("Image_{}_0", star)).setVisible(star <= treasure.star);
        // These are the table's base values, not yet scaled by star and level as attrs() does for
        // the panels.
        AttrLines::show(getControl("ListView_1"), treasure.row()["baseAddSoulAttr"]);
        AttrLines::show(getControl("ListView_2"), treasure.soulLines());
    }

    const FaBaoState state_;
    int chosen_ = 0;
    GroupList<FaBaoKind>& groups_;
};

WINDOW("fabao.FaBaoMain", FaBaoMain)
