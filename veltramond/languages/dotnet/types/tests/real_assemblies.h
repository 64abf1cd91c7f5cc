/*
 * Finds the .dll and .exe files below build/assemblies, relative to the working directory, for
 * tests that read real assemblies.
 */
#pragma once

#include <algorithm>
#include <filesystem>
#include <vector>

namespace veltramond::languages::dotnet {

/// What fetch-assemblies.sh has fetched, the smallest first.
inline std::vector<std::filesystem::path> FindRealAssemblies() {
    std::vector<std::filesystem::path> paths;
    // Thanks to the error code, a missing folder gives an empty list instead of an exception.
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("build/assemblies", error))
        if (entry.path().extension() == ".dll" || entry.path().extension() == ".exe") paths.push_back(entry.path());
    std::ranges::sort(paths, {}, [](const auto& path) { return std::filesystem::file_size(path); });
    return paths;
}

}  // namespace veltramond::languages::dotnet
