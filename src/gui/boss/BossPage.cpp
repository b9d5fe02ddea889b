/*
 * Shows a list of bosses or other targets beside the details of the chosen one, as the common
 * ground of several pages. A derived page passes its targets to showEntries, directly or after
 * showFloors, and supplies go for the button that leads there. Rows, buttons and entries_ share
 * one index, by which chosen finds the entry and choose draws its figure, drops and attributes.
 * Lasting data such as respawn times and follow marks stays in the BossStates that states_ points
 * to, so an update redraws only the state of the rows concerned.
 */
#include "gui/boss/BossPage.h"

#include <algorithm>

#include "controls/AttrLines.h"
#include "controls/Countdown.h"
#include "controls/RewardIcons.h"
#include "core/config/BossConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/DrawObject.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/world/BossController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

constexpr int kUi = 316, kFollowed = 31601;  // a window; a notice
constexpr size_t kMostAttrs = 6;
constexpr double kFrame = 1. / 60;
constexpr float kFigureHeight = 225;

// An unknown id yields one shared blank row, so callers can read its fields without testing for
// null. element does the same.
const MonsterRow& monster(int bid) {
    static const MonsterRow unknown;
    const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(bid);
    return row ? *row : unknown;
}
const ElemRow& element(int bid) {
    static const ElemRow unknown;
    const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(bid);
    return row ? *row : unknown;
}

}  // namespace

// Elements have no level of their own and count as 0, which also sorts them before any boss with a
// positive level.
int BossPage::Entry::lev() const { return objectType == ObjectType::ELEM ? 0 : monster(bid).lev; }
std::string BossPage::Entry::name(bool withLev) const {
    if (objectType == ObjectType::ELEM) return element(bid).name;
    return withLev ? BossConfig::getName(bid) : monster(bid).name;
}

// Only this constructor listens to the field bosses' events. A page that brings its own states
// through the other one has to call refresh itself.
BossPage::BossPage(std::string_view layout, const Args& args) : BossPage(layout, args, &BossController::getInstance()._bossList) {
    on(EVENT_WORLD_BOSS_UPDATE, [this](const int& monBid) { refresh(0, monBid); });
    on(EVENT_WORLD_BOSS_LIST, [this] {  // comes again after a lost connection: floor and choice stay
        for (size_t i = 0; i < entries_.size(); ++i) showRowState(static_cast<Button&>(*list_.item(i)), entries_[i]);
        rows_.focusOn(rows_.curIndex());
    });
}

BossPage::BossPage(std::string_view layout, const Args& args, BossStates* states)
    : UIer(layout),
      states_(states),
      monBid_(args.get<int>()),
      list_(getControl<ListView>(getControl("Panel_boss"), "ListView")),
      row_(takeRow<Button>("Item")),
      floor_(takeRow<Button>("Button_ceng")) {
    setControlTouch("Button_bossxinxi", [this] { showFace("Panel_bossshuxing"); });
    setControlTouch("Button_bossdiaoluo", [this] { showFace("Panel_diaoluo"); });
    // Nothing is chosen while the list is empty, so both this button and the one for kill records
    // test for it.
    setControlTouch("Button_qianwang", [this] {
        if (chosen()) go(*chosen());
    });
    setControlTouch("Button_jisha", [this] {
        if (chosen()) UIManager::loadUILayer(killRecords_, chosen()->bid);
    });
    getControl<CheckBox>("CheckBox_guanzhu").onChange([this](bool isCare) { follow(isCare); });
}

// --- The list

std::vector<BossPage::Entry> BossPage::bosses(const Value& monBids) {
    std::vector<Entry> entries;
    for (const Value& bid : monBids.items()) entries.push_back({.bid = bid.toInt(), .conf = BossConfig::getBoss(bid.toInt())});
    // Stable, so that bosses of equal level keep the order of the configuration.
    std::ranges::stable_sort(entries, {}, &Entry::lev);
    return entries;
}

// Needs entries in ascending order of level, as bosses returns them. For a role at 100 and levels
// 80, 90, 90 and 120 it gives 1, the first of the equals; if all are too high it gives 0.
size_t BossPage::highestReached(const std::vector<Entry>& entries) {
    size_t best = 0;
    for (size_t i = 1; i < entries.size(); ++i)
        if (entries[i].lev() <= Hooks::roleLevel() && entries[i].lev() > entries[best].lev()) best = i;
    return best;
}

