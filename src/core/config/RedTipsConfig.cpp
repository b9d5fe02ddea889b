/*
 * Finds the rows of `redTipsMain`, by id directly or by button name through an index.
 */
#include "core/config/RedTipsConfig.h"

#include <map>
#include <string>

#include "core/config/TableIndex.h"
#include "core/system/GetConfig.h"

const Value& RedTipsConfig::getMainUIInfoById(int redId) { return GetConfig("redTipsMain")[redId]; }

const Value& RedTipsConfig::getInfoByBtnName(std::string_view button) {
    using Rows = std::map<std::string, const Value*, std::less<>>;
    // The index holds pointers to the table's own rows, so it is of use only while that table
    // lives.
    static TableIndex<Rows> index;
    static const Value none;
    const Rows& byName = index.of(GetConfig("redTipsMain"), [](const Value& table, Rows& made) {
        // emplace leaves an existing key alone, which is why the first row wins.
        for (const auto& entry : table.entries()) made.emplace(entry.second["buttonName"].text(), &entry.second);
    });
    auto found = byName.find(button);
    return found == byName.end() ? none : *found->second;
}
