/*
 * Holds the client's state of the role's own guild (details, members, skills, sign-on, red packets
 * and red dots) and exchanges the messages about it with the server. The constructor registers the
 * handlers. A request method just sends its message; state changes when the answer comes, and the
 * handler then stores it, dispatches an event for the windows or asks for fresh data. When the
 * role's guild changes, factionChanged empties what belonged to the old one and asks anew. The
 * check methods each work out one red dot from the current state and hand it to setRedPoint, which
 * folds all dots into the main icon.
 */
#include "ctrl/guild/FactionController.h"

#include <algorithm>

#include "controls/ButtonList.h"
#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/MainUI.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/SmallIcons.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

constexpr int kFaction = 346, kJoin = 490, kRedPackGet = 380;  // windows
constexpr int kExpel = 34604, kBanTalk = 34605, kRecommended = 34609, kInvited = 34610;  // notices
constexpr int kIcon = 104, kRedPackIcon = 2, kSkillHint = 18;
constexpr int kJoined = 2;  // in an answer: at once
// Upper bound for the size given to the list of positions: three entries give 3, six give 4.5.
constexpr float kRowsSeen = 4.5f;

const RoleController& own() { return RoleController::getInstance(); }
FactionController& faction() { return FactionController::getInstance(); }

// Fills the role's two keys and leaves the rest to fill. It fits messages that call the server
// field rsrv_id; c11420 and c11477 call it srv_id and so fill their messages themselves.
template <class Request> void sendAbout(int64_t rid, const std::string& srvId, auto fill) {
    Neter::send<Request>([&](auto& r) {
        r.set_rid(rid);
        r.set_rsrv_id(srvId);
        fill(r);
    });
}

template <class Request> void sendName(const std::string& name) {
    Neter::send<Request>([&](auto& r) { r.set_guild_name(name); });
}

// Copies the entries out, so the event's list does not depend on the message it came in.
std::vector<msg::GuildEntry> listOf(const google::protobuf::RepeatedPtrField<msg::GuildEntry>& guilds) {
    return {guilds.begin(), guilds.end()};
}

// The callback runs when the player confirms, long after the answer has been handled, so it holds
// its own copies of gid and srvId.
void joinFrom(int notice, std::vector<std::string> params, int64_t gid, const std::string& srvId) {
    SysDialogNewBox::show({.msgId = notice, .params = std::move(params), .callback = [gid, srvId] { faction().c11402(gid, srvId); }});
}

}  // namespace

// The configuration lists under each right the positions that hold it; one match is enough.
// Membership is not looked at here, hasRight adds that.
bool hasGuildRight(int position, std::string_view right) {
    const auto& holders = GetConfig("guildValue")["authority"][right].items();
    return std::ranges::any_of(holders, [position](const Value& one) { return one.toInt() == position; });
}

const Value& guildValue(std::string_view key) { return GetConfig("guildValue")["value"][key]; }

FactionController::FactionController() {
    hearGuild();
    hearMembers();
    hearStore();
    hearRedPacks();
    hearActivities();
    playerActions();
    // The link carries the guild's id first and its server second. A member who follows a link to
    // the own guild gets a message instead of sending an application.
    ChatLinks::define(*this, ChatEvent::factionrecurit, [this](const ChatLink& link) {
        if (own().isInFaction() && link.number(0) == own().roleBaseVo.gid) return Message::showMsg(Language::get("faction", 52));
        c11402(link.number(0), link.text(1));
    });

    // The sign-on counts for one day, so the state is asked for again when the day turns.
    on(EVENT_IN_THE_SMALL_HOURS_24, &FactionController::c11451);
    on(EVENT_ROLE_FACTION_CHANGE, &FactionController::factionChanged);
    on(EVENT_ROLE_INIT, [this] {  // after a lost connection it may be another one
        if (own().roleBaseVo.gid != gid_) return factionChanged();
        // The first s11451 sets isSignOnKnown_. Before it there is no earlier state to repair, and
        // the reload below is skipped.
        if (!own().isInFaction() || !isSignOnKnown_) return;
        c11405();  // an answer may have got lost: what it told would be paid twice
        c11406();
        c11426();
        c11451();
        c11482();
    });
    on(EVENT_ROLE_BASE_CHANGE, [this](const RoleBaseChange& change) {
        // The event comes for other changes of the role as well; only a new position inside a
        // guild matters here.
        if (!own().isInFaction() || change.originData.guild_position == change.curData.guild_position) return;
        checkUpgrade();  // another position has other matters
        c11418();
    });
    on(EVENT_ROLE_LEVEL_UP, &FactionController::checkSignOn);
    on(EVENT_ROLE_ASSETS_CHANGE_DELAY, &FactionController::checkSkills);
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &FactionController::checkBossMaterial);
    // The starting value against which EVENT_ROLE_INIT compares the role's guild.
    gid_ = own().roleBaseVo.gid;
}

