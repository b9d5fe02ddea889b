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
    static int codeOf(const Value& attr) { return (attr.isList() ? attr.at(0) : attr["code"]).toInt(); }
    static double valueOf(const Value& attr) { return (attr.isList() ? attr.at(1) : attr["value"]).toDouble(); }
    static void show(Node& box, const Value& attrs, const Value& next = {});

    // Sums by the code of the attribute.
    template <class Number>
    static void show(Node& box, const std::map<int, Number>& sums, const std::map<int, Number>& next = {}) {
        const auto attrs = [](const std::map<int, Number>& from) {
            std::vector<Value> pairs;
            for (const auto& [code, value] : from) pairs.push_back(Value::list({code, value}));
            return Value::list(std::move(pairs));
        };
        show(box, attrs(sums), attrs(next));
    }

    struct Line { std::string name, value, next; };
    static std::vector<Line> of(const Value& attrs, const Value& next = {});
    static void show(Node& box, const std::vector<Line>& lines);
};
