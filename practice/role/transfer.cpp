// Career advancement: turns with their stages, meridians and talents. A stage asks for some slain beasts; the first one of the
// fourth turn for all meridians, and hands out pills for them.
#include "core/config/CareerConfig.h"
#include "ctrl/role/TransferController.h"
#include "practice/RoleRecord.h"

namespace {

constexpr int kGold = 2, kTrial = 3, kTurnChanged = 2, kPointsOnly = 1;
constexpr int kFirstPoints = 12, kResetPrice = 100;
constexpr std::pair<int, int> kPills[] = {{23410, 100}, {23411, 60}, {23412, 20}};

// With 0 turns this is the turn the role has already made, with 1 the one it may make next. Past
// the last turn the value tests false, which c10660 takes as all turns done.
const Value& turnAfter(RoleRecord& role, int turns = 1) {
    return CareerConfig::getCareerConf(role.base().career(), role.base().career_sub() + turns);
}

// The grade comes from the stored stage, so this holds only after setStage has put 1 there; a
// cleared stage has grade 0. Whether a stage is under way at all is not asked here, so c10663
// checks is_transfer for itself.
bool asksForMeridians(RoleRecord& role) {
    return role.base().career_sub() == TransferController::kMeridianTurn - 1 && role.transfer.stage().grade() == 1;
}

// Starting a stage also fills the count of beasts again, so nothing carries over from the stage
// before. That count lies beside the stage in the role's record and isn't part of the message
// sent.
void setStage(Practice::Player& player, int grade) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s10659& stage = *role.transfer.mutable_stage();
    stage.set_is_transfer(1);
    stage.set_grade(grade);
    stage.set_status(TransferController::UnderWay);
    role.transfer.set_trial(kTrial);
    player.send(stage);
}

void completeStage(Practice::Player& player) {
    msg::s10659& stage = *RoleRecord::of(player).transfer.mutable_stage();
    stage.set_status(TransferController::Done);
    player.send(stage);
    player.grant<msg::s10660>("考验已完成，可前往转职界面领取成果");
}

// One for each level from that of the fourth turn on.
int talentPoints(RoleRecord& role) {
    if (role.base().career_sub() < TransferController::kMeridianTurn) return 0;
    // A role five levels above the level of its current turn, with two talents at 3 and 4, has 12
    // + 5 - 7 = 10 points left.
    int points = kFirstPoints + role.base().lev() - turnAfter(role, 0)["lev"].toInt();
    for (const auto& [id, lev] : role.transfer.talents()) points -= lev;
    return std::max(points, 0);
}

msg::s10665 talentsOf(RoleRecord& role) {
    msg::s10665 talents;
    for (const auto& [id, lev] : role.transfer.talents()) {
        auto* talent = talents.add_list();
        talent->set_id(id);
        talent->set_lev(lev);
    }
    talents.set_point(talentPoints(role));
    return talents;
}

void completeTurn(Practice::Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    // The turn is raised before anything is sent or updated: the attributes and talentPoints both
    // read career_sub.
    role.base().set_career_sub(role.base().career_sub() + 1);
    player.send(role.base());
    role.update();
    // Clearing drops is_transfer, so that Begin is accepted for the next turn. The message below
    // is built apart from the record, which stays empty.
    role.transfer.clear_stage();
    msg::s10659 done;
    done.set_grade(1);
    done.set_status(TransferController::Done);
    done.set_type(kTurnChanged);
    done.set_is_play(1);
    player.send(done);
    player.send(talentsOf(role));
}

// Each level of a talent has cost one point, so the sum of the levels is what was spent in that
// type.
int pointsIn(const msg::KeptTransfer& kept, int type) {
    int points = 0;
    for (const auto& [id, lev] : kept.talents())
        if (CareerConfig::getTalentDataById(id).row["type"].toInt() == type) points += lev;
    return points;
}

}  // namespace

