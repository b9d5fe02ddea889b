/*
 * Holds the role's settings as a map from id to value, filled from the table's defaults and then
 * overwritten by the server's message s10916. Features register effects with onSetting, and play
 * runs them when the server's values arrive or the player taps a setting. Such taps hold locally
 * at once and gather in sendList_ until save sends them together with edited reminders. The same
 * object keeps the marks of windows opened today and the prompts around spending gold.
 */
#include "ctrl/start/SetController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/SetConfig.h"
#include "core/item/Price.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SoundController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/world/SkillController.h"
#include "set.pb.h"

using namespace GameConfig;

namespace {

constexpr int kOn = 1, kSale = 20;
constexpr int kWhiteEquip = 11, kBlueEquip = 12, kRings = 15, kOtherItems = 17;  // what is picked up
// The order counts: hiddenPlayers takes the first entry whose setting is on.
constexpr std::pair<int, int> kHides[] = {{4, 1}, {32, 2}, {33, 3}};  // a setting and the players that it hides
// Setting 36 stands here twice because it hides two parts, so it gets two followers.
constexpr std::pair<int, int> kParts[] = {{35, PlayerComponent::suit}, {36, PlayerComponent::talisman}, {36, PlayerComponent::danSoul}};
constexpr int kCopper = 34202;  // an item
constexpr int kLastDailyRed = DailyRedIds::TopEquipDraw;
constexpr int kNoGold = 5801, kNoVip = 47001;  // notices
constexpr int kRecharge = 303;  // a window

void openRecharge() {
    // A window that is already open is only told to switch, with the same 1 that a new one gets as
    // its tag.
    if (UIManager::getRunningUILayer(kRecharge)) EventManager::dispatch(EVENT_UI_CALLBACK, {.index = 1, .ui = kRecharge});
    else UIManager::loadUILayer(kRecharge, Tag{1});
}

}  // namespace

SetController::SetController() {
    PickUpRules::provide();
    Hooks::isSetOn.provide(*this, [this](int id) { return getSetInfoById(id); });
    Hooks::isDailyFirstOpen.provide(*this, [this](int id) { return isDailyFirstOpen(id); });
    Hooks::isQuickBuyTips.provide(*this, [this](std::string_view tipsKey) { return isQuickBuyTips.contains(tipsKey); });
    for (const Value& row : SetConfig::getAllSetInfo().items()) values_[row["id"].toInt()] = row["def"].toInt();
    for (int id = 1; id <= kLastDailyRed; ++id) dailyReds_.insert(id);  // nothing is new until the server has told

    // The list is laid over the defaults, so an id that the server leaves out keeps its value from
    // the table. Followers that registered earlier have heard nothing until this play.
    on([this](const msg::s10916& d) {
        for (const msg::SetValue& value : d.list()) values_[value.key()] = value.val();
        isKnown_ = true;
        play(0, false);
    });
    on([this](const msg::s10920& d) {
        // The server's list replaces the whole set, including the marks that the constructor put
        // in for every id.
        dailyReds_ = {d.red_point_list().begin(), d.red_point_list().end()};
        EventManager::dispatch(EVENT_DAILY_RED_UPDATE);
    });
    on([this](const msg::s10252& d) {
        PrivateSet& set = privateSetInfo_.emplace();
        for (const msg::PopMsg& pop : d.pop_msg_list())
            set.pop_msg_list.push_back(
                {pop.pmsg_id(), pop.is_active() == kOn, pop.vip_lev(), pop.name(), pop.time(), {pop.days().begin(), pop.days().end()}});
        set.begin_hour = d.begin_hour(), set.begin_minus = d.begin_minus();
        set.end_hour = d.end_hour(), set.end_minus = d.end_minus();
        set.no_distrub = d.no_distrub() == kOn;
    });
    on([](const msg::s10207&) {
        EventManager::dispatch(EVENT_ROLE_RELOGIN);
        SysDialogNewBox::show({.msg = Language::get("set", 2), .type = SysDialogNewBox::NoButton, .hideClose = true, .ends = true});
        GM::removeAllAndRestartGame();
    });
    // Type 0 asks for the list again. The old marks stand until the answer replaces them.
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] { c10920(); });

    // The two sound kinds serve as setting ids too.
    for (const int kind : {Sound::Music, Sound::Effect})
        onSetting(*this, kind, [kind](bool on, bool) { SoundController::getInstance().settingSound(kind, on); });
    onSetting(*this, 3, [](bool on, bool) { SkillController::getInstance().settingHideSkill(on); });
    // The three settings share one effect that works out the result from all of them: with 32
    // still on, switching 4 off gives 2, not 0.
    for (const auto& hide : kHides)
        onSetting(*this, hide.first, [this](bool, bool) { EntityManager::getInstance().updatePlayerHide(hiddenPlayers()); });
    onSetting(*this, 5, [](bool on, bool) { EntityManager::getInstance().updateMonsterHide(on); });
    // The sale runs when the server's values arrive, not when the player taps the setting.
    onSetting(*this, kSale, [this](bool on, bool byPlayer) {
        if (on && !byPlayer) sellPoorEquips();
    });
    for (const auto& [id, part] : kParts)
        onSetting(*this, id, [part](bool on, bool) { EntityManager::getInstance().setPlayerComponentHide(part, on); });
    onSetting(*this, 37, [](bool on, bool) { IsOpenFlowerEffect = on; });
}

