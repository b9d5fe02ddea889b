// Records what the player says: mono, 16 bits, as a WAV file.
#pragma once

#include <string>

class Microphone {
public:
    static bool start();  // false: there is none
    static std::string stop();  // the file's bytes; "" when nothing was recorded
    static void useFile(const std::string& wav);  // "hears" these bytes from now on, for tests; "": the device's own again
    static double seconds(const std::string& wav);  // how long such a file plays; 0 for anything else
};
