/*
 * Carries out a text file of commands, one after another, on the running scene. The constructor
 * loads the lines and hands `step` to Steps; each call splits the line at `at_` and passes it to
 * `perform`, which answers Done, NotYet or Wrong. NotYet repeats the same line on the next call,
 * Done moves `at_` on, and a failure sets `failed_` and quits the app. `steps_` counts the calls a
 * line has had, and serves as the clock for patience, `sleep` and `drag` alike.
 */
#include "PlayScript.h"

#include <cstdio>
#include <fstream>

#include "core/system/App.h"
#include "engine/base/Format.h"
#include "engine/host/Steps.h"
#include "engine/node/Stage.h"
#include "engine/ui/TextField.h"

namespace {

constexpr int kSteps = 60;  // a second
constexpr int kPatience = 20;  // seconds, where the line names none
constexpr int kStroke = 12;  // steps in which a finger has got there

// A point as pictures count it, from the upper left.
Vec2 pointOf(const std::vector<std::string>& words, size_t at) {
    const auto number = [&](size_t i) { return i < words.size() ? std::strtof(words[i].c_str(), nullptr) : 0; };
    // Stage counts y from below: on a stage 720 high, "touch 640 300" lands at y 420. A missing
    // word counts as 0.
    return {number(at), Stage::size().height - number(at + 1)};
}

// A page behind another tab may have a control of that name, too.
Node* shown(const std::string& name, Node* from) {
    // A hidden node rules out its whole subtree.
    if (!from || !from->isVisible()) return nullptr;
    if (from->name() == name) return from;
    for (const auto& child : from->children())
        if (Node* found = shown(name, &*child)) return found;
    return nullptr;
}

}  // namespace

PlayScript::PlayScript(const std::string& file) {
    std::ifstream in(file);
    failed_ = !in;
    // Lines that are empty without their comment are dropped, as `step` and `perform` rely on a
    // first word.
    for (std::string line; std::getline(in, line);)
        if (line = trimText(line.substr(0, line.find('#'))); !line.empty()) lines_.push_back(line);
    if (failed_) std::fprintf(stderr, "play: %s can't be read\n", file.c_str());
    else Steps::add(*this, [this] { return step(); });
}

bool PlayScript::step() {
    if (at_ >= lines_.size()) return false;
    std::vector<std::string> words = splitText(lines_[at_], ' ');
    std::erase(words, "");
    const Result result = perform(words);
    const int patience = words.size() > 2 ? static_cast<int>(parseWhole(words.back(), kPatience)) : kPatience;
    // "wait X 2" fails on its 120th try. The count must come first in this condition: `sleep` and
    // `drag` skip the limit but still need it to end.
    if (result == Result::NotYet && (++steps_ < patience * kSteps || words[0] == "sleep" || words[0] == "drag")) return true;
    if (result != Result::Done) {
        std::fprintf(stderr, "play: line '%s' failed\n", lines_[at_].c_str());
        failed_ = true;
        App::quit();
        return false;
    }
    std::printf("play: %s\n", lines_[at_].c_str());
    std::fflush(stdout);
    steps_ = 0;
    return ++at_ < lines_.size();
}

PlayScript::Result PlayScript::perform(const std::vector<std::string>& words) {
    const std::string& what = words[0];
    const std::string name = words.size() > 1 ? words[1] : "";
    if (what == "quit") return App::quit(), Result::Done;
    if (name.empty()) return Result::Wrong;
    if (what == "sleep") return steps_ >= std::strtod(name.c_str(), nullptr) * kSteps ? Result::Done : Result::NotYet;
    if (what == "picture") return Stage::savePicture(name) ? Result::Done : Result::Wrong;
    if (what == "touch") {
        Stage::touch(Touch::Begin, pointOf(words, 1));
        Stage::touch(Touch::End, pointOf(words, 1));
        return Result::Done;
    }
    if (what == "drag") return drag(pointOf(words, 1), pointOf(words, 3), words.size() > 5 ? std::strtod(words[5].c_str(), nullptr) : 0);
    if (what == "scene") return App::CURRENT_SCENE_NAME() == name ? Result::Done : Result::NotYet;

    Node* node = shown(name, Stage::scene());
    // An unknown command whose second word names no visible control also waits here until patience
    // runs out.
    if (!node) return Result::NotYet;
    if (what == "wait") return Result::Done;
    if (what == "tap") return node->tap(), Result::Done;
    if (what == "type") {
        auto* field = dynamic_cast<TextField*>(node);
        if (!field) return Result::Wrong;
        field->focus();
        field->type(words.size() > 2 ? words[2] : "");
        return Result::Done;
    }
    return Result::Wrong;
}

PlayScript::Result PlayScript::drag(Vec2 from, Vec2 to, double seconds) {
    // From x 150 to 230, step 6 is at 190 and step 12 at 230; after that the finger rests without
    // further events.
    if (steps_ == 0) Stage::touch(Touch::Begin, from);
    else if (steps_ <= kStroke) Stage::touch(Touch::Move, from + (to - from) * (static_cast<float>(steps_) / kStroke));
    // Never lifts before the stroke is complete: 0 seconds end at step 12, 3 seconds at step 180.
    if (steps_ < std::max<double>(kStroke, seconds * kSteps)) return Result::NotYet;
    Stage::touch(Touch::End, to);
    return Result::Done;
}
