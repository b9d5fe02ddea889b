// Weddings of the practice server: those that players have booked, and in between those of its own people. The ceremony begins by
// itself when nobody begins it.
#include <algorithm>
#include <set>

#include "core/config/GameConfig.h"
#include "core/config/MarryConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/social/Friends.h"
#include "practice/social/Mails.h"
#include "practice/social/Marriages.h"
#include "practice/world/Fields.h"

using Player = Practice::Player;

namespace {

constexpr int kGold = 2, kGoldBind = 3, kLev = 152, kDish = 20641;
// Doors open kDoors before the start: a wedding booked for 20:00:00 can be entered from 19:55:00.
constexpr int64_t kDoors = 300, kSoon = 60;  // seconds: the doors open before it begins; the earliest that can be booked
constexpr int64_t kWaits = 180, kPeopleWait = 20;  // and after so many the ceremony begins by itself
// Both are measured on practice.now(): openDue looks at the remainder by kRound and acts in the
// minute that follows kFirst. At 15000 the remainder is 600, so a wedding may open then; at 15060
// it is 660 and the chance has passed until the next round.
constexpr int64_t kRound = 7200, kFirst = 600;  // how often the server's people marry
constexpr int kBride = 7100, kGuests = 8, kShares = 5;

using Party = msg::KeptParty;

const Value& misc(const char* key) { return MarryConfig::getMiscCnfByKey(key); }
// marry_open_time counts from the opening of the doors, not from the start of the wedding. Were it
// 1800, the party would end 1500 seconds after begin().
int64_t endOf(const msg::KeptWedding& wedding) { return wedding.begin() - kDoors + misc("marry_open_time").toInt(); }
// Looks at the end alone, because a party is created only once its doors are open.
bool isOpen(Practice& practice, const Party& party) { return practice.time() < endOf(party.couple()); }
bool isOfCouple(const msg::KeptWedding& wedding, int64_t rid) { return wedding.one() == rid || wedding.other() == rid; }
// True once one of the two has come in, since welcomed receives invited players as they enter. At
// a wedding of the server's people it stays false, so neither the mail in reward nor the count in
// endDue takes such a wedding for an attended one.
bool hasSeenCouple(const Party& party) {
    return std::ranges::any_of(party.welcomed(), [&party](int64_t rid) { return isOfCouple(party.couple(), rid); });
}

Cell middle() { return {misc("marry_formal_boy").at(0).toInt(), misc("marry_formal_boy").at(1).toInt()}; }  // where the ceremony is

// On both sides of the carpet.
Cell seat(int number) {
    // Odd numbers sit at x +13 and even ones at x -7 of the middle, in five rows four cells apart.
    // The second ten moves three cells to the right: number 3 gives (+13, -4), number 10 gives
    // (-4, -8). From number 20 on the seats repeat.
    return {middle().x + 3 + (number % 2 ? 10 : -10) + (number / 10 % 2 ? 3 : 0), middle().y - 8 + number / 2 % 5 * 4};
}

int64_t ceremonySeconds() {
    int64_t sum = 0;
    // Stages count up from 1 and the first one missing from the table ends the sum, so a gap in
    // the numbering would cut the ceremony short.
    for (int stage = 1; MarryConfig::getFormal(stage); ++stage) sum += MarryConfig::getFormal(stage)["sec"].toInt();
    return sum;
}

// This is the stored list itself, not a copy. An open party carries its own copy of its booking,
// so a change that concerns both has to be written twice.
auto& booked(Practice& practice) { return *practice.state<msg::KeptWeddings>().mutable_list(); }

// That of a player goes before the people's.
Party* openParty(Practice& practice) {
    // The first party of players that is found stays; one of the server's people is replaced by
    // whatever open party follows it in the list. Null means that nothing is open.
    Party* found = nullptr;
    for (Party& party : *practice.state<msg::KeptParties>().mutable_all())
        if (isOpen(practice, party) && (!found || found->is_of_people())) found = &party;
    return found;
}
Party* partyOf(Player& player) {
    // The copy number ties a place to its party. Null outside the wedding map, so handlers use
    // this as their test of whether the player is at a wedding.
    return placeOf(player).map == Fields::kWedding ? Fields::find<msg::KeptParties>(player.practice(), placeOf(player).copy) : nullptr;
}

// --- When

bool isFree(Practice& practice, int64_t begin) {
    const int64_t length = misc("marry_open_time").toInt();
    // Two weddings must begin at least marry_open_time apart, and exactly that far apart is
    // allowed. As they last equally long, comparing the beginnings is enough to keep them from
    // overlapping.
    return std::ranges::none_of(booked(practice), [&](const msg::KeptWedding& other) { return std::abs(other.begin() - begin) < length; });
}

// Soon, and at the full hours of a day for which weddings are meant.
std::vector<int64_t> times(Practice& practice) {
    constexpr int64_t kHour = 3600, kDay = 24 * kHour;
    // Seconds since the last full hour by the local clock. At 14:20:30 this is 1230, so the first
    // hour tried below is 15:00:00.
    const int64_t now = practice.time(), past = Clock::local(now).tm_min * 60 + Clock::local(now).tm_sec;
    // The early time must stay in front, since c13021 takes all.front() for it. Times that are
    // already taken are in the list too; callers ask isFree.
    std::vector<int64_t> all{now + kSoon};
    for (int64_t begin = now - past + kHour; begin < now + kDay; begin += kHour)
        if (std::ranges::any_of(
                GetConfig("marry")["marry_time"].items(), [&](const Value& hour) { return hour.toInt() == Clock::local(begin).tm_hour; }))
            all.push_back(begin);
    return all;
}

// --- How it goes on

bool isInvited(Player& player, const Party& party) {
    const int64_t own = player.role().rid();
    // The server's people keep no guest list for players, so the level decides. At a wedding of
    // players the level does not matter, only the couple and the party's own copy of the guests.
    if (party.is_of_people()) return RoleRecord::of(player).base().lev() >= kLev;
    return isOfCouple(party.couple(), own) || std::ranges::count(party.couple().guests(), own);
}

// Tells whether the gift for coming has been given, which c13032 does once for each player and
// party.
bool isWelcomed(Player& player, const Party& party) { return std::ranges::count(party.welcomed(), player.role().rid()) > 0; }

// Newcomers have no eyes for it yet.
msg::s13030 entryOf(Player& player) {
    msg::s13030 entry;
    const Party* party = openParty(player.practice());
    // Players of level kLev see a wedding even without an invitation; lower ones see it only as
    // guests or as the couple. Otherwise the entry stays empty, and its begin of 0 tells that
    // there is nothing to visit.
    if (party && (isInvited(player, *party) || RoleRecord::of(player).base().lev() >= kLev)) {
        *entry.mutable_boy() = party->boy();
        *entry.mutable_girl() = party->girl();
        entry.set_begin(party->couple().begin());
        entry.set_end(endOf(party->couple()));
    }
    return entry;
}

msg::s13033 stateOf(Player& player, const Party& party) {
    msg::s13033 state;
    *state.mutable_boy() = party.boy();
    *state.mutable_girl() = party.girl();
    state.set_end_time(endOf(party.couple()));
    state.set_begin_time(party.couple().begin());
    // Stays 0 until the ceremony has begun.
    state.set_formal_begin(party.formal());
    // Looked up with find because the party is const here; somebody who has not eaten yet has no
    // entry and counts as 0.
    const auto food = party.food().find(player.role().rid());
    state.set_food(food == party.food().end() ? 0 : food->second);
    state.set_guests(kGuests + static_cast<int>(Fields::playersIn(player.practice(), party.copy()).size()));
    // A packet is listed while shares are left and this player has not had one, so the list
    // differs from player to player.
    for (const msg::KeptPacket& packet : party.packets())
        if (packet.shares_size() && !std::ranges::count(packet.takers(), player.role().rid())) state.add_packets(packet.id());
    return state;
}
void tellState(Practice& practice, const Party& party) {
    // The state is built anew for each receiver, because the food eaten and the packets still to
    // be had are personal.
    for (Player* player : Fields::playersIn(practice, party.copy())) player->send(stateOf(*player, party));
}

// Changes nothing in the party, so it can be sent again when an invited player logs in later.
void invite(Player& player, const Party& party) {
    msg::s13031 invitation;
    *invitation.mutable_boy() = party.boy();
    *invitation.mutable_girl() = party.girl();
    invitation.set_begin(party.couple().begin());
    player.send(invitation);
}

// The couple and guests that are the server's own people.
void fill(Practice& practice, const Party& party) {
    // The land is found by the party's copy number, so the copy has to be set before this is
    // called.
    Land& land = *Land::find(practice, Fields::kWedding, party.copy());
    for (const int64_t rid : {party.couple().one(), party.couple().other()}) {
        // Real players walk in by themselves through c13032; only the server's own people are
        // placed here.
        if (!isSomebody(rid)) continue;
        const msg::SceneRole who = *knownPerson(practice, rid);
        const Value& place = misc(who.career() == 1 ? "marry_formal_boy" : "marry_formal_girl");
        land.join(who, {place.at(0).toInt(), place.at(1).toInt()});
    }
    // One counter serves both loops, so the extras take the seats after the guests. It moves on
    // only for guests who really join: those who are offline leave no gap.
    int number = 0;
    for (const int64_t rid : party.couple().guests())
        if (isSomebody(rid) && Friends::isOnline(practice, rid)) land.join(*personOf(practice, rid), seat(number++));
    for (int i = 0; i < kGuests; ++i) land.join(somebody(kBride + 50 + i), seat(number++));
}

void open(Practice& practice, const msg::KeptWedding& couple, bool isOfPeople = false) {
    Party& party = *practice.state<msg::KeptParties>().add_all();
    // Must come before fill, which looks for the land of this copy.
    party.set_copy(Fields::newCopy(practice));
    *party.mutable_couple() = couple;
    party.set_is_of_people(isOfPeople);
    for (const int64_t rid : {couple.one(), couple.other()}) {
        // The career decides who is shown as boy and who as girl, whatever the order of one() and
        // other(), which depends on who booked.
        const msg::SceneRole who = *knownPerson(practice, rid);
        *(who.career() == 1 ? party.mutable_boy() : party.mutable_girl()) = Marriages::describe(who);
    }
    fill(practice, party);
    for (Player* player : practice.players())
        if (isInvited(*player, party)) invite(*player, party);
}

void openDue(Practice& practice) {
    const int64_t now = practice.time();
    // Once a party of players is open it blocks both ways of opening below, so a booking that
    // stays in the list until its end is not opened again a second later. A party of the people
    // does not hold up a booked one.
    const Party* party = openParty(practice);
    for (const msg::KeptWedding& wedding : booked(practice))
        if (now >= wedding.begin() - kDoors && now < endOf(wedding) && (!party || party->is_of_people())) return open(practice, wedding);
    if (party) return;
    const int64_t since = static_cast<int64_t>(practice.now()) % kRound;
    // Booked weddings open kDoors before they begin, so passing now + kDoors compares this opening
    // with theirs and leaves a booked couple its time.
    if (since < kFirst || since >= kFirst + 60 || practice.isChatQuiet || !isFree(practice, now + kDoors)) return;
    int numbers[2]{};  // a man and a woman, others each time
    // The start moves on by one each round and repeats after ten: round 13 starts at 7103. Careers
    // 1 and 2 pick the slot, and a later number of the same career replaces the earlier one. If
    // 7103 and 7104 are men and 7105 is a woman, 7104 marries 7105.
    for (int number = kBride + static_cast<int>(practice.now() / kRound) % 10; !numbers[0] || !numbers[1]; ++number)
        numbers[somebody(number).career() - 1] = number;
    msg::KeptWedding couple;
    couple.set_one(somebody(numbers[0]).rid());
    couple.set_other(somebody(numbers[1]).rid());
    // A minute from now instead of five. As endOf counts from begin(), such a party closes four
    // minutes earlier than a booked one that opened at the same moment.
    couple.set_begin(now + kDoors / 5);
    open(practice, couple, true);
}

void addPacket(Practice& practice, Party& party, const std::string& from, int gold) {
    msg::KeptPacket& packet = *party.add_packets();
    // Ids are 1, 2, 3 and so on. They stay unique because emptied packets remain in the party's
    // list.
    packet.set_id(party.packets_size());
    for (int left = gold, shares = kShares; shares > 0; --shares) {
        // The upper bound is about twice the fair share of what is left, which keeps the average
        // even, and the last share takes the rest, so the sum is exact. With 100 gold the first
        // bound is 2 * 100 / 5 - 1 = 39; after a draw of 20 it is 2 * 80 / 4 - 1 = 39 again. The
        // gold must be at least kShares for each share to hold something.
        const int share = shares == 1 ? left : practice.random(1, std::max(1, 2 * left / shares - 1));
        packet.add_shares(share);
        left -= share;
    }
    msg::s13037 news;
    news.set_id(packet.id());
    news.set_name(from);
    news.set_gold(gold);
    Fields::tell(practice, party.copy(), news);
    tellState(practice, party);
}

void begin(Practice& practice, Party& party) {
    // Marks the ceremony as begun and is the moment from which its length is counted. Callers
    // check first that it is still 0, or the ceremony would start over.
    party.set_formal(practice.time());
    tellState(practice, party);
}

void reward(Practice& practice, Party& party) {
    // goOn tests this flag, so the gifts are given once for a party.
    party.set_is_rewarded(true);
    const auto award = Reward::list(misc("marry_wedding_award"));
    std::set<int64_t> here;
    for (Player* player : Fields::playersIn(practice, party.copy())) {
        here.insert(player->role().rid());
        RoleRecord::of(*player).gainAll(award);
    }
    // One of the couple who is away gets the gift by mail, provided that at least one of the two
    // has come to the wedding. The set of those present keeps anybody from receiving it twice.
    for (const int64_t rid : {party.couple().one(), party.couple().other()})
        if (hasSeenCouple(party) && !here.contains(rid))
            Mails::send(practice, rid, "婚礼贺礼", "您的婚礼已礼成，这是仙友们送上的贺礼。", award);
    if (party.is_of_people()) addPacket(practice, party, party.boy().name(), misc("marry_red_packet").at(1).toInt());
}

void goOn(Practice& practice, Party& party) {
    const int64_t now = practice.time();
    // step runs from the timer of each player online, so this is called many times within a
    // second. The stored second lets the first call through and turns the others away.
    if (party.stepped() == now) return;
    party.set_stepped(now);
    // The couple has kWaits seconds to begin by c13034 before it happens here. Nobody can do that
    // for the server's people, so they wait only kPeopleWait.
    if (!party.formal() && isOpen(practice, party) && now >= party.couple().begin() + (party.is_of_people() ? kPeopleWait : kWaits))
        begin(practice, party);
    if (!party.is_rewarded() && party.formal() && now >= party.formal() + ceremonySeconds()) reward(practice, party);
    if (isOpen(practice, party)) return;
    // Players must be out before step sweeps up the closed party.
    for (Player* player : Fields::playersIn(practice, party.copy())) Fields::goHome(*player);
}

// A couple that has not come to its wedding may book another one.
void endDue(Practice& practice) {
    auto& list = booked(practice);
    // Runs backwards, so that deleting an entry does not shift those still to be looked at.
    for (int i = list.size() - 1; i >= 0; --i) {
        // A copy, because the entry is deleted below while its names and its time are still
        // needed.
        const msg::KeptWedding wedding = list[i];
        if (practice.time() < endOf(wedding)) continue;
        list.DeleteSubrange(i, 1);
        // The party is recognised by the same begin(). It counts as held if the ceremony began and
        // one of the couple came, so this has to run before the closed parties are swept up.
        const bool wasHeld = std::ranges::any_of(practice.state<msg::KeptParties>().all(),
            [&](const Party& party) { return party.couple().begin() == wedding.begin() && party.formal() && hasSeenCouple(party); });
        for (const int64_t rid : {wedding.one(), wedding.other()}) {
            auto* kept = practice.stateOf<msg::KeptMarriage>(rid);
            // Gives back what c13021 took from both when the wedding was booked.
            if (kept && !wasHeld) kept->set_weddings(kept->weddings() + 1);
            if (Player* player = practice.player(rid)) Marriages::tell(*player);
        }
    }
}

void step(Practice& practice) {
    auto& all = *practice.state<msg::KeptParties>().mutable_all();
    // The order matters: due weddings open first, then each party moves on and sends its players
    // home at the end, then endDue reads the finished parties, and only after that are they
    // removed.
    openDue(practice);
    for (Party& party : all) goOn(practice, party);
    endDue(practice);
    Fields::sweepUp(practice, all, [&](const Party& party) { return !isOpen(practice, party); });
}

// The wedding that the client knows of.
struct Told {
    // 0 means that the client has been told of none.
    int64_t begin = 0;
};

}  // namespace

