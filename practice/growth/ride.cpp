// The mount: it comes with its feature, is trained, and has looks.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/MountConfig.h"
#include "core/config/TaskConfig.h"
#include "core/system/GetConfig.h"
#include "medicine.pb.h"
#include "practice/RoleRecord.h"
#include "ride.pb.h"
#include "task.pb.h"

using GameConfig::Look::Mount;

namespace {

// Keeps the mount in s12601, where stage 0 means the role has none yet. The finished main quests
// bring it, c12605 feeds it through levels and stages, and c12607 unlocks extra looks and raises
// their stars. The bid in the state is the look chosen for riding, while the Mount look shown on
// the role tells whether it rides now. Riding itself changes attributes, so ride shows the look,
// recalculates, and only then tells others the speed.
constexpr int kBlessing = 21101, kFirstQuest = 13, kFirstPills = 10;  // kFirstQuest: the place of the main quest that brings it
// Experience for one feeding: the first with the stage's ordinary item, the second with a
// blessing.
constexpr int64_t kExp = 20, kBlessingExp = 300;

msg::s12601& mountOf(Practice::Player& player) { return player.state<msg::s12601>(); }

// Finds extra looks the role has unlocked, else gives nullptr. The mounts that belong to stages
// are not in this list.
msg::MountLook* lookOf(msg::s12601& mount, int bid) {
    const auto found = std::ranges::find(*mount.mutable_looks(), bid, &msg::MountLook::bid);
    return found == mount.mutable_looks()->end() ? nullptr : &*found;
}

// Levels within a stage run from 1 to one below getStageMaxLev, so a value of 11 makes 10 the
// last. The mount is at the top when it stands there and no further stage exists.
bool isTop(const msg::s12601& mount) {
    return !MountConfig::getMountBaseDataByStage(mount.stage() + 1) && mount.lev() >= MountConfig::getStageMaxLev(mount.stage()) - 1;
}

// Sets stage, level and look anew, so it is meant for a role without a mount; used on a trained
// one it would throw its progress away.
void begin(msg::s12601& mount, int stage) {
    mount.set_stage(stage);
    mount.set_lev(1);
    mount.set_bid(MountConfig::getMountBidByStage(stage));
}

int64_t powerOf(RoleRecord& role) {
    role.update();
    return role.powerFrom(RoleRecord::Mounts);
}

// A Mount look with value 0 counts as not riding, which is what c12603 leaves behind.
bool isRiding(const RoleRecord& role) {
    return std::ranges::any_of(role.all.animate(), [](const msg::Show& look) { return look.key() == Mount && look.val(); });
}

// On a mount the role is faster.
void ride(Practice::Player& player, int bid) {
    constexpr int kSpeed = 13;
    RoleRecord& role = RoleRecord::of(player);
    role.show(Mount, bid);
    // Must come after show, because one skill counts only while riding, and before the speed is
    // read below.
    role.update();
    msg::s10205 seen;
    seen.set_rid(role.base().rid());
    seen.set_srv_id(role.base().srv_id());
    auto* speed = seen.add_role_attrs();
    speed->set_attr_code(kSpeed);
    speed->set_attr_val(role.all.info().mspd());
    role.tellOthers(seen);
}

// The role that rides shows the new look at once.
void wear(Practice::Player& player, int bid) {
    // The choice is kept even when the role is on foot, and c12602 mounts it later.
    mountOf(player).set_bid(bid);
    RoleRecord& role = RoleRecord::of(player);
    if (isRiding(role)) role.show(Mount, bid);
}

// The main quest that opens the feature brings it, with something to feed it.
bool bring(Practice::Player& player) {
    // Any finished quest at or beyond that place will do, so a role that has long passed it gets
    // its mount too. Callers check for stage 0 first, since begin would reset a trained mount.
    const bool isDue = std::ranges::any_of(player.state<msg::KeptTasks>().done(), [](int bid) {
        const TaskRow* quest = TaskConfig::getTaskByBid(bid);
        return quest && quest->taskBianhao >= kFirstQuest;
    });
    if (!isDue) return false;
    begin(mountOf(player), 1);
    RoleRecord::of(player).addItem(21100, kFirstPills);
    RoleRecord::of(player).update();
    return true;
}

void tell(Practice::Player& player) {
    msg::s12601& mount = mountOf(player);
    // The power is written into the state before it is sent; without a mount it is 0.
    mount.set_power(mount.stage() ? RoleRecord::of(player).powerFrom(RoleRecord::Mounts) : 0);
    player.send(mount);
}

}  // namespace

