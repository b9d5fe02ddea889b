// The single arena: four opponents of whom the player challenges one for its rank.
#include "core/pop/UIer.h"

class ArenaSingle final : public UIer {
public:
    ArenaSingle() : UIer("JingJiChang.JingJiChang") {}
};

WINDOW("arena.ArenaSingle", ArenaSingle)
