// The materials of a page that feeds something: each in its slot with how many are held, one of them chosen, at first the last that
// is held. A tap chooses another one; on the chosen one it tells about it. The counts follow the bag.
//
//     MaterialChoice materials_{*this, "Image_item", kUi, [this](const std::string& name) { setText("Text_title", "使用" + name); }};
//     ...
//     materials_.show({20741, 20742, 20743});               // in the slots Image_item1, 2 and 3
//     c13902(materials_.chosen(), 1);                       // materials_.held(): all of them
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "core/pop/UIer.h"

class MaterialChoice {
public:
    MaterialChoice(UIer& page, std::string_view slots, int fromUI, std::function<void(const std::string& name)> chosen = {});

    void show(const std::vector<int>& bids);  // for another thing to be fed: chooses anew
    int chosen() const { return chosen_; }  // 0: there is none
    int64_t held() const;  // of the chosen one

private:
    void choose(int bid);
    void refresh();

    std::vector<Node*> slots_;
    std::vector<int> bids_;
    const int fromUI_;
    const std::function<void(const std::string&)> told_;
    int chosen_ = 0;
};
