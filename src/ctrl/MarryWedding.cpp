// Weddings: booking one, visiting one, and what is done there.
#include "core/config/MarryConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/system/GlobalManager.h"
#include "ctrl/MarryController.h"

// Registers the way out of the wedding scene and the handlers for weddings. Leaving a scene of the
// mode marry goes through c13010.
void MarryController::followWeddings() {
    SceneExit::define(*this, GameConfig::SceneMode::marry, [this] { c13010(); });
    on([this](const msg::s13030& d) {
        // Kept whole, as isOpenMarryEnter and marryOpenTime read its times later; stored before
        // the event so that listeners asking them get the new answer.
        wedding = d;
        EventManager::dispatch(EVENT_MARRY_ICON_UPDATE);
    });
    on([this](const msg::s13033& d) {
        scene = d;
        // The event carries just the end time; the rest is to be read from scene.
        EventManager::dispatch(EVENT_MARRY_SCENE_ENTER, SceneTimes{.end = d.end_time()});
    });
    // The body is shared by all replies that have a msg() text. Each still needs a lambda of its
    // own, because the parameter's type tells on() which message it handles. They capture tell by
    // value, since they outlive this function.
    const auto tell = [](const auto& d) { Message::showMsg(d.msg()); };
    on([tell](const msg::s13010& d) { tell(d); });
    on([tell](const msg::s13021& d) { tell(d); });
    on([tell](const msg::s13022& d) { tell(d); });
    on([tell](const msg::s13023& d) { tell(d); });
    on([tell](const msg::s13032& d) { tell(d); });
    on([tell](const msg::s13034& d) { tell(d); });
    on([tell](const msg::s13036& d) { tell(d); });
    on([tell](const msg::s13038& d) { tell(d); });
}

// The end itself is excluded. Before the server has told of a wedding, end() is 0 and the answer
// is false. The begin is not looked at: entry counts as open before it too.
bool MarryController::isOpenMarryEnter() const { return GM::getCurServerTime() < wedding.end(); }
// Seconds left until the begin, never negative: for a begin at 1000 it gives 60 at 940 and 0 at
// 1010.
double MarryController::marryOpenTime() const { return std::max<double>(static_cast<double>(wedding.begin()) - GM::getCurServerTime(), 0); }
bool MarryController::isMarryCanMove() const { return true; }
bool MarryController::isTheBrideing(int64_t, const std::string&) const { return false; }

void MarryController::c13020() { Neter::send<msg::c13020>(); }
void MarryController::c13021(int64_t begin) { Neter::send<msg::c13021>([&](auto& r) { r.set_begin(begin); }); }
void MarryController::c13022(int64_t rid, const std::string& srvId) { Neter::send<msg::c13022>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); }); }
void MarryController::c13023(int itemBid) { Neter::send<msg::c13023>([&](auto& r) { r.set_item_bid(itemBid); }); }
void MarryController::c13032() { Neter::send<msg::c13032>(); }
// Also sent by the scene exit defined in followWeddings.
void MarryController::c13010() { Neter::send<msg::c13010>(); }
void MarryController::c13034() { Neter::send<msg::c13034>(); }
void MarryController::c13036(int gold) { Neter::send<msg::c13036>([&](auto& r) { r.set_gold(gold); }); }
void MarryController::c13038(int64_t id) { Neter::send<msg::c13038>([&](auto& r) { r.set_id(id); }); }
