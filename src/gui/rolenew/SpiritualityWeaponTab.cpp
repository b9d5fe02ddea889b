// The spirit weapons: activates them, raises them by stages, and chooses the one that floats beside the role.
#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/ItemIcon.h"
#include "controls/Tabber.h"
#include "core/config/Hooks.h"
#include "core/config/SoulConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/growth/SpiritController.h"
#include "engine/base/Format.h"
#include "gui/common/SkillCell.h"
#include "weaponsoul.pb.h"

namespace {

// Lists the weapons of the soul table and shows the chosen one with its model, attributes, skills
// and cost. A row's place in the list is its index in the table; choose() turns that into bid_,
// which the three request buttons and show() work with. Requests go out through ask_, and the
// replies s13941, s13943 and s13944 mark them as answered. The redraw is separate: it comes from
// s13940 and from the spirit and bag events, through showAll().
constexpr int kTips = 58, kResolve = 539, kPoints = 23480;  // kPoints: the item that stands for them

}  // namespace

class SpiritualityWeaponTab final : public UIer {
public:
    SpiritualityWeaponTab() : UIer("LingQiXiTong.LingQi"), row_(takeRow<Button>("Button_liebiao")) {
        setControlTouch("Button_fenjie", [] { UIManager::loadUILayer(kResolve); });
        setControlTouch("Button_jinjie", [this] { ask_([this] { spirits_.c13943(bid_); }); });
        setControlTouch("Button_jihuo", [this] { ask_([this] { spirits_.c13941(bid_); }); });
        // The flag is true for a weapon that is not on show and false for the one that is, so the
        // same button puts a weapon on and takes it off.
        setControlTouch("Button_qiehuan", [this] { ask_([this] { spirits_.c13944(bid_, bid_ != spirits_.showBid); }); });

        // The rows must be filled before they can serve as tab buttons, and all of them must be
        // added before focusOn() picks one.
        showRows();
        for (Node* row : list().items()) weapons_.addBtn(*row);
        const auto& all = SoulConfig::getSoulList().items();
        // Opens on the first weapon with a red dot, failing that on the one that is on show, and
        // failing that on the first row.
        auto first = std::ranges::find_if(all, [this](const Value& row) { return spirits_.checkRedpoint(row["bid"].toInt()); });
        if (first == all.end())
            first = std::ranges::find_if(all, [this](const Value& row) { return row["bid"].toInt() == spirits_.showBid; });
        weapons_.focusOn(first == all.end() ? 0 : static_cast<int>(first - all.begin()));

        on([this](const msg::s13940&) { showAll(); });
        on([this](const msg::s13941&) { ask_.answered(); });
        on([this](const msg::s13943&) { ask_.answered(); });
        on([this](const msg::s13944&) { ask_.answered(); });
        const Refresh refresh(*this, [this] { showAll(); });
        for (const auto event :
            {EVENT_SPIRIT_ACTIVATE_UPDATE, EVENT_SPIRIT_CONSUME_UPDATE, EVENT_SPIRIT_UPGRADE_UPDATE, EVENT_SPIRIT_CHANGE_UPDATE})
            on(event, refresh);
        on(EVENT_ROLE_BAG_CHANGE, refresh);
    }

private:
    ListView& list() { return getControl<ListView>("ListView_liebiao"); }
    // 0 means that the weapon is not activated yet; the tests below rely on this.
    int stage() const { return spirits_.checkCurrentSpiritIsActivate(bid_); }

    void showAll() {
        showRows();
        show();
    }

    void showRows() {
        list().fill(*row_, SoulConfig::getSoulList().items(), [this](Node& row, const Value& weapon) {
            const int bid = weapon["bid"].toInt(), stage = spirits_.checkCurrentSpiritIsActivate(bid);
            setText(row, "Text_name", weapon["name"].text());
            ItemIcon::in(getControl(row, "Image_notips"), weapon["itemBid"].toInt());
            getControl(row, "Image_yihuanhua").setVisible(bid == spirits_.showBid);
            // A row shows either its stage or, at stage 0, the text for its state.
            getControl(row, "Text_stage").setVisible(stage > 0);
            setText(row, "Text_stage", ::fill(Language::get("pet", 12), stage));
            getControl(row, "Text_zhuangtai").setVisible(!stage);
            setText(row, "Text_zhuangtai", Language::get("wing", 9));
            GM::updateRedPoint(&row, spirits_.checkRedpoint(bid));
        });
        // The resolve button and the total power belong to no row, but depend on the same data and
        // so are brought up to date here too.
        GM::updateRedPoint(&getControl("Button_fenjie"), spirits_.checkRoleBagHaveConsumeStone());
        setText("BitmapFontLabel_1", std::to_string(spirits_.power));
    }