// Points into the stored list, so it must not be kept across a call that removes bookings. Null if
// the person has none.
const msg::KeptWedding* Weddings::of(Practice& practice, int64_t rid) {
    for (const msg::KeptWedding& wedding : booked(practice))
        if (isOfCouple(wedding, rid)) return &wedding;
    return nullptr;
}
// Takes away the booking without giving the wedding back to either of the two. A party that is
// already open goes on with its own copy.
void Weddings::cancel(Practice& practice, int64_t rid) {
    auto& all = booked(practice);
    all.erase(
        std::remove_if(all.begin(), all.end(), [rid](const msg::KeptWedding& wedding) { return isOfCouple(wedding, rid); }), all.end());
}

namespace {

bool mayEat(Player& player, int thing) {
    if (thing != kDish) return true;
    const Party* party = partyOf(player);
    if (!party) return false;
    const int most = misc("marry_max_food").toInt();
    // The limit rests on the pair: this compares the count, and eaten raises it once the dish has
    // been had.
    if (stateOf(player, *party).food() < most) return true;
    player.say(fmt::format("每场婚礼最多品尝{}次喜宴", most));
    return false;
}

void eaten(Player& player, int thing) {
    Party* party = partyOf(player);
    if (thing != kDish || !party) return;
    // The map makes an entry of 0 for a first dish before adding one.
    ++(*party->mutable_food())[player.role().rid()];
    RoleRecord::of(player).addExp(expOfLevel(RoleRecord::of(player).base().lev()) / 100);
    player.send(stateOf(player, *party));
}

// The constant exists so that the rules of the wedding map are registered as the program starts. A
// copy is known as long as its party is in the list, and fill relies on that when it dereferences
// the result of find.
[[maybe_unused]] const bool isField = Fields::add({.maps = {Fields::kWedding},
    .isKnown = [](Practice& practice, int copy) { return Fields::find<msg::KeptParties>(practice, copy) != nullptr; },
    .mayTake = mayEat,
    .taken = eaten,
    .fill = [](Player& player, int copy) { fill(player.practice(), *Fields::find<msg::KeptParties>(player.practice(), copy)); }});

}  // namespace

