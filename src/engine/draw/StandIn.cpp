#include "engine/draw/StandIn.h"

#include <algorithm>
#include <string>

#include "engine/draw/PaintFrames.h"
#include "engine/draw/PaintScenes.h"
#include "engine/draw/PaintWorld.h"
#include "engine/draw/StandInKinds.h"

using namespace art;
using namespace art::kind;
using namespace art::palette;

namespace {

// One line of the RULES table. The lines are filled in by position, so a rule that needs `what`
// must also write a colour before it, if only NONE; fields at the end may be left out. A new field
// belongs at the end with a default, or the existing lines would shift their values.
struct Rule {
    std::string_view pattern;  // over the path without its ending; "*" stands for anything
    // Used twice: standInSize answers with it and paintStandIn passes it to the painter. Both read
    // it from here, so a changed size needs no second edit.
    int w, h;  // natural size
    // Called without a test for null, so each rule has to name a painter.
    StandIn (*paint)(const Job&);
    // Alpha 0 means that no colour is set. A colour given with a pattern without "*" is final;
    // with a star it is only the fallback for when colourOf finds nothing in the name.
    Color color = {0, 0, 0, 0};  // for patterns with "*": where the name tells none
    // Digits in it count too: when the name has none, the number in the Job is read from here.
    // That is how "10522" becomes the number for a picture whose name carries no digits.
    std::string_view what = {};  // a motif, a sign, or what a stamp or plaque says
};

// Compares the whole text with the pattern, byte by byte. At a mismatch it goes back to the latest
// star only and lets that swallow one byte more; earlier stars needn't be tried again, since the
// later one can take up any slack. For "hhong" against "*hong" the first h fits, the second fails
// against o, the star then takes the first h, and the rest fits. In the worst case the work grows
// with the product of both lengths.
bool matches(std::string_view text, std::string_view pattern) {
    // `star` is the place of the latest star, npos while there was none; `mark` is where the text
    // after that star's share begins. At first the star takes nothing, so "*hong" also fits plain
    // "hong".
    size_t t = 0, p = 0, star = pattern.npos, mark = 0;
    // Runs until the text is used up. It must come to an end: a fitting byte moves both places on,
    // and a step back moves `mark` on by one, so no start is tried twice for the same star.
    while (t < text.size()) {
        // The star has to be tested before the plain comparison. Otherwise a "*" that stands in
        // the text itself would be taken as an equal byte, and the star in the pattern would stand
        // for that one byte only.
        if (p < pattern.size() && pattern[p] == '*') star = p++, mark = t;
        else if (p < pattern.size() && pattern[p] == text[t]) ++p, ++t;
        else if (star != pattern.npos) p = star + 1, t = ++mark;
        else return false;
    }
    while (p < pattern.size() && pattern[p] == '*') ++p;
    // With the text used up, what is left of the pattern may only be stars, which stand for
    // nothing here. So "chengse*" fits "chengse": the star at place 7 is skipped and 8 equals the
    // length. "redx" would not fit "red", as the x remains.
    return p == pattern.size();
}

// The 32-bit FNV-1a hash with one more mixing step. It depends on the bytes alone, not on the run
// or the machine as std::hash may, so a picture gets the same value every time. Any change to it
// gives new values to all pictures that take their variety from it.
uint32_t hashOf(std::string_view text) {
    // The start value that FNV-1a prescribes. An empty text is allowed and yields this value after
    // the last mixing step.
    uint32_t h = 2166136261u;
    // The cast to uint8_t matters: where char is signed, a byte of 0x80 or more would be widened
    // to a negative number and flip the upper bits too, giving other hashes than where char is
    // unsigned. The product wraps at 32 bits, which is well defined for unsigned numbers and
    // intended by the method.
    for (char c : text) h = (h ^ uint8_t(c)) * 16777619u;
    // The low bits of an FNV product depend only on the low bits of what went in. Folding the
    // upper bits down makes them more varied for anyone who takes a remainder or masks off a few
    // bits.
    return h ^ (h >> 15);
}

// --- Colours named in a name, matched against the parts between its underscores.

struct Hue {
    // Has to fit one whole part of the name, after the digits at its end are cut off. A pattern
    // that ends in a digit or contains an underscore could therefore not fit anything.
    std::string_view pattern;
    // With alpha 0 the entry works as a stop: the part is known not to mean a colour, and later
    // patterns are not asked about it.
    Color color;
};

// RED, CYAN and BLUE are second names for constants defined elsewhere and change along with them;
// the others get their tones here. HUES and RULES both use these names, so an edit shifts pictures
// coloured by their name as well as those coloured by their rule.
constexpr Color RED = VERMILION, ORANGE{214, 116, 40}, YELLOW{206, 152, 48}, GREEN{66, 156, 84}, CYAN = JADE, BLUE = AZURE,
                PURPLE{128, 72, 176}, PINK{214, 84, 142}, WHITE{206, 216, 226}, GREY{96, 104, 118};
// Marked by its alpha of 0, not by being black. In HUES it makes an entry a stop; in RULES it
// fills the colour's place where only the motif after it is wanted, and the name may then still
// supply a colour.
constexpr Color NONE{0, 0, 0, 0};
// The order decides, because the search for a part ends at the first pattern that fits. Exceptions
// and special tones therefore stand above the ones with a star: "shenlan" would also fit "*lan"
// and "zihong" would also fit "*hong", and both would lose their own tone if moved below. No
// pattern may consist of stars only, since it would give a colour even to empty parts.
constexpr Hue HUES[] = {
    {"*zhong", NONE},
    {"*mobai", NONE},
    {"*shibai", NONE},
    {"renwulan", NONE},
    {"shensuolan", NONE},  // sound like colours
    {"hongcheng", {204, 78, 40}},
    {"zihong", {168, 44, 110}},
    {"jinhuang", {216, 158, 48}},
    {"qianhuang", {208, 172, 92}},
    {"qianlan", {72, 132, 176}},
    {"shenlan", {34, 74, 124}},
    {"danlan", {70, 118, 156}},
    {"shenlv", {44, 128, 72}},
    {"huangan", {120, 88, 40}},
    {"*hong", RED},
    {"hong*se", RED},
    {"hongqizi", RED},
    {"hongdian", RED},
    {"red", RED},
    {"guildred", RED},
    {"*huang", YELLOW},
    {"huangqizi", YELLOW},
    {"huangguaqi", YELLOW},
    {"huangsuo", YELLOW},
    {"jinse", YELLOW},
    {"jin", YELLOW},
    {"jinyuan", YELLOW},
    {"golden", YELLOW},
    {"cheng", ORANGE},
    {"chengse*", ORANGE},
    {"*lan", BLUE},
    {"lanse", BLUE},
    {"lanxing", BLUE},
    {"languaqi", BLUE},
    {"lantiaoda", BLUE},
    {"blue", BLUE},
    {"guildbule*", BLUE},
    {"zi", PURPLE},
    {"zise", PURPLE},
    {"ziguaqi", PURPLE},
    {"purple", PURPLE},
    {"lv", GREEN},
    {"lvse", GREEN},
    {"lvdian", GREEN},
    {"green", GREEN},
    {"qing", CYAN},
    {"fen", PINK},
    {"*bai", WHITE},
    {"*hui", GREY},
    {"huise", GREY},
    {"huidian", GREY},
    {"an", GREY},
};

// Goes through the parts of the name from the last to the first, so the colour nearest the end
// wins. For "bangpai_tit_huang_1" the part "1" shrinks to nothing and fits no pattern, then
// "huang" gives YELLOW, and the parts before it are not looked at.
Color colourOf(std::string_view name, Color otherwise) {
    // A copy of its own rather than a view, kept outside the loop so that its memory can be used
    // again for the next part.
    std::string part;
    // `end` is the place just behind the current part. It becomes npos once the first part is
    // done, and 0 when the name begins with an underscore; the test for 0 also covers an empty
    // name and keeps `end - 1` from wrapping round.
    for (size_t end = name.size(); end != name.npos && end > 0;) {
        // Searching from `end - 1` leaves out the underscore at `end`, which was found in the
        // round before; starting at `end` would find it again and never get further. In "a_red"
        // the first round starts at 4 and finds place 1.
        size_t start = name.rfind('_', end - 1);
        // Takes what lies between the underscores without either of them: for "a_red" it is 3
        // characters from place 2. Digits at the end are then cut off, so numbered variants such
        // as "lan2" and "lan" share a colour; digits further in stay and keep the part from
        // fitting a plain colour word.
        part = name.substr(start == name.npos ? 0 : start + 1, start == name.npos ? end : end - start - 1);
        while (!part.empty() && part.back() >= '0' && part.back() <= '9') part.pop_back();
        // A plain walk in table order, as the order carries the meaning; sorting the table or
        // looking parts up by key would break the exceptions.
        for (const Hue& hue : HUES)
            if (matches(part, hue.pattern)) {
                // Only an entry with alpha counts as an answer; returning NONE here would take the
                // caller's own colour away from the picture.
                if (hue.color.a) return hue.color;
                // Gives up on this part only; the parts before it may still name a colour. In
                // "main_renwulan_btn_bg" the stop for "renwulan" keeps "*lan" from making it blue,
                // "main" fits nothing either, and so the rule's own colour is used.
                break;
            }
        // The underscore found becomes the end of the next part to the left and stays outside it.
        // npos, when there was none, ends the loop.
        end = start;
    }
    // Handed back untouched, so it may have alpha 0. The painter then has to cope with a Job that
    // has no colour.
    return otherwise;
}

// The first rule that fits counts, so special names stand above general ones. A new picture that the general rules
// don't hit well gets a line here: its name, its size, one of the kinds of StandInKinds.h, and what that kind needs.
constexpr Rule RULES[] = {
    // Full screens
    {"backdoor/logo", 460, 240, logo},
    {"backdoor/loading", 1280, 720, loadingA},
    {"backdoor/boy", 420, 600, boy},
    {"backdoor/girl", 420, 600, girl},
    {"backdoor/*", 1280, 720, login},
    {"UIImages/custom/jieri*", 1280, 720, festival},
    {"UIImages/custom/loading2", 1280, 720, loadingB},
    {"UIImages/custom/loading*", 1280, 720, loadingA},
    {"UIImages/custom/san_bg", 1280, 720, dimView},
    {"*denglu_bg*", 1280, 720, login},
    {"*login*bg*", 1280, 720, login},
    {"UIImages/*logo*", 460, 240, logo},
    {"UIImages/custom/chuangjue*", 480, 640, newRole},
    {"UIImages/custom/*", 1280, 720, view},

    // Icons by folder
    {"icon/item/*", 80, 80, item},
    {"icon/shenshi/*", 80, 80, spiritStone},
    {"icon/skill_big/*", 104, 104, skill},
    {"icon/skill/*", 80, 80, skill},
    {"icon/fuwen/*", 80, 94, rune},
    {"icon/bufficon/*", 36, 36, buff},
    {"icon/head/player/*", 100, 100, careerHead},
    {"icon/head/monsterbig/*", 110, 110, monsterHead},
    {"icon/head/ride/*", 90, 90, mount},
    {"icon/head/*", 90, 90, monsterHead},
    {"icon/mon/*", 90, 90, monsterHead},
    {"icon/banshenxiang/jingshi", 260, 300, icon, AZURE, "crystal"},
    {"icon/banshenxiang/lingjing", 260, 300, icon, PINK, "crystal"},
    {"icon/banshenxiang/*", 260, 300, monsterBody},
    {"icon/shenshou/*", 200, 200, beast},
    {"icon/pet/*", 84, 84, petHead},
    {"icon/vip/*", 56, 44, badge},
    {"icon/touxian/*", 130, 46, rank},
    {"icon/title/*", 180, 46, rank},
    {"icon/jingshu/*", 84, 84, chapter},
    {"icon/car/*", 180, 220, person},
    {"icon/book/*", 120, 120, monsterHead},
    {"icon/expAnim*", 44, 44, smiley},
    {"expAnim*", 44, 44, smiley},
    {"icon/*", 80, 80, item},
    {"bust/*", 360, 440, person},
    {"monsters_head/*", 90, 90, monsterHead},

    // Frames and grounds
    {"UIImages/transparent", 8, 8, nothing},
    {"UIImages/fight_warning", 96, 96, warning},
    {"UIImages/shadow/shadow1", 84, 34, shadow},
    {"UIImages/shadow/shadow3", 150, 60, shadow},
    {"UIImages/shadow/*", 104, 42, shadow},
    {"UIImages/bubble/*_*", 34, 34, ornament},
    {"UIImages/bubble/*", 92, 84, chatBubble},
    {"UIImages/head/*", 120, 120, headFrame},
    {"UIImages/dianfeng_btn_touxiang", 120, 120, headFrame},
    {"UIImages/common_fframe_btn_wenhao", 44, 44, round, AZURE, "?"},
    {"UIImages/common_fframe_tanhao", 32, 32, round, AMBER, "!"},
    {"UIImages/*_fframe_bg2", 280, 400, halfWindow},
    {"UIImages/*huodong_bg_small", 427, 537, halfWindow},
    {"UIImages/jiehun_aixun_bg4", 344, 442, halfWindow},
    {"UIImages/common_fframe_*", 480, 320, window},
    {"UIImages/common_sframe_*", 400, 280, window},
    {"UIImages/common_sfram_title_*", 160, 48, halfTitle, {112, 34, 30}},
    {"UIImages/common_title_bg", 180, 46, halfTitle, {30, 52, 78}},
    {"UIImages/common_title_fbiaoti", 420, 62, title, {132, 38, 30}},
    {"UIImages/common_titlename_bg", 260, 54, title, {112, 34, 30}},
    {"UIImages/common_title_*", 240, 44, title, {30, 52, 78}},
    {"UIImages/common_jiemian_*", 96, 96, framed},
    {"UIImages/common_tips_tit_*", 340, 54, strip},
    {"UIImages/common_tips_line", 320, 12, flourish},
    {"UIImages/common_tips_wenhao", 36, 36, round, AZURE, "?"},
    {"UIImages/common_tips_diban", 134, 120, framed},
    {"UIImages/common_shuzijianpan_bg", 120, 120, framed},
    {"UIImages/common_tit_bantouming", 240, 46, strip},
    {"UIImages/*_tit_bantouming", 240, 46, strip},
    {"UIImages/common_mingzi_bg", 195, 40, strip},
    {"UIImages/common_line_*", 240, 16, flourish},
    {"UIImages/*_diwen_line", 400, 12, flourish},
    {"UIImages/common_huise_bg", 40, 40, shade, GREY},
    {"UIImages/common_qianhui_bg", 40, 40, shade},
    {"UIImages/common_banhui_bg", 160, 60, fadeOut},
    {"UIImages/common_yinying_*", 240, 40, strip},
    {"UIImages/common_changbanhui_bg", 60, 60, shade},
    {"UIImages/common_chengsejianbian_bg", 300, 120, fadeOut},
    {"UIImages/common_bg_bantouming", 32, 32, shade},
    {"UIImages/common_diban_tu", 64, 64, panel},
    {"UIImages/common_hongse_bg", 40, 19, filling},
    {"UIImages/common_jinse_bg", 110, 104, medallion},
    {"UIImages/common_quan_*", 240, 240, quarter},
    {"UIImages/shenshi_xingkong_bg", 360, 240, dimView},
    {"UIImages/common_sichou_bg2", 60, 300, banner, {150, 34, 34}},
    {"UIImages/common_sichou_bg", 400, 60, strip, {190, 44, 40}},
    {"UIImages/common_lan_bg", 730, 514, dimView},
    {"UIImages/common_bg_nv*", 360, 480, girl},
    {"UIImages/shangcheng_tubiao_meizi", 300, 400, girl},
    {"UIImages/common_tag_huodong", 120, 100, row},
    {"UIImages/main_renwulan_btn_bg*", 85, 68, shade, NIGHT},
    {"UIImages/main_renwulan_btn_biaoti*", 40, 126, sideTab},
    {"UIImages/fuben_jiesudaojishi_bg", 180, 60, strip},
    {"UIImages/fuben_hongmeng*", 277, 439, view},
    {"UIImages/fuben_jingshu*", 310, 417, book},
    {"UIImages/fuben_mijing_luzi", 200, 160, island, {}, "hall"},
    {"UIImages/chat_voice*", 96, 80, framed},
    {"UIImages/yindao_wenzikuang_bg3", 81, 40, hanging, DUSK},
    {"UIImages/yindao_wenzikuang*", 81, 40, bubble, DUSK},
    {"UIImages/haoyou_liaotianqipao_lan", 92, 84, speech, {34, 58, 84}},
    {"UIImages/haoyou_liaotianqipao*", 92, 84, speech, {150, 92, 36}},
    {"UIImages/chat_channel_shijie", 46, 24, plaque, BLUE, "世界"},
    {"UIImages/chat_channel_laba", 46, 24, plaque, RED, "喇叭"},
    {"UIImages/chat_channel_bangpai", 46, 24, plaque, {150, 120, 30}, "帮派"},
    {"UIImages/chat_channel_duiwu", 46, 24, plaque, {160, 90, 30}, "队伍"},
    {"UIImages/chat_channel_fujin", 46, 24, plaque, PURPLE, "附近"},
    {"UIImages/chat_channel_zudui", 46, 24, plaque, {160, 90, 30}, "组队"},
    {"UIImages/chat_channel_xitong", 46, 24, plaque, {60, 130, 70}, "系统"},
    {"UIImages/chat_icon_biaoqing", 44, 44, smiley},
    {"UIImages/chat_icon_laba", 52, 52, icon, GOLD, "speaker"},
    {"UIImages/chat_icon_yuyin", 44, 44, icon, JADE, "wifi"},
    {"UIImages/chat_btn_shouqi", 40, 96, round, JADE, "back"},
    {"UIImages/yindao_dianji", 75, 72, choice},
    {"UIImages/yindao_jiantou*", 84, 60, sign, GOLD, "right"},
    {"UIImages/common_lingxin_xuanzhong", 109, 109, choice},
    {"UIImages/common_fuben_xuanzhongkuang", 90, 90, choice},
    {"UIImages/common_box_xuanzhong", 96, 96, choice},
    {"UIImages/*_taizi_xuanzhong", 220, 90, pedestal, AMBER},
    {"UIImages/*_taizi_guangxiao", 260, 260, ray},

    // Tabs and rows
    {"UIImages/common_btn_title_*2", 56, 140, sideTab},
    {"UIImages/common_btn_title_*", 150, 60, tab},
    {"UIImages/zuoqi_btn_zuobian*", 190, 68, row},
    {"UIImages/fuli_tag_zuobian*", 200, 70, row},
    {"UIImages/vip_yeqian*", 170, 64, row},
    {"UIImages/vip_xuanzhong*", 170, 64, chosenRow},
    {"UIImages/common_tag_yiji*", 210, 74, row},
    {"UIImages/common_tag_erji*", 200, 70, row, {20, 34, 50}},
    {"UIImages/common_btn_lantiaoda_bg_down", 280, 100, chosenRow, AZURE},
    {"UIImages/common_btn_lantiaoda*", 280, 100, row, AZURE},
    {"UIImages/common_list_sijiao*", 120, 100, row},
    {"UIImages/common_list_bar_wo", 120, 60, row, {190, 120, 30}},
    {"UIImages/common_list_bar_danlan", 120, 60, chosenRow, {60, 104, 140}},
    {"UIImages/common_list_bar_liang", 120, 60, row, {86, 110, 140}},
    {"UIImages/common_list_*", 120, 60, row},
    {"UIImages/bangpai_tab_*", 120, 60, row},
    {"UIImages/dianfeng_*_bg", 320, 70, row},
    {"UIImages/common_tag_*", 90, 36, plaque},
    {"UIImages/*_tag_*up", 200, 70, row},
    {"UIImages/*_tag_*down", 200, 70, row},
    {"UIImages/*_tab_*", 150, 60, tab},

    // Boxes for icons
    {"UIImages/common_ubox_bai", 80, 80, quality, {240, 250, 255}},
    {"UIImages/common_ubox_lan", 80, 80, quality, {134, 218, 248}},
    {"UIImages/common_ubox_zi", 80, 80, quality, {230, 142, 255}},
    {"UIImages/common_ubox_cheng", 80, 80, quality, {255, 166, 80}},
    {"UIImages/common_ubox_hong", 80, 80, quality, {255, 84, 84}},
    {"UIImages/common_ubox_fen", 80, 80, quality, {255, 84, 155}},
    {"UIImages/common_box_lingxin*", 109, 109, medallion, AZURE},
    {"UIImages/common_box_suo*", 80, 80, lockedSlot},
    {"UIImages/main_zhandou_btn_jinengbg*", 86, 86, medallion, {60, 84, 116}},
    {"UIImages/common_btn_jinyuan*", 82, 82, medallion, {70, 60, 50}},
    {"UIImages/shenshi_box_hunxin", 120, 120, medallion, PURPLE},
    {"UIImages/main_touxiang_yuan", 112, 112, medallion, {60, 84, 116}},
    {"UIImages/main_rocker_bg", 164, 164, medallion, {44, 66, 92}},
    {"UIImages/main_rocker", 68, 68, round, AMBER, ""},
    {"UIImages/*touxiangkuang*", 70, 70, slot},
    {"UIImages/*touxiang_bg*", 90, 90, slot},
    {"UIImages/shouchong_wuqi_bg", 88, 88, quality, {255, 196, 90}},
    {"UIImages/*_box_*", 80, 80, slot},
    {"UIImages/ditu_jinshu_bg", 109, 103, medallion, {140, 90, 40}},
    {"UIImages/main_skill_cd_cover", 74, 74, cover},
    {"UIImages/role_item_useless", 60, 60, veil, RED},

    // Bars
    {"UIImages/main_role_blood_under", 66, 10, trough},
    {"UIImages/main_role_blood*", 64, 8, filling, {212, 44, 36}},
    {"UIImages/main_blood_hp", 60, 18, filling, {212, 44, 36}},
    {"UIImages/main_blood_mp", 60, 18, filling, {56, 120, 220}},
    {"UIImages/*blood_under", 60, 20, trough},
    {"UIImages/common_bar_under", 60, 20, trough},
    {"UIImages/common_slider_bg", 60, 18, trough},
    {"UIImages/common_slider_bar", 60, 16, filling, JADE},
    {"UIImages/common_slider_btn", 36, 36, round, AMBER, ""},
    {"UIImages/main_progress_blood_light", 40, 18, dot, {255, 200, 90}},
    {"UIImages/main_progress_blood", 60, 18, filling, {220, 140, 44}},
    {"UIImages/*_blood*", 60, 16, filling, {212, 44, 36}},
    {"UIImages/jingji_juese_xuetiao1", 60, 16, filling, {80, 190, 100}},
    {"UIImages/*xuetiao1", 60, 18, trough},
    {"UIImages/*xuetiao*", 60, 16, filling, {212, 44, 36}},
    {"UIImages/*_bar_*", 60, 16, filling, {80, 160, 90}},
    {"UIImages/*progress*", 60, 16, filling, {80, 160, 90}},

    // Round buttons and signs
    {"UIImages/main_xiacaidan_btn_close", 48, 48, round, JADE, "up"},
    {"UIImages/common_btn_guan*", 50, 48, round, RED, "close"},
    {"UIImages/common_btn_huodong_tuichu", 114, 114, round, RED, "close"},
    {"UIImages/*btn_guanbi*", 56, 56, round, RED, "close"},
    {"UIImages/main_fuben_btn_tuichu", 64, 64, round, RED, "back"},
    {"UIImages/*btn_tuichu*", 56, 56, round, RED, "close"},
    {"UIImages/*close", 56, 56, round, RED, "close"},
    {"UIImages/main_xiacaidan_btn_show", 48, 48, round, JADE, "down"},
    {"UIImages/common_btn_jia", 50, 50, round, JADE, "plus"},
    {"UIImages/*button_add", 50, 50, round, JADE, "plus"},
    {"UIImages/common_btn_jian", 50, 50, round, JADE, "minus"},
    {"UIImages/common_btn_shang", 50, 50, round, JADE, "up"},
    {"UIImages/common_btn_xia", 50, 50, round, JADE, "down"},
    {"UIImages/jiehun_jiantou", 44, 36, sign, GOLD, "right"},
    {"UIImages/common_btn_jiantou", 56, 56, round, JADE, "left"},
    {"UIImages/*btn_fangxiang", 88, 72, sign, GOLD, "left"},
    {"UIImages/zaixian_btn_jiantou", 52, 60, sign, GOLD, "up"},
    {"UIImages/*btn*jiantou*", 44, 44, sign, GOLD, "right"},
    {"UIImages/common_tubiao_jiantou_shenlv", 26, 34, sign, GREEN, "up"},
    {"UIImages/*jiantou*", 50, 30, sign, GREEN, "right"},
    {"UIImages/*wenhao*", 40, 40, round, AZURE, "?"},
    {"UIImages/*tanhao*", 36, 36, round, AMBER, "!"},
    {"UIImages/*_vs", 120, 90, sign, {232, 92, 44}, "vs"},
    {"UIImages/common_word_S", 90, 90, grade},
    {"UIImages/common_word_A", 90, 90, grade},
    {"UIImages/common_word_B", 90, 90, grade},
    {"UIImages/common_word_C", 90, 90, grade},
    {"UIImages/common_word_D", 90, 90, grade},
    {"UIImages/common_ranking_icon*", 50, 52, medal},
    {"UIImages/common_cbox_gou", 36, 36, tick},
    {"UIImages/common_cbox_dui", 36, 36, tick},
    {"UIImages/*_cbox_*", 36, 36, box},
    {"UIImages/ditu_icon_hong", 26, 26, dot, {232, 40, 32}},
    {"UIImages/word_xianshihuo_qingdian", 280, 70, plaque, RED, "庆典烟花"},
    {"UIImages/main_icon*", 76, 76, emblem},
    {"UIImages/*hongdian", 26, 26, dot, {232, 40, 32}},
    {"UIImages/*hongxin", 40, 38, icon, RED, "heart"},
    {"UIImages/map_monster", 24, 24, dot, {232, 40, 32}},
    {"UIImages/*dian", 24, 24, dot, GREY},
    {"UIImages/ditu_icon_lv*", 20, 20, dot, GREEN},
    {"UIImages/ditu_icon_lan", 20, 20, dot, BLUE},
    {"UIImages/guild*", 34, 40, icon},
    {"UIImages/common_tubiao_yuankuang*", 40, 40, medallion, WHITE},
    {"UIImages/*_dengji_bg4", 40, 40, medallion, {190, 60, 40}},
    {"UIImages/*_dengji_bg*", 36, 36, medallion, AZURE},
    {"UIImages/common_tubiao_zihong", 90, 90, corner},
    {"UIImages/common_tubiao_shibian*", 30, 22, flourish},
    {"UIImages/*xiaosuo2", 30, 34, greyIcon, GREY, "lock"},
    {"UIImages/*suo", 44, 50, icon, YELLOW, "lock"},
    {"UIImages/role_lock", 44, 48, icon, YELLOW, "lock"},
    {"UIImages/ditu_xuxian*", 140, 14, links, {180, 140, 90}},
    {"UIImages/longmai_xian_jihuo", 120, 14, links, GOLD},
    {"UIImages/longmai_xian*", 120, 14, links, GREY},
    {"UIImages/sanjie_tubiao_xian", 60, 60, emblem, BLUE, "cloud"},
    {"UIImages/sanjie_tubiao_mo", 60, 60, emblem, RED, "demon"},
    {"UIImages/sanjie_tubiao_fo", 60, 60, emblem, YELLOW, "lotus"},
    {"UIImages/message_professional_xian", 44, 44, emblem, BLUE, "cloud"},
    {"UIImages/message_professional_mo", 44, 44, emblem, RED, "demon"},
    {"UIImages/message_professional_yao", 44, 44, emblem, PURPLE, "tiger"},
    {"UIImages/*xiexian", 120, 14, links, GOLD},
    {"UIImages/*_xian", 120, 14, links, AZURE},
    {"UIImages/*_xian2", 120, 14, links, GREY},
    {"UIImages/longmai_yuan_jihuo", 48, 48, emblem, ORANGE, "flame"},
    {"UIImages/longmai_yuan*", 48, 48, medallion, GREY},

    // Hanging things
    {"UIImages/*guaqi*", 58, 245, banner, RED},
    {"UIImages/paihang_qizi*", 200, 250, banner},
    {"UIImages/*_qizhi_shibai*", 260, 300, banner, {84, 88, 104}},
    {"UIImages/*_qizhi*", 260, 300, banner, RED},
    {"UIImages/qitian_tit_*qizi", 90, 160, banner},
    {"UIImages/service_banner*", 36, 60, banner, RED},
    {"UIImages/jingji_taizi_xuanzhong", 260, 110, pedestal, YELLOW},
    {"UIImages/*taizi*", 260, 110, pedestal, {150, 70, 52}},
    {"UIImages/*guang_bg*", 140, 140, ray},
    {"UIImages/*jikuang_bg", 160, 160, ray},

    // Stamps
    {"UIImages/jingji_tubiao_vs", 110, 70, stamp, {250, 180, 60}, "VS"},
    {"UIImages/common_tubiao_yilingqu", 116, 50, stamp, {232, 72, 52}, "已领取"},
    {"UIImages/common_tubiao_yiyaoqing", 116, 50, stamp, {232, 72, 52}, "已邀请"},
    {"UIImages/common_word_yitiaozhan", 116, 50, stamp, {232, 72, 52}, "已挑战"},
    {"UIImages/common_word_yilingwan", 116, 50, stamp, {232, 72, 52}, "已领完"},
    {"UIImages/common_tubiao_weidacheng", 116, 50, stamp, {168, 178, 192}, "未达成"},
    {"UIImages/common_tubiao_yitiaozhan", 116, 50, stamp, {232, 72, 52}, "已挑战"},
    {"UIImages/word_richang_yiwancheng", 116, 50, stamp, {96, 204, 110}, "已完成"},
    {"UIImages/word_richang_yijieshu", 116, 50, stamp, {168, 178, 192}, "已结束"},
    {"UIImages/common_tubiao_dengjibuzu", 130, 46, stamp, {232, 72, 52}, "等级不足"},
    {"UIImages/ditu_tubiao_yijisha", 90, 40, stamp, {168, 178, 192}, "已击杀"},
    {"UIImages/word_jiehun_weijihuo", 116, 50, stamp, {168, 178, 192}, "未激活"},
    {"UIImages/common_tubiao_yizhuangbei", 74, 30, plaque, RED, "已装备"},
    {"UIImages/common_tubiao_yiyoushuxing", 60, 28, plaque, RED, "已有"},

    // Pictures of words
    {"UIImages/common_word_shuangbeichanchu", 104, 82, stamp, {240, 150, 50}, "双倍产出"},
    {"UIImages/common_word_weijiacheng", 90, 32, plaque, GREY, "未加成"},
    {"UIImages/word_feng_bg", 80, 94, medallion, GREY},
    {"UIImages/word_feng*", 80, 94, badge, GREY},
    {"UIImages/fuwen_fenjie_bg", 300, 300, emblem, AZURE, "formation"},
    {"UIImages/fuwen_word_chenggonglv1", 200, 44, plaque, {60, 130, 70}, "成功率100%"},
    {"UIImages/fuwen_word_chenggonglv*", 200, 44, plaque, GREY, "成功率0%"},
    {"UIImages/word_jiesuan_shengli", 220, 100, plaque, RED, "胜利"},
    {"UIImages/word_jiesuan_shibai", 220, 100, plaque, GREY, "失败"},
    {"UIImages/word_gxhd", 220, 50, plaque, RED, "恭喜获得"},
    {"UIImages/word_shenshoujuexing", 260, 70, plaque, PURPLE, "神兽觉醒"},
    {"UIImages/word_peishi_shengjiechenggong", 240, 60, plaque, RED, "升阶成功"},
    {"UIImages/word_peishi_qianghuamubiao", 160, 40, plaque, BLUE, "强化目标"},
    {"UIImages/word_qianghua__shengjie", 160, 44, plaque, RED, "已满阶"},
    {"UIImages/zuoqi_word_huanhuazhong", 287, 45, plaque, CYAN, "幻化中"},
    {"UIImages/zudui_word_exp", 30, 30, icon},
    {"UIImages/word_xianshihuo_denglu", 280, 70, plaque, RED, "登录有礼"},
    {"UIImages/word_xianshihuo_xiaofei", 280, 70, plaque, RED, "消费排行"},
    {"UIImages/word_xianshihuo_leiji", 280, 70, plaque, RED, "累计充值"},
    {"UIImages/word_xianshihuo_jingyan", 280, 70, plaque, RED, "双倍经验"},
    {"UIImages/word_xianshihuo_jieri", 280, 70, plaque, RED, "节日兑换"},
    {"UIImages/word_xianshihuo_jieriboss", 280, 70, plaque, RED, "节日首领"},
    {"UIImages/word_xianshihuo_fubentongguan", 562, 176, plaque, RED, "副本通关 双倍奖励"},
    {"UIImages/word_xianshihuo_jingyanfanbei", 548, 176, plaque, RED, "击败妖怪 经验翻倍"},
    {"UIImages/word_xianshihuo_gongcaidengmi", 548, 176, plaque, RED, "元宵佳节 共猜灯谜"},
    {"UIImages/word_xinchun_yungoudajiang", 548, 176, plaque, RED, "每份有礼 更有大奖"},
    {"UIImages/word_xianshihuo_shenxianjuanlv", 280, 70, plaque, RED, "神仙眷侣"},
    {"UIImages/word_xianshihuo_fuben", 280, 70, plaque, RED, "双倍副本"},
    {"UIImages/word_xianshihuo_diaoluo", 280, 70, plaque, RED, "额外掉落"},
    {"UIImages/word_xianshihuo_caidengmi", 280, 70, plaque, RED, "猜灯谜"},
    {"UIImages/word_xianshihuo_yiren", 280, 70, plaque, RED, "充值有礼"},
    {"UIImages/word_xianshihuo_zhaohuanboss", 512, 139, plaque, RED, "召唤首领 人人有奖"},
    {"UIImages/word_xianshihuo_zhaohuan", 280, 70, plaque, RED, "召唤首领"},
    {"UIImages/word_xianshihuo_xunbaofanli", 270, 147, plaque, RED, "寻宝返利"},
    {"UIImages/word_xianshihuo_jishaboss", 548, 186, plaque, RED, "击杀首领 额外掉落"},
    {"UIImages/word_xianshihuo_bossshousha", 270, 147, plaque, RED, "首领首杀"},
    {"UIImages/word_xianshihuo_jiazhi", 646, 158, plaque, RED, "超值好礼 限时放送"},
    {"UIImages/word_xianshihuo_leijixiaofei", 280, 70, plaque, RED, "累计消费"},
    {"UIImages/word_xianshihuo_chongzhipaihang", 280, 70, plaque, RED, "充值排行"},
    {"UIImages/word_xianshihuo_danbi", 280, 70, plaque, RED, "单笔充值"},
    {"UIImages/word_xianshihuo_shenshu", 280, 70, plaque, RED, "许愿神树"},
    {"UIImages/word_xianshihuo_baozang", 280, 70, plaque, RED, "幸运宝藏"},
    {"UIImages/word_xianshihuo_kuanghuan", 280, 70, plaque, RED, "全民狂欢"},
    {"UIImages/word_xianshihuo_qianggou", 280, 70, plaque, RED, "限量抢购"},
    {"UIImages/word_xianshihuo_tehui", 280, 70, plaque, RED, "超值特惠"},
    {"UIImages/word_xianshihuo_chongzhi", 346, 54, plaque, RED, "充值即可领取"},
    {"UIImages/word_xinchun_yungou", 280, 70, plaque, RED, "幸运云购"},
    {"UIImages/word_xinchun_tianjiang", 280, 70, plaque, RED, "天降红包"},
    {"UIImages/word_xinchun_xingyun", 240, 60, plaque, RED, "幸运大奖"},
    {"UIImages/word_shance_tianjianghongbao", 280, 70, plaque, RED, "天降红包"},
    {"UIImages/word_shance_lianxudenglu", 240, 60, plaque, RED, "连续登录"},
    {"UIImages/word_shance_feicuilingyi", 200, 50, plaque, CYAN, "翡翠灵翼"},
    {"UIImages/word_shance_xiaofeifanli1", 280, 70, plaque, RED, "高达三倍"},
    {"UIImages/word_shance_xiaofeifanli", 280, 70, plaque, RED, "消费返利"},
    {"UIImages/word_shance_xiaofeiyuanbao", 280, 70, plaque, RED, "消费元宝 领取红包"},
    {"UIImages/word_shuangdan_jieshu", 200, 50, plaque, RED, "距离结束"},
    {"UIImages/word_kaifu_wangzhezhengba", 280, 70, plaque, RED, "王者争霸"},
    {"UIImages/word_kaifu_zhanli", 120, 44, plaque, RED, "战力"},
    {"UIImages/word_kaifu_xianshigoumai", 280, 70, plaque, RED, "限时购买"},
    {"UIImages/word_kaifu_xianshi", 280, 70, plaque, RED, "限时抢购"},
    {"UIImages/word_kaifu_xiansh1", 280, 70, plaque, RED, "限时抢购"},
    {"UIImages/word_kaifu_huangjinboss", 280, 70, plaque, RED, "黄金首领"},
    {"UIImages/word_kaifu_zhaohuanboss", 507, 111, plaque, RED, "召唤首领 赢取大奖"},
    {"UIImages/word_kaifu_wanchengsandang", 280, 60, plaque, RED, "完成三档"},
    {"UIImages/word_kaifu_shunjianfanbei*", 280, 60, plaque, RED, "瞬间翻倍"},
    {"UIImages/word_kaifu_meirichongzhi", 280, 70, plaque, RED, "每日充值"},
    {"UIImages/word_kaifu_meidangtian", 260, 60, plaque, RED, "每档有礼"},
    {"UIImages/word_kaifu_leichonghaoli", 240, 54, plaque, RED, "累充豪礼"},
    {"UIImages/word_kaifu_jipinlibao", 240, 60, plaque, RED, "极品礼包"},
    {"UIImages/word_kaifu_shizhuang", 260, 60, plaque, RED, "绝版时装"},
    {"UIImages/word_kaifu_chongwushengjie", 280, 70, plaque, RED, "宠物升阶"},
    {"UIImages/word_kaifu_kaizonglipai", 280, 70, plaque, RED, "开宗立派"},
    {"UIImages/word_kaifu_jizi", 280, 70, plaque, RED, "集字有礼"},
    {"UIImages/word_kaifu_bei", 40, 40, plaque, RED, "倍"},
    {"UIImages/word_shouchong_biaoti", 420, 84, plaque, RED, "首充豪礼"},
    {"UIImages/word_shouchong_zhushou", 50, 170, banner, {150, 40, 34}},
    {"UIImages/word_shouchong_fushou", 50, 170, banner, {150, 40, 34}},
    {"UIImages/word_shouchong_songhongse", 220, 54, plaque, RED, "送极品神装"},
    {"UIImages/word_shouchong_chongzhi", 220, 54, plaque, RED, "充值任意数额"},
    {"UIImages/word_meirileichong", 240, 54, plaque, RED, "每日累充"},
    {"UIImages/word_meirishouchong*", 280, 60, plaque, RED, "每日首充"},
    {"UIImages/word_zadan_jindanyouxi", 240, 54, plaque, RED, "金蛋游戏"},
    {"UIImages/word_zadan_gailvhuode", 200, 44, plaque, RED, "概率获得"},
    {"UIImages/word_jiehun_xinhunhaoli", 240, 54, plaque, PINK, "新婚豪礼"},
    {"UIImages/word_jiehun_xijieliangyuan", 260, 54, plaque, PINK, "喜结良缘"},
    {"UIImages/word_jiehun_xi", 110, 110, plaque, RED, "囍"},
    {"UIImages/word_jiehun_songhua", 200, 54, plaque, PINK, "送花"},
    {"UIImages/word_jiehun_dayinghuode", 240, 50, plaque, PINK, "答应即可获得"},
    {"UIImages/word_dianfeng_wodezhandui", 160, 40, plaque, BLUE, "我的战队"},
    {"UIImages/word_dianfeng_wodejingji", 160, 40, plaque, BLUE, "我的竞技"},
    {"UIImages/word_chongwu_manjiepingfen", 140, 36, plaque, BLUE, "满阶评分"},
    {"UIImages/word_chongwu_dangqianpingfen", 140, 36, plaque, BLUE, "当前评分"},
    {"UIImages/word_bangpai_shenji", 90, 40, plaque, RED, "神级"},
    {"UIImages/word_bangpai_xianji", 90, 40, plaque, YELLOW, "仙级"},
    {"UIImages/word_bangpai_tianji", 90, 40, plaque, PURPLE, "天级"},
    {"UIImages/word_bangpai_diji", 90, 40, plaque, BLUE, "地级"},
    {"UIImages/word_fuli_weixinjiahaoyou", 280, 60, plaque, GREEN, "微信加好友"},
    {"UIImages/word_fuben_saodangchenggong", 240, 54, plaque, RED, "扫荡成功"},
    {"UIImages/word_yunghou_meicigoumai", 240, 44, plaque, RED, "每次购买可得"},
    {"UIImages/word_wangzheshendian_wangzhelianmeng", 200, 44, plaque, RED, "王者联盟"},
    {"UIImages/word_wangzheshendian_mengzhu", 120, 44, plaque, RED, "盟主"},
    {"UIImages/word_longmai_jie", 40, 40, plaque, RED, "阶"},
    {"UIImages/word_longming_1", 54, 200, banner, {40, 96, 140}, "苍龙"},
    {"UIImages/word_longming_2", 54, 200, banner, {150, 40, 34}, "赤龙"},
    {"UIImages/word_longming_3", 54, 200, banner, {150, 110, 30}, "金龙"},
    {"UIImages/word_longming_*", 54, 200, banner, {70, 80, 96}, "龙脉"},
    {"UIImages/word_juese_zhan", 40, 40, icon, RED, "fist"},
    {"UIImages/duti_tit_keqingru", 110, 40, plaque, GREEN, "可进入"},
    {"UIImages/ditu_word_zhongli", 100, 40, plaque, GREEN, "中立地图"},
    {"UIImages/ditu_word_pk", 100, 40, plaque, RED, "自由PK"},
    {"UIImages/yindao_zuoqi_tag_tishiwenzi", 200, 50, plaque, RED, "豪礼相送"},
    {"UIImages/*forging_word*", 90, 36, plaque, BLUE, "高级"},
    {"UIImages/main_juese_zhan*", 90, 44, plaque, {190, 90, 30}, "战力"},
    {"UIImages/zhiyeming_youxia", 130, 48, plaque, GREY, "游侠"},
    {"UIImages/zhiyeming_jianxia", 130, 48, plaque, BLUE, "剑侠"},
    {"UIImages/zhiyeming_jianzong", 130, 48, plaque, PURPLE, "剑宗"},
    {"UIImages/zhiyeming_jianxian", 130, 48, plaque, {200, 120, 30}, "剑仙"},
    {"UIImages/zhiyeming_jiansheng", 130, 48, plaque, RED, "剑圣"},
    {"UIImages/zhiyeming_linglong", 130, 48, plaque, GREY, "玲珑"},
    {"UIImages/zhiyeming_guigu", 130, 48, plaque, BLUE, "鬼谷"},
    {"UIImages/zhiyeming_lingxi", 130, 48, plaque, PURPLE, "灵犀"},
    {"UIImages/zhiyeming_tianji", 130, 48, plaque, {200, 120, 30}, "天机"},
    {"UIImages/zhiyeming_xuannv", 130, 48, plaque, RED, "玄女"},
    {"UIImages/word_zhuanzhi_yizhuanzhi", 150, 60, stamp, {232, 72, 52}, "已转职"},
    {"UIImages/word_zhuanzhi_chenggong", 340, 84, plaque, RED, "转职成功"},
    {"UIImages/*word_*", 220, 54, plaque, RED},

    // Places
    {"UIImages/ditu_shijie_bg", 2400, 1720, worldChart},
    {"UIImages/ditu_under", 954, 478, chart},
    {"UIImages/ditu_changancheng", 562, 428, island, NONE, "hall"},
    {"UIImages/ditu_aolaicun", 668, 310, island, NONE, "house"},
    {"UIImages/ditu_baihuling", 619, 376, island, NONE, "deadtree"},
    {"UIImages/ditu_wuzhuangguan", 385, 229, island, NONE, "tower"},
    {"UIImages/ditu_gaolaozhuang", 406, 349, island, NONE, "house"},
    {"UIImages/ditu_wuxingshan", 476, 393, island, NONE, "mountain"},
    {"UIImages/ditu_longgong", 444, 333, island, NONE, "gate"},
    {"UIImages/ditu_huaguoshan", 480, 360, island, NONE, "peach"},
    {"UIImages/ditu_guzhanchang", 463, 329, island, NONE, "flag"},
    {"UIImages/ditu_leiyinsi", 462, 402, island, NONE, "tower"},
    {"UIImages/ditu_difu", 460, 418, island, NONE, "skull"},
    {"UIImages/duti_shijie_1", 230, 170, island, NONE, "tower"},
    {"UIImages/duti_shijie_2", 230, 170, island, NONE, "hall"},
    {"UIImages/duti_shijie_3", 230, 170, island, NONE, "mountain"},
    {"UIImages/duti_shijie_4", 230, 170, island, NONE, "peach"},
    {"UIImages/duti_shijie_5", 230, 170, island, NONE, "gate"},
    {"UIImages/duti_shijie_6", 230, 170, island, NONE, "house"},
    {"UIImages/duti_shijie_7", 230, 170, island, NONE, "flag"},
    {"UIImages/duti_shijie_8", 230, 170, island, NONE, "deadtree"},
    {"UIImages/ditu_zhongli1", 787, 348, island},
    {"UIImages/ditu_zhongli*", 470, 360, island},
    {"UIImages/ditu_jinshu_tiao", 200, 45, title, {112, 34, 30}},
    {"UIImages/ditu_jinse_bg", 60, 50, framed},
    {"UIImages/ditu_icon_juese", 40, 52, sign, GOLD, "up"},
    {"UIImages/ditu_icon*", 36, 40, icon},
    {"UIImages/ditu_tubiao*", 44, 44, icon},
    {"UIImages/ditu_*", 463, 370, island},
    {"UIImages/peishi_jianyin*", 80, 80, faint},
    {"UIImages/role_equipment*", 80, 80, faint},
    {"UIImages/jiehun_jianying*", 300, 420, darkGirl},
    {"UIImages/chuangjianjuese_icon_nan", 90, 90, boyHead},
    {"UIImages/*btn_touxiang", 90, 90, boyHead},
    {"UIImages/*_nan", 44, 44, emblem, BLUE, "person"},
    {"UIImages/*_nv", 44, 44, emblem, PINK, "person"},
    {"UIImages/profession*", 420, 560, careerBody},
    {"UIImages/dabao_boss_yanwang", 300, 380, person, {}, "10522"},
    {"UIImages/dabao_boss_jinchi", 300, 380, monsterBody, {}, "35033"},
    {"UIImages/boss_under_a", 336, 100, colouredView, BLUE},
    {"UIImages/boss_under_b", 336, 100, colouredView, PURPLE},
    {"UIImages/boss_under_c", 336, 100, colouredView, RED},
    {"UIImages/fuben_shilian*", 278, 420, lair},
    {"UIImages/jingji_beijing", 1300, 1260, largeView},
    {"UIImages/jingji_yueliang", 200, 200, nothing},  // that view has a moon
    {"UIImages/longmai_bg*", 700, 480, view},
    {"UIImages/shuangdan_bg", 682, 130, parchment},
    {"UIImages/shuangdan_xiangshikuang_bg", 680, 298, view},
    {"UIImages/qitian_bg_hongse", 760, 480, colouredView, RED},
    {"UIImages/jiehun_bg*", 900, 520, colouredView, PINK},
    {"UIImages/chibang_bg", 648, 570, view},
    {"UIImages/chibang_jinengkuang", 160, 125, framed},
    {"UIImages/common_bg_*", 950, 432, view},
    {"UIImages/*jingjichang_bg", 960, 484, view},
    {"UIImages/jingji_duijue_bg2", 1132, 512, view},
    {"UIImages/wangzhemobai_bg", 800, 450, view},
    {"UIImages/kaifu_huodong_bg", 300, 420, poster},
    {"UIImages/kaifu_zhuanpan*", 510, 510, wheel},
    {"UIImages/kaifu_btn_choujiang", 140, 140, medallion, RED},
    {"UIImages/fuben_shuoming_bg", 230, 230, poster},
    {"UIImages/fuben_shuoming_bg2", 230, 230, emblem, ORANGE, "chest"},
    {"UIImages/fuben_shuoming_bg*", 230, 230, lair},
    {"UIImages/bangpai_shuoming_bg", 230, 230, emblem, YELLOW, "book"},
    {"UIImages/bangpai_shuoming_bg2", 230, 230, emblem, GREEN, "flag"},
    {"UIImages/bangpai_kuafushuoming_bg", 230, 230, emblem, CYAN, "crystal"},
    {"UIImages/bangpai_kuafushuoming_bg3", 230, 230, emblem, BLUE, "shield"},
    {"UIImages/bangpai_*shuoming_bg3", 230, 230, emblem, RED, "swords"},
    {"UIImages/bangpai_kuafushuoming_bg2", 230, 230, emblem, RED, "swords"},
    {"UIImages/bangpai_*shuoming_bg4", 230, 230, emblem, ORANGE, "trophy"},
    {"UIImages/*shuoming_bg*", 120, 120, parchment},
    {"UIImages/fuwenbaota_bg_dibu", 508, 172, towerFloor},
    {"UIImages/fuwenbaota_bg_dingbu", 346, 172, towerFloor},
    {"UIImages/fuwenbaota_bg_*", 338, 115, towerFloor},

    // What remains of the interface, by the word for its kind
    {"UIImages/main_pk_heping", 73, 28, button, GREEN},
    {"UIImages/main_pk_bangpai", 73, 28, button, BLUE},
    {"UIImages/main_pk_*", 73, 28, button, RED},
    {"UIImages/main_btn*", 76, 76, emblem},
    {"UIImages/main_tubiao*", 70, 70, emblem},
    {"UIImages/main_zhandou_btn*", 86, 86, emblem},
    {"UIImages/main_bth*", 60, 60, emblem},
    {"UIImages/mian_bth_vip", 54, 52, medallion, RED},
    {"UIImages/common_btn_tubao*", 58, 96, framed},
    {"UIImages/common_btn_jiayou", 76, 76, emblem},
    {"UIImages/danhun_btn*", 118, 68, button, RED},
    {"UIImages/xunbao_btn_kai", 84, 40, button, GREEN},
    {"UIImages/xunbao_btn_guan", 84, 40, button, GREY},
    {"UIImages/default_button*", 140, 60, button, GREY},
    {"UIImages/common_btn_hongcheng*", 182, 74, button},
    {"UIImages/*btn_xiugai", 44, 44, emblem, CYAN, "brush"},
    {"UIImages/common_btn_bg", 60, 44, shade},
    {"UIImages/*btn_rili*", 76, 76, emblem},
    {"UIImages/*btn*", 140, 60, button, JADE},
    {"UIImages/*button*", 140, 60, button, JADE},
    {"UIImages/*hongbao_bg", 120, 100, framed, RED},
    {"UIImages/*hongbao*", 150, 190, icon},
    {"UIImages/*jindan*", 170, 200, icon},
    {"UIImages/*_kuang*", 80, 80, slot},
    {"UIImages/*kuang", 96, 96, framed},
    {"UIImages/bangpai_tit_huang", 218, 46, title, {130, 96, 24}},
    {"UIImages/bangpai_tit_zi", 218, 46, title, {84, 44, 128}},
    {"UIImages/bangpai_tit_lan", 218, 46, title, {36, 76, 140}},
    {"UIImages/*_tit_*", 218, 46, title, {112, 34, 30}},
    {"UIImages/*title*", 240, 50, title, {112, 34, 30}},
    {"UIImages/*biaoti*", 240, 50, title, {112, 34, 30}},
    {"UIImages/*_mubiao", 44, 44, icon},
    {"UIImages/vip_tubiao_3", 96, 84, icon, GOLD, "ingot"},
    {"UIImages/vip_tubiao*", 56, 44, badge},
    {"UIImages/*tubiao_xinhao", 34, 30, icon, GREEN},
    {"UIImages/*wifi*", 34, 30, icon},
    {"UIImages/*meixinhao", 34, 30, icon, GREY},
    {"UIImages/*duanwei*", 90, 84, badge, {}, "1"},  // the first dan has no number
    {"UIImages/dianfeng_biaozhi*", 90, 84, badge},
    {"UIImages/bangpai_tubiao_hong", 30, 30, dot, RED},
    {"UIImages/bangpai_tubiao_huang", 30, 30, dot, YELLOW},
    {"UIImages/bangpai_tubiao_zi", 30, 30, dot, PURPLE},
    {"UIImages/bangpai_tubiao_lan", 30, 30, dot, BLUE},
    {"UIImages/bangpai_tubiao_*", 60, 60, emblem, BLUE, "hall"},
    {"UIImages/common_icon_wo", 40, 40, icon, YELLOW, "person"},
    {"UIImages/common_icon_ziyuanbai", 40, 40, icon, WHITE, "crystal"},
    {"UIImages/common_icon_ziyuanhong", 40, 40, icon, RED, "crystal"},
    {"UIImages/common_icon_ziyuanlan", 40, 40, icon, BLUE, "crystal"},
    {"UIImages/common_icon_lianshengjiangli", 64, 64, icon, YELLOW, "trophy"},
    {"UIImages/common_icon_lianshengzhongjie", 64, 64, icon, RED, "swords"},
    {"UIImages/dianfeng_renwu_weizhi", 110, 170, icon, GREY, "person"},
    {"UIImages/jiehun_tubiao_hua", 60, 60, icon, PINK, "rose"},
    {"UIImages/*aixin*", 150, 140, icon, RED, "heart"},
    {"UIImages/common_tubiao_zihong", 26, 26, dot},
    {"UIImages/common_icon_jingpo", 40, 40, icon, PINK, "soulfire"},
    {"UIImages/PeiShi_TaiXuYuanQi", 40, 40, icon, PURPLE, "lightorb"},
    {"UIImages/common_icon_bossguishu", 84, 84, icon},
    {"UIImages/common_icon_jinyong*", 26, 26, round, RED, "minus"},
    {"UIImages/common_icon_xiaoxing*", 18, 18, icon, YELLOW, "star"},
    {"UIImages/zuoqi_tubiao_xing", 24, 24, icon, YELLOW, "star"},
    {"UIImages/huoyan_tubiao_lanxing", 44, 44, icon, BLUE, "emptystar"},
    {"UIImages/huoyan_tubiao_jinxing", 44, 44, icon, YELLOW, "star"},
    {"UIImages/common_icon*", 40, 40, icon},
    {"UIImages/common_tubiao*", 44, 44, icon},
    {"UIImages/*_icon*", 48, 48, icon},
    {"UIImages/*_tubiao*", 60, 60, icon},
    {"UIImages/chongzhi_yuanbao*", 150, 110, pile, YELLOW, "ingot"},
    {"UIImages/*yuanbao", 40, 40, icon},
    {"UIImages/common_tongbi", 40, 40, icon},
    {"UIImages/fuwen_*", 40, 40, icon},
    {"UIImages/common_*_hua", 120, 120, icon},
    {"UIImages/common_yanhua", 88, 88, icon},
    {"UIImages/*choujidan", 120, 140, icon},
    {"UIImages/qitian_zhanshi5", 200, 200, icon, YELLOW, "jar"},
    {"UIImages/qitian_zhanshi7", 300, 300, icon, YELLOW, "sword"},
    {"UIImages/qitian_zhanshi3", 300, 300, icon, YELLOW, "seal"},
    {"UIImages/qitian_zhanshi*", 300, 300, icon, YELLOW, "saber"},
    {"UIImages/huodong_shenshu_1", 230, 230, icon, GREEN, "herb"},
    {"UIImages/huodong_shenshu_2", 230, 230, icon, GREEN, "bush"},
    {"UIImages/huodong_shenshu_3", 230, 230, icon, GREEN, "pine"},
    {"UIImages/huodong_baoxiang*", 80, 80, icon, YELLOW, "chest"},
    {"UIImages/shouchong_denglong", 70, 90, icon, RED, "lantern"},
    {"UIImages/*yueliang", 200, 200, icon},
    {"UIImages/*diban*", 96, 96, panel},
    {"UIImages/*_di", 96, 60, panel},
    {"UIImages/*beijing*", 960, 540, view},
    {"UIImages/*_bg*", 96, 96, panel},
    {"UIImages/*_xuanzhong*", 96, 96, choice},
    {"UIImages/*line*", 240, 16, flourish},
    {"UIImages/default_image", 80, 80, slot},
    {"UIImages/11", 50, 50, careerMark},  // the marks of the careers 1 and 2
    {"UIImages/21", 50, 50, careerMark},
    {"UIImages/*", 80, 80, icon},
};

// Reads the first run of digits and ignores later ones: "item_12_3" gives 12, "007" gives 7. A
// name without digits, or an empty one, gives `otherwise`, which lets callers chain it: the name
// first, then another source, then the hash.
uint32_t numberIn(std::string_view name, uint32_t otherwise) {
    size_t first = name.find_first_of("0123456789");
    if (first == name.npos) return otherwise;
    // Unsigned on purpose: a run too long for 32 bits wraps round instead of being undefined, so
    // 4294967297 reads as 1. Callers that need a small number have to limit it themselves.
    uint32_t value = 0;
    // Stops at the first byte that is no digit. For "35" the value goes from 0 to 3 and then to 3
    // * 10 + 5.
    for (; first < name.size() && name[first] >= '0' && name[first] <= '9'; ++first) value = value * 10 + uint32_t(name[first] - '0');
    return value;
}

// --- The world: what lies under map/ and liveThing/ tells more in its name than a rule can hold.

struct Pixels {
    // Whole pixels, as the painters take them; standInSize turns them into floats only at its very
    // end.
    int w, h;
};
struct MapSize {
    // Compared as a whole with the last part of the path, without stars and without cutting
    // digits, so "pansidong" would not find "pansidong1".
    std::string_view name;
    // Only their proportion counts here, since the chart is scaled to a fixed frame. Both must be
    // above 0, because the scale is found by dividing by them.
    int w, h;
};
// The maps whose charts need their true proportions. A map that isn't listed gets a square chart,
// so a new one needs a line here unless it is square.
constexpr MapSize MAPS[] = {
    {"changancheng", 9500, 6702},
    {"liushahuangmo", 6500, 5000},
    {"shouhu", 4200, 2800},
    {"daleiyinsi", 3200, 2500},
    {"pansidong1", 3400, 2400},
    {"zhuanzhifuben", 2450, 2100},
    {"jingshu6", 2400, 2000},
    {"aolaicunfuben2", 2000, 1296},
    {"xuanbing", 3345, 2005},
    {"kuafubangzhan", 7000, 6000},
    {"kuafuwangzhemobai", 2560, 1440},
    {"shanggu", 7200, 6300},
    {"shenshoudao", 7500, 5500},
};

// Three sorts of map pictures that differ in how their size is found and in who paints them. Code
// that switches on them treats Tile as what is left, so a new sort has to be added to both
// sizeOfMapPart and paintMapPart.
enum class MapPart { Title, Chart, Tile };
// Looks for a folder's name anywhere in the path. Title is asked first and would win if both
// folders occurred; whatever has neither counts as a tile, so a stray path under map/ still gets a
// picture.
MapPart mapPartOf(std::string_view path) {
    return path.find("mtext/") != path.npos ? MapPart::Title : path.find("smdata/") != path.npos ? MapPart::Chart : MapPart::Tile;
}

// The one source of sizes for map pictures. paintMapPart and standInSize both call it, which keeps
// the painted size and the reported one equal. `name` has to be the last part of `path` without
// its ending, as Asked provides it.
Pixels sizeOfMapPart(std::string_view path, std::string_view name) {
    const MapPart part = mapPartOf(path);
    if (part == MapPart::Title) return {108, 42};
    // Also the step from tile to tile: paintMapPart multiplies column and row by it to find a
    // tile's place on the map.
    if (part == MapPart::Tile) return {256, 256};
    // The proportions of an unlisted map: the scale becomes the smaller of 900 and 640, which
    // makes a chart of 640 by 640.
    float w = 1, h = 1;
    // Runs through the whole table without stopping, so if a name stood in it twice, the later
    // line would count.
    for (const MapSize& map : MAPS)
        if (map.name == name) w = float(map.w), h = float(map.h);
    // The smaller of the two ratios, so that both sides fit into 900 by 640 with the proportions
    // kept. For 9500 by 6702 the ratios are about 0.0947 and 0.0955; the first is taken, and the
    // chart is about 900 wide and 634 high. For 7200 by 6300 the height decides, and it is about
    // 731 by 640.
    const float scale = std::min(900 / w, 640 / h);
    // The cast drops the fraction, so a side can come out a pixel short of the frame but not
    // beyond it. A very long and narrow map could shrink to a side of 0; those in the table stay
    // far from that.
    return {int(w * scale), int(h * scale)};
}

// Paints one of the three sorts after asking sizeOfMapPart for its measures. The title's painter
// already returns a StandIn, while chart and ground are wrapped here with an empty second member.
StandIn paintMapPart(std::string_view path, std::string_view name) {
    const MapPart part = mapPartOf(path);
    const auto [w, h] = sizeOfMapPart(path, name);
    if (part == MapPart::Title) return paintTitle(w, h, {126, 36, 32});
    // Hashes the name alone, not the path, so a map's chart doesn't change when it is asked for
    // under another folder.
    if (part == MapPart::Chart) return {paintChart(w, h, hashOf(name)), {}};
    // A tile: "<map>/<column>_<row>".
    size_t mark = name.rfind('_');
    // "3_7" gives column 3 and row 7; without an underscore the row is 0, and so is a number that
    // is missing. The remainder by 512 comes before the cast to int and keeps the places small: at
    // most 511 * 256 = 130816, far from overflowing. Beyond that the places repeat, as column 512
    // counts as 0 again.
    int column = int(numberIn(name, 0) % 512), row = mark == name.npos ? 0 : int(numberIn(name.substr(mark + 1), 0) % 512);
    // Passes the tile's corner in pixels of the whole map, so "3_7" starts at 768, 1792 and its
    // right neighbour at 1024, just where it ends. The folder in front of the name goes along as
    // what all tiles of one map share; cutting it off by length works because `name` is the tail
    // of `path`.
    return {paintGround(w, h, column * w, row * h, {path.substr(0, path.size() - name.size()), {}}), {}};
}

// A picture's path without its ending, the name at its end, and the rule for it, if there is one.
struct Asked {
    // Views into the caller's text, not copies, so an Asked must not outlive the string it was
    // made from. `name` is always the tail of `path`.
    std::string_view path, name;
    // Points into RULES, which lasts as long as the program. Null when no rule fits and also for
    // map pictures, so it has to be tested before use.
    const Rule* rule = nullptr;
    // To be asked before `rule`: a map picture has no rule either and would otherwise be taken for
    // an unknown one.
    bool isOfMap = false;

