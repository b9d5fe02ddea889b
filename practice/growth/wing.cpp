// The wings: they come with their feature, are fed, and have looks.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/WingConfig.h"
#include "core/system/GetConfig.h"
#include "medicine.pb.h"
#include "practice/RoleRecord.h"
#include "practice/growth/Medicines.h"
#include "wing.pb.h"

namespace {

// Raises a role's wings in two ways: items feed exp into their level, and looks are activated and
// gain stars. One message holds both, along with the look worn and the power last counted, and is
// also what the client gets. Level 0 means that the wings are not open, and feeding and looks are
// refused until NEW_ROLE or NEW_LEVEL sets it. After a change powerOf counts the attributes anew,
// while tell reads the power as it stands.
constexpr int kFeathers = 2;  // their kind of medicine
constexpr int kOpenLev = 60, kFeather = 21200, kFirstWing = 21650, kFirstLook = 10100;

msg::s13901& wingsOf(Practice::Player& player) { return player.state<msg::s13901>(); }

msg::WingLook* lookOf(msg::s13901& wings, int bid) {
    const auto found = std::ranges::find(*wings.mutable_looks(), bid, &msg::WingLook::bid);
    return found == wings.mutable_looks()->end() ? nullptr : &*found;
}

void wear(Practice::Player& player, int bid) {
    wingsOf(player).set_show_bid(bid);
    RoleRecord::of(player).show(GameConfig::Look::Wing, bid);
}

// update() comes first, as powerFrom is to give the power after the change. The result is stored,
// so that c13902 can answer with it when no level was gained.
int64_t powerOf(Practice::Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    role.update();
    wingsOf(player).set_power(role.powerFrom(RoleRecord::Wings));
    return wingsOf(player).power();
}

void tell(Practice::Player& player) {
    msg::s13901& wings = wingsOf(player);
    wings.set_power(wings.lev() ? RoleRecord::of(player).powerFrom(RoleRecord::Wings) : 0);
    player.send(wings);
}

// The number the lambda gets is the bid of a look, which the role must own.
[[maybe_unused]] const bool feathers = Medicines::define(kFeathers,
    {RoleRecord::Wings, &WingConfig::getWingFeatherData,
        [](Practice::Player& player, int bid) { return lookOf(wingsOf(player), bid) != nullptr; }});

}  // namespace

// All looks owned count with their stars, not just the one worn. Skills join as soon as the level
// reaches their unlockLev.
GIVES_ATTRS(Wings) {
    const msg::s13901& wings = wingsOf(player);
    attrs.add(WingConfig::getWingLevDataByLev(wings.lev())["attr"]);
    for (const msg::WingLook& look : wings.looks()) attrs.add(WingConfig::getWingStarAttr(look.bid(), look.star()));
    for (const Value& skill : WingConfig::getShowWingSkill().items())
        if (skill["unlockLev"].toInt() <= wings.lev()) attrs.add(GetConfig("skill")[skill["skillBid"].toInt()]["attr"]);
}

// The wings start at a fifth of the role's level, rounded down and at most 90: level 123 gives 24.
// A role at exactly 60 gets nothing here, while NEW_LEVEL takes 60 as enough.
NEW_ROLE {
    const int lev = role.base().lev();
    if (lev <= kOpenLev) return;
    msg::s13901& wings = wingsOf(player);
    wings.set_lev(std::min(lev / 5, 90));
    for (const Value& row : WingConfig::getWingList()) {
        const int turn = row["careerSub"].toInt();
        // Rows with a careerSub below 1 are left out, as are those above the role's own. Each
        // fitting row overwrites the shown bid, so the last one in the list is worn.
        if (turn < 1 || turn > role.base().career_sub()) continue;
        msg::WingLook& look = *wings.add_looks();
        look.set_bid(row["bid"].toInt());
        look.set_star(turn == 1 ? 2 : 0);
        wings.set_show_bid(look.bid());
    }
    if (!wings.show_bid()) {
        msg::WingLook& look = *wings.add_looks();
        look.set_bid(kFirstLook);
        look.set_star(1);
        wings.set_show_bid(kFirstLook);
    }
    role.show(GameConfig::Look::Wing, wings.show_bid());
    for (const auto& [bid, count] : {std::pair{kFeather, 50}, {21160, 10}, {21170, 10}}) role.addItem(bid, count);
}

// A newcomer gets the first feathers, and wings to activate.
NEW_LEVEL {
    msg::s13901& wings = wingsOf(player);
    if (role.base().lev() < kOpenLev) return;
    if (!wings.lev()) {
        // Level 1 marks the wings as open, so the gifts come once. No look is added: the shown bid
        // stays 0 until c13903 activates the first.
        wings.set_lev(1);
        role.addItem(kFeather, 10);
        role.addItem(kFirstWing, 1);
    }
    tell(player);  // their power grows with the role
}

