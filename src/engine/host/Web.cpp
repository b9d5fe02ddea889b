#include "engine/host/Web.h"

#include <filesystem>
#include <fstream>

#include <curl/curl.h>

#include "engine/host/Files.h"

namespace {

// One request on its way.
class Transfer {
public:
    Transfer(WebRequest request, Life owner, WebReply reply)
        : request_(std::move(request)), owner_(std::move(owner)), reply_(std::move(reply)) {
        curl_easy_setopt(easy_, CURLOPT_URL, request_.url.c_str());
        curl_easy_setopt(easy_, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(easy_, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(easy_, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(easy_, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(easy_, CURLOPT_CONNECTTIMEOUT, 10L);
        curl_easy_setopt(easy_, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(easy_, CURLOPT_LOW_SPEED_TIME, 20L);
        if (request_.file.empty()) curl_easy_setopt(easy_, CURLOPT_TIMEOUT, 60L);
        curl_easy_setopt(easy_, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(easy_, CURLOPT_QUICK_EXIT, 1L);  // else ending a request waits for its name look-up
        curl_easy_setopt(easy_, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(easy_, CURLOPT_PRIVATE, this);
        curl_easy_setopt(easy_, CURLOPT_WRITEDATA, this);
        curl_easy_setopt(
            easy_, CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t size, size_t count, void* self) {
                return static_cast<Transfer*>(self)->take({bytes, size * count}) ? size * count : 0;
            });
        if (!request_.body.empty()) {
            curl_easy_setopt(easy_, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body.size()));
            curl_easy_setopt(easy_, CURLOPT_POSTFIELDS, request_.body.data());
        }
    }
    Transfer(const Transfer&) = delete;
    ~Transfer() {
        leave();
        curl_easy_cleanup(easy_);
        if (out_.is_open()) dropFile();
    }

    void join(CURLM* multi) {
        multi_ = multi;
        curl_multi_add_handle(multi, easy_);
    }
    void leave() {
        if (multi_) curl_multi_remove_handle(std::exchange(multi_, nullptr), easy_);
    }
    bool ownerIsOver() const { return owner_.over(); }
    bool done() const { return done_; }

    void finish(CURLcode result) {
        done_ = true;
        leave();
        long status = 0;
        curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
        if (result != CURLE_OK) {
            if (answer_.error.empty()) answer_.error = curl_easy_strerror(result);
            answer_.body.clear();
        } else {
            answer_.status = static_cast<int>(status);
            if (!answer_.ok()) answer_.error = fmt::format("status {}", status);
        }
        if (!request_.file.empty()) keepFile();
    }

    // Both may do anything, also start requests and end owners.
    void tellProgress() {
        if (!request_.progress || got_ == told_ || owner_.over()) return;
        told_ = got_;
        curl_off_t total = 0;
        curl_easy_getinfo(easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
        request_.progress(got_, std::max<int64_t>(total, 0));
    }
    void tellEnd() {
        if (!owner_.over()) reply_(answer_);
    }

private:
    WebRequest request_;
    Life owner_;
    WebReply reply_;
    WebAnswer answer_;
    CURL* easy_ = curl_easy_init();
    CURLM* multi_ = nullptr;
    std::ofstream out_;
    int64_t got_ = 0, told_ = 0;
    bool done_ = false;

    std::string aside() const { return request_.file + ".tmp"; }
    void openFile() {
        Files::makeFolder(std::filesystem::path(request_.file).parent_path().string());
        out_.open(aside(), std::ios::binary | std::ios::trunc);
    }

    bool take(std::string_view bytes) {
        got_ += static_cast<int64_t>(bytes.size());
        if (got_ > request_.limit) {
            answer_.error = "the answer is too long";
            return false;
        }
        if (request_.file.empty()) {
            answer_.body += bytes;
            return true;
        }
        if (!out_.is_open()) openFile();
        out_.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
        if (!out_) answer_.error = "the file cannot be written";
        return out_.good();
    }

    void keepFile() {
        if (!answer_.ok()) return;  // the destructor drops what came
        if (!out_.is_open()) openFile();  // an empty answer
        out_.close();
        std::error_code fault;
        if (out_) std::filesystem::rename(aside(), request_.file, fault);
        if (out_ && !fault) return;
        answer_ = {0, "", "the file cannot be written"};
        dropFile();
    }
    void dropFile() {
        out_.close();
        std::error_code fault;
        std::filesystem::remove(aside(), fault);
    }
};

class Network final : public WebCarrier {
public:
    Network() { curl_global_init(CURL_GLOBAL_DEFAULT); }
    ~Network() override {
        transfers_.clear();
        curl_multi_cleanup(multi_);
    }

    void start(WebRequest request, Life owner, WebReply reply) override {
        transfers_.push_back(std::make_shared<Transfer>(std::move(request), std::move(owner), std::move(reply)));
        transfers_.back()->join(multi_);
    }

    void step() override {
        std::erase_if(transfers_, [](auto& transfer) { return transfer->ownerIsOver(); });
        if (transfers_.empty()) return;
        int running = 0, queued = 0;
        curl_multi_perform(multi_, &running);
        while (CURLMsg* message = curl_multi_info_read(multi_, &queued)) {
            if (message->msg != CURLMSG_DONE) continue;
            CURLcode result = message->data.result;
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            transfer->finish(result);
        }
        auto now = transfers_;
        std::erase_if(transfers_, [](auto& transfer) { return transfer->done(); });
        for (auto& transfer : now) {
            transfer->tellProgress();
            if (transfer->done()) transfer->tellEnd();
        }
    }

private:
    CURLM* multi_ = curl_multi_init();
    std::vector<std::shared_ptr<Transfer>> transfers_;
};

std::shared_ptr<WebCarrier>& carrier() {
    static std::shared_ptr<WebCarrier> current = std::make_shared<Network>();
    return current;
}

}  // namespace

std::string Web::encode(std::string_view text) {
    std::string out;
    for (unsigned char c : text) {
        bool plain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '_' || c == '.' ||
            c == '~';
        plain ? out += static_cast<char>(c) : out += fmt::format("%{:02X}", c);
    }
    return out;
}

void Web::get(Owner& owner, const std::string& url, WebReply reply) { start(owner, {url}, std::move(reply)); }

void Web::post(Owner& owner, const std::string& url, const std::vector<std::pair<std::string, std::string>>& fields, WebReply reply) {
    std::string body;
    for (auto& [name, value] : fields) body += (body.empty() ? "" : "&") + encode(name) + "=" + encode(value);
    start(owner, {url, std::move(body)}, std::move(reply));
}

void Web::start(Owner& owner, WebRequest request, WebReply reply) { carrier()->start(std::move(request), owner.life(), std::move(reply)); }

void Web::step() {
    auto current = carrier();  // an answer may bring in another one
    current->step();
}

void Web::use(std::unique_ptr<WebCarrier> wanted) {
    if (wanted) carrier() = std::move(wanted);
    else carrier() = std::make_shared<Network>();
}
