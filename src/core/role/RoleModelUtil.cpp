#include "core/role/RoleModelUtil.h"

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "ctrl/RoleController.h"

namespace {

constexpr int kWing = 5, kMainHand = 10, kCloth = 11, kOffHand = 15, kTitle = 20, kTalisman = 23;
constexpr int kLarge = 50, kLargeWing = 200;               // what the large models' frame sets add to the small ones'

}  // namespace

int RoleModelUtil::bigModelId(int career, int showKey, int64_t id) {
    const int small = id > 0 ? static_cast<int>(id) : GameConfig::CareerBaseFashion(career, showKey);
    return small ? small + kLarge : 0;
}

std::unique_ptr<DrawObject> RoleModelUtil::getBigModelByAnimates(int career, const Appearances& animates) {
    auto model = DrawObject::create(GameConfig::ObjectType::PLAYER);
    dress(*model, career, {{kMainHand, 0}, {kCloth, 0}, {kOffHand, 0}});
    dress(*model, career, animates);
    return model;
}

std::unique_ptr<DrawObject> RoleModelUtil::getRoleBiGModel() {
    const RoleController& role = RoleController::getInstance();
    return getBigModelByAnimates(role.roleBaseVo.career, role.roleOtherVo.animate);
}

void RoleModelUtil::dress(DrawObject& model, int career, const Appearances& changes) {
    for (const auto& [key, id] : changes) switch (key) {
        case kMainHand: model.set(DrawObjectType::MAINHAND_WEAPON, bigModelId(career, key, id)); break;
        case kCloth: model.set(DrawObjectType::CLOTH, bigModelId(career, key, id)); break;
        case kOffHand: model.set(DrawObjectType::OFFHAND_WEAPON, bigModelId(career, key, id)); break;
        case kTitle: model.set(DrawObjectType::TITLE, static_cast<int>(id)); break;
        case kTalisman: model.set(DrawObjectType::TALISMAN, static_cast<int>(id)); break;
        case kWing: {
            const int resId = GetConfig("wing")["wingData"][id]["resId"].toInt();
            model.set(DrawObjectType::WING, resId ? resId + kLargeWing : 0);
            break;
        }
        default: break;
    }
}