    // Looks at 400 bytes at most, which bounds the work of matching; longer paths that begin alike
    // are treated as the same picture. Slashes and "./" in front are then removed a character at a
    // time, however many there are, so "/./icon/item/5.png" and "icon/item/5.png" end up with the
    // same rule, hash and picture.
    explicit Asked(std::string_view full) : path(full.substr(0, 400)) {
        while (path.starts_with('/') || path.starts_with("./")) path.remove_prefix(1);
        // Cuts at the last dot only when no slash comes after it. "icon/item/5.png" becomes
        // "icon/item/5", while the dot in "v1.2/logo" belongs to a folder and stays. Has to happen
        // before the name is taken, so that patterns ending in a word, such as "*close", can fit.
        if (size_t dot = path.rfind('.'); dot != path.npos && path.find('/', dot) == path.npos) path = path.substr(0, dot);
        const size_t slash = path.rfind('/');
        // A path without a slash is its own name; one that ends in a slash has an empty name,
        // which colourOf and numberIn can deal with.
        name = slash == path.npos ? path : path.substr(slash + 1);
        isOfMap = path.starts_with("map/");
        // The maps' paths are read by mapPartOf and its callers, so the search through the rules
        // is spared and `rule` stays null.
        if (isOfMap) return;
        // A copy, because a folder may be put in front of it. It serves the matching only; `path`,
        // and with it the hash, stays as it was asked for.
        std::string whole(path);
        // A bare name counts as a picture of the interface: "main_rocker" is looked up as
        // "UIImages/main_rocker". Names starting with "expAnim" are left alone, since their rule
        // is written without a folder and the general rules for UIImages would catch them
        // otherwise.
        if (slash == path.npos && !path.starts_with("expAnim")) whole = "UIImages/" + whole;
        const auto found = std::ranges::find_if(RULES, [&](const Rule& r) { return matches(whole, r.pattern); });
        // For a plain array the iterator is a pointer to the element, so it can be kept as it is.
        // Paths in folders that no pattern covers leave `rule` null and fall to the defaults of
        // the two functions below.
        if (found != std::end(RULES)) rule = found;
    }
};

}  // namespace