// A member loads the guild; a role without one asks for a recommendation, which s11433 shows as a
// notice. The skills are asked for in both cases, since the handler of s11426 also sets the
// NoFaction dot.
void FactionController::initData() {
    if (own().isInFaction()) {
        c11405();
        c11406();
    } else c11433();
    c11426();
}

// The role has come into a guild, by whatever way, or is out of it.
void FactionController::factionChanged() {
    // Must be brought up to date here, or every later EVENT_ROLE_INIT would take the guild for a
    // changed one and empty everything again.
    gid_ = own().roleBaseVo.gid;
    factionInfo.Clear();
    factionMemberList.clear();
    setPowerAndLevLimit(1, 1);
    setRedPoint(NoFaction, !own().isInFaction());
    // Sent outside a guild too: updateRedPacks then empties the list, whatever the answer holds,
    // and puts out its dot.
    c11482();
    c11441();
    c11448();
    c11406();
    checkSignOn();
    checkSkills();
    // The details were cleared above, so the level is 0 and the Upgrade dot goes out until s11405
    // brings the new guild's level and fund.
    checkUpgrade();
    if (own().isInFaction()) {
        c11405();
        c11418();
        getInFactionUI();
    } else {
        // This dot follows s11418 alone, which is not asked for outside a guild, so it has to be
        // put out by hand.
        setRedPoint(Applications, false);
        ChatController::getInstance().deleteChannelCache(ChatChannel::faction);
        getOutFactionUI();
    }
}

// Swaps the windows only if the join window is open, so a role accepted while doing something else
// is not interrupted. Both the answer to a join and factionChanged call this; the check keeps the
// later call from loading the guild window again once the join window is gone.
void FactionController::getInFactionUI() {
    if (!UIManager::getRunningUILayer(kJoin)) return;
    UIManager::closeRunningUILayer(kJoin);
    UIManager::loadUILayer(kFaction);
}

void FactionController::getOutFactionUI() { UIManager::closeRunningUILayer(kFaction); }

// --- The own guild, and the way into one

