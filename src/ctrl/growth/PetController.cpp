/*
 * Keeps the client's copy of the pets in step with the server's 107xx messages and works out from
 * it what the player can do next. Requests go out through the c107xx methods and change no pet
 * state themselves; the handlers set up in the constructor store what the replies bring and
 * announce it by events. Bag changes and pool changes lead back to checkSwallowRed and
 * checkPetRed, which write their flags into _redPoint, and dispatchRedPoint sends the joint
 * result. Swallowing runs from autoSwallowEquip or a caller through c10706 to s10706, which shows
 * a level-up or adds to a running total.
 */
#include "ctrl/growth/PetController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/config/PetConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/skill/SkillTip.h"
#include "core/system/EventManager.h"
#include "core/system/Language.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/ForceUpController.h"
#include "ctrl/start/NewTipsManager.h"
#include "engine/base/Format.h"
#include "pet.pb.h"

namespace {

constexpr int kFeature = 160, kGrowing = 161;
constexpr int kSwallowGuide = 1, kUnlockGuide = 2, kStageGuide = 22;  // rows of the table `function`
constexpr int kSwallowedTip = 7, kSoulStones = 370, kSoulRule = 45001;
constexpr int kPurple = 2, kNecklace = 15, kManyPieces = 10;

RoleBagController& bag() { return RoleBagController::getInstance(); }

template <class Request> void ask(int bid) {
    Neter::send<Request>([bid](auto& r) { r.set_bid(bid); });
}

// Says why not. Tells whether it was granted.
bool isGranted(const auto& answer) {
    if (!answer.code()) Message::showMsg(answer.msg());
    return answer.code() != 0;
}

}  // namespace

PetController::PetController() {
    // The level is raised to at least 1 and stored before checkSwallowRed, which looks up the row
    // of the level after it. The pets are merged into the map, so entries missing from the message
    // stay.
    on([this](const msg::s10701& d) {
        _petLv = std::max(d.lev(), 1), _levExp = d.lev_exp(), _stageExp = d.stage_exp(), _fightNum = d.power(), _petShow = d.show_bid();
        take(d.pets());
        checkSwallowRed();
        checkPetRed();
    });
    on([this](const msg::s10702& d) {
        take(d.pets());
        EventManager::dispatch(EVENT_PET_UNLOCKED_LIST);
        checkPetRed();
        AttrMediController::getInstance().checkRed(AttrMediController::Pet);
    });
    // The reply leads to a request to show the new pet, but does not put it into _petImageList. It
    // counts as unlocked once a pet list passes through take.
    on([this](const msg::s10703& d) {
        if (!isGranted(d)) return;
        UIManager::addTipLayer(UIer::create("pet.PetUnlocked", Args(d.bid())));
        checkSwallowRed();
        c10707(d.bid());
    });
    // Both replies bring the new size of the pool. No direct check of the red points is needed
    // here, as the event itself triggers checkPetRed.
    const auto fillPool = [this](const auto& d) {
        if (!isGranted(d)) return;
        _stageExp = d.stage_exp();
        EventManager::dispatch(EVENT_PET_STAGE_EXP);
    };
    on([fillPool](const msg::s10704& d) { fillPool(d); });
    on([fillPool](const msg::s10705& d) { fillPool(d); });
    on(&PetController::s10706);
    on([this](const msg::s10707& d) {
        Message::showMsg(d.msg());
        if (!d.code()) return;
        _petShow = d.bid();
        EventManager::dispatch(EVENT_PET_SHOW_CHANGE);
    });
    on([this](const msg::s10708& d) {
        Message::showMsg(d.msg());
        // The entry is looked up with find, because operator[] would create one and getPet would
        // then report a locked pet as unlocked.
        const auto pet = _petImageList.find(d.bid());
        if (!d.code() || pet == _petImageList.end()) return;
        pet->second.skills.insert(d.skill_bid());
        EventManager::dispatch(EVENT_PET_SKILL_UNLOCK);
    });
    on([this](const msg::s10709& d) {
        _fightNum = d.power();
        EventManager::dispatch(EVENT_PET_FIGHTNUM_UPDATE);
    });

    on(EVENT_ROLE_BAG_INIT, [this] { checkSwallowRed(); });
    // Items matter to both checks: they can be swallowed, and a pet's unlock condition may ask for
    // a number of them.
    on(EVENT_ROLE_BAG_CHANGE_DELAY, [this] { checkSwallowRed(), checkPetRed(); });
    on(EVENT_PET_STAGE_EXP, [this] { checkPetRed(); });
    on(EVENT_PET_AUTO_SWALLOW, [this] { autoSwallowEquip(); });

    Hooks::hasPetSkill.provide(*this, [this](int bid, int skillBid) { return hasSkill(bid, skillBid); });
    AttrMediController::getInstance().define(AttrMediController::Pet,
        {.feature = kFeature,
            .uiId = kSoulStones,
            .entries = [] { return PetConfig::getSoulList(); },
            .isMet = [this](int bid) { return getPet(bid) != nullptr; },
            .lockText = [](int bid) { return fill(Language::get("ride", 17), PetConfig::getDataByBid(bid)["name"].text()); },
            .hint = [this](int count) { _redPoint[Soul] = count > 0, dispatchRedPoint(); },
            .title = "宠物魂石",
            .rule = kSoulRule});
}

