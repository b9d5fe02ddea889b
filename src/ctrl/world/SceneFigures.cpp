// What the server tells of the figures of the scene: they appear, move, change and leave.
#include "core/config/GameConfig.h"
#include "core/figure/Drop.h"
#include "core/figure/Elem.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Monster.h"
#include "core/figure/Pet.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/system/SoundController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"
#include "scene.pb.h"

using namespace GameConfig;

namespace {

// Used while no map is loaded. The bound is exclusive: cell 1999 passes and cell 2000 does not.
constexpr int kLargestMap = 2000;  // cells of a side
constexpr int kTalkTime = 1500;  // milliseconds
constexpr int kLifeEffect = 3013;
constexpr float kScreenEffectHeight = 300;
// The attribute code that s10330 searches for; a message without it changes nothing there.
constexpr int kHpCode = 3;
// Voice is compared with the type in the message, BossWindow with the type of the configured talk.
// A configured talk of any type but BossWindow ends as a bubble, unless its row is marked as a
// voice.
enum TalkType { Bubble = 0, BossWindow = 1, Voice = 2 };

EntityManager& registry() { return EntityManager::getInstance(); }

// What the server places outside the map is left out.
bool isOnMap(Cell cell, std::string_view what) {
    const GameMap* map = GetMap();
    // A loaded map judges by its own size. Before that the wide fallback lets figures through that
    // arrive ahead of the map, and still drops negative or absurd cells.
    const bool inside = map ? map->isInside(cell) : cell.x >= 0 && cell.y >= 0 && cell.x < kLargestMap && cell.y < kLargestMap;
    if (!inside) Logger::warn("outside the map:", what, cell.x, cell.y);
    return inside;
}

// Keeps 0 to 7 and turns everything else into the downward direction, so 8 and -1 both come out as
// FDirDown. Records and turned figures therefore hold a direction in range.
int direction(int dir) { return dir >= 0 && dir < 8 ? dir : ActionDir::FDirDown; }

// --- Records

void read(std::vector<KeyVal>& into, const auto& list) {
    // Appends without clearing: in a list that already holds pairs the new ones follow the old.
    // The records made below start out empty, so for them it is a plain copy.
    for (const msg::Show& pair : list) into.push_back({pair.key(), pair.val()});
}

// The same for the other container type; the field that is passed in picks the overload.
void read(Appearances& into, const auto& list) {
    for (const msg::Show& pair : list) into.push_back({pair.key(), pair.val()});
}

// What figures of all kinds have.
template <class Vo, class Data> std::shared_ptr<Vo> place(const Data& d, int64_t id) {
    // Does not check the cell. addAll asks isOnMap before it has a record made.
    auto vo = std::make_shared<Vo>();
    vo->id = id;
    vo->x = d.x();
    vo->y = d.y();
    return vo;
}

// And those that fight.
template <class Vo, class Data> std::shared_ptr<Vo> fighter(const Data& d, int64_t id) {
    auto vo = place<Vo>(d, id);
    vo->srv_id = d.srv_id();
    // The raw value may lie outside 0 to 7, so it goes through direction() first.
    vo->dir = direction(d.dir());
    vo->name = d.name();
    vo->lev = d.lev();
    vo->realm = d.realm();
    vo->hp = d.hp();
    vo->hp_max = d.hp_max();
    vo->mspd = d.mspd();
    vo->mode_ex_type = d.mode_ex_type();
    vo->mode_ex_id = d.mode_ex_id();
    // assign replaces what was there, while the two read calls below append. On the fresh record
    // both give the same result.
    vo->buff_bids.assign(d.buff_bids().begin(), d.buff_bids().end());
    read(vo->animate, d.animate());
    read(vo->slave_status, d.slave_status());
    return vo;
}

// The record overloads differ by message type alone. That lets addAll stay one template: the
// compiler picks the overload from the list's element.
std::shared_ptr<SceneVo> record(const msg::SceneRole& d) {
    auto vo = fighter<PlayerVo>(d, d.rid());
    vo->sex = d.sex();
    // Only 2 stays 2. Any other value, such as 0 or 3, becomes career 1, so later lookups by
    // career meet just these two.
    vo->career = d.career() == 2 ? 2 : 1;
    vo->career_sub = d.career_sub();
    vo->face_id = d.face_id();
    vo->status = d.status();
    vo->mode = d.mode();
    vo->msrv_id = d.msrv_id();
    // Zero or a negative speed counts as not given, and the record keeps the value it was created
    // with.
    if (d.atk_speed() > 0) vo->use_atk_speed = d.atk_speed();
    vo->hidden = d.hidden();
    vo->pet_bid = d.pet_bid();
    vo->crime = d.crime();
    vo->vip_lv = d.vip_lv();
    vo->power = d.power();
    vo->guild_id = d.guild_id();
    vo->guild_srv_id = d.guild_srv_id();
    vo->guild_name = d.guild_name();
    vo->guild_position = d.guild_position();
    vo->obj_name = d.obj_name();
    return vo;
}

std::shared_ptr<SceneVo> record(const msg::SceneMon& d) {
    Logger::debug("monster", d.id(), d.srv_id(), d.bid(), d.x(), d.y());
    auto vo = fighter<MonsterVo>(d, d.id());
    vo->bid = d.bid();
    vo->invincible = d.invincible();
    vo->master_rid = d.master_rid();
    vo->master_srv_id = d.master_srv_id();
    vo->gid = d.gid();
    vo->gsrv_id = d.gsrv_id();
    return vo;
}

// Built on place and not on fighter: an NPC's record gets no life, level or server id from here,
// only its cell, bid and direction.
std::shared_ptr<SceneVo> record(const msg::SceneNpc& d) {
    auto vo = place<NpcVo>(d, d.id());
    vo->bid = d.bid();
    vo->dir = direction(d.dir());
    return vo;
}

std::shared_ptr<SceneVo> record(const msg::SceneElem& d) {
    auto vo = place<ElemVo>(d, d.id());
    vo->bid = d.bid();
    vo->type = d.type();
    vo->res_id = d.res_id();
    vo->name = d.name();
    // The pairs go into a new record here; s10343 later appends to the same list when the element
    // changes.
    read(vo->misc, d.misc());
    return vo;
}

// Each entry is checked singly: one outside the map is logged and dropped, and the rest still go
// in. The type must match the list, because registry lookups use it together with the record's
// class.
void addAll(int type, const auto& list) {
    for (const auto& data : list)
        if (isOnMap({data.x(), data.y()}, "a figure")) registry().addEntity(type, record(data));
}

// Who waits for a turn appears where the server has it by then.
void placeRecord(int type, int64_t id, Cell cell, const std::string& srvId = "") {
    // Does nothing when no record is found. The comma joins both assignments under the one
    // condition, so x and y change together or not at all.
    if (const auto vo = registry().getObjectData(type, id, srvId)) vo->x = cell.x, vo->y = cell.y;
}

// The own role takes the view along.
void placeAt(BaseObject& figure, Cell cell) {
    figure.placeAt(cell);
    Role* role = GetRole();
    GameMap* map = GetMap();
    // Compares addresses, so the view follows only if the figure is the own role itself. Any other
    // figure has already been placed and needs nothing more.
    if (role != &figure || !map) return;
    // The running scroll is stopped first and the flag is set before updateMapPosition, so that
    // the new position is worked out with the centering already asked for.
    map->stopMapMove();
    map->isResetToCenter = true;
    map->updateMapPosition();
    map->refresh();
}

}  // namespace

