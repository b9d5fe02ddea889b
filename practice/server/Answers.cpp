/*
 * Answers requests from texts that list, for each request, the messages to send back. Scanner cuts
 * a text into names and blocks, read() turns them into entries with an optional condition and
 * replies, and these are kept by the request's number. When a request comes, answer() sends the
 * replies of the first entry that fits, while answerAfter() sends those of all that fit. A reply
 * may name the request's fields with a dollar sign; these are filled in at sending, but tried out
 * at reading, so that mistakes show with file and line.
 */
#include "practice/server/Answers.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include <fmt/format.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/message.h>
#include <google/protobuf/text_format.h>
#include <google/protobuf/util/message_differencer.h>

#include "core/network/Protoer.h"
#include "engine/base/Logger.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::TextFormat;

namespace {

bool isWord(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'; }

struct Block {
    std::string_view text;
    // The line on which the text begins, to which the parser's own line numbers are added.
    int line = 1;
};

// Walks through a text and knows where it is.
class Scanner {
public:
    // Both the text and the file's name are only referred to, so they must outlive the scanner.
    Scanner(std::string_view text, const std::string& file) : text_(text), file_(file) {}

    [[noreturn]] void fail(const std::string& what, int line) const {
        throw std::runtime_error(fmt::format("{}:{}: {}", file_, line, what));
    }
    [[noreturn]] void fail(const std::string& what) const { fail(what, line_); }
    std::string place() const { return fmt::format("{}:{}", file_, line_); }

    // Stops at the next character that is neither blank nor part of a comment; false means the end
    // of the text.
    bool more() {
        while (at_ < text_.size()) {
            if (text_[at_] == '#') skipComment();
            else if (std::string_view(" \t\r\n").find(text_[at_]) == std::string_view::npos) return true;
            else step();
        }
        return false;
    }

    std::string word() {
        more();
        const size_t start = at_;
        while (at_ < text_.size() && isWord(text_[at_])) ++at_;
        // An empty word is an error, so callers may look at name[0] without a check.
        if (at_ == start) fail(at_ < text_.size() ? "a message's name was expected here" : "the text ends too early");
        return std::string(text_.substr(start, at_ - start));
    }

    // What stands between braces; nothing where there are none.
    Block block() {
        // A name without braces is thus read as a message with no fields.
        if (!more() || text_[at_] != '{') return {"", line_};
        step();
        const size_t start = at_;
        const int line = line_;
        // Counts the braces: in "{ a { b } }" the depth goes 1, 2, 1, 0, and the text between the
        // outer ones is returned. Braces in quotes or comments are jumped over and don't count.
        for (int depth = 1; at_ < text_.size(); step()) {
            const char c = text_[at_];
            if (c == '"' || c == '\'') skipText(c);
            if (c == '#') skipComment();
            if (c == '{') ++depth;
            if (c == '}' && --depth == 0) {
                ++at_;
                return {text_.substr(start, at_ - 1 - start), line};
            }
            // A comment may run to the end of the text, where step() would read past it.
            if (at_ >= text_.size()) break;
        }
        fail("the brace that opens here is never closed", line);
    }

private:
    void step() { line_ += text_[at_++] == '\n'; }
    // Stays on the line break, so that step() counts it. Without one it goes to the end.
    void skipComment() { at_ = std::min(text_.find('\n', at_), text_.size()); }
    void skipText(char quote) {  // to its closing quote
        const int line = line_;
        for (++at_; at_ < text_.size() && text_[at_] != quote && text_[at_] != '\n'; ++at_)
            if (text_[at_] == '\\') ++at_;
        // A backslash as the last character moves one past the end, hence the comparison with >=.
        if (at_ >= text_.size() || text_[at_] != quote) fail("a text without its closing quote", line);
    }

    std::string_view text_;
    const std::string& file_;
    size_t at_ = 0;
    int line_ = 1;
};

struct FirstError : google::protobuf::io::ErrorCollector {
    std::string text;
    int line = 0;
    void AddError(int l, google::protobuf::io::ColumnNumber, const std::string& what) override {
        // Only the first error is kept, as later ones often follow from it. An error without a
        // line comes as -1 and is taken for the first line.
        if (text.empty()) text = what, line = std::max(l, 0);
    }
};

std::shared_ptr<Message> parse(
    const Scanner& in, const std::string& name, std::string_view text, int line, TextFormat::ParseInfoTree* where = nullptr) {
    std::shared_ptr<Message> message = Protoer::create(name);
    if (!message) in.fail("there is no message " + name, line);
    FirstError error;
    TextFormat::Parser parser;
    parser.RecordErrorsTo(&error);
    if (where) parser.WriteLocationsTo(where);
    if (!parser.ParseFromString(std::string(text), message.get())) in.fail(name + ": " + error.text, line + error.line);
    return message;
}

// Writes a field so that it can stand after a colon in protobuf's text format: numbers plain,
// strings in quotes, messages in braces, a repeated field of 1 and 2 as [1,2]. An index of -1 is
// how protobuf asks for a field that isn't repeated.
std::string valueText(const Message& request, const FieldDescriptor* field) {
    const auto one = [&](int index) {
        std::string value;
        TextFormat::PrintFieldValueToString(request, field, index, &value);
        return field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE ? "{" + value + "}" : value;
    };
    if (!field->is_repeated()) return one(-1);
    std::string all;
    for (int i = 0; i < request.GetReflection()->FieldSize(request, field); ++i) all += (i ? "," : "") + one(i);
    return "[" + all + "]";
}

// Puts the request's fields in the place of $names; `missing` is told of a name that the request doesn't have.
std::string fillIn(std::string_view text, const Message& request, const std::function<void(const std::string&)>& missing) {
    std::string out;
    char quote = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        // An escaped character is copied along with its backslash, so that an escaped quote
        // doesn't end the text.
        if (quote && c == '\\' && i + 1 < text.size()) {
            out += c;
            out += text[++i];
            continue;
        }
        // Inside quotes only the same mark closes them. Names after a dollar sign are left as they
        // are there.
        if (quote ? c == quote : c == '"' || c == '\'') quote = quote ? 0 : c;
        // The comment is dropped but its line break stays, which keeps the lines in error messages
        // right.
        if (!quote && c == '#')
            while (i + 1 < text.size() && text[i + 1] != '\n') ++i;
        else if (quote || c != '$') out += c;
        else {
            const size_t start = i + 1;
            while (i + 1 < text.size() && isWord(text[i + 1])) ++i;
            const std::string name(text.substr(start, i + 1 - start));
            const FieldDescriptor* field = request.GetDescriptor()->FindFieldByName(name);
            if (field) out += valueText(request, field);
            else missing(name);
        }
    }
    return out;
}

}  // namespace

