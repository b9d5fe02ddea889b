// The lines that testers order, from the console or from a test. Some the client carries out itself, all others go to the server.
#pragma once

#include <string>
#include <string_view>

void c11016(const std::string& line);

void jumpSet();  // the panel that tunes jumps

// Adds what this run has loaded to the list of the files that a small build for that platform ("ios", "android") takes along.
void exportUsedResInfo(std::string_view platform);