// --- To give one

PRACTICE(c13020) {
    msg::s13020 answer;
    for (const int64_t begin : times(player.practice())) {
        auto* time = answer.add_list();
        time->set_begin(begin);
        // Taken times are sent along and marked, not left out.
        time->set_is_taken(!isFree(player.practice(), begin));
    }
    player.send(answer);
}

PRACTICE(c13021) {
    Practice& practice = player.practice();
    const int64_t own = player.role().rid();
    auto& kept = player.state<msg::KeptMarriage>();
    const auto all = times(practice);
    // The early time has moved on since the list was sent. Offered 12:01:00 at noon and booked at
    // 12:02:10, the request lies 70 seconds back, less than kDoors, so it still counts as soon and
    // becomes 12:03:10.
    const bool isSoon = request.begin() > practice.time() - kDoors &&
        request.begin() <= practice.time() + kSoon;  // the player has thought about it
    if (!kept.obj()) return player.refuse<msg::s13021>("您尚未结婚");
    if (Weddings::of(practice, own)) return player.refuse<msg::s13021>("您已预约过婚礼");
    if (!kept.weddings()) return player.refuse<msg::s13021>("更高档次的聘礼方可举办婚礼");
    // Other times must match an offered hour to the second.
    if (!isSoon && !std::ranges::count(all, request.begin())) return player.refuse<msg::s13021>("该时间无法举办婚礼");
    msg::KeptWedding wedding;
    wedding.set_one(own);
    wedding.set_other(kept.obj());
    wedding.set_begin(isSoon ? all.front() : request.begin());
    // Tested on the final time, which for an early wedding differs from the one requested.
    if (!isFree(practice, wedding.begin())) return player.refuse<msg::s13021>("该时间已有仙友举办婚礼");
    *booked(practice).Add() = wedding;
    for (const int64_t rid : {own, kept.obj()}) {
        // Both pay with one of their weddings, though only the count of the one who books is
        // checked above.
        if (auto* state = practice.stateOf<msg::KeptMarriage>(rid)) state->set_weddings(state->weddings() - 1);
        if (Player* other = practice.player(rid)) Marriages::tell(*other);
    }
    player.grant<msg::s13021>("婚礼预约成功，快去宴请宾客吧");
}

