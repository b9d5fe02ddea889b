// The warehouses of the two treasure hunts, from which the finds go into the bag.
#include "controls/BagBox.h"
#include "ctrl/items/RoleBagController.h"

namespace {

struct Hunt {
    const char *title, *bagCode;
    int ui;
    // A pointer to a member function, so that one class can serve both hunts; it is called on the
    // controller's single instance.
    void (RoleBagController::*takeAll)();
};

class DrawBag : public UIer {
public:
    explicit DrawBag(const Hunt& hunt) : UIer("BeiBaoXiTong.XunBaoCangKu") {
        setText("Text_Title", hunt.title);
        getControl("FileNode_GeZi").make<RoleBagBox>(hunt.bagCode, hunt.ui, 8);
        // Copies takeAll out of hunt, a temporary of the derived constructor that is gone before
        // the first touch. The counter below copies bagCode for the same reason.
        setControlTouch("Button_QuChu", [takeAll = hunt.takeAll] { (RoleBagController::getInstance().*takeAll)(); });
        const Refresh count(*this, [this, code = hunt.bagCode] { showCount(*RoleBagController::getInstance().listOf(code)); });
        on(EVENT_BAG_NETWORK_UPDATE, count);
        showCount(*RoleBagController::getInstance().listOf(hunt.bagCode));
    }

private:
    // With nothing in the warehouse the button is disabled, so an empty one cannot be asked to
    // hand over its items.
    void showCount(const RoleBagController::Items& items) {
        setText("Text_ShuLiang", std::to_string(items.size()));
        getControl<Button>("Button_QuChu").setEnabled(!items.empty());
    }
};

struct EquipDrawBag final : DrawBag {
    EquipDrawBag() : DrawBag({"寻宝仓库", "box", 406, &RoleBagController::c10544}) {}
};
struct ItemDrawBag final : DrawBag {
    ItemDrawBag() : DrawBag({"巅峰仓库", "peak_box", 436, &RoleBagController::c10590}) {}
};

}  // namespace

WINDOW("equip.EquipDrawBag", EquipDrawBag)
WINDOW("item.ItemDrawBag", ItemDrawBag)
