// Flowers that the role gives and gets. What came shows one window after the other, and so do bouquets rain over the screen.
#pragma once

#include <deque>
#include <string>

#include "core/system/Session.h"
#include "flower.pb.h"

class FlowerController final : public Ctrl<FlowerController> {
public:
    FlowerController();

    void c10970(int64_t rid, const std::string& srvId, int flowerId, bool isAuto);  // gives one; isAuto: bought, when none is held
    void c10972(int64_t rid, const std::string& srvId);  // kisses the giver

    enum Queue { Received = 1, Effects = 2 };
    void playFlower(Queue type);  // the next one, unless another is shown
    void resetFlower(Queue type);  // that one is over: the next

private:
    void addEffect(const msg::s10974& effect);
    void showNextReceived();
    void showNextEffect();

    std::deque<msg::s10971> getFlowerList_;
    std::deque<msg::s10974> playFlowerEffectlist_;
    bool isReceivedShown_ = false;
    int playFlowerId_ = 0;  // the flower that rains; 0: none
    Timer serving_, raining_;
};
