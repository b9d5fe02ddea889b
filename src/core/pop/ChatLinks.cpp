/*
 * Turns the parts of a chat message into RichText markup and runs what a tap on one of their links
 * should do. getMsgHtmlStr looks up each part's type in one table of kinds, and a part with enough
 * fields becomes a link whose href is the kind and its fields joined by '|'. hrefFunc splits that
 * same string again and finds the action by its kind. The actions lie in one map for the whole
 * program, so a tap does nothing until a feature has called define for that kind, or once that
 * feature is gone.
 */
#include "core/pop/ChatLinks.h"

#include <algorithm>
#include <map>

#include "core/config/ItemConfig.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

constexpr const char *kGreen = "02980E", *kBlue = "86DAF8";

// The links that players can send. `fields`: how many there must be; a link may have up to `most`.
struct Kind {
    int type, fields, most;
    const char* color;
    // The table's color wins over one sent with the part. For itemlink even that is replaced:
    // linkOf takes the color from its second field.
    bool isFixed;
};
constexpr Kind kKinds[] = {
    {ChatEvent::itemlink, 2, 2, ChatLinks::kColor, true},
    {ChatEvent::itemget, 2, 6, ChatLinks::kColor, false},
    {ChatEvent::teamrequest, 3, 3, kGreen, false},
    {ChatEvent::maplink, 3, 3, kBlue, true},
    {ChatEvent::factionrecurit, 2, 2, ChatLinks::kColor, false},
    {ChatEvent::marketAd, 3, 3, ChatLinks::kColor, false},
    {ChatEvent::openui, 1, 1, kGreen, true},
    {ChatEvent::worldboss, 1, 1, ChatLinks::kColor, false},
    {ChatEvent::ridgeElem, 1, 1, ChatLinks::kColor, false},
    {ChatEvent::bosshomelink, 4, 4, kBlue, true},
    {ChatEvent::sendFlowers, 3, 3, ChatLinks::kColor, false},
    {ChatEvent::factionRedPack, 2, 2, ChatLinks::kColor, false},
};
const Kind* kindOf(int type) {
    const auto* found = std::ranges::find(kKinds, type, &Kind::type);
    return found == std::end(kKinds) ? nullptr : found;
}
bool isWhole(const Kind& kind, const msg::ChatPart& part) { return part.arg_size() >= kind.fields; }

// Exactly six hex digits, without '#'. Colors enter the markup unescaped, so a part's own color is
// used only after this test.
bool isColor(std::string_view text) { return text.size() == 6 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos; }

// Typed texts travel with backslashes before quotes, and with \n for a new line.
std::string typed(std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        // The backslash is dropped and the next character taken with it, so an escaped quote gives
        // a bare quote and two backslashes give one. A t becomes a space, and a backslash at the
        // very end stays.
        if (text[i] == '\\' && i + 1 < text.size()) ++i, out += text[i] == 'n' ? '\n' : text[i] == 't' ? ' ' : text[i];
        else out += text[i];
    }
    return out;
}

// The markup is inserted as it is, so plain text has to be escaped by the caller first.
std::string colored(std::string_view markup, std::string_view color, int size) {
    return ::fill("<font color='#%s' size='%d'>%s</font>", color, size, markup);
}

std::string linkOf(const Kind& kind, const msg::ChatPart& part) {
    std::vector<std::string> fields(part.arg().begin(), part.arg().end());
    // Pads missing optional fields with empty ones and cuts surplus ones, so the fixed positions
    // read below exist. An itemget with 3 arguments gets three empty fields, one with 8 loses two.
    fields.resize(static_cast<size_t>(kind.most));
    std::string text = typed(part.msg()), color = !kind.isFixed && isColor(part.color()) ? part.color() : kind.color;
    if (kind.type == ChatEvent::itemlink) color = ColorMap::itemEx(static_cast<int>(parseWhole(fields[1], 0)));
    // The fifth field changes only the visible text, and only for a known item that is equipment.
    // The href carries the fields unchanged either way.
    if (kind.type == ChatEvent::itemget && !fields[4].empty())
        if (const auto* item = ItemConfig::getItemByBid(static_cast<int>(parseWhole(fields[0], 0)));
            item && ItemConfig::isEquipItem(item->bid))
            text = ::fill(Language::get("chat", 35), text, fields[4]);
    return ChatLinks::link(kind.type, fields, text, color);
}

