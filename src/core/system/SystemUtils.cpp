/*
 * Wraps web requests so that callers get plain text instead of a WebAnswer, and keeps a table of
 * hosts by server id for lookups.
 */
#include "core/system/SystemUtils.h"

#include "engine/host/Files.h"
#include "engine/host/Web.h"

namespace {
std::vector<std::pair<std::string, std::string>> msrvHosts;
}

void SystemUtils::getWebData(Owner& owner, const std::string& url, std::function<void(const std::string&, bool)> callback) {
    Web::get(owner, url, [callback = std::move(callback)](const WebAnswer& answer) { callback(answer.body, answer.ok()); });
}

void SystemUtils::postData(Owner& owner, const std::vector<std::pair<std::string, std::string>>& fields, const std::string& url,
    std::function<void(const std::string&)> callback) {
    // A failed request gives an empty text, the same as an empty answer; getWebData tells the two
    // apart by its flag.
    Web::post(owner, url, fields, [callback = std::move(callback)](const WebAnswer& answer) { callback(answer.ok() ? answer.body : ""); });
}

std::string SystemUtils::countMD5File(const std::string& path) { return Files::md5(path); }

std::string SystemUtils::getHostByMsrvId(std::string_view id) {
    auto found = std::find_if(msrvHosts.begin(), msrvHosts.end(), [&](auto& entry) { return entry.first == id; });
    // Gives an empty text for an unknown id, or before setMsrvHosts has filled the table.
    return found == msrvHosts.end() ? "" : found->second;
}

void SystemUtils::setMsrvHosts(std::vector<std::pair<std::string, std::string>> hosts) { msrvHosts = std::move(hosts); }