// Only the fields written in the condition are compared; the request's other fields may have any
// value.
bool Answers::Entry::fits(const Message& request) const {
    return !condition || google::protobuf::util::MessageDifferencer().CompareWithFields(*condition, request, fields, fields);
}

void Answers::Entry::sendTo(const Message& request, const Send& send) const {
    for (const Reply& reply : replies) {
        // A reply without names of fields was parsed once at reading and is sent as it is. Others
        // are filled in and parsed for each request.
        if (reply.text.empty()) {
            send(*reply.message);
            continue;
        }
        std::unique_ptr<Message> message(reply.message->New());
        // No handler for missing names is given, as read() has already refused names that the
        // request doesn't have.
        if (TextFormat::ParseFromString(fillIn(reply.text, request, {}), message.get())) send(*message);
        else Logger::error(place, "does not fit the request:", request.ShortDebugString());
    }
}

void Answers::readFolder(const std::string& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().extension() == ".txt") files.push_back(file.path());
    // A folder is listed in no fixed order. Sorting gives the same order of replies on each start.
    std::sort(files.begin(), files.end());
    for (const auto& file : files) {
        std::stringstream text;
        text << std::ifstream(file).rdbuf();
        read(text.str(), file.filename().string());
    }
}

void Answers::read(std::string_view text, const std::string& file) {
    Scanner in(text, file);
    Entry entry;
    std::string request;  // whose replies are being read
    bool after = false;

    // Files the entry read so far under its request. It runs when the next request begins and once
    // more at the end of the text, as nothing else marks where an entry stops.
    const auto finish = [&] {
        if (request.empty()) return;
        auto& all = (after ? after_ : answers_)[Protoer::number(*Protoer::create(request))];
        for (const Entry& other : all) {
            const bool same = !entry.condition == !other.condition && entry.fields == other.fields &&
                (!entry.condition || entry.fits(*other.condition));
            // Of two equal conditions the second could not be reached in answers_. In after_ both
            // are sent, so there it is allowed.
            if (same && !after)
                throw std::runtime_error(fmt::format("{}: {} is answered in {} already", entry.place, request, other.place));
        }
        // Without this an entry that fits all would hide those after it. With x: 1 and an entry
        // without condition in the list, x: 2 goes between them. Only the last needs a look, since
        // a second one without condition is refused above.
        const bool last = after || !entry.condition || all.empty() || all.back().condition;  // those with a condition come first
        all.insert(last ? all.end() : all.end() - 1, std::move(entry));
    };

    while (in.more()) {
        const std::string place = in.place();
        std::string name = in.word();
        if (name[0] == 's') {
            if (request.empty()) in.fail(name + " stands before any request");
            const Block block = in.block();
            // An empty request stands in for a real one, so that wrong names and values that can't
            // be parsed are found now.
            const auto empty = Protoer::create(request);
            const std::string filled = fillIn(
                block.text, *empty, [&](const std::string& field) { in.fail(request + " has no field " + field, block.line); });
            const bool ownFields = block.text.find('$') != std::string_view::npos;
            // The parsed message also tells sendTo which type to create when the text has to be
            // filled in.
            entry.replies.push_back({parse(in, name, filled, block.line), ownFields ? std::string(block.text) : ""});
            continue;
        }
        // Has to run before `after` and `request` change, since it files the old entry by them.
        finish();
        after = name == "after";
        if (after) name = in.word();
        if (name[0] != 'c' || !Protoer::create(name)) in.fail("there is no request " + name);
        request = name;
        entry = {.place = place};
        const Block block = in.block();
        TextFormat::ParseInfoTree where;
        const auto condition = parse(in, name, block.text, block.line, &where);
        for (int i = 0; i < condition->GetDescriptor()->field_count(); ++i) {
            const FieldDescriptor* field = condition->GetDescriptor()->field(i);
            // A field that isn't in the text has line -1. Asking for the place rather than the
            // value lets a written "lev: 0" count as a condition, though 0 is also the default.
            if (where.GetLocation(field, field->is_repeated() ? 0 : -1).line >= 0) entry.fields.push_back(field);
        }
        if (!entry.fields.empty()) entry.condition = condition;
        // The loop goes by the order of declaration, which needn't be that of the numbers.
        std::sort(entry.fields.begin(), entry.fields.end(), [](auto* a, auto* b) { return a->number() < b->number(); });
    }
    finish();
}

