// The chat: people of the server's own talk in all channels, answer, and show what they have found.
#include <algorithm>

#include "boss.pb.h"
#include "chat.pb.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MapConfig.h"
#include "core/system/GetConfig.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/guild/Feast.h"
#include "practice/guild/Guilds.h"
#include "practice/social/Chat.h"
#include "practice/social/Friends.h"
#include "practice/social/Teams.h"
#include "practice/world/Fields.h"
#include "practice/world/Land.h"

using namespace GameConfig;

msg::ChatPart partOf(int type, const std::string& text, std::initializer_list<std::string> args) {
    msg::ChatPart part;
    part.set_type(type);
    part.set_msg(text);
    for (const std::string& arg : args) part.add_arg(arg);
    return part;
}

// A value of 0 is left out altogether, so a role without a guild position, say, has no entry for
// it.
static void addArg(msg::ChatSaid& said, int key, int64_t val) {
    if (!val) return;
    auto* arg = said.add_int_args();
    arg->set_key(key);
    arg->set_val(val);
}

// The start of every line in the chat: who speaks and in which channel. Callers add the words, the
// voice and the receiver. The client's extras go by number: 1 realm, 3 VIP level, 5 guild
// position, 6 chat bubble, 7 head frame, and as text 2, the server.
msg::ChatSaid saidBy(const msg::SceneRole& who, int channel) {
    msg::ChatSaid said;
    introduce(said, who);
    said.set_sex(who.sex());
    said.set_realm(who.realm());
    said.set_vip(who.vip_lv());
    said.set_channel(channel);
    addArg(said, 1, who.realm());
    addArg(said, 3, who.vip_lv());
    addArg(said, 5, who.guild_position());
    for (const msg::Show& look : who.animate()) {
        if (look.key() == Look::ChatBubble) addArg(said, 6, look.val());
        if (look.key() == Look::HeadFrame) addArg(said, 7, look.val());
    }
    if (!who.msrv_id().empty()) {
        auto* server = said.add_str_args();
        server->set_key(2);
        server->set_val(who.msrv_id());
    }
    return said;
}

