// A player on the map: what others wear, ride and carry. The own role derives from it.
#pragma once

#include "core/figure/BaseObject.h"

class BuffEffect;
class FigureNameLable;
class Pet;
class Sprite;

class Player : public BaseObject {
public:
    Player();
    void init(std::shared_ptr<PlayerVo> vo);
    const PlayerVo* getInfo() const override { return vo_.get(); }
    PlayerVo* vo() const { return vo_.get(); }
    virtual void refreshStatus();  // the scene's display rules; after every entry into a map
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
    double getAtkSpeed() const override { return vo_ ? vo_->use_atk_speed : 1000; }
    void setLev(int lev);
    void setFigureState(const State& state) override;
    void moveToPos(Cell target) override;  // while it jumps: afterwards
    void placeAt(Cell cell) override;
    void setBuffStatus(int key, int flag) override;
    void updateShow(const Appearances& changes) override;  // waits for the end of a running jump; several lists merge

    // --- Mounts and wings
    struct MountShow {
        int64_t val = 0;
        bool change = false, isDead = false, notAnim = false;
    };
    void updateMount(const MountShow& mount);
    void updateWing(int64_t wingId, bool isDead = false);
    void setWingVisible(bool visible);
    bool isRiding() const { return isRidingAction_; }  // hopping on or off
    bool hasMount() const { return mountId_ > 0; }
    bool hasMountPedestal() const;
    bool hasSitMountEx() const;
    bool hasWing() const { return wingId_ > 0; }
    bool hasWearWing() const;

    // --- Jumps, sprint and transformation
    // Of action, time and height 0 means: as the distance asks for.
    struct JumpTo {
        Cell cell;
        int action = 0;
        double seconds = 0;
        float height = 0;
        std::vector<int> triggerELem = {};
    };
    void jumpToPos(std::vector<JumpTo> chain, std::function<void()> callBack = {});
    void jumpStop();  // at once, where it is; the chain's call does not come
    bool isJumping() const;  // a chain runs
    void setJumpCloseCallBack(std::function<void()> callBack) { jumpCloseCallBack_ = std::move(callBack); }
    void sprintToGridPos(Cell cell, std::function<void()> callback = {});
    void updateTransform(int monsterId);

    // --- Name plate and labels
    void createNameLabel(int fontSize = 20) override;
    void setName(std::string_view name, const Color* color = nullptr) override;
    void setCrime(int crime);
    void setModeEx();  // the name's colour: by crime and camp
    void showServerName(bool shown);
    void setTerritoryFlag(int id);
    void setOnlyShowName(bool only);
    bool isShowOnlyName() const;  // by its state and the scene
    void setOnlyName();  // where the scene hides who the others are
    void setFactionName(std::string_view name);
    void setMarryName(std::string_view name);
    // type 2: a protect title over the other one.
    struct TitleShow {
        int64_t val = 0;
        int type = -1;
    };
    void updateTitleName(const TitleShow& title);
    void setTitleVisible(bool visible);
    void replayTitle();
    void updateTitleImage(int64_t touxian);
    void updateVip(int vipLv);
    void updateTeamIcon();
    void updateDropBelong(bool belongs);
    bool isDropBelong() const;
    void updateFactionClassics(bool shown);
    void updateFactionFlayDirTagShow(bool shown);
    void updateFactionFlayDirTag(Cell target);

    // In a crowd not everybody has room for all of them.
    enum class Labels { All, Name, Faint };
    Rect labelRect(Labels which) const;  // map pixels
    void showLabels(Labels which);  // nearer to that with each call

    // --- Company and parts
    void initPet();
    void setPet(BaseObject* pet);
    template <class P = Pet> P* getPet() const { return static_cast<P*>(pet_.get()); }
    template <class S = Sprite> S* getSprite() const { return static_cast<S*>(sprite_.get()); }
    virtual void updateSprite(int64_t) {}  // the fairy beside the own role; it keeps it in sprite_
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

    // --- What only the own role does
    virtual void showHP();  // of curHp and maxHp; others show them on the bar over the head
    virtual void startMoveSound() {}
    virtual void stopMoveSound() {}
    virtual void clearSkillQueue() {}
    virtual void hopEnded() {}  // one jump of a chain

    std::shared_ptr<PlayerVo> vo_;
    double fightTime_ = 0;
    int64_t mountId_ = 0, wingId_ = 0;
    bool isRidingAction_ = false, isBorn_ = false, isOnlyShowName_ = false;
    std::function<void()> jumpCloseCallBack_;
    Weak<BaseObject> pet_;
    Weak<Node> sprite_;

private:
    // What the player's own files share: PlayerParts.h.
    struct Parts;
    std::shared_ptr<Parts> parts_;

    Appearances baseShow() const;
    BuffEffect* buffEffect() const;
    void dress();  // with all that the record says
    void placeBody();  // body, plate, bar, wing and buffs at their heights
    void showParts();  // mount and wing, as the state allows
    void endHurt();
    // Mounts
    void showMount(const Value& row);
    void hideMount();
    void showPedestal();  // in place of the mount model, in fights and in death
    void ride(int action, Vec2 from, std::function<void()> end);
    void endRide();
    bool showsHPBar() const;  // on this map
    // Jumps and transformation
    void hop();
    void land();
    void jumpClose();
    void changeForm();
    void pauseBattle();
    // Labels
    bool isNameOnly() const { return isOnlyShowName_ || isShowOnlyName(); }
    bool isAnonymous() const;  // the scene hides who the others are
    bool isEnemy() const;  // of another camp
    void showName(std::string_view name, const Color* color);
    void showLabel(Label*& label, const char* name, std::string_view text);
    void removeTitle();
    Image* addBadge(std::string_view picture, bool before);
    void placeLabels();
    void placeBadges();
};
