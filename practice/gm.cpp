// What testers order from the console of the game, for their own role: a line such as "-设等级 80". Every player of this server may.
// Each hears what was done, or why it was not.
#include "core/config/ChapterConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/ObjectsConfig.h"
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

// Turns a console line into a call and a reply. The handler of c11016 splits the line at spaces,
// reads what follows the first word as numbers, looks that word up in kOrders and runs the
// function beside it. The function works on the player or the role and returns the text to say,
// which is empty where it has nothing to tell. Limits on the numbers are applied by each order
// itself.
constexpr int kGold = 2, kGoldBind = 3, kCoinBind = 5;
constexpr int kCity = 10401;
constexpr float kScreen = 40;  // cells
// Upper bounds for what is typed. They are applied while the number still has 64 bits: 4294967297
// cut down to an int first would become 1, while the bound makes it 9999 days.
constexpr int64_t kMostItems = 9999, kMostMoney = 1'000'000'000'000, kMostPaid = 100'000, kMostDays = 9999;

// The numbers after the command word; 0 for what is missing or no number.
struct Numbers {
    std::vector<int64_t> all;
    // Position 0 is the first number after the command word. As what is missing reads as 0, a
    // check such as n[0] <= 0 also catches an order typed without its number.
    int64_t operator[](size_t at) const { return at < all.size() ? all[at] : 0; }
};

// An unknown item or a count below 1 is refused, and a count that is too large is cut down: 20000
// adds 9999, and the reply names the 9999.
std::string addItem(RoleRecord& role, int64_t bid, int64_t count, bool isBound) {
    const ItemInfoVo* item = ItemConfig::getItemByBid(static_cast<int>(bid));
    if (!item) return fmt::format("没有编号为{}的道具", bid);
    if (count <= 0) return "数量须大于0";
    count = std::min(count, kMostItems);
    role.gain({itemOf(item->bid, count, isBound)});
    return fmt::format("已添加{}×{}", item->name, count);
}
std::string addMoney(RoleRecord& role, int code, int64_t amount) {
    if (amount <= 0) return "数量须大于0";
    // Bounded in the same way here and in the reply, so that the text names what was really added.
    role.addAsset(code, std::min(amount, kMostMoney));
    return fmt::format("已添加{}{}", std::min(amount, kMostMoney), GameConfig::MoneyCodeMap(code).name);
}

// Enters the map at the given cell if one can stand there. Otherwise null is passed, which leaves
// the place to Land::enter. An unknown map is refused before anything moves.
std::string goTo(Practice::Player& player, int map, Cell cell) {
    const Land* land = Land::find(player.practice(), map);
    if (!land) return fmt::format("没有编号为{}的地图", map);
    Land::enter(player, map, land->isOpen(cell) ? &cell : nullptr);
    return "已前往" + MapConfig::getMapById(map)["name"].text();
}

// The phase is a template argument because an Order holds a plain function pointer, which cannot
// carry a value along. Each war<n> in the table is a function of its own; the phase changes for
// the whole server, not just for the one who typed it.
template <int Phase> std::string war(Practice::Player& player, RoleRecord&, const Numbers&) {
    GuildWar::goTo(player.practice(), Phase);
    return "跨服帮战已进入该阶段";
}