namespace {

constexpr int kTalkers = 400;  // the first of the people who talk
// The pause between two turns of talk(), and the one before somebody answers.
constexpr double kBetween = 9, kThinks = 2.5;
constexpr float kEarshot = 40;  // cells
// The kind of money that pay() takes for a horn.
constexpr int kGold = 2;

struct Said {
    int channel;
    const char* text;
};
// talk() goes through these by position. The second gets a link to the player's place, by its
// index 1 among ten lines; whoever adds or moves lines must look at the remainders there, too.
constexpr Said kLines[] = {
    {ChatChannel::world, "有人一起去打牛魔王吗？#003"},
    {ChatChannel::near, "这里的妖怪真多，大家小心些。"},
    {ChatChannel::faction, "今晚八点帮派宴会，别忘了来吃席！#008#008"},
    {ChatChannel::world, "刚在长安城捡到一把好刀，手气不错#001"},
    {ChatChannel::team, "我在前面等你们，快跟上。"},
    {ChatChannel::world, "求一位师父带我取经，新人一枚，每天都在线，脾气很好，可以帮忙端茶倒水，路上绝不喊累！"},
    {ChatChannel::near, "这位道友的坐骑真威风！#012"},
    {ChatChannel::faction, "守护仙草还差三个人，有空的来帮把手。"},
    {ChatChannel::horn, "花果山招收天下英豪，入帮即送仙桃！"},
    {ChatChannel::world, "翻过这座山，就到火焰山了。"},
};
constexpr const char* kReplies[] = {"说得好！#001", "同意，我也是这么想的。", "哈哈#005", "组队一起吧？", "道友好久不见！"};

// Text with faces in it: "#001".
void addText(msg::ChatSaid& said, std::string_view text) {
    // Cuts the text at each '#': "哈哈#005" becomes a text "哈哈" and a face "005". Any three bytes
    // after a '#' are taken for a face, so these lines can't use the sign otherwise. With fewer
    // than three left the loop ends, and the rest is plain text.
    for (size_t at = text.find('#'); at != text.npos && at + 4 <= text.size(); at = text.find('#')) {
        // No empty text goes before a face at the very start or right behind another, as in
        // "#008#008".
        if (at) *said.add_msg() = partOf(ChatEvent::text, std::string(text.substr(0, at)));
        *said.add_msg() = partOf(ChatEvent::expression, std::string(text.substr(at + 1, 3)));
        text.remove_prefix(at + 4);
    }
    if (!text.empty()) *said.add_msg() = partOf(ChatEvent::text, std::string(text));
}

// Wraps a line in the message that carries it: s11010 for the channels, s11012 in private.
template <class Message> void tell(Practice::Player& player, msg::ChatSaid said) {
    Message message;
    *message.mutable_said() = std::move(said);
    player.send(message);
}

// One of the server's people who may speak there; nobody where there is none: in the guild, in the team, or near.
std::optional<msg::SceneRole> speaker(Practice::Player& player, int channel, int number) {
    Practice& practice = player.practice();
    if (channel == ChatChannel::team) {
        const std::set<int64_t> team = Teams::of(player);
        // The set is sorted, so it is the one with the lowest id who speaks, whatever the number.
        const auto mate = std::ranges::find_if(team, isSomebody);
        return mate == team.end() ? std::nullopt : personOf(practice, *mate);
    }
    if (channel == ChatChannel::near) {
        const auto people = Land::of(player).peopleNear(placeOf(player).cell, kEarshot);
        // The check for nobody must come first, as the remainder would divide by zero.
        return people.empty() ? std::nullopt : std::optional(*people[static_cast<size_t>(number) % people.size()]);
    }
    // World and horn need no company: anyone from kTalkers on may speak.
    if (channel != ChatChannel::faction) return somebody(kTalkers + number);
    msg::KeptGuild* guild = Guilds::of(player);
    const msg::SceneRole who = guild ? Guilds::fellow(practice, *guild, number) : msg::SceneRole();
    // Without a guild `who` is an empty role. With one, the fellow must really be among its
    // members.
    return guild && Guilds::member(*guild, who.rid()) ? std::optional(who) : std::nullopt;
}

// Somebody of those who have read it.
void reply(Practice::Player& player, int channel) {
    // One number picks both the speaker and the words.
    const int number = player.practice().random(1, 50);
    const auto who = speaker(player, channel, number);
    if (!who) return;
    // The speaker is copied into the callback, which runs after this function has returned.
    player.after(kThinks, [&player, channel, number, who = *who] {
        msg::ChatSaid said = saidBy(who, channel);
        addText(said, kReplies[number % std::size(kReplies)]);
        tell<msg::s11010>(player, std::move(said));
    });
}

// What others have found where the player is, if there are beasts.
void addDrop(Practice::Player& player, int number, msg::s10344& news) {
    // The number decides both the find and its finder. Where the land has none, nothing is added,
    // so callers may end up with a shorter or an empty list.
    const Land& land = Land::of(player);
    const Land::Find find = land.findOf(number);
    if (!find.item) return;
    const msg::SceneRole who = somebody(kTalkers + number);
    msg::DropReport& report = *news.add_list();
    report.set_mon_or_elem(find.beast);
    report.set_map_bid(land.mapId());
    report.set_item_bid(find.item);
    // Puts the item into the report first and then changes it there.
    makeLegendary(*report.mutable_item() = itemOf(find.item, 1));
    report.set_role_name(who.name());
    report.set_rid(who.rid());
    report.set_srv_id(who.srv_id());
    report.set_role_career(who.career());
    report.set_role_lev(who.lev());
}

const Value& hornTable() { return GetConfig("misc")["horn"]; }  // the day's free ones, and the price of others

// One after the other, always in the same order.
struct Talk {
    // Counts the turns of one player. Not a protobuf message, so it begins at 0 again with each
    // start of the server.
    size_t next = 0;
};
void talk(Practice::Player& player) {
    // Counts on even when the turn stays silent because nobody can speak; otherwise a player
    // without a team would be stuck at the team's line.
    const size_t at = player.state<Talk>().next++;
    // Turns 3, 7, 11 and so on bring news of a find besides the line.
    if (at % 4 == 3) {
        msg::s10344 found;
        found.set_type(1);
        addDrop(player, static_cast<int>(at), found);
        if (found.list_size()) player.send(found);
    }
    // Turns 13, 33, 53 call for a team instead of the line due, which is the fourth; so that one
    // is heard every second round.
    if (at % 20 == 13) return tell<msg::s11010>(player, Teams::callForMembers(player.practice(), player.role().lev()));
    const Said& line = kLines[at % std::size(kLines)];
    const auto who = speaker(player, line.channel, static_cast<int>(at % 50));
    if (!who) return;
    msg::ChatSaid said = saidBy(*who, line.channel);
    addText(said, line.text);
    // This is the second line of kLines, about the beasts nearby. The link holds map, x and y in
    // this order, and is left out where the land isn't free.
    if (at % 10 == 1 && Land::of(player).isFree())
        *said.add_msg() = partOf(ChatEvent::maplink, "【同去此处】",
            {std::to_string(placeOf(player).map), std::to_string(placeOf(player).cell.x), std::to_string(placeOf(player).cell.y)});
    tell<msg::s11010>(player, std::move(said));
}

// Who reads a line of that channel, its speaker too.
std::vector<Practice::Player*> hearersOf(Practice::Player& player, int channel) {
    // Starts with all who play and strikes out those who can't hear. For world and horn nobody is
    // struck out; the speaker stays in any case, even in the team channel without a team.
    std::vector<Practice::Player*> hearers = player.practice().players();
    std::erase_if(hearers, [&](Practice::Player* other) {
        if (other == &player) return false;
        if (channel == ChatChannel::team) return !Teams::of(player).contains(other->role().rid());
        if (channel == ChatChannel::faction) return !areInOneGuild(seenAs(player), seenAs(*other));
        // Both must stand in the same Land object, as cells of different lands can't be compared.
        return channel == ChatChannel::near &&
            (&Land::of(*other) != &Land::of(player) || MapPoint::getDistance(placeOf(*other).cell, placeOf(player).cell) > kEarshot);
    });
    return hearers;
}

// Items that were shown to others, by their numbers.
struct Shown {
    // Shared by the whole server and in memory only, so the numbers are void after a restart.
    std::map<int64_t, msg::s10516> items;
};

}  // namespace

