// The chat.
#include <cmath>
#include <filesystem>

#include <gmock/gmock.h>

#include "bag.pb.h"
#include "core/config/GameConfig.h"
#include "core/figure/ChatExpAnim.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainEvents.h"
#include "core/pop/PlayerActions.h"
#include "core/scene/EntityManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/social/ChatHistory.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "engine/host/Files.h"
#include "engine/host/Microphone.h"
#include "gui/chat/ChatInput.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Constructing one registers it as the friends service, so a test only declares a local and fills
// its public fields. It has to exist before the lines it is meant to judge are heard.
struct Friends : FriendsService {
    Friends() { provide(); }
    bool isFriend(int64_t rid, const std::string&) const override { return friends.contains(rid); }
    bool isBlack(int64_t rid, const std::string&) const override { return rid == black; }
    // The pointer leads into the map itself. A std::map keeps its elements in place, so it stays
    // good until that friend is erased.
    const FriendInfo* getFriendInfo(int64_t rid, const std::string&) const override {
        return friends.contains(rid) ? &friends.at(rid) : nullptr;
    }
    // Names are kept in order and with repeats, so a test can count how often a partner was
    // reported as well as who it was.
    void addRecentlyData(const FriendInfo& partner) override { talked.push_back(partner.name); }
    std::map<int64_t, FriendInfo> friends;
    int64_t black = 0;
    std::vector<std::string> talked;
};

// Each test starts with a role that has entered the game. Lines from the server come in through
// push or hear, lines of the player go out through the controller, and the helpers below read the
// result from the cache or from the nodes on screen.
struct Chat : testing::Test, Game {
    Chat() {
        enter(100);
        // Requests are handed over once and then forgotten. Taking them here drops whatever
        // entering has sent, so later counts hold only the test's own lines.
        requests<msg::c11010>();
    }
    ChatController& chat() { return ChatController::getInstance(); }
    // The text lands between single quotes in protobuf text format, so a quote or backslash in it
    // must come already escaped. Doubled braces are fmt's way to write one brace.
    void hear(const std::string& fields, const std::string& text = "你好") {
        push(fmt::format("s11010 {{ said {{ {} msg {{ type: 1 msg: '{}' }} }} }}", fields, text)), run();
    }
    // Every part becomes its type, a colon, its text and a space, so a part of type 2 with 001
    // reads "2:001 ". The space at the end belongs to the format, not to the text.
    static std::string shape(const ChatParts& parts) {
        std::string all;
        for (const msg::ChatPart& part : parts) all += fmt::format("{}:{} ", part.type(), part.msg());
        return all;
    }
    // Lines with a sender are flattened from their parts. Those without one give their msg as it
    // is stored, so markup and escapes in system lines remain visible to the test.
    std::vector<std::string> texts(int channel) {
        std::vector<std::string> all;
        for (const ChatRecordRef& line : chat().chatCache)
            if (line->channel == channel) all.push_back(line->protoData.rid() ? ChatLinks::plainText(line->protoData.msg()) : line->msg);
        return all;
    }
    // Gives one entry for each rich text found in the cells, not one for each cell.
    std::vector<std::string> listed() {  // in the panel
        std::vector<std::string> all;
        for (Node* cell : shown<ListView>("ListView_XiaoXi").items())
            for (const std::string& text : plainTexts(*cell)) all.push_back(text);
        return all;
    }
    // Walks depth first, a node before its children and the children in order. Only RichText
    // counts, so words in other kinds of nodes don't turn up in the result.
    static std::vector<std::string> plainTexts(const Node& node) {
        std::vector<std::string> all;
        if (const auto* text = dynamic_cast<const RichText*>(&node)) all.push_back(text->plainText());
        for (const auto& child : node.children())
            for (const std::string& below : plainTexts(*child)) all.push_back(below);
        return all;
    }
    void open(int channel = 0) {
        UIManager::showChatUI(true, channel);
        run(1);
    }
};

}  // namespace

