/*
 * Builds a row for each fighter on one of two sides, lets both sides slide in from beyond the
 * screen, and closes itself after a fixed time. The constructor does all of it; nothing is updated
 * later. The caller's callback runs just before the table closes, so the next step can start from
 * there.
 */
#include "gui/arena/VersusTable.h"

#include "core/figure/FrameAnimator.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "engine/ui/Layout.h"

namespace {

constexpr int kSwordsman = 40050, kLady = 40051;  // frame sets
constexpr int kRightDown = 1, kLeftDown = 3;  // where they look
constexpr int kPower = 33;  // a text
constexpr double kSlides = 0.5, kStands = 2;

}  // namespace

VersusTable::VersusTable(const std::vector<Fighter>& fighters, std::function<void()> then)
    : UIer("YingXiongShiLianChang.YingXiongDuiZhen") {
    setTouchable(true);
    // Indexed by isRight: false picks Image_bg1, true picks Image_bg2.
    Node* const sides[] = {&getControl("Image_bg1"), &getControl("Image_bg2")};
    for (const Fighter& fighter : fighters) {
        Node& place = *getControl(*sides[fighter.isRight], "Row_DuiYuan").add(Layout::build("YingXiongShiLianChang.DuiYuan"));
        auto* figure = getControl(place, "Panel").add(FrameAnimator::create(fighter.career == 1 ? kSwordsman : kLady));
        figure->bind({});
        figure->play({.actionDir = fighter.isRight ? kLeftDown : kRightDown});
        RoleController::showRoleLev(&getControl<Label>(place, "Text_lev"), fighter.lev, true);
        setText(place, "Text_name", fighter.name);
        setText(place, "Text_duanwei", fighter.dan);
        setText(place, "Text_zhanli", fill(Language::get("arena", kPower), fighter.power));
    }
    const float screen = Stage::size().width;
    for (Node* side : sides) {
        // Each side is first moved out by a screen's width and then moved back by the same amount,
        // so it ends where the layout put it. On a screen 1280 wide the left side starts 1280 too
        // far left and travels 1280 to the right.
        const Vec2 place = side->position(), outside{side == sides[0] ? -screen : screen, 0};
        side->setPosition(place + outside);
        side->run(Act::moveBy(kSlides, outside * -1.F));
    }
    // The time runs from the start of the slide, so of the 2 seconds about 1.5 are left to read
    // the table. The callback is optional, hence the check.
    after(kStands, [this, then = std::move(then)] {
        if (then) then();
        close();
    });
}
