// Raises a worn ornament to its next stage: as it is, and as it will be.
#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "controls/ItemPrice.h"
#include "core/config/DecorationConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/items/DecorationController.h"
#include "decoration.pb.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

namespace {

constexpr int kUi = 585, kStrengthen = 584, kGather = 9136, kBurst = 9113;

// The ornament as it will be: legendary attributes grow with it, its strengthening stays.
BagItem nextOf(BagItem item) {
    // The row of the present stage is read before bid changes: position and quality are taken from
    // it, and only the stage goes up. An ornament at position 2, stage 3, quality 4 becomes the
    // one at position 2, stage 4, quality 4.
    const Value& row = DecorationConfig::getDataByBid(item.bid);
    ++item.stage;
    item.bid = DecorationConfig::getDataByPosAndStage(row["pos"].toInt(), item.stage, row["qly"].toInt())["id"].toInt();
    // These scores belong to the old stage and would be wrong for the new one.
    item.eqm_bscore = item.total_score = 0;
    std::vector<int> ids;
    // An attribute for which no id is found at the new stage, which gives 0, is left out of the
    // preview.
    for (const int id : item.chuanqi_ids)
        if (const int next = DecorationConfig::getNextStageBestId(DecorationConfig::getBestDataById(id)["index"].toInt(), item.stage))
            ids.push_back(next);
    item.chuanqi_ids = ids;
    return item;
}

}  // namespace

// The window remembers just the place, pos_, and looks up the ornament there whenever it needs it,
// so it shows the new one after a stage-up. The button sends c13953, the answer s13953 plays the
// effect, and the red tips event redraws the panels.
class DecorationStageUp final : public UIer {
public:
    // The worn ornament, or nothing: one that can be raised now.
    explicit DecorationStageUp(const Args& args) : UIer("PeiShi.ShengJieJieMian") {
        // Without an ornament in the arguments pos_ stays 0, which tells show() to look for one.
        if (const auto* item = args.find<BagItem>(1)) pos_ = item->pos;
        setControlTouch("Button_ZiDong", [this] {
            if (worn()) ask_([this] { ornaments_.c13953(pos_, DecorationController::StageUp); });
        });
        setControlTouch("Button_QiangHua", [this] {
            // A strengthening window that is already open is not loaded a second time; this one
            // just closes and leaves it to view. The ornament is passed along so that the other
            // window opens at its place.
            if (!UIManager::getRunningUILayer("bagnew.DecorationStrength") && worn()) UIManager::loadUILayer(kStrengthen, Tag{}, *worn());
            close();
        });
        on([this](const msg::s13953& d) {
            // The same message answers strengthening too. Without this check an answer meant for
            // the strengthening window would release ask_ and play the effect here.
            if (!ornaments_.isAnswerTo(DecorationController::StageUp)) return;
            ask_.answered();
            if (d.code() == 1) celebrate();
        });
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == DecorationController::kRed) show();
        });
        show();
    }

