// What the scene and its figures ask of features that are built on top of them.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/scene/map/MapPoint.h"
#include "core/system/Service.h"

class Node;
class Owner;
class SceneObject;
struct ElemVo;

// Automatic battle.
class AutoBattle : public Service<AutoBattle> {  // by HangUpController
public:
    virtual bool isHangUping() const { return false; }
    virtual bool isCommonAttacking() const = 0;
    virtual int getHangUpStatus() const { return 0; }
    virtual void startHangUp(int) {}
    virtual void stopHangUp(std::string_view) {}
    virtual void pauseHangup() {}
    virtual void resumeHangup() {}
    virtual void recordHangupState() {}  // before the battle ends with a lost connection
    virtual void recoveryHangupState() {}  // what it has interrupted goes on
    virtual void updateHangUpStatus() {}  // the player took over
    virtual void startAttack() = 0;  // on the selection
    virtual void stopAttack() = 0;
    virtual void checkCommonAttackStart(SceneObject& enemy) = 0;
    virtual void autoStarHangUp() {}  // arms the idle timer
    virtual void collectComplete(int) {}
    virtual std::function<void()> collectsOn() { return {}; }  // what goes on with a quest's collecting after a walk; nothing without one
    virtual void monsterInto(SceneObject*) {}
    virtual void checkTaskHangUp() {}
    virtual void checkAutoPickDrop() {}
    virtual void passOver(SceneObject&) {}  // leaves it alone for a while
    virtual bool dungHangUp() const { return false; }
    virtual void setFubenFindPos(const Cell*, int, int64_t) {}  // where, whether a monster is there, and its id
    virtual void fubenFindMonster() {}
    virtual void removeScheduler() {}
};

// Skills and what a fight shows.
class SkillService : public Service<SkillService> {  // by SkillController
public:
    struct Skill {
        int bid;
        int distance;
    };
    virtual bool roleUseSkill(int skillId, bool isNext) = 0;
    virtual void clearComboSkill() {}
    virtual void updateHangUpSkill() {}
    virtual void clearSkillTimer() {}
    virtual void clearSkillBar() {}
    virtual void setSkillPanelState(int) {}  // 1 normal, 2 transformed
    virtual bool takeDeadTarget(int64_t, const std::string&) { return false; }  // its death was reported before it was placed
    virtual void showHpChange(SceneObject&, int, int64_t) {}
    virtual void clearHurtText() {}
};

// Quests, as far as the scene shows them.
class QuestService : public Service<QuestService> {  // by TaskController
public:
    // 1 shown, -1 hidden, 0 no quest speaks of it.
    virtual int displayOfElem(int bid) const = 0;
    virtual int displayOfNpc(int bid) const = 0;
    virtual int markOfNpc(int) const { return 0; }  // frame set of the mark over its head; 0: none
    virtual void setTaskArrowVisible(bool visible) = 0;
    virtual void clearSelectTask() = 0;
    virtual void removeCheckAttackTimer() = 0;
    virtual void reload() = 0;  // after a reconnection
    // Leads the role, on its feet, to what an accepted quest needs next: of several monsters to that one.
    virtual void autoGuide(int /*taskBid*/, int /*targetBid*/ = 0) {}
};

// The own role's team.
class TeamService : public Service<TeamService> {  // by TeamController
public:
    virtual bool isTeammate(int64_t rid, const std::string& srvId) const = 0;
    virtual bool isTeamCreated() const { return false; }
    virtual bool isTeamLeader() const { return false; }
    virtual void leaveTeamLocally() {}
    // Asks the server which team a player is in; 0: none.
    virtual void askTeam(const Owner&, int64_t, const std::string&, std::function<void(int64_t teamId)>) {}
};

// The own role's marriage, and the weddings of others.
class MarryService : public Service<MarryService> {  // by MarryController
public:
    virtual bool isMarryObj(int64_t rid, const std::string& srvId) const = 0;
    virtual bool isMarryCanMove() const = 0;
    virtual bool isTheBrideing(int64_t rid, const std::string& srvId) const = 0;
};

