/*
 * Answers a client's request with how many days its server has been open.
 */
#include "practice/Welfare.h"

#include "welfare.pb.h"

int openServerDays(Practice::Player& player) {
    const int today = player.practice().day(), start = player.practice().server(player.server())["open_days"].toInt(1);
    auto& before = *player.practice().state<msg::KeptOpening>().mutable_days();
    // Keeps the first opening day: a configured 5 gives 5 today, 6 tomorrow.
    return today - before.try_emplace(player.server(), today - start).first->second;
}

PRACTICE(c12583) {
    msg::s12583 answer;
    answer.set_num(openServerDays(player));
    player.send(answer);
}
