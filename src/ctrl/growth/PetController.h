// The pets: one level that all of them share and that rises with what they swallow, a stage of each that rises with the food in a
// common pool, and the one that walks beside the role. EVENT_PET_... tell of changes.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "core/item/BagItem.h"
#include "core/system/Session.h"
#include "engine/base/Value.h"

namespace msg {
class PetImage;
class s10706;
}

// What was swallowed without a word since the player last looked.
struct PetSwallowed {
    int oldLev = 1, curLev = 1;
    int64_t num = 0, addExp = 0;
};

class PetController final : public Ctrl<PetController> {
public:
    PetController();

    int _petLv = 1;
    int64_t _levExp = 0, _stageExp = 0, _fightNum = 0;  // _stageExp: the pool
    int _petShow = 0;  // 0: none
    struct PetImage {
        int stage = 1;
        std::set<int> skills;
    };
    std::map<int, PetImage> _petImageList;  // the unlocked ones
    int _quaIndex = -1, _stageIndex = -1;  // how the player last filtered what may be swallowed
    bool _isOneStar = false;

    const PetImage* getPet(int bid) const;  // nothing while it is locked
    bool hasSkill(int bid, int skillBid) const;
    bool isUnlockable(const Value& pet) const;  // locked, and its condition is met
    bool isTopStage(int bid) const;
    bool canStageUp(int bid) const;
    bool isDue(const Value& pet) const { return isUnlockable(pet) || canStageUp(pet["bid"].toInt()); }

    static constexpr int kRed = 106;  // the id of EVENT_MAINUI_RED_TIPS
    enum Red { Swallow = 1, StageUp = 3, Unlock = 4, Soul = 5 };
    std::array<bool, 7> _redPoint{};
    void checkSwallowRed();
    void checkPetRed();
    void dispatchRedPoint();

    std::vector<BagItem> getSwallowItemList() const;  // of the bag
    void autoSwallowEquip();

    void c10701();
    void c10703(int bid);  // unlocks it
    void c10704(int bid);  // its next stage
    void c10705(const std::vector<int64_t>& itemIds);  // into the pool
    void c10706(const std::vector<int64_t>& itemIds, bool isAuto = false);  // swallows them
    void c10707(int bid);  // shows it
    void c10708(int bid, int skillBid);

private:
    void take(const auto& pets);
    void s10706(const msg::s10706& d);
    void tellSwallowed(const msg::s10706& d, int oldLev);
    std::set<int64_t> _swallowingIds;  // were asked for once
    std::optional<PetSwallowed> addData;
};
