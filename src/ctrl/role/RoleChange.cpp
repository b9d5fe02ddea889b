// What changes while the role plays: HP and MP, its own and those of others, modes, looks, pools, names and attribute points.
#include "core/config/GameConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/UIManager.h"
#include "core/role/Services.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Services.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "role.pb.h"

namespace {

// Looked for among the attributes of that message; the others in it are passed over.
constexpr int kMoveSpeed = 13;  // attribute code of s10205
constexpr int kHpChange = 3;  // kind of a combat number
constexpr int kOfflineExp = 314, kPlayerInfo = 441;  // windows
// With 45 free points, for example, the red point is lit but the force-up entry is not set; from
// 60 on, both are.
constexpr int kPointsRed = 30, kPointsForceUp = 60;  // free attribute points that are worth a hint
constexpr int kForceUpPoints = 7;

Player* playerOf(int64_t rid, const std::string& server) { return EntityManager::getInstance().getPlayerById(rid, server); }

// Also of a player who waits for a turn to appear.
std::shared_ptr<PlayerVo> recordOf(int64_t rid, const std::string& server) {
    // Unlike playerOf, this finds the data and not the figure, so handlers look up both: the
    // record may be there while the figure is not.
    return EntityManager::getInstance().getObjectData<PlayerVo>(GameConfig::ObjectType::PLAYER, rid, server);
}

// Asked for the former scene mode and the present one. Both must be among these five before a
// change of mode is told in words.
bool showsModeChange(int sceneMode) {
    using namespace GameConfig::SceneMode;
    return sceneMode == normal || sceneMode == newplayer || sceneMode == normalHangUp || sceneMode == prison || sceneMode == normalboss;
}

// Points into the record itself, so that merging through it changes the record in place. Records
// that are neither player nor monster give null, and the caller then merges nothing.
Appearances* looksOf(SceneVo& vo) {
    if (auto* player = dynamic_cast<PlayerVo*>(&vo)) return &player->animate;
    if (auto* monster = dynamic_cast<MonsterVo*>(&vo)) return &monster->animate;
    return nullptr;
}

void openOfflineExp(const msg::s10245& d) {
    const std::string module = GameConfig::UiMap(kOfflineExp);
    auto window = UIer::create(module, Args(d));
    if (!window) return;
    // Has to come before the next line, which moves the window away and leaves the pointer empty.
    UIManager::setRunningUILayer(module, *window);
    UIManager::addTipLayer(std::move(window), GameConfig::UILevel::UI_POP + 1);
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GameConfig::GuideTriggerType::FirstOpenUI, kOfflineExp);
}

}  // namespace

