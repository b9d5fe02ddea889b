// Marriages of the practice server: proposals, and who has whom.
#include "practice/Marriages.h"

#include "core/config/MarryConfig.h"
#include "practice/RoleRecord.h"

using Player = Practice::Player;

namespace {

msg::MarryRole describe(const msg::SceneRole& who) {
    msg::MarryRole role;
    role.set_rid(who.rid());
    role.set_srv_id(who.srv_id());
    role.set_name(who.name());
    role.set_career(who.career());
    role.set_career_sub(who.career_sub());
    role.set_face_id(who.face_id());
    role.set_lev(who.lev());
    return role;
}

// The role's own record names the spouse; who sees it hears of it.
void setSpouse(Practice& practice, int64_t rid, const std::string& name) {
    // The record is found by id even if the role isn't in the game; then the name is changed and
    // nobody is told.
    auto* all = practice.stateOf<msg::s10208>(rid);
    if (!all) return;                                        // one of the server's own people
    all->mutable_base()->set_obj_name(name);
    Player* player = practice.player(rid);
    if (!player) return;
    player->send(all->base());
    msg::s13005 seen;
    seen.set_rid(rid);
    seen.set_srv_id(all->base().srv_id());
    seen.set_obj_name(name);
    RoleRecord::of(*player).tellOthers(seen);
    // tell reads KeptMarriage, so callers must have changed that before they call setSpouse.
    Marriages::tell(*player);
}

}  // namespace

// 0 means no spouse, or an id without a record.
int64_t Marriages::partnerOf(Practice& practice, int64_t rid) {
    const auto* kept = practice.stateOf<msg::KeptMarriage>(rid);
    return kept ? kept->obj() : 0;
}

std::optional<msg::SceneRole> Marriages::partner(Player& player) { return knownPerson(player.practice(), player.state<msg::KeptMarriage>().obj()); }
Player* Marriages::partnerHere(Player& player) { return player.practice().player(player.state<msg::KeptMarriage>().obj()); }

void Marriages::marry(Practice& practice, int64_t one, int64_t other, int grade) {
    // Runs once from each side, with the roles swapped. A side without a record is skipped, and
    // the other one is still married to it.
    for (const auto& [own, obj] : {std::pair(one, other), std::pair(other, one)}) {
        auto* kept = practice.stateOf<msg::KeptMarriage>(own);
        if (!kept) continue;
        // Compared before the spouse is set below: a further wedding of the same couple keeps the
        // first date.
        if (kept->obj() != obj) kept->set_time(practice.time());
        kept->set_obj(obj);
        // A lesser wedding later doesn't lower the grade: 3 and then 1 stays 3, while the weddings
        // add up.
        kept->set_grade(std::max(kept->grade(), grade));
        kept->set_weddings(kept->weddings() + MarryConfig::getBridePrice(grade)["times"].toInt());
        // Both ids must be of people that knownPerson finds, as its result is used directly.
        setSpouse(practice, own, knownPerson(practice, obj)->name());
    }
}

void Marriages::part(Player& player) {
    Practice& practice = player.practice();
    // Both ids are read before the loop begins; clearing a record wipes the spouse's id, which
    // would be lost otherwise.
    for (const int64_t rid : {player.state<msg::KeptMarriage>().obj(), player.role().rid()})
        if (auto* kept = practice.stateOf<msg::KeptMarriage>(rid)) {
            // Cleared first, because setSpouse sends the marriage as it then stands.
            kept->Clear();
            setSpouse(practice, rid, "");
        }
}

void Marriages::tell(Player& player) {
    const auto& kept = player.state<msg::KeptMarriage>();
    msg::s13000 state;
    // Without a partner the message goes out empty, which is how the client learns of a parting.
    if (const auto who = partner(player)) {
        *state.mutable_obj() = describe(*who);
        state.set_grade(kept.grade());
        state.set_time(kept.time());
        state.set_weddings(kept.weddings());
    }
    player.send(state);
}

PRACTICE(c13000) { Marriages::tell(player); }
