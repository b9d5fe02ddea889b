// The body of a figure, composed of parts that keep step and can be swapped one by one: a body or the cloth that it
// wears, a main-hand weapon, an off-hand. Its middle stands at its position.
#pragma once

#include <array>
#include <memory>

#include "core/config/GameConfig.h"
#include "core/figure/FramePictures.h"
#include "engine/node/Node.h"

struct FigureState {
    int action = 0;  // GameConfig::ActionType; 0: as it is
    int actionDir = -1;  // GameConfig::ActionDir; -1: as it is
    bool setChange = false;  // begins the action anew even when it plays already
    double attackSpeed = 0;  // of attacks: 1000 is their own pace, 2000 twice as fast; 0: 1000
};

// Who is told of a figure's actions. May remove the figure while it is told.
class FigureDelegate {
public:
    virtual ~FigureDelegate() = default;
    virtual void attackStart() {}
    virtual void attackClose() {}  // it has run through
    virtual void attackBroken() {}  // another action has taken its place before that
    virtual void hurtEnd() {}
};

class Figure : public Node {
public:
    Figure();
    static std::unique_ptr<Figure> create() { return std::make_unique<Figure>(); }

    void setFigureType(int objectType) { type_ = objectType; }  // before setFigure; only players carry weapons
    int figureType() const { return type_; }
    void setDelegate(FigureDelegate* delegate) { delegate_ = delegate; }  // outlives the figure: as a rule its parent
    // Of a player the career, whose usual body it gets; else the frame set, and one that lies over it.
    void setFigure(int id, int secondId = 0);
    void setFigureState(const FigureState& state);
    void setPositionEx(Vec2 position) { setPosition(position); }

    int getCurAction() const { return action_; }
    int getCurDir() const { return direction_; }
    const FrameAction* getCurActionFrames() const { return clock_.action; }  // nothing where the set has none
    std::unique_ptr<Node> afterimage() const;  // what it shows now, standing still

    // The parts by frame set; 0 takes them off. A cloth hides the body.
    void setWeapon(int id) { setPart(GameConfig::FigureType::FWEAPON, id); }
    void setPlayerBody(int id) { setPart(GameConfig::FigureType::FBODY, id); }
    void setAuxiliary(int id) { setPart(GameConfig::FigureType::FAUXILIARY, id); }
    void setCloth(int id) { setPart(GameConfig::FigureType::FCLOTH, id); }

    class Part {
    public:
        int id() const { return view_ ? view_->id() : 0; }
        bool isVisible() const { return visible_; }
        void setVisible(bool visible);

    private:
        friend class Figure;
        Figure* figure_ = nullptr;
        FrameView view_;
        bool visible_ = true;
    };
    Part* getBodySprite(int figureType);  // a GameConfig::FigureType; nothing for a part that it lacks
    void setGrey(bool grey);

protected:
    void build(Mesh& mesh) override;
    void step(double elapsed) override;

private:
    void setPart(int figureType, int id);
    const FrameAction* findAction(int action) const;

    int type_ = GameConfig::ObjectType::PLAYER, action_ = GameConfig::ActionType::FStateStand, direction_ = GameConfig::ActionDir::FDirDown;
    FigureDelegate* delegate_ = nullptr;
    std::array<Part, 5> parts_;  // by FigureType; the last one lies over a monster's body
    FrameClock clock_;  // of the body; the others follow it
    double pace_ = 1;
    bool ended_ = false, waiting_ = false, moves_ = false, grey_ = false;
};
