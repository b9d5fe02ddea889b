/*
 * Keeps the private lines of a pair of roles in a text file, written as a literal that
 * Value::parseLiteral reads back. Saving passes each record through the written overloads, which
 * walk its protobuf message by reflection and put down field names and values; loading parses the
 * text and lets the read overloads fill a fresh message by those names. Both directions must agree
 * on names and field types. The object holds just the path, so load and save go to the disk on
 * each call.
 */
#include "ctrl/social/ChatHistory.h"

#include <cctype>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

constexpr std::string_view kBegin = "return ";

// Server ids come from other players: nothing of them leads to another folder.
std::string fileName(const std::string& serverId) {
    // Any byte but a letter, digit or underscore becomes a dash and two hex digits: "a/b" gives
    // "a-2fb". A dash itself becomes "-2d", so different ids keep different names.
    std::string name;
    for (const char c : serverId)
        name += std::isalnum(static_cast<unsigned char>(c)) || c == '_' ? std::string(1, c)
                                                                        : fmt::format("-{:02x}", static_cast<unsigned char>(c));
    return name;
}

std::string quoted(const std::string& text) {
    std::string out = "\"";
    for (const char c : text) {
        if (c == '\\' || c == '"') out += '\\', out += c;
        else if (c == '\n') out += "\\n";
        else if (c == '\r') out += "\\r";
        else if (c == '\t') out += "\\t";
        else out += c;
    }
    return out + "\"";
}

std::string written(const Message& message);
std::string written(const Message& message, const FieldDescriptor& field, int at) {
    const auto& look = *message.GetReflection();
    // A position of -1 marks a single field. Reflection has separate getters for single and
    // repeated fields and aborts when the wrong kind is used.
    const bool isList = at >= 0;
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
            return std::to_string(isList ? look.GetRepeatedInt32(message, &field, at) : look.GetInt32(message, &field));
        case FieldDescriptor::CPPTYPE_INT64:
            return std::to_string(isList ? look.GetRepeatedInt64(message, &field, at) : look.GetInt64(message, &field));
        case FieldDescriptor::CPPTYPE_STRING:
            return quoted(isList ? look.GetRepeatedString(message, &field, at) : look.GetString(message, &field));
        // Whatever is not int32, int64 or string is taken for a nested message, so a field of
        // another type, such as bool, needs its own case here and in read.
        default: return written(isList ? look.GetRepeatedMessage(message, &field, at) : look.GetMessage(message, &field));
    }
}
std::string written(const Message& message) {
    std::string out = "{";
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const FieldDescriptor& field = *message.GetDescriptor()->field(i);
        out += (i ? "," : "") + std::string(field.name()) + "=";
        if (!field.is_repeated()) {
            out += written(message, field, -1);
            continue;
        }
        out += "{";
        for (int at = 0; at < message.GetReflection()->FieldSize(message, &field); ++at)
            out += (at ? "," : "") + written(message, field, at);
        out += "}";
    }
    return out + "}";
}

void read(const Value& from, Message& message);
void read(const Value& from, Message& message, const FieldDescriptor& field) {
    const auto& look = *message.GetReflection();
    // For a list each call appends one element, so the message must start out empty.
    const bool isList = field.is_repeated();
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
            return isList ? look.AddInt32(&message, &field, from.toInt()) : look.SetInt32(&message, &field, from.toInt());
        case FieldDescriptor::CPPTYPE_INT64:
            return isList ? look.AddInt64(&message, &field, from.toInt64()) : look.SetInt64(&message, &field, from.toInt64());
        case FieldDescriptor::CPPTYPE_STRING:
            return isList ? look.AddString(&message, &field, from.toText()) : look.SetString(&message, &field, from.toText());
        default: return read(from, isList ? *look.AddMessage(&message, &field) : *look.MutableMessage(&message, &field));
    }
}
void read(const Value& from, Message& message) {
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const FieldDescriptor& field = *message.GetDescriptor()->field(i);
        // The lookup goes by name, not field number: renaming a protobuf field cuts it off from
        // files already written.
        const Value& value = from[field.name()];
        if (!field.is_repeated()) read(value, message, field);
        else
            for (const auto& [position, item] : value.entries()) read(item, message, field);
    }
}

// The fields line and dinner are not written, so a loaded record has their defaults.
std::string written(const ChatRecord& r) {
    return fmt::format(
        "{{isPrivate=true,isReadVoice={},show_msg_time={},isAddFriendMsg={},sendType={},time={},rid={},srv_id={},msg={},protoData={}}}",
        int{r.isReadVoice}, r.show_msg_time, r.isAddFriendMsg, r.sendType, r.protoData.time(), r.protoData.rid(),
        quoted(r.protoData.srv_id()), quoted(r.msg), written(r.protoData));
}

}  // namespace

ChatHistory::ChatHistory(const Key& own, const Key& peer)
    : file_(fmt::format(
          "{}chatCache/{}_{}_{}_{}.dat", Files::writablePath(), own.first, fileName(own.second), peer.first, fileName(peer.second))) {}

std::deque<ChatRecordRef> ChatHistory::load() const {
    std::deque<ChatRecordRef> records;
    const auto text = Files::read(file_);
    if (!text) return records;
    const Value all = text->starts_with(kBegin) ? Value::parseLiteral(std::string_view(*text).substr(kBegin.size())) : Value();
    if (!all) {
        Logger::info("delete error chat cache:", file_);
        remove();
    }
    for (const auto& [position, row] : all.entries()) {
        // A row without a table for the message is skipped, and the other rows still load.
        if (!row["protoData"].isMap()) continue;
        auto record = std::make_shared<ChatRecord>(ChatRecord{.msg = row["msg"].text(),
            .sendType = row["sendType"].toInt(),
            .isReadVoice = row["isReadVoice"].toBool(),
            .isPrivate = true,
            .show_msg_time = row["show_msg_time"].toBool(),
            .isAddFriendMsg = row["isAddFriendMsg"].toBool()});
        read(row["protoData"], record->protoData);
        // The row has no sendTime of its own; it is taken again from the server time inside the
        // message.
        record->sendTime = record->protoData.srv_time();
        records.push_back(std::move(record));
    }
    return records;
}

void ChatHistory::save(const std::deque<ChatRecordRef>& records) const {
    std::string text(kBegin);
    // The text is still as long as kBegin just for the first record, which opens the outer brace;
    // two records give "return {{...},{...}}".
    for (const ChatRecordRef& record : records) text += (text.size() == kBegin.size() ? "{" : ",") + written(*record);
    Files::write(file_, text + "}");
}

void ChatHistory::remove() const { Files::remove(file_); }