// --- They appear

void SceneController::s10301(const msg::s10301& d) {
    // Both lists pass through addAll, so a bad monster does not keep the elements out.
    addAll(ObjectType::MONSTER, d.mons());
    addAll(ObjectType::ELEM, d.elems());
}

// The nearest first: they are made one by one.
void SceneController::s10302(const msg::s10302& d) {
    // A copy, because the list in the message is const and cannot be sorted in place.
    std::vector<msg::SceneNpc> npcs(d.npcs().begin(), d.npcs().end());
    // Without an own role there is no point to measure from, and the order of the server stays.
    if (const Role* role = GetRole()) {
        const Vec2 here = role->position();
        // The role's position is in pixels and the NPC's in cells, so the cell is converted before
        // the two are subtracted.
        const auto distance = [here](const msg::SceneNpc& npc) { return (MapPoint::getPixelPoint({npc.x(), npc.y()}) - here).length(); };
        // Stable, so NPCs at the same distance keep the order in which the server sent them.
        std::stable_sort(npcs.begin(), npcs.end(), [&](const auto& a, const auto& b) { return distance(a) < distance(b); });
    }
    addAll(ObjectType::NPC, npcs);
    addAll(ObjectType::ELEM, d.elems());
    // Set before the callback below runs. s10329 reads the same flag and holds back its flight
    // until these figures have been registered.
    elemAndNpcDataBack_ = true;
    flights_.answered();
    Pathfinding::getInstance().receive302Callback();
}