// The line goes to the player alone and names it as the receiver. Flag 1 marks a line that
// arrived; c11012 uses 2 for one that didn't.
void sayInPrivate(Practice::Player& player, const msg::SceneRole& from, std::string_view text) {
    msg::ChatSaid said = saidBy(from);
    said.set_flag(1);
    said.set_to_rid(player.role().rid());
    said.set_to_srv_id(player.role().srv_id());
    said.set_srv_time(player.practice().time());
    addText(said, text);
    Friends::talked(player.practice(), from.rid(), player.role().rid());
    tell<msg::s11012>(player, std::move(said));
}

PRACTICE(c10344) {
    msg::s10344 answer;
    answer.set_type(request.type());
    // Type 0 lists what the bosses have really dropped; other types get up to three finds made up
    // for the place where the player is.
    if (!request.type()) *answer.mutable_list() = player.practice().state<msg::KeptBosses>().drops();
    else
        for (int i = 1; i <= 3; ++i) addDrop(player, i, answer);
    player.send(answer);
}

PRACTICE_AFTER(c10200) {
    player.every(kBetween, [&player] {
        // Asked at every turn, so the chat can be silenced and woken while somebody plays.
        if (!player.practice().isChatQuiet) talk(player);
    });
}

PRACTICE(c11010) {
    if (request.channel() == ChatChannel::faction && Guilds::isSilenced(player)) return player.say("您已被禁止在帮派频道发言");
    // The order of the conditions matters: only horns are counted, and only those beyond the free
    // ones are paid for. With 3 free, the 4th costs gold. One that can't be paid is counted all
    // the same.
    if (request.channel() == ChatChannel::horn && ++player.timesToday("horn") > hornTable()["free"].toInt() &&
        !RoleRecord::of(player).pay(kGold, hornTable()["gold"].toInt()))
        return player.say("今日的喇叭已用完，元宝也不足");
    msg::ChatSaid said = saidBy(seenAs(player), request.channel());
    *said.mutable_msg() = request.msg();
    said.set_voice(request.voice());
    said.set_time(request.time());
    said.set_arg(request.arg());
    // The speaker is among the hearers and sees its own line by this message.
    for (Practice::Player* other : hearersOf(player, request.channel())) tell<msg::s11010>(*other, said);
    if (request.channel() != ChatChannel::horn) reply(player, request.channel());
    std::string text;
    for (const msg::ChatPart& part : request.msg()) text += part.msg();
    // The feast hears what is said in the guild, with the texts of all parts joined into one.
    if (request.channel() == ChatChannel::faction) Feast::said(player, text);
}

PRACTICE(c11017) {
    msg::s11017 answer;
    // The count goes on beyond the free ones, hence the max().
    answer.set_times(std::max(0, hornTable()["free"].toInt() - player.timesToday("horn")));
    player.send(answer);
}

PRACTICE(c11021) {
    msg::s11021 message;
    *message.mutable_said() = saidBy(seenAs(player), request.channel());
    message.set_emo_id(request.emo_id());
    for (Practice::Player* other : hearersOf(player, request.channel())) other->send(message);
}

