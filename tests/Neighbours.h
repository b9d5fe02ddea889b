// Features that the scene and its figures speak to, as the tests have them: they do as they are told and remember what
// they were asked for. One is there as long as its object.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/scene/Services.h"

// The main screen's joystick, as the role sees it.
struct Joystick : MainHud {
    // Tests set `held` and `direction` by hand; no method here changes them.
    Joystick() { provide(); }
    bool isRocketMove() const override { return held; }
    // Without `held` the direction is hidden: with direction 3 it answers -1 until held is true,
    // and getRocketEndPos() likewise gives null.
    int getRocketDir() const override { return held ? direction : -1; }
    // Points into this object, so the cell may change under the caller and is gone with the
    // joystick.
    const Cell* getRocketEndPos() const override { return held ? &end : nullptr; }
    // Keeps the directions in the order they came, and drops the flag.
    void rocketMove(int dir, bool) override { resumed.push_back(dir); }
    void setMapName(std::string_view) override {}
    void setMapPos(std::string_view position) override { shown = position; }
    void showMapTitle(int) override {}
    void setSelectTarget(SceneObject*) override {}
    void updateCounterAtkHead() override {}
    bool isEffectShown(int) const override { return false; }
    bool held = false;
    int direction = 0;
    Cell end;
    std::string shown;
    std::vector<int> resumed;
};

// Answers from fields that the test sets, and counts or lists the calls it is asked about. The two
// sides aren't connected: startHangUp() and stopHangUp() leave `running` as it is, so a test that
// needs the change has to make it.
struct Battle : AutoBattle {
    Battle() { provide(); }
    bool isHangUping() const override { return running; }
    bool isCommonAttacking() const override { return false; }
    int getHangUpStatus() const override { return 0; }
    void startHangUp(int kind) override { started.push_back(kind); }
    void stopHangUp(std::string_view) override { ++stops; }
    void pauseHangup() override {}
    void resumeHangup() override {}
    void recoveryHangupState() override {}
    void updateHangUpStatus() override { ++tookOver; }
    void startAttack() override { ++attacks; }
    void stopAttack() override {}
    void checkCommonAttackStart(SceneObject&) override {}
    void autoStarHangUp() override {}
    void collectComplete(int bid) override { collected.push_back(bid); }
    void monsterInto(SceneObject*) override {}
    void checkTaskHangUp() override {}
    void checkAutoPickDrop() override { ++pickUps; }
    bool dungHangUp() const override { return dungeon; }
    void setFubenFindPos(const Cell*, int, int64_t) override {}
    void fubenFindMonster() override {}
    void removeScheduler() override {}
    bool running = false, dungeon = false;
    int stops = 0, pickUps = 0, tookOver = 0, attacks = 0;
    std::vector<int> started, collected;
};

struct Skills : SkillService {
    Skills() { provide(); }
    // The skill is noted even when `works` is false, so a refused attempt can be seen in `used` as
    // well.
    bool roleUseSkill(int skillId, bool) override {
        used.push_back(skillId);
        return works;
    }
    void clearComboSkill() override {}
    void updateHangUpSkill() override {}
    void clearSkillTimer() override {}
    void clearSkillBar() override {}
    void setSkillPanelState(int) override {}
    // Each id is good for one call: with 5 in `dead`, the first call for 5 removes it and returns
    // true, the next returns false.
    bool takeDeadTarget(int64_t id, const std::string&) override { return dead.erase(id) > 0; }
    void showHpChange(SceneObject&, int, int64_t) override {}
    void clearHurtText() override {}
    bool works = true;
    std::vector<int> used;
    std::set<int64_t> dead;
};

struct Relations : TeamService, MarryService {
    // Both bases have a provide(), so each must be named; a plain call would be ambiguous.
    Relations() { TeamService::provide(), MarryService::provide(); }
    // One teammate and one partner at a time, compared by id alone. The default 0 stands for
    // nobody as long as no figure in the test has id 0.
    bool isTeammate(int64_t rid, const std::string&) const override { return rid == mate; }
    bool isMarryObj(int64_t rid, const std::string&) const override { return rid == partner; }
    bool isMarryCanMove() const override { return free; }
    bool isTheBrideing(int64_t, const std::string&) const override { return false; }
    int64_t mate = 0, partner = 0;
    bool free = true;
};
