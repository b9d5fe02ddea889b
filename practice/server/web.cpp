// What the game asks for over the web: the server list, the notice, patches, avatars, and the center
// server's two queries. Where the desktop sends its payment orders, they are paid at once. It also keeps voice messages.
#include <charconv>

#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "engine/host/Microphone.h"
#include "practice/events/Payments.h"
#include "recharge.pb.h"

namespace {

constexpr const char* kHost = "127.0.0.1";

WebAnswer found(std::string body) { return {.status = 200, .body = std::move(body)}; }
WebAnswer missing() { return {.status = 404, .error = "not found"}; }

// Undoes the escapes of a form: "%41+b" becomes "A b". A '%' without two hex digits after it, as
// in "5%" or "%zz", stays as it is.
std::string decode(std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        int code = 0;
        // Both digits must have been read, which the end pointer tells; a lone one as in "%4g"
        // isn't taken for a code.
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(text.data() + i + 1, text.data() + i + 3, code, 16).ptr == text.data() + i + 3) {
            out += static_cast<char>(code);
            i += 2;
        } else out += text[i] == '+' ? ' ' : text[i];
    }
    return out;
}

// Splits first and decodes afterwards, so that an escaped '&' or '=' stays within its value. A
// part without '=' becomes a field with an empty value, and the last of equal names wins.
std::map<std::string, std::string> decodeForm(std::string_view body) {
    std::map<std::string, std::string> fields;
    for (const std::string& part : splitText(body, '&')) {
        const size_t equals = std::min(part.find('='), part.size());
        fields[decode(part.substr(0, equals))] = equals < part.size() ? decode(part.substr(equals + 1)) : "";
    }
    return fields;
}

// The signature that goes with a query: these fields and the ticket that both sides know.
bool isSigned(std::map<std::string, std::string>& fields, std::initializer_list<const char*> names, const std::string& ticket) {
    std::string joined;
    // The order of the names is part of the signature. A missing field counts as empty and is
    // added to the map by the look-up, which is why the map isn't const.
    for (const char* name : names) joined += fields[name];
    return fields["sign"] == md5Text(joined + ticket);
}

// Recordings by their ids, the newest ones. Nobody here understands them: the text tells only how long they are.
struct Voices {
    std::deque<std::pair<std::string, std::string>> kept;
};
// The id is the MD5 of the sound, and the answer's body is that id. New recordings go in at the
// front, so the 101st pushes out the oldest at the back.
WebAnswer keepVoice(Voices& voices, const std::string& sound) {
    constexpr size_t kMost = 100;
    voices.kept.emplace_front(md5Text(sound), sound);
    if (voices.kept.size() > kMost) voices.kept.pop_back();
    return found(voices.kept.front().first);
}
// Takes what follows "/voice/": "text/" and an id asks for the line of text, the bare id for the
// sound itself.
WebAnswer voice(const Voices& voices, std::string_view path) {
    const bool asText = path.starts_with("text/");
    const auto known = std::ranges::find(voices.kept, path.substr(asText ? 5 : 0), &std::pair<std::string, std::string>::first);
    if (known == voices.kept.end()) return missing();
    return found(asText ? fmt::format("（{}秒的语音）", std::lround(Microphone::seconds(known->second))) : known->second);
}

// The order as the client hands it to a pay screen. Each is paid once. A role that is away, as the pay screen may have cost it the
// connection, gets its gold on its return.
bool pay(Practice& practice, const Value& info) {
    // Taking the order out of the open ones is what makes it payable once: a second call with the
    // same id finds nothing and returns false.
    const auto order = practice.state<OpenOrders>().extract(info["orderId"].toText());
    auto* paid = order ? practice.stateOf<msg::KeptPaid>(order.mapped().rid) : nullptr;
    if (!paid) return false;
    // The payment is written down before the player is looked for, so it is there whether or not
    // the role is in play.
    msg::KeptPayment& payment = *paid->add_list();
    payment.set_rmb(order.mapped().rmb);
    payment.set_rebate_type(info["ext"].toInt());
    if (Practice::Player* player = practice.player(order.mapped().rid)) receivePaid(*player);
    return true;
}

}  // namespace

void Practice::answerWebOnce(const std::string& partOfPath, WebAnswer answer) { webOnce_.emplace_back(partOfPath, std::move(answer)); }

