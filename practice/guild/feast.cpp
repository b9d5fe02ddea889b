// The guild's feast: who sits there gains experience, drinks, and answers questions, together with the guild's people.
#include "chat.pb.h"
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "factionbattle.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/guild/Feast.h"
#include "practice/guild/Guilds.h"
#include "practice/social/Chat.h"
#include "practice/world/Fields.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

// Holds a guild's feast in its own copy of the court: a shared record keeps the start, the
// question and the end, and each guest keeps his own counts. A player enters through c11460, which
// finds or makes the record and sends him there; the grant follows in c10302. From then on the
// one-second timers set in c10200 drive goOn, which pays experience, asks questions and closes the
// feast. Meanwhile Feast::said takes answers, and mayDrink and drunk handle the wine. Guest counts
// belong to one start time, so they must be reached through guestOf.
constexpr int kReady = 40, kQuestion = 25, kPeople = 12;  // seconds until the first question, and for each
constexpr int kGuess = 9, kAnswer = 18;  // seconds after which one of the people says something wrong, and another the answer
constexpr int kPace = 5;  // seconds between two gains of experience
constexpr int kWine = 20631;  // a thing
constexpr int kContrib = 9, kContribOfAnswer = 50, kFoodOfAnswer = 2;

using Party = msg::KeptFeast;
using Guest = msg::KeptGuest;

const Value& values() { return GetConfig("guildMap")["values"]; }

Party* find(Practice& practice, int copy) { return Fields::find<msg::KeptFeasts>(practice, copy); }
// Null outside the court, and in the court too once no record has this copy number, so callers
// test the result first.
Party* partyOf(Player& player) { return placeOf(player).map == Fields::kCourt ? find(player.practice(), placeOf(player).copy) : nullptr; }
// Dereferences at once, so the copy must already stand as a land when this is called.
Land& landOf(Practice& practice, const Party& party) { return *Land::find(practice, Fields::kCourt, party.copy()); }

// A guest's counts are tied to the start time, not to the guild. The first look during a later
// feast empties them, so nothing else has to reset drinks, answers or the daily mark.
Guest& guestOf(Player& player, const Party& party) {
    Guest& guest = player.state<Guest>();
    if (guest.begin() != party.begin()) guest.Clear(), guest.set_begin(party.begin());
    return guest;
}

// Others in each feast.
int questionOf(const Party& party) {
    // Rows are counted from 1, and 0 means that no question is open. The start minute shifts the
    // sequence so that feasts differ: with begin 6000, seq 1 and 30 rows, (100 + 1) % 30 + 1 gives
    // row 12. The table needs at least one row.
    const auto count = static_cast<int64_t>(GetConfig("guildQuestion")["question"].entries().size());
    return party.seq() ? static_cast<int>((party.begin() / 60 + party.seq()) % count) + 1 : 0;
}
const Value& rowOf(const Party& party) { return GetConfig("guildQuestion")["question"][questionOf(party)]; }
// With seq 1 this is 65 seconds after the start: 40 to get ready and 25 for the question.
int64_t questionEnd(const Party& party) { return party.begin() + kReady + party.seq() * kQuestion; }

msg::s11486 stateOf(Player& player, const Party& party) {
    const Guest& guest = guestOf(player, party);
    msg::s11486 state;
    state.set_correct_award(guest.correct());
    state.set_drink(guest.drinks());
    // After the end the client gets the two counts alone; the times and the question stay unset.
    if (party.over()) return state;
    state.set_end_ts(endOf(player.practice(), ActivityIconId::factionDinner));
    state.set_question_ts(party.begin() + kReady);
    state.set_bid(questionOf(party));
    state.set_question_seq(party.seq());
    state.set_question_end_ts(questionEnd(party));
    return state;
}

// Tells why the player may not come; callers take an empty text as leave to enter. The guild is
// tested here, which is why join can use Guilds::of without a test of its own.
std::string refusal(Player& player) {
    const int lev = GetConfig("activityHelp")["helper"][int{Daily::GuildFeast}]["lev"].toInt();
    if (!Guilds::of(player)) return "请先加入帮派";
    if (RoleRecord::of(player).base().lev() < lev) return fmt::format("等级达到{}级方可参加帮派宴会", lev);
    return isRunning(player.practice(), ActivityIconId::factionDinner) ? "" : "帮派宴会尚未开始";
}

// People of the guild, around the tables.
void fill(Player& player, int copy) {
    // The record must be in the list before this runs, since it is looked up by copy number and
    // used without a test.
    Practice& practice = player.practice();
    const Party& party = *find(practice, copy);
    const msg::KeptGuild* guild = Guilds::find(practice, party.gid());
    Land& land = landOf(practice, party);
    const Cell middle{values()["feast_to_pos"].at(0).toInt(), values()["feast_to_pos"].at(1).toInt()};
    for (int i = 0; guild && i < kPeople; ++i) {
        const msg::SceneRole who = Guilds::fellow(practice, *guild, i);
        // Guilds::fellow starts over when the guild has fewer than twelve such people: with five
        // of them, number 5 is the first again. Whoever already has a cell is skipped, so nobody
        // sits there twice.
        if (!land.cellOf({who.rid(), who.srv_id()})) land.join(who, land.openNear(middle, 2 + i));
    }
}

