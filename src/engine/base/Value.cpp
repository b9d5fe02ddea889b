/*
 * Implements a value that is nothing, a flag, a number, a text, a list or a map, and reads and
 * writes it as text. JsonBuilder assembles values from parser events on a stack of open
 * containers, while LiteralReader descends recursively through the table form. Both end in
 * Value::list() or Value::map(), which put the contents into constant shared storage; the kind
 * tells what that storage holds and so which cast is right. Map keys are always texts, so numbers
 * used as keys are turned into digits first. Reading a value never fails: a wrong kind or a
 * missing entry gives a default.
 */
#include "engine/base/Value.h"

#include <charconv>
#include <limits>

#include <nlohmann/json.hpp>

namespace {

constexpr int MAX_DEPTH = 100;  // of nested lists and maps: taking a value apart again needs as many calls

// Drops the fraction and stays in range, because casting NaN or a number that is too large is
// undefined.
int64_t clampWhole(double number) {
    if (std::isnan(number)) return 0;
    // The bound is 2^63 itself: the largest int64_t has no exact double and would be rounded up to
    // it.
    if (number >= 9223372036854775808.0) return std::numeric_limits<int64_t>::max();
    if (number <= -9223372036854775808.0) return std::numeric_limits<int64_t>::min();
    return static_cast<int64_t>(number);
}

std::string numberText(double number) {
    // Whole reals lose their fraction: 3.0 becomes "3", so as a key it matches the whole number 3.
    // The limit keeps the cast in range; infinity and NaN fall through to fmt.
    if (number == std::trunc(number) && std::abs(number) < 1e15) return std::to_string(static_cast<int64_t>(number));
    return fmt::format("{}", number);
}

// A text that is a decimal number and nothing else: a whole one where it fits.
Value parseNumber(std::string_view text) {
    std::string_view digits = text;
    if (!digits.empty() && digits[0] == '-') digits.remove_prefix(1);
    // from_chars would also accept "inf" and "nan", so a digit or a point must come first. A
    // leading plus is refused here too.
    if (digits.empty() || !((digits[0] >= '0' && digits[0] <= '9') || digits[0] == '.')) return {};
    const char* end = text.data() + text.size();
    int64_t whole = 0;
    // Fails for "1.5", where text is left over, and for 9223372036854775808, which is out of
    // range; both are then read as a real.
    if (auto [rest, fault] = std::from_chars(text.data(), end, whole); fault == std::errc() && rest == end) return whole;
    double real = 0;
    auto [rest, fault] = std::from_chars(text.data(), end, real);
    return fault == std::errc() && rest == end ? Value(real) : Value();
}

}  // namespace

// Small maps are searched from the front; larger ones have a hash table of entry numbers beside them.
struct Value::Table {
    // Keeps the order in which the keys first came; entries() and at() show this order.
    std::vector<Entry> entries;
    std::vector<uint32_t> slots;  // entry number + 1, 0: free

    // The number of slots is a power of two and at least twice the number of entries: 9 entries
    // get 32 slots, since 16 is less than 18. The table is therefore never full, and every search
    // ends at a free slot.
    explicit Table(std::vector<Entry> all) {
        if (all.size() > 8) {
            size_t count = 16;
            while (count < all.size() * 2) count *= 2;
            slots.resize(count);
        }
        entries.reserve(all.size());
        for (Entry& entry : all) {
            uint32_t* slot = nullptr;
            // A key that comes again replaces the value but keeps the first place, so keys are
            // unique afterwards.
            if (const Value* earlier = find(entry.first, &slot)) {
                *const_cast<Value*>(earlier) = std::move(entry.second);
                continue;
            }
            entries.push_back(std::move(entry));
            // The size after the push is the entry number + 1, as the slots expect. Small maps
            // have no slots and leave the pointer null.
            if (slot) *slot = static_cast<uint32_t>(entries.size());
        }
    }

    // Casting const away is harmless here: without a `free` pointer the search writes nothing.
    const Value* find(std::string_view key) const { return const_cast<Table*>(this)->find(key, nullptr); }

private:
    // `free` gets the place where the key belongs when it is not there yet.
    const Value* find(std::string_view key, uint32_t** free) {
        if (slots.empty()) {
            for (const Entry& entry : entries)
                if (entry.first == key) return &entry.second;
            return nullptr;
        }
        // With a power of two the mask does the work of a remainder.
        size_t mask = slots.size() - 1;
        size_t place = std::hash<std::string_view>()(key) & mask;
        // On a collision the search moves on to the next slot and wraps at the end. Nothing is
        // ever removed, so a free slot proves that the key is missing.
        for (; slots[place]; place = (place + 1) & mask)
            if (const Entry& entry = entries[slots[place] - 1]; entry.first == key) return &entry.second;
        if (free) *free = &slots[place];
        return nullptr;
    }
};

