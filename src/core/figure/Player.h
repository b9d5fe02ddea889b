// A player on the map: what others wear, ride and carry. The own role derives from it.
#pragma once

#include "core/figure/BaseObject.h"

class FrameAnimator;
class MountModel;
class WingModel;
class FigureNameLable;
class TitleItem;
class Pet;
class Sprite;

class Player : public BaseObject {
public:
    Player();
    void init(std::shared_ptr<PlayerVo> vo);
    const PlayerVo* getInfo() const override { return vo_.get(); }
    PlayerVo* vo() const { return vo_.get(); }
    virtual void refreshStatus();                            // the scene's display rules; after every entry into a map
    SizeInfo getSizeInfo() const override { return {80, 100, 150, 0}; }
    Rect getRect() const override;

    // --- Fight
    virtual void setFighting(bool fighting);
    bool isFighting() const { return fightTime_ > 0; }
    void updateHP(const HpChange& change) override;
    void death() override;
    virtual void relive(int64_t hp = 0, int64_t hpMax = 0);  // 0: the full HP; 0: as before
    void hurt() override;
    void hurtEnd() override;
    void attackStart() override;
    void attackClose() override;
    double getAtkSpeed() const override { return vo_ ? vo_->use_atk_speed : 1000; }
    void setLev(int lev);
    void setFigureState(const State& state) override;
    void stand() override;
    void updateShow(const Appearances& changes) override;    // waits for the end of a running jump; several lists merge

    // --- Mounts and wings
    struct MountShow { int64_t val = 0; bool change = false, isDead = false, notAnim = false; };
    void updateMount(const MountShow& mount);
    void updateWing(int64_t wingId, bool isDead = false);
    void setWingVisible(bool visible);
    bool isRiding() const { return isRidingAction_; }        // hopping on or off
    bool hasMount() const { return mountId_ > 0; }
    bool hasMountPedestal() const;
    bool hasSitMountEx() const;
    bool hasWing() const { return wingId_ > 0; }
    bool hasWearWing() const;

    // --- Jumps, sprint and transformation
    struct JumpTo { Cell cell; int action = 0; double seconds = 0; float height = 0; std::vector<int> triggerELem = {}; };
    void jumpToPos(std::vector<JumpTo> chain, std::function<void()> callBack = {});
    void jumpStop();
    void setJumpCloseCallBack(std::function<void()> callBack) { jumpCloseCallBack_ = std::move(callBack); }
    void sprintToGridPos(Cell cell, std::function<void()> callback = {});
    void updateTransform(int monsterId);

    // --- Name plate and labels
    void createNameLabel(int fontSize = 20) override;
    void setName(std::string_view name, const Color* color = nullptr) override;
    void setCrime(int crime);
    void setModeEx();
    void showServerName(bool shown);
    void setTerritoryFlag(int id);
    void setOnlyShowName(bool only);
    bool isShowOnlyName() const;
    void setFactionName(std::string_view name);
    void setMarryName(std::string_view name);
    struct TitleShow { int64_t val = 0; int type = -1; };    // type 2: a protect title over the other one
    void updateTitleName(const TitleShow& title);
    void setTitleVisible(bool visible);
    void updateTitleImage(int64_t touxian);
    void updateVip(int vipLv);
    void updateTeamIcon();
    void updateDropBelong(bool belongs);
    bool isDropBelong() const;
    void updateFactionClassics(bool shown);
    void updateFactionFlayDirTagShow(bool shown);
    void updateFactionFlayDirTag(Cell target);

    // --- Company and parts
    void initPet();
    void setPet(Pet* pet);
    Pet* getPet() const;
    Sprite* getSprite() const;
    void updateSprite(int64_t fairy);
    void updateTalisman(int64_t id);
    void updateDanSoul(int64_t id);
    void updateSuitEffect(int64_t value);
    void resetFigure(int career);
    void setBody(int part, int id);
    void setMainWeponVisible(bool visible);
    void setExpression(int id, int milliseconds);
    void playFireWorksEffect(int effectId, float height = 0);

    // --- Hiding
    void updateHideState();
    void updateAllComponentsHide();
    void updateComponentHide(int component, bool hide);
    void setFigureVisible(bool visible);
    bool getFigureVisible() const;
    void setAllVisible(bool visible);
    void setFigureOpacity(int opacity) override;

protected:
    void figureCreatedComplete() override;
    bool showAppearance(const Appearance& record) override;
    void offlineTextVisible(bool visible) override;

    std::shared_ptr<PlayerVo> vo_;
    double fightTime_ = 0;
    int64_t mountId_ = 0, wingId_ = 0;
    bool isRidingAction_ = false, isBorn_ = false, isOnlyShowName_ = false, reliving_ = false;
    std::function<void()> jumpCloseCallBack_;
    // The parts of players that only their own files need (mounts, labels, jumps) are kept here.
    struct Parts;
    std::shared_ptr<Parts> parts_;
};