// All of them or none.
void SceneController::s10303(const msg::s10303& d) {
    // The limit is tested once, before the first is added, and not for each role. With a limit of
    // 50 and 49 present, a message with 10 roles may bring the number to 59; with 50 present it
    // adds nobody.
    if (registry().getPlayers().size() < scenePlayerCount) addAll(ObjectType::PLAYER, d.roles());
}

void SceneController::s10310(const msg::s10310& d) {
    // Stricter than addAll, which can do without a map: here the whole message is dropped, and
    // automatic battle hears nothing of it.
    if (!GetMap()) return;
    // Wrapped in an array of one, so that the single monster takes the same checked way as a list.
    addAll(ObjectType::MONSTER, std::array{d.mon()});
    if (auto* battle = AutoBattle::get()) {
        // Looked up after addAll, since the monster is registered only there.
        battle->monsterInto(registry().getMonsterById(d.mon().id()));
        battle->setFubenFindPos(nullptr, 1, 0);
    }
}

// Later additions come in the order sent. Unlike s10302 this neither sorts nor marks the scene's
// data as arrived.
void SceneController::s10315(const msg::s10315& d) { addAll(ObjectType::NPC, d.npcs()); }
void SceneController::s10318(const msg::s10318& d) { addAll(ObjectType::ELEM, d.elems()); }

void SceneController::s10324(const msg::s10324& d) {
    Player* player = registry().getPlayerById(d.rid(), d.srv_id());
    if (!player) {
        // With no figure yet the bid is kept in the record, if there is one.
        if (const auto vo = registry().getObjectData<PlayerVo>(ObjectType::PLAYER, d.rid(), d.srv_id())) vo->pet_bid = d.pet_bid();
        return;
    }
    // The old pet goes before the new one comes, so a change never leaves both. A bid of 0 only
    // removes.
    registry().removePet(*player);
    if (d.pet_bid() > 0) registry().addPet(*player, d.pet_bid());
}

void SceneController::s10325(const msg::s10325& d) {
    // The registry takes a whole message, so the groups on the map are copied into a second one.
    // If none is left, an empty message is handed on.
    msg::s10325 drops;
    for (const msg::DropGroup& group : d.drop())
        if (isOnMap({group.x(), group.y()}, "a drop")) *drops.add_drop() = group;
    registry().addDrop(drops);
}

// --- They move

void SceneController::s10306(const msg::s10306& d) {
    Player* player = registry().getPlayerById(d.rid(), d.srv_id());
    const Cell cell{d.x(), d.y()};
    // The own role and the dead are not walked by this message. isOnMap stands last, so those
    // skipped here cause no warning in the log.
    if ((player && (player->isRole() || player->isDead())) || !isOnMap(cell, "a player's way")) return;
    if (!player) return placeRecord(ObjectType::PLAYER, d.rid(), cell, d.srv_id());
    // Stored even when no walk follows: serverCell in the skill code reads this cell to aim.
    player->setRealGridPos(cell);
    // Whoever already stands on the cell is not sent on a walk to where they are.
    if (!(player->getGridPos() == cell)) player->moveToPos(cell);
}

void SceneController::s10307(const msg::s10307& d) {
    Role* role = GetRole();
    const Cell cell{d.x(), d.y()};
    if (!role || !isOnMap(cell, "the own role")) return;
    // The cell known from the server and the one shown are set together, so they agree after the
    // correction.
    role->setRealGridPos(cell);
    placeAt(*role, cell);
}

