// What testers order from the console of the game, for their own role: a line such as "-设等级 80". Every player of this server may.
#include "core/config/ChapterConfig.h"
#include "core/config/ItemConfig.h"
#include "daily.pb.h"
#include "engine/base/Format.h"
#include "gm.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/OpenDays.h"
#include "practice/events/Payments.h"
#include "practice/guild/GuildWar.h"
#include "practice/social/Marriages.h"
#include "practice/story/Tasks.h"
#include "practice/world/Dungeons.h"
#include "practice/world/Land.h"
#include "practice/world/Skills.h"

namespace {

constexpr int kGold = 2, kGoldBind = 3, kCoinBind = 5;
constexpr int kCity = 10401;
constexpr float kScreen = 40;  // cells
constexpr int64_t kMostItems = 9999, kMostMoney = 1'000'000'000'000, kMostPaid = 100'000, kMostDays = 9999;

// The numbers after the command word; 0 for what is missing or no number.
struct Numbers {
    std::vector<int64_t> all;
    int64_t operator[](size_t at) const { return at < all.size() ? all[at] : 0; }
};

void addItem(RoleRecord& role, int64_t bid, int64_t count, bool isBound) {
    if (ItemConfig::getItemByBid(static_cast<int>(bid)) && count > 0)
        role.gain({itemOf(static_cast<int>(bid), std::min(count, kMostItems), isBound)});
}
void addMoney(RoleRecord& role, int code, int64_t amount) {
    if (amount > 0) role.addAsset(code, std::min(amount, kMostMoney));
}

template <int Phase> void war(Practice::Player& player, RoleRecord&, const Numbers&) { GuildWar::goTo(player.practice(), Phase); }

struct Order {
    std::string_view word;
    void (*carryOut)(Practice::Player& player, RoleRecord& role, const Numbers& n);
};
constexpr Order kOrders[] = {
    {"-加道具", [](auto&, auto& role, auto& n) { addItem(role, n[0], n[1], n[2]); }},
    {"-加神兽装备", [](auto&, auto& role, auto& n) { addItem(role, n[0], 1, false); }},
    {"-设等级",
        [](auto&, auto& role, auto& n) {
            if (n[0] > 0) role.setLev(static_cast<int>(std::min<int64_t>(n[0], GameConfig::RoleMaxLev)));
        }},
    {"-设职业",
        [](auto& player, auto& role, auto& n) {
            if (n[0] != 1 && n[0] != 2) return;
            role.base().set_career(static_cast<int>(n[0]));
            player.role().set_career(static_cast<int>(n[0]));
            player.send(role.base());
        }},
    {"-凌晨",
        [](auto& player, auto&, auto&) {
            player.endDay();
            auto& daily = player.template state<msg::KeptDaily>();
            daily.set_day(daily.day() - 1);  // and what was missed can be retrieved
        }},
    {"-离婚", [](auto& player, auto&, auto&) { Marriages::part(player); }},
    {"-加元宝", [](auto&, auto& role, auto& n) { addMoney(role, kGold, n[0]); }},
    {"-加水晶", [](auto&, auto& role, auto& n) { addMoney(role, kGoldBind, n[0]); }},
    {"-加铜钱", [](auto&, auto& role, auto& n) { addMoney(role, kCoinBind, n[0]); }},
    {"-充值",
        [](auto& player, auto&, auto& n) {
            if (n[0] > 0)
                receivePayment(player, {.rmb = static_cast<int>(std::min<int64_t>(n[0], kMostPaid)), .rebateType = static_cast<int>(n[1])});
        }},
    {"-开服天数",
        [](auto& player, auto&, auto& n) {
            if (n[0] > 0) OpenDays::set(player, static_cast<int>(std::min(n[0], kMostDays)));
        }},
    {"-合服天数", [](auto& player, auto&, auto& n) { OpenDays::merge(player, static_cast<int>(std::clamp<int64_t>(n[0], 0, kMostDays))); }},
    {"-活动", [](auto& player, auto&, auto& n) { beginActivity(player.practice(), static_cast<int>(n[0])); }},
    {"-下线", [](auto& player, auto&, auto&) { player.leave(); }},
    {"-清背包",
        [](auto&, auto& role, auto&) {
            std::vector<msg::ItemSale> all;
            for (const msg::BagItem& item : role.bag().items()) {
                all.emplace_back().set_id(item.id());
                all.back().set_num(item.quantity());
            }
            role.take(GameConfig::BagCode::Bag, all);
        }},
    {"-回城", [](auto& player, auto&, auto&) { Land::enter(player, kCity); }},
    {"-传送",
        [](auto& player, auto&, auto& n) {
            const Land* land = Land::find(player.practice(), static_cast<int>(n[0]));
            const Cell cell{static_cast<int>(n[1]), static_cast<int>(n[2])};
            if (land) Land::enter(player, static_cast<int>(n[0]), land->isOpen(cell) ? &cell : nullptr);
        }},
    {"-满血", [](auto&, auto& role, auto&) { role.isDead() ? role.wake() : role.setHp(role.all.info().hp_max()); }},
    {"-学技能",
        [](auto& player, auto& role, auto&) {
            for (const auto& skill : ChapterConfig::getSkillsByCareer(role.base().career())) teachSkill(player, skill.skillBid);
        }},
    {"-技能无cd", [](auto& player, auto&, auto&) { stopCooling(player); }},
    {"-清空任务", [](auto& player, auto&, auto&) { Tasks::restart(player); }},
    {"-召唤怪物",
        [](auto& player, auto&, auto& n) {
            Land& land = Land::of(player);
            land.summon(static_cast<int>(n[0]), land.openNear(placeOf(player).cell, 3));
        }},
    {"-进副本", [](auto& player, auto&, auto& n) { Dungeons::enter({&player}, {}, static_cast<int>(n[0])); }},
    {"-退出副本", [](auto& player, auto&, auto&) { Dungeons::leave(player); }},
    {"-清怪",
        [](auto& player, auto&, auto&) {
            Land& land = Land::of(player);
            for (Land::Beast* beast : land.beastsNear(placeOf(player).cell, kScreen)) land.hurt(*beast, beast->look.hp());
        }},
    {"-刷跨服帮战对阵", war<1>},
    {"-跨服帮战第一轮准备", war<2>},
    {"-跨服帮战第一轮开始", war<3>},
    {"-跨服帮战第一轮结束", war<4>},
    {"-跨服帮战第二轮准备", war<5>},
    {"-跨服帮战第二轮开始", war<6>},
    {"-跨服帮战第二轮结束", war<7>},
};

}  // namespace

PRACTICE(c11016) {
    const std::vector<std::string> words = splitText(request.msg(), ' ');
    Numbers numbers;
    for (size_t i = 1; i < words.size(); ++i) numbers.all.push_back(parseWhole(words[i], 0));
    const auto order = std::ranges::find(kOrders, words[0], &Order::word);
    if (order != std::end(kOrders)) order->carryOut(player, RoleRecord::of(player), numbers);
}
