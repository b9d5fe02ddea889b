// The attribute medicines: items of which each raises some attributes for good, up to a number of uses. Mounts, wings, pets and the
// dan soul each have a kind of them, which they define in their constructor; one window (gui/common/AttrMedicine.cpp) shows them all:
//
//     AttrMediController::getInstance().define(AttrMediController::Mount, {
//         .feature = 190, .uiId = 214, .entries = &MountConfig::getMonsterSoulData,
//         .isMet = [this](int stage) { return rideInfo.stage >= stage; },
//         .lockText = [](int stage) { return fill(Language::get("ride", 17), MountConfig::getMountNameByStage(stage)); },
//         .hint = [this](int count) { redPointInfo[2] = count, dispatchRedEvent(); },
//         .title = Language::get("ride", 16), .rule = 45003});
//
// A button opens the window with `c10580(AttrMediController::Mount)`, and `isRedByType` tells whether it has a red dot.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "core/system/Session.h"
#include "engine/base/Value.h"

namespace msg {
class s10580;
class s10581;
}

class AttrMediController final : public Ctrl<AttrMediController> {
public:
    AttrMediController();

    enum Type { Mount = 1, Wing = 2, Pet = 3, DanSoul = 4 };
    struct Kind {
        int feature = 0, uiId = 0;  // hints need its open id
        // Rows {"id", "seq", "itemBid", "attr", "costItems": [[bid, count]], "unlockCond": [kind, argument], "maxLev": [[kind, argument, uses]]};
        // the conditions: kind 1 always holds, 2 when `isMet` says so.
        std::function<Value()> entries;
        std::function<bool(int argument)> isMet;
        std::function<std::string(int argument)> lockText;
        std::function<void(int count)> hint;  // so many can be taken now: the feature keeps it and tells its red dot
        std::string title = {};  // of the window; none: "魂石"
        int rule = 0, tipsUi = 438;
    };
    void define(int type, Kind kind);
    const Kind& kind(int type) const;  // an empty one, while its feature is missing

    using Uses = std::map<int, int>;  // by the id of the entry
    const Uses* getUseDataByType(int type) const;  // nothing before its first list
    bool isUnLock(const Value& condition, int type) const;
    int getMaxLev(const Value& conditions, int type) const;
    std::string getLockText(const Value& condition, int type) const;
    bool isRedByTypeAndId(int type, int id) const;
    bool isRedByType(int type) const;
    void checkRed(int type);  // also when a condition of the kind has changed

    void sendRequest();
    void c10580(int type, bool opensWindow = true);
    void c10581(int type, int id);

private:
    void s10580(const msg::s10580& d);
    void s10581(const msg::s10581& d);

    std::map<int, Kind> kinds_;
    std::map<int, Uses> uses_;
    std::map<int, std::set<int>> red_;
};
