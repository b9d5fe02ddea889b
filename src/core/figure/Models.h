// What a player wears on the back and rides: models of their own beside the figure's body, in step with it through the
// same states.
#pragma once

#include "core/figure/Figure.h"

class GameModel : public Figure {  // drawn whole: by frame set
public:
    explicit GameModel(int resId = 0);
    virtual void updateShow(int id) { setFigure(id); }
    virtual void play(const FigureState& state) { setFigureState(state); }
};

// Wings lie behind the body, and before it when the figure is seen from the back.
class WingModel final : public GameModel {
public:
    void play(const FigureState& state) override;
};

// A mount in two parts, one behind the rider and one before: by mount id. The second one stands in `parent`, which is
// where the mount itself belongs, too.
class MountModel final : public GameModel {
public:
    MountModel(int mountId, Node& parent);
    void updateShow(int mountId) override;
    void play(const FigureState& state) override;

private:
    class Front;
    Weak<Front> front_;
};
