/*
 * Tracks the role's career advancement and talents, and turns them into events and red points. The
 * requests only send; state changes in the handlers of the answers, which then call checkRed for
 * the meridians or checkTalentRed for the talents. Talent levels are also copied by changeSkills
 * to ChapterController. The handlers store levels and points before they call these methods, which
 * read the members and not the message.
 */
#include "ctrl/role/TransferController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/node/Action.h"
#include "transfer.pb.h"

namespace {

constexpr int kCareerWindow = 318, kSuccessWindow = 471, kSkillRed = 102, kCareerRed = 173;
constexpr int kTurnChanged = 2;  // type of s10659
constexpr int kWayTalents = 5;  // to more power

}  // namespace

TransferController::TransferController() {
    on(&TransferController::s10659);
    on(&TransferController::s10660);
    on(&TransferController::s10663);
    on(&TransferController::s10665);
    on(&TransferController::s10666);
    on(&TransferController::s10667);
    // A change of the bag can make the next meridian affordable, or no longer so, without any
    // answer from the server.
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &TransferController::checkRed);
}

// --- Turns and meridians

void TransferController::c10659() { Neter::send<msg::c10659>(); }
void TransferController::c10660(int type) {
    Neter::send<msg::c10660>([&](auto& r) { r.set_type(type); });
}
void TransferController::c10663(int type, int arg) {
    Neter::send<msg::c10663>([&](auto& r) { r.set_type(type), r.set_arg(arg); });
}

const Value& TransferController::getTransferDataBTurn(int turn) {
    return CareerConfig::getCareerConf(RoleController::getInstance().roleBaseVo.career, turn);
}
int TransferController::getOneCompletedGold() { return CareerConfig::getCareerMisc()["doneAllGold"].toInt(); }

void TransferController::s10659(const msg::s10659& d) {
    isTransfer = d.is_transfer() == 1;
    grade = d.grade();
    status = d.status();
    // The exchange lets EVENT_CAREER_INIT out once only, with the first answer, and after the
    // fields are set, so that its listeners can read them.
    if (!std::exchange(transferInit, true)) EventManager::dispatch(EVENT_CAREER_INIT);
    if (d.type() == kTurnChanged) {
        EventManager::dispatch(EVENT_ROLE_HEAD_CHANGE);
        EventManager::dispatch(EVENT_ROLE_CAREER_NAME_CHANGE);
    }
    if (d.is_play() == 1) EventManager::dispatch(EVENT_ROLE_TRANSFER);
    checkRed();
    // Just a turn change with status Done goes on to the success window, and then
    // EVENT_NETWORK_CAREER is not sent. All other answers end here with that event.
    if (d.type() != kTurnChanged || d.status() != Done) return EventManager::dispatch(EVENT_NETWORK_CAREER, d);
    UIManager::loadUILayer(kSuccessWindow, d);
    if (RoleController::getInstance().roleBaseVo.career_sub == kMeridianTurn)
        UIManager::closeRunningUILayer(GameConfig::UiMap(kCareerWindow));
}

void TransferController::s10660(const msg::s10660& d) {
    // The text is shown whatever the code; listeners hear of the answer only if the code is not 0.
    if (!d.msg().empty()) Message::showMsg(d.msg());
    if (d.code()) EventManager::dispatch(EVENT_NETWORK_CAREER, d);
}

void TransferController::s10663(const msg::s10663& d) {
    // Ids are added to the known ones, so an answer may name just the newly activated meridian.
    meridianIds.insert(d.ids().begin(), d.ids().end());
    EventManager::dispatch(EVENT_NETWORK_CAREER, d);
    checkRed();
}

