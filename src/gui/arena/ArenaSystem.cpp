// Where players fight each other for rank, each arena on a tab of its own.
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "core/system/Language.h"
#include "ctrl/contests/PeakednessController.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/world/SceneController.h"

namespace {

// Tab numbers with the page each one opens. The constructor checks a wanted tab against this map
// and hands it on as navList, and showDots walks it, so a tab added here also needs an entry in
// the controller's _redPoint, which is read with at().
const std::map<int, std::string> kPages = {{TopDuelController::Single, "arena.ArenaSingle"},
    {TopDuelController::Peakedness, "arena.ArenaPeakedness"}, {TopDuelController::ThreePK, "threepk.ThreePKUI"},
    {TopDuelController::TopDuel, "topduel.TopDuelUI"}};

}  // namespace

class ArenaSystem final : public BaseWindow {
public:
    explicit ArenaSystem(const Args& args) : BaseWindow(522, args, [](int tab) { return kPages.contains(tab); }) {
        navList = kPages;
        on(EVENT_MAINUI_RED_TIPS, &ArenaSystem::showDots);
        setControlTouch("ButtonClose", [this] {
            // The matching is given up before the window closes, and c12281 goes out only while a
            // matching runs.
            if (auto& peak = PeakednessController::getInstance(); peak.isPeakednessMatching) peak.c12281();
            close();
        });
    }
    void ready() override {
        BaseWindow::ready();
        showDots();
    }

    // The whole team waits while opponents for the peak duel are looked for.
    void removeUI(bool sound) override {
        // While the matching runs outside the topduel scene, the return comes before the base
        // call, so the window stays open.
        auto& duel = TopDuelController::getInstance();
        if (duel.isTopDuelMatching && SceneController::getInstance().sceneMode != GameConfig::SceneMode::topduel)
            return Message::showMsg(Language::get("topduel", 4));
        BaseWindow::removeUI(sound);
        // The flag is read after the window has been taken down. That works because duel refers to
        // the controller and not to a member of this window.
        if (duel.isTopDuelMatching) duel.stopMatching();
    }

private:
    void showDots() {
        for (const auto& [tab, page] : kPages) setRedPointVisible(tab, TopDuelController::getInstance()._redPoint.at(tab));
    }
};

WINDOW("arena.ArenaSystem", ArenaSystem)