PRACTICE(c13022) {
    Practice& practice = player.practice();
    // The entry lies in the practice's own mutable list; only the return type is const, so writing
    // to it is allowed.
    auto* wedding = const_cast<msg::KeptWedding*>(Weddings::of(practice, player.role().rid()));
    if (!wedding) return player.refuse<msg::s13022>("请先预约婚礼");
    if (std::ranges::count(wedding->guests(), request.rid()) || isOfCouple(*wedding, request.rid()))
        return player.refuse<msg::s13022>("已邀请过该仙友");
    if (wedding->guests_size() >= misc("marry_invite_times").toInt()) return player.refuse<msg::s13022>("宾客已满");
    if (!Friends::areFriends(practice, player.role().rid(), request.rid())) return player.refuse<msg::s13022>("只能邀请好友参加婚礼");
    // Paying comes last of the checks, so a refused invitation costs nothing.
    if (!RoleRecord::of(player).payGold(misc("marry_invite_gold").toInt())) return player.refuse<msg::s13022>("元宝不足");
    wedding->add_guests(request.rid());
    Marriages::tell(player);
    if (Player* partner = Marriages::partnerHere(player)) Marriages::tell(*partner);
    player.grant<msg::s13022>("请帖已送出");
    Party* party = openParty(practice);
    if (!party || !isOfCouple(party->couple(), player.role().rid())) return;  // else the invitation comes as the doors open
    // The open party has its own copy of the guests, and isInvited reads that one; without this
    // line the new guest would not get the gift for coming.
    party->mutable_couple()->add_guests(request.rid());
    if (Player* guest = practice.player(request.rid())) return invite(*guest, *party);
    if (isSomebody(request.rid()) && Friends::isOnline(practice, request.rid())) {
        Land& land = *Land::find(practice, Fields::kWedding, party->copy());
        land.join(*personOf(practice, request.rid()), land.bornCell());
    }
}