SetController::~SetController() {
    for (const Sound::Kind kind : {Sound::Music, Sound::Effect}) {
        Sound::setVolume(kind, 1);
        Sound::setOn(kind, true);
    }
}

// --- Settings

int SetController::getSetValById(int id) const {
    const auto value = values_.find(id);
    return value == values_.end() ? 0 : value->second;
}

void SetController::onSetting(const Owner& owner, int id, Effect effect) {
    // Followers whose owner is gone are dropped only here; play merely skips them.
    std::erase_if(followers_, [](const Follower& follower) { return follower.life.over(); });
    followers_.push_back({owner.life(), id, effect});
    // Before the server's values are known nothing runs, so no feature acts on a mere default. The
    // call uses the parameter and not the stored copy, as an effect may itself register followers
    // and so move the vector.
    if (isKnown_) effect(getSetInfoById(id), false);
}

void SetController::play(int id, bool byPlayer) const {
    // Goes through a copy, since an effect may change followers_ by registering. Life is checked
    // right before each call because an earlier effect may have ended a later owner.
    for (const Follower& follower : std::vector(followers_))
        if ((!id || follower.id == id) && !follower.life.over()) follower.effect(getSetInfoById(follower.id), byPlayer);
}

void SetController::playerSets(int id, bool on) {
    const auto& rows = SetConfig::getAllSetInfo().items();
    const auto row = std::ranges::find(rows, id, [](const Value& setting) { return setting["id"].toInt(); });
    // The others of an exclusive group are cleared first, and the id itself is written last, so
    // its value holds even if the row names it.
    if (row != rows.end())
        for (const Value& other : (*row)["singleIds"].items()) values_[other.toInt()] = sendList_[other.toInt()] = 0;
    // Keyed by id, so several taps before a save leave only the last value to send.
    values_[id] = sendList_[id] = on;
    play(id, true);
}

void SetController::save() {
    // Returning before the exchanges keeps both the list and the reminder flag for a later save.
    if (!Neter::isConnected()) return;  // the next time will do
    c10917(std::exchange(sendList_, {}));
    if (std::exchange(isPrivateEdited_, false)) c10253();
}

// Of several that were stored as on, the first one counts.
int SetController::hiddenPlayers() const {
    const auto hide = std::ranges::find_if(kHides, [this](const auto& each) { return getSetInfoById(each.first); });
    return hide == std::end(kHides) ? 0 : hide->second;
}

void SetController::sellPoorEquips() const {
    std::vector<RoleBagController::Sale> sales;
    for (const BagItem* item : RoleBagController::getInstance().getRoleBagEquip())
        if (ItemConfig::qualityIsBlue(item->bid) && !ItemConfig::isRingOrNecklace(item->bid)) sales.push_back({item->id, item->quantity});
    // All pieces go in one request, and none is sent for an empty list.
    if (!sales.empty()) RoleBagController::getInstance().c10538(sales, true);
}

bool SetController::isAutoPick(const SceneObject& drop) const {
    const int bid = drop.getInfo()->bid;
    // Comes first, so that no setting can stop this item from being picked up.
    if (bid == kCopper) return true;
    if (!ItemConfig::isEquipItem(bid)) return getSetInfoById(kOtherItems);
    if (ItemConfig::isRingOrNecklace(bid)) return getSetInfoById(kBlueEquip) || getSetInfoById(kRings);
    // Quality 0 follows setting 11, any other quality setting 12. Rings and necklaces were settled
    // above, where either 12 or 15 is enough.
    return getSetInfoById(ItemConfig::infoOf(bid).quality ? kBlueEquip : kWhiteEquip);
}

void SetController::c10916() { Neter::send<msg::c10916>(); }

void SetController::c10917(const Changes& changes, bool noPlayAction) {
    Neter::send<msg::c10917>([&](auto& r) {
        for (const auto& [id, value] : changes) {
            auto* entry = r.add_list();
            entry->set_key(id), entry->set_val(value);
        }
    });
    // The values hold here without waiting for an answer. Followers are not run; only the two
    // sound settings take effect directly.
    for (const auto& [id, value] : changes) {
        values_[id] = value;
        if (!noPlayAction && (id == Sound::Music || id == Sound::Effect)) SoundController::getInstance().settingSound(id, value == kOn);
    }
}

