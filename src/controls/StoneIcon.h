// The marks that runes and spirit stones share.
#pragma once

#include "controls/ItemIcon.h"

class StoneIcon : public Node {
public:
    void setArrowUp(bool shown);  // there is a better one, or it is one
    void setLimit(const ItemCounts& counts);  // "0/1"

protected:
    using Node::Node;

private:
    RichText* limit_ = nullptr;
};
