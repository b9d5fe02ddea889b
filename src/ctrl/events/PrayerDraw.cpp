/*
 * Keeps the last s14102 as a local picture of the points and exchange limits, and corrects it
 * after each successful draw or exchange instead of asking again. Draws and exchanges answered
 * before the first s14102 are dropped, since there is nothing to correct. Windows are told by
 * events, after the picture has been updated.
 */
#include "ctrl/events/PrayerDraw.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/config/ExchangeConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"

using GameConfig::ActivityIconId::actPrayDraw;

namespace {

// The server leaves out what was never exchanged: the table says how many of that there are. 0: no limit.
void countExchange(msg::s14102& shop, int id) {
    auto& limits = *shop.mutable_exchange_limits();
    auto limit = std::ranges::find(limits, id, &msg::ExchangeLimit::exchange_id);
    if (limit == limits.end()) {
        // With a limitNum of 5, the first exchange adds a row with 5, which the last line lowers
        // to 4. Goods without a limit get no row.
        const int most = ExchangeConfig::getGoods(id)["limitNum"].toInt();
        if (!most) return;
        limits.Add()->set_exchange_id(id);
        // Add may move the list's storage, so the iterator is taken anew.
        limit = std::prev(limits.end());
        limit->set_limit_num(most);
    }
    limit->set_limit_num(std::max(limit->limit_num() - 1, 0));
}

}  // namespace

PrayerDraw::PrayerDraw() {
    on([this](const msg::s14102& d) { _prayDrawInfo = d; });
    on([](const msg::s14100& d) { EventManager::dispatch(EVENT_ACT_PRAY_DRAW_RECORD, d); });
    on([this](const msg::s14101& d) {
        if (d.code() != 1 || !_prayDrawInfo) return;
        // Must come before the new score is stored: from 120 to 150 points gives 30.
        prayScoreWon = d.score_cnt() - _prayDrawInfo->score_cnt();
        _prayDrawInfo->set_score_cnt(d.score_cnt());
        EventManager::dispatch(EVENT_ACT_PRAY_DRAW_ITEMGET, d);
    });
    on([this](const msg::s14103& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1 || !_prayDrawInfo) return;
        _prayDrawInfo->set_score_cnt(d.score_cnt());
        countExchange(*_prayDrawInfo, d.exchange_id());
        EventManager::dispatch(EVENT_ACT_PARY_DRAW_EXCHANGE, d);
    });
    RechargeActController::getInstance().addIcon("BtnQIYuanChouJiang", actPrayDraw);
}

void PrayerDraw::c14100() { Neter::send<msg::c14100>(); }
void PrayerDraw::c14101(int type) {
    Neter::send<msg::c14101>([type](auto& r) { r.set_activity_type(actPrayDraw), r.set_type(type); });
}
void PrayerDraw::c14102() {
    Neter::send<msg::c14102>([](auto& r) { r.set_activity_type(actPrayDraw); });
}
void PrayerDraw::c14103(int exchangeId, int num) {
    Neter::send<msg::c14103>([&](auto& r) { r.set_exchange_id(exchangeId), r.set_num(num); });
}

CONTROLLER(PrayerDraw)
ACTIVITY(ActivityIconId::actPrayDraw, PrayerDraw, c14102)
