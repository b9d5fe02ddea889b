// What the phone tells and does. This class gives the desktop's answers; a phone build and tests derive from
// it and say what is different.
#pragma once

#include <memory>
#include <string>
#include <vector>

struct DeviceInfo {
    std::string model, brand, system, processor, instructionSet, memory, graphics;
};

class Device {
public:
    enum class Platform { Android, IPhone, IPad, Windows, Other };
    enum Network { Wifi = 60010, Mobile = 60012, Offline = 60011 };

    virtual ~Device() = default;
    virtual Platform platform() const;
    virtual DeviceInfo info();
    virtual std::vector<std::string> addresses();  // of the local network, IPv4 first
    virtual int network() { return Wifi; }
    virtual double battery() { return 1; }  // 0 to 1
    virtual double usedMemory();  // of this program, in MB
    virtual bool memoryIsLow() { return false; }
    virtual std::string appVersion() { return ""; }
    virtual std::string buildVersion() { return ""; }
    virtual std::string id() { return ""; }

    virtual bool setClipboard(const std::string& text);
    virtual std::string clipboard();

    // Both end the program by way of its main loop (an SDL_QUIT event).
    virtual void exit();
    virtual void restart();
    // A static method of the phone's own code; false when there is none.
    virtual bool call(const std::string& className, const std::string& method, const std::vector<std::string>& args, std::string& result);

    static Device& current();
    static void use(std::unique_ptr<Device> device);  // nothing: back to the desktop's answers
    static void relaunch();  // the last call of main: starts the program anew after a restart()
};
