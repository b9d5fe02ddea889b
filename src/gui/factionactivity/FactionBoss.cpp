// The guild's boss: its page in the guild's window, where it is fed; and beside the map while it is fought, how it stands and how
// soon it has to fall.
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/DrawObject.h"
#include "core/figure/Monster.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/guild/FactionController.h"
#include "engine/base/Format.h"

using GameConfig::ActivityIconId::factionCampBoss;

namespace {

// Shows the guild's boss in three places: the page where it is fed, the state of the fight, and
// the rating that sinks with time. All three read the boss's fields from the FactionController and
// their tables from guildMap. The page redraws when events arrive, while the two panels beside the
// map also redraw each second, because health and time move on without an event here. The helpers
// below pick the row for the boss's level and supply the name and rewards.
constexpr int kUi = 346, kDaily = 1009;  // a window; a row of the table activityHelp
constexpr size_t kRewards = 6;

FactionController& faction() { return FactionController::getInstance(); }

// Levels count from 1 and rows from 0. With ten rows, level 0 gives the first and level 12 the
// last. The table must have at least one row for the clamp to hold.
const Value& levelRow() {
    const Value& levels = GetConfig("guildMap")["boss"];
    return levels.at(static_cast<size_t>(std::clamp(faction()._bossLev, 1, static_cast<int>(levels.size())) - 1));
}
// The level shown has no upper bound, unlike the row: with ten rows, level 12 reads as 12 but
// takes the monster of row ten. An unknown monster leaves the name empty.
std::string bossName() {
    const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(levelRow()["monBid"].toInt());
    return fmt::format("{}级{}", std::max(faction()._bossLev, 1), monster ? monster->name : "");
}
void showRewards(Node& row) {
    std::vector<Reward> rewards = Reward::list(levelRow()["showItems"]);
    // Unknown items go before the cut, so that they take no place: of eight rewards with one
    // unknown, seven remain and six are shown.
    std::erase_if(rewards, [](const Reward& one) { return !ItemConfig::getItemByBid(one.bid); });
    rewards.resize(std::min(rewards.size(), kRewards));
    RewardIcons::in(row, rewards, kUi);
}

}  // namespace

class FactionBoss final : public UIer {
public:
    FactionBoss() : UIer("BangPaiXiTong.ShouLing"), donor_(takeRow<Label>("Text_JiLu")) {
        const Value& row = GetConfig("activityHelp")["helper"][kDaily];
        setText("Text_ShiJian", row["time"].text());
        setText("Text_TiaoJian", fmt::format("{}级+加入帮派", row["lev"].toInt()));
        setText("Text_MiaoShu", row["desc"].text());
        setControlTouch(
            "Button_GuiZe", [this] { UIManager::addPanel(*this, create("factionactivity.FactionRules", Args(std::string("boss")))); });
        setControlTouch("Button_TiJiao", [this] { ask_([] { faction().c11442(); }); });
        on([this](const msg::s11442&) { ask_.answered(); });
        setControlTouch("Button_JinRu", [] { faction().c11444(); });
        on(EVNET_ACTIVITY_ICON, &FactionBoss::showEntry);
        on(EVENT_ROLE_BAG_CHANGE_DELAY, &FactionBoss::showFood);
        // Feeding changes the list of donors as well, so it is asked for again along with the
        // redraw.
        on(EVENT_FACTION_BOSS_INFO, [this] {
            show();
            faction().c11443();
        });
        on(EVENT_FACTION_BOSS_DONATE, [this](const msg::s11443& d) {
            getControl<ListView>("ListView_JiLu").fill(*donor_, d.list(), [](Label& label, const msg::GuildDonor& one) {
                label.setText(fmt::format("{} 提交{}个", one.name(), one.num()));
            });
        });
        // The boss's fields are already with the controller and can be drawn at once; the donors
        // have to be asked for.
        show();
        showEntry();
        faction().c11443();
    }

private:
    void show() {
        // A missing entry counts as 1, which keeps the percentage from dividing by zero. 30 of 120
        // fills the bar to 25.
        const int64_t need = levelRow()["material"].toInt64(1);
        setText("Text_Ming", bossName());
        getControl<ProgressBar>("Bar_JingYan").setPercent(100.0F * static_cast<float>(faction()._bossExp) / static_cast<float>(need));
        setText("Text_JingYan", fmt::format("{}/{}", faction()._bossExp, need));
        showRewards(getControl("Row_JiangLi"));
        showFood();
        // exchange stores the new id and gives back the old one, so the figure is built anew when
        // the monster changes and not at each redraw.
        if (const int bid = levelRow()["monBid"].toInt(); std::exchange(shown_, bid) != bid) showFigure(bid);
    }
    void showFigure(int bid) {
        Node& panel = getControl("Panel_XingXiang");
        panel.removeChildren();
        const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(bid);
        auto* figure = panel.add(DrawObject::create(GameConfig::ObjectType::MONSTER));
        figure->set(DrawObjectType::CLOTH, monster ? monster->resId : 0);
        // Fits the figure to the height of the panel: 300 over 150 doubles it. The lower bound of
        // 1 covers a figure that has no height yet.
        figure->setScale(panel.size().height / std::max(figure->size().height, 1.0F));
        figure->bind({});
    }
    void showFood() {
        const int64_t held = Hooks::bagItemNum(GetConfig("guildMap")["values"]["boss_material_item"].toInt());
        setText("Text_CaiLiao", fmt::format("首领精魄：{}", held));
        GM::updateRedPoint(&getControl("Button_TiJiao"), faction().anyRed(FactionController::BossMaterial));
    }
    // The way in is open while the activity is Running; another state disables the button.
    void showEntry() {
        getControl<Button>("Button_JinRu")
            .setEnabled(ActivityController::getInstance().getActivityState(factionCampBoss) == ActivityController::Running);
    }