void RoleController::followChanges() {
    on(&RoleController::s10213);
    on(&RoleController::s10219);
    on([](const msg::s10205& d) {
        const auto vo = recordOf(d.rid(), d.srv_id());
        const auto speed = std::ranges::find(d.role_attrs(), kMoveSpeed, &msg::RoleAttr::attr_code);
        if (!vo || speed == d.role_attrs().end()) return;
        // The record takes the speed even if there is no figure; the figure is told separately,
        // only when one is found.
        vo->mspd = static_cast<int>(speed->attr_val());
        if (Player* player = playerOf(d.rid(), d.srv_id())) player->setMoveSpeed(static_cast<float>(vo->mspd));
    });
    on([](const msg::s10209& d) { UIManager::loadUILayer(kPlayerInfo, d.player_info()); });
    PlayerActions::define(*this, PlayerActions::check_info, [this](const OtherPlayer& player) { c10209(player.rid, player.srv_id); });

    // Modes
    on([this](const msg::s10216& d) {
        roleBaseVo.mode = d.mode();
        // The mode is stored and the event sent in any case; only the message depends on the
        // scenes. Both scene modes are kept up to date by the EVENT_SCENE_MODE_CHANGE handler in
        // the constructor.
        if (showsModeChange(lastSceneMode) && showsModeChange(curSceneMode)) {
            const Value& row = MainUIConfig::getPkModeById(d.mode());
            // A mode without a row in the table is shown by its bare number.
            Message::showMsg(fill(Language::get("mainui", 5), row ? row["name"].text() : std::to_string(d.mode())));
        }
        EventManager::dispatch(EVENT_ROLE_PK_STATE_CHANGE);
    });
    on([this](const msg::s10217& d) {
        // The own role is left out here: its mode comes with s10216 and goes to roleBaseVo.
        if (const auto vo = recordOf(d.rid(), d.srv_id()); vo && !isRole(d.rid(), d.srv_id())) vo->mode = d.mode();
    });
    on([this](const msg::s10218& d) {
        // For the own role the pair is kept twice, in roleBaseVo and, further down, in the scene
        // record. The first is written even when the scene has no record of the role yet.
        if (isRole(d.rid(), d.srv_id())) roleBaseVo.mode_ex_type = d.type(), roleBaseVo.mode_ex_id = d.id();
        const auto vo = recordOf(d.rid(), d.srv_id());
        if (!vo) return;
        vo->mode_ex_type = d.type();
        vo->mode_ex_id = d.id();
        // Setting the flag comes after both fields are in the record. Without a CampService the
        // sequence is 0.
        if (Player* player = playerOf(d.rid(), d.srv_id()))
            player->setTerritoryFlag(CampService::get() ? CampService::get()->curFlagSeq() : 0);
    });

    // MP and the pools
    on([this](const msg::s10220& d) {
        // Only the current MP is touched; the maximum comes with the info record or with code 4 of
        // s10213.
        roleInfoVo.mp = d.new_mp();
        roleSceneChange();
    });
    on([this](const msg::s10222& d) {
        roleOtherVo.hp_pool_rate = d.hp_pool_rate();
        roleOtherVo.mp_pool_rate = d.mp_pool_rate();
        roleSceneChange();
    });
    on([this](const msg::s10223& d) {
        leftHpPoolNum = d.hp_pool_val();
        leftMpPoolNum = d.mp_pool_val();
        EventManager::dispatch(EVENT_ROLE_HP_MP_POOL);
    });
    on([this](const msg::s10229& d) {
        if (d.code() == HpPool) leftHpPoolNum = d.val();
        if (d.code() == MpPool) leftMpPoolNum = d.val();
    });
    on([](const msg::s10552& d) {
        if (d.ret_code() == 1) Message::showMsg(Language::get("hpMp", d.buy_type()));
    });

    // Name and head
    on([this](const msg::s10224& d) {
        // A code of 0 leaves the head as it was and sends no event. Otherwise the action in the
        // answer becomes the face id, and 1 selects another text than the rest.
        if (!d.code()) return;
        roleBaseVo.face_id = d.action();
        Message::showMsg(Language::get("rolehead", d.action() == 1 ? 2 : 13));
        EventManager::dispatch(EVENT_ROLE_HEAD_CHANGE);
    });
    on([](const msg::s10232& d) {  // the name itself comes to all who see the role
        if (d.ret_code() != 1) return Logger::debug("The role was not renamed:", d.ret_code());
        EventManager::dispatch(EVENT_ROLE_NAME_CHANGE);
        Message::showMsg(Language::get("rolebag", 16));
    });
    // Record, figure and base record each hold a name of their own, so each is set by itself. For
    // the own role EVENT_ROLE_NAME_CHANGE can come from here and from s10232, which does not touch
    // the name: a listener must bear being called twice, and may find the old name the first time.
    on([this](const msg::s10233& d) {
        if (const auto vo = recordOf(d.rid(), d.srv_id())) vo->name = d.name();
        if (Player* player = playerOf(d.rid(), d.srv_id())) player->setName(d.name());
        if (!isRole(d.rid(), d.srv_id())) return;
        roleBaseVo.name = d.name();
        EventManager::dispatch(EVENT_ROLE_NAME_CHANGE);
    });
    on([this](const msg::s10240& d) { changeNameFreeTime = d.used_times(); });

    // Attribute points
    on([this](const msg::s10241& d) {
        rolePointInit = true;
        leftRolePoint = d.point();
        // Overwrites the codes in the message only; a code that is not listed keeps its former
        // value.
        for (const msg::AttrVal& spent : d.lists()) rolePointList[spent.code()] = spent.val();
        EventManager::dispatch(EVENT_ROLE_ADDPOINT_INFO);
        // Must be set before updateRoleRedPoint, whose condition from the constructor reads this
        // field.
        roleAddPointRed = leftRolePoint >= kPointsRed && isButtonOpen("Dian");
        updateRoleRedPoint();
        ForceUpController::getInstance().setIdList(kForceUpPoints, leftRolePoint >= kPointsForceUp);
    });
    on([this](const msg::s10242& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        // The waiting entry is taken out before the call, because the callback may send points
        // again and so fill addPoint_ anew. Clearing it afterwards would lose that new entry. If
        // the asker is gone by now, the callback is dropped without being run.
        if (const auto waiting = std::exchange(addPoint_, {}); waiting.call && !waiting.asker.over()) waiting.call();
    });

    // The world, and the time away
    on([this](const msg::s10225& d) { roleOtherVo.world_lev = d.world_lev(); });
    on([](const msg::s10245& d) { openOfflineExp(d); });
    on([this](const msg::s10246& d) {
        offLineLeftTime = d.time();
        EventManager::dispatch(EVENT_ROLE_OFFLINE_LEFTTIME, d);
    });
    // EVENT_NPC_BUFF carries one of two message types, s12571 here and s12572 below, so listeners
    // have to handle both.
    on([](const msg::s12571& d) { EventManager::dispatch(EVENT_NPC_BUFF, d); });
    on([](const msg::s12572& d) {
        Message::showMsg(d.msg());
        EventManager::dispatch(EVENT_NPC_BUFF, d);
    });
}