void FactionController::hearGuild() {
    const auto joined = [this] {
        EventManager::dispatch(EVENT_FACTION_CREATE);
        getInFactionUI();
    };
    on([joined](const msg::s11400& d) {
        if (d.code() == 1) joined();
        Message::showMsg(d.msg());
    });
    on([](const msg::s11401& d) {
        // An empty page raises no event, while the search result below, marked as type 2, is
        // passed on even when empty.
        if (d.guilds_size())
            EventManager::dispatch(
                EVENT_FACTION_LIST_INFO, FactionListInfo{1, listOf(d.guilds()), d.page(), d.total_page(), d.is_war_before() == 1});
    });
    on([](const msg::s11408& d) { EventManager::dispatch(EVENT_FACTION_LIST_INFO, FactionListInfo{.type = 2, .list = listOf(d.guilds())}); });
    // Code 1 means the application has been lodged, and the event names the guild; kJoined means
    // the role is already in. The answer to c11407 works alike but may name several guilds, which
    // is why the event carries a vector.
    on([joined](const msg::s11402& d) {
        if (d.code() == 1) EventManager::dispatch(EVENT_FACTION_APPLY, std::vector<int64_t>{d.gid()});
        else if (d.code() == kJoined) joined();
        Message::showMsg(d.msg());
    });
    on([joined](const msg::s11407& d) {
        if (d.code() == 1) EventManager::dispatch(EVENT_FACTION_APPLY, std::vector<int64_t>(d.gid().begin(), d.gid().end()));
        else if (d.code() == kJoined) joined();
        Message::showMsg(d.msg());
    });
    on([](const msg::s11414& d) {
        // Success stays silent here; only a refusal is shown.
        if (d.code() != 1) Message::showMsg(d.msg());
    });
    on([](const msg::s11420& d) { Message::showMsg(d.msg()); });
    on([](const msg::s11421& d) { joinFrom(kInvited, {d.role_name(), d.gname()}, d.gid(), d.gsrv_id()); });
    on([](const msg::s11433& d) { joinFrom(kRecommended, {d.name()}, d.gid(), d.gsrv_id()); });

    on([this](const msg::s11405& d) {
        factionInfo = d;
        // A limit of 0 is kept as 1, the same value that factionChanged resets to: a power limit
        // of 0 with a level limit of 30 gives 1 and 30.
        setPowerAndLevLimit(d.power_limit() ? d.power_limit() : 1, d.lev_limit() ? d.lev_limit() : 1);
        EventManager::dispatch(EVENT_FACTION_INFO_DETAIL, factionInfo);
        checkUpgrade();
    });
    on([this](const msg::s11409& d) {
        // Clears the details and members at once. The dots, red packets and chat cache are left to
        // factionChanged, which runs when the role's own data shows the change.
        if (d.code() == 1) {
            factionMemberList.clear();
            factionInfo.Clear();
            EventManager::dispatch(EVENT_FACTION_QUIT);
            getOutFactionUI();
        }
        Message::showMsg(d.msg());
    });
    on([this](const msg::s11415& d) {
        // The answer does not carry the new state over into factionInfo, so the details are asked
        // for again; s11417 does the same.
        if (d.code() == 1) c11405();
        Message::showMsg(d.code() == 1 ? Language::get("faction", 40) : d.msg());
    });
    on([](const msg::s11416& d) { EventManager::dispatch(EVENT_FACTION_HISTORYS, d); });
    on([this](const msg::s11417& d) {
        if (d.code() == 1) c11405();
        Message::showMsg(d.msg());
    });
    on([](const msg::s11432& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s11455& d) {
        // Here any code but 0 is a success, unlike the neighbouring answers, where it has to be 1.
        if (!d.code()) return Message::showMsg(d.msg());
        c11405();
        EventManager::dispatch(EVENT_FACTION_RENAME);
    });
    on([this](const msg::s11451& d) {
        _isSignOn = d.is_today_sign() == 1;
        // From now on checkSignOn may light the dot. Without this flag it would light at every
        // start, before the server has told whether the role signed on today.
        isSignOnKnown_ = true;
        EventManager::dispatch(EVENT_FACTION_SIGN_ON);
        checkSignOn();
    });
    on([this](const msg::s11452& d) {
        if (d.code() == 1) {
            _isSignOn = true;
            checkSignOn();
            EventManager::dispatch(EVENT_FACTION_SIGN_ON);
        }
        Message::showMsg(d.msg());
    });

    on([this](const msg::s11426& d) {
        // Both maps are written over entry by entry and not emptied first, so what the answer
        // leaves out keeps its last value.
        for (const auto& skill : d.skills()) _factionSkill[skill.bid()] = skill.lev();
        for (const auto& attr : d.attrs()) _factionSkillAttr[attr.code()] = attr.val();
        EventManager::dispatch(EVENT_FACTION_SKILL_UP);
        checkSkills();
        setRedPoint(NoFaction, !own().isInFaction());
    });
    on([this](const msg::s11427& d) {
        if (d.code() == 1) {
            _factionSkill[d.bid()] = d.lev();
            EventManager::dispatch(EVENT_FACTION_SKILL_UP, d);
        }
        checkSkills();
        Message::showMsg(d.msg());
    });
}

// Membership is tested first, so a position number left in the role's data gives no right outside
// a guild.
bool FactionController::hasRight(std::string_view right) const {
    return own().isInFaction() && hasGuildRight(own().roleBaseVo.guild_position, right);
}

// A role is identified by rid and server together, as the same rid may occur on another server.
bool FactionController::checkFactionIsAlike(int64_t rid, const std::string& srvId) const {
    return std::ranges::any_of(
        factionMemberList, [&](const FactionMember& one) { return one.role.rid() == rid && one.role.srv_id() == srvId; });
}

