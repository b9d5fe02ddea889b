/*
 * Passes requests on to the phone's SDK and turns its events back into the callbacks that callers
 * left here. Functions call the Android and the iOS helper in a row, and each helper does nothing
 * on the other platform. Answers arrive as system events, so `init` has to register the handlers
 * before one is expected. Callbacks wait in file-wide slots, one for each kind, where a newer one
 * replaces the older. A payment takes two steps: an order number is fetched with a signed request,
 * then the order goes to the SDK or the pay desk.
 */
#include "core/system/SDKInterface.h"

#include "core/pop/SysDialogNewBox.h"
#include "core/system/EventManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SystemUtils.h"
#include "core/system/TimerTool.h"
#include "core/system/autoconfig.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/base/Value.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"

namespace {

Owner bridge;
// Only callGetSDKInitStatus sets this to true, from Android's answer, and a failure event clears
// it. The success event reads it but does not change it.
bool initSucc = false;
std::function<void()> initcb, paycb;
std::function<void(const SDKLogin&)> logincb;

// The events that iOS answers with.
constexpr const char* kIosInit = "PLAT_IOS_INIT_EVENT";
constexpr const char* kIosLogin = "PLAT_IOS_LOGIN_EVENT";
constexpr const char* kIosLoginOut = "PLAT_IOS_LOGINOUT_EVENT";
constexpr const char* kIosPay = "PLAT_IOS_PAY_EVENT";
constexpr const char* kIosMemory = "PLAT_IOS_MEMORY_EVENT";

// `result` is written only when the call worked, so callers that start with an empty string return
// an empty one on failure.
bool call(const char* className, const char* method, const std::vector<std::string>& args = {}, std::string* result = nullptr) {
    std::string answer;
    const bool ok = Device::current().call(className, method, args, answer);
    Logger::debug(method, ok);
    if (ok && result) *result = answer;
    return ok;
}

void callAndroid(const char* method, const std::vector<std::string>& args = {}) {
    if (autoconfig::PLATSDK && GM::isAndroid()) call(SDKInterface::packagename, method, args);
}

void callIos(const char* method, const std::vector<std::string>& args = {}) {
    if (autoconfig::PLATSDK && GM::isIOS()) call(SDKInterface::iosClassName, method, args);
}

// Takes the callback out of its slot before running it, so that a login started from inside the
// callback keeps its own.
void signedIn(const SDKLogin& login) {
    if (const auto callback = std::exchange(logincb, nullptr)) callback(login);
}

// --- What Android reports: one text, its parts separated by single spaces.

constexpr size_t kPayload = 2;  // its place among the event's fields

void androidInit(const SystemEvent& event) {
    Logger::debug("SDK初始化成功");
    if (event.fields.size() < kPayload) return Logger::debug("未知登陆信号：", event.name);
    std::vector<std::string> parts = splitText(event.field(kPayload), ' ');
    // Makes both reads below valid for a short text: "1" gives is_vertify "1" and an empty key.
    parts.resize(std::max<size_t>(parts.size(), 2));
    SDKInterface::is_vertify = parts[0];
    SDKInterface::vertify_key = parts[1];
    if (initSucc || !initcb) return;
    Logger::debug("调用SDK初始化成功回调");
    std::exchange(initcb, nullptr)();
}

void androidInitFailed(const SystemEvent& event) {
    const std::string& error = event.field(kPayload);
    Logger::info("SDK初始化失败错误信息：", error);
    SysDialogNewBox::show({.msg = fill(Language::get("sdk", 2), escapeMarkup(error)), .type = SysDialogNewBox::YesNo, .callback = [] {
                               SystemUtils::restartApp();
                           }});
    initSucc = false;
}

// The parts are state, error code, error message and account: "1 0 ok abc" signs in as "abc", and
// "3 12 cancelled" fails with code "12". State "2" restarts the app. The account may be absent, so
// three parts are enough.
void androidLogin(const SystemEvent& event) {
    if (event.fields.size() < kPayload) return Logger::debug("未知登陆信号：", event.name);
    const std::vector<std::string> parts = splitText(event.field(kPayload), ' ');
    if (parts.size() < 3) {
        Logger::debug("登陆返回异常");
        // The callback is copied and stays in its slot, so a later well-formed report can still
        // reach it.
        if (const auto callback = logincb) callback({.state = 1, .errorCode = "-1", .errorMsg = Language::get("sdk", 1)});
    } else if (parts[0] == "1") signedIn({.account = parts.size() > 3 ? parts[3] : ""});
    else if (parts[0] == "2") SystemUtils::restartApp();
    else if (parts[0] == "3") signedIn({.state = 1, .errorCode = parts[1], .errorMsg = parts[2]});
}

// --- What iOS reports: a JSON text, or nothing.

void iosInit(const SystemEvent& event) {
    const Value answer = Value::parseJson(event.field(1));
    // In the next step: an SDK that fails at once would never let go of this one.
    if (answer["ret"].toText() != "0") return (void)TimerTool::addDelay(bridge, 0, SDKInterface::callInit);
    if (const Value& data = answer["data"]; data.isMap()) {
        SDKInterface::is_vertify = data["is_vertify"].text();  // the number 0 does not mean a review
        SDKInterface::vertify_key = data["vertify_key"].toText();
    }
    // A copy as well: each successful event calls it again, whereas androidInit gives it up after
    // one call.
    if (const auto callback = initcb) callback();
}

// Here `ret` has to be the number 0; the text "0", which iosInit accepts, does not count. Any
// other answer is only logged and leaves the callback waiting.
void iosLogin(const SystemEvent& event) {
    const Value answer = Value::parseJson(event.field(1));
    if (answer["ret"].isNumber() && answer["ret"].toInt() == 0 && answer["data"]) signedIn({.account = answer["data"]["account"].toText()});
    else Logger::debug("SDK登录失败");
}

std::string orZero(const std::string& text) { return text.empty() ? "0" : text; }

void pay(const Value& order, const std::vector<std::pair<std::string, std::string>>& request) {
    // Each name asked for must be among the fields that callPay sends, because the search result
    // is used without a check for the end.
    const auto asked = [&](std::string_view name) {
        return std::ranges::find(request, name, &std::pair<std::string, std::string>::first)->second;
    };
    // The amount goes out in hundredths as a whole number. Rounding matters: 0.29 * 100 is
    // slightly below 29 as a double, and cutting it off would give 28.
    const std::string info = Value::map({
                                            {"orderId", order["pay_no"]},
                                            {"goodName", Language::get("sdk", 3)},
                                            {"serverNo", order["server"]},
                                            {"roleName", asked("nickname")},
                                            {"rolelevel", asked("player_lv")},
                                            {"amount", std::llround(order["money"].toDouble() * 100)},
                                            {"ext", asked("rebate_type")},
                                        })
                                 .toJson();
    Logger::debug("充值：", info);
    callAndroid("CallPay", {info});
    callIos("callPay", {"info", info});
    if (!SDKInterface::isOn() && !autoconfig::PAY_DESK.empty())
        Web::post(bridge, autoconfig::PAY_DESK, {{"info", info}}, [](const WebAnswer& answer) {
            if (!answer.ok()) Logger::debug("充值失败", answer.error);
        });
}

}  // namespace