// The dungeon that the role is in.
class DungeonService : public Service<DungeonService> {  // by DungController
public:
    // Where automatic battle goes in this dungeon.
    enum AutoMode { Anywhere = 0, BackToBorn = 1, Chase = 2, ToPlace = 3 };
    struct AutoRule {
        int mode = Anywhere;
        Cell place;
        int radius = 0;
    };
    virtual AutoRule autoRule() const { return {}; }
    virtual bool autoCollect() const { return false; }  // things, once no monster is left

    virtual bool isInDungeon() const = 0;
    virtual int getCurDungeonType() const = 0;
    virtual int getCurDungeonBid() const { return 0; }
    virtual int reliveCd() const = 0;
    virtual bool enterAuto() const = 0;
    virtual void c11100(int /*dungeonBid*/, int /*npcBid*/) {}  // enters one
};

// Guild wars, as far as they limit moves and mark players: those of one server, and those between servers.
class CampService : public Service<CampService> {  // by FactionBattleController
public:
    virtual Cell moveLimit(Cell cell) const = 0;
    virtual int curFlagSeq() const = 0;
    virtual void checkFactionProtect(SceneObject&) {}  // marks a new monster
    virtual int getReliveCountdown() const { return 0; }  // seconds until the own role may fight again
};
class CampSrvService : public Service<CampSrvService> {  // by FactionBattleSrvController
public:
    virtual Cell moveLimit(Cell cell) const = 0;
    virtual bool isOwnElem(SceneObject& elem) const = 0;
    virtual void setElemId(ElemVo&) {}  // gives a new element the look of its side
};

// The peak contest.
class PeakService : public Service<PeakService> {  // by PeakednessController
public:
    virtual bool isCrossServer() const = 0;
};

// What may be picked up without being asked for. Without it: everything.
class PickUpRules : public Service<PickUpRules> {  // by SetController
public:
    virtual bool isAutoPick(const SceneObject& drop) const = 0;
};

// The quick tips at the lower right of the main screen.
class NewTips : public Service<NewTips> {  // by NewTipsManager
public:
    virtual void addBagFullTips() = 0;
};

// The window of the world's maps.
class WorldMap : public Service<WorldMap> {  // by MapController
public:
    // Shows a map that has just opened, once; `closed` comes when the player has seen it. False: it is not new.
    virtual bool showNewMap(int mapId, std::function<void()> closed) = 0;
};

// Mounting and dismounting.
class RideService : public Service<RideService> {  // by RideController
public:
    virtual void c12602() = 0;
    virtual void c12603() = 0;
};

// Guides and stories that wait for something to happen: a GameConfig::GuideTriggerType or StroyCheckType with its value. Some
// have two, such as the cell of an Area.
class GuideService : public Service<GuideService> {  // by GameGuideController
public:
    virtual void checkGuideTrigger(int kind, int value, int second = 0) = 0;
};
class StoryService : public Service<StoryService> {  // by StoryController
public:
    virtual void checkStory(int kind, int value, int second = 0) = 0;
};

// The main screen: the joystick, and what the scene shows on it.
class MainHud : public Service<MainHud> {  // by MainScreen
public:
    virtual bool isRocketMove() const = 0;  // the joystick is held
    virtual int getRocketDir() const = 0;  // -1: none
    virtual const Cell* getRocketEndPos() const = 0;  // the cell it aims at; nothing while it is free
    virtual void rocketMove(int dir, bool change = false) = 0;  // `change`: aims anew though the direction is the same
    virtual void setMapName(std::string_view name) = 0;
    virtual void setMapPos(std::string_view position) = 0;
    virtual void showMapTitle(int mapId) = 0;
    virtual void setSelectTarget(SceneObject* target) = 0;
    virtual void updateCounterAtkHead() = 0;  // the scene's list of attackers has changed
    virtual bool isEffectShown(int kind) const = 0;  // what EVENT_MAINUI_EFFECT_MANAGE has told last of a GameConfig::MainUiEffectOrder
};

// Talks with NPCs.
class NpcTalk : public Service<NpcTalk> {  // by NpcPath
public:
    virtual void showNpcLayer(int64_t npcId, int npcBid) = 0;  // or the NPC's function window
    virtual void createNpcTalk(int64_t /*npcId*/, int /*npcBid*/, int /*taskBid*/) {}  // about a quest, or without one its greeting
};