// --- In private

PRACTICE(c11012) {
    Practice& practice = player.practice();
    const auto partner = knownPerson(practice, request.rid());
    msg::ChatSaid said = saidBy(seenAs(player));
    said.set_flag(1);
    said.set_to_rid(request.rid());
    said.set_to_srv_id(request.srv_id());
    said.set_srv_time(player.practice().time());
    *said.mutable_msg() = request.msg();
    said.set_voice(request.voice());
    said.set_time(request.time());
    said.set_arg(request.arg());
    Practice::Player* other = practice.player(request.rid());
    // Whether the receiver has shut out this player, not the other way round.
    const bool isRefused = partner && Friends::isBlack(practice, player.role().rid(), request.rid());
    // keepLine() stores the line, so it must stand last: it is reached only for a known player who
    // is offline and hasn't shut out the sender. It fails for those who aren't friends.
    if (!partner || isRefused ||
        (!other && !isSomebody(request.rid()) && !Friends::keepLine(practice, player.role().rid(), request.rid(), said))) {
        // The sender alone gets the line back, with the reason in place of its words.
        said.set_flag(2);
        said.clear_msg();
        addText(said, isRefused ? "对方拒绝接收您的消息" : "对方不在线");
        return tell<msg::s11012>(player, std::move(said));
    }
    Friends::talked(practice, player.role().rid(), request.rid());
    tell<msg::s11012>(player, said);
    // A player gets the same line. One of the server's own people, if online, answers after a
    // while; the words go by the time at that moment: 1700000003 leaves 3 of five, the fourth
    // reply.
    if (other) tell<msg::s11012>(*other, said);
    else if (isSomebody(request.rid()) && Friends::isOnline(practice, request.rid()))
        player.after(
            kThinks, [&player, who = *partner] { sayInPrivate(player, who, kReplies[player.practice().time() % std::size(kReplies)]); });
}

PRACTICE(c11022) {
    if (Friends::isBlack(player.practice(), player.role().rid(), request.to_rid())) return player.say("对方拒绝接收您的消息");
    if (!Friends::isOnline(player.practice(), request.to_rid())) return player.say("对方不在线");
    msg::s11022 message;
    auto& said = *message.mutable_said() = saidBy(seenAs(player));
    said.set_to_rid(request.to_rid());
    said.set_to_srv_id(request.to_srv_id());
    message.set_emo_id(request.emo_id());
    // The sender gets it, too. One of the server's own people isn't among the players, so then the
    // sender is the only one.
    for (Practice::Player* other : player.practice().players())
        if (other == &player || other->role().rid() == request.to_rid()) other->send(message);
}

PRACTICE(c11013) {
    msg::s11013 answer;
    answer.set_rid(request.rid());
    answer.set_srv_id(request.srv_id());
    // For somebody unknown the answer goes out with the ids alone and an empty role list.
    if (const auto partner = knownPerson(player.practice(), request.rid())) {
        answer.set_name(partner->name());
        answer.set_is_online(Friends::isOnline(player.practice(), request.rid()));
        auto* role = answer.add_role_list();
        role->set_career(partner->career());
        role->set_face_id(partner->face_id());
        role->set_lev(partner->lev());
        role->set_realm(partner->realm());
        role->set_intimacy(Friends::intimacy(player, request.rid()));
    }
    player.send(answer);
}

// --- Items that are shown

PRACTICE(c10515) {
    const msg::Bag* bag = RoleRecord::of(player).store(request.from_code());
    if (!bag) return;
    const auto item = std::ranges::find(bag->items(), request.item_id(), &msg::BagItem::id);
    if (item == bag->items().end()) return;
    auto& items = player.practice().state<Shown>().items;
    // Nothing is ever taken out of the map, so its size plus one is always a new number: 1, 2, 3.
    const auto number = static_cast<int64_t>(items.size()) + 1;
    msg::s10516& shown = items[number];
    *shown.mutable_items_info() = *item;
    shown.set_role_lev(player.role().lev());
    shown.set_rid(player.role().rid());
    shown.set_srv_id(player.role().srv_id());
    msg::s10515 answer;
    answer.set_uniq_id(number);
    player.send(answer);
}

PRACTICE(c10516) {
    const auto& items = player.practice().state<Shown>().items;
    // A number that isn't known gets no answer.
    if (const auto shown = items.find(request.uniq_id()); shown != items.end()) player.send(shown->second);
}
