// Suits: materials make a worn piece one of a suit, and so many pieces of it together give more attributes. There are two kinds; the second
// is forged over the first. Each has its page.
#include "controls/AttrLines.h"
#include "controls/GroupList.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "controls/ItemPrice.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "equip.pb.h"
#include "gui/strengthen/ForgeLights.h"

namespace {

constexpr int kUi = 305, kPerfect = 2;
constexpr int kPurple = 2, kOrange = 3;  // qualities
// kArmours counts from 1, as the indexes given to GroupList do, while groupsNow() fills its vector
// from 0. A piece type below 15 goes to the first group.
constexpr int kArmours = 1, kNecklace = 15;  // the first of the two groups; the first type of the second one
constexpr int kStones = 1014;  // the goods
constexpr Color kCan{90, 226, 166}, kCannot{172, 172, 172}, kOn{210, 242, 255}, kOff{127, 127, 127};

struct SuitGroup {
    std::string name;
    std::vector<int> group;  // places of worn pieces
};

// It gives null for a place with nothing in it, so a caller must either test it or use a place
// that groupsNow() has just listed.
const BagItem* wornAt(int pos) { return RoleBagController::getInstance().getEquipByPos(pos); }
std::string words(int text) { return Language::get("strengthen", text); }
std::string kindName(int kind) { return words(kind == kPerfect ? 11 : 10); }
std::string named(int kind, const std::string& name) { return fmt::format("{}：{}", kindName(kind), name); }
int kindOf(const BagItem& piece) { return EquipConfig::getEquipSuitData(piece.taozhuang_id)["type"].toInt(); }  // 0: it has none

}  // namespace

// Lists the worn pieces that can belong to a suit in two groups, and forges the chosen one into a
// suit of the page's kind_. The rows carry places, not pieces, so the callbacks look up what is
// worn there through wornAt(). Choosing a row sets pos_ and calls show(), which draws the right
// side; a change in the bag or a red point calls refresh(), which draws the rows and then show().
// forge() sends its request through ask_, and the s11360 answer releases it again.
class EquipSuit final : public UIer {
public:
    explicit EquipSuit(const Args& args)
        : UIer("QiangHuaXiTong.TaoZhuang"),
          kind_(args.get<int>(0, 1)),
          step_(takeRow("PanelShuXing")),
          groups_(*getControl("PanelGroupList").make<GroupList<SuitGroup>>(getControl("PanelGroupList"))) {
        setControlTouch("ScaleButtonQiangHua", &EquipSuit::forge);
        groups_.fillGroup = [this](Node& row, const SuitGroup& group) { showGroup(row, group, false); };
        groups_.groupOpened = [this](Node& row, const SuitGroup& group) { showGroup(row, group, true); };
        groups_.groupClosed = [this](Node& row, const SuitGroup& group) { showGroup(row, group, false); };
        groups_.fillChild = [this](Node& row, int pos) { showPiece(row, *wornAt(pos)); };
        groups_.childSelected = [this](Node&, int pos) {
            // pos_ is negative until the first choice, so the lights start once here, after show()
            // has filled the places they shine on. Later choices just redraw.
            const bool isFirst = std::exchange(pos_, pos) < 0;
            show();
            if (isFirst) lights_.play();
        };
        // A hidden page skips the work; shownAgain() calls refresh() itself and so catches up with
        // what changed meanwhile.
        const Refresh changed(*this, [this] {
            if (isShown()) refresh();
        });
        on(EVENT_ROLE_BAG_CHANGE, changed);
        on(EVENT_MAINUI_RED_TIPS, [changed](const MainUIRedTips& tips) {
            if (tips.id == EquipController::kForgeRed) changed();
        });
        on([this](const msg::s11360& d) {
            // The request is released whatever the code says, or a refused one would block the
            // next. The success effect needs more: the answer must be about the piece that is
            // chosen now, as the player may have picked another since.
            ask_.answered();
            if (const BagItem* piece = wornAt(pos_); d.code() && piece && piece->id == d.eqm_item_id()) lights_.succeed();
        });
    }

