// Fights for the player, step by step:
//
//   automatic battle   picks up drops, chooses targets and casts; for a quest it slays or collects only what that needs.
//                      It waits while the player steers, and passes over for a while what it cannot reach.
//   automatic attack   goes on with the attack on the target that the player has chosen.
//
//     HangUpController::getInstance().startHangUp(HangUpType::TaskMonster, HangUpController::Task{30001, 5, 10008});
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "core/scene/Services.h"
#include "core/system/Session.h"

class BaseObject;
class Drop;
class Elem;
class Monster;

class HangUpController final : public Ctrl<HangUpController>, public AutoBattle {
public:
    HangUpController();

    // --- Automatic battle. EVENT_HANGUP_STATE_UPDATE tells of its status.
    // Of a quest: the monster or element, how many more, and the quest.
    struct Task {
        int bid = 0, num = 0, taskBid = 0;
    };
    void startHangUp(int type) override { startHangUp(type, {}); }
    void startHangUp(int type, const std::optional<Task>& task);  // type: a GameConfig::HangUpType, 0 for any target
    void stopHangUp(std::string_view cause) override;
    void changeHangUp();  // the player's button
    void pauseHangup() override;
    void resumeHangup() override;
    void updateHangUpStatus() override;
    bool isHangUping() const override { return isHangUp_; }
    bool isPausing() const { return static_cast<bool>(pause_); }
    int getHangUpStatus() const override { return status_; }
    void autoStarHangUp() override;
    void recordHangupState() override;
    void recoveryHangupState() override;
    void checkAutoPickDrop() override;
    void passOver(SceneObject& figure) override;

    // --- Quests
    void processTaskUpdate(int taskBid, int status);  // an accepted quest has changed
    void checkTaskHangUp() override;
    void collectComplete(int bid) override;
    std::function<void()> collectsOn() override;

    bool castCommonUse();  // stands, and strikes if a skill is ready

    // --- Automatic attack
    void startAttack() override;
    void stopAttack() override { isAttack_ = false; }
    bool isCommonAttacking() const override { return isAttack_; }
    void checkCommonAttackStart(SceneObject& enemy) override;
    void setNextSkill(int bid) { nextSkill_ = bid; }  // for the next stroke, in place of the common attack

    // --- A monster out of sight, as the server has told
    void setFubenFindPos(const Cell* place, int hasMonster, int64_t monsterId) override;
    void fubenFindMonster() override;
    void removeScheduler() override { TimerTool::remove(tick_); }

private:
    void createTick();
    void update();
    void setStatus(int status);
    bool canAttackHangUp() const;  // the role may act

    // What holds the battle up for too long is passed over for a while. A stroke, or a thing that is being collected, is progress.
    bool holdsUp(SceneObject& figure);
    bool isPassedOver(const SceneObject& figure) const;

    Drop* nextDrop() const;
    bool rolePickDropNow();  // true: the battle waits for it
    void attackHangUp();
    bool collect(bool anything = false);  // true: the role is on its way
    void commonAttack();
    bool inList(int bid) const { return !task_ || task_->bid == bid; }

    // --- Whom to hunt: HangUpHunt.cpp
    BaseObject* getAttackHangUpObj();  // nothing: the role may have been sent somewhere
    BaseObject* nearestMonster() const;
    void searchOn(const DungeonService::AutoRule& rule);
    void greetToldMonster();
    bool huntsInScene();
    void iceFireFindMonster();
    void checkAttack();
    bool lookAround();

    bool isHangUp_ = false, isAttack_ = false;
    int type_ = 0, status_;
    int count_ = 0;  // steps of the game since the last one of the battle
    int nextSkill_ = 0;
    std::optional<Task> task_;
    Timer tick_, pause_, idle_;
    struct Saved {
        int type;
        std::optional<Task> task;
    };
    std::optional<Saved> saved_;

    Weak<SceneObject> tried_;  // what the role is after, and since when without progress
    double triedSince_ = 0;
    std::vector<std::pair<Weak<SceneObject>, double>> passedOver_;  // and until when

    Weak<BaseObject> lastEnemy_;  // in a dungeon where enemies are chased
    std::optional<Cell> toldPlace_;
    int64_t toldMonster_ = 0;
    bool mayAsk_ = false;  // the server may know of a monster out of sight
    Timer finding_, recheck_;
};