// Typed text is cut at faces and item links, and whatever is not a known one stays plain text.
TEST_F(Chat, TypedTextBecomesParts) {
    // The name in brackets becomes a link only because it is registered here. The sword in the
    // table turns into a part of type 3, while the other name, never added, stays text with its
    // brackets.
    chat().addItemLink("赤霄刀", "bag", {.id = 5, .bid = 10047});
    // In the first case "hi " keeps its own space and shape adds another, hence the two before
    // 2:001. A number with too few digits or without a face stays as typed. Doubled brackets turn
    // into parentheses and an empty pair into 0. In the last case quotes and backslash gain a
    // backslash, and the line break becomes a backslash and an n.
    const struct {
        const char *typed, *parts;
    } kCases[] = {
        {"hi #001 there", "1:hi  2:001 1: there "},
        {"#001#002", "2:001 2:002 "},
        {"#00", "1:#00 "},
        {"#999!", "1:#999! "},
        {"看[赤霄刀]!", "1:看 3:赤霄刀 1:! "},
        {"看[木剑]!", "1:看[木剑]! "},
        {"[[a]] []", "1:(a) 0 "},
        {"", ""},
        {"\"'\\\n", "1:\\\"\\'\\\\\\n "},
    };
    for (const auto& c : kCases) EXPECT_EQ(shape(chat().formatString(c.typed)), c.parts) << c.typed;
    // The way back: the escapes that formatString adds must be undone and the angle bracket must
    // not start a tag, or the reader would see something else than was typed.
    const RichText shown(ChatLinks::getMsgHtmlStr(chat().formatString("\"'\\<b>")));
    EXPECT_EQ(shown.plainText(), "\"'\\<b>");  // and shows as it was typed
}

// Text, color and arguments of a part all come from the sender, so each of them is tried with
// characters that would end an attribute or open a tag.
TEST_F(Chat, WhatPlayersSendNeverBecomesMarkup) {
    const auto shown = [](const msg::ChatPart& part) {
        // The part is copied into a list of its own, so the same part can be changed and shown
        // again step by step.
        ChatParts parts;
        *parts.Add() = part;
        return ChatLinks::getMsgHtmlStr(parts);
    };
    msg::ChatPart part;
    part.set_type(ChatEvent::text);
    part.set_msg("<a href='9|15'>x</a>");
    // This would close the color attribute and open a link. The expected markup has a color of its
    // own, #F0FAFF, and nothing of this string.
    part.set_color("FFF'><a href='9|15'>");
    EXPECT_EQ(shown(part), "<font color='#F0FAFF' size='21'>&lt;a href=&apos;9|15&apos;&gt;x&lt;/a&gt;</font>");
    part.set_type(ChatEvent::maplink);
    part.add_arg("1'>");
    EXPECT_THAT(shown(part), testing::Not(HasSubstr("<a ")));  // it lacks a place
    // With three arguments the place is complete and the link appears: its href is the type 6
    // followed by the arguments. The first, 1'>, arrives as 1&apos;&gt; and so cannot end the
    // attribute.
    part.add_arg("2");
    part.add_arg("3");
    EXPECT_THAT(shown(part), HasSubstr("<a href='6|1&apos;&gt;|2|3'><font color='#86DAF8'>&lt;a"));
}

// An own line is cached at once with sendType 0 and a number in arg. The server's echo with that
// number confirms it instead of adding a second line.
TEST_F(Chat, OwnLinesWaitForTheServer) {
    std::vector<int64_t> confirmed;
    EventManager::on(*this, EVENT_CHAT_MATCH_SELF_MSG, [&](const ChatRecordRef& line) { confirmed.push_back(line->protoData.arg()); });
    EXPECT_TRUE(chat().say({.channel = ChatChannel::all}, "一"));  // goes to the world
    ASSERT_EQ(chat().chatCache.back()->sendType, 0);
    const int64_t number = chat().chatCache.back()->protoData.arg();
    // A stranger's line with the very same number. Running here also brings the own echo, so a
    // match by number alone would put two entries into confirmed.
    hear(fmt::format("rid: 7 srv_id: '1' channel: 1 arg: {}", number), "别人");
    EXPECT_THAT(confirmed, ElementsAre(number));  // by its own echo, not by the other's line
    EXPECT_THAT(texts(ChatChannel::world), ElementsAre("一", "别人"));
    // The first line went to the world as well, so this one comes too early and is refused with a
    // toast. Running five seconds below waits that time out.
    EXPECT_FALSE(chat().say({.channel = ChatChannel::world}, "二"));
    EXPECT_EQ(toast(), "5秒后才能在综合频道发言");
    run(5);
    EXPECT_TRUE(chat().say({.channel = ChatChannel::team}, "三"));
    EXPECT_TRUE(chat().say({.channel = ChatChannel::team}, "四"));  // in the same second, with numbers of their own
    run();
    // One from the world and two from the team. If the two team lines shared a number, their
    // echoes could not be told apart.
    EXPECT_EQ(confirmed.size(), 3u);
    // Set straight on the client's copy of the role, as the level is checked before anything is
    // sent: 40 is below the 50 that the toast names.
    RoleController::getInstance().roleBaseVo.lev = 40;
    EXPECT_FALSE(chat().say({.channel = ChatChannel::faction}, "五"));
    EXPECT_EQ(toast(), "50级才能在综合频道发言");
    // The level is still 40 here, so the system channel is free of the level rule, too.
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(chat().say({.channel = ChatChannel::system}, "六"));  // without waiting
}

