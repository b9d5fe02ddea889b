/*
 * Plays a chat face: the constructor collects numbered pictures up to the first missing file, and
 * step picks one by the time passed.
 */
#include "core/figure/ChatExpAnim.h"

#include "core/system/GetConfig.h"
#include "engine/host/Files.h"

namespace {
constexpr double kFrame = 0.175;
}

ChatExpAnim::ChatExpAnim(int id) {
    const Value& row = GetConfig("expression")[id];
    const std::string picture = row ? row["resId"].toText() : std::to_string(id);
    const auto frame = [&](size_t number) { return "expAnim" + picture + "_" + std::to_string(number) + ".png"; };
    // Added unchecked, so frames_ is never empty and step can divide by its size.
    frames_.push_back(frame(1));
    while (Files::exists(frame(frames_.size() + 1))) frames_.push_back(frame(frames_.size() + 1));
    setPicture(frames_[0]);
    setStepping(frames_.size() > 1);
}

void ChatExpAnim::step(double elapsed) {
    time_ += elapsed;
    // With three frames, 0.6 s gives 3 % 3 = 0, the first again.
    const size_t now = static_cast<size_t>(time_ / kFrame) % frames_.size();
    if (now != shown_) setPicture(frames_[shown_ = now]);
}
