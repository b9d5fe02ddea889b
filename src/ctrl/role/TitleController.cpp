/*
 * Keeps the owned titles and the shown one in step with the server, and works out whether the next
 * rank title can be had. A full answer refills titleTagTable, sortTitles derives titleList from
 * it, and resetTypeList derives the lists by type from both, so they must be rebuilt in that
 * order. The rank title takes a path of its own: touxianForceUp checks it again after a change of
 * the bag or a rise, and lends the new value to the callback registered with RoleController.
 */
#include "ctrl/role/TitleController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/TitleConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "role.pb.h"

namespace {

constexpr int kTouxianFeature = 104, kForceUpTouxian = 15;

// The group of type t stands at index t - 1, with nothing left out; getAchiveTitleGroupList relies
// on that.
std::vector<TitleGroup> emptyGroups() {
    std::vector<TitleGroup> groups;
    for (int type = 1; type <= TitleConfig::getTypeCount(); ++type)
        groups.push_back({{}, TitleConfig::getTypeInfoByType(type)["name"].text(), type});
    return groups;
}

}  // namespace

TitleController::TitleController() {
    // Fills the lists with the unowned titles, so that they are usable before the first answer.
    resetTypeList();
    on([this](const msg::s12801& d) {
        chooseTitleBid = d.show_bid();
        // This answer brings the whole list, so titles that it no longer names must go.
        titleTagTable.clear();
        for (const msg::Title& title : d.titles()) titleTagTable[title.bid()] = title.end_time();
        sortTitles();
        EventManager::dispatch(EVENT_NETWORK_TITLE, d);
    });
    on([this](const msg::s12802& d) {
        if (d.code() == 1) {
            chooseTitleBid = d.bid();
            sortTitles();
            EventManager::dispatch(EVENT_NETWORK_TITLE, d);
        }
        Message::showMsg(d.msg());
    });
    on([this](const msg::s12803& d) {
        if (d.code() == 1) {
            // No title shows now, but the owned ones stay as they are. With 0 as the choice,
            // sortTitles leaves them purely in the order of their ids.
            chooseTitleBid = 0;
            sortTitles();
            EventManager::dispatch(EVENT_NETWORK_TITLE, d);
        }
        Message::showMsg(d.msg());
    });
    on([](const msg::s12804& d) {
        for (const msg::Title& title : d.titles())
            if (auto tip = UIer::create("title.TitleQuickUse", Args(title))) UIManager::addTipLayer(std::move(tip));
    });
    on([this](const msg::s12810& d) {
        Message::showMsg(d.msg());
        if (!d.code()) return;  // any other code is a success here
        EventManager::dispatch(EVENT_NETWORK_TITLE, d);
        EventManager::dispatch(EVENT_ROLE_TOUXIAN_CHANGE, d.touxian());
        touxianForceUp(d.touxian());
    });
    on(EVENT_ROLE_BAG_CHANGE_DELAY, [this] { touxianForceUp({}); });
    // Reads newTouxian_ at the time of the call, so a check started by touxianForceUp sees the
    // same rank title as that method. At other times it is empty and the role's looks decide.
    RoleController::getInstance().addRoleRedPoint(*this, [this] { return getTouxianRedPoint(newTouxian_); });
}

void TitleController::sortTitles() {
    titleList.clear();
    for (const auto& [bid, end] : titleTagTable) titleList.push_back(bid);
    // The map yields ascending ids and the partition is stable: owned 3, 5 and 9 with 5 shown give
    // 5, 3, 9.
    std::ranges::stable_partition(titleList, [this](int bid) { return bid == chooseTitleBid; });
    resetTypeList();
}

