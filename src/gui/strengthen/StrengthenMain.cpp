// The forging window and the frames on its tabs. Each tab has a red dot while something can be done on its pages.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/items/EquipController.h"

namespace {

using Red = EquipController::Red;
// One tab: the window it loads and the kinds of red dot that light it. The kinds may be left out,
// as for JewelCompose.
struct Page {
    std::string module;
    std::vector<Red> dots = {};
};
using Pages = std::map<int, Page>;

// The frame shared by the windows below, which differ in their id and their table of tabs. The
// table gives BaseWindow its modules and is kept for the dots, which are all asked again after
// each change of the forging red dot.
class ForgeFrame : public BaseWindow {
protected:
    ForgeFrame(int uiId, const Args& args, const Pages& pages) : BaseWindow(uiId, args), pages_(pages) {
        for (const auto& [tab, page] : pages) navList[tab] = page.module;
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == EquipController::kForgeRed) updateRed();
        });
        // The event tells of changes alone, so the state at opening is read here.
        updateRed();
    }
    void onTabChange(int tab) override {
        BaseWindow::onTabChange(tab);
        EventManager::dispatch(EVENT_SET_AUTO_STRENGTHEN, false);
    }

private:
    void updateRed() {
        for (const auto& [tab, page] : pages_) setRedPointVisible(tab, EquipController::getInstance().isRed(page.dots));
    }
    // A copy: the tables are temporaries of the constructors, while updateRed reads them as long
    // as the window lives.
    const Pages pages_;
};

}  // namespace

struct StrengthenMain final : ForgeFrame {
    // Each tab carries the kinds of every tab in the frame it opens, such as the four of
    // EquipForgeTab. A kind added there belongs here too, or its dot would have none outside that
    // leads to it.
    explicit StrengthenMain(const Args& args)
        : ForgeFrame(305, args,
              {{1, {"strengthen.EquipForgeTab", {Red::Strengthen, Red::Wash, Red::CastSoul, Red::RingStageUp}}},
                  {2, {"strengthen.EquipGemTab", {Red::GemSet, Red::Refine}}}, {3, {"strengthen.EquipSuitTab", {Red::Suit1, Red::Suit2}}}}) {
    }
};

struct EquipForgeTab final : ForgeFrame {
    explicit EquipForgeTab(const Args& args)
        : ForgeFrame(442, args,
              {{1, {"strengthen.EquipStrengthen", {Red::Strengthen}}}, {2, {"strengthen.EquipWash", {Red::Wash}}},
                  {3, {"strengthen.EquipForgeSpirit", {Red::CastSoul}}}, {4, {"strengthen.EquipStageUp", {Red::RingStageUp}}}}) {}
};

struct EquipGemTab final : ForgeFrame {
    explicit EquipGemTab(const Args& args)
        : ForgeFrame(443, args,
              {{1, {"strengthen.EquipGemSet", {Red::GemSet}}}, {2, {"furnace.JewelCompose"}},
                  {3, {"strengthen.EquipGemRefine", {Red::Refine}}}}) {}
};

// Both of its tabs are the same page, made with the kind of suit.
struct EquipSuitTab final : ForgeFrame {
    explicit EquipSuitTab(const Args& args)
        : ForgeFrame(444, args, {{1, {"strengthen.EquipSuit", {Red::Suit1}}}, {2, {"strengthen.EquipSuit", {Red::Suit2}}}}) {}
    // Passes 1 or 2 to the page, which couldn't tell the suits apart otherwise.
    Args pageArgs(int tab) override { return Args(tab); }
};

WINDOW("strengthen.StrengthenMain", StrengthenMain)
WINDOW("strengthen.EquipForgeTab", EquipForgeTab)
WINDOW("strengthen.EquipGemTab", EquipGemTab)
WINDOW("strengthen.EquipSuitTab", EquipSuitTab)
