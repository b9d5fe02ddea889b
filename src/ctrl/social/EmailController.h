// The role's mails. Windows hear of changes from s10800, s10801 and s10804.
#pragma once

#include <vector>

#include "core/system/Session.h"
#include "email.pb.h"

class EmailController final : public Ctrl<EmailController> {
public:
    EmailController();

    const std::vector<msg::Mail>& getEmailList() const { return emails_; }  // the newest first
    static bool hasItems(const msg::Mail& mail) { return mail.items_size() && !mail.is_taken(); }  // that can be taken
    int getRedPointCount() const;  // unread ones, and those with something to take

    void c10800();
    void c10802(int64_t id);  // the player has read it
    void c10803(const std::vector<int64_t>& ids);  // takes their items
    void c10804(const std::vector<int64_t>& ids);  // deletes them

private:
    void changed();
    std::vector<msg::Mail> emails_;
};