WebAnswer Practice::answer(std::string_view method, std::string_view path, std::string_view body) {
    // These go before all other rules, whatever the method. The part may stand anywhere in the
    // path, the query included, and of several that fit, the one added first serves.
    const auto once = std::find_if(webOnce_.begin(), webOnce_.end(), [&](const auto& entry) { return path.find(entry.first) != path.npos; });
    if (once != webOnce_.end()) {
        // Moved out first, since erasing destroys the entry that holds it.
        const WebAnswer answer = std::move(once->second);
        webOnce_.erase(once);
        return answer;
    }
    // Without a '?' find() gives npos, and the page is the whole path.
    const std::string_view page = path.substr(0, path.find('?'));
    if (method == "POST" && page == "/voice") return keepVoice(state<Voices>(), std::string(body));
    if (method == "GET" && page.starts_with("/voice/")) return voice(state<Voices>(), page.substr(7));
    if (method == "POST" && page == "/pay")
        return pay(*this, Value::parseJson(decodeForm(body)["info"])) ? found("") : WebAnswer{.status = 409, .error = "no such open order"};
    // What follows the '?' is the query: in "/API2/?s=game/index/getGM" the page has 6 characters,
    // so it starts at 7. The min() keeps substr() from throwing when there is no '?'.
    if (method == "POST") return page.ends_with("/API2/") ? center(path.substr(std::min(page.size() + 1, path.size())), body) : missing();
    if (method != "GET") return {.status = 405, .error = "no such method"};
    if (page == "/servers") return found(serverList().toJson());
    if (page == "/notice") return found(data_["notice"].text());
    if (page.starts_with("/avatar/")) return found(Files::read(file("avatar.png")).value_or(""));
    // Whatever stands before "/diff/" is ignored; the rest is the path within the patch folder.
    if (const size_t at = page.find("/diff/"); at != page.npos) return patch(page.substr(at + 6));
    return missing();
}

// Each server of the data goes out with its own entries and, behind them, the address and port
// where this program listens. Patches and downloads point to the web port.
Value Practice::serverList() const {
    const std::string web = fmt::format("{}:{}", kHost, webPort);
    std::vector<Value> servers;
    for (const Value& server : data_["all_srvs"].items()) {
        std::vector<Value::Entry> record = server.entries();
        // The maintenance time is reckoned anew at each request and so stays an hour ahead.
        record.insert(record.end(), {{"host", kHost}, {"ip", kHost}, {"port", gamePort}, {"maintain_ts", time() + 3600}});
        servers.push_back(Value::map(std::move(record)));
    }
    return Value::map({{"all_srvs", Value::list(std::move(servers))}, {"host_diff", web}, {"host_app_dowload", web}});
}

// A path is joined to the folder only after isInside() has accepted it. Without a patch folder,
// with a path that isn't accepted or a file that can't be read, it goes on as if there were no
// patch.
WebAnswer Practice::patch(std::string_view path) const {
    auto file = !settings_.patches.empty() && Files::isInside(path) ? Files::read(settings_.patches + "/" + std::string(path))
                                                                    : std::nullopt;
    if (file) return found(std::move(*file));
    return path.ends_with("version.info") ? found("0") : missing();  // without patches everybody is up to date
}

// Tells its two queries apart by their exact text. A wrong signature is still answered with status
// 200; the error stands in the JSON, as errorcode in one and err_code in the other.
WebAnswer Practice::center(std::string_view query, std::string_view body) {
    auto fields = decodeForm(body);
    if (query == "s=game/bkPay/getOrderNo") {
        if (!isSigned(fields, {"amt", "time", "server", "srv_id", "player_id", "player_lv", "nickname", "accname", "channel"},
                data_["pay_ticket"].text()))
            return found(Value::map({{"errorcode", 1}, {"msg", "签名有误"}}).toJson());
        // The time followed by a counter of at least four digits: at 1700000000 the 7th order is
        // "17000000000007". The counter tells orders of the same second apart.
        const std::string number = fmt::format("{}{:04}", time(), ++orders_);
        const auto rmb = static_cast<int>(parseWhole(fields["amt"], 0));
        // Remembered until pay() takes it out by this number. The role and the sum are those of
        // the signed request, not what the pay screen hands over later.
        state<OpenOrders>()[number] = {.rid = parseWhole(fields["player_id"], 0), .rmb = rmb};
        const Value order = Value::map({{"pay_no", number}, {"money", rmb}, {"server", fields["server"]}});
        return found(Value::map({{"errorcode", 0}, {"data", order}}).toJson());
    }
    if (query == "s=game/index/getGM") {
        const bool fits = isSigned(fields, {"account", "srv_id", "player_id", "time"}, data_["contact_ticket"].text());
        return found(
            Value::map({{"err_code", fits ? "200" : "403"}, {"data", fits ? data_["contact"].text() : ""}, {"msg", fits ? "" : "签名有误"}})
                .toJson());
    }
    return missing();
}