// Returns null if the role is not in the loaded list. The pointer leads into factionMemberList and
// must not be kept, since the next s11406 refills that list.
msg::GuildMember* FactionController::member(int64_t rid, const std::string& srvId) {
    const auto found = std::ranges::find_if(
        factionMemberList, [&](const FactionMember& one) { return one.role.rid() == rid && one.role.srv_id() == srvId; });
    return found == factionMemberList.end() ? nullptr : &found->role;
}

// Corrects the head count locally, with -1 for a loss, which spares a request for all the details.
void FactionController::addToCount(int members) {
    factionInfo.set_role_count(factionInfo.role_count() + members);
    EventManager::dispatch(EVENT_FACTION_INFO_DETAIL, factionInfo);
}

// --- Members and applications

void FactionController::hearMembers() {
    on([this](const msg::s11406& d) {
        factionMemberList.clear();
        // The two last values are turned round so that a lower number ranks higher: position 1,
        // the leader's, becomes 254 and position 3 becomes 252. The time since enter_day is worked
        // out once, on arrival, and does not run on.
        for (const auto& one : d.members())
            factionMemberList.push_back({one, GM::getCurServerTime() - one.enter_day(), 255 - one.career(), 255 - one.position()});
        EventManager::dispatch(EVENT_FACTION_MEMBERS, factionMemberList);
    });
    on([](const msg::s11403& d) {
        EventManager::dispatch(EVENT_FACTION_APPLY_LIST, std::vector<msg::GuildApply>(d.applys().begin(), d.applys().end()));
    });
    on([](const msg::s11410& d) {
        // Once the applications are cleared, the window gets an empty list through the same event
        // that s11403 uses.
        if (d.code() == 1) EventManager::dispatch(EVENT_FACTION_APPLY_LIST, std::vector<msg::GuildApply>());
    });
    on([this](const msg::s11404& d) {
        if (d.code() == 1) {
            c11406();
            // Wraps the single role in a list, so that accepting one and accepting all reach the
            // windows by the same event.
            msg::GuildRole role;
            role.set_rid(d.rid());
            role.set_rsrv_id(d.rsrv_id());
            EventManager::dispatch(EVENT_FACTION_ALL_PASS, std::vector<msg::GuildRole>{role});
            addToCount(1);
        }
        Message::showMsg(d.msg());
    });
    on([this](const msg::s11419& d) {
        if (d.code() == 1) {
            EventManager::dispatch(EVENT_FACTION_ALL_PASS, std::vector<msg::GuildRole>(d.apply_roles().begin(), d.apply_roles().end()));
            // Several may have joined, so the count is not corrected by addToCount but comes with
            // the fresh details.
            c11405();
            c11406();
        }
        Message::showMsg(d.msg());
    });
    on([this](const msg::s11411& d) {
        if (d.code() == 1) {
            // The member is removed locally, with no new request for the list; the count is
            // lowered to match.
            std::erase_if(
                factionMemberList, [&](const FactionMember& one) { return one.role.rid() == d.rid() && one.role.srv_id() == d.rsrv_id(); });
            EventManager::dispatch(EVENT_FACTION_KICK_MEMBER, d);
            addToCount(-1);
        }
        Message::showMsg(d.msg());
    });
    on([this](const msg::s11412& d) {
        if (d.code() == 1) {
            // The list may not hold the role, for example before s11406 has come; the event goes
            // out regardless.
            if (auto* who = member(d.rid(), d.rsrv_id())) who->set_position(d.position());
            EventManager::dispatch(EVENT_FACTION_MEMBER_JOB_CHANGE, d);
        }
        Message::showMsg(d.msg());
        // Asked for after a refusal as well, so the list of office holders is renewed either way.
        c11422();
    });
    on([this](const msg::s11413& d) {
        if (d.code() == 1) {
            // The type is what c11413 sent: 1 bans, 0 lifts the ban, so it serves directly as the
            // new flag.
            if (auto* who = member(d.rid(), d.rsrv_id())) who->set_is_banned(d.type());
            EventManager::dispatch(EVENT_FACTION_FORBID_TALK, d);
        }
        Message::showMsg(d.msg());
    });
    on([this](const msg::s11418& d) { setRedPoint(Applications, d.has_notice() == 1); });
    on([](const msg::s11422& d) { EventManager::dispatch(EVENT_FACTION_ADMIN_LIST, d); });
    on([](const msg::s11423& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s11431& d) {
        if (d.code() != 1) return Message::showMsg(d.msg());
        // Written into the stored details without a new request; the value also picks which of two
        // texts confirms the change.
        factionInfo.set_limit_select(d.limit_select());
        Message::showMsg(Language::get("faction", d.limit_select() == 1 ? 47 : 48));
    });
    on([this](const msg::s11434& d) {
        if (d.code() != 1) return Message::showMsg(d.msg());
        setPowerAndLevLimit(d.power_limit(), d.lev_limit());
        Message::showMsg(Language::get("functionwelfare", 7));
    });
}

