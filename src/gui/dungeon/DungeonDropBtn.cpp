// Beside the exit of some dungeons: the chest with all that has dropped, and in the shrine what the player does there.
#include "controls/Countdown.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

// Places buttons beside the exit and keeps them in step with the run through events. The chest
// follows the count of drops. The other three buttons are for the shrine, where a siege message
// brings the towers left and the time to the next wave. Starting a wave and summoning the boss
// both end in c11165, after a dialog where one is needed, and closeWithRun ties that dialog to the
// run. The list of drops is a window of its own, added as a child of the chest.
constexpr int kShine = 9170;  // an effect
// Message ids of the two dialogs.
enum Notice { kSummonBoss = 48401, kTowersLeft = 48403 };

DungController& dungeons() { return DungController::getInstance(); }

}  // namespace

class DungeonDropBtn final : public UIer {
public:
    DungeonDropBtn()
        : UIer("FuBenXiTong.WanShouDiaoLuo"),
          start_(getControl("Button_kaishi")),
          towers_(getControl("Button_shengyu")),
          summon_(getControl("Button_zhaohuan")) {
        bind({.right = 92, .top = 74});
        setControlTouch("Button_baoxiang", &DungeonDropBtn::showList);
        setControlTouch(start_, &DungeonDropBtn::startWave);
        setControlTouch(summon_, &DungeonDropBtn::summonBoss);
        const bool isShrine = dungeons().getCurDungeonType() == DungeonType::shrine;
        for (Node* button : {&start_, &towers_, &summon_}) button->setVisible(isShrine);
        if (isShrine) shine(summon_, true);
        if (Hooks::openActivityTimeLeft(openServerID::dungShrine) > 0)
            getControl<Button>("Button_zhaohuan").setNormalPicture("UIImages/fuben_tubiao_zhaohuanboss2.png");
        showDrops();
        on(EVENT_DUNG_DROP_REFRESH, &DungeonDropBtn::showDrops);
        on(EVENT_DUNG_SHRIME_TOWER_NUM, &DungeonDropBtn::showSiege);
        on(EVENT_ROLE_ASSETS_CHANGE, [this] {
            // The exchange stores the new sum and yields the old one, so each event is compared
            // with the one before. From 500 to 450 counts as paid; from 500 to 520 does not.
            const int64_t before = std::exchange(gold_, gold());
            if (before > gold_) ask_.answered();  // the summoned boss is paid
        });
    }

private:
    void showList(Node& chest) {
        auto* list = chest.add(create("dungeon.DungeonDropList"));
        list->setAnchor(.75f, 1.3f);  // hangs below the chest's caption, within the screen
        list->setPosition(20, 20);
    }
    void showDrops() { setText("Text_num", ::fill("x%d", dungeons()._dropNum)); }

    void showSiege(const msg::s11164& siege) {
        towerNum_ = siege.tower_num();
        setText(towers_, "Text_num", ::fill("x%d", towerNum_));
        shine(towers_, towerNum_ > 0);
        // The old count has to go first, since its end would hide the start button in the middle
        // of the new wait.
        TimerTool::remove(wave_);
        start_.setVisible(true);
        wave_ = countDown(
            *this, siege.next_sec(), [this](int left) { setText(start_, "Text_time", TimeUtils::sec2DayOrHourMinSec(left)); },
            [this] { start_.setVisible(false); });
    }

    void startWave() {
        const auto start = [] { dungeons().c11165(DungController::NextWave); };
        // Towers that still stand call for a confirmation; with none left the wave starts at once.
        if (towerNum_ > 0)
            dungeons().closeWithRun(SysDialogNewBox::show({.msgId = kTowersLeft, .params = {std::to_string(towerNum_)}, .callback = start}));
        else start();
    }
    void summonBoss() {
        // The glow goes with the first tap, even if the dialog is then declined.
        shine(summon_, false);
        dungeons().closeWithRun(SysDialogNewBox::show(
            {.msgId = kSummonBoss, .params = {GetConfig("misc")["hall_boss_gold"].toText()}, .callback = [ask = ask_] {
                 ask([] { dungeons().c11165(DungController::SummonBoss, SysDialogNewBox::isHaveQuickTips(kSummonBoss)); });
             }}));
    }

    // Both kinds are added up, so a payment from either shows as a drop.
    static int64_t gold() {
        const auto& assets = RoleController::getInstance().roleAssetsVo;
        return assets.gold + assets.gold_bind;
    }

    // The effect is made when first needed and found again by its name, so repeated calls do not
    // stack effects. Hiding one that was not made does nothing.
    static void shine(Node& button, bool shown) {
        Node* effect = button.find("Effect");
        if (!effect && shown) {
            auto made = FrameAnimator::create(kShine);
            made->setName("Effect");
            made->play({.loop = 1});
            effect = button.add(std::move(made));
            effect->bind({});
        }
        if (effect) effect->setVisible(shown);
    }

    Node &start_, &towers_, &summon_;
    const AskOnce ask_{*this};
    // Read at the start, so that the first change already has a sum to compare with.
    int64_t gold_ = gold();
    int towerNum_ = 0;
    Timer wave_;  // until the next one comes by itself
};

// A tap anywhere closes it.
class DungeonDropList final : public UIer {
public:
    DungeonDropList() : UIer("FuBenXiTong.DiaoLuoLieBiao") {
        setDialog(0);
        show();
        // Keeps an open list current while more drops come in.
        on(EVENT_DUNG_DROP_REFRESH, &DungeonDropList::show);
    }

private:
    void show() {
        const std::vector<Reward> drops = Reward::list(dungeons()._dropItems);
        RewardIcons::in(getControl("List_DiaoLuo"), drops, 0);
        getControl("Text_Wu").setVisible(drops.empty());
    }
};

WINDOW("dungeon.DungeonDropBtn", DungeonDropBtn)
WINDOW("dungeon.DungeonDropList", DungeonDropList)
