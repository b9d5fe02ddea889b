// What the people do whom the practice server plays: they stroll from place to place, ride, jump, dress and hunt.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "marry.pb.h"
#include "practice/RoleRecord.h"
#include "practice/contests/IceFire.h"
#include "practice/contests/WorldServer.h"
#include "practice/role/Buffs.h"
#include "practice/social/Friends.h"
#include "practice/social/Teams.h"
#include "practice/world/Fields.h"
#include "practice/world/Land.h"
#include "role.pb.h"

using namespace GameConfig;

namespace {

constexpr int kPeople = 50;
constexpr int kRange = 30;  // cells around its home where somebody walks
constexpr float kApart = 7, kFromThings = 3;  // cells that people keep from players and their beasts, and from the map's things
constexpr float kHunts = 15;  // a beast this near to a player is his
constexpr double kAhead = 0.25, kRemind = 1.5;  // seconds before a turn that it is told; and that it is told again
constexpr double kStroke = 1.3, kStandsAside = 0.5;
constexpr float kHuntReach = 14, kStrikeReach = 3;
constexpr double kComesBack = 15;

// Who has struck a role outside the battlefields, and until when it may strike back in any mode.
struct Attackers {
    std::map<int64_t, double> until;
};

// Outside the battlefields the mode decides. The client shows enemies by the same rules.
bool mayStrike(Practice::Player& by, const msg::SceneRole& whom) {
    const msg::s10201& own = RoleRecord::of(by).base();
    const int newcomer = GetConfig("misc")["mode_protect_lv"].toInt();
    // One newcomer on either side is enough to forbid the blow, even as a return for an attack.
    if (own.lev() <= newcomer || whom.lev() <= newcomer) return false;
    if (own.mode() != RoleMode::Team && Teams::of(by).contains(whom.rid())) return false;
    if (own.mode() == RoleMode::Fight && (areInOneGuild(seenAs(by), whom) || by.state<msg::KeptMarriage>().obj() == whom.rid()))
        return false;
    const auto& attackers = by.state<Attackers>().until;
    const auto attacker = attackers.find(whom.rid());
    // As this comes before the last line, striking back works in Peace mode and on maps with
    // pvpStatus 1 too; the refusals above still hold.
    if (attacker != attackers.end() && by.practice().now() < attacker->second) return true;
    return own.mode() != RoleMode::Peace && MapConfig::getMapById(placeOf(by).map)["pvpStatus"].toInt() != 1;
}

// Its client shows the attacker's head, and a tap on it strikes back.
void noteAttack(Practice::Player& player, Practice::Player& by) {
    constexpr double kTellsAgain = 60;
    const double now = player.practice().now(), lasts = GetConfig("misc")["mode_evil_sec"].toInt();
    double& until = player.state<Attackers>().until[by.role().rid()];
    // Blows within a minute of the last notice change nothing. With 300 seconds, a blow at 1000
    // sets 1300; the next that counts comes from 1060 on and sets 1360 or later.
    if (now < until - lasts + kTellsAgain) return;
    until = now + lasts;
    msg::s10352 attacker;
    introduce(attacker, seenAs(by));
    player.send(attacker);
}

}  // namespace

