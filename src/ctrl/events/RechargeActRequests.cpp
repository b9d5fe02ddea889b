// What the client asks of the server about activities.
#include "core/Opening.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"

namespace {

// Most say which activity they mean, in a field that has several names.
template <class Request> void ask(int id) {
    // The field is picked while compiling: the lambda is generic, so a setter that Request lacks
    // makes its requires test false instead of failing the build. A message with none of the first
    // four must have set_type, or this does not compile. One field is filled; a message that needs
    // a second value is sent by hand below.
    Neter::send<Request>([&](auto& r) {
        // The order decides for a message with several of these fields. c14101 has both
        // activity_type and type: ask would put its number into activity_type and leave type
        // unset, so it cannot go through here.
        if constexpr (requires { r.set_activity_type(id); }) r.set_activity_type(id);
        else if constexpr (requires { r.set_activity_id(id); }) r.set_activity_id(id);
        else if constexpr (requires { r.set_act_type(id); }) r.set_act_type(id);
        else if constexpr (requires { r.set_class_(id); }) r.set_class_(id);
        else r.set_type(id);
    });
}

}  // namespace

void RechargeActController::c12509(int type) { ask<msg::c12509>(type); }
void RechargeActController::c12518() { Neter::send<msg::c12518>(); }
void RechargeActController::c12515(int type, int val) {
    Neter::send<msg::c12515>([&](auto& r) { r.set_type(type), r.set_val(val); });
}
void RechargeActController::c12585(int id) { ask<msg::c12585>(id); }
void RechargeActController::c12586(int id) { ask<msg::c12586>(id); }
void RechargeActController::c12587(int gold, int type) {
    Neter::send<msg::c12587>([&](auto& r) { r.set_gold(gold), r.set_type(type); });
}
void RechargeActController::c12588(int id) { ask<msg::c12588>(id); }

// RedPackets sends c13625, c13626 and c13627 too and handles s13625, s13626 and s13627 without
// asking which controller sent the request.
void RechargeActController::c13625() { Neter::send<msg::c13625>(); }
// The id stays 64 bits wide all the way; passing it through an int would cut off the upper half.
void RechargeActController::c13626(int64_t redId) {
    Neter::send<msg::c13626>([&](auto& r) { r.set_red_id(redId); });
}
void RechargeActController::c13627() { Neter::send<msg::c13627>(); }

void RechargeActController::c13655() { Neter::send<msg::c13655>(); }
void RechargeActController::c13656(int type, int arg) {
    Neter::send<msg::c13656>([&](auto& r) { r.set_type(type), r.set_arg(arg); });
}

void RechargeActController::c13660(int id) { ask<msg::c13660>(id); }
// The caller fills the whole message, since nothing is set or checked here before it is sent.
void RechargeActController::c13661(const msg::c13661& request) { Neter::send(request); }

void RechargeActController::c13671(int id) { ask<msg::c13671>(id); }
void RechargeActController::c13672(int id) { ask<msg::c13672>(id); }
void RechargeActController::c13682(int id) { ask<msg::c13682>(id); }
// Activity first, gold second. Both are plain ints, so the compiler does not notice swapped
// arguments.
void RechargeActController::c13683(int id, int gold) {
    Neter::send<msg::c13683>([&](auto& r) { r.set_activity_type(id), r.set_gold(gold); });
}
// dailyTotalRank and dailyConsumeRank both use this request, so the id is what tells them apart.
void RechargeActController::c13690(int id) { ask<msg::c13690>(id); }

void RechargeActController::c12513(int id) { ask<msg::c12513>(id); }
// RechargeGift speaks c12512 and c12514 too and drops answers whose activity_type is not its own,
// so the right id matters.
void RechargeActController::c12512(int id) { ask<msg::c12512>(id); }
void RechargeActController::c12511(int id) { ask<msg::c12511>(id); }
void RechargeActController::c12514(int id) { ask<msg::c12514>(id); }

void RechargeActController::c13675(int id) { ask<msg::c13675>(id); }
void RechargeActController::c13677(int id, int point) {
    Neter::send<msg::c13677>([&](auto& r) { r.set_activity_type(id), r.set_point(point); });
}
void RechargeActController::c13680(int id) { ask<msg::c13680>(id); }

void RechargeActController::c10572(int id) { ask<msg::c10572>(id); }
// Here the offer comes first and goes into id, while the activity goes into type: c10573(7, 40)
// sends id 7 and type 40. c13677 and c13683 take the activity first, and as all are ints a swap
// would compile.
void RechargeActController::c10573(int offer, int id) {
    Neter::send<msg::c10573>([&](auto& r) { r.set_id(offer), r.set_type(id); });
}

void RechargeActController::c13636() { Neter::send<msg::c13636>(); }
void RechargeActController::c13637() { Neter::send<msg::c13637>(); }
void RechargeActController::c13638() { Neter::send<msg::c13638>(); }
// The text goes out as it was given, an empty one too.
void RechargeActController::c13639(const std::string& answer) {
    Neter::send<msg::c13639>([&](auto& r) { r.set_msg(answer); });
}
void RechargeActController::c13640() { Neter::send<msg::c13640>(); }
void RechargeActController::c13641() { Neter::send<msg::c13641>(); }
void RechargeActController::c13652() { Neter::send<msg::c13652>(); }