// The limit on kept lines is counted for each channel, so a flood in one does not push out the
// lines of another.
TEST_F(Chat, EachChannelKeepsItsNewestLines) {
    Friends friends;
    friends.black = 66;
    for (int i = 1; i <= 120; ++i) hear("rid: 7 channel: 3", std::to_string(i));
    hear("rid: 7 channel: 1", "世界");
    // The sender is on the black list, so the line is dropped on arrival and the world's last line
    // stays the one before it.
    hear("rid: 66 channel: 1", "坏话");
    EXPECT_EQ(texts(ChatChannel::faction).size(), 30u);
    EXPECT_EQ(texts(ChatChannel::faction)[0], "91");
    EXPECT_EQ(chat().msgTipsCount().at(ChatChannel::faction), 99);
    EXPECT_EQ(texts(ChatChannel::world).back(), "世界");
    // Shielding also writes its notice into the channel. That notice is still the last line after
    // the next one is heard, which shows that a shielded line is not even cached.
    chat().setChannelShielding(ChatChannel::world, true, true);
    EXPECT_EQ(toast(), "已屏蔽世界频道的消息");
    hear("rid: 7 channel: 1", "听不见");
    EXPECT_EQ(texts(ChatChannel::world).back(), "已屏蔽世界频道的消息");
}

// System lines are queued: the first is said at once and the rest follow in order of arrival,
// whichever message brought them.
TEST_F(Chat, TheGameSpeaksAtItsPace) {
    std::vector<std::string> said;
    EventManager::on(*this, EVENT_CHAT_SYSTEM, [&](const SystemLine& line) { said.push_back(line.msg); });
    // The last message carries only a number and an argument. The sentence comes from the game's
    // own texts, and the argument is escaped before it is put in.
    push("s11011 { type: 33 msg: '一' } s11011 { type: 0 msg: '二' } s11026 { type: 2 msg: '三' } s11019 { type: 1 id: 6 arg: '<b>' }");
    EXPECT_THAT(said, ElementsAre("一"));
    run(0.4);
    EXPECT_THAT(said, ElementsAre("一", "二", "三", "BOSS即将在&lt;b&gt;秒后出现，请做好准备！"));
    EXPECT_THAT(texts(ChatChannel::team), ElementsAre("一"));
    EXPECT_EQ(texts(ChatChannel::system).size(), 3u);  // with the welcome
    // The panel without a chosen channel mixes several channels, so a line cached in two of them
    // has to be recognized as one.
    open();
    EXPECT_EQ(std::ranges::count(listed(), "一"), 1);  // though it stands in two channels
    // This string does not pass through fmt, so its doubled braces reach the game as they are. The
    // quoted text inside is shown with its angle bracket intact, after the channel's name.
    push("s11011 { type: 32 msg: '{{S=\"八戒<加入了队伍\"}}' }");
    run(0.4);
    EXPECT_THAT(plainTexts(shown("PanelTalk")), testing::Contains("[队伍]八戒<加入了队伍"));
}

// The practice server's people are made to talk, and the channels they use are collected.
TEST_F(Chat, NobodyTalksAsGuildOrTeamToWhoHasNone) {
    std::set<int> channels;
    // Listens to the raw message rather than the cache, so a line counts even if the chat would
    // not keep it.
    EventManager::onMessage<msg::s11010>(*this, [&](const msg::s11010& d) { channels.insert(d.said().channel()); });
    practice.isChatQuiet = false;
    // Long enough for the allowed channels to come up. The absence of the other two means
    // something only because of that.
    run(200);
    EXPECT_TRUE(channels.contains(ChatChannel::world) && channels.contains(ChatChannel::near));
    EXPECT_FALSE(channels.contains(ChatChannel::faction) || channels.contains(ChatChannel::team));
}

