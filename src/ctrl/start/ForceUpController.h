// The hints of what could make the role stronger right now: rows of the table `function`, each with the window it leads
// to. Features switch their rows on and off; the main screen lists them.
#pragma once

#include <set>
#include <vector>

#include "core/system/Session.h"
#include "engine/base/Value.h"

class ForceUpController final : public Ctrl<ForceUpController> {
public:
    ForceUpController();
    void setIdList(int id, bool isDue);
    // For the role's level, in the table's order: `name`, and `layerId` with `tag` to open. EVENT_FORCE_UP tells of changes.
    const std::vector<Value>& getDueList() const { return list_; }
    // All that a role of its level can do, as far as its features report their rows; what is due comes first.
    std::vector<Value> getWays() const;
    bool isDue(const Value& row) const { return due_.contains(row["id"].toInt()); }
    static void open(const Value& row);

private:
    static bool isForLevel(const Value& row);
    void update();
    std::set<int> due_, known_;
    std::vector<Value> list_;
};
