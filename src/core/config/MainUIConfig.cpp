/*
 * Answers questions about the main screen from the table "ui". Icons lie in areas and lines, and
 * an icon's `list` number leads to a group of entries. Most lookups read a section directly; those
 * that go backwards, from an entry, a window or an activity type, use the maps that groups()
 * builds. What depends on the session, such as hidden payment, unlocked buttons and running
 * activities, is asked through Hooks at each call and isn't part of those maps.
 */
#include "core/config/MainUIConfig.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/TableIndex.h"
#include "core/system/GetConfig.h"
#include "engine/base/Logger.h"

namespace {

const Value& nothing() {
    static const Value none;
    return none;
}

const Value& ui(const char* section) { return GetConfig("ui")[section]; }

// The first row of a list whose fields have the given numbers.
const Value& firstWith(const Value& rows, std::initializer_list<std::pair<const char*, int>> fields) {
    // Every field has to match. A field that a row leaves out reads as 0, so asking for 0 finds
    // such a row as well.
    for (const Value& row : rows.items())
        if (std::all_of(fields.begin(), fields.end(), [&](auto& field) { return row[field.first].toInt() == field.second; })) return row;
    return nothing();
}

// Goes by the icon's button name; another icon that leads to payment has to be added here to be
// hidden.
bool leadsToPayment(const Value& icon) {
    static const std::vector<std::string_view> buttons = {"BtnShouChong", "BtnChongZhi", "BtnShangCheng", "BtnXunBao"};
    return std::find(buttons.begin(), buttons.end(), icon["button"].text()) != buttons.end();
}

// Lines and areas that lose all their icons stay as empty lists, because callers tell areas by
// position: without the emptied area 0, the lower panel would move up into its place.
Value withoutPayment(const Value& areas) {
    std::vector<Value> kept;
    for (const Value& area : areas.items()) {
        std::vector<Value> lines;
        for (const Value& line : area.items()) {
            std::vector<Value> icons;
            std::copy_if(line.items().begin(), line.items().end(), std::back_inserter(icons),
                [](const Value& icon) { return !leadsToPayment(icon); });
            lines.push_back(Value::list(std::move(icons)));
        }
        kept.push_back(Value::list(std::move(lines)));
    }
    return Value::list(std::move(kept));
}

struct Groups {
    // From an entry's button to its icon's button. std::less<> lets find take a string_view
    // without making a string.
    std::map<std::string, std::string, std::less<>> iconOfEntry;
    // By the entry's `index`, the window it leads to; entries of all groups are mixed.
    std::map<int, std::vector<Value>> entriesOfWindow;
    // By activity type, then group id: type 2 and id 31 in group 7 put 31 into activities[2][7].
    std::map<int, std::map<int, std::vector<int>>> activities;
};

const Groups& groups() {
    static TableIndex<Groups> index;
    return index.of(GetConfig("ui"), [](const Value& table, Groups& made) {
        // Reads the unfiltered `data`, so payment icons are included even while they are hidden.
        // If several icons hold the same entry button, the last one met wins.
        for (const Value& area : table["data"].items())
            for (const Value& line : area.items())
                for (const Value& icon : line.items())
                    for (const Value& entry : table["list"][icon["list"].toInt()].items())
                        made.iconOfEntry[entry["button"].text()] = icon["button"].text();
        // Walks the groups themselves rather than the icons, so a group that no icon names is
        // covered too. Entries of type 0 depend on no activity and stay out of `activities`.
        for (const auto& [group, entries] : table["list"].entries())
            for (const Value& entry : entries.items()) {
                made.entriesOfWindow[entry["index"].toInt()].push_back(entry);
                if (int type = entry["aType"].toInt()) made.activities[type][Value(group).toInt()].push_back(entry["aId"].toInt());
            }
    });
}

}  // namespace