// A report of a drop takes two ways: as a record to those who listen for its kind, and as a line
// with an item link in the system channel.
TEST_F(Chat, ReportsOfDropsLeadToTheItem) {
    std::vector<DropRecord> found;
    chat().onDrop(*this, ChatController::FieldBosses, [&](const DropRecord& drop) { found.push_back(drop); });
    const std::string drop =
        "list { mon_or_elem: 30001 map_bid: 10401 item_bid: 10047 role_name: '<a>' srv_id: 's1_27' item { chuanqi_ids: 7 eqm_bscore: 50 "
        "total_score: 60 } }";
    // Four records are sent and one reaches the listener. The good drop stands in both reports but
    // is delivered once, and the two short records, with monster 1 or item 1, are left out.
    push("s10344 { type: 3 " + drop +
        "list { mon_or_elem: 1 map_bid: 10401 item_bid: 10047 } list { mon_or_elem: 30001 map_bid: 10401 item_bid: 1 } } s10344 { type: "
        "0 " +
        drop + " }");
    run();
    ASSERT_EQ(found.size(), 1u);
    // The record keeps the name as it was sent, while the chat line below has it escaped. Whoever
    // shows a record as markup has to escape it himself.
    EXPECT_EQ(found[0].roleName, "<a>");
    const std::string line = texts(ChatChannel::system).back();
    EXPECT_THAT(line, HasSubstr("S27、&lt;a&gt;"));
    // The href repeats the fields of the item: 10047 is item_bid, 7 stands in the list of
    // chuanqi_ids, 50 is eqm_bscore and 60 total_score.
    EXPECT_THAT(line, HasSubstr("<a href='5|10047|0||[7,]|50|60'><font color='#FF549B'>8阶·赤霄刀（评分50）"));
    // The last score may also be the word nil, and the link must still open the item's window.
    ChatLinks::hrefFunc("5|10047|0||[7,]|50|nil");
    run(1);
    EXPECT_EQ(text("Text_Title"), "8阶·赤霄刀");
}

// A line with an item is not sent at once, as the item first needs a number from the server. The
// target must be remembered with the line, whatever else happens in between.
TEST_F(Chat, ALinkedItemGoesWhereTheLineWasMeantFor) {
    const msg::SceneRole partner = somebody(3);
    const BagItem item = RoleBagController::getInstance().roleBagList.begin()->second;
    chat().addItemLink("宝", "bag", item);
    chat().say({.rid = partner.rid(), .srv_id = "1"}, "看[宝]");
    push("s11010 { said { rid: 7 channel: 1 msg { type: 1 msg: '插话' } } }");  // before the item's number comes
    run();
    const auto sent = requests<msg::c11012>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].rid(), partner.rid());
    // Part 0 is the text before the bracket and part 1 the item, whose first argument is the
    // number the server gave.
    EXPECT_EQ(sent[0].msg(1).arg(0), "1");
    // Nothing went to a public channel, although the line that came in between was a public one.
    EXPECT_TRUE(requests<msg::c11010>().empty());
    ChatLinks::hrefFunc("3|1|5");
    run();
    EXPECT_EQ(requests<msg::c10516>().size(), 1u);
}