void RechargeActController::c14100() { Neter::send<msg::c14100>(); }
void RechargeActController::c14101(int type) {
    Neter::send<msg::c14101>([&](auto& r) { r.set_activity_type(GameConfig::ActivityIconId::actPrayDraw), r.set_type(type); });
}
void RechargeActController::c14102() { ask<msg::c14102>(GameConfig::ActivityIconId::actPrayDraw); }
void RechargeActController::c14103(int exchangeId, int num) {
    Neter::send<msg::c14103>([&](auto& r) { r.set_exchange_id(exchangeId), r.set_num(num); });
}

void RechargeActController::c14140() { Neter::send<msg::c14140>(); }
// Assign replaces the whole repeated field with a copy of ids, in their order and with duplicates.
// An empty vector sends an empty list.
void RechargeActController::c14141(const std::vector<int>& ids) {
    Neter::send<msg::c14141>([&](auto& r) { r.mutable_id_list()->Assign(ids.begin(), ids.end()); });
}
void RechargeActController::c14142(int type) { ask<msg::c14142>(type); }
void RechargeActController::c14143() { Neter::send<msg::c14143>(); }
void RechargeActController::c14145(int count) {
    // Noted before the send, so the entry exists by the time an answer can arrive. Each call adds
    // one, equal counts too: claims of 5, 10 and 5 add three entries, in that order.
    eggClaims_.push_back(count);
    Neter::send<msg::c14145>([&](auto& r) { r.set_cnt(count); });
}

void RechargeActController::c13075() { Neter::send<msg::c13075>(); }
void RechargeActController::c13076() { Neter::send<msg::c13076>(); }
void RechargeActController::c14155() { Neter::send<msg::c14155>(); }
void RechargeActController::c14156(int type, int goal) {
    Neter::send<msg::c14156>([&](auto& r) { r.set_type(type), r.set_cnt(goal); });
}

// The last argument is for the request: c12509 and c12586 take an int and get 0, c12518 takes
// none. In s12586 a class of 0 means the total since the server's opening. Further down, one
// request may serve two activities, as c13690 does, and one activity may have two requests, as
// dailyLanternRiddle has c13636 and c13640.
OPENING(RechargeActController, c12509, 0)
OPENING(RechargeActController, c12518)
OPENING(RechargeActController, c12586, 0)
OPENING(RechargeActController, c13695)

ACTIVITY(ActivityIconId::dailyRechargeTotal, RechargeActController, c12586)
ACTIVITY(ActivityIconId::dailyRechargeOnce, RechargeActController, c12585)
ACTIVITY(ActivityIconId::dailyConsumeTotal, RechargeActController, c12588)
ACTIVITY(ActivityIconId::dailySeven, RechargeActController, c12553)
ACTIVITY(ActivityIconId::dailyTree, RechargeActController, c13655)
ACTIVITY(ActivityIconId::festivalBoss, RechargeActController, c13660)
ACTIVITY(ActivityIconId::luckyTreasure, RechargeActController, c13671)
ACTIVITY(ActivityIconId::fireWork, RechargeActController, c12513)
ACTIVITY(ActivityIconId::rechargeReward, RechargeActController, c12512)
ACTIVITY(ActivityIconId::doubleExp, RechargeActController, c12511)
ACTIVITY(ActivityIconId::allHappy, RechargeActController, c13675)
ACTIVITY(ActivityIconId::favourableBuy, RechargeActController, c13680)
ACTIVITY(ActivityIconId::shopLimit, RechargeActController, c13682)
ACTIVITY(ActivityIconId::dailyTotalRank, RechargeActController, c13690)
ACTIVITY(ActivityIconId::dailyConsumeRank, RechargeActController, c13690)
ACTIVITY(ActivityIconId::dailyRedPack, RechargeActController, c13627)
ACTIVITY(ActivityIconId::dailycloudShop, RechargeActController, c13695)
ACTIVITY(ActivityIconId::dailyExchange, RechargeActController, c10572)
ACTIVITY(ActivityIconId::dailyLanternRiddle, RechargeActController, c13636)
ACTIVITY(ActivityIconId::dailyLanternRiddle, RechargeActController, c13640)
ACTIVITY(ActivityIconId::dailyDungDouble, RechargeActController, c13652)
ACTIVITY(ActivityIconId::actPrayDraw, RechargeActController, c14102)
ACTIVITY(ActivityIconId::smashEgg, RechargeActController, c14140)
ACTIVITY(ActivityIconId::onlyYou, RechargeActController, c13075)
ACTIVITY(ActivityIconId::dailyMarry, RechargeActController, c13076)
ACTIVITY(ActivityIconId::dailyDonate, RechargeActController, c14155)
