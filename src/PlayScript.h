// Plays the game from a text file: for the check that the program runs as a whole, and for pictures of it.
//
//     wait Button_Enter 20          # until the control shows, at most so many seconds
//     tap Button_Enter
//     type InputName 悟空
//     scene MainScene 30
//     touch 640 300                 # a point of the screen, from the upper left
//     drag 150 570 230 570 3        # there at once, and held to the end of the three seconds
//     sleep 2
//     picture city.png
//     quit
#pragma once

#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Owner.h"

class PlayScript final : public Owner {
public:
    explicit PlayScript(const std::string& file);  // lines that make no sense fail when their turn comes
    bool failed() const { return failed_; }
    bool finished() const { return !failed_ && at_ >= lines_.size(); }

private:
    bool step();  // false when all is done
    enum class Result { Done, NotYet, Wrong };
    Result perform(const std::vector<std::string>& words);
    Result drag(Vec2 from, Vec2 to, double seconds);
    std::vector<std::string> lines_;
    size_t at_ = 0;
    int steps_ = 0;  // since the line began
    bool failed_ = false;
};