void BossPage::showEntries(std::vector<Entry> entries, size_t first) {
    entries_ = std::move(entries);
    // No entry has this kind, so the next choose sees a change and opens the fitting face.
    kind_ = -1;
    // showRow adds each button to rows_, so leftovers would shift the indexes against entries_.
    rows_.clear();
    list_.fill(*row_, entries_, [this](Button& row, const Entry& entry) { showRow(row, entry); });
    if (entries_.empty()) return;
    // A boss asked for by id takes precedence over the caller's proposal, and if it isn't in the
    // list the first row is taken. Only entries of kind 0 are compared, since other kinds may use
    // the same number.
    if (monBid_) {
        const auto wanted = std::ranges::find_if(entries_, [this](const Entry& entry) { return !entry.kind && entry.bid == monBid_; });
        first = wanted == entries_.end() ? 0 : static_cast<size_t>(wanted - entries_.begin());
    }
    rows_.focusOn(static_cast<int>(first));
    after(2 * kFrame, [this, first] {  // into the middle of the view
        // Limits the subtraction, which would wrap around below zero as size_t. For row 5 the list
        // jumps to 2 and scrolls to 3; for row 1 both are 0.
        const auto rowsBefore = [first](size_t count) { return first - std::min(first, count); };
        list_.jumpToItem(rowsBefore(3));
        list_.scrollToItem(rowsBefore(2));
    });
}

void BossPage::showFloors(const std::vector<std::string>& names, int floor) {
    floors_.clear();
    auto& list = getControl<ListView>("ListView_ceng");
    list.setVisible(true);
    list.fill(*floor_, names, [this](Button& button, const std::string& name) {
        button.setTitle(name);
        floors_.addBtn(button);
    });
    // Floors count from 1 and buttons from 0, so floor 3 is button 2.
    floors_.focusOn(floor - 1);
}

void BossPage::showRow(Button& row, const Entry& entry) {
    rows_.addBtn(row);
    setText(row, "Text_bossming", entry.name(!entry.kind));
    row.setNormalPicture(fmt::format("UIImages/{}.png", entry.conf["block"].text()));
    getControl<Image>(row, "Image_touxiang").setPicture(fmt::format("icon/banshenxiang/{}.png", entry.conf["resId"].text()));
    // Stages belong to bosses only; a stage of 0 hides the badge.
    const int stage = entry.kind ? 0 : entry.conf["stage"].toInt();
    getControl(row, "Image_jie").setVisible(stage > 0);
    setText(row, "Text_1", fmt::format("{}阶", stage));
    showRowState(row, entry);
}

// Draws what can change while the row stays, so updates needn't fill the list again. Entries that
// aren't bosses get a blank state here, and those of another kind than 0 add their own through
// showState.
void BossPage::showRowState(Button& row, const Entry& entry) {
    const BossState& state = isBoss(entry) ? states_->get(entry.bid) : BossState{};
    const auto dim = [&row, &portrait = getControl<Image>(row, "Image_touxiang")](bool dead) { row.setGrey(dead), portrait.setGrey(dead); };
    dim(state.secondsLeft() > 0);  // one whose time has passed is back
    getControl(row, "Image_yiguanzhu").setVisible(state.isCare);
    auto& time = getControl<Label>(row, "TextBMF_daojishi");
    // When the countdown ends it clears the grey by itself, without waiting for an event.
    if (!state.secondsLeft()) Countdown::hide(time);
    else Countdown::show(time, state.cd, [dim] { dim(false); });
    setText(row, "Text_shuaxin", "");
    if (entry.kind) showState(row, entry);
}

// Compares kind as well as id, because the same id may stand for something else under another
// kind.
void BossPage::refresh(int kind, int bid) {
    for (size_t i = 0; i < entries_.size(); ++i)
        if (entries_[i].kind == kind && entries_[i].bid == bid) showRowState(static_cast<Button&>(*list_.item(i)), entries_[i]);
}

// --- The chosen one

const BossPage::Entry* BossPage::chosen() const {
    const int at = rows_.curIndex();
    return at < 0 ? nullptr : &entries_[static_cast<size_t>(at)];
}

