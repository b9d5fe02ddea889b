// Opens the features step by step: by level, main quest, chapter and more, as the table openFeatures says. Others ask through
// Hooks::isFunctionOpenById and Hooks::isFuncOpen; all of it is closed until the role's records are there.
//
// What opens while the player is in the game comes into a queue and is played one by one: see functionList.
#pragma once

#include <deque>
#include <map>
#include <string_view>
#include <vector>

#include "core/config/Hooks.h"
#include "core/config/OpenFeaturesConfig.h"
#include "core/item/Services.h"
#include "core/pop/WindowServices.h"
#include "core/system/Session.h"

class Button;
class Node;
class UIer;
struct TaskNews;

namespace Hooks {
inline Hook<int()> runeTowerFloor{0};  // by RuneController
inline Hook<bool()> isClosedTest{false};  // by DeleteTestController
}

// The data of EVENT_NEWFUNCTION_UNLOCK.
struct FeatureUnlock {
    int openId = 0;
};

class NewFunctionManager final : public Ctrl<NewFunctionManager>, public UnlockService, public FeatureShow {
public:
    NewFunctionManager();
    void initManager();

    // --- What is open
    bool isFunctionOpen(const Feature* row, bool force = false);  // the known answer, or with `force` a fresh one; no row: open
    bool isFunctionOpenById(int openId);
    bool checkFuncOpen(
        std::string_view module, std::string_view control);  // a window's tab or control; without a module one of the main screen
    int getFuncOpenLev(std::string_view module, std::string_view control);
    const Feature* getNewFuncPreview();  // the next one to come; nothing where none is announced

    // --- Openings: NewFunctionPlays.cpp
    std::deque<Feature> functionList;  // in their order: the first one plays, or waits until it may
    bool checkFunctionOpenNow(const Feature& row);  // announces and plays it where it is open now
    void checkNewFunction() override;  // something that was in the way has ended
    bool checkOpenCondition() const;  // nothing is in the way
    void endNewFunction(const Feature& row);
    bool isShowing() const;  // one of them, other than as a chapter
    void showFeatureShow(int position);  // window 455
    void showFeatureOfItem(int bid) override;

    enum ShowCond { ItemCame = 1, FeatureOpened = 2 };
    int isExitInShowList(
        ShowCond kind, int id) const;  // what presents it, by its place in the table's `show`, from 1; 0: nothing, or it was shown

    // --- The looks of buttons
    void checkNewFuncByName(std::string_view module) override;
    void setMainIcon(const Feature& row, bool withSound = false);
    static void setLockStatus(Node& button, bool locked, const Feature& row, bool withSound = false);
    static bool isLocked(const Node& button);  // no red dot shows on it

private:
    bool evaluate(const Feature& row) const;
    void checkMainUI();  // all of the main screen, once the records are there
    void check(const std::vector<const Feature*>& rows);
    void taskChanged(const TaskNews& news);

    std::map<int, bool> open_;  // by openId
    bool isInit_ = false, isFirstTask_ = false;

    void playNext();
    void play(const Feature& row);
    void playOpenFuncEffect(Feature row);  // its icon flies to the button
    void showButtonEffect(const Feature& row);
    bool canPlayNow_ = true;  // none plays
    bool isShown_ = false;  // the one that plays, in this window
    Weak<UIer> window_;
};
