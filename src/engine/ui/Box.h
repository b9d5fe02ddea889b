// Places its children one after the other, and again whenever one of them comes, goes, hides, shows or changes its
// size: no coordinates to type, nothing overlaps. Children that are bound (see Node::bind) keep their own places.
#pragma once

#include "engine/ui/Widgets.h"

class Box : public Panel {
public:
    enum class Flow { Row, Column, Grid };  // from the left; from the top; row by row, in cells as large as the largest child
    explicit Box(Flow flow = Flow::Row);

    void setColumns(int columns);  // of a grid
    void setGap(Vec2 gap);  // between neighbours, across and down
    void setPadding(Insets padding);  // around them all
    // Where the children stand in room that they do not fill: 0 left or bottom, 1 right or top.
    void setAlign(Vec2 align);
    // A side of 0 is as long as the children need: that is how a box begins.
    using Node::setSize;
    void setSize(Size size) override;
    void setWidth(float width) override { setSize({width, given_.height}); }
    void setHeight(float height) override { setSize({given_.width, height}); }

protected:
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void childChanged() override { arrange(); }

private:
    void arrange();
    Flow flow_;
    int columns_ = 4;
    Vec2 gap_, align_{.5f, .5f};
    Insets padding_;
    Size given_;
    bool busy_ = false;
};
