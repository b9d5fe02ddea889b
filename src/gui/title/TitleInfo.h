// Everything about one title: how it looks, where it comes from, how long it lasts and what it adds.
#pragma once

#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"

class TitleInfo : public UIer {
public:
    explicit TitleInfo(const Args& args = {});  // a title's id, if it is known already
    void show(int bid);

private:
    void wear();
    int bid_ = 0;
    const AskOnce ask_{*this};  // or a double tap would take it off again
};