// --- What was opened today

void SetController::c10920(int type, int id) {
    // Marked before the server answers, so isDailyFirstOpen turns false at once.
    if (type == 1) dailyReds_.insert(id);
    Neter::send<msg::c10920>([&](auto& r) { r.set_type(type), r.set_red_point(id); });
}

// --- Spending gold

void SetController::createGoldNotEnoughTips() {
    // The weak handle allows one such dialog at a time; a new one comes only after the former is
    // gone.
    if (!goldTips_) goldTips_ = SysDialogNewBox::show({.msgId = kNoGold, .callback = openRecharge});
}

bool SetController::createTooDearTips(const Price& price) {
    if (price.isHeld()) return false;
    if (price.currency == GameConfig::MoneyCodeMap("gold")) createGoldNotEnoughTips();
    else if (price.currency == GameConfig::MoneyCodeMap("gold_bind")) Message::showMsg(Language::get("corssServer", 10));
    else Message::showMsg(Language::get("common", 5));
    return true;
}

void SetController::createGoldSecondConfirmTips(
    int id, int64_t num, std::function<void()> confirmCallBack, std::function<void()> cancelCallBack) {
    // With the setting off, the purchase goes on within this call and cancelCallBack is never
    // used. confirmCallBack must not be empty, as calling an empty std::function throws.
    if (!getSetInfoById(id)) return confirmCallBack();
    UIManager::addTipLayer(UIer::create("set.SetGoldConsumeTips", Args(id, num, std::move(confirmCallBack), std::move(cancelCallBack))));
}

// --- Reminders

void SetController::c10252() { Neter::send<msg::c10252>(); }

PrivateSet* SetController::editPrivateSet() {
    // Handing out the set counts as an edit, even if the caller only reads it, so the next save
    // sends the reminders. Before the server has told them the flag stays false.
    isPrivateEdited_ = privateSetInfo_.has_value();
    return privateSetInfo_ ? &*privateSetInfo_ : nullptr;
}

// Needs privateSetInfo_ to be filled. save keeps to that, because its flag is set only when the
// set exists.
void SetController::c10253() {
    const PrivateSet& set = *privateSetInfo_;
    Neter::send<msg::c10253>([&](auto& r) {
        r.set_begin_hour(set.begin_hour), r.set_begin_minus(set.begin_minus);
        r.set_end_hour(set.end_hour), r.set_end_minus(set.end_minus);
        r.set_no_distrub(set.no_distrub);
        for (const auto& reminder : set.pop_msg_list) {
            auto* status = r.add_pmsg_status_list();
            status->set_pmsg_id(reminder.pmsg_id), status->set_is_active(reminder.is_active);
        }
    });
}

bool SetController::checkTimeSet(const PrivateSet& edited) {
    // Pairs compare the hour first, then the minute: 22:30 to 08:00 is refused, while 08:00 to
    // 08:00 passes. A span across midnight is therefore not accepted.
    const bool isWrong = std::pair(edited.begin_hour, edited.begin_minus) > std::pair(edited.end_hour, edited.end_minus);
    if (isWrong) Message::showMsg(Language::get("day", 12));
    return isWrong;
}

bool SetController::checkVipLevel(int id, int vip_level) const {
    if (privateSetInfo_)
        for (const auto& reminder : privateSetInfo_->pop_msg_list) {
            // A reminder that needs level 3 passes at 3 and is refused at 2.
            if (reminder.pmsg_id != id || reminder.vip_lev <= vip_level) continue;
            SysDialogNewBox::show({.msgId = kNoVip, .params = {std::to_string(reminder.vip_lev)}, .callback = openRecharge});
            return false;
        }
    Message::showMsg(Language::get("day", 10));
    return true;
}

std::string SetController::getOpenTimeByList(const std::vector<int>& days) {
    if (days.size() == 7) return Language::get("day", 8);
    std::string text = Language::get("day", 9);
    // The numbers of the days are also their text keys: 2 and 4 give text 9, then texts 2 and 4
    // with a separator between them.
    for (size_t i = 0; i < days.size(); ++i) text += (i ? "、" : "") + Language::get("day", days[i]);
    return text;
}

std::string SetController::getTimeFormat(int time) { return fmt::format("{:02}", time); }

void SetController::c10207() {
    // Must come before the request, since the answer s10207 restarts the game and changes still
    // waiting here would be lost.
    save();
    Neter::send<msg::c10207>();
}

CONTROLLER(SetController)
OPENING(SetController, c10916)
OPENING(SetController, c10252)
OPENING(SetController, c10920)
