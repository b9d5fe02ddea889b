/*
 * Unpacks a zip archive in slices that Steps calls. The first slice runs check() over all entries,
 * later ones write files through unpackSome() into a folder aside, and the last one lets
 * moveOver() rename them into place. A fault is kept in fault_, stops the stages after it and is
 * handed to the end callback. The function stored in Steps owns the Unpacking, so dropping it
 * closes the archive and removes the folder aside.
 */
#include <filesystem>
#include <fstream>

#include <zip.h>

#include "engine/base/Logger.h"
#include "engine/base/Owner.h"
#include "engine/host/Files.h"
#include "engine/host/Steps.h"

namespace fs = std::filesystem;

namespace {

// What one step does at most: about what a phone unpacks in a few milliseconds.
constexpr int64_t BYTES_A_STEP = 512 << 10;
// Folders and tiny files cost time that their bytes don't show, so entries are limited too.
constexpr int ENTRIES_A_STEP = 50;

// Unpacks into a folder beside the wanted one and moves the files over only when all are there, so that
// an archive with a fault in its middle, or a game closed meanwhile, changes nothing.
class Unpacking {
public:
    // For the folder "/data/res" and the archive "/tmp/a.zip", folder_ becomes "/data/res/" and
    // aside_ "/data/res.a.zip/". Both have the same parent, so that moving over is normally a mere
    // rename.
    Unpacking(Life owner, const std::string& archive, const std::string& folder, int64_t limit, std::function<void(int, int)> progress,
        std::function<void(bool, const std::string&)> end)
        : owner_(std::move(owner)),
          archive_(archive),
          folder_(folder.ends_with('/') ? folder : folder + "/"),
          aside_(folder_.substr(0, folder_.size() - 1) + "." + fs::path(archive).filename().string() + "/"),
          limit_(limit),
          progress_(std::move(progress)),
          end_(std::move(end)) {}
    Unpacking(const Unpacking&) = delete;
    ~Unpacking() {
        if (entry_) zip_fclose(entry_);
        if (zip_) zip_discard(zip_);
        Files::remove(aside_);
    }

    // Returns true while there is more to do. The end callback is called once, just before the
    // last return, unless the owner ended first.
    bool step() {
        if (!zip_) {
            if (check()) return true;
        } else {
            int before = done_;
            // Full reads bring 32 KiB each, so 16 of them fill a step. An entry that isn't
            // finished then stays open in entry_ for the next one.
            int64_t bytes = 0;
            while (fault_.empty() && done_ < total_ && bytes < BYTES_A_STEP && done_ < before + ENTRIES_A_STEP) bytes += unpackSome();
            if (fault_.empty() && done_ != before && progress_) progress_(total_, done_);
            // The progress callback may have ended the owner, and then the end callback must not
            // be called.
            if (owner_.over()) return false;
            if (fault_.empty() && done_ < total_) return true;
            if (fault_.empty()) moveOver();
        }
        if (!fault_.empty()) Logger::warn("Cannot unpack", archive_, "-", fault_);
        end_(fault_.empty(), fault_);
        return false;
    }

private:
    Life owner_;
    // aside_ is built from folder_, so it must stay declared after it.
    std::string archive_, folder_, aside_;
    int64_t limit_;
    std::function<void(int, int)> progress_;
    std::function<void(bool, const std::string&)> end_;

    zip_t* zip_ = nullptr;
    int total_ = 0, done_ = 0;
    zip_file_t* entry_ = nullptr;  // the one being unpacked
    int64_t left_ = 0;  // bytes it may still have
    std::ofstream out_;
    std::string fault_;

