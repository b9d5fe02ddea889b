// The build configuration: set by autoconfig.json, which a patch may replace, then by the branding file.
#pragma once

#include <string>

class Value;

namespace autoconfig {

inline int RESVERSION = 0;  // resource version; 0: no patch check
inline std::string GATEWAY_HOST;  // where the server list comes from: "host[:port]"
inline bool GMMODE = false;
inline int LOGGER_LEVEL = 6;
inline bool SHOW_FPS = false;
inline bool PLATSDK = false;
inline std::string SEVERVERSION;
inline std::string MD5KEY;
inline bool IS_DEVELOPER_VERSION = false;
inline std::string GAME_NAME;
inline std::string DIFF_DIR_NAME;  // patch channel directory
inline std::string APPENVI;  // channel name
inline std::string GAME_ACCOUNT;  // fixed account of the desktop build
inline std::string COREPLAT;
inline std::string CUSTOM_MAP_PATH;  // a folder of map files that are being edited
inline std::string CENTER_HOST;  // the center server's base address
inline std::string PAY_TICKET;  // signs payment orders; a deployment setting
inline std::string CONTACT_TICKET;  // signs the question for the game master's contact; the same
inline std::string PAY_DESK;  // who takes payment orders of the desktop, which has no SDK: an address; "": nobody
inline std::string VOICE_DESK;  // who keeps voice messages where the device has no service for them: an address; "": nobody

// Reads autoconfig.json from the front of the search paths; what it lacks keeps its value.
void load();
// Takes settings over by their names. Those of the environment (JOURNEY_GATEWAY_HOST, ...) have the last word, for
// development.
void apply(const Value& settings);

}  // namespace autoconfig
