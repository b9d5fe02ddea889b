// The registry of every figure of the running scene. Records are queued and become figures one at a time.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/figure/SceneObject.h"
#include "core/system/Session.h"

namespace msg {
class s10325;
}
class Player;
class Role;
class Elem;
class Monster;
class Npc;
class Pet;
class Drop;

// The figures of one type in the order of their placing. May change while it is walked: who goes is skipped.
template <class T> class Figures {
public:
    explicit Figures(const std::vector<Weak<SceneObject>>* list) : list_(list) {}
    class iterator {
    public:
        iterator(const std::vector<Weak<SceneObject>>* list, size_t at) : list_(list), at_(at) { skip(); }
        T& operator*() const { return static_cast<T&>(*(*list_)[at_]); }
        iterator& operator++() {
            ++at_, skip();
            return *this;
        }
        bool operator!=(std::nullptr_t) const { return list_ && at_ < list_->size(); }

    private:
        void skip() {
            while (list_ && at_ < list_->size() && !(*list_)[at_]) ++at_;
        }
        const std::vector<Weak<SceneObject>>* list_;
        size_t at_;
    };
    iterator begin() const { return {list_, 0}; }
    std::nullptr_t end() const { return nullptr; }
    int size() const {
        int n = 0;
        for (T& figure : *this) (void)figure, ++n;
        return n;
    }

private:
    const std::vector<Weak<SceneObject>>* list_;
};

constexpr float kAnywhere = 1e9f;

// The nearest one within reach (pixels), the first of those that are equally near.
template <class List, class Accepts> auto nearest(const List& figures, Vec2 from, float reach, Accepts accepts) {
    decltype(&*figures.begin()) found = nullptr;
    for (auto& figure : figures) {
        const float distance = (figure.position() - from).length();
        if (distance < reach && accepts(figure)) found = &figure, reach = distance;
    }
    return found;
}

class EntityManager final : public Ctrl<EntityManager> {
public:
    EntityManager();
    ~EntityManager() override;

    void addEntity(int type, std::shared_ptr<SceneVo> vo, Weak<Player> owner = nullptr);  // owner: of a pet
    void stopAddEntity();
    void addRole(Cell pos, int dir);
    void addDrop(const msg::s10325& drops);
    enum PickUp { ByRole = 0, IntoBox = 1 };  // others: it only goes
    void removeDrop(int64_t groupId, int64_t itemId, int kind);
    void addPet(Player& player, int petBid);
    void removePet(Player& player);
    void removeDecorate(int64_t id);
    void removeEntity(int type, int64_t id, const std::string& srvId = "", bool anyServer = true);
    void removeWithEntity(SceneObject& figure);  // out of the lists, not disposed
    void removeAll();  // all but the own role

    Role* getRole() const { return role_.get(); }
    Figures<Player> getPlayers() const;  // with the own role
    Figures<Monster> getMonsters() const;
    Figures<Npc> getNpcs() const;
    Figures<Elem> getElements() const;
    Figures<Drop> getDrops() const;
    Figures<Pet> getPets() const;
    Figures<SceneObject> getDecorate() const;
    Player* getPlayerById(int64_t id, const std::string& srvId) const;
    Monster* getMonsterById(int64_t id) const;
    Elem* getElemById(int64_t id) const;
    Elem* getElemByBid(int bid) const;
    Elem* getElemByMapId(int mapId) const;  // the portal to it
    Npc* getNpcObjById(int64_t id) const;
    Npc* getNpcObjByBid(int bid) const;
    SceneObject* getObjectById(int type, int64_t id, const std::string& srvId = "") const;
    SceneObject* getObjectByBid(int type, int bid, const Cell* near = nullptr) const;  // of several the nearest to that cell, without one any
    // Records of figures that stand or still wait for their turn.
    std::shared_ptr<SceneVo> getObjectData(int type, int64_t id, const std::string& srvId = "") const;
    template <class Vo>  // the record that figures of this type have
    std::shared_ptr<Vo> getObjectData(int type, int64_t id, const std::string& srvId = "") const {
        return std::static_pointer_cast<Vo>(getObjectData(type, id, srvId));
    }
    const SceneVo* getElemDataByBid(int bid) const;
    const SceneVo* getElemDataByMapId(int mapId) const;
    const SceneVo* getNpcDataByBid(int bid) const;

    void updateElemCollectState(int64_t id);
    void updateTaskElemVisible();
    void updateTaskNPCVisible();
    void updateMonsterHide(bool hide);
    void updatePlayerHide(int type);  // 0 none, 1 all, 2 allies, 3 all but allies
    void setPlayerComponentHide(int component, bool hide);
    int getHideTag(int type) const;
    bool getPlayerComponentHideTag(int component) const;
    void setAllEntityVisible(bool visible);
    void chooseObj();  // the next target
    void dungeonEnterEffect(SceneObject& figure);
    bool dropMoveing() const;  // drops are in flight

private:
    struct State;
    using List = std::vector<Weak<SceneObject>>;
    List* list(int type) const;  // nothing for a type that is not kept here
    SceneObject* place(std::unique_ptr<SceneObject> figure);  // on the map and into its list
    void forget(SceneObject& figure);
    void step(double elapsed);
    void keepNamesLegible();
    bool isInView(const SceneObject& figure) const;  // or not far from it
    void createNext();
    void create(int type, const std::shared_ptr<SceneVo>& vo, Player* owner);
    void createPlayer(std::shared_ptr<PlayerVo> vo);
    void createMonster(std::shared_ptr<MonsterVo> vo);
    void createElement(std::shared_ptr<ElemVo> vo);
    void createPet(std::shared_ptr<PetVo> vo, Player& owner);
    void createDecorate(std::shared_ptr<DecorateVo> vo);
    template <class Accepts> SceneObject* first(int type, Accepts accepts) const;
    template <class Accepts> std::shared_ptr<SceneVo> firstQueued(int type, Accepts accepts) const;

    Weak<Role> role_;
    std::unique_ptr<State> state_;
};