// Owned titles go in first, in the order of titleList, then the unowned ones from the config. In
// allTitleList too, the owned ones of all types precede the first unowned one.
void TitleController::resetTypeList() {
    typeList.clear();
    typeOwnNum.clear();
    allTitleList.clear();
    const int types = TitleConfig::getTypeCount();
    // The bare typeList[type] creates an empty entry. The loop below uses find, so an owned title
    // of a type outside the range is left out of all three lists.
    for (int type = 1; type <= types; ++type) typeList[type], typeOwnNum[type] = 0;
    for (int bid : titleList) {
        const auto type = typeList.find(TitleConfig::getTitleInfoByBid(bid)["type"].toInt());
        if (type == typeList.end()) continue;
        type->second.push_back(bid);
        ++typeOwnNum[type->first];
        allTitleList.push_back(bid);
    }
    for (auto& [type, titles] : typeList)
        for (const Value& bid : TitleConfig::getTypeInfoByType(type)["bids"].items()) {
            // Owned titles are in already and would appear twice; ids without a row of their own
            // are dropped.
            if (titleTagTable.contains(bid.toInt()) || !TitleConfig::getTitleInfoByBid(bid.toInt())) continue;
            titles.push_back(bid.toInt());
            allTitleList.push_back(bid.toInt());
        }
}

std::vector<TitleGroup> TitleController::getTitleGoupList() const {
    std::vector<TitleGroup> groups = emptyGroups();
    for (TitleGroup& group : groups)
        for (const Value& bid : TitleConfig::getTypeInfoByType(group.type)["bids"].items()) {
            const Value& row = TitleConfig::getTitleInfoByBid(bid.toInt());
            if (row && (row["isShow"].toBool() || titleTagTable.contains(bid.toInt()))) group.group.push_back(bid.toInt());
        }
    return groups;
}

std::vector<TitleGroup> TitleController::getAchiveTitleGroupList() const {
    std::vector<TitleGroup> groups = emptyGroups();
    for (int bid : titleList) {
        const int type = TitleConfig::getTitleInfoByBid(bid)["type"].toInt();
        // Guards the index: type 1 goes to group 0, and a title without a valid type is skipped.
        if (type >= 1 && static_cast<size_t>(type) <= groups.size()) groups[type - 1].group.push_back(bid);
    }
    return groups;
}

int TitleController::getTouxian() { return static_cast<int>(RoleController::getInstance().getAnimateByKey(GameConfig::Look::RankTitle)); }

bool TitleController::getTouxianRedPoint(std::optional<int> touxian) const {
    const RoleController& role = RoleController::getInstance();
    const int64_t now = touxian.value_or(getTouxian());
    const Value& next = TitleConfig::getTouxian(now + 1);
    // Without a next row the top is reached. Otherwise the role's power must be at least powerMin.
    if (!next || next["powerMin"].toInt64() > role.roleInfoVo.power) return false;
    // Only the first cost counts, as a pair of item id and amount: {500, 20} needs 20 of item 500
    // in the bag. Without a cost, power and the opened feature are enough.
    const Value& cost = next["costItem"].at(0);
    if (cost && RoleBagController::getInstance().getBagItemNumByBid(cost.at(0).toInt()) < cost.at(1).toInt64()) return false;
    return Hooks::isFunctionOpenById(kTouxianFeature);
}

void TitleController::touxianForceUp(std::optional<int> touxian) {
    // Has to be set before updateRoleRedPoint, for the callback from the constructor to use it,
    // and reset afterwards, or later checks would go on with an outdated rank title.
    newTouxian_ = touxian;
    ForceUpController::getInstance().setIdList(kForceUpTouxian, getTouxianRedPoint(touxian));
    RoleController::getInstance().updateRoleRedPoint();
    newTouxian_.reset();
}

void TitleController::c12801() { Neter::send<msg::c12801>(); }

void TitleController::c12802(int bid) {
    Neter::send<msg::c12802>([&](auto& r) { r.set_bid(bid); });
}

void TitleController::c12803(int bid) {
    Neter::send<msg::c12803>([&](auto& r) { r.set_bid(bid); });
}

void TitleController::c12804() { Neter::send<msg::c12804>(); }
void TitleController::c12810() { Neter::send<msg::c12810>(); }

CONTROLLER(TitleController)
OPENING(TitleController, c12801)
OPENING(TitleController, c12804)