// --- To visit one

PRACTICE(c13032) {
    // Somebody who is already inside gets a plain yes and is not moved.
    if (partyOf(player)) return player.grant<msg::s13032>();
    Practice& practice = player.practice();
    Party* party = openParty(practice);
    if (!party) return player.refuse<msg::s13032>("当前没有可参加的婚礼");
    if (!Land::of(player).isFree()) return player.refuse<msg::s13032>("请先离开当前场景");
    player.grant<msg::s13032>();
    const Land& land = *Land::find(practice, Fields::kWedding, party->copy());
    Fields::go(player, Fields::kWedding, party->copy(), land.openNear({middle().x + 11, middle().y + 2}, 2), 0);
    // Others may look on, but the gift is for invited players and for their first visit. Leaving
    // and coming back does not bring it again.
    if (!isInvited(player, *party) || isWelcomed(player, *party)) return;
    party->add_welcomed(player.role().rid());
    RoleRecord::of(player).gainAll(Reward::list(misc("marry_invite_award")));
}

PRACTICE(c13010) {
    if (placeOf(player).map != Fields::kWedding) return;  // it was tapped twice
    // Must be read before goHome, because the party is found by the player's place. The others are
    // told afterwards, so that their count no longer includes the one who left.
    const Party* party = partyOf(player);
    player.grant<msg::s13010>();
    Fields::goHome(player);
    if (party) tellState(player.practice(), *party);  // one guest less
}