void SDKInterface::init() {
    using Handler = void (*)(const SystemEvent&);
    static constexpr std::pair<const char*, Handler> handlers[] = {
        {"PLAT_INIT_SUCC_EVENT", androidInit},
        {"PLAT_INIT_FAIL_EVENT", androidInitFailed},
        {"PLAT_LOGIN_EVENT", androidLogin},
        {kIosInit, iosInit},
        {kIosLogin, iosLogin},
        {kIosLoginOut, [](const SystemEvent&) { Logger::debug("oc loginout callback"); }},
        {kIosMemory, [](const SystemEvent&) { GM::receiveMemoryWarning(); }},
    };
    static bool listening = false;
    if (std::exchange(listening, true)) return;
    for (const auto& [name, handler] : handlers) EventManager::registerSystem(bridge, name, handler);
}

bool SDKInterface::isOn() { return autoconfig::PLATSDK && (GM::isAndroid() || GM::isIOS()); }

// Asks Android afresh each time; on other platforms, or when the call fails, the last known value
// stands. Only the answers "true" and "1" count as ready.
bool SDKInterface::callGetSDKInitStatus() {
    if (!autoconfig::PLATSDK) return initSucc;
    if (!GM::isAndroid()) Logger::info("当前终端未支持 CallGetInitStatus 接口");
    else if (std::string flag; call(packagename, "CallGetInitStatus", {}, &flag)) initSucc = flag == "true" || flag == "1";
    Logger::debug("SDK初始化状态：", initSucc);
    return initSucc;
}

void SDKInterface::setSDKInitCallback(std::function<void()> callback) {
    if (autoconfig::PLATSDK && callback) initcb = std::move(callback);
}

