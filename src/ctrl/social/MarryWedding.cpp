// Weddings: giving one, visiting one, and the ceremony. It runs by the clock, from the moment at which the server says that it
// began, and so it ends by itself. Two actors play the couple, whose own figures hide meanwhile.
#include "core/config/MarryConfig.h"
#include "core/figure/Player.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/pop/SmallIcons.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/scene/EntityManager.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/MarryController.h"
#include "ctrl/story/StoryPlay.h"
#include "ctrl/world/SceneController.h"
#include "dungeon.pb.h"

using namespace GameConfig;

namespace {

constexpr int kInvitation = 12, kInvited = 46010, kOwn = 46013;  // a small icon; notices
constexpr int kGroom = 127, kBride = 227;  // frame sets, in red
constexpr int kFireworks = 8817, kClosing = 3;  // a frame set; the last kind of step
constexpr int kLooks = 800;  // milliseconds, until all see the couple
enum Act { Place = 1, Walk = 3, Animate = 4, Effect = 21 };  // as a plot names them

// Stages are numbered from 1 and read until a row is missing, so a gap in the numbers would end
// the ceremony there. Rows of 10, 5 and 8 seconds make 23.
double ceremonySeconds() {
    double sum = 0;
    for (int stage = 1; MarryConfig::getFormal(stage); ++stage) sum += MarryConfig::getFormal(stage)["sec"].toDouble();
    return sum;
}

// Where somebody gets to who walks that way: together it is a long way, towards each other a short one.
Cell walked(Cell from, int direction, bool isTogether) {
    // Eight ways, one for each direction number; the remainder wraps 8 back to 0, so the index
    // stays inside the table.
    constexpr Cell kWays[] = {{1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}};
    const Cell way = kWays[static_cast<size_t>(direction) % std::size(kWays)];
    // Together, both axes count and the step is doubled. Otherwise the row stays and one cell is
    // gone sideways. From (10, 20) in direction 1 that gives (12, 18) together and (11, 20)
    // towards each other.
    return isTogether ? Cell{from.x + 2 * way.x, from.y + 2 * way.y} : Cell{from.x + way.x, from.y};
}

// One entry of a plot: late is the delay in seconds from the start of the play, time how long it
// lasts, and arge the arguments that its kind of action takes.
Value step(double late, Act what, std::vector<Value> arge, double time = 0) {
    return Value::map({{"late_time", late}, {"time", time}, {"action_id", int{what}}, {"arge", Value::list(std::move(arge))}});
}

// As a plot on the map. Who comes in its course sees the rest of it.
Value plotOf(const msg::s13033& scene, double past) {
    // The cell and the direction change as the stages are gone through, so at each stage they tell
    // where the actor stands by then.
    struct Actor {
        const char* key;
        int look;
        std::string name;
        Cell at;
        int direction;
    };
    // A place in the config holds x, y and direction, in this order.
    const auto actor = [](const char* key, int look, const msg::MarryRole& who, const Value& place) {
        return Actor{key, look, who.name(), {place.at(0).toInt(), place.at(1).toInt()}, place.at(2).toInt()};
    };
    Actor couple[] = {actor("boy", kGroom, scene.boy(), MarryConfig::getMiscCnfByKey("marry_formal_boy")),
        actor("girl", kBride, scene.girl(), MarryConfig::getMiscCnfByKey("marry_formal_girl"))};
    std::vector<Value> all;
    // Counts from now, so stages that have begun are negative. With 12 seconds past and stages of
    // 10, 5 and 8, they start at -12, -2 and 3; the first two only move the actors' cells, and the
    // third is the first to be played.
    double at = -past;
    for (int stage = 1; const Value& row = MarryConfig::getFormal(stage); at += row["sec"].toDouble(), ++stage) {
        // Done once, at the first stage still to begin, and before its own actions are applied. So
        // the actors appear where the earlier stages have left them, and stay for the seconds that
        // remain.
        if (at >= 0 && all.empty())
            for (const Actor& one : couple)
                all.push_back(step(0, Place, {one.key, one.look, one.name, one.at.x, one.at.y, one.direction}, ceremonySeconds() - past));
        // Fireworks go four cells from the groom's place, as it is before this stage moves him.
        if (row["type"].toInt() == kClosing && at >= 0)
            all.push_back(step(at, Effect, {"firework", kFireworks, couple[0].at.x, couple[0].at.y + 4, 1, 1}));
        // The first action is the groom's and the second the bride's. Further ones are ignored,
        // and a stage without any leaves both as they are.
        for (size_t i = 0; i < std::min(row["action"].size(), std::size(couple)); ++i) {
            Actor& one = couple[i];
            const Value& action = row["action"].at(i);
            const bool walks = action.at(0).toInt() == ActionType::FStateMove;
            one.direction = action.at(1).toInt();
            // Equal actions, the same kind in the same direction, mean that they walk together.
            // The cell must be updated before past stages are skipped below, or a late guest would
            // see the couple at the starting places.
            if (walks) one.at = walked(one.at, one.direction, row["action"].at(0) == row["action"].at(1));
            if (at < 0) continue;  // it stands there from the beginning
            if (walks) all.push_back(step(at, Walk, {one.key, one.at.x, one.at.y, row["sec"], one.direction}));
            else all.push_back(step(at, Animate, {one.key, one.direction, action.at(0)}));
        }
    }
    return Value::list({Value::map({{"action", Value::list(std::move(all))}})});
}

// The message type is one that the server sends too, but here it is filled locally and handed
// straight to the listeners.
void say(const std::string& words) {
    msg::s11109 line;
    line.set_msg(words);
    EventManager::dispatch(EVENT_DUNG_SHOW_MSG, line);
}

// The middle of where the couple walks.
Vec2 altar() {
    // The mean of the two starting cells, moved by 2 and 4 cells. The division drops the fraction:
    // columns 20 and 25 give 22, and so 24.
    const Value &boy = MarryConfig::getMiscCnfByKey("marry_formal_boy"), &girl = MarryConfig::getMiscCnfByKey("marry_formal_girl");
    return MapPoint::getPixelPoint({(boy.at(0).toInt() + girl.at(0).toInt()) / 2 + 2, (boy.at(1).toInt() + girl.at(1).toInt()) / 2 + 4});
}

}  // namespace