namespace {

// Builds a Value from the events of the JSON reader.
class JsonBuilder final : public nlohmann::json_sax<nlohmann::json> {
public:
    Value result;
    std::string error;

    bool null() override { return add({}); }
    bool boolean(bool flag) override { return add(flag); }
    bool number_integer(int64_t number) override { return add(number); }
    bool number_unsigned(uint64_t number) override {
        // Numbers above the int64_t range become reals and may lose their last digits.
        return number > uint64_t(std::numeric_limits<int64_t>::max()) ? add(static_cast<double>(number)) : add(static_cast<int64_t>(number));
    }
    bool number_float(double number, const std::string&) override { return add(number); }
    bool string(std::string& text) override { return add(std::move(text)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return open(true); }
    bool start_array(size_t) override { return open(false); }
    bool key(std::string& key) override {
        // The value is not known yet; add() or close() fills this last entry once it has been
        // read.
        open_.back().entries.emplace_back(std::move(key), Value());
        return true;
    }
    bool end_object() override { return close(); }
    bool end_array() override { return close(); }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception& fault) override {
        error = fault.what();
        return false;
    }

private:
    // A list or map whose end has not been read; only one of the two vectors is used.
    struct Open {
        bool isMap;
        std::vector<Value::Entry> entries;
        std::vector<Value> items;
    };
    std::vector<Open> open_;

    bool open(bool isMap) {
        // Returning false stops the parser. At most 100 containers can be open at once.
        if (open_.size() >= MAX_DEPTH) {
            error = "nested too deeply";
            return false;
        }
        open_.push_back({isMap, {}, {}});
        return true;
    }
    bool close() {
        // Taken off the stack first, so that add() puts the finished container into its parent, or
        // into `result` if it was the outermost.
        Open done = std::move(open_.back());
        open_.pop_back();
        return add(done.isMap ? Value::map(std::move(done.entries)) : Value::list(std::move(done.items)));
    }
    // Every finished value passes through here: with nothing open it is the result, in a map it
    // completes the last key, in a list it is appended.
    bool add(Value value) {
        if (open_.empty()) result = std::move(value);
        else if (open_.back().isMap) open_.back().entries.back().second = std::move(value);
        else open_.back().items.push_back(std::move(value));
        return true;
    }
};

// Reads the table form: {name = value, [key] = value, value}.
class LiteralReader {
public:
    explicit LiteralReader(std::string_view text) : text_(text) {}

    Value read(std::string* error) {
        // The outermost braces may be left out, so reading starts inside a map. What is left over
        // afterwards, such as a stray "}", is a fault.
        Value result = fields(0);
        if (!fault_ && at_ < text_.size()) fail("a comma or the end");
        if (fault_) {
            if (error) *error = fmt::format("expected {} at byte {}", fault_, at_);
            return {};
        }
        return result;
    }

private:
    std::string_view text_;
    size_t at_ = 0;
    const char* fault_ = nullptr;

    void fail(const char* expected) {
        // Only the first fault counts; those after it are mostly its consequences.
        if (!fault_) fault_ = expected;
    }
    // Skips blanks and shows the next character without taking it. At the end it gives '\0', which
    // could also stand in the text, so callers compare at_ with the size as well.
    char next() {
        while (at_ < text_.size() && (text_[at_] == ' ' || (text_[at_] >= '\t' && text_[at_] <= '\r'))) ++at_;
        return at_ < text_.size() ? text_[at_] : '\0';
    }
    bool take(char wanted) {
        if (next() != wanted || at_ == text_.size()) return false;
        ++at_;
        return true;
    }

