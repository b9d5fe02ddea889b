// Who may attack whom. The client decides before it selects, aims and casts; the server decides the hit.
#include <ctime>

#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/message/Message.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "scene.pb.h"

using namespace GameConfig;

namespace {

// The length of counterAtkList, which s10352 keeps with the newest in front.
constexpr size_t kMostAttackers = 5;
constexpr int kNightEnds = 8;  // o'clock
constexpr float kAttackRange = 6;  // cells

// Texts of the section "cannotAttack".
enum Refusal {
    // The numbers are the keys of the texts, counted on from 1 to Partner as 12. Inserting or
    // moving an entry shifts the texts of those after it.
    OwnLevel = 1,
    TheirLevel,
    SafeArea,
    SameCamp,
    FightTeammate,
    FightGuild,
    PeaceMode,
    LevelDifference,
    PeacefulMap,
    Night,
    Teammate,
    Partner
};

bool isInFixedCamp(int camp) { return camp >= 4 && camp <= 9; }

// Without a guild the id is 0, and two such players must not count as members of one. The server
// is compared as well as the id.
bool isSameGuild(const RoleBaseVo& me, const PlayerVo& they) {
    return me.gid > 0 && me.gid == they.guild_id && sameServer(me.gsrv_id, they.guild_srv_id);
}

}  // namespace

// The first rule that decides, decides.
bool SceneController::canPK(SceneObject* target, bool showTips) {
    const auto* player = dynamic_cast<Player*>(target);
    // Anything that is no player may be attacked as far as these rules go, and so may a player
    // without a record.
    if (!player || !player->getInfo()) return true;
    const PlayerVo& they = *player->getInfo();
    const RoleBaseVo& me = RoleController::getInstance().roleBaseVo;
    const Value& misc = GetConfig("misc");
    const auto no = [&](Refusal text) { return refuse(showTips, text); };

    // The one refusal without a text: it also leaves automatic battle and the walk alone.
    if (player->isDisappear() || sceneMode == SceneMode::factionprotect) return false;
    // Exactly one of the two is in the world server mode. This allows the attack before level and
    // safe area are asked.
    if ((me.mode_ex_type == ModeEx::worldserver) != (they.mode_ex_type == ModeEx::worldserver)) return true;

    const int protectedLevel = misc["mode_protect_lv"].toInt();
    // The protected level itself is still protected: with 50 configured, level 50 is refused and
    // 51 is not.
    if (me.lev <= protectedLevel) return no(OwnLevel);
    if (they.lev <= protectedLevel) return no(TheirLevel);
    // No figure or no map counts as not safe, so the rule then does not refuse.
    const auto isSafe = [](const SceneObject* figure) { return figure && GetMap() && GetMap()->isSafeArea(figure->getGridPos()); };
    if (isSafe(GetRole()) || isSafe(player)) return no(SafeArea);

    const bool sameSide = me.mode_ex_id == they.mode_ex_id;
    if (me.mode_ex_type && me.mode_ex_type == they.mode_ex_type && sameSide) return no(SameCamp);
    // In a fixed camp the side alone decides. Level difference, team, guild and mode below are not
    // asked.
    if (isInFixedCamp(me.mode_ex_type)) return sameSide ? no(SameCamp) : true;
    // A difference equal to the limit already refuses: with 20 configured, levels 60 and 80 may
    // not fight.
    if (misc["mode_lv_map"][sceneMode] && std::abs(me.lev - they.lev) >= misc["mode_diff_lv"].toInt()) return no(LevelDifference);

    const auto* team = TeamService::get();
    const bool isTeammate = team && team->isTeammate(they.id, they.srv_id);
    if (me.mode == RoleMode::Fight) {
        if (const auto* marriage = MarryService::get(); marriage && marriage->isMarryObj(they.id, they.srv_id)) return no(Partner);
        if (isTeammate) return no(FightTeammate);
        if (isSameGuild(me, they)) return no(FightGuild);
    }
    // In Fight mode a teammate was refused above with its own text, so this concerns the other
    // modes. Team mode passes on to the rules below.
    if (isTeammate && me.mode != RoleMode::Team) return no(Teammate);

    if (they.crime >= 1) return true;
    // With a server time of 1000 and 60 seconds configured, an attack noted at 940 still gives the
    // right to strike back, one at 939 does not.
    const int64_t now = GM::getCurServerTime(), recently = now - misc["mode_evil_sec"].toInt();
    for (const Attacker& attacker : counterAtkList)
        if (attacker.rid == they.id && sameServer(attacker.srv_id, they.srv_id) && attacker.time >= recently) return true;

    // Comes after crime and striking back, so both are possible even in Peace mode.
    if (me.mode == RoleMode::Peace) return no(PeaceMode);
    if (MapConfig::getMapById(sceneBid)["pvpStatus"].toInt() == 1) return no(PeacefulMap);
    // The hours 0 to 7 refuse; from 8 o'clock on the fight is allowed.
    if (sceneMode == SceneMode::normalHangUp && Clock::local(now).tm_hour < kNightEnds) return no(Night);
    return true;
}

// Always false. With tips the player learns why, and stops what leads to the fight.
bool SceneController::refuse(bool showTips, int text) {
    // Without tips this is a plain question: nothing is shown and nothing stopped.
    if (!showTips) return false;
    Message::showMsg(Language::get("cannotAttack", text));
    if (auto* battle = AutoBattle::get()) battle->stopHangUp("选中不可攻击目标停止挂机");
    Pathfinding::getInstance().stop();  // or it would take its walk up again
    if (Role* role = GetRole()) role->stopFindWay();
    return false;
}

bool SceneController::isAlly(const Player& player) const {
    if (!player.getInfo()) return false;
    const PlayerVo& they = *player.getInfo();
    const RoleBaseVo& me = RoleController::getInstance().roleBaseVo;
    if (const auto* team = TeamService::get(); team && team->isTeammate(they.id, they.srv_id)) return true;
    return (me.mode_ex_type && me.mode_ex_type == they.mode_ex_type && me.mode_ex_id == they.mode_ex_id) || isSameGuild(me, they);
}

// --- Striking back

void SceneController::s10352(const msg::s10352& d) {
    // The time noted here is what canPK compares. The sixth entry pushes out the oldest, and a
    // repeated attacker gets another entry.
    counterAtkList.push_front({false, d.rid(), d.srv_id(), d.name(), d.career(), d.career_sub(), GM::getCurServerTime()});
    if (counterAtkList.size() > kMostAttackers) counterAtkList.pop_back();
    if (auto* hud = MainHud::get()) hud->updateCounterAtkHead();
}

void SceneController::s10353(const msg::s10353& d) {
    if (auto* battle = AutoBattle::get()) battle->stopHangUp("点击反击玩家取消挂机");
    Role* role = GetRole();
    const Cell cell{d.pos_x(), d.pos_y()};
    if (!role || !GetMap() || !GetMap()->isInside(cell)) return;
    // Holds the id and not the figure: the walk takes time, and the player may leave, die or
    // become protected meanwhile. Everything is looked up and asked again on arrival.
    const auto strike = [this, rid = d.rid(), srvId = d.srv_id()] {
        Player* attacker = EntityManager::getInstance().getPlayerById(rid, srvId);
        if (!attacker || attacker->isRole() || attacker->isDead() || !GetMap() || !canPK(attacker)) return;
        GetMap()->showSelected(attacker);
        if (auto* battle = AutoBattle::get()) battle->startAttack();
    };
    if (role->getGridPos() == cell) strike();  // there is no way to go
    else role->targetMove({.pos = cell, .range = kAttackRange, .endCallBack = strike});
}
