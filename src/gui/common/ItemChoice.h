// A window in which the player chooses some of the held items, to get something for them: it sells them, or takes them apart.
// Its layout is CommonUI.XuanZeWuPin with words of its own.
#pragma once

#include <set>

#include "core/item/BagItem.h"
#include "core/pop/UIer.h"

class ItemChoice : public UIer {
public:
    enum Choice { Some, All, One };  // All: they are chosen from the start. One: no more can be.
    // `gain` names what the items give.
    ItemChoice(std::string_view layoutKey, int uiId, std::string gain, Choice choice = Some);
    void ready() override;

protected:
    virtual std::vector<BagItem> offered() const = 0;  // asked again after each change of the bag
    virtual int64_t worth(const BagItem& item) const = 0;  // what the whole stack gives
    virtual bool isOfAll(const BagItem&) const { return true; }  // the button for all takes it
    virtual void confirm(const std::vector<BagItem>& chosen) = 0;
    void show();  // again, when others are offered

private:
    void showChosen();
    void chooseAll();
    std::vector<BagItem> chosen() const;

    const int uiId_;
    const std::string gain_;
    const Choice choice_;
    std::unique_ptr<Node> row_;
    std::vector<BagItem> items_;
    std::set<int64_t> chosen_;  // by the items' own ids
    Timer confirmed_;
};
