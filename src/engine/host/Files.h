// Files of the game: what ships with it, what patches put over it, and what it may write.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Files {
public:
    // The folder that the game may write to; ends with "/" and exists.
    static const std::string& writablePath();
    static void setWritablePath(const std::string& folder);

    // Folders that are searched for a resource path, the first one first; each ends with "/".
    static const std::vector<std::string>& searchPaths();
    static void setSearchPaths(std::vector<std::string> folders);
    static void addSearchPath(const std::string& folder, bool front = false);
    // Grows with every change of the search paths: what caches found files compares it.
    static int searchVersion();

    // A resource path ("UIImages/a.png") or an absolute one. Paths that lead out of the searched
    // folders ("../") are never found.
    static std::string fullPath(std::string_view path);  // "" when there is no such file
    static bool exists(std::string_view path) { return !fullPath(path).empty(); }
    static std::optional<std::string> read(std::string_view path);

    // Writes to the side and renames, so that a crash never leaves half a file. Makes missing folders.
    static bool write(const std::string& file, std::string_view bytes);
    static bool makeFolder(const std::string& folder);
    static void remove(const std::string& fileOrFolder);  // with all that is in it
    static std::string md5(const std::string& file);  // lower-case hexadecimal; "" when it can't be read

    // True for a relative path that stays inside its folder: no "..", no drive, no leading "/".
    static bool isInside(std::string_view path);
};

// A whole file as memory: the system reads what is used of it.
class MappedFile {
public:
    explicit MappedFile(const std::string& file);
    ~MappedFile();
    MappedFile(const MappedFile&) = delete;
    std::string_view bytes() const { return bytes_; }  // none when it can't be read

private:
    std::string_view bytes_;
};

// MD5 of some bytes as 32 lower-case hexadecimal digits.
std::string md5Text(std::string_view bytes);

// Unpacks an archive into a folder, some entries a step, so that the screen stays alive. Refuses an
// archive with an entry that would leave the folder, or that unpacks to more than `limit` bytes, before
// it writes anything.
class Owner;
void unzip(Owner& owner, const std::string& archive, const std::string& folder, int64_t limit,
    std::function<void(int total, int done)> progress, std::function<void(bool ok, const std::string& error)> end);
