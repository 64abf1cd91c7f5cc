/*
 * Lists the files of the Git project around a file by reading Git's index itself, without starting
 * Git. Around climbs from the file's folder towards the root until GitFolderIn finds a Git folder,
 * and GitIndex turns the index there into names relative to the project. The parser gives all
 * names or none: one entry that does not add up discards the whole attempt.
 */
#include "app/core/services/project_files.h"

#include "base/errors.h"
#include "base/files.h"
#include "base/unicode.h"

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string_view>

namespace veltramond::app {
namespace {

using Names = std::vector<std::string>;

/// Git's list of the files that it looks after. Whatever is no such list has no names.
class GitIndex {
public:
    // Keeps a view only, so the content must live until Read has returned. The names it returns
    // are copies.
    explicit GitIndex(std::string_view content) : content(content) {}

    Names Read() const {
        if (!content.starts_with("DIRC")) return {};
        // New repositories may have longer hashes, and only the names tell.
        for (size_t hashLength : {20, 32}) {
            if (auto names = ReadNames(hashLength)) return *names;
        }
        return {};
    }

private:
    uint32_t NumberAt(size_t place, size_t length) const {
        // The highest byte comes first: 0, 0, 1, 2 make 258. The cast keeps bytes from 0x80 on
        // from turning negative and spoiling the higher bits. The caller checks that the place
        // lies within the content.
        uint32_t number = 0;
        for (size_t i = 0; i < length; ++i) number = number << 8 | static_cast<unsigned char>(content[place + i]);
        return number;
    }

    std::optional<Names> ReadNames(size_t hashLength) const {
        constexpr size_t HeaderLength = 12, TimesAndSizes = 40;
        constexpr uint32_t LongName = 0xFFF, HasMoreFlags = 0x4000;
        if (content.size() < HeaderLength) return std::nullopt;
        const uint32_t version = NumberAt(4, 4);
        Names names;
        size_t place = HeaderLength;
        for (uint32_t count = NumberAt(8, 4); count > 0; --count) {
            const size_t start = place;
            place += TimesAndSizes + hashLength;
            // Four bytes cover both cases: two for the flags, and two more if HasMoreFlags is set.
            if (place + 4 > content.size()) return std::nullopt;
            const uint32_t flags = NumberAt(place, 2);
            place += flags & HasMoreFlags ? 4 : 2;
            std::string name;
            if (version >= 4) {
                // It shares its start with the one before.
                size_t dropped = 0;
                for (bool goesOn = true, isFirst = true; goesOn; isFirst = false) {
                    if (place >= content.size()) return std::nullopt;
                    auto byte = static_cast<unsigned char>(content[place++]);
                    // Seven bits per byte, and the top bit says that another follows. Adding one
                    // before the shift lets two bytes begin where one ends: 0x7F is 127, and 0x80
                    // 0x00 is (0 + 1) << 7 = 128.
                    dropped = (isFirst ? 0 : (dropped + 1) << 7) | (byte & 0x7F);
                    goesOn = byte & 0x80;
                }
                if (!names.empty()) name = names.back();
                // Checked first, as the subtraction below would wrap around. After "src/main.c",
                // dropping 6 leaves "src/", to which the entry's own text is added.
                if (dropped > name.size()) return std::nullopt;
                name.resize(name.size() - dropped);
            }
            size_t end = content.find('\0', place);
            if (end == content.npos) return std::nullopt;
            name += content.substr(place, end - place);
            // The low 12 bits hold the name's length, or 0xFFF for anything longer, so a name of
            // 5000 bytes compares as 4095 on both sides.
            if ((flags & LongName) != std::min<size_t>(name.size(), LongName)) return std::nullopt;
            names.push_back(std::move(name));
            // Before version 4, entries are padded with 1 to 8 zero bytes to a multiple of 8: a
            // length of 70 goes on at 72, and 72 goes on at 80.
            place = version >= 4 ? end + 1 : start + (end - start + 8) / 8 * 8;
        }
        return names;
    }

    std::string_view content;
};

/// Null where there is none. In a second working tree, or a project within another, a file tells where it is.
std::optional<std::filesystem::path> GitFolderIn(const std::filesystem::path& folder) {
    // With an error code these checks do not throw, so a folder that cannot be examined counts as
    // one without Git.
    std::error_code error;
    auto path = folder / ".git";
    if (std::filesystem::is_directory(path, error)) return path;
    if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
    constexpr std::string_view Lead = "gitdir: ";
    std::string content = base::ReadFile(path);
    if (!content.starts_with(Lead)) return std::nullopt;
    // An absolute path after the lead replaces the folder, and a relative one is taken from it.
    // Without a line break, the length is huge and substr stops at the end of the text.
    return folder / content.substr(Lead.size(), content.find('\n') - Lead.size());
}

}  // namespace

std::vector<ProjectFiles::File> ProjectFiles::Around(const std::filesystem::path& file) {
    std::vector<File> files;
    try {
        for (auto folder = file.parent_path(); folder.has_relative_path(); folder = folder.parent_path()) {
            auto gitFolder = GitFolderIn(folder);
            if (!gitFolder) continue;
            for (const auto& name : GitIndex(base::ReadFile(*gitFolder / "index")).Read()) {
                files.push_back({folder / name, base::FromPath(name)});
            }
            // The nearest project decides, even if its list is empty; folders further up are not
            // searched.
            return files;
        }
    } catch (const base::InputOutputException&) {
        // A project without any files yet has no list, either.
    }
    return files;
}

}  // namespace veltramond::app