// Points of a player in the scene, by code: 1 level, 2 and 3 HP, 4 and 5 MP, 6 and 7 what the pools healed, 8 HP that
// is to be seen changing.
void RoleController::s10213(const msg::s10213& d) {
    // If a code comes twice in one message, the later value wins.
    std::map<int, int64_t> changes;
    for (const msg::AttrVal& change : d.change_list()) changes[change.code()] = change.val();
    // The order of the codes is their rank, not their order in the message. With 6 at 950 and 8 at
    // 940, firstOf({3, 6, 8}) gives 950; with none of them present it gives nothing, and the
    // callers then leave the old value alone.
    const auto firstOf = [&](std::initializer_list<int> codes) -> std::optional<int64_t> {
        for (int code : codes)
            if (const auto found = changes.find(code); found != changes.end()) return found->second;
        return {};
    };
    Player* player = playerOf(d.rid(), d.srv_id());
    if (!player) {
        // Without a figure only level and HP are kept in the record, for there is nothing to
        // animate. Codes 4, 5 and 7 are dropped on this path.
        if (const auto vo = recordOf(d.rid(), d.srv_id())) {
            vo->lev = static_cast<int>(firstOf({1}).value_or(vo->lev));
            vo->hp_max = firstOf({2}).value_or(vo->hp_max);
            vo->hp = firstOf({3, 6, 8}).value_or(vo->hp);
        }
        return;
    }

    const bool isOwn = player->isRole();
    if (const auto lev = firstOf({1}); lev && !isOwn) player->setLev(static_cast<int>(*lev));  // the own one comes with the base record
    if (isOwn) {
        // A new maximum alone sends no event; roleSceneChange runs only if current MP came too.
        if (const auto max = firstOf({4})) roleInfoVo.mp_max = *max;
        if (const auto mp = firstOf({5, 7})) {
            roleInfoVo.mp = *mp;
            roleSceneChange();
        }
        if (const auto healed = firstOf({6}); healed && RoleDisplay::get()) RoleDisplay::get()->playBloogBagEffect(*healed);
    }
    // Has to run before updateHP below, since the number shown is the difference from the HP known
    // so far: a figure at 1000 that is told 850 shows -150.
    if (const auto hp = firstOf({8}); hp && SkillService::get())
        SkillService::get()->showHpChange(*player, kHpChange, *hp - (isOwn ? roleInfoVo.hp : player->getCurHp()));
    // The maximum goes in before the HP, the same order that showInfo keeps.
    if (const auto max = firstOf({2})) player->maxHp = *max;
    if (const auto hp = firstOf({3, 6, 8})) player->updateHP({.value = *hp});
}

