// What is typed, and the items and places that links lead to.
#include <algorithm>

#include "bag.pb.h"
#include "core/config/ExpressionConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MapConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/system/Language.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/social/ChatController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

constexpr int kTipsFrom = 316, kRechargeUi = 303, kFirstRechargeUi = 424;
// Counts the digits after '#', so a whole face code takes four bytes.
constexpr size_t kFaceLength = 3;

// Goes through the text once and does not look again at what it has put in, so a replacement may
// contain the searched text. That text must not be empty, or the position would stop advancing.
std::string replaced(std::string_view text, std::string_view what, std::string_view by) {
    std::string out;
    for (size_t at = 0; at < text.size();) {
        const bool found = text.substr(at, what.size()) == what;
        out += found ? by : text.substr(at, 1);
        at += found ? what.size() : 1;
    }
    return out;
}

std::string escaped(std::string_view text) {
    // The backslash has to come first: later pairs add backslashes of their own, which would
    // otherwise be doubled. Double brackets turn into round ones, so "[[a]]" becomes "(a)" and is
    // not taken for a link.
    static constexpr std::pair<const char*, const char*> kWays[] = {
        {"\\", "\\\\"}, {"\"", "\\\""}, {"'", "\\'"}, {"\n", "\\n"}, {"\t", "\\t"}, {"[[", "("}, {"]]", ")"}, {"[]", "0"}};
    std::string out(text);
    for (const auto& [what, by] : kWays) out = replaced(out, what, by);
    return out;
}

// "#001" at the beginning
bool checkExpression(std::string_view text) {
    // The size check also guards substr, which throws when it starts beyond the end of an empty
    // text. Zero stands for no face, so "#000" stays plain text.
    const int64_t id = text.size() > kFaceLength ? parseWhole(text.substr(1, kFaceLength), 0) : 0;
    return text.starts_with('#') && id > 0 && ExpressionConfig::getExpByBid(static_cast<int>(id));
}

}  // namespace

// Moves through the escaped text until a face or a known link starts, files the text before it,
// then goes on behind it with the position back at 0. With "[Sword]" in itemLinkList and a face 1,
// "hi#001[Sword]!" gives the text "hi", the expression "001", the itemlink "Sword" and the text
// "!". Empty input gives no parts, which say refuses.
ChatParts ChatController::formatString(std::string_view text) const {
    ChatParts parts;
    const auto add = [&parts](int type, std::string_view shown) {
        // Keeps empty text parts out when two faces or links touch, or when one stands at either
        // end.
        if (shown.empty()) return;
        auto* part = parts.Add();
        part->set_type(type);
        part->set_msg(std::string(shown));
    };
    // The views below point into this string, so it must live until the last part is copied.
    const std::string whole = escaped(text);
    std::string_view rest = whole;
    for (size_t at = 0; at < rest.size();) {
        const std::string_view here = rest.substr(at);
        // Without a closing bracket, npos + 1 wraps round to 0, which the link test reads as no
        // link.
        const size_t end = here.find(']') + 1;
        const bool isFace = checkExpression(here);
        const bool isLink = here[0] == '[' && end &&
            std::ranges::find(itemLinkList, here.substr(0, end), &ItemLink::str) != itemLinkList.end();
        if (!isFace && !isLink) {
            ++at;
            continue;
        }
        add(ChatEvent::text, rest.substr(0, at));
        if (isFace) add(ChatEvent::expression, here.substr(1, kFaceLength));
        else add(ChatEvent::itemlink, here.substr(1, end - 2));
        rest = here.substr(isFace ? kFaceLength + 1 : end);
        at = 0;
    }
    add(ChatEvent::text, rest);
    return parts;
}

void ChatController::addItemLink(const std::string& name, const std::string& bagCode, const BagItem& item) {
    const ItemLink link{"[" + name + "]", bagCode, item.id, item.bid};
    const auto known = std::ranges::find(itemLinkList, link.str, &ItemLink::str);
    // A second item of the same name takes over the entry in its old place, since the text can't
    // tell the two apart.
    if (known == itemLinkList.end()) itemLinkList.push_back(link);
    else *known = link;
}

void ChatController::checkItemLink(std::string_view text) {
    std::erase_if(itemLinkList, [text](const ItemLink& link) { return text.find(link.str) == text.npos; });
}

bool ChatController::say(const ChatTarget& to, std::string_view typed) {
    // Links the player has deleted again must go first, because whether any remain decides below
    // if the line is sent at once or has to wait.
    checkItemLink(typed);
    const ChatParts parts = formatString(typed);
    if (parts.empty()) return false;
    if (itemLinkList.empty()) return send(to, parts);
    // The list is in the order in which addItemLink was called, which need not be the order in the
    // text.
    const ItemLink link = itemLinkList[0];  // all links of a line lead to its first item
    // The line is held back until s10515 brings the number its links need. True therefore means
    // only that the number was asked for; what send says later does not reach the caller.
    waiting_ = {to, link.bid, parts};
    Neter::send<msg::c10515>([&](auto& r) { r.set_from_code(link.bagCode), r.set_item_id(link.id); });
    return true;
}

