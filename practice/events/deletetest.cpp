// The closed test, on the server that the list marks as a test server. It has been running for some days: a newcomer finds the first
// reward due and the red packets full.
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "deletetest.pb.h"
#include "practice/RoleRecord.h"

namespace {

constexpr int kFirstDay = 2;  // of a newcomer's logins
constexpr int kPackets[] = {260, 88, 320};  // gold of the server's first days

}  // namespace

PRACTICE(c14136) {
    const bool isTest = player.practice().server(player.server())["status"].text() == GameConfig::ServerStatus::Test;
    player.send(isTest ? "s14136 { is_test: 1 }" : "s14136 {}");
}

PRACTICE(c14137) {
    auto& kept = player.state<msg::KeptDeleteTest>();
    if (const int today = player.practice().day(); kept.last_day() != today) {
        kept.set_last_day(today);
        kept.set_days(std::max(kept.days() + 1, kFirstDay));
    }
    msg::s14137 answer;
    answer.set_day(kept.days());
    *answer.mutable_list() = kept.taken();
    player.send(answer);
}

PRACTICE(c14138) {
    auto& kept = player.state<msg::KeptDeleteTest>();
    const auto& rows = GetConfig("openTest")["dayReward"].items();
    const auto row = std::ranges::find(rows, request.day(), [](const Value& one) { return one["day"].toInt(); });
    if (row == rows.end() || (*row)["type"].toInt() != 1 || request.day() > kept.days() ||
        std::ranges::find(kept.taken(), request.day()) != kept.taken().end())
        return;
    kept.add_taken(request.day());
    RoleRecord::of(player).gainAll(Reward::list((*row)["item"]));
    msg::s14138 answer;
    answer.set_day(request.day());
    player.send(answer);
}

PRACTICE(c14151) {
    msg::s14151 answer;
    for (const int gold : kPackets) {
        auto& packet = *answer.add_red_packet_list();
        packet.set_day(answer.red_packet_list_size());
        packet.set_gold_num(gold);
    }
    answer.set_is_withdraw(player.state<msg::KeptDeleteTest>().is_withdrawn());
    player.send(answer);
}

PRACTICE(c14152) {
    auto& kept = player.state<msg::KeptDeleteTest>();
    if (kept.is_withdrawn()) return player.send("s14152 { msg: '红包已提现' }");
    kept.set_is_withdrawn(true);
    for (const int gold : kPackets) RoleRecord::of(player).addAsset(GameConfig::MoneyCodeMap("gold"), gold);
    player.send("s14152 { code: 1 }");
}
