#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace veltramond::app {

/// The files of a project, as Git knows them.
struct ProjectFiles {
    struct File {
        std::filesystem::path path;
        /// With its folders, from that of the project on.
        std::u16string name;
    };

    /// Those of the project that a file belongs to; none where nobody uses Git.
    static std::vector<File> Around(const std::filesystem::path& file);
};

}  // namespace veltramond::app
