/*
 * Holds what the server tells of the role's marriage and keeps a red flag for the tabs of its
 * window. Messages fill the public fields, and their handlers then set the flags concerned.
 * Setting a flag and telling the main screen are separate steps: a flag shows there after the next
 * dispatchRedEvent. Titles depend on the marriage, the heart lock, the babies and the intimacy
 * kept by FriendsController, which is why several handlers judge them anew.
 */
#include "ctrl/social/MarryController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/MarryConfig.h"
#include "core/figure/Player.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/SmallIcons.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/FriendsController.h"
#include "ctrl/story/StoryPlay.h"
#include "ctrl/world/DungController.h"

namespace {

constexpr int kProposed = 11, kAnswer = 246;  // a small icon; a window

bool isOwn(const msg::MarryRole& who) { return RoleController::getInstance().isRole(who.rid(), who.srv_id()); }

}  // namespace

MarryController::MarryController() {
    MarryService::provide();
    WeddingService::provide();
    Hooks::marryRunsLeft.provide(*this, [this] { return dungTimes; });
    Hooks::isActHeartLock.provide(*this, [this] { return isActHeartLock(); });
    on([this](const msg::s13000& d) {
        marriage = d;
        if (isMarry())
            std::erase_if(proposals, [this](const msg::s13002& one) { return !isMarryObj(one.from().rid(), one.from().srv_id()); });
        tellSteps();
        checkMarryTitleRed();
        checkLifeRed();
    });
    on([](const msg::s13001& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s13002& d) {
        std::erase_if(proposals, [&](const msg::s13002& one) { return one.from().rid() == d.from().rid(); });
        proposals.push_back(d);
        tellSteps();
    });
    on([](const msg::s13003& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s13004& d) {
        if (isOwn(d.boy()) || isOwn(d.girl())) {  // both may have asked: that is answered now
            std::erase_if(
                proposals, [&](const msg::s13002& one) { return one.from().rid() == d.boy().rid() || one.from().rid() == d.girl().rid(); });
            tellSteps();
        }
        if (MainUI* main = GetMainUI())
            main->addNode(UIer::create("marry.MarryBanner", Args(d.boy().name(), d.girl().name())), GameConfig::UILevel::TIPS + 1);
    });
    on([](const msg::s13005& d) {
        if (Player* player = EntityManager::getInstance().getPlayerById(d.rid(), d.srv_id())) player->setMarryName(d.obj_name());
    });
    on([this](const msg::s13080& d) {
        titles = d;
        checkMarryTitleRed();
        dispatchRedEvent();
    });
    on([this](const msg::s13081& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1) return;
        // The claimed title is entered here, so that titleState finds it taken and its red dot can
        // go out without asking for the whole list again.
        titles.add_bids(d.bid());
        checkMarryTitleRed();
        dispatchRedEvent();
    });
    on(EVENT_FRIEND_INFO_UPDATE, [this](const FriendInfo& known) {
        if (!isMarryObj(known.rid, known.srv_id)) return;
        checkMarryTitleRed();
        dispatchRedEvent();
    });
    followWeddings();
    followLife();
}

// Stands here because the header only declares StoryPlay, and unique_ptr needs the whole class to
// delete it.
MarryController::~MarryController() = default;

void MarryController::tellSteps() {
    // The tab is red while a proposal waits or a wedding has no time yet: 1 wedding with begin at
    // 0 makes it red, a begin time clears it. The small icon follows the proposals alone.
    setRed(Steps, !proposals.empty() || (marriage.weddings() > 0 && !marriage.wedding().begin()));
    dispatchRedEvent();
    EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kProposed, !proposals.empty(), [] { UIManager::loadUILayer(kAnswer); }});
}

bool MarryController::isMarryObj(int64_t rid, const std::string& srvId) const {
    // An unmarried role has a partner rid of 0; without isMarry a question about rid 0 could match
    // it.
    return isMarry() && marriage.obj().rid() == rid && marriage.obj().srv_id() == srvId;
}

MarryController::TitleState MarryController::titleState(const Value& row) const {
    const int bid = row["bid"].toInt(), baby = row["baby"].toInt();
    const int lock = row["heart_locket_lev"].toInt(), intimacy = row["intimacy"].toInt();
    TitleState state{
        .lock = heartLockLev(), .hasBaby = isActBaby(baby), .isTaken = std::ranges::find(titles.bids(), bid) != titles.bids().end()};
    if (isMarry()) state.intimacy = FriendsController::getInstance().getIntimacy(marriage.obj().rid(), marriage.obj().srv_id());
    // Each part counts up to 1, so excess in one cannot make up for another, and a need of 0
    // counts as met without dividing by it. Lock 5 of 10, intimacy 300 of 200 and a missing baby
    // give 0.5 + 1 + 0, divided by 3: 50 percent. If the row wants no baby, 1.5 is divided by 2:
    // 75.
    const auto part = [](int has, int needs) { return needs > 0 ? std::min(1., static_cast<double>(has) / needs) : 1; };
    const double done = part(state.lock, lock) + part(state.intimacy, intimacy) + (baby && state.hasBaby);
    state.percent = static_cast<int>(100 * done / (baby ? 3 : 2));
    // Tests the needs themselves and not percent, which can be 100 for a title that is already
    // taken.
    state.isDue = isMarry() && !state.isTaken && state.lock >= lock && state.intimacy >= intimacy && (!baby || state.hasBaby);
    return state;
}

void MarryController::checkMarryTitleRed() {
    setRed(Titles, std::ranges::any_of(MarryConfig::getTitles().items(), [this](const Value& row) { return titleState(row).isDue; }));
}

void MarryController::dispatchRedEvent() {
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRedTip, std::ranges::any_of(red_, [](const auto& tab) { return tab.second; })});
}

void MarryController::c13000() { Neter::send<msg::c13000>(); }
void MarryController::c13001(int64_t rid, const std::string& srvId, int grade) {
    Neter::send<msg::c13001>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId), r.set_grade(grade); });
}
void MarryController::c13003(const msg::MarryRole& suitor, bool agrees) {
    Neter::send<msg::c13003>([&](auto& r) { r.set_rid(suitor.rid()), r.set_srv_id(suitor.srv_id()), r.set_is_agree(agrees); });
    // suitor may be part of an entry of proposals, which is erased here, so the lambda holds its
    // own rid and suitor must not be used afterwards.
    std::erase_if(proposals, [rid = suitor.rid()](const msg::s13002& one) { return one.from().rid() == rid; });
    tellSteps();
}
void MarryController::c13080() { Neter::send<msg::c13080>(); }
void MarryController::c13081(int bid) {
    Neter::send<msg::c13081>([&](auto& r) { r.set_bid(bid); });
}

void MarryController::sendMarryRequest() {
    c13000();
    c13080();
    Neter::send<msg::c13050>();
    c13055();
    Neter::send<msg::c13066>();
    Neter::send<msg::c13067>();
    Neter::send<msg::c13074>();
}

CONTROLLER(MarryController)
OPENING(MarryController, sendMarryRequest)