// One of the items is enough: each pays for the whole.
void TransferController::checkRed() {
    // With meridians 1 to 3 active this asks for the costs of 4, with none active for those of 1.
    // An empty cost list gives no red point.
    const auto& costs = CareerConfig::getMeridianById(getCurActMeridianId())["costItems"].items();
    // The role must be advancing and stand one turn before kMeridianTurn, so career_sub has to be
    // exactly 3.
    meridianRed = isTransfer && RoleController::getInstance().roleBaseVo.career_sub == kMeridianTurn - 1 &&
        std::ranges::any_of(costs, [](const Value& cost) { return Hooks::bagItemNum(cost.at(0).toInt()) >= cost.at(1).toInt64(); });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kCareerRed, meridianRed});
}

void TransferController::playSealAction(Node& seal, float from, double seconds) {
    seal.setScale(from);
    // The scale jumps to `from`, shrinks to 1, and the seal then tilts to -5, 5 and back to 0
    // degrees, so that it rests straight. With the defaults that takes 0.1 + 3 * 0.05 = 0.25
    // seconds.
    seal.run(Act::sequence(Act::scaleTo(seconds, 1), Act::rotateTo(.05, -5), Act::rotateTo(.05, 5), Act::rotateTo(.05, 0)));
}

// --- Talents

void TransferController::c10665() { Neter::send<msg::c10665>(); }
void TransferController::c10666(int id) {
    Neter::send<msg::c10666>([&](auto& r) { r.set_id(id); });
}
void TransferController::c10667() { Neter::send<msg::c10667>(); }

// Type 0 replaces all levels and the points, type 1 brings the points alone. Other types store
// nothing, though the red point is still checked.
void TransferController::s10665(const msg::s10665& d) {
    if (d.type() == 0) {
        talentLevs.clear();
        for (const msg::TalentLev& talent : d.list()) talentLevs[talent.id()] = talent.lev();
        changeSkills();
    }
    if (d.type() == 0 || d.type() == 1) leftTalentPoint = d.point();
    checkTalentRed();
}

void TransferController::s10666(const msg::s10666& d) {
    talentLevs[d.id()] = d.lev();
    leftTalentPoint = d.point();
    changeSkills();
    checkTalentRed();
}

void TransferController::s10667(const msg::s10667& d) {
    // With the map empty, getTalentLev returns 0 for each talent, and changeSkills carries these
    // zeros over to the skills.
    talentLevs.clear();
    leftTalentPoint = d.point();
    changeSkills();
    checkTalentRed();
}

// Some talents shorten the cool-downs of skills, from the next cast on.
void TransferController::changeSkills() {
    auto& levels = ChapterController::getInstance().skillTalent;
    // Goes through the talents of the config, not the learnt ones: after a reset each listed pair
    // must be overwritten with 0, or the old level would go on shortening cool-downs.
    for (const auto& [skill, talents] : GetConfig("talent")["skillTalent"].entries())
        for (const auto& [key, cuts] : talents.entries()) {
            const int talent = Value(key).toInt();
            levels[Value(skill).toInt()][talent] = getTalentLev(talent);
        }
}

void TransferController::checkTalentRed() {
    // Before that turn the entry in ForceUpController is left untouched, while the red point below
    // is sent at any turn.
    if (RoleController::getInstance().roleBaseVo.career_sub >= kMeridianTurn)
        ForceUpController::getInstance().setIdList(kWayTalents, leftTalentPoint > 0);
    // Two causes share this red point. Sending the talent points alone would put it out while a
    // skill can still be upgraded.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kSkillRed, ChapterController::getInstance().canUpgradeRed || leftTalentPoint > 0});
}

// A talent that is not in the map has level 0; the lookup does not add it.
int TransferController::getTalentLev(int id) const {
    const auto talent = talentLevs.find(id);
    return talent == talentLevs.end() ? 0 : talent->second;
}

// Each level counts as one point: two talents of the type at levels 3 and 2 make 5.
int TransferController::getSetPointNumByType(int type) const {
    int points = 0;
    for (const auto& [id, lev] : talentLevs)
        if (CareerConfig::getTalentDataById(id).row["type"].toInt() == type) points += lev;
    return points;
}

CONTROLLER(TransferController)
OPENING(TransferController, c10659)
OPENING(TransferController, c10663)
OPENING(TransferController, c10665)
