/*
 * Finds, reads, writes and hashes files. A relative path is tried in the search folders in order
 * and the first hit wins; an absolute one is taken as it stands. The folders live in one shared
 * State, whose version rises with each change of the search list, so that a caller can tell when
 * an earlier lookup may be out of date. The writable folder is settled at its first use, unless
 * one was set before.
 */
#include "engine/host/Files.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include <SDL_filesystem.h>
#include <fcntl.h>
#include <openssl/evp.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/Logger.h"

namespace fs = std::filesystem;

namespace {

// As it is kept: absolute, and with a "/" at the end.
std::string folderPath(const std::string& folder) {
    // An empty name stands for the working folder. A relative one is fixed now, so a later change
    // of the working folder does not move it.
    std::string path = fs::absolute(folder.empty() ? "." : folder).string();
    return path.ends_with('/') ? path : path + '/';
}

std::string takeText(char* text) {  // one that SDL allocated
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

std::string defaultWritablePath() {
    if (const char* chosen = std::getenv("JOURNEY_HOME"); chosen && *chosen) return chosen;
    std::string folder = takeText(SDL_GetPrefPath(nullptr, "journey"));
    return folder.empty() ? (fs::temp_directory_path() / "journey").string() : folder;
}

// Runs while State is being built, so it must not call anything that goes through state().
std::vector<std::string> defaultSearchPaths() {
    if (const char* chosen = std::getenv("JOURNEY_RES"); chosen && *chosen) return {folderPath(chosen)};
    std::string program = takeText(SDL_GetBasePath());
    // For a program in /opt/game/bin/ this tries /opt/game/bin/res/, /opt/game/res/ and /opt/res/.
    // The slash at the end survives, and fullPath() relies on it.
    for (const char* place : {"res/", "../res/", "../../res/"})
        if (fs::path folder = fs::path(program + place).lexically_normal(); fs::is_directory(folder)) return {folder.string()};
    Logger::error("No folder \"res\" beside the program or above it; JOURNEY_RES can name one");
    return {};
}

struct State {
    std::string writable;
    std::vector<std::string> search = defaultSearchPaths();
    int version = 1;
};
State& state() {
    static State current;
    return current;
}

class Digest {
public:
    Digest() { EVP_DigestInit_ex(context_, EVP_md5(), nullptr); }
    ~Digest() { EVP_MD_CTX_free(context_); }
    Digest(const Digest&) = delete;
    void add(std::string_view bytes) { EVP_DigestUpdate(context_, bytes.data(), bytes.size()); }
    // Ends the digest, so it is called once, after the last add(). The 16 bytes of MD5 become 32
    // digits, a byte of 7 being "07".
    std::string text() {
        unsigned char digest[EVP_MAX_MD_SIZE];
        unsigned int length = 0;
        EVP_DigestFinal_ex(context_, digest, &length);
        std::string out;
        for (unsigned int i = 0; i < length; ++i) fmt::format_to(std::back_inserter(out), "{:02x}", digest[i]);
        return out;
    }

private:
    EVP_MD_CTX* context_ = EVP_MD_CTX_new();
};

}  // namespace

const std::string& Files::writablePath() {
    if (state().writable.empty()) setWritablePath(defaultWritablePath());
    return state().writable;
}

void Files::setWritablePath(const std::string& folder) {
    state().writable = folderPath(folder);
    if (!makeFolder(state().writable)) Logger::error("Cannot make the folder", state().writable);
}

const std::vector<std::string>& Files::searchPaths() { return state().search; }

void Files::setSearchPaths(std::vector<std::string> folders) {
    for (std::string& folder : folders) folder = folderPath(folder);
    state().search = std::move(folders);
    ++state().version;
}

void Files::addSearchPath(const std::string& folder, bool front) {
    std::vector<std::string>& search = state().search;
    search.insert(front ? search.begin() : search.end(), folderPath(folder));
    ++state().version;
}

int Files::searchVersion() { return state().version; }

// Gives "" when nothing fits. A folder is no hit, and an error while looking counts as not found.
std::string Files::fullPath(std::string_view path) {
    std::error_code fault;
    if (path.starts_with('/')) return fs::is_regular_file(path, fault) ? std::string(path) : "";
    if (!isInside(path)) return "";
    for (const std::string& folder : state().search)
        if (std::string file = folder + std::string(path); fs::is_regular_file(file, fault)) return file;
    return "";
}

std::optional<std::string> Files::read(std::string_view path) {
    std::string file = fullPath(path);
    if (file.empty()) return {};
    std::ifstream in(file, std::ios::binary | std::ios::ate);
    if (!in) return {};
    // The file was opened at its end, so tellg() is its size; a failed tellg() gives -1, hence the
    // lower bound. An empty file yields an empty string, not nothing.
    std::string bytes(static_cast<size_t>(std::max<std::streamoff>(in.tellg(), 0)), '\0');
    in.seekg(0);
    if (!in.read(bytes.data(), static_cast<std::streamsize>(bytes.size()))) return {};
    return bytes;
}

bool Files::write(const std::string& file, std::string_view bytes) {
    std::error_code fault;
    fs::create_directories(fs::path(file).parent_path(), fault);
    std::string aside = file + ".tmp";
    std::ofstream out(aside, std::ios::binary | std::ios::trunc);
    out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Closing flushes the last bytes, so only after it does good() tell whether they were all
    // written.
    out.close();
    bool written = out.good();
    // The rename puts the finished file in place in one step; when writing fails, the old file is
    // still whole.
    if (written) fs::rename(aside, file, fault);
    if (written && !fault) return true;
    Logger::error("Cannot write", file);
    fs::remove(aside, fault);
    return false;
}

bool Files::makeFolder(const std::string& folder) {
    std::error_code fault;
    fs::create_directories(folder, fault);
    // Asked anew because create_directories() also returns false for a folder that already exists.
    return fs::is_directory(folder, fault);
}

void Files::remove(const std::string& fileOrFolder) {
    std::error_code fault;
    fs::remove_all(fileOrFolder, fault);
}

std::string Files::md5(const std::string& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in || fs::is_directory(file)) return "";
    Digest digest;
    std::vector<char> part(1 << 16);
    do {
        in.read(part.data(), static_cast<std::streamsize>(part.size()));
        // The last read usually falls short and fails the stream, yet its bytes count, so they are
        // added before the test. 100000 bytes come as 65536 and 34464.
        digest.add({part.data(), static_cast<size_t>(in.gcount())});
    } while (in);
    return in.bad() ? "" : digest.text();
}

