// Activates the fashion of an item, again and again, and tells what each time adds.
#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "role.pb.h"

// Holds one item and its fashion for as long as it is open. The button sends a request and changes
// nothing here; show() reads the count and the bag anew when either is told to have changed, so
// the same button serves for the next grade.
class RoleDressActivate final : public UIer {
public:
    // The item's id. Nothing for one without a fashion.
    static std::unique_ptr<UIer> make(const Args& args) {
        const FashionRow* fashion = RoleFashionConfig::getFashionByItem(args.get<int>());
        return fashion ? std::make_unique<RoleDressActivate>(args.get<int>(), *fashion) : nullptr;
    }

    RoleDressActivate(int item, const FashionRow& fashion) : UIer("JueSeXiTong.ShiZhuangJiHuo"), item_(item), fashion_(fashion) {
        setDialog();
        // The request is c11342, but ask_ is told of the answer by s11341. Both lines are needed
        // for the button to work again and again.
        setControlTouch("Button_JiHuo", [this] { ask_([this] { RoleController::getInstance().c11342(item_, 1); }); });
        on([this](const msg::s11341&) { ask_.answered(); });
        // One activation can change both the count of the fashion and the bag, so the two events
        // share this Refresh.
        const Refresh shown(*this, [this] { show(); });
        on(EVENT_ROLE_FASHION_UPDATE, shown);
        on(EVENT_ROLE_BAG_CHANGE, shown);
        show();
    }

private:
    void show() {
        const int now = RoleController::getInstance().getFashionNum(fashion_.id);
        const int64_t held = RoleBagController::getInstance().getBagItemNumByBid(item_);
        const bool canRise = now < fashion_.maxNum;
        // No grade beyond maxNum is asked for. With a maxNum of 5, a count of 4 compares grades 4
        // and 5, while a count of 5 takes grade 0 as `next`, whose power is then left out of the
        // text.
        const FashionRow::Grade &grade = fashion_.grade(now), &next = fashion_.grade(canRise ? now + 1 : 0);
        ItemIcon::in(getControl("Slot_ShiZhuang"), item_, {.Limit = {{held, 1}}});
        setText("Text_Name", fashion_.name);
        setText("Text_JiHuo", fmt::format("已激活：{}/{}", now, fashion_.maxNum));
        setText("Text_ZhanLi", canRise ? fmt::format("战力 {}  ↑{}", grade.power, next.power) : fmt::format("战力 {}", grade.power));
        AttrLines::show(getControl("Column_Attr"), grade.attr, next.attr);
        auto& button = getControl<Button>("Button_JiHuo");
        button.setVisible(canRise);
        // Without the item the button stays in sight but can't be pressed; at the last grade it is
        // hidden and Text_ManJi takes its place.
        button.setEnabled(held > 0);
        // The first activation and the later ones are the same request, and just the word on the
        // button differs.
        setText(button, "Text", now ? "升  星" : "激  活");
        getControl("Text_ManJi").setVisible(!canRise);
    }

    const int item_;
    // A reference to the row that make() found, not a copy, so the row must outlive the window.
    const FashionRow& fashion_;
    const AskOnce ask_{*this};
};

WINDOW("rolenew.RoleDressActivate", RoleDressActivate)