void FactionController::playerActions() {
    using P = PlayerActions;
    P::define(*this, P::invite_faction, [this](const OtherPlayer& player) { c11420(player.rid, player.srv_id); });
    P::define(*this, P::reban_talk, [this](const OtherPlayer& player) { c11413(player.rid, player.srv_id, 0); });
    // Banning asks first and names the chat_ban_coin amount, whereas lifting a ban above is sent
    // at once. The callback copies player because it runs after this handler has returned.
    P::define(*this, P::ban_talk, [this](const OtherPlayer& player) {
        SysDialogNewBox::show({.msgId = kBanTalk, .params = {guildValue("chat_ban_coin").toText(), player.name}, .callback = [this, player] {
                                   c11413(player.rid, player.srv_id, 1);
                               }});
    });
    P::define(*this, P::expel, [this](const OtherPlayer& player) {
        SysDialogNewBox::show({.msgId = kExpel, .params = {player.name}, .callback = [this, player] { c11411(player.rid, player.srv_id); }});
    });
    // Below the own position; a leader also hands on the own one.
    P::define(*this, P::appoint, [this](const OtherPlayer& player) {
        std::vector<ButtonList::Entry> positions;
        const int position = own().roleBaseVo.guild_position;
        // Runs until the first number without a name. A leader starts at 1, a role at position 2
        // starts at 3, so nobody can appoint to the own rank or above except the leader.
        for (int p = position == 1 ? 1 : position + 1; !FactionJobName(p).empty(); ++p) {
            // Of neighbouring numbers with the same name only the first is listed, and that number
            // is the one sent: if 4 and 5 shared a name, choosing it would send 4.
            if (FactionJobName(p) == FactionJobName(p - 1)) continue;  // common members have several numbers
            positions.push_back({FactionJobName(p), [this, player, p] {
                                     const auto appoint = [this, player, p] { c11412(player.rid, player.srv_id, p); };
                                     // The menu may already be gone by the time an entry is
                                     // chosen.
                                     if (PlayerActions::menu) PlayerActions::menu->removeUI(false);
                                     // Position 1 means giving up the own leadership, so it needs
                                     // a confirmation; the others are sent straight away. The name
                                     // is escaped because the text is read as markup.
                                     if (p > 1) appoint();
                                     else
                                         SysDialogNewBox::show({.msg = fmt::format("确定将帮主之位传给{}吗？", escapeMarkup(player.name)),
                                             .type = SysDialogNewBox::YesNo,
                                             .callback = appoint});
                                 }});
        }
        // Counted before the call, because arguments are evaluated in no fixed order and the list
        // is moved in the same call.
        const auto count = static_cast<float>(positions.size());
        UIManager::addTipLayer(std::make_unique<ButtonList>(std::min(count, kRowsSeen), std::move(positions)));
    });
}

// --- The store

const Value& FactionController::storeScore(const msg::BagItem& item) {
    // The table is keyed by stage, quality and star: an item of stage 5 and quality 4 with 2 stars
    // is looked up as 5_4_2.
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid());
    return GetConfig("guildValue")["storeScore"][fmt::format("{}_{}_{}", info.itemStage, info.quality, item.chuanqi_star())];
}

