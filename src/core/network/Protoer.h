// The wire form of messages: four bytes of length (of what follows, the highest byte first), four bytes
// with the message's number, and the fields in protobuf encoding. The side that opens the connection first
// sends its fixed client-kind text.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace google::protobuf {
class Message;
}

class Protoer {
public:
    static constexpr size_t kMaxSize = 1 << 20;

    static int number(const google::protobuf::Message& message);  // 10100 for c10100 and s10100
    // Appends; a message over the limit is left out, with one log line.
    static void encode(const google::protobuf::Message& message, std::string& out);

    // An empty message by its name ("c10100"); nothing for an unknown name.
    static std::unique_ptr<google::protobuf::Message> create(std::string_view name);

    // Takes a stream apart. `kind` is 's' on the client's side and 'c' on the server's.
    class Reader {
    public:
        explicit Reader(char kind);
        ~Reader();
        // Calls `handler` for each whole message, in order; the message lives for the call only. An unknown number
        // or fields that do not parse cost one log line and that message; false when the stream itself is
        // beyond repair (a length that cannot be): the connection must end. The handler may close the
        // connection: `clear` then drops the rest.
        bool add(std::string_view bytes, const std::function<void(int number, const google::protobuf::Message&)>& handler);
        void clear();

    private:
        const google::protobuf::Message* parse(uint32_t number, std::string_view fields);

        char kind_;
        std::string rest_;
        int generation_ = 0;
        // One object for each type that has come: it keeps its memory from one message to the next.
        std::unordered_map<uint32_t, std::unique_ptr<google::protobuf::Message>> messages_;
    };
};
