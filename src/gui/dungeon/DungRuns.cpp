/*
 * Finds the daily count that a dungeon takes from, shows it, and checks it before a sweep. A
 * DungRuns holds only the key of that count and reads the numbers from DungController at each
 * call, so it can be kept without going stale. askSweep puts the question and its dialog calls
 * sweep, which checks everything again before it sends the request.
 */
#include "gui/dungeon/DungRuns.h"

#include "controls/ItemPrice.h"
#include "core/config/DungConfig.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"

namespace {

constexpr int kAsksSweep = 39001, kDialogLevel = 100;

Reward sweepPrice(int dungeon) { return Reward::of(DungConfig::getDataByBid(dungeon)["sweepCost"]); }

}  // namespace

DungRuns DungRuns::of(int dungeon) {
    const int type = DungConfig::getDataByBid(dungeon)["type"].toInt();
    // Dungeons of a type that is counted together get the same key, so a run in one lowers what is
    // left for the others.
    if (DungConfig::isCountedByType(type)) return {DungeonRuns::OfType, type};
    return {DungeonRuns::OfDungeon, dungeon};
}

std::string DungRuns::text() const {
    const auto runs = today();
    return runs ? fmt::format("<font color='{}'>{}</font>/{}", runs->left > 0 ? "#F0FAFF" : "#FF5454", runs->left, runs->most) : "";
}

bool DungRuns::isLeft(int refusal) const {
    const auto runs = today();
    // Without numbers from the server the answer is false, with no message or offer.
    if (!runs || runs->left > 0) return runs.has_value();
    if (refusal && runs->toBuy <= 0) Message::showMsg(Language::get("dungeontips", refusal));
    else offer();
    return false;
}

void DungRuns::offer() const { VipController::getInstance().openVipTimesTips(kind, key); }

bool sweep(int dungeon, int cells) {
    const Reward price = sweepPrice(dungeon);
    if (!DungRuns::of(dungeon).isLeft(16)) return false;
    if (Hooks::freeBagCells() < cells) return Message::showMsg(Language::get("dungeontips", 25)), false;
    if (GM::showItemSourceTips({price})) return false;
    DungController::getInstance().c11138(dungeon);
    return true;
}

void askSweep(int dungeon, int fromUI, int cells) {
    // The callback is made before the dialog exists, so both share this holder, which is filled by
    // show below. Being weak, it doesn't keep the dialog alive.
    const auto dialog = std::make_shared<Weak<SysDialogNewBox>>();
    const auto yes = [=] {
        // Read before the sweep, which may use up what is held.
        const bool isHeld = Price(sweepPrice(dungeon)).isHeld();
        sweep(dungeon, cells);
        if (*dialog) (*dialog)->setCloseState(!isHeld);  // waits until the player has got what is missing
    };
    *dialog = SysDialogNewBox::show({.msgId = kAsksSweep, .callback = yes, .uiLevel = kDialogLevel});
    if (*dialog) (*dialog)->addItemIcon(std::make_unique<ItemPrice>(sweepPrice(dungeon), fromUI));
}