// Conversations are cached in memory and written to a file for each partner. The test compares the
// two and then tries files it has written itself.
TEST_F(Chat, ConversationsAreKept) {
    Friends friends;
    // The server's name becomes part of the file's identity, so one that looks like a path must
    // still lead to a single file inside chatCache.
    const std::string farServer = "../x";
    friends.friends[9] = {.rid = 9, .srv_id = farServer, .name = "八戒"};
    const auto letter = [&](int64_t time, const std::string& text) {
        push(fmt::format(
            "s11012 {{ said {{ flag: 1 rid: 9 srv_id: '{}' to_rid: {} to_srv_id: '1' srv_time: {} msg {{ type: 1 msg: '{}' }} }} }}",
            farServer, rid, time, text));
    };
    for (int i = 0; i < 50; ++i) letter(1000 + i, std::to_string(i));
    // This comes 1801 seconds after the last of the fifty, so its time is shown, while lines one
    // second apart go without. Once protobuf has read it, the text holds a tag, a backslash, a
    // quote and a line break, all of which must survive the file.
    letter(1049 + 1801, "<b>\\\\\"\\n");
    run();
    const auto& lines = chat().getChatCacheByRid(9, farServer);
    // 51 letters came and 50 are kept, so the oldest is gone.
    ASSERT_EQ(lines.size(), 50u);
    EXPECT_TRUE(lines.back()->show_msg_time);
    EXPECT_FALSE(lines[5]->show_msg_time);
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::directory_iterator(Files::writablePath() + "chatCache")) files.push_back(file.path().string());
    ASSERT_EQ(files.size(), 1u);  // whatever the server is called
    const auto kept = ChatHistory({rid, "1"}, {9, farServer}).load();
    ASSERT_EQ(kept.size(), 50u);
    EXPECT_EQ(kept.back()->msg, lines.back()->msg);
    EXPECT_EQ(kept.back()->protoData.SerializeAsString(), lines.back()->protoData.SerializeAsString());

    // The history is a Lua table. The reader has to cope with bracketed keys next to plain ones,
    // with semicolons and with commas after the last entry.
    Files::write(files[0], "return {{['protoData']={['msg']={{msg='x';type=1,},}},sendType=1},}");
    EXPECT_EQ(ChatHistory({rid, "1"}, {9, farServer}).load().size(), 1u);
    // The history is read as data and never run. A file that is not a table yields no lines and is
    // deleted, so it is not met again at the next load.
    Files::write(files[0], "return os.exit()");
    EXPECT_TRUE(ChatHistory({rid, "1"}, {9, farServer}).load().empty());
    EXPECT_FALSE(std::filesystem::exists(files[0]));
}

TEST_F(Chat, PrivateLinesHaveTheirOwnRules) {
    Friends friends;
    const msg::SceneRole partner = somebody(3);
    const ChatTarget to{.rid = partner.rid(), .srv_id = "1"};
    // Runs to just after a full second: at 12.7 that is 0.4 seconds, up to 13.1. The rest of the
    // second is then left for the two lines that follow.
    run(std::ceil(Clock::now()) - Clock::now() + 0.1);  // both in one second
    // The partner's line has the current second as its arg and the own line is said within that
    // second. Neither may be taken for the other's echo.
    push(fmt::format("s11012 {{ said {{ rid: {} srv_id: '1' to_rid: {} to_srv_id: '1' arg: {} }} }}", to.rid, rid, Clock::time()));
    chat().say(to, "在吗");
    run(3);
    EXPECT_THAT(friends.talked, ElementsAre(partner.name(), partner.name(), partner.name()));  // with the answer
    // The partner's line, the own one and the answer. The own one is second, and its sendType of 1
    // shows that the echo has confirmed it.
    EXPECT_EQ(chat().getChatCacheByRid(to.rid, to.srv_id).size(), 3u);
    EXPECT_EQ(chat().getChatCacheByRid(to.rid, to.srv_id)[1]->sendType, 1);
    chat().sendEmotion(to, 101);
    chat().sendEmotion(to, 102);
    run();
    EXPECT_EQ(chat().getChatCacheByRid(to.rid, to.srv_id).size(), 5u);
    // The partner is not among the friends, so refusing strangers covers him, and a line said to
    // him no longer enters the conversation.
    chat().setRefuseStrangerChat(true);
    chat().say(to, "陌生人");
    run();
    EXPECT_EQ(chat().getChatCacheByRid(to.rid, to.srv_id).size(), 5u);
    // With flag 3 the text is a notice from the server and appears as a toast.
    push("s11012 { said { flag: 3 msg { type: 1 msg: '对方拒收' } } }");
    run();
    EXPECT_EQ(toast(), "对方拒收");
}

