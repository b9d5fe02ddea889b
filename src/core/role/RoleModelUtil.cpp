/*
 * Builds the large player models from a career and a list of appearances. getBigModelByAnimates
 * first puts on the career's usual weapon, cloth and off hand, then lays the given changes over
 * them, so a part that the changes leave out keeps its usual look.
 */
#include "core/role/RoleModelUtil.h"

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "ctrl/role/RoleController.h"

namespace Look = GameConfig::Look;

namespace {

constexpr int kLarge = 50, kLargeWing = 200;  // what the large models' frame sets add to the small ones'

}  // namespace

// A positive id gets 50 added, so 1234 becomes 1284; otherwise the career's usual id is taken. If
// that is 0, the result stays 0 and does not become 50.
int RoleModelUtil::bigModelId(int career, int look, int64_t id) {
    const int small = id > 0 ? static_cast<int>(id) : GameConfig::CareerBaseFashion(career, look);
    return small ? small + kLarge : 0;
}

std::unique_ptr<DrawObject> RoleModelUtil::getBigModelByAnimates(int career, const Appearances& animates) {
    auto model = DrawObject::create(GameConfig::ObjectType::PLAYER);
    dress(*model, career, {{Look::Weapon, 0}, {Look::Cloth, 0}, {Look::OffHand, 0}});
    dress(*model, career, animates);
    return model;
}

std::unique_ptr<DrawObject> RoleModelUtil::getRoleBiGModel() {
    const RoleController& role = RoleController::getInstance();
    return getBigModelByAnimates(role.roleBaseVo.career, role.roleOtherVo.animate);
}

void RoleModelUtil::dress(DrawObject& model, int career, const Appearances& changes) {
    for (const auto& [key, id] : changes) switch (key) {
            case Look::Weapon: model.set(DrawObjectType::MAINHAND_WEAPON, bigModelId(career, key, id)); break;
            case Look::Cloth: model.set(DrawObjectType::CLOTH, bigModelId(career, key, id)); break;
            case Look::OffHand: model.set(DrawObjectType::OFFHAND_WEAPON, bigModelId(career, key, id)); break;
            case Look::RankTitle: model.set(DrawObjectType::TITLE, static_cast<int>(id)); break;
            case Look::Talisman: model.set(DrawObjectType::TALISMAN, static_cast<int>(id)); break;
            case Look::Wing: {
                // The id is the key of a wing row, not a model: a resId of 31 gives 231, and 0
                // stays 0.
                const int resId = GetConfig("wing")["wingData"][id]["resId"].toInt();
                model.set(DrawObjectType::WING, resId ? resId + kLargeWing : 0);
                break;
            }
            default: break;
        }
}
