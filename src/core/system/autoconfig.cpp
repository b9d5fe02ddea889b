/*
 * Fills the global settings from a map by way of one table that pairs names with the addresses of
 * variables. load parses the JSON file and passes it to apply, which walks the table, converts by
 * the variable's type and lets the environment override. A name that is not in the table has no
 * effect.
 */
#include "core/system/autoconfig.h"

#include <cstdlib>
#include <variant>

#include "engine/base/Logger.h"
#include "engine/base/Value.h"
#include "engine/host/Files.h"

namespace {

// The pointer's type picks the `set` overload, so a setting of a new type needs both a variant
// member and an overload.
struct Setting {
    const char* name;
    std::variant<int*, bool*, std::string*> place;
};

const Setting kSettings[] = {
    {"RESVERSION", &autoconfig::RESVERSION},
    {"GATEWAY_HOST", &autoconfig::GATEWAY_HOST},
    {"GMMODE", &autoconfig::GMMODE},
    {"LOGGER_LEVEL", &autoconfig::LOGGER_LEVEL},
    {"SHOW_FPS", &autoconfig::SHOW_FPS},
    {"PLATSDK", &autoconfig::PLATSDK},
    {"SEVERVERSION", &autoconfig::SEVERVERSION},
    {"MD5KEY", &autoconfig::MD5KEY},
    {"IS_DEVELOPER_VERSION", &autoconfig::IS_DEVELOPER_VERSION},
    {"GAME_NAME", &autoconfig::GAME_NAME},
    {"DIFF_DIR_NAME", &autoconfig::DIFF_DIR_NAME},
    {"APPENVI", &autoconfig::APPENVI},
    {"GAME_ACCOUNT", &autoconfig::GAME_ACCOUNT},
    {"COREPLAT", &autoconfig::COREPLAT},
    {"CUSTOM_MAP_PATH", &autoconfig::CUSTOM_MAP_PATH},
    {"VOICE_DESK", &autoconfig::VOICE_DESK},
    {"CENTER_HOST", &autoconfig::CENTER_HOST},
    {"PAY_TICKET", &autoconfig::PAY_TICKET},
    {"CONTACT_TICKET", &autoconfig::CONTACT_TICKET},
    {"PAY_DESK", &autoconfig::PAY_DESK},
};

void set(int& place, const Value& value) { place = value.toInt(place); }
// Text is true only as "true" or "1". Environment values come as text, so "yes" or "TRUE" switches
// a setting off.
void set(bool& place, const Value& value) { place = value.isText() ? value.text() == "true" || value.text() == "1" : value.toBool(); }
void set(std::string& place, const Value& value) { place = value.toText(); }

}  // namespace

void autoconfig::load() {
    std::string error;
    const Value file = Value::parseJson(Files::read("autoconfig.json").value_or(""), &error);
    // No return follows: apply still takes the environment's settings and sets the log level.
    if (!file.isMap()) Logger::error("autoconfig.json can't be read, the settings stay as they are:", error);
    apply(file);
}

void autoconfig::apply(const Value& settings) {
    for (const Setting& setting : kSettings)
        std::visit(
            [&](auto* place) {
                if (const Value& value = settings[setting.name]) set(*place, value);
                // Read again at each apply, so a later source can't undo it. An empty variable
                // still counts as set.
                if (const char* text = std::getenv((std::string("JOURNEY_") + setting.name).c_str())) set(*place, Value(text));
            },
            setting.place);
    Logger::setLevel(LOGGER_LEVEL);
}