struct Defined {
    Life owner;
    ChatLinks::Action action;
};
// One action for each kind: a later define replaces the earlier one. Entries of owners that are
// gone stay here, and hrefFunc passes over them.
std::map<int, Defined> actions;

}  // namespace

const std::string& ChatLink::text(size_t at) const {
    // Static, because a reference to it is returned.
    static const std::string none;
    return at < fields.size() ? fields[at] : none;
}
int64_t ChatLink::number(size_t at) const { return parseWhole(text(at), 0); }
std::vector<int> ChatLink::numbers(size_t at) const {
    std::string list = text(at);
    // "[7,9,]" becomes "7,9," and gives 7 and 9; an empty piece is skipped instead of counting as
    // 0.
    std::erase_if(list, [](char c) { return c == '[' || c == ']'; });
    std::vector<int> all;
    for (const std::string& number : splitText(list, ','))
        if (!number.empty()) all.push_back(static_cast<int>(parseWhole(number, 0)));
    return all;
}

// Kind 8 with the fields "5" and "7" gives the href "8|5|7". Text and href are escaped here, the
// color is not.
std::string ChatLinks::link(int kind, const std::vector<std::string>& fields, std::string_view text, std::string_view color) {
    std::string href = std::to_string(kind);
    for (const std::string& field : fields) href += "|" + field;
    return fill("<a href='%s'><font color='#%s'>%s</font></a>", escapeMarkup(href), color, escapeMarkup(text));
}

std::string ChatLinks::getMsgHtmlStr(const ChatParts& msg, std::string_view color, int fontSize) {
    std::string markup;
    for (const msg::ChatPart& part : msg) {
        // Null for a type outside the table, whose text is then shown in the caller's size. A red
        // pack, or a link with too few fields, also falls back to its text, but in kFontSize.
        const Kind* kind = kindOf(part.type());
        if (part.type() == ChatEvent::expression) markup += fill("<anim name='%s' width='25' height='25' />", escapeMarkup(part.msg()));
        else if (part.type() == ChatEvent::emotion || part.type() == ChatEvent::applymaster || part.type() == ChatEvent::factionpray)
            continue;
        else if (kind && kind->type != ChatEvent::factionRedPack && isWhole(*kind, part)) markup += linkOf(*kind, part);
        else
            markup += colored(
                escapeMarkup(typed(part.msg())), isColor(part.color()) ? part.color() : std::string(color), kind ? kFontSize : fontSize);
    }
    return markup;
}
std::string ChatLinks::getMsgHtmlStr(std::string_view markup, std::string_view color, int fontSize) {
    return colored(markup, color, fontSize);
}

// Takes the text of all parts, also of those that getMsgHtmlStr leaves out.
std::string ChatLinks::plainText(const ChatParts& msg) {
    std::string text;
    for (const msg::ChatPart& part : msg) text += typed(part.msg());
    return text;
}

// A kind outside the table has no required count, so its first part matches. The result points
// into msg and is valid only as long as that is unchanged.
const msg::ChatPart* ChatLinks::find(const ChatParts& msg, int kind) {
    const auto found = std::ranges::find_if(
        msg, [&](const msg::ChatPart& part) { return part.type() == kind && (!kindOf(kind) || isWhole(*kindOf(kind), part)); });
    return found == msg.end() ? nullptr : &*found;
}

void ChatLinks::define(const Owner& owner, int kind, Action action) { actions[kind] = {owner.life(), std::move(action)}; }

void ChatLinks::hrefFunc(const std::string& href) {
    ChatLink link{splitText(href, '|')};
    const auto found = actions.find(static_cast<int>(link.number(0)));
    if (found == actions.end() || found->second.owner.over()) return;
    // Only now, since the lookup above needed the kind at position 0. The action counts its own
    // fields from 0.
    link.fields.erase(link.fields.begin());
    // A copy, because the action may call define for its own kind and so replace the stored
    // function while it runs.
    const Action action = found->second.action;
    action(link);
}
