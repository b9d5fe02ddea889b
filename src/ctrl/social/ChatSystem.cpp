// What the game itself says: toasts, dialogs, lines, and reports of what was dropped.
#include <set>

#include "bag.pb.h"
#include "core/config/DungConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/social/ChatController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

constexpr double kBetween = 0.1;  // seconds between two announcements
// The first two are ways to show a message. kDropLine is a type for s11011, a mask in which only
// the lowest bit is set.
constexpr int kToast = 1, kDialog = 4, kDropLine = 1;

// A text of the table with what the server puts into it. That may be a player's name: it never becomes markup.
std::string tableText(int id, const google::protobuf::RepeatedPtrField<std::string>& args, bool isMarkup) {
    const Value& row = GetConfig("msg")[id];
    // A number that the table lacks gives a text that names it, so the message is still shown.
    if (!row) return fmt::format("消息表中没有编号{}", id);
    std::vector<std::string> values;
    // Arguments are escaped for markup and left alone for plain text, where the escapes themselves
    // would be seen.
    for (const std::string& arg : args) values.push_back(isMarkup ? escapeMarkup(arg) : arg);
    return fillText(row["text"].text(), std::vector<FormatArg>(values.begin(), values.end()));
}

// A dialog takes the markup, every other type the plain text. Type 0 counts as a toast.
void tell(int type, const std::string& text, const std::string& markup) {
    if (type == kDialog) SysDialogNewBox::show({.msg = markup});
    else Message::showMsg(text, type ? type : kToast);
}

// Two types may share a channel, so s11011 has to guard against filing the same line there twice.
int channelOf(int systemMsgType) {  // all: none
    switch (systemMsgType) {
        case SystemMsgType::chatSystem:
        case SystemMsgType::chatHearsay: return ChatChannel::system;
        case SystemMsgType::team:
        case SystemMsgType::team2: return ChatChannel::team;
        case SystemMsgType::faction: return ChatChannel::faction;
        default: return ChatChannel::all;
    }
}

}  // namespace

void ChatController::hearServer() {
    // The text is plain here, so it is escaped for the dialog. s11002 below turns its text into
    // markup with links instead.
    on([](const msg::s11000& d) { tell(d.type(), d.msg(), escapeMarkup(d.msg())); });
    // The text is built twice because tell needs both forms: one with the arguments as they came,
    // one with them escaped.
    on([](const msg::s11001& d) { tell(d.type(), tableText(d.msg_id(), d.arg(), false), tableText(d.msg_id(), d.arg(), true)); });
    on([](const msg::s11002& d) { tell(d.type(), d.msg(), ChatLinks::getMsgHtmlStr(d.msg())); });
    on([](const msg::s11025& d) {
        if (d.type() == 1) SysDialogNewBox::show({.msgId = d.id()});
    });
    on([this](const msg::s11011& d) { s11011(d.type(), d.msg()); });
    on([this](const msg::s11019& d) {
        EventManager::dispatch(EVENT_CHAT_SYSTEM_NOTICE, d);
        // s11011 expects markup, hence the escaped form.
        s11011(d.type(), tableText(d.id(), d.arg(), true));
    });
    on([this](const msg::s11026& d) { s11011(d.type(), d.msg()); });
    on(&ChatController::s10344);
    on([](const msg::s11024& d) {
        const Value& question = GetConfig("guildQuestion")["question"][d.bid()];
        // A question that the table does not hold is passed over without an event.
        if (question)
            EventManager::dispatch(EVENT_FACTION_DINNER_QUESTION, DinnerQuestion{d.question_seq(), d.question_end_ts(), question});
    });
    on(EVENT_FACTION_DINNER_QUESTION, [this](const DinnerQuestion& asked) {
        // The end time identifies a question. If one that ends at 900 is announced twice, the
        // second finds the line of the first and adds nothing.
        if (std::ranges::any_of(chatCache, [&](const ChatRecordRef& line) { return line->dinner.endTime == asked.endTime; })) return;
        auto line = std::make_shared<ChatRecord>(ChatRecord{.line = ++lastLine_,
            .channel = ChatChannel::faction,
            .msg = asked.question["question"].text(),
            .sendTime = Clock::time(),
            .dinner = asked});
        addChatCache(line);
        EventManager::dispatch(EVENT_CHAT_RECEIVE_MESSAGE, ChatRecordRef(line));
    });
    // Lines that others announce stand in the chat as well.
    on(EVENT_CHAT_SYSTEM, [this](const SystemLine& line) {
        // s11011 files its lines itself and then sends this same event with isFiled set. Without
        // the check they would stand in the chat twice.
        if (!line.isFiled) fileSystemLine(line, ++lastLine_);
    });
}

// The number comes from the caller, because one announcement may be filed in several channels
// under the same number.
void ChatController::fileSystemLine(const SystemLine& line, int64_t number) {
    addChatCache(
        std::make_shared<ChatRecord>(ChatRecord{.line = number, .channel = line.channel, .msg = line.msg, .sendTime = Clock::time()}));
}

