// What a couple shares: heart lock, love box, dungeon and babies.
#include <algorithm>

#include "core/config/MarryConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/SmallIcons.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/social/MarryController.h"
#include "ctrl/start/ForceUpController.h"

namespace {

// Values of the main screen's small icons. tell raises or drops one, so a server message turns an
// icon on and a later one turns it off.
enum SmallIcons { WantsBox = 5, WantsRun = 6 };
constexpr int kFeature = 14, kWayHeartLock = 21;  // kWayHeartLock: to more power

int misc(const char* key) { return MarryConfig::getMiscCnfByKey(key).toInt(); }
int64_t held(int bid) { return RoleBagController::getInstance().getBagItemNumByBid(bid); }
void tell(int smallIcon, bool isDue) { EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{smallIcon, isDue}); }

}  // namespace

void MarryController::followLife() {
    // The two levels are stored before heartLockChanged runs, because the baby marks compare both
    // partners' lock levels. A message that only updated the own lock would be judged against a
    // stale partner level.
    on([this](const msg::s13050& d) {
        heartLockInfo = d.lock();
        objHeartLockLev = d.obj_lev();
        heartLockChanged();
    });
    on([](const msg::s13051& d) { Message::showMsg(d.msg()); });
    // The answer brings the own lock only, so objHeartLockLev keeps the value of the last s13050.
    on([this](const msg::s13052& d) {
        Message::showMsg(d.msg());
        heartLockInfo = d.lock();
        heartLockChanged();
    });

    // The wish for a box is settled once the partner's box runs, or when there is no marriage, so
    // its icon goes. The own box does not count here; it matters for the red mark, which is worked
    // out from the stored record next.
    on([this](const msg::s13055& d) {
        loveBox = d;
        if (!isMarry() || hasLoveBox(d.obj_end())) tell(WantsBox, false);
        checkLifeRed();
    });
    on([](const msg::s13056& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13057& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13058& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13059&) { tell(WantsBox, true); });

    on([](const msg::s13062& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13063& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13064&) { tell(WantsRun, true); });
    on([](const msg::s13065& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s13066& d) {
        dungTimes = d.times();
        checkLifeRed();
    });
    // With no bought runs left to speak of, the icon that asks for one goes. The red marks are not
    // worked out again, since hasLifeRed looks at dungTimes and not at dungBuyTimes.
    on([this](const msg::s13067& d) {
        dungBuyTimes = d.times();
        if (!dungBuyTimes) tell(WantsRun, false);
    });

    // Shared by s13071 and s13072, which are different types with the same fields, hence the
    // generic parameter. It is copied into both handlers, as they outlive this method. A code of
    // zero changes nothing but still shows the message. Indexing creates the entry for a new baby
    // and keeps the other fields of a known one.
    const auto babyRaised = [this](const auto& d) {
        Message::showMsg(d.msg());
        if (!d.code()) return;
        marryBabys[d.bid()].set_bid(d.bid());
        marryBabys[d.bid()].set_stage(d.stage());
        checkMarryTitleRed();
        checkLifeRed();
    };
    on([babyRaised](const msg::s13071& d) { babyRaised(d); });
    on([babyRaised](const msg::s13072& d) { babyRaised(d); });
    on([this](const msg::s13073& d) {
        Message::showMsg(d.msg());
        // Type 1 shows this baby; another type leaves none shown, which is 0.
        if (d.code()) showBabyBid = d.type() == 1 ? d.bid() : 0;
    });
    on([this](const msg::s13074& d) {
        // The record is the whole list, so babies that it does not name must go first.
        marryBabys.clear();
        for (const msg::Baby& baby : d.babies()) marryBabys[baby.bid()] = baby;
        showBabyBid = d.show_bid();
        checkMarryTitleRed();
        checkLifeRed();
    });

    // Bag and level feed the marks directly: the materials for lock and babies, and marry_lev for
    // the dungeon.
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &MarryController::checkLifeRed);
    on(EVENT_ROLE_LEVEL_UP, &MarryController::checkLifeRed);
    // Box and dungeon runs are asked for again here; the marks follow when s13055 and s13066 come
    // in.
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        c13055();
        Neter::send<msg::c13066>();
    });
}

// The marks are brought up to date before the event, so that its listeners read the new ones.
void MarryController::heartLockChanged() {
    checkMarryTitleRed();
    checkLifeRed();
    EventManager::dispatch(EVENT_MARRY_HEARTLOCK_UPDATE);
}

bool MarryController::hasLoveBox(int64_t end) { return end > GM::getCurServerTime(); }