void FactionController::hearStore() {
    on([](const msg::s11435& d) {
        EventManager::dispatch(EVENT_FACTION_BOX_ITEMS, std::vector<msg::BagItem>(d.items().begin(), d.items().end()));
        EventManager::dispatch(EVENT_FACTION_BOX_REWORDS, std::vector<msg::GuildBoxRecord>(d.records().begin(), d.records().end()));
    });
    // Shared by the three answers below. The record is optional, and a single one travels as a
    // list to fit the event that s11435 uses for all of them.
    const auto record = [](const auto& d) {
        if (d.has_record()) EventManager::dispatch(EVENT_FACTION_BOX_REWORDS, std::vector<msg::GuildBoxRecord>{d.record()});
    };
    on([record](const msg::s11436& d) {
        if (d.code() == 1) {
            EventManager::dispatch(EVENT_FACTION_BOX_ITEM_ADD, d);
            record(d);
        }
        Message::showMsg(d.msg());
    });
    on([record](const msg::s11437& d) {
        // Code 2 also takes the item out of the list, but writes no record; other codes leave the
        // list as it is.
        if (d.code() == 1 || d.code() == 2) EventManager::dispatch(EVENT_FACTION_BOX_ITEM_DEL, std::vector<int64_t>{d.id()});
        if (d.code() == 1) record(d);
        Message::showMsg(d.msg());
    });
    on([record](const msg::s11438& d) {
        if (d.code() == 1) {
            EventManager::dispatch(EVENT_FACTION_BOX_ITEM_DEL, std::vector<int64_t>(d.item_ids().begin(), d.item_ids().end()));
            record(d);
        }
        Message::showMsg(d.msg());
    });
}

// --- Red packets

int FactionController::getDefaultRedPackPeople(const Value& conf) const {
    // The number of members, held between minCnt and maxCnt: with 5 and 30, 12 members give 12, 3
    // give 5 and 50 give 30. The inner max keeps the upper bound from falling below the lower one,
    // for which std::clamp is undefined.
    const int least = conf["minCnt"].toInt(1);
    return std::clamp(factionInfo.role_count(), least, std::max(least, conf["maxCnt"].toInt()));
}

void FactionController::hearRedPacks() {
    // The hook passes the timeout second, c11477 takes it last, so the arguments change places.
    Hooks::takeRedPack.provide(*this, [this](int64_t id, int64_t timeout, int64_t rid, const std::string& srvId) {
        c11477(id, rid, srvId, timeout);
        return true;
    });
    on([this](const msg::s11475& d) {
        // This is the full list and replaces the old one; s11476, s11477 and s11483 bring changes
        // that are merged in.
        updateRedPacks(d.red_list(), true);
        EventManager::dispatch(EVENT_FACTION_REDPACK_REWORDS, d);
        EventManager::dispatch(EVENT_FACTION_REDPACK_INFO, d);
    });
    on([this](const msg::s11476& d) {
        updateRedPacks(d.red());
        EventManager::dispatch(EVENT_FACTION_REDPACK_ITEM);
        if (!d.msg().empty()) Message::showMsg(d.msg());
    });
    on([this](const msg::s11477& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        UIManager::loadUILayer(kRedPackGet, d);
        updateRedPacks(d.red());
        EventManager::dispatch(EVENT_FACTION_REDPACK_ITEM);
    });
    on([](const msg::s11480& d) { EventManager::dispatch(EVENT_FACTION_REDPACK_QUOTA, d); });
    on([](const msg::s11481& d) { EventManager::dispatch(EVENT_FACTION_REDPACK_REWORDS, d); });
    on([this](const msg::s11482& d) { updateRedPacks(d.red_list(), true); });
    on([this](const msg::s11483& d) {
        updateRedPacks(d.red_list());
        EventManager::dispatch(EVENT_FACTION_REDPACK_ITEM);
    });
}

// Keeps the packs the role can act on: those with status Open, and those with status Own that
// belong to it. Another member's pack with status Own is left out and enters once it arrives as
// Open. In any other state a pack is erased, so a merged change can remove one. Outside a guild
// the list is emptied and the packs are ignored.
void FactionController::updateRedPacks(const Packs& packs, bool isWhole) {
    enum { Own = 1, Open = 2 };
    if (isWhole || !own().isInFaction()) _redPackList.clear();
    if (own().isInFaction())
        for (const auto& pack : packs) {
            // Erasing needs the same four values as inserting; a pack that came with another
            // timeout would count as a different one.
            const std::tuple key{pack.id(), pack.timeout(), pack.rid(), pack.srv_id()};
            if (pack.status() == Open || (pack.status() == Own && own().isRole(pack.rid(), pack.srv_id()))) _redPackList.insert(key);
            else _redPackList.erase(key);
        }
    setRedPoint(RedPacks, !_redPackList.empty());
    EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kRedPackIcon, !_redPackList.empty()});
}