// Tells iOS under which name to send each kind of event. This has to precede callInit, whose
// answer comes back under the init name.
void SDKInterface::setIOSSDKInitCallback() {
    callIos("registerInitHandler", {"listener", kIosInit});
    callIos("registerLoginOutHandler", {"listener", kIosLoginOut});
    callIos("registerPayHandler", {"listener", kIosPay});
    callIos("registerMemoryWarningHandler", {"listener", kIosMemory});
}

void SDKInterface::callInit() { callIos("callInit"); }

void SDKInterface::callLogin(const std::string& args, std::function<void(const SDKLogin&)> callback) {
    if (!autoconfig::PLATSDK) return;
    // Stored before the call goes out, so that an answer arriving at once finds it.
    logincb = std::move(callback);
    callAndroid("CallLogin", {args});
    callIos("registerLoginHandler", {"listener", kIosLogin});
    callIos("callLogin");
}

void SDKInterface::callLoginOut() {
    callAndroid("CallLoginOut");
    callIos("callLoinOut");
}

std::string SDKInterface::getPushId() {
    std::string id;
    if (GM::isAndroid()) call(packagename, "getPushId", {}, &id);
    if (GM::isIOS()) call(iosClassName, "getPushtoken", {}, &id);
    return id;
}

std::string SDKInterface::getDeviceCode() {
    std::string code;
    if (GM::isAndroid()) call(appClassName, "GetHeadingCode", {}, &code);
    if (GM::isIOS()) call(iosClassName, "getDeviceID", {}, &code);
    return code;
}

void SDKInterface::callSaveRoleInfo(const RoleReport& report) {
    if (!autoconfig::PLATSDK) return;
    // Unknown texts go out as "0", not empty. A type of 0 becomes the text "0" too, while other
    // types stay numbers.
    std::vector<Value::Entry> fields = {
        {"rid", orZero(report.rid)},
        {"roleName", orZero(report.roleName)},
        {"serverId", orZero(report.serverId)},
        {"sex", orZero(report.sex)},
        {"level", orZero(report.level)},
        {"type", report.type ? Value(report.type) : Value("0")},
        {"regTime", orZero(report.regTime)},
        {"serverName", UserDefault::get("ChooseServerName")},
    };
    if (!autoconfig::APPENVI.empty()) fields.emplace_back("channel", autoconfig::APPENVI);
    const std::string info = Value::map(std::move(fields)).toJson();
    callAndroid("CallSaveRoleInfo", {info});
    callIos("sdkSubmitData", {"info", info});
}

void SDKInterface::callPay(const Payment& payment, std::function<void()> callback) {
    if (!autoconfig::PLATSDK) return;
    if (callback) paycb = std::move(callback);
    const auto& role = RoleController::getInstance();
    std::vector<std::pair<std::string, std::string>> fields = {
        {"amt", Value(payment.count).toText()},
        {"time", std::to_string(Clock::time())},
        {"server", UserDefault::get("ChooseServerID")},
        {"srv_id", role.srv_id},
        {"player_id", std::to_string(role.rid)},
        {"player_lv", std::to_string(role.roleBaseVo.lev)},
        {"nickname", role.roleBaseVo.name},
        {"accname", GM::getAccount()},
        {"channel", autoconfig::APPENVI},
    };
    std::string joined;
    for (const auto& field : fields) joined += field.second;
    // The signature covers the values alone, joined in the order of the list with the ticket last:
    // amount "6" and time "1700" begin it as "61700". Reordering or adding a field above changes
    // it.
    const std::string sign = md5Text(joined + autoconfig::PAY_TICKET);
    Logger::debug("MD5 Sign:", sign);
    // Added after signing, so these are not covered by the signature. `pay` reads `rebate_type`
    // back from here.
    fields.insert(fields.end(), {{"extra", getDeviceCode()}, {"sign", sign}, {"rebate_type", payment.ext}});

    Web::post(bridge, autoconfig::CENTER_HOST + "//API2/?s=game/bkPay/getOrderNo", fields, [fields](const WebAnswer& answer) {
        // Runs on any answer, good or bad, before the order goes on. The slot is emptied first so
        // that the callback may start another payment.
        if (const auto callback = std::exchange(paycb, nullptr)) callback();
        if (answer.body.empty()) return;
        const Value reply = Value::parseJson(answer.body);
        if (reply["errorcode"].toInt(-1) == 0) pay(reply["data"], fields);
        else Logger::debug("充值失败", reply["errorcode"].toText());
    });
}
