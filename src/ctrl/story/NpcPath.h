// What happens when the role comes to an NPC: it talks about a quest, opens its window, or greets.
#pragma once

#include "core/scene/Services.h"
#include "core/system/Session.h"

struct TaskRow;

class NpcPath final : public Ctrl<NpcPath>, public NpcTalk {
public:
    NpcPath() { provide(); }
    void showNpcLayer(int64_t npcId, int npcBid) override;
    // Window 315 reads Args(npcId, npcBid, taskBid). Without an NPC it shows the quest's dungeon.
    void createNpcTalk(int64_t npcId, int npcBid, int taskBid) override;

private:
    static bool entersDungeon(const TaskRow& task);
};
