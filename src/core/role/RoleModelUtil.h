// The large models of players in windows, dressed as their appearance says.
#pragma once

#include <memory>

#include "core/figure/DrawObject.h"
#include "core/scene/SceneVo.h"

class RoleModelUtil {
public:
    static std::unique_ptr<DrawObject> getBigModelByAnimates(int career, const Appearances& animates);
    static std::unique_ptr<DrawObject> getRoleBiGModel();  // the own role as it looks now
    // Puts single changes on a model that shows already; other keys than those of the model's parts do nothing.
    static void dress(DrawObject& model, int career, const Appearances& changes);
    // The large model of a weapon's or cloth's id as the map shows it; 0: the career's usual one.
    static int bigModelId(int career, int look, int64_t id);
};
