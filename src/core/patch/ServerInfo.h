// What the gateway says before the login: the game's servers, and where patches come from.
#pragma once

#include <climits>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct ServerInfo {
    struct Server {
        std::string srv_id, srv_name;
        std::string status;  // GameConfig::ServerStatus
        int64_t maintain_ts = 0;  // end of the maintenance
        std::string host, ip;  // phones connect to the host, the desktop to the address
        std::vector<int> port;  // one of them
        std::string server_key;  // stays in memory
        bool is_pre_update = false;  // takes patches of the pre-release channel
    };

    static inline std::vector<Server> all_srvs;
    static inline std::string host_diff;  // versions and patch lists
    static inline std::string host_app_dowload;  // patch archives
    static inline std::string notice;
    static inline int openDays = INT_MAX;  // of the server last played on, in this run of the game

    // Takes the gateway's answer over. False, and nothing changed, for an answer that is not of its form.
    static bool read(std::string_view json);
    static const Server* find(std::string_view srvId);  // nothing for an unknown one
};
