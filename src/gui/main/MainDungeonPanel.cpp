// The panel in the upper right corner of scenes that have to be left deliberately: the exit, and what some dungeons need
// around it. The icon menu brings it and takes it away.
#include "core/config/GameConfig.h"
#include "core/figure/Drop.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/MainEvents.h"
#include "core/pop/MainUI.h"
#include "core/pop/SceneExit.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "ctrl/world/MapController.h"
#include "ctrl/world/SceneController.h"
#include "dungeon.pb.h"
#include "faction.pb.h"

using namespace GameConfig;

namespace {

// Offers the way out of a scene and shows near it what the running dungeon calls for: an extra
// window, a glow, a countdown, a score. Events of dungeons, battles and scene changes fill and
// clear a few weak places, while the nodes themselves belong to their parents. A tap on the exit
// looks for a notice that fits the scene; with one, a dialog asks first, without one the role
// leaves at once. Events that outdate the question take the dialog away again.
constexpr int kInspire = 570;  // a window
constexpr int kIceFireBattle = 41100;  // a map
constexpr int kCleared = 9001;  // an effect
constexpr int kAfterBoss = 20;  // seconds to pick up what a guild's boss has dropped
// Both go to the dialog as message ids, like the bare numbers in question(), so their values are
// not free to change.
enum Notice { BossLives = 1, DropsLeft = 2 };

}  // namespace

class MainDungeonPanel final : public UIer {
public:
    MainDungeonPanel() : UIer("BaseSystem.TuiChu"), exit_(getControl("Button_TuiChu")) {
        setControlTouch(exit_, &MainDungeonPanel::leave);
        setControlOpen("btnInspire", kInspire);
        setControlTouch("Btn_BangZhanDiTu", &MapController::openMap);
        for (const char* button : {"btnInspire", "Btn_BangZhanDiTu"}) getControl(button).setVisible(false);
        on(EVENT_DUNG_ENTER, &MainDungeonPanel::enter);
        on(EVENT_DUNG_CLEAR, &MainDungeonPanel::cleared);
        on([this](const msg::s11447& d) {
            drop(asked_);  // about a boss that lives
            // A result of 1 starts the 20 seconds on the exit; another result just takes the
            // question away.
            if (d.result() == 1) put(end_, "dungeon.DungeonEndTimer", exit_, 0, Args(kAfterBoss, int{SceneMode::factionboss}));
        });
        // The battle is over, so a question about leaving it no longer fits.
        for (const auto over : {EVENT_TOPDUEL_CLEAR, EVENT_HEROTEST_CLEAR, EVENT_FACTION_BATTLE_CLEAR, EVENT_FACTION_PROTECT_CLEAR})
            on(over, [this] { drop(asked_); });
        on(EVENT_DUNG_QUIT, [this] { glow(false), dropScore(), drop(end_); });
        on(EVENT_DUNG_DEMONS_JUDGE, [this](const msg::s11155& d) {
            // If the event comes again while the score is up, the first window stays. It hangs on
            // the main screen, one layer below the pop-ups, and not in this panel, so it has to be
            // dropped by itself.
            if (!score_ && GetMainUI())
                put(score_, "dungeontest.DungeonTestBossScore", GetMainUI()->screen(), UILevel::UI_POP - 1, Args(d));
        });
        on(EVENT_FACTION_BATTLE_SRV_ENTER, [this] { getControl("Btn_BangZhanDiTu").setVisible(true); });
        on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
            // With the same mode before and after, the question and the countdown stay.
            if (change.mode != change.lastMode) drop(asked_), drop(end_);  // the role is out already
            if (change.mode != SceneMode::dungeon) drop(extra_), getControl("btnInspire").setVisible(false);
            if (change.mode != SceneMode::factionbattlesrv) getControl("Btn_BangZhanDiTu").setVisible(false);
        });
    }
    // The question goes first: after UIer::removeUI() the panel may no longer be there to drop it.
    void removeUI(bool sound) override { drop(asked_), UIer::removeUI(sound); }