TEST_F(Chat, VoicesAreSentAndPlayOneByOne) {
    // Builds a WAV file: a header of 44 bytes, then the samples. Bytes 28 to 31 hold the byte
    // rate, lowest byte first, and 0x1f40 is 8000, so the length in seconds is the size of the
    // samples divided by 8000.
    const auto sound = [](double seconds) {  // 8000 bytes a second
        std::string wav = "RIFF";
        wav.resize(44);
        wav[28] = 0x40, wav[29] = 0x1f;
        return wav + std::string(static_cast<size_t>(seconds * 8000), '\x01');
    };
    const auto speak = [&](double seconds, const ChatTarget& to) {
        Microphone::useFile(sound(seconds));
        EXPECT_TRUE(chat().startRecord());
        chat().stopRecord(to);
        run();
        Microphone::useFile("");
    };
    speak(0.8, {.channel = ChatChannel::world});
    EXPECT_EQ(toast(), "语音太短了~");
    // 2.4 seconds go out as time 3, but the text that stands for the voice says 2.
    speak(2.4, {.channel = ChatChannel::team});
    chat().setCurChannel(ChatChannel::faction);  // too late for it
    const auto sent = requests<msg::c11010>();
    // Only one, as the recording of 0.8 seconds was refused before sending.
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].channel(), ChatChannel::team);
    EXPECT_EQ(sent[0].time(), 3);
    EXPECT_EQ(sent[0].msg(0).msg(), "（2秒的语音）");

    std::vector<std::string> played;
    EventManager::on(*this, EVENT_SPEECH_PLAY_FINISH, [&](const std::string& voice) { played.push_back(voice); });
    const std::string known = sent[0].voice();
    // All three come in while the first is still playing, so the other two have to queue. The same
    // voice twice is two entries.
    for (const std::string& voice : {known, std::string("lost"), known}) hear(fmt::format("rid: 7 channel: 1 time: 3 voice: '{}'", voice));
    EXPECT_EQ(chat().curPlayingVoiceTag, known);
    run(3);
    EXPECT_THAT(played, ElementsAre(known));
    run(2);
    // A voice that cannot be fetched still reports that it has finished. Without that the queue
    // would stop here and the third would never play.
    EXPECT_THAT(played, ElementsAre(known, "lost"));
    EXPECT_EQ(toast(), "语音下载失败");
    run(5);
    EXPECT_THAT(played, ElementsAre(known, "lost", known));

    open(ChatChannel::world);  // the cells don't play them again
    EXPECT_EQ(chat().curPlayingVoiceTag, "");
    shown<ListView>("ListView_XiaoXi").item(0)->find("Bubble")->tap();
    run();
    EXPECT_EQ(chat().curPlayingVoiceTag, known);
}

// Follows one channel through the panel: reading, sending, waiting without an answer and sending
// again.
TEST_F(Chat, ThePanelShowsAndSends) {
    hear("rid: 7 name: '沙僧' channel: 3", "<b>早");
    EXPECT_FALSE(isShown("ListView_XiaoXi"));
    open(ChatChannel::world);
    EXPECT_EQ(listed(), std::vector<std::string>{});
    // The panel is already open, so this only switches it to the faction's tab. Seeing the lines
    // there sets the count of unread ones to 0.
    UIManager::loadUILayer(16, Tag{ChatChannel::faction});
    run(1);
    EXPECT_THAT(listed(), ElementsAre("<b>早"));
    EXPECT_EQ(chat().msgTipsCount().at(ChatChannel::faction), 0);
    shown<TextField>("TextField_ShuRu").setText("#001早");
    // The practice server stops answering, which leaves the next line unconfirmed.
    practice.silent = true;
    tap("Button_FaSong");
    run(0.5);
    EXPECT_THAT(listed(), ElementsAre("<b>早", "早"));
    EXPECT_EQ(shown<TextField>("TextField_ShuRu").text(), "");
    // The sign for sending is held back at first, so it does not flash up for lines that are
    // confirmed quickly. It is absent after half a second and there after one and a half.
    EXPECT_FALSE(isShown("ImageSending"));
    run(1);
    EXPECT_TRUE(isShown("ImageSending"));
    run(5);
    practice.silent = false;
    // Takes the first request away before the tap, so the next call returns only the repeated one.
    const auto first = requests<msg::c11010>();
    tap("SendFail");
    run(0.5);
    const auto again = requests<msg::c11010>();
    ASSERT_EQ(again.size(), 1u);
    // The repeated line keeps its number. That is how its echo finds the line already listed, and
    // why the list still has two lines.
    EXPECT_EQ(again[0].arg(), first[0].arg());
    EXPECT_FALSE(isShown("ImageSending"));  // confirmed
    EXPECT_EQ(listed().size(), 2u);
    tap("Button_ShouQi");
    run(1);
    EXPECT_FALSE(isShown("ListView_XiaoXi"));
}

