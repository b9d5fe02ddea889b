// Takes runes apart, into the essence that raises others and the stones that composing costs.
#include <algorithm>
#include <map>
#include <set>

#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/RuneIcon.h"
#include "controls/SparkFlight.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/Language.h"
#include "ctrl/items/RuneController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "rune.pb.h"

// Holds the choice of runes as ids in selected_ and draws the list and the expected gain from it.
// refresh() makes the choice anew from the ticked qualities, while showBag() and show() leave it
// as it is. resolve() sends the chosen ids as c12316, after a question if some are valuable.
// Success in s12316 starts the burst, then refresh() brings in the new bag, the sparks fly, and
// resolved() ends the run; isResolving_ guards that whole stretch.
class RuneResolve final : public UIer {
public:
    RuneResolve() : UIer("FuWenXiTong.FuWenFenJie") {
        for (int quality = 0; quality < kBoxes; ++quality) {
            auto& box = getControl<CheckBox>(fmt::format("CheckBox_{}", quality));
            // Set before the handler is attached, so the first state does not go through tick().
            // Qualities 0 and 1 start ticked.
            box.setChecked(ticked_.contains(quality));
            box.onChange([this, quality](bool isTicked) { tick(quality, isTicked); });
            getControl<Label>(fmt::format("Text_{}", quality)).setTextColor(GameConfig::ColorMap::item(quality));
        }
        setControlTouch("Button_FenJie", &RuneResolve::resolve);
        on([this](const msg::s12316& d) {
            ask_.answered();
            // The answer is noted in any case, but the effect needs success, type 0 and no effect
            // that is still running.
            if (d.code() && !d.type() && !isResolving_) playResolveEffect();
        });
        on(EVENT_RUNE_ATTR_UPDATE, &RuneResolve::showBag);  // after a lost connection: the choice stays
        auto* light = getControl("Panel_Effect").make<FrameAnimator>(kCircle);
        light->setScale(0.7f);
        light->play();
        refresh();
    }
    // Runes picked by hand are forgotten here: the choice goes back to what the ticks give.
    void shownAgain() override { refresh(); }

private:
    static constexpr int kBoxes = 4, kCircle = 9178, kBurst = 9179, kAskValuable = 13101, kPrecious = 3;

    // --- The selection
    void select(int quality) {  // what nobody wears comes along with any
        // For quality 1 this takes all runes of quality 1, and an unwearable one of quality 3 too.
        // Being a set, selected_ doesn't mind a rune that several ticks bring in.
        for (const Rune& rune : runes_.runeBagList)
            if (rune.qly == quality || !RuneConfig::isWearable(rune.type)) selected_.insert(rune.id);
    }
    // Unticking removes the runes of that very quality, those tapped by hand included. The rest of
    // the choice stays.
    void tick(int quality, bool isTicked) {
        if (isTicked) ticked_.insert(quality), select(quality);
        else {
            ticked_.erase(quality);
            for (const Rune& rune : runes_.runeBagList)
                if (rune.qly == quality) selected_.erase(rune.id);
        }
        show();
    }
    // Goes through the bag and not through selected_, so ids of runes that have left the bag drop
    // out of the totals and of the request.
    std::vector<Rune> selected() const {
        std::vector<Rune> runes;
        std::ranges::copy_if(
            runes_.runeBagList, std::back_inserter(runes), [this](const Rune& rune) { return selected_.contains(rune.id); });
        return runes;
    }

    void refresh() {
        selected_.clear();
        for (const int quality : ticked_) select(quality);
        getControl<ListView>("ListView_CangKu").jumpToPercent(0);
        showBag();
    }
    void showBag() {
        const RoleAssetsVo& assets = RoleController::getInstance().roleAssetsVo;
        setText("Text_YiYou", std::to_string(assets.rune_exp));
        setText("Text_You_RongHeShi", std::to_string(assets.rune_compose_st));
        runes_.sortRuneBagList();
        show();
    }

    void show() {
        // A rune gives the exp of its row plus what it has gathered itself: 100 and 40 make 140.
        // The stones go by type and quality, as the id is built without the level.
        int64_t essence = 0, stones = 0;
        for (const Rune& rune : selected()) {
            essence += rune.conf()["exp"].toInt64() + rune.exp;
            stones += RuneConfig::getRuneComposeDataById(RuneConfig::getRuneId(rune.type, rune.qly))["compose_stone"].toInt64();
        }
        setText("Text_ZengJiaShu", fmt::format("+{}", essence));
        setText("Text_Jia_RongHeShi", fmt::format("+{}", stones));
        // During the effect the bag may already be empty while the sparks still fly; resolved()
        // sets this text afterwards.
        if (!isResolving_) getControl("Text_Wu").setVisible(runes_.runeBagList.empty());
        cells_.fill(runes_.runeBagList, [this](Node& cell, const Rune& rune) { showCell(cell, rune); });
    }

