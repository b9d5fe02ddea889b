// What a role, or the server itself, keeps: one object of each type that is asked for, made on first use. Those that are
// protobuf messages outlast the server: they stand in a file, together with what other versions of the server put there.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>

#include <google/protobuf/message.h>

#include "practice.pb.h"

class States {
public:
    using Message = google::protobuf::Message;

    explicit States(std::string file = "");  // "": in memory only
    template <class T> T& get() {
        if constexpr (std::is_base_of_v<Message, T>) return static_cast<T&>(kept(T::default_instance(), 0));
        else {
            auto& state = all_[typeid(T)];
            if constexpr (std::is_constructible_v<T, States&>) state = state ? state : std::make_shared<T>(*this);  // it rests on others
            else state = state ? state : std::make_shared<T>();
            return *static_cast<T*>(state.get());
        }
    }
    // Starts anew when the day is another one.
    template <class T> T& ofDay(int day) { return static_cast<T&>(kept(T::default_instance(), day)); }
    void endDay();  // all that start anew with a day do so now
    void save();  // where something has changed

private:
    Message& kept(const Message& type, int day);

    std::unordered_map<std::type_index, std::shared_ptr<void>> all_;
    std::map<std::string, std::unique_ptr<Message>> kept_;  // those that were asked for, by their names in the file
    msg::KeptStates inFile_;
    std::string file_, saved_;
};

// Files that outlast the server. The one before stays beside each, and serves when the newest can't be read, which is put aside.
void readKept(const std::string& file, const std::function<bool(const std::string& bytes)>& take);
bool writeKept(const std::string& file, std::string_view bytes);

// The entry with that key, which is its first field, added where the list has none: entryOf(*fashion.mutable_list(), 10001).set_num(5)
template <class Entry> Entry& entryOf(google::protobuf::RepeatedPtrField<Entry>& list, int key) {
    const auto* field = Entry::descriptor()->field(0);
    for (Entry& entry : list)
        if (entry.GetReflection()->GetInt32(entry, field) == key) return entry;
    Entry* added = list.Add();
    added->GetReflection()->SetInt32(added, field, key);
    return *added;
}
