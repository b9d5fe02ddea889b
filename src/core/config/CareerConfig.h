// The careers, their stages (`turnNum`: 0 is the base career), the meridians and the talents.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"

struct TalentRow {
    int id;
    Value row;
};

class CareerConfig {
public:
    // Nothing for a career or stage that the table lacks.
    static const Value& getCareerConf(int career, int turnNum);
    static const Value& getAllCreateCareer();
    static const Value& getCreateCareerConf(int career, int turnNum);
    static const Value& getCareerMisc();

    // Career 0 is the own one. "" where there is none.
    static const std::string& getCareerName(int career, int turnNum);
    static const std::string& getCareerImg(int career, int turnNum);  // "UIImages/" + it + ".png"
    static int getCareerSubLev(int turnNum);  // the level that the own career asks for at that stage

    static const Value& getMeridianList();
    static const Value& getMeridianById(int id);
    static TalentRow getTalentDataById(int id);  // its row is nothing for an unknown id
    static std::vector<TalentRow> getTalentDataByType(int type);  // as they stand in the tree
};
