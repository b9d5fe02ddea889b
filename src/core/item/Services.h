// What items ask of features that are built on top of them.
#pragma once

#include <cstdint>
#include <string>

#include "core/config/Hooks.h"
#include "core/system/Service.h"

struct BagItem;

// Offers what has come into the bag for use or wearing.
class ItemUseTips : public Service<ItemUseTips> {  // by NewTipsManager
public:
    virtual void checkItemUse(const BagItem& item) = 0;  // it came, or its use has become possible
    virtual void cancelItemUse(const BagItem& item) = 0;  // it is gone
};

class WingStars : public Service<WingStars> {  // by WingController
public:
    virtual void useStarUpItem(int bid) = 0;  // raises a wing with it
};

// Presents a new feature when the item that brings it comes.
class FeatureShow : public Service<FeatureShow> {  // by NewFunctionManager
public:
    virtual void showFeatureOfItem(int bid) = 0;  // once, where there is something to present
};

// The system's own lines in the chat.
class SystemChat : public Service<SystemChat> {  // by ChatController
public:
    virtual void s11011(int type, const std::string& markup) = 0;  // type: a bit set of the kinds of such lines
};

// id: its row in the table "fairy"; 0: none.
struct WornFairy {
    int id = 0;
    int64_t expire_ts = 0;
};

namespace Hooks {

// Whether a setting is on, and whether a window of GameConfig::DailyRedIds has not been opened yet today.
inline Hook<bool(int id)> isSetOn{false};  // by SetController
inline Hook<bool(int dailyRedId)> isDailyFirstOpen{false};  // by SetController

// Whether something can be done for the ornaments, which have their tab in the bag.
inline Hook<bool()> isDecorationDue{false};  // by DecorationController

// The two worn pieces that are no equipment.
inline Hook<WornFairy()> wornFairy{{}};  // by FairyController
inline Hook<bool()> isActHeartLock{false};  // by MarryController

}  // namespace Hooks