bool Files::isInside(std::string_view path) {
    if (path.empty() || path[0] == '/' || path[0] == '\\' || path.find('\0') != std::string_view::npos) return false;
    if (path.size() > 1 && path[1] == ':') return false;
    for (size_t start = 0; start <= path.size();) {
        size_t end = std::min(path.find_first_of("/\\", start), path.size());
        // Whole parts are compared: "a/../b" is refused at its second part, while "a..b" passes.
        if (path.substr(start, end - start) == "..") return false;
        start = end + 1;
    }
    return true;
}

MappedFile::MappedFile(const std::string& file) {
    const int opened = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (opened < 0) return;
    struct stat about {};
    // A length of 0 cannot be mapped, so an empty file leaves bytes_ empty, just as a failure
    // does. The mapping outlasts the descriptor, which is closed at once.
    if (fstat(opened, &about) == 0 && about.st_size > 0)
        if (void* at = mmap(nullptr, static_cast<size_t>(about.st_size), PROT_READ, MAP_PRIVATE, opened, 0); at != MAP_FAILED)
            bytes_ = {static_cast<const char*>(at), static_cast<size_t>(about.st_size)};
    ::close(opened);
}

MappedFile::~MappedFile() {
    // Views of the bytes end with this object.
    if (!bytes_.empty()) munmap(const_cast<char*>(bytes_.data()), bytes_.size());
}

std::string md5Text(std::string_view bytes) {
    Digest digest;
    digest.add(bytes);
    return digest.text();
}
