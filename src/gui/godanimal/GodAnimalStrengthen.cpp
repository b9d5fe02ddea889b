// Strengthens what the helping god animals wear with other equipment and materials of their bag.
#include <ranges>

#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/DropMenu.h"
#include "core/config/GameConfig.h"
#include "core/config/GodAnimalConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"
#include "godanimal.pb.h"
#include "gui/godanimal/AnimalFigure.h"

namespace {

constexpr size_t kCells = 18, kMostCells = 200, kMoreLines = 4;
constexpr int kAskDouble = 44503, kTips = 454;

const Value& levelOf(const BagItem& piece, int lev) { return GodAnimalConfig::getAnimalEquipLevData(piece.bid, lev); }
int mostOf(const BagItem& piece) { return GodAnimalConfig::getAnimalEquipMaxLev(piece.bid); }

}  // namespace

// Three choices drive the window: chosen_ is the piece to raise, kind_ filters the materials, and
// selected_ holds what will be used up. A change of materials runs through dropExcess() and
// showCells() and ends in showLevel(), which previews the result. strengthen() only sends the
// request; the new state arrives through the events.
class GodAnimalStrengthen final : public UIer {
public:
    GodAnimalStrengthen() : UIer("ShenShouXiTong.ShenShouQiangHua") {
        std::vector<DropMenu::Choice> kinds;
        // Needs the kinds to be consecutive numbers, as the text of each is found at its number
        // plus 6.
        for (int kind = GodAnimalController::All; kind <= GodAnimalController::UpToOrange; ++kind)
            kinds.push_back({kind, Language::get("animal", kind + 6)});
        kinds_.show(std::move(kinds));
        getControl<CheckBox>("CheckBox_Quan").onChange([this](bool isAll) { selectAll(isAll); });
        getControl<CheckBox>("CheckBox_Shuang").onChange([this](bool) { showLevel(); });
        setControlTouch("Button_QiangHua", &GodAnimalStrengthen::strengthen);
        on(EVENT_GODANIMAL_BAG_UPDATE, [this] { showMaterials(); });
        on(EVENT_GODANIMAL_STRENGTHEN_UPDATE, [this] { showEquips(), showMaterials(); });
        on([this](const msg::s13913&) { showEquips(), showMaterials(); });
        on([this](const msg::s13918& d) {
            ask_.answered();
            // After a failure the selection stays, so the player can try again. After success the
            // materials are spent, and box and selection are both cleared.
            if (d.code() != 1) return;
            getControl<CheckBox>("CheckBox_Quan").setChecked(false);
            selectAll(false);
        });
        shownAgain();
    }
    void shownAgain() override {
        // With 0 no piece matches, so showEquips() takes the first one.
        chosen_ = 0;
        showEquips();
        showMaterials();
    }

private:
    // --- What is worn

    const BagItem* chosen() const {
        // The pointer leads into equips_ and goes stale when showEquips() assigns that list anew;
        // fetch it again instead of keeping it.
        const auto worn = std::ranges::find(equips_, chosen_, [](const auto& one) { return one.item.id; });
        return worn == equips_.end() ? nullptr : &worn->item;
    }

    void showEquips() {
        equips_ = GodAnimalController::getInstance().getHelpAnimalEquips();
        // The choice survives an update if the piece is still worn, for instance after it gained a
        // level. If it is gone, the first piece follows, or 0 if there is none.
        if (!chosen()) chosen_ = equips_.empty() ? 0 : equips_.front().item.id;
        getControl<ListView>("ListView_Zuo").fill(*row_, equips_, [this](Node& row, const GodAnimalController::Worn& worn) {
            const Value& kind = GodAnimalConfig::getAnimalEquipData(worn.item.bid);
            auto& name = getControl<Label>(row, "Text_Ming");
            name.setText(kind["name"].text() + (worn.item.lev ? fmt::format("+{}", worn.item.lev) : ""));
            name.setTextColor(GameConfig::ColorMap::item(kind["qua"].toInt()));
            ItemIcon::in(getControl(row, "Image_ZhuangBei5"), worn.item.bid, {.EquipStar = worn.item.star}).setTouchable(false);
            auto& button = getControl<Button>(row, "Button_DiBan");
            button.setSelected(worn.item.id == chosen_);
            // A tap redraws the list to move the mark. The id is copied, as the reference to the
            // row's data would not outlast the filling.
            setControlTouch(button, [this, id = worn.item.id] { chosen_ = id, showEquips(); });
        });
        getControl("TextKong").setVisible(equips_.empty());
        for (const char* control : {"Text_DangQianJi", "Image_JianTou", "Text_XiaYiJi"}) getControl(control).setVisible(!equips_.empty());
        getControl<Button>("Button_QiangHua").setEnabled(!equips_.empty());
        showLevel();
    }

