// Ornaments: what the role wears in its six places, and what a single one is worth. Their bag, strengthening and stages come
// on top of this.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "core/item/BagItem.h"
#include "core/system/Session.h"

namespace msg { class Decoration; class DecorationPos; }

class DecorationController final : public Ctrl<DecorationController> {
public:
    DecorationController();
    static BagItem itemOf(const msg::Decoration& deco);

    std::map<int, BagItem> wearList;                         // by place; none where nothing is worn
    std::map<int64_t, BagItem> bagList;                      // the others, by their own ids
    const BagItem* getWearDataByPos(int pos) const;
    bool isEquiped(int64_t id) const;

    static int64_t getBaseScore(const BagItem& item);
    static bool isCanStrength(int bid);                      // of a quality that can be strengthened and raised
    static bool isStrengthMax(const BagItem& item);          // for its stage
    static bool isStageMax(const BagItem& item);

    void c13950();
    void c13951(int64_t id);                                 // wears it
    void c13952(int pos);                                    // takes it off
    void c13954(int type, const std::vector<int64_t>& ids);  // resolves them: 0 a single one, 1 many, 2 many with double gain
    void resolveDecoration(const BagItem& item);             // asks first where something of worth comes back

private:
    void wear(const msg::DecorationPos& place);
};