    void showCell(Node& cell, const Rune& rune) {
        RuneIcon::in(getControl(cell, "Panel_FuWen"), rune.runeId());
        getControl(cell, "Image_XuanZhong").setVisible(selected_.contains(rune.id));
        std::vector<AttrLines::Line> lines = AttrLines::of(rune.conf()["attr"]);
        // One line replaces the attributes, so the second text of the cell is hidden below.
        if (!RuneConfig::isWearable(rune.type)) lines = {{Language::get("rune", 28), rune.conf()["exp"].toText(), ""}};
        for (size_t i = 0; i < 2; ++i) {
            auto& text = getControl<RichText>(cell, i ? "Text_ShuXing2" : "Text_ShuXing1");
            text.setVisible(i < lines.size());
            if (i < lines.size())
                text.setText(fill("<font color='#D2F2FF'>%s</font><font color='#5AE2A6'>+%s</font>", lines[i].name, lines[i].value));
        }
        // A tap toggles: erase() gives 0 when the id was not chosen, and then it is added. The id
        // is copied into the handler, which so needs no reference to the rune.
        setControlTouch(cell, [this, id = rune.id] {
            if (!selected_.erase(id)) selected_.insert(id);
            show();
        });
    }

    // --- Taking them apart
    void resolve() {
        if (isResolving_) return;
        if (runes_.runeBagList.empty()) return Message::showMsg(Language::get("rune", 3));
        const std::vector<Rune> chosen = selected();
        if (chosen.empty()) return Message::showMsg(Language::get("rune", 4));
        std::vector<int64_t> ids;
        for (const Rune& rune : chosen) ids.push_back(rune.id);
        // Owns copies of the ids and of ask_ and does not capture this, so the dialog sends what
        // was chosen at the tap, even if the choice has changed since.
        const auto send = [ask = ask_, ids] { ask([ids] { RuneController::getInstance().c12316(ids); }); };
        // Asks for a wearable rune of quality 3 and up, or of a level above 1: quality 2 at level
        // 1 goes at once, at level 2 it asks. Unwearable ones don't count here.
        if (std::ranges::any_of(
                chosen, [](const Rune& rune) { return RuneConfig::isWearable(rune.type) && (rune.qly >= kPrecious || rune.lev > 1); }))
            SysDialogNewBox::show({.msgId = kAskValuable, .callback = send, .selected = true});
        else send();
    }

    // A burst on each of them; then sparks fly into the circle, while the new bag shows.
    void playResolveEffect() {
        constexpr double kBurstTime = .3;
        isResolving_ = true;
        // The list holds lines, and the lines hold the cells. Hidden cells are passed over; the
        // selection mark tells which ones burst.
        for (const Node* line : getControl<ListView>("ListView_CangKu").items())
            for (const auto& cell : line->children())
                if (cell->isVisible() && getControl(*cell, "Image_XuanZhong").isVisible()) {
                    auto* burst = getControl(*cell, "Panel_FuWen").make<FrameAnimator>(kBurst);
                    burst->bind({});
                    burst->play({.loop = 0, .removeSelf = true});
                }
        // The refresh waits for the burst, because it clears the selection and refills the very
        // cells that the burst plays on.
        after(kBurstTime, [this] {
            refresh();
            sparks_.play([this] { resolved(); });
        });
    }
    void resolved() {
        isResolving_ = false;
        getControl("Text_Wu").setVisible(runes_.runeBagList.empty());
    }

    RuneController& runes_ = RuneController::getInstance();
    // May still hold ids of runes that are gone, until refresh() clears it.
    std::set<int64_t> selected_;
    std::set<int> ticked_{0, 1};  // qualities
    bool isResolving_ = false;
    CellList cells_{getControl<ListView>("ListView_CangKu"), takeRow("Panel_Position")};
    SparkFlight sparks_{layout(), {-362, 78}};  // into the circle
    const AskOnce ask_{*this};
};

WINDOW("rune.RuneResolve", RuneResolve)