GIVES_ATTRS(Mounts) {
    const msg::s12601& mount = mountOf(player);
    for (const auto& [code, value] : MountConfig::getTotalAttr(mount.stage(), mount.lev(), MountConfig::getUnlockBidsByStage(mount.stage())))
        attrs.add(code, value);
    // Every unlocked look adds the attributes of its star, whether it is worn or not.
    for (const msg::MountLook& look : mount.looks())
        for (const auto& [code, value] : MountConfig::getLookAttr(look.bid(), look.star())) attrs.add(code, value);
    constexpr int kFirstSkill = 72001;  // only serves who rides
    // Skills need the mount's stage, and the first one also needs the role to be riding, so
    // mounting and dismounting must recalculate.
    for (const Value& skill : MountConfig::getShowMountSkill().items())
        if (const int bid = skill["skillBid"].toInt(); skill["stage"].toInt() <= mount.stage() && (bid != kFirstSkill || isRiding(role)))
            attrs.add(GetConfig("skill")[bid]["attr"]);
}

// Up to level 13 there is no mount. After that the stage is the level divided by 60, held between
// 1 and 7: level 50 gives 1, 200 gives 3 and 500 gives 7. From level 100 a look and items for
// training come along.
NEW_ROLE {
    const int lev = role.base().lev();
    if (lev <= kFirstQuest) return;
    msg::s12601& mount = mountOf(player);
    begin(mount, std::clamp(lev / 60, 1, 7));
    if (lev < 100) return;
    msg::MountLook& look = *mount.add_looks();
    look.set_bid(40012);
    look.set_star(2);
    look.set_star_progress(1);
    for (const auto& [bid, count] : {std::pair{21100, 200}, {kBlessing, 20}, {21050, 1}, {21051, 3}, {21003, 10}, {21008, 5}})
        role.addItem(bid, count);
}

NEW_LEVEL {
    if (mountOf(player).stage()) tell(player);  // its power grows with the role
}

// Also catches up for roles that finished the quest without getting the mount. The state is sent
// in either case, with stage 0 if there is still none.
PRACTICE(c12601) {
    if (!mountOf(player).stage()) bring(player);
    tell(player);
}

PRACTICE_AFTER(c10611) {
    // bring runs only at stage 0, so later quests do not reset the mount, and the client is told
    // just when it has arrived.
    if (!mountOf(player).stage() && bring(player)) tell(player);
}

PRACTICE_AFTER(c10581) {  // a medicine counts into its power
    if (request.type() == 1) tell(player);
}

PRACTICE(c12602) {
    // Without a mount bid nothing happens, as 0 would mean dismounting.
    if (const int bid = mountOf(player).bid()) ride(player, bid);
}
PRACTICE(c12603) { ride(player, 0); }

PRACTICE(c12604) {
    msg::s12601& mount = mountOf(player);
    msg::s12604 answer;
    answer.set_bid(request.bid());
    const int stage = MountConfig::getMountBaseData(request.bid())["stage"].toInt();
    // Allowed are an unlocked look at any stage, or a stage's own mount up to the current stage. A
    // bid without a stage row reads as 0 and is refused.
    if (!lookOf(mount, request.bid()) && (stage < 1 || stage > mount.stage())) return player.refuse("尚未激活该坐骑", answer);
    wear(player, request.bid());
    player.grant("", answer);
}

