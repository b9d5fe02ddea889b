// Signing in, creating a role, entering the game.
#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "practice/Practice.h"

namespace {

// Names are words: Chinese characters, letters and digits.
bool isFit(char32_t c) {
    // The test is on whole code points. Letters and digits are the ASCII ones, so accented letters
    // fail just like spaces and punctuation.
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= 0x3400 && c <= 0x9fff) || (c >= 0x20000 && c <= 0x3ffff);
}

// Why a role can't be created; empty when it can.
std::string refusal(Practice::Player& player, const msg::c10101& request) {
    // Decoded first, so that the limit of seven counts characters: seven Chinese ones are 21 bytes
    // or more in UTF-8.
    const std::u32string name = toCharacters(request.name());
    if (name.empty()) return "仙友，请先为自己取个名号！";
    if (name.size() > 7) return "名号最多七个字，还请精简！";
    if (!std::all_of(name.begin(), name.end(), isFit)) return "名号中不可有空格与符号！";
    if (player.practice().accounts().isTaken(player.server(), request.name())) return "此名号已有仙友使用，请另取一个！";
    // The client's choice is checked against fixed values: career 1 or 2, sex 0 or 1, realm 1 to
    // 3.
    const bool known = (request.career() == 1 || request.career() == 2) && (request.sex() == 0 || request.sex() == 1) && request.realm() >= 1 && request.realm() <= 3;
    return known ? "" : "三界名册上没有这样的出身，请重新选择！";
}

}  // namespace

PRACTICE(c10100) {
    std::map<int, std::string> given;
    // If a key comes twice, the later value wins; a key that didn't come reads as an empty string
    // below.
    for (const auto& argument : request.login_args()) given[argument.key()] = argument.val();
    const Value& server = player.practice().server(given[6]);

    msg::s10100 answer;
    // The server has to be known first, because its key goes into the MD5 that the next branch
    // compares with argument 3.
    if (!server) answer.set_msg("此处没有山门，请另选一处仙府！");
    else if (given[1].empty() || given[3] != md5Text(given[1] + given[2] + given[4] + server["server_key"].text())) answer.set_msg("通关文牒有误，守将不予放行，请重新登录！");
    else {
        answer.set_code(1);
        // The account and server set here are what c10101 and c10102 rely on, so signing in has to
        // come before them.
        player.logIn(given[1], given[6]);
        for (const msg::LoginRole* role : player.practice().accounts().roles(given[1], given[6])) *answer.add_roles() = *role;
    }
    player.send(answer);
}

PRACTICE(c10101) {
    msg::s10101 answer;
    // Without a c10100 that succeeded there is no account to add the role to.
    if (player.account().empty()) answer.set_msg("请先登录！");
    else if (const std::string reason = refusal(player, request); !reason.empty()) answer.set_msg(reason);
    else {
        msg::LoginRole role;
        role.set_srv_id(player.server());
        role.set_name(request.name());
        role.set_sex(request.sex());
        role.set_career(request.career());
        role.set_realm(request.realm());
        role.set_lev(1);
        role.set_reg_time(player.practice().time());
        // The record that comes back replaces the local one, since the role id is not set here but
        // read from it.
        role = player.practice().accounts().add(player.account(), role);
        answer.set_code(1);
        answer.set_rid(role.rid());
        answer.set_srv_id(role.srv_id());
        answer.set_reg_time(role.reg_time());
    }
    player.send(answer);
}

PRACTICE(c10102) {
    msg::s10102 answer;
    answer.set_timestamp(player.practice().time());
    // The search is within the signed-in account, so an id from another account ends in the
    // refusal.
    if (msg::LoginRole* role = player.practice().accounts().find(player.account(), request.srv_id(), request.rid())) {
        player.enter(*role);
        answer.set_code(1);
    } else
        answer.set_msg("名册上查无此人，请重新选择角色！");
    player.send(answer);
}

PRACTICE(c10215) {
    msg::s10215 answer;
    answer.set_unix_timestamp(player.practice().time());
    player.send(answer);
}
