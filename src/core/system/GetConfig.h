// The data tables, read-only and shared: `GetConfig("msg")[7000]["text"]` reads config/msg.json.
#pragma once

#include <string_view>

#include "engine/base/Value.h"

// Loaded on first use. A table that is missing or unreadable is empty, with one line in the log. The
// reference stays good for the whole run, also after the table was read again.
const Value& GetConfig(std::string_view name);

// The next GetConfig reads the file afresh: after a patch. An empty name means all tables.
void reloadConfig(std::string_view name = "");