    const std::unique_ptr<Label> donor_;
    const AskOnce ask_{*this};
    int shown_ = 0;
};

class FactionBossTips final : public UIer {
public:
    FactionBossTips() : UIer("BangPaiXiTong.ShouLing_XinXi") {
        on(EVENT_FACTION_BOSS_CLEAR, &FactionBossTips::show);
        every(1, [this](double) { show(); });
        showRewards(getControl("Row_JiangLi"));
        show();
    }

private:
    void show() {
        setText("Text_Ming", bossName());
        // The order decides. A _bossKill of 1 is a victory, and another value but -1 means that
        // the boss got away. At -1 the fight is undecided: a boss among the monsters gives its
        // health, 450 of 1200 as 37.5%, and without one the start time chooses the text. A boss
        // with no maximum health is passed over, which also avoids a division by zero.
        const auto state = [] {
            if (faction()._bossKill == 1) return std::string("首领已被击败，快拾取宝物！");
            if (faction()._bossKill != -1) return std::string("首领遁走，挑战失败");
            for (const Monster& monster : EntityManager::getInstance().getMonsters())
                if (monster.isBoss() && monster.maxHp > 0)
                    return fmt::format("首领气血：{:.1f}%", 100.0 * static_cast<double>(monster.curHp) / static_cast<double>(monster.maxHp));
            return std::string(GM::getCurServerTime() < faction()._bossBegin ? "首领即将现身" : "前往禁地中央，击败首领");
        };
        setText("Text_ZhuangTai", state());
    }
};

// The rating for which it is still early enough.
class FactionBossScore final : public UIer {
public:
    FactionBossScore() : UIer("BangPaiXiTong.ShouLing_PingJia") {
        bind({.right = 20, .top = 150});
        timer_ = every(1, [this](double) { show(); });
        on(EVENT_FACTION_BOSS_CLEAR, [this] {
            // The timer goes first, since its next tick would write the countdown again. The
            // picture stays, as the rating reached.
            TimerTool::remove(timer_);
            setText("Text_XiaJiang", "");
        });
        show();
    }

private:
    void show() {
        // Before the start this is 0, so the countdown stands still until the fight begins.
        const int64_t fought = std::max<int64_t>(GM::getCurServerTime() - faction()._bossBegin, 0);
        int64_t next = 0;  // stage, the latest first
        // Needs the stages from the latest to the earliest. With stages at 300, 180 and 0 and 200
        // seconds fought, 300 is not reached and stays in next; 180 is reached and gives the
        // picture, and the text says 100 seconds. After 300 the first stage fits at once, next
        // stays 0 and the text is empty.
        for (const Value& stage : GetConfig("guildMap")["bossStage"].items()) {
            if (fought >= stage["sec"].toInt64()) {
                getControl<Image>("Image_PingJia").setPicture(DungConfig::getGradePicture(stage["icon"].toInt()));
                break;
            }
            next = stage["sec"].toInt64();
        }
        setText("Text_XiaJiang", next ? fmt::format("{}秒后下降", next - fought) : "");
    }

    // Kept so that the end of the fight can stop the ticking.
    Timer timer_;
};

WINDOW("factionactivity.FactionBoss", FactionBoss)
WINDOW("factionactivity.FactionBossTips", FactionBossTips)
WINDOW("factionactivity.FactionBossScore", FactionBossScore)