void PetController::take(const auto& pets) {
    // Pets without a row in the config are skipped. A known pet is replaced as a whole, so its
    // skills become exactly those in the message.
    for (const msg::PetImage& pet : pets)
        if (PetConfig::getDataByBid(pet.bid()))
            _petImageList[pet.bid()] = {pet.stage(), {pet.skill_bids().begin(), pet.skill_bids().end()}};
}

// --- What can be done

const PetController::PetImage* PetController::getPet(int bid) const {
    const auto pet = _petImageList.find(bid);
    return pet == _petImageList.end() ? nullptr : &pet->second;
}

bool PetController::hasSkill(int bid, int skillBid) const {
    const PetImage* pet = getPet(bid);
    return pet && pet->skills.contains(skillBid);
}

bool PetController::isUnlockable(const Value& pet) const {
    if (getPet(pet["bid"].toInt())) return false;
    // For ByItem, arg is an item and count how many the bag must hold; for ByPet, arg is another
    // pet and count its least stage. With ByPet, 3 and 5, pet 3 at stage 5 is enough, while at
    // stage 4 or locked it is not. Other kinds are never unlockable here.
    const auto [kind, arg, count] = PetConfig::getUnlockCondition(pet);
    const PetImage* other = getPet(arg);
    return kind == PetConfig::ByItem ? bag().getBagItemNumByBid(arg) >= count : kind == PetConfig::ByPet && other && other->stage >= count;
}

bool PetController::isTopStage(int bid) const {
    const PetImage* pet = getPet(bid);
    // The top stage is the one with no row after it. A locked pet gives false.
    return pet && !PetConfig::getStageDataByBidAndStage(bid, pet->stage + 1);
}

bool PetController::canStageUp(int bid) const {
    const PetImage* pet = getPet(bid);
    // The pool is shared, so several pets can pass at once although their costs together exceed
    // it. With an expMax of 300, a pool of 300 is enough and 299 is not.
    return pet && !isTopStage(bid) && _stageExp >= PetConfig::getStageDataByBidAndStage(bid, pet->stage)["expMax"].toInt64();
}

void PetController::checkSwallowRed() {
    if (!Hooks::isFunctionOpenById(kFeature)) return;
    int64_t count = 0;
    // Without a row for the next level the count stays 0, which puts the red point out at the top
    // level.
    if (PetConfig::getLevDataByLev(_petLv + 1))
        for (const auto& [id, item] : bag().roleBagList) {
            const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
            // Materials count by quantity, equipment by the piece. A stack of 7 materials and 3
            // fitting pieces make 10 and light the point.
            if (info.type == PetConfig::kSwallowMaterial) count += item.quantity;
            else if (info.quality == kPurple && !item.chuanqi_star && PetConfig::canSwallow(item))
                count += bag().isBadEquip(item) < 1 || !EquipController::isEquipCareerMatchEx(&info);
        }
    _redPoint[Swallow] = count >= kManyPieces;
    ForceUpController::getInstance().setIdList(kSwallowGuide, _redPoint[Swallow]);
    dispatchRedPoint();
}

void PetController::checkPetRed() {
    if (!Hooks::isFunctionOpenById(kGrowing)) return;
    // Both flags start from false, since the loop can only switch them on and an old true would
    // otherwise stay.
    _redPoint[StageUp] = _redPoint[Unlock] = false;
    for (const Value& pet : PetConfig::getPetList()) {
        _redPoint[StageUp] |= canStageUp(pet["bid"].toInt());
        _redPoint[Unlock] |= isUnlockable(pet);
    }
    ForceUpController::getInstance().setIdList(kUnlockGuide, _redPoint[Unlock]);
    ForceUpController::getInstance().setIdList(kStageGuide, _redPoint[StageUp]);
    dispatchRedPoint();
}

// Each check sets its own flags and then comes here, so one going out does not hide another that
// is still lit.
void PetController::dispatchRedPoint() { EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, std::ranges::count(_redPoint, true) > 0}); }

// --- Swallowing

