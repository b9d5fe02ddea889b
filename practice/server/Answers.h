// Answers that need no code, from the text files in answers/:
//
//     # 签到                       a comment
//     c12583                       a request ...
//         s12583 { num: 3 }        ... and its replies, in protobuf's text form
//     c12584 { type: 2 }           for requests with these fields; a plain c12584 answers all others
//         s12584 { type: $type }   $type is the request's own field
//     after c10200                 goes out as well when c10200 has been answered, in whatever place that is done
//         s12585 {}
//
// A request without replies is taken in silence. What is wrong in a text throws std::runtime_error, with
// the file and the line.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace google::protobuf {
class Message;
class FieldDescriptor;
}

class Answers {
public:
    using Message = google::protobuf::Message;
    using Send = std::function<void(const Message&)>;

    void readFolder(const std::string& folder);
    void read(std::string_view text, const std::string& file);

    // Where a request is answered ("daily.txt:12"); "" where it is not.
    std::string place(int number) const;
    bool answer(int number, const Message& request, const Send& send) const;  // false when nothing fits
    void answerAfter(int number, const Message& request, const Send& send) const;

    // Some messages of the server: "s12583 { num: 3 } s12584 {}".
    static std::vector<std::shared_ptr<const Message>> messages(std::string_view text);

private:
    struct Reply {
        std::shared_ptr<const Message> message;
        std::string text;  // only where the request's fields are to be filled in
    };
    struct Entry {
        std::string place;
        std::shared_ptr<const Message> condition;  // nothing: for every request
        std::vector<const google::protobuf::FieldDescriptor*> fields;  // those that the condition names
        std::vector<Reply> replies;
        bool fits(const Message& request) const;
        void sendTo(const Message& request, const Send& send) const;
    };
    std::map<int, std::vector<Entry>> answers_, after_;
};
