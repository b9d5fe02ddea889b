// The device and the web, as the features ask for them. Answers come back on the engine's thread.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Owner.h"
#include "engine/host/Device.h"

class SystemUtils {
public:
    static void getWebData(Owner& owner, const std::string& url, std::function<void(const std::string& text, bool ok)> callback);
    // `response` is empty when there was no reply.
    static void postData(Owner& owner, const std::vector<std::pair<std::string, std::string>>& fields, const std::string& url,
        std::function<void(const std::string& response)> callback);

    static std::string countMD5File(const std::string& path);
    static std::vector<std::string> getLocalIP() { return Device::current().addresses(); }
    static DeviceInfo getDeviceInfo() { return Device::current().info(); }
    static std::string getDeviceModelName() { return Device::current().info().model; }
    static int getRealNetStatus() { return Device::current().network(); }
    static int getCurrentNetStatus() { return getRealNetStatus() == Device::Wifi ? 1 : 0; }
    static double getBatteryLevel() { return Device::current().battery(); }
    static double getUsedMemory() { return Device::current().usedMemory(); }  // MB
    static bool getMemoryInfo() { return Device::current().memoryIsLow(); }
    static std::string getBuildVersion() { return Device::current().buildVersion(); }
    static std::string getDeviceID() { return Device::current().id(); }
    static std::string getAppVersion() { return Device::current().appVersion(); }
    static bool copyContent(const std::string& text) { return Device::current().setClipboard(text); }
    static void restartApp() { Device::current().restart(); }

    // The host of a main server, "" for an unknown one. The list comes with the server information.
    static std::string getHostByMsrvId(std::string_view id);
    static void setMsrvHosts(std::vector<std::pair<std::string, std::string>> hosts);
};
