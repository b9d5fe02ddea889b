// Ornaments: what the role wears in its six places, the others in a bag of their own, and what can be done with them. All changes
// are told by EVENT_MAINUI_RED_TIPS with the id kRed.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <vector>

#include "core/item/BagItem.h"
#include "core/system/Session.h"

namespace msg {
class Decoration;
class DecorationPos;
}

class DecorationController final : public Ctrl<DecorationController> {
public:
    static constexpr int kRed = 198, kPlaces = 6;
    DecorationController();
    static BagItem itemOf(const msg::Decoration& deco);

    // Its strengthening, which passes on to the next ornament there.
    struct Place {
        int lev = 0;
        int64_t exp = 0;
    };
    std::map<int, Place> posList;
    std::map<int, BagItem> wearList;  // by place; none where nothing is worn
    std::map<int64_t, BagItem> bagList;  // the others, by their own ids
    int actStage;  // the highest that may be worn
    const BagItem* getWearDataByPos(int pos) const;
    bool isEquiped(int64_t id) const;

    // What can be done now: wear a better one, strengthen, raise a stage, resolve what is of little worth.
    struct {
        bool wear = false, strengthen = false, stageUp = false, resolve = false;
    } redPointInfo;
    bool curRedStage = false;  // any of it

    static int64_t getBaseScore(const BagItem& item);
    int isHeightScore(const BagItem& item) const;  // 1: better than the worn one, 0: nothing is worn there, -1: neither
    bool fillsPlace(const BagItem& item) const;  // where nothing is worn yet
    static bool isCanStrength(int bid);  // of a quality that can be strengthened and raised
    static bool isStrengthMax(const BagItem& item);  // for its stage
    static bool isStageMax(const BagItem& item);
    static bool checkStrengthUp(const BagItem& item);  // a worn one, with what the role has
    static bool checkStageUp(const BagItem& item);
    int64_t getExccedExp(const BagItem& worn) const;  // of its place, beyond the level that it takes from there

    // Of the bag, the best first. 0: all.
    std::vector<const BagItem*> getBagList(int stage, int qly, int pos) const;
    std::vector<const BagItem*> getResolveList(int mostQly, int mostStage) const;  // never strengthened or raised
    const BagItem* conversionItemData(int64_t id) const;  // for the market; nothing when the bag doesn't have it

    // Strengthening and raising have one answer: which of them the last one was to.
    enum Forging { Strengthen, StageUp };
    bool isAnswerTo(Forging kind) const { return answered_ == kind; }

    void c13950();
    void c13951(int64_t id);  // wears it
    void c13952(int pos);  // takes it off
    void c13953(int pos, Forging kind);
    void c13954(int type, const std::vector<int64_t>& ids);  // resolves them: 0 a single one, 1 many, 2 many with double gain
    void resolveDecoration(const BagItem& item);  // asks first where something of worth comes back

private:
    void wear(const msg::DecorationPos& place);
    void checkRed();
    template <class Fits> std::vector<const BagItem*> sorted(Fits fits) const;
    std::deque<Forging> asked_;  // without an answer yet
    int answered_ = -1;
};