TEST_F(Chat, LinesPassOverHeadsAndThroughOpenWindows) {
    run(2);
    // A missing speaker or one without a bubble gives an empty list, so the same helper proves
    // that nothing is said.
    const auto overHead = [](Player* speaker) {
        const auto* bubble = speaker ? speaker->find("bubble") : nullptr;
        return bubble ? plainTexts(*bubble) : std::vector<std::string>{};
    };
    Player* other = nullptr;
    for (Player& one : EntityManager::getInstance().getPlayers())
        if (!one.isRole()) other = &one;
    ASSERT_TRUE(other);
    const std::string from = fmt::format("rid: {} srv_id: '{}' name: '沙僧' ", other->vo()->id, other->vo()->srv_id);
    hear(from + "channel: 1", "世界");
    EXPECT_THAT(overHead(other), ElementsAre());
    // Only lines spoken nearby appear over the speaker's head; the world's line just before did
    // not. The plus hands fmt a plain number.
    hear(from + fmt::format("channel: {}", +ChatChannel::near), "<b>大师兄");
    EXPECT_THAT(overHead(other), ElementsAre("<b>大师兄"));
    EXPECT_TRUE(chat().say({.channel = ChatChannel::near}, "俺老孙来也"));
    run();
    EXPECT_THAT(overHead(GetRole()), ElementsAre("俺老孙来也"));

    // With another window open, a world line passes across the screen with its speaker's name and
    // is gone within some six seconds.
    UIManager::loadUILayer(308);
    run(0.5);
    hear(from + "channel: 1", "师父被抓走了");
    EXPECT_THAT(plainTexts(shown("dixian")), ElementsAre(HasSubstr("沙僧：师父被抓走了")));
    run(6);
    EXPECT_FALSE(isShown("dixian"));
}

// The arguments of a place are the scene and the cell, here six cells to the right of the role in
// the same scene, so the walk needs no change of scene.
TEST_F(Chat, ALinkLeadsToThePlace) {
    const Cell at = GetRole()->getGridPos();
    push(fmt::format("s11010 {{ said {{ rid: 7 srv_id: '1' channel: 1 msg {{ type: 6 msg: '这里' arg: '{}' arg: '{}' arg: '{}' }} }} }}",
        SceneController::getInstance().sceneBid, at.x + 6, at.y));
    open(ChatChannel::world);
    EXPECT_TRUE(isShown("jindouyun"));
    // The role must stand still first, or its moving after the touch would prove nothing.
    ASSERT_FALSE(GetRole()->isMoving());
    auto* text = shown("Bubble").find<RichText>("content");
    ASSERT_TRUE(text);
    // Sizes and positions are valid only after the layout, and the finger's place is worked out
    // from them.
    Stage::layOut();
    const Vec2 finger = text->toScreen({text->size().width / 2, text->size().height / 2});
    Stage::touch(Touch::Begin, finger);
    Stage::touch(Touch::End, finger);
    run(0.3);
    EXPECT_TRUE(GetRole()->isMoving());
    run(10);
    EXPECT_EQ(GetRole()->getGridPos().x, at.x + 6);
}

TEST_F(Chat, AHornThatCostsGoldAsksFirst) {
    // Read from the practice server's record, so it shows what was really paid and not what the
    // client believes.
    const auto gold = [this] { return record().asset(2); };
    Node& window = *UIManager::loadUILayer(86);  // the chat panel has such an input, too
    auto& field = *window.find<TextField>("TextField_ShuRu");
    // Returns how many lines were sent by this one try. Eleven seconds pass before each, so one
    // try does not run into the one before.
    const auto blow = [&](const char* line) {
        run(11);
        field.setText(line);
        window.find("Button_FaSong")->tap();
        run();
        return requests<msg::c11010>().size();
    };
    const int64_t before = gold();
    // The first three are free, and the label then names the price for the next.
    for (const char* line : {"一", "二", "三"}) EXPECT_EQ(blow(line), 1u);
    EXPECT_EQ(text("Text_CiShu"), "今日免费剩余0次，之后每次20元宝");
    EXPECT_EQ(blow("四"), 0u);
    EXPECT_THAT(asked(), HasSubstr("20元宝"));
    // Declining sends nothing and costs nothing. The line is then blown again, and only agreeing
    // sends it, takes the 20 and empties the field.
    tap("ButtonNo");
    EXPECT_EQ(gold(), before);
    EXPECT_EQ(blow("四"), 0u);
    tap("ButtonYes");
    run();
    EXPECT_EQ(requests<msg::c11010>().size(), 1u);
    EXPECT_EQ(gold(), before - 20);
    EXPECT_EQ(field.text(), "");
}