void MarryController::followWeddings() {
    SceneExit::define(*this, SceneMode::marry, [this] { c13010(); });
    // The old timer goes before a new one is set, or a wedding replaced by another would still
    // fire at its old end. A timer is set only while the wedding is open, which also keeps its
    // delay above zero. When it fires, the icon's listeners ask again, and isOpenMarryEnter has
    // turned false by the clock.
    on([this](const msg::s13030& d) {
        wedding = d;
        EventManager::dispatch(EVENT_MARRY_ICON_UPDATE);
        if (!isOpenMarryEnter()) EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kInvitation});
        TimerTool::remove(closing_);
        if (isOpenMarryEnter())
            closing_ = after(static_cast<double>(d.end() - GM::getCurServerTime()), [] { EventManager::dispatch(EVENT_MARRY_ICON_UPDATE); });
    });
    on([this](const msg::s13031& d) {
        EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kInvitation});  // to an earlier one
        // The callback keeps its own copy of the record, since the click comes long after the
        // message. Whether it is the own wedding is judged at the click: it is, if either of the
        // two named is the role's partner. Consent sends c13032, and the answer with code 1 takes
        // the icon away.
        EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE,
            SmallIcon{
                kInvitation, true, [this, d] {
                    const bool isOwn = isMarry() &&
                        (isMarryObj(d.boy().rid(), d.boy().srv_id()) || isMarryObj(d.girl().rid(), d.girl().srv_id()));
                    SysDialogNewBox::show(
                        {.msgId = isOwn ? kOwn : kInvited, .params = {d.boy().name(), d.girl().name()}, .callback = [this] { c13032(); }});
                }});
    });
    on([this](const msg::s13033& d) {
        scene = d;
        attend();
    });
    on([](const msg::s13024& d) {
        const Value& firework = MarryConfig::getFirework(d.item_bid());
        // The player may be out of sight and the item may have no firework; in both cases nothing
        // is played.
        Player* player = EntityManager::getInstance().getPlayerById(d.rid(), d.srv_id());
        if (player && firework)
            player->playFireWorksEffect(firework["effect_id"].toInt(), static_cast<float>(firework["height"].toDouble()));
    });
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        // Must come before the record is cleared, because showCouple finds the two hidden players
        // by the ids in scene. attended_ is cleared as well, so that a later visit to the same
        // wedding is announced again. attend then serves a record that came ahead of its map.
        endCeremony();
        if (change.mode != SceneMode::marry) scene = {}, attended_ = 0;
        attend();
    });
    on([](const msg::s13010& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13021& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13022& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13023& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13032& d) {
        Message::showMsg(d.msg());
        if (d.code() == 1) EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kInvitation});
    });
    on([](const msg::s13034& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13036& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13038& d) { Message::showMsg(d.msg()); });
}

// True from the moment the record is there, also before the wedding begins; marryOpenTime gives
// the wait. An empty record has end 0 and counts as closed.
bool MarryController::isOpenMarryEnter() const { return GM::getCurServerTime() < wedding.end(); }
double MarryController::marryOpenTime() const {
    // Seconds until the beginning, and 0 once it has passed: with begin at 1000 it is 60 at 940
    // and 0 at 1010.
    return static_cast<double>(std::max<int64_t>(wedding.begin() - GM::getCurServerTime(), 0));
}

