/*
 * Keeps a list of equipment places beside the chosen one and draws both anew from the bag. refresh
 * is the centre: it gathers the places, lets the page filter and order them, corrects the choice,
 * fills the rows and shows the piece. Taps come through pick to choose; while a place is being
 * opened, asked, answered and opened share the timer that holds back a repeated tap. pos_ is the
 * place shown and picked_ the last one tapped, and the two may differ.
 */
#include "gui/strengthen/ForgePage.h"

#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"

namespace {

constexpr int kBurst = 9120;

}  // namespace

ForgePage::ForgePage(std::string_view layout, const Parts& parts, int wanted)
    : UIer(layout),
      row_(takeRow(parts.row)),
      parts_(parts),
      lights_(*this, parts.materials, parts.target.empty() ? parts.piece : parts.target),
      pos_(wanted) {
    // A hidden page skips the work, as shownAgain refreshes it anyway.
    const Refresh changed(*this, [this] {
        if (isShown()) refresh();
    });
    on(EVENT_ROLE_BAG_CHANGE, changed);
    on(EVENT_ROLE_ASSETS_CHANGE, changed);
    on(EVENT_NETWORK_CLOSE, [this] { TimerTool::remove(tapped_); });  // no answer comes any more
    on(EVENT_MAINUI_RED_TIPS, [changed](const MainUIRedTips& tips) {
        if (tips.id == EquipController::kForgeRed) changed();
    });
}

int ForgePage::placeOf(const Args& args) {
    const auto* item = args.find<BagItem>(1);
    // An item that lies in the bag unworn gives -1 too, and refresh then picks a place itself.
    return item && RoleBagController::getInstance().getEquiped(item->id) ? item->pos : -1;
}

// The qualified call passes by a page's own shownAgain: GemPage leaves the lights out there, yet
// they run the first time.
void ForgePage::ready() { ForgePage::shownAgain(); }

void ForgePage::shownAgain() {
    refresh();
    if (pos_ >= 0) lights_.play();
}

const BagItem* ForgePage::pieceAt(int pos) const { return RoleBagController::getInstance().getEquipByPos(pos); }

ForgePage::Place ForgePage::firstDue(const std::vector<Place>& places) const {
    // Needs a list with at least one place, since front is taken when none is due; refresh asks
    // for a first place under that condition.
    const auto due = std::ranges::find_if(places, [this](const Place& at) { return isDue(at); });
    return due == places.end() ? places.front() : *due;
}

void ForgePage::refresh() {
    std::vector<Place> places;
    for (int pos = GameConfig::EquipPos::Weapon; pos <= GameConfig::EquipPos::Ring2; ++pos)
        if (const Place at = placeOf(pos); lists(at)) places.push_back(at);
    order(places);
    // A place that has left the list can't stay chosen. This must come before the rows are filled,
    // as they compare themselves with pos_.
    if (std::ranges::find(places, pos_, &Place::pos) == places.end()) {
        const Place at = places.empty() ? Place() : first(places);
        pos_ = at.pos >= 0 && choosable(at) ? at.pos : -1;
    }
    getControl(parts_.none).setVisible(places.empty());
    getControl<ListView>(parts_.list)
        .fill(
            *row_, places,
            [this](Node& row, const Place& at) {
                showRow(row, at);
                GM::updateRedPoint(&row, isDue(at));
                if (auto* button = dynamic_cast<Button*>(&row)) button->setSelected(at.pos == pos_);
                row.setTag(at.pos);
                // The tap keeps the number alone, because `places` is gone when refresh returns.
                setControlTouch(row, [this, pos = at.pos] { pick(pos); });
            },
            &Place::pos);

    const Place at = chosen();
    Node& slot = getControl(parts_.piece);
    if (at.piece) ItemIcon::in(slot, *at.piece).setItemTipEx(kUi, *at.piece, {}, {.isWearEquip = true});
    else slot.removeChildren();
    // Also called with place -1 and no piece when nothing is chosen, so each page's show must cope
    // with that.
    show(at);
}

void ForgePage::choose(int pos) {
    // Lights run when a choice follows none; a change from one place to another doesn't start them
    // again.
    const bool isFirst = std::exchange(pos_, pos) < 0;
    refresh();
    if (isFirst) lights_.play();
}

void ForgePage::pick(int pos) {
    if (std::exchange(picked_, pos) == pos && tapped_) return;  // a double tap would open a place twice
    // The timer does nothing at its end: that it still runs is the whole message, read by the test
    // above.
    tapped_ = after(AskOnce::kLook, [] {});
    if (pos != pos_ && choosable(placeOf(pos))) choose(pos);
}

void ForgePage::asked() { TimerTool::resetDelay(tapped_, AskOnce::kPatience); }
void ForgePage::answered() { TimerTool::resetDelay(tapped_, AskOnce::kLook); }

void ForgePage::opened(int pos) {
    // If another row was picked during the wait, that choice stands. Either way the rows are
    // filled before the search below, which relies on the tags set there.
    picked_ == pos ? choose(pos) : refresh();
    if (Node* row = getControl<ListView>(parts_.list).content().childTagged(pos)) {
        auto* burst = getControl(*row, parts_.icon).make<FrameAnimator>(kBurst);
        burst->bind({});
        burst->play({.removeSelf = true});
    }
}

void ForgePage::showRow(Node& row, const Place& at) {
    // Reads the piece without a test, so a page that lists empty places has to override this and
    // use showWaiting for them.
    ItemIcon::in(getControl(row, parts_.icon), *at.piece);
    showItemName(getControl<Label>(row, parts_.name), at.piece->bid);
}

void ForgePage::showPiece(Node& row, const Place& at, std::string_view note) {
    // Qualified, since a page may call showPiece from its own showRow, and a virtual call would
    // come back to it without end.
    ForgePage::showRow(row, at);
    setText(row, "TextDengJi", note);
    showWaits(row, false);
}

void ForgePage::showWaiting(Node& row, std::string_view place, std::string_view condition, Color color) {
    getControl(row, parts_.icon).removeChildren();
    setText(row, "TextBuWen", place);
    setText(row, "TextTiaoJian", condition);
    getControl<Label>(row, "TextTiaoJian").setTextColor(color);
    showWaits(row, true);
}

void ForgePage::showWaits(Node& row, bool waits) {
    for (const std::string& control : {parts_.name, std::string("TextDengJi")}) getControl(row, control).setVisible(!waits);
    for (const char* control : {"TextBuWen", "TextTiaoJian", "ImageSuo"}) getControl(row, control).setVisible(waits);
}