TEST_F(Chat, ALineThatIsTypedOutlivesOthers) {
    const msg::SceneRole partner = somebody(3);
    ChatTarget to{.rid = partner.rid(), .srv_id = "1"};
    // The input asks for its target through this function instead of keeping a copy.
    auto* input = Stage::scene()->make<ChatInput>([&to] { return to; });
    auto& field = *input->find<TextField>("TextField_ShuRu");
    chat().setRefuseStrangerChat(true);
    field.setText("陌生人");
    input->find("Button_FaSong")->tap();
    // The line still goes to the server and the field is emptied, though refusing strangers keeps
    // it out of the conversation.
    EXPECT_EQ(requests<msg::c11012>().size(), 1u);
    EXPECT_EQ(field.text(), "");

    practice.silent = true;
    chat().say({.channel = ChatChannel::team}, "失败");
    chat().addItemLink("宝", "bag", RoleBagController::getInstance().roleBagList.begin()->second);
    // Sending an old line again must leave the item links alone, as they belong to the text that
    // is being typed now.
    chat().sendAgain(*chat().chatCache.back());
    EXPECT_EQ(chat().itemLinkList.size(), 1u);

    for (const char* cell : {"WuPin1", "WuPin2"}) {  // the second item takes the place of the first
        input->find("Button_DaoJu")->tap();
        input->find(cell)->tap();
    }
    // Each link in the field begins with a bracket, so one bracket means one item.
    EXPECT_EQ(std::ranges::count(field.text(), '['), 1);
}

TEST_F(Chat, AVoiceIsSpokenWhileTheButtonIsHeld) {
    std::string wav = "RIFF";
    wav.resize(44);
    wav[28] = 0x40, wav[29] = 0x1f;
    // 24000 bytes at 8000 a second make a voice of three seconds, long enough to be sent.
    Microphone::useFile(wav + std::string(24000, '\x01'));
    open(ChatChannel::team);
    Node& button = shown("Button_YuYin");
    Stage::layOut();
    // The place beside the button is 300 to the right of its middle.
    const Vec2 on = button.toScreen({button.size().width / 2, button.size().height / 2}), away = on + Vec2{300, 0};
    const auto finger = [&](Touch::Phase phase, Vec2 at) { Stage::touch(phase, at), run(0.3); };

    finger(Touch::Begin, on);
    EXPECT_EQ(text("Text_TiShi"), "移开手指，取消发送");
    finger(Touch::Move, away);
    EXPECT_EQ(text("Text_TiShi"), "松开手指，取消发送");
    finger(Touch::End, away);
    EXPECT_FALSE(isShown("Image_YuYin"));
    EXPECT_EQ(requests<msg::c11010>().size(), 0u);

    finger(Touch::Begin, on);
    // Touches directly, without the helper's 0.3 seconds, because the sign that the voice is on
    // its way is gone after them.
    Stage::touch(Touch::End, on);
    EXPECT_TRUE(isShown("Image_ShiBie")) << "it is on its way";
    run(0.3);
    EXPECT_FALSE(isShown("Image_YuYin") || isShown("Image_ShiBie"));
    EXPECT_EQ(requests<msg::c11010>().size(), 1u);

    finger(Touch::Begin, on);
    // The limit ends the recording while the finger is still down. Letting go afterwards must not
    // send a second one, so the count below covers both.
    run(ChatController::voiceTimeLimit);  // long enough: it goes by itself
    EXPECT_FALSE(isShown("Image_YuYin"));
    finger(Touch::End, on);
    EXPECT_EQ(requests<msg::c11010>().size(), 1u);

    finger(Touch::Begin, on);
    EXPECT_TRUE(isShown("Image_YuYin"));
    // Removing the input in the middle of a recording has to end it as well; otherwise it would be
    // sent once the limit is reached.
    shown("Node_ShuRu").removeChildren();  // as when the window closes
    run(0.3);
    EXPECT_FALSE(isShown("Image_YuYin"));
    run(ChatController::voiceTimeLimit);
    EXPECT_EQ(requests<msg::c11010>().size(), 0u);
    Microphone::useFile("");
}

TEST_F(Chat, ALargeFaceRightAfterALineStandsBesideIt) {
    run(std::ceil(Clock::now()) - Clock::now() + 0.1);  // both in one second
    EXPECT_TRUE(chat().say({.channel = ChatChannel::team}, "看"));
    // The face comes from the own role and has no arg. It must be added as a line of its own and
    // not be taken for the echo of the line said in the same second.
    push(fmt::format("s11021 {{ emo_id: 101 said {{ rid: {} srv_id: '1' channel: {} }} }}", rid, +ChatChannel::team));
    run();
    EXPECT_THAT(texts(ChatChannel::team), ElementsAre("看", "101"));
}
