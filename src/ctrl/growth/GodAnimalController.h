// God animals: those that help in fight, what each wears, and the bag of their equipment.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "core/item/BagItem.h"
#include "core/system/Session.h"

namespace msg {
class Animal;
class AnimalEquip;
}

class GodAnimalController final : public Ctrl<GodAnimalController> {
public:
    static constexpr int kRed = 143, kParts = 5;

    GodAnimalController();
    static BagItem itemOf(const msg::AnimalEquip& part);

    std::map<int64_t, BagItem> animalBag;  // by id
    std::map<int, std::map<int, BagItem>> animalEquips;  // by animal and part
    std::set<int> helpFightBids;
    int maxHelpFightNum = 0;
    int64_t animalPower = 0;
    std::set<int> animalCanHelps, animalBetterEquips;  // could help; help, and the bag has something better for them
    struct RedPoints {
        bool canHelp = false, strengthen = false, better = false;
    } redPointInfo;

    bool isHelping(int bid) const { return helpFightBids.contains(bid); }
    bool canMoreHelp() const { return static_cast<int>(helpFightBids.size()) < maxHelpFightNum; }
    int wornCount(int bid) const;
    bool isAwake(int bid) const { return wornCount(bid) >= kParts; }  // it wears all parts
    const BagItem* wornAt(int bid, int part) const;
    const BagItem* getAnimalPartEquip(int bid, const BagItem& item) const;  // what the animal wears where the item goes
    bool isEquiped(int64_t id) const;  // by any animal
    std::map<int, double> getAnimalEquipAddAttr(int bid) const;  // by attribute code; without stars

    static int64_t getEquipBaseScore(const BagItem& item);
    static int64_t getEquipScore(const BagItem& item);  // with its strengthening
    int64_t getAnimalScore(int bid) const;
    int isHeightScore(int bid, const BagItem& item) const;  // 1: better than what the animal wears there, 0: as good

    // In the order in which they show. Quality, stars and part: 0 for any; the part only comes first.
    std::vector<BagItem> getBagEquips(int bid, int quality, int star, int part = 0) const;
    enum Material { All = 1, OnlyMaterials, UpToBlue, UpToPurple, UpToOrange };
    std::vector<BagItem> getBagData(int material) const;
    struct Worn {
        int animalBid;
        BagItem item;
    };
    std::vector<Worn> getHelpAnimalEquips() const;

    void checkHelpFightRed();
    void checkBetterEquip();
    void checkEquipStrengthen();
    void dispatchRedEvent();
    void setShowStrengthenRed(bool shows) { showStrengthenRed_ = shows; }

    void c13911();
    void c13912(int bid);  // the animal helps in fight
    void c13913();
    void c13914(int bid, int64_t eqmId);  // the animal puts it on
    void c13915();  // one more may help
    void c13917(int bid);  // takes all off
    void c13918(int64_t id, const std::vector<int64_t>& materials, bool isDouble);
    void c13919(int bid, int64_t eqmId);  // and off
    void c13920(int bid);  // helps no more
    void c13921(int64_t id);  // sells it

private:
    void wear(const msg::Animal& animal);
    template <class Answer> void follow(const Answer& answer);
    void checkAfterHelp(bool isStrengthenNews);
    void checkAll();
    bool showStrengthenRed_ = true;
};
