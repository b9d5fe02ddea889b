// Strengthening: copper makes a worn piece better step by step, one at a time or one after the other.
#include "controls/AttrLines.h"
#include "controls/AutoRun.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "controls/LevelBar.h"
#include "controls/Price.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "equip.pb.h"
#include "gui/strengthen/ForgePage.h"

namespace {

constexpr int kCopper = 5, kRisen = 9135;
constexpr double kPause = 0.2;  // between two steps, to watch and to stop

}  // namespace

// Sends one step at a time and judges it by comparing the piece with asked_, the copy made before
// the request. A tap on ButtonQiangHua runs strengthen() once; auto_ runs the same method again
// and again. followStep() handles the answer in both cases, and tells auto_ whether to go on or
// stop.
class EquipStrengthen final : public ForgePage {
public:
    explicit EquipStrengthen(const Args& args)
        : ForgePage("QiangHuaXiTong.QiangHua", {.piece = "ImageZhuangBeiYou", .materials = {"ImageXiaoHao"}}, placeOf(args)) {
        // Copper is a currency code here, while the icon wants an item, so the code is mapped to
        // the item that stands for it.
        ItemIcon::in(getControl("ImageXiaoHao"), GameConfig::MoneyCodeMap(kCopper).itemBid).setItemTipEx(kUi);
        setControlTouch("ButtonQiangHua", &EquipStrengthen::strengthen);
        setControlTouch("ButtonZiDong", [this] { auto_.toggle(); });
        on(EVENT_SET_AUTO_STRENGTHEN, [this] { auto_.stop(); });
        on([this](const msg::s11301&) { followStep(); });
    }

private:
    bool isDue(const Place& at) const override { return EquipController::checkStrengthen(*at.piece); }
    Place first(const std::vector<Place>& places) const override { return firstDue(places); }

    void showRow(Node& row, const Place& at) override {
        ForgePage::showRow(row, at);
        setText(row, "TextDengJi", fmt::format("强化上限 +{}", mostOf(*at.piece)));
    }

    void show(const Place& at) override {
        // A run belongs to the place where it began, so choosing another ends it. This comes
        // before the test for a piece, so it also holds when the new place is empty.
        if (std::exchange(shown_, at.pos) != at.pos) auto_.stop();
        getControl("PanelYouBian").setVisible(at.piece);
        if (!at.piece) return;
        const int lev = at.piece->strengthen_level;
        const bool isMax = EquipController::isStrengthenMax(*at.piece);
        // At the limit the row for lev + 1 is not used: the attributes get an empty Value instead,
        // and the controls about the next level are hidden.
        const Value &row = rowOf(*at.piece, lev), &next = rowOf(*at.piece, lev + 1);
        showItemName(getControl<Label>("TextMing"), at.piece->bid);
        setText("TextDengJi1", fmt::format("+{}", lev));
        setText("TextDengJi2", fmt::format("+{}", lev + 1));
        setText("TextShangXian", fmt::format("上限 +{}", mostOf(*at.piece)));
        level_.show({.of = at.piece->id, .lev = lev, .exp = at.piece->strengthen_exp});
        AttrLines::show(getControl("ColumnShuXing"), row["attr"], isMax ? Value() : next["attr"]);
        showPrice(getControl("JiaGe"), kCopper, row["coin"].toInt64());
        for (const char* below : {"TextDengJi2", "ImageJianTou", "PanelQiangHua"}) getControl(below).setVisible(!isMax);
        getControl("ColumnMan").setVisible(isMax);
    }

    // The limit depends on the stage of the item, while the rows of the levels depend on its type.
    static int mostOf(const BagItem& piece) { return EquipConfig::getEquipStrengthenMaxLev(ItemConfig::infoOf(piece.bid).itemStage); }
    static const Value& rowOf(const BagItem& piece, int lev) {
        return EquipConfig::getEquipStrengthenData(ItemConfig::infoOf(piece.bid).type, lev);
    }
    // At the limit the need is 0, as there is no further level to fill the bar for.
    static int64_t needOf(const BagItem& piece, int lev) { return lev < mostOf(piece) ? rowOf(piece, lev)["expMax"].toInt64() : 0; }

    void strengthen() {
        const Place at = chosen();
        if (!at.piece) return;
        // With too little copper the tips on where to get it appear, nothing is sent, and a run
        // ends here since no answer would come to end it.
        if (GM::showItemSourceTips({{kCopper, rowOf(*at.piece, at.piece->strengthen_level)["coin"].toInt64()}})) return auto_.stop();
        // The copy is made before the request goes out; followStep() could not tell a gain without
        // it.
        EquipController::getInstance().c11301((asked_ = *at.piece).id);
    }

    // The answer says nothing of success: the piece does. So the run ends with the first step that has brought nothing.
    void followStep() {
        const Place at = chosen();
        // If another piece was put on meanwhile, the levels cannot be compared: isSame is false
        // and the run stops.
        const bool isSame = at.piece && at.piece->id == asked_.id, hasRisen = isSame && at.piece->strengthen_level > asked_.strengthen_level;
        if (hasRisen) succeed(kRisen);
        // From level 3 with 40 experience, 60 at level 3 goes on, and so does level 4 unless that
        // is the limit. Experience is compared only without a rise, because it may be lower after
        // one. Level 3 with 40 again stops.
        const bool goesOn = hasRisen ? !EquipController::isStrengthenMax(*at.piece)
                                     : isSame && at.piece->strengthen_exp > asked_.strengthen_exp;
        goesOn ? auto_.answered() : auto_.stop();
        // The present state becomes the measure for the next answer, so one gain is not counted
        // twice.
        if (isSame) asked_ = *at.piece;
    }

    int shown_ = -1;
    BagItem asked_;  // as it was before the step that is answered next
    // Uses the chosen piece without a test; show() hands the bar a level only after it has found a
    // piece.
    LevelBar level_{*this, {.need = [this](int lev) { return needOf(*chosen().piece, lev); }, .bar = "LoadingBarJinDu", .text = ""}};
    // With waits set, the run depends on followStep() to call answered() or stop() for a step. An
    // answer that did neither would leave it hanging.
    AutoRun auto_{*this,
        {.step = [this] { strengthen(); },
            .pause = kPause,
            .changed = [this](bool isOn) { getControl<Button>("ButtonZiDong").setTitle(Language::get("strengthen", isOn ? 27 : 26)); },
            .waits = true}};
};

WINDOW("strengthen.EquipStrengthen", EquipStrengthen)
