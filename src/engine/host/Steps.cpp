#include "engine/host/Steps.h"

namespace {

struct Work {
    Life owner;
    std::function<bool()> step;
};
std::vector<Work> works;

}  // namespace

void Steps::add(Owner& owner, std::function<bool()> step) { works.push_back({owner.life(), std::move(step)}); }

void Steps::run() {
    // What a slice adds lands in the emptied list and waits for the next step.
    std::vector<Work> now = std::exchange(works, {});
    std::erase_if(now, [](Work& work) { return work.owner.over() || !work.step(); });
    std::vector<Work> added = std::exchange(works, std::move(now));
    std::move(added.begin(), added.end(), std::back_inserter(works));
}