// --- Red dots

void FactionController::setRedPoint(int index, bool state) {
    // Index 0 and numbers from RedCount up are ignored, which keeps the access below within
    // bounds.
    if (index <= 0 || index >= RedCount) return;
    _redPoint[static_cast<size_t>(index)] = state;
    // Outside a guild only NoFaction lights the icon, so leftovers of other dots have no effect.
    // Inside, every dot counts, NoFaction too, and it therefore has to be switched off when a
    // guild is joined.
    const bool isDue = own().isInFaction() ? std::ranges::find(_redPoint, true) != _redPoint.end() : _redPoint[NoFaction];
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kIcon, isDue});
}

void FactionController::checkSignOn() {
    setRedPoint(SignOn, isSignOnKnown_ && !_isSignOn && own().roleBaseVo.lev >= guildValue("sign_lev_min").toInt());
}

// A skill that the server has not named counts as level 0.
int FactionController::skillLev(int bid) const {
    const auto found = _factionSkill.find(bid);
    return found == _factionSkill.end() ? 0 : found->second;
}

const Value& FactionController::skillRow(int bid, int lev) { return GetConfig("guildSkill")["skillData"][fmt::format("{}_{}", bid, lev)]; }

// The costs stand in the row of the present level, while the next row only has to exist. For skill
// 3 at level 4, contribution and role level are read from 3_4, and without a row 3_5 the skill is
// at its end.
bool FactionController::canRaise(int bid) const {
    const int lev = skillLev(bid);
    const Value& now = skillRow(bid, lev);
    return own().isInFaction() && skillRow(bid, lev + 1) && own().roleAssetsVo.guild_contrib >= now["contrib"].toInt64() &&
        own().roleBaseVo.lev >= now["roleLevMin"].toInt();
}

// One skill that can be raised is enough for the dot, and the same result drives the hint in
// ForceUpController.
void FactionController::checkSkills() {
    const auto& all = GetConfig("guildSkill")["allSkillBids"].items();
    const bool isDue = std::ranges::any_of(all, [this](const Value& bid) { return canRaise(bid.toInt()); });
    setRedPoint(SkillUp, isDue);
    ForceUpController::getInstance().setIdList(kSkillHint, isDue);
}

// Level 0 means that the details have not arrived, and lights nothing. As with skills, the price
// is in the present row: a guild at level 3 needs a stage 4 to exist and the needFund of stage 3.
void FactionController::checkUpgrade() {
    const Value& stages = GetConfig("guildStage");
    const int lev = factionInfo.lev();
    setRedPoint(Upgrade, hasRight("upgrade_guild") && lev && stages[lev + 1] && factionInfo.fund() >= stages[lev]["needFund"].toInt64());
}

// Looks at the bag alone, not at membership; outside a guild setRedPoint keeps this dot from
// reaching the icon.
void FactionController::checkBossMaterial() {
    constexpr int kEnough = 5;
    setRedPoint(BossMaterial, Hooks::bagItemNum(GetConfig("guildMap")["values"]["boss_material_item"].toInt()) > kEnough);
}

// --- Requests

