// Who has slain a boss, and when.
#include "core/pop/UIer.h"
#include "core/system/TimeUtils.h"
#include "ctrl/BossController.h"

class BossKillRecord final : public UIer {
public:
    explicit BossKillRecord(const Args& args) : UIer("DaBaoXiTong.JiShaJiLu"), monBid_(args.get<int>()), row_(takeRow("Panel_jishaxinxi")) {
        setLayerType(LT_DIALOG);
        setText("Text_name", BossConfig::getName(monBid_));
        on(EVENT_WORLD_BOSS_UPDATE, &BossKillRecord::show);
        show();
    }

private:
    void show() {
        const auto& kills = BossController::getInstance()._bossList.get(monBid_).kill;
        getControl("Text_wu").setVisible(kills.empty());
        getControl<ListView>("ListView_jishabiao").fill(*row_, kills, [this](Node& row, const BossState::Kill& kill) {
            setText(row, "Text_shijian", TimeUtils::convertTimeStampToDateStr2(kill.time));
            setText(row, "Text_name", kill.name);
        });
    }

    const int monBid_;
    std::unique_ptr<Node> row_;
};

WINDOW("boss.BossKillRecord", BossKillRecord)
