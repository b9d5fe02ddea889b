/*
 * Gives the tabs what they share: it wires the controls that a layout may have, builds the list of
 * dungeons and checks what stands in the way of an action. A choice, by a tap or by showDungeons
 * itself, goes through select, which sets `dungeon` and `row` before it calls selected. showInfo,
 * enter and the sweep conditions read these fields, so they need a selection or a tab made with
 * `own`. isChosen, isUnlocked and the sweep conditions can show a message, while lockOf and
 * isBarred only answer.
 */
#include "gui/dungeon/DungeonTab.h"

#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/message/Message.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"

namespace {

DungController& dungeons() { return DungController::getInstance(); }

bool hasLevel(const Value& row) { return Hooks::roleLevel() >= row["lev"].toInt(); }

constexpr int kBest = 1;
// A preBid of 0 means that no dungeon comes before, so the level alone decides. Otherwise the
// grade there must be exactly 1, and unlike isBarred this does not ask whether the grade is known.
bool isReached(const Value& row) {
    const int before = row["preBid"].toInt();
    return hasLevel(row) && (!before || dungeons().starOf(before) == kBest);
}

}  // namespace

DungeonTab::DungeonTab(std::string_view layout, int type, const Args& args, int own)
    : UIer(layout),
      dungeon(own),
      row(DungConfig::getDataByBid(own)),
      runs(own ? DungRuns{DungeonRuns::OfDungeon, own} : DungRuns{DungeonRuns::OfType, type}),
      type_(type) {
    if (auto* badge = find("Image_ShuangBei")) badge->setVisible(DungController::checkIsDoubleDung(type));
    for (const char* name : {"Button_Jia", "Button_goumaicishu"})
        if (auto* more = find(name)) setControlTouch(*more, [this] { runs.offer(); });
    if (auto* text = find<RichText>("Text_Num")) {
        const auto show = [this, text] { text->setText(runs.text()); };
        on(EVENT_DUNG_COUNT, show);
        on(EVENT_DUNG_TIMES, show);
        show();
    }
    // The zero delay puts the offer off, so that it is not made while the derived tab is still
    // being constructed.
    if (args.get<bool>(1)) after(0, [this] { runs.offer(); });
}

void DungeonTab::askRuns() {
    if (runs.kind == DungeonRuns::OfType) dungeons().c11130(runs.key);
    else dungeons().c11106({runs.key});
}

void DungeonTab::enter() { dungeons().c11100(dungeon); }

void DungeonTab::showInfo(std::string_view more) {
    constexpr int kIndent = 24;  // the caption stands at the start of the first line
    setText("Text_time", DungConfig::getDungOpenTime(dungeon));
    setText("Text_FuBen", row["activityDesc"].text());
    setText("Text_DengJiXianZhi", DungConfig::getDungLevLimitStr(dungeon));
    getControl<RichText>("Text_MiaoShuXiang").setText(std::string(kIndent, ' ') + row["detail"].text() + std::string(more));
    for (const char* list : {"ListView_ZhanShi", "ListView_1"})
        if (auto* rewards = find(list)) RewardIcons::in(*rewards, Reward::list(row["showReward"]), kTips);
}

// --- The list

void DungeonTab::showDungeons(std::string_view list, std::string_view cell, const std::vector<int>& bids, Show show, Otherwise otherwise) {
    auto& view = getControl<ListView>(list);
    const auto sample = takeRow(cell);
    first_ = bids.empty() ? 0 : bids.front();
    // With None, `chosen` starts one past the last index, where there is no item, so nothing is
    // selected unless the loop finds a reached dungeon. Take levels 30, 30, 40 without preBid and
    // a role of level 35: the first sets chosen 0 and highest 30, the second fails 30 > 30, the
    // third is not reached. If the second had a preBid passed with grade 1, chosen would become 1.
    size_t at = 0, chosen = otherwise == First ? 0 : bids.size();
    int highest = 0;
    view.fill(*sample, bids, [&](Node& made, int bid) {
        const Value& its = DungConfig::getDataByBid(bid);
        mark(made, false);
        show(made, its, at);
        setControlTouch(made, [this, &made, bid] { select(made, bid); });
        // Of equal levels the first one counts, unless they follow each other.
        if (isReached(its) && (its["lev"].toInt() > highest || its["preBid"].toInt())) chosen = at, highest = its["lev"].toInt();
        ++at;
    });
    Node* first = view.item(chosen);
    if (!first) return;
    // This reaches the virtual maySelect, mark and selected. Call showDungeons from the body of
    // the derived constructor or later, because in this base constructor the overrides would not
    // be used yet.
    select(*first, bids[chosen]);
    // The list first jumps to the item before the chosen one, then glides on to it: for index 3 it
    // starts at 2. For index 0 both are the same item.
    after(0, [&view, first, before = view.item(chosen ? chosen - 1 : 0)] {
        showInMiddle(view, *before);
        showInMiddle(view, *first, .3);
    });
}

