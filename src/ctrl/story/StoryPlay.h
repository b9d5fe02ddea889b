// A plot on the map: figures of its own that walk and speak, and effects. It takes nothing from the player. What it has placed
// and what was still to come end with it.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "core/system/Listening.h"
#include "engine/base/Value.h"
#include "engine/node/Node.h"

class StoryPlay final : public Listening<Owner> {
public:
    StoryPlay(const Value& steps, std::function<void()> ended);
    ~StoryPlay() override;

private:
    void createAction(const Value& action);
    void placeActor(const Value& arge);
    void placeEffect(const Value& arge);
    std::map<std::string, Weak<Node>> actors_;  // by the key that the table gives them
};
