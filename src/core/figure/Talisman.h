// The magic treasure that floats beside a player.
#pragma once

#include "engine/node/Node.h"

class Talisman final : public Node {
public:
    Talisman(int64_t talismanId, Vec2 originPos);  // hovers around that place
    void updateAnim(int64_t talismanId);

private:
    int64_t id_ = 0;
};
