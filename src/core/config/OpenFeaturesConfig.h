// The features that open as the role advances: when each does, and the controls that lead there.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Value.h"

// Features that come and go by themselves make rows of their own: Feature{.id = 9999, .openId = 9901, .ex = {{0, "BtnQiRiHaoLi"}}}
struct Feature {
    int id = 0;
    int openId = 0;  // by which features ask
    std::string name = {}, funcDesc = {}, funcDetail = {}, condDesc = {}, lockTips = {}, icon = {};
    int openLv = 0, closeLv = 0;  // from here on it is open, and closed again; openLv −2: from the second career turn on
    int taskBianhao = 0;  // that main quest is reached
    int chapterType = 0, sessionIndex = 0;  // that chapter is done
    enum Kind { Guild = 1, Career = 2, Career_Sub = 3, runeTower = 4 };
    struct Cond {
        int kind, value;
    };
    std::vector<Cond> condEx = {};  // and all of these hold
    // uiId 0: the main screen.
    struct Step {
        int uiId;
        std::string control;
    };
    std::vector<Step> ex = {};  // the way there; the last control is the feature itself
    enum Look { ShowLock = 1, Hide = 2, SmallLock = 3 };
    int showType = Hide;  // of its control while it is closed
    int screenEffect = 0;  // its opening: 0 at once, 1 window 325, 2 the show of its chapter, 3 window 455
    bool hasBlock = false, btnEffect = false;  // window 325 dims the screen; the button sparkles afterwards
    int preLvMin = 0, preLvMax = 0;  // while it is the next one to come; 0, 0: never

    bool isOnMainScreen() const { return ex.size() == 1 && !ex[0].uiId; }
};

class OpenFeaturesConfig {
public:
    static const std::vector<Feature>& getOpenList();  // in the table's order
    static const Feature* getFeaturesByOpenId(int openId);  // the first one; nothing for an unknown id
    // Those that may open when the role reaches a level (−n: its n-th career turn), hands in a main quest, or finishes a chapter.
    static std::vector<const Feature*> getFeaturesListByLev(int lev);
    static std::vector<const Feature*> getFeaturesListByTask(int taskBianhao);
    static std::vector<const Feature*> getFeaturesByChapter(int type, int index);
    // The feature behind a control of a window; without a module that of the main screen.
    static const Feature* getFeaturesByLayerName(std::string_view module, std::string_view control);
    static int getNpcOpen(std::string_view module);  // the level from which a window opens; 0: always
    static const Value& getShow();  // what is presented when it comes
};
