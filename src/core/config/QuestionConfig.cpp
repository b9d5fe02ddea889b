/*
 * Reads the quiz questions and settings straight from the `ques` table.
 */
#include "core/config/QuestionConfig.h"

#include "core/system/GetConfig.h"

const Value& QuestionConfig::getQuestion2(int bid) { return GetConfig("ques")["data"][bid]; }
const Value& QuestionConfig::getMisc() { return GetConfig("ques")["misc"]; }
