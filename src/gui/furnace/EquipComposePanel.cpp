/*
 * Keeps the pieces put into the places in step with the bag and turns them into a request.
 * upateComposeData starts a recipe with empty places; place and clear then change a slot and
 * selectEquips together, so that both name the same pieces. onCompose checks pieces and materials,
 * asks about risks and sends what the derived panel's request returns. The answer comes back
 * through answered, which may start the same recipe again.
 */
#include "gui/furnace/EquipComposePanel.h"

#include <algorithm>

#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"

EquipComposePanel::EquipComposePanel(std::string_view layoutKey) : UIer(layoutKey) {
    const auto adds = takeRow("Text_zengjia"), clears = takeRow("ButtonClear");
    // The places count from 1 in the layout and from 0 in slots_; the first number missing ends
    // the search.
    while (Node* place = find(fmt::format("Image_zhuangbei{}", slots_.size() + 1))) {
        const size_t number = slots_.size();
        slots_.push_back({place, &getControl(*place, "Image_suo"), place->add(adds->clone()), place->add(clears->clone(), 5)});
        // The handlers keep the number and not a reference to the slot, as slots_ moves its
        // elements while it grows.
        setControlTouch(*slots_.back().add, [this, number] { onAddEquip(number); });
        setControlTouch(*slots_.back().clear, [this, number] {
            clear(slots_[number]);
            selectionChanged();
        });
    }
    setControlTouch("Button_hecheng", &EquipComposePanel::onCompose);
    setControlTouch("Button_fangru", &EquipComposePanel::onAllInput);
    setControlTouch("Button_tishi", [this] { getControl("Panel_You").add(create("furnace.ComposeTips", Args(tips())), 10)->bind({}); });
    on(EVENT_ROLE_BAG_CHANGE, &EquipComposePanel::showCosts);
}

// curComposeData has to be set first, since all the steps below read it. clear doesn't call
// selectionChanged, so the rate is written at the end.
void EquipComposePanel::upateComposeData(const EquipRecipe& recipe) {
    curComposeData = recipe;
    for (Slot& slot : slots_) clear(slot);
    readBag();
    ItemIcon::in(Furnace::emptied(getControl("Panel_yulan")), recipe.returnBid, {.EquipStar = recipe.returnStar})
        .setItemTipEx(Furnace::kForging);
    showItemName(getControl<Label>("Text_MingCheng"), recipe.returnBid);
    showCosts();
    showSlots();
    opened();
    showRate();
}

// ask_ is released whatever the code; on other codes than 1 and 2 the pieces stay in their places.
void EquipComposePanel::answered(int code) {
    ask_.answered();
    // Passes a copy, as upateComposeData assigns its argument to this very member.
    if ((code == 1 || code == 2) && curComposeData.id) upateComposeData(EquipRecipe(curComposeData));
}

// --- The places

void EquipComposePanel::showSlots() {
    for (size_t i = 0; i < slots_.size(); ++i) {
        // With a slotCount of 3 the slots 0 to 2 are open and the rest show their lock.
        const bool isOpen = static_cast<int>(i) < curComposeData.slotCount();
        slots_[i].lock->setVisible(!isOpen);
        slots_[i].add->setVisible(isOpen && !slots_[i].id);
        slots_[i].clear->setVisible(slots_[i].id);
    }
}

// Expects an empty slot: an id already there would be overwritten while its piece stayed in
// selectEquips.
void EquipComposePanel::place(Slot& slot, const BagItem& piece) {
    slot.id = piece.id;
    selectEquips[piece.id] = piece;
    ItemIcon::in(Furnace::emptied(*slot.place), piece).setItemTipEx(Furnace::kForging, piece);
    showSlots();
    selectionChanged();
}

void EquipComposePanel::clear(Slot& slot) {
    // Sets the id to 0 and erases by the old one; for an empty slot that is key 0, which no piece
    // put in has.
    selectEquips.erase(std::exchange(slot.id, 0));
    Furnace::emptied(*slot.place);
    showSlots();
}

void EquipComposePanel::onAddEquip(size_t slot) {
    Pieces free = bagEquips_;
    std::erase_if(free, [this](const auto& piece) { return selectEquips.contains(piece.first); });
    const std::function<void(int64_t)> choose = [this, slot](int64_t id) {
        // Looked up by id at the moment of choosing, since bagEquips_ may have been read again; an
        // id no longer in it changes nothing.
        if (const auto piece = bagEquips_.find(id); piece != bagEquips_.end()) place(slots_[slot], piece->second);
    };
    UIManager::addPanel(*this, create("furnace.SelectEquip", Args(free, choose, noEquipText())));
}

// Fills the empty open slots in the order of the pieces' ids. With 11, 12 and 13 in the bag and 12
// in the first of three slots, the others get 11 and 13.
void EquipComposePanel::onAllInput() {
    if (bagEquips_.empty()) return Message::showMsg(Language::get("wing", 6));
    for (size_t i = 0; i < slots_.size() && static_cast<int>(i) < curComposeData.slotCount(); ++i) {
        const auto free = std::ranges::find_if(bagEquips_, [this](const auto& piece) { return !selectEquips.contains(piece.first); });
        if (free == bagEquips_.end()) return;
        // A copy, because place calls selectionChanged, which may replace bagEquips_ and the piece
        // in it. For the same reason each round searches anew.
        if (!slots_[i].id) place(slots_[i], BagItem(free->second));
    }
}

// --- Composing

bool EquipComposePanel::haveBind() const {
    return costs_.haveBind() || std::ranges::any_of(selectEquips, [](const auto& piece) { return piece.second.bind == 1; });
}

void EquipComposePanel::onCompose() {
    if (ask_.isWaiting()) return;  // the places are empty by then: it would be told to fill them
    if (!isReady()) return Message::showMsg(Language::get("ride", 14));
    // The first missing material that a shop sells ends the attempt here.
    for (const Furnace::Costs::Cost& cost : costs_.data())
        if (Furnace::Costs::leadToMissing(cost, false)) return;  // what no shop sells, the server refuses
    std::vector<int64_t> ids;
    for (const Slot& slot : slots_)  // when it fails, the first one stays
        if (slot.id) ids.push_back(slot.id);
    // Holds copies of ask_ and the request, as a dialog may call it later.
    std::function<void()> send = [ask = ask_, compose = request(ids)] { ask(compose); };
    // Wrapped from the inside out: with bound pieces and a rate of 80 the player confirms 2102,
    // then 2101, and only then it is sent.
    if (haveBind()) send = [send] { SysDialogNewBox::show({.msgId = 2101, .callback = send}); };
    if (curRate() < 100) SysDialogNewBox::show({.msgId = 2102, .params = {std::to_string(curRate())}, .callback = send});
    else send();
}

void EquipComposePanel::addCostTips(std::vector<std::string>& lines) const {
    for (const Furnace::Costs::Cost& cost : costs_.data()) {
        const ItemInfoVo& info = ItemConfig::infoOf(cost.itemBid);
        lines.push_back(fill(Language::get("compose", 3), cost.needNum, GameConfig::ColorMap::itemEx(info.quality), info.name));
    }
}
