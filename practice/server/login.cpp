// Signing in, creating a role, entering the game.
#include "core/config/GameConfig.h"
#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "practice/Practice.h"

namespace {

// Why a role can't be created; empty when it can.
std::string refusal(Practice::Player& player, const msg::c10101& request) {
    // The accounts give their verdict on the name first, so a bad name is reported before a bad
    // origin.
    if (const std::string reason = player.practice().accounts().refusal(player.server(), request.name()); !reason.empty()) return reason;
    const bool known = (request.career() == 1 || request.career() == 2) && (request.sex() == 0 || request.sex() == 1) &&
        request.realm() >= 1 && request.realm() <= 3;
    return known ? "" : "三界名册上没有这样的出身，请重新选择！";
}

// An account such as "wukong@360" is for trying what only high levels may: its roles begin there.
int firstLevel(const std::string& account) {
    // The last '@' counts: "a@b@50" begins at 50. The clamp keeps what follows between 1 and
    // RoleMaxLev.
    const size_t at = account.rfind('@');
    return at == account.npos ? 1 : std::clamp(static_cast<int>(parseWhole(account.substr(at + 1), 1)), 1, GameConfig::RoleMaxLev);
}

}  // namespace

PRACTICE(c10100) {
    if (player.isPlaying()) return player.leave();  // the clocks of its role go on
    // A key that the client left out reads as "" below, and the later of two equal keys wins.
    std::map<int, std::string> given;
    for (const auto& argument : request.login_args()) given[argument.key()] = argument.val();
    const Value& server = player.practice().server(given[6]);

    // This comes before the signature, which is made with that server's own key.
    if (!server) return player.refuse<msg::s10100>("此处没有山门，请另选一处仙府！");
    // Argument 3 must be the MD5 of arguments 1, 2 and 4 and the server's key, joined in this
    // order with nothing between them.
    if (given[1].empty() || given[3] != md5Text(given[1] + given[2] + given[4] + server["server_key"].text()))
        return player.refuse<msg::s10100>("通关文牒有误，守将不予放行，请重新登录！");
    // Creating and entering a role rest on the account that is set here; without it c10101
    // refuses.
    player.logIn(given[1], given[6]);
    msg::s10100 answer;
    for (const msg::LoginRole* role : player.practice().accounts().roles(given[1], given[6])) *answer.add_roles() = *role;
    player.grant("", answer);
}

PRACTICE(c10101) {
    if (player.account().empty()) return player.refuse<msg::s10101>("请先登录！");
    if (const std::string reason = refusal(player, request); !reason.empty()) return player.refuse<msg::s10101>(reason);
    msg::LoginRole role;
    role.set_srv_id(player.server());
    role.set_name(request.name());
    role.set_sex(request.sex());
    role.set_career(request.career());
    role.set_realm(request.realm());
    role.set_lev(firstLevel(player.account()));
    role.set_reg_time(player.practice().time());
    // The role has no rid until the accounts have added it, so the answer is filled from what
    // add() returns.
    role = player.practice().accounts().add(player.account(), role);
    msg::s10101 answer;
    answer.set_rid(role.rid());
    answer.set_srv_id(role.srv_id());
    answer.set_reg_time(role.reg_time());
    player.grant("", answer);
}

PRACTICE(c10102) {
    msg::s10102 answer;
    // Set before the search, so that a refusal carries the time as well.
    answer.set_timestamp(player.practice().time());
    msg::LoginRole* role = player.practice().accounts().find(player.account(), request.srv_id(), request.rid());
    if (!role) return player.refuse("名册上查无此人，请重新选择角色！", answer);
    // Compares addresses, not ids. Asking for another role while one is in play leaves; asking for
    // the same one enters it again.
    if (player.isPlaying() && &player.role() != role) return player.leave();
    player.enter(*role);
    player.grant("", answer);
}

PRACTICE(c10215) {
    msg::s10215 answer;
    answer.set_unix_timestamp(player.practice().time());
    player.send(answer);
}
