// The table frameNew: by set id {"path", "type", "size": [width, height, name height, height offset], "actions": [..]}, or
// "like": the id of another set with the same actions. An action is {"dir", "loop", "time", "frame", "soundId"}, or null.
#include "core/config/FrameConfig.h"

#include "core/config/TableRows.h"
#include "core/system/GetConfig.h"

FrameSet::FrameSet(const Value& row) : path(row["path"].text()), type(row["type"].toInt()) {
    if (const Value& values = row["size"]; values.size() >= 2) {
        auto value = [&](size_t at, float absent) { return static_cast<float>(values.at(at).toDouble(absent)); };
        size = Size{value(0, 0), value(1, 0), value(2, value(1, 0) + 10), value(3, 0)};
    }
    const Value& list = row.has("like") ? GetConfig("frameNew")[row["like"].toInt()]["actions"] : row["actions"];
    for (const Value& from : list.items()) {
        FrameAction& action = actions.emplace_back();
        action.dir = from["dir"].toInt(1);
        action.loop = from["loop"].toBool();
        action.time = from["time"].toInt();
        action.soundId = from["soundId"].text();
        for (const Value& frame : from["frame"].items()) action.frame.push_back(frame.toInt());
    }
}

const FrameAction* FrameSet::action(int actionType) const {
    bool there = actionType >= 1 && actionType <= static_cast<int>(actions.size()) && !actions[actionType - 1].frame.empty();
    return there ? &actions[actionType - 1] : nullptr;
}

const FrameSet* FrameConfig::getWithID(int id) {
    static TableRows<FrameSet> rows;
    return rows.find(GetConfig("frameNew"), id);
}
