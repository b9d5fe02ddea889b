/*
 * Runs a page where looks of two types are listed, chosen, worn and raised star by star. Derived
 * pages supply the looks and the star rows, and do the wearing and raising. The list looks_ and
 * the chosen bid_ are the shared state: choosing a row sets the bid, and the details are then
 * drawn from the entry with that bid. A refresh replaces the list but keeps the choice while it is
 * still listed.
 */
#include "gui/common/StarUpPage.h"

#include <algorithm>
#include <map>

#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "core/config/Hooks.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"

void StarUpPage::ready() {
    for (const char* button : {"Button_jichu", "Button_huodong"}) kinds_.addBtn(getControl(button));
    setControlTouch("Button_qiehuan", [this] {
        if (bid_) wear(bid_);
    });
    setControlTouch("Btn_ShengXing", [this] {
        const Look* look = chosen();
        // A copy is passed, because the pointer leads into looks_ and a refresh during the call
        // would replace that list. Nothing is raised while an earlier activation is waiting.
        if (look && !activation.isWaiting()) raise(Look(*look));
    });
    kinds_.focusOn(type_ == types_[0] ? 0 : 1);
    showDots();
}

void StarUpPage::refresh() {
    looks_ = looks(type_);
    if (chosen()) fillRows(), show();
    else showType(type_);  // at first, or when it is listed no more
    showDots();
}

bool StarUpPage::isDue(const Look& look) {
    // A negative missing count is never due. Otherwise the bag must cover it: with 5 missing, 5
    // held are enough and 4 are not.
    return look.lock.empty() && look.missing >= 0 && Hooks::bagItemNum(look.itemBid) >= look.missing;
}

// Null when nothing is chosen or the bid is no longer listed. The pointer holds only until looks_
// is assigned again.
const StarUpPage::Look* StarUpPage::chosen() const {
    const auto found = std::ranges::find(looks_, bid_, &Look::bid);
    return found == looks_.end() ? nullptr : &*found;
}

void StarUpPage::showType(int type) {
    type_ = type, bid_ = 0;
    looks_ = looks(type);
    // The buttons and rows of the former type go before the new ones are filled in.
    rows_.clear();
    auto& list = getControl<ListView>("ListView_" + names_.looks);
    list.clear();
    fillRows();
    // The wanted look is tried first, then the first one that is due, then the first of the list.
    // An empty list has nothing to focus, so show is called directly to clear the details.
    auto first = std::ranges::find(looks_, wanted_, &Look::bid);
    if (first == looks_.end()) first = std::ranges::find_if(looks_, isDue);
    if (first == looks_.end()) first = looks_.begin();
    if (first != looks_.end()) rows_.focusOn(static_cast<int>(first - looks_.begin()));
    else show();
}

void StarUpPage::fillRows() {
    auto& list = getControl<ListView>("ListView_" + names_.looks);
    list.fill(
        *row_, looks_,
        [this](Node& row, const Look& look) {
            setText(row, "Text_name", look.name);
            getControl(row, "Image_yihuanhua").setVisible(look.bid == wornBid());
            ItemIcon::in(getControl(row, "Image_notips"), look.itemBid);
            // A lock text comes before everything else; an open look says something only while it
            // is not active.
            setText(row, "Text_zhuangtai", !look.lock.empty() ? look.lock : look.isActive ? "" : Language::get("wing", 9));
            showStars(getControl(row, "Panel_star"), look.lock.empty() ? look.star : 0);
            GM::updateRedPoint(&row, isDue(look));
        },
        &Look::bid);
    for (Node* row : list.items()) rows_.addBtn(*row);
}

void StarUpPage::showDots() {
    // Both types are asked for afresh, so the button of the type that is not open keeps its dot up
    // to date too.
    GM::updateRedPoint(&getControl("Button_jichu"), std::ranges::any_of(looks(types_[0]), isDue));
    GM::updateRedPoint(&getControl("Button_huodong"), std::ranges::any_of(looks(types_[1]), isDue));
}

void StarUpPage::choose(Node& row) {
    // The row's place in the list is used as the index into looks_, so the two must keep the same
    // order, as fillRows leaves them.
    bid_ = looks_[static_cast<size_t>(getControl<ListView>("ListView_" + names_.looks).indexOf(row))].bid;
    Node& panel = getControl("Panel_ZhanShi");
    panel.removeChildren();
    showModel(panel, bid_);
    show();
}

void StarUpPage::show() {
    const Look* look = chosen();
    const std::optional<Star> now = look ? star(look->bid, look->star) : std::nullopt;
    getControl("Panel_xia").setVisible(now.has_value());
    getControl("Button_qiehuan").setVisible(look && look->isActive);
    setText("Text_Name", look ? look->name : "");
    showStars(getControl("Panel_star2"), look ? look->star : 0);
    // Without a star row the lower panel is already hidden, and everything below depends on that
    // row.
    if (!now) return;

    auto& button = getControl<Button>("Btn_ShengXing");
    button.setEnabled(look->lock.empty());
    setText(button, "Text", Language::get("wing", look->isActive ? 10 : 11));

    // For a look not yet active the next step is the present star row itself, since activating
    // grants it. At the last star there is no next row.
    const std::optional<Star> next = look->isActive ? star(look->bid, look->star + 1) : now;
    std::map<int, double> none;
    // Gives each attribute of the row the value 0, so an inactive look compares from nothing: an
    // attribute of 100 counts as a gain of 100.
    for (const Value& attr : now->attrs.items()) none[AttrLines::codeOf(attr)] = 0;
    AttrLines::show(
        getControl("Panel_ShuXing"), AttrLines::gains(look->isActive ? now->attrs : AttrLines::listOf(none), next ? next->attrs : Value()));
    // An inactive look counts as power 0. With a row of 300 its gain is the full 300, while an
    // active one going from 300 to 450 gains 150.
    const int64_t power = look->isActive ? now->power : 0;
    setText(names_.power, std::to_string(power));
    getControl(names_.gainBox).setVisible(next.has_value());
    if (next) setText(names_.gain, std::to_string(next->power - power));
    showCost(*look, *now, !star(look->bid, look->star + 1));
}

void StarUpPage::showCost(const Look& look, const Star& now, bool isTop) {
    ItemIcon::in(getControl("Image_item"), now.itemBid).setItemTipEx(names_.uiId);
    getControl("Row_YongYou").setVisible(!isTop);
    setText("Text_num", std::to_string(Hooks::bagItemNum(now.itemBid)));
    const int64_t progress = look.isActive ? look.progress : 0;
    setText("Text_BaiFenBi", isTop ? "MAX" : fmt::format("{}/{}", progress, now.need));
    // 30 of 120 gives 25 per cent. The bar is full at the top, and also when nothing is needed,
    // which avoids dividing by 0.
    getControl<ProgressBar>("Bar_exp").setPercent(
        isTop || now.need <= 0 ? 100 : static_cast<float>(100 * progress) / static_cast<float>(now.need));
}

void StarUpPage::showStars(Node& row, int count) {
    // Old stars are removed first, so a repeated call does not add to them, and a count of 0
    // leaves the row empty.
    row.removeChildren();
    for (int i = 0; i < count; ++i) row.make<Image>("UIImages/zuoqi_tubiao_xing.png");
}
