// The vendor's service for voice messages: it records, keeps recordings under ids, tells what was said in them, and gives them
// back. Only phones have it. Where the setting VOICE_DESK names an address, a simple one stands in for it there.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/Owner.h"

class VoiceSdkWrapper {
public:
    static VoiceSdkWrapper* getInstance();  // nothing: this device has no such service
    static void use(std::unique_ptr<VoiceSdkWrapper> service);  // a phone's own, or a test's
    virtual ~VoiceSdkWrapper() = default;

    virtual void init(const std::string& /*openId*/) {}  // who speaks here
    virtual bool startRecording() = 0;  // false: it can't
    virtual bool stopRecording(const std::string& path) = 0;  // into a file; "": it is not wanted
    virtual double getFileParam(const std::string& path) = 0;  // its length in seconds

    // The answers come later, and never after their owner has ended. Empty, or false: it has failed.
    using Answer = std::function<void(const std::string&)>;
    virtual void uploadRecordedFile(Owner& owner, const std::string& path, Answer fileId) = 0;
    virtual void speechToText(Owner& owner, const std::string& fileId, Answer text) = 0;
    virtual void downloadRecordedFile(
        Owner& owner, const std::string& fileId, const std::string& path, std::function<void(bool ok)> done) = 0;

    virtual void playRecordedFile(const std::string& path) = 0;
    virtual void stopPlayFile() = 0;
};
