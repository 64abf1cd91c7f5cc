/*
 * Lists the packages and modules of a folder, decodes module texts and computes hashes that are
 * the same in every process. ListPackage sorts what it finds, and HashCode builds on that order to
 * turn names, times and sizes into one number that shows whether a folder has changed. File system
 * errors do not get out as exceptions: entries are skipped, and texts come back empty.
 */
#include "veltramond/languages/python/modules/module_files.h"

#include "veltramond/base/encoding.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/syntax/scanner.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <regex>

namespace veltramond::languages::python {
namespace {

namespace fs = std::filesystem;

/// From the year 1 to 1970.
constexpr int64_t TicksAtUnixTime0 = 621'355'968'000'000'000;

int64_t TicksOf(fs::file_time_type time) {
    auto sinceUnixTime0 = std::chrono::file_clock::to_sys(time).time_since_epoch();
    // Nanoseconds become ticks of 100 ns: one second after 1970 adds 1,000,000,000 / 100 =
    // 10,000,000 ticks.
    return TicksAtUnixTime0 + std::chrono::duration_cast<std::chrono::nanoseconds>(sinceUnixTime0).count() / 100;
}

/// What one of the first two lines says: "# -*- coding: latin-1 -*-".
const base::Encoding& FindEncoding(std::string_view bytes) {
    // A byte order mark decides before any declaration in the text.
    if (const auto* marked = base::Encoding::FromMark(bytes)) return *marked;
    size_t end = std::min(bytes.find('\n'), bytes.size());
    // Finds the end of the second line. The inner min keeps the start of the search within the
    // text when there is only one line, and the outer one replaces npos.
    end = std::min(bytes.find('\n', std::min(end + 1, bytes.size())), bytes.size());
    // Only blanks may stand before the "#", so a comment behind code does not count.
    static const std::regex declaration(R"((?:^|\n)[ \t\f]*#.*?coding[:=][ \t]*([-\w.]+))");
    std::match_results<std::string_view::const_iterator> match;
    auto head = bytes.substr(0, std::min<size_t>(end, 1000));
    if (!std::regex_search(head.begin(), head.end(), match, declaration)) return base::Encoding::Utf8();
    std::string name = match[1].str();
    // Spellings are made alike before they are compared: "Latin_1" becomes "latin-1".
    std::ranges::transform(name, name.begin(), [](char c) { return c == '_' ? '-' : char(std::tolower(c)); });
    bool isLatin1 = name.starts_with("latin-1") || name.starts_with("iso-8859-1") || name == "latin1";
    const auto* western = isLatin1 ? base::Encoding::ForCodePage(1252) : nullptr;
    return western ? *western : base::Encoding::Utf8();
}

}  // namespace

bool IsModuleFile(std::u16string_view fileName, bool allowInitModule) {
    if (!fileName.ends_with(u".py")) return false;
    // The name `__init__` is a valid identifier, so it needs a test of its own.
    return IsValidIdentifier(fileName.substr(0, fileName.size() - 3)) && (allowInitModule || fileName != u"__init__.py");
}

bool IsPackageFolder(std::u16string_view path, PythonVersion version) {
    std::u16string_view name = path.substr(path.rfind(u'/') + 1);
    if (!IsValidIdentifier(name) || name == u"__pycache__") return false;
    std::error_code error;
    fs::path folder = base::ToPath(path);
    return version == PythonVersion::Version2 ? fs::is_regular_file(folder / "__init__.py", error)
                                              : fs::is_directory(folder, error);
}

PackageContents ListPackage(std::u16string_view path, PythonVersion version) {
    PackageContents contents;
    std::error_code error;
    // The calls that take an error code do not throw. If the folder cannot be opened the list
    // stays empty, and if going on fails it ends with what was found so far.
    for (fs::directory_iterator entry(base::ToPath(path), error), end; !error && entry != end; entry.increment(error)) {
        std::error_code unreadable;
        std::u16string name = base::FromPath(entry->path().filename());
        std::u16string full = std::u16string(path).append(u"/").append(name);
        if (entry->is_directory(unreadable)) {
            if (IsPackageFolder(full, version)) contents.packages.push_back(std::move(full));
            continue;
        }
        if (!IsModuleFile(name, true) || !entry->is_regular_file(unreadable)) continue;
        auto time = entry->last_write_time(unreadable);
        auto size = entry->file_size(unreadable);
        if (!unreadable) contents.modules.push_back({std::move(full), TicksOf(time), int64_t(size)});
    }
    // The file system promises no order. Without sorting, the same folder could give different
    // hash codes.
    std::ranges::sort(contents.packages);
    std::ranges::sort(contents.modules, {}, &PackageContents::Module::path);
    return contents;
}

int32_t PackageContents::HashCode() const {
    // Another number, when modules are read in another way: what older programs have found is outdated then.
    std::string text = "4/";
    for (const auto& package : packages) text += base::ToUtf8(package) + "/";
    for (const auto& module : modules)
        text += base::ToUtf8(module.path) + std::to_string(module.time) + " " + std::to_string(module.size) + "/";
    return StableHash(base::FromUtf8(text));
}

std::u16string ReadModuleText(std::u16string_view path) {
    try {
        std::string bytes = base::ReadFile(base::ToPath(path));
        std::u16string text = FindEncoding(bytes).Decode(bytes);
        // Line breaks become plain "\n", and positions in the text count without the removed
        // characters.
        std::erase(text, u'\r');
        return text;
    } catch (const base::InputOutputException&) {
        return {};
    }
}

int32_t StableHash(std::u16string_view text) {
    uint32_t hash = 2166136261;
    for (char16_t character : text) {
        // The low byte goes first whatever the byte order of the machine, and unsigned
        // multiplication wraps around by definition. Names of cache files and stored hash codes
        // depend on this result, so any change to it makes existing caches useless.
        hash = (hash ^ (character & 0xFF)) * 16777619;
        hash = (hash ^ (character >> 8)) * 16777619;
    }
    return int32_t(hash);
}

}  // namespace veltramond::languages::python