    void ready() override {
        // listed_ must hold what the list is built from, because refresh() compares against it to
        // decide whether the rows have to be rebuilt.
        listed_ = groupsNow();
        groups_.init(listed_, true);
        groups_.chooseGroupAndChild(kArmours, 1, true);
        // This also draws the page when nothing suitable is worn: show() then hides the list and
        // shows TextKong.
        refresh();
    }
    void shownAgain() override {
        refresh();
        if (pos_ >= 0) lights_.play();
    }

private:
    bool isDue(const BagItem& piece) const {
        return kind_ == kPerfect ? EquipController::checkSuit2(piece) : EquipController::checkSuit1(piece);
    }

    // --- The list
    static std::vector<SuitGroup> groupsNow() {
        std::vector<SuitGroup> groups{{words(30), {}}, {words(31), {}}};
        for (int pos = GameConfig::EquipPos::Weapon; pos <= GameConfig::EquipPos::Ring2; ++pos) {
            const BagItem* piece = wornAt(pos);
            const int type = piece ? ItemConfig::infoOf(piece->bid).type : 0;
            // An empty place has type 0, and getEquipIsCanSuit() must refuse it, since the rows
            // later dereference wornAt() for each listed place. The comparison serves as the
            // index: type 14 gives group 0, type 15 gives group 1.
            if (EquipConfig::getEquipIsCanSuit(type)) groups[type >= kNecklace].group.push_back(pos);
        }
        return groups;
    }

    // Its rows stand while the same places are filled.
    void refresh() {
        const auto now = groupsNow();
        // Just the places are compared. Another piece in the same place leaves the rows standing,
        // and the loop below fills them anew; a place filled or emptied rebuilds the list, and
        // listed_ follows it.
        if (!std::ranges::equal(now, listed_, {}, &SuitGroup::group, &SuitGroup::group)) groups_.refreshData(listed_ = now);
        for (int group = 1; const SuitGroup& one : now) {
            const bool isOpen = group == groups_.curGroupIndex();
            if (Node* row = groups_.groupRow(group)) showGroup(*row, one, isOpen);
            // Child rows are counted from 1 within the open group, so child 1 is one.group[0]. The
            // rows of a closed group are filled by fillChild when they are needed.
            for (int child = 1; isOpen && child <= static_cast<int>(one.group.size()); ++child)
                if (Node* row = groups_.childRow(child)) showPiece(*row, *wornAt(one.group[static_cast<size_t>(child) - 1]));
            ++group;
        }
        show();
    }

    void showGroup(Node& row, const SuitGroup& group, bool isOpen) {
        setText(row, "Text_dai", group.name);
        getControl(row, "ImageZhanKai").setRotation(isOpen ? 90 : 0);
        // The group's point stands for its pieces, so a due piece can be noticed while the group
        // is closed.
        GM::updateRedPoint(&row, std::ranges::any_of(group.group, [this](int pos) { return isDue(*wornAt(pos)); }));
    }

    void showPiece(Node& row, const BagItem& piece) {
        const Value& suit = EquipConfig::getEquipSuitData(piece.taozhuang_id);
        ItemIcon::in(getControl(row, "ImageZhuangBei"), piece);
        showItemName(getControl<Label>(row, "TextZhuangBeiMing"), piece.bid);
        // A piece without a suit has no row in the config, and the value then tests false. The
        // kind and count set below are hidden together with this row.
        getControl(row, "Row_TaoZhuang").setVisible(static_cast<bool>(suit));
        setText(row, "TextLeiXing", kindName(kindOf(piece)));
        getControl<Label>(row, "TextLeiXing").setTextColor(GameConfig::ColorMap::item(kindOf(piece) == kPerfect ? kOrange : kPurple));
        setText(row, "TextSuitNum", fill(words(32), EquipConfig::getEquipSuitNum(piece.taozhuang_id), suit["effectNum"].toInt()));
        const auto [text, isPossible] = stateOf(piece, ItemConfig::infoOf(piece.bid));
        setText(row, "TextTips", text);
        getControl<Label>(row, "TextTips").setTextColor(isPossible ? kCan : kCannot);
        GM::updateRedPoint(&row, isDue(piece));
    }

    // The stars needed equal the kind: one star is enough on the first page, while the second asks
    // for two. The quality must be orange or better on both.
    bool isGoodEnough(const BagItem& piece, const ItemInfoVo& info) const { return info.quality >= kOrange && piece.chuanqi_star >= kind_; }
    int suitOf(const ItemInfoVo& info) const { return EquipConfig::getEquipSuitId(kind_, info.type, info.itemStage); }

