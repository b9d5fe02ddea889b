// What it costs to bring a message to its handlers, against decoding it alone.
#include <chrono>

#include <benchmark/benchmark.h>
#include <google/protobuf/message.h>

#include "core/network/Protoer.h"
#include "core/system/EventManager.h"
#include "login.pb.h"

namespace {

// As large as what arrives from a scene: one player comes, or forty stand there.
msg::s10100 scene(int64_t players) {
    msg::s10100 message;
    message.set_code(1);
    for (int i = 0; i < players; ++i) {
        msg::LoginRole& role = *message.add_roles();
        role.set_rid(1'000'000 + i);
        role.set_srv_id("1");
        role.set_name("花果山猴王" + std::to_string(i));
        role.set_sex(i % 2);
        role.set_career(1 + i % 2);
        role.set_lev(370 + i);
        role.set_realm(1 + i % 3);
        role.set_reg_time(1'530'000'000 + i);
    }
    return message;
}

double seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 100; ++i) work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void DeliverAgainstDecode(benchmark::State& state) {
    std::string stream;
    Protoer::encode(scene(state.range()), stream);
    const std::string fields = scene(state.range()).SerializeAsString();

    Owner windows[3];
    int64_t levels = 0;
    for (Owner& window : windows)
        EventManager::onMessage<msg::s10100>(window, [&](const msg::s10100& d) {
            for (const auto& role : d.roles()) levels += role.lev();
        });

    Protoer::Reader reader('s');
    msg::s10100 message;
    double decoding = 0, delivering = 0;
    for (auto _ : state) {
        decoding += seconds([&] { benchmark::DoNotOptimize(message.ParseFromString(fields)); });
        delivering += seconds([&] { reader.add(stream, [](int number, const auto& read) { EventManager::deliver(number, read); }); });
    }
    benchmark::DoNotOptimize(levels);
    state.counters["ratio"] = delivering / decoding;
    state.counters["decode_us"] = decoding / static_cast<double>(state.iterations()) * 1e4;
}
BENCHMARK(DeliverAgainstDecode)->Arg(1)->Arg(40)->Unit(benchmark::kMicrosecond);

}  // namespace
