// Which controllers and managers are loaded, and when: those that are needed from the login on when the player
// enters a server, the rest with the main scene. A feature puts one line at the end of its .cpp file,
//
//     CONTROLLER(ShopController)
//
// and takes its place in the order below. What nobody has written yet is skipped.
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
        "Neter", "Protoer", "PoolManager", "FrameAnimator", "DrawObject", "SkeletonAnimator", "ShaderManager",
        "EntityManager", "LoginController", "NewFunctionManager", "ResPathManager", "GameGuideController",
        "SceneController", "RoleController", "TaskController", "VirtualBattleController", "HangUpController",
        "SetController", "TitleController", "ShopController", "ForceUpController", "RechargeController",
        "OpenServerController",
    };
    static constexpr std::string_view kDelayed[] = {
        "FireEyeController", "ChapterController", "FightUtil", "SkillController", "SkillHandler", "HurtTextManager",
        "BuffController", "MapPoint", "RoleBagController", "NewTipsManager", "SpecialNoticeManager", "BarrageManager", "TaskLogic", "NpcPath",
        "RuneController", "TeamController", "DungController", "UIManager", "EmailController", "ChatController",
        "ExchangeController", "FriendsController", "FactionBattleController", "ActivityController", "WelfareController",
        "RideController", "IceFireController", "PowerController", "LoginRewardController", "FactionController",
        "RechargeActController", "DailyRechargeController", "AchieveController", "NpcQuestionController",
        "QuestionController", "RankController", "EquipController", "MarketController", "BossController", "MapController",
        "DailyController", "TransferController", "FairyController", "WingController", "VipController", "PetController",
        "AttrMediController", "ComposeController", "HeroTestController", "PrisonController", "KingPalaceController",
        "ItemController", "StoryController", "GodAnimalController", "TopDuelController", "RedpackController",
        "FlowerController", "QuickTipManager", "MentalController", "MarryController", "PeakednessController",
        "KingWorshipController", "WorldServerController", "ThreePKController", "SpiritController", "DanSoulController",
        "CrossServerController", "FactionBattleSrvController", "DeleteTestController", "MergeServerController",
        "DragonVeinController", "DecorationController", "Pathfinding",
    };
    static constexpr bool isListed(std::string_view name) {
        return std::ranges::find(kPreload, name) != std::end(kPreload) || std::ranges::find(kDelayed, name) != std::end(kDelayed);
    }
};

#define CONTROLLER(Name) \
    static_assert(Controller::isListed(#Name), "core/Controller.h lists when " #Name " is loaded"); \
    [[maybe_unused]] static const bool controller##Name = Controller::define(#Name, [] { Name::getInstance(); });