const Value& MainUIConfig::getAllIcons() {
    const Value& all = ui("data");
    // Asked at each call, so a change of the answer shows at the next one.
    if (!Hooks::isPayHidden()) return all;
    static TableIndex<Value> index;
    // The filtered copy has to live in the static index, since the caller gets a reference to it.
    return index.of(GetConfig("ui"), [&](const Value&, Value& made) { made = withoutPayment(all); });
}

const Value& MainUIConfig::getIconInfoByName(std::string_view button) {
    for (const Value& area : getAllIcons().items())
        for (const Value& line : area.items())
            for (const Value& icon : line.items())
                if (icon["button"].text() == button) return icon;
    return nothing();
}

// May name an icon that getIconInfoByName doesn't find while payment is hidden. An entry under no
// icon gives "".
const std::string& MainUIConfig::getIconNameByListName(std::string_view entryButton) {
    static const std::string none;
    auto found = groups().iconOfEntry.find(entryButton);
    return found == groups().iconOfEntry.end() ? none : found->second;
}

// Neither unlocking nor running is checked here; isRunning tells the latter for each entry.
const std::vector<Value>& MainUIConfig::getEntriesOf(int uiId) {
    static const std::vector<Value> none;
    auto found = groups().entriesOfWindow.find(uiId);
    return found == groups().entriesOfWindow.end() ? none : found->second;
}

const Value& MainUIConfig::getGroupById(int groupId) { return ui("list")[groupId]; }

bool MainUIConfig::isRunning(const Value& entry) {
    switch (entry["aType"].toInt()) {
        // Entries without an activity always run, except those to window 410, which follow the
        // seven-day login event.
        case ActType::None: return entry["index"].toInt() != 410 || Hooks::isSevenLoginShown();
        case ActType::Open: return Hooks::openActivityTimeLeft(entry["aId"].toInt()) > 0;
        case ActType::Normal:
        // One hook serves both, as the schedule also has the activities after a merge. Until a
        // provider answers, its 0 seconds mean not running.
        case ActType::Merge: return Hooks::activityTimeLeft(entry["aId"].toInt()) > 0;
        default: return false;
    }
}

std::vector<Value> MainUIConfig::getGroupOpenList(int groupId) {
    std::vector<Value> open;
    for (const Value& entry : getGroupById(groupId).items()) {
        // The lock is tested first, so only locked entries are logged; unlocked ones that don't
        // run are dropped silently. The rest keep the order of the table.
        if (!Hooks::isFuncOpen(GameConfig::UiMap(403), entry["button"].text()))
            Logger::debug("主界面二级按钮未解锁", groupId, entry["button"].text());
        else if (isRunning(entry)) open.push_back(entry);
    }
    return open;
}

// Lists what the table holds, running or not. ActType::None gives an empty map.
const std::map<int, std::vector<int>>& MainUIConfig::getGroupActivity(int actType) {
    static const std::map<int, std::vector<int>> none;
    auto found = groups().activities.find(actType);
    return found == groups().activities.end() ? none : found->second;
}

const Value& MainUIConfig::getNoticeById(int msgId) { return ui("notice")[msgId]; }
const Value& MainUIConfig::getPopupById(int uiId) { return ui("popup")[uiId]; }
const Value& MainUIConfig::getPkModeList() { return ui("mode"); }
// Matches the `mode` field, not the position in the list.
const Value& MainUIConfig::getPkModeById(int mode) { return firstWith(getPkModeList(), {{"mode", mode}}); }
const Value& MainUIConfig::getItemTip(int itemType, int uiId) { return ui("item")[itemType][uiId]; }
const Value& MainUIConfig::getItemTipButton(int buttonsId) { return ui("itemExt")[buttonsId]; }
const Value& MainUIConfig::getQuickTips(int kind) { return ui("right")[kind]; }
const Value& MainUIConfig::getQuickTipLink(int kind, int actType, int actId) {
    return firstWith(ui("rightLink")[kind], {{"actType", actType}, {"actId", actId}});
}
const Value& MainUIConfig::getSmallIcon(int iconId) { return ui("smallIcon")[iconId]; }
const Value& MainUIConfig::getAttrTips(std::string_view atom) { return ui("attr")[atom]; }