void SceneController::s10308(const msg::s10308& d) {
    const Cell cell{d.x(), d.y()};
    if (!isOnMap(cell, "a teleport")) return;
    BaseObject* figure = nullptr;
    // Only players and monsters are looked up. Any other type leaves the figure null and ends in
    // the branch below, which then changes nothing.
    if (d.type() == ObjectType::PLAYER) figure = registry().getPlayerById(d.target_id(), d.target_srv_id());
    if (d.type() == ObjectType::MONSTER) figure = registry().getMonsterById(d.target_id());
    if (!figure) {
        Logger::debug("找不到对象：", d.target_id());
        auto& role = RoleController::getInstance();
        // The own role must be tested before the general case: it starts from its born info, while
        // others start from their record in the registry.
        if (d.type() == ObjectType::PLAYER && role.isRole(d.target_id(), d.target_srv_id()))
            role.setBornInfo({cell.x, cell.y, direction(d.dir())});
        else if (d.type() == ObjectType::PLAYER || d.type() == ObjectType::MONSTER)
            placeRecord(d.type(), d.target_id(), cell, d.target_srv_id());
        return;
    }
    // Comes before the action is looked at, so the server's cell is kept even for an action that
    // shows no movement.
    figure->setRealGridPos(cell);
    if (d.action() == 0) {
        placeAt(*figure, cell);
        // Keeps what the figure is doing and only turns it.
        figure->setFigureState({figure->action(), direction(d.dir())});
        if (figure->isRole()) SoundController::getInstance().playEffect("ui_fly");
    } else if (auto* player = dynamic_cast<Player*>(figure); d.action() == 1 && player && !player->isRole()) player->sprintToGridPos(cell);
}

void SceneController::s10312(const msg::s10312& d) {
    Monster* monster = registry().getMonsterById(d.mon_aid());
    const Cell cell{d.x(), d.y()};
    if (!isOnMap(cell, "a monster's way")) return;
    if (!monster) return placeRecord(ObjectType::MONSTER, d.mon_aid(), cell);
    // Set ahead of the walk: the figure is still on its way while the server already has it at the
    // goal, and aiming at monsters uses this cell.
    monster->setRealGridPos(cell);
    monster->moveToPos(cell);
    Role* role = GetRole();
    // The monster being followed has just changed its goal, so the role must check again whether
    // it is in reach. Monsters that are not selected do not concern it.
    if (role && role->isFollowAttacking() && GetMap() && GetMap()->getSelected() == monster) role->checkFollowAttack();
}

void SceneController::s10327(const msg::s10327& d) {
    Player* player = registry().getPlayerById(d.rid(), d.srv_id());
    const Cell cell{d.x(), d.y()};
    // Needs a figure with a pet, and the own role's pet is left out. The time comes in
    // milliseconds: 1500 gives 1.5 seconds, and a negative value counts as 0.
    if (player && !player->isRole() && player->getPet() && isOnMap(cell, "a pet's way"))
        player->getPet()->moveToPos(cell, std::max(d.move_ms(), 0) / 1000.0);
}

void SceneController::s10351(const msg::s10351& d) {
    if (d.code() != 1) return Logger::debug("跳跃失败");
    Player* player = registry().getPlayerById(d.rid(), d.srv_id());
    // The own role is left out, as in s10306.
    if (player && player->isRole()) return;
    std::vector<Player::JumpTo> path;
    // Starts at 1, so the first point of the path is skipped. A path of one point therefore ends
    // empty and nobody jumps. Points outside the map are left out singly and the others keep their
    // order.
    for (int i = 1; i < d.jump_path_size(); ++i)
        if (const Cell cell{d.jump_path(i).jump_x(), d.jump_path(i).jump_y()}; isOnMap(cell, "a jump")) path.push_back({cell});
    if (path.empty()) return;
    // The figure takes the path over by move. Without a figure only the last cell matters, since
    // that is where the player will be.
    if (player) player->jumpToPos(std::move(path));
    else placeRecord(ObjectType::PLAYER, d.rid(), path.back().cell, d.srv_id());
}

// --- They change

