/*
 * Asks the center server for the contact with a signed request and passes the reply's `data` on to
 * `show`.
 */
#include "ctrl/start/GmContact.h"

#include "core/message/Message.h"
#include "core/system/SystemUtils.h"
#include "core/system/autoconfig.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Clock.h"
#include "engine/base/Value.h"
#include "engine/host/Files.h"

void askGmContact(Owner& owner, std::function<void(const std::string&)> show) {
    const auto& role = RoleController::getInstance().roleBaseVo;
    const std::string account = LoginController::getInstance().account(), player = std::to_string(role.rid),
                      time = std::to_string(Clock::time());
    // The parts are joined in this order without separators. `time` is taken once, so the signed
    // and the sent value agree; the ticket goes into the digest only, not among the posted fields.
    const std::string sign = md5Text(account + role.srv_id + player + time + autoconfig::CONTACT_TICKET);
    SystemUtils::postData(owner, {{"account", account}, {"player_id", player}, {"srv_id", role.srv_id}, {"time", time}, {"sign", sign}},
        autoconfig::CENTER_HOST + "/API2/?s=game/index/getGM", [show = std::move(show)](const std::string& response) {
            const Value reply = Value::parseJson(response);
            // `msg` is read only from a map; with another kind of reply the player is told
            // nothing.
            if (reply["err_code"].text() == "200") show(reply["data"].text());
            else if (reply.isMap()) Message::showMsg(reply["msg"].text());
        });
}
