// The skill chapters, which teach the skills, and the potentials of skills. Chapters are known by their type
// (GameConfig::ChapterType) and index.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/config/Effects.h"

// What it takes to raise a potential from one level to the next.
struct PotentialLevel {
    explicit PotentialLevel(const Value& row);
    int rate = 100;  // per cent of success without a book
    struct Cost {
        int code;
        int64_t num;
    };
    std::vector<Cost> assets, itemCost;  // currencies by their code; items
    // So many of them add that much to the rate.
    struct Book {
        int itemBid;
        int num, rate;
    };
    std::vector<Book> item;
};

struct PotentialStage {
    PotentialStage(int index, const Value& stage, const Value& own);
    int index = 1;  // from 1
    std::string name;
    // kind: a GameConfig::ChapterCondType; stage: that of PLevel.
    struct Cond {
        int kind, stage, lev;
    };
    std::vector<Cond> cond;  // the role's level comes first
    std::vector<PotentialLevel> list;  // by the level that the stage has, without the top one
    int topLev() const { return static_cast<int>(list.size()); }
    std::string desc(int lev) const;  // what it does on that level
    Effects effects(int lev) const;  // in fights; nothing where it shortens the cool-down

private:
    std::string desc_, effect_;
    double step_ = 0;  // more with each level
};

class ChapterConfig {
public:
    // A chapter's row: `titleTask` is its name, `mapBid`, `task`, ...; nothing for an unknown one. That of a type holds them as its `list`.
    static const Value& getChapterInfoByIndex(int type, int index);
    static const Value& getChapterInfoByType(int type);
    static int getSkill(const Value& chapter, int career);  // that it teaches; 0: none
    static std::string getSkillButton(
        const Value& chapter);  // of the skill bar, where the new skill stands; "": its `flyAction` names an icon

    struct Taught {
        int skillBid, chapType, sessionIndex;
    };
    static std::vector<Taught> getSkillsByCareer(int career);  // of all chapters, in their order
    static std::vector<Taught> getAllSkillWithPotential(int career);
    static std::vector<int> getCanUplvSkillsByCareer(int career);

    static const std::vector<PotentialStage>& getPotentialBySkill(int bid);  // empty for a skill without
    static const PotentialStage* getPotentialStage(int bid, int index);
    // Milliseconds that potentials and talents add to a skill's cool-down; below 0: it is shorter. Their levels by stage and by talent.
    static int getSkillCDCut(int bid, const std::map<int, int>& potentials, const std::map<int, int>& talents);

    // The scriptures: tasks in classes, each of which grants a chapter or a pet when all of it is done.
    static const Value& getLookClassList();  // the classes by their id
    static const Value& getLookChapterByClass(int classId);  // nothing for an unknown one; `list` holds its scriptures
    static const Value& getLookChapterById(int id);
};
