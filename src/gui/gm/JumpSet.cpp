// For those who tune the jumps over the maps: every jump point shows its id, and a panel sets how one jumps from it.
#include <cstdlib>

#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/Elem.h"
#include "core/scene/EntityManager.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TextField.h"
#include "gui/gm/GmCommands.h"
#include "scenes/MainScene.h"

namespace {

// The label is found again by its name, so a second run replaces the ids instead of stacking new
// labels on the old. An element without a config is skipped before its type is read.
void showIds() {
    constexpr const char* kName = "_jumpPointId";
    for (Elem& elem : EntityManager::getInstance().getElements()) {
        if (!elem.getConfig() || elem.getConfig()->type != GameConfig::ElemType::Jump) continue;
        if (Node* former = elem.child(kName)) former->removeFromParent();
        auto* id = elem.make<Label>(std::to_string(elem.getConfig()->bid), 24, Color{0, 0, 0});
        id->setName(kName);
        id->setShadow(true);
        id->setAnchor(0.5f, 1);
        id->setPosition(0, -20);
    }
}

void setJump(Node& panel) {
    // strtod gives 0 for an empty or non-numeric field and stops at the first character that
    // doesn't fit, so "12ab" reads as 12. The casts to int below cut off fractions: 12.7 becomes
    // 12.
    const auto number = [&](const char* field) { return std::strtod(control<TextField>(panel, field).text().c_str(), nullptr); };
    const int bid = static_cast<int>(number("JumpId"));
    const ElemRow::Jump jump{static_cast<int>(number("JumpAction")), number("JumpTime"), static_cast<float>(number("JumpHeight"))};
    Logger::info(fmt::format("跳跃点 {}: {}, {}, {}", bid, jump.action, jump.seconds, jump.height));
    // A refused jump ends here, with the focus and the map's config left as they were.
    if (!ObjectsConfig::setJump(bid, jump)) return;
    if (TextField* field = TextField::focused()) field->blur();
    MapConfig::forget(GetMainScene()->getMapID());
}

}  // namespace

void jumpSet() {
    showIds();
    if (Node* former = GetMainScene()->child("_jumpSetPanel")) former->removeFromParent();
    Node* panel = GetMainScene()->add(Layout::build("GM.TiaoYue"), 999);
    panel->setPosition(0, 0);
    // The button belongs to the panel, so the captured pointer is good for as long as the button
    // can be tapped.
    control(*panel, "ButtonSet").onTap([panel] { setJump(*panel); });
}