bool MarryController::isOwnWedding() const {
    const int64_t own = RoleController::getInstance().roleBaseVo.rid;
    return isMarry() && (scene.boy().rid() == own || scene.girl().rid() == own);
}

// Its record may come before its map, and once more when the role has just left.
void MarryController::attend() {
    // Both the map and the record are needed. Whichever comes first stops here, and the other one
    // calls again.
    if (SceneController::getInstance().sceneMode != SceneMode::marry || !scene.end_time()) return;
    // The entry is announced once for each end time. The same record sent again stays silent, and
    // one with a changed end is announced anew.
    if (std::exchange(attended_, scene.end_time()) != scene.end_time())
        EventManager::dispatch(EVENT_MARRY_SCENE_ENTER, SceneTimes{.end = scene.end_time()});
    // A ceremony already playing is left alone, so a repeated record does not start it over.
    if (isCeremony() && !ceremony_) playCeremony();
}

// --- The ceremony

bool MarryController::isCeremony() const {
    constexpr double kEarly = -5;  // the clocks differ a little
    // Both bounds are exclusive: with 23 seconds in all, anything between -5 and 23 counts as
    // running. It goes by the clock and the record alone and does not ask whether ceremony_
    // exists.
    const auto past = static_cast<double>(GM::getCurServerTime() - scene.formal_begin());
    return SceneController::getInstance().sceneMode == SceneMode::marry && past > kEarly && past < ceremonySeconds();
}
bool MarryController::isMarryCanMove() const { return !isCeremony(); }
bool MarryController::isTheBrideing(int64_t rid, const std::string& srvId) const {
    const auto is = [&](const msg::MarryRole& who) { return who.rid() == rid && who.srv_id() == srvId; };
    return isCeremony() && (is(scene.boy()) || is(scene.girl()));
}

void MarryController::playCeremony() {
    // A clock up to five seconds early gives a negative past, which counts as the very beginning.
    const double past = static_cast<double>(std::max<int64_t>(GM::getCurServerTime() - scene.formal_begin(), 0));
    ceremony_ = std::make_unique<StoryPlay>(plotOf(scene, past), [this] { endCeremony(); });
    // The same count as in plotOf, so words and actions keep step. Stages already begun get no
    // words. The delays are registered on ceremony_, which therefore has to exist before this
    // loop.
    double at = -past;
    for (int stage = 1; const Value& row = MarryConfig::getFormal(stage); at += row["sec"].toDouble(), ++stage)
        if (at >= 0) TimerTool::addDelay(*ceremony_, at, [msg = row["msg"].toInt()] { say(GetConfig("msg")[msg]["text"].text()); });
    // The real figures hide while the two actors stand in for them; endCeremony turns this back.
    showCouple(false);
    if (GameMap* map = GetMap()) map->mapMoveTo(altar(), kLooks);
}

void MarryController::endCeremony() {
    // Reached from the end of the play and from each change of scene mode, so it must do nothing
    // when no ceremony is playing.
    if (!ceremony_) return;
    ceremony_.reset();
    say("");
    showCouple(true);
    if (GameMap* map = GetMap()) {  // which looks at the role again
        map->stopMapMove();
        map->isResetToCenter = true;
        map->updateMapPosition();
    }
}

// Hiding applies to whichever of the two is on the map. When showing, a player who counts as
// disappeared for another reason stays hidden.
void MarryController::showCouple(bool isShown) const {
    for (const msg::MarryRole* who : {&scene.boy(), &scene.girl()})
        if (Player* player = EntityManager::getInstance().getPlayerById(who->rid(), who->srv_id());
            player && !(isShown && player->isDisappear()))
            player->setAllVisible(isShown);
}

void MarryController::c13020() { Neter::send<msg::c13020>(); }
void MarryController::c13021(int64_t begin) {
    Neter::send<msg::c13021>([&](auto& r) { r.set_begin(begin); });
}
void MarryController::c13022(int64_t rid, const std::string& srvId) {
    Neter::send<msg::c13022>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}
void MarryController::c13023(int itemBid) {
    Neter::send<msg::c13023>([&](auto& r) { r.set_item_bid(itemBid); });
}
void MarryController::c13032() { Neter::send<msg::c13032>(); }
void MarryController::c13010() { Neter::send<msg::c13010>(); }
void MarryController::c13034() { Neter::send<msg::c13034>(); }
void MarryController::c13036(int gold) {
    Neter::send<msg::c13036>([&](auto& r) { r.set_gold(gold); });
}
void MarryController::c13038(int64_t id) {
    Neter::send<msg::c13038>([&](auto& r) { r.set_id(id); });
}
