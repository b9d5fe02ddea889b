// A window of activities: each has a tab as long as it runs, with its red dot. The entries of an icon group (table `ui`, section
// `list`) that lead to the window are its tabs: their number, their activity and the module of their page.
//
//     class MergeHub final : public ActivityHub {
//     public:
//         explicit MergeHub(const Args& args)
//             : ActivityHub(578, args, [](int activity) { return merge().getMergeActivityRankTime(activity) >= 0; }, [](int tab) { return merge().redPointInfo[tab]; }) {}
//     };
//
// Without a wish it opens on the first tab with a red dot.
#pragma once

#include "core/pop/BaseWindow.h"

class ActivityHub : public BaseWindow {
public:
    using Has = std::function<bool(int of)>;
    ActivityHub(int uiId, const Args& args, const Has& isOn, const Has& isDue);

private:
    ActivityHub(int uiId, const Args& args, const Has& isDue, std::map<int, std::string> pages);
    void showDots();
    const Has isDue_;
};
