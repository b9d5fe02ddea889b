// What is done with a gem that is set: it is taken out, or raised to the next level with others of its kind.
#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "controls/ItemPrice.h"
#include "controls/Price.h"
#include "core/config/ComposeConfig.h"
#include "core/config/EquipConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "equip.pb.h"

namespace {

constexpr int kUi = 305, kCopper = 5;

}  // namespace

// A panel about the gem in one hole. Its arguments: the id of the piece, and the hole. It goes when the gem does.
class GemPanel : public UIer {
public:
    // The first update waits for ready() because it calls the virtual show(), which cannot reach
    // the derived class while this constructor is still running.
    void ready() override { update(); }

protected:
    // Argument 0 is the id of the piece and argument 1 the hole, in the order in which EquipGemSet
    // and EquipGemOperation pass them.
    GemPanel(std::string_view layout, const Args& args) : UIer(layout), piece_(args.get<int64_t>()), hole_(args.get<int>(1)) {
        setDialog();
        // Bag and assets share one Refresh: a gem may change or go with the first, and what can be
        // paid with either.
        const Refresh changed(*this, [this] { update(); });
        on(EVENT_ROLE_BAG_CHANGE, changed);
        on(EVENT_ROLE_ASSETS_CHANGE, changed);
        // The answers merely release ask, whatever they say. What the panel shows follows from the
        // bag, through update().
        on([this](const msg::s11303&) { ask.answered(); });
        on([this](const msg::s11304&) { ask.answered(); });
    }
    // Called with a gem that is not 0, at first and again after changes, so it must be able to run
    // repeatedly.
    virtual void show(int gem, int next) = 0;  // next: what it becomes, 0 for the best
    void showGem(std::string_view panel, int gem) {
        Node& at = getControl(panel);
        ItemIcon::in(getControl(at, "Slot"), gem).setItemTipEx(kUi);
        showItemName(getControl<Label>(at, "TextMing"), gem);
        AttrLines::show(getControl(at, "ColumnShuXing"), EquipConfig::getEquipGemAdd(gem));
    }

    // The id rather than a pointer, because update() looks the piece up afresh in the worn
    // equipment.
    const int64_t piece_;
    const int hole_;
    const AskOnce ask{*this};

private:
    void update() {
        const auto& worn = RoleBagController::getInstance().roleEquipList;
        const auto piece = worn.find(piece_);
        // A piece no longer worn counts like an empty hole: both give 0, and the panel closes.
        const int gem = piece == worn.end() ? 0 : EquipController::gemIn(piece->second, hole_);
        gem ? show(gem, EquipConfig::getGemDataById(gem)["nextBid"].toInt()) : close();
    }
};

// Offers the two things that can be done with the gem. Taking it out is requested right here, and
// the panel goes once update() finds the hole empty. Raising it is handed on to EquipGemUp for the
// same piece and hole.
class EquipGemOperation final : public GemPanel {
public:
    explicit EquipGemOperation(const Args& args) : GemPanel("QiangHuaXiTong.BaoShiCaoZuo", args) {
        setControlTouch("ButtonQuXia", [this] { ask([this] { EquipController::getInstance().c11303(piece_, hole_); }); });
        setControlTouch("ButtonShengJi", [this] {
            // The new panel is added relative to this one, so this has to happen before close().
            UIManager::addPanel(*this, create("strengthen.EquipGemUp", Args(piece_, hole_)));
            close();
        });
    }

private:
    void show(int gem, int next) override {
        showGem("PanelBaoShi", gem);
        getControl("ButtonShengJi").setVisible(next);
        GM::updateRedPoint(&getControl("ButtonShengJi"), EquipController::checkGemUp(gem));
    }
};

// Shows the gem beside its next level and what the step costs. After a raise the hole holds the
// next gem, so update() brings show() with the following pair and the player can go on from there.
class EquipGemUp final : public GemPanel {
public:
    explicit EquipGemUp(const Args& args) : GemPanel("QiangHuaXiTong.BaoShiShengJi", args) {
        setControlTouch("ButtonShengJi", [this] {
            // With too few gems no request is sent; the tips of the missing gem open instead.
            if (!Price(cost_).isHeld()) return ItemTips{.bid = cost_.bid, .uiId = kUi}.show();
            ask([this] { EquipController::getInstance().c11304(piece_, hole_); });
        });
    }

private:
    void show(int gem, int next) override {
        // Reached when a raise has brought the best gem while the panel was open.
        if (!next) return close();
        // The material is the same gem as the one in the hole, in the number its own row asks for.
        // It is kept in a field because the button reads it later.
        cost_ = {.bid = gem, .num = EquipConfig::getGemDataById(gem)["costItemNum"].toInt64()};
        showGem("PanelBaoShi1", gem);
        showGem("PanelBaoShi2", next);
        ItemPrice::in(getControl("SlotXiaoHao"), cost_, kUi);
        showPrice(getControl("JiaGe"), kCopper, ComposeConfig::getGemUpCoinCost(gem));
    }
    Reward cost_;
};

WINDOW("strengthen.EquipGemOperation", EquipGemOperation)
WINDOW("strengthen.EquipGemUp", EquipGemUp)
