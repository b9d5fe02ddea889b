/*
 * Runs a visit to the statues, from s14001 to end(). The first message is stored as _worshipInfo,
 * and the panel, the statues and a short timer are built on it; later answers alter that same
 * record, then tell the windows by events. The timer counts the cooldowns down and puts a
 * countdown on the exit near the end. A visit ends when the server agrees to the leaving or when
 * the scene mode changes, and both ways go through end().
 */
#include "ctrl/guild/KingWorshipController.h"

#include <algorithm>
#include <map>

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/BarrageManager.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIer.h"
#include "core/scene/map/GameMap.h"
#include "core/scene/map/MapPoint.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

// Both the period of the timer and the seconds that cool() takes off each time, so the cooldowns
// keep pace with real time only while the two are one constant.
constexpr double kTick = 0.2;
constexpr const char* kBadge = "WorshipEndTimer";

}  // namespace

KingWorshipController::KingWorshipController() {
    // The exit only asks; the visit is closed by an s14004 with code 1 or by the change of scene.
    SceneExit::define(*this, SceneMode::kingWorship, [this] { c14004(); });
    on(&KingWorshipController::s14001);
    on(&KingWorshipController::s14002);
    on(&KingWorshipController::s14003);
    on([this](const msg::s14004& d) {
        if (d.code() == 1) end();
    });
    on(&KingWorshipController::s14005);
    on([](const msg::s14006& d) { EventManager::dispatch(WORSHIP_COMMENTS_UPDATE, d); });
    on([](const msg::s14007& d) { s14007(d); });
    on([](const msg::s14008& d) { EventManager::dispatch(WORSHIP_EXP_UPDATE, d); });
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        if (change.lastMode != SceneMode::kingWorship) return;
        BarrageManager::clearCurrBarrage();
        // This may follow an s14004 that has ended the visit already, so WORSHIP_ACT_ENDED can
        // come twice for one visit.
        end();
    });
}

// --- A visit

void KingWorshipController::s14001(const msg::s14001& d) {
    // It has to stand before the rest: the old timer is removed before _cdTimer gets a new one,
    // and the old selection is dropped before the new record comes.
    if (_cdTimer) end();  // it tells anew of the same visit
    _worshipInfo = d;
    if (MainUI* main = GetMainUI()) main->screen().add(UIer::create("kingWorship.WorshipOperate"), UILevel::UI_POP - 1);
    setStatues();
    _cdTimer = every(kTick, [this](double) { cool(); });
}

void KingWorshipController::setStatues() {
    constexpr int kOrder[] = {2, 1, 3, 4, 5};
    // Without a map there are no statues, and they are not tried again until the next s14001.
    GameMap* map = GetMap();
    if (!map) return;
    // Sorts the stored record itself, because the index then joins three lists: leader, place and
    // kOrder. Leaders with the same seq keep the order in which they came.
    std::ranges::stable_sort(*_worshipInfo.mutable_worship_roles(), {}, &msg::WorshipRole::seq);
    const auto& places = GetConfig("worship")[isLocal() ? "localPosData" : "worldPosData"].items();
    // The shortest list sets the number: with 3 places and 5 leaders, three statues are set. It
    // also keeps the index within kOrder.
    for (size_t i = 0; i < std::min({places.size(), std::size(kOrder), static_cast<size_t>(_worshipInfo.worship_roles_size())}); ++i) {
        const Value& at = places[i]["pos"];
        auto statue = UIer::create("kingWorship.WorshipObj", Args(_worshipInfo.worship_roles(static_cast<int>(i))));
        statue->setPosition(MapPoint::getPixelPoint({at.at(0).toInt(), at.at(1).toInt()}));
        map->addElement(std::move(statue), kOrder[i]);
    }
}

void KingWorshipController::cool() {
    auto& info = _worshipInfo;
    // The test comes before the subtraction, so a cooldown may end a little below 0; readers
    // should ask for > 0, not for equality with 0. Flowers and eggs stop cooling once none is
    // left, while comments have no such limit here.
    if (info.flower_cd() > 0 && left(Flower) > 0) info.set_flower_cd(info.flower_cd() - kTick);
    if (info.egg_cd() > 0 && left(Egg) > 0) info.set_egg_cd(info.egg_cd() - kTick);
    if (info.comment_cd() > 0) info.set_comment_cd(info.comment_cd() - kTick);
    const int seconds = conf("quit_sec").toInt();
    // With a timeout of 1000 and quit_sec of 10, this goes on only while the server time is 990.
    // Several ticks fall into that one second, and the name kBadge keeps the later ones from
    // adding a second countdown.
    if (info.timeout() != GM::getCurServerTime() + seconds) return;
    UIer* panel = IconMenu::get() ? IconMenu::get()->dungeonPanel() : nullptr;
    Node* exit = panel ? panel->find("Button_TuiChu") : nullptr;
    if (exit && !exit->child(kBadge)) exit->add(UIer::create("kingWorship.WorshipEndTimer", Args(seconds)))->setName(kBadge);
}

// Panel, statues and the timer on the exit go by themselves, and the main screen shows its own controls again.
void KingWorshipController::end() {
    TimerTool::remove(_cdTimer);
    // Goes before the event, so that whoever hears it finds no leader selected. _worshipInfo stays
    // as it was.
    _currSelect.reset();
    EventManager::dispatch(WORSHIP_ACT_ENDED);
}

// --- What visitors do

