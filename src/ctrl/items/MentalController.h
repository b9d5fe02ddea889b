// The own role's spirit stones: those that it wears in its seven slots, and those in their bag. The server tells of each change, and
// these lists follow it alone: EVENT_SPIRIT_EQUIPED_UPDATE and EVENT_SPIRIT_UPDATE.
#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "core/config/SpiritConfig.h"
#include "core/system/Session.h"

namespace msg {
class SpiritStone;
}

class MentalController final : public Ctrl<MentalController> {
public:
    MentalController();

    struct Slot {
        int index = 0;  // 1 to 7
        bool isOpen = false;
        Spirit spirit;
        bool holdsStone() const { return isOpen && spirit; }
    };
    std::vector<Slot> equipSpiritList;  // none before the server has told
    std::vector<Spirit> spirit_list;  // the bag, in its order

    // Takes the bag apart when it gets full, up to that quality. The server keeps this; it tells when the player asks.
    bool autoDecompose = false;
    int autoDecomposeTy = 1;

    // --- Requests
    void c12330();  // slots and bag
    void c12331();  // what the worn ones give: EVENT_SPIRIT_ATTR with a msg::s12331
    void c12332(int64_t id);  // wears one
    void c12333(int pos);  // takes one off
    void c12335(const std::vector<int64_t>& ids, int quality = 0);  // takes them apart: EVENT_SPIRIT_DECOMPOSE
    void c12336(int pos);  // raises a worn one
    void c12340();  // keeps the two above
    void c12341();  // asks for them; window 479 opens with the answer
    void c12342(int spiritId);  // buys one
    void c12344(int spiritId, const std::vector<int64_t>& materials);  // composes one

    // --- Slots and bag
    const Slot* slotOf(int64_t id) const;  // where it is worn
    bool isEquiped(int64_t id) const { return slotOf(id); }
    bool isHaveSpiritHeart() const;
    int getRestGridNum() const;  // free cells of the bag
    Spirit getHeightLevSpirit(int type, int quality) const;  // the highest of its kind, worn ones first

    // --- Against what is worn
    bool checkSpiritList(int type, int quality) const;  // better
    bool isBatterByType(int type, int quality) const;  // no worse
    bool isHaveOtherCanPut(int type) const;  // there is a free slot for it

    // --- Taking them apart: all but the good ones; then only crystals, what is worse, and qualities up to that one
    std::vector<Spirit> getDecomposeList() const;
    std::vector<Spirit> getDecomposeListByQly(int quality) const;

    static bool canRise(const Spirit& worn);  // the essence for its next level is there
    bool checkRedPoint() const;  // for any of them
    bool checkGrid() const;  // a slot is empty

private:
    Spirit received(const msg::SpiritStone& stone);
    std::vector<Spirit> worn() const;
    void sortList();
    void bagChanged();
    void showRedPoint();
    void checkPutOn();
    std::set<int> unknown_;  // ids without a row, told in the log
};
