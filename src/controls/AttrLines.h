// Attributes in a column, names and values each below the other: "气血  4690", and with what is to come "气血  4690  ↑5200".
//
//     AttrLines::show(getControl("Column_Attr"), title["attr"]);
//     AttrLines::show(getControl("Column_Attr"), now["attr"], next["attr"]);
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Value.h"

class Node;

class AttrLines {
public:
    // Attributes as tables have them: a list of {"code": 1, "value": 400} or [1, 400].
    static void show(Node& box, const Value& attrs, const Value& next = {});

    // Sums by the code of the attribute.
    template <class Number>
    static void show(Node& box, const std::map<int, Number>& sums) {
        std::vector<Value> attrs;
        for (const auto& [code, value] : sums) attrs.push_back(Value::list({code, value}));
        show(box, Value::list(std::move(attrs)));
    }

    struct Line { std::string name, value, next; };
    static std::vector<Line> of(const Value& attrs, const Value& next = {});
    static void show(Node& box, const std::vector<Line>& lines);
};
