// Voices: recorded while a button is held, sent with what was said in them, and played one at a time.
#include <cmath>

#include "core/message/Message.h"
#include "core/system/SoundController.h"
#include "core/system/VoiceSdkWrapper.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "engine/host/Files.h"
#include "engine/node/Action.h"
#include "engine/node/Node.h"

using namespace GameConfig;

namespace {

// The first limits a download, the second is the pause before the next voice that plays by itself.
constexpr double kFetchLimit = 20, kBetween = 2;  // seconds

// May be null. startRecord, playRecord and queueVoice check for that; the others use it once a
// recording or a playback has begun.
VoiceSdkWrapper* sdk() { return VoiceSdkWrapper::getInstance(); }

}  // namespace

ChatController::~ChatController() {
    // Recording and playing both pause the game's sounds, so either one left unfinished has to
    // give them back.
    if (isRecording_ || !curPlayingVoiceTag.empty()) Sound::resumeAll();
    if (isRecording_) sdk()->stopRecording("");
}

// --- Speaking

bool ChatController::startRecord() {
    if (!sdk()) return false;
    // Playback stops before the sounds are paused below. The other way round, stopPlayingRecord
    // would resume them in the middle of the recording.
    stopPlayingRecord();
    clearAutoVoiceCache();
    if (!sdk()->startRecording()) return Message::showMsg("无法使用麦克风"), false;
    SoundController::getInstance().pauseAllSound();
    return isRecording_ = true;
}

void ChatController::cancelRecord() {
    // The flag is taken and cleared in one step, so a cancel after stopRecord, or a second cancel,
    // does nothing.
    if (!std::exchange(isRecording_, false)) return;
    sdk()->stopRecording("");
    SoundController::getInstance().resumeAllSound();
    // Voices that arrived during the recording were queued and are taken up now.
    checkAutoVoice();
    EventManager::dispatch(EVENT_SPEECH_RECORD_CANCEL);
}

// It goes to whom the player speaks now, whatever is open when the service has answered. Each recording has a file of its own.
void ChatController::stopRecord(const ChatTarget& to) {
    if (!std::exchange(isRecording_, false)) return;
    const std::string path = fmt::format("{}record{}.dat", Files::writablePath(), ++recordings_);
    const bool isRecorded = sdk()->stopRecording(path);
    SoundController::getInstance().resumeAllSound();
    checkAutoVoice();
    // The path is held by value, because the answers arrive after stopRecord has returned.
    const auto fail = [path](const char* why) {
        Files::remove(path);
        Message::showMsg(why);
        EventManager::dispatch(EVENT_SPEECH_RECORD_CANCEL);
    };
    // A failed recording counts as 0 seconds and ends in the same message as one that is too
    // short.
    const double seconds = isRecorded ? sdk()->getFileParam(path) : 0;
    if (seconds <= 1) return fail("语音太短了~");
    // The length is rounded up: 1.2 seconds are sent as 2, while exactly 1 is refused above.
    sdk()->uploadRecordedFile(*this, path, [this, to, path, fail, length = static_cast<int>(std::ceil(seconds))](const std::string& fileId) {
        if (fileId.empty()) return fail("语音发送失败");
        Files::remove(path);
        EventManager::dispatch(EVENT_SPEECH_RECORD_FINISH);
        sdk()->speechToText(*this, fileId, [this, to, fail, fileId, length](const std::string& text) {
            if (text.empty()) return fail("语音识别失败");
            // What is said to the faction is first tried as an answer to the dinner question. If
            // it is taken as one, the text is sent without the voice.
            if (!to.rid && to.channel == ChatChannel::faction && Hooks::answerDinner(text)) send(to, formatString(text));
            else send(to, formatString(text), {fileId, length});
            EventManager::dispatch(EVENT_SPEECH_FINISH);
        });
    });
}

void ChatController::recordInRecognition(Node& status) {
    // An earlier turn is stopped first, or its hide at the end would take the sign away too soon.
    status.stopActions();
    status.setVisible(true);
    status.run(Act::sequence(Act::rotateBy(30, 7200), Act::hide()));
}

// --- Listening

