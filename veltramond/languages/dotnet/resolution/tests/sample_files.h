#pragma once

#include "veltramond/base/unicode.h"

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

/// All files below a folder that end so, by their paths.
inline std::vector<SampleFile> ReadSampleFiles(const std::filesystem::path& root, const char* extension) {
    std::vector<SampleFile> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root, error)) {
        if (entry.path().extension() != extension) continue;
        std::ifstream stream(entry.path(), std::ios::binary);
        std::u16string text = base::FromUtf8(std::string(std::istreambuf_iterator<char>(stream), {}));
        std::erase(text, u'\r');
        if (text.starts_with(u'\uFEFF')) text.erase(0, 1);
        files.push_back({base::FromUtf8(entry.path().string()), std::move(text)});
    }
    std::ranges::sort(files, {}, &SampleFile::path);
    return files;
}

/// A project of those that scripts/fetch-csharp-samples.sh has fetched; nothing when it has not run.
inline std::vector<SampleFile> ReadSampleProject(const char* folder) {
    return ReadSampleFiles(std::filesystem::path("build/csharp-samples") / folder, ".cs");
}
inline std::vector<SampleFile> ReadVBSamples() {
    return ReadSampleFiles("veltramond/languages/dotnet/vb/tests/samples", ".vb");
}

}  // namespace veltramond::languages::dotnet