Party& join(Player& player) {
    Practice& practice = player.practice();
    const int64_t gid = Guilds::of(player)->info().gid(), begin = beginOf(practice, ActivityIconId::factionDinner);
    // Guild and start time together identify a feast, so the second member to come gets the record
    // the first one made.
    if (Party* begun = Fields::ofGuild<msg::KeptFeasts>(practice, gid, begin)) return *begun;
    Party& party = *practice.state<msg::KeptFeasts>().add_all();
    party.set_copy(Fields::newCopy(practice));
    party.set_gid(gid);
    party.set_begin(begin);
    // Comes last because fill finds the record by its copy and reads the guild from it.
    fill(player, party.copy());
    return party;
}

// --- How it goes on

void say(Practice& practice, const Party& party, int number, const std::string& text) {
    // The number picks the speaker among the server's people in the guild. A guild that has been
    // dissolved meanwhile says nothing.
    const msg::KeptGuild* guild = Guilds::find(practice, party.gid());
    if (!guild) return;
    msg::s11010 line;
    *line.mutable_said() = saidBy(Guilds::fellow(practice, *guild, number), ChatChannel::faction);
    *line.mutable_said()->add_msg() = partOf(ChatEvent::text, text);
    Fields::tell(practice, party.copy(), line);
}

// Counts the feast for the daily list once per guest and feast, though both finish and missed may
// get here.
void count(Player& player, const Party& party) {
    Guest& guest = guestOf(player, party);
    if (!guest.is_done()) Daily::done(player, Daily::GuildFeast);
    guest.set_is_done(true);
}

void finish(Practice& practice, Party& party) {
    // Set before the guests are told, because stateOf looks at it to leave out the question.
    party.set_over(practice.time());
    for (Player* player : Fields::playersIn(practice, party.copy())) {
        count(*player, party);
        player->send(stateOf(*player, party));
    }
}

void goOn(Practice& practice, Party& party) {
    const int64_t now = practice.time(), asked = now - party.begin() - kReady;
    // Each guest's timer calls this, so ten guests would make ten steps a second. The first call
    // in a second does the work and the others return.
    if (party.stepped() == now) return;
    party.set_stepped(now);
    const auto guests = Fields::playersIn(practice, party.copy());
    if (party.over()) {
        // The result stays on view for a while; then whoever is still in the court is sent home.
        if (now < party.over() + Fields::kShowsResult) return;
        for (Player* player : guests) Fields::goHome(*player);
        return;
    }
    if (!isRunning(practice, ActivityIconId::factionDinner)) return finish(practice, party);
    // Paid on clock seconds that divide by five, each time a 400th of what expOfLevel gives for
    // the guest's level.
    if (now % kPace == 0)
        for (Player* player : guests) RoleRecord::of(*player).addExp(expOfLevel(RoleRecord::of(*player).base().lev()) / 400);
    // At 60 seconds after the first question was due, 60 / 25 + 1 gives question 3. The test for a
    // negative value matters: -3 / 25 is 0 in whole numbers, which would open question 1 too
    // early.
    const int seq = asked < 0 ? 0 : static_cast<int>(asked / kQuestion) + 1;
    // A question is asked only if it can run its full time. A feast of 300 seconds has room for
    // ten: the tenth ends at 290, an eleventh would end at 315.
    const bool isInTime = party.begin() + kReady + seq * kQuestion <= endOf(practice, ActivityIconId::factionDinner);
    if (seq != party.seq() && isInTime) {
        party.set_seq(seq);
        msg::s11024 question;
        question.set_bid(questionOf(party));
        question.set_question_seq(seq);
        question.set_question_end_ts(questionEnd(party));
        Fields::tell(practice, party.copy(), question);
    }
    // Silent before the first question, and also after the last one, when seq has moved on but the
    // record has not.
    if (!seq || seq != party.seq()) return;
    const std::string& answer = rowOf(party)["answer"].text();
    const auto& options = rowOf(party)["options"].items();
    // The sequence number walks through the options. When it lands on the right one, the wrong
    // guess is simply left out.
    const std::string& guess = options.at(static_cast<size_t>(seq) % options.size()).text();
    if (asked % kQuestion == kGuess && guess != answer) say(practice, party, seq, guess);
    // The next number is used so that another person speaks than the one who guessed, if the guild
    // has more than one.
    if (asked % kQuestion == kAnswer) say(practice, party, seq + 1, answer);
}

void sweepUp(Practice& practice) {
    // Run from every player's timer, whether he feasts or not, so records are looked after even
    // when no guest is left.
    Fields::sweepUp(practice, *practice.state<msg::KeptFeasts>().mutable_all(),
        [&](const Party&) { return !isRunning(practice, ActivityIconId::factionDinner); });
}

