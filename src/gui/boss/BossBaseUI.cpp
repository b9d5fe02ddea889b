// All field bosses, a tab for each kind. Opened with a boss's id it begins there.
#include "core/config/BossConfig.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/world/BossController.h"

class BossBaseUI final : public BaseWindow {
public:
    explicit BossBaseUI(const Args& args) : BaseWindow(316, args), kind_(BossConfig::getKind(args.get<int>())) {
        navList = {{BossConfig::World, "boss.WorldBoss"}, {BossConfig::Home, "boss.BossHome"}, {BossConfig::Hell, "boss.BossHell"},
            {BossConfig::DropRecords, "boss.BossDropLayer"}, {BossConfig::Ridge, "boss.BossRidge"},
            {BossConfig::Private, "boss.BossPrivate"}, {BossConfig::Relic, "boss.BossThree"}};
        on(EVENT_MAINUI_RED_TIPS, &BossBaseUI::showDots);
        if (kind_) focusOn(kind_);
    }
    void ready() override {
        BaseWindow::ready();
        showDots();
    }

private:
    // Only the page that it opens on begins with the boss.
    Args pageArgs(int tab) override { return kind_ && layers.size() == 1 ? BaseWindow::pageArgs(tab) : Args(); }
    void showDots() {
        for (const auto& [tab, isDue] : BossController::getInstance().redPointInfo) setRedPointVisible(tab, isDue);
    }

    const BossConfig::Kind kind_;
};

WINDOW("boss.BossBaseUI", BossBaseUI)
