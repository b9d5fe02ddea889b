// The quick tips at the lower right of the main screen: each offers one thing to do, behind one button. Features bring their own
// by the kinds of the table `ui`, section `right`:
//
//     NewTipsManager::getInstance().addTips(26, {.uiId = 303, .args = Args(Tag{3})});
//     NewTipsManager::getInstance().removeTips(26);
//
// One shows at a time, the others wait for their turn.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/item/BagItem.h"
#include "core/item/Services.h"
#include "core/pop/Args.h"
#include "core/pop/WindowServices.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"

class UIer;
struct ActivityIcon;
struct BagChange;
struct SceneModeChange;

namespace Hooks {
inline Hook<bool()> isQuickBuying{false};  // by ShopController: a quick purchase waits for its answer
}

// What a tip shows in place of its row's texts. An item also brings its name and icon.
struct QuickTipCustom {
    BagItem itemData = {};
    std::string title = {}, desc = {}, icon = {};
};

struct QuickTip {
    int uiId = 0;  // the button opens that window; while it is closed to the role, there is no tip
    Args args = {};
    std::function<void()> action = {};  // or does this
    QuickTipCustom custom = {};
    int64_t key = 0;  // tells apart those of one kind
    int64_t item = 0;  // goes when this one leaves the bag
    int z = GameConfig::UILevel::UI_POP + 1;
};

class NewTipsManager final : public Ctrl<NewTipsManager>, public ItemUseTips, public QuickTipService, public NewTips {
public:
    NewTipsManager();
    void init();

    // --- The tips on the screen. A new one takes the place of an older one of its kind and key.
    void addTips(int kind, QuickTip tip);
    void removeTips(int kind, int64_t key = 0, bool all = false);  // all: whatever their keys
    bool isTipsOpen(int kind, int64_t key = 0) const;
    void showNext();  // one at a time, and none during a guide or the show of a new skill

    // --- What makes them due
    void addBagFullTips() override;  // not again for a minute
    void checkItemUse(const BagItem& item) override;
    void cancelItemUse(const BagItem& item) override;
    void checkOpenUI(int uiId) override;
    void checkHpMp();
    void checkDeleteBuff(const std::vector<int>& buffs);  // these have left the role

    void useItemById(int64_t id);  // of the bag, in the way of its kind

private:
    void checkBag();
    void checkOffLine();
    void checkActivity(const std::vector<ActivityIcon>& activities);
    void checkEquip(const BagItem& item);
    void checkBetterEquip();
    void checkEquipTips(const BagChange& change);  // other pieces are worn: what is offered may no longer be better
    void checkPool(int pool);
    void checkFairy(const SceneModeChange& change);
    void checkCallBoss();

    struct Shown {
        int kind;
        int64_t key, item;
        int bid, z;
        Weak<UIer> panel;
    };
    std::vector<Shown> tips_;  // in the order of their turns
    Timer bagFullPause_, pools_;
    std::set<int> shownFairies_;  // whose shop was offered
    bool awaitsOffLine_ = false;
};
