// An ordinary death, or one by a world boss: who has won, ways to become stronger, and the ways to revive that the server offers.
#include "core/config/GameConfig.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/base/Format.h"
#include "gui/roledead/DeathWindow.h"

// Builds the whole window once from the s10210 that comes as its argument: the killer, the ways to
// become stronger and the columns for reviving. The buttons and the end of the countdown only send
// a request through revive(). The window stays until the base class hears that the role lives, so
// its texts must also hold while an answer is awaited or after a refusal.
class RoleDeathGrowTips final : public DeathWindow {
public:
    explicit RoleDeathGrowTips(const Args& args) : DeathWindow("FuHuoXiTong.FuHuoJieMian") {
        const auto death = args.get<msg::s10210>();
        addAlertBackground();
        setText("Text_tisheng",
            death.killer_name().empty() ? "胜败乃兵家常事，提升实力再来一战" : "你被" + death.killer_name() + "击败了，提升实力再来一战");
        showWays();
        const auto offers = [&](int method) { return std::ranges::count(death.type_list(), method) > 0; };
        // An empty list, or one with only method 3, still shows the left column; only a list that
        // has OnTheSpot without AtPoint hides it.
        const bool atPoint = offers(AtPoint) || !offers(OnTheSpot);  // there is always a way
        getControl("Column_Zuo").setVisible(atPoint);
        getControl("Column_You").setVisible(offers(OnTheSpot));
        setText("Text_num", std::to_string(death.cost()));
        setControlTouch("Button_fuhuo1", [] { revive(AtPoint); });
        setControlTouch("Button_fuhuo2", [] { revive(OnTheSpot); });
        setText("Text_zidongfuhuo", "");
        // The countdown ends in AtPoint, so it runs only where that is offered. A cd of 0 leaves
        // the text empty and the choice to the player.
        if (atPoint && death.cd() > 0)
            countDown(
                *this, death.cd(), [this](int left) { setText("Text_zidongfuhuo", fill("%d秒后自动复活", left)); },
                [this] {
                    setText("Text_zidongfuhuo", "");
                    revive(AtPoint);
                });
    }

private:
    void showWays() {
        // Needed only as the pattern while the list is filled, so it may go at the end of this
        // method.
        const auto row = takeRow("Button_icon");
        getControl<ListView>("ListView_2").fill(*row, ForceUpController::getInstance().getWays(), [this](Node& entry, const Value& way) {
            getControl<Image>(entry, "Image_icon").setPicture(fmt::format("icon/strong/{}.png", way["id"].toInt()));
            setText(entry, "Text_name", way["name"].text());
            setText(entry, "Text_desc", ForceUpController::getInstance().isDue(way) ? "可提升" : "");
            // The way is captured by value, because the touch comes long after the reference given
            // to this callback has ended.
            setControlTouch(entry, [this, way] {
                setZ(GameConfig::UILevel::UI_POP);  // under the window that opens, and there again when it closes
                ForceUpController::open(way);
            });
        });
    }
};

using RoleDeadWorldBoss = RoleDeathGrowTips;

WINDOW("roledead.RoleDeathGrowTips", RoleDeathGrowTips)
WINDOW("roledead.RoleDeadWorldBoss", RoleDeadWorldBoss)
