// Base of the animated figures: players, monsters, NPCs and pets. Gives them a body in layers, a name, a health
// bar, walking, facing, actions, buffs, appearance and death.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "core/figure/Figure.h"
#include "core/figure/SceneObject.h"

class Label;
class ProgressBar;

class BaseObject : public SceneObject, public FigureDelegate {
public:
    static constexpr float NAME_OFFSET = 25, PEDESTAL_HEIGHT_OFFSET = -40, MOUNT_HEIGHT_OFFSET = -20;
    enum LayerLevel { SHADOW = -1, BACK = 1, MODEL = 2, FRONT = 3, HEAD = 4 };

    explicit BaseObject(int type);
    int getType() const override { return type_; }
    void setID(int64_t newId, std::string newServer);
    virtual bool isRole() const { return false; }  // the own role
    virtual bool isMy() const { return isRole(); }  // it, or what belongs to it

    // --- Body and labels
    void initSizeInfo();  // once the record is known
    void createFigure(int figureId, int secondId = 0);
    virtual void figureCreatedComplete() {}
    Figure* getFigure() const { return figure_; }
    void addToBackLayer(std::unique_ptr<Node> node, int z = 0);
    void addToFontLayer(std::unique_ptr<Node> node, int z = 0);
    void addToHeadLayer(std::unique_ptr<Node> node, int z = 0);
    Node* modelLayer() const { return layer(MODEL); }
    virtual void setName(std::string_view name, const Color* color = nullptr);
    virtual void createNameLabel(int fontSize = 20);
    void createShadow();
    void createHPBar();
    void setHPBarVisible(bool visible);
    void setHPBarPercent(float percent);
    void setBubble(std::string_view markup, int milliseconds, bool fromPlayer = false);
    void saveUpPowerSkillProgress(double seconds);

    // --- Action and facing
    using State = FigureState;
    virtual void setFigureState(const State& state);
    int getCurAction() const;
    int getDirection() const;
    int action() const { return action_; }
    bool isDoingAction(int action) const { return action_ == action; }
    bool isDoingAttack() const;
    bool isDoingJump() const;
    bool isTransForm() const { return transFormId_ > 0; }

    // --- Movement
    void setMoveSpeed(float pixelsPerSecond) { mspd_ = pixelsPerSecond; }
    float getMoveSpeed() const { return mspd_; }
    void setMoveSpeedOffset(float offset) { moveSpeedOffset_ = offset; }
    bool createPathAndMove(Cell target, float range = 0);  // false: there is no way
    virtual void moveToPos(Cell target);  // one straight segment
    virtual void updateMove(double elapsed);
    void stopMove();
    virtual void placeAt(Cell cell);  // at once, whatever it was about to do
    virtual void stand();
    virtual void playRun();
    bool isMoving() const { return isMoving_; }
    int getMoveActionDir() const;
    void resetMovePath() { movePaths_.clear(); }
    virtual void moveEndCall() {}
    void setRealGridPos(Cell cell) { realGridPos_ = cell; }
    Cell getRealGridPos() const { return realGridPos_; }

    // --- Fight
    Rect getRect() const override;
    Vec2 getHurtPoint(int location = 2, bool withoutMount = false) const;  // map pixels
    Vec2 getHurtPointOffset(int location = 2) const;  // inside the figure
    Vec2 getHurtTextPos() const;
    int getMountHeight() const { return mountHeight_; }  // by which the rider sits higher
    void setAttackEnemy(SceneObject* enemy);
    SceneObject* attackEnemy() const { return attackEnemy_.get(); }
    virtual void startFollow() { isFollowAttack_ = true; }
    virtual void stopFollow() { isFollowAttack_ = false; }
    bool isFollowAttacking() const { return isFollowAttack_; }
    void playAttack(int attackAction, double attackSpeed);
    void attackStart() override {}
    void attackClose() override;
    void attackBroken() override;  // runs the calls that waited for its end
    // The call comes when the attack that plays has ended; without one at once, or with `delay` at the end of the next.
    void setAttackCloseCallBack(std::function<void()> call, bool delay = false);
    virtual void hurt();
    void hurtEnd() override;
    virtual double getAtkSpeed() const { return 1000; }

    struct HpChange {
        int64_t value;
        bool isInit = false;
        bool isNotDead = false;
    };
    virtual void updateHP(const HpChange& change);
    int64_t getCurHp() const { return curHp; }
    virtual void death();
    bool isDeath() const override;
    void setIsDead(bool dead) { isDead_ = dead; }
    bool isDead() const { return isDead_ || isDeath(); }  // lies there since it came, or was killed in view

    void initBuffs(const std::vector<int>& buffs, const std::vector<KeyVal>& status);
    virtual void setBuffStatus(int key, int flag);
    int getBuffStatus(int key) const;
    bool isDisappear() const;
    virtual void setFigureOpacity(int opacity);

    // --- Appearance: records {key, val}, applied from the highest key to the lowest.
    virtual void updateShow(const Appearances& changes);
    static Appearances getBaseShow(int career, Appearances list);  // completed with the career's defaults

    enum EffectLayer { Front = 0, Back = 1 };
    void addEffect(std::unique_ptr<Node> effect, EffectLayer where = Front);
    void clearEffect();

    void update(double elapsed) override;
    void dispose() override;
    bool isDisposed() const override { return isDispose_ || !isAlive(); }

    int64_t curHp = 0, maxHp = 0;

protected:
    Node* layer(int level) const { return layers_[level]; }  // nothing before its first use
    Node& layerMade(int level);
    // One appearance record; false for a key that the figure does not show.
    virtual bool showAppearance(const Appearance& record);
    virtual void offlineTextVisible(bool) {}
    virtual void placeDepth();  // order on the map, and shade
    void moveOn();  // to the next turn of the path, or ends the walk
    void runAttackCloseCalls();

    int type_, figureId_ = 0, action_ = GameConfig::ActionType::FStateStand, actionDir_ = GameConfig::ActionDir::FDirDown,
               moveActionDir_ = -1;
    int transFormId_ = 0, mountHeight_ = 0, isHurt_ = 0;
    std::array<Node*, HEAD + 1> layers_{};
    Figure* figure_ = nullptr;
    Label* nameLable_ = nullptr;
    Image* hpBg_ = nullptr;
    ProgressBar* hpSprite_ = nullptr;
    float centerX_ = 0, centerY_ = 0, nameH_ = 0, offsetHeight_ = 0;
    float mspd_ = 0, moveSpeedOffset_ = 0;
    bool isMoving_ = false, isFollowAttack_ = false, isDead_ = false, isDispose_ = false;
    std::vector<Cell> movePaths_;  // the turns that are left, the next one last
    Cell realGridPos_;
    float moveTotalDistance_ = 0, moveStepDistance_ = 0;
    Vec2 realMoveVecDir_;
    Weak<SceneObject> attackEnemy_;
    std::vector<KeyVal> buffStatus_;
    std::vector<std::function<void()>> attackCloseCallBack_;
    int stepCount_ = 0;
    Vec2 lastPos_;
};
