// An item that somebody holds, whoever and wherever: in the own bag or worn, another player's, on the market, an ornament, a
// god animal's equipment. What does not apply stays 0 or empty. An item that is only shown (a price, a reward) has no record.
#pragma once

#include <cstdint>
#include <vector>

namespace msg {
class BagItem;
}

// A gem in its hole, counted from 1.
struct ItemJewel {
    int pos = 0, bid = 0;
};
struct ItemAttr {
    int attr_code = 0;
    int64_t attr_value = 0;
};

struct BagItem {
    int64_t id = 0;  // of this stack; 0: the fairy in use
    int bid = 0;  // of its kind: ItemConfig
    int64_t quantity = 0;
    int pos = 0;  // its cell, from 0; of worn equipment the GameConfig::EquipPos
    int bind = 0;  // 0: may be traded
    int64_t expire_ts = 0;  // server time in seconds; 0: as its kind says

    // --- Equipment; ornaments have some of it
    int strengthen_level = 0;  // EquipConfig::getEquipShowStrengthenLev tells what of it shows
    int64_t strengthen_exp = 0;
    std::vector<ItemJewel> jewels = {};
    struct Refining {
        int lev = 0;
        int64_t exp = 0;
    } jinglian_jewel = {};  // of its gems
    std::vector<ItemAttr> wash_attrs = {};
    int wash_hole = 0;
    int64_t wash_score = 0;
    int taozhuang_id = 0;  // its suit, 0 for none
    int chuanqi_star = 0;  // legendary attributes
    std::vector<int> chuanqi_ids = {};
    int64_t eqm_bscore = 0, total_score = 0;  // 0: the client works them out
    int cast_soul_lev = 0, cast_soul_rank = 0;

    // --- Ornaments
    int stage = 0, init_stage = 0;

    // --- Equipment of god animals
    int is_part = 0;  // 1 to wear, 2 a material
    int lev = 0, star = 0;
    int64_t prof = 0;
    std::vector<int> star_ids = {};

    // --- Market goods
    int64_t goods_id = 0, sold_num = 0, price = 0;
    int goods_type = 0;

    static BagItem of(const msg::BagItem& item);  // messages of other features fill their own fields
};