msg::s11489 openState(Player& player) {
    msg::s11489 state;
    state.set_is_open(refusal(player).empty());
    return state;
}

}  // namespace

// One answer to each question. What is none of its options is talk.
void Feast::said(Player& player, const std::string& text) {
    const Party* party = partyOf(player);
    // The time test is needed besides seq: after the last question seq keeps its value, and late
    // answers would still count.
    if (!party || party->over() || !party->seq() || player.practice().time() >= questionEnd(*party)) return;
    const Value& row = rowOf(*party);
    // Comes before the answer is marked as given, so ordinary talk does not use up the guest's one
    // try.
    if (std::ranges::none_of(row["options"].items(), [&](const Value& option) { return option.text() == trimText(text); })) return;
    Guest& guest = guestOf(player, *party);
    if (guest.answered() == party->seq()) return;
    // Marked before right or wrong is known; a wrong option is final for this question.
    guest.set_answered(party->seq());
    if (row["answer"].text() != trimText(text)) return player.say("很遗憾，回答错误");
    player.say("回答正确");
    // Beyond the limit a right answer is still praised, but neither counted nor paid.
    if (guest.correct() >= values()["answer_award_max"].toInt()) return;
    guest.set_correct(guest.correct() + 1);
    RoleRecord& role = RoleRecord::of(player);
    role.addExp(expOfLevel(role.base().lev()) / 100);
    role.addAsset(kContrib, kContribOfAnswer);
    role.gain({itemOf(values()["boss_material_item"].toInt(), kFoodOfAnswer)});
    msg::s11488 progress;
    progress.set_correct_award(guest.correct());
    player.send(progress);
}

namespace {

// Asked before something in the court is taken. Things other than the wine pass freely; the wine
// needs a running feast and a guest below his limit. Nothing is counted here, that is left to
// drunk.
bool mayDrink(Player& player, int thing) {
    if (thing != kWine) return true;
    const Party* party = partyOf(player);
    const int most = values()["feast_drink_max"].toInt();
    if (!party || party->over()) return false;
    if (guestOf(player, *party).drinks() < most) return true;
    player.say(fmt::format("每场宴会最多饮酒{}杯", most));
    return false;
}

void drunk(Player& player, int thing) {
    const Party* party = partyOf(player);
    if (thing != kWine || !party || party->over()) return;
    guestOf(player, *party).set_drinks(guestOf(player, *party).drinks() + 1);
    RoleRecord::of(player).addExp(expOfLevel(RoleRecord::of(player).base().lev()) / 100);
    player.send(stateOf(player, *party));
}

// Works from the copy number instead of the player's place, so he need not stand in the court to
// have the feast counted.
void missed(Player& player, int copy) {
    if (const Party* party = find(player.practice(), copy)) count(player, *party);
}

// Ties the court to the functions above while the program starts. The value itself is not read;
// what matters is the call to Fields::add.
[[maybe_unused]] const bool isField = Fields::add({.maps = {Fields::kCourt},
    .isKnown = Fields::isOpen<msg::KeptFeasts>,
    .mayTake = mayDrink,
    .taken = drunk,
    .fill = fill,
    .missed = missed});

}  // namespace

PRACTICE(c11460) {
    if (partyOf(player)) return player.grant<msg::s11460>();
    if (const std::string why = refusal(player); !why.empty()) return player.refuse<msg::s11460>(why);
    const Party& party = join(player);
    // Marks that the answer to c11460 is still owed. The c10302 handler below clears the mark and
    // grants the request.
    guestOf(player, party).set_is_coming(true);
    Fields::go(player, Fields::kCourt, party.copy(), landOf(player.practice(), party).bornCell(), 0);
}

PRACTICE(c11461) {
    if (placeOf(player).map != Fields::kCourt) return;  // it was tapped twice
    player.grant<msg::s11461>();
    Fields::goHome(player);
}

PRACTICE(c11487) { Feast::said(player, request.msg()); }
PRACTICE(c11489) { player.send(openState(player)); }

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        // The record is looked up anew each second, because it may have been swept up since the
        // last one.
        if (Party* party = partyOf(player)) goOn(player.practice(), *party);
        sweepUp(player.practice());
        const msg::s11489 state = openState(player);
        if (Fields::isNews(player, ActivityIconId::factionDinner, state.is_open())) player.send(state);
    });
}

// The client has the map, and walks to the tables.
PRACTICE_AFTER(c10302) {
    // Also reached by a guest whose client loads the court again: he gets the state, but no second
    // grant, as the mark is already cleared.
    const Party* party = partyOf(player);
    if (!party) return;
    player.send(stateOf(player, *party));
    if (!guestOf(player, *party).is_coming()) return;
    guestOf(player, *party).set_is_coming(false);
    player.grant<msg::s11460>();
}