// The type is a mask in which bit n stands for message type n. The line is filed in the matching
// channels at once, while its announcement waits in a queue that a timer empties one by one.
void ChatController::s11011(int type, const std::string& markup) {
    // Shielding the system channel drops the whole announcement, including what would have gone to
    // the team or the faction.
    if (shielded_.contains(ChatChannel::system)) return;
    SystemLine line{{}, markup, ChatChannel::all, true};
    std::set<int> channels;
    // Raised once, before the loop, so the copies in different channels share it.
    ++lastLine_;
    for (int bit = 32; bit >= 1; --bit) {
        // Bits are read from 32 down to 1. Type 5 is binary 101, so msgType becomes 3, 1. The
        // unsigned cast keeps the sign out of the shift when bit 32 is set.
        if (!(static_cast<uint32_t>(type) >> (bit - 1) & 1)) continue;
        line.msgType.push_back(bit);
        const int channel = channelOf(bit);
        // The bit is already in msgType, so types without a channel still reach the listeners. The
        // set lets team and team2 together file one line.
        if (channel == ChatChannel::all || !channels.insert(channel).second) continue;
        line.channel = channel;
        fileSystemLine(line, lastLine_);
    }
    announcements_.push_back(std::move(line));
    // A running timer will reach the new entry by itself. A second one would shorten the pause
    // between announcements.
    if (announcing_) return;
    announcing_ = every(kBetween, [this](double) {
        // The timer ends on the first tick that finds the queue empty, not on the one that shows
        // the last announcement. The pause is thus kept after the last one too.
        if (announcements_.empty()) return TimerTool::remove(announcing_);
        // Taken out of the queue before the event, so a listener may add announcements while it is
        // handled.
        const SystemLine next = std::move(announcements_.front());
        announcements_.pop_front();
        EventManager::dispatch(EVENT_CHAT_SYSTEM, next);
    });
}

// --- Drops

void ChatController::c10344(int type) {
    Neter::send<msg::c10344>([&](auto& r) { r.set_type(type); });
}

// Turns reports of drops into chat text. Dungeon drops and those of types 1 and 3 become system
// lines; the others go into the list kept for their type. A report whose item, map or source is
// not in the tables is skipped.
void ChatController::s10344(const msg::s10344& d) {
    // The value of is_elem decides in which table mon_or_elem is looked up.
    enum { ByMonster, ByElement, InDungeon };
    enum { OfServers = 3 };
    for (const msg::DropReport& drop : d.list()) {
        const ItemInfoVo* item = ItemConfig::getItemByBid(drop.item_bid());
        const Value& map = MapConfig::getMapById(drop.map_bid());
        // A drop in a dungeon needs no map, since its text names the dungeon instead.
        if (!item || (drop.is_elem() != InDungeon && !map)) continue;
        const BagItem held = BagItem::of(drop.item());
        const std::string color = ColorMap::itemEx(item->quality), star = held.chuanqi_star ? std::to_string(held.chuanqi_star) : "";
        const bool isEquip = EquipController::isEquipmentItem(item->bid);
        std::string legends = "[";
        // Ids 12 and 7 give "[12,7,]", and no ids give "[]".
        for (int id : held.chuanqi_ids) legends += std::to_string(id) + ",";
        legends += "]";
        std::string player = escapeMarkup(drop.role_name()), what, text;
        // Reports across servers put the server before the name: the part of srv_id after its last
        // underscore, so "a_12" gives "S12、" and then the player.
        if (d.type() == OfServers) player = "S" + escapeMarkup(splitText(drop.srv_id(), '_').back()) + "、" + player;
        // Equipment has its score added to the name, other items have the bare name.
        const auto named = [&](int64_t score) { return item->name + (isEquip ? fill(Language::get("equip", 37), score) : ""); };

        if (drop.is_elem() == ByMonster) {
            const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(drop.mon_or_elem());
            if (!monster) continue;
            what = monster->name;
            text = fill(Language::get("chat", 1), player, map["name"].text(), what, monster->lev, item->bid, drop.item_bind(), star,
                legends, held.eqm_bscore, held.total_score, color, named(held.eqm_bscore));
        } else if (drop.is_elem() == ByElement) {
            const auto* element = ObjectsConfig::getConfigByBid<ElemRow>(drop.mon_or_elem());
            if (!element) continue;
            what = element->name;
            text = fill(
                Language::get("chat", 2), player, map["name"].text(), what, item->bid, drop.item_bind(), star, legends, color, item->name);
        } else {
            const Value& dungeon = DungConfig::getDataByBid(drop.mon_or_elem());
            // Dungeon drops are left out of the reports on field bosses.
            if (!dungeon || d.type() == FieldBosses) continue;
            // Computed here from the item itself, whereas the text for monsters uses the score
            // that the item brought along. Other items get 0, which named ignores.
            const auto score = isEquip ? static_cast<int64_t>(EquipController::getEquipScore(item->bid, &held)) : 0;
            s11011(kDropLine,
                fill(Language::get("chat", 33), escapeMarkup(drop.role_name()), dungeon["name"].text(), item->bid, drop.item_bind(), star,
                    legends, color, named(score)));
            // The line is done, so a dungeon drop does not reach the lists below.
            continue;
        }
        // A list is filled if there is one for this type and its owner still exists. Otherwise the
        // drop is passed over.
        if (d.type() == 1 || d.type() == OfServers) s11011(kDropLine, text);
        else if (const auto list = dropLists_.find(d.type()); list != dropLists_.end() && !list->second.owner.over())
            list->second.add({.mapName = map["name"].text(),
                .monName = what,
                .roleName = drop.role_name(),
                .srvId = drop.srv_id(),
                .roleRid = drop.rid(),
                .time = drop.time(),
                .career = drop.role_career(),
                .careerSub = drop.role_career_sub(),
                .roleLev = drop.role_lev(),
                .str = text,
                .itemBid = item->bid,
                .itemData = held});
    }
}
