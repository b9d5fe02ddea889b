// Attributes in a Column or a List, names and values each below the other: "气血  4690", with what they rise to "气血  4690  ↑5200",
// or with how much they rise "气血  4690  ↑510".
//
//     AttrLines::show(getControl("Column_Attr"), title["attr"]);
//     AttrLines::show(getControl("Column_Attr"), now["attr"], next["attr"]);
//     AttrLines::show(getControl("Column_Attr"), AttrLines::gains(now["attr"], next["attr"]));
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
    template <class Number> static void show(Node& box, const std::map<int, Number>& sums, const std::map<int, Number>& next = {}) {
        show(box, listOf(sums), listOf(next));
    }
    template <class Number> static Value listOf(const std::map<int, Number>& sums) {
        std::vector<Value> pairs;
        for (const auto& [code, value] : sums) pairs.push_back(Value::list({code, value}));
        return Value::list(std::move(pairs));
    }

    struct Line {
        std::string name, value, next;
    };
    static std::vector<Line> of(const Value& attrs, const Value& next = {});
    static std::vector<Line> gains(const Value& attrs, const Value& next);  // `next` is nothing at the top
    static void show(Node& box, const std::vector<Line>& lines);
};
