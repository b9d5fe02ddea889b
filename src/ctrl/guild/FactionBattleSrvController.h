// The war of the guilds between servers: who takes part and meets whom, the crystals of the own battle, and the rewards that the
// guild's leader gives to members.
#pragma once

#include <map>

#include "core/scene/Services.h"
#include "core/system/Session.h"
#include "guildwar.pb.h"

class FactionBattleSrvController final : public Ctrl<FactionBattleSrvController>, private CampSrvService {
public:
    FactionBattleSrvController();

    bool isSrvBattle = false;  // this server takes part, in place of its own league
    bool attend = false;  // so does the own guild
    std::map<int, msg::s11757> dispatchState;  // the guild's rewards, by is_kf
    bool canAllot(int isKf) const;  // the own role leads the guild and has that reward to give

    void c11750();
    void c11751();  // asks who takes part, or meets whom
    void c11753();  // enters
    void c11754();  // leaves
    void c11757(int isKf);
    void c11758(int isKf, int64_t rid, const std::string& srvId);  // gives a reward to a member
    void c11759();
    void c11760();

private:
    void hearBattle();
    void hearRewards();
    void refreshDots();
    void setBattleState(const msg::s11751& d);
    void initElemRes();  // all crystals are nobody's
    void setOwner(int crystal, int side);
    Cell moveLimit(Cell cell) const override;
    bool isOwnElem(SceneObject& elem) const override;
    void setElemId(ElemVo& elem) override;

    int battleState_ = 0;  // 0: the pairings are not drawn yet
    bool canSrvBattleIn_ = false;
    bool isInvited_ = false;  // to the war that runs
    bool isReady_ = false;  // the battle is about to begin
    Timer begins_;
    msg::s11753 enterInfo_;
    std::map<int, int> elemTypes_;  // what each crystal looks like
};
