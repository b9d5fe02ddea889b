// Tips of what is worn beside the equipment, by the role or its god animals: basic attributes with what strengthening adds, and
// below them the special ones.
#pragma once

#include "gui/common/ItemTipsBase.h"

class ItemTipsWorn : public ItemTipsBase {
protected:
    using ItemTipsBase::ItemTipsBase;

    void initTop(int level, bool isWorn);  // the icon has no count
    // Attributes as their tables have them: pairs, or entries with `code` and `value`.
    void pushBaseAttrs(const Value& attrs, const Value& bonus);
    // The first of them shows.
    struct Special {
        int quality;
        Value attrs;
    };
    void pushSpecialAttrs(std::string_view title, std::vector<Special> specials, int form = 6);
};