void KingWorshipController::s14002(const msg::s14002& d) {
    if (d.code() != 1) return;
    auto& info = _worshipInfo;
    if (d.type() == Flower) {
        // The count goes up before left() is asked, so this gift is already taken off. With 3
        // allowed and 2 brought, the count becomes 3, left() gives 0 and no cooldown starts.
        info.set_flower_cnt(info.flower_cnt() + 1);
        info.set_flower_cd(left(Flower) > 0 ? conf("flowers_cd").toInt() : 0);
    } else if (d.type() == Egg) {
        info.set_egg_cnt(info.egg_cnt() + 1);
        info.set_egg_cd(left(Egg) > 0 ? conf("egg_cd").toInt() : 0);
    }
    EventManager::dispatch(WORSHIP_TIMES_UPDATE, d.type());
}

void KingWorshipController::s14003(const msg::s14003& d) {
    _worshipInfo.set_comment_cd(conf("comment_cd").toInt());
    _worshipInfo.set_comment_cnt(_worshipInfo.comment_cnt() + 1);
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    // The comment is put together from the own role and the text in the answer, so windows can
    // show it at once without asking for the page again.
    msg::WorshipComment own;
    own.set_name(role.name);
    own.set_srv_id(role.srv_id);
    own.set_vip_lv(role.vip_lv);
    own.set_comment(d.msg());
    EventManager::dispatch(WORSHIP_COMMENT_SUCCESS, own);
}

void KingWorshipController::s14005(const msg::s14005& d) {
    for (msg::WorshipRole& leader : *_worshipInfo.mutable_worship_roles())
        if (leader.head_rid() == d.rid() && leader.head_srv_id() == d.srv_id()) leader.set_manifesto(d.manifesto());
    // _currSelect is a copy and not a reference into the record, so the loop above does not reach
    // it.
    if (isSelected(d.rid(), d.srv_id())) _currSelect->set_manifesto(d.manifesto());
    EventManager::dispatch(WORSHIP_MANIFESTO_UPDATE, d);
}

void KingWorshipController::s14007(const msg::s14007& d) {
    std::map<int, std::vector<BarrageManager::Line>> groups;
    for (const msg::WorshipBarrage& group : d.danmu_list())
        for (const msg::WorshipComment& one : group.comments())
            groups[group.seq()].push_back(
                {.str = ::fill(Language::get("kingWorship", 18), escapeMarkup(one.name()), escapeMarkup(one.comment()))});
    BarrageManager::pushNewBarrage(std::move(groups), UILevel::UI_POP);
}

void KingWorshipController::setBarrageState(bool isShown) { BarrageManager::setBarrageState(isShown); }

const Value& KingWorshipController::conf(std::string_view key) { return GetConfig("worship")["confData"][key]; }
int KingWorshipController::most(Gift gift) { return conf(gift == Flower ? "flowers_times" : "egg_times").toInt(); }
// Counts from the record of the visit, so it is right only as long as s14002 keeps the counts up
// to date. Any gift but Flower is counted as an egg.
int KingWorshipController::left(Gift gift) const {
    return most(gift) - (gift == Flower ? _worshipInfo.flower_cnt() : _worshipInfo.egg_cnt());
}

// --- The leaders

void KingWorshipController::setSelectedData(const msg::WorshipRole& leader) {
    // Stored before the event, since that carries no leader and listeners have to read
    // _currSelect.
    _currSelect = leader;
    EventManager::dispatch(WORSHIP_HAVE_SELECTED);
}

bool KingWorshipController::isSelected(int64_t rid, const std::string& srvId) const {
    return _currSelect && _currSelect->head_rid() == rid && _currSelect->head_srv_id() == srvId;
}

bool KingWorshipController::isMe() const {
    return _currSelect && RoleController::getInstance().isRole(_currSelect->head_rid(), _currSelect->head_srv_id());
}

Appearances KingWorshipController::looksOf(const msg::WorshipRole& leader) {
    Appearances looks;
    // Other kinds of looks that the leader has are left out.
    for (const msg::Show& look : leader.animates())
        if (std::ranges::count(std::array{Look::Wing, Look::Weapon, Look::Cloth, Look::OffHand}, look.key()))
            looks.push_back({look.key(), look.val()});
    return looks;
}

std::string KingWorshipController::serverName(const std::string& srvId) {
    const std::string name = GM::getSrvName(srvId);
    // A server without a known name is called by the last part of its id: "a_12" becomes "S12".
    return name.empty() ? fill("S%s", splitText(srvId, '_').back()) : name;
}

// --- Requests

void KingWorshipController::c14001() { Neter::send<msg::c14001>(); }
void KingWorshipController::c14002(Gift gift, int64_t rid, const std::string& srvId) {
    Neter::send<msg::c14002>([&](auto& r) { r.set_type(gift), r.set_rid(rid), r.set_srv_id(srvId); });
}
void KingWorshipController::c14003(int64_t rid, const std::string& srvId, const std::string& text) {
    Neter::send<msg::c14003>([&](auto& r) { r.set_msg(text), r.set_rid(rid), r.set_srv_id(srvId); });
}
void KingWorshipController::c14004() { Neter::send<msg::c14004>(); }
void KingWorshipController::c14006(int64_t rid, const std::string& srvId, int index, int num) {
    Neter::send<msg::c14006>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId), r.set_index(index), r.set_num(num); });
}

CONTROLLER(KingWorshipController)