void SceneController::s10313(const msg::s10313& d) {
    Monster* monster = registry().getMonsterById(d.mon_aid());
    if (!monster) return;
    // For a voice the talk id is itself what is played, so it must be handled before the id is
    // read as a number.
    if (d.type() == Voice) return monster->playVoice(d.talk_id());
    // Text that is no number gives 0 here, and an id without a row ends quietly below.
    const MonsterTalk* talk = ObjectsConfig::getMonsterTalkMsg(std::atoi(d.talk_id().c_str()));
    if (!talk) return;
    // The voice mark wins over the type, so a row marked as a voice opens neither bubble nor
    // window.
    if (talk->isVoice) monster->playVoice(talk->voiceRes);
    else if (talk->type != BossWindow) monster->setBubble(talk->text, kTalkTime);
    else if (MainUI* main = GetMainUI(); main)
        main->addNode(UIer::create("boss.BossTalkUI", Args(talk->text, monster->getInfo()->bid)), UILevel::UI_POP);
}

void SceneController::s10328(const msg::s10328& d) {
    auto& role = RoleController::getInstance();
    // The value lives in up to three places: the own role's assets, the record and the figure.
    // Each is updated by itself, because any of them may be absent.
    if (role.isRole(d.rid(), d.srv_id())) role.roleAssetsVo.crime = d.crime();
    if (const auto vo = registry().getObjectData<PlayerVo>(ObjectType::PLAYER, d.rid(), d.srv_id())) vo->crime = d.crime();
    if (Player* player = registry().getPlayerById(d.rid(), d.srv_id())) player->setCrime(d.crime());
}

void SceneController::s10330(const msg::s10330& d) {
    Monster* monster = registry().getMonsterById(d.mon_id());
    // The message lists several attributes by code; only the life is used here.
    const auto life = std::ranges::find(d.attr(), kHpCode, &msg::AttrVal::code);
    if (life == d.attr().end()) return;
    if (!monster) {
        // No figure to show the effect on: the record takes the value, so the life is not lost.
        if (const auto vo = registry().getObjectData<MonsterVo>(ObjectType::MONSTER, d.mon_id())) vo->hp = life->val();
        return;
    }
    auto effect = FrameAnimator::create(kLifeEffect);
    // The middle of the figure: a size of 80 by 120 gives 40, 60.
    effect->setPosition(monster->size().width / 2, monster->size().height / 2);
    effect->play({.loop = 0, .removeSelf = true});
    // Ownership passes to the monster here, so position and play have to be set before.
    monster->addEffect(std::move(effect));
    monster->updateHP({.value = life->val()});
}

void SceneController::s10331(const msg::s10331& d) {
    const auto vo = registry().getObjectData<PlayerVo>(ObjectType::PLAYER, d.rid(), d.srv_id());
    // The record decides: without it the figure's name is not touched either.
    if (!vo) return;
    vo->guild_id = d.guild_id();
    vo->guild_srv_id = d.guild_srv_id();
    vo->guild_name = d.guild_name();
    if (Player* player = registry().getPlayerById(d.rid(), d.srv_id())) player->setFactionName(d.guild_name());
}

void SceneController::s10336(const msg::s10336& d) {
    // The record keeps the raw value, while the figure vanishes only for exactly 1.
    if (const auto vo = registry().getObjectData<PlayerVo>(ObjectType::PLAYER, d.rid(), d.srv_id())) vo->hidden = d.hidden();
    if (Player* player = registry().getPlayerById(d.rid(), d.srv_id()))
        player->setBuffStatus(BuffStatus::FBuffStatusDisappear, d.hidden() == 1);
}

void SceneController::s10341(const msg::s10341& d) {
    // Goes either to the figure or, if there is none yet, to the record; not to both.
    if (Elem* elem = registry().getElemById(d.id())) elem->changeRes(d.res_id());
    else if (const auto vo = registry().getObjectData<ElemVo>(ObjectType::ELEM, d.id())) vo->res_id = d.res_id();
}

void SceneController::s10343(const msg::s10343& d) {
    if (Elem* elem = registry().getElemById(d.id())) {
        // The figure is given only the pairs of this message, in a list of their own.
        std::vector<KeyVal> misc;
        read(misc, d.misc());
        elem->changeMisc(misc);
    } else if (const auto vo = registry().getObjectData<ElemVo>(ObjectType::ELEM, d.id()))
        read(vo->misc, d.misc());  // the last of a key counts
}

