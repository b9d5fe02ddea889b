// Which controllers and managers are loaded, and when: those that are needed from the login on when the player
// enters a server, the rest with the main scene. A feature puts one line at the end of its .cpp file,
//
//     CONTROLLER(ShopController)
//
// and takes its place in the order below.
#pragma once

#include <algorithm>
#include <functional>
#include <string_view>

class Controller {
public:
    // Reads the configuration again that a patch can change: build settings, texts, branding.
    static void reloadUpdatedRequires();
    static void preloadRequires();
    static void delayLoadRequires();

    static bool define(std::string_view name, std::function<void()> load);

    static constexpr std::string_view kPreload[] = {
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
    static constexpr std::string_view kDelayed[] = {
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
    static constexpr bool isListed(std::string_view name) {
        return std::ranges::find(kPreload, name) != std::end(kPreload) || std::ranges::find(kDelayed, name) != std::end(kDelayed);
    }
};

#define CONTROLLER(Name)                                                                            \
    static_assert(Controller::isListed(#Name), "core/Controller.h lists when " #Name " is loaded"); \
    [[maybe_unused]] static const bool controller##Name = Controller::define(#Name, [] { Name::getInstance(); });