void FactionController::c11400(const std::string& name) { sendName<msg::c11400>(name); }
void FactionController::c11401(int page) {
    Neter::send<msg::c11401>([&](auto& r) { r.set_page(page); });
}
void FactionController::c11402(int64_t gid, const std::string& srvId) {
    Neter::send<msg::c11402>([&](auto& r) { r.set_gid(gid), r.set_gsrv_id(srvId); });
}
void FactionController::c11403() { Neter::send<msg::c11403>(); }
// Takes the whole application because the request wants the applicant's name besides the two keys.
void FactionController::c11404(const msg::GuildApply& apply) {
    sendAbout<msg::c11404>(apply.rid(), apply.rsrv_id(), [&](auto& r) { r.set_name(apply.name()); });
}
void FactionController::c11405() { Neter::send<msg::c11405>(); }
void FactionController::c11406() { Neter::send<msg::c11406>(); }
void FactionController::c11407() { Neter::send<msg::c11407>(); }
void FactionController::c11408(const std::string& name) { sendName<msg::c11408>(name); }
void FactionController::c11409() { Neter::send<msg::c11409>(); }
void FactionController::c11410() { Neter::send<msg::c11410>(); }
void FactionController::c11411(int64_t rid, const std::string& srvId) {
    sendAbout<msg::c11411>(rid, srvId, [](auto&) {});
}
void FactionController::c11412(int64_t rid, const std::string& srvId, int position) {
    sendAbout<msg::c11412>(rid, srvId, [&](auto& r) { r.set_position(position); });
}
// Type 1 bans the member from talking, 0 lifts the ban.
void FactionController::c11413(int64_t rid, const std::string& srvId, int type) {
    sendAbout<msg::c11413>(rid, srvId, [&](auto& r) { r.set_type(type); });
}
void FactionController::c11414(const std::string& name) { sendName<msg::c11414>(name); }
void FactionController::c11415(const std::string& aim) {
    Neter::send<msg::c11415>([&](auto& r) { r.set_guild_msg(aim); });
}
void FactionController::c11416() { Neter::send<msg::c11416>(); }
void FactionController::c11417() { Neter::send<msg::c11417>(); }
void FactionController::c11418() { Neter::send<msg::c11418>(); }
void FactionController::c11419() { Neter::send<msg::c11419>(); }
void FactionController::c11420(int64_t rid, const std::string& srvId) {
    Neter::send<msg::c11420>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}
void FactionController::c11422() { Neter::send<msg::c11422>(); }
void FactionController::c11423(int position) {
    Neter::send<msg::c11423>([&](auto& r) { r.set_position(position); });
}
void FactionController::c11426() { Neter::send<msg::c11426>(); }
void FactionController::c11427(int bid) {
    Neter::send<msg::c11427>([&](auto& r) { r.set_bid(bid); });
}
void FactionController::c11431(int limitSelect) {
    Neter::send<msg::c11431>([&](auto& r) { r.set_limit_select(limitSelect); });
}
void FactionController::c11432() { Neter::send<msg::c11432>(); }
void FactionController::c11433() { Neter::send<msg::c11433>(); }
void FactionController::c11434(int64_t power, int lev) {
    Neter::send<msg::c11434>([&](auto& r) { r.set_power_limit(power), r.set_lev_limit(lev); });
}
void FactionController::c11435() { Neter::send<msg::c11435>(); }
void FactionController::c11436(int64_t itemId) {
    Neter::send<msg::c11436>([&](auto& r) { r.set_item_id(itemId); });
}
void FactionController::c11437(int64_t id, int num) {
    Neter::send<msg::c11437>([&](auto& r) { r.set_id(id), r.set_num(num); });
}
// Sends all ids in one request; s11438 names the items to be taken off the list.
void FactionController::c11438(const std::vector<int64_t>& ids) {
    Neter::send<msg::c11438>([&](auto& r) { r.mutable_item_ids()->Add(ids.begin(), ids.end()); });
}
void FactionController::c11451() { Neter::send<msg::c11451>(); }
void FactionController::c11452() { Neter::send<msg::c11452>(); }
void FactionController::c11455(const std::string& name) { sendName<msg::c11455>(name); }
void FactionController::c11475() { Neter::send<msg::c11475>(); }
void FactionController::c11476(int64_t id, int cnt) {
    Neter::send<msg::c11476>([&](auto& r) { r.set_id(id), r.set_cnt(cnt); });
}
// These four values are the same that make up a pack's key in _redPackList.
void FactionController::c11477(int64_t id, int64_t rid, const std::string& srvId, int64_t timeout) {
    Neter::send<msg::c11477>([&](auto& r) { r.set_id(id), r.set_rid(rid), r.set_srv_id(srvId), r.set_timeout(timeout); });
}
void FactionController::c11479(int gold, int cnt, const std::string& msg) {
    Neter::send<msg::c11479>([&](auto& r) { r.set_gold(gold), r.set_cnt(cnt), r.set_msg(msg); });
}
void FactionController::c11480() { Neter::send<msg::c11480>(); }
void FactionController::c11482() { Neter::send<msg::c11482>(); }

// The methods registered below take no arguments. The member list is asked for by c11406 and again
// by initData for a member; a second answer just fills the list anew.
CONTROLLER(FactionController)
OPENING(FactionController, c11406)
OPENING(FactionController, c11482)
OPENING(FactionController, c11451)
OPENING(FactionController, c11418)
OPENING(FactionController, initData)
