// What a row of the tables leaves out is 0 or empty; but `isShow` is 1 and the zoom of a monster 100.
#include "core/config/ObjectsConfig.h"

#include "core/config/TableRows.h"
#include "core/system/GetConfig.h"
#include "engine/base/Clock.h"

namespace {

// Keeps the order of the list, which matters where the place has a meaning, as in `careerResId`.
std::vector<int> numbers(const Value& list) {
    std::vector<int> result;
    for (const Value& number : list.items()) result.push_back(number.toInt());
    return result;
}

}  // namespace

MonsterRow::MonsterRow(const Value& row)
    : bid(row["bid"].toInt()),
      type(row["type"].toInt()),
      name(row["name"].text()),
      resId(row["resId"].toInt()),
      secResId(row["secResId"].toInt()),
      lev(row["lev"].toInt()),
      zoom(row["zoom"].toInt(100)),
      halfResid(row["halfResid"].toInt()),
      icon(row["icon"].toText()),
      fightSound(row["fightSound"].text()) {
    // An attribute is a pair by position, first the code and then the value. The value is read
    // with 64 bits, as the field holds it.
    for (const Value& pair : row["attr"].items()) attr.push_back({pair.at(0).toInt(), pair.at(1).toInt64()});
}

NpcRow::NpcRow(const Value& row)
    : bid(row["bid"].toInt()),
      npcType(row["npcType"].toInt()),
      resId(row["resId"].toInt()),
      name(row["name"].text()),
      title(row["title"].text()),
      talk(row["talk"].text()),
      isFun(row["isFun"].toBool()),
      isShow(row["isShow"].toInt(1) != 0) {
    // Buttons, unlike a monster's attributes, are read by key; their order in the row is kept.
    for (const Value& button : row["buttons"].items()) buttons.push_back({button["type"].toInt(), button["ext"].toInt()});
}

ElemRow::ElemRow(const Value& row)
    : bid(row["bid"].toInt()),
      type(row["type"].toInt()),
      name(row["name"].text()),
      resId(row["resId"].toInt()),
      mapBid(row["mapBid"].toInt()),
      collectTip(row["collectTip"].text()),
      time(row["time"].toInt()),
      notClick(row["notClick"].toBool()),
      notAutoCollect(row["notAutoCollect"].toBool()),
      clear(row["clear"].toBool()),
      isEffectRes(row["isEffectRes"].toBool()),
      isShowName(row["isShowName"].toBool()),
      isShow(row["isShow"].toInt(1) != 0),
      isShadow(row["isShadow"].toBool()),
      zoom(row["zoom"].toInt()),
      mapLayer(row["mapLayer"].toInt()),
      showEffect(row["showEffect"].toInt()),
      hideEffect(row["hideEffect"].toInt()),
      collectEffect(row["collectEffect"].toInt()),
      showInterval(row["showInterval"].toInt()),
      anger(row["anger"].toInt()),
      careerResId(numbers(row["careerResId"])),
      elemBid(row["elemBid"].toInt()),
      triggerElem(numbers(row["triggerElem"])) {
    // The jump is a list by position: action, seconds, height. Where it is left out the action
    // stays 0, and setJump takes that for an element from which no jump starts.
    const Value& jump = row["jumpAttr"];
    jumpAttr = {jump.at(0).toInt(), jump.at(1).toDouble(), static_cast<float>(jump.at(2).toDouble())};
}

MonsterTalk::MonsterTalk(const Value& row)
    : isVoice(row["isVoice"].toBool()), type(row["type"].toInt()), text(row["text"].text()), voiceRes(row["voiceRes"].text()) {}

// Each kind of row has its own specialization, which ties the type to its table and keeps the rows
// read from it in a static store. Another kind of row needs one too, or its use will not link.
template <> const MonsterRow* ObjectsConfig::getConfigByBid<MonsterRow>(int bid) {
    static TableRows<MonsterRow> rows;
    return rows.find(GetConfig("mon"), bid);
}
template <> const NpcRow* ObjectsConfig::getConfigByBid<NpcRow>(int bid) {
    static TableRows<NpcRow> rows;
    return rows.find(GetConfig("npc"), bid);
}
template <> const ElemRow* ObjectsConfig::getConfigByBid<ElemRow>(int bid) {
    static TableRows<ElemRow> rows;
    return rows.find(GetConfig("elem"), bid);
}
bool ObjectsConfig::setJump(int elemBid, const ElemRow::Jump& jump) {
    const auto* row = getConfigByBid<ElemRow>(elemBid);
    // The action tells whether a jump starts here. Setting a jump with action 0 therefore makes
    // the row one that later calls refuse.
    if (!row || !row->jumpAttr.action) return false;
    // Replaces the whole jump in the stored row, so whoever holds a pointer to that row sees the
    // new values at once.
    const_cast<ElemRow*>(row)->jumpAttr = jump;  // all others only read the rows
    return true;
}
// Gives the line itself, or, if its text names a range, a random line out of that range. The
// chosen line is returned as it stands: a range in its text is not followed further.
const MonsterTalk* ObjectsConfig::getMonsterTalkMsg(int talkId) {
    static TableRows<MonsterTalk> rows;
    const Value& table = GetConfig("monTalk");
    const MonsterTalk* talk = rows.find(table, talkId);
    if (!talk || !talk->text.starts_with("{{S=")) return talk;
    // "{{S='1',E='12'}}" stands for any of the lines from 1 to 12.
    const Value range = Value::parseLiteral(talk->text).at(0);
    // Without `E` the end is −1, below any start from 0 on, so the range is empty and the result
    // is nothing.
    const int first = range["S"].toInt(), last = range["E"].toInt(-1);
    std::vector<int> lines;
    for (const auto& [key, row] : table.entries())  // not over the numbers between: they may be any
        if (const int64_t id = Value(key).toInt64(INT64_MIN); id >= first && id <= last && id != talkId)
            lines.push_back(static_cast<int>(id));
    // The −1 turns the random number, which counts from 1, into an index. An empty list must be
    // caught before, as there is nothing to draw from.
    return lines.empty() ? nullptr : rows.find(table, lines[Random::index(static_cast<int>(lines.size())) - 1]);
}
