// The bridge to the publisher's SDK on phones: signing in and out, reports about the role, push id, payment. The
// desktop has none; there PAY_DESK takes the payment orders, which a practice server counts as paid. With PLATSDK off
// nothing here does anything, but for the push id.
//
// The phone's own code is reached through Device::call. On iOS its arguments are names and values in turn, and its
// answers come as events that are named when a handler is registered there.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

struct SDKLogin {
    int state = 0;  // 0: signed in
    std::string account = {};
    std::string errorCode = {}, errorMsg = {};
};

class SDKInterface {
public:
    struct RoleReport {  // empty: not known
        enum Type { Created = 1, Level = 2, Entered = 3 };
        int type = 0;
        std::string rid = {}, roleName = {}, serverId = {}, sex = {}, level = {}, regTime = {};
    };
    struct Payment {
        double count = 0;  // the amount
        std::string ext = {};  // the kind of rebate
    };

    static constexpr const char* packagename = "com.Ostrel.gameBrosk.Core";
    static constexpr const char* appClassName = "com.Ostrel.game.Core";  // the app's own part
    static constexpr const char* iosClassName = "SDKInterface";

    static inline std::string is_vertify;  // "0": a store reviews the game
    static inline std::string vertify_key;  // goes with the login

    static void init();  // hears what the SDK reports from here on
    static bool isOn();  // PLATSDK, on a phone
    static bool callGetSDKInitStatus();
    static void setSDKInitCallback(std::function<void()> callback);
    static void setIOSSDKInitCallback();
    static void callInit();
    static void callLogin(const std::string& args, std::function<void(const SDKLogin&)> callback);
    static void callLoginOut();
    static std::string getPushId();
    static std::string getDeviceCode();  // "" where the phone gives none
    static void callSaveRoleInfo(const RoleReport& report);
    static void callPay(const Payment& payment, std::function<void()> callback = {});
};
