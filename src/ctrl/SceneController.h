// Follows the server's scene messages, and knows who may attack whom.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "core/figure/Role.h"
#include "core/system/Session.h"
#include "scene.pb.h"

// Only pointers and references to these two appear below, so the declarations are enough and users
// of this header don't depend on the full types.
class MainScene;
class Player;

class SceneController final : public Ctrl<SceneController> {
public:
    SceneController();
    void init(MainScene& scene);

    int sceneMode = 0, sceneBid = 0;                         // GameConfig::SceneMode and map id; 0 before the first scene
    int scenePlayerCount = 15;                               // other players are no longer added from this many on
    static constexpr int scenePlayerCountMax = 30;
    // A player is known by rid and srv_id together, as in RoleController::isRole; neither is
    // enough alone.
    struct Attacker { bool isCounterAtk = false; int64_t rid = 0; std::string srv_id, name; int career = 0, career_sub = 0; int64_t time = 0; };
    std::deque<Attacker> counterAtkList;                     // the newest first

    void c10302();
    void c10306(Cell cell);
    void c10320(int64_t id, int type, const Role::Collect* collect = nullptr);
    void c10321(int64_t id, int type, std::function<void()> success);
    void c10326(int64_t id, int64_t itemId);
    void c10327(Cell cell, int moveMs);
    void c10329(Cell cell, int mapBid, bool isFree = false);
    void c10345(int64_t id);
    void c10351(const std::vector<msg::JumpPoint>& path);
    void c10353(int64_t rid, const std::string& srvId);
    void c11105();

    void enterMapHangUp();
    bool isElemAndNpcRequest() const { return elemAndNpcDataBack_; }          // they have arrived
    // TaskLogic::autoGuide takes the result as the map on which the run to an NPC ends.
    int getSceneObjMapId(int objectType, int bid) const;
    bool isOverPlayerLimit() const;
    bool isInNormalScene() const;
    bool isPkModeLock() const;
    bool checkNextSceneIsDownloaded(int mapBid);

    // SkillController::roleUseSkill asks this with tips on before it casts or runs to the target.
    bool canPK(SceneObject* target, bool showTips = false);
    bool isAlly(const Player& player) const;

private:
    void loadScene();
    void resetData();
    void showCannotAttackTips(bool show, int text);
    MainScene* scene_ = nullptr;
    // Holds whole messages, not references, so an entry stays valid after the handler that
    // received it has returned.
    std::vector<msg::s10300> sceneChangeQueue_;
    bool elemAndNpcDataBack_ = false, waitingCollect_ = false, isSendC11105_ = false;
    // A copy, while c10320 takes a pointer that may be null: the value doesn't depend on the
    // caller's object, and empty stands for none.
    std::optional<Role::Collect> collectParam_;
    std::function<void()> collectSuccessCall_;
};
