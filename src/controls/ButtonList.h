// A short list of choices, one button each, that closes with the choice or a tap beside it.
//
//     UIManager::addTipLayer(std::make_unique<ButtonList>(4.5f, std::vector<ButtonList::Entry>{{"帮主", [=] { ... }}}));
#pragma once

#include "core/pop/UIer.h"

class ButtonList final : public UIer {
public:
    struct Entry {
        std::string text;
        std::function<void()> chosen;
    };
    // `rows`: how many are seen at once; more of them scroll.
    ButtonList(float rows, std::vector<Entry> entries);
};