void ChatController::playRecord(const std::string& fileId) {
    if (!sdk() || fileId.empty() || isRecording_) return;
    stopPlayingRecord();
    fetchedVoice = fileId;
    const int fetch = ++fetches_;  // the answer to an older one counts no more
    const std::string path = Files::writablePath() + "download.dat";
    // Called by the download and by the time limit. The first call empties fetchedVoice, so the
    // other returns at once. If fetch 4 has begun, an answer to fetch 3 returns as well.
    const auto end = [this, fetch](bool ok, const std::string& file) {
        if (fetch != fetches_ || fetchedVoice.empty()) return;
        const std::string voice = std::exchange(fetchedVoice, "");
        TimerTool::remove(playing_);
        if (!ok) {
            Message::showMsg("语音下载失败");
            EventManager::dispatch(EVENT_SPEECH_PLAY_FINISH, voice);
            return checkAutoVoice();
        }
        SoundController::getInstance().pauseAllSound();
        sdk()->playRecordedFile(file);
        curPlayingVoiceTag = voice;
        EventManager::dispatch(EVENT_SPEECH_DOWNLOAD_VOICE, voice);
        playing_ = after(sdk()->getFileParam(file), [this] {
            // Copied first, since stopPlayingRecord clears the tag that the event needs.
            const std::string played = curPlayingVoiceTag;
            stopPlayingRecord();
            EventManager::dispatch(EVENT_SPEECH_PLAY_FINISH, played);
            checkAutoVoice();
        });
    };
    // The limit is set before the download starts. An answer that came at once would otherwise
    // have its own timer replaced by this one.
    playing_ = after(kFetchLimit, [end] { end(false, ""); });
    sdk()->downloadRecordedFile(*this, fileId, path, [end, path](bool ok) { end(ok, path); });
}

void ChatController::stopPlayingRecord() {
    // Clearing this also calls off a running download, because its answer then finds nothing to
    // play.
    fetchedVoice.clear();
    TimerTool::remove(playing_);
    // A voice that was still being fetched has paused no sounds, so there is nothing to resume.
    if (std::exchange(curPlayingVoiceTag, "").empty()) return;
    sdk()->stopPlayFile();
    SoundController::getInstance().resumeAllSound();
}

void ChatController::listenTo(ChatRecord& record) {
    const msg::ChatSaid& said = record.protoData;
    clearAutoVoiceCache();
    // The saved conversation is found by the partner, not by the speaker. This has to come before
    // the flag is set below, or the check would fail and nothing would be saved.
    if (!record.isReadVoice && record.isPrivate) {
        const bool isOwn = RoleController::getInstance().isRole(said.rid(), said.srv_id());
        setVoiceReadStatus(isOwn ? said.to_rid() : said.rid(), isOwn ? said.to_srv_id() : said.srv_id(), said.voice());
    }
    record.isReadVoice = true;
    playRecord(said.voice());
}

// --- Voices that play by themselves, in the order of their arrival

void ChatController::queueVoice(const ChatRecordRef& record) {
    if (!sdk() || record->protoData.voice().empty() || !auToPlayVoice(record->channel)) return;
    autoVoiceCache_.push_back(record);
    // Starts at once when all is quiet. Otherwise the end of the current voice or recording calls
    // checkAutoVoice, or the timer is already waiting.
    if (curPlayingVoiceTag.empty() && fetchedVoice.empty() && !isRecording_ && !autoVoiceTimer_) playNextVoice();
}

void ChatController::playNextVoice() {
    if (autoVoiceCache_.empty()) return;
    const ChatRecordRef next = autoVoiceCache_.front();
    autoVoiceCache_.pop_front();
    next->isReadVoice = true;
    playRecord(next->protoData.voice());
}

void ChatController::checkAutoVoice() {
    if (!autoVoiceCache_.empty()) autoVoiceTimer_ = after(kBetween, [this] { playNextVoice(); });
}

void ChatController::clearAutoVoiceCache() {
    autoVoiceCache_.clear();
    // The timer goes with the queue, so no voice starts by itself after the player has chosen
    // another or begun to speak.
    TimerTool::remove(autoVoiceTimer_);
}
