// The buffs that the figures of the scene carry: what shows them on the figure, when they end, and the states that they
// put on it.
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/scene/SceneVo.h"
#include "core/system/Session.h"
#include "engine/node/Node.h"

class BaseObject;

// The buffs of one figure. Stands on the figure and ends with it.
class BuffEffect final : public Node {
public:
    const Buff* getBuffInfo(int bid) const;  // nothing when the figure does not carry it
    const std::vector<Buff>& buffs() const { return buffs_; }
    void setBuffVisible(bool visible) { setVisible(visible); }
    void updateHeight(float change) { setY(position().y + change); }  // with the height of the figure's mount

private:
    friend class BuffController;
    void show(const Buff& buff, const BaseObject& figure);
    bool isOver(const Buff& buff, int64_t now) const;
    std::vector<Buff> buffs_;
    std::unordered_map<int, double> ends_;  // of those that last as long as their kind does; a few seconds in a fight count exactly
};

class BuffController final : public Ctrl<BuffController> {
public:
    void addBuffList(const std::vector<int>& buffs, BaseObject& figure);
    void addBuff(const Buff& buff, BaseObject& figure, bool isNew = true);  // isNew: with the effect of its beginning
    void removeBuff(int bid, int64_t id, const std::string& srvId);
    void removeObjBuff(int64_t id, const std::string& srvId);
    void initBuffStatus(const std::vector<KeyVal>& status, BaseObject& figure);
    BuffEffect* getBuffEffect(int64_t id, const std::string& srvId) const;
    void updateBuffsEndDt(const std::vector<Buff>& buffs);  // the own role's, as its record has them now

private:
    struct Carrier {
        Weak<BaseObject> figure;
        Weak<BuffEffect> effect;
    };
    const Carrier* find(int64_t id, const std::string& srvId) const;
    void endOldBuffs();
    std::unordered_multimap<int64_t, Carrier> carriers_;  // by figure id
    Timer ending_;
};
