// The own role on the map: steered by taps and by the joystick, reported to the server, followed by the camera.
#pragma once

#include "core/figure/Player.h"
#include "core/scene/Services.h"

class Role final : public Player {
public:
    Role();
    bool isRole() const override { return true; }
    void init(Cell born);  // from the role's records

    // --- Moving
    struct Target {
        Cell pos;
        float range = 0;
        std::function<void()> endCallBack = {};
    };
    void targetMove(const Target& target);
    void rocketMove(const Cell* end);  // towards the end of the joystick's line; nothing: it was let go
    void rocketMoveEndCall();
    void stopFindWay(std::function<void()> callback = {});
    void moveToBornPos();
    bool upDownMount(Vec2 begin, Vec2 end);  // true: the swipe was a mount gesture
    void set306Pos(Cell cell);  // the server knows it already
    void send306Pos();
    void send306State(bool reports);
    void setMoveEndCallBack(std::function<void()> call);  // once, when the move that runs has ended
    void setLastMovePos(const Cell* cell);  // the move that waits for the end of an attack
    const Cell* getLastMovePos() const;
    bool isCanMove(int* status = nullptr) const;  // false: the buff status that forbids it
    bool isTaunt() const { return getBuffStatus(GameConfig::BuffStatus::FBuffStatusTaunt) != 0; }
    void stopUpdateMap(bool force = false);

    void moveToPos(Cell target) override;
    void placeAt(Cell cell) override;
    void updateMove(double elapsed) override;
    void stand() override;
    void moveEndCall() override;
    void update(double elapsed) override;
    void hurt() override;
    void refreshStatus() override;
    void updateShow(const Appearances& changes) override;
    std::unique_ptr<Node> removeFromScene();  // alive, for the next map
    void dispose() override;

    // --- Things around it
    struct Collect {
        int64_t id = 0;
        int time = 0;
        std::string content = {};
        bool callServer = false;
        int bid = 0;
        std::function<void()> done = {};
    };
    void startCollect(const Collect& collect);
    void showCollect(const Collect& collect);
    void stopCollect();
    bool isCollect() const;
    bool hasCollectBar() const;  // it has begun, and runs
    bool pickUpDrop(SceneObject& drop);
    void resetPickID();
    void moveToElement(SceneObject* object = nullptr);  // nothing: the selection

    // --- Fight
    bool followAttack(SceneObject& target, const SkillService::Skill& skill, float range = 0);  // false: it can't get there
    void startFollow() override;
    void stopFollow() override;
    void checkFollowAttack();
    bool pushSkillToQueue(int skillId);
    void setNextAttackSkill(int skillId);
    void clearSkillQueue() override;
    void attackClose() override;
    bool isCanUseSkill(int* status = nullptr) const;
    void death() override;
    void relive(int64_t hp = 0, int64_t hpMax = 0) override;
    void checkFubenHangUp();

    void startMoveSound() override;
    void stopMoveSound() override;
    void updateSprite(int64_t fairy) override;
    void setFighting(bool fighting) override;
    bool safeState = false;  // it stands in a safe area

protected:
    void showHP() override;
    void hopEnded() override;

private:
    // What the role's own files share: RoleState.h.
    struct State;
    std::shared_ptr<State> state_;

    // Moving
    std::optional<Cell> checkedTarget(const Target& wish);  // where a move may go; nothing: it is refused
    bool isUnderWay() const { return isMoving() || isJumping(); }
    bool steerOn();  // as the joystick points; false: nobody holds it
    void startUpdateMap();
    void followCamera();
    void showCell();
    void checkFightState();
    // Jump routes
    void planRoute(Cell target);
    void runRoute();
    void jumpRoute();
    bool rocketJump();
    // Things around it
    void deleCollectPro();
    void collected(const Collect& collect);
    void pickUpElement();
    void pickUpDrops();
    void checkPassageway(bool steered);
    void pass(int64_t portal, int mapBid);
    // Fight
    void planFollow();
    void useNextSkill();
};

Role* GetRole();  // nothing before the first scene