GIVES_ATTRS(Other) {
    // Only finished turns count. The stages of a turn under way give nothing until completeTurn
    // raises career_sub; then all of them do at once, also those that FinishAll skipped.
    for (int turn = 1; turn <= role.base().career_sub(); ++turn)
        for (const Value& stage : CareerConfig::getCareerConf(role.base().career(), turn)["list"].items()) attrs.add(stage["gradeAttr"]);
    for (const int meridian : role.transfer.meridians()) attrs.add(CareerConfig::getMeridianById(meridian)["attr"]);
}

// --- Turns

PRACTICE(c10659) {
    msg::s10659 stage = RoleRecord::of(player).transfer.stage();
    // A role without a stage has grade 0 and is shown grade 1. This changes the copy, not the
    // record.
    stage.set_grade(std::max(stage.grade(), 1));
    player.send(stage);
}

// What the role has slain and how it has grown shows in time.
PRACTICE_AFTER(c10200) {
    // The lambda is mutable because it carries the count and level seen last from one second to
    // the next. Both start with their values at entering.
    player.every(1, [&player, slain = RoleRecord::of(player).slain, lev = RoleRecord::of(player).base().lev()]() mutable {
        RoleRecord& role = RoleRecord::of(player);
        // The old count is replaced before any return below, so beasts slain while no trial runs
        // are used up and don't help a later one.
        const int more = role.slain - std::exchange(slain, role.slain);
        if (std::exchange(lev, role.base().lev()) != role.base().lev()) {
            msg::s10665 points;
            points.set_type(kPointsOnly);
            points.set_point(talentPoints(role));
            player.send(points);
        }
        // The stage for meridians is left out, since c10663 completes it, and so is one that is
        // done and waits to be claimed.
        if (!more || !role.transfer.stage().is_transfer() || role.transfer.stage().status() == TransferController::Done ||
            asksForMeridians(role))
            return;
        // Several beasts may fall within one second: with 2 to go and 5 slain the count stops at
        // 0, and the surplus is lost.
        role.transfer.set_trial(std::max(role.transfer.trial() - more, 0));
        if (role.transfer.trial()) player.grant<msg::s10660>(fmt::format("考验：还需击败{}只妖魔", role.transfer.trial()));
        else completeStage(player);
    });
}

PRACTICE(c10660) {
    RoleRecord& role = RoleRecord::of(player);
    // While no stage is set, protobuf hands out its shared default message here, which doesn't
    // follow a later setStage. After Begin the stage must be read from the role again, as
    // asksForMeridians does.
    const msg::s10659& stage = role.transfer.stage();
    const Value& turn = turnAfter(role);
    if (!turn) return player.refuse<msg::s10660>("已完成全部转职");
    if (role.base().lev() < turn["lev"].toInt()) return player.refuse<msg::s10660>(fmt::format("需达到{}级", turn["lev"].toInt()));
    switch (request.type()) {
        case TransferController::Begin:
            if (stage.is_transfer()) return player.refuse<msg::s10660>("正在转职中");
            // This has to come before the question below, which needs grade 1 in the record.
            setStage(player, 1);
            if (!asksForMeridians(role)) return player.grant<msg::s10660>(fmt::format("考验开始：击败{}只妖魔", kTrial));
            for (const auto& [pill, count] : kPills) role.addItem(pill, count);
            return player.grant<msg::s10660>("师门赠予通脉丹，打通十处经脉吧");
        case TransferController::Finish:
            if (!stage.is_transfer() || stage.status() != TransferController::Done) return player.refuse<msg::s10660>("尚未完成考验");
            // With a maxGrade of 3, claiming stages 1 and 2 starts the next stage, and claiming
            // stage 3 completes the turn.
            if (stage.grade() < turn["maxGrade"].toInt()) return setStage(player, stage.grade() + 1);
            return completeTurn(player);
        case TransferController::FinishAll:
            if (!stage.is_transfer() || !turn["doneAll"].toInt()) return player.refuse<msg::s10660>("此次转职无法一键完成");
            // Paying is the last condition, so a refusal for any other reason costs nothing.
            if (!role.pay(kGold, TransferController::getOneCompletedGold())) return player.refuse<msg::s10660>("元宝不足");
            return completeTurn(player);
        default: return;
    }
}

