// What can be done with one magic treasure: strengthening, a star more, attributes of spirits. And decomposing stones.
#include "controls/CellList.h"
#include "controls/ItemIcon.h"
#include "controls/ItemPrice.h"
#include "gui/fabao/FaBao.h"

namespace {

// Three lines of six make 18 cells, the least that the decomposing window shows.
constexpr size_t kEachLine = 6, kCells = 3 * kEachLine;  // those beyond the stones are empty

// An unknown bid falls back to the first treasure, and an empty list to a blank one with bid 0, so
// the caller gets a value in any case.
FaBaoVo treasureOf(const FaBaoState& state, int bid) {
    const auto found = std::ranges::find(state.treasures, bid, &FaBaoVo::bid);
    return found != state.treasures.end() ? *found : state.treasures.empty() ? FaBaoVo() : state.treasures.front();
}

// The same a step later; at the top itself.
FaBaoVo stepped(FaBaoVo treasure, FaBaoState::Wish wish) {
    const Value& row = treasure.row();
    // The highest level depends on the star: if the entry for star 2 is 30, level 29 becomes 30
    // and level 30 stays. A treasure that comes back unchanged is how the panel recognizes the
    // top. Attach and Decompose change nothing here.
    if (wish == FaBaoState::Strengthen && treasure.lev < row["max_strength_lev"].at(static_cast<size_t>(treasure.star)).toInt())
        ++treasure.lev;
    if (wish == FaBaoState::StarUp && treasure.star < row["max_star"].toInt()) ++treasure.star;
    return treasure;
}

// After the state: the treasure's id.
class FaBaoPanel : public UIer {
protected:
    FaBaoPanel(const Args& args, std::string_view layout, FaBaoState::Wish wish) : UIer(layout) {
        setDialog();
        const FaBaoState state = FaBaoState::of(args);
        const FaBaoVo treasure = treasureOf(state, args.get<int>(1)), next = stepped(treasure, wish);
        // Attaching has no next step to compare, so stepped() returns the same treasure for it.
        // Without the exception it would always count as being at the top and its button would be
        // disabled.
        const bool isTop = wish != FaBaoState::Attach && next.lev == treasure.lev && next.star == treasure.star;
        setText("Text_Name", treasure.row()["name"].text());
        treasure.show(getControl("Panel_zhanshi"));
        // At the top an empty Value takes the place of the next step's attributes, as there are
        // none to compare with.
        AttrLines::show(getControl("ListView_ShuXing"),
            wish == FaBaoState::Attach ? treasure.soulLines() : AttrLines::of(treasure.attrs(), isTop ? Value() : next.attrs()));
        ItemPrice::in(getControl("Image_item"), Reward{.bid = treasure.material(), .num = 1}, 0);
        getControl<Button>("Button_jihuo").setEnabled(!isTop);
        // The handler outlives the constructor's locals, so it holds copies of what it needs. It
        // takes the bid from the treasure shown, which may be the fallback rather than the one
        // asked for. The panel changes nothing itself: it passes the wish on to ask, if there is
        // one.
        setControlTouch("Button_jihuo", [ask = state.ask, wish, bid = treasure.bid, isTop] {
            if (ask && !isTop) ask(wish, bid);
        });
    }
};

struct FaBaoStrengthen final : FaBaoPanel {
    explicit FaBaoStrengthen(const Args& args) : FaBaoPanel(args, "FaBaoXiTong.QiangHua", FaBaoState::Strengthen) {}
};
struct FaBaoStarUp final : FaBaoPanel {
    explicit FaBaoStarUp(const Args& args) : FaBaoPanel(args, "FaBaoXiTong.ShengXing", FaBaoState::StarUp) {}
};
struct FaBaoAttach final : FaBaoPanel {
    explicit FaBaoAttach(const Args& args) : FaBaoPanel(args, "FaBaoXiTong.FuLing", FaBaoState::Attach) {}
};

class FaBaoDecompose final : public UIer {
public:
    explicit FaBaoDecompose(const Args& args)
        : UIer("FaBaoXiTong.FenJie"), cells_(getControl<ListView>("ListView_zhuangbei"), takeRow("Panel_hang")) {
        setDialog();
        const FaBaoState state = FaBaoState::of(args);
        state.showMoney(*this);
        std::vector<BagItem> stones = state.stones;
        // Rounds up to full lines: 19 stones give (19 + 5) / 6 * 6 = 24 cells, while 4 give 6 and
        // are raised to 18. The added cells have bid 0 and so get no icon.
        stones.resize(std::max(kCells, (stones.size() + kEachLine - 1) / kEachLine * kEachLine));
        cells_.fill(std::move(stones), [](Node& cell, const BagItem& stone) {
            if (stone.bid) ItemIcon::in(cell, stone).setItemTipEx(0);
        });
        // Tests the stones of the state, since the padded list has cells even when there is
        // nothing to decompose.
        getControl<Button>("Button_tunshi").setEnabled(!state.stones.empty());
        setControlTouch("Button_tunshi", [ask = state.ask] {
            // The 0 stands for no treasure, as this wish concerns the stones.
            if (ask) ask(FaBaoState::Decompose, 0);
        });
    }

private:
    CellList cells_;
};

}  // namespace

WINDOW("fabao.FaBaoStrengthen", FaBaoStrengthen)
WINDOW("fabao.FaBaoStarUp", FaBaoStarUp)
WINDOW("fabao.FaBaoAttach", FaBaoAttach)
WINDOW("fabao.FaBaoDecompose", FaBaoDecompose)