// What turns invincible is no target any more.
void SceneController::s10449(const msg::s10449& d) {
    const auto vo = registry().getObjectData<MonsterVo>(ObjectType::MONSTER, d.mon_id());
    if (!vo) return;
    // exchange stores the new value and returns the old, so this holds only on the step from 0 to
    // 1. A repeated 1 does not drop the selection again.
    const bool turns = std::exchange(vo->invincible, d.invincible()) == 0 && d.invincible() == 1;
    if (const Monster* monster = registry().getMonsterById(d.mon_id()); monster && turns && GetMap()) GetMap()->hideSelected(*monster);
}

void SceneController::s10354(const msg::s10354& d) {
    // A monster without a figure cannot play its death; life 0 in its record keeps the fact.
    if (Monster* monster = registry().getMonsterById(d.mon_aid())) monster->death();
    else if (const auto vo = registry().getObjectData<MonsterVo>(ObjectType::MONSTER, d.mon_aid())) vo->hp = 0;
}

// --- They leave

void SceneController::s10304(const msg::s10304& d) {
    // The own role stays, even if the server names it among those who leave.
    if (!RoleController::getInstance().isRole(d.rid(), d.srv_id())) registry().removeEntity(ObjectType::PLAYER, d.rid(), d.srv_id(), false);
}

void SceneController::s10309(const msg::s10309& d) {
    for (int64_t id : d.mon_ids()) registry().removeEntity(ObjectType::MONSTER, id);
    // The role list gets the same check for the own role as s10304; monsters and elements need
    // none.
    for (const msg::RoleKey& key : d.role_ids())
        if (!RoleController::getInstance().isRole(key.rid(), key.srv_id()))
            registry().removeEntity(ObjectType::PLAYER, key.rid(), key.srv_id(), false);
    for (int64_t id : d.elem_ids()) registry().removeEntity(ObjectType::ELEM, id);
}

void SceneController::s10311(const msg::s10311& d) { registry().removeEntity(ObjectType::MONSTER, d.mon_aid()); }

void SceneController::s10316(const msg::s10316& d) {
    for (int64_t id : d.npc_del_ids()) registry().removeEntity(ObjectType::NPC, id);
}

void SceneController::s10319(const msg::s10319& d) {
    for (int64_t id : d.elem_del_ids()) registry().removeEntity(ObjectType::ELEM, id);
}

// --- The own role and the things around it

void SceneController::s10320(const msg::s10320& d) {
    // Runs before the check of the pending request, because the element's state holds whether or
    // not the role still wants it. Automatic battle is told to pass it over.
    if (d.code() == 0) {
        registry().updateElemCollectState(d.id());
        Elem* elem = registry().getElemById(d.id());
        if (auto* battle = AutoBattle::get(); battle && elem) battle->passOver(*elem);
    }
    if (!collectParam_ || collectParam_->id != d.id()) return;  // the role has gone on to something else
    // Takes the request out and empties it in one step, so a second answer for the same element
    // stops at the check above.
    const Role::Collect collect = *std::exchange(collectParam_, std::nullopt);
    Role* role = GetRole();
    if (d.code() == 0) {
        if (role) role->stopCollect();
        return;
    }
    // Any code but 0 starts the collecting. The display switched on here is switched off by s10321
    // when it succeeds.
    EventManager::dispatch(EVENT_MAINUI_EFFECT_MANAGE, {MainUiEffectOrder::Collect, true});
    if (role) role->showCollect(collect);
}

void SceneController::s10321(const msg::s10321& d) {
    // The timer and the stored call are cleared before the code is read, so a failure leaves
    // neither behind for the next collecting.
    TimerTool::remove(waitingCollect_);
    // Taken out of the member before it is called: a call that begins another collecting can store
    // its own without losing it here.
    const auto success = std::exchange(collectSuccessCall_, nullptr);
    if (d.code() != 1) return Logger::debug("采集失败");
    const Elem* elem = registry().getElemById(d.id());
    Role* role = GetRole();
    // The effect needs the element, its configuration and the role. Missing any of them skips only
    // the picture; the success call still runs.
    if (elem && elem->getConfig() && elem->getConfig()->collectEffect && role) {
        auto effect = FrameAnimator::create(elem->getConfig()->collectEffect);
        effect->setPosition(role->getHurtPointOffset());
        effect->play({.loop = 0, .removeSelf = true});
        role->addEffect(std::move(effect));
    }
    if (success) success();
    EventManager::dispatch(EVENT_MAINUI_EFFECT_MANAGE, {MainUiEffectOrder::Collect, false});
}