PRACTICE(c13034) {
    Party* party = partyOf(player);
    // Either of the two may begin it. At a wedding of the server's people no player passes this
    // test, so there it begins by itself.
    if (!party || !isOfCouple(party->couple(), player.role().rid())) return player.refuse<msg::s13034>("只有新人才能开始仪式");
    if (party->formal()) return player.refuse<msg::s13034>("仪式已经开始");
    if (player.practice().time() < party->couple().begin()) return player.refuse<msg::s13034>("吉时未到，请稍候");
    player.grant<msg::s13034>();
    begin(player.practice(), *party);
}

PRACTICE(c13023) {
    constexpr int kCandy = 23320;
    const Party* party = partyOf(player);
    const bool isMeant = MarryConfig::getFirework(request.item_bid()) || request.item_bid() == kCandy;
    if (!party || !isMeant) return player.refuse<msg::s13023>(party ? "该道具无法在此使用" : "只能在婚礼中使用");
    // Taken after the checks, so an item that does not fit here is not lost.
    if (!RoleRecord::of(player).takeItem(request.item_bid(), 1)) return player.refuse<msg::s13023>("道具不足");
    if (request.item_bid() == kCandy) {
        // Candy gives a little experience to the one who uses it and is not announced, while a
        // firework below is shown to all players in this copy.
        RoleRecord::of(player).addExp(expOfLevel(RoleRecord::of(player).base().lev()) / 200);
        return player.grant<msg::s13023>("您为新人送上了祝福");
    }
    player.grant<msg::s13023>();
    msg::s13024 news;
    news.set_rid(player.role().rid());
    news.set_srv_id(player.role().srv_id());
    news.set_item_bid(request.item_bid());
    Fields::tell(player.practice(), party->copy(), news);
}