    void choose(int index) {
        bid_ = SoulConfig::getSoulList().at(static_cast<size_t>(index))["bid"].toInt();
        Node& place = getControl("Panel_zhanshi");
        // The panel holds one model at a time, so the old one has to go before the next is added.
        place.removeChildren();
        model_ = place.add(FrameAnimator::create(SoulConfig::getSpiritDataByBid(bid_)["resId"].toInt()));
        model_->setPosition(place.size().width / 2, place.size().height / 4);
        model_->play({.loop = 1});
        // Comes last because show() returns at once without a model.
        show();
    }

    void show() {
        if (!model_) return;  // the table is empty
        const int stage = this->stage();
        // An empty name goes with an activated weapon, so the grey look goes away when stage 0
        // becomes stage 1 without the model being made anew.
        model_->setEffect(stage ? "" : "grey");
        setText("Text_4", Language::get("marry", bid_ == spirits_.showBid ? 46 : 47));

        // For a weapon that is not activated this is the row of stage 1, that is, what activating
        // it would give.
        const Value& next = SoulConfig::getAttrByBidAndLev(bid_, stage + 1);
        // Stage 0 has no row to compare with, so one is made with the same attributes at 0. If
        // stage 1 gives 50 of an attribute, the gain runs from 0 to 50.
        std::vector<Value> none;
        for (const Value& attr : next.items()) none.push_back(Value::list({AttrLines::codeOf(attr), 0}));
        AttrLines::show(getControl("ListView_ShuXing"),
            AttrLines::gains(stage ? SoulConfig::getAttrByBidAndLev(bid_, stage) : Value::list(std::move(none)), next));

        skills_.fill(SoulConfig::getSkillListByBid(bid_).items(), [this, stage](Node& cell, const Value& skill) {
            const int bid = skill.toInt();
            // Whether a skill is locked follows from the stage, so the cells are filled again on
            // each redraw.
            showSkillCell(cell, bid, SoulConfig::skillIsLock(bid_, stage, bid), SoulConfig::getSkillOpenStage(bid_, bid));
            setControlTouch(cell, [bid] { UIManager::addTipLayer(create("newSkill.NewSkillTips", Args(bid))); });
        });
        showCost(stage);
    }

    void showCost(int stage) {
        // isFirst marks a weapon that is not activated and names no weapon before it; neither a
        // condition nor a cost is shown for it. isTop needs a stage above 0, so a weapon that is
        // not activated is never taken for finished.
        const bool isTop = stage && stage >= SoulConfig::getMaxLevelByBid(bid_), isFirst = !stage && SoulConfig::getFrontName(bid_).empty();
        getControl("Button_jinjie").setVisible(stage > 0);
        getControl("Button_jihuo").setVisible(!stage);
        getControl("Text_jinjie").setVisible(stage && !isTop);
        getControl("Text_jihuo").setVisible(!stage && !isFirst);
        getControl("Text_qianti").setVisible(!stage && !isFirst);
        setText("Text_qianti", ::fill(Language::get("rolebag", 32), SoulConfig::getFrontName(bid_), SoulConfig::getFrontLevel(bid_)));
        getControl("Image_item").setVisible(!isTop && !isFirst);
        const int item = stage ? kPoints : SoulConfig::getItemId(bid_);
        // An active weapon sets the soul stones held against what its present stage consumes.
        // Before that, the count of its own item in the bag is set against the second entry of its
        // cost.
        const ItemCounts counts = stage ? ItemCounts{spirits_.soulStone, SoulConfig::getCurrentLevConsumeStone(bid_, stage)}
                                        : ItemCounts{Hooks::bagItemNum(item), SoulConfig::getSpiritDataByBid(bid_)["cost"].at(1).toInt64()};
        ItemIcon::in(getControl("Image_item"), item, {.Limit = counts}).setItemTipEx(kTips);
    }

    SpiritController& spirits_ = SpiritController::getInstance();
    // 0 until choose() has run for the first time.
    int bid_ = 0;
    std::unique_ptr<Node> row_;
    // Only a weak hold, as the panel keeps the model; it is empty until choose() has made one.
    Weak<FrameAnimator> model_;
    CellList skills_{getControl<ListView>("ListView_jineng"), takeRow("Panel_heng2")};
    Tabber weapons_{this, &SpiritualityWeaponTab::choose};
    const AskOnce ask_{*this};
};

WINDOW("rolenew.SpiritualityWeaponTab", SpiritualityWeaponTab)