PRACTICE(c12605) {
    msg::s12601& mount = mountOf(player);
    RoleRecord& role = RoleRecord::of(player);
    msg::s12605 answer;
    answer.set_type(request.type());
    const Value row = MountConfig::getMountStageLevData(mount.stage(), mount.lev());
    // Refusals go out in the same message with a text and without a code, since code 1 and above
    // mean the item was used.
    const auto refuse = [&](const char* why) { answer.set_msg(why), player.send(answer); };
    if (!row || isTop(mount)) return refuse(row ? "坐骑已升至最高阶" : "尚未获得坐骑");
    if (!(request.type() ? role.takeItem(kBlessing, 1) : role.takeItem(row["itemBid"].toInt(), row["itemNum"].toInt())))
        return refuse("材料不足");

    // Code 1 means fed only, 2 a new level, 3 a new stage. The max in the loop keeps a 3 when
    // further levels follow in the same feeding.
    answer.set_code(1);
    mount.set_exp(mount.exp() + (request.type() ? kBlessingExp : kExp));
    for (int64_t need = 0;
         !isTop(mount) && (need = MountConfig::getMountStageLevData(mount.stage(), mount.lev())["expMax"].toInt64()) <= mount.exp();) {
        // One feeding may pay for several levels: 290 plus 300 make 590, and with needs of 200,
        // 250 and 300 two levels are gained and 140 remain.
        mount.set_exp(mount.exp() - need);
        const bool isStageDone = mount.lev() >= MountConfig::getStageMaxLev(mount.stage()) - 1;
        answer.set_code(isStageDone ? 3 : std::max(answer.code(), 2));
        if (!isStageDone) {
            mount.set_lev(mount.lev() + 1);
            continue;
        }
        // Compared before the stage rises, as afterwards the old stage's own look could not be
        // told from one the player picked.
        const bool isNewest = mount.bid() == MountConfig::getMountBidByStage(mount.stage());
        mount.set_stage(mount.stage() + 1);
        mount.set_lev(1);
        if (isNewest) wear(player, MountConfig::getMountBidByStage(mount.stage()));  // a look that was chosen stays
    }
    // Nothing can be bought with experience at the top, so the rest is dropped.
    if (isTop(mount)) mount.set_exp(0);
    // Experience alone gives no attributes, so the role is recalculated only after a new level or
    // stage; otherwise the stored power is sent.
    mount.set_power(answer.code() > 1 ? powerOf(role) : mount.power());
    answer.set_stage(mount.stage());
    answer.set_lev(mount.lev());
    answer.set_exp(mount.exp());
    answer.set_power(mount.power());
    player.send(answer);
    if (answer.code() == 3) player.send(mount);  // with the new look
}

PRACTICE(c12607) {
    msg::s12601& mount = mountOf(player);
    RoleRecord& role = RoleRecord::of(player);
    msg::MountLook* look = lookOf(mount, request.bid());
    // A look not yet unlocked reads the row of star 0, which also names the item for unlocking it.
    const Value& row = MountConfig::getMountStarDataByStar(request.bid(), look ? look->star() : 0);
    // is_act must agree with whether the look is owned, so a request made from an outdated view
    // takes no item.
    if (!mount.stage() || !row || static_cast<bool>(look) != static_cast<bool>(request.is_act()))
        return player.refuse<msg::s12607>("坐骑状态已变化");
    if (look && !MountConfig::getMountStarDataByStar(request.bid(), look->star() + 1)) return player.refuse<msg::s12607>("已升至最高星");
    if (!role.takeItem(row["itemBid"].toInt(), 1)) return player.refuse<msg::s12607>("材料不足");
    if (!look) {
        // The new look begins at star 0 without progress; this first item only unlocks it.
        look = mount.add_looks();
        look->set_bid(request.bid());
    } else if (look->star_progress() + 1 < row["progressMax"].toInt()) {
        look->set_star_progress(look->star_progress() + 1);
    } else {
        // The item that would fill the progress gives the star instead, so progress stays below
        // progressMax. With 3 it goes 0, 1, 2, and the third item brings the next star and sets it
        // back to 0.
        look->set_star_progress(0);
        look->set_star(look->star() + 1);
    }
    // Each star row has its own attributes, so the power is recalculated here and kept in the
    // mount for later answers.
    mount.set_power(powerOf(role));
    msg::s12607 answer;
    *answer.mutable_look() = *look;
    answer.set_power(mount.power());
    player.grant("", answer);
}

// The request is accepted without an answer and changes nothing.
PRACTICE(c12609) {}
