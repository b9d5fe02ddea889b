// Tells about a skill wherever one is shown: in tips, and beside lists of skills. The layout has any of the controls Text_Title,
// Icon, Text_CD with Text_ShiJian, and the list ListView_Xia.
#pragma once

#include <string_view>

#include "core/config/SkillConfig.h"
#include "engine/base/Geometry.h"

class ListView;
class Node;

class SkillInfo {
public:
    static void show(Node& below, const SkillRow& skill, bool showLev = false);  // showLev: the level in place of the cool-down
    static void addText(ListView& list, std::string_view markup, Color color = {210, 242, 255});
};
