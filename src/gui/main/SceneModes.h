// What the main screen does when the scene changes, and in scenes that end after a time: their countdown and their own panel.
#pragma once

#include "core/pop/MainEvents.h"
#include "core/pop/UIer.h"

class SceneModes final : public Listening<Owner> {
public:
    explicit SceneModes(UIer& screen);

private:
    void changed(const SceneModeChange& change);
    static void closeWindows(int mode);
    void enterDungeon(const DungeonRun& run);
    void factionBattle(const FactionBattleInfo& info);
    void factionBoss(const SceneTimes& times);
    void factionDinner(const SceneTimes& times);

    void count(const SceneTimes& times);  // to the start first, where that is still to come
    void count(int kind, int64_t end, bool isReady, std::function<void()> callback = {});
    void setCountdown(std::unique_ptr<UIer> countdown);  // in place of the one that runs; nothing: none
    void setPanel(int mode, std::string_view module, Node& parent, int z, const Args& args = {});

    UIer& screen_;
    Weak<UIer> countdown_;
    struct {
        int mode = 0;
        Weak<Node> node;
    } panel_;  // of one scene mode, and gone with it
    Weak<Node> textTips_, goal_;
    Timer dinner_;
    std::vector<int> waitOpenViews_;  // windows that open again after the dungeon
    bool isTimerShown_ = true;
};
