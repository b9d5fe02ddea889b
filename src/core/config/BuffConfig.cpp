/*
 * Turns rows of the `buff` table into typed records, filling in defaults, and finds them by `bid`.
 */
#include "core/config/BuffConfig.h"

#include "core/config/TableRows.h"
#include "core/system/GetConfig.h"

// A buff without a group forms its own, under its `bid`; so `bid` must be declared before `group`,
// as members are initialised in that order. `effType` counts as good by its first character alone.
BuffRow::BuffRow(const Value& row)
    : bid(row["bid"].toInt()),
      group(row["group"].toInt(bid)),
      lev(row["lev"].toInt(1)),
      iconId(row["iconId"].toInt()),
      name(row["name"].text()),
      desc(row["desc"].text()),
      desc2(row["desc2"].text()),
      isGood(row["effType"].text().starts_with('1')),
      duration(row["duration"].toInt64()),
      slaveStatus(row["slaveStatus"].toInt()),
      effects(row["effects"]),
      showType(row["showType"].toInt()),
      showRate(row["showRate"].toInt()),
      isnotview(row["isnotview"].toBool()),
      appearres(row["appearres"].toInt()),
      disappearres(row["disappearres"].toInt()) {
    // The size is a percentage, 150 giving 1.5, but the speed is kept undivided.
    for (const Value& effect : row["casterbuff"].items())
        casterbuff.push_back({effect["res"].toInt(), effect["location"].toInt(2), static_cast<float>(effect["sacle"].toDouble(100)) / 100,
            static_cast<float>(effect["speed"].toDouble(100))});
}

const BuffRow* BuffConfig::getBuffByBid(int bid) {
    static TableRows<BuffRow> rows;
    return rows.find(GetConfig("buff"), bid);
}
