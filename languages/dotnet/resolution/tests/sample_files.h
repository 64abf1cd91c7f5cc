/*
 * Reads the C# files of a fetched sample project into memory, in a form that tests can parse
 * directly.
 */
#pragma once

#include "base/unicode.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

namespace veltramond::languages::dotnet {

struct SampleFile {
    std::u16string path;
    std::u16string text;
};

/// A project of those that scripts/fetch-csharp-samples.sh has fetched; nothing when it has not run.
inline std::vector<SampleFile> ReadSampleProject(const char* folder) {
    std::vector<SampleFile> files;
    std::error_code error;
    auto root = std::filesystem::path("build/csharp-samples") / folder;
    // With the error code, a folder that does not exist gives an empty range instead of an
    // exception.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root, error)) {
        if (entry.path().extension() != ".cs") continue;
        std::ifstream stream(entry.path(), std::ios::binary);
        std::u16string text = base::FromUtf8(std::string(std::istreambuf_iterator<char>(stream), {}));
        // Offsets in the tests thus count a line end as one character, and no byte order mark.
        std::erase(text, u'\r');
        if (text.starts_with(u'\uFEFF')) text.erase(0, 1);
        files.push_back({base::FromUtf8(entry.path().string()), std::move(text)});
    }
    // Directories are listed in no fixed order; sorting makes runs comparable.
    std::ranges::sort(files, {}, &SampleFile::path);
    return files;
}

}  // namespace veltramond::languages::dotnet
