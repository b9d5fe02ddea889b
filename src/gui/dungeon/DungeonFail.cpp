// The end of a fight, lost or won, and the way out of where it took place:
//
//     UIManager::loadUILayer(347, 5, std::function<void()>(then));          // seconds until it leaves by itself, and what follows; both may be left out
#include "core/config/GameConfig.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "ctrl/world/SceneController.h"
#include "gui/dungeon/FightEnd.h"

using namespace GameConfig;

namespace {

constexpr int kGuildBattle = 412;  // a window

}  // namespace

class SceneEnd : public FightEnd {
protected:
    SceneEnd(const Args& args, bool isWon) : FightEnd(isWon, args.get(0, kSeconds)), then_(args.get<std::function<void()>>(1)) {
        if (isIn(SceneMode::factionbattle)) setText("Text_tuichu", Language::get("factionbattle", 10));
        for (const auto& gone : {EVENT_DUNG_ENTER, EVENT_DUNG_QUIT}) on(gone, &SceneEnd::close);  // the team has set out again, or is out
    }
    static bool isIn(int mode) { return SceneController::getInstance().sceneMode == mode; }
    virtual void leaveScene() {
        if (isIn(SceneMode::factionbattle)) UIManager::loadUILayer(kGuildBattle);
    }

private:
    void leave() override {
        auto& dungeons = DungController::getInstance();
        dungeons.isInDungeon() ? dungeons.c11101() : leaveScene();
        if (then_) then_();
    }
    const std::function<void()> then_;
};

class DungeonFail final : public SceneEnd {
public:
    explicit DungeonFail(const Args& args) : SceneEnd(args, false) {}

private:
    void leaveScene() override {
        if (isIn(SceneMode::factionboss)) SceneExit::leave(SceneMode::factionboss);
        else SceneEnd::leaveScene();
    }
};

struct DungeonSuccess final : SceneEnd {
    explicit DungeonSuccess(const Args& args) : SceneEnd(args, true) {}
};

WINDOW("dungeon.DungeonFail", DungeonFail)
WINDOW("dungeon.DungeonSuccess", DungeonSuccess)