void SceneController::s10326(const msg::s10326& d) {
    auto* battle = AutoBattle::get();
    if (d.code() == 0) {
        if (Role* role = GetRole()) role->resetPickID();  // it asks again as long as it stands there
        bool isKnown = false;
        for (Drop& drop : registry().getDrops())
            if (drop.id == d.id() && drop.getInfo()->itemId == d.item_id()) {
                // Marks the drop and reads whether it was marked before. The first refusal shows
                // the message; repeated ones for the same drop stay silent. If no drop matches,
                // the message is shown.
                isKnown = std::exchange(drop.isRefused, true);
                if (battle) battle->passOver(drop);
            }
        if (!isKnown) Message::showMsg(d.msg());
        return;
    }
    // Any code but 0 means picked up: the drop goes first, and only then automatic battle checks
    // whether it can go on.
    registry().removeDrop(d.id(), d.item_id(), d.type());
    if (battle) battle->checkTaskHangUp();
}

void SceneController::s10329(const msg::s10329& d) {
    auto& way = Pathfinding::getInstance();
    // Comes before the code is read: a refusal is an answer, too.
    flights_.answered();
    if (d.code() == 0) return way.reset();
    // The flight has arrived before the scene's NPCs and elements. s10302 sets the flag and then
    // calls Pathfinding itself.
    if (!elemAndNpcDataBack_) return;
    way.flyEffect();
    way.flyCallback();
}

void SceneController::s11105(const msg::s11105& d) {
    auto* battle = AutoBattle::get();
    const Role* role = GetRole();
    // An answer for another map, or one that comes during an attack, is dropped and leaves the
    // former search goal as it was.
    if (!battle || !role || role->isDoingAttack() || d.map_bid() != sceneBid) return;
    const Cell cell{d.pos_x(), d.pos_y()};
    // No monster, or one outside the map, clears the goal instead of sending the role there.
    if (d.has_mon() != 1 || !isOnMap(cell, "a dungeon's monster")) return battle->setFubenFindPos(nullptr, 0, 0);
    battle->setFubenFindPos(&cell, 1, d.mon_id());
    battle->fubenFindMonster();
}

// --- The map

void SceneController::s10340(const msg::s10340& d) {
    GameMap* map = GetMap();
    // A message for a map that is no longer the current one must not change this one's ground.
    if (!map || d.map_id() != map->mapId()) return;
    // The types are taken as one unbroken range from SAFE to Shade, both included; a new type
    // outside it is refused.
    const bool isKnown = d.type() >= MapGridType::SAFE && d.type() <= MapGridType::Shade;
    if (!isKnown) return Logger::warn("unknown ground:", d.type());
    for (const msg::Point& point : d.list()) map->aStart().setZone({point.x(), point.y()}, d.type());
    // Told once after all cells are set, not for each of them.
    map->aStart().changed();
}

void SceneController::s10342(const msg::s10342& d) {
    GameMap* map = GetMap();
    MainUI* main = GetMainUI();
    if (!map || !main) return;
    const Cell cell{d.pos_x(), d.pos_y()};
    const bool onScreen = d.type() == 1;
    // A screen effect uses no cell, so only an effect on the map is checked.
    if (!onScreen && !isOnMap(cell, "an effect")) return;
    auto effect = FrameAnimator::create(d.effect_id());
    // On the screen it stands in the middle: a width of 1280 gives 640, 300. On the map the cell
    // is turned into pixels.
    effect->setPosition(onScreen ? Vec2{Stage::size().width / 2, kScreenEffectHeight} : MapPoint::getPixelPoint(cell));
    effect->play({.loop = 0, .removeSelf = true});
    if (onScreen) main->addNode(std::move(effect), UILevel::UI_POP);
    else map->addElementFront(std::move(effect));
}
