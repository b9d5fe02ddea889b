/*
 * Keeps the role's mails in step with the server and sends the player's requests about them. The
 * packets replace, merge or remove entries in one list, and changed then restores its order and
 * has the red point checked again. Requests leave the list untouched until the server answers.
 */
#include "ctrl/social/EmailController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "ctrl/social/FriendsController.h"

EmailController::EmailController() {
    on([this](const msg::s10800& d) {
        emails_ = {d.list().begin(), d.list().end()};
        changed();
    });
    on([this](const msg::s10801& d) {
        for (const msg::Mail& mail : d.list()) {
            // A mail with a known id replaces the former one, so an id stands once in the list.
            std::erase_if(emails_, [&mail](const msg::Mail& former) { return former.id() == mail.id(); });
            emails_.push_back(mail);
        }
        changed();
    });
    on([](const msg::s10803& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s10804& d) {
        Message::showMsg(d.msg());
        std::erase_if(emails_, [&d](const msg::Mail& mail) { return std::ranges::count(d.ids(), mail.id()); });
        changed();
    });
}

void EmailController::changed() {
    // Sorted downwards by time and then by id: (100, 7) comes before (100, 5), and that before
    // (90, 9).
    std::ranges::sort(emails_, std::greater(), [](const msg::Mail& mail) { return std::pair(mail.time(), mail.id()); });
    FriendsController::getInstance().checkFriendsRedPoint();  // the two share a window
}

int EmailController::getRedPointCount() const {
    // A mail that is unread and also has items counts once.
    return static_cast<int>(std::ranges::count_if(emails_, [](const msg::Mail& mail) { return !mail.is_read() || hasItems(mail); }));
}

void EmailController::c10800() { Neter::send<msg::c10800>(); }
void EmailController::c10802(int64_t id) {
    Neter::send<msg::c10802>([=](auto& r) { r.set_id(id); });
}
void EmailController::c10803(const std::vector<int64_t>& ids) {
    Neter::send<msg::c10803>([&](auto& r) { r.mutable_ids()->Assign(ids.begin(), ids.end()); });
}
void EmailController::c10804(const std::vector<int64_t>& ids) {
    Neter::send<msg::c10804>([&](auto& r) { r.mutable_ids()->Assign(ids.begin(), ids.end()); });
}

CONTROLLER(EmailController)
OPENING(EmailController, c10800)
