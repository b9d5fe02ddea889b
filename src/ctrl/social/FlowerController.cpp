/*
 * Shows flowers that were received or given, and the effects that fall over the main screen for
 * them. Received flowers and effects wait in two separate queues, and each shows one entry at a
 * time, guarded by isReceivedShown_ and playFlowerId_. Packets fill the queues, and resetFlower
 * frees one and moves it on. It has to be called when the window for received flowers closes,
 * while effects call it from their own timer.
 */
#include "ctrl/social/FlowerController.h"

#include "core/Controller.h"
#include "core/config/FlowerConfig.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/MainUI.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "engine/node/Action.h"
#include "engine/ui/Particles.h"

namespace UILevel = GameConfig::UILevel;

namespace {

enum Window { kGive = 200, kReceived = 201, kGiven = 202 };
constexpr int kWithBanner = 23314;
constexpr double kTriesAgain = 5, kFades = 1;  // seconds

bool isBroadcast(int bid) { return FlowerConfig::getFlowerDataByBid(bid)["isBroadcast"].toInt(); }

// An effect for the role's own screen, in the form of the server's packet so that both share one
// queue. The names stay empty.
msg::s10974 effectOf(int bid) {
    msg::s10974 effect;
    effect.set_item_bid(bid);
    return effect;
}

}  // namespace

FlowerController::FlowerController() {
    on([this](const msg::s10971& d) {
        getFlowerList_.push_back(d);
        playFlower(Received);
        // The effect is added here for flowers that are not broadcast; s10974 brings effects from
        // the server into the same queue.
        if (!isBroadcast(d.item_bid())) addEffect(effectOf(d.item_bid()));
    });
    on(&FlowerController::addEffect);
    on([this](const msg::s10975& d) {
        if (!d.code()) return;
        // A flower without is_return ends here with a message: no window opens and no effect is
        // added.
        if (!FlowerConfig::getFlowerDataByBid(d.item_bid())["is_return"].toInt()) return Message::showMsg(Language::get("marry", 38));
        UIManager::loadUILayer(kGiven, d);
        if (UIer* window = UIManager::getRunningUILayer(kGive)) window->removeUI(false);
        if (!isBroadcast(d.item_bid())) addEffect(effectOf(d.item_bid()));
    });
    on(EVENT_SCENE_MODE_CHANGE, [this] {
        // Both guards are lifted, so that neither queue stays blocked by something shown before
        // the change. The waiting entries are kept.
        isReceivedShown_ = false;
        playFlowerId_ = 0;
    });
    PlayerActions::define(*this, PlayerActions::flower_gift, [](const OtherPlayer& player) { UIManager::loadUILayer(kGive, player); });
    ChatLinks::define(*this, GameConfig::ChatEvent::sendFlowers, [](const ChatLink& link) {
        const OtherPlayer player{.rid = link.number(0), .srv_id = link.text(1), .name = link.text(2)};
        // A link may name the player's own role, which cannot be given flowers.
        if (RoleController::getInstance().isRole(player.rid, player.srv_id)) Message::showMsg(Language::get("corssServer", 8));
        else UIManager::loadUILayer(kGive, player);
    });
}

void FlowerController::c10970(int64_t rid, const std::string& srvId, int flowerId, bool isAuto) {
    Neter::send<msg::c10970>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId), r.set_item_bid(flowerId), r.set_is_auto(isAuto); });
}
void FlowerController::c10972(int64_t rid, const std::string& srvId) {
    Neter::send<msg::c10972>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}

void FlowerController::playFlower(Queue type) { type == Received ? showNextReceived() : showNextEffect(); }

void FlowerController::resetFlower(Queue type) {
    if (type != Received) return playFlowerId_ = 0, showNextEffect();
    isReceivedShown_ = false;
    TimerTool::remove(serving_);
    serving_ = after(0, [this] { showNextReceived(); });  // its window is still closing
}

void FlowerController::showNextReceived() {
    if (isReceivedShown_ || getFlowerList_.empty()) return;
    // The flower leaves the queue after its window has opened. If the window is refused, the
    // flower stays in front for the next try.
    isReceivedShown_ = UIManager::loadUILayer(kReceived, getFlowerList_.front());
    if (isReceivedShown_) return getFlowerList_.pop_front();
    TimerTool::remove(serving_);  // a guide runs
    serving_ = after(kTriesAgain, [this] { showNextReceived(); });
}

void FlowerController::addEffect(const msg::s10974& effect) {
    if (GameConfig::IsOpenFlowerEffect) return;  // the player wants none
    playFlowerEffectlist_.push_back(effect);
    playFlower(Effects);
}

void FlowerController::showNextEffect() {
    MainUI* main = GetMainUI();
    // Runs until an effect is playing or the queue is empty. Without a main screen nothing is
    // taken out, so the effects go on waiting.
    while (main && !playFlowerId_ && !playFlowerEffectlist_.empty()) {
        const msg::s10974 effect = playFlowerEffectlist_.front();
        playFlowerEffectlist_.pop_front();
        const Value& flower = FlowerConfig::getFlowerDataByBid(effect.item_bid());
        const double life = flower["effectLife"].toDouble();
        // A flower without a lifetime is skipped and the loop goes on to the next, since no timer
        // would ever free the guard for it.
        if (life <= 0) continue;
        playFlowerId_ = effect.item_bid();
        for (const Value& id : flower["effectId"].items()) {
            auto* rain = main->add(std::make_unique<Particles>(id.toText()), UILevel::TIPS);
            rain->bind({.top = 0});
            rain->play(true);
            // The fade lies within the lifetime: with a life of 6 seconds the particles fall for 5
            // and fade during the last.
            rain->run(Act::sequence(Act::delay(life - kFades), Act::fadeOut(kFades), Act::remove()));
        }
        if (playFlowerId_ == kWithBanner)
            main->addNode(UIer::create("marry.MarryBanner", Args(effect.from_name(), effect.to_name())), UILevel::TIPS + 1);
        TimerTool::remove(raining_);
        // Ends the effect after its lifetime: resetFlower clears playFlowerId_ and starts the next
        // one.
        raining_ = after(life, [this] { resetFlower(Effects); });
    }
}

CONTROLLER(FlowerController)
