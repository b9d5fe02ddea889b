// Equipment is composed of pieces that the player puts into places, and of materials. The two panels that do so, for equipment
// and for rings, have all of this in common and tell what is their own.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/config/ItemConfig.h"
#include "core/pop/AskOnce.h"
#include "gui/furnace/ComposeCosts.h"

class EquipComposePanel : public UIer {
public:
    explicit EquipComposePanel(std::string_view layoutKey);
    void upateComposeData(const EquipRecipe& recipe);  // opens it, with empty places

protected:
    using Pieces = std::map<int64_t, BagItem>;  // by their own ids

    virtual void opened() {}  // or opened again, after an answer
    virtual void selectionChanged() {}
    virtual bool isReady() const { return static_cast<int>(selectEquips.size()) >= curComposeData.sourceNum; }
    virtual bool haveBind() const;
    virtual int curRate() const = 0;  // per cent
    virtual std::string noEquipText() const = 0;  // when the bag has nothing to put in
    virtual std::vector<std::string> tips() const = 0;
    virtual std::function<void()> request(const std::vector<int64_t>& ids) const = 0;  // sends it; may outlive the panel

    void answered(int code);  // takes what was used out of the places
    void readBag() { bagEquips_ = ComposeConfig::getCanComposeEquip(curComposeData.sourceBids, curComposeData.sourceStar); }
    void showRate() { setText("Text_chenggonglv", fmt::format("{}%", curRate())); }
    void addCostTips(std::vector<std::string>& lines) const;
    const ItemInfoVo& sourceInfo() const {
        return ItemConfig::infoOf(curComposeData.sourceBids.empty() ? 0 : curComposeData.sourceBids.front());
    }

    EquipRecipe curComposeData;
    Pieces selectEquips;

private:
    struct Slot {
        Node *place, *lock, *add, *clear;
        int64_t id = 0;
    };
    void place(Slot& slot, const BagItem& piece);
    void clear(Slot& slot);
    void showSlots();
    void showCosts() { costs_.show(curComposeData.extraCost, true); }
    void onAddEquip(size_t slot);
    void onAllInput();
    void onCompose();

    std::vector<Slot> slots_;
    Pieces bagEquips_;
    Furnace::Costs costs_{*this};
    const AskOnce ask_{*this};
};