private:
    void leave() {
        const auto* dungeon = DungeonService::get();
        // A dungeon that DungeonService reports goes before the mode of the scene. `go` keeps the
        // mode by value, so the dialog's answer leaves the mode that was asked about and needs
        // nothing of the panel.
        const int mode = dungeon && dungeon->isInDungeon() ? SceneMode::dungeon : SceneController::getInstance().sceneMode;
        const auto go = [mode] { SceneExit::leave(mode); };
        if (const int notice = question(mode)) asked_ = SysDialogNewBox::show({.msgId = notice, .callback = go});
        else go();
    }

    // The notice that asks before the role leaves; 0: none does.
    static int question(int mode) {
        const int map = SceneController::getInstance().sceneBid;
        const int drops = EntityManager::getInstance().getDrops().size() ? DropsLeft : 0;
        switch (mode) {
            // The hook's message wins over the drops: 7 from the hook gives 7; 0 with two drops on
            // the ground gives DropsLeft; 0 with none lets the role go unasked.
            case SceneMode::dungeon: return Hooks::dungeonQuitMsg() > 0 ? Hooks::dungeonQuitMsg() : drops;
            case SceneMode::factionboss: return Hooks::isFactionBossFought() ? BossLives : drops;
            case SceneMode::icefire: return map == kIceFireBattle ? 6801 : 6802;
            case SceneMode::factionbattle:
            case SceneMode::factionbattlesrv: return 34607;
            case SceneMode::factionprotect: return 40001;
            case SceneMode::herotest:
            case SceneMode::peakedness: return 39701;
            case SceneMode::topduel: return 45801;
            case SceneMode::threepk: return 52202;
            case SceneMode::worldboss:
            // The map picks the message from the table; where that comes to 0, nobody is asked.
            case SceneMode::normalboss: return GetConfig("boss")["misc"]["quitMsg"][map].toInt();
            default: return 0;
        }
    }

    void enter(const DungeonRun& run) {
        // What a former run left is cleared first, since put() fills a place without emptying it.
        glow(false);
        drop(extra_), drop(end_), dropScore();
        if (run.type == DungeonType::demon) put(extra_, "dungeon.DungeonExpBuff", *this);
        if (run.type == DungeonType::pet || run.type == DungeonType::shrine) put(extra_, "dungeon.DungeonDropBtn", *this);
        getControl("btnInspire").setVisible(run.type == DungeonType::thunderTemple);
    }
    void cleared(const DungeonClear& run) {
        drop(asked_);  // about a fight that goes on
        // A set `endCalcType` switches off both glow and countdown. With `endCalcType` 0 and
        // `endDown` 15, a passed run glows and counts 15 seconds; a failed one glows without the
        // timer and loses its score.
        const int seconds = run.config["endCalcType"].toInt() ? 0 : run.config["endDown"].toInt();
        if (seconds > 0) glow(true);
        if (seconds > 0 && run.isPass) put(end_, "dungeon.DungeonEndTimer", exit_, 0, Args(seconds));
        if (!run.isPass) dropScore();
    }

    void glow(bool shown) {
        // Dropped in both cases, so that showing it twice doesn't leave two effects on the exit.
        drop(glow_);
        if (!shown) return;
        auto effect = FrameAnimator::create(kCleared);
        effect->setName("effect");
        effect->play();
        glow_ = exit_.add(std::move(effect));
        glow_->bind({});
    }
    static void drop(Weak<Node>& node) {
        if (node) node->removeFromParent();
    }
    void dropScore() {
        // The cast holds because score_ is filled by put() alone, which makes a UIer. Unlike
        // drop(), this closes the window through its own removeUI().
        if (score_) static_cast<UIer&>(*score_).removeUI(false);
    }
    // The parent takes the window over; the place just watches it.
    static void put(Weak<Node>& place, std::string_view module, Node& parent, int z = 0, const Args& args = {}) {
        place = parent.add(UIer::create(module, args), z);
    }

    Node& exit_;
    Weak<Node> score_, extra_, glow_, end_, asked_;
};

WINDOW("main.MainDungeonPanel", MainDungeonPanel)
