// Where players fight each other for rank, each arena on a tab of its own.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/PeakednessController.h"
#include "ctrl/TopDuelController.h"

namespace {

const std::map<int, std::string> kPages = {{TopDuelController::Single, "arena.ArenaSingle"}, {TopDuelController::Peakedness, "arena.ArenaPeakedness"}};

}  // namespace

class ArenaSystem final : public BaseWindow {
public:
    explicit ArenaSystem(const Args& args) : BaseWindow(522, args, [](int tab) { return kPages.contains(tab); }) {
        navList = kPages;
        on(EVENT_MAINUI_RED_TIPS, &ArenaSystem::showDots);
        setControlTouch("ButtonClose", [this] {
            if (auto& peak = PeakednessController::getInstance(); peak.isPeakednessMatching) peak.c12281();
            close();
        });
    }
    void ready() override {
        BaseWindow::ready();
        showDots();
    }

private:
    void showDots() {
        for (const auto& [tab, page] : kPages) setRedPointVisible(tab, TopDuelController::getInstance()._redPoint.at(tab));
    }
};

WINDOW("arena.ArenaSystem", ArenaSystem)
