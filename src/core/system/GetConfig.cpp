#include "core/system/GetConfig.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"

namespace {

// Tables stay where they are, and what was read once is kept, so that references to rows and texts stay good.
struct Table {
    Value rows;
    bool read = false;
    size_t text = 0;  // the hash of what the rows were read from: the same text is not read again
    std::vector<Value> former;
};

std::map<std::string, std::unique_ptr<Table>, std::less<>>& tables() {
    static std::map<std::string, std::unique_ptr<Table>, std::less<>> all;
    return all;
}

}  // namespace

const Value& GetConfig(std::string_view name) {
    auto found = tables().find(name);
    if (found == tables().end()) found = tables().emplace(std::string(name), std::make_unique<Table>()).first;
    Table& table = *found->second;
    if (!table.read) {
        table.read = true;
        const std::string file = "config/" + std::string(name) + ".json";
        const auto text = Files::read(file);
        const size_t hash = text ? std::hash<std::string>()(*text) : 0;
        if (table.rows && text && hash == table.text) return table.rows;
        table.text = hash;
        if (table.rows) table.former.push_back(table.rows);
        std::string error;
        if (text) table.rows = Value::parseJson(*text, &error);
        else error = "no such file", table.rows = {};
        if (!error.empty()) Logger::warn("data table", file, error);
    }
    return table.rows;
}

void reloadConfig(std::string_view name) {
    for (auto& [key, table] : tables())
        if (name.empty() || key == name) table->read = false;
}
