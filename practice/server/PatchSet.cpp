/*
 * Builds zip archives in memory with libzip and writes them below folder_, with a list of their
 * sizes and digests. Each addition writes the whole list again from list_, so the file names what
 * this object has added and nothing from before.
 */
#include "practice/server/PatchSet.h"

#include <stdexcept>

#include <fmt/format.h>
#include <zip.h>

#include "engine/host/Files.h"

namespace {

std::string zipped(const PatchSet::Entries& entries) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* buffer = zip_source_buffer_create(nullptr, 0, 0, &error);
    zip_t* zip = buffer ? zip_open_from_source(buffer, ZIP_TRUNCATE, &error) : nullptr;
    if (!zip) throw std::runtime_error(zip_error_strerror(&error));
    // zip_close() gives up its reference to the source; this extra one keeps the bytes readable
    // until zip_source_free() below.
    zip_source_keep(buffer);
    for (const auto& [name, text] : entries) {
        // The 0 leaves the text with the caller. libzip reads it only in zip_close(), so entries
        // must live until then.
        zip_source_t* content = zip_source_buffer(zip, text.data(), text.size(), 0);
        if (zip_file_add(zip, name.c_str(), content, ZIP_FL_ENC_UTF_8) < 0) throw std::runtime_error(zip_strerror(zip));
    }
    if (zip_close(zip) < 0) throw std::runtime_error(zip_strerror(zip));
    std::string bytes;
    char part[4096];
    zip_source_open(buffer);
    for (zip_int64_t count; (count = zip_source_read(buffer, part, sizeof part)) > 0;) bytes.append(part, static_cast<size_t>(count));
    zip_source_close(buffer);
    zip_source_free(buffer);
    return bytes;
}

void write(const std::string& file, const std::string& bytes) {
    if (!Files::write(file, bytes)) throw std::runtime_error("can't write " + file);
}

}  // namespace

std::string PatchSet::archive(int version) const { return fmt::format("{}pack/patch_{}.zip", folder_, version); }

PatchSet& PatchSet::addBytes(int version, const std::string& bytes) {
    write(archive(version), bytes);
    list_[version] = {bytes.size(), md5Text(bytes)};
    // One archive of 300 bytes gives {files = {[1251] = {size = 300, md5 = "..."}, }}. A version
    // added twice appears once, with its latest values.
    std::string text = "{files = {";
    for (const auto& [number, file] : list_) text += fmt::format("[{}] = {{size = {}, md5 = \"{}\"}}, ", number, file.first, file.second);
    write(folder_ + "pack/patchs.list", text + "}}");
    return *this;
}

PatchSet& PatchSet::add(int version, const Entries& entries) { return addBytes(version, zipped(entries)); }

PatchSet& PatchSet::damage(int version) {
    // The list stays as it is. The archive must exist already, or value() throws.
    write(archive(version), Files::read(archive(version)).value() + "x");
    return *this;
}

PatchSet& PatchSet::newest(int version, bool preRelease) {
    write(folder_ + (preRelease ? "pre_version.info" : "version.info"), std::to_string(version));
    return *this;
}
