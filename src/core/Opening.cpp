/*
 * Keeps a register of calls, each under the text of its place, and plays them back at the stages
 * of entering the game. The register fills while static objects are initialised, through `define`;
 * the calls wait there until a stage method runs them. The lists hold only names, which are looked
 * up in the register, so the order within a list wins over the order of definition. What is
 * defined but stands in none of the lists for a stage goes out after the listed requests.
 */
#include "core/Opening.h"

namespace {

// All other controllers are there by then, and need no start.
constexpr std::string_view kStarts[] = {
    "RoleController.init",
    "SceneController.init",
    "NewFunctionManager.initManager",
    "NewTipsManager.init",
    "SpecialNoticeManager.init",
};
// Sent from top to bottom: `RoleBagController.c10511` goes first. A name has to match the text
// that OPENING builds to the letter. One without a definition is passed over silently, and a
// definition spelt differently counts as one of the others and goes out at the end.
constexpr std::string_view kRequests[] = {
    "RoleBagController.c10511",
    "DecorationController.c13950",
    "RoleController.c11341",
    "RoleController.c10246",
    "VipController.c10945",
    "WelfareController.c12583",
    "TeamController.c11211",
    "SkillController.c10430",
    "SkillController.c10460",
    "TaskController.initTaskData",
    "ChapterController.c10654",
    "ChapterController.c10657",
    "TransferController.c10659",
    "TransferController.c10663",
    "TransferController.c10665",
    "RechargeController.c12543",
    "GameGuideController.c10900",
    "DeleteTestController.c14136",
    "DeleteTestController.c14137",
    "DeleteTestController.c14151",
    "RuneController.c12325",
    "TitleController.c12801",
    "RechargeController.c13610",
    "RechargeController.c13613",
    "RechargeActController.c12509",
    "RechargeActController.c12518",
    "StoryController.c10908",
    "OpenServerController.c12584",
    "ChatController.c10344",
    "RideController.c12601",
    "RoleController.c10241",
    "RechargeActController.c12586",
    "WelfareController.c12500",
    "WelfareController.c12502",
    "WelfareController.c12526",
    "WelfareController.c10607",
    "SetController.c10916",
    "SetController.c10252",
    "RoleController.c10223",
    "ShopController.c12540",
    "RechargeController.c12542",
    "RechargeController.c12581",
    "RechargeController.c12516",
    "RoleController.c12571",
    "AchieveController.c10995",
    "TitleController.c12804",
    "DungController.getDungTimes",
    "RuneController.c12300",
    "RuneController.c12301",
    "ExchangeController.c10539",
    "RuneController.c12321",
    "BossController.c10906",
    "BossController.c10922",
    "DailyController.c13630",
    "DailyController.c12555",
    "FairyController.c10583",
    "PetController.c10701",
    "FactionBattleController.c11710",
    "FactionController.c11406",
    "KingPalaceController.c13805",
    "KingPalaceController.c13807",
    "RoleBagController.c10547",
    "DungController.c11161",
    "EmailController.c10800",
    "MarketController.c11521",
    "WingController.c13901",
    "AttrMediController.sendRequest",
    "EquipController.c11306",
    "TaskController.c10649",
    "OpenServerController.c12560",
    "RoleController.c11354",
    "OpenServerController.c13650",
    "OpenServerController.c12530",
    "ActivityController.c10910",
    "GodAnimalController.c13911",
    "GodAnimalController.c13913",
    "RoleController.c10250",
    "FactionController.c11441",
    "FactionController.c11482",
    "FactionController.c11451",
    "FactionController.c11418",
    "FactionController.c11489",
    "FactionController.c11448",
    "DungController.c11163",
    "MentalController.c12330",
    "SpiritController.c13940",
    "MarryController.sendMarryRequest",
    "BossController.c10919",
    "EquipController.c11384",
    "OpenServerController.c13666",
    "OpenServerController.c13668",
    "OpenServerController.c13687",
    "RoleBagController.c10522",
    "RoleBagController.c10595",
    "RoleController.c10256",
    "OpenServerController.c12528",
    "OpenServerController.c13607",
    "OpenServerController.c13669",
    "OpenServerController.c13692",
    "OpenServerController.c13653",
    "OpenServerController.c14115",
    "OpenServerController.c14126",
    "OpenServerController.c12589",
    "OpenServerController.c13606",
    "OpenServerController.c14131",
    "OpenServerController.c13695",
    "OpenServerController.c12512",
    "OpenServerController.c12553",
    "TopDuelController.c13125",
    "PeakednessController.c12283",
    "FriendsController.requestFriendList",
    "DanSoulController.c12611",
    "FactionBattleSrvController.c11750",
    "FactionBattleSrvController.c11751",
    "FactionBattleSrvController.c11759",
    "FactionBattleSrvController.c11760",
    "TopDuelController.c12220",
    "TopDuelController.c12226",
    "TopDuelController.c12219",
    "MergeServerController.c14162",
    "MergeServerController.c14161",
    "DragonVeinController.c12616",
    "DungController.c11167",
    "SetController.c10920",
};
// Only `requestForRole` runs these. They are named here so that `runOthers` leaves them out;
// without that they would go out before the role's records are there.
constexpr std::string_view kForRole[] = {"FactionController.initData", "FactionBattleController.c11718"};
// After a lost connection all this is asked for again, as answers and news may have got lost with it. But not what greets the player
// or never changes, nor what comes by itself with each connection.
constexpr std::string_view kOnce[] = {
    "WelfareController.c12583",
    "TeamController.c11211",
    "TaskController.initTaskData",
    "RechargeController.c12543",
    "GameGuideController.c10900",
    "DeleteTestController.c14136",
    "StoryController.c10908",
    "OpenServerController.c12584",
    "ChatController.c10344",
    "SetController.c10916",
    "SetController.c10252",
    "TitleController.c12804",
    "FactionController.c11406",
    "KingPalaceController.c13805",
    "RoleBagController.c10547",
    "EmailController.c10800",
    "TaskController.c10649",
    "FactionController.c11482",
    "FactionController.c11451",
    "FactionController.c11489",
    "RoleBagController.c10522",
    "FriendsController.requestFriendList",
    "FactionBattleSrvController.c11759",
    "MergeServerController.c14162",
    "MergeServerController.c14161",
    "SetController.c10920",
};
// And what the opening leaves to others.
constexpr std::string_view kReconnect[] = {
    "EquipController.c11383",
    "WorldServerController.c12260",
    "WorldServerController.c12265",
    "WorldServerController.c12266",
    "WorldServerController.c12270",
    "OpenServerController.checkAssistance",
    "MergeServerController.c13695",
};

// A static inside a function is built on first use, so a definition from another .cpp file finds
// the map ready whichever file is initialised first. A multimap keeps equal keys in the order they
// were added, which lets several lines for one place run in turn. The keys are views and own no
// text.
std::multimap<std::string_view, std::function<void()>>& calls() {
    static std::multimap<std::string_view, std::function<void()>> all;
    return all;
}

// Taken by reference, as an array passed by value would decay to a pointer and lose its length.
bool has(const auto& places, std::string_view place) { return std::ranges::count(places, place) > 0; }

// Runs everything defined for each place, in the order of `places`. A place without definitions
// gives an empty range, and one listed twice runs twice.
void run(const auto& places) {
    for (std::string_view place : places)
        for (auto [call, end] = calls().equal_range(place); call != end; ++call) call->second();
}

// Goes by the map's order, which compares names as text: `c10344` comes before `c9999`. `kOnce` is
// not asked about, so a place named only there would still run here after a reconnection. To be
// left out of that, it must stand in `kRequests` too.
void runOthers() {
    for (const auto& [place, call] : calls())
        if (!has(kStarts, place) && !has(kRequests, place) && !has(kForRole, place) && !has(kReconnect, place)) call();
}

}  // namespace

// The text behind `place` must last as long as the program, as the literals from OPENING do. The
// controller is fetched and the arguments are worked out inside the call, when it runs and not
// here.
bool Opening::define(std::string_view place, std::function<void()> call) {
    calls().emplace(place, std::move(call));
    // Always true: the macro needs a value to initialise its static with, and that is what makes
    // the definition happen.
    return true;
}

void Opening::initControllers() { run(kStarts); }
void Opening::requestServerData() {
    run(kRequests);
    runOthers();
}
void Opening::requestForRole() { run(kForRole); }
// Repeats the requests in their usual order without those in `kOnce`, then adds what the opening
// passes over. Controllers are not started again here, nor are the places in `kForRole` run.
void Opening::reconnectRequest() {
    for (std::string_view place : kRequests)
        if (!has(kOnce, place)) run(std::array{place});
    run(kReconnect);
    runOthers();
}
