// Who plays on the practice server: the roles of all accounts, in a JSON file or only in memory.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "login.pb.h"

class Accounts {
public:
    explicit Accounts(std::string file);  // "": in memory
    std::vector<msg::LoginRole*> roles(std::string_view account, std::string_view server);
    msg::LoginRole* find(std::string_view account, std::string_view server, int64_t rid);  // nothing unless it is the account's own
    const msg::LoginRole* find(int64_t rid) const;  // whosever it is
    std::string refusal(std::string_view server, std::string_view name) const;  // why a role can't be called that; "" when it can
    msg::LoginRole& add(const std::string& account, msg::LoginRole role);  // gives the role its id
    void save() const;

private:
    struct Entry {
        std::string account;
        msg::LoginRole role;
    };
    bool read(const std::string& text);
    std::string file_;
    std::deque<Entry> entries_;  // a deque: roles stay in their place
};
