// The pictures that players have uploaded: fetched from their servers and kept in the cache folder.
#include <set>

#include "core/system/ResPathManager.h"
#include "core/system/SystemUtils.h"
#include "engine/base/Logger.h"
#include "engine/draw/Picture.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"
#include "engine/ui/Image.h"

namespace {

constexpr int64_t kMostBytes = 1 << 20;
constexpr int kLongestSide = 1024;

struct Waiting {
    Weak<Image> image;
    bool hasImage;  // else only the callback waits
    std::string careerHead;
    std::function<void(const std::string&)> callback;
};
std::map<std::string, std::vector<Waiting>> waiting;  // for the fetch of a file
std::set<std::string> fetched;  // in this run, whatever came of it
Owner program;

void show(Image* image, const std::string& path, const std::function<void(const std::string&)>& callback) {
    if (image) image->setPicture(path);
    if (callback) callback(path);
}

// An uploaded picture may have any size: it takes the place of the career's head.
void showAvatar(
    Image* image, const std::string& file, const std::string& careerHead, const std::function<void(const std::string&)>& callback) {
    if (image) image->setSize(image->size().width > 0 ? image->size() : Pictures::get(careerHead)->size);
    show(image, file, callback);
}

// "": there is none. The server's id becomes part of a file name and of an address.
std::string avatarName(const RoleHead& head) {
    const auto isPlain = [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
    if (head.face_id != 1 || head.rid <= 0 || head.srv_id.empty() || !std::ranges::all_of(head.srv_id, isPlain)) return "";
    return fmt::format("{}_{}.png", head.srv_id, head.rid);
}

std::string hostOf(const RoleHead& head) {
    if (head.msrv_id.empty()) return UserDefault::get("ChooseServerHost");
    std::string host = SystemUtils::getHostByMsrvId(head.msrv_id);
    if (host.empty()) Logger::debug("msrv_id对应的服务器找不到！", head.msrv_id);
    return host;
}

bool keep(const std::string& file, const WebAnswer& answer) {
    if (!answer.ok() || !Pictures::isPicture(answer.body, kLongestSide)) return false;
    const bool written = Files::write(file, answer.body);
    Logger::debug(written ? "自定义头像路径在加载完后返回" : "加载完成-警告：玩家的设备无法写入自定义头像", file);
    return written;
}

void fetch(const std::string& file, const std::string& url) {
    Web::start(program, {.url = url, .limit = kMostBytes}, [file](const WebAnswer& answer) {
        const bool kept = keep(file, answer);
        fetched.insert(file);
        Pictures::forget(file);
        const auto images = std::move(waiting[file]);
        waiting.erase(file);
        for (const Waiting& w : images) {
            if (w.hasImage && !w.image) continue;
            if (kept) showAvatar(w.image.get(), file, w.careerHead, w.callback);
            else show(w.image.get(), w.careerHead, w.callback);
        }
    });
}

}  // namespace

std::string ResPathManager::getRoleHead(const RoleHead& head) {
    const std::string careerHead = fmt::format(
        "icon/head/player/{}", head.isGarden ? fmt::format("phead{}.png", head.career) : fmt::format("fhead{}.jpg", head.career));
    // A row that now shows somebody else no longer waits for the former one's picture.
    if (head.imageHead)
        for (auto& [file, images] : waiting) std::erase_if(images, [&](const Waiting& w) { return w.image.get() == head.imageHead; });

    const std::string name = avatarName(head), file = Files::writablePath() + "headCache/" + name;
    if (!name.empty() && fetched.contains(file) && Files::exists(file)) {
        showAvatar(head.imageHead, file, careerHead, head.callback);
        return file;
    }
    show(head.imageHead, careerHead, head.callback);
    if (name.empty() || fetched.contains(file)) return careerHead;
    const std::string host = hostOf(head);
    if (host.empty()) return careerHead;
    const bool asked = waiting.contains(file);
    waiting[file].push_back({head.imageHead, head.imageHead != nullptr, careerHead, head.callback});
    if (!asked) fetch(file, "http://" + host + "/avatar/" + name);
    return file;
}
