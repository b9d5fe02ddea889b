/*
 * Keeps each role's mailbox and answers the client's requests to list, read, empty and delete
 * mails. Mails enter through Mails::send, or through Mails::keep when items find no room in the
 * bag; both use add, which numbers the mail and clears out old ones. The rule shared by all of it
 * is that a mail with items still to be taken is never removed, neither for space, nor by age, nor
 * on request. Changes are made in the kept list first and then sent to the player as copies, if
 * one is connected.
 */
#include "practice/social/Mails.h"

#include <algorithm>

#include "email.pb.h"
#include "practice/RoleRecord.h"
#include "role.pb.h"

namespace {

constexpr int64_t kLasts = 30 * 86400;  // while nothing is in it
constexpr int kMost = 50;  // that the box keeps, and more while they are unread or hold something
constexpr int kMostThings = 10;  // in a mail for a full bag
constexpr const char* kFullBag = "背包已满";

// Taken items stay listed in the mail, so their number alone doesn't tell; the flag has to be
// asked as well.
bool holds(const msg::Mail& mail) { return mail.items_size() && !mail.is_taken(); }

msg::Mail* find(Practice::Player& player, int64_t id) {
    auto& mails = *player.state<msg::KeptMails>().mutable_list();
    const auto found = std::ranges::find(mails, id, &msg::Mail::id);
    return found == mails.end() ? nullptr : &*found;
}

void remove(msg::KeptMails& kept, const auto& isOver) {
    auto& mails = *kept.mutable_list();
    mails.erase(std::remove_if(mails.begin(), mails.end(), isOver), mails.end());
}
void remove(msg::KeptMails& kept, const msg::s10804& gone) {
    remove(kept, [&gone](const msg::Mail& mail) { return std::ranges::count(gone.ids(), mail.id()); });
}

// The oldest ones make room, if they were read and hold nothing.
msg::Mail& add(Practice& practice, int64_t rid, msg::KeptMails& kept) {
    // New mails are appended, so walking from the front meets the oldest first. With 52 mails, all
    // read and empty, three are marked, which leaves 49 and makes the new one the 50th. They are
    // removed after the loop, as the list mustn't change while it is walked.
    msg::s10804 gone;
    for (const msg::Mail& mail : kept.list())
        if (kept.list_size() - gone.ids_size() >= kMost && mail.is_read() && !holds(mail)) gone.add_ids(mail.id());
    remove(kept, gone);
    if (Practice::Player* player = gone.ids_size() ? practice.player(rid) : nullptr) player->send(gone);
    msg::Mail& mail = *kept.add_list();
    // The counter only grows, so the number of a deleted mail isn't given out again.
    kept.set_last(kept.last() + 1);
    mail.set_id(kept.last());
    mail.set_time(practice.time());
    mail.set_end_time(practice.time() + kLasts);
    return mail;
}

}  // namespace

void Mails::send(Practice& practice, int64_t rid, const std::string& title, const std::string& text, const std::vector<Reward>& rewards,
    const std::string& from) {
    auto* kept = practice.stateOf<msg::KeptMails>(rid);
    // Without a kept record for `rid` the mail is dropped silently.
    if (!kept) return;
    msg::Mail& mail = add(practice, rid, *kept);
    mail.set_title(title);
    mail.set_text(text);
    mail.set_from_name(from);
    for (const Reward& reward : rewards) *mail.add_items() = itemOf(reward);
    msg::s10801 news;
    *news.add_list() = mail;
    if (Practice::Player* player = practice.player(rid)) player->send(news);
}

void Mails::keep(Practice::Player& player, const std::vector<msg::BagItem>& items) {
    auto& kept = player.state<msg::KeptMails>();
    // Holds the latest copy of each mail touched, by number, so ten items that land in one mail
    // are announced once.
    std::map<int64_t, msg::Mail> changed;
    for (const msg::BagItem& item : items) {
        const auto takes = [&item](msg::Mail& mail) {
            // The title is what marks a mail as overflow. One is reused while it holds something
            // and has a free place; a full one still takes an item that fits onto a stack in it.
            return mail.title() == kFullBag && holds(mail) && (mail.items_size() < kMostThings || stackFor(*mail.mutable_items(), item));
        };
        const auto open = std::ranges::find_if(*kept.mutable_list(), takes);
        msg::Mail& mail = open == kept.mutable_list()->end() ? add(player.practice(), player.role().rid(), kept) : *open;
        mail.set_title(kFullBag);
        mail.set_text("您的背包已满，这些物品暂存于此。请整理背包后领取。");
        mail.set_from_name("系统");
        // A reused mail may have been read before, and becomes unread because something new is in
        // it.
        mail.set_is_read(0);
        if (msg::BagItem* like = stackFor(*mail.mutable_items(), item)) like->set_quantity(like->quantity() + item.quantity());
        else *mail.add_items() = item;
        changed[mail.id()] = mail;
    }
    if (changed.empty()) return;
    msg::s10801 news;
    for (const auto& [id, mail] : changed) *news.add_list() = mail;
    player.send(news);
    player.say("背包已满，物品已存入邮件");
}