void RoleController::s10219(const msg::s10219& d) {
    Appearances changes;
    // Holds only what the message names. Both records are merged with it, and the figure gets just
    // these changes, not its whole look.
    for (const msg::Show& show : d.animate()) changes.push_back({show.key(), show.val()});
    if (d.type() == GameConfig::ObjectType::PLAYER && isRole(d.rid(), d.srv_id())) mergeAppearances(roleOtherVo.animate, changes);

    const EntityManager& registry = EntityManager::getInstance();
    const auto vo = registry.getObjectData(d.type(), d.rid(), d.srv_id());  // also of a figure that waits for its turn
    if (Appearances* looks = vo ? looksOf(*vo) : nullptr) mergeAppearances(*looks, changes);
    // Goes by BaseObject and not by looksOf, so a figure of another kind is still refreshed
    // although no record was merged. A missing figure makes the cast null.
    if (auto* figure = dynamic_cast<BaseObject*>(registry.getObjectById(d.type(), d.rid(), d.srv_id()))) figure->updateShow(changes);
}

void RoleController::c10209(int64_t id, const std::string& server) {
    Neter::send<msg::c10209>([&](auto& r) {
        r.set_rid(id);
        r.set_srv_id(server);
    });
}

// Nothing changes locally yet: roleBaseVo.mode waits for s10216. The pool rates of c10222 wait for
// s10222 in the same way.
void RoleController::c10216(int mode) {
    Neter::send<msg::c10216>([&](auto& r) { r.set_mode(mode); });
}

void RoleController::c10222(int hpPercent, int mpPercent) {
    Neter::send<msg::c10222>([&](auto& r) {
        r.set_hp_pool_rate(hpPercent);
        r.set_mp_pool_rate(mpPercent);
    });
}

void RoleController::c10223() { Neter::send<msg::c10223>(); }

void RoleController::c10224(bool enableCustom) {
    // The flag goes out as 1 or 0.
    Neter::send<msg::c10224>([&](auto& r) { r.set_action(enableCustom); });
}

void RoleController::c10232(const std::string& newName, bool isAutoBuy) {
    Neter::send<msg::c10232>([&](auto& r) {
        r.set_new_name(newName);
        r.set_is_buy(isAutoBuy);
    });
}

void RoleController::c10240() { Neter::send<msg::c10240>(); }
void RoleController::c10241() { Neter::send<msg::c10241>(); }

// The request goes first because the other overload empties addPoint_; stored before it, the
// callback would be wiped at once. This relies on the answer arriving only after this function has
// returned.
void RoleController::c10242(const std::vector<KeyVal>& lists, const Owner& asker, std::function<void()> callback) {
    c10242(lists);
    addPoint_ = {asker.life(), std::move(callback)};
}

void RoleController::c10242(const std::vector<KeyVal>& lists) {
    // One request waits at a time. A refusal in s10242 only shows its message and leaves the
    // entry, so it is cleared here before a later success could run it.
    addPoint_ = {};  // whoever waits still was refused
    Neter::send<msg::c10242>([&](auto& r) {
        for (const auto& [code, points] : lists) {
            auto* spent = r.add_lists();
            spent->set_code(code);
            spent->set_val(points);
        }
    });
}

void RoleController::c10246() { Neter::send<msg::c10246>(); }

void RoleController::c10552(int buyType, int buyNum) {
    Neter::send<msg::c10552>([&](auto& r) {
        r.set_buy_type(buyType);
        r.set_buy_num(buyNum);
    });
}

void RoleController::c12571() { Neter::send<msg::c12571>(); }
void RoleController::c12572() { Neter::send<msg::c12572>(); }
