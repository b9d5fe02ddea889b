/*
 * Turns the gateway's JSON into the static server list, patch hosts and notice that the login and
 * the patching read. Each row is converted on its own and dropped when it has no id or no usable
 * port; the remaining ids and hosts are then handed to SystemUtils. The form is tested before
 * anything is cleared, so a bad answer leaves the former state as it was.
 */
#include "core/patch/ServerInfo.h"

#include "core/system/SystemUtils.h"
#include "engine/base/Logger.h"
#include "engine/base/Value.h"

namespace {

ServerInfo::Server record(const Value& row) {
    ServerInfo::Server server;
    server.srv_id = row["srv_id"].toText();
    server.srv_name = row["srv_name"].toText();
    server.status = row["status"].toText();
    server.maintain_ts = row["maintain_ts"].toInt64();
    server.host = row["host"].text();
    server.ip = row["ip"].text();
    server.server_key = row["server_key"].toText();
    server.is_pre_update = row["is_pre_update"].toText() == "1";

    const Value& port = row["port"];
    // A single port is wrapped into a list, so both forms pass the same range check: 8001 and
    // [8001, 70000] each give {8001}.
    std::vector<Value> ports = port.isList() ? port.items() : std::vector{port};
    for (const Value& one : ports)
        if (const int number = one.toInt(); number > 0 && number < 65536) server.port.push_back(number);
    return server;
}

}  // namespace

bool ServerInfo::read(std::string_view json) {
    std::string error;
    const Value answer = Value::parseJson(json, &error);
    if (!answer["all_srvs"].isList()) {
        Logger::error("the server information can't be read:", error);
        return false;
    }
    // This ends the life of every Server that find has pointed to, so such pointers must not be
    // kept across a read.
    all_srvs.clear();
    for (const Value& row : answer["all_srvs"].items()) {
        Server server = record(row);
        if (server.srv_id.empty() || server.port.empty()) Logger::warn("a server without id or port is left out:", server.srv_name);
        else all_srvs.push_back(std::move(server));
    }
    std::vector<std::pair<std::string, std::string>> hosts;
    for (const Server& server : all_srvs) hosts.emplace_back(server.srv_id, server.host);
    SystemUtils::setMsrvHosts(std::move(hosts));
    host_diff = answer["host_diff"].text();
    host_app_dowload = answer["host_app_dowload"].text();
    notice = answer["notice"].text();
    return true;
}

const ServerInfo::Server* ServerInfo::find(std::string_view srvId) {
    const auto found = std::ranges::find(all_srvs, srvId, &Server::srv_id);
    return found == all_srvs.end() ? nullptr : &*found;
}
