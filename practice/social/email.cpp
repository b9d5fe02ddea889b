#include "practice/social/Mails.h"

#include <algorithm>

#include "email.pb.h"
#include "practice/RoleRecord.h"
#include "role.pb.h"

namespace {

constexpr int64_t kLasts = 30 * 86400;
constexpr int kMost = 50;

msg::Mail* find(Practice::Player& player, int64_t id) {
    auto& mails = *player.state<msg::KeptMails>().mutable_list();
    const auto found = std::ranges::find(mails, id, &msg::Mail::id);
    return found == mails.end() ? nullptr : &*found;
}

void remove(msg::KeptMails& kept, const auto& isOver) {
    auto& mails = *kept.mutable_list();
    mails.erase(std::remove_if(mails.begin(), mails.end(), isOver), mails.end());
}

}  // namespace

void Mails::send(Practice& practice, int64_t rid, const std::string& title, const std::string& text, const std::vector<Reward>& rewards,
    const std::string& from) {
    auto* kept = practice.stateOf<msg::KeptMails>(rid);
    if (!kept) return;
    if (kept->list_size() >= kMost) kept->mutable_list()->erase(kept->mutable_list()->begin());
    msg::Mail& mail = *kept->add_list();
    kept->set_last(kept->last() + 1);
    mail.set_id(kept->last());
    mail.set_title(title);
    mail.set_text(text);
    mail.set_from_name(from);
    mail.set_time(practice.time());
    mail.set_end_time(practice.time() + kLasts);
    for (const Reward& reward : rewards) *mail.add_items() = itemOf(reward.bid, reward.num, reward.bind);
    msg::s10801 news;
    *news.add_list() = mail;
    if (Practice::Player* player = practice.player(rid)) player->send(news);
}

static void tellAll(Practice::Player& player) {
    auto& kept = player.state<msg::KeptMails>();
    remove(kept, [now = player.practice().time()](const msg::Mail& mail) { return mail.end_time() <= now; });
    msg::s10800 answer;
    *answer.mutable_list() = kept.list();
    player.send(answer);
}

PRACTICE(c10800) { tellAll(player); }
PRACTICE_AFTER(c10200) { tellAll(player); }  // after a lost connection, the client doesn't ask

PRACTICE(c10802) {
    msg::Mail* mail = find(player, request.id());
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
        if (!mail || !mail->items_size() || mail->is_taken()) continue;
        isFull = isFull || role.freeCells() < mail->items_size();
        if (isFull) break;
        std::vector<Reward> rewards;
        for (const msg::BagItem& item : mail->items()) rewards.push_back(Reward::of(item));
        role.gainAll(rewards);
        mail->set_is_taken(1);
        mail->set_is_read(1);
        *news.add_list() = *mail;
    }
    if (news.list_size()) player.send(news);
    if (isFull) player.refuse<msg::s10803>("背包空间不足，请先整理背包");
    else if (news.list_size()) player.grant<msg::s10803>("领取成功");
    else player.refuse<msg::s10803>("没有可以领取的附件");
}

PRACTICE(c10804) {
    msg::s10804 answer;
    for (const int64_t id : request.ids())
        if (const msg::Mail* mail = find(player, id); mail && (!mail->items_size() || mail->is_taken())) answer.add_ids(id);
    remove(player.state<msg::KeptMails>(), [&answer](const msg::Mail& mail) { return std::ranges::count(answer.ids(), mail.id()); });
    answer.ids_size() ? player.grant("已删除", answer) : player.refuse("请先领取邮件中的附件", answer);
}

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
