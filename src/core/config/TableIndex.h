// What a lookup module derives from a table, made on first use and again after the table was read afresh.
#pragma once

#include "engine/base/Value.h"

template <class Index> class TableIndex {
public:
    template <class Build> const Index& of(const Value& table, Build build) {
        // A copy of a value shares its rows: while it is kept, no other table can have them at the same place.
        if (!made_ || &from_.entries() != &table.entries() || &from_.items() != &table.items()) {
            index_ = Index();
            build(table, index_);
            from_ = table;
            made_ = true;
        }
        return index_;
    }

private:
    Value from_;
    Index index_;
    bool made_ = false;
};
