// Writes what the patch service serves for one kind of phone: the version files, the patch list and the
// archives. Tests build good and bad sets with it.
//
//     PatchSet patches(folder);                          // also Practice::Settings::patches
//     patches.add(1251, {{"Res/config/msg.json", "{}"}}).newest(1251);
#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

class PatchSet {
public:
    using Entries = std::vector<std::pair<std::string, std::string>>;  // path in the archive and content

    explicit PatchSet(std::string folder, const std::string& target = "win32") : folder_(std::move(folder) + "/" + target + "/") {}

    PatchSet& add(int version, const Entries& entries);  // names go in as they are, also "../x"
    PatchSet& addBytes(int version, const std::string& bytes);  // an archive as it is, or none at all
    PatchSet& damage(int version);  // the archive no longer has the digest of the list
    PatchSet& newest(int version, bool preRelease = false);

private:
    std::string archive(int version) const;
    std::string folder_;
    std::map<int, std::pair<size_t, std::string>> list_;  // size and digest by version
};