PRACTICE(c13901) { tell(player); }
PRACTICE_AFTER(c10581) {  // a feather counts into their power
    if (request.type() == kFeathers) tell(player);
}

PRACTICE(c13902) {
    msg::s13901& wings = wingsOf(player);
    RoleRecord& role = RoleRecord::of(player);
    const auto& materials = WingConfig::getWingLevUpCost().items();
    const auto material = std::ranges::find_if(materials, [&](const Value& row) { return row["itemBid"].toInt() == request.item_bid(); });
    if (!wings.lev() || material == materials.end() || request.num() < 1) return player.refuse<msg::s13902>("无法升级翅膀");
    // Asks the table anew at each call, since the level changes in the loop below.
    const auto isTop = [&] { return !WingConfig::getWingLevDataByLev(wings.lev() + 1); };
    if (isTop()) return player.refuse<msg::s13902>("翅膀已升至最高级");

    // More than the role holds is cut down, not refused: 50 asked for with 8 held feeds 8.
    const int64_t held = std::min<int64_t>(request.num(), role.itemNum(request.item_bid()));
    if (held < 1) return player.refuse<msg::s13902>("材料不足");
    const int before = wings.lev();
    int64_t used = 0;
    while (used < held && !isTop()) {  // no more than reach the top
        ++used;
        wings.set_exp(wings.exp() + (*material)["exp"].toInt64());
        // One item can be worth several levels. With 20 exp, an item worth 10 and a level that
        // needs 25, the exp becomes 30, the level rises and 5 remain. The exp is paid off before
        // the level is raised, because need belongs to the old level.
        for (int64_t need = 0; !isTop() && (need = WingConfig::getWingLevDataByLev(wings.lev())["expMax"].toInt64()) <= wings.exp();) {
            wings.set_exp(wings.exp() - need);
            wings.set_lev(wings.lev() + 1);
        }
    }
    // At the top there is nothing left to fill, so the rest of the exp is dropped. Items beyond it
    // are kept: of 10 offered, 4 are taken if the fourth reaches the top.
    if (isTop()) wings.set_exp(0);
    role.takeItem(request.item_bid(), used);
    msg::s13902 answer;
    answer.set_lev(wings.lev());
    answer.set_exp(wings.exp());
    answer.set_power(wings.lev() > before ? powerOf(player) : wings.power());
    player.grant("", answer);
}

PRACTICE(c13903) {
    msg::s13901& wings = wingsOf(player);
    RoleRecord& role = RoleRecord::of(player);
    const Value& wing = WingConfig::getWingDataByBid(request.bid());
    msg::WingLook* look = lookOf(wings, request.bid());
    // Type 2 raises a look the role owns, other types activate one it doesn't. A request that
    // doesn't fit the state is refused before anything is paid.
    if (!wings.lev() || !wing || (look != nullptr) != (request.type() == 2)) return player.refuse<msg::s13903>("翅膀状态已变化");
    if (wing["careerSub"].toInt() > role.base().career_sub()) return player.refuse<msg::s13903>("转职阶数不足");
    const Value& next = WingConfig::getWingStarDataByStar(request.bid(), look ? look->star() + 1 : 0);
    if (!next) return player.refuse<msg::s13903>("已升至最高星");
    const Value& cost = next["item"];
    // A new look costs the whole amount at once; a star is paid for one item at a time.
    if (!role.takeItem(cost.at(0).toInt(), look ? 1 : cost.at(1).toInt())) return player.refuse<msg::s13903>("材料不足");

    const bool isNew = !look;
    if (isNew) {
        look = wings.add_looks();
        look->set_bid(request.bid());
    } else if (look->star_progress() + 1 < cost.at(1).toInt()) {
        // With a cost of 5, four items bring the progress from 0 to 4, and the fifth resets it and
        // adds the star.
        look->set_star_progress(look->star_progress() + 1);
    } else {
        look->set_star_progress(0);
        look->set_star(look->star() + 1);
    }
    msg::s13903 answer;
    *answer.mutable_look() = *look;
    answer.set_power(powerOf(player));
    player.grant(isNew ? "成功激活“" + wing["name"].text() + "”" : "", answer);
    if (wings.show_bid()) return;
    wear(player, request.bid());  // the first ones are worn at once
    // The same message that answers c13904, sent here unasked so that the client learns what is
    // worn now.
    msg::s13904 worn;
    worn.set_bid(request.bid());
    player.grant("", worn);
}

PRACTICE(c13904) {
    if (!lookOf(wingsOf(player), request.bid())) return player.refuse<msg::s13904>("尚未激活该翅膀");
    wear(player, request.bid());
    msg::s13904 answer;
    answer.set_bid(request.bid());
    player.grant("", answer);
}
