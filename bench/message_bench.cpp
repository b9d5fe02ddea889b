// What it costs to bring a message to its handlers, against decoding it alone.
#include <chrono>

#include <benchmark/benchmark.h>
#include <google/protobuf/message.h>

#include "core/config/GameConfig.h"
#include "core/network/Protoer.h"
#include "core/system/EventManager.h"
#include "scene.pb.h"

namespace Look = GameConfig::Look;

namespace {

// The players that come into view, with all that their figures need.
msg::s10303 players(int64_t count) {
    // Each player carries six looks and three buffs, so a message with 40 of them holds 240 nested
    // entries of Show and 120 buff ids to decode.
    msg::s10303 message;
    for (int i = 0; i < count; ++i) {
        msg::SceneRole& role = *message.add_roles();
        role.set_rid(1'000'000 + i);
        role.set_srv_id("1");
        role.set_name("花果山猴王" + std::to_string(i));
        role.set_career(1 + i % 2);
        role.set_lev(370 + i);
        role.set_realm(1 + i % 3);
        role.set_x(40 + i);
        role.set_y(60 + i);
        role.set_dir(i % 8);
        role.set_hp(880'000);
        role.set_hp_max(1'200'000);
        role.set_mspd(240);
        role.set_power(3'500'000);
        role.set_guild_name("水帘洞天");
        for (int key : {Look::Mount, Look::Title, Look::Wing, Look::Weapon, Look::Cloth, Look::Fairy}) {
            msg::Show& show = *role.add_animate();
            show.set_key(key);
            show.set_val(10'000 + key);
        }
        for (int buff : {1001, 1002, 1003}) role.add_buff_bids(buff);
    }
    return message;
}

// Times a hundred calls, since one alone may be too short for the clock. Both sides go through the
// same std::function, so its cost falls on each alike.
double seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 100; ++i) work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void DeliverAgainstDecode(benchmark::State& state) {
    const msg::s10303 sent = players(state.range());
    // The same message in two forms: fields is the bare protobuf for decoding alone, stream is
    // what Protoer makes of it for its Reader.
    const std::string fields = sent.SerializeAsString();
    std::string stream;
    Protoer::encode(sent, stream);

    // Three listeners, as a message may have several. Each reads every player's power, and the sum
    // is used at the end, so the compiler cannot drop their loops.
    Owner listeners[3];
    int64_t power = 0;
    for (Owner& listener : listeners)
        EventManager::onMessage<msg::s10303>(listener, [&](const msg::s10303& d) {
            for (const auto& role : d.roles()) power += role.power();
        });

    // Reader and message live through all rounds. Parsing into the same message again reuses its
    // memory, so the decoding is measured at its cheapest.
    Protoer::Reader reader('s');
    msg::s10303 message;
    double decoding = 0, delivering = 0;
    for (auto _ : state) {
        decoding += seconds([&] { benchmark::DoNotOptimize(message.ParseFromString(fields)); });
        // Each call adds one whole encoded message and hands what was read to the listeners.
        // Delivering includes a decoding, so a ratio near 1 means that the rest costs almost
        // nothing.
        delivering += seconds([&] { reader.add(stream, [](int number, const auto& read) { EventManager::deliver(number, read); }); });
    }
    benchmark::DoNotOptimize(power);
    state.counters["ratio"] = delivering / decoding;
    // A round is a hundred decodings, so seconds times 1e6 / 100 = 1e4 gives microseconds for one:
    // 0.002 s a round is 20.
    state.counters["decode_us"] = decoding / static_cast<double>(state.iterations()) * 1e4;
}
BENCHMARK(DeliverAgainstDecode)->ArgName("players")->Arg(1)->Arg(40)->Unit(benchmark::kMicrosecond);

}  // namespace