    // What can be done with it, or what it lacks.
    std::pair<std::string, bool> stateOf(const BagItem& piece, const ItemInfoVo& info) const {
        // A piece that has a suit is judged first. With the first kind and two stars it can go on
        // to the second, and this is told on both pages. With one star the second page names the
        // two stars it lacks; otherwise the text stays empty.
        if (piece.taozhuang_id) {
            if (kindOf(piece) == 1 && piece.chuanqi_star > 1) return {fill(words(13), kindName(kPerfect)), true};
            return {piece.chuanqi_star == 1 && kind_ == kPerfect ? fill(words(9), kPerfect) : "", false};
        }
        if (!suitOf(info)) return {words(29), false};
        if (!isGoodEnough(piece, info)) return {fill(words(9), kind_), false};
        // The name of the first kind goes into both texts, because the second kind too starts from
        // a piece that has the first.
        return {fill(words(kind_ == kPerfect ? 33 : 12), kindName(1)), true};
    }

    // --- The chosen piece
    void show() {
        const BagItem* piece = wornAt(pos_);
        const bool isNone = std::ranges::all_of(listed_, [](const SuitGroup& group) { return group.group.empty(); });
        getControl("TextKong").setVisible(isNone);
        getControl("PanelGroupList").setVisible(!isNone);
        getControl("PanelYouBian").setVisible(piece);
        if (!piece) return;

        const ItemInfoVo& info = ItemConfig::infoOf(piece->bid);
        const int id = suitOf(info), own = kindOf(*piece);
        // An id of 0 means that there is no suit of this kind for the type and stage. isBetter can
        // be true just on the first page: a piece of kind 2 has own 2 > 1, while on the second
        // page nothing exceeds 2.
        const bool isFit = id && isGoodEnough(*piece, info), isBetter = isFit && own > kind_;  // isBetter: it has the second kind already
        const int shownId = isBetter ? piece->taozhuang_id : id, shownKind = isBetter ? own : kind_,
                  worn = EquipConfig::getEquipSuitNum(shownId);
        const Value& suit = EquipConfig::getEquipSuitData(shownId);
        if (id) ItemIcon::in(getControl("ImageXuanZhong"), *piece).setItemTipEx(kUi, *piece, {}, {.isWearEquip = true});
        else if (Node* icon = getControl("ImageXuanZhong").child("ButtonFrame"))
            icon->removeFromParent();  // there is nothing to be made of it
        // Without an id the title is empty. A fit piece is named with shownKind, an unfit one that
        // still has a suit with the kind it has, and one with neither by its bare name.
        setText("TextXuanZhong", !id ? "" : isFit || own ? named(isFit ? shownKind : own, info.name) : info.name);
        getControl<Label>("TextXuanZhong").setTextColor(GameConfig::ColorMap::item(info.quality));
        getControl("ImageYiDuanZao").setVisible(isFit && own == kind_);
        getControl("ImageShengJi").setVisible(isFit && own == 1 && kind_ == 1 && piece->chuanqi_star > 1);
        setText("TextKeQiangHuaShengji", fill(words(13), kindName(kPerfect)));
        getControl("TextNoEquip").setVisible(!isFit);
        setText("TextNoEquip", id ? fill(words(9), kind_) : words(29));
        // The kinds must be forged in order: the first page needs own 0, the second own 1. forge()
        // relies on this, as it does not test the piece's kind itself.
        getControl<Button>("ScaleButtonQiangHua").setEnabled(isFit && own == kind_ - 1);
        const std::vector<Reward> costs = costsOf(*piece);
        // There are three places whatever the number of costs; those beyond the list get an empty
        // Reward, which clears what the last piece left there.
        for (size_t i = 0; i < 3; ++i)
            ItemPrice::in(getControl(fmt::format("ImageXiaoHao{}", i + 1)), i < costs.size() ? costs[i] : Reward(), kUi);

        getControl("PanelTaoZhuangMing").setVisible(isFit);
        setText("TextTaoZhuangMing", named(shownKind, suit["name"].text()));
        setText("TextChuanDaiNum", fmt::format("{}/{}", worn, suit["effectNum"].toInt()));
        showSteps(isFit ? EquipConfig::getEquipSuitData(id)["attrs"] : Value(), worn);
    }