    static bool isNameStart(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

    // Up to the closing brace or the end of the text, neither of which it takes.
    Value fields(int depth) {
        // Stops the recursion before hostile or damaged nesting can exhaust the stack.
        if (depth > MAX_DEPTH) return fail("fewer nested braces"), Value();
        std::vector<Value::Entry> entries;
        // Counts only the values without a key, from 1: {5, a = 6, 7} has the keys "1", "a" and
        // "2".
        int64_t position = 0;
        while (!fault_ && next() != '}' && at_ < text_.size()) {
            if (take('[')) {
                Value key = value(depth);
                if (key.isMap()) fail("a number or a text as the key");
                if (!take(']')) fail("]");
                if (!take('=')) fail("=");
                // The key becomes text, so [1] and the first value without a key are the same
                // entry, and the later one wins.
                entries.emplace_back(key.toText(), value(depth));
            } else if (isNameStart(next())) {
                size_t start = at_;
                while (at_ < text_.size() && (isNameStart(text_[at_]) || (text_[at_] >= '0' && text_[at_] <= '9'))) ++at_;
                std::string name(text_.substr(start, at_ - start));
                if (!take('=')) fail("=");
                entries.emplace_back(std::move(name), value(depth));
            } else {
                entries.emplace_back(std::to_string(++position), value(depth));
                // A text that consists of one braced table stands for that table itself, not for a
                // map with the table under "1". A comma after it makes it an entry again.
                bool alone = depth == 0 && position == 1 && entries.size() == 1 && entries[0].second.isMap();
                if (alone && next() == '\0' && at_ == text_.size()) return std::move(entries[0].second);
            }
            // A separator after the last value is allowed. Without one the loop ends, and the
            // caller reports whatever is not the end or its closing brace.
            if (!take(',') && !take(';')) break;
        }
        // This form has no lists: values in a row become a map with the keys "1", "2" and so on,
        // and an empty text gives an empty map.
        return Value::map(std::move(entries));
    }

    Value value(int depth) {
        if (fault_) return {};
        // Also skips the blanks, so that at_ stands on the first character for the steps below.
        char first = next();
        if (take('{')) {
            Value map = fields(depth + 1);
            if (!take('}')) fail("}");
            return map;
        }
        // quoted() counts on at_ standing on the opening quote.
        if (first == '"' || first == '\'') return quoted();
        size_t start = at_;
        while (
            at_ < text_.size() && (isNameStart(text_[at_]) || std::string_view("0123456789.+-").find(text_[at_]) != std::string_view::npos))
            ++at_;
        const std::string_view word = text_.substr(start, at_ - start);
        if (word == "true" || word == "false") return word == "true";
        Value number = parseNumber(word);
        // Goes back to the start of the word, so that the message names its place and not its end.
        if (!number) at_ = start, fail("a value");
        return number;
    }

    Value quoted() {
        std::string out;
        char quote = text_[at_++];
        while (at_ < text_.size() && text_[at_] != quote) {
            char c = text_[at_++];
            if (c != '\\' || at_ == text_.size()) {
                out += c;
                continue;
            }
            c = text_[at_++];
            // Up to three decimal digits give one byte: "\065" is "A". Reading stops earlier at
            // anything that is no digit.
            if (c >= '0' && c <= '9') {
                int code = c - '0';
                for (int i = 0; i < 2 && at_ < text_.size() && text_[at_] >= '0' && text_[at_] <= '9'; ++i)
                    code = code * 10 + (text_[at_++] - '0');
                out += static_cast<char>(code);
            } else {
                // Any other character stands for itself, which covers quotes and the backslash.
                out += c == 'n' ? '\n' : c == 't' ? '\t' : c == 'r' ? '\r' : c;
            }
        }
        // The loop also ends with the text, and then there is no quote left to take.
        if (!take(quote)) fail("the end of a text");
        return out;
    }
};

// What lookups return a reference to when there is nothing to find; this lets calls such as
// value["a"]["b"] go on without a check in between.
const Value NOTHING;
const std::string NO_TEXT;
const std::vector<Value> NO_ITEMS;
const std::vector<Value::Entry> NO_ENTRIES;

}  // namespace

Value::Value(std::string text) : kind_(Kind::Text), data_(std::make_shared<const std::string>(std::move(text))) {}

// The kind and the storage must be set together, since items() casts by the kind alone.
Value Value::list(std::vector<Value> items) {
    Value value;
    value.kind_ = Kind::List;
    value.data_ = std::make_shared<const std::vector<Value>>(std::move(items));
    return value;
}

Value Value::map(std::vector<Entry> entries) {
    Value value;
    value.kind_ = Kind::Map;
    value.data_ = std::make_shared<const Table>(std::move(entries));
    return value;
}

// `error` is written only on failure and may be null; the result is then an empty value, whatever
// had been built before.
Value Value::parseJson(std::string_view text, std::string* error) {
    JsonBuilder builder;
    if (nlohmann::json::sax_parse(text.begin(), text.end(), &builder)) return std::move(builder.result);
    if (error) *error = std::move(builder.error);
    return {};
}

Value Value::parseLiteral(std::string_view text, std::string* error) { return LiteralReader(text).read(error); }

bool Value::toBool() const {
    switch (kind_) {
        case Kind::Nothing: return false;
        case Kind::Flag: return flag_;
        case Kind::Whole: return whole_ != 0;
        case Kind::Real: return real_ != 0;
        case Kind::Text: return !text().empty();
        default: return true;
    }
}

int Value::toInt(int absent) const {
    // Clamps instead of cutting off bits: 3000000000 becomes 2147483647.
    return static_cast<int>(std::clamp<int64_t>(toInt64(absent), std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

int64_t Value::toInt64(int64_t absent) const {
    switch (kind_) {
        case Kind::Flag: return flag_;
        case Kind::Whole: return whole_;
        case Kind::Real: return clampWhole(real_);
        case Kind::Text: {
            // A text counts as a number only if it is one from end to end: "12.9" gives 12, "12
            // apples" gives `absent`.
            Value number = parseNumber(text());
            return number ? number.toInt64() : absent;
        }
        default: return absent;
    }
}

double Value::toDouble(double absent) const {
    switch (kind_) {
        case Kind::Flag: return flag_;
        case Kind::Whole: return static_cast<double>(whole_);
        case Kind::Real: return real_;
        case Kind::Text: {
            Value number = parseNumber(text());
            return number ? number.toDouble() : absent;
        }
        default: return absent;
    }
}

std::string Value::toText() const {
    switch (kind_) {
        case Kind::Flag: return flag_ ? "true" : "false";
        case Kind::Whole: return std::to_string(whole_);
        case Kind::Real: return numberText(real_);
        // Lists, maps and nothing give an empty text; toJson() is the one that writes out their
        // contents.
        default: return text();
    }
}

const std::string& Value::text() const { return isText() ? *static_cast<const std::string*>(data_.get()) : NO_TEXT; }

// Counts items or entries; for a text, as for any other kind that is no container, it is 0.
size_t Value::size() const { return isList() ? items().size() : entries().size(); }

// Counts from 0, for maps in the order of the entries. This is not a lookup by key: the entry
// under "1" is found by byNumber(1).
const Value& Value::at(size_t index) const {
    if (isList()) return index < items().size() ? items()[index] : NOTHING;
    return index < entries().size() ? entries()[index].second : NOTHING;
}

const Value& Value::operator[](std::string_view key) const {
    const Value* found = isMap() ? static_cast<const Table*>(data_.get())->find(key) : nullptr;
    return found ? *found : NOTHING;
}

const Value& Value::byNumber(int64_t key) const {
    // The longest number, the smallest int64_t, has 20 characters with its sign, so to_chars
    // always has room. It adds no ending zero, so the length is passed on.
    char digits[24];
    char* end = std::to_chars(digits, digits + sizeof digits, key).ptr;
    return (*this)[std::string_view(digits, end - digits)];
}

const std::vector<Value>& Value::items() const { return isList() ? *static_cast<const std::vector<Value>*>(data_.get()) : NO_ITEMS; }

const std::vector<Value::Entry>& Value::entries() const { return isMap() ? static_cast<const Table*>(data_.get())->entries : NO_ENTRIES; }

namespace {

void writeJson(const Value& value, std::string& out) {
    switch (value.kind()) {
        case Value::Kind::Nothing: out += "null"; break;
        // The library does the escaping. Its `replace` mode turns broken UTF-8 into U+FFFD, where
        // the default would throw.
        case Value::Kind::Text: out += nlohmann::json(value.text()).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace); break;
        // JSON has no infinity and no NaN.
        case Value::Kind::Real: out += std::isfinite(value.toDouble()) ? value.toText() : "null"; break;
        case Value::Kind::List:
            out += '[';
            for (const Value& item : value.items()) {
                // No written item ends in "[", since a text ends in a quote and a list in "]". The
                // bracket is therefore last only before the first item.
                if (out.back() != '[') out += ',';
                writeJson(item, out);
            }
            out += ']';
            break;
        case Value::Kind::Map: {
            out += '{';
            bool first = true;
            for (const auto& [key, item] : value.entries()) {
                if (!first) out += ',';
                first = false;
                // The key is written as a text value and so gets the same quotes and escapes.
                writeJson(key, out);
                out += ':';
                writeJson(item, out);
            }
            out += '}';
            break;
        }
        // Flags and whole numbers already read in JSON as toText() gives them.
        default: out += value.toText();
    }
}

}  // namespace

std::string Value::toJson() const {
    std::string out;
    writeJson(*this, out);
    return out;
}

bool Value::operator==(const Value& other) const {
    // Two whole numbers are compared exactly, since large ones may become equal as doubles.
    // Otherwise the number counts and not its kind: 1 equals 1.0.
    if (isNumber() && other.isNumber())
        return kind_ == other.kind_ && kind_ == Kind::Whole ? whole_ == other.whole_ : toDouble() == other.toDouble();
    if (kind_ != other.kind_) return false;
    // Shared storage spares the walk through the contents.
    if (data_ && data_ == other.data_) return true;
    switch (kind_) {
        case Kind::Flag: return flag_ == other.flag_;
        case Kind::Text: return text() == other.text();
        case Kind::List: return items() == other.items();
        case Kind::Map:  // the order of the entries does not count
            // Keys are unique in each map, so equal sizes and a match for every entry here leave
            // no room for an extra one there.
            return size() == other.size() && std::all_of(entries().begin(), entries().end(), [&](const Entry& entry) {
                const Value* found = static_cast<const Table*>(other.data_.get())->find(entry.first);
                return found && *found == entry.second;
            });
        default: return true;
    }
}