PRACTICE(c13036) {
    Party* party = partyOf(player);
    const auto& amounts = misc("marry_red_packet").items();
    // The sum must be one of the configured ones, whatever the client asks for.
    if (!party || std::ranges::none_of(amounts, [&](const Value& gold) { return gold.toInt() == request.gold(); }))
        return player.refuse<msg::s13036>("无法派发红包");
    // Paid in kGold, while those who open the packet receive kGoldBind.
    if (!RoleRecord::of(player).pay(kGold, request.gold())) return player.refuse<msg::s13036>("元宝不足");
    player.grant<msg::s13036>("红包已派发");
    addPacket(player.practice(), *party, player.role().name(), request.gold());
}

PRACTICE(c13038) {
    msg::s13038 answer;
    // Set before the checks, so that refusals also tell which packet they concern.
    answer.set_id(request.id());
    Party* party = partyOf(player);
    if (!party) return player.refuse("红包已失效", answer);
    auto& packets = *party->mutable_packets();
    const auto packet = std::ranges::find(packets, request.id(), &msg::KeptPacket::id);
    if (packet == packets.end() || !packet->shares_size()) return player.refuse("手慢了，红包已被抢光", answer);
    if (std::ranges::count(packet->takers(), player.role().rid())) return player.refuse("您已抢过该红包", answer);
    // Noted in the same step as the share is removed, which holds each player to one share of a
    // packet.
    packet->add_takers(player.role().rid());
    // Shares go from the back, so the remainder that addPacket put last is the first to be taken.
    answer.set_gold(*packet->shares().rbegin());
    packet->mutable_shares()->RemoveLast();
    RoleRecord::of(player).addAsset(kGoldBind, answer.gold());
    player.grant(fmt::format("抢到{}绑定元宝", answer.gold()), answer);
    // The packet disappears from the taker's list, and from everybody's once the last share is
    // gone.
    tellState(player.practice(), *party);
}

PRACTICE_AFTER(c10200) {
    // Forgets what an earlier session was told, so an open wedding is announced again within a
    // second.
    player.state<Told>() = {};
    player.every(1, [&player] {
        // The weddings have no clock of their own: they move on from the timers of the players
        // online.
        step(player.practice());
        const msg::s13030 entry = entryOf(player);
        // Sends only when the beginning has changed. That includes the change back to 0, by which
        // the client learns that the wedding is over.
        if (std::exchange(player.state<Told>().begin, entry.begin()) != entry.begin()) player.send(entry);
    });
    const Party* party = openParty(player.practice());  // whose invitation came too early
    if (party && isInvited(player, *party) && !isWelcomed(player, *party)) invite(player, *party);
}

// All see how many are there.
PRACTICE_AFTER(c10302) {
    if (const Party* party = partyOf(player)) tellState(player.practice(), *party);
}
PRACTICE_LEAVE {
    if (const Party* party = partyOf(player)) tellState(player.practice(), *party);
}
