// The titles that the role owns and the one it shows, and its rank title.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/system/Session.h"

struct TitleGroup {
    std::vector<int> group;  // title ids
    std::string name;
    int type = 0;
};

class TitleController final : public Ctrl<TitleController> {
public:
    TitleController();

    int chooseTitleBid = 0;  // the one that shows, 0 for none
    std::vector<int> titleList;  // owned: the shown one first, the others by their ids
    std::map<int, int64_t> titleTagTable;  // owned: when they end, in server time; 0: never
    std::map<int, std::vector<int>> typeList;  // all of a type, the owned ones first
    std::map<int, int> typeOwnNum;
    std::vector<int> allTitleList;  // the same over all types
    std::vector<TitleGroup> getTitleGoupList() const;  // by type, without what shows only to its owner
    std::vector<TitleGroup> getAchiveTitleGroupList() const;  // the owned ones by type

    // Answers come with EVENT_NETWORK_TITLE: msg::s12801, msg::s12802, msg::s12803 or msg::s12810.
    void c12801();
    void c12802(int bid);  // shows it
    void c12803(int bid);  // shows none
    void c12804();
    void c12810();  // rises to the next rank title

    static int getTouxian();  // the present rank title, 0 for none
    // The next rank title can be had. `touxian`: the present one, when it is known before the role's looks tell.
    bool getTouxianRedPoint(std::optional<int> touxian = {}) const;

private:
    void sortTitles();
    void resetTypeList();
    void touxianForceUp(std::optional<int> touxian);
    std::optional<int> newTouxian_;  // during a check
};