std::string Answers::place(int number) const {
    auto found = answers_.find(number);
    // The list has at least one entry, because finish() adds one whenever it makes a list.
    return found == answers_.end() ? "" : found->second.front().place;
}

// False means that nothing was sent, either because the number is unknown or because no condition
// fits.
bool Answers::answer(int number, const Message& request, const Send& send) const {
    auto found = answers_.find(number);
    if (found == answers_.end()) return false;
    for (const Entry& entry : found->second) {
        if (!entry.fits(request)) continue;
        entry.sendTo(request, send);
        return true;
    }
    return false;
}

void Answers::answerAfter(int number, const Message& request, const Send& send) const {
    auto found = after_.find(number);
    if (found == after_.end()) return;
    for (const Entry& entry : found->second)
        if (entry.fits(request)) entry.sendTo(request, send);
}

std::vector<std::shared_ptr<const Message>> Answers::messages(std::string_view text) {
    // There is no file here, so errors are reported under the first 60 bytes of the text.
    const std::string file(text.substr(0, 60));
    Scanner in(text, file);
    std::vector<std::shared_ptr<const Message>> all;
    while (in.more()) {
        const std::string name = in.word();
        if (name[0] != 's') in.fail("the server sends no " + name);
        const Block block = in.block();
        all.push_back(parse(in, name, block.text, block.line));
    }
    return all;
}
