// Plays the game from a text file: for the check that the program runs as a whole, and for pictures of it.
//
//     wait Button_Enter 20          # until the control shows, at most so many seconds
//     tap Button_Enter
//     type InputName 悟空
//     scene MainScene 30
//     sleep 2
//     picture city.png
//     quit
#pragma once

#include <string>
#include <vector>

#include "engine/base/Owner.h"

class PlayScript final : public Owner {
public:
    explicit PlayScript(const std::string& file);      // lines that make no sense fail when their turn comes
    bool failed() const { return failed_; }
    bool finished() const { return !failed_ && at_ >= lines_.size(); }

private:
    bool step();                                       // false when all is done
    enum class Result { Done, NotYet, Wrong };
    Result perform(const std::vector<std::string>& words);
    std::vector<std::string> lines_;
    size_t at_ = 0;
    int steps_ = 0;                                    // since the line began
    bool failed_ = false;
};
