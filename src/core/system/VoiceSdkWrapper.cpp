/*
 * Holds the one voice service in use and supplies a desk version, made of the engine's microphone,
 * sound and web, when an address is set. A recording goes from the microphone into a file and then
 * out as a request's body; the answer is its id, which later fetches the text or the sound.
 */
#include "core/system/VoiceSdkWrapper.h"

#include "core/system/autoconfig.h"
#include "engine/host/Files.h"
#include "engine/host/Microphone.h"
#include "engine/host/Sound.h"
#include "engine/host/Web.h"

namespace {

std::unique_ptr<VoiceSdkWrapper> service;

// Hands the recordings to a web address.
class DeskVoice final : public VoiceSdkWrapper {
public:
    bool startRecording() override { return Microphone::start(); }
    bool stopRecording(const std::string& path) override {
        // The microphone stops before the path is looked at, so an unwanted recording ends too.
        const std::string sound = Microphone::stop();
        return !path.empty() && !sound.empty() && Files::write(path, sound);
    }
    double getFileParam(const std::string& path) override { return Microphone::seconds(Files::read(path).value_or("")); }
    void uploadRecordedFile(Owner& owner, const std::string& path, Answer fileId) override {
        Web::start(owner, {.url = autoconfig::VOICE_DESK, .body = Files::read(path).value_or("")},
            [fileId](const WebAnswer& answer) { fileId(answer.ok() ? answer.body : ""); });
    }
    void speechToText(Owner& owner, const std::string& fileId, Answer text) override {
        // Encoded because the id becomes part of the address, where a slash or a question mark
        // would change its meaning.
        Web::get(owner, autoconfig::VOICE_DESK + "/text/" + Web::encode(fileId),
            [text](const WebAnswer& answer) { text(answer.ok() ? answer.body : ""); });
    }
    void downloadRecordedFile(Owner& owner, const std::string& fileId, const std::string& path, std::function<void(bool ok)> done) override {
        Web::start(owner, {.url = autoconfig::VOICE_DESK + "/" + Web::encode(fileId), .file = path},
            [done](const WebAnswer& answer) { done(answer.ok()); });
    }
    void playRecordedFile(const std::string& path) override { Sound::playFile(path); }
    void stopPlayFile() override { Sound::stopVoice(); }
};

}  // namespace

VoiceSdkWrapper* VoiceSdkWrapper::getInstance() {
    // Made at the first call that finds none, so VOICE_DESK must be set by then. A service given
    // to use() earlier takes precedence.
    if (!service && !autoconfig::VOICE_DESK.empty()) service = std::make_unique<DeskVoice>();
    return service.get();
}
// The former service is destroyed here, so pointers from getInstance must not be kept across this
// call.
void VoiceSdkWrapper::use(std::unique_ptr<VoiceSdkWrapper> other) { service = std::move(other); }