private:
    const BagItem* worn() const { return ornaments_.getWearDataByPos(pos_); }

    void show() {
        // The search runs only while no place is known, and goes through the whole list: if
        // several ornaments can be raised, the last one is taken. Once found, the place is kept,
        // even when its ornament can't be raised any more.
        if (!pos_)
            for (const auto& [pos, item] : ornaments_.wearList)
                if (ornaments_.checkStageUp(item)) pos_ = pos;
        const BagItem* item = worn();
        // A worn ornament is in one of three states: at the top stage, ready to be raised, or
        // still short of strengthening. They exclude each other, and the controls below are
        // switched by them, so the cost row and the hint to strengthen don't show together.
        const bool isTop = item && ornaments_.isStageMax(*item), isReady = item && !isTop && ornaments_.isStrengthMax(*item);
        getControl("Panel_Zuo").setVisible(item);
        getControl("Text_Kong").setVisible(!item);
        for (const char* control : {"Panel_You", "Image_JianTou"}) getControl(control).setVisible(item && !isTop);
        for (const char* control : {"Row_CaiLiao", "Button_ZiDong"}) getControl(control).setVisible(isReady);
        getControl("Column_QiangHua").setVisible(item && !isTop && !isReady);
        getControl("Text_StageMax").setVisible(isTop);
        if (!item) return;
        showStage(getControl("Panel_Zuo"), *item);
        // Must come before nextOf, since the top stage has no next one to look up.
        if (isTop) return;
        showStage(getControl("Panel_You"), nextOf(*item));
        const auto cost = DecorationConfig::getStageUpCost(item->stage);
        ItemPrice::in(getControl("Image_Cost"), {.bid = cost.bid, .num = cost.num}, kUi);
        GM::updateRedPoint(&getControl("Button_ZiDong"), ornaments_.checkStageUp(*item));
        setText("Text_XuQiangHua", fill(Language::get("decoration", 3), DecorationConfig::getStageMaxLev(item->stage)));
    }

    void showStage(Node& panel, const BagItem& item) {
        const Value& row = DecorationConfig::getDataByBid(item.bid);
        ItemIcon::in(getControl(panel, "Image_Icon"), item).setItemTipEx(0, item);
        showItemName(getControl<Label>(panel, "Text_Ming"), item.bid);
        setText(panel, "Text_PinFen", std::to_string(DecorationController::getBaseScore(item)));
        setText(
            panel, "Text_JieShuBuWei", fill(Language::get("itemtips", 1), numToChar(item.stage)) + GameConfig::DecorationPosName(item.pos));

        auto base = AttrLines::of(row["attr"]);
        // What strengthening adds is matched to the base lines by name and written beside them. A
        // base of 100 with 20 added keeps 100 as its value and gets the 20 as its next text. An
        // added attribute without a base line is not shown.
        if (item.strengthen_level)  // with what strengthening adds
            for (const auto& more : AttrLines::of(DecorationConfig::getLevData(item.pos, item.strengthen_level)["attr"]))
                for (auto& line : base)
                    if (line.name == more.name) line.next = ::fill(Language::get("itemtips", 14), more.value);
        AttrLines::show(getControl(panel, "ListView_JiChuShuXing"), base);

        std::vector<int> ids = item.chuanqi_ids;
        const auto qualityOf = [](int id) { return DecorationConfig::getBestDataById(id)["attr_type"].toInt(); };
        // Higher attr_type first, equal ones in their old order: types 3, 5, 3 become 5, 3, 3.
        std::ranges::stable_sort(ids, std::greater(), qualityOf);
        Node& best = getControl(panel, "ListView_JiPinShuXing");
        // The panel is drawn again at each show(), so the old labels have to go first or they
        // would pile up.
        best.removeChildren();
        for (const int id : ids)
            for (const auto& line : AttrLines::of(DecorationConfig::getBestDataById(id)["attr"]))
                best.make<Label>(::fill(Language::get("itemtips", 6), line.name, line.value), 20, GameConfig::ColorMap::item(qualityOf(id)));
        getControl(panel, "Text_Word_JiPin").setVisible(!ids.empty());
    }

    // Light gathers at the ornament, bursts where the next stage is, and the word springs from there.
    void celebrate() {
        // Plays an effect on the middle of a panel's icon. The point is converted into the space
        // of Panel_Effect, which holds the effect, and returned so that something else can be put
        // there.
        const auto play = [this](const char* panel, int effect, std::function<void()> then) {
            Node &host = getControl("Panel_Effect"), &icon = getControl(getControl(panel), "Image_Icon");
            auto* animator = host.make<FrameAnimator>(effect);
            animator->setPosition(icon.convert({icon.size().width / 2, icon.size().height / 2}, host));
            animator->play({.removeSelf = true, .onComplete = std::move(then)});
            return animator->position();
        };
        // play is captured by value because celebrate() has long returned when the first effect
        // ends and calls this.
        play("Panel_Zuo", kGather, [this, play] {
            const Vec2 at = play("Panel_You", kBurst, {});
            auto* word = getControl("Panel_Effect").make<Image>("UIImages/word_peishi_shengjiechenggong.png");
            word->setPosition(at);
            word->setScale(0);
            // The word grows from nothing to 1.2 times its size in 0.2 seconds, shooting a little
            // beyond it on the way, stands for 0.5 seconds and removes itself.
            word->run(Act::sequence(Act::ease(Act::scaleTo(0.2, 1.2f), Ease::BackOut), Act::delay(0.5), Act::remove()));
        });
    }

    DecorationController& ornaments_ = DecorationController::getInstance();
    int pos_ = 0;
    const AskOnce ask_{*this};
};

WINDOW("bagnew.DecorationStageUp", DecorationStageUp)