    // What so many pieces give; each step's power is that of all up to it.
    void showSteps(const Value& steps, int worn) {
        // It stands outside the callback so that it grows from row to row, and the rows must
        // therefore be filled in order. If the first step gives 100 of an attribute and the second
        // 200, the second row's power is reckoned from 300.
        RoleController::Attributes sum;
        getControl<ListView>("ListViewShuXing").fill(*step_, steps.items(), [&](Node& row, const Value& step) {
            // With three pieces worn, a step for two is on and a step for four is off. The colours
            // below follow this.
            const bool isOn = step["num"].toInt() <= worn;
            std::string lines;
            for (const Value& attr : step["attr"].items()) {
                const Value& info = GameDataConfig::getGameInfo("role_attr", AttrLines::codeOf(attr));
                sum[info["atom"].text()] += AttrLines::valueOf(attr);
                lines += fmt::format("{}{}<font color='{}'> +{}</font>", lines.empty() ? "" : "<br/>", info["elemDesc"].text(),
                    isOn ? "#5AE2A6" : "#7F7F7F", GameDataConfig::formatAttrNum(info, AttrLines::valueOf(attr)));
            }
            setText(row, "TextJianShu", fill(words(14), step["num"].toInt()));
            getControl<Label>(row, "TextJianShu").setTextColor(isOn ? kOn : kOff);
            auto& text = getControl<RichText>(row, "TextShuXing");
            TextStyle style = text.defaults();
            // This colours the attribute names; the numbers carry their own colour in the font
            // tag.
            style.color = isOn ? kOn : kOff;
            text.setDefaults(style);
            text.setText(lines);
            setText(row, "FNTZhan", std::to_string(RoleController::getInstance().getPowerByArgs(sum)));
            getControl<Label>(row, "FNTZhan").setTextColor(isOn ? Color{255, 255, 255} : Color{128, 128, 128});
            getControl<Image>(row, "ImageZhan").setGrey(!isOn);
            // The last row is known by its address, so the callback must get references into
            // steps.items() and not copies. It has no dividing line below it.
            getControl(row, "ImageShuXingFenGe").setVisible(&step != &steps.items().back());
        });
    }

    // Nothing for a piece that has this kind, or can't have it.
    std::vector<Reward> costsOf(const BagItem& piece) const {
        const ItemInfoVo& info = ItemConfig::infoOf(piece.bid);
        // A piece with no suit still gets its costs on the second page, since 0 is below 2,
        // although the button there stays disabled until it has the first kind.
        if (!isGoodEnough(piece, info) || kindOf(piece) >= kind_) return {};
        return Reward::list(EquipConfig::getEquipSuitCost(suitOf(info), info.type)[kind_ == kPerfect ? "fixItems" : "costItems"]);
    }

    void forge() {
        const BagItem* piece = wornAt(pos_);
        if (!piece) return;
        const ItemInfoVo& info = ItemConfig::infoOf(piece->bid);
        const std::vector<Reward> costs = costsOf(*piece);
        // The first material that is short decides what is offered. An empty list has none missing
        // and would go straight to the request, which the disabled button prevents.
        const auto missing = std::ranges::find_if_not(costs, [](const Price& cost) { return cost.isHeld(); });
        if (missing == costs.end()) return ask_([&] { EquipController::getInstance().c11360(piece->id, kind_, suitOf(info)); });
        // For the first group, a missing material that isn't orange can be bought at once. An
        // orange one, and whatever the second group lacks, opens its tip instead.
        if (info.type < kNecklace && ItemConfig::infoOf(missing->bid).quality != kOrange)
            ShopController::getInstance().quickBuy({{kStones, ShopController::GeneralGoods}});
        else ItemTips{.bid = missing->bid, .uiId = kUi}.show();
    }

    const int kind_;
    const std::unique_ptr<Node> step_;
    GroupList<SuitGroup>& groups_;
    std::vector<SuitGroup> listed_;
    ForgeLights lights_{*this, {"ImageXiaoHao1", "ImageXiaoHao2", "ImageXiaoHao3"}, "ImageXuanZhong"};
    // The chosen place, or -1 before the first choice. It is kept as a place so that show()
    // follows a piece being replaced there.
    int pos_ = -1;
    const AskOnce ask_{*this};
};

WINDOW("strengthen.EquipSuit", EquipSuit)