// Many of them where newcomers appear, the others all over the map.
void Land::settle(Practice::Player* match) {
    if (copy_ > 0 || map_.type == SceneMode::dungeon) return;
    people_.clear();
    const Cell middle = bornCell();
    for (int i = 0; i < kPeople; ++i) {
        Walker walker;
        // A copy takes its own hundred numbers: map 10012 gives 1200 to 1249 on copy 0 and 1300 to
        // 1349 on copy -1. A match lends its level and life, so the people suit that player.
        walker.look = somebody(mapId() % 10'000 * 100 + i - copy_ * 2 * kPeople, match ? match->role().lev() : 0);
        if (match) {
            walker.look.set_hp_max(RoleRecord::of(*match).all.info().hp_max());
            walker.look.set_hp(walker.look.hp_max());
        }
        if (copy_)
            walker.look.set_srv_id(std::to_string(-copy_)), walker.look.set_msrv_id(walker.look.srv_id()),
                walker.look.set_guild_srv_id(walker.look.srv_id());
        walker.mount = practice_.random(1, 10) <= 6 ? mountOf(practice_) : 0;
        // Odd ones start within 60 cells of the middle on either axis; even ones as far off as the
        // map's longer side.
        const int reach = i % 2 ? 2 * kRange : std::max(map_.width, map_.height);
        Cell cell = middle;
        for (int tries = 0; tries < 40; ++tries) {
            const Cell there{middle.x + practice_.random(-reach, reach), middle.y + practice_.random(-reach, reach)};
            if (!ways_.isReachable(there, middle)) continue;
            cell = there;
            break;
        }
        walker.home = cell;
        walker.at = MapPoint::getPixelPoint(cell);
        walker.next = practice_.now() + practice_.random(0, 80) / 10.0;
        walker.look.set_dir(practice_.random(0, 7));
        people_.push_back(std::move(walker));
        // The local walker has been moved from, so the entry in people_ is dressed. Six in ten get
        // a mount, and about half of these start on it.
        if (people_.back().mount && practice_.random(1, 2) == 1) dress(people_.back(), Look::Mount, people_.back().mount);
    }
}

void Land::join(const msg::SceneRole& person, Cell cell) {
    Walker walker;
    walker.look = person;
    walker.home = cell;
    walker.at = MapPoint::getPixelPoint(cell);
    walker.next = practice_.now();
    people_.push_back(std::move(walker));
}

bool Land::isVisited(Cell cell, float reach) const {
    return std::ranges::any_of(visitors_,
        [&](const Visitor& visitor) { return visitor.player && MapPoint::getDistance(placeOf(*visitor.player).cell, cell) < reach; });
}

bool Land::isInTheWay(Cell cell) const {
    // In copies and in the IceFire battle nobody gives way, else fighters could not come near
    // players at all.
    if (mapId() == IceFire::kBattle || copy_) return false;
    const auto hides = [&](const Beast& beast) {
        const Cell at{beast.look.x(), beast.look.y()};
        // A live beast counts only while a player is near it: the 7 cells around it are kept free
        // if he is within 15.
        return beast.isAlive() && MapPoint::getDistance(at, cell) < kApart && isVisited(at, kHunts);
    };
    return isVisited(cell, kApart) || std::ranges::any_of(beasts_, hides);
}

void Land::dress(Walker& walker, int key, int64_t value) {
    msg::Show& look = entryOf(*walker.look.mutable_animate(), key);
    look.set_val(value);
    msg::s10219 change;
    change.set_type(ObjectType::PLAYER);
    change.set_rid(walker.look.rid());
    change.set_srv_id(walker.look.srv_id());
    *change.add_animate() = look;
    tellOf(walker.key(), change);
}

void Land::walk(Walker& walker, double elapsed) {
    const double now = practice_.now();
    if (walker.buffs.hold(now)) {
        // Clients were told a turn further on, so a held walker is told its own cell once to halt
        // it there. Its way is kept and goes on when the hold ends.
        if (!(walker.told == walker.cell())) tellWay(walker, walker.cell());
        return;
    }
    const auto speed = static_cast<float>(walker.look.mspd());
    float left = speed * static_cast<float>(elapsed);
    // The distance of this step is spent turn by turn: with 50 pixels left and a turn 30 away, 20
    // go into the next stretch, so corners cost no time.
    while (!walker.way.empty() && left > 0) {
        const Vec2 turn = MapPoint::getPixelPoint(walker.way.front()), way = turn - walker.at;
        const float length = way.length();
        if (length > left) {
            walker.at += way * (left / length);
            break;
        }
        walker.at = turn;
        left -= length;
        walker.way.pop_front();
        // A stroller rests 2 to 12 seconds; a hunter is due at once, which lets the stroke follow
        // in this very step.
        if (walker.way.empty()) walker.next = now + (walker.prey ? 0 : practice_.random(20, 120) / 10.0);
    }
    if (walker.way.empty()) {
        // Waits at most half a second more when a player has come near. The minimum keeps this
        // from being pushed back step after step.
        if (!walker.prey && isInTheWay(walker.cell())) walker.next = std::min(walker.next, now + kStandsAside);
        if (now >= walker.next) walker.prey ? hunt(walker) : decide(walker);
        return;
    }
    // A turn is told a little before it is reached, so that nobody halts there.
    const bool turns = walker.way.size() > 1 && (MapPoint::getPixelPoint(walker.way.front()) - walker.at).length() < speed * kAhead;
    // The bool is the index: 0 for the coming turn, 1 for the one after it. At speed 200 the
    // switch comes within 50 pixels.
    const Cell next = walker.way[turns];
    if (next != walker.told || now - walker.toldAt >= kRemind) tellWay(walker, next);
}

void Land::tellWay(Walker& walker, Cell next) {
    walker.told = next;
    walker.toldAt = practice_.now();
    msg::s10306 move;
    move.set_rid(walker.look.rid());
    move.set_srv_id(walker.look.srv_id());
    move.set_x(next.x);
    move.set_y(next.y);
    tellOf(walker.key(), move);
}

bool Land::goTo(Walker& walker, Cell goal) {
    // Lowered even when the search fails; decide and hunt stop asking once it reaches 0.
    --plans_;
    const std::vector<Cell> way = ways_.findWay(walker.cell(), goal);
    const bool leaves = isInTheWay(walker.cell());
    // From a free cell the whole way must keep clear. Who already stands in the way may cross such
    // cells and needs just a free goal, or he could not get out.
    if (way.size() < 2 || std::ranges::any_of(way, [&](Cell cell) { return (!leaves || cell == goal) && isInTheWay(cell); })) return false;
    const std::vector<Cell> turns = MapPoint::combinePath(way);
    walker.way.assign(turns.begin() + 1, turns.end());
    // Makes the reminder overdue, so walk tells the new way even if its first turn was told
    // before.
    walker.toldAt = 0;
    return true;
}

void Land::decide(Walker& walker) {
    // Set first, so a turn that ends without a deed is tried again in a second. Deeds that take
    // longer overwrite it.
    walker.next = practice_.now() + 1;
    if (plans_ <= 0) return;  // the next step is soon enough
    if (isBattlefield() && attack(walker)) return;
    // In a positive copy the people hunt whatever beast is found within 1000 cells; the wishes
    // below are for when there is none.
    if (const Beast* prey = copy_ > 0 ? beastNear(walker.cell(), 1000) : nullptr) {
        walker.prey = prey->look.id();
        return;
    }
    // Of 100: to 10 the mount, to 16 clothes, to 24 a jump, to 45 a hunt, the rest a stroll. What
    // cannot be done falls through: without a mount a 7 changes clothes, and a failed jump may
    // become a hunt. Who stands in the way gets 100 and so walks off.
    const int wish = isInTheWay(walker.cell()) ? 100 : practice_.random(1, 100);
    if (wish <= 10 && walker.mount) {
        const auto& looks = walker.look.animate();
        const auto rides = std::ranges::find(looks, Look::Mount, &msg::Show::key);
        return dress(walker, Look::Mount, rides != looks.end() && rides->val() ? 0 : walker.mount);
    }
    if (wish <= 16) return dress(walker, Look::Cloth, clothOf(practice_, walker.look.career()));
    if (wish <= 24 && jump(walker)) return;
    if (wish <= 45)
        if (const Beast* prey = beastNear(walker.cell(), kHuntReach); prey && !isVisited({prey->look.x(), prey->look.y()}, kHunts)) {
            walker.prey = prey->look.id();
            return;
        }

    // Drawn around home, not around where it stands, so strolls do not drift over the map.
    const Cell home = walker.home, goal{home.x + practice_.random(-kRange, kRange), home.y + practice_.random(-kRange, kRange)};
    const bool isTaken = std::ranges::any_of(places_, [&](Cell place) { return MapPoint::getDistance(place, goal) < kFromThings; });
    if (!isTaken && ways_.isReachable(walker.cell(), goal)) goTo(walker, goal);
}

bool Land::isBattlefield() const { return copy_ < 0 || mapId() == IceFire::kBattle || Fields::hasSides(mapId()); }

// Who fights for a side never strolls.
bool Land::attack(Walker& walker) {
    const int side = walker.look.mode_ex_id();
    // True ends the turn in decide: while the field is not fought on, a fighter with a side just
    // waits.
    if (side && !Fields::isFought(practice_, copy_)) return true;
    for (const Visitor& visitor : visitors_) {
        if (!visitor.player || (side && RoleRecord::of(*visitor.player).base().mode_ex_id() == side)) continue;
        if (side && RoleRecord::of(*visitor.player).isDead()) continue;
        const Cell there = placeOf(*visitor.player).cell;
        if (isSafe(there)) continue;
        const float distance = MapPoint::getDistance(there, walker.cell());
        const auto isNearer = [&](const Walker& other) {
            return other.isAlive() && other.look.mode_ex_id() == side && MapPoint::getDistance(there, other.cell()) < distance;
        };
        if (side && std::ranges::any_of(people_, isNearer)) continue;  // one fights him, the others need not wait
        // Within 3 cells, standing there is enough; farther off, a goTo that fails lets the loop
        // try the next visitor.
        if (distance <= kStrikeReach || (distance < kHuntReach && goTo(walker, openNear(there, 2)))) return true;
    }
    if (side) storm(walker);
    return side;
}

void Land::storm(Walker& walker) {
    Walker* foe = nullptr;
    // Starts at the reach and shrinks, so foe ends as the nearest living one of another side
    // within 14 cells, or null.
    float least = kHuntReach;
    for (Walker& other : people_)
        if (const float distance = MapPoint::getDistance(other.cell(), walker.cell());
            other.isAlive() && other.look.mode_ex_id() != walker.look.mode_ex_id() && distance < least)
            foe = &other, least = distance;
    if (!foe || least > kStrikeReach) {
        const Cell goal = foe ? foe->cell() : Fields::goalOf(practice_, mapId(), copy_, walker.look, walker.cell());
        if (foe || MapPoint::getDistance(walker.cell(), goal) > kStrikeReach) goTo(walker, openNear(goal, practice_.random(1, 3)));
        return;
    }
    walker.next = practice_.now() + kStroke;
    msg::s10308 dash;
    dash.set_type(ObjectType::PLAYER);
    dash.set_target_id(walker.look.rid());
    dash.set_target_srv_id(walker.look.srv_id());
    // A dash to its own cell shows the stroke without moving the walker.
    dash.set_x(walker.cell().x);
    dash.set_y(walker.cell().y);
    dash.set_dir(2);
    dash.set_action(1);
    tellOf(walker.key(), dash);
    // Where Fields::blow gives no number, the stroke takes 8 to 20 per cent of full life: 80 to
    // 200 of 1000, so 5 to 13 strokes fell a fresh foe.
    const int64_t damage =
        Fields::blow(practice_, mapId(), walker.look, foe->look, false).value_or(foe->look.hp_max() * practice_.random(8, 20) / 100);
    foe->look.set_hp(std::max<int64_t>(foe->look.hp() - damage, 0));
    Fields::struck(practice_, copy_, walker.look, damage);
    msg::s10213 change;
    change.set_rid(foe->look.rid());
    change.set_srv_id(foe->look.srv_id());
    auto* life = change.add_change_list();
    life->set_code(3);
    life->set_val(foe->look.hp());
    tellOf(foe->key(), change);
    if (foe->isAlive()) return;
    fall(*foe);
    Fields::slain(practice_, copy_, walker.look);
}

// Life is left at 0 here; the walker is put home at once, and back is the moment 15 seconds on.
// The way must be cleared, or the old turns would still lead off from there.
void Land::fall(Walker& walker) {
    walker.back = practice_.now() + kComesBack;
    walker.way.clear();
    walker.at = MapPoint::getPixelPoint(walker.home);
}

// Nearest first; at equal distances people come before players. The buffs are pointers into
// people_, so the list must not be kept once settle clears that.
std::vector<Land::Foe> Land::foesNear(Practice::Player& of, Cell cell, float reach) {
    std::vector<std::pair<float, Foe>> found;
    const int side = RoleRecord::of(of).base().mode_ex_id();
    const auto add = [&](Cell at, const Foe& foe) {
        const float distance = MapPoint::getDistance(cell, at);
        if (distance >= reach) return;
        // On a battlefield the side alone decides, and a player without one may strike everybody.
        // Elsewhere the foe must stand outside the safe cells and mayStrike must agree.
        if (isBattlefield() ? !side || foe.look.mode_ex_id() != side : !isSafe(at) && mayStrike(of, foe.look))
            found.emplace_back(distance, foe);
    };
    if (isSafe(placeOf(of).cell) || (copy_ > 0 && !Fields::isFought(practice_, copy_))) return {};
    for (Walker& walker : people_)
        if (walker.isAlive()) add(walker.cell(), {walker.look, &walker.buffs});
    for (const Visitor& visitor : visitors_)
        if (Practice::Player* player = visitor.player.get();
            player && player != &of && !RoleRecord::of(*player).isDead() && !hasBuff(*player, GameConfig::BuffBidConst::Protect1))
            add(placeOf(*player).cell, {seenAs(*player), &player->state<FightBuffs>(), player});
    std::ranges::stable_sort(found, {}, &std::pair<float, Foe>::first);
    std::vector<Foe> foes;
    for (auto& [distance, foe] : found) foes.push_back(std::move(foe));
    return foes;
}

void Land::hurt(const Foe& foe, int64_t damage, Practice::Player& by) {
    if (copy_ > 0) Fields::struck(practice_, copy_, seenAs(by), damage);
    const auto won = [&] {
        if (!isBattlefield()) return;
        // The sign of copy_ picks who counts the win: negative WorldServer, positive Fields, 0
        // IceFire.
        copy_ < 0 ? WorldServer::slain(by, true) : copy_ ? Fields::slain(practice_, copy_, seenAs(by)) : IceFire::slain(by, true);
    };
    if (foe.player) {
        RoleRecord& role = RoleRecord::of(*foe.player);
        // An earlier stroke may have felled him since the list was made; without this a second win
        // would be credited.
        if (role.isDead()) return;
        if (!isBattlefield()) noteAttack(*foe.player, by);
        role.lastFight = practice_.time();
        role.setHp(role.hp() - damage, by.role().name());
        if (!role.isDead()) return;
        won();
        Friends::killedBy(*foe.player, seenAs(by));
        return;
    }
    const auto walker = std::ranges::find(people_, foe.look.rid(), [](const Walker& one) { return one.look.rid(); });
    if (walker == people_.end() || !walker->isAlive()) return;
    walker->look.set_hp(std::max<int64_t>(walker->look.hp() - damage, 0));
    if (walker->isAlive()) return;
    fall(*walker);
    won();
}

// Over the jump points, when one is near.
bool Land::jump(Walker& walker) {
    const auto& points = MapConfig::getJumpPointByMapId(mapId());
    const auto near = std::ranges::find_if(
        points, [&](const MapJumpPoint& point) { return MapPoint::getDistance(point.cell, walker.cell()) <= RoleJumpPointRange; });
    if (near == points.end()) return false;
    // Goes on where the point has a next one, else back.
    const int other = near->next.bid ? near->next.bid : near->last.bid;
    const auto to = std::ranges::find(points, other, &MapJumpPoint::bid);
    if (to == points.end() || isInTheWay(to->cell)) return false;
    msg::s10351 jumps;
    jumps.set_code(1);
    jumps.set_rid(walker.look.rid());
    jumps.set_srv_id(walker.look.srv_id());
    for (const Cell cell : {walker.cell(), to->cell}) {
        auto* point = jumps.add_jump_path();
        point->set_jump_x(cell.x);
        point->set_jump_y(cell.y);
    }
    tellOf(walker.key(), jumps);
    // The server puts it at the far end at once and gives it no turn for 3 seconds.
    walker.at = MapPoint::getPixelPoint(to->cell);
    walker.next = practice_.now() + 3;
    return true;
}

// To the beast, and then a dash at it with every stroke.
void Land::hunt(Walker& walker) {
    walker.next = practice_.now() + kStroke;
    Beast* prey = beast(walker.prey);
    const Cell there = prey ? Cell{prey->look.x(), prey->look.y()} : Cell();
    // In a positive copy it keeps its prey beside players; elsewhere a player within 15 cells of
    // the beast makes it give up.
    if (!prey || (copy_ <= 0 && isVisited(there, kHunts))) {
        walker.prey = 0;
        return;
    }
    if (MapPoint::getDistance(walker.cell(), there) > kStrikeReach) {
        if (plans_ <= 0) return;
        const Cell beside = openNear(there, 1);
        // Prey that cannot be walked to is dropped, else the walker would try for it again and
        // again.
        if (!ways_.isReachable(walker.cell(), beside) || !goTo(walker, beside)) walker.prey = 0;
        return;
    }
    const Cell beside = openNear(there, 1);
    msg::s10308 dash;
    dash.set_type(ObjectType::PLAYER);
    dash.set_target_id(walker.look.rid());
    dash.set_target_srv_id(walker.look.srv_id());
    dash.set_x(beside.x);
    dash.set_y(beside.y);
    dash.set_dir(2);
    dash.set_action(1);
    tellOf(walker.key(), dash);
    // The dash has moved it on the clients, so the server follows, else the next way would start
    // from the old cell.
    walker.at = MapPoint::getPixelPoint(beside);
    // In positive copies level and defence decide. Elsewhere a beast with 1000 life loses 121 to
    // 341, so 3 to 9 strokes do if nothing heals it; the added 1 makes sure that tiny beasts lose
    // something too.
    hurt(*prey,
        copy_ > 0 ? damageOf(natureOf(walker.look.lev()).atk_min(), prey->defence)
                  : prey->look.hp_max() * practice_.random(12, 34) / 100 + 1);
}
