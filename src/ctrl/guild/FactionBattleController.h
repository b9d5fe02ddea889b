// The guild league, in which two guilds meet, and the guild's defence against the beasts.
#pragma once

#include <map>

#include "core/scene/Services.h"
#include "core/system/Session.h"
#include "factionbattle.pb.h"

class FactionBattleController final : public Ctrl<FactionBattleController>, private CampService {
public:
    FactionBattleController();

    // --- The league
    enum Phase { Ready1 = 2, Fight1, Over1, Ready2, Fight2, Over2 };
    struct Side {
        std::string guild_name;
        int point = 0;
    };
    std::map<int, Side> _infoList;  // of the match, by mode_ex_id
    bool _isClear = false;  // it is over
    bool _isBattleIn = false;  // the role may enter it now
    std::string holder;  // who has the scripture
    msg::s11710 league;  // today's matches of the own guild, and the role's honour

    void c11703();  // enters
    void c11704();  // leaves
    void c11710();
    void c11711();  // takes the titles that its honour is enough for
    void c11715();  // asks who has done how much
    void c11718();

    // --- The defence
    msg::s11723 siege;
    void c11720();  // enters
    void c11721();  // leaves

private:
    void hearLeague();
    void hearDefence();
    void refreshDots();
    Cell moveLimit(Cell cell) const override;
    int curFlagSeq() const override { return 0; }  // its guilds hold no territories
    void checkFactionProtect(SceneObject& monster) override;
    int getReliveCountdown() const override;

    bool isOn_ = false;  // the activity runs
    int phase_ = 0;
    int64_t begin_ = 0;  // of the phase
};
