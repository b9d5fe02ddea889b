// The end of a fight, lost or won, and the way out of where it took place:
//
//     UIManager::loadUILayer(347, 5, std::function<void()>(then));          // seconds until it leaves by itself, and what follows; both may be left out
#include "controls/Countdown.h"
#include "core/config/GameConfig.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/Language.h"
#include "core/system/SoundController.h"
#include "ctrl/DungController.h"
#include "ctrl/SceneController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

constexpr int kGuildBattle = 412;                            // a window
constexpr int kSeconds = 10;

}  // namespace

class FightEnd : public UIer {
protected:
    explicit FightEnd(const Args& args) : UIer("FuBenXiTong.ShiBaiQingSuan"), then_(args.get<std::function<void()>>(1)) {
        setControlTouch("Button_tuichu", &FightEnd::btnQuit);
        if (isIn(SceneMode::factionbattle)) setText("Text_tuichu", Language::get("factionbattle", 10));
        countDown(*this, args.get(0, kSeconds), [this](int left) { setText("Text_time", ::fill("（%d）", left)); }, [this] { btnQuit(); });
    }
    static bool isIn(int mode) { return SceneController::getInstance().sceneMode == mode; }
    virtual void leaveScene() {
        if (isIn(SceneMode::factionbattle)) UIManager::loadUILayer(kGuildBattle);
    }

private:
    void btnQuit() {
        auto& dungeons = DungController::getInstance();
        dungeons.isInDungeon() ? dungeons.c11101() : leaveScene();
        if (then_) then_();
        close();
    }
    std::function<void()> then_;
};

class DungeonFail final : public FightEnd {
public:
    explicit DungeonFail(const Args& args) : FightEnd(args) {
        SoundController::getInstance().playFailSound();
        Node& banner = getControl("bg");
        banner.setPosition(banner.position() + Vec2{0, 150});
        banner.run(Act::ease(Act::moveBy(0.25, {0, -150}), Ease::In, 3));
    }

private:
    void leaveScene() override {
        if (isIn(SceneMode::factionboss)) SceneExit::leave(SceneMode::factionboss);
        else FightEnd::leaveScene();
    }
};

class DungeonSuccess final : public FightEnd {
public:
    explicit DungeonSuccess(const Args& args) : FightEnd(args) {
        SoundController::getInstance().playSuccessSound();
        getControl<Image>("bg").setPicture("UIImages/jiesuan_qizhi_shengli.png");
        getControl<Image>("Image_8").setPicture("UIImages/word_jiesuan_shengli.png");
        getControl("Text_anwei").setVisible(false);
        getControl<Button>("Button_tuichu").setNormalPicture("UIImages/common_btn_huang.png");
        for (const char* label : {"Text_tuichu", "Text_time"}) getControl<Label>(label).setOutline(2, {86, 52, 10});
    }
};

WINDOW("dungeon.DungeonFail", DungeonFail)
WINDOW("dungeon.DungeonSuccess", DungeonSuccess)
