// Skill chapters, which teach the role its skills, and the potentials of learned skills.
#pragma once

#include <deque>
#include <functional>
#include <map>

#include "core/config/Hooks.h"
#include "core/system/Service.h"
#include "core/system/Session.h"

namespace msg {
class s10654;
class s10655;
class s10657;
class s10658;
}

// Whether a chapter opens features, so that EVENT_CHAPTER_NEW_OPEN announces it and its show is left to them.
namespace Hooks {
inline Hook<bool(int type, int index)> opensFeatures{false};  // by NewFunctionManager
}

// The quest that waited for a chapter, or for its show, goes on.
class ChapterQuests : public Service<ChapterQuests> {  // by TaskLogic
public:
    virtual void resumeTask(int type, int index) = 0;
};

class ChapterController final : public Ctrl<ChapterController> {
public:
    ChapterController();

    // --- Chapters, by GameConfig::ChapterType and index. EVENT_CHAPTER_INFO_INIT and EVENT_CHAPTER_INFO_UPDATE tell of them.
    // status: a GameConfig::ChapterStatus.
    struct Chapter {
        int index = 0, status = 0, proc = 0, lev = 0;
    };
    bool chapterInit = false;  // the server has told
    std::map<int, std::map<int, Chapter>> chapterDict;
    const Chapter* getChapterByIndex(int type, int index) const;  // nothing where the role has none
    const Chapter* getCurChapterByType(int type) const;  // the last one
    bool isObtainChapter(int type, int index) const;
    void c10654();
    void c10656(int type, int index);

    // --- The show of new chapters: one at a time, and none in a dungeon
    struct Show {  // also the data of EVENT_CHAPTER_NEW_OPEN
        int type = 0, index = 0;
        std::function<void()> ended = {};  // however it did
    };
    bool playChapterSkilling = false;  // while it plays, quests and talks wait
    std::deque<Show> chapterShowList;  // those to come
    void addShow(Show show);
    void openChapterShow();  // the next one, unless something else is shown
    void showEnded(const Show& show);  // however it did

    // --- Potentials, by skill and stage
    std::map<int, std::map<int, int>> chapterSkillDict;  // their levels
    std::map<int, std::map<int, int>> skillTalent;  // levels of the talents that act on a skill, by talent
    std::map<int, std::map<int, bool>> chapterPotentRed;  // a stage can be raised
    bool canUpgradeRed = false;  // any of them
    int getPotentialLev(int skillBid, int stage) const;
    bool isPotentialDue(int skillBid, int stage = 0) const;  // 0: any
    int getSkillCDCut(int skillBid) const;  // milliseconds that potentials and talents add to a cool-down; below 0: it is shorter
    void c10657();
    void c10658(int skillBid, int index, int itemBid = 0, int num = 0);  // raises a stage, with books for better chances

private:
    void s10654(const msg::s10654& d);
    void s10655(const msg::s10655& d);
    void s10657(const msg::s10657& d);
    void s10658(const msg::s10658& d);
    void chapterDone(int type, const Chapter& chapter);
    void checkPotentialRed(int skillBid = 0);  // 0: all
    bool canRaise(int skillBid, int stage) const;
};