struct Order {
    std::string_view word;
    // Lambdas fit in here as long as they capture nothing. Those that return bare literals need
    // the written std::string, or their type would not match.
    std::string (*carryOut)(Practice::Player& player, RoleRecord& role, const Numbers& n);
};
// A word has to match whole, so the order of the entries has no meaning and one word may begin
// like another.
constexpr Order kOrders[] = {
    {"-加道具", [](auto&, auto& role, auto& n) { return addItem(role, n[0], n[1], n[2]); }},
    {"-加神兽装备", [](auto&, auto& role, auto& n) { return addItem(role, n[0], 1, false); }},
    {"-设等级",
        [](auto&, auto& role, auto& n) -> std::string {
            if (n[0] <= 0) return "等级须大于0";
            // Levels above RoleMaxLev are lowered to it, and the reply reads the level back from
            // the role.
            role.setLev(static_cast<int>(std::min<int64_t>(n[0], GameConfig::RoleMaxLev)));
            return fmt::format("等级已设为{}", role.base().lev());
        }},
    {"-设职业",
        [](auto& player, auto& role, auto& n) -> std::string {
            if (n[0] != 1 && n[0] != 2) return "职业须为1或2";
            // The career is kept in two places, the base record and the player's own role;
            // changing one alone would leave them at odds.
            role.base().set_career(static_cast<int>(n[0]));
            player.role().set_career(static_cast<int>(n[0]));
            player.send(role.base());
            return "职业已更改";
        }},
    {"-凌晨",
        [](auto& player, auto&, auto&) -> std::string {
            player.endDay();
            // The word template is needed because the type of player is deduced here; without it
            // the < would be read as a comparison.
            auto& daily = player.template state<msg::KeptDaily>();
            daily.set_day(daily.day() - 1);  // and what was missed can be retrieved
            return "每日次数已重置";
        }},
    {"-离婚",
        [](auto& player, auto&, auto&) -> std::string {
            if (!Marriages::partner(player)) return "您还没有仙侣";
            Marriages::part(player);
            return "您已恢复单身";
        }},
    {"-加元宝", [](auto&, auto& role, auto& n) { return addMoney(role, kGold, n[0]); }},
    {"-加水晶", [](auto&, auto& role, auto& n) { return addMoney(role, kGoldBind, n[0]); }},
    {"-加铜钱", [](auto&, auto& role, auto& n) { return addMoney(role, kCoinBind, n[0]); }},
    {"-充值",
        [](auto& player, auto&, auto& n) -> std::string {
            if (n[0] <= 0) return "金额须大于0";
            const auto rmb = static_cast<int>(std::min<int64_t>(n[0], kMostPaid));
            // A second number that was not typed leaves the rebate type at 0.
            receivePayment(player, {.rmb = rmb, .rebateType = static_cast<int>(n[1])});
            return fmt::format("已充值{}元", rmb);
        }},
    {"-开服天数",
        [](auto& player, auto&, auto& n) -> std::string {
            if (n[0] <= 0) return "天数须大于0";
            OpenDays::set(player, static_cast<int>(std::min(n[0], kMostDays)));
            return fmt::format("今天是开服第{}天", std::min(n[0], kMostDays));
        }},
    {"-合服天数",
        [](auto& player, auto&, auto& n) -> std::string {
            // Unlike the days since opening, 0 is welcome here and means not merged; negative
            // numbers become 0 as well.
            const auto days = static_cast<int>(std::clamp<int64_t>(n[0], 0, kMostDays));
            OpenDays::merge(player, days);
            return days ? fmt::format("今天是合服第{}天", days) : "已设为未合服";
        }},
    {"-活动",
        [](auto& player, auto&, auto& n) {
            const auto activity = static_cast<int>(n[0]);
            // A refusal has two possible causes, and isRunning tells them apart: an activity that
            // runs already, or a number that is unknown.
            if (beginActivity(player.practice(), activity)) return fmt::format("活动{}已开始", activity);
            return isRunning(player.practice(), activity) ? fmt::format("活动{}一直在进行", activity)
                                                          : fmt::format("没有编号为{}的活动", activity);
        }},
    {"-下线",
        [](auto& player, auto&, auto&) -> std::string {
            player.leave();
            return "";
        }},
    {"-清背包",
        [](auto&, auto& role, auto&) -> std::string {
            // The list is gathered first and taken in one call, so the bag does not change while
            // it is being walked through.
            std::vector<msg::ItemSale> all;
            for (const msg::BagItem& item : role.bag().items()) {
                all.emplace_back().set_id(item.id());
                all.back().set_num(item.quantity());
            }
            role.take(GameConfig::BagCode::Bag, all);
            return "背包已清空";
        }},
    {"-回城", [](auto& player, auto&, auto&) { return goTo(player, kCity, {}); }},
    {"-传送",
        [](auto& player, auto&, auto& n) {
            return goTo(player, static_cast<int>(n[0]), {static_cast<int>(n[1]), static_cast<int>(n[2])});
        }},
    {"-满血",
        [](auto&, auto& role, auto&) -> std::string {
            // A dead role has to be woken; setting its hp is for the living.
            role.isDead() ? role.wake() : role.setHp(role.all.info().hp_max());
            return "气血已满";
        }},
    {"-学技能",
        [](auto& player, auto& role, auto&) -> std::string {
            for (const auto& skill : ChapterConfig::getSkillsByCareer(role.base().career())) teachSkill(player, skill.skillBid);
            return "已学会本职业的全部技能";
        }},
    {"-技能无cd",
        [](auto& player, auto&, auto&) -> std::string {
            stopCooling(player);
            return "技能不再冷却";
        }},
    {"-清空任务",
        [](auto& player, auto&, auto&) -> std::string {
            Tasks::restart(player);
            return "任务已重新开始";
        }},
    {"-召唤怪物",
        [](auto& player, auto&, auto& n) {
            Land& land = Land::of(player);
            const Land::Beast* beast = land.summon(static_cast<int>(n[0]), land.openNear(placeOf(player).cell, 3));
            // The row with the name is read only when a beast did appear, so an unknown number
            // never gets as far as the lookup.
            return beast ? fmt::format("{}出现了", ObjectsConfig::getConfigByBid<MonsterRow>(beast->look.bid())->name)
                         : fmt::format("没有编号为{}的怪物", n[0]);
        }},
    // The client tells by itself why not.
    {"-进副本",
        [](auto& player, auto&, auto& n) -> std::string {
            // Whether entering worked is seen from the copy the player is in: the same one before
            // and after means it did not, and the reply stays empty.
            const int before = placeOf(player).copy;
            Dungeons::enter({&player}, {}, static_cast<int>(n[0]));
            return placeOf(player).copy == before ? "" : "已进入副本";
        }},
    {"-退出副本",
        [](auto& player, auto&, auto&) -> std::string {
            const int before = placeOf(player).copy;
            Dungeons::leave(player);
            return placeOf(player).copy == before ? "" : "已退出副本";
        }},
    {"-清怪",
        [](auto& player, auto&, auto&) {
            Land& land = Land::of(player);
            const auto beasts = land.beastsNear(placeOf(player).cell, kScreen);
            // Each beast is hurt by exactly the hp it has left. The list was made beforehand, so
            // the count in the reply holds although they are gone.
            for (Land::Beast* beast : beasts) land.hurt(*beast, beast->look.hp());
            return fmt::format("清除了{}只怪物", beasts.size());
        }},
    {"-刷跨服帮战对阵", war<1>},
    {"-跨服帮战第一轮准备", war<2>},
    {"-跨服帮战第一轮开始", war<3>},
    {"-跨服帮战第一轮结束", war<4>},
    {"-跨服帮战第二轮准备", war<5>},
    {"-跨服帮战第二轮开始", war<6>},
    {"-跨服帮战第二轮结束", war<7>},
};

// What the client has done by itself before it sent the line.
constexpr std::string_view kOfClient[] = {"-lp", "-getmem", "-dl", "隐藏界面", "隐藏人物", "显示人物", "$c", "$p", "xxxxx", "特殊公告"};

}  // namespace

PRACTICE(c11016) {
    const std::vector<std::string> words = splitText(request.msg(), ' ');
    Numbers numbers;
    // Starts behind the command word. A word that is no whole number becomes 0 and keeps its
    // position, so the numbers after it do not move up.
    for (size_t i = 1; i < words.size(); ++i) numbers.all.push_back(parseWhole(words[i], 0));
    const auto order = std::ranges::find(kOrders, words[0], &Order::word);
    // Lines the client has handled itself get no reply. Their marks are searched for anywhere in
    // the message, while an order must be its first word.
    if (order != std::end(kOrders)) player.say(order->carryOut(player, RoleRecord::of(player), numbers));
    else if (std::ranges::none_of(kOfClient, [&](std::string_view word) { return request.msg().find(word) != std::string::npos; }))
        player.say("没有这条命令：" + words[0]);
}
