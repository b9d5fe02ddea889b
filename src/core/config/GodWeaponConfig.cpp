/*
 * Looks up divine weapons, turning a type from 1 into a position from 0.
 */
#include "core/config/GodWeaponConfig.h"

#include "core/system/GetConfig.h"

const Value& GodWeaponConfig::getAllWeapon() { return GetConfig("godWeapon"); }
const Value& GodWeaponConfig::getWeapon(int type) { return getAllWeapon().at(static_cast<size_t>(type) - 1); }