std::vector<BagItem> PetController::getSwallowItemList() const {
    // The items are copied, so the list does not depend on the bag's own entries afterwards.
    // Equipment is taken at any quality that canSwallow allows, unlike in autoSwallowEquip.
    std::vector<BagItem> items;
    for (const BagItem* item : bag().getBagByType(PetConfig::kSwallowMaterial)) items.push_back(*item);
    for (const BagItem* item : bag().getRoleBagEquip())
        if (PetConfig::canSwallow(*item)) items.push_back(*item);
    return items;
}

void PetController::autoSwallowEquip() {
    if (!Hooks::isFunctionOpenById(kFeature)) return;
    std::vector<int64_t> ids;
    for (const BagItem* item : bag().getRoleBagEquip()) {
        const ItemInfoVo& info = ItemConfig::infoOf(item->bid);
        if (info.type >= kNecklace || info.quality != kPurple || item->chuanqi_star || !item->wash_attrs.empty() ||
            !PetConfig::canSwallow(*item))
            continue;
        const auto kind = bag().isHigherScore(*item, info).first;
        // The insert stands last, so an id is remembered only when the piece passes the other
        // tests. A second run before the reply finds it there and does not ask again, and neither
        // does one after a refusal.
        if ((kind == RoleBagController::NotBetter || kind == RoleBagController::OtherCareer) && _swallowingIds.insert(item->id).second)
            ids.push_back(item->id);
    }
    if (!ids.empty()) c10706(ids, true);
}

void PetController::s10706(const msg::s10706& d) {
    if (!isGranted(d)) return;
    // The old level is kept while the new one is stored, because both branches need it to tell how
    // far the level rose.
    const int oldLev = std::exchange(_petLv, d.lev());
    _levExp = d.lev_exp();
    if (d.is_auto()) tellSwallowed(d, oldLev);
    else {
        if (_petLv > oldLev) {
            auto tip = UIer::create("pet.PetLevUpTips", Args(oldLev));
            // The weak reference is taken before the move, which empties tip. It is tested
            // afterwards because the layer may not have kept or attached the tip. In a parent of
            // 1280 by 720 the position becomes 510, 430.
            const Weak shown(tip.get());
            UIManager::addTipLayer(std::move(tip));
            if (shown && shown->parent())
                shown->setPosition(shown->parent()->size().width / 2 - 130, shown->parent()->size().height / 2 + 70);
        }
        EventManager::dispatch(EVENT_PET_EXP_UPDATE);
    }
    checkSwallowRed();
}

// One tip tells of all that was swallowed since the last one was read.
void PetController::tellSwallowed(const msg::s10706& d, int oldLev) {
    // oldLev is set by the first reply of a series and then left alone. Replies going from 5 to 6
    // and from 6 to 8 are told as 5 to 8, with items and experience summed.
    if (!addData) addData = {.oldLev = oldLev};
    addData->curLev = d.lev();
    addData->num += d.item_ids_size();
    addData->addExp += d.add_exp();
    // A tip already waiting needs no second one: its action reads addData when it runs and so
    // shows the latest sums. The reset there starts a new series.
    if (NewTipsManager::getInstance().isTipsOpen(kSwallowedTip)) return;
    NewTipsManager::getInstance().addTips(kSwallowedTip, {.action = [this] {
        if (addData) UIManager::addTipLayer(UIer::create("pet.PetAutoSwallow", Args(*addData)));
        addData.reset();
    }});
}

// --- Requests

void PetController::c10701() { Neter::send<msg::c10701>(); }
void PetController::c10703(int bid) { ask<msg::c10703>(bid); }
void PetController::c10704(int bid) { ask<msg::c10704>(bid); }
void PetController::c10705(const std::vector<int64_t>& itemIds) {
    Neter::send<msg::c10705>([&](auto& r) { r.mutable_item_ids()->Assign(itemIds.begin(), itemIds.end()); });
}
void PetController::c10706(const std::vector<int64_t>& itemIds, bool isAuto) {
    Neter::send<msg::c10706>([&](auto& r) { r.mutable_item_ids()->Assign(itemIds.begin(), itemIds.end()), r.set_is_auto(isAuto); });
}
void PetController::c10707(int bid) { ask<msg::c10707>(bid); }
void PetController::c10708(int bid, int skillBid) {
    Neter::send<msg::c10708>([&](auto& r) { r.set_bid(bid), r.set_skill_bid(skillBid); });
}

// A nonzero value asks for the item's pet to be unlocked, zero asks for it to be locked.
TIPS_CONDITION(petAct, [](const ItemTips& tips, int value) {
    return (PetController::getInstance().getPet(PetConfig::getPetBidByItemBid(tips.bid)) != nullptr) == (value != 0);
})

CONTROLLER(PetController)
OPENING(PetController, c10701)
