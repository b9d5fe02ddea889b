// Five sparks appear over the right half of a page and fly into a place of it, one after another: what was taken apart becomes essence.
#pragma once

#include <functional>
#include <vector>

#include "engine/node/Node.h"

class SparkFlight final : public Owner {
public:
    SparkFlight(Node& page, Vec2 to) : page_(page), to_(to) {}  // `to`: from the middle of the page
    void play(std::function<void()> done = {});  // those of the last play that don't fly yet go

private:
    Node& page_;
    const Vec2 to_;
    std::vector<Weak<Node>> waiting_;
    int plays_ = 0;
};