PRACTICE(c10663) {
    RoleRecord& role = RoleRecord::of(player);
    auto& active = *role.transfer.mutable_meridians();
    if (request.type() == TransferController::Activate) {
        // Meridians are opened in order of their ids from 1 up, so the number of open ones tells
        // the next.
        const Value& next = CareerConfig::getMeridianById(active.size() + 1);
        const auto& costs = next["costItems"].items();
        // Each cost is a pair of item and count, and the player chooses which of them to pay with.
        // An item that isn't among them is refused.
        const auto cost = std::ranges::find(costs, request.arg(), [](const Value& pair) { return pair.at(0).toInt(); });
        if (!asksForMeridians(role) || !role.transfer.stage().is_transfer() || cost == costs.end())
            return player.refuse<msg::s10660>("现在无法打通经脉");
        if (!role.takeItem(request.arg(), cost->at(1).toInt64())) return player.refuse<msg::s10660>("通脉丹不足");
        // From here on the size is one higher, but `next` was looked up before and still names the
        // meridian just opened.
        active.Add(active.size() + 1);
        role.update();
        player.grant<msg::s10660>(fmt::format("成功打通{}", next["name"].text()));
    }
    msg::s10663 told;
    *told.mutable_ids() = active;
    player.send(told);
    // This asks for the meridian after the new one: if the table ends at 10, opening the tenth
    // finds no eleventh and completes the stage. The player has the new list by then.
    if (request.type() == TransferController::Activate && !CareerConfig::getMeridianById(active.size() + 1)) completeStage(player);
}

// --- Talents

PRACTICE(c10665) { player.send(talentsOf(RoleRecord::of(player))); }

PRACTICE(c10666) {
    RoleRecord& role = RoleRecord::of(player);
    const Value row = CareerConfig::getTalentDataById(request.id()).row;
    auto& levels = *role.transfer.mutable_talents();
    // A talent not yet learned counts as level 0. Looking with contains first keeps the map free
    // of entries for talents that were only asked about.
    const auto levOf = [&levels](int id) { return levels.contains(id) ? levels.at(id) : 0; };
    // Both are pairs, or empty where nothing is required: a type with the points to have spent in
    // it, and a talent with the level it must have.
    const Value &points = row["preType"], &before = row["preLev"];
    if (!row || levOf(request.id()) >= row["levMax"].toInt()) return player.refuse<msg::s10660>("天赋已满级");
    if (!talentPoints(role)) return player.refuse<msg::s10660>("天赋点不足");
    if (!points.empty() && pointsIn(role.transfer, points.at(0).toInt()) < points.at(1).toInt())
        return player.refuse<msg::s10660>("该系投入的天赋点不足");
    if (!before.empty() && levOf(before.at(0).toInt()) < before.at(1).toInt()) return player.refuse<msg::s10660>("前置天赋等级不足");
    msg::s10666 raised;
    raised.set_id(request.id());
    // A new talent enters the map at 0 and becomes 1. The points are counted after this, so the
    // answer already has the one just spent taken off.
    raised.set_lev(++levels[request.id()]);
    raised.set_point(talentPoints(role));
    player.send(raised);
    role.update();
}

PRACTICE(c10667) {
    RoleRecord& role = RoleRecord::of(player);
    if (role.transfer.talents().empty()) return player.refuse<msg::s10660>("尚未投入天赋点");
    // The item is tried first, and gold is asked for only when there is none.
    if (!role.takeItem(CareerConfig::getCareerMisc()["talentResetItem"].toInt(), 1) && !role.pay(kGold, kResetPrice))
        return player.refuse<msg::s10660>("元宝不足");
    role.transfer.clear_talents();
    msg::s10667 reset;
    reset.set_point(talentPoints(role));
    player.send(reset);
    role.update();
}
