// A big prize on show: a scripture that opens a chapter, or a pet with its skills. The layout includes CommonUI.DaJiang.
//
//     showChapterPrize(*this, ChapterConfig::getChapterInfoByIndex(1, 1004), "赠悟道残篇");
//     showPetPrize(*this, PetConfig::getDataByBid(10012));
#pragma once

#include <string>

class UIer;
class Value;

void showChapterPrize(UIer& page, const Value& chapter, const std::string& markup);
void showPetPrize(UIer& page, const Value& pet);
