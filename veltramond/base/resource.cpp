/*
 * Keeps one index for the whole process, from library to file name to content, made of views, so a
 * lookup copies no text. EmbeddedFiles constructors fill it and the lookups read it without a
 * lock, so filling must be over before threads ask.
 */
#include "veltramond/base/resource.h"

#include <map>

namespace veltramond::base {
namespace {

using Files = std::map<std::string_view, std::string_view>;

std::map<std::string_view, Files>& Libraries() {
    // A static inside the function exists from the first call on, so static objects elsewhere can
    // add their files in whatever order they are constructed.
    static std::map<std::string_view, Files> libraries;
    return libraries;
}

const Files& FilesOf(std::string_view library) {
    static const Files none;
    auto entry = Libraries().find(library);
    return entry == Libraries().end() ? none : entry->second;
}

}  // namespace

EmbeddedFiles::EmbeddedFiles(std::string_view library, const EmbeddedFile* files, size_t count) {
    for (size_t i = 0; i < count; ++i) {
        Libraries()[library].emplace(files[i].name, std::string_view(files[i].begin, files[i].end - files[i].begin));
    }
}

std::optional<std::string_view> Resource(std::string_view library, std::string_view name) {
    const auto& files = FilesOf(library);
    auto file = files.find(name);
    if (file == files.end()) return std::nullopt;
    return file->second;
}

bool IsResource(std::string_view text) {
    for (const auto& [library, files] : Libraries()) {
        for (const auto& [name, content] : files) {
            // Compares addresses, not characters: an equal text copied elsewhere does not count.
            if (content.data() == text.data() && content.size() == text.size()) return true;
        }
    }
    return false;
}

std::vector<std::string_view> ResourceNames(std::string_view library, std::string_view prefix) {
    std::vector<std::string_view> names;
    for (const auto& [name, content] : FilesOf(library)) {
        if (name.starts_with(prefix)) names.push_back(name);
    }
    return names;
}

}  // namespace veltramond::base