// Expects rows_ to have made the row current already, since the entry comes from chosen and not
// from the row.
void BossPage::choose(Node& row) {
    for (Node* one : list_.items()) getControl(*one, "chooseImage").setVisible(one == &row);
    const Entry& entry = *chosen();
    setText("Text_huangjin", entry.name(true));
    setText("Text_desc", entry.drops ? entry.conf["desc"].text() : "");
    showFigure(entry);
    // Stores the new kind and compares the old one. Moving between entries of one kind thus keeps
    // the face the player opened, be it drops or attributes.
    const bool isOtherKind = std::exchange(kind_, entry.kind) != entry.kind;
    if (!entry.drops) {
        setText("Text_num", std::to_string(leftOf(entry)));
        setText("Text_miaoshu", entry.conf["desc"].text());
        showFace("Panel_elem");
    } else {
        showDrops(entry);
        if (isOtherKind) showFace("Panel_diaoluo");
    }
    getControl("Button_jisha").setVisible(isBoss(entry));
    showChosen(entry);
}

void BossPage::showFace(std::string_view face) {
    for (const char* one : {"Panel_diaoluo", "Panel_bossshuxing", "Panel_elem"}) getControl(one).setVisible(face == one);
}

void BossPage::showFigure(const Entry& entry) {
    Node& panel = getControl("Panel_xingxiang");
    panel.removeChildren();
    auto* figure = panel.add(DrawObject::create(entry.objectType));
    figure->set(DrawObjectType::CLOTH, entry.objectType == ObjectType::ELEM ? element(entry.bid).resId : monster(entry.bid).resId);
    // The panel takes the figure's own size and is then scaled to kFigureHeight: a figure 450 tall
    // gets a scale of 0.5.
    panel.setSize(figure->size());  // all equally tall
    panel.setScale(kFigureHeight / figure->size().height);
    figure->bind({});
}

void BossPage::showDrops(const Entry& entry) {
    const Value& conf = entry.conf;
    const bool isSure = !conf["musrDrop"].empty();
    for (const char* control : {"Text_bidiao", "ListView_1"}) getControl(control).setVisible(isSure);
    RewardIcons::in(getControl("ListView_1"), Reward::list(conf["musrDrop"]), kUi);
    // A list meant for display goes before the actual drops if the row has one.
    RewardIcons::in(*this, "Node_wupin{}", Reward::list(conf[conf.has("show") ? "show" : "drop"]), kUi);
    getControl("Text_wudiaoluo").setVisible(conf.has("dropLev") && Hooks::roleLevel() >= conf["dropLev"].toInt());
    getControl("Row_guanzhu").setVisible(isBoss(entry));
    if (isBoss(entry)) getControl<CheckBox>("CheckBox_guanzhu").setChecked(states_->get(entry.bid).isCare);

    std::vector<AttrLines::Line> attrs;
    const auto& shown = BossConfig::getMisc()["showAttrCode"].items();
    // Keeps the monster's own order, skips codes that the configuration doesn't list and stops
    // adding at kMostAttrs.
    for (const auto& [code, value] : monster(entry.bid).attr)
        if (attrs.size() < kMostAttrs && std::ranges::count(shown, Value(code)))
            attrs.push_back({GameDataConfig::getGameDat("role_attr", code), std::to_string(value), ""});
    AttrLines::show(getControl("Image_bossshuxing"), attrs);
}

void BossPage::showLeft(int text, int most, int used) {
    // With 5 tries and 2 used it reads 3/5. A negative used can't lift the first number above
    // most.
    setCounters(Language::get("boss", text) + ::fill("<font color='#7CE8B4'>%d/%d</font>", std::min(most - used, most), most));
}

void BossPage::setVip(int lev) {
    getControl("BitmapFontLabel_vip").setVisible(lev > 0);
    setText("BitmapFontLabel_vip", fmt::format("V{}", lev));
}

// The state is changed before the refresh, which reads the mark from it. Only following brings up
// the notice; giving it up is silent.
void BossPage::follow(bool isCare) {
    const Entry& entry = *chosen();
    states_->follow(entry.bid, isCare);
    refresh(entry.kind, entry.bid);
    if (isCare) SysDialogNewBox::show({.msgId = kFollowed});
}
