// Read-only data as it comes from files and web answers: tables, layouts, lists. A look-up never fails:
// what is missing, or of another kind, gives the neutral answer (nothing, 0, an empty text).
#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Value {
public:
    enum class Kind { Nothing, Flag, Whole, Real, Text, List, Map };
    using Entry = std::pair<std::string, Value>;

    Value() = default;
    template <std::same_as<bool> T> Value(T flag) : kind_(Kind::Flag), flag_(flag) {}
    template <std::integral T>
    requires(!std::same_as<T, bool>) Value(T number) : kind_(Kind::Whole), whole_(static_cast<int64_t>(number)) {}
    Value(double number) : kind_(Kind::Real), real_(number) {}
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string text);
    static Value list(std::vector<Value> items);
    static Value map(std::vector<Entry> entries);  // a later entry of the same key replaces the earlier one

    // Nothing, and one line in `error`, for a text that does not parse.
    static Value parseJson(std::string_view text, std::string* error = nullptr);
    // The form of the patch list and of some texts: {name = value, [key] = value, value}. Bare values take the
    // positions "1", "2", ... of a map; outer braces may be left out. The text is data, nothing in it is run.
    // One pair of braces around everything is the map itself: a text of fields that may be such a pair gets braces first.
    static Value parseLiteral(std::string_view text, std::string* error = nullptr);

    Kind kind() const { return kind_; }
    explicit operator bool() const { return kind_ != Kind::Nothing; }  // false only where there is nothing
    bool isText() const { return kind_ == Kind::Text; }
    bool isNumber() const { return kind_ == Kind::Whole || kind_ == Kind::Real; }
    bool isList() const { return kind_ == Kind::List; }
    bool isMap() const { return kind_ == Kind::Map; }

    bool toBool() const;  // false for nothing, 0 and ""
    int toInt(int absent = 0) const;  // numbers out of range are clamped; texts of digits count as numbers
    int64_t toInt64(int64_t absent = 0) const;
    double toDouble(double absent = 0) const;
    std::string toText() const;  // numbers as their shortest decimal text
    const std::string& text() const;  // the text itself; "" for everything else
    std::string text(std::string_view absent) const { return isText() ? text() : std::string(absent); }

    size_t size() const;  // of a list or map
    bool empty() const { return size() == 0; }
    const Value& at(size_t index) const;  // of a list, from 0; of a map, in its own order
    const Value& operator[](std::string_view key) const;  // of a map
    const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    template <std::integral T>  // of a map whose keys are numbers ("1250")
    const Value& operator[](T key) const {
        return byNumber(static_cast<int64_t>(key));
    }
    bool has(std::string_view key) const { return static_cast<bool>((*this)[key]); }
    const std::vector<Value>& items() const;  // of a list; empty for everything else
    const std::vector<Entry>& entries() const;  // of a map, in the file's order; empty for everything else

    std::string toJson() const;
    bool operator==(const Value& other) const;

private:
    struct Table;  // entries with their index
    const Value& byNumber(int64_t key) const;
    Kind kind_ = Kind::Nothing;
    union {
        bool flag_;
        int64_t whole_ = 0;
        double real_;
    };
    std::shared_ptr<const void> data_;  // the string, the std::vector<Value> or the Table, as the kind says
};
