// Typed rows of a data table, read on first use. A row keeps its place for the whole run, also when the table is
// read afresh: figures hold pointers to their rows.
#pragma once

#include <memory>
#include <unordered_map>

#include "engine/base/Value.h"

template <class Row> class TableRows {
public:
    const Row* find(const Value& table, int id) {
        const Value& values = table[id];
        if (!values) return nullptr;
        auto& entry = rows_[id];
        if (!entry) entry = std::make_unique<Entry>();
        // A copy of a value shares its fields: while it is kept, no other row can have them at the same place.
        if (&entry->from.entries() != &values.entries()) entry->row = Row(values), entry->from = values;
        return &entry->row;
    }

private:
    struct Entry {
        Value from;
        Row row;
    };
    std::unordered_map<int, std::unique_ptr<Entry>> rows_;
};
