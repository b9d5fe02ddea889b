/*
 * Turns protobuf messages into length-prefixed frames and takes a byte stream apart again. The
 * number in a frame comes from the digits in the type's name; on the way back, that number and the
 * reader's kind letter give the name of the type to create. Reader::add gathers bytes until a
 * frame is whole, then parse fills the reused object for that number and bounds its amounts before
 * the handler sees it.
 */
#include "core/network/Protoer.h"

#include <charconv>

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include "engine/base/Logger.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {

// Fields that do not parse are reported below, once and with the message's name.
[[maybe_unused]] const auto quiet = google::protobuf::SetLogHandler(nullptr);

void putWhole(uint32_t value, char* at) {
    for (int i = 0; i < 4; ++i) at[i] = static_cast<char>(value >> (24 - 8 * i));
}

// The cast to uint8_t matters where char is signed: a byte of 200 would otherwise widen to a
// negative number and set the higher bits of the result.
uint32_t wholeAt(const char* at) {
    uint32_t value = 0;
    for (int i = 0; i < 4; ++i) value = value << 8 | static_cast<uint8_t>(at[i]);
    return value;
}

bool isIdentity(const FieldDescriptor& field) { return field.name().ends_with("id") || field.name().ends_with("ids"); }

// Who adds, compares or scales what a message counts must not leave the range of its type, whatever the server sends. So
// these are the bounds of all whole numbers but identities, also of the messages within; lists of bare numbers hold codes.
// The lower one of int32 leaves room for a difference.
constexpr int64_t kMostAmount = 1'000'000'000'000'000;
// The widest difference is 2,000,000,000 + 100,000,000 = 2,100,000,000, still below the int32
// limit of 2,147,483,647.
constexpr int32_t kLeastNumber = -100'000'000, kMostNumber = 2'000'000'000;

void limitAmounts(Message& message) {
    const auto& type = *message.GetDescriptor();
    const auto& fields = *message.GetReflection();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* field = type.field(i);
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            // HasField comes first because MutableMessage would create a field that was not sent;
            // in a type that contains itself the descent would then have no end.
            if (!field->is_repeated() && fields.HasField(message, field)) limitAmounts(*fields.MutableMessage(&message, field));
            for (int k = 0, count = field->is_repeated() ? fields.FieldSize(message, field) : 0; k < count; ++k)
                limitAmounts(*fields.MutableRepeatedMessage(&message, field, k));
        } else if (field->is_repeated()) {
            continue;
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64) {
            const int64_t given = fields.GetInt64(message, field), value = std::clamp(given, -kMostAmount, kMostAmount);
            if (value != given && !isIdentity(*field)) fields.SetInt64(&message, field, value);
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) {
            const int32_t given = fields.GetInt32(message, field), value = std::clamp(given, kLeastNumber, kMostNumber);
            if (value != given && !isIdentity(*field)) fields.SetInt32(&message, field, value);
        }
    }
}

}  // namespace

int Protoer::number(const Message& message) {
    const std::string& name = message.GetDescriptor()->name();
    int number = 0;
    std::from_chars(name.data() + 1, name.data() + name.size(), number);
    return number;
}

void Protoer::encode(const Message& message, std::string& out) {
    const size_t start = out.size();
    out.append(8, '\0');
    message.AppendToString(&out);
    // Counts the number's four bytes but not its own: 10 bytes of fields make out grow by 18 and
    // give a length of 14. A message without content gives 4, the least that Reader::add accepts.
    const size_t length = out.size() - start - 4;
    if (length > kMaxSize) {
        Logger::error("Too large to be sent:", message.GetDescriptor()->name(), length, "bytes");
        out.resize(start);
        return;
    }
    putWhole(static_cast<uint32_t>(length), out.data() + start);
    putWhole(static_cast<uint32_t>(number(message)), out.data() + start + 4);
}

std::unique_ptr<Message> Protoer::create(std::string_view name) {
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("msg." + std::string(name));
    if (!type) return nullptr;
    return std::unique_ptr<Message>(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

Protoer::Reader::Reader(char kind) : kind_(kind) {}
Protoer::Reader::~Reader() = default;

void Protoer::Reader::clear() {
    rest_.clear();
    ++generation_;
}

const Message* Protoer::Reader::parse(uint32_t number, std::string_view fields) {
    auto known = messages_.find(number);
    if (known == messages_.end()) {
        auto made = create(kind_ + std::to_string(number));
        if (!made) {
            Logger::warn("Unknown message:", number, "with", fields.size(), "bytes");
            return nullptr;
        }
        known = messages_.emplace(number, std::move(made)).first;
    }
    // ParseFromArray clears the object first, so nothing of the previous message of this type is
    // left in it.
    if (known->second->ParseFromArray(fields.data(), static_cast<int>(fields.size()))) {
        limitAmounts(*known->second);
        return known->second.get();
    }
    Logger::warn("Unreadable message:", number, "with", fields.size(), "bytes");
    return nullptr;
}

bool Protoer::Reader::add(std::string_view bytes, const std::function<void(int, const Message&)>& handler) {
    rest_.append(bytes);
    const int generation = generation_;
    size_t at = 0;
    while (rest_.size() - at >= 4) {
        const uint32_t length = wholeAt(rest_.data() + at);
        if (length < 4 || length > kMaxSize) {
            Logger::error("The stream is broken: a message of", length, "bytes");
            clear();
            return false;
        }
        // Too little for the whole message: with 6 bytes there and a length of 14, 2 < 14, so the
        // rest waits for the next call.
        if (rest_.size() - at - 4 < length) break;
        const uint32_t number = wholeAt(rest_.data() + at + 4);
        const Message* message = parse(number, std::string_view(rest_).substr(at + 8, length - 4));
        // Moves on before the check, so that a message that could not be read is stepped over
        // instead of met again.
        at += 4 + length;
        if (!message) continue;
        handler(static_cast<int>(number), *message);
        // The handler called clear, which emptied rest_: the offset no longer fits it, so neither
        // may be used further here.
        if (generation != generation_) return true;
    }
    rest_.erase(0, at);
    return true;
}
