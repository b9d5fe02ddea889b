// The ground of a speech or hint bubble. It stretches, its tail does not; the tail's tip stands at the position.
#pragma once

#include "engine/node/Node.h"

class Bubble : public Node {
public:
    enum class Tail { Left, Right, Up, Down };
    explicit Bubble(Tail tail);

protected:
    void build(Mesh& mesh) override;

private:
    Tail tail_;
    PictureRef picture_;
};
