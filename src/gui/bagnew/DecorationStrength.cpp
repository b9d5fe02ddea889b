// Strengthens the places of the worn ornaments with void origin, one step at a time or one after the other.
#include "controls/AttrLines.h"
#include "controls/AutoRun.h"
#include "controls/ItemName.h"
#include "controls/LevelBar.h"
#include "core/config/DecorationConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/role/RoleController.h"
#include "decoration.pb.h"
#include "engine/base/Format.h"
#include "gui/strengthen/ForgePage.h"

namespace {

constexpr int kStageUp = 585, kRisen = 9135;
constexpr double kPause = 0.2;  // between two steps, to watch and to stop

}  // namespace

// ForgePage lists the worn pieces and calls back here for which are due, how a row looks and what
// the chosen one shows. A step, by the button or by auto_, goes through strengthen() to c13953;
// the answer s13953 lets the run go on or stops it, and the red tips event refreshes the page.
class DecorationStrength final : public ForgePage {
public:
    explicit DecorationStrength(const Args& args)
        : ForgePage("PeiShi.QiangHuaJieMian",
              {.piece = "Image_PeiShi", .list = "ListView_LieBiao", .none = "Text_ShuoMing", .row = "Panel_cell"}, placeOf(args)) {
        setControlTouch("Button_QiangHua", &DecorationStrength::strengthen);
        setControlTouch("Button_ZiDong", [this] { auto_.toggle(); });
        setControlTouch("Button_ShengJie", [this] {
            if (const Place at = chosen(); at.piece) UIManager::loadUILayer(kStageUp, Tag{}, *at.piece);
        });
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == DecorationController::kRed) refresh();
        });
        // Stage-ups are answered by the same message and are left out first. Both good codes let
        // an automatic run continue, and a new level also plays its effect; with any other code
        // the run ends, so a refused step is not repeated.
        on([this](const msg::s13953& d) {
            if (!ornaments_.isAnswerTo(DecorationController::Strengthen)) return;
            d.code() == kDone || d.code() == kNewLevel ? auto_.answered() : auto_.stop();
            if (d.code() == kNewLevel) succeed(kRisen);
        });
    }

private:
    enum Code { kDone = 1, kNewLevel };
    // -1 stands for no wish: the window was opened without an ornament.
    static int placeOf(const Args& args) {
        const auto* item = args.find<BagItem>(1);
        return item ? item->pos : -1;
    }

    const BagItem* pieceAt(int pos) const override { return ornaments_.getWearDataByPos(pos); }
    bool isDue(const Place& at) const override { return ornaments_.checkStrengthUp(*at.piece) || ornaments_.checkStageUp(*at.piece); }
    // A place that can be strengthened goes before one that is due only for a stage-up. If place 1
    // can only be raised and place 4 can be strengthened, 4 is taken. Without any to strengthen,
    // the base class decides.
    Place first(const std::vector<Place>& places) const override {
        const auto due = std::ranges::find_if(places, [](const Place& at) { return DecorationController::checkStrengthUp(*at.piece); });
        return due == places.end() ? firstDue(places) : *due;
    }

    void showRow(Node& row, const Place& at) override {
        ForgePage::showRow(row, at);
        // A piece that can't be strengthened keeps its row, but a red note takes the place of its
        // level.
        const bool canStrength = ornaments_.isCanStrength(at.piece->bid);
        setText(row, "Text_JiShu",
            canStrength ? fill(Language::get("rolebag", 5), at.piece->strengthen_level) : Language::get("decoration", 2));
        getControl<Label>(row, "Text_JiShu").setTextColor(canStrength ? GameConfig::WHITE : GameConfig::RED);
    }

    void show(const Place& at) override {
        // Another place ends the automatic run, which would otherwise go on spending on the newly
        // chosen piece. A refresh of the same place, as after each step, leaves the run alone.
        if (std::exchange(shown_, at.pos) != at.pos) auto_.stop();
        // An empty place makes both flags false without touching the null piece. The controls are
        // switched for every case first, and only then do the returns below leave out what can't
        // be filled.
        const bool canStrength = at.piece && ornaments_.isCanStrength(at.piece->bid),
                   isMax = canStrength && ornaments_.isStrengthMax(*at.piece);
        getControl("Panel_You").setVisible(at.piece);
        for (const char* control : {"Column_JinDu", "Image_MuBiao_Bg"}) getControl(control).setVisible(canStrength);
        getControl("Panel_1").setVisible(canStrength && !isMax);
        getControl("Panel_2").setVisible(isMax);
        getControl("Text_PuTong").setVisible(!canStrength);
        getControl("Text_Ming").setVisible(at.piece);
        if (!at.piece) return;
        showItemName(getControl<Label>("Text_Ming"), at.piece->bid);
        if (!canStrength) return;
        const int lev = at.piece->strengthen_level;
        setText("FNT_MuBiao_DengJi", std::to_string(DecorationConfig::getStageMaxLev(at.piece->stage)));
        setText("Test_DengJi1", std::to_string(lev));
        setText("Test_DengJi2", std::to_string(lev + 1));
        const int64_t exp = ornaments_.getExccedExp(*at.piece);
        level_.show({.of = at.piece->id, .lev = lev, .exp = exp});
        // needOf() gives 0 at the stage's highest level, so the text is written by hand: 350 exp
        // left over reads 350/350.
        if (isMax) getControl<ProgressBar>("LoadingBar").setText(fmt::format("{}/{}", exp, exp));  // it is kept for the next stage
        AttrLines::show(getControl("ListViewAttr"), DecorationConfig::getLevData(at.pos, lev)["attr"],
            DecorationConfig::getLevData(at.pos, lev + 1)["attr"]);
        // The cost of one step at this level against what the role holds. With 50 held and a cost
        // of 80 it reads 50/80 in red; exactly 80 is enough and is green.
        const int64_t cost = DecorationConfig::getLevCostData(lev)["each_loss"].toInt64(),
                      held = RoleController::getInstance().roleAssetsVo.void_origin;
        setText("Test_XiaoHao", fmt::format("{}/{}", held, cost));
        getControl<Label>("Test_XiaoHao").setTextColor(held < cost ? GameConfig::RED : GameConfig::GREEN);
    }
    // The exp from this level to the next, or 0 at the highest level of the stage. It reads the
    // chosen piece without a check, so it may be asked only while there is one; show() returns
    // before level_.show for an empty place.
    int64_t needOf(int lev) const {
        return lev < DecorationConfig::getStageMaxLev(chosen().piece->stage)
            ? DecorationConfig::getLevCostData(lev)["next_lev_exp"].toInt64()
            : 0;
    }

    // With no piece nothing is sent and no answer would come, so a run that waits for one has to
    // be stopped here.
    void strengthen() {
        if (const Place at = chosen(); at.piece) ornaments_.c13953(at.pos, DecorationController::Strengthen);
        else auto_.stop();
    }

    DecorationController& ornaments_ = DecorationController::getInstance();
    int shown_ = -1;
    LevelBar level_{*this, {.need = [this](int lev) { return needOf(lev); }, .bar = "LoadingBar", .text = ""}};
    // The run calls strengthen() for each step and waits for its answer, which the s13953 handler
    // reports with answered() or stop(). The button's title follows the run, so it changes as well
    // when the run ends by itself.
    AutoRun auto_{*this,
        {.step = [this] { strengthen(); },
            .pause = kPause,
            .changed = [this](bool isOn) { getControl<Button>("Button_ZiDong").setTitle(Language::get("strengthen", isOn ? 27 : 26)); },
            .waits = true}};
};

WINDOW("bagnew.DecorationStrength", DecorationStrength)
