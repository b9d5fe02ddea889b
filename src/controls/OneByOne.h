// What was won appears one after another, each large at first and then in its place with a flash.
//
//     OneByOne::in(list, rewards_.size(), [this](Node& place, int i) { RewardIcons::in(place, rewards_[i], kUi); });
//     for (size_t i = 0; i < icons.size(); ++i) OneByOne::land(*icons[i], i * 0.13);       // icons that have their places
//
// Filling or clearing the list ends what has not come yet.
#pragma once

#include <functional>

class ListView;
class Node;

class OneByOne {
public:
    static constexpr int kPerLine = 7, kLineHeight = 110;

    // In the middle of an upright list, line by line. `show` fills an empty place when its turn comes, or removes it.
    static void in(ListView& list, size_t count, std::function<void(Node& place, int index)> show);
    // It stands in the middle of its place; until then it is not seen.
    static void land(Node& thing, double after = 0, float from = 1.5f, double seconds = 0.15);
};
