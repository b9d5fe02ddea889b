// All windows by their module names: what UIer::define fills. Tests put it back after they have put others in their place.
#pragma once

#include <map>

#include "core/pop/UIer.h"

std::map<std::string, UIer::Maker, std::less<>>& windowModules();
