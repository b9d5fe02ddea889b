/*
 * Keeps a table from feature names to loaders and runs them in two stages. `define` fills it from
 * the static initialisers that CONTROLLER puts into the feature files; a loader runs only when its
 * stage comes. The first stage reads the configuration and then loads `kPreload`; the second loads
 * `kDelayed` and then what neither list names.
 */
#include "core/Controller.h"

#include "core/patch/Backdoor.h"
#include "core/system/GetConfig.h"
#include "core/system/autoconfig.h"
#include "engine/host/UserDefault.h"

namespace {

// In this order.
constexpr std::string_view kPreload[] = {
    "EntityManager",
    "LoginController",
    "NewFunctionManager",
    "GameGuideController",
    "SceneController",
    "RoleController",
    "TaskController",
    "HangUpController",
    "SetController",
    "TitleController",
    "ShopController",
    "ForceUpController",
    "RechargeController",
    "OpenServerController",
};
// A misspelt name here raises no error: its entry is skipped, and the feature itself then counts
// as not listed and loads at the end.
constexpr std::string_view kDelayed[] = {
    "ChapterController",
    "SkillController",
    "SkillHandler",
    "HurtTextManager",
    "BuffController",
    "RoleBagController",
    "NewTipsManager",
    "SpecialNoticeManager",
    "TaskLogic",
    "NpcPath",
    "RuneController",
    "TeamController",
    "DungController",
    "EmailController",
    "ChatController",
    "ExchangeController",
    "FriendsController",
    "FactionBattleController",
    "ActivityController",
    "WelfareController",
    "RideController",
    "IceFireController",
    "FactionController",
    "RechargeActController",
    "AchieveController",
    "QuestionController",
    "RankController",
    "EquipController",
    "MarketController",
    "BossController",
    "MapController",
    "DailyController",
    "TransferController",
    "FairyController",
    "WingController",
    "VipController",
    "PetController",
    "AttrMediController",
    "ComposeController",
    "HeroTestController",
    "PrisonController",
    "KingPalaceController",
    "ItemController",
    "StoryController",
    "GodAnimalController",
    "TopDuelController",
    "FlowerController",
    "MentalController",
    "MarryController",
    "PeakednessController",
    "KingWorshipController",
    "WorldServerController",
    "ThreePKController",
    "SpiritController",
    "DanSoulController",
    "CrossServerController",
    "FactionBattleSrvController",
    "DeleteTestController",
    "MergeServerController",
    "DragonVeinController",
    "DecorationController",
};

// A static inside the function is made at the first call, so `define` can use it whichever file's
// initialisers run first.
std::map<std::string_view, std::function<void()>>& known() {
    static std::map<std::string_view, std::function<void()>> loaders;
    return loaders;
}

void load(const auto& names) {
    for (std::string_view name : names)
        if (auto found = known().find(name); found != known().end()) found->second();
}

bool isListed(std::string_view name) { return std::ranges::count(kPreload, name) || std::ranges::count(kDelayed, name); }

}  // namespace

// The first loader of a name stays; a second one is dropped and gives false. The key is a view, so
// the name must live as long as the table, as a literal does.
bool Controller::define(std::string_view name, std::function<void()> load) { return known().emplace(name, std::move(load)).second; }

void Controller::reloadUpdatedRequires() {
    autoconfig::load();
    reloadConfig("language/cn");
    Backdoor::loadConfig();
    if (UserDefault::get("PLATSDK") == "OPEN") autoconfig::PLATSDK = true;
}

void Controller::preloadRequires() {
    // First, so that the controllers start with the configuration already read.
    reloadUpdatedRequires();
    load(kPreload);
}

void Controller::delayLoadRequires() {
    load(kDelayed);
    // The map is sorted, hence the order by name. Names from `kPreload` are skipped here too.
    for (const auto& [name, loadIt] : known())
        if (!isListed(name)) loadIt();
}
