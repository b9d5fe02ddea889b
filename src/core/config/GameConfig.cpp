/*
 * Translates the numbers of the game into colours, names, pictures, layer names and ids. Much of
 * it is fixed lists read through two helpers that check the range first, so a number outside a
 * list yields a default or an empty text. Only the currencies and UiMap read tables. The
 * currencies are indexed by code, by `atom` and by item, and the three money look-ups share that
 * index.
 */
#include "core/config/GameConfig.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "core/config/GameDataConfig.h"
#include "core/config/TableIndex.h"
#include "core/system/GetConfig.h"

namespace GameConfig {

namespace {

// The entry for `key` of a list whose first entry stands for `first`.
template <class T, size_t N> T entry(const T (&list)[N], int key, int first = 0, T absent = {}) {
    // `first` is the number of the first entry: with first 1, key 1 reads list[0] and key 0 gives
    // `absent`. The lower bound is tested before the subtraction is used as an index.
    return key >= first && key - first < static_cast<int>(N) ? list[key - first] : absent;
}
// The same range rule for texts, with an empty string outside the list. Callers that need another
// fallback test for it.
template <size_t N> std::string text(const char* const (&list)[N], int key, int first = 0) {
    return key >= first && key - first < static_cast<int>(N) ? list[key - first] : "";
}

// The records live in byCode; the other two maps lead to a code. std::less<> lets byAtom be
// searched with a string_view without building a string.
struct Currencies {
    std::map<int, Money> byCode;
    std::map<std::string, int, std::less<>> byAtom;
    std::map<int, int> byItem;
};

const Currencies& currencies() {
    static TableIndex<Currencies> index;
    return index.of(GameDataConfig::getGameDataByMark("role_assets"), [](const Value& rows, Currencies& known) {
        for (const auto& [key, row] : rows.entries()) {
            const Value& color = row["color"];
            Money money{Value(key).toInt(), row["atom"].text(), row["elemDesc"].text(), row["itemBid"].toInt(), {}};
            // A row with fewer than three components keeps the default colour.
            if (color.size() >= 3) money.color = {uint8_t(color.at(0).toInt()), uint8_t(color.at(1).toInt()), uint8_t(color.at(2).toInt())};
            // Has to come before the record is moved into byCode, after which its `atom` can't be
            // relied on.
            known.byAtom[money.atom] = money.code;
            // emplace keeps the first currency listed for an item, while the assignments to the
            // other two maps keep the last one.
            known.byItem.emplace(money.itemBid, money.code);
            known.byCode[money.code] = std::move(money);
        }
    });
}

}  // namespace

bool isJumping(int action) { return std::find(std::begin(ActionJumpIds), std::end(ActionJumpIds), action) != std::end(ActionJumpIds); }
bool isAttacking(int action) { return std::find(std::begin(ActionAttack), std::end(ActionAttack), action) != std::end(ActionAttack); }

namespace ColorMap {

// Qualities count from 0, and one outside the list is shown like quality 0.
Color item(int quality) { return entry({WHITE, BLUE, PURPLE, ORANGE, RED, PINK}, quality, 0, WHITE); }
Color itemY(int quality) { return entry({WHITE, {63, 107, 180}, {186, 49, 197}, {203, 101, 3}, {196, 63, 44}, PINK}, quality, 0, WHITE); }
// The same qualities as hex digits without a leading sign, again with the first entry as the
// fallback.
std::string itemEx(int quality) {
    std::string hex = text({"dce0e4", "86DAF8", "E68EFF", "FFA650", "FF5454", "FF549B"}, quality);
    return hex.empty() ? "dce0e4" : hex;
}
std::string equipDraw(int quality) {
    std::string hex = text({"FFFFFF", "4FCBEE", "E178FA", "E0C94C", "D93232", "D93232"}, quality);
    return hex.empty() ? "FFFFFF" : hex;
}
// Quality 1 gives "common_tips_tit_lan.png". The fallback is put in before the name is built, so
// an unknown quality still names the picture of quality 0.
std::string image(int quality) {
    std::string color = text({"bai", "lan", "zi", "cheng", "hong", "fen"}, quality);
    return "common_tips_tit_" + (color.empty() ? "bai" : color) + ".png";
}
std::string name(int quality) { return text({"白", "蓝", "紫", "橙", "红", "粉"}, quality); }
// Ends at quality 4, so quality 5 has a short name but an empty long one.
std::string nameTxt(int quality) { return text({"白色", "蓝色", "紫色", "橙色", "红色"}, quality); }
// Only qualities 3 and 4 have an effect: 3 gives "9044", 4 gives "9045".
std::string qualityEffect(int quality) { return text({"9044", "9045"}, quality, 3); }
// Counts from 1, unlike item: 3 is NAME_BLUE here, while item has BLUE at 1.
Color map(int quality) { return entry({WHITE, NAME_GREEN, NAME_BLUE, NAME_PURPLE, NAME_YEYYLOW, RED}, quality, 1, WHITE); }
Color money(int code) {
    switch (code) {
        case 1: return {246, 209, 2};
        case 2: return {181, 39, 247};
        case 12: return BLUE;
        case 22: return {134, 218, 248};
        default: return {};
    }
}
Color pet(int rare) { return entry({NAME_BLUE, NAME_PURPLE, NAME_YEYYLOW, RED}, rare, 1, WHITE); }
Color senior(int grade) { return entry({BLUE, PURPLE, YEYYLOW}, grade, 1, WHITE); }
std::string seniorPic(int grade) { return text({"forging_word_blue", "forging_word_purple", "forging_word_huang"}, grade, 1); }

}  // namespace ColorMap

// Color must be named because all entries are braced lists, from which the compiler can't deduce
// the type. Type 0 and unknown types both give the default colour.
Color YLJewelTypeColor(int type) { return entry<Color>({{}, {225, 120, 250}, {111, 224, 76}, {217, 50, 50}, {224, 201, 76}}, type); }
Color MonNameColor(int kind) { return entry<Color>({{90, 226, 166}, {255, 84, 84}, {255, 210, 0}, {210, 242, 255}}, kind, 1); }

Color taskColList(int taskType) {
    switch (taskType) {
        case TaskType::Main: return YEYYLOW;
        case TaskType::Reward: return PURPLE;
        case TaskType::Career: return ORANGE;
        case TaskType::Special: return RED;
        default: return BLUE;
    }
}

PKColor PKModeColor(int mode) {
    switch (mode) {
        case RoleMode::Fight: return {{46, 112, 159}};
        case RoleMode::Team: return {{191, 80, 70}};
        default: return {{26, 134, 30}};
    }
}

std::string CareerName(int career) { return text({"游侠", "玲珑"}, career, 1); }
std::string SkillType(int type) { return text({"主动技能", "辅助技能", "被动技能", "永久被动技能", "一次性技能", "多段技能"}, type, 1); }
std::string CharNum(int number) { return text({"零", "一", "二", "三", "四", "五", "六", "七", "八", "九", "十"}, number); }
// The week begins with Sunday: day 1 is 日 and day 7 is 六. Day 0 gives an empty text.
std::string WeekDayCN(int day) { return text({"日", "一", "二", "三", "四", "五", "六"}, day, 1); }
std::string PetQualityStr(int rare) { return text({"精良", "稀有", "史诗", "传说"}, rare, 1); }
std::string PetNature::petType(int type) { return text({"火", "风", "水", "土"}, type, 1); }
std::string PetNature::rare(int rare) { return text({"宝宝", "野生", "变异", "神兽"}, rare, 1); }
std::string PetNature::character(int character) {
    return text({"热血", "鲁莽", "聪明", "狡猾", "敏锐", "淘气", "冷静", "害羞"}, character, 1);
}
// Grade 0 has a text of its own, so the letters begin at 1 with "S" and end at 5 with "D".
std::string TrialBossJudgeTxt(int grade) { return text({"暂未通关", "S", "A", "B", "C", "D"}, grade); }
std::string StarNum(int stars) { return text({"无星", "一星", "二星", "三星"}, stars); }
// Positions 6 to 8 share one name; the list must keep all three entries for position 9 to stay in
// place.
std::string FactionJobName(int position) {
    return text({"帮主", "副帮主", "长老", "堂主", "精英", "帮众", "帮众", "帮众", "学徒"}, position, 1);
}

std::string MonType(int type) {
    static constexpr int bosses[] = {4, 5, 6, 7, 11, 12, 14, 16, 19, 20, 21, 22};
    // The boss types are tested first; of the others, 2 and 3 are elite and the rest ordinary.
    if (std::find(std::begin(bosses), std::end(bosses), type) != std::end(bosses)) return "BOSS";
    return type == 2 || type == 3 ? "精英怪物" : "怪物";
}

std::string EquipPosName(int pos) {
    return text({"武器", "副手", "头饰", "衣服", "裤子", "鞋子", "护手", "项链", "戒指", "戒指", "精灵", "心锁"}, pos);
}
std::string DecorationPosName(int pos) { return text({"玉玺", "面具", "腰带", "香囊", "环佩", "发簪"}, pos, 1); }

std::string ChannelName(int channel) {
    switch (channel) {
        case ChatChannel::all: return "综合";
        case ChatChannel::world: return "世界";
        case ChatChannel::horn: return "喇叭";
        case ChatChannel::faction: return "帮派";
        case ChatChannel::team: return "队伍";
        case ChatChannel::near: return "附近";
        case ChatChannel::teamsystem: return "组队";
        case ChatChannel::system: return "系统";
        default: return "";
    }
}

std::string ChannelIcon(int channel) {
    switch (channel) {
        case ChatChannel::world: return "chat_channel_shijie";
        case ChatChannel::horn: return "chat_channel_laba";
        case ChatChannel::faction: return "chat_channel_bangpai";
        case ChatChannel::team: return "chat_channel_duiwu";
        case ChatChannel::near: return "chat_channel_fujin";
        case ChatChannel::teamsystem: return "chat_channel_zudui";
        // Also serves the channels `all` and `system` as well as unknown ones, whereas ChannelName
        // gives unknown ones an empty text.
        default: return "chat_channel_xitong";
    }
}

std::string TextFont(int number) { return number == 1 ? "font/text.ttf" : ""; }

std::string ChapterUiMap(int page) {
    // The list starts at page -1, so page 1 reads the third entry.
    return text({"gui.chapter.ChapterPotentialLayer", "UI待定", "gui.chapter.ChapterInfoLayer", "gui.chapter.ChapterSkillAttrLayer",
                    "gui.chapter.ChapterSkillListLayer"},
        page, -1);
}

std::string MainLeftPanel(int button) {
    return text({"task.MainTaskList", "team.MainTeamList", "icefire.IceFireInfo", "herotest.HeroTestTips", "map.mapInfo",
                    "factionactivity.FactionBossTips", "factionactivity.FactionProtectTips", "factionactivity.FactionDinnerTips",
                    "prison.PrisonInfo", "boss.BossTips", "topduel.TopDuelInfo", "rechargereward.ActBossTips", "threepk.ThreePKInfo",
                    "worldserver.WorldServerBossTips", "worldserver.WorldServerPlunderTips", "factionbattlesrv.FactionBattleSrvScore"},
        button, 1);
}

// The place in the list is the item type, 0 to 16: types 3 and 4 both give position 1, and 16
// gives 8, the first of the two ring positions in EquipPosName.
int EquipTypePos(int itemType) { return entry({0, 0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 8}, itemType, 0, EquipPos::Invalid); }

int EquipTypeSort(int itemType) {
    // Type 130 lies far outside the list, so it is handled first. Its 3 fills the gap between 2
    // for type 15 and 4 for type 1.
    if (itemType == 130) return 3;
    // The list starts at type 1. Unlisted types get 100, a number beyond those of the list.
    return entry({4, 5, 6, 7, 8, 9, 10, 11, 14, 15, 16, 17, 12, 13, 2, 1}, itemType, 1, 100);
}

const EquipSlot& EquipPosMap(int pos) {
    static const EquipSlot none;
    static const EquipSlot slots[] = {
        {0, "武器", "role_equipment_wuqi"},
        {5, "护腕", "role_equipment_huwan"},
        {6, "项链", "role_equipment_xianglian"},
        {7, "戒指", "role_equipment_jiezhi"},
        {8, "护符", "role_equipment_yupei"},
        {9, "头饰", "role_equipment_toukui"},
        {10, "上衣", "role_equipment_kuijia"},
        {11, "腰带", "role_equipment_yaodai"},
        {12, "裤子", "role_equipment_kuzi"},
        {13, "鞋子", "role_equipment_xiezi"},
    };
    // `pos` is the place in the list, not the first number of a slot: position 1 gives the slot
    // that begins with 5. Both the slots and the empty one are static, so the reference stays
    // valid.
    return pos >= 0 && pos < static_cast<int>(std::size(slots)) ? slots[pos] : none;
}

int CareerBaseFashion(int career, int look) {
    // Other careers are turned away here, so that below "not 1" can only mean 2: career 2 with
    // Look::Cloth gives 200.
    if (career != 1 && career != 2) return 0;
    switch (look) {
        case Look::Weapon: return career == 1 ? 300 : 400;
        case Look::Cloth: return career == 1 ? 100 : 200;
        case Look::OffHand: return career == 1 ? 500 : 600;
        default: return 0;
    }
}

// Suit 1 gives 50001, suit 2 gives 50002 and any other 0.
int SuitTypeEffect(int suit) { return entry({50001, 50002}, suit, 1); }

const std::string& UiMap(int uiId) { return GetConfig("uiMap")[uiId].text(); }

std::vector<int> ChatOpenUI(int openId) {
    // The lists hold one to three numbers, such as {574} for 19 and {516, 1, 1} for 9, so a caller
    // must check the size before it reads beyond the first. A number without an entry, such as 11,
    // gives an empty list.
    static const std::map<int, std::vector<int>> windows = {{1, {303, 1}}, {2, {303, 2}}, {3, {303, 3}}, {4, {303, 4}}, {5, {70, 1}},
        {6, {404, 1}}, {7, {430, 1}}, {8, {131, 1}}, {9, {516, 1, 1}}, {10, {522, 1}}, {12, {482, 1}}, {13, {416, 2}}, {14, {176, 1}},
        {15, {346, 4}}, {16, {243, 1}}, {17, {366, 2}}, {18, {58, 1}}, {19, {574}}, {20, {575}}, {21, {565}}, {22, {541}}, {23, {521}},
        {24, {543, 2}}, {25, {586}}, {26, {554}}, {27, {316, 1}}};
    auto found = windows.find(openId);
    return found == windows.end() ? std::vector<int>() : found->second;
}

const Money& MoneyCodeMap(int code) {
    // Lets an unknown code return a reference to an empty record, so callers needn't test a
    // pointer.
    static const Money none;
    const auto& known = currencies().byCode;
    auto found = known.find(code);
    return found == known.end() ? none : found->second;
}

int MoneyCodeMap(std::string_view atom) {
    const auto& known = currencies().byAtom;
    auto found = known.find(atom);
    // 0 stands for an unknown `atom`, as it does in MoneyOfItem for an item that is no currency.
    return found == known.end() ? 0 : found->second;
}

int MoneyOfItem(int bid) {
    const auto& known = currencies().byItem;
    auto found = known.find(bid);
    return found == known.end() ? 0 : found->second;
}

}  // namespace GameConfig