void DungeonTab::showDungeons(std::string_view list, std::string_view cell, const Value& entries, ShowEntry show, Otherwise otherwise) {
    // Each entry gives exactly one bid, in order, so the index `at` fits both lists.
    std::vector<int> bids;
    for (const Value& entry : entries.items()) bids.push_back(entry["bid"].toInt());
    showDungeons(
        list, cell, bids, [&](Node& made, const Value& its, size_t at) { show(made, its, entries.at(at)); }, otherwise);
}

void DungeonTab::showInMiddle(ListView& list, const Node& item, double seconds) {
    list.innerSize();  // its items have their places now
    // Moves from the anchor point to the middle of the item: for a size of 100 x 40, anchor (0, 0)
    // adds (50, 20) and anchor (0.5, 0.5) adds nothing.
    list.centerOn(
        item.position() + Vec2{(0.5f - item.anchor().x) * item.size().width, (0.5f - item.anchor().y) * item.size().height}, seconds);
}

void DungeonTab::showLadder() {
    std::vector<int> bids;
    for (const Value& bid : GetConfig("misc")["dung_class"][type_].items()) bids.push_back(bid.toInt());
    showDungeons("ListView_Zuo", "Panel_FuBen", bids, [this](Node& cell, const Value& its, size_t at) {
        setText(cell, "FNT_CengShu", std::to_string(at + 1));
        setText(cell, "Text_XianZhiDengji", RoleController::getTextLev(its["lev"].toInt()));
        getControl<Label>(cell, "Text_JinRuDengJi").setTextColor(hasLevel(its) ? GameConfig::DEFAULT : GameConfig::RED);
        getControl<Label>(cell, "Text_XianZhiDengji").setTextColor(hasLevel(its) ? GameConfig::YEYYLOW : GameConfig::RED);
    });
}

void DungeonTab::select(Node& cell, int bid) {
    const Value& its = DungConfig::getDataByBid(bid);
    if (!maySelect(its)) return;
    // The old cell is cleared before the new one is marked, so choosing the same cell again leaves
    // it marked.
    if (cell_) mark(*cell_, false);
    cell_ = &cell;
    mark(cell, true);
    dungeon = bid;
    row = its;
    selected();
}

void DungeonTab::mark(Node& cell, bool isSelected) {
    if (auto* button = dynamic_cast<Button*>(&cell)) button->setSelected(isSelected);
}

// --- Conditions

bool DungeonTab::isChosen() const {
    if (!dungeon) isUnlocked(DungConfig::getDataByBid(first_));  // tells why
    return dungeon;
}

bool DungeonTab::isBarred(const Value& its) {
    const int before = its["preBid"].toInt();
    // A grade that is not known yet does not bar. Once known, 1 opens the way and anything else, 0
    // included, bars it.
    return before && dungeons().knowsStarOf(before) && dungeons().starOf(before) != kBest;
}

std::string DungeonTab::lockOf(const Value& its) {
    // The level comes first, so a dungeon locked in both ways names only the level.
    if (!hasLevel(its)) return fill(Language::get("dungeon", 21), RoleController::getTextLev(its["lev"].toInt()));
    return isBarred(its) ? fill(Language::get("dungeon", 20), DungConfig::getDataByBid(its["preBid"].toInt())["name"].text()) : "";
}

bool DungeonTab::isUnlocked(const Value& its) const {
    const std::string lock = lockOf(its);
    if (!lock.empty()) Message::showMsg(lock);
    return lock.empty();
}

bool DungeonTab::hasSweepLevel() const {
    const int needed = row["sweepLv"].toInt();
    if (Hooks::roleLevel() >= needed) return true;
    Message::showMsg(fill(Language::get("dungeon", 2), RoleController::getTextLev(needed)));
    return false;
}

bool DungeonTab::maySweep(int worstGrade, int refusal) const {
    // The order matters: isChosen and hasSweepLevel tell their own reason, and the first failure
    // ends the check, so two messages never appear together.
    if (!isChosen() || !dungeons().knowsStarOf(dungeon) || !hasSweepLevel()) return false;
    const int grade = dungeons().starOf(dungeon);
    // A lower grade is better and 0 never suffices: with worstGrade 2, grades 1 and 2 pass, while
    // 0 and 3 show the refusal.
    if (grade && grade <= worstGrade) return true;
    Message::showMsg(Language::get("dungeon", refusal));
    return false;
}
