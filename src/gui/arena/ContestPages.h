// What the windows of contests with dans and seasons have in common. The peak arena's hand in its own ContestConfig, its record of the
// role, and how rewards are claimed.
#pragma once

#include "controls/Goals.h"
#include "core/config/ContestConfig.h"

// The dan's picture on an Image, and the score on the layout part DianFengJingJi.FenShu, as far as the next dan. Nothing changes for an
// unknown dan but the score.
void showDan(UIer& page, const ContestConfig& contest, Image& picture, int danId, int64_t scores);

// The chests for taking part, for a GoalBar: each is for so many fights a day.
std::vector<Goal> joinGoals(const ContestConfig& contest, const std::map<int, int>& states);

// The rewards that a season's points bring, each claimed once: those that wait come first.
class ExploitPage : public UIer {
protected:
    // `reach`: what stands before a reward's points. The line below the list is the layout's, "Text_gongxun_0" and the points.
    ExploitPage(const ContestConfig& contest, int uiId, std::string reach, std::function<void(int exploit)> claim);
    void show(int64_t points, const std::map<int, int>& states);

private:
    const ContestConfig contest_;
    const std::string reach_;
    GoalRows goals_;
};

// What the season's end will bring, by rank and by dan, to who has fought often enough.
class SeasonGoalPage : public UIer {
protected:
    // `violets`: rows with a violet flag, after the red and the yellow one.
    SeasonGoalPage(const ContestConfig& contest, int uiId, int fights, int violets);
};