void ChatController::s10515(const msg::s10515& d) {
    // Taking the line out leaves waiting_ empty, so one answer can't send it twice.
    Waiting line = std::exchange(waiting_, {});
    const ItemInfoVo* item = ItemConfig::getItemByBid(line.itemBid);
    if (!item) return;
    for (msg::ChatPart& part : line.msg) {
        if (part.type() != ChatEvent::itemlink) continue;
        // The number goes in before the quality, as the itemlink handler in defineLinks asks with
        // its first argument.
        part.add_arg(std::to_string(d.uniq_id()));
        part.add_arg(std::to_string(item->quality));
    }
    send(line.to, line.msg);
}

void ChatController::c10516(int64_t uniqId) {
    Neter::send<msg::c10516>([&](auto& r) { r.set_uniq_id(uniqId); });
}

void ChatController::s10516(const msg::s10516& d) {
    const BagItem item = BagItem::of(d.items_info());
    // Everything shown comes from the answer, including the owner, as the item need not be in the
    // player's own bag.
    ItemTips{.bid = item.bid,
        .item = item,
        .uiId = kTipsFrom,
        .exData = {.eqm_bscore = item.eqm_bscore,
            .total_score = item.total_score,
            .owner = ItemOwner{.rid = d.rid(), .srv_id = d.srv_id(), .roleLv = d.role_lev(), .vipLev = d.vip_lev()}}}
        .show();
}

void ChatController::defineLinks() {
    ChatLinks::define(*this, ChatEvent::itemlink, [this](const ChatLink& link) { c10516(link.number(0)); });
    ChatLinks::define(*this, ChatEvent::itemget, [](const ChatLink& link) {
        // A total score of "nil" falls back on argument 4: with 1200 there, both scores are 1200.
        ItemTipsEx more{.equipStar = static_cast<int>(link.number(2)),
            .eqm_bscore = link.number(4),
            .total_score = link.number(link.text(5) == "nil" ? 4 : 5)};
        if (!link.text(3).empty()) more.chuanQiIds = link.numbers(3);
        ItemTips{.bid = static_cast<int>(link.number(0)), .uiId = kTipsFrom, .exData = more}.show();
    });
    ChatLinks::define(*this, ChatEvent::maplink, [this](const ChatLink& link) {
        const int map = static_cast<int>(link.number(0)), x = static_cast<int>(link.number(1)), y = static_cast<int>(link.number(2));
        // True from the hook means that the click is dealt with; on false the role sets out by
        // mapSend, without flying.
        if (!Hooks::leadToBossHell(map, x, y)) mapSend(map, x, y);
    });
    ChatLinks::define(*this, ChatEvent::openui, [](const ChatLink& link) {
        constexpr int kTotalRecharge = 11, kFirstRecharge = 28;
        const int id = static_cast<int>(link.number(0));
        // These two ids are caught before the ChatOpenUI table, as what they open depends on the
        // state of the recharge events.
        if (id == kTotalRecharge) {
            if (RechargeActController::getInstance().isSrvTotalShow()) UIManager::loadUILayer(kRechargeUi, Tag{6});
            else Message::showMsg(Language::get("chat", 16));
        } else if (id == kFirstRecharge) {
            if (RechargeActController::getInstance()._firstState == RechargeActController::Claimed)
                Message::showMsg(Language::get("recharge", 24));
            else UIManager::loadUILayer(kFirstRechargeUi);
        } else if (const std::vector<int> window = ChatOpenUI(id); !window.empty())
            UIManager::loadUILayer(window[0], Tag(std::vector(window.begin() + 1, window.end())));
    });
}

void ChatController::mapSend(int mapId, int x, int y, bool flies) {
    const MapData* map = MapConfig::getMapGridDataById(mapId);
    if (!map) return;
    // The values are captured by copy, so the function does not depend on this call's variables
    // when canFly is handed it. The dungeon check sits inside and thus looks at the scene at the
    // moment of leaving; a dungeon at either end stops the move.
    const auto go = [=, type = map->type] {
        if (type == SceneMode::dungeon || RoleController::getInstance().curSceneMode == SceneMode::dungeon)
            return Message::showMsg("副本中不能传送");
        if (flies) Pathfinding::getInstance().flyShoes(x, y, mapId, Pathfinding::Shoes);
        else Pathfinding::getInstance().start({.mapId = mapId, .x = x, .y = y, .canFly = true});
    };
    // Walking skips the canFly question; a flight starts here only if the answer is true.
    if (!flies || VipController::getInstance().canFly(go)) go();
}
