// Lines that drift over the screen from right to left: what other players have won.
//
//     BarrageManager::pushNewBarrage({{.str = "恭喜<font color='#FFA650'>悟空</font>…"}});
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

class BarrageManager {
public:
    struct Line {
        std::string str;  // with markup
        Color color{240, 250, 255, 255};
        int size = 22;
    };
    static void pushNewBarrage(std::vector<Line> lines, int uiLevel = 300);  // behind those that still wait
    static void pushNewBarrage(std::map<int, std::vector<Line>> groups, int uiLevel);  // a lane for each group, from 1 on
    static void addBarrage(Line line);  // only while one runs
    static void clearCurrBarrage();
    static void clearAllBarrage();

    static void setBarrageState(bool visible);  // holds for those to come, too
    static bool isBarrageVisible();
};
