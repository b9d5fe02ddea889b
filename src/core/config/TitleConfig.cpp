/*
 * Looks up titles, their types and rank titles in the `title` and `touxian` tables, without
 * keeping anything itself.
 */
#include "core/config/TitleConfig.h"

#include "core/system/GetConfig.h"

int TitleConfig::getTypeCount() { return static_cast<int>(GetConfig("title")["titleType"].size()); }

// Types count from 1 and list positions from 0, so type 1 is at position 0.
const Value& TitleConfig::getTypeInfoByType(int type) { return GetConfig("title")["titleType"].at(static_cast<size_t>(type) - 1); }

const Value& TitleConfig::getAllTitleInfo() { return GetConfig("title")["titleData"]; }
const Value& TitleConfig::getTitleInfoByBid(int bid) { return getAllTitleInfo()[bid]; }
const Value& TitleConfig::getTouxian(int64_t touxian) { return GetConfig("touxian")["data"][touxian]; }