    // --- Materials

    bool isDoubled(const BagItem& item) { return !item.lev && getControl<CheckBox>("CheckBox_Shuang").isChecked(); }
    // Only a piece of level 0 is doubled. With the box ticked, one worth 50 at level 0 gives 100,
    // while one already at level 3 gives its plain value.
    int64_t profOf(const BagItem& item) { return GodAnimalConfig::getAnimalEquipProf(item.bid, item.lev) * (isDoubled(item) ? 2 : 1); }

    struct Gain {
        int64_t prof = 0, gold = 0;
    };
    Gain gain() {
        Gain sum;
        for (const auto& [id, item] : selected_) {
            sum.prof += profOf(item);
            // Gold is asked only for what is doubled, so without the tick the sum stays 0.
            if (isDoubled(item)) sum.gold += GodAnimalConfig::getAnimalEquipData(item.bid)["break_gold"].toInt64();
        }
        return sum;
    }
    // What the chosen piece lacks to the highest level.
    int64_t need() const {
        const BagItem* piece = chosen();
        // Without a piece there is no limit: the huge number keeps dropExcess() from dropping
        // things.
        if (!piece) return std::numeric_limits<int64_t>::max();
        const auto total = [&](int lev) { return levelOf(*piece, lev)["base_prof"].toInt64(); };
        // base_prof is taken as the total up to a level. With 1000 at the highest level, 100 at
        // the present one and 30 already gained, 870 are lacking. At the highest level it is 0, so
        // select() adds nothing more.
        return piece->lev >= mostOf(*piece) ? 0 : total(mostOf(*piece)) - total(piece->lev) - piece->prof;
    }

    void showMaterials() {
        materials_ = GodAnimalController::getInstance().getBagData(kind_);
        // Materials that have left the bag must go from the selection before gain() counts them.
        // Those of another kind stay selected, though they aren't on show.
        std::erase_if(selected_, [](const auto& one) { return !GodAnimalController::getInstance().animalBag.contains(one.first); });
        dropExcess();
        showCells();
    }
    // What is more than it lacks goes back, the best ones first.
    void dropExcess() {
        int64_t spare = gain().prof - need();
        // Takes an item back only if the rest still covers the need. Lacking 100 with 20, 50 and
        // 90 selected, 60 are spare: 90 is too much to drop, 50 goes and leaves 10 spare, 20
        // stays, so 110 remain. The size test comes before erase(), which would otherwise remove
        // the item first. Only the kind on show is gone through.
        for (const BagItem& item : materials_ | std::views::reverse)
            if (const int64_t prof = profOf(item); prof <= spare && selected_.erase(item.id)) spare -= prof;
    }
    void showCells() {
        std::vector<BagItem> items = materials_;
        items.resize(std::clamp(items.size(), kCells, kMostCells));
        cells_.fill(std::move(items), [this](Node& cell, const BagItem& item) {
            ItemIcon* icon = AnimalFigure::showPiece(cell, item.id ? &item : nullptr);
            if (!icon) return;
            icon->setHL(selected_.contains(item.id));
            // The item is copied, because the list it comes from was moved into the fill and may
            // change before the tap.
            icon->setCallBack([this, item] { select(item); });
        });
        showLevel();
    }

    void select(const BagItem& item) {
        // A tap on a selected item removes it. Another is added only while something is lacking,
        // so the last one may go beyond the need, but none follows it.
        if (!selected_.erase(item.id) && gain().prof < need()) selected_[item.id] = item;
        showCells();
    }
    void selectAll(bool isAll) {
        // Also forgets what was selected under other kinds. With the box ticked, everything on
        // show is taken and dropExcess() gives back what isn't needed.
        selected_.clear();
        if (isAll)
            for (const BagItem& item : materials_) selected_[item.id] = item;
        dropExcess();
        showCells();
    }

    // --- What they bring

    int nextLevel(const BagItem& piece, int64_t prof) const {
        int lev = piece.lev;
        if (lev >= mostOf(piece)) return lev;
        // Each level's "prof" is paid in turn. Say the piece is at level 2 with 30, level 2 costs
        // 100 and level 3 costs 200: adding 150 makes 180, which pays 100 and leaves 80, so the
        // result is 3.
        for (prof += piece.prof; lev < mostOf(piece) && prof >= levelOf(piece, lev)["prof"].toInt64(); ++lev)
            prof -= levelOf(piece, lev)["prof"].toInt64();
        // Shows at least the next level, also when the materials don't reach it. The highest level
        // returned above, so this can't go past it.
        return std::max(lev, piece.lev + 1);
    }