    // Looks at every entry before anything is unpacked, so a refused archive leaves the wanted
    // folder as it was.
    bool check() {
        Files::remove(aside_);  // what a game that was closed meanwhile has left
        int code = 0;
        zip_ = zip_open(archive_.c_str(), ZIP_RDONLY, &code);
        if (!zip_) return fail("it is no archive, or cannot be opened");
        total_ = static_cast<int>(zip_get_num_entries(zip_, 0));
        int64_t room = limit_;
        for (int i = 0; i < total_; ++i) {
            zip_stat_t entry;
            if (zip_stat_index(zip_, i, 0, &entry) != 0 || !(entry.valid & ZIP_STAT_NAME) || !(entry.valid & ZIP_STAT_SIZE))
                return fail("an entry has no name or size");
            if (!Files::isInside(entry.name)) return fail(fmt::format("the entry \"{}\" leads out of the folder", entry.name));
            if (isLink(i)) return fail(fmt::format("the entry \"{}\" is a link", entry.name));
            // Compares with the room left instead of adding up sizes, which could overflow. With a
            // limit of 100, an entry of 60 leaves 40, and one of 50 is then refused.
            if (entry.size > static_cast<uint64_t>(room)) return fail("it unpacks to more than allowed");
            room -= static_cast<int64_t>(entry.size);
        }
        return true;
    }

    // Archives made on Unix keep the file mode in the upper 16 bits. Masked with 0170000, a mode
    // of 0120777 gives 0120000, a symbolic link, while 0100644 gives 0100000, a plain file.
    bool isLink(int index) {
        uint8_t system = 0;
        uint32_t attributes = 0;
        zip_file_get_external_attributes(zip_, index, 0, &system, &attributes);
        return system == ZIP_OPSYS_UNIX && (attributes >> 16 & 0170000) == 0120000;
    }

    // Opens the next entry, or writes its next bytes; gives their number.
    int64_t unpackSome() {
        if (!entry_) {
            openNext();
            return 0;
        }
        char bytes[1 << 15];
        int64_t count = zip_fread(entry_, bytes, sizeof bytes);
        // The false from fail() becomes 0 bytes here; the loop in step() stops because fault_ is
        // set.
        if (count < 0) return fail(zip_file_strerror(entry_));
        left_ -= count;
        // check() could only add up the sizes that the entries state. Stopping here, before the
        // write, makes the limit hold for the real bytes as well.
        if (left_ < 0) return fail("an entry is longer than it says");
        if (count) {
            out_.write(bytes, count);
            return count;
        }
        // A count of 0 is the end of the entry. Closing writes out what is still buffered, so a
        // full disk may show only now.
        out_.close();
        if (!out_) return fail("the disk is full or cannot be written");
        zip_fclose(std::exchange(entry_, nullptr));
        ++done_;
        return 0;
    }

    void openNext() {
        zip_stat_t entry;
        zip_stat_index(zip_, done_, 0, &entry);
        std::string file = aside_ + entry.name;
        // A name that ends with "/" is a folder: it has no bytes and is done at once.
        if (file.ends_with('/')) {
            Files::makeFolder(file);
            ++done_;
            return;
        }
        // An archive need not list the folders of its files.
        Files::makeFolder(fs::path(file).parent_path().string());
        out_ = std::ofstream(file, std::ios::binary | std::ios::trunc);
        left_ = static_cast<int64_t>(entry.size);
        entry_ = zip_fopen_index(zip_, done_, 0);
        if (!entry_) fail(zip_strerror(zip_));
        else if (!out_) fail(fmt::format("cannot write \"{}\"", entry.name));
    }

    void moveOver() {
        Files::makeFolder(folder_);
        std::error_code ended, fault;
        for (fs::recursive_directory_iterator file(aside_, ended), none; !ended && file != none; file.increment(ended)) {
            // Cuts off the folder aside: "/data/res.a.zip/ui/a.png" becomes "/data/res/ui/a.png".
            // The iterator gives a folder before its contents, so the target's folder exists by
            // then.
            fs::path target = folder_ + file->path().string().substr(aside_.size());
            if (file->is_directory()) fs::create_directories(target, fault);
            else fs::rename(file->path(), target, fault);
            if (fault) {
                fail(fmt::format("cannot write \"{}\"", target.string()));
                return;
            }
        }
    }

    bool fail(std::string fault) {
        fault_ = std::move(fault);
        return false;
    }
};

}  // namespace

void unzip(Owner& owner, const std::string& archive, const std::string& folder, int64_t limit,
    std::function<void(int total, int done)> progress, std::function<void(bool ok, const std::string& error)> end) {
    // Shared because std::function needs something that can be copied, which Unpacking can't be.
    auto work = std::make_shared<Unpacking>(owner.life(), archive, folder, limit, std::move(progress), std::move(end));
    Steps::add(owner, [work] { return work->step(); });
}