static void tellAll(Practice::Player& player) {
    auto& kept = player.state<msg::KeptMails>();
    // Old mails are cleared away when the list is sent. Those that still hold something outlive
    // their end.
    remove(kept, [now = player.practice().time()](const msg::Mail& mail) { return mail.end_time() <= now && !holds(mail); });
    msg::s10800 answer;
    *answer.mutable_list() = kept.list();
    player.send(answer);
}

PRACTICE(c10800) { tellAll(player); }
PRACTICE_AFTER(c10200) { tellAll(player); }  // after a lost connection, the client doesn't ask

PRACTICE(c10802) {
    msg::Mail* mail = find(player, request.id());
    // A number the box doesn't have is ignored without an answer.
    if (!mail) return;
    mail->set_is_read(1);
    msg::s10801 news;
    *news.add_list() = *mail;
    player.send(news);
}

PRACTICE(c10803) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s10801 news;
    bool isFull = false;
    for (const int64_t id : request.ids()) {
        msg::Mail* mail = find(player, id);
        if (!mail || !holds(*mail)) continue;
        const std::vector items(mail->items().begin(), mail->items().end());
        if (!role.hasRoomFor(items)) {
            // A mail that doesn't fit is passed over, and smaller ones after it still get their
            // turn.
            isFull = true;
            continue;
        }
        // Marked as taken before the items are handed out, so the mail no longer counts as holding
        // them. This also means that an id listed twice gives nothing the second time.
        mail->set_is_taken(1);
        mail->set_is_read(1);
        // The 30 days start anew once the mail has been emptied.
        mail->set_end_time(player.practice().time() + kLasts);
        *news.add_list() = *mail;
        role.gain(items);
    }
    if (news.list_size()) player.send(news);
    // One mail without room makes the whole answer a refusal, even if others were emptied; those
    // were already announced by the news above.
    if (isFull) player.refuse<msg::s10803>("背包空间不足，请先整理背包");
    else if (news.list_size()) player.grant<msg::s10803>("领取成功");
    else player.refuse<msg::s10803>("没有可以领取的附件");
}

PRACTICE(c10804) {
    msg::s10804 answer;
    // Mails that still hold something are left out. The answer serves as the list of what to
    // remove, so the client is told exactly what went.
    for (const int64_t id : request.ids())
        if (const msg::Mail* mail = find(player, id); mail && !holds(*mail)) answer.add_ids(id);
    remove(player.state<msg::KeptMails>(), answer);
    answer.ids_size() ? player.grant("已删除", answer) : player.refuse("请先领取邮件中的附件", answer);
}

// Every new role gets the welcome letter, while the other two are for those that begin at level 70
// or above.
NEW_ROLE {
    constexpr int kHigh = 70;
    const auto letter = [&player](const char* title, const char* text, const std::vector<Reward>& rewards = {}, const char* from = "系统") {
        Mails::send(player.practice(), player.role().rid(), title, text, rewards, from);
    };
    letter("欢迎来到三界", "仙友，欢迎踏上取经之路！\n\n前路漫漫，且收下这份薄礼。与仙友结伴同行，赠花谈心，取经路上便不孤单。",
        {{.bid = 22620, .bind = 1, .num = 1}, {.bid = 23311, .bind = 1, .num = 5}}, "山中猿老");
    if (role.base().lev() < kHigh) return;
    letter("切磋通告", "近日妖王频出，单打独斗恐难取胜，请诸位仙友结伴前往。");
    letter("历练嘉奖", "您历练有成，特赠兽魂若干，以助坐骑修行。",
        {{.bid = 21003, .bind = 1, .num = 20}, {.bid = 21008, .bind = 1, .num = 5}, {.bid = 22690, .bind = 1, .num = 1}});
}