    void showLevel() {
        const BagItem* piece = chosen();
        const Gain sum = gain();
        Node& slot = getControl("Image_QiangHuaKuang");
        getControl("Row_JiaGe").setVisible(piece && sum.gold > 0);
        setText("TextGold", std::to_string(sum.gold));
        // Leaves early, since the code below reads the piece. Slot and attributes are emptied, or
        // they would still show the former piece.
        if (!piece) {
            slot.removeChildren();
            getControl<ListView>("ListView_attr").clear();
            return showBar("0/0", 0);
        }
        ItemIcon::in(slot, piece->bid, {.EquipStar = piece->star}).setItemTipEx(kTips, *piece);
        const int next = nextLevel(*piece, sum.prof);
        const Value& row = levelOf(*piece, piece->lev);
        const int64_t need = row["prof"].toInt64();
        setText("Text_DangQianJi", fmt::format("+{}", piece->lev));
        setText("Text_XiaYiJi", fmt::format("+{}", next));
        if (piece->lev >= mostOf(*piece)) showBar("MAX", 100);
        else
            showBar(fmt::format("{}{}/{}", piece->prof, sum.prof ? fmt::format("<font color='#5AE2A6'>+{}</font>", sum.prof) : "", need),
                need ? 100 * static_cast<float>(piece->prof + sum.prof) / static_cast<float>(need) : 0);
        showAttributes(*piece, next);
    }
    void showBar(std::string_view text, float percent) {
        getControl<RichText>("Text_ShenLi").setText(text);
        getControl<ProgressBar>("Bar_ShenLi").setPercent(std::min(percent, 100.f));
    }

    // Only those that the piece has by itself.
    void showAttributes(const BagItem& piece, int next) {
        std::map<int, double> now, then;
        for (const Value& attr : GodAnimalConfig::getAnimalEquipData(piece.bid)["attr"].items())
            now[AttrLines::codeOf(attr)] = AttrLines::valueOf(attr);
        then = now;
        // Adds the row of the present level to one map and that of the next to the other. With 50
        // of its own, 10 at level 2 and 15 at level 3, the lines compare 60 with 65. Just one row
        // is read per map, so attr_imp has to hold the whole addition up to its level.
        for (auto [sums, lev] : {std::pair(&now, piece.lev), {&then, next}})
            for (const Value& attr : levelOf(piece, lev)["attr_imp"].items())
                if (const auto sum = sums->find(AttrLines::codeOf(attr)); sum != sums->end()) sum->second += AttrLines::valueOf(attr);
        AttrLines::show(getControl("ListView_attr"), AttrLines::gains(AttrLines::listOf(now), AttrLines::listOf(then)));
    }

    void strengthen() {
        if (selected_.empty() || !chosen_) return;
        std::vector<int64_t> ids;
        for (const auto& [id, item] : selected_) ids.push_back(id);
        const bool isDouble = getControl<CheckBox>("CheckBox_Shuang").isChecked();
        // Copies of the piece, the materials and the tick, since the question below may be
        // answered after the selection has changed. What is sent is then what the dialog named.
        // ask_ is copied too, so the callback doesn't need the window.
        const auto send = [ask = ask_, id = chosen_, ids, isDouble] {
            ask([&] { GodAnimalController::getInstance().c13918(id, ids, isDouble); });
        };
        if (!isDouble) return send();
        const Gain sum = gain();
        SysDialogNewBox::show({.msgId = kAskDouble, .params = {std::to_string(sum.gold), std::to_string(sum.prof)}, .callback = send});
    }

    // choice_ must be declared before kinds_, which is given *choice_ when it is built.
    const std::unique_ptr<Node> row_ = takeRow("Panel_cell"), choice_ = takeRow("ButtonCall");
    std::vector<GodAnimalController::Worn> equips_;
    int64_t chosen_ = 0;  // the piece; 0: there is none
    int kind_ = GodAnimalController::All;
    std::vector<BagItem> materials_;  // of that kind
    std::map<int64_t, BagItem> selected_;  // also of other kinds
    DropMenu kinds_{*this, layout(), {"Image_DiBan", "Text_CaiLiao", "Button_CaiLiao", "Image_CaiLiao", "ListView_CaiLiao", ""}, *choice_,
        [this](int kind) {
            kind_ = kind;
            // The tick no longer fits once another kind is on show. What was selected stays, so
            // materials of several kinds can be combined.
            getControl<CheckBox>("CheckBox_Quan").setChecked(false);
            showMaterials();
        }};
    CellList cells_{getControl<ListView>("ListView_BeiBao"), takeRow("Panel_BeiBao"), kMoreLines};
    const AskOnce ask_{*this};
};

WINDOW("godanimal.GodAnimalStrengthen", GodAnimalStrengthen)