// Works a mark out from the current state without storing it. For a tab not handled here it
// returns the flag already stored, so checkLifeRed must not rely on it for others.
bool MarryController::hasLifeRed(Tab tab) const {
    constexpr int kLock = 23351;  // the item that activates it
    switch (tab) {
        case HeartLock:
            // Two different items count: before activation the activating one, afterwards the
            // stone for the next level, and that one only while the lock is below its top.
            return !isActHeartLock() ? held(kLock) > 0
                                     : heartLockLev() < MarryConfig::getHeartLockTop() && held(misc("marry_stone_bid")) > 0;
        case Dungeon: return isMarry() && dungTimes > 0 && Hooks::roleLevel() >= misc("marry_lev");
        case Babies:
            // One baby that can be had or raised is enough, and the search ends there.
            return std::ranges::any_of(MarryConfig::getMarryBabyGroupList().items(), [this](const Value& group) {
                return std::ranges::any_of(
                    group["group"].items(), [this](const Value& baby) { return checkBabyRedByBid(baby["bid"].toInt()); });
            });
        // A running box gives a mark until both the first and the daily gift are taken. With the
        // first taken and the daily one open, the mark stays.
        case LoveBox: return hasLoveBox(loveBox.own().end_time()) && !(loveBox.own().is_first_taken() && loveBox.own().is_daily_taken());
        default: return hasRed(tab);
    }
}

void MarryController::checkLifeRed() {
    // All four flags are stored before the single event goes out, so listeners see one consistent
    // set. The line after this reads the HeartLock flag back, so it has to follow the loop.
    for (const Tab tab : {HeartLock, Dungeon, Babies, LoveBox}) setRed(tab, hasLifeRed(tab));
    if (Hooks::isFunctionOpenById(kFeature)) ForceUpController::getInstance().setIdList(kWayHeartLock, hasRed(HeartLock));
    dispatchRedEvent();
}

// An inactive lock counts as level 0, whatever stage and level the record holds.
int MarryController::heartLockLev() const {
    return isActHeartLock() ? MarryConfig::getHeartLockLev(heartLockInfo.stage(), heartLockInfo.lev()) : 0;
}

// Three cases in order. An owned baby needs a further stage to exist and enough crystals for the
// cost in its present stage: at stage 3, row 4 must exist and row 3 gives the price. A baby not
// owned goes by first_active: either by item or lock level, or by the stage of another baby.
bool MarryController::checkBabyRedByBid(int bid) const {
    const Value& row = MarryConfig::getBabyDataByBid(bid);
    if (const auto own = marryBabys.find(bid); own != marryBabys.end())
        return MarryConfig::getBabyStageData(bid, own->second.stage() + 1) &&
            held(misc("marry_love_crystallzation")) >= MarryConfig::getBabyStageData(bid, own->second.stage())["cost_num"].toInt();
    // The lower of the couple's two levels counts. With 12 and 8 against a required 10 the minimum
    // is 8, so the item must be held instead.
    if (row["first_active"].toInt() == 1)
        return held(row["cost"].toInt()) > 0 || std::min(heartLockLev(), objHeartLockLev) >= row["heart_locket_lev"].toInt();
    // The baby named by unlock_bid must be owned already and have reached unlock_stage; an unowned
    // one fails here whatever the stage.
    const auto before = marryBabys.find(row["unlock_bid"].toInt());
    return before != marryBabys.end() && before->second.stage() >= row["unlock_stage"].toInt();
}

void MarryController::c13051() { Neter::send<msg::c13051>(); }
void MarryController::c13052(int num) {
    Neter::send<msg::c13052>([&](auto& r) { r.set_num(num); });
}
void MarryController::c13055() { Neter::send<msg::c13055>(); }
void MarryController::c13056(int type) {
    Neter::send<msg::c13056>([&](auto& r) { r.set_type(type); });
}
void MarryController::c13057() { Neter::send<msg::c13057>(); }
void MarryController::c13058() { Neter::send<msg::c13058>(); }
void MarryController::c13062() { Neter::send<msg::c13062>(); }
void MarryController::c13063() { Neter::send<msg::c13063>(); }
void MarryController::c13065(int type) {
    Neter::send<msg::c13065>([&](auto& r) { r.set_type(type); });
}
void MarryController::c13071(int bid) {
    Neter::send<msg::c13071>([&](auto& r) { r.set_bid(bid); });
}
void MarryController::c13072(int bid) {
    Neter::send<msg::c13072>([&](auto& r) { r.set_bid(bid); });
}
void MarryController::c13073(int bid, int type) {
    Neter::send<msg::c13073>([&](auto& r) { r.set_bid(bid), r.set_type(type); });
}