// Gathers all that a painter needs to know into a Job, so painters don't look at paths or rules
// themselves. The same path gives the same Job each time; no chance or clock is involved.
StandIn paintStandIn(std::string_view full) {
    const Asked asked(full);
    const auto& [path, name, rule, isOfMap] = asked;
    // Has to come before the test of `rule`, which is null for map pictures too and would turn
    // each of them into a plain icon.
    if (isOfMap) return paintMapPart(path, name);
    // Taken over the whole path, so pictures of the same name in different folders can differ. The
    // ending is gone by now: a .png and a .jpg of one name share the hash.
    const uint32_t hash = hashOf(path);
    // A picture no rule knows is still painted, as an icon without a given colour or motif. The 80
    // by 80 has to agree with the last case in standInSize.
    if (!rule) return icon({name, 80, 80, {0, 0, 0, 0}, {}, false, hash, numberIn(name, hash)});
    // Read from the name alone, not the folder. "down" and "yixuanze" count anywhere in it,
    // "_liang" only at its end. So "common_btn_lantiaoda_bg_down" is pressed, but
    // "common_list_bar_liang" is not, because the exception takes it out again.
    const bool pressed = matches(name, "*down*") || matches(name, "*yixuanze*") ||
        (matches(name, "*_liang") && !matches(name, "*_bar_liang"));  // of a list's stripes the lighter one
    const Color color = rule->color.a && rule->pattern.find('*') == rule->pattern.npos ? rule->color : colourOf(name, rule->color);
    // The number comes from the digits in the name, failing that from those in `what`, and failing
    // that it is the hash, which is arbitrary but stays the same for a path. With the rule for
    // "*duanwei*" a name without digits thus gets 1, and one with a 4 gets 4. The values follow
    // the order of Job's members, so a change there has to be made here too.
    return rule->paint({name, rule->w, rule->h, color, rule->what, pressed, hash, numberIn(name, numberIn(rule->what, hash))});
}

// Answers without painting anything, for callers that need the measures first. It reads the path
// just as paintStandIn does, with the same cutting and the same rules.
Size standInSize(std::string_view full) {
    const Asked asked(full);
    // The same three cases in the same order as in paintStandIn: map, rule, unknown. A change to
    // one of them, such as the default of 80 by 80, has to be made in both places.
    const auto [w, h] = asked.isOfMap ? sizeOfMapPart(asked.path, asked.name)
        : asked.rule                  ? Pixels{asked.rule->w, asked.rule->h}
                                      : Pixels{80, 80};
    // The measures are far below the limit up to which a float holds whole numbers exactly, so
    // nothing is lost in the cast.
    return {static_cast<float>(w), static_cast<float>(h)};
}
