// Small texts that stay on the device from one run to the next.
#pragma once

#include <string>
#include <string_view>

class UserDefault {
public:
    static std::string get(std::string_view key, std::string_view absent = "");
    static void set(std::string_view key, std::string_view text);  // written to the file by the end of the step
    static void flush();
    static void reload();  // forgets what is in memory: after a change of the writable path
};
